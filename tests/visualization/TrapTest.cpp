/*
 * Checks that a VEXKyTrapRep draws the outline of its points over the scene while it exists, and
 * that picking does not find it. Each check builds a rep from the first few corners, redraws the
 * driver's view and compares the line types of the edges found there. The rep is given points but
 * no view, so the tests also vary which of the two ends first.
 */
#include <gtest/gtest.h>

#include <memory>

#include "VEXDriver.h"
#include "VEXKyTrapRep.h"
#include "VEXViewer.h"

namespace {

const VEXMathPoint corners[] = {{0, 0, 0}, {40, 0, 0}, {0, 30, 0}};

VEXMathSetOfPointsND Corners(int n) {
  VEXMathSetOfPointsND points(3);
  for (int i = 0; i < n; ++i)
    points.AddPoint(corners[i]);
  return points;
}

/// The line types of the edges that are seen over the scene.
std::vector<unsigned> Edges(const VEXDriver& hand) {
  std::vector<unsigned> types;
  hand.View()->Draw();
  for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
    if (item.attributes.GetColor() == 247 && item.overScene)
      types.push_back(item.attributes.GetLineType());
  // Sorted, so that the checks do not depend on the order in which the edges are drawn.
  std::sort(types.begin(), types.end());
  return types;
}

} // namespace

TEST(TrapTest, ItsOutlineIsSeenAsLongAsItLivesAndNeverHit) {
  VEXDriver hand;
  for (int n = 0; n <= 3; ++n) {
    const VEXMathSetOfPointsND points = Corners(n);
    const VEXKyTrapRep trap(&points);
    const std::vector<unsigned> expected[] = {{}, {}, {1}, {1, 1, 3}}; // the closing edge is dotted
    EXPECT_EQ(Edges(hand), expected[n]) << n;
    EXPECT_TRUE(hand.View()->GetCore()->Pick(480, 300).empty());
  }
  const VEXKyTrapRep none(nullptr);
  EXPECT_TRUE(Edges(hand).empty());
}

TEST(TrapTest, TheViewMayCloseBeforeIt) {
  const VEXMathSetOfPointsND points = Corners(3);
  const VEXKyTrapRep withoutApplication(&points);
  auto hand = std::make_unique<VEXDriver>();
  hand->OpenView();
  auto trap = std::make_unique<VEXKyTrapRep>(&points);
  EXPECT_EQ(Edges(*hand).size(), 3u);
  hand->CloseView();
  EXPECT_TRUE(Edges(*hand).empty());
  // The new rep is built before the old one is destroyed, so a total of 3 also shows that the old
  // one left no edges behind.
  trap = std::make_unique<VEXKyTrapRep>(&points);
  EXPECT_EQ(Edges(*hand).size(), 3u);
  // Left to the end of the test, the trap, declared later, would go first; here both reps outlive
  // the driver.
  hand.reset();
}
