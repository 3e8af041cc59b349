/*
 * Checks the life of viewers and reps, the first framing in a panel, and picks made by the mouse.
 * Listeners subscribe to a viewer or its window, and the tests compare what they heard with what
 * the viewer reports afterwards. Event scopes are closed at chosen places, so that checks can be
 * made both inside an event and after it.
 */
#include <gtest/gtest.h>

#include "VEX3DBagRep.h"
#include "VEX3DPointRep.h"
#include "VEXDlgWindow.h"
#include "VEXEventScope.h"
#include "VEXMouseEvent.h"
#include "VEXNavigation3DViewer.h"

namespace {

struct Listener : VEXEventSubscriber {
  int heard = 0;
  // Runs while the viewer is ending: it must no longer be the current one, but must still answer
  // with its real width.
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
    // The notice comes with the request, inside the open scope, and the list of viewers is already
    // empty. The check after the scope shows that it is not sent twice.
    EXPECT_EQ(listener.heard, 1);
    EXPECT_TRUE(VEXViewer::GetViewers().empty());
    window->RequestDelayedDestruction();
  }
  EXPECT_EQ(listener.heard, 1);
}

TEST(ViewerTest, AReleasedViewerSaysSoToo) {
  Listener listener;
  auto* viewer = new VEXNavigation3DViewer(nullptr, "view", 0, 640, 480);
  VEXViewer::SetCurrentViewer(viewer);
  listener.AddCallback(viewer, VEXViewer::VIEWER_DESTROYED, &Listener::Hear);
  viewer->Release();
  EXPECT_EQ(listener.heard, 1);
  EXPECT_TRUE(VEXViewer::GetViewers().empty());
}

TEST(ViewerTest, InAPanelEverythingIsSeenAtFirst) {
  VEXDlgWindow panel(nullptr, "panel");
  VEXNavigation3DViewer viewer(&panel, "view", 0, 400, 400);
  // Drawing while there is nothing to see must not use up the first framing.
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  // Declared after the viewer, so these reps end before it.
  VEX3DPointRep first({900, 0, 0}), second({1100, 0, 0});
  const auto shown = [&] {
    std::vector<float> across;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      across.push_back(std::round(static_cast<float>(item.pixels[0].x)));
    return across;
  };
  viewer.AddRep(&first);
  viewer.AddRep(&second);
  // The points lie 172 pixels to either side of the middle, 200, so the view was fitted to both.
  EXPECT_EQ(shown(), (std::vector<float>{28, 372}));
  VEX3DPointRep third({1000, 0, 0});
  viewer.RemoveRep(&first);
  viewer.AddRep(&third);
  // The second point has not moved, so a later change of reps does not frame again. The third, at
  // 1000, falls in the middle.
  EXPECT_EQ(shown(), (std::vector<float>{372, 200}));
}

TEST(ViewerTest, RepsThatHaveGoneAreNeitherPickedNorDrawn) {
  VEXNavigation3DViewer viewer(nullptr, "view", 0, 800, 600);
  auto *bag = new VEX3DBagRep, *inner = new VEX3DBagRep;
  inner->AddChild(new VEX3DPointRep({}));
  inner->AddChild(new VEX3DPointRep({}));
  bag->AddChild(inner);
  viewer.AddRep(bag);
  for (const std::size_t left : {1u, 0u}) {
    // Both points are at the origin, pixel (400, 300), so a move there picks all that are left:
    // two in the first round, one in the second.
    viewer.UserMouse(VEXMouseMove, 400, 300, 0);
    EXPECT_EQ(viewer.GetPicks().size(), left + 1);
    EXPECT_EQ(viewer.GetDrawnItems().size(), left + 1);
    {
      // Closes before the checks, which follow without another move or drawing: the lists must
      // shrink by themselves.
      const VEXEventScope event;
      inner->GetChild(0)->Destroy();
    }
    EXPECT_EQ(viewer.GetPicks().size(), left);
    EXPECT_EQ(viewer.GetDrawnItems().size(), left);
  }
  const VEXEventScope event;
  bag->Destroy();
}

struct Selection : VEXEventSubscriber {
  std::vector<VEXRep*> chosen;
  void Hear(const char*, void*, VEXNotification* event, void*, int) {
    const auto* mouse = static_cast<VEXMouseEvent*>(event);
    // Of the three acts only the press counts, or the rep would be chosen more than once.
    if (mouse->GetAct() != VEXMousePress)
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
  for (const int act : {VEXMouseMove, VEXMousePress, VEXMouseRelease})
    viewer.UserMouse(act, 441, 280, 4);
  EXPECT_EQ(selection.chosen, std::vector<VEXRep*>{&second});
}

} // namespace
