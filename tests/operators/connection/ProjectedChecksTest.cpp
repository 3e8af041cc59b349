/*
 * Tests three kinds of operator that measure how geometry meets: a face border against another
 * face, a border against a mirror plane, and the end of a curve against another curve or point.
 * Sheets, factory and data come from the Joint fixture. A test hands geometry over through
 * setters, calls Run and then reads gaps and angles into variables preset to -1. Run answers 1 for
 * a measurement and 0 when input is incomplete or the gap exceeds the neighbors tolerance. Several
 * tests reuse one operator with changed inputs, and compare the factory's object count to show
 * that measuring leaves no geometry behind.
 */
#include "Joint.h"
#include "VEXInputError.h"
#include "VEXKernelBridge.h"
#include "VEXKyCrvExtremityProjectionCCKOper.h"
#include "VEXKySurfBorderProjectionCCKOper.h"
#include "VEXKySurfMirrorCCKOper.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>

namespace {

class ProjectedChecks : public Joint {
protected:
  VEXEdge* Edge(const VEXMathPoint& from, const VEXMathPoint& to) {
    // The second argument picks the dimension of the cells, 1 for edges here and 2 for faces
    // further down. The list counts from 1, so [1] is the first edge; a cell of another type would
    // come out of the cast as null.
    return dynamic_cast<VEXEdge*>(All(Line(from, to), 1)[1]);
  }
};

} // namespace

TEST_F(ProjectedChecks, ABorderIsMeasuredAgainstTheFaceWithOrWithoutItsEdge) {
  // A slope of 0.2 against a flat sheet gives atan(0.2), about 11.31 degrees.
  const double angle = std::atan(0.2) * VEXRadianToDegree;
  // The two sheets get different turns in each pass, 0 with 7 up to 7 with 0, so the result must
  // not depend on how either one is turned.
  for (int turn = 0; turn < 8; ++turn)
    for (const bool hasBoth : {true, false}) {
      // Only the pass with both edges lifts the second sheet, by 0.1. With the border edge alone
      // the sheets touch and the expected gap is 0.
      const Sheet first = Make({.turn = turn, .away = -1}),
                  second = Make({.lift = hasBoth ? 0.1 : 0, .slope = 0.2, .turn = 7 - turn});
      // Counted after the sheets are made, so that only objects left over by the operator would
      // change the number.
      const int before = factory.GetNumberOfObjects();
      const auto check = Own(VEXCreateKySurfBorderProjectionCCKOper(&factory, &data));
      check->SetFaces(first.face, second.face);
      if (hasBoth)
        check->SetEdges(first.edge, second.edge);
      else
        check->SetBorderEdge(first.edge);
      // The second run must give the same values as the first, which fails if maxima or temporary
      // geometry are carried over.
      for (int again = 0; again < 2; ++again) {
        ASSERT_EQ(check->Run(), 1) << turn << hasBoth;
        double gap = -1, sharp = -1;
        check->GetMaxGap(gap), check->GetMaxAngle(sharp, 0);
        EXPECT_NEAR(gap, hasBoth ? 0.1 : 0, 1e-6);
        EXPECT_NEAR(sharp, angle, 1e-3) << turn << hasBoth;
      }
      EXPECT_EQ(factory.GetNumberOfObjects(), before);
      // A gap of 0.1 is above this tolerance, so the pair no longer counts as neighbors and Run
      // answers 0; the touching pair with its gap of 0 still passes.
      check->SetNeighborsTolerance(0.05);
      EXPECT_EQ(check->Run(), hasBoth ? 0 : 1);
    }
}

TEST_F(ProjectedChecks, AFaceCountsOnOneSideAllAlongABorderThatCrossesItsHole) {
  for (const double place : {5, 15}) { // from one part the hole is nearest, from the other one the rim
    // The plate covers x from 6 to 40 and y from -10 to 30. The hole covers x from 7 to 15, and y
    // from 1 to 9 for place 5 or from 11 to 19 for place 15, so just a strip 1 wide is left
    // between the hole and the rim at x = 6.
    BRepBuilderAPI_MakeFace plate(gp_Pln(), 6, 40, -10, 30);
    const gp_Circ hole(gp_Ax2(gp_Pnt(11, place, 0), gp::DZ()), 4);
    // A circle about +Z runs counterclockwise on this plane and would enclose material. Reversed,
    // it bounds a hole instead.
    plate.Add(TopoDS::Wire(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(hole)).Wire().Reversed()));
    const Sheet wall = Make({.length = 20, .slope = 2});
    const auto check = Own(VEXCreateKySurfBorderProjectionCCKOper(&factory, &data));
    check->SetFaces(wall.face, static_cast<VEXFace*>(All(VEXBodyOf(&factory, plate.Face()), 2)[1]));
    check->SetBorderEdge(wall.edge);
    ASSERT_EQ(check->Run(), 1);
    double least = -1, most = -1;
    check->GetMinAngle(least, 0), check->GetMaxAngle(most, 0);
    // Equal extremes mean that the plate was taken on the same side at each measured point. If the
    // side flipped between the part over the hole and the part over the plate, the two angles
    // would differ.
    EXPECT_NEAR(least, most, 1e-3) << place;
  }
}

TEST_F(ProjectedChecks, HalfOfTheInputIsNone) {
  const Sheet first = Make({.away = -1}), second = Make({});
  const auto check = Own(VEXCreateKySurfBorderProjectionCCKOper(&factory, &data));
  // Run is called before there is any input, then with one edge missing, and later with one face
  // missing; each time it must answer 0 and not fail harder.
  EXPECT_EQ(check->Run(), 0);
  check->SetFaces(first.face, second.face);
  check->SetEdges(first.edge, nullptr);
  EXPECT_EQ(check->Run(), 0);
  check->SetEdges(first.edge, second.edge);
  EXPECT_EQ(check->Run(), 1);
  // The operator has just run with success, so this also shows that the earlier result does not
  // survive the loss of an input.
  check->SetFaces(first.face, nullptr);
  EXPECT_EQ(check->Run(), 0);
  double gap = -1;
  check->GetGap(0, gap);
  // With no result the getter leaves the caller's variable as it was.
  EXPECT_EQ(gap, -1);
  EXPECT_FALSE(VEXCreateKySurfBorderProjectionCCKOper(&factory, nullptr));
}

TEST_F(ProjectedChecks, ASurfaceIsMeasuredAgainstItsImage) {
  // The plane stands 0.1 away from the border of the sheets. The gap expected below is this
  // distance to the plane, not the 0.2 between the border and its reflection.
  VEXPlane* plane = factory.CreatePlane({VEXMathPoint(9.9, 0, 0), VEXMathDirection(1, 0, 0)});
  for (int turn = 0; turn < 4; ++turn) {
    const Sheet sheet = Make({.slope = 0.2, .turn = turn});
    const int before = factory.GetNumberOfObjects();
    VEXKySurfMirrorCCKOper* made = nullptr;
    ASSERT_EQ(VEXCreateKySurfMirrorCCKOper(&factory, &data, made), S_OK);
    const auto check = Own(made);
    check->SetBorderPCurve(sheet.curve), check->SetMirrorPlane(plane);
    ASSERT_EQ(check->Run(), 1);
    double gap = -1, angle = -1;
    check->GetMaxGap(gap), check->GetMaxAngle(angle, 0);
    EXPECT_NEAR(gap, 0.1, 1e-6);
    EXPECT_NEAR(angle, std::atan(0.2) * VEXRadianToDegree, 1e-3);
    VEXSurface* surface = sheet.face->GetSurface();
    // A diagonal in the parameters of the surface, so both u and v change along it. Such a border
    // is refused with an exception, while a null border just makes Run answer 0.
    VEXPLine* slant = factory.CreatePLine(surface, surface->CreateParam(0, 0), surface->CreateParam(1, 1));
    check->SetBorderPCurve(slant);
    EXPECT_THROW(check->Run(), VEXFrFOpeInputError);
    factory.Remove(slant);
    check->SetBorderPCurve(nullptr);
    EXPECT_EQ(check->Run(), 0);
    // The check is still alive here and one of its runs has thrown, yet nothing of its own may
    // remain in the factory. The slanted line had to be removed first because the test made it.
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(ProjectedChecks, AnImageBeginsAtTheBorderAndAnySurfaceHasOne) {
  VEXPlane* plane = factory.CreatePlane({VEXMathPoint(0, 0, 0), VEXMathDirection(1, 0, 0)});
  const auto gapAlong = [&](VEXPCurve* border) {
    VEXKySurfMirrorCCKOper* made = nullptr;
    VEXCreateKySurfMirrorCCKOper(&factory, &data, made);
    const auto check = Own(made);
    check->SetBorderPCurve(border), check->SetMirrorPlane(plane);
    // Stays -1 when Run fails, so a comparison with 0 also catches a border that could not be
    // measured.
    double gap = -1;
    if (check->Run())
      check->GetMaxGap(gap);
    return gap;
  };
  VEXMathGridOfPoints poles(3, 2); // the parabola z = -x² / 100, from x = -5 to 30
  for (int j = 0; j < 2; ++j) {
    poles(0, j) = {-5, 20.0 * j, -0.25};
    poles(1, j) = {12.5, 20.0 * j, 1.5};
    poles(2, j) = {30, 20.0 * j, -9};
  }
  VEXSurface* hood = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 0, poles, nullptr);
  // The x of the poles is evenly spaced, hence x = -5 + 35u, and u = 1/7 is the line x = 0 where
  // the parabola touches z = 0. The border lies inside the surface, which goes on to both sides of
  // the plane.
  EXPECT_NEAR(gapAlong(factory.CreatePLine(hood, hood->CreateParam(1.0 / 7, 0), hood->CreateParam(1.0 / 7, 1))), 0,
              1e-6);
  // The profile is drawn in the plane x = 0, so a border that coincides with it has no gap to the
  // mirror plane.
  const VEXMathPoint profile[] = {{0, 20, 0}, {0, 25, 10}, {0, 20, 20}};
  VEXSurface* turned = factory.CreateRevolution(factory.CreateNurbsCurve(VEXKnotVector(2), 0, {3, profile}, nullptr),
                                                {VEXMathPoint(0, 0, 0), VEXMathDirection(0, 0, -1)}, VEXPIBY2);
  VEXSurLimits limits;
  turned->GetLimits(limits);
  EXPECT_NEAR(gapAlong(factory.CreatePLine(turned, limits.GetLow(),
                                           turned->CreateParam(limits.GetLow().GetU(), limits.GetHigh().GetV()))),
              0, 1e-6);
}

/// Flat up to the crease, then rising.
TEST_F(ProjectedChecks, AlongACreaseTheFaceTellsTheSideThatIsMirrored) {
  VEXMathGridOfPoints poles(3, 2);
  for (int i = 0; i < 6; ++i)
    poles(i / 2, i % 2) = {10.0 * (i / 2), 20.0 * (i % 2), i < 4 ? 0.0 : 2.0};
  VEXSurface* roof = factory.CreateNurbsSurface(VEXKnotVector(1, 0, 2), VEXKnotVector(1), 0, poles, nullptr);
  VEXSurLimits whole;
  roof->GetLimits(whole);
  double u[3], v[2];
  whole.GetExtremities(u[0], v[0], u[2], v[1]);
  // Halfway between the outer parameters lies the crease at x = 10, where the mirror plane stands
  // too.
  u[1] = (u[0] + u[2]) / 2;
  VEXKySurfMirrorCCKOper* made = nullptr;
  VEXCreateKySurfMirrorCCKOper(&factory, &data, made);
  const auto check = Own(made);
  check->SetBorderPCurve(factory.CreatePLine(roof, roof->CreateParam(u[1], v[0]), roof->CreateParam(u[1], v[1])));
  check->SetMirrorPlane(factory.CreatePlane({VEXMathPoint(10, 0, 0), VEXMathDirection(1, 0, 0)}));
  for (const int side : {0, 1}) {
    // Side 0 spans u[0] to u[1], the flat half, and side 1 spans u[1] to u[2], the rising half.
    // The border is the same for both, so only the face can tell which tangent to use.
    const VEXSurLimits limits(roof->CreateParam(u[side], v[0]), roof->CreateParam(u[side + 1], v[1]));
    check->SetFace(static_cast<VEXFace*>(All(Run(VEXCreateTopSkin(&factory, &data, roof, limits)), 2)[1]));
    double angle = -1;
    ASSERT_EQ(check->Run(), 1);
    check->GetMaxAngle(angle, 0);
    EXPECT_NEAR(angle, side ? std::atan(0.2) * VEXRadianToDegree : 0, 1e-3);
  }
}

TEST_F(ProjectedChecks, ABranchFindsItsPlaceAnewInEachRun) {
  // The stem runs along the x axis towards the origin and the branch leaves it at 45 degrees. The
  // distances of the branch's ends are therefore their y values, 0.2 and 10.2.
  VEXEdge *branch = Edge({20, 0.2, 0}, {30, 10.2, 0}), *stem = Edge({100, 0, 0}, {0, 0, 0});
  const int before = factory.GetNumberOfObjects();
  const auto check = Own(VEXCreateKyCrvExtremityProjectionCCKOper(&factory, &data));
  EXPECT_EQ(check->Run(), 0);
  check->SetEdges(branch, stem);
  const struct {
    VEXVertex* vertex;
    double distance;
  } cases[] = {{branch->GetStartVertex(), 0.2}, {branch->GetEndVertex(), 10.2}};
  for (const auto& c : cases) {
    check->SetExtremityVertex(c.vertex);
    ASSERT_EQ(check->Run(), 1);
    double distance = -1, angle = -1;
    VEXMathPoint at;
    check->GetDistance(distance), check->GetAngle(angle), check->GetPoint(at);
    EXPECT_NEAR(distance, c.distance, 1e-9);
    // Depending on the directions of the curves the angle may come out as 45 or 135; both describe
    // the same lines.
    EXPECT_NEAR(std::min(angle, 180 - angle), 45, 1e-6);
    // The point reported is the extremity itself, not its foot on the stem.
    EXPECT_NEAR(at.DistanceTo(c.vertex->GetMathPoint()), 0, 1e-9);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);

  VEXPoint *end = factory.CreatePoint({20, 0.2, 0}), *aside = factory.CreatePoint({23, 0, 0});
  double distance = -1;
  // The edges are still set, but points go first: the result is the straight distance between the
  // two, hypot(3, 0.2) or about 3.007, and not the 0.2 to the stem.
  check->SetPoints(end, aside);
  EXPECT_EQ(check->Run(), 1);
  check->GetDistance(distance);
  EXPECT_NEAR(distance, std::hypot(3, 0.2), 1e-9);
  check->SetPoints(end, nullptr);
  check->SetExtremityVertex(nullptr);
  EXPECT_EQ(check->Run(), 0);
  check->GetDistance(distance);
  // A failed run sets the distance back to 0, so the value of the run before cannot be read by
  // mistake.
  EXPECT_EQ(distance, 0);
}
