/*
 * Drives a dialog for orders, segments and tolerance with no manager behind it: the VEXDriver
 * types and pushes like a user, the VEXWitness given to the dialog hears what it tells, and the
 * panel's getters show the outcome. Checks, spinners and global settings influence one another, so
 * the tests change one side and read the other. Reading the witness also empties it, so a count
 * covers what happened since the last reading.
 */
#include <gmock/gmock.h>

#include "VEXDriver.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXPqxSettings.h"
#include "VEXSysSettingRepository.h"
#include "VEXWitness.h"

using testing::ElementsAre;

namespace {

using Panel = VEXKyApproxManagerDialog;

class ApproxDialog : public testing::Test {
protected:
  // gtest builds a new fixture for each test, but the settings are global. Without this, values
  // set by one test would be the start of the next.
  ~ApproxDialog() override { VEXPqxSettings::Reset(); }
  Panel* Open() {
    settings->SetSingleSegmentMode(0, 1);
    auto* opened = new Panel(VEXApplicationFrame::GetFrame()->GetMainWindow(), &ear, 0.1, 0.001, 1e4);
    ear.Heard();
    return opened;
  }
  std::vector<double> Orders() const { return {panel->GetOrderUSpinnerValue(), panel->GetOrderVSpinnerValue()}; }
  int CountTold() { return static_cast<int>(ear.Heard().size()); }

  // Open() uses settings and ear, and members are initialised in the order written here, so panel
  // has to stay last.
  VEXWitness ear;
  VEXDriver hand;
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  Panel* panel = Open();
};

} // namespace

TEST_F(ApproxDialog, OrdersComeBackWhenTheyAreChecked) {
  // With the check off the spinners show 16 and refuse typing; with it on they show 7 and accept
  // it.
  EXPECT_THAT(Orders(), ElementsAre(16, 16));
  EXPECT_THROW(hand.Type("OrderUSpinner", "5"), std::runtime_error);
  hand.Push("OrdersCheck");
  EXPECT_EQ(panel->GetCheckSender(), Panel::OrdersCheck);
  EXPECT_THAT(Orders(), ElementsAre(7, 7));
  EXPECT_EQ(CountTold(), 1);
  hand.Type("OrderUSpinner", "16");
  EXPECT_EQ(CountTold(), 1) << "a run follows";
  EXPECT_EQ(panel->GetSpinnerSender(), Panel::OrderUSpinner);
  hand.Type("OrderUSpinner", "16");
  EXPECT_EQ(CountTold(), 0);
  panel->SetOrderUSpinnerValue(1.7, 0);
  panel->SetNbSegmentsUSpinnerValue(0.5);
  EXPECT_THAT(Orders(), ElementsAre(2, 7));
  EXPECT_EQ(panel->GetNbSegmentsUSpinnerValue(), 1);
  panel->SetNotCurveDataSensitivity(VEXDlgDisable);
  EXPECT_THROW(hand.Type("OrderVSpinner", "5"), std::runtime_error);
}

TEST_F(ApproxDialog, SeveralSegmentsNeedOrderFour) {
  hand.Push("OrdersCheck");
  hand.Type("OrderUSpinner", "3");
  hand.Push("SegmentCheck");
  EXPECT_THAT(Orders(), ElementsAre(3, 7));
  // Three segments lift order U from 3 to 4 and leave V at 7, and a typed 2 becomes 4 again.
  // SingleCheck ends this: a single piece may have order 2.
  hand.Type("SegmentUSpinner", "3");
  EXPECT_THAT(Orders(), ElementsAre(4, 7));
  hand.Type("OrderUSpinner", "2");
  EXPECT_THAT(Orders(), ElementsAre(4, 7));
  hand.Push("SingleCheck");
  EXPECT_THROW(hand.Type("SegmentUSpinner", "2"), std::runtime_error);
  hand.Type("OrderUSpinner", "2");
  EXPECT_THAT(Orders(), ElementsAre(2, 7));
}

TEST_F(ApproxDialog, TheToleranceStaysBelowThatOfTheSettings) {
  EXPECT_NEAR(panel->GetTolerSpinnerValue(), 0.001, 1e-9);
  settings->SetToleranceDevValue(0.5f, 1);
  hand.Push("TolerCheck");
  EXPECT_NEAR(panel->GetTolerSpinnerValue(), 0.1, 1e-6);
  CountTold();
  // The new limit cuts the wanted 0.1 to 0.05, which is news. Raising it to 0.2 doesn't bring 0.1
  // back, so nothing is told.
  settings->SetToleranceDevValue(0.05f, 1);
  EXPECT_NEAR(panel->GetTolerSpinnerValue(), 0.05, 1e-6);
  EXPECT_EQ(CountTold(), 1);
  settings->SetToleranceDevValue(0.2f, 1);
  EXPECT_NEAR(panel->GetTolerSpinnerValue(), 0.05, 1e-6);
  EXPECT_EQ(CountTold(), 0);
  hand.Type("TolerSpinner", "0.15"); // typed, not wanted from before
  CountTold();
  settings->SetToleranceDevValue(0.1f, 1);
  // 0.1f lies about 1.5e-9 above 0.1, so the 1e-9 used for other values would be too strict here.
  EXPECT_NEAR(panel->GetTolerSpinnerValue(), 0.1, 1e-6);
  EXPECT_EQ(CountTold(), 1);
  hand.Push("TolerCheck");
  EXPECT_NEAR(panel->GetTolerSpinnerValue(), hand.Factory()->GetResolution(), 1e-9);
}

TEST_F(ApproxDialog, ControlPointsMayBeShownTogetherWithOtherSettings) {
  for (const int shown : {1, 0}) {
    // Between InitEvt and FlushEvt changes are gathered into one event. The panel has to find its
    // own setting among them and tell of it once.
    settings->InitEvt();
    settings->SetControlPointShowMode(shown, 0);
    settings->SetOrderShowMode(shown, 0);
    settings->FlushEvt();
    EXPECT_EQ(panel->GetControlPointsCheckState() == VEXDlgCheck, shown == 1);
    EXPECT_EQ(CountTold(), 1);
  }
}

TEST_F(ApproxDialog, ItsValuesAreThereTheNextTime) {
  hand.Push("OrdersCheck");
  hand.Type("OrderUSpinner", "9");
  hand.Push("OrdersCheck"); // open again: 16 is shown
  hand.Push("SegmentCheck");
  hand.Type("SegmentVSpinner", "5");
  hand.Push("PushMORE");
  hand.Push("InformationCheck");
  // Order 9 is hidden behind the 16 at this moment, yet it has to be written: the next panel opens
  // unchecked and shows 9 once OrdersCheck is pushed.
  panel->WriteSettings();
  hand.Cancel();
  panel->RequestDelayedDestruction();
  panel = Open();
  EXPECT_THAT(Orders(), ElementsAre(16, 16));
  EXPECT_EQ(panel->GetNbSegmentsVSpinnerValue(), 5);
  EXPECT_EQ(panel->GetInformationCheckState(), VEXDlgCheck);
  hand.Push("OrdersCheck");
  EXPECT_THAT(Orders(), ElementsAre(9, 7));

  // Comparisons with NaN are false, so a test such as "less than 1" alone would let it through.
  // The panel has to come up with 1 segment.
  const double senseless = std::numeric_limits<double>::quiet_NaN();
  VEXSysSettingRepository::GetRepository("VEXKySegmentation")->WriteAttr("NbSegU", &senseless);
  panel->RequestDelayedDestruction();
  panel = Open();
  EXPECT_EQ(panel->GetNbSegmentsUSpinnerValue(), 1);
}

TEST_F(ApproxDialog, MoreShowsResultsAndWhatElseIsSeen) {
  EXPECT_THROW(hand.Push("ControlPointsCheck"), std::runtime_error);
  hand.Push("PushMORE");
  EXPECT_STREQ(hand.Widget("MaxDevLabel")->GetTitle().ConvertToChar(), "Max dev: -------------");
  panel->SetMaxDevEditorValue("0.02");
  EXPECT_STREQ(hand.Widget("MaxDevLabel")->GetTitle().ConvertToChar(), "Max dev: 0.02");
  CountTold();
  // Check and setting follow each other both ways: here the setting clears the check, below the
  // check sets the setting, and that push is told just once.
  settings->SetControlPointShowMode(0, 1);
  EXPECT_EQ(panel->GetControlPointsCheckState(), VEXDlgUncheck);
  CountTold();
  hand.Push("ControlPointsCheck");
  EXPECT_EQ(settings->GetControlPointShowMode(), 1);
  EXPECT_EQ(panel->GetCheckSender(), Panel::ControlPointsCheck);
  EXPECT_THAT(ear.Heard(), ElementsAre("ApproxManagerDialogName VEXKyNotification"));

  panel->SetKeepCheckSensitivity(VEXDlgDisable);
  EXPECT_EQ(settings->GetDashboardStyle() & 8, 0u);
  ear.Heard();
  hand.OK();
  EXPECT_THAT(ear.Heard(), ElementsAre("ApproxManagerDialogName VEXDlgDiaOKNotification"));
  EXPECT_EQ(panel->GetVisibility(), VEXDlgHide);
}
