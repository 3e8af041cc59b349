/*
 * Drives the control point dialog as a user would and checks what it tells its command. The
 * fixture opens the dialog with or without the field for elements, the driver pushes and closes,
 * and Heard picks out the dialog's own notifications in the order they came.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKyCPDialog.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXWitness.h"

namespace {

using Events = std::vector<std::string>;

struct ControlPointDialog : testing::Test {
  VEXKyCPDialog* Open(unsigned char withSelector) {
    auto* dialog = new VEXKyCPDialog(nullptr, &witness, 0, withSelector);
    dialog->SetVisibility(VEXDlgShow);
    return dialog;
  }
  /// What the dialog itself tells.
  Events Heard() {
    // Events of other senders are dropped and the sender's name is cut off the rest. Reading also
    // uses the events up: after OK and then Close, the second call returns only the cancel.
    Events events;
    const std::string own = "VEXKyCPDialog ";
    for (const std::string& event : witness.Heard())
      if (event.starts_with(own))
        events.push_back(event.substr(own.size()));
    return events;
  }
  VEXISpecObject_var Curve(double y) { return driver.AddCurve({{-20, y, 0}, {20, y, 0}}); }

  VEXWitness witness;
  VEXDriver driver;
};

} // namespace

TEST_F(ControlPointDialog, TellsHowItWasLeft) {
  VEXKyCPDialog* dialog = Open(0);
  driver.OK("VEXKyCPDialog");
  EXPECT_EQ(Heard(), Events{"VEXDlgDiaOKNotification"});
  driver.Close("VEXKyCPDialog");
  EXPECT_EQ(Heard(), Events{"VEXDlgDiaCANCELNotification"});
  dialog->RequestDelayedDestruction();
}

// Opened without the selector, the dialog has to refuse each request about elements with a failure
// and offer no notifications for the list.
TEST_F(ControlPointDialog, HasNoElementsWithoutTheirField) {
  VEXKyCPDialog* dialog = Open(0);
  VEXListValVEXISpecObject_var features;
  EXPECT_TRUE(FAILED(dialog->GetFeatureList(features)));
  EXPECT_TRUE(FAILED(dialog->SetFeatureList(features)));
  EXPECT_TRUE(FAILED(dialog->SetSelectorState(1)));
  EXPECT_TRUE(FAILED(dialog->CloseSelectorDialog()));
  EXPECT_FALSE(dialog->GetMultiDialogOpenNotification());
  EXPECT_FALSE(dialog->GetMultiDialogCloseNotification());
  dialog->RequestDelayedDestruction();
}

TEST_F(ControlPointDialog, ElementsAreListedAndRemoved) {
  VEXKyCPDialog* dialog = Open(1);
  VEXListValVEXISpecObject_var features;
  features.Append(Curve(0));
  features.Append(Curve(10));
  EXPECT_EQ(dialog->SetFeatureList(features), S_OK);
  EXPECT_EQ(Heard(), Events{});

  driver.Push("ElementSelector.Bag");
  unsigned char isOpen = 0;
  dialog->GetSelectorDialogState(isOpen);
  EXPECT_EQ(isOpen, 1);
  EXPECT_EQ(Heard(), (Events{"VEXKyDlgSelectorOpenListDialogNotification", "VEXPHKUIFrameSelNotification"}));

  unsigned char isRemoval = 0;
  // Keeps the removal flag of the latest selection notification that the dialog itself sent, so
  // the same variable can be checked after the removal and again after the closing.
  witness.Then([&](VEXCommand* sender, VEXNotification* event) {
    if (const auto* selection = dynamic_cast<VEXKyDlgSelectorMultiSelectionNotification*>(event);
        selection && sender == dialog)
      selection->GetClearRemoveRequestStatus(isRemoval);
  });
  driver.Select("SelectorList.List", 0);
  driver.Push("SelectorList.Remove");
  EXPECT_EQ(isRemoval, 1);
  // The list still holds both curves from above, so a size of 1 also shows that it was refilled
  // and not added to.
  dialog->GetFeatureList(features);
  EXPECT_EQ(features.Size(), 1);

  // Discards what the removal told, so that the next check sees only what closing the list tells.
  Heard();
  driver.Close("SelectorList");
  EXPECT_EQ(Heard(),
            (Events{"VEXKyDlgSelectorCloseListDialogNotification", "VEXKyDlgSelectorMultiSelectionNotification"}));
  // Closing tells the selection once more, this time not as a removal, which sets the flag back to
  // 0.
  EXPECT_EQ(isRemoval, 0);
  dialog->RequestDelayedDestruction();
}
