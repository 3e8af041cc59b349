/*
 * Exercises the services that read and write the control points of curves and surfaces held by a
 * part's features. A typical test builds a feature through the fixture's driver, decodes it into a
 * grid of points plus knots and weights, changes the grid and hands it back with matching knots to
 * ModifyGeometry. It then looks at what depends on the geometry: the decoded grid, the corners of
 * the body, picks in the view, update stamps or the number of objects in the factory. Decoded
 * knots and weights arrive as raw pointers that the tests take over at once in smart pointers.
 * Other tests cover Bezier grids, joining and moving them, datums copied from faces, and geometry
 * with hidden margins.
 */
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <GeomConvert.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>

#include "VEXDriver.h"
#include "VEXIDescendants.h"
#include "VEXIMfBiDimResult.h"
#include "VEXIPHKFactory.h"
#include "VEXKernelBridge.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyTopologyServices.h"
#include "VEXSpecObject.h"
#include "VEXTopCreation.h"

#include <gtest/gtest.h>

namespace {

// GoogleTest builds a new fixture object for each test, so the driver and the features, messages
// and counts behind it start afresh and tests can run in any order.
class ControlPointsTest : public testing::Test {
protected:
  VEXDriver driver;
  using Grid = VEXMathGridOfPoints;
  // Rows advance 10 in x, columns 10 in y, and z stays within -3 and 3, with exactly 0 at (0, 0).
  // The uneven heights make a swapped row and column show up in comparisons. Later height checks
  // rely on the bound of 3.
  static Grid Waves(int rows, int columns) {
    Grid grid(rows, columns);
    for (int i = 0; i < rows; ++i)
      for (int j = 0; j < columns; ++j)
        grid.SetPoint(i, j, {10.0 * i, 10.0 * j, 3 * std::sin(i + 2.0 * j)});
    return grid;
  }
  // Ignores the status on purpose of brevity in callers: the pointer starts as null, so a call
  // that sets nothing yields null. The pointer is only borrowed and must not be deleted.
  static VEXGeometry* GeometryOf(const VEXISpecObject_var& feature) {
    VEXGeometry* geometry = nullptr;
    GetGeometryFromSpec(feature, geometry);
    return geometry;
  }
  // Moves the pointer over the place and takes the first pick. A miss does not fail here but gives
  // a default-built point, so callers should expect a height that tells the two apart.
  VEXMathPoint PickFromAbove(double x, double y) {
    driver.Move({x, y, 0});
    const std::vector<VEXPick>& picks = driver.View()->GetPicks();
    return picks.empty() ? VEXMathPoint() : picks[0].point;
  }
  // The size checks must come first, since the loops index both grids by the size of the first. A
  // failed ASSERT leaves only this helper, so the calling test carries on after it.
  static void ExpectEqual(const Grid& a, const Grid& b) {
    ASSERT_EQ(a.GetNbRows(), b.GetNbRows());
    ASSERT_EQ(a.GetNbColumns(), b.GetNbColumns());
    for (int i = 0; i < a.GetNbRows(); ++i)
      for (int j = 0; j < a.GetNbColumns(); ++j)
        EXPECT_LT(a(i, j).DistanceTo(b(i, j)), 1e-9) << i << " " << j;
  }
};

/// What a grid of joined Bezier patches says about the surface.
VEXMathPoint EvalPatches(const VEXMathGridOfPoints& grid, int degreeU, int degreeV, double u, double v) {
  // Without the cap, t = 1 would select a patch past the end. With 2 pieces, 0.75 falls in piece 1
  // at local parameter 0.5, and 1 falls in piece 1 at local parameter 1.
  const auto split = [](double t, int pieces) { return std::min(static_cast<int>(t * pieces), pieces - 1); };
  // Neighbouring patches share their border row, so 7 rows of degree 3 make (7 - 1) / 3 = 2
  // patches, on rows 0 to 3 and 3 to 6. The patches are taken to be equally wide in the parameter,
  // which holds only for evenly spaced knots.
  const int nu = (grid.GetNbRows() - 1) / degreeU, nv = (grid.GetNbColumns() - 1) / degreeV;
  const int p = split(u, nu), q = split(v, nv);
  const auto bernstein = [](int n, int i, double t) {
    double value = std::pow(t, i) * std::pow(1 - t, n - i);
    // Multiplies in the binomial coefficient factor by factor: for n = 3 and i = 2 this is 2/1 *
    // 3/2 = 3.
    for (int k = 1; k <= i; ++k)
      value *= double(n - i + k) / k;
    return value;
  };
  // The Bernstein factors of a patch add up to one, so summing offsets from one reference point
  // and adding that point back at the end gives the blended point.
  VEXMathVector sum;
  for (int i = 0; i <= degreeU; ++i)
    for (int j = 0; j <= degreeV; ++j)
      sum += (grid(p * degreeU + i, q * degreeV + j) - VEXMathPoint()) *
             (bernstein(degreeU, i, u * nu - p) * bernstein(degreeV, j, v * nv - q));
  return VEXMathPoint() + sum;
}

} // namespace

// Runs one full round trip on a plain surface: decode, write a changed grid, write the old one
// back, and compare after each write. The later calls check how differences between two grids are
// found.
TEST_F(ControlPointsTest, AreReadChangedWrittenBackAndUndoneUnderTheLiveFace) {
  const Grid before = Waves(5, 4);
  const VEXISpecObject_var feature = driver.AddSurface(before, 3, 2);
  VEXGeometry* geometry = nullptr;
  ASSERT_EQ(GetGeometryFromSpec(feature, geometry), S_OK);
  VEXKnotVector *u = nullptr, *v = nullptr;
  // Starts at a value that is neither 0 nor 1, so the check for 0 below proves that the service
  // really wrote the flag.
  unsigned char rational = 9;
  double* weights = nullptr;
  ASSERT_EQ(VEXKyCPServices::DecodeSpecData(feature, u, v, rational, weights, 0), S_OK);
  // The decoded knots belong to the caller. The raw u and v stay usable below because these owners
  // live until the end of the test.
  const std::unique_ptr<VEXKnotVector> ownU(u), ownV(v);
  EXPECT_EQ(rational, 0);
  EXPECT_EQ(weights, nullptr);
  Grid grid;
  ASSERT_EQ(VEXKyCPServices::DecodeSpecGrid(feature, grid, 0, 0), S_OK);
  ExpectEqual(grid, before);

  Grid changed = grid;
  changed.SetPoint(0, 0, {-5, -5, 8});
  // Reads the vertices of the body rather than the surface, to show that the topology was carried
  // along with the new control points. Captures the feature by reference and looks up the body
  // anew on each call.
  const auto highestCorner = [&] {
    VEXListPtrVEXCell corners;
    FindBodyInSpec(feature)->GetAllCells(corners, 0);
    double z = -100;
    for (const VEXCell* corner : corners)
      z = std::max(z, static_cast<const VEXVertex*>(corner)->GetMathPoint().z);
    return z;
  };
  // The first round lifts corner (0, 0) to z = 8, above the other corners, which cannot exceed 3.
  // The second restores the grid; its 0.0 merely switches off the corner check.
  for (const auto& [points, corner] : {std::pair(&changed, 8.0), {&grid, 0.0}}) { // and undone
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, *points, u, v, 0, nullptr, 0, 0), S_OK);
    Grid now;
    VEXKyCPServices::DecodeSpecGrid(feature, now, 0, 0);
    ExpectEqual(now, *points);
    if (corner) {
      EXPECT_NEAR(highestCorner(), corner, 1e-9);
    }
    // The write has to change the geometry in place: the address must be the one found at the
    // start, since others may hold on to it.
    VEXGeometry* same = nullptr;
    GetGeometryFromSpec(feature, same);
    EXPECT_EQ(same, geometry);
  }
  // A surface needs knots in both directions, so a null v vector is refused.
  EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, changed, u, nullptr, 0, nullptr, 0, 0), E_FAIL);
  VEXRawCollint rows, columns;
  VEXListValVEXMathVector moves;
  // Two equal grids count as a failure, not as an empty success. The last of the three calls shows
  // that such a failure leaves the one move found earlier in the list.
  EXPECT_EQ(VEXKyCPServices::RetieveModifFromCPGrids(grid, grid, rows, columns, moves), E_FAIL);
  EXPECT_EQ(VEXKyCPServices::RetieveModifFromCPGrids(changed, grid, rows, columns, moves), S_OK);
  EXPECT_EQ(VEXKyCPServices::RetieveModifFromCPGrids(grid, grid, rows, columns, moves), E_FAIL); // found before
  EXPECT_EQ(moves.Size(), 1);
}

// A datum is a separate feature with its own geometry, so a change to the source reaches it only
// through ModifyManipulableDatum.
TEST_F(ControlPointsTest, AnyFaceBecomesADatumWithControlPoints) {
  VEXISpecObject_var plane =
      driver.Add(driver.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, Waves(2, 2), nullptr));
  VEXISpecObject_var datum;
  ASSERT_EQ(VEXKyCPServices::CreateManipulableDatum(plane, datum), S_OK);
  EXPECT_FALSE(datum->IsEqual(plane));
  Grid grid, own;
  EXPECT_EQ(VEXKyCPServices::DecodeSpecGrid(datum, grid, 0, 0), S_OK);
  // SetOneControlPoint counts from 1 while grids count from 0, so this is the point read below as
  // own(0, 0), raised from z = 0 to 30.
  VEXVar<VEXNurbsSurface>(plane)->SetOneControlPoint(1, 1, {0, 0, 30});
  EXPECT_EQ(VEXKyCPServices::ModifyManipulableDatum(plane, datum), S_OK);
  VEXKyCPServices::DecodeSpecGrid(datum, own, 0, 0);
  EXPECT_NEAR(own(0, 0).z, 30, 0.001);
  // An empty source is refused even when the output variable already holds a datum.
  VEXISpecObject_var nothing, untouched = datum;
  EXPECT_EQ(VEXKyCPServices::CreateManipulableDatum(nothing, untouched), E_FAIL);
}

// Takes a datum from a face in a second document, and checks that nothing is left behind there and
// that the datum can still be read afterwards.
TEST_F(ControlPointsTest, ADatumOutlivesThePartThatItWasTakenFrom) {
  auto other = VEXDocument_var::Take(VEXDocument::CreatePart("Other"));
  VEXGeoFactory* factory = other->GetGeoFactory();
  VEXFace* face = nullptr;
  VEXISpecObject_var source =
      VEXIPHKFactory_var(other->GetPartContainer())
          ->CreateDatum(CreateFaceFromSurface(
              factory, factory->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, Waves(2, 2), nullptr), face));
  VEXISpecObject_var datum;
  // Counted after the source is built, so that any difference below could only come from making or
  // updating the datum.
  const int objects = factory->GetNumberOfObjects();
  ASSERT_EQ(VEXKyCPServices::CreateManipulableDatum(source, datum), S_OK);
  EXPECT_EQ(VEXKyCPServices::ModifyManipulableDatum(source, datum), S_OK);
  EXPECT_EQ(factory->GetNumberOfObjects(), objects);
  // Lets go of the second document. The raw factory and face pointers came from it and must not be
  // used from here on.
  other = VEXDocument_var();
  Grid grid;
  EXPECT_EQ(VEXKyCPServices::DecodeSpecGrid(datum, grid, 0, 0), S_OK);
  EXPECT_EQ(grid.GetNbRows(), 2);
}

// Weights lie in a flat array with the u index running fastest, while GetOneWeight counts from 1.
// For 4 rows, weight (i, j) sits at (i - 1) + 4 * (j - 1).
TEST_F(ControlPointsTest, WeightsRunAlongUFirst) {
  double weights[12];
  for (int k = 0; k < 12; ++k)
    weights[k] = 1 + 0.1 * k;
  VEXNurbsSurface* surface =
      driver.Factory()->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(2), 1, Waves(4, 3), weights);
  // Position 1 in the array, hence 1.1. If v ran fastest, (2, 1) would be position 3 and give 1.3.
  EXPECT_NEAR(surface->GetOneWeight(2, 1), 1.1, 1e-12);
  VEXKnotVector *u = nullptr, *v = nullptr;
  unsigned char rational = 0;
  double* read = nullptr;
  ASSERT_EQ(VEXKyCPServices::DecodeGeometryData(surface, u, v, rational, read), S_OK);
  const std::unique_ptr<VEXKnotVector> ownU(u), ownV(v);
  // The weights come back as an array and need the array form of unique_ptr, unlike the single
  // knot vectors.
  const std::unique_ptr<double[]> own(read);
  EXPECT_EQ(rational, 1);
  for (int k = 0; k < 12; ++k)
    EXPECT_NEAR(read[k], weights[k], 1e-12);
  EXPECT_EQ(VEXKyCPServices::ModifyGeometry(surface, Waves(4, 3), u, v, 1, read, 0, 0), S_OK);
  // Position 3 + 4 * 2 = 11, the last one, so 1 + 0.1 * 11 = 2.1 survives the write.
  EXPECT_NEAR(surface->GetOneWeight(4, 3), 2.1, 1e-12);
}

// Splits a spline surface into joined Bezier patches and compares points computed from the grid
// alone with the surface itself.
TEST_F(ControlPointsTest, BezierGridsDescribeTheSameSurface) {
  const VEXISpecObject_var feature = driver.AddSurface(Waves(5, 6), 3, 3); // 2 x 3 patches
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(feature, geometry);
  Grid grid;
  int degreeU = 0, degreeV = 0;
  ASSERT_EQ(VEXKyCPServices::DecodeBezierGeometryGrid(geometry, grid, degreeU, degreeV), S_OK);
  // Both sizes in one number: 2 * 3 + 1 = 7 rows and 3 * 3 + 1 = 10 columns give 710.
  EXPECT_EQ(grid.GetNbRows() * 100 + grid.GetNbColumns(), 710);
  EXPECT_EQ(degreeU * 10 + degreeV, 33);
  const auto* surface = static_cast<VEXSurface*>(geometry);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  double u0, v0, u1, v1;
  limits.GetExtremities(u0, v0, u1, v1);
  // Both loops run over 0 to 1 and are mapped onto the real limits of the surface. Adding 0.1 ten
  // times gives slightly less than 1, so the far border is still sampled.
  for (double u = 0; u <= 1; u += 0.1)
    for (double v = 0; v <= 1; v += 0.1)
      EXPECT_LT(EvalPatches(grid, 3, 3, u, v)
                    .DistanceTo(surface->EvalPoint(surface->CreateParam(u0 + u * (u1 - u0), v0 + v * (v1 - v0)))),
                1e-6);
}

// The start and end poles coincide, so a conversion could begin elsewhere or run the other way
// round and still describe the same closed shape. The test pins down both start and direction.
TEST_F(ControlPointsTest, AClosedCurveKeepsItsStart) {
  const std::vector<VEXMathPoint> poles{{0, 0, 0}, {10, 0, 0}, {20, 10, 0}, {10, 20, 0}, {-10, 10, 0}, {0, 0, 0}};
  const VEXISpecObject_var feature = driver.AddCurve(poles, 3);
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(feature, geometry);
  Grid grid;
  int degree = 0, none = 0;
  ASSERT_EQ(VEXKyCPServices::DecodeBezierGeometryGrid(geometry, grid, degree, none), S_OK);
  // Six poles of degree 3 make 3 arcs, so 3 * 3 + 1 = 10 rows in a single column, written together
  // as 101.
  EXPECT_EQ(grid.GetNbRows() * 10 + grid.GetNbColumns(), 101);
  EXPECT_LT(grid(0, 0).DistanceTo(poles[0]), 1e-9);
  // The second pole leads towards x = 10. Running backwards, the curve would leave towards x = -10
  // instead.
  EXPECT_GT(grid(1, 0).x, 1); // goes off to the right
}

// Cuts a 7 by 7 grid into four 4 by 4 blocks and expects the join to restore it, although the
// blocks come out of order and one has its rows and columns swapped.
TEST_F(ControlPointsTest, GridsFindTheirNeighboursHoweverTheyLie) {
  const Grid whole = Waves(7, 7);
  // Blocks overlap by one line: block 0 covers rows 0 to 3 and block 1 rows 3 to 6. These shared
  // points are what neighbours are recognised by.
  const auto block = [&](int a, int b) {
    Grid part(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        part.SetPoint(i, j, whole(3 * a + i, 3 * b + j));
    return part;
  };
  Grid first = block(0, 0), second = block(1, 0), third = block(0, 1), fourth = block(1, 1), lonely = Waves(4, 4);
  Grid turned(4, 4); // rows and columns changed
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      turned.SetPoint(i, j, second(j, i));
  // The list holds pointers to the local grids, so those must stay alive and in place while it is
  // used.
  VEXListPtrVEXMathGridOfPoints grids;
  for (Grid* grid : {&first, &fourth, &turned, &third})
    grids.Append(grid);
  Grid joined;
  EXPECT_EQ(VEXKyCPServices::ConcatenGridsPoints(grids, joined), S_OK);
  ExpectEqual(joined, whole);
  // Moves the fifth grid far away, as its Waves points are the same as those of the first block
  // and would touch the others.
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      lonely.SetPoint(i, j, {1000.0 + i, 1000.0 + j, 0});
  grids.Append(&lonely);
  EXPECT_EQ(VEXKyCPServices::ConcatenGridsPoints(grids, joined), E_FAIL);
  // The output still held the earlier join, so a failure must clear it and not leave an old result
  // behind.
  EXPECT_TRUE(joined.IsEmpty());
}

// Two by two patches of degree 3 meet at row 3 and column 3. Points on either side of a joint
// carry the same group value, so that they can be moved together.
TEST_F(ControlPointsTest, GroupsMoveTogetherAcrossJoints) {
  Grid points = Waves(7, 7), tensor(7, 7);
  VEXKyCPServices::CreateTensorMatrix(points, 3, 3, tensor);
  // A corner of the whole grid belongs to no joint and is marked with -1.
  EXPECT_EQ(tensor(0, 0).x, -1);
  EXPECT_EQ(tensor(2, 2).x, tensor(4, 4).x);
  EXPECT_EQ(tensor(1, 1).x, tensor(5, 5).x);
  EXPECT_NE(tensor(3, 1).x, tensor(1, 3).x);
  EXPECT_EQ(tensor(0, 2).x, tensor(0, 4).x);
  EXPECT_EQ(tensor(0, 1).x, tensor(0, 5).x);
  VEXListValVEXMathVector moves;
  VEXRawCollint rows, columns;
  // The three lists run in parallel: one move of 5 in z for the point at row 3, column 3, where
  // the four patches meet.
  moves.Append({0, 0, 5});
  rows.Append(3), columns.Append(3);
  const Grid before = points;
  VEXKyCPServices::ModifyCPBezierWithTensor(moves, rows, columns, tensor, points, 0);
  for (int i = 0; i < 7; ++i)
    for (int j = 0; j < 7; ++j) {
      // Expects the move on the eight points around the joint but not on the joint itself, whose
      // own shift is not applied by this call.
      const bool moved = std::abs(i - 3) <= 1 && std::abs(j - 3) <= 1 && (i != 3 || j != 3);
      EXPECT_NEAR(points(i, j).z - before(i, j).z, moved ? 5 : 0, 1e-12) << i << " " << j;
    }
}

// Rewrites the same curve with a different parameter range each time, first longer and then
// shorter than before, and checks that the body and the display follow.
TEST_F(ControlPointsTest, ACurveIsShownAsWrittenWhateverItsKnots) {
  const VEXISpecObject_var feature = driver.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 10, 0}, {30, 0, 0}, {40, 0, 0}}, 3);
  Grid grid;
  VEXKyCPServices::DecodeSpecGrid(feature, grid, 0, 0);
  for (const auto& [last, height] : {std::pair(1.0, 4.0), {9.0, 8.0}, {0.5, -3.0}}) {
    for (int i = 0; i < grid.GetNbRows(); ++i)
      grid(i, 0).z = height;
    // Degree 3 with 2 arcs needs 3 + 2 = 5 poles, which is what the curve has. Only the end of the
    // range, last, differs between rounds.
    const VEXKnotVector knots(3, 0, 2, 0, last);
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, grid, &knots, nullptr, 0, nullptr, 0, 0), S_OK);
    VEXListPtrVEXCell corners;
    FindBodyInSpec(feature)->GetAllCells(corners, 0);
    // The corners are read at 1 and 2, the start and the end of the wire. Had the body kept its
    // old range, the end would not reach the last pole.
    EXPECT_NEAR(static_cast<VEXVertex*>(corners[1])->GetMathPoint().DistanceTo({0, 0, height}), 0, 1e-9);
    EXPECT_NEAR(static_cast<VEXVertex*>(corners[2])->GetMathPoint().DistanceTo({40, 0, height}), 0, 1e-9);
    EXPECT_NEAR(PickFromAbove(0, 0).z, height, 1e-3);
  }
}

// Refused input must report failure, post a message only when asked to, and leave the geometry as
// it was. Both a surface and a curve go through the same cases.
TEST_F(ControlPointsTest, WhatTheModelerRefusesIsReportedAndChangesNothing) {
  const VEXISpecObject_var surface = driver.AddSurface(Waves(5, 4), 3, 2),
                           curve = driver.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 10, 0}, {30, 0, 0}, {40, 0, 0}}, 3);
  const VEXKnotVector u(3, 0, 2), v(2, 0, 2);
  for (const VEXISpecObject_var& feature : {surface, curve}) {
    Grid before, after;
    VEXKyCPServices::DecodeSpecGrid(feature, before, 0, 0);
    Grid noNumber = before;
    noNumber(1, 0).z = std::nan("");
    // The first grid has the right size but one coordinate that is not a number. The second has 6
    // rows, while knots of degree 3 with 2 arcs call for 5.
    for (const Grid& refused : {noNumber, Waves(6, 1)}) {
      EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, refused, &u, &v, 0, nullptr, 0, 0), E_FAIL);
      EXPECT_EQ(driver.Messages().size(), 0u);
      // Only the last argument differs from the call above, and with 1 a message is expected.
      // Since the next round expects none again, reading Messages() has to empty the list.
      EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, refused, &u, &v, 0, nullptr, 0, 1), E_FAIL);
      EXPECT_EQ(driver.Messages().size(), 1u);
    }
    VEXKyCPServices::DecodeSpecGrid(feature, after, 0, 0);
    ExpectEqual(after, before);
  }
  const VEXISpecObject_var box = driver.Add(VEXBodyOf(driver.Factory(), BRepPrimAPI_MakeBox(1, 1, 1).Shape()));
  Grid grid;
  // A box has six faces, so there is no single surface whose control points could be meant.
  EXPECT_EQ(VEXKyCPServices::DecodeSpecGrid(box, grid, 0, 0), E_FAIL) << "several faces";
  EXPECT_EQ(VEXKyCPServices::ModifyGeometry(box, Waves(5, 4), &u, &v, 0, nullptr, 0, 0), E_FAIL);
}

// Writes to a closed rational tube twice, once with its own knots and once with those of a finer
// copy, so the number of poles changes in the second round.
TEST_F(ControlPointsTest, AClosedRationalSurfaceStaysRoundAndClosed) {
  const Handle(Geom_Surface) tube =
      new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(gp_Ax3(), 20), 0., 2 * M_PI, 0., 30.);
  const Handle(Geom_BSplineSurface) spline = GeomConvert::SurfaceToBSplineSurface(tube);
  // Gives the spline explicit first and last poles that coincide at the seam, instead of a
  // periodic description.
  spline->SetUNotPeriodic();
  const Handle(Geom_BSplineSurface) finer = Handle(Geom_BSplineSurface)::DownCast(spline->Copy());
  // Inserting a knot at u = 1 adds poles in u without changing the shape.
  finer->InsertUKnot(1, 1, 0);
  const VEXSurface_var surface = VEXWrap(driver.Factory(), spline), source = VEXWrap(driver.Factory(), finer);
  const VEXISpecObject_var feature = driver.Add(driver.Factory()->Hold<VEXSurface>(surface));
  for (const VEXSurface_var& from : {surface, source}) { // on the same knots, and on others
    VEXKnotVector *u = nullptr, *v = nullptr;
    unsigned char rational = 0;
    double* weights = nullptr;
    Grid grid;
    ASSERT_EQ(VEXKyCPServices::DecodeGeometryData(from, u, v, rational, weights), S_OK);
    const std::unique_ptr<VEXKnotVector> ownU(u), ownV(v);
    const std::unique_ptr<double[]> own(weights);
    VEXKyCPServices::DecodeGeometryGrid(from, grid);
    // Lifts one ring of poles along the axis of the cylinder only. Distances from the axis are
    // untouched, so the radius checked below must stay 20.
    for (int i = 0; i < grid.GetNbRows(); ++i)
      grid(i, 1).z += 10;
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, grid, u, v, rational, weights, 0, 0), S_OK);
    for (const double t : {0.3, 1.1, 4.0}) {
      const VEXMathPoint point = surface->EvalPoint(surface->CreateParam(t, 15));
      EXPECT_NEAR(std::hypot(point.x, point.y), 20, 1e-9);
    }
    // A closed face needs a seam that still matches on both sides, which the point checks above
    // would not notice.
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(FindBodyInSpec(feature))).IsValid());
  }
}

// A write must also update what depends on the surface: a curve lying on it and a body built from
// one of its edges. An unrelated curve must be left alone.
TEST_F(ControlPointsTest, WhatStandsOnAWrittenSurfaceFollowsIt) {
  const VEXISpecObject_var feature = driver.AddSurface(Waves(5, 4), 3, 2);
  // Four control points as u, v pairs, matching the 3 + 1 poles of a degree 3 curve with one arc.
  const double uv[] = {0.1, 0.1, 0.4, 0.8, 0.6, 0.1, 0.9, 0.9};
  const VEXISpecObject_var curve = driver.Add(
      driver.Factory()->CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, static_cast<VEXSurface*>(GeometryOf(feature))));
  VEXListPtrVEXCell edges;
  FindBodyInSpec(feature)->GetAllCells(edges, 1);
  VEXBody* border = VEXBodyOf(driver.Factory(), VEXShape(edges[1]));
  const VEXISpecObject_var neighbour = driver.Add(border), other = driver.AddCurve({{0, 0, 0}, {1, 0, 0}});
  Grid high = Waves(5, 4);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 4; ++j)
      high(i, j).z += 20;
  const VEXKnotVector u(3, 0, 2), v(2, 0, 2);
  EXPECT_EQ(VEXKyCPServices::ModifyGeometry(feature, high, &u, &v, 0, nullptr, 0, 0), S_OK);
  // The unrelated curve below still has stamp 1, so 2 means a single update: each dependent
  // feature is updated once, not once per path that leads to it.
  EXPECT_EQ(feature->GetUpdateStamp(), 2);
  EXPECT_EQ(curve->GetUpdateStamp(), 2);
  EXPECT_EQ(neighbour->GetUpdateStamp(), 2);
  EXPECT_EQ(other->GetUpdateStamp(), 1);
  // Raised by 20, the surface lies between 17 and 23, whereas the old one could not exceed 3. A
  // pick above 10 therefore shows that the display was refreshed.
  EXPECT_GT(PickFromAbove(20, 15).z, 10);
}

// A cylinder face of one radian is not a spline to begin with, so the datum holds an
// approximation, here allowed to be 0.001 off the radius of 20.
TEST_F(ControlPointsTest, ARoundFaceBecomesADatumWithinTheTolerance) {
  const Handle(Geom_Surface) part =
      new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(gp_Ax3(), 20), 0., 1., 0., 30.);
  VEXISpecObject_var round = driver.Add(VEXBodyOf(driver.Factory(), BRepBuilderAPI_MakeFace(part, 1e-7).Face()));
  VEXISpecObject_var datum, none;
  // Counted before the failing call, so that whatever it builds on the way must be removed again
  // for the counts to match.
  const int objects = driver.Factory()->GetNumberOfObjects();
  EXPECT_EQ(VEXKyCPServices::ModifyManipulableDatum(round, none), E_FAIL);
  EXPECT_EQ(driver.Factory()->GetNumberOfObjects(), objects) << "what no datum took is gone";
  ASSERT_EQ(VEXKyCPServices::CreateManipulableDatum(round, datum), S_OK);
  const VEXNurbsSurface_var made(GeometryOf(datum));
  // The datum has to hold a spline surface; a null result here would make the calls below
  // dereference nothing.
  ASSERT_TRUE(made);
  VEXSurLimits limits;
  made->GetLimits(limits);
  double u0, v0, u1, v1;
  limits.GetExtremities(u0, v0, u1, v1);
  // Walks the diagonal of the parameter range, so that both directions are sampled in a single
  // loop.
  for (double t = 0; t <= 1; t += 0.05) {
    const VEXMathPoint point = made->EvalPoint(made->CreateParam(u0 + t * (u1 - u0), v0 + t * (v1 - v0)));
    EXPECT_NEAR(std::hypot(point.x, point.y), 20, 0.001);
  }
}

namespace {

/// What a feature has: its geometry, as the control-point services read it.
struct Poles {
  // Uses EXPECT because ASSERT returns from the function, which a constructor does not allow. By
  // default the margins hidden beyond the visible part are cut off before reading. The raw results
  // are collected first and then handed to their owners.
  explicit Poles(const VEXISpecObject_var& feature, unsigned char deextrapolated = 1) {
    EXPECT_EQ(VEXKyCPServices::DecodeSpecGrid(feature, grid, deextrapolated, 0), S_OK);
    VEXKnotVector *knotsU = nullptr, *knotsV = nullptr;
    double* values = nullptr;
    EXPECT_EQ(VEXKyCPServices::DecodeSpecData(feature, knotsU, knotsV, rational, values, deextrapolated), S_OK);
    u.reset(knotsU), v.reset(knotsV), weights.reset(values);
  }
  // Writes the members as they stand now, so a test may change the grid or the flag in between.
  // The pointers stay owned by this object.
  HRESULT WriteInto(const VEXISpecObject_var& feature) const {
    return VEXKyCPServices::ModifyGeometry(feature, grid, u.get(), v.get(), rational, weights.get(), 0, 0);
  }
  VEXMathGridOfPoints grid;
  std::unique_ptr<VEXKnotVector> u, v;
  unsigned char rational = 0;
  std::unique_ptr<double[]> weights;
};

/// Features whose geometry hides margins beyond what they show.
class ExtrapolatedTest : public ControlPointsTest {
protected:
  // Builds a 5 by 5 surface that shows only 0.1 to 0.8 in u and 0.2 to 0.9 in v. The four sides
  // are marked as extrapolated before the skin is built on the same limits.
  VEXISpecObject_var Sheet() {
    const VEXKnotVector knots(3, 0, 2);
    VEXNurbsSurface* surface = driver.Factory()->CreateNurbsSurface(knots, knots, 0, Waves(5, 5), nullptr);
    const VEXSurLimits seen(surface->CreateParam(0.1, 0.2), surface->CreateParam(0.8, 0.9));
    for (int side = 0; side < 4; ++side)
      surface->SetExtrapolated(side, seen);
    VEXTopSkin skin(driver.Factory(), nullptr, surface, seen);
    skin.Run();
    return driver.Add(skin.GetResult());
  }
  // Builds a curve with two nested ranges: 0.2 to 1 as the range before extrapolation, and 0.3 to
  // 0.9 for the wire.
  VEXISpecObject_var Wire() {
    const VEXMathPoint poles[] = {{0, 0, 0}, {10, 5, 0}, {20, -5, 0}, {30, 0, 5}, {40, 0, 0}};
    VEXNurbsCurve* curve =
        driver.Factory()->CreateNurbsCurve(VEXKnotVector(3, 0, 2), 0, VEXMathSetOfPoints(5, poles), nullptr);
    curve->SetExtrapolated(0, {curve->CreateParam(0.2), curve->CreateParam(1)});
    VEXCurve* given = curve;
    VEXCrvLimits seen(curve->CreateParam(0.3), curve->CreateParam(0.9)); // less than before it was extrapolated
    short along = 1;
    // The wire gets the addresses of one curve, one range and one direction, all locals, which
    // must therefore live until Run() is done.
    VEXTopWire wire(driver.Factory(), nullptr, 1, &given, &seen, &along);
    wire.Run();
    return driver.Add(wire.GetResult());
  }
  // Returns the vertices in the order of the body. Comparing two results by index relies on that
  // order staying the same across a write.
  static std::vector<VEXMathPoint> CornersOf(const VEXISpecObject_var& feature) {
    VEXListPtrVEXCell vertices;
    FindBodyInSpec(feature)->GetAllCells(vertices, 0);
    std::vector<VEXMathPoint> corners;
    for (const VEXCell* vertex : vertices)
      corners.push_back(static_cast<const VEXVertex*>(vertex)->GetMathPoint());
    return corners;
  }
};

} // namespace

// Cutting off margins needs geometry of its own, so the object count is compared to show that none
// of it stays in the factory after reading.
TEST_F(ExtrapolatedTest, ReadingLeavesNothingInThePart) {
  const VEXISpecObject_var plain = driver.AddSurface(Waves(5, 4), 3, 2);
  for (const VEXISpecObject_var& feature : {Sheet(), Wire(), plain}) {
    const int objects = driver.Factory()->GetNumberOfObjects();
    const Poles poles(feature);
    Grid grid;
    EXPECT_EQ(VEXKyCPServices::DecodeAndUpdateSpecGrid(feature, grid), S_OK);
    EXPECT_EQ(driver.Factory()->GetNumberOfObjects(), objects);
  }
  const VEXGeometry* own = nullptr;
  // With no margins to remove the call answers S_FALSE, which is not an error, and hands out the
  // feature's own geometry instead of a copy.
  EXPECT_EQ(VEXKyCPServices::GetDeextrapolatedGeometry(plain, own), S_FALSE);
  EXPECT_EQ(own, GeometryOf(plain));
}

// First writes back unchanged data and expects the visible corners to stay. Then new features are
// changed right after their first read, without an unchanged write in between.
TEST_F(ExtrapolatedTest, WhatIsWrittenBackShowsAsItWasRead) {
  for (const VEXISpecObject_var& feature : {Sheet(), Wire()}) {
    const std::vector<VEXMathPoint> before = CornersOf(feature);
    Poles poles(feature);
    const VEXMathPoint first = poles.grid(0, 0);
    // The grid must start at a corner that can be seen, not at the end of the hidden margin.
    EXPECT_TRUE(std::any_of(before.begin(), before.end(), [&](auto& at) { return at.DistanceTo(first) < 1e-6; }));
    EXPECT_EQ(poles.WriteInto(feature), S_OK);
    const std::vector<VEXMathPoint> after = CornersOf(feature);
    for (std::size_t i = 0; i < before.size(); ++i)
      EXPECT_LT(after[i].DistanceTo(before[i]), 1e-6);
  }
  for (const VEXISpecObject_var& feature : {Sheet(), Wire()}) { // changed at once
    Poles poles(feature);
    // Row 0 rises by 3, row 1 by 4 and so on, so the shape is truly changed and not merely
    // shifted.
    for (int i = 0; i < poles.grid.GetNbRows(); ++i)
      for (int j = 0; j < poles.grid.GetNbColumns(); ++j)
        poles.grid(i, j).z += 3 + i;
    EXPECT_EQ(poles.WriteInto(feature), S_OK);
    ExpectEqual(Poles(feature).grid, poles.grid);
    const std::vector<VEXMathPoint> corners = CornersOf(feature);
    const int lastRow = poles.grid.GetNbRows() - 1, lastColumn = poles.grid.GetNbColumns() - 1;
    // The first and last poles are corners of the written patch, so the body must have vertices
    // exactly there.
    for (const VEXMathPoint& pole : {poles.grid(0, 0), poles.grid(lastRow, lastColumn)})
      EXPECT_TRUE(std::any_of(corners.begin(), corners.end(), [&](auto& at) { return at.DistanceTo(pole) < 1e-6; }));
  }
}

// One weight of 3 among twenty makes the surface truly rational. Clearing only the flag must be
// enough to make it plain, although the old weights are still passed along.
TEST_F(ControlPointsTest, ARationalSurfaceBecomesPlain) {
  std::vector<double> weights(20, 1.0);
  weights[7] = 3;
  const VEXKnotVector u(3, 0, 2), v(3);
  const VEXISpecObject_var feature =
      driver.Add(driver.Factory()->CreateNurbsSurface(u, v, 1, Waves(5, 4), weights.data()));
  Poles poles(feature);
  EXPECT_EQ(poles.rational, 1);
  poles.rational = 0;
  EXPECT_EQ(poles.WriteInto(feature), S_OK);
  EXPECT_EQ(Poles(feature).rational, 0);
}

// A point in space gives the angle on the cylinder only up to whole turns, so writing has to
// choose the turn that keeps the control points together. The ranges end at the seam, start there
// in reverse, cross it and start at zero.
TEST_F(ControlPointsTest, ACurveOnAClosedSurfaceStaysAcrossTheSeam) {
  const VEXSurface_var pipe =
      VEXWrap(driver.Factory(), Handle(Geom_Surface)(new Geom_CylindricalSurface(gp_Ax3(), 20)));
  for (const auto& [from, to] : {std::pair(4.0, VEX2PI), {VEX2PI, 4.0}, {5.0, 7.5}, {0.0, 2.0}}) {
    // Spaces the angles evenly: from 5 to 7.5 they are 5, 5.83, 6.67 and 7.5. If the last two were
    // brought back below a full turn, about 6.28, the middle of the curve would land elsewhere.
    const double uv[] = {from, 0, from + (to - from) / 3, 5, to - (to - from) / 3, 9, to, 10};
    VEXPNurbs* curve = driver.Factory()->CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, pipe);
    Grid grid;
    ASSERT_EQ(VEXKyCPServices::DecodeGeometryGrid(curve, grid), S_OK);
    const VEXMathPoint middle = curve->EvalPoint(curve->CreateParam(0.5));
    const VEXKnotVector knots(3);
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(curve, grid, &knots, nullptr, 0, nullptr, 0, 0), S_OK);
    EXPECT_LT(curve->EvalPoint(curve->CreateParam(0.5)).DistanceTo(middle), 1e-6) << from << " to " << to;
  }
}

// This tube is closed but its v range ends at 0 and 1, so unlike on the cylinder control points
// cannot run past the seam. They are held at the border they would cross.
TEST_F(ControlPointsTest, ACurveOnASplineTubeStaysBesideItsSeam) {
  Grid net(2, 13);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 13; ++j) // the last one is the first
      net(i, j) = {30. * i, 20 * std::sin(j % 12 * VEXPI / 6), 20 * std::cos(j % 12 * VEXPI / 6)};
  VEXSurface* tube = driver.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(3, 0, 10), 0, net, nullptr);
  const auto at = [tube](double v) { return tube->EvalPoint(tube->CreateParam(0.5, v)); };
  const VEXKnotVector knots(3);
  // Each case gives the v values at the start, the places the points are moved to, and the values
  // expected after writing. In the first, 0.96 moves to 0.05, which is 1.05 when followed over the
  // seam, and is held at 1. In the fourth, three of four points lie beyond the seam, so the curve
  // changes sides and only the 0.95 is held, at 0.
  const struct {
    double from[4], to[4], reached[4]; // where the control points go round the tube
  } cases[] = {
      {{0.7, 0.8, 0.9, 0.96}, {0.7, 0.8, 0.9, 0.05}, {0.7, 0.8, 0.9, 1}},      // the end, over the seam
      {{0.1, 0.2, 0.3, 0.4}, {0.95, 0.2, 0.3, 0.4}, {0, 0.2, 0.3, 0.4}},       // and back
      {{0.6, 0.7, 0.8, 0.9}, {0.8, 0.9, 0, 0.1}, {0.8, 0.9, 1, 1}},            // all of it, up to its middle
      {{0.6, 0.7, 0.8, 0.9}, {0.95, 0.05, 0.15, 0.25}, {0, 0.05, 0.15, 0.25}}, // and beyond
      {{0, 0.4, 0.7, 1}, {0, 0.35, 0.7, 1}, {0, 0.35, 0.7, 1}},                // all round
  };
  for (const auto& c : cases) {
    std::vector<double> uv;
    for (const double v : c.from)
      uv.insert(uv.end(), {0.5, v});
    VEXPNurbs* curve = driver.Factory()->CreatePNurbs(knots, 0, uv.data(), nullptr, tube);
    Grid before, grid;
    ASSERT_EQ(VEXKyCPServices::DecodeGeometryGrid(curve, before), S_OK);
    grid = before;
    for (int i = 0; i < 4; ++i)
      grid(i, 0) = at(c.to[i]);
    // Compares v only, as all points keep u = 0.5. Control points count from 1 on the curve.
    const auto expect = [&](const double(&expected)[4]) {
      for (int i = 0; i < 4; ++i) {
        VEXSurParam param;
        curve->GetOneControlPoint(i + 1, param);
        EXPECT_NEAR(param.GetV(), expected[i], 1e-6) << i << " of " << c.from[0] << " to " << c.to[0];
      }
    };
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(curve, grid, &knots, nullptr, 0, nullptr, 0, 0), S_OK);
    expect(c.reached);
    // Writing the first grid again must restore the starting values, even though some points were
    // held at the border in between.
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(curve, before, &knots, nullptr, 0, nullptr, 0, 0), S_OK);
    expect(c.from);
  }
}

// Control points may lie outside the sheet as long as the curve stays on it. Pulling them back to
// the border would change its shape.
TEST_F(ControlPointsTest, ACurveOnASurfaceKeepsItsControlPointsBeyondTheBorder) {
  Grid corners(2, 2);
  for (int k = 0; k < 4; ++k)
    corners(k / 2, k % 2) = {50.0 * (k / 2), 50.0 * (k % 2), 0};
  VEXSurface* sheet = driver.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
  // The inner points have v = 1.1, which is y = 55 on a sheet 50 wide.
  const double uv[] = {0.05, 0.3, 0.35, 1.1, 0.65, 1.1, 0.95, 0.3};
  VEXPNurbs* curve = driver.Factory()->CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, sheet);
  Grid grid;
  ASSERT_EQ(VEXKyCPServices::DecodeGeometryGrid(curve, grid), S_OK);
  const VEXKnotVector knots(3);
  for (const double move : {0.0, 2.0}) { // one of the inner ones, along the border
    grid(1, 0).x += move;
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(curve, grid, &knots, nullptr, 0, nullptr, 0, 0), S_OK);
    const VEXMathPoint middle = curve->EvalPoint(curve->CreateParam(0.5));
    // The middle of the cubic is (p0 + 3 p1 + 3 p2 + p3) / 8. For v that is (0.3 + 3.3 + 3.3 +
    // 0.3) / 8 = 0.9, so y = 45; held at the border it would be 41.25. Moving p1 by 2 shifts x by
    // 3 * 2 / 8 = 0.75.
    EXPECT_LT(middle.DistanceTo({25 + 3 * move / 8, 45, 0}), 1e-6) << move;
  }
}
