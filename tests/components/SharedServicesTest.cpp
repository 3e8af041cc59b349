/*
 * Checks two shared services: a pair of lines that cross the view at the mouse, and a context
 * manager handed out by reference count. The cross is judged by what the view has drawn, whether
 * it is shown, moved or taken away. It depends on a global setting, which each of its tests sets
 * before creating it.
 */
#include <cmath>

#include "Placement.h"
#include "VEXDriver.h"
#include "VEXKyContextManager.h"
#include "VEXKyCrossHair.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXViewer.h"
#include "VEXWitness.h"

namespace {

/// Where lines cross the whole view: "x y", or nothing.
std::string Cross(const VEXDriver& hand) {
  std::string across, upright;
  for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems()) {
    if (item.pixels.size() != 2)
      continue;
    const VEXMathPoint &a = item.pixels[0], &b = item.pixels[1];
    // The view is taken as 800 by 600 pixels, so a line counts only if it reaches from edge to
    // edge; an upright one gives x, a level one y.
    if (std::abs(a.x - b.x) < 0.01 && std::min(a.y, b.y) <= 0 && std::max(a.y, b.y) >= 600)
      upright = std::to_string(std::lround(a.x));
    if (std::abs(a.y - b.y) < 0.01 && std::min(a.x, b.x) <= 0 && std::max(a.x, b.x) >= 800)
      across = std::to_string(std::lround(a.y));
  }
  // One line alone still leaves the space, as "200 " or " 150", so half a cross never passes for a
  // whole one or for nothing.
  return upright + (upright.empty() && across.empty() ? "" : " ") + across;
}

struct CrossHair : testing::Test {
  void Want(int on) { VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings()->SetSelectCrossType(on, 1); }
  VEXDriver hand;
  VEXWitness ear;
};

} // namespace

TEST_F(CrossHair, ItFollowsTheMouseAndGoesWithAnyOtherAct) {
  Want(1);
  VEXKyCrossHair hair(&ear);
  hand.Move({200, 150});
  EXPECT_EQ(Cross(hand), "200 150");
  const std::size_t items = hand.View()->GetCore()->GetDrawnItems().size();
  hand.Move({5, 595});
  EXPECT_EQ(Cross(hand), "5 595");
  EXPECT_EQ(hand.View()->GetCore()->GetDrawnItems().size(), items) << "the lines are moved, not added";
  hand.Down();
  EXPECT_EQ(Cross(hand), "");
  hand.Up();
  hand.Move({300, 300});
  hair.CleanDependencies();
  EXPECT_EQ(Cross(hand), "");
  EXPECT_EQ(hand.View()->GetCursor(), 0);
  hand.Move({310, 300});
  EXPECT_EQ(Cross(hand), "");
}

TEST_F(CrossHair, OnlyWhoWantsItSeesIt) {
  Want(0);
  VEXKyCrossHair hair(&ear);
  hand.Move({200, 150});
  EXPECT_EQ(Cross(hand), "");
}

TEST_F(CrossHair, ItsViewMayCloseBeforeIt) {
  Want(1);
  hand.OpenView();
  VEXKyCrossHair hair(&ear);
  hand.Move({200, 150});
  EXPECT_EQ(Cross(hand), "200 150");
  hand.CloseView();
  hand.Move({210, 150});
  EXPECT_EQ(Cross(hand), "");
  hair.CleanDependencies();
}

TEST(ContextManagerTest, AllShareOneUntilTheLastHasLeft) {
  VEXKyContextManager *first = nullptr, *second = nullptr;
  EXPECT_EQ(VEXKyContextManager::GetContextualManager(first), S_OK);
  EXPECT_EQ(VEXKyContextManager::GetContextualManager(second), S_OK);
  EXPECT_EQ(first, second);
  first->SetContext(5);
  first->Release();
  unsigned context = 0;
  second->GetContext(context);
  EXPECT_EQ(context, 5u);
  second->Release();
  // The last release dropped the 5 along with the shared manager, so this one starts afresh at 0.
  VEXKyContextManager::GetContextualManager(first);
  first->GetContext(context);
  EXPECT_EQ(context, 0u);
  first->Release();
}
