/*
 * Smooths the control points of surfaces and curves and checks the result against the sum it
 * should minimize: squared moves away from the source plus a factor times squared second
 * differences along rows and columns. The smoothing works on the object it was created for, so the
 * tests read the results from that surface or curve after Run. They also cover points that must
 * not move, limits on the input, and closed surfaces.
 */
#include <gtest/gtest.h>

#include <memory>

#include "VEXError.h"
#include "VEXVertexSmoothing.h"

namespace {

class VertexSmoothingTest : public testing::Test {
protected:
  // Every third point, counted row by row, is raised to 6. With 5 columns the raised ones shift
  // from row to row: (0, 1), (0, 4), (1, 2).
  static VEXMathGridOfPoints Rough(int rows, int columns) {
    VEXMathGridOfPoints grid(rows, columns);
    for (int k = 0; k < rows * columns; ++k)
      grid(k / columns, k % columns) = {10. * (k / columns), 10. * (k % columns), k % 3 == 1 ? 6. : 0.};
    return grid;
  }
  VEXGeoFactory factory;
};

} // namespace

TEST_F(VertexSmoothingTest, WhatMayMoveFindsTheLeastOfChangesAndBends) {
  const VEXMathGridOfPoints rough = Rough(6, 5);
  const double weights[] = {1, 2, 1, 1, 1, 1, 1, 1, 3, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1};
  VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(4), 1, rough, weights);
  // Only the four inner points of the middle column get a nonzero entry; the others must keep
  // their place.
  VEXMathMxNFullMatrix mayMove(6, 5);
  for (int i = 1; i < 5; ++i)
    mayMove.Set(i, 2, 1);
  const std::unique_ptr<VEXSurVertexSmoothing> smoothing(
      VEXPGMCreateSurVertexSmoothing(nullptr, surface, 0.5, 0, 0, 0, 0, mayMove, 0));
  // Control points are counted from 1 on the surface but from 0 in the grid.
  const auto height = [surface](int i, int j) {
    VEXMathPoint point;
    surface->GetOneControlPoint(i + 1, j + 1, point);
    return point.z;
  };
  // With factor 0 only the moves cost anything, so the rough heights must come back. This would
  // fail if the second run started from the result of the first.
  for (const double factor : {0.5, 0., 100.}) { // each from the source
    smoothing->SetFactor(factor);
    smoothing->Run();
    const auto cost = [&](int movedRow, double by) {
      double sum = 0;
      const auto at = [&](int i, int j) { return height(i, j) + (i == movedRow && j == 2 ? by : 0); };
      for (int i = 0; i < 6; ++i)
        for (int j = 0; j < 5; ++j) {
          sum += std::pow(at(i, j) - rough(i, j).z, 2);
          sum += i > 0 && i < 5 ? factor * std::pow(at(i - 1, j) - 2 * at(i, j) + at(i + 1, j), 2) : 0;
          sum += j > 0 && j < 4 ? factor * std::pow(at(i, j - 1) - 2 * at(i, j) + at(i, j + 1), 2) : 0;
        }
      return sum;
    };
    // The sum is quadratic in the heights, so it is enough to nudge each movable height both ways:
    // each nudge must cost more.
    for (int i = 1; i < 5; ++i)
      for (const double by : {-0.01, 0.01})
        EXPECT_GT(cost(i, by), cost(i, 0)) << factor;
    EXPECT_EQ(height(0, 2), rough(0, 2).z);
    EXPECT_EQ(height(2, 1), rough(2, 1).z);
  }
  // Smoothing leaves the weights alone. They are listed with rows running fastest, so the 3 at
  // index 8 = 2 + 6 * 1 belongs to row 2 of column 1, counted from 0.
  EXPECT_EQ(surface->GetOneWeight(3, 2), 3);
  EXPECT_THROW(smoothing->SetFactor(1001), VEXError);
  // The matrix must have the rows and columns of the net, here 6 by 5.
  EXPECT_THROW(VEXPGMCreateSurVertexSmoothing(nullptr, surface, 0.5, VEXMathMxNFullMatrix(5, 6), 0), VEXError);
}

TEST_F(VertexSmoothingTest, CurvesWaitAndStayOnTheirSurface) {
  VEXMathGridOfPoints corners(2, 2);
  for (int k = 0; k < 4; ++k)
    corners(k / 2, k % 2) = {10. * (k / 2), 10. * (k % 2), 0};
  VEXNurbsSurface* plane = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
  const double uv[] = {0.1, 0.5, 0.3, 0.9, 0.5, 0.1, 0.9, 0.5};
  VEXPNurbs* curve = factory.CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, plane);
  const std::unique_ptr<VEXCrvVertexSmoothing> smoothing(VEXPGMCreateCrvVertexSmoothing(nullptr, curve, 1000));
  VEXSurParam second, third;
  curve->GetOneControlPoint(2, second);
  // Creating the smoothing changes nothing yet; the curve moves in Run.
  EXPECT_EQ(second.GetV(), 0.9);
  smoothing->Run();
  curve->GetOneControlPoint(2, second);
  curve->GetOneControlPoint(3, third);
  // These two were 0.8 apart in v before.
  EXPECT_LT(std::abs(second.GetV() - third.GetV()), 0.2);
}

TEST_F(VertexSmoothingTest, AClosedSurfaceIsSmoothedAcrossItsSeamToo) {
  VEXMathGridOfPoints tube(4, 13);
  for (int k = 0; k < 52; ++k) {
    // The second remainder brings column 12 back to angle 0, which makes it an exact copy of
    // column 0 and closes the tube.
    const double angle = k % 13 % 12 * VEXPI / 6;
    tube(k / 13, k % 13) = {10. * (k / 13), 20 * std::cos(angle), 20 * std::sin(angle)};
  }
  VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(12), 0, tube, nullptr);
  VEXMathMxNFullMatrix mayMove(4, 13);
  for (int k = 0; k < 52; ++k)
    mayMove.Set(k / 13, k % 13, 1);
  const std::unique_ptr<VEXSurVertexSmoothing> smoothing(
      VEXPGMCreateSurVertexSmoothing(nullptr, surface, 2, mayMove, 0));
  for (int k = 0; k < 52; ++k) {
    VEXMathPoint first, pole;
    surface->GetOneControlPoint(k / 13 + 1, 1, first);
    surface->GetOneControlPoint(k / 13 + 1, k % 13 + 1, pole);
    // Column 0 lies at angle 0, so its y is the radius. Second differences on a ring point inwards
    // and shrink it: by the sum of the first test with factor 2, from 20 to about 17.5. A seam
    // held in place would stay at 20.
    EXPECT_LT(first.y, 19);
    EXPECT_NEAR(std::hypot(pole.y, pole.z), first.y, 0.05) << k; // it stays round
    if (k % 13 == 12)
      EXPECT_EQ(pole, first);
  }
}
