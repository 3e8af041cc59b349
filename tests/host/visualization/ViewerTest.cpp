#include <gtest/gtest.h>

#include "VEXDlgWindow.h"
#include "VEXEventScope.h"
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

} // namespace
