/*
 * Draws primitives and reps in a 2D viewer of 420 by 65 pixels and checks the drawn items, the
 * picks and the SVG that come out. The fixture keeps one custom rep in the viewer, and Draw()
 * swaps its content for a single primitive, so the first drawn item is the one under test. Most
 * tests start with ReframeOn(0, 420, 0, 65), which makes a model unit one pixel; a model y then
 * appears at pixel 65 - y.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "VEX2DAnnotationTextRep.h"
#include "VEX2DArcCircleGP.h"
#include "VEX2DArrowSymbolGP.h"
#include "VEX2DBagRep.h"
#include "VEX2DCustomRep.h"
#include "VEX2DFixedArrowGP.h"
#include "VEX2DImagePixelGP.h"
#include "VEX2DLineGP.h"
#include "VEX2DLineRep.h"
#include "VEX2DMarkerGP.h"
#include "VEX2DPolygonGP.h"
#include "VEX2DPolygonRep.h"
#include "VEX2DQuadStripGP.h"
#include "VEX2DRectangleGP.h"
#include "VEXEventScope.h"
#include "VEXNavigation2DViewer.h"
#include "VEXRepPath.h"

namespace {

class FlatViewTest : public testing::Test {
protected:
  FlatViewTest() { view.AddRep(rep); }
  ~FlatViewTest() override {
    // The rep is ended in an event scope while the viewer still exists, because members are
    // destroyed after this body.
    const VEXEventScope event;
    rep->Destroy();
  }
  // Empties the rep first, so that item 0 is the given primitive; at() throws if nothing was
  // drawn. The result refers into the viewer's list, so read it before drawing again.
  const VEXDrawnItem& Draw(VEXGraphicPrimitive* gp) {
    rep->EmptyGPs();
    rep->AddGP(gp, {});
    view.Draw();
    return view.GetDrawnItems().at(0);
  }
  bool IsHit(float x, float y) { return !view.Pick(x, y).empty(); }
  std::string Picture() {
    std::ostringstream out;
    static_cast<VEXVizViewer&>(view).WriteSvg(out);
    return out.str();
  }

  VEXNavigation2DViewer view{nullptr, "view", 0, 420, 65};
  VEX2DCustomRep* rep = new VEX2DCustomRep;
};

} // namespace

TEST_F(FlatViewTest, OneScaleServesBothAxes) {
  const auto at = [this](float x, float y) {
    float mx, my;
    view.GetMain2DViewpoint()->ComputeModelFromPixel(x, y, 420, 65, 4, 4, mx, my);
    return VEXMathPoint2D(mx, my);
  };
  // The width decides: 1054 units on 420 pixels are about 2.51 a pixel, so 65 pixels show 163.12
  // units. They lie around 2, the middle of -5 and 9, hence 2 - 81.56 and 2 + 81.56.
  view.ReframeOn(-15, 1039, -5, 9);
  EXPECT_NEAR(at(0, 65).x, -15, 1e-3);
  EXPECT_NEAR(at(0, 65).y, -79.56, 0.01);
  EXPECT_NEAR(at(420, 0).y, 83.56, 0.01);
  view.ReframeOn(3, 3, 0, 9); // empty
  EXPECT_NEAR(at(0, 65).x, -15, 1e-3);
  for (const float range : {419.f, 420.f}) { // a unit a pixel
    view.ReframeOn(0, range, 0, range - 355);
    EXPECT_EQ(view.GetMain2DViewpoint()->GetZoom(), 1);
    EXPECT_EQ(std::floor(at(0.5, 64.5).x), 0) << range;
    EXPECT_EQ(std::floor(at(0.5, 64.5).y), 0) << range;
  }
}

TEST_F(FlatViewTest, AHandMovesItWithinItsBounds) {
  VEX2DViewpoint& flat = *view.GetMain2DViewpoint();
  view.ReframeOn(0, 420, 0, 65);
  const VEXMathPoint2D home = flat.GetOrigin();
  flat.UserPan(10, 5);
  EXPECT_EQ(flat.GetOrigin(), VEXMathPoint2D(home.x + 10, home.y + 5));
  // The bounds are just as large as the view at zoom 1, which leaves no room to pan, so the next
  // UserPan() ends at home.
  flat.SetTranslationBounds(0, 420, 0, 65);
  flat.SetZoomBounds(1, 4);
  flat.UserPan(10, 5);
  EXPECT_EQ(flat.GetOrigin(), home);
  flat.UserZoom(0.5f);
  EXPECT_EQ(flat.GetZoom(), 1);
  flat.UserZoom(2);
  // At zoom 2 the view shows 210 of the 420 units, so its middle can go no further right than 315.
  // The origin is minus that middle times the zoom, which is -630.
  flat.UserPan(-1000, 0);
  EXPECT_EQ(flat.GetOrigin(), VEXMathPoint2D(-630, 2 * home.y)); // the right end is at the border
}

TEST_F(FlatViewTest, WhatIsDrawnIsHitWhereItIsSeen) {
  view.ReframeOn(0, 420, 0, 65);
  // The line's points make two separate segments with a gap from 30 to 50. The hook is concave:
  // (110, 30) lies within its bounding box but outside its outline, so a pick by box would fail.
  const float line[] = {10, 10, 30, 10, 50, 10, 70, 10}, hook[] = {100, 5, 140, 5, 140, 45, 130, 45, 130, 15, 100, 15};
  const struct {
    VEXGraphicPrimitive* gp;
    VEXMathPoint2Df hit, missed; // y from below
  } cases[] = {
      {new VEX2DLineGP(line, 4), {60, 11}, {40, 10}},
      {new VEX2DMarkerGP(line, 4, VEXSymbolPoint), {51, 11}, {40, 10}},
      {new VEX2DPolygonGP(hook, 6, 1), {135, 40}, {110, 30}},
      {new VEX2DPolygonGP(hook, 6, 0), {100, 10}, {135, 25}},
      {new VEX2DRectangleGP({10, 10}, {100, 50}), {10, 30}, {50, 30}},
      {new VEX2DArcCircleGP({200, 30}, 20, 0, VEX2PI), {200, 30}, {225, 30}},
      {new VEX2DArcCircleGP({200, 30}, 20, 0, VEXPI), {200, 50}, {200, 30}},
      {new VEX2DArrowSymbolGP({200, 50}, {0, 1}, 5, 0.5, 16), {200, 40}, {200, 20}},
      {new VEX2DFixedArrowGP({200, 30}, {1, 0}, 50), {220, 30}, {260, 30}},
      {new VEX2DAnnotationTextGP({200, 30}, "label", VEXMiddleCenter), {200, 30}, {260, 30}},
  };
  for (const auto& [gp, hit, missed] : cases) {
    EXPECT_TRUE(Draw(gp).isFlat);
    // The table counts y from below and a pick from above: y = 11 is pixel 54.
    EXPECT_TRUE(IsHit(hit.x, 65 - hit.y)) << gp->IsA();
    EXPECT_FALSE(IsHit(missed.x, 65 - missed.y)) << gp->IsA();
  }
}

TEST_F(FlatViewTest, ColoursAndImagesAreSeenAsTheyAre) {
  view.ReframeOn(0, 420, 0, 65);
  const float corners[] = {0, 0, 0, 10, 50, 0, 50, 10}, colours[] = {1, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 1};
  const VEXDrawnItem& strip = Draw(new VEX2DQuadStripGP(corners, 4, colours));
  EXPECT_EQ(strip.colors, (std::vector<unsigned>{0xFF0000FF, 0xFF0000FF, 0x0000FFFF, 0x0000FFFF}));

  unsigned char pixels[] = {255, 0, 0, 0, 255, 0};
  const auto image = VEXVar<VEXPixelImage>::Take(new VEXPixelImage(2, 1, 2, pixels, 2));
  image->SetXPixelSize(10);
  image->SetYPixelSize(5);
  auto* shown = new VEX2DImagePixelGP({100, 20}, image);
  // The image is 2 * 10 wide and 1 * 5 high, with its lower left corner at (100, 20). Its top is
  // at 25, pixel 40, and its lower right corner at (120, 20), pixel 45.
  EXPECT_EQ(Draw(shown).pixels[0], VEXMathPoint(100, 40, 0));
  EXPECT_EQ(view.GetDrawnItems()[0].pixels[1], VEXMathPoint(120, 45, 0));
  EXPECT_NE(Picture().find("fill=\"#00ff00\""), std::string::npos);
  // This is zoom 2, so 20 units of width take 40 pixels; in mode 1 the image keeps to 20 pixels.
  view.ReframeOn(100, 310, 20, 52.5);
  EXPECT_EQ(view.GetDrawnItems().at(0).pixels[1].x, 40);
  shown->SetMode(1);
  view.Draw();
  EXPECT_EQ(view.GetDrawnItems().at(0).pixels[1].x, 20);

  view.GetVEXColormap()->SetColor(2, 1, 2, 3);
  view.SetBackgroundColor(1, 0, 0);
  VEXGraphicAttributeSet face;
  face.SetColor(2);
  rep->AddGP(new VEX2DPolygonGP(corners, 4, 1), face);
  view.Draw();
  EXPECT_NE(Picture().find("fill=\"#010203\""), std::string::npos);
  EXPECT_NE(Picture().find("fill=\"#ff0000\"/>"), std::string::npos);
}

TEST_F(FlatViewTest, ABagCarriesItsRepsAlong) {
  view.ReframeOn(0, 420, 0, 65);
  auto *bag = new VEX2DBagRep, *inner = new VEX2DBagRep;
  auto* line = new VEX2DLineRep({10, 10}, {20, 10});
  view.AddRep(bag);
  bag->AddChild(inner);
  inner->AddChild(line);
  bag->SetMatrix({100, 0});
  inner->SetMatrix({0, 20});
  // Both matrices add up: (10, 10) + (100, 0) + (0, 20) is (110, 30), pixel y 35.
  EXPECT_EQ(view.GetDrawnItems().at(0).pixels[0], VEXMathPoint(110, 35, 0));
  line->Modify({0, 0}, {1, 0});
  EXPECT_EQ(view.GetDrawnItems().at(0).pixels[0], VEXMathPoint(100, 45, 0));
  bag->SetHighlightMode(1);
  EXPECT_TRUE(line->IsHighlighted());
  const VEXEventScope event;
  bag->Destroy();
}

TEST_F(FlatViewTest, AFurtiveRepIsDrawnOnceAndNeverPicked) {
  view.ReframeOn(0, 420, 0, 65);
  auto* cross = new VEX2DLineRep({10, 10}, {20, 10});
  const auto overlay = VEX2DViewpoint_var::Take(new VEX2DViewpoint);
  view.AddViewpoint(overlay, 0);
  // Makes a new path object per call, so a removal succeeds only if paths are compared by content.
  const auto path = [&] { return VEXVar<VEXRepPath>::Take(new VEXRepPath(overlay, cross)); };
  const auto drawn = [&] { return view.GetDrawnItems().size(); };
  view.AddRepFurtiveOverlay(path());
  view.GetSupport()->DrawRepPath(path());
  overlay->AddFurtiveRep(cross);
  EXPECT_EQ(drawn(), 1u);
  // The overlay has its origin in the middle of the view, so the line's middle (15, 10) is seen at
  // 210 + 15 and 32.5 - 10, right under this pick.
  EXPECT_FALSE(IsHit(225, 22));
  view.RemoveRepFurtiveOverlay(path());
  EXPECT_EQ(drawn(), 1u);
  view.GetSupport()->DrawRepPath(path());
  EXPECT_EQ(drawn(), 1u);
  // This was the last lasting registration; DrawRepPath() has left none behind.
  overlay->RemoveFurtiveRep(cross);
  EXPECT_EQ(drawn(), 0u);
  view.AddRepFurtiveOverlay(path());
  EXPECT_EQ(drawn(), 1u);
  {
    const VEXEventScope event;
    cross->Destroy();
  }
  EXPECT_EQ(drawn(), 0u);
}
