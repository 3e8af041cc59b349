/*
 * Checks the letters U and V that mark a surface's directions in the view. The fixture looks down
 * on the XY plane with Y upwards, and PlacesOf finds the letters among the drawn items by their
 * exact text. The tests then compare their pixels or expect none.
 */
#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKyCPUVIdentificator.h"

namespace {

struct Directions : testing::Test {
  Directions() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  static VEXMathGridOfPoints Patch(double height) {
    VEXMathGridOfPoints grid(2, 2);
    // The first index runs along X and the second along Y, so U points right on the screen and V
    // up.
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {100. * i, height * j, 0};
    return grid;
  }
  /// Where a letter stands; none: nothing.
  std::vector<VEXMathPoint> PlacesOf(const char* letter) {
    std::vector<VEXMathPoint> places;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing && item.text == letter)
        places.push_back(item.pixels[0]);
    return places;
  }
  VEXDriver hand;
  VEXKyCPUVIdentificator* directions = new VEXKyCPUVIdentificator(nullptr);
  // The members outlive this body, so the driver is still there when the destruction is requested.
  ~Directions() override { directions->RequestDelayedDestruction(); }
};

} // namespace

TEST_F(Directions, StandAtTheLowCornerAndFollowTheSurface) {
  const VEXISpecObject_var surface = hand.AddSurface(Patch(100));
  EXPECT_EQ(directions->SetSupport(surface), S_OK);
  ASSERT_EQ(PlacesOf("U").size(), 1u);
  ASSERT_EQ(PlacesOf("V").size(), 1u);
  EXPECT_GT(PlacesOf("U")[0].x, PlacesOf("V")[0].x); // each beside the point, along its arrow
  // Pixel y grows downwards, so the letter further up has the smaller value.
  EXPECT_LT(PlacesOf("V")[0].y, PlacesOf("U")[0].y);

  directions->SetShowMode(0);
  EXPECT_TRUE(PlacesOf("U").empty());
  directions->SetShowMode(1);
  EXPECT_EQ(PlacesOf("U").size(), 1u);
  directions->Disable(nullptr, nullptr);
  EXPECT_TRUE(PlacesOf("U").empty());
  directions->Enable(nullptr, nullptr);
  EXPECT_EQ(PlacesOf("U").size(), 1u);
}

TEST_F(Directions, ACurveHasNone) {
  // A curve is accepted without an error, it just gets no letters.
  EXPECT_EQ(directions->SetSupport(hand.AddCurve({{-20, 0, 0}, {20, 0, 0}})), S_OK);
  EXPECT_TRUE(PlacesOf("U").empty());
}
