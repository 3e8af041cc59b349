/*
 * Draws the label of a connection after each change and compares its texts and their places with
 * an expected string.
 */
#include <gtest/gtest.h>

#include "VEXKyCCKLightRep.h"
#include "VEXVizViewer.h"

namespace {

TEST(ConnectionLabels, EachValueHasItsUnitAndItsPlaceInTheStack) {
  VEXVizViewer viewer(800, 600);
  auto* labels = new VEXKyCCKLightRep;
  viewer.AddRep(labels);
  const VEXMathPoint point(5, 0, 0);
  labels->SetType(VEXKyCCKCurves);
  labels->SetDisplay(7);
  labels->SetDistance(1.5, &point);
  const auto says = [&] {
    std::string all;
    viewer.Draw();
    // The view is 600 pixels high and y grows downwards, so 300 - y is the height above its
    // middle: a text at y = 320 gives -20.
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      all += "|" + std::string(item.text.ConvertToChar()) + "@" + std::to_string(std::lround(300 - item.pixels[0].y));
    return all;
  };
  EXPECT_EQ(says(), "| 1.500mm@0"); // what wasn't given is left out
  labels->SetAngle(3.5, nullptr);
  labels->SetCurvature(12, nullptr);
  EXPECT_EQ(says(), "| 1.500mm@0|  3.5deg@-20| 12.0%@-40");
  labels->SetVisibility(0);
  EXPECT_EQ(says(), "");
  labels->Destroy();
}

} // namespace
