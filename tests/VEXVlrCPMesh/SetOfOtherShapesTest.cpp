/*
 * Plays a user who edits control points with the mouse, on shapes with rules of their own: curves
 * on a surface or through points, Bezier arcs, sewn faces, and features that are removed
 * meanwhile. A case adds features through hand, passes them to Edit, drags, and compares two nets:
 * Shown, the one under edit, and Written, the one in the feature. The flag writes decides whether
 * a drag reaches the feature, and changes counts the reported modifications. Settings and
 * environment variables are put in place before Edit.
 */
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS_Face.hxx>

#include "ControlPointDesk.h"
#include "EnvironmentVariable.h"
#include "LifeCycleObject.h"
#include "VEXDocument.h"
#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXIKyDatumFactory.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXIPHKFactory.h"
#include "VEXKernelBridge.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXScopeExit.h"

namespace {

constexpr double closely = 0.002;

struct SetOfOtherShapes : testing::Test, ControlPointDesk {
  // With poles 10 apart the roof is 20 wide in x. Row heights 0, 10, 0 give it the height 20 * u *
  // (1 - u), where u is the distance from its start divided by 20, so the crest is only 5 high.
  VEXISpecObject_var AddRoof(double x) { // three rows, the middle one 10 higher
    VEXMathGridOfPoints roof = Net(3, 3, {x, 0, 0});
    for (int j = 0; j < 3; ++j)
      roof(1, j).z = 10;
    return hand.AddSurface(roof);
  }
  // The four poles are pairs of surface parameters, not points in space. Pole 1 is (0.4, 0.8), so
  // on a roof that starts at 0 it lies at x = 8, y = 16, with the height 20 * 0.4 * 0.6 = 4.8.
  VEXISpecObject_var AddCurveOn(const VEXISpecObject_var& roof) {
    VEXGeometry* surface = nullptr;
    GetGeometryFromSpec(roof, surface);
    const double uv[] = {0.1, 0.1, 0.4, 0.8, 0.6, 0.1, 0.9, 0.9};
    return hand.Add(hand.Factory()->CreatePNurbs(VEXKnotVector(3), 0, uv, nullptr, dynamic_cast<VEXSurface*>(surface)));
  }
  VEXISpecObject_var Join(std::initializer_list<VEXISpecObject_var> through) {
    VEXListValVEXISpecObject_var all;
    for (const VEXISpecObject_var& point : through)
      all.Append(point);
    return VEXIKyFeaturesFactory_var(hand.Document()->GetPartContainer())->Create3DCurve(all);
  }
};

} // namespace

TEST_F(SetOfOtherShapes, ACurveOnASurfaceStaysThere) {
  const VEXISpecObject_var roof = AddRoof(0);
  const VEXISpecObject_var curve = AddCurveOn(roof);
  hand.Centre({10, 10, 0});
  Edit({curve});
  const VEXMathPoint from = Shown(curve)(1, 0);
  EXPECT_GT(from.z, 1);
  Drag(from, {3, -2, 0});
  const VEXMathPoint to = Shown(curve)(1, 0);
  // The roof sets the height, so only x and y are held against the drag. From about (8, 16) the
  // pole goes to (11, 14), where the roof is 20 * 0.55 * 0.45 = 4.95 high.
  EXPECT_NEAR(std::hypot(to.x - from.x - 3, to.y - from.y + 2), 0, 0.05);
  const double u = to.x / 20;
  EXPECT_NEAR(to.z, 20 * u * (1 - u), closely); // the height of the roof there
  EXPECT_NEAR(Written(curve)(1, 0).DistanceTo(to), 0, closely);
  hand.Push("SelectAllButton");
  hand.Push("PlaneProjectionButton"); // under the roof
  for (int i = 0; i < 4; ++i) {
    const VEXMathPoint there = Shown(curve)(i, 0);
    EXPECT_NEAR(there.z, there.x * (1 - there.x / 20), closely);
    EXPECT_NEAR(Written(curve)(i, 0).DistanceTo(there), 0, closely);
  }
}

TEST_F(SetOfOtherShapes, WhatOthersPutInThePlaceOfACurveIsLedWhereItLies) {
  const VEXISpecObject_var edited = AddCurveOn(AddRoof(0)), elsewhere = AddCurveOn(AddRoof(30)),
                           free = hand.AddCurve({{30, 30, 5}, {40, 35, 5}, {50, 30, 5}});
  hand.Centre({30, 15, 0});
  Edit({edited});
  for (const VEXISpecObject_var& other : {elsewhere, free}) {
    {
      // The feature under edit gets the geometry of another one. Edit is not called again, so the
      // editor has to take up the new poles by itself.
      const VEXEventScope event;
      VEXIKyDatumFactory_var(hand.Document()->GetPartContainer())->UpdateDatum(edited, other);
    }
    const VEXMathPoint from = Shown(edited)(1, 0);
    EXPECT_NEAR(from.DistanceTo(Written(other)(1, 0)), 0, closely);
    Drag(from, {2, -2, 0});
    const VEXMathPoint to = Shown(edited)(1, 0);
    EXPECT_NEAR(std::hypot(to.x - from.x - 2, to.y - from.y + 2), 0, 0.05);
    // On the second roof x goes from 38 to 40, so u = 0.5 and the height is 5. The free curve goes
    // from 40 to 42, where that roof would be 4.8 high, so a pole still led on it would miss the
    // expected 5.
    const double u = (to.x - 30) / 20;
    EXPECT_NEAR(to.z, other == free ? 5 : 20 * u * (1 - u), closely);
    EXPECT_NEAR(Written(edited)(1, 0).DistanceTo(to), 0, closely);
  }
}

TEST_F(SetOfOtherShapes, ACurveThroughPointsFollowsTheHandUnlessItsPointLiesOnAnotherCurve) {
  writes = false; // it would be built anew from its points
  const auto point = [this](const VEXMathPoint& place) {
    return VEXIKyDatumFactory_var(hand.Document()->GetPartContainer())->CreatePoint(place);
  };
  const VEXISpecObject_var rail = hand.AddCurve({{0, -30, 0}, {0, 0, 0}});
  const VEXISpecObject_var on =
      VEXIPHKFactory_var(hand.Document()->GetPartContainer())->CreatePointOnCurve(rail, {}, {}, 1, 0);
  const VEXISpecObject_var curve = Join({on, point({30, 10, 0}), point({60, 0, 0})});
  hand.Centre({30, 0, 0});
  Edit({curve});
  for (const auto& [pole, follows] : {std::pair(0, false), {2, true}}) {
    const VEXMathPoint from = Shown(curve)(pole, 0);
    // Even the drag that moves nothing counts as one change, so the count starts at 0 in each
    // pass.
    changes = 0;
    Drag(from, {2, 5, 0});
    EXPECT_NEAR(Shown(curve)(pole, 0).DistanceTo(from), follows ? std::hypot(2, 5) : 0, closely);
    EXPECT_EQ(changes, 1);
    const VEXMathGridOfPoints before = Shown(curve);
    hand.Push("LinearLawButton"); // what was left alone stays so, and one point has nothing to bend
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Shown(curve)(0, 0), before(0, 0));
    // Puts the law back, or the drag of the second pass would start with the linear one.
    hand.Push("ConstantLawButton");
  }
}

TEST_F(SetOfOtherShapes, EachPointFollowsTheTangentsOfItsOwnElement) {
  Settings().SetCptSelectionMode(1);
  Set("Support", 4);
  // The curve comes first in the edit, and its tangents run along x. Were they used for the roof
  // too, its first row would move by (5, 0, 0) instead of about (3.54, 0, 3.54).
  const VEXISpecObject_var curve = hand.AddCurve({{-40, 0, 0}, {-30, 0, 0}, {-20, 0, 0}}), roof = AddRoof(20);
  hand.Centre({10, 10, 0});
  Edit({curve, roof});
  const VEXMathGridOfPoints before = Shown(roof);
  const VEXMathVector up(std::sqrt(0.5), 0, std::sqrt(0.5)); // of its first row
  // The drag starts 2 along the tangent from the pole, not on the pole itself. Row 1 is the crest,
  // where the tangent is level, so the same 5 takes it along x.
  Drag(before(0, 1) + up * 2, up * 5);
  const VEXMathGridOfPoints after = Shown(roof);
  for (int j = 0; j < 3; ++j) {
    EXPECT_NEAR(after(0, j).DistanceTo(before(0, j) + up * 5), 0, closely);
    EXPECT_NEAR(after(1, j).DistanceTo(before(1, j) + VEXMathVector(5, 0, 0)), 0, closely);
  }
}

TEST_F(SetOfOtherShapes, BezierPatchesStayJoinedSmoothly) {
  setenv("VEXKyCPManipulationBezier", "1", 1);
  const VEXScopeExit after([] { unsetenv("VEXKyCPManipulationBezier"); });
  Settings().SetBezierManipulationMode(1);
  writes = false;
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < 5; ++i)
    poles.emplace_back(30 * i, 0, 0);
  const VEXISpecObject_var curve = hand.AddCurve(poles, 3); // two arcs
  hand.Centre({60, 0, 0});
  Edit({curve});
  const VEXMathGridOfPoints before = Shown(curve);
  // Two cubic arcs of 4 poles that share one make 4 + 4 - 1 = 7. Row 3 is the shared pole, and its
  // neighbours have to move by the same 9 to keep the tangent continuous there.
  ASSERT_EQ(before.GetNbRows(), 7);
  Drag(before(3, 0), {0, 9, 0}, 3);
  const double expected[] = {0, 0, 9, 9, 9, 0, 0};
  for (const char* law : {"", "LinearLawButton"}) {
    if (*law)
      hand.Push(law);
    for (int i = 0; i < 7; ++i)
      EXPECT_NEAR(Shown(curve)(i, 0).y, expected[i], closely) << law << i;
  }
}

TEST_F(SetOfOtherShapes, AnotherOrderKeepsWhatWasDraggedOfBezierPatches) {
  const EnvironmentVariable wanted("VEXKyCPManipulationBezier");
  Settings().SetBezierManipulationMode(1);
  withTags = 1;
  std::vector<VEXMathPoint> poles;
  for (int i = 0; i < 5; ++i)
    poles.emplace_back(30 * i, 0, 0);
  for (const bool isWritten : {false, true}) {
    writes = isWritten;
    const VEXISpecObject_var curve = hand.AddCurve(poles, 3); // two arcs
    hand.Centre({60, 0, 0});
    Edit({curve});
    Drag(Shown(curve)(3, 0), {0, 9, 0}, 3);
    ASSERT_NEAR(Shown(curve)(3, 0).y, 9, closely);
    EXPECT_NEAR(Written(curve)(3, 0).y, isWritten ? 9 : 0, closely);
    EXPECT_EQ(points->SetOrderValues(curve, 6, 1), S_OK);
    // Two arcs of order 6 that share a pole have 6 + 6 - 1 = 11 rows, and 11 / 2 = 5 is the shared
    // one.
    const VEXMathGridOfPoints now = Written(curve);
    EXPECT_NEAR(now(now.GetNbRows() / 2, 0).y, 9, closely) << "where the arcs meet";
    EXPECT_EQ(Shown(curve).GetNbRows(), now.GetNbRows());
    // Undo takes back the order but not the drag, even when the drag was never written.
    hand.Undo();
    EXPECT_NEAR(Shown(curve)(3, 0).y, 9, closely);
    LifeCycleObject_var(curve)->remove();
  }
}

TEST_F(SetOfOtherShapes, FacesThatShareABorderMoveAsOne) {
  Set("ManipulationFilter", 1); // lines
  BRepBuilderAPI_Sewing joined;
  for (const double x : {0, 20})
    joined.Add(BRepBuilderAPI_MakeFace(VEXKernelSurface(hand.Factory()->CreateNurbsSurface(
                                           VEXKnotVector(2), VEXKnotVector(2), 0, Net(3, 3, {x, 0, 0}), nullptr)),
                                       1e-7)
                   .Face());
  joined.Perform();
  std::vector<VEXISpecObject_var> sheets;
  for (TopExp_Explorer face(joined.SewedShape(), TopAbs_FACE); face.More(); face.Next()) {
    const VEXEventScope event;
    sheets.push_back(hand.Add(VEXBodyOf(hand.Factory(), face.Current())));
  }
  hand.Centre({20, 10, 0});
  Edit({sheets[0], sheets[1]});
  hand.Push("GlobalButton");
  // This is a third of the way between the poles at y = 0 and y = 10, so the pointer meets the
  // line and not a pole. The border is the last row of the first sheet and the first row of the
  // second, which relies on the faces coming out in the order they were added.
  Drag({20, 10. / 3, 0}, {3, 2, 0}, 2);
  for (int j = 0; j < 3; ++j) {
    EXPECT_NEAR(Written(sheets[0])(2, j).DistanceTo(VEXMathPoint(23, 10 * j + 2, 0)), 0, closely);
    EXPECT_NEAR(Written(sheets[1])(0, j).DistanceTo(VEXMathPoint(23, 10 * j + 2, 0)), 0, closely);
  }
}

TEST_F(SetOfOtherShapes, AFeatureThatOthersRemoveIsNotEditedAnyMore) {
  const VEXISpecObject_var gone = hand.AddSurface(Net(3, 3)), stays = hand.AddSurface(Net(3, 3, {60, 0, 0}));
  hand.Centre({40, 10, 0});
  Edit({gone, stays});
  {
    const VEXEventScope event;
    VEXVar<LifeCycleObject>(gone)->remove();
  }
  Drag({10, 10, 0}, {1, 2, 0});
  EXPECT_EQ(changes, 0);
  hand.Push("SelectAllButton");
  hand.Push("SmoothButton");
  // The list holds positions in the edit, counted from 0. The feature that stays keeps position 1
  // although the one before it is gone.
  VEXRawCollint modified;
  points->GetModifiedFeatures(modified);
  EXPECT_THAT(ListOf(modified), testing::ElementsAre(1));
  Drag({70, 10, 0}, {1, 2, 0});
  EXPECT_NEAR(Shown(stays)(1, 1).DistanceTo({71, 12, 0}), 0, closely);
}

TEST_F(SetOfOtherShapes, OneThatUndoBringsBackIsEditedAgain) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(3, 3));
  Edit({sheet});
  {
    const VEXEventScope event;
    // The removal needs a transaction of its own, so that Undo brings the sheet back and does not
    // also take back its creation.
    VEXDiaNoEngine::NewTransaction();
    VEXVar<LifeCycleObject>(sheet)->remove();
  }
  hand.Undo();
  hand.Redo();
  Drag({10, 10, 0}, {1, 2, 0});
  EXPECT_EQ(changes, 0);
  hand.Undo();
  Drag({10, 10, 0}, {1, 2, 0});
  EXPECT_NEAR(Written(sheet)(1, 1).DistanceTo({11, 12, 0}), 0, closely);
}
