/*
 * Checks the lines and size texts that a component draws for a flat grid of points. The component
 * draws when it is built and takes everything away when it is destroyed, so the tests let it live
 * in a block and compare what the view holds within and after it.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "VEXDriver.h"
#include "VEXKyPlanePatchComp.h"

namespace {

// Rows are spread along y over the length and columns along x over the width. Both counts must be
// at least 2, as they are divided by one less.
VEXMathGridOfPoints Patch(int rows, int columns, double length, double width) {
  VEXMathGridOfPoints grid(rows, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      grid(i, j) = {width * j / (columns - 1), length * i / (rows - 1), 0};
  return grid;
}

struct View {
  VEXDriver hand;
  View() {
    hand.Look({0, 0, -1}, {0, 1, 0});
    hand.Scale(1);
  }
  int CountLines(unsigned type) {
    const auto items = hand.View()->GetCore()->GetDrawnItems();
    return std::count_if(items.begin(), items.end(), [&](const VEXDrawnItem& item) {
      return item.kind == VEXDrawnItem::Polyline && item.attributes.GetLineType() == type;
    });
  }
  std::vector<std::string> Texts() {
    std::vector<std::string> texts;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Writing)
        texts.emplace_back(item.text.ConvertToChar());
    // Sorted, so that the order of drawing does not matter.
    std::sort(texts.begin(), texts.end());
    return texts;
  }
};

} // namespace

TEST(PlanePatch, ItsBordersAndInnerLinesAreShownWhileItLives) {
  View view;
  const int before = view.CountLines(1), dotted = view.CountLines(3);
  VEXMathGridOfPoints grid = Patch(4, 3, 30, 20);
  {
    const VEXKyPlanePatchComp patch(&grid, 0);
    EXPECT_EQ(view.CountLines(1), before + 4);
    // Of four rows two are inner ones, and of three columns one, which makes three dotted lines.
    EXPECT_EQ(view.CountLines(3), dotted + 3);
    EXPECT_TRUE(view.Texts().empty());
  }
  EXPECT_EQ(view.CountLines(1), before);
  EXPECT_EQ(view.CountLines(3), dotted);
}

TEST(PlanePatch, TheLongerSideIsItsLength) {
  struct {
    double length, width;
    // The longer side is called L whichever way it runs, and a side of zero gets no text.
    std::vector<std::string> texts;
  } const cases[] = {{30, 20, {"L=30", "W=20"}}, {10, 20, {"L=20", "W=10"}}, {7, 7, {"L=7", "W=7"}}, {5, 0, {"L=5"}}};
  View view;
  for (const auto& each : cases) {
    VEXMathGridOfPoints grid = Patch(2, 2, each.length, each.width);
    const VEXKyPlanePatchComp patch(&grid, 1);
    EXPECT_EQ(view.Texts(), each.texts);
  }
}
