/*
 * Checks what the viewer draws, with which attributes, and when. A test shows reps, changes them
 * and reads back the drawn items with their colours, pixels and text. Bags form a tree through
 * which attributes, placement and visibility reach the reps below. Inside a VEXEventScope, drawing
 * and deletion are put off, so the braces around the scopes decide what may be expected at each
 * point.
 */
#include "Scene.h"
#include "VEX2DAnnotationTextRep.h"
#include "VEXDynamicGP.h"

namespace {

class DrawingTest : public Scene {};

/// A line of 10 mm on the screen.
struct ScreenLine : VEXDynamicGP {
  void ImmediateDraw(VEXRender& render, const VEXViewpoint* viewpoint, const VEXViewport*) override {
    const auto* camera = dynamic_cast<const VEX3DViewpoint*>(viewpoint);
    // Turns 10 mm on the screen into a length in the model and follows the camera's right-hand
    // direction, so size and direction do not depend on the model's scale.
    const VEXMathPointf from, to = from + camera->GetRightDirection() * (10 * render.GetMMFromModelRatio(from));
    const VEXMathPointf points[] = {from, to};
    // Passes the address of the first coordinate, so the points must lie in memory as an unbroken
    // row of coordinates.
    render.DrawPolyline(&points[0].x, 2);
  }
};

TEST_F(DrawingTest, WhatWasNeverSetComesFromTheNearestFatherThatPassesItOn) {
  auto* outer = Show(new VEX3DBagRep);
  outer->SetColor(247);
  outer->SetThickness(5);
  outer->SetInheritanceMode(VEXRep::Colour);
  auto* inner = new VEX3DBagRep;
  outer->AddChild(inner);
  inner->SetColor(240);
  auto* plain = new VEX3DPointRep({});
  auto* own = new VEX3DPointRep({});
  own->SetColor(253);
  inner->AddChild(plain);
  inner->AddChild(own);

  const auto colours = [this] {
    return std::pair(viewer.GetDrawnItems()[0].attributes.GetColor(), viewer.GetDrawnItems()[1].attributes.GetColor());
  };
  // The plain point passes over 240, which inner does not hand down, and gets 247 from outer. The
  // other point has set its own 253. Thickness stays 1, as outer hands down colour alone.
  EXPECT_EQ(colours(), std::pair(247u, 253u)); // the nearer bag keeps its colour to itself
  EXPECT_EQ(viewer.GetDrawnItems()[0].attributes.GetThickness(), 1u);
  // With this mode inner hands down its colour too, and being nearer than outer it wins.
  inner->SetInheritanceMode(0x1004);
  viewer.Draw();
  EXPECT_EQ(colours(), std::pair(240u, 253u));
}

TEST_F(DrawingTest, ACustomRepRepaintsItsEntriesButKeepsTheirLines) {
  auto* rep = Show(new VEX3DCustomRep);
  VEXGraphicAttributeSet dashed;
  dashed.SetLineType(2);
  rep->AddGP(Segment({}, {10, 0, 0}), dashed);
  rep->SetColorRGBA(1, 2, 3, 255);
  rep->SetColor(255);
  rep->SetLineType(1);
  const VEXGraphicAttributeSet drawn = viewer.GetDrawnItems().at(0).attributes;
  unsigned r, g, b, a;
  drawn.GetColorRGBA(r, g, b, a);
  // The entry takes its colours from the rep but keeps its line type 2, although the rep asks for
  // 1.
  EXPECT_EQ(std::tuple(drawn.GetColor(), r, g, b, a, drawn.GetLineType()), std::tuple(255u, 1u, 2u, 3u, 255u, 2u));
}

TEST_F(DrawingTest, WhatHasNoColourIsSeenOnlyWhileItIsHighlighted) {
  auto* point = Show(new VEX3DPointRep({}));
  point->SetColorRGBA(0, 0, 0, 0);
  point->SetColor(255);
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  // An opacity of 0 removes the point from the drawing but not from picking.
  EXPECT_EQ(viewer.Pick(400, 300).size(), 1u);
  point->SetHighlightMode(1);
  viewer.Draw();
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
}

TEST_F(DrawingTest, HidingABagHidesAllBelowIt) {
  auto* bag = Show(new VEX3DBagRep);
  bag->AddChild(new VEX3DPointRep({}));
  EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
  bag->SetShowMode(1);
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
}

TEST_F(DrawingTest, FiguresOfScreenSizeFaceTheEyeInAPlacedPart) {
  auto* part = Show(new VEX3DBagRep);
  part->AddChild(new RepOf(new ScreenLine));
  // A quarter turn about Z, twice as large, and a shift.
  part->SetMatrix({VEXMathVectorf(0, 2, 0), {-2, 0, 0}, {0, 0, 2}, {100, 0, 0}});
  const std::vector<VEXMathPoint>& pixels = viewer.GetDrawnItems().at(0).pixels;
  // The shift carries the start of the line to pixel 800. The line still runs 40 pixels to the
  // right at the same height, so neither the quarter turn nor the doubling has touched its
  // direction or length.
  EXPECT_NEAR(pixels[0].x, 800, 1e-3);
  EXPECT_NEAR(pixels[1].x, 840, 1e-3);
  EXPECT_NEAR(pixels[1].y, 300, 1e-3);
}

TEST_F(DrawingTest, ARepInTwoBagsGoesWithTheSecond) {
  // Reports its own destruction through a reference, since the rep cannot be asked once it is
  // gone. The flag must outlive the rep.
  struct Watched : VEX3DPointRep {
    explicit Watched(bool& gone) : VEX3DPointRep({}), gone(gone) {}
    ~Watched() override { gone = true; }
    bool& gone;
  };
  bool gone = false;
  auto* point = new Watched(gone);
  auto *first = new VEX3DBagRep, *second = new VEX3DBagRep;
  first->AddChild(point);
  second->AddChild(point);
  viewer.AddRep(second);
  {
    const VEXEventScope event;
    // The scope ends before the checks, so a deletion put off would have happened by then. The
    // point survives because second still holds it.
    first->Destroy();
  }
  EXPECT_FALSE(gone);
  EXPECT_EQ(point->GetNbParents(), 1);
  {
    const VEXEventScope event;
    second->Destroy();
    EXPECT_TRUE(viewer.GetDrawnItems().empty());
    EXPECT_FALSE(gone); // readable until the event is over
  }
  EXPECT_TRUE(gone);
}

TEST_F(DrawingTest, TenRedrawsInAnEventAreOne) {
  struct Counted : VEX3DRep {
    int draws = 0;
    void DrawShading(VEXRender&, int) override { ++draws; }
  };
  auto* rep = Show(new Counted);
  viewer.Draw();
  EXPECT_EQ(rep->draws, 1);
  {
    const VEXEventScope event;
    for (int i = 0; i < 10; ++i)
      viewer.Draw();
    // Inside the event Draw merely marks the viewer, so the count stays where the direct draw left
    // it.
    EXPECT_EQ(rep->draws, 1);
  }
  VEXVizViewer::DrawMarked();
  // The first call works off the ten marks with one draw. The second finds no mark left, so the
  // total is 2.
  VEXVizViewer::DrawMarked();
  EXPECT_EQ(rep->draws, 2);
}

TEST_F(DrawingTest, AnOverlayIsSeenUntilItIsTakenAway) {
  auto overlay = VEX2DViewpoint_var::Take(new VEX2DViewpoint({-300, -200}));
  VEX2DAnnotationTextRep label({}, "Stretched");
  overlay->AddRep(&label);
  viewer.AddViewpoint(overlay, 1);
  // Adding the same overlay again has no effect: its text is drawn once, and one removal is
  // enough.
  viewer.AddViewpoint(overlay, 1);
  ASSERT_EQ(viewer.GetDrawnItems().size(), 1u);
  EXPECT_EQ(viewer.GetDrawnItems()[0].text, "Stretched");
  // The offset counts from the middle at (400, 300), and pixels count downwards: 400 - 300 is 100
  // and 300 + 200 is 500.
  EXPECT_EQ(viewer.GetDrawnItems()[0].pixels[0], VEXMathPoint(100, 500, 0));
  viewer.RemoveViewpoint(overlay);
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  // Removal must also clear the overlay's link to the viewer, as the overlay lives on here.
  EXPECT_EQ(overlay->GetViewer(), nullptr);
}

} // namespace
