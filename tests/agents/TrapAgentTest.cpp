/*
 * Drags rectangles over a view and checks how the agent zooms and stretches it so that the
 * rectangle fills the window. InModel turns pixels into points of the plane z = 0, so a test notes
 * where the corners lie before the drag and looks for them at the window's corners afterwards. The
 * rest covers rejected rectangles, a restored view, a closed view and a second one.
 */
#include <gtest/gtest.h>

#include "Asking.h"
#include "VEXKyTrapDlgAgent.h"
#include "VEXViewer.h"

namespace {
/// A rectangle dragged between two pixels of a view of 800 by 600.
struct TrapAgentTest : testing::Test {
  AgentTable table;
  VEXKyTrapDlgAgent& agent = table.Ask(new VEXKyTrapDlgAgent(table.hand.View(), "Trap"));

  VEXMathPoint InModel(float x, float y) const {
    // The sight line loses origin.z - EvalPoint(1).z of height for each unit, so from height 10,
    // with 8 after one unit, it meets z = 0 at 10 / 2 = 5. It must not run parallel to that plane.
    const VEXMathLine line = table.hand.View()->GetMouseLine({x, y});
    return line.EvalPoint(line.GetOrigin().z / (line.GetOrigin().z - line.EvalPoint(1).z));
  }
  int CountFurtive() const { // lines of the colour of the rectangle
    int count = 0;
    for (const VEXDrawnItem& item : table.hand.View()->GetDrawnItems())
      count += item.attributes.GetColor() == 254;
    return count;
  }
};
} // namespace

TEST_F(TrapAgentTest, TheRectangleFillsTheWindow) {
  const VEXMathPoint low = InModel(200, 300), high = InModel(400, 400);
  table.hand.Move({200, 300});
  table.hand.Down();
  table.hand.Move({300, 350});
  EXPECT_GT(CountFurtive(), 0);
  table.hand.Move({400, 400});
  // Clears what the moves counted, so the 1 below is the release alone.
  table.values = 0;
  table.hand.Up();
  EXPECT_EQ(table.values, 1);
  EXPECT_EQ(CountFurtive(), 0);
  EXPECT_EQ(agent.GetValidStretch(), 1);
  // The rectangle is 200 by 100 pixels, so 800 / 200 = 4 and 600 / 100 = 6.
  EXPECT_FLOAT_EQ(agent.GetScaleX(), 4);
  EXPECT_FLOAT_EQ(agent.GetScaleY(), 6);
  EXPECT_LT(InModel(0, 0).DistanceTo(low), 0.5);
  EXPECT_LT(InModel(800, 600).DistanceTo(high), 0.5);
}

TEST_F(TrapAgentTest, WithControlItGrowsAboutThePressedPoint) {
  // The press at (300, 300) is the middle and the end lies (100, 50) off, which puts the opposite
  // corner at (200, 250).
  const VEXMathPoint low = InModel(200, 250), high = InModel(400, 350);
  table.hand.Drag({300, 300}, {400, 350}, VEXControl);
  EXPECT_LT(InModel(0, 0).DistanceTo(low), 0.5);
  EXPECT_LT(InModel(800, 600).DistanceTo(high), 0.5);
}

TEST_F(TrapAgentTest, WhatIsTooSmallChangesNothing) {
  const VEXMathPoint before = InModel(0, 0);
  // One rectangle is only 4 pixels wide, the other has no size.
  for (const VEXSpot& end : {VEXSpot(204, 400), VEXSpot(200, 300)}) {
    table.values = 0;
    table.hand.Drag({200, 300}, end);
    EXPECT_GT(table.values, 0);
    EXPECT_EQ(agent.GetValidStretch(), 0);
    EXPECT_FLOAT_EQ(agent.GetScaleX(), 1);
    EXPECT_EQ(InModel(0, 0), before);
  }
}

TEST_F(TrapAgentTest, AFormerViewComesBack) {
  float zoom, scaleX, scaleY;
  VEXMathPointf origin;
  agent.GetViewerCarac(zoom, origin, scaleX, scaleY);
  const VEXMathPoint corner = InModel(0, 0);
  const float cameraZoom = table.hand.View()->GetMain3DViewpoint()->GetZoom();
  table.hand.Drag({200, 300}, {400, 400});
  ASSERT_GT(InModel(0, 0).DistanceTo(corner), 10);
  agent.SetViewerCarac(zoom, origin, scaleX, scaleY, 1, cameraZoom, 1);
  EXPECT_LT(InModel(0, 0).DistanceTo(corner), 0.01);
}

TEST_F(TrapAgentTest, AClosedViewIsForgotten) {
  table.hand.OpenView();
  const VEXKyTrapDlgAgent_var other = VEXKyTrapDlgAgent_var::Take(new VEXKyTrapDlgAgent(table.hand.View(), "Other"));
  table.hand.CloseView();
  float zoom, scaleX, scaleY;
  VEXMathPointf origin;
  other->GetViewerCarac(zoom, origin, scaleX, scaleY);
  // The agent outlives its view here, so the scales of 2 must find nothing to act on.
  other->SetViewerCarac(zoom, origin, 2, 2, 1, 1, 1);
  EXPECT_FLOAT_EQ(other->GetScaleX(), 1);
}

TEST_F(TrapAgentTest, ARectangleInAnotherViewIsNotItsOwn) {
  const float zoom = table.hand.View()->GetMain3DViewpoint()->GetZoom();
  VEXViewer* own = table.hand.View();
  table.hand.OpenView();
  table.hand.Drag({200, 300}, {400, 400});
  EXPECT_EQ(table.values, 0);
  EXPECT_FLOAT_EQ(own->GetMain3DViewpoint()->GetZoom(), zoom);
}
