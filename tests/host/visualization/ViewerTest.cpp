#include <gtest/gtest.h>

#include "VEX3DPointRep.h"
#include "VEXDlgWindow.h"
#include "VEXEventScope.h"
#include "VEXMouseEvent.h"
#include "VEXNavigation3DViewer.h"

namespace {

struct Listener : VEXEventSubscriber {
  int heard = 0;
  void Hear(const char*, void* publisher, VEXNotification*, void*, int) {
    ++heard;
    EXPECT_EQ(VEXViewer::GetCurrentViewer(), nullptr);
    float width, height;
    static_cast<VEXViewer*>(publisher)->GetGraphicSize(width, height);
    EXPECT_EQ(width, 640);
  }
};

TEST(ViewerTest, AnEndingViewerSaysSoWhileItIsWhole) {
  Listener listener;
  {
    const VEXEventScope event;
    auto* window = new VEXDlgWindow(nullptr, "window");
    auto* viewer = new VEXNavigation3DViewer(window, "view", 0, 640, 480);
    VEXViewer::SetCurrentViewer(viewer);
    EXPECT_EQ(VEXViewer::GetViewers().back(), viewer);
    EXPECT_EQ(viewer->GetSupport()->GetHeight(), 480);
    listener.AddCallback(viewer, VEXViewer::VIEWER_DESTROYED, &Listener::Hear);
    viewer->RequestDelayedDestruction();
    EXPECT_EQ(listener.heard, 1);
    EXPECT_TRUE(VEXViewer::GetViewers().empty());
    window->RequestDelayedDestruction();
  }
  EXPECT_EQ(listener.heard, 1);
}

struct Selection : VEXEventSubscriber {
  std::vector<VEXRep*> chosen;
  void Hear(const char*, void*, VEXNotification* event, void*, int) {
    const auto* mouse = static_cast<VEXMouseEvent*>(event);
    if (mouse->GetAct() != VEXMouseEvent::Press)
      return;
    EXPECT_EQ(mouse->GetModifier(), 4u);
    for (const VEXPick& pick : mouse->GetWindow()->GetViewer()->GetPicks())
      chosen.push_back(pick.reps.back());
  }
};

TEST(ViewerTest, AClickChoosesWhatLiesUnderThePointer) {
  VEXNavigation3DViewer viewer(nullptr, "view", 0, 800, 600);
  VEX3DPointRep first({}), second({10, 5, 0});
  viewer.AddRep(&first);
  viewer.AddRep(&second);
  Selection selection;
  selection.AddCallback(viewer.GetSupport(), VEXGraphicWindow::DEVICE_ACTION, &Selection::Hear);
  for (const int act : {VEXMouseEvent::Move, VEXMouseEvent::Press, VEXMouseEvent::Release})
    viewer.UserMouse(act, 441, 280, 4);
  EXPECT_EQ(selection.chosen, std::vector<VEXRep*>{&second});
}

} // namespace
