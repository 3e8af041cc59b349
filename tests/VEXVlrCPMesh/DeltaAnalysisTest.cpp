/*
 * Checks the label and the drawn lines that tell how far watched surfaces have moved from their
 * stored references. The fixture puts the analysis on a visible panel and watches one of two
 * surfaces at position 1. Raise then rewrites a surface's control net, and the tests read the
 * outcome through Label and IsSeen. The analysis has to follow such changes by itself, so apart
 * from the hidden case no update is asked for.
 */
#include "Nets.h"
#include "VEXDlgDialog.h"
#include "VEXDlgFrame.h"
#include "VEXDriver.h"
#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPServices.h"
#include "VEXWitness.h"

namespace {

constexpr unsigned lineColour = 247, formerColour = 252;

struct DeltaAnalysis : testing::Test {
  VEXDriver hand;
  VEXWitness command;
  VEXKyCPDeltaAnalysis* analysis = new VEXKyCPDeltaAnalysis(&command, "DeltaAnalysis");
  VEXISpecObject_var sheet = hand.AddSurface(Net(3, 3)), other = hand.AddSurface(Net(3, 3, {50, 0, 0}));

  DeltaAnalysis() {
    VEXDlgFrame* frame = nullptr;
    auto* panel = new VEXDlgDialog(nullptr, "Panel");
    panel->SetVisibility(VEXDlgShow);
    EXPECT_EQ(analysis->CreateDialogUI(panel, frame), S_OK);
    Watch(1, sheet);
    hand.Look({1, 1, -1}, {0, 0, 1});
    hand.Scale(0.25);
  }
  // The reference is the shape to measure from, the reaction makes later changes of the feature
  // count. Set the reference first, while the feature still has its starting shape.
  void Watch(int position, const VEXISpecObject_var& feature) {
    EXPECT_EQ(analysis->SetReference(position, feature), S_OK);
    EXPECT_EQ(analysis->SetSpecReaction(position, feature), S_OK);
  }
  // The whole net is moved, so z is the deviation. Pass the x at which the feature was made (0 for
  // sheet, 50 for other), or a sideways shift is measured too.
  static void Raise(const VEXISpecObject_var& feature, double x, double z) {
    const VEXKnotVector quadratic(2);
    VEXKyCPServices::ModifyGeometry(feature, Net(3, 3, {x, 0, z}), &quadratic, &quadratic, 0, nullptr, 1, 1);
  }
  std::string Label() { return hand.Widget<VEXDialog>("DeltaLabel")->GetTitle().ConvertToChar(); }
  bool IsSeen(unsigned colour) {
    // Draws anew, so that the items belong to the present state and not to an earlier picture.
    hand.View()->Draw();
    const auto& items = hand.View()->GetCore()->GetDrawnItems();
    return std::any_of(items.begin(), items.end(),
                       [colour](const VEXDrawnItem& item) { return item.attributes.GetColor() == colour; });
  }
};

} // namespace

TEST_F(DeltaAnalysis, WhatIsShownFollowsTheElement) {
  EXPECT_EQ(Label(), "Deviation: -");
  EXPECT_TRUE(IsSeen(formerColour));
  EXPECT_FALSE(IsSeen(lineColour));
  Raise(sheet, 0, 2.5);
  EXPECT_EQ(Label(), "Deviation: 2.5mm");
  EXPECT_TRUE(IsSeen(lineColour));
  Raise(sheet, 0, 0.0005); // less than the resolution
  EXPECT_EQ(Label(), "Deviation: -");
  EXPECT_FALSE(IsSeen(lineColour));
  analysis->SetVisibilityMode(0);
  EXPECT_FALSE(IsSeen(formerColour));
  Raise(sheet, 0, 4);
  EXPECT_EQ(Label(), "Deviation: -");
  // While hidden, the rise to 4 mm was not taken up. The forced update measures it and also brings
  // the former shape back.
  EXPECT_EQ(analysis->ForceUpdate(1, 1), S_OK);
  EXPECT_EQ(Label(), "Deviation: 4mm");
  EXPECT_TRUE(IsSeen(formerColour));
  analysis->SetShowMode(0);
  EXPECT_EQ(Label(), "Deviation: -");
  EXPECT_FALSE(IsSeen(lineColour) || IsSeen(formerColour));
  analysis->SetShowMode(1);
  EXPECT_EQ(Label(), "Deviation: 4mm");
  EXPECT_TRUE(IsSeen(lineColour) && IsSeen(formerColour));
}

TEST_F(DeltaAnalysis, AnElementInBetweenLeavesTheOthersTheirReferences) {
  Raise(sheet, 0, 3);
  // The sheet moves from position 1 to 2 and has to keep its reference at z = 0, which the 3 mm
  // found at position 2 prove.
  analysis->InsertMesh(1);
  Watch(1, other);
  VEXMathPoint worst;
  EXPECT_EQ(analysis->GetMaxDistancePosition(2, worst), S_OK);
  EXPECT_NEAR(worst.z, 3, 1e-6);
  Raise(other, 50, 7);
  EXPECT_EQ(Label(), "Deviation: 7mm");
  EXPECT_EQ(analysis->RemoveReference(1), S_OK);
  EXPECT_EQ(analysis->RemoveSpecReaction(1), S_OK);
  Raise(other, 50, 8); // nobody watches it any more
  EXPECT_EQ(Label(), "Deviation: 3mm");
  Raise(sheet, 0, 4);
  EXPECT_EQ(Label(), "Deviation: 4mm");
}

TEST_F(DeltaAnalysis, OfSeveralElementsTheLargestDeviationIsRead) {
  Watch(2, other);
  Raise(sheet, 0, 10);
  Raise(other, 50, 3);
  EXPECT_EQ(Label(), "Deviation: 10mm");
  // Hiding and showing measures again. The result must still be the largest value, 10, not that of
  // the element read last.
  analysis->SetVisibilityMode(0);
  analysis->SetVisibilityMode(1);
  EXPECT_EQ(Label(), "Deviation: 10mm");
  Raise(sheet, 0, 0);
  EXPECT_EQ(Label(), "Deviation: 3mm");
  Raise(sheet, 0, 10);
  analysis->RemoveSpecReaction(1);
  EXPECT_EQ(Label(), "Deviation: 3mm");
}

TEST_F(DeltaAnalysis, FormerReferencesLeaveThePart) {
  const int objects = hand.Factory()->GetNumberOfObjects();
  for (int i = 1; i <= 3; ++i)
    EXPECT_EQ(analysis->SetReference(1, sheet), S_OK);
  // A new reference replaces the one set by the fixture. If the former ones stayed, three rounds
  // would raise the count.
  EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), objects);
  EXPECT_EQ(analysis->SetReference(1, VEXISpecObject_var()), S_OK); // of nothing
  Raise(sheet, 0, 5);
  EXPECT_EQ(Label(), "Deviation: -");
  analysis->SetReference(1, sheet);
  analysis->CleanDependencies();
  analysis->CleanDependencies();
  EXPECT_FALSE(IsSeen(formerColour));
  analysis->RequestDelayedDestruction();
  EXPECT_LT(hand.Factory()->GetNumberOfObjects(), objects);
}
