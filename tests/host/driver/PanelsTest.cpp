/*
 * Works widgets, menus, pages and colours through the driver by name, as a person would by hand,
 * and checks both the state of the widgets and the notifications that arrive. The fixture shows a
 * panel whose father is the witness, so that what the widgets send ends up there. Acts a person
 * could not do must throw a runtime_error with a reason and send nothing. Names are looked up from
 * the window last shown, so the order in which windows open and close decides what a short name
 * means.
 */
#include <gtest/gtest.h>

#include "VEXColorEditorPanel.h"
#include "VEXColorManager.h"
#include "VEXDlgCheckButton.h"
#include "VEXDlgCombo.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgEditor.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSelectorList.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXDlgSlider.h"
#include "VEXDlgSpinner.h"
#include "VEXDlgTabContainer.h"
#include "VEXDriver.h"
#include "VEXFrmDialog.h"
#include "VEXVisColorEditorPanel.h"
#include "VEXWitness.h"

namespace {

using Events = std::vector<std::string>;

/// A panel with one of each, in an application, with a witness for father.
struct PanelTest : testing::Test {
  // The panel is made after the driver, as the order of the members has it, so there is an
  // application for it to belong to. Its buttons are OK and Apply only; one test relies on there
  // being no Cancel.
  PanelTest() : panel(new VEXFrmDialog(nullptr, "Panel", VEXDlgDiaOK | VEXDlgDiaApply)) {
    panel->SetFather(&witness);
    panel->SetVisibility(VEXDlgShow);
    frame = new VEXDlgFrame(panel, "Frame");
  }
  template <class W> W* Make(const char* name) { return new W(frame, name); }
  // Gives the reason of a refusal, or an empty text when the act went through. A search in the
  // result therefore fails as well when nothing was refused. Other kinds of exception pass on to
  // the test.
  std::string Refusal(const std::function<void()>& act) {
    try {
      act();
    } catch (const std::runtime_error& refusal) {
      return refusal.what();
    }
    return "";
  }

  // Declared before the driver and so destroyed after it: the father outlives the driver.
  VEXWitness witness;
  VEXDriver driver;
  VEXFrmDialog* panel;
  VEXDlgFrame* frame;
};

} // namespace

TEST_F(PanelTest, AHandWorksEveryKindOfWidget) {
  auto* check = Make<VEXDlgCheckButton>("Check");
  Make<VEXDlgPushButton>("Push");
  auto* editor = Make<VEXDlgEditor>("Editor");
  auto* spinner = Make<VEXDlgSpinner>("Spinner");
  auto* slider = Make<VEXDlgSlider>("Slider");
  auto* combo = Make<VEXDlgCombo>("Combo");
  auto* list = Make<VEXDlgSelectorList>("List");
  for (const char* line : {"one", "two"}) {
    combo->SetLine(line, -1);
    list->SetLine(line, -1);
  }
  driver.Push("Frame.Check");
  // The path may leave out levels: the button lies in the frame, yet the name of the panel is
  // enough. A single and a double push together leave the button checked, as three toggles would.
  driver.PushTwice("Panel.Check");
  driver.Push("Push");
  driver.Hold("Push", 2);
  driver.Type("Editor", "text");
  driver.Type("Spinner", "7");
  // Two steps down from the 7 just typed give the 5 expected below.
  driver.Arrow("Spinner", -2);
  driver.Slide("Slider", 50);
  driver.Select("Combo", 1);
  driver.Select("List", 0);
  // The last argument adds to the selection instead of replacing it, so both lines are selected in
  // the end.
  driver.Select("List", 1, true);
  driver.Apply();
  driver.OK("Panel");
  EXPECT_EQ(check->GetState(), VEXDlgCheck);
  EXPECT_STREQ(editor->GetText().ConvertToChar(), "text");
  EXPECT_EQ(spinner->GetValue(), 5);
  EXPECT_EQ(slider->GetCurrentValue(), 50);
  EXPECT_EQ(combo->GetSelect(), 1);
  EXPECT_EQ(list->GetSelect().size(), 2u);
  const Events heard = witness.Heard();
  // Guards the look at the last two entries, which would reach before the start of a shorter list.
  ASSERT_GT(heard.size(), 2u);
  EXPECT_EQ(heard.back(), "Panel VEXDlgDiaOKNotification");
  EXPECT_EQ(heard.end()[-2], "Panel VEXDlgDiaAPPLYNotification");
  EXPECT_EQ(driver.Widget<VEXDlgSpinner>("Spinner"), spinner);
}

TEST_F(PanelTest, WhatAPersonCannotDoIsRefusedWithTheReason) {
  auto* push = Make<VEXDlgPushButton>("Push");
  frame->SetSensitivity(VEXDlgDisable);
  // The button itself is enabled; the reason has to name the frame around it, which is what greys
  // it.
  EXPECT_NE(Refusal([&] { driver.Push("Push"); }).find("Frame is greyed"), std::string::npos);
  frame->SetSensitivity(VEXDlgEnable);
  // "Pusch" does not contain "Push", so the search succeeds only if the reason mentions the name
  // that does exist.
  EXPECT_NE(Refusal([&] { driver.Push("Pusch"); }).find("Push"), std::string::npos);
  push->SetVisibility(VEXDlgHide);
  EXPECT_NE(Refusal([&] { driver.Push("Push"); }).find("hidden"), std::string::npos);
  push->SetVisibility(VEXDlgShow);
  // A second button of the same name directly in the panel makes the bare name ambiguous.
  auto* second = new VEXDlgPushButton(panel, "Push");
  EXPECT_NE(Refusal([&] { driver.Push("Push"); }).find("Several"), std::string::npos);
  EXPECT_NE(Refusal([&] { driver.Cancel(); }), "");
  EXPECT_NE(Refusal([&] { driver.Choose("Push"); }), "");
  // None of the refused acts may have sent anything before it was refused.
  EXPECT_TRUE(witness.Heard().empty());
  auto* above = new VEXFrmDialog(nullptr, "Above");
  auto* third = new VEXDlgPushButton(above, "Push");
  above->SetVisibility(VEXDlgShow);
  EXPECT_EQ(driver.Widget("Push"), third); // of the window last shown
  // The window on top has no such path, so the search goes on to the panel below.
  EXPECT_EQ(driver.Widget("Frame.Push"), push);
  second->SetVisibility(VEXDlgHide);
  // With the upper window closed and the second button hidden, the bare name means one button
  // again. The upper window has no father, so its closing is not among what the witness heard.
  driver.Close();
  driver.Push("Push");
  EXPECT_EQ(witness.Heard(), Events{"Push VEXDlgPushBActivateNotification"});
}

TEST_F(PanelTest, AnItemOpensAPanelInWhichIsTyped) {
  auto* button = Make<VEXDlgPushButton>("Point");
  auto* menu = new VEXDlgContextualMenu(button, "Menu");
  button->SetContextualMenu(menu);
  (new VEXDlgPushItem(menu, "Item0"))->SetTitle("Edit");
  new VEXDlgSeparatorItem(menu, "Item0");
  new VEXDlgPushItem(menu, "Item0");
  double typed = 0;
  // Sorts by what arrives: an activated menu item builds the dialog, a spinner hands over its
  // value, and anything else, here the closing of the dialog, destroys its sender.
  witness.Then([&](VEXCommand* sender, VEXNotification* notification) {
    if (notification->IsAKindOf("VEXDlgMenuIActivateNotification")) {
      auto* editor = new VEXFrmDialog(panel, "EditDialog");
      new VEXDlgSpinner(new VEXDlgFrame(editor, "PositionFrame"), "XSpinner");
      editor->SetVisibility(VEXDlgShow);
    } else if (auto* spinner = dynamic_cast<VEXDlgSpinner*>(sender))
      typed = spinner->GetValue();
    else
      sender->RequestDelayedDestruction();
  });
  driver.RightClick("Point");
  // The separator counts as an entry too.
  EXPECT_EQ(driver.Menu().size(), 3u);
  driver.LeaveMenu();
  EXPECT_TRUE(driver.Menu().empty());
  driver.RightClick("Point");
  driver.Choose("Edit");
  driver.Type("PositionFrame.XSpinner", "12.5");
  driver.Close();
  EXPECT_EQ(typed, 12.5);
  // The callback destroyed the dialog when it was closed, so its spinner can no longer be found.
  EXPECT_THROW(driver.Widget("XSpinner"), std::runtime_error);
  driver.RightClick("Point");
  // The three entries share a name, and the number picks one of them. That the dialog opens again
  // shows that it was an item and not the separator.
  driver.Choose("Item0", 2);
  EXPECT_TRUE(driver.Widget("XSpinner"));
}

TEST_F(PanelTest, PagesAndColoursAreChosen) {
  auto* tabs = Make<VEXDlgTabContainer>("Tabs");
  new VEXDlgTabPage(tabs, "First");
  auto* second = new VEXDlgTabPage(tabs, "Second");
  driver.Page("Tabs.Second");
  EXPECT_EQ(tabs->GetSelectedPage(), second);
  EXPECT_THROW(driver.Page("Third"), std::runtime_error);
  // Refused because no colour panel is open yet.
  EXPECT_THROW(driver.Pick(1, 2, 3), std::runtime_error);
  (new VEXVisColorEditorPanel(panel, "Colours"))->SetVisibility(VEXDlgShow);
  // Components go from 0 to 255 here and from 0 to 1 in the colour manager: 255 becomes 1, and 51
  // becomes 51/255 = 0.2.
  driver.Pick(255, 0, 51);
  float r, g, b;
  VEXColorManager::GetColorManager()->GetCurrentColor(r, g, b);
  EXPECT_EQ(r, 1);
  EXPECT_EQ(b, 0.2F);
  driver.Cancel();
  EXPECT_EQ(VEXDlgWindow::GetWindows().back(), panel);
}

TEST_F(PanelTest, AWidgetThatEndsAsItIsTakenIsNoMoreRead) {
  auto* editor = Make<VEXDlgEditor>("Editor");
  // The editor goes away in the middle of the typing, through its own notification. The driver
  // must notice and refuse by name instead of reading the text of a widget that is gone.
  witness.Then([&](VEXCommand*, VEXNotification*) { editor->RequestDelayedDestruction(); });
  EXPECT_NE(Refusal([&] { driver.Type("Editor", "5"); }).find("Editor"), std::string::npos);
}
