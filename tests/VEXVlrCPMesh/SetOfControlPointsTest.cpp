/*
 * Drives a set of control points as a hand would, with drags, buttons and menus, and compares the
 * feature as written and the mesh as shown with nets worked out beforehand. Settings are made
 * before Edit hands the features over; drags and operations come after. Much turns on the last
 * move: another law or tension bends it again from where it began, a snap starts a new one, and
 * undo or a foreign change can make the set forget it.
 */
#include <functional>

#include "ControlPointDesk.h"
#include "LifeCycleObject.h"
#include "VEXDlgCheckButton.h"
#include "VEXDlgLabel.h"
#include "VEXGeoFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"

namespace {

// Turns plain numbers into matchers with a tolerance, since computed heights seldom equal them
// exactly.
std::vector<testing::Matcher<double>> Near(std::vector<double> values) {
  std::vector<testing::Matcher<double>> all;
  for (const double value : values)
    all.push_back(testing::DoubleNear(value, touch));
  return all;
}
MATCHER_P(IsAt, net, "") {
  // The sizes are compared first: with different ones no point is read, so no index runs past the
  // smaller net.
  bool is = arg.GetNbRows() == net.GetNbRows() && arg.GetNbColumns() == net.GetNbColumns();
  for (int i = 0; is && i < net.GetNbRows(); ++i)
    for (int j = 0; j < net.GetNbColumns(); ++j)
      is &= arg(i, j).DistanceTo(net(i, j)) < touch;
  return is;
}

struct SetOfControlPoints : testing::Test, ControlPointDesk {
  VEXISpecObject_var AddCurve() { // of 7 points along X
    std::vector<VEXMathPoint> poles;
    for (int i = 0; i < 7; ++i)
      poles.emplace_back(10 * i, 0, 0);
    hand.Centre({30, 0, 0});
    return hand.AddCurve(poles);
  }
  /// All chosen, the middle one raised by 9.
  VEXISpecObject_var RaiseCurve(int law, int moves = 1) {
    // In this mode all points are selected, so a drag carries the others along as far as the law
    // lets it.
    Settings().SetCptSelectionMode(1);
    Set("DiffusionLaw", law);
    const VEXISpecObject_var curve = AddCurve();
    Edit({curve});
    Drag({30, 0, 0}, {0, 9, 0}, moves);
    return curve;
  }
  VEXKyCPMesh* MeshOfTakenRow() const {
    VEXKyCPMesh* found = nullptr;
    for (VEXCommand* part : points->GetCommandList())
      if (auto* mesh = dynamic_cast<VEXKyCPMesh*>(part)) {
        VEXKySelManipulatorType type = VEXKySelManipulatorNone;
        mesh->GetManipulatorSelType(type);
        // The first mesh is kept as a fallback; a mesh whose line is held takes its place. Null
        // comes back if the set has no mesh.
        if (!found || type == VEXKySelManipulatorLine)
          found = mesh;
      }
    return found;
  }
  static void Snap(VEXKyCPMesh& mesh, const std::vector<VEXMathPoint>& onto) {
    // The selection is frozen before targets are given, and computing comes last. The assertion
    // leaves Snap alone, not the test.
    ASSERT_EQ(mesh.FreezeSnapSelection(1, 1), S_OK);
    // Allocated with malloc and handed to the mesh; nothing here frees it.
    auto* targets = static_cast<VEXMathPoint*>(std::malloc(onto.size() * sizeof(VEXMathPoint)));
    std::ranges::copy(onto, targets);
    mesh.SetSnapTarget(targets, static_cast<int>(onto.size()));
    mesh.SetSnapMode(1);
    EXPECT_EQ(mesh.ComputeSnap(), S_OK);
  }
  VEXCommand* Tension() const {
    for (VEXCommand* part : points->GetCommandList())
      if (part->GetName() == VEXString("VEXKyCmdCPTension") && !part->IsEnding())
        return part;
    return nullptr;
  }
  bool IsGlobal() { return hand.Widget<VEXDlgCheckButton>("GlobalButton")->GetState() == VEXDlgCheck; }
};

} // namespace

TEST_F(SetOfControlPoints, ADragIsUndoneInOneStepAlsoInAPartThatIsShownMoved) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  // The part is shown turned by a quarter and shifted by 100, yet places and moves are given in
  // its own coordinates and must come out in them.
  hand.Place(VEXMathTransformation(VEXMathOIJK, VEXMathAxis({100, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {0, 0, 1})));
  hand.Centre({15, 15, 0});
  Edit({sheet});
  VEXMathGridOfPoints moved = Net(4, 4);
  moved(1, 2) = moved(1, 2) + VEXMathVector(4, 3, 0);
  // Five mouse moves make one drag: point (1, 2) goes from (10, 20) to (14, 23), and a single undo
  // takes it all back.
  Drag({10, 20, 0}, {4, 3, 0}, 5);
  EXPECT_THAT(Written(sheet), IsAt(moved));
  EXPECT_THAT(Shown(sheet), IsAt(moved));
  hand.Undo();
  EXPECT_THAT(Written(sheet), IsAt(Net(4, 4)));
  EXPECT_THAT(Shown(sheet), IsAt(Net(4, 4)));
  // The undone move must not be bent, and the push must not cost the redo that follows.
  hand.Push("LinearLawButton"); // nothing to bend any more
  EXPECT_THAT(Shown(sheet), IsAt(Net(4, 4)));
  hand.Redo();
  EXPECT_THAT(Shown(sheet), IsAt(moved));
}

TEST_F(SetOfControlPoints, APointIsDraggedInTheOlderOfTwoWindows) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  hand.Centre({15, 15, 0});
  Edit({sheet});
  VEXViewer* fromAbove = hand.View();
  hand.OpenView();
  hand.Look({0, 1, 0}, {0, 0, 1});
  hand.In(fromAbove);
  // At 0.2 units a pixel, (10, 20) lies 25 pixels left of and above the middle (400, 300). Twenty
  // pixels right and fifteen up are a move of (4, 3).
  hand.Drag({375, 275}, {395, 260}); // point (10, 20)
  EXPECT_EQ(hand.View(), fromAbove);
  VEXMathGridOfPoints moved = Net(4, 4);
  moved(1, 2) = moved(1, 2) + VEXMathVector(4, 3, 0);
  EXPECT_THAT(Written(sheet), IsAt(moved));
}

TEST_F(SetOfControlPoints, ATagLeavesItsPointsToTheHand) {
  withTags = 1;
  for (const int taken : {0, 1, 2, 3}) {
    const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}});
    hand.Centre({15, 0, 0});
    Edit({curve});
    Drag({10. * taken, 0, 0}, {0, 6, 0});
    std::vector<double> heights(4, 0);
    // If a tag caught the click instead of the point, no height would change.
    heights[taken] = 6;
    EXPECT_THAT(Heights(Written(curve)), testing::ElementsAreArray(Near(heights)));
    // The next curve takes the same place, so this one has to go.
    LifeCycleObject_var(curve)->remove();
  }
}

TEST_F(SetOfControlPoints, NothingIsUndoneInTheMiddleOfADrag) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  hand.Centre({15, 15, 0});
  Edit({sheet});
  Drag({10, 20, 0}, {4, 3, 0});
  const VEXMathGridOfPoints first = Written(sheet);
  // The first drag has left the point here.
  hand.Move({14, 23, 0});
  hand.Down();
  hand.Move({18, 23, 0});
  // Undo is refused while the button is down. Afterwards the two drags are two steps, taken back
  // one by one.
  EXPECT_THROW(hand.Undo(), std::runtime_error);
  hand.Up();
  hand.Undo();
  EXPECT_THAT(Written(sheet), IsAt(first));
  hand.Undo();
  EXPECT_THAT(Written(sheet), IsAt(Net(4, 4)));
}

TEST_F(SetOfControlPoints, ADragThatIsCutShortIsUndoneToo) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4)), other = hand.AddSurface(Net(4, 4, {50, 0, 0}));
  hand.Centre({15, 15, 0});
  // Ways to end a drag with the button still down: other features, no features, the set switched
  // off and on, the window replaced.
  const std::function<void()> cuts[] = {[&] { Edit({other}); }, [&] { Edit({}); },
                                        [&] {
                                          points->Disable(nullptr, nullptr);
                                          points->Enable(nullptr, nullptr);
                                        },
                                        [&] {
                                          hand.CloseView();
                                          hand.OpenView();
                                        }};
  for (const auto& cut : cuts) {
    Edit({sheet});
    hand.Move({10, 20, 0});
    hand.Down();
    hand.Move({14, 23, 0});
    // The drag is written while it goes on, so there is something to undo when it is cut short.
    EXPECT_GT(Written(sheet)(1, 2).x, 13);
    cut();
    // The button is let go late, when no drag is left to end; this must not disturb the undo.
    hand.Up();
    hand.Undo();
    EXPECT_THAT(Written(sheet), IsAt(Net(4, 4)));
  }
}

TEST_F(SetOfControlPoints, ADragEndsInWhicheverViewTheButtonIsLetGo) {
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  hand.Centre({15, 15, 0});
  Edit({sheet});
  hand.Move({10, 20, 0});
  hand.Down();
  hand.Move({14, 23, 0});
  const VEXMathGridOfPoints dragged = Written(sheet);
  EXPECT_GT(dragged(1, 2).x, 13);
  // The new view receives the release although the press went to the old one.
  hand.OpenView();
  hand.Up();
  hand.CloseView();
  // With the drag over, a mere movement must not pull the point on.
  hand.Move({18, 23, 0});
  EXPECT_THAT(Written(sheet), IsAt(dragged));
  hand.Undo();
  EXPECT_THAT(Written(sheet), IsAt(Net(4, 4)));
}

TEST_F(SetOfControlPoints, AnotherLawOrTensionBendsTheLastDragFromWhereItBegan) {
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPLinearLaw);
  // Linear: the share falls evenly from the taken point to the ends, so a raise by 9 gives 6 and 3
  // to its neighbours.
  EXPECT_THAT(Heights(Written(curve)), testing::ElementsAreArray(Near({0, 3, 6, 9, 6, 3, 0})));
  ASSERT_TRUE(Tension());
  hand.Push("ConcavLawButton");
  const std::vector<double> concave = Heights(Written(curve));
  EXPECT_NEAR(concave[1], 9 * 0.07704, touch);
  hand.Push("BellLawButton");
  hand.Push("ConstantLawButton");
  EXPECT_THAT(Heights(Written(curve)), testing::Each(testing::DoubleNear(9, touch)));
  // Under the constant law all points move alike, which leaves a tension nothing to bend.
  EXPECT_FALSE(Tension());
  hand.Push("ConcavLawButton");
  // The same heights as before the other laws. Had each law built on the result of the last, they
  // would have added up.
  EXPECT_THAT(Heights(Written(curve)), testing::ElementsAreArray(Near(concave)));

  // Asked for anew, as the earlier tension went with the constant law.
  auto* tension = dynamic_cast<VEXKyTangencyManagement*>(Tension());
  ASSERT_TRUE(tension);
  VEXMathPoint place;
  tension->GetPosition(place);
  EXPECT_NEAR(place.DistanceTo({30, 9, 0}), 0, touch);
  tension->SetTension(0.8, 1);
  // 0.5 gives the linear heights although the law is concave, and it replaces the 0.8 instead of
  // adding to it.
  tension->SetTension(0.5, 1);
  EXPECT_THAT(Heights(Written(curve)), testing::ElementsAreArray(Near({0, 3, 6, 9, 6, 3, 0})));
}

TEST_F(SetOfControlPoints, ALawAcrossThatCountsInBothDirectionsBringsItsTension) {
  Set("LinkLaws", 1);
  Set("CrossDiffusionLaw", VEXKyCPConcaveLaw);
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPConstantLaw);
  // The curve's own law would raise every point by 9; the smaller value shows that the linked law
  // across is the one that counts.
  EXPECT_NEAR(Heights(Shown(curve))[1], 9 * 0.07704, touch);
  hand.Push("CrossLinearLawButton");
  EXPECT_THAT(Heights(Shown(curve)), testing::ElementsAreArray(Near({0, 3, 6, 9, 6, 3, 0})));
}

TEST_F(SetOfControlPoints, APointThatSnapsIsAMoveOfItsOwn) {
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPLinearLaw);
  Snap(*MeshOfTakenRow(), {{20, 12, 5}}); // the first point
  EXPECT_NEAR(Shown(curve)(0, 0).DistanceTo({20, 12, 5}), 0, touch);
  // Under the linear law the snap fades to nothing at the far end.
  EXPECT_NEAR(Shown(curve)(6, 0).DistanceTo({60, 0, 0}), 0, touch);
  hand.Push("ConstantLawButton"); // bends the snap, not the drag before it
  const VEXMathGridOfPoints snapped = Shown(curve);
  EXPECT_NEAR(snapped(0, 0).DistanceTo({20, 12, 5}), 0, touch);
  // The constant law moves every point by the snap's (20, 12, 5): the middle one, dragged to (30,
  // 9, 0) before, comes to (50, 21, 5).
  EXPECT_NEAR(snapped(3, 0).DistanceTo({50, 21, 5}), 0, touch);
}

TEST_F(SetOfControlPoints, APointThatSnapsAfterADragWasCutShortIsAMoveOfItsOwn) {
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPLinearLaw);
  hand.Down();
  hand.Move({30, 10, 0});
  // Cuts the second drag short with the button down, so no regular end comes before the snap.
  points->Disable(nullptr, nullptr);
  hand.Up();
  points->Enable(nullptr, nullptr);
  // A constant law shifts all points alike, so the middle stays this much above the first. Bending
  // the drag along with the snap would change it.
  const double rise = Shown(curve)(3, 0).y - Shown(curve)(0, 0).y;
  Snap(*MeshOfTakenRow(), {{20, 12, 5}});
  hand.Push("ConstantLawButton");
  EXPECT_NEAR(Shown(curve)(3, 0).y - Shown(curve)(0, 0).y, rise, touch);
}

TEST_F(SetOfControlPoints, APointThatSnapsTakesTheTensionOfTheLawNotThatOfAForgottenMove) {
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPLinearLaw);
  dynamic_cast<VEXKyTangencyManagement&>(*Tension()).SetTension(0.8, 1);
  // Takes back the tension alone; the drag stays, with heights 0 3 6 9 6 3 0.
  hand.Undo();
  ASSERT_FALSE(Tension());
  Snap(*MeshOfTakenRow(), {{30, 9, 0}});
  const std::vector<double> heights = Heights(Shown(curve));
  // The snap raises the first point by 9 and fades evenly, adding 9 7.5 6 4.5 3 1.5 0. That makes
  // 13.5 here, then 9 and 4.5, two thirds and one third of it. A tension of 0.8 left over would
  // break these ratios.
  EXPECT_GT(heights[3], 9);
  EXPECT_NEAR(heights[4], heights[3] * 2 / 3, touch); // dies away evenly
  EXPECT_NEAR(heights[5], heights[3] / 3, touch);
}

TEST_F(SetOfControlPoints, ARowThatSnapsLiesOnItsTargetsAndStaysJoined) {
  Set("ManipulationFilter", 1); // lines
  const VEXISpecObject_var first = hand.AddSurface(Net(4, 4)), second = hand.AddSurface(Net(4, 4, {30, 0, 0}));
  hand.Centre({30, 15, 0});
  Edit({first, second});
  hand.Push("FilterMeshButton");
  hand.Push("GlobalButton");
  // At y = 13 the hand is between two points, so it takes the line and not a point.
  Drag({30, 13, 0}, {2, 1, 0}); // the common border
  hand.Undo();
  ASSERT_THAT(Shown(first), IsAt(Net(4, 4)));
  VEXKyContextManager* found = nullptr;
  VEXKyContextManager::GetContextualManager(found);
  const auto context = VEXVar<VEXKyContextManager>::Take(found);
  context->SetContext(1); // an agent that offers targets takes points of a net at rest
  points->Disable(nullptr, nullptr);
  hand.Move({30, 27, 0});
  const std::vector<VEXMathPoint> targets = {{31, 0, 5}, {32, 10, 6}, {33, 20, 7}, {35, 30, 5}};
  points->Enable(nullptr, nullptr);
  Snap(*MeshOfTakenRow(), targets);
  // The context is shared, so it is put back before other code meets it.
  context->SetContext(0);
  // Row 3 of the first sheet is row 0 of the second, so both have to lie on the same four targets.
  for (int i = 0; i < 4; ++i) {
    EXPECT_NEAR(Written(first)(3, i).DistanceTo(targets[i]), 0, touch) << i;
    EXPECT_NEAR(Written(second)(0, i).DistanceTo(targets[i]), 0, touch) << i;
  }
}

TEST_F(SetOfControlPoints, TheTensionIsOfferedOnlyForSeveralPoints) {
  Set("DiffusionLaw", VEXKyCPLinearLaw);
  const VEXISpecObject_var curve = AddCurve();
  Edit({curve});
  Drag({30, 0, 0}, {0, 9, 0});
  // Without the mode that selects everything, the drag moves one point; no neighbours means
  // nothing to bend.
  EXPECT_FALSE(Tension());
  EXPECT_THAT(Heights(Shown(curve)), testing::ElementsAreArray(Near({0, 0, 0, 9, 0, 0, 0})));
}

TEST_F(SetOfControlPoints, TheTensionIsOfferedOnlyForAMoveAndByASetThatIsEnabled) {
  Settings().SetCptSelectionMode(1);
  Set("DiffusionLaw", VEXKyCPLinearLaw);
  const VEXISpecObject_var curve = AddCurve();
  Edit({curve});
  // The father no longer writes the features, so the result is read from the mesh.
  writes = false;
  hand.Move({30, 0, 0});
  hand.RightClick({30, 0, 0});
  hand.Choose("MenuDropAllPointsTitle"); // an end without a move
  EXPECT_FALSE(Tension());
  hand.Down();
  hand.Move({30, 9, 0});
  // The set is switched off before the button comes up, so the drag ends in a disabled set.
  points->Disable(nullptr, nullptr);
  hand.Up();
  EXPECT_FALSE(Tension());
  hand.Push("ConcavLawButton");
  EXPECT_FALSE(Tension());
  // The move itself is still known: the law bends it even though no tension is offered.
  EXPECT_NEAR(Heights(Shown(curve))[1], 9 * 0.07704, touch);
}

TEST_F(SetOfControlPoints, WhatTheFatherAsksToBeTakenOverBelongsToTheMove) {
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPLinearLaw);
  VEXMathGridOfPoints smoother = Shown(curve);
  smoother(2, 0).y = 7;
  const VEXKnotVector knots(6);
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(curve, geometry);
  // Changes the curve behind the set's back; the next call tells the set to take it over.
  ASSERT_EQ(VEXKyCPServices::ModifyGeometry(geometry, smoother, &knots, nullptr, 0, nullptr, 1, 1), S_OK);
  EXPECT_EQ(points->UpdateSpecBezierModification(curve), S_OK);
  EXPECT_THAT(Shown(curve), IsAt(smoother));
  hand.Push("ConstantLawButton");
  // The 7 is gone: the change counted as part of the move, and the new law starts from before that
  // move, at height 0.
  EXPECT_THAT(Heights(Shown(curve)), testing::Each(testing::DoubleNear(9, touch)));

  const VEXMathGridOfPoints fewer = Net(5, 1); // no move of the seven before fits them
  const VEXKnotVector fewerKnots(4);
  ASSERT_EQ(VEXKyCPServices::ModifyGeometry(geometry, fewer, &fewerKnots, nullptr, 0, nullptr, 1, 1), S_OK);
  EXPECT_EQ(points->UpdateSpecBezierModification(curve), S_OK);
  // The drag moved seven points and the curve now has five, so it can't be bent any more and the
  // push changes nothing.
  hand.Push("LinearLawButton");
  EXPECT_THAT(Shown(curve), IsAt(fewer));
}

TEST_F(SetOfControlPoints, WhatTheFatherWritesOtherwiseIsTakenOverAndNoOldMoveComesBack) {
  const VEXISpecObject_var curve = RaiseCurve(VEXKyCPLinearLaw);
  VEXMathGridOfPoints other = Shown(curve);
  other(2, 0).z = 5;
  // Written without asking the set to take it over as part of the move. The set follows the new
  // shape but drops the move, so the law finds nothing to bend.
  Write(curve, other);
  EXPECT_THAT(Shown(curve), IsAt(other));
  hand.Push("ConstantLawButton");
  EXPECT_THAT(Shown(curve), IsAt(other));
}

TEST_F(SetOfControlPoints, JoinedSheetsMoveAsOneAndStayJoined) {
  Set("ManipulationFilter", 1); // lines
  const VEXISpecObject_var left = hand.AddSurface(Net(5, 4)), right = hand.AddSurface(Net(5, 4, {40, 0, 0}));
  hand.Centre({40, 15, 0});
  Edit({left, right});
  hand.Push("GlobalButton");
  Drag({40, 3, 0}, {3, 2, 0}, 3);
  for (int j = 0; j < 4; ++j) {
    // The common border at x = 40 moves by (3, 2): its point j goes from (40, 10j) to (43, 10j +
    // 2) in both sheets.
    EXPECT_NEAR(Written(left)(4, j).DistanceTo(VEXMathPoint(43, 10 * j + 2, 0)), 0, touch);
    EXPECT_NEAR(Written(left)(4, j).DistanceTo(Written(right)(0, j)), 0, 0.001);
  }
  hand.Undo();
  EXPECT_THAT(Written(left), IsAt(Net(5, 4)));
  EXPECT_THAT(Shown(right), IsAt(Net(5, 4, {40, 0, 0})));
}

TEST_F(SetOfControlPoints, OperationsLeaveLinkedSheetsJoined) {
  Set("ManipulationFilter", 1);
  VEXMathGridOfPoints bumps[] = {Net(5, 4), Net(5, 4, {40, 0, 0})};
  // Both sheets get the same height at the shared point, so they are joined from the start.
  bumps[0](4, 1).z = bumps[1](0, 1).z = 6;
  // Uneven heights inside give the operations something to change.
  bumps[0](3, 2).z = 4, bumps[1](2, 2).z = -3;
  const VEXISpecObject_var left = hand.AddSurface(bumps[0]), right = hand.AddSurface(bumps[1]);
  Edit({left, right});
  hand.Push("GlobalButton");
  hand.Push("SelectAllButton");
  points->SetContinuityValues(left, 0, 0, 1, 0); // one corner stays
  for (const char* operation : {"SmoothButton", "HarmonizeButton", "PlaneProjectionButton"}) {
    const VEXMathGridOfPoints before = Written(left);
    hand.Push(operation);
    // Shows that the operation did something; untouched sheets would stay joined anyway.
    EXPECT_GT(Written(left)(3, 2).DistanceTo(before(3, 2)), 0.1) << operation;
    for (int j = 0; j < 4; ++j)
      EXPECT_NEAR(Written(left)(4, j).DistanceTo(Written(right)(0, j)), 0, 0.001) << operation << j;
  }
}

TEST_F(SetOfControlPoints, HoldingACommonBorderLeavesTheSheetsJoined) {
  Set("ManipulationFilter", 1);
  const VEXISpecObject_var left = hand.AddSurface(Net(5, 4)), right = hand.AddSurface(Net(5, 4, {40, 0, 0}));
  hand.Centre({40, 15, 0});
  Edit({left, right});
  hand.Push("GlobalButton");
  Drag({40, 3, 0}, {3, 2, 0});
  // The left sheet's second border is the common one, so holding it ends global.
  points->SetContinuityValues(left, 0, 1, 0, 0);
  EXPECT_FALSE(IsGlobal());
  hand.Push("LinearLawButton"); // can't bend one without the other
  for (int j = 0; j < 4; ++j)
    EXPECT_NEAR(Written(left)(4, j).DistanceTo(Written(right)(0, j)), 0, 0.001);
}

TEST_F(SetOfControlPoints, ALawThatWasTriedLeavesNoTensionBehind) {
  Settings().SetCptSelectionMode(1);
  Set("ManipulationFilter", 1); // lines
  Set("CrossDiffusionLaw", VEXKyCPLinearLaw);
  const VEXISpecObject_var left = hand.AddSurface(Net(5, 4)), right = hand.AddSurface(Net(5, 4, {40, 0, 0}));
  hand.Centre({40, 15, 0});
  Edit({left, right});
  hand.Push("GlobalButton");
  Drag({40, 3, 0}, {3, 2, 0});
  const VEXMathGridOfPoints constant = Shown(left);
  // The concave law brings a tension of its own. Back at the constant law the shape must be
  // exactly the first one, with no trace of it.
  hand.Push("ConcavLawButton");
  hand.Push("ConstantLawButton");
  EXPECT_THAT(Shown(left), IsAt(constant));
}

TEST_F(SetOfControlPoints, LinkingFreesAllCommonBorders) {
  Set("ManipulationFilter", 1);
  const VEXISpecObject_var sheets[] = {hand.AddSurface(Net(3, 3)), hand.AddSurface(Net(3, 3, {20, 0, 0})),
                                       hand.AddSurface(Net(3, 3, {40, 0, 0}))};
  Edit({sheets[0], sheets[1], sheets[2]});
  points->SetContinuityValues(sheets[1], 2, 1, 1, 0);
  hand.Push("GlobalButton");
  int levels[4];
  points->GetContinuityValues(sheets[1], levels[0], levels[1], levels[2], levels[3]);
  // The first two borders of the middle sheet are shared and become free; the third has no
  // neighbour and keeps its 1.
  EXPECT_THAT(levels, testing::ElementsAre(0, 0, 1, 0));
  EXPECT_TRUE(IsGlobal());
}

TEST_F(SetOfControlPoints, FeaturesThatComeAndGoLeaveTheOthersTheirOwn) {
  Settings().SetCptSelectionMode(1);
  const VEXISpecObject_var sheets[] = {hand.AddSurface(Net(4, 4)), hand.AddSurface(Net(4, 4, {50, 0, 0})),
                                       hand.AddSurface(Net(4, 4, {100, 0, 0}))};
  const VEXISpecObject_var noNet = hand.Add(CreateVertexFromPoint(hand.Factory()->CreatePoint({0, -20, 0})));
  hand.Centre({65, 15, 0});
  /// How many rows of a sheet a drag moves.
  const auto countMovedRows = [&](int sheet) {
    const VEXMathGridOfPoints before = Shown(sheets[sheet]);
    // Takes a point of the last row, which is free even when the first two rows are held. A row
    // counts as moved beyond 1 of the 4 units.
    Drag(before(3, 1), {0, 4, 0});
    const VEXMathGridOfPoints after = Shown(sheets[sheet]);
    int moved = 0;
    for (int i = 0; i < 4; ++i)
      moved += after(i, 1).DistanceTo(before(i, 1)) > 1;
    return moved;
  };
  Edit({sheets[0], sheets[2]});
  points->SetContinuityValues(sheets[2], 2, 0, 0, 0); // two rows are held
  // The point has no net and takes no number: the second sheet becomes 2 and the third moves from
  // 2 to 3, taking its held rows along.
  Edit({sheets[0], noNet, sheets[1], sheets[2]});
  EXPECT_EQ(countMovedRows(2), 2);
  EXPECT_EQ(countMovedRows(1), 4);
  VEXRawCollint modified;
  points->GetModifiedFeatures(modified);
  // The third sheet was dragged before, but the list names what the last move changed.
  EXPECT_THAT(ListOf(modified), testing::ElementsAre(2));
  Edit({sheets[1], sheets[2]});
  points->GetModifiedFeatures(modified);
  // The first sheet has gone, so the same sheet is now number 1.
  EXPECT_THAT(ListOf(modified), testing::ElementsAre(1));
  EXPECT_EQ(countMovedRows(2), 2);
  EXPECT_EQ(countMovedRows(1), 4);
}

TEST_F(SetOfControlPoints, AnOperationGoesOnFromWhatIsShownAndHeldBordersStay) {
  writes = false;
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
  hand.Centre({15, 15, 0});
  Edit({sheet});
  // Holds row 0, which neither the smoothing nor the projection may move.
  points->SetContinuityValues(sheet, 1, 0, 0, 0);
  Drag({10, 20, 0}, {8, 5, 0});
  hand.Push("SelectAllButton");
  const VEXMathGridOfPoints dragged = Shown(sheet);
  hand.Push("SmoothButton");
  // Nothing was written, so smoothing has to start from the shown mesh. Starting from the feature
  // would give the flat net again.
  const VEXMathGridOfPoints smooth = Shown(sheet);
  EXPECT_GT(smooth(1, 2).DistanceTo(dragged(1, 2)), 0.1);
  EXPECT_GT(smooth(1, 2).DistanceTo(Net(4, 4)(1, 2)), 0.1); // the drag isn't lost

  // A plane through (0, 0, 5) that rises by half a unit per unit of X.
  const VEXMathPlane slope({0, 0, 5}, VEXMathDirection(1, 0, 0.5), VEXMathDirection(0, 1, 0));
  points->SetCompassPlane(slope);
  hand.Push("PlaneProjectionButton");
  const VEXMathGridOfPoints projected = Shown(sheet);
  for (int j = 0; j < 4; ++j) {
    EXPECT_NEAR(projected(0, j).DistanceTo(smooth(0, j)), 0, 1e-9); // held
    // A point lies on the plane when projecting it leaves it where it is.
    EXPECT_NEAR(slope.Project(projected(2, j)).DistanceTo(projected(2, j)), 0, touch);
  }
  VEXRawCollint modified;
  points->GetModifiedFeatures(modified);
  EXPECT_THAT(ListOf(modified), testing::ElementsAre(1));
}

TEST_F(SetOfControlPoints, AProjectionIsWrittenAlsoWhereNothingCanBeMirrored) {
  Settings().SetCptSelectionMode(1);
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4)), noPlane = hand.AddSurface(Net(3, 3, {50, 0, 0}));
  Edit({sheet});
  // A sheet is given where a plane is wanted, so there is nothing to mirror at; the projection has
  // to be written regardless.
  points->SetSymmetryPlane(noPlane); // symmetry is on
  points->SetCompassPlane(VEXMathPlane({0, 0, 5}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0)));
  hand.Push("PlaneProjectionButton");
  // The plane lies level at z = 5, so each point just rises by 5.
  EXPECT_THAT(Shown(sheet), IsAt(Net(4, 4, {0, 0, 5})));
  EXPECT_THAT(Written(sheet), IsAt(Net(4, 4, {0, 0, 5})));
}

TEST_F(SetOfControlPoints, ThePanelTellsWhatIsSelectedAndWherePointsAreLed) {
  Settings().SetCptSelectionMode(1);
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4)), other = hand.AddSurface(Net(3, 3, {50, 0, 0}));
  Edit({sheet, other});
  const auto text = [this](const char* label) {
    return std::string(hand.Widget<VEXDlgLabel>(label)->GetTitle().ConvertToChar());
  };
  EXPECT_EQ(text("CpInfo.CpInfo"), "Element:  2- Selected: ALL");
  hand.Push("SelectNoneButton");
  EXPECT_EQ(text("CpInfo.CpInfo"), "AllMeshes  - Selected: NONE");
  points->UpdateCpInfo(1, 16, 4);
  EXPECT_EQ(text("CpInfo.CpInfo"), "Element:  1- Selected:  4/16");
  EXPECT_EQ(text("SupportInfo.SupportInfo"), "Support : Plane XY");
  hand.Push("CompassNormalButton");
  EXPECT_EQ(text("SupportInfo.SupportInfo"), "Support : Normal Z");
  hand.Push("ScreenPlaneButton");
  // The view is turned after the push: the support follows the screen without another push.
  hand.Look({0, 1, 0}, {0, 0, 1});
  EXPECT_EQ(text("SupportInfo.SupportInfo"), "Support : Plane XZ");
  Edit({sheet});
  // The text spoke of a mesh that may have left, so it has to be made anew with the selection.
  EXPECT_EQ(text("CpInfo.CpInfo"), "AllMeshes  - Selected: NONE"); // no longer of the second
  Edit({});
  EXPECT_EQ(text("CpInfo.CpInfo"), "Element:  0- Selected: --/--");
}

TEST_F(SetOfControlPoints, ARectangleSelectsInAllMeshes) {
  withTraps = 1;
  const VEXISpecObject_var left = hand.AddSurface(Net(3, 3)), right = hand.AddSurface(Net(3, 3, {60, 0, 0}));
  hand.Centre({40, 10, 0});
  Edit({left, right});
  // From x = 15 to 65 the rectangle holds the last row of the left sheet, at 20, and the first of
  // the right one, at 60.
  hand.Drag({15, -20, 0}, {65, 25, 0});
  Drag({20, 10, 0}, {0, 4, 0}); // takes along what else is selected of its mesh
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      EXPECT_NEAR(Shown(left)(i, j).y, 10 * j + (i == 2 ? 4 : 0), touch);
  Drag({60, 10, 0}, {0, -3, 0});
  EXPECT_NEAR(Shown(right)(0, 0).y, -3, touch);
  points->Disable(nullptr, nullptr);
  points->Enable(nullptr, nullptr);
  // After the pause the rectangle must select again. The row lies 3 lower now, so its middle point
  // is at y = 7.
  hand.Drag({55, -20, 0}, {65, 25, 0});
  Drag({60, 7, 0}, {0, 3, 0});
  // Raising the row by 3 restores the whole net, which works only if all three of its points came
  // along.
  EXPECT_THAT(Shown(right), IsAt(Net(3, 3, {60, 0, 0})));
  Edit({right});
  hand.Drag({55, -20, 0}, {65, 25, 0});
  // The right sheet is alone now and has become mesh 1; the shared selection must have dropped
  // what it held for mesh 2.
  const auto shared = VEXVar<VEXKyCPTrapSelection>::Take(VEXKyCPTrapSelection::GetInstance());
  VEXRawCollint rows, columns;
  EXPECT_EQ(shared->GetTrapSelection(1, points, rows, columns), S_OK);
  EXPECT_EQ(rows.Size(), 3);
  EXPECT_EQ(shared->GetTrapSelection(2, points, rows, columns), E_FAIL); // it has left
}

TEST_F(SetOfControlPoints, NothingStaysInThePartAndSettingsWithoutSenseDontCount) {
  // Neither number is a known choice; both must be saved as 0, not passed on.
  Set("DiffusionLaw", 77);
  Set("Support", -5);
  const VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4)), curve = AddCurve();
  // Counted after the features are made, so any surplus at the end would come from the set.
  const int before = hand.Factory()->GetNumberOfObjects();
  Edit({sheet, curve});
  EXPECT_EQ(points->SaveSettings(), S_OK);
  for (const auto& [key, expected] : {std::pair("DiffusionLaw", 0), {"Support", 0}, {"LinkLaws", 2}}) {
    int value = 99;
    VEXSettingRepository::GetRepository("VEXKyCPComponent")->ReadSetting(key, &value);
    EXPECT_EQ(value, expected) << key;
  }
  points->CleanDependencies();
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
  // Once cleaned up, the set takes no features any more, not even an empty list.
  EXPECT_EQ(points->SetSelection({}), E_FAIL);
  points->RequestDelayedDestruction();
}

TEST_F(SetOfControlPoints, AnotherLawIsWrittenWhereTheMoveWasWhateverWasHeldSince) {
  Settings().SetCptSelectionMode(1);
  const VEXISpecObject_var curve = AddCurve(), other = hand.AddSurface(Net(3, 3, {0, -60, 0}));
  Set("DiffusionLaw", VEXKyCPLinearLaw);
  Edit({curve, other});
  Drag({30, 0, 0}, {0, 9, 0});
  // Holds borders of the other feature between the move and the new law; the law must still bend
  // and write the curve.
  points->SetContinuityValues(other, 1, 1, 0, 0);
  const double linear = Written(curve)(1, 0).y;
  hand.Push("ConvexLawButton");
  // The linear law had given this point 3; the convex one must lift it by more than 1 above that.
  EXPECT_GT(Written(curve)(1, 0).y, linear + 1);
  EXPECT_THAT(Written(curve), IsAt(Shown(curve)));
  VEXRawCollint modified;
  points->GetModifiedFeatures(modified);
  EXPECT_THAT(ListOf(modified), testing::ElementsAre(1));
  VEXMathPoint place;
  dynamic_cast<VEXKyTangencyManagement&>(*Tension()).GetPosition(place);
  EXPECT_NEAR(place.DistanceTo({30, 9, 0}), 0, touch);
}
