/*
 * Checks menus, tabs, colour panels, layout and SVG pictures by building small widget trees and
 * working them as a user would. Most top widgets are held through Own, while children are created
 * with a bare new and left to their parent. Where a test still reads widgets after they were told
 * to end, a VEXEventScope keeps them readable. The layout tests compare rectangles of x, y, width
 * and height.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "Ear.h"
#include "VEXColorEditorPanel.h"
#include "VEXColorManager.h"
#include "VEXDlgCheckItem.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgIconBox.h"
#include "VEXDlgLabel.h"
#include "VEXDlgLayout.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgRadioItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXDlgSubMenu.h"
#include "VEXDlgTabContainer.h"
#include "VEXEventScope.h"
#include "VEXFrmDialog.h"
#include "VEXVisColorEditorPanel.h"

namespace {

std::vector<std::string> NamesOf(const VEXDlgContextualMenu* menu) {
  std::vector<std::string> names;
  for (const VEXDlgMenuItem* item : menu->GetItems())
    names.push_back(item->GetName().ConvertToChar());
  return names;
}

// Hands the fresh pointer to a VEXVar, so no test has to release it, even when a check fails.
template <class W = VEXDialog> VEXVar<W> Own(W* widget) { return VEXVar<W>::Take(widget); }

} // namespace

TEST(Menu, ReceiversFillItAnewEachTime) {
  // Declared before the menu and so destroyed after it, which keeps the menu's father valid.
  const auto opener = VEXVar<Ear>::Take(new Ear);
  const auto menu = Own(new VEXDlgContextualMenu(nullptr, "menu"));
  menu->SetFather(opener);
  for (const char* name : {"itm0", "itm1", "old"})
    new VEXDlgPushItem(menu, name);
  int closed = 0;
  // The menu is already showing when this runs, so receivers can tell that it is open while they
  // fill it.
  const auto clear = [&] {
    EXPECT_EQ(menu->GetVisibility(), VEXDlgShow);
    for (VEXDialog* old : menu->GetChildren())
      old->RequestDelayedDestruction();
  };
  EXPECT_TRUE(menu->PopUp(
      [&] {
        clear();
        new VEXDlgPushItem(menu, "itm0");
        new VEXDlgPushItem(menu, "itm1");
      },
      [&] { ++closed; }));
  EXPECT_EQ(VEXDlgContextualMenu::GetOpened(), menu);
  // The old items leave the list when their end is requested, so the new itm0 and itm1 don't
  // appear twice.
  EXPECT_EQ(NamesOf(menu), (std::vector<std::string>{"itm0", "itm1"}));
  EXPECT_EQ(closed, 0);
  EXPECT_FALSE(menu->PopUp(clear, [&] { closed += 10; })); // the first showing is over, the second stays empty
  // 1 from the first showing and 10 from the second: each closing callback runs once, also for a
  // menu that stays empty.
  EXPECT_EQ(closed, 11);
  EXPECT_EQ(VEXDlgContextualMenu::GetOpened(), nullptr);
}

TEST(Menu, ItIsOpenWhileItsItemActs) {
  const auto opener = VEXVar<Ear>::Take(new Ear);
  const auto menu = Own(new VEXDlgContextualMenu(nullptr, "menu"));
  auto* check = new VEXDlgCheckItem(menu, "check");
  auto* submenu = new VEXDlgSubMenu(menu, "submenu");
  VEXDlgRadioItem* radios[] = {new VEXDlgRadioItem(submenu, "A"), new VEXDlgRadioItem(submenu, "B")};
  // Splits the radio items into two groups, A with B and C alone. Choosing B therefore unchecks A
  // but leaves C checked.
  new VEXDlgSeparatorItem(submenu, "B");
  auto* other = new VEXDlgRadioItem(submenu, "C");
  other->SetState(VEXDlgCheck, 0);
  radios[0]->SetState(VEXDlgCheck, 0);
  menu->SetFather(opener);
  opener->then = [&](VEXCommand*, VEXNotification*) { EXPECT_EQ(VEXDlgContextualMenu::GetOpened(), menu); };
  int closed = 0;
  // Each choice closes the menu, so it has to be popped up again. Without a filler it keeps the
  // items it has.
  const auto choose = [&](VEXDlgMenuItem* item) {
    menu->PopUp({}, [&] { ++closed; });
    return menu->UserChoose(item);
  };
  EXPECT_TRUE(choose(check));
  EXPECT_EQ(check->GetState(), VEXDlgCheck);
  EXPECT_TRUE(choose(radios[1]));
  EXPECT_EQ(other->GetState(), VEXDlgCheck);
  EXPECT_EQ(opener->Heard(), (Events{"check MenuIModify", "A MenuIModify", "B MenuIModify"}));
  EXPECT_EQ(closed, 2);
  EXPECT_FALSE(menu->UserChoose(check)); // closed
  // A submenu can't be chosen and the menu stays open, so the first UserLeave has something to
  // close and the second has not.
  EXPECT_FALSE(choose(submenu));
  EXPECT_TRUE(menu->UserLeave());
  EXPECT_FALSE(menu->UserLeave());
  EXPECT_EQ(closed, 3);
  // The item's own event hides the menu, and the choice would close it as well. The closing must
  // still be counted once, giving 4.
  opener->then = [&](VEXCommand*, VEXNotification*) { menu->SetVisibility(VEXDlgHide); };
  EXPECT_TRUE(choose(check));
  EXPECT_EQ(closed, 4);
}

TEST(Menu, AnItemMayEndTheOwnerOfTheMenu) {
  auto* owner = new Ear;
  auto* menu = new VEXDlgContextualMenu(nullptr, "menu");
  menu->SetFather(owner);
  auto* item = new VEXDlgPushItem(menu, "end");
  owner->then = [&](VEXCommand*, VEXNotification*) { owner->RequestDelayedDestruction(); };
  // Delays the destruction to the end of the test, since item and owner are read after the choice
  // that ends the owner.
  const VEXEventScope act;
  // An opener that is ending must not be called back, so running this callback is a failure.
  menu->PopUp({}, [] { ADD_FAILURE() << "an opener that ends is told"; });
  EXPECT_TRUE(menu->UserChoose(item));
  EXPECT_STREQ(item->GetName().ConvertToChar(), "end");
  EXPECT_EQ(owner->Heard(), Events{"end MenuIActivate"});
  EXPECT_EQ(VEXDlgContextualMenu::GetOpened(), nullptr);
}

TEST(Menu, ARightClickOpensTheNearestOne) {
  const auto dialog = Own(new VEXFrmDialog(nullptr, "dialog"));
  dialog->SetVisibility(VEXDlgShow);
  auto* button = new VEXDlgPushButton(dialog, "button");
  EXPECT_EQ(button->UserContext(), nullptr);
  auto* menu = new VEXDlgContextualMenu(button, "menu");
  button->SetContextualMenu(menu);
  EXPECT_EQ(button->UserContext(), nullptr); // empty
  new VEXDlgPushItem(menu, "item");
  EXPECT_EQ(button->UserContext(), menu);
  const VEXEventScope act;
  menu->RequestDelayedDestruction();
  // The button lets go of its menu at the request, without waiting for the scope to end.
  EXPECT_EQ(button->GetContextualMenu(), nullptr);
}

TEST(Panels, AFrameMovesFromAPageThatEnds) {
  const auto dialog = Own(new VEXFrmDialog(nullptr, "dialog"));
  dialog->SetVisibility(VEXDlgShow);
  auto* tabs = new VEXDlgTabContainer(dialog, "tabs");
  VEXDlgTabPage* pages[] = {new VEXDlgTabPage(tabs, "1"), new VEXDlgTabPage(tabs, "2"), new VEXDlgTabPage(tabs, "3")};
  auto* frame = new VEXDlgFrame(pages[2], "frame");
  auto* button = new VEXDlgPushButton(frame, "button");
  EXPECT_EQ(tabs->GetSelectedPage(), pages[0]);
  // The first page is selected by itself, so a button on the third can't be reached yet.
  EXPECT_FALSE(button->UserClick());
  Ear ear;
  tabs->SetFather(&ear);
  EXPECT_TRUE(tabs->UserSelect(pages[2]));
  EXPECT_EQ(ear.Heard(), Events{"tabs TabSelect"});
  EXPECT_TRUE(button->UserClick());
  const VEXEventScope act;
  // The frame has to leave the page before the page ends, or it would end with it. It waits in the
  // dialog until the new page exists.
  frame->SetParent(dialog);
  pages[2]->RequestDelayedDestruction();
  auto* now = new VEXDlgTabPage(tabs, "3");
  frame->SetParent(now);
  // The selection falls back to the page before the one that ended, and the page added later
  // doesn't take it.
  EXPECT_EQ(tabs->GetSelectedPage(), pages[1]);
  EXPECT_EQ(frame->GetChildNumber(button), 1);
  EXPECT_EQ(now->GetChildren(), std::vector<VEXDialog*>{frame});
  // Only the click is heard: a selection that moves because a page ended sends no TabSelect.
  EXPECT_EQ(ear.Heard(), Events{"button PushBActivate"});
}

TEST(Panels, ColoursArePickedInTwoWays) {
  EXPECT_EQ(VEXColorManager::GetColorManager(), nullptr);
  // Constructing a manager makes it the current one, and the panel below works on it.
  VEXColorManager manager;
  struct Listener : VEXEventSubscriber {
    void Hear(const char*, void*, VEXNotification*, void*, int) { ++calls; }
    int calls = 0;
  } listener;
  listener.AddCallback(&manager, VEXColorManager::NEW_COLOR_CHANGED(), &Listener::Hear);
  Ear ear;
  // Not held through Own, because pressing OK makes this panel end itself.
  auto* panel = new VEXVisColorEditorPanel(nullptr, "colours");
  panel->SetFather(&ear);
  panel->SetVisibility(VEXDlgShow);
  manager.SetCurrentColor(1, 0, 0);
  EXPECT_TRUE(panel->UserPick(0, 0.5F, 1));
  float r, g, b;
  manager.GetCurrentColor(r, g, b);
  EXPECT_EQ(g, 0.5F);
  EXPECT_EQ(listener.calls, 1);
  EXPECT_TRUE(panel->UserPress(VEXDlgDiaApply));
  EXPECT_TRUE(panel->UserPress(VEXDlgDiaOK)); // it ends itself
  EXPECT_EQ(ear.Heard(), (Events{"colours DiaAPPLY", "colours DiaOK"}));
  EXPECT_TRUE(VEXDlgWindow::GetWindows().empty());

  const auto kept = Own(new VEXColorEditorPanel(nullptr, "kept"));
  kept->SetVisibility(VEXDlgShow);
  // Values outside 0 to 255 are pulled to the nearest end, so 300 becomes 255 and -1 becomes 0.
  EXPECT_TRUE(kept->UserPick(10, 300, -1));
  EXPECT_TRUE(kept->UserPress(VEXDlgDiaCancel));
  int red, green, blue;
  kept->GetSelectedColor(red, green, blue);
  // Packs the three parts into one number: 10 * 1000000 + 255 * 1000 + 0. The picked colour can
  // still be read after Cancel.
  EXPECT_EQ(red * 1000000 + green * 1000 + blue, 10255000);
}

namespace {

/// A widget of a known size that remembers the one it got.
struct Block : VEXDlgFrame {
  Block(VEXDialog* parent, int width, int height) : VEXDlgFrame(parent, "block"), width(width), height(height) {}
  void GetSize(int& w, int& h) const override { w = width, h = height; }
  // Overwrites the size that GetSize reports, so a block resized once asks for its new size from
  // then on.
  void Resize(int w, int h) override { width = w, height = h; }
  int width, height;
};

using Rectangle = std::vector<int>;
// A width or height of 0 leaves the parent at the size its widgets need, while a larger one gives
// them room to spread.
std::vector<Rectangle> Arrange(const VEXDialog& parent, int width, int height) {
  std::vector<Rectangle> all;
  for (const VEXDlgLayout::Place& place : VEXDlgLayout(parent).Arrange(width, height))
    all.push_back({place.x, place.y, place.width, place.height});
  return all;
}

} // namespace

TEST(Layout, GridsAndAttachmentsPutWidgetsInTheirPlaces) {
  const auto parent = Own(new VEXDlgFrame(nullptr, "frame", 1));
  Block* blocks[] = {new Block(parent, 40, 10), new Block(parent, 20, 20), new Block(parent, 100, 10)};
  // The margin is 3 and the gap 6: 3 + 10 + 6 is 19, and 19 + 20 + 6 is 45. All take the width of
  // the widest, 100.
  EXPECT_EQ(Arrange(*parent, 0, 0), (std::vector<Rectangle>{{3, 3, 100, 10}, {3, 19, 100, 20}, {3, 45, 100, 10}}));
  parent->SetDefaultOrientation(VEXDialog::Horizontal);
  // Now in a row: 3 + 40 + 6 + 20 + 6 is 75, with the height of the tallest, 20.
  EXPECT_EQ(Arrange(*parent, 0, 0)[2], (Rectangle{75, 3, 100, 20}));

  blocks[0]->SetGridConstraints(0, 0, 1, 1, 2 | 16);
  blocks[1]->SetGridConstraints(0, 1, 1, 1, 0);
  blocks[2]->SetGridConstraints(1, 0, 2, 1, 30);
  parent->SetGridColumnResizable(1);
  // Of 126, the margins leave 120. The first column takes 40 and the gap 6, so the resizable one
  // gets 74. The second block sits in its middle at 49 + (74 - 20) / 2 = 76. The first sits at the
  // bottom of its row, 3 + 20 - 10 = 13, and the third spans both columns.
  EXPECT_EQ(Arrange(*parent, 126, 0), (std::vector<Rectangle>{{3, 13, 40, 10}, {76, 3, 20, 20}, {3, 29, 120, 10}}));

  // The same by attachments: two side by side, one over the whole width below.
  const auto panel = Own(new VEXDlgFrame(nullptr, "panel", 1));
  auto *a = new Block(panel, 40, 10), *b = new Block(panel, 20, 20), *c = new Block(panel, 100, 10);
  panel->SetVerticalAttachment(0, 1, {a, c});
  panel->SetVerticalAttachment(1, 1, {b});
  panel->SetVerticalAttachment(2, 4, {c});
  // Here a is centred on the height of b: 3 + (20 - 10) / 2 is 8.
  EXPECT_EQ(Arrange(*panel, 0, 0), (std::vector<Rectangle>{{3, 8, 40, 10}, {49, 3, 20, 20}, {3, 29, 100, 10}}));
  auto* d = new Block(panel, 10, 10);
  panel->InsertVerticalAttachment(0, a, d); // between a and c
  EXPECT_EQ(Arrange(*panel, 0, 0)[1], (Rectangle{3, 29, 10, 10}));
  // d takes over the place of c, which is no longer arranged, so a, b and d remain.
  panel->ReplaceKeepAttachments(c, d);
  EXPECT_EQ(Arrange(*panel, 0, 0).size(), 3u);
  // A hidden widget takes part no more, though its attachment stays.
  b->SetVisibility(VEXDlgHide);
  EXPECT_EQ(Arrange(*panel, 0, 0).size(), 2u);
}

TEST(Layout, WhatFillsAWindowFollowsItsSize) {
  const auto window = Own(new VEXDlgWindow(nullptr, "window"));
  auto* frame = new VEXDlgFrame(window, "frame", 0x80000);
  window->Attach4Sides(frame);
  auto* block = new Block(frame, 10, 10);
  frame->Attach4Sides(block);
  Ear ear;
  window->SetFather(&ear);
  // Checks from inside the event that the new size has already passed through the frame to the
  // block when WindSize is told.
  ear.then = [&](VEXCommand*, VEXNotification*) { EXPECT_EQ(block->width, 300); };
  window->UserResize(300, 200);
  EXPECT_EQ(block->height, 200);
  EXPECT_EQ(ear.Heard(), Events{"window WindSize"});
}

TEST(Panels, APictureShowsWhatIsSeen) {
  const auto dialog = Own(new VEXFrmDialog(nullptr, "dialog", VEXDlgDiaOK));
  dialog->SetTitle("Orders");
  auto* hidden = new VEXDlgLabel(dialog, "secret");
  hidden->SetVisibility(VEXDlgHide);
  (new VEXDlgLabel(dialog, "label"))->SetTitle("Order < 16");
  auto* box = new VEXDlgIconBox(dialog, "box");
  new VEXDlgPushButton(box, "I_One");
  new VEXDlgPushButton(box, "I_Two");
  // The icon box shows its selected button alone, so I_Two must be in the picture and I_One must
  // not.
  box->SetSelect(1, 0);
  std::ostringstream out;
  dialog->WriteSvg(out);
  const std::string picture = out.str();
  // The title's < has to be escaped to keep the SVG well formed. Cancel is missing because the
  // dialog was made with OK only.
  for (const char* seen : {"Orders", "Order &lt; 16", "I_Two", ">OK<"})
    EXPECT_NE(picture.find(seen), std::string::npos) << seen;
  for (const char* unseen : {"secret", "I_One", "Cancel"})
    EXPECT_EQ(picture.find(unseen), std::string::npos) << unseen;
}
