/*
 * These tests work the quick connection check panel as a user would, through its named widgets,
 * and compare three things: what the panel's getters return, what its widgets show, and which
 * notifications reach the command. Open builds the panel with the wanted parts and starts
 * recording; Told hands over the record and empties it. Lengths are kept in millimetres and shown
 * in the user's unit, so several tests read one value from both sides.
 */
#include <gtest/gtest.h>

#include "VEX2DViewer.h"
#include "VEXDlgEditor.h"
#include "VEXDlgLabel.h"
#include "VEXDriver.h"
#include "VEXFrmWindow.h"
#include "VEXKyCChkDialogQuick.h"
#include "VEXPqxSettings.h"
#include "VEXWitness.h"

namespace {

class QuickCheckPanel : public testing::Test {
protected:
  // Units set by a test are global. Resetting them here also covers a test that has failed.
  ~QuickCheckPanel() override { VEXPqxSettings::Reset(); }

  // The defaults give a panel with all optional parts and one quantity at a time; a test names
  // just what differs.
  struct Parts {
    int tolerance = 1, standardButtons = 1, checkButtons = 1, minMax = 1, several = 0;
  };
  void Open(const Parts& parts) {
    panel =
        new VEXKyCChkDialogQuick(VEXApplicationFrame::GetFrame()->GetMainWindow(), &command, 0x2C00, parts.tolerance,
                                 parts.standardButtons, parts.checkButtons, parts.minMax, parts.several);
    panel->SetVisibility(VEXDlgShow);
    // Recording starts after the panel is shown, so notifications sent while it is built do not
    // count. The pointers are kept only to be compared with the panel's own.
    command.Then([this](VEXCommand*, VEXNotification* notification) { told.push_back(notification); });
  }
  /// The buttons that are checked.
  std::string Checked() {
    // Initials come in this fixed order, whatever order the buttons were pushed in.
    std::string all;
    for (const char* name : {"Distance", "Angle", "Curvature", "Overlap"})
      if (hand.Widget<VEXDlgCheckButton>(name)->GetState() == VEXDlgCheck)
        all += name[0];
    return all;
  }
  std::string TitleOf(const char* label) { return hand.Widget<VEXDlgLabel>(label)->GetTitle().ConvertToChar(); }
  /// The greatest values as they are shown.
  std::vector<std::string> Greatest() {
    std::vector<std::string> all;
    for (VEXDialog* widget : hand.Widget<VEXDialog>("Frm1")->GetChildren())
      if (std::string(widget->GetName().ConvertToChar()).starts_with("Max_"))
        all.emplace_back(widget->GetTitle().ConvertToChar());
    return all;
  }
  std::vector<VEXNotification*> Told() { return std::exchange(told, {}); }

  VEXDriver hand;
  VEXWitness command;
  VEXKyCChkDialogQuick* panel = nullptr;
  std::vector<VEXNotification*> told;
};

using Notifications = std::vector<VEXNotification*>;

} // namespace

TEST_F(QuickCheckPanel, OneQuantityIsAlwaysChecked) {
  Open({});
  panel->SetAnalysisType(1, 0);
  // The push moves the check from Distance to Angle yet sends one notification. Pushing Angle
  // again would leave nothing checked, so it changes nothing and sends none.
  hand.Push("Angle");
  EXPECT_EQ(Checked(), "A");
  EXPECT_EQ(panel->GetAnalysisType(), 2);
  EXPECT_EQ(Told(), Notifications{panel->GetAnalysisTypeModifyNotif()});
  hand.Push("Angle");
  EXPECT_EQ(Checked(), "A");
  EXPECT_EQ(Told(), Notifications{});
}

TEST_F(QuickCheckPanel, SeveralGoTogetherButAnOverlapStandsAlone) {
  Open({.several = 1});
  const auto canShowExtremes = [&] { return hand.Widget<VEXDialog>("MinMaxInfo")->GetSensitivity() == VEXDlgEnable; };
  panel->SetAnalysesToDisplay(1, 0, 0, 1);
  hand.Push("Angle");
  EXPECT_EQ(Checked(), "DA");
  EXPECT_FALSE(canShowExtremes());
  // The type stays that of the quantity checked first, though two are checked now.
  EXPECT_EQ(panel->GetAnalysisType(), 1) << "one of them was first";
  panel->SetAnalysesToDisplay(0, 0, 1, 1);
  EXPECT_EQ(Checked(), "C");
  EXPECT_TRUE(canShowExtremes());
  // Asking for none of the three leaves Curvature as it was, and the getter reports the button's
  // real state.
  panel->SetAnalysesToDisplay(0, 0, 0, 1);
  int distance, angle, curvature;
  panel->GetAnalysesToDisplay(distance, angle, curvature);
  EXPECT_EQ(Checked(), "C");
  EXPECT_EQ(curvature, 1) << "what stays checked is shown";
  hand.Push("Overlap");
  EXPECT_EQ(Checked(), "O");
  EXPECT_FALSE(canShowExtremes());
  hand.Push("Overlap");
  EXPECT_EQ(Checked(), "O");
  EXPECT_EQ(panel->GetAnalysisType(), 4);
}

TEST_F(QuickCheckPanel, LengthsAreTypedAndShownInTheUnitsOfTheUser) {
  // Set before the panel is built, so its first values are already in centimetres: the default of
  // 0.3 mm reads 0.03.
  VEXPqxSettings::SetCurrentUnit("LENGTH", "cm");
  Open({});
  EXPECT_NEAR(hand.Widget<VEXDlgEditor>("ToleranceEditor")->GetValue(), 0.03, 1e-9);
  hand.Type("DistanceSpinner", "2");
  EXPECT_NEAR(panel->GetSpinnerDistance(), 20, 1e-9);
  EXPECT_EQ(Told(), Notifications{panel->GetQuickAnalysisModifyNotification()});
  hand.Type("ToleranceEditor", "0.5");
  EXPECT_NEAR(panel->GetNeighborsTolerance(), 5, 1e-9);
  // This is 0.0001 mm. It is raised to 0.001 mm, and the editor is rewritten to match, as 0.0001
  // cm.
  hand.Type("ToleranceEditor", "0.00001"); // finer than the part
  EXPECT_NEAR(panel->GetNeighborsTolerance(), 0.001, 1e-9);
  EXPECT_NEAR(hand.Widget<VEXDlgEditor>("ToleranceEditor")->GetValue(), 0.0001, 1e-12);
  // One for each of the two entries; correcting the second adds no third.
  EXPECT_EQ(Told(), Notifications(2, panel->GetMaxGapModifyNotification()));
  panel->SetMaxComputedDistance(15);
  EXPECT_NE(TitleOf("Max______________").find("1.5cm"), std::string::npos);
  // The unit changes while the panel is open. The next typed entry is read in inches, 0.5 giving
  // 12.7 mm, and the label follows.
  VEXPqxSettings::SetCurrentUnit("LENGTH", "in");
  hand.Type("ToleranceEditor", "0.5");
  EXPECT_EQ(TitleOf("ToleranceLabel"), "in");
  EXPECT_NEAR(panel->GetNeighborsTolerance(), 12.7, 1e-9);
  VEXPqxSettings::SetCurrentUnit("LENGTH", "mm");
  panel->SetNeighborsTolerance(2, 0);
  EXPECT_EQ(TitleOf("ToleranceLabel"), "mm");
}

TEST_F(QuickCheckPanel, GreatestValuesAreShownUntilThereIsNoConnection) {
  Open({});
  panel->SetMaxComputedDistance(1.5);
  panel->SetMaxComputedAngle(3);
  panel->SetMaxComputedCurvature(12.345);
  EXPECT_EQ(Greatest(), (std::vector<std::string>{"     Max: 1.5mm   ", "     Max: 3deg   ", "     Max: 12.35%   "}));
  // With no connection, all three values give way to dashes, though they were set before.
  panel->SetNumberOfConnectionsDetected(0, VEXKyActive);
  EXPECT_EQ(Greatest(), std::vector<std::string>(3, "     Max: ----                 "));
  panel->SetNumberOfSurfacesSelected(7);
  EXPECT_TRUE(TitleOf("NbSelSurfLabel_____________________").starts_with("7 "));
}

TEST_F(QuickCheckPanel, AColourIsEditedAndCanBeEditedAgain) {
  Open({});
  const auto edit = [&] {
    hand.In(hand.Widget<VEX2DViewer>("AngleColorViewer"));
    hand.DoubleClick({15, 10});
    hand.In(nullptr);
  };
  edit();
  // Closing without OK must neither send a notification nor keep the chooser from opening again.
  hand.Close("Color_Chooser");
  edit();
  hand.Pick(10, 20, 30);
  hand.OK("Color_Chooser");
  // The picked 10, 20, 30 are 0A, 14, 1E in hexadecimal, from the highest byte down, with FF in
  // the lowest.
  EXPECT_EQ(panel->GetAngleColor(), 0x0A141EFFu);
  EXPECT_EQ(Told(), Notifications{panel->GetQuickAnalysisModifyNotification()});
  edit();
  EXPECT_TRUE(hand.Widget<VEXDialog>("Color_Chooser"));
}

TEST_F(QuickCheckPanel, ItsButtonsReachTheCommand) {
  Open({.tolerance = 0, .standardButtons = 0, .checkButtons = 0, .minMax = 0});
  hand.OK("CChkDialogQuick");
  hand.Apply("CChkDialogQuick");
  hand.Cancel("CChkDialogQuick");
  EXPECT_EQ(Told(), (Notifications{panel->GetDiaOKNotification(), panel->GetDiaAPPLYNotification(),
                                   panel->GetDiaCANCELNotification()}));
  panel->SetNeighborsTolerance(5, 1);
  // Without the tolerance field the call leaves the default in place, so the comparison can be
  // exact.
  EXPECT_EQ(panel->GetNeighborsTolerance(), 0.3);
}
