/*
 * Builds chains of wires, or points, by clicking on curves and checks them by their extent. The
 * agent is set up first and then handed to the table by Start, whose command rearms it after a
 * value, so several clicks can build on one chain. Extent turns the bounding box of the current
 * body into rounded text, low corner before high, which makes a trimmed, projected or undone chain
 * easy to compare. Object counts and the editor's highlighted elements show whether previews and
 * undone steps leave anything behind.
 */
#include "Asking.h"
#include "VEXKyBodyAcqu.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXMathBox.h"
#include "host/modeler/topology/Bodies.h"

#include <gtest/gtest.h>

namespace {

/// Two sides of a roof that go on beyond its ridge, which is at (0, 50).
class BodyAcquTest : public testing::Test {
protected:
  AgentTable table;
  // The sides follow y = x + 50 and y = 50 - x, so the clicks at (-60, -10) and (60, -10) lie on
  // the left and the right one.
  VEXISpecObject_var left = table.hand.AddCurve({{-100, -50, 0}, {50, 100, 0}});
  VEXISpecObject_var right = table.hand.AddCurve({{100, -50, 0}, {-50, 100, 0}});
  VEXKyBodyAcqu* agent = new VEXKyBodyAcqu(table.hand.Factory(), "Chain");

  void Start(int dimension = 1) {
    // Set before the command starts: 1 asks for wires and 0 for points.
    agent->SetDimension(dimension);
    table.Ask(agent);
  }
  std::string Extent() const { // of the chain, rounded
    VEXMathBox box;
    if (agent->GetCurrentBody())
      agent->GetCurrentBody()->GetBoundingBox(box);
    // Covers a missing body as well, since the box is then still empty.
    if (box.IsEmpty())
      return "none";
    std::string text;
    for (const VEXMathPoint& corner : {box.GetLow(), box.GetHigh()})
      for (const double x : {corner.x, corner.y, corner.z})
        text += std::to_string(std::lround(x)) + " ";
    return text;
  }
};

constexpr const char* Whole = "-100 -50 0 50 100 0 ";
constexpr const char* Roof = "-100 -50 0 100 50 0 ";

} // namespace

TEST_F(BodyAcquTest, WithControlAFurtherWireIsTrimmedOntoTheChain) {
  Start();
  table.hand.Click({-60, -10, 0});
  EXPECT_EQ(Extent(), Whole);
  table.hand.Click({60, -10, 0});
  // Without Control the right side is not added and the chain is still the left one, as the undo
  // further down returns to Whole.
  EXPECT_EQ(agent->GetNumberOfSelectedBodies(), 1);
  table.hand.Click({60, -10, 0}, VEXControl);
  EXPECT_EQ(Extent(), Roof);
  agent->UndoSelection();
  EXPECT_EQ(Extent(), Whole);
  agent->RedoSelection();
  EXPECT_EQ(Extent(), Roof);
  agent->UndoSelection();
  // The click chooses which part of the right side is kept: here the one from (0, 50) to (-50,
  // 100), while the left side still ends at the ridge.
  table.hand.Click({-30, 80, 0}, VEXControl); // the other side of the ridge
  EXPECT_EQ(Extent(), "-100 -50 0 0 100 0 ");
}

TEST_F(BodyAcquTest, WhatLiesAboveTheSupportIsProjected) {
  const VEXMathDirection down(0, 0, -1);
  agent->SetProjectionSupport(FindBodyInSpec(table.AddSheet({-200, -200, -30}, 400)));
  // Projected straight down onto the sheet, the chain keeps its x and y and takes the sheet's
  // height of -30.
  agent->SetProjectionDirection(&down, 0);
  Start();
  table.hand.Click({-60, -10, 0});
  EXPECT_EQ(Extent(), "-100 -50 -30 50 100 -30 ");
  EXPECT_TRUE(agent->IsProjectionNeeded());
}

TEST_F(BodyAcquTest, APointLandsWhereItsElementCrossesTheSupport) {
  table.hand.AddCurve({{100, 200, 40}, {180, 200, -40}});
  agent->SetProjectionSupport(FindBodyInSpec(table.AddSheet({90, 150, 0}, 100)));
  Start(0);
  // The curve falls by 80 over 80 mm and so meets the sheet's height 0 at x = 140. Dropping the
  // clicked place straight down would have given 120 instead.
  table.hand.Click({120, 200, 20});
  EXPECT_EQ(Extent(), "140 200 0 140 200 0 ");
}

TEST_F(BodyAcquTest, TheEndOfACurveIsAPoint) {
  Start(0);
  table.hand.Click({-100, -50, 0});
  EXPECT_EQ(agent->GetNumberOfSelectedBodies(), 1);
  EXPECT_EQ(Extent(), "-100 -50 0 -100 -50 0 ");
}

TEST_F(BodyAcquTest, AnEdgeOfASolidIsShownAsLongAsTheMouseIsOnIt) {
  table.hand.Open(bodies::File(BRepPrimAPI_MakeBox(100, 80, 60).Shape()).name);
  table.hand.Look({-0.6, -0.5, -0.6}, {-0.3, -0.3, 1}); // at the corner (100, 80, 60)
  Start();
  table.hand.Move({80, 80, 60});
  for (int x = 79; x >= 20; x -= 3) {
    table.hand.Move({static_cast<double>(x), 80, 60});
    EXPECT_FALSE(table.hand.Editor()->GetISO()->GetElements().empty()) << x;
  }
}

TEST_F(BodyAcquTest, MovesShowWhatAClickWouldGiveAndNothingStays) {
  Start();
  VEXISO* shown = table.hand.Editor()->GetISO();
  // Two counts are kept: this one for the end of the command, and chained for the moves, which may
  // not add to a chain already there.
  const int objects = table.hand.Factory()->GetNumberOfObjects();
  table.hand.Click({-60, -10, 0});
  const int chained = table.hand.Factory()->GetNumberOfObjects();
  const std::size_t withChain = shown->GetElements().size();
  // Gives (60, -10), (70, -20) and (80, -30), all on the right side, so these moves preview a
  // trimmed chain without making it.
  for (const double y : {-10, -20, -30})
    table.hand.Move({50 - y, y, 0}, VEXControl);
  EXPECT_EQ(table.hand.Factory()->GetNumberOfObjects(), chained);
  table.hand.Move({0, -200, 0}); // over nothing: the chain is seen again
  EXPECT_EQ(shown->GetElements().size(), withChain);
  table.hand.Click({60, -10, 0}, VEXControl);
  // Undone and then ended, the command must give back the trimmed chain too, not just the one
  // shown last.
  agent->UndoSelection();
  table.hand.Escape();
  EXPECT_EQ(table.hand.Factory()->GetNumberOfObjects(), objects);
  EXPECT_TRUE(shown->GetElements().empty());
}
