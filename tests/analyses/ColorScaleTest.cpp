/*
 * Checks how a colour scale fills in the colours and values between imposed ones. A scale of n
 * blocks has n - 1 boundaries: the first block lies below the minimum and the last above the
 * maximum. The helper derived from it passes one list as red, green and blue, so the tests follow
 * a single channel, and it copies the interpolated arrays into vectors. The tests set a range,
 * then colours, then query.
 */
#include <gmock/gmock.h>

#include "VEXKyColorScaleParams.h"

using testing::ElementsAre;

namespace {

struct Scale : VEXKyColorScaleParams {
  explicit Scale(int blocks) { SetNbBlocks(blocks); }
  void Colour(std::vector<int> blocks, std::vector<int> red) {
    std::vector<int> opaque(blocks.size(), 255);
    SetImposedColorsMode(int(blocks.size()), blocks.data(), red.data(), red.data(), red.data(), opaque.data(), nullptr);
  }
  std::vector<float> Values() {
    float* values = nullptr;
    InterpolateValues(values);
    return {values, values + GetNbBlocks() - 1};
  }
  std::vector<int> Reds() {
    std::vector<int> red(GetNbBlocks()), green(red), blue(red);
    int *r, *g, *b, *a;
    InterpolateColors(r, g, b, a);
    GetRGBColors(red.data(), green.data(), blue.data());
    return red;
  }
  /// The answer, then the red part.
  std::pair<int, int> At(double value) {
    // A part that GetColors leaves unwritten shows up as -9, which is no colour.
    int r = -9, g = -9, b = -9, a = -9;
    const int where = GetColors(1, &value, &r, &g, &b, &a);
    return {where, r};
  }
};

} // namespace

TEST(ColorScale, FreeColoursRunInWholeStepsBetweenImposedOnes) {
  Scale scale(7);
  // The step is (255 - 0) / 4 = 63.75, cut to 63, which gives 63, 126 and 189; the remainder falls
  // into the last step.
  scale.Colour({1, 5}, {0, 255});
  EXPECT_THAT(scale.Reds(), ElementsAre(255, 0, 63, 126, 189, 255, 255)) << "the ends have the undefined colour";
  scale.Colour({0, 1, 5, 6}, {9, 255, 0, 9});
  EXPECT_THAT(scale.Reds(), ElementsAre(9, 255, 192, 129, 66, 0, 9));
  // This call counts blocks from 1, so 1 and 7 are the two ends, which refuse to be freed; 2 then
  // frees the block that held 255.
  EXPECT_EQ(scale.SetImposedColorModeOff(1) + scale.SetImposedColorModeOff(7), 0);
  EXPECT_EQ(scale.SetImposedColorModeOff(2), 1);
  EXPECT_THAT(scale.Reds(), ElementsAre(9, 8, 7, 6, 5, 0, 9));
  EXPECT_EQ(scale.SetImposedNoColor(3), 1);
  int *r, *g, *b, *a;
  scale.InterpolateColors(r, g, b, a);
  EXPECT_EQ(r[3], 6);
  EXPECT_EQ(a[3], 0);
}

TEST(ColorScale, AValueHasTheColourOfItsBlock) {
  Scale scale(5); // boundaries at 0, 4, 8 and 12
  scale.SetMinMaxValues(0, 12);
  scale.Colour({0, 4}, {0, 200});
  // Half a thousandth off a boundary, inside the range, counts as on it and gives the colour of
  // the block above: 3.9995 reads 100. Between boundaries the colour blends towards the next
  // block: at 1 it is 50 + 50 / 4 = 62.5, cut to 62.
  const struct {
    double value;
    int where, red;
  } cases[] = {{-0.0005, 0, 0}, {0.0005, 1, 50}, {1, 0, 62},        {3.9995, 1, 100}, {4.0005, 1, 100},
               {6, 1, 125},     {11, 2, 187},    {11.9995, 1, 150}, {12, 1, 150},     {12.0005, 4, 200}};
  for (const auto& each : cases)
    EXPECT_EQ(scale.At(each.value), std::pair(each.where, each.red)) << each.value;
  scale.SetImposedColor(1);
  EXPECT_EQ(scale.At(3).second, 50) << "an imposed colour fills its block";
  EXPECT_EQ(scale.At(std::nan("")).second, 255);
  scale.SetMinMaxValues(3, 3.0005);
  EXPECT_EQ(scale.At(3.0003).second, 50) << "the ends are one value";
}

TEST(ColorScale, ValuesKeepTheirOrder) {
  Scale scale(6);
  EXPECT_THAT(scale.Values(), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1)) << "a new scale runs from 0 to 1";
  scale.SetMinMaxValues(0, 8);
  // 17 and -1 name no boundary and are skipped; 2 pins the middle one to 6, so the parts on its
  // two sides are halved separately.
  int boundaries[] = {2, 17, -1}, modes[] = {1, 1, 1};
  double values[] = {6, 99, 99};
  scale.SetImposedValuesMode(3, boundaries, values, modes);
  EXPECT_THAT(scale.Values(), ElementsAre(0, 3, 6, 7, 8));
  EXPECT_EQ(scale.SetImposedMinUserValue(6.5), 0);
  EXPECT_EQ(scale.SetImposedMaxUserValue(5.5), 0);
  EXPECT_EQ(scale.SetImposedMinUserValue(6), 1);
  EXPECT_THAT(scale.Values(), ElementsAre(6, 6, 6, 7, 8));
  values[0] = 100; // beyond the maximum
  scale.SetImposedValuesMode(1, boundaries, values, modes);
  EXPECT_THAT(scale.Values(), ElementsAre(6, 6.5f, 7, 7.5f, 8));
}

TEST(ColorScale, ACopyGoesItsOwnWay) {
  Scale scale(4);
  scale.SetMinMaxValues(0, 2);
  scale.Colour({0, 3}, {0, 30});
  Scale copy = scale;
  copy.SetMinMaxValues(10, 20);
  copy.Colour({0}, {30});
  EXPECT_EQ(scale.At(1).second, 20);
  EXPECT_EQ(copy.At(15).second, 30);
}

TEST(ColorScale, TheSmallestScalesAnswerToo) {
  double value = 5;
  int part = 0;
  Scale none(0), one(1), two(2);
  EXPECT_EQ(none.GetColors(1, &value, &part, &part, &part, &part), -1);
  EXPECT_EQ(none.SetImposedMinUserValue(3), 1);
  for (Scale* scale : {&one, &two}) {
    scale->SetMinMaxValues(0, 10);
    // The scale of one block has no block 1, so the 8 is dropped there.
    scale->Colour({0, 1}, {7, 8});
    EXPECT_EQ(scale->At(5), std::pair(1, 7));
    EXPECT_EQ(scale->At(-1), std::pair(0, 7));
  }
  EXPECT_EQ(one.At(11), std::pair(0, 7));
  EXPECT_EQ(two.At(11), std::pair(1, 8));
}
