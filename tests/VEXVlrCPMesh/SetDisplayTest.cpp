/*
 * Checks that a feature's own display of control points and segments goes away while a set of
 * points edits it, and comes back as it was afterwards. Editing begins and ends with Edit; Shows
 * then reads the two persistent display modes and the separate flag that allows drawing. The rest
 * are the ways editing can end or be taken back: another selection, a second set, the end of the
 * set, undo, and a removed feature.
 */
#include "ControlPointDesk.h"
#include "LifeCycleObject.h"
#include "VEXEventScope.h"
#include "VEXIKyCtrlPointsVisu.h"
#include "VEXIKySegmentVisu.h"
#include "VEXIMultiVisuPersistent.h"
#include "VEXKyDressUpServices.h"
#include "VEXKyDressUpURTransaction.h"
#include "VEXKyTopologyServices.h"

namespace {

struct OwnDisplay : testing::Test, ControlPointDesk {
  static void Show(const VEXISpecObject_var& feature, const char* mode) {
    VEXIMultiVisuPersistent_var(feature)->SetMode(mode, VEXVisuModeOn);
  }
  /// Modes that are on, and whether control points may be drawn: "points segments drawn".
  static std::string Shows(const VEXISpecObject_var& feature) {
    const VEXIMultiVisuPersistent_var modes(feature);
    std::string text;
    if (modes->GetMode(VEXIKyCtrlPointsVisu::ClassName()) == VEXVisuModeOn)
      text += "points ";
    if (modes->GetMode(VEXIKySegmentVisu::ClassName()) == VEXVisuModeOn)
      text += "segments ";
    return text + (VEXIKyDressUpVisuTunning_var::Take(GetDressUpVisuTunning(feature))->AreControlPointsDrawn()
                       ? "drawn"
                       : "undrawn");
  }
  VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 5, 0}, {30, 0, 0}});
  VEXISpecObject_var sheet = hand.AddSurface(Net(4, 4));
};

} // namespace

TEST_F(OwnDisplay, IsAwayWhileTheFeatureIsEdited) {
  Show(curve, VEXIKyCtrlPointsVisu::ClassName());
  Show(sheet, VEXIKySegmentVisu::ClassName());
  Edit({curve, sheet});
  EXPECT_EQ(Shows(curve), "undrawn");
  EXPECT_EQ(Shows(sheet), "undrawn");
  // Leaving the selection is enough for the curve to get its display back; the sheet stays in and
  // keeps its own hidden.
  Edit({sheet});
  EXPECT_EQ(Shows(curve), "points drawn");
  EXPECT_EQ(Shows(sheet), "undrawn");
  // The show mode overrides this during editing, and switching it back hides the display again.
  points->SetDressUpShowMode(1);
  EXPECT_EQ(Shows(sheet), "segments drawn");
  points->SetDressUpShowMode(0);
  EXPECT_EQ(Shows(sheet), "undrawn");
  const VEXISpecObject_var point = hand.Add(CreateVertexFromPoint(hand.Factory()->CreatePoint({0, -20, 0})));
  // A point has no control points to draw, so there is nothing to tune and the switch fails.
  EXPECT_EQ(GetDressUpVisuTunning(point), nullptr);
  EXPECT_EQ(points->SetCtrlPtVisuForDressUp(point, 1), E_FAIL);
}

TEST_F(OwnDisplay, ThatWasSwitchedOffBetweenTwoEditsStaysOff) {
  Show(curve, VEXIKyCtrlPointsVisu::ClassName());
  Edit({curve});
  Edit({});
  ASSERT_EQ(Shows(curve), "points drawn");
  // The second edit has to note the state it finds. Were the first one remembered, the points
  // would come back at the end.
  VEXIMultiVisuPersistent_var(curve)->SetMode(VEXIKyCtrlPointsVisu::ClassName(), VEXVisuModeOff);
  Edit({curve});
  Edit({});
  EXPECT_EQ(Shows(curve), "drawn");
}

TEST_F(OwnDisplay, ComesBackWhenTheLastOfTwoSetsLetsGo) {
  // Both orders of letting go are tried: the first release must bring nothing back while the other
  // set still holds the curve.
  for (const bool firstGoesFirst : {true, false}) {
    Show(curve, VEXIKyCtrlPointsVisu::ClassName());
    Edit({curve});
    VEXKySetOfCPs second(&command, nullptr, 0, 0, 1, 0, 0, 0);
    VEXListValVEXISpecObject_var features;
    features.Append(curve);
    second.SetSelection(features);
    firstGoesFirst ? Edit({}) : second.SetSelection({});
    EXPECT_EQ(Shows(curve), "undrawn");
    firstGoesFirst ? second.SetSelection({}) : Edit({});
    EXPECT_EQ(Shows(curve), "points drawn");
  }
}

TEST_F(OwnDisplay, ComesBackWhenTheSetEnds) {
  Show(curve, VEXIKyCtrlPointsVisu::ClassName());
  Edit({curve});
  ASSERT_EQ(Shows(curve), "undrawn");
  // The curve is still selected here; ending the set must release it without an Edit({}) first.
  points->CleanDependancies();
  EXPECT_EQ(Shows(curve), "points drawn");
}

TEST_F(OwnDisplay, AHiddenSetShowsNoMeshOfItsNewFeatures) {
  const auto countDrawn = [this] { return hand.View()->GetCore()->GetDrawnItems().size(); };
  // Counted before any edit, so it holds what the features draw themselves.
  const std::size_t before = countDrawn();
  Edit({sheet});
  EXPECT_GT(countDrawn(), before);
  points->SetShowMode(0);
  // The hidden set takes a new feature: the sheet's mesh goes and the curve's must not appear
  // until the set is shown.
  Edit({curve});
  EXPECT_EQ(countDrawn(), before);
  points->SetShowMode(1);
  EXPECT_GT(countDrawn(), before);
}

TEST_F(OwnDisplay, ComesBackWithUndo) {
  const auto edit = [&](const VEXISpecObject_var& feature) {
    // The scope and the new transaction make the edit a step of its own, which Undo can take back.
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    Edit({feature});
  };
  Show(curve, VEXIKyCtrlPointsVisu::ClassName());
  Show(curve, VEXIKySegmentVisu::ClassName());
  edit(curve);
  EXPECT_EQ(Shows(curve), "undrawn");
  hand.Undo();
  // Undo turns both modes on again, but the curve is still being edited, so drawing stays off.
  EXPECT_EQ(Shows(curve), "points segments undrawn");
  hand.Redo();
  EXPECT_EQ(Shows(curve), "undrawn");
}

TEST_F(OwnDisplay, ComesBackWithAFeatureThatWasRemoved) {
  Show(curve, VEXIKyCtrlPointsVisu::ClassName());
  Edit({curve, sheet});
  {
    // The block closes the step of the removal before anything else happens.
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(curve)->remove();
  }
  // The curve has left the selection by the time undo revives it, so no later Edit would give its
  // display back.
  Edit({sheet});
  hand.Undo();
  EXPECT_EQ(Shows(curve), "points drawn"); // nobody edits it any more
}

TEST_F(OwnDisplay, ARecordOfASwitchTurnsOnlyWhatWasSwitchedAndOnlyOnce) {
  Edit({});
  const auto path = VEXVar<VEXPathElement>::Take(points->GetPath(curve));
  ASSERT_TRUE(path);
  EXPECT_EQ(path->GetSize(), 2); // part, curve
  const auto record =
      VEXVar<VEXKyDressUpURTransaction>::Take(new VEXKyDressUpURTransaction(curve, VEXVisuModeOff, path, 1, 0));
  EXPECT_EQ(record->IsOK(), E_FAIL) << "no step is open";
  VEXOsmSetOfVEXISpecObject features, *touched = &features;
  // The points are off already, so switching them off again changes nothing and names no feature
  // as touched.
  record->mRedo(0, &touched);
  EXPECT_FALSE(features.Contains(curve));
  // Taking the switch back turns the points on and names the curve; the segments, which the record
  // doesn't cover, stay off.
  record->mRefuse(&touched);
  EXPECT_EQ(Shows(curve), "points drawn");
  EXPECT_TRUE(features.Contains(curve));
  VEXIMultiVisuPersistent_var(curve)->SetMode(VEXIKyCtrlPointsVisu::ClassName(), VEXVisuModeOff);
  // The record has been taken back already, so a second time must not undo what was switched by
  // hand in between.
  record->mRefuse(&touched);
  EXPECT_EQ(Shows(curve), "drawn");
}
