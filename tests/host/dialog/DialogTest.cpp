/*
 * Checks what holds dialogs together: titles found in message catalogs, children and fathers,
 * closing, and panels that ask a question. Catalogs, the window list and the notify panel's
 * records and responder are reached through static calls and shared by the tests. A test must
 * therefore clear what it relies on or leaves behind.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "VEXDlgFrame.h"
#include "VEXDlgNotify.h"
#include "VEXEventScope.h"
#include "VEXMsgCatalog.h"

namespace {

struct PanelWithEars : VEXClass<PanelWithEars, VEXDlgWindow> {
  using VEXClass::VEXClass;
  // The lookup goes from level 0 upwards and nullptr ends it. Title is in both catalogs, so
  // "Orders" from TestPanel hides "Base".
  const char* GetResourceFilename(int level) const override {
    return level == 0 ? "TestPanel" : level == 1 ? "TestBase" : nullptr;
  }
};

struct StackEar : VEXCommand {
  // Must be set before an event reaches Hear, since calling an empty std::function throws.
  std::function<void(VEXCommand*)> then;
  void Hear(VEXCommand* sender, VEXNotification*, void*) { then(sender); }
};

} // namespace

TEST(Dialog, LooksItsTextsUpWhenTheyAreRead) {
  VEXMsgCatalog::Define("TestPanel", "Title = Orders\nFrmU.labelU.Title = Order in U");
  VEXMsgCatalog::Define("TestBase", "FrmU.Title = U\nTitle = Base");
  PanelWithEars panel(nullptr, "panel");
  VEXDlgFrame frame(&panel, "FrmU");
  VEXDlgFrame label(&frame, "later");
  EXPECT_TRUE(label.GetTitle().IsEmpty());
  // The same object finds its title once its name fits the key, so nothing was fixed at
  // construction.
  label.SetName("labelU");
  EXPECT_STREQ(label.GetTitle().ConvertToChar(), "Order in U");
  EXPECT_STREQ(frame.GetTitle().ConvertToChar(), "U");
  EXPECT_STREQ(panel.GetTitle().ConvertToChar(), "Orders");
  // A title set by hand wins over the catalog, even an empty one.
  label.SetTitle("");
  EXPECT_TRUE(label.GetTitle().IsEmpty());
}

TEST(Dialog, ChildrenKeepTheirNumbersAndVanishAtOnce) {
  VEXDlgFrame one(nullptr, "one"), two(nullptr, "two");
  auto *a = new VEXDlgFrame(&one, "a"), *b = new VEXDlgFrame(&one, "b");
  {
    // Holds the destruction back until the block ends: a has already left the list of children,
    // but its name can still be read.
    const VEXEventScope act;
    a->RequestDelayedDestruction();
    EXPECT_EQ(one.GetChildren(), std::vector<VEXDialog*>{b});
    EXPECT_STREQ(a->GetName().ConvertToChar(), "a");
  }
  // Numbers are not moved up or given out again: b stays 2 without a, and c becomes 3.
  EXPECT_EQ(one.GetChildNumber(b), 2);
  VEXDlgFrame c(&one, "c");
  EXPECT_EQ(one.GetChild(3), &c);
  StackEar ear;
  c.SetFather(&ear);
  // A father set by hand survives the change of parent. One never set follows the parent, as b
  // shows.
  c.SetParent(&two);
  b->SetParent(&two);
  EXPECT_EQ(c.GetFather(), &ear);
  EXPECT_EQ(b->GetFather(), &two);
  one.SetSensitivity(VEXDlgDisable);
  EXPECT_TRUE(b->IsReachable());
  two.SetSensitivity(VEXDlgDisable);
  EXPECT_FALSE(b->IsReachable());
  EXPECT_EQ(b->GetSensitivity(), VEXDlgEnable);
}

TEST(Dialog, AClosedWindowHidesUnlessSomebodyEndsIt) {
  VEXDlgWindow window(nullptr, "window");
  EXPECT_EQ(VEXDlgWindow::GetWindows().back(), &window);
  EXPECT_TRUE(window.UserClose());
  EXPECT_EQ(window.GetVisibility(), VEXDlgHide);
  EXPECT_FALSE(window.UserClose());
  StackEar ear;
  auto* ended = new VEXDlgWindow(nullptr, "ended");
  ended->SetFather(&ear);
  ear.AddAnalyseNotificationCB(ended, ended->GetWindCloseNotification(), &StackEar::Hear);
  ear.then = [](VEXCommand* sender) { sender->RequestDelayedDestruction(); };
  EXPECT_TRUE(ended->UserClose());
  // The first window still exists but is hidden, so it has left the list too.
  EXPECT_TRUE(VEXDlgWindow::GetWindows().empty());
}

TEST(Dialog, ABlockingPanelNeverWaits) {
  VEXDlgNotify::ClearRecords();
  VEXDlgNotify two(nullptr, "PanelWithEars", 0x8200200);
  EXPECT_EQ(two.DisplayBlocked("Go on?", "Question"), 1);
  std::string picture;
  VEXDlgNotify::SetResponder([&](const VEXDlgNotifyRecord& record) {
    std::ostringstream svg;
    VEXDlgWindow::GetWindows().back()->WriteSvg(svg);
    picture += svg.str();
    // The panel doesn't offer 3, so the second question falls back to 1, the answer given without
    // a responder.
    return record.message == VEXUnicodeString("Go < on?") ? 2 : 3;
  });
  EXPECT_EQ(two.DisplayBlocked("Go < on?", "Question"), 2);
  EXPECT_EQ(two.DisplayBlocked("Other", "Question"), 1);
  EXPECT_NE(picture.find("Go &lt; on?"), std::string::npos);
  ASSERT_EQ(VEXDlgNotify::GetRecords().size(), 3u);
  EXPECT_EQ(VEXDlgNotify::GetRecords()[1].answer, 2);
  // The responder refers to the local picture and must be gone before that is.
  VEXDlgNotify::SetResponder(nullptr);
}
