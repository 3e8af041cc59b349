/*
 * Measures the greatest deviation between two skins whose distance is known beforehand. Skins are
 * built from square grids of poles over a height function, or copied and then changed pole by
 * pole. The measuring object is shared within a test and keeps its reference and current body
 * until others are set, so questions about position and directions refer to the last pair.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "VEXCloneManager.h"
#include "VEXIKyInteractiveComponentFactory.h"
#include "VEXNurbs.h"
#include "VEXTopCreation.h"

namespace {

struct Deviation : testing::Test {
  VEXGeoFactory factory;
  VEXIKyMaxDeviationOp_var measure = VEXIKyMaxDeviationOp_var::Take(
      VEXIKyInteractiveComponentFactory_var::Take(VEXCreateKyInteractiveComponentFactory())
          ->CreateMaxDeviationOp(&factory));

  // The poles stand side / (number - 1) apart: 60 poles over 590 give a spacing of 10. Cubic knots
  // with number - 3 arcs need exactly number poles each way, so number must be at least 4.
  VEXBody* Skin(int number, double side, double (*height)(double x, double y)) {
    VEXMathGridOfPoints poles(number, number);
    const double step = side / (number - 1);
    for (int i = 0; i < number; ++i)
      for (int j = 0; j < number; ++j)
        poles(i, j) = {step * i, step * j, height(step * i, step * j)};
    const VEXKnotVector knots(3, 0, number - 3);
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(knots, knots, 0, poles, nullptr);
    VEXTopData data;
    VEXSurLimits limits;
    surface->GetLimits(limits);
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(&factory, &data, surface, limits));
    skin->Run();
    return skin->GetResult();
  }
  VEXBody* Copy(VEXBody* body) {
    VEXCloneManager copies(&factory, 0);
    copies.Add(body);
    copies.Run();
    return static_cast<VEXBody*>(copies.ReadImage(body));
  }
  // Faces are the cells of dimension 2, and the list counts from 1. The pointer leads to the
  // body's own surface, so a pole set through it changes the body in place.
  static VEXNurbsSurface* SurfaceOf(VEXBody* body) {
    VEXListPtrVEXCell faces;
    body->GetAllCells(faces, 2);
    return dynamic_cast<VEXNurbsSurface*>(static_cast<VEXFace*>(faces[1])->GetSurface());
  }
  double Measure(VEXBody* reference, VEXBody* current) {
    measure->SetReference(reference);
    measure->SetCurrent(current);
    // The start value cannot be a distance, so a call that wrote nothing would show in the
    // comparison.
    double maximum = -1;
    EXPECT_EQ(measure->GetMaximum(maximum), S_OK);
    return maximum;
  }
};

double Flat(double, double) { return 0; }

} // namespace

TEST_F(Deviation, ParallelPlanes) {
  EXPECT_NEAR(Measure(Skin(4, 30, Flat), Skin(4, 30, [](double, double) { return 2.; })), 2, 1e-9);
  VEXMathPoint position;
  VEXMathDirection first, second;
  EXPECT_EQ(measure->GetMaximumPosition(position), S_OK);
  EXPECT_EQ(measure->GetMaximumDirections(first, second), S_OK);
  // The position lies on the current body, at height 2. The first direction is that of the
  // deviation and the second stands at right angles to it.
  EXPECT_NEAR(position.z, 2, 1e-9);
  EXPECT_NEAR(first.z, 1, 1e-9);
  EXPECT_NEAR(first * second, 0, 1e-9);
}

TEST_F(Deviation, ABumpBetweenAllPlacesThatAreLookedAt) {
  VEXBody* before = Skin(60, 590, Flat);
  VEXBody* now = Copy(before);
  // Poles are numbered from 1, so (33, 28) is the one at (32 * 10, 27 * 10) = (320, 270). A
  // uniform cubic gives it the weight 2/3 in each direction, and the surface rises by 9 * 4/9 = 4.
  SurfaceOf(now)->SetOneControlPoint(33, 28, {320, 270, 9});
  EXPECT_NEAR(Measure(before, now), 4, 0.01); // (2/3)² of the control point's way
  SurfaceOf(now)->SetOneControlPoint(33, 28, {320, 270, 18});
  EXPECT_NEAR(Measure(before, now), 8, 0.02); // it follows what is written in place
}

TEST_F(Deviation, ASummitOfAnotherShape) {
  const auto wave = [](double x, double y) { return 7 * std::exp(-((x - 37) * (x - 37) + (y - 12) * (y - 12)) / 400); };
  VEXBody* wavy = Skin(40, 100, wave);
  double summit = 0;
  // The surface stays below its poles near a summit, so the height is searched on the surface
  // itself, on a raster of 201 by 201 places.
  for (int i = 0; i <= 200; ++i)
    for (int j = 0; j <= 200; ++j)
      summit = std::max(summit, SurfaceOf(wavy)->EvalPoint(SurfaceOf(wavy)->CreateParam(i / 200., j / 200.)).z);
  EXPECT_NEAR(Measure(Skin(4, 100, Flat), wavy), summit, 1e-3);
}

TEST_F(Deviation, OutsideTheReferenceItsBorderCounts) {
  // Beyond the reference the nearest place is on its border. The corner (34, 34) is 4 away from
  // (30, 30) in both directions, about 5.66 in all.
  EXPECT_NEAR(Measure(Skin(4, 30, Flat), Skin(4, 34, Flat)), std::hypot(4, 4), 1e-6);
}

TEST_F(Deviation, WhatABodyHasLeftCounts) {
  EXPECT_NEAR(Measure(Skin(4, 34, Flat), Skin(4, 30, Flat)), std::hypot(4, 4), 1e-6);
  VEXMathPoint position;
  VEXMathDirection first, second;
  measure->GetMaximumPosition(position);
  measure->GetMaximumDirections(first, second);
  EXPECT_NEAR(position.DistanceTo({30, 30, 0}), 0, 1e-6);
  // The direction points from the corner that was lost, (34, 34), to the one that is left, (30,
  // 30).
  EXPECT_NEAR(first * VEXMathDirection(-1, -1, 0), 1, 1e-9);
  VEXBody *before = Skin(4, 30, Flat), *now = Copy(before);
  SurfaceOf(now)->SetOneControlPoint(4, 2, {24, 10, 0}); // a border is drawn in
  SurfaceOf(now)->SetOneControlPoint(4, 3, {24, 20, 0});
  // Two poles move by 6. In the middle of the edge they weigh 3/8 each, which gives 6 * 3/4 = 4.5.
  EXPECT_NEAR(Measure(before, now), 4.5, 0.1); // 3/4 of the control points' way
}

TEST_F(Deviation, NothingToCompare) {
  double maximum = 0;
  // Without bodies there is nothing to measure, and a body without faces is refused in the same
  // way.
  EXPECT_TRUE(FAILED(measure->GetMaximum(maximum)));
  measure->SetReference(Skin(4, 30, Flat));
  measure->SetCurrent(factory.CreateBody());
  EXPECT_TRUE(FAILED(measure->GetMaximum(maximum)));
}
