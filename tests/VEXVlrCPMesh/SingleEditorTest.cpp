/*
 * Checks the editor for a single element as a command uses it: the command is the father that
 * hears its notifications, and hand plays the mouse and the buttons. A bare surface is edited in a
 * datum that the editor makes, and a drag is not written there until Update(1). A feature is
 * edited directly, and Update fails for it. A case calls SetSelection first, then drags or pushes
 * buttons, and reads back the net, the selection or the notifications.
 */
#include "ControlPointDesk.h"
#include "VEXDocument.h"
#include "VEXIMultiVisuPersistent.h"
#include "VEXKyCP.h"

namespace {

/// A person at a command that edits one element, seen from above at 5 pixels a millimetre.
struct SingleEditor : testing::Test {
  // Support is set before the editor is made; the last case changes it and then builds a new
  // editor. A scale of 0.2 mm a pixel gives the 5 pixels a millimetre, and (15, 15) is the middle
  // of a sheet with poles from 0 to 30.
  SingleEditor() {
    ControlPointDesk::Set("Support", 3); // the plane of the compass
    hand.Scale(0.2);
    hand.Centre({15, 15, 0});
    editor = new VEXKyCP(&command, "Editor", 0, 1, 1, 0);
    editor->Enable(nullptr, nullptr);
  }
  VEXNurbsSurface* Sheet() {
    return hand.Factory()->CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, Net(4, 4), nullptr);
  }
  VEXISpecObject_var Selected() const {
    VEXISpecObject_var selected;
    editor->GetSelection(selected);
    return selected;
  }
  bool IsInPart(const VEXISpecObject_var& feature) const {
    return static_cast<VEXSpecObject*>(feature->GetImpl())->GetPartContainer() != nullptr;
  }
  void Drag(const VEXMathPoint& from, const VEXMathVector& way) {
    hand.Move(from);
    hand.Drag(from, from + way, VEXNoKey, 1);
  }
  // Row and column count from 0, so this is (10, 20, 0) on a fresh sheet. GetOneControlPoint
  // counts from 1 and calls the same pole (2, 3).
  static VEXMathPoint PoleOf(const VEXISpecObject_var& feature) { return ControlPointDesk::Written(feature)(1, 2); }

  VEXDriver hand;
  VEXWitness command;
  VEXKyCP* editor;
};

} // namespace

TEST_F(SingleEditor, ASurfaceIsEditedInADatumThatGoesWithIt) {
  VEXISpecObject_var none;
  EXPECT_EQ(editor->GetSelection(none), E_FAIL);
  EXPECT_EQ(editor->Update(1), E_FAIL);
  VEXNurbsSurface* surface = Sheet();
  // The bare surface is already counted, so the number has to come back once the datum and all it
  // brought are gone.
  const int before = hand.Factory()->GetNumberOfObjects();
  ASSERT_EQ(editor->SetSelection(surface), S_OK);
  VEXISpecObject_var datum = Selected();
  ASSERT_TRUE(datum);
  const VEXMathPoint pole = PoleOf(datum);
  EXPECT_EQ(editor->Update(1), S_OK);
  EXPECT_NEAR(PoleOf(datum).DistanceTo(pole), 0, 1e-9) << "nothing has moved yet";

  // Heard hands out the notifications and forgets them, so this call drops those from before the
  // drag.
  command.Heard();
  Drag(pole, {4, 3, 0});
  EXPECT_THAT(command.Heard(), testing::IsSupersetOf({"Editor VEXKyBeginControlPointModification",
                                                      "Editor VEXKyControlPointModification",
                                                      "Editor VEXKyEndControlPointModification"}));
  // Update(0) succeeds without writing; Update(1) then takes the pole from (10, 20) to (14, 23).
  EXPECT_EQ(editor->Update(0), S_OK);
  EXPECT_NEAR(PoleOf(datum).DistanceTo(pole), 0, 1e-9);
  EXPECT_EQ(editor->Update(1), S_OK);
  EXPECT_NEAR(PoleOf(datum).DistanceTo(pole + VEXMathVector(4, 3, 0)), 0, 0.002);

  editor->SetSelection(VEXISpecObject_var());
  EXPECT_FALSE(IsInPart(datum));
  // This handle would otherwise keep the datum alive and the count too high.
  datum = nullptr;
  hand.View()->Draw(); // what is shown lets it go
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
  VEXMathPoint own;
  surface->GetOneControlPoint(2, 3, own);
  EXPECT_EQ(own.DistanceTo(pole), 0) << "it stays the caller's";
  EXPECT_EQ(editor->GetSelection(none), E_FAIL);
}

TEST_F(SingleEditor, AFeatureTakesThePlaceOfADatumButAnotherSurfaceDoesNot) {
  editor->SetSelection(Sheet());
  const VEXISpecObject_var first = Selected();
  editor->SetSelection(Sheet());
  const VEXISpecObject_var second = Selected();
  EXPECT_TRUE(IsInPart(first));
  EXPECT_EQ(editor->SetSelection(static_cast<VEXSurface*>(nullptr)), E_FAIL);
  const VEXISpecObject_var curve = hand.AddCurve({{0, -20, 0}, {10, -15, 0}, {20, -20, 0}});
  EXPECT_EQ(editor->SetSelection(curve), S_OK);
  EXPECT_TRUE(Selected() == curve);
  EXPECT_FALSE(IsInPart(second));
  EXPECT_EQ(editor->Update(0), E_FAIL) << "the father writes into a feature";
}

TEST_F(SingleEditor, SmoothingGoesOnFromADragThatIsNotWrittenYet) {
  editor->SetSelection(Sheet());
  Drag({10, 20, 0}, {0, 6, 0});
  hand.Push("SmoothButton");
  VEXISpecObject_var modified;
  VEXMathGridOfPoints grid;
  ASSERT_EQ(editor->GetModifiedFeature(modified, grid), S_OK);
  EXPECT_TRUE(modified == Selected());
  // The drag took y from 20 to 26. Smoothing that started from the datum would leave 20, and one
  // that did nothing 26, so the result has to lie strictly between.
  EXPECT_GT(grid(1, 2).y, 20.01);
  EXPECT_LT(grid(1, 2).y, 25.99);
}

TEST_F(SingleEditor, HeldBordersStay) {
  editor->SetSelection(Sheet());
  const VEXISpecObject_var datum = Selected();
  const struct {
    short level;
    double way; // of a point next to the border
  } cases[] = {{2, 0}, {4, 3}, {1, 3}};
  // Each pass starts where the last one ended, because Update(1) writes: x is 10, 10 and 13 before
  // the three drags. Of these levels, 2 alone holds the row next to the border.
  for (const auto& [level, way] : cases) {
    EXPECT_EQ(editor->SetContinuityLevels(level, 0, 0, 0), S_OK);
    const VEXMathPoint pole = PoleOf(datum);
    Drag(pole, {3, 0, 0});
    editor->Update(1);
    EXPECT_NEAR(PoleOf(datum).x - pole.x, way, 0.002) << level;
  }
}

TEST_F(SingleEditor, ItsWindowComesAndGoesWithIt) {
  const VEXISpecObject_var curve = hand.AddCurve({{0, 0, 0}, {10, 5, 0}, {20, 0, 0}});
  const VEXIMultiVisuPersistent_var modes(curve);
  modes->SetMode("VEXIKyCtrlPointsVisu", VEXVisuModeOn);
  editor->SetSelection(curve);
  // The editor switches off the feature's own display of control points, and Disable has to give
  // back the mode it found.
  EXPECT_EQ(modes->GetMode("VEXIKyCtrlPointsVisu"), VEXVisuModeOff);
  const auto* window = hand.Widget<VEXDlgDialog>("VEXKyCPDialog");
  EXPECT_STREQ(window->GetTitle().ConvertToChar(), "Control points");
  command.Heard();
  hand.OK();
  EXPECT_EQ(command.Heard(), std::vector<std::string>{"Editor VEXKyOKCpNotification"});
  hand.Cancel();
  EXPECT_EQ(command.Heard(), std::vector<std::string>{"Editor VEXKyCANCELCpNotification"});
  editor->Disable(nullptr, nullptr);
  EXPECT_FALSE(window->IsOnScreen());
  EXPECT_EQ(modes->GetMode("VEXIKyCtrlPointsVisu"), VEXVisuModeOn);
  // The show mode is kept while the editor is disabled: Enable then leaves the window hidden, and
  // SetShowMode(1) brings it up at once.
  editor->SetShowMode(0);
  editor->Enable(nullptr, nullptr);
  EXPECT_FALSE(window->IsOnScreen());
  editor->SetShowMode(1);
  EXPECT_TRUE(window->IsOnScreen());
  editor->CleanDependencies();
  EXPECT_EQ(modes->GetMode("VEXIKyCtrlPointsVisu"), VEXVisuModeOn);
  EXPECT_EQ(editor->SetSelection(curve), E_FAIL);
  EXPECT_EQ(editor->SetShowMode(1), E_FAIL);
  editor->RequestDelayedDestruction();
}

TEST_F(SingleEditor, AnotherOrderKeepsADragThatIsNotWrittenYet) {
  ControlPointDesk::Set("Support", 0); // the normal of the compass
  auto* other = new VEXKyCP(&command, "Other", 0, 1, 1, 1);
  // The new editor takes the fixture's place, since the old one was made under another Support.
  std::swap(editor, other);
  other->RequestDelayedDestruction();
  editor->Enable(nullptr, nullptr);
  VEXKySetOfCPs* points = nullptr;
  for (VEXCommand* part : editor->GetCommandList())
    if (auto* set = dynamic_cast<VEXKySetOfCPs*>(part))
      points = set;
  ASSERT_TRUE(points);
  // Seen from straight above, a drag along z would not move on the screen, so the view is tilted.
  hand.Look({0, 0.6, -0.8}, {0, 0.8, 0.6});
  hand.Scale(0.2);
  hand.Centre({20, 20, 0});
  for (const bool isCurve : {true, false}) {
    if (isCurve)
      editor->SetSelection(hand.AddCurve({{0, 20, 0}, {10, 20, 0}, {20, 20, 0}, {30, 20, 0}, {40, 20, 0}}));
    else
      editor->SetSelection(
          hand.Factory()->CreateNurbsSurface(VEXKnotVector(4), VEXKnotVector(4), 0, Net(5, 5), nullptr));
    const VEXISpecObject_var edited = Selected();
    /// The highest control point that is shown, and the highest one that is written.
    const auto getHeights = [&] {
      // The shown net comes first and the written one second, the order that the matcher below
      // expects. Heights start at 0, so a pole below the plane does not count.
      VEXMathGridOfPoints grids[] = {{}, ControlPointDesk::Written(edited)};
      points->GetModificationData(edited, grids[0]);
      std::vector<double> heights;
      for (const VEXMathGridOfPoints& grid : grids) {
        heights.push_back(0);
        for (int k = 0; k < grid.GetNbRows() * grid.GetNbColumns(); ++k)
          heights.back() = std::max(heights.back(), grid.GetPointArray()[k].z);
      }
      return heights;
    };
    const auto are = [](double shown, double written) {
      return testing::ElementsAre(testing::DoubleNear(shown, 0.002), testing::DoubleNear(written, 0.002));
    };
    Drag({20, 20, 2.5}, {0, 0, 12});
    ASSERT_THAT(getHeights(), are(12, 0)) << isCurve;
    // Going from degree 4 to 5, new pole 2 is 2/5 of old pole 1 plus 3/5 of old pole 2: 0.4 * 0 +
    // 0.6 * 12 = 7.2, and new pole 3 gets the same. The sheet already has order 5 in its other
    // direction, so nothing is mixed there.
    constexpr double ofHigherOrder = 12 * 0.6; // the shape stays
    points->SetOrderValues(edited, 6, 5);
    EXPECT_THAT(getHeights(), are(ofHigherOrder, ofHigherOrder)) << isCurve;
    hand.Undo();
    EXPECT_THAT(getHeights(), are(12, 0)) << isCurve;
    hand.Redo();
    EXPECT_THAT(getHeights(), are(ofHigherOrder, ofHigherOrder)) << isCurve;
    hand.Undo();
    // This succeeds for the sheet, which is edited in a datum; the curve is a feature and refuses
    // Update.
    if (SUCCEEDED(editor->Update(1)))
      EXPECT_THAT(getHeights(), are(12, 12));
  }
}
