/*
 * Puts flat figures into a 2D view and compares the pixels drawn and the results of picking with
 * places in units. Show registers a figure, and the fixture destroys the registered ones at the
 * end; the child of a bag is not registered and is left to its bag.
 */
#include <gtest/gtest.h>

#include "VEXEventScope.h"
#include "VEXKy2DAnnotationTextRep.h"
#include "VEXKy2DBagRep.h"
#include "VEXKy2DHiddenAreaRep.h"
#include "VEXVizViewer.h"

namespace {

/// A flat view of 800 by 600 pixels with its origin in the middle, two pixels a unit.
class FlatDisplaysTest : public testing::Test {
protected:
  // This body runs before the members go, so the viewer still exists while its figures are
  // destroyed.
  ~FlatDisplaysTest() override {
    const VEXEventScope scope;
    for (VEXRep* rep : _reps)
      rep->Destroy();
  }
  template <class Rep> Rep* Show(Rep* rep) {
    viewer.AddRep(rep);
    _reps.push_back(rep);
    return rep;
  }
  std::vector<VEXDrawnItem> Drawn(int kind) {
    viewer.Draw();
    std::vector<VEXDrawnItem> items = viewer.GetDrawnItems();
    std::erase_if(items, [kind](const VEXDrawnItem& item) { return item.kind != kind; });
    return items;
  }
  // Rows of pixels grow downwards, hence the minus.
  bool IsHit(float x, float y) { return !viewer.Pick(400 + 2 * x, 300 - 2 * y).empty(); } // in units

  VEXVizViewer viewer{800, 600, VEXVar<VEX2DViewpoint>::Take(new VEX2DViewpoint({}, 2))};

private:
  std::vector<VEXRep*> _reps;
};

TEST_F(FlatDisplaysTest, AHiddenAreaIsHitUpToItsBorderHoweverLargeItIsSeen) {
  auto* hidden = Show(new VEXKy2DHiddenAreaRep({0, 0}, 100, 0));
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty());
  EXPECT_TRUE(IsHit(99, 0) && IsHit(0, -99) && IsHit(0, 0));
  EXPECT_FALSE(IsHit(105, 0));
  hidden->Modify({50, 0}, 10);
  EXPECT_TRUE(IsHit(58, 0) && !IsHit(0, 0));
  Show(new VEXKy2DHiddenAreaRep({0, 0}, 20, 1));
  EXPECT_EQ(Drawn(VEXDrawnItem::Polyline).size(), 1u); // a visible one
}

TEST_F(FlatDisplaysTest, ALabelLiesOffItsPointWithAnArrowBack) {
  const VEXMathDirection2D up(0, 1);
  // 120 units up are 240 pixels, so the text is anchored at y = 300 - 240 = 60 and x = 400 + 2 *
  // 10 = 420. The arrow leads back to the point itself, at y = 300.
  auto* label = Show(new VEXKy2DAnnotationTextRep({10, 0}, "a", VEXBottomCenter, &up, 120, 0, 1, 1));
  const VEXDrawnItem text = Drawn(VEXDrawnItem::Writing).at(0);
  EXPECT_NEAR(text.pixels[0].x, 420, 0.01);
  EXPECT_NEAR(text.pixels[0].y, 60, 0.01);
  EXPECT_EQ(text.colors, (std::vector<unsigned>{0xC8C8C8FF, 0xC8C8C8FF})); // of the box and its border
  const VEXDrawnItem arrow = Drawn(VEXDrawnItem::Polyline).at(0);
  EXPECT_NEAR(arrow.pixels.back().y, 300, 0.01);
  // The anchor is the bottom of the text, so one unit above 120 is already inside it.
  EXPECT_TRUE(IsHit(10, 121));

  label->SetText("b"); // the arrow stays, the box goes
  EXPECT_TRUE(Drawn(VEXDrawnItem::Writing).at(0).text == "b" && Drawn(VEXDrawnItem::Writing)[0].colors.empty());
  EXPECT_FALSE(Drawn(VEXDrawnItem::Polyline).empty());
  label->Modify({10, 0}, "c", VEXBottomCenter, nullptr, 50, 0, 0, 0);
  EXPECT_NEAR(Drawn(VEXDrawnItem::Writing).at(0).pixels[0].y, 300, 0.01); // no direction: at its point
}

TEST_F(FlatDisplaysTest, ABagDimsWhatItHolds) {
  auto* bag = Show(new VEXKy2DBagRep);
  auto* inner = new VEXKy2DBagRep;
  bag->AddChild(inner);
  bag->SetLowlightMode(1);
  EXPECT_TRUE(bag->IsLowlighted() && inner->IsLowlighted());
  bag->SetLowlightMode(0);
  EXPECT_FALSE(bag->IsLowlighted() || inner->IsLowlighted());
}

} // namespace
