/*
 * These tests give combs of values to VEXKyFindParticularTeeth and compare the teeth it finds,
 * written as a short text, with the expected ones. Find sorts the result by tooth, so the order in
 * which teeth are reported is not tested. Lengths go with signs where there are as many of both,
 * and least and greatest are signed too.
 */
#include <gtest/gtest.h>

#include "VEXKyParticularTeeth.h"

namespace {

/// "V0 M3": the local minimum at tooth 0, the greatest value at 3; from the first tooth to the last.
std::string Find(const VEXKyCombValues& comb) {
  std::vector<VEXKyParticularTooth> found = VEXKyFindParticularTeeth(comb);
  std::sort(found.begin(), found.end(), [](const auto& a, const auto& b) { return a.tooth < b.tooth; });
  std::string all;
  // The letters follow the values of the kind: small v and p for local extremes, capitals for the
  // least and the greatest, i for an inflection and o for a comb of equal values.
  for (const VEXKyParticularTooth& each : found)
    all += (all.empty() ? "" : " ") + std::string(1, "vpVPio"[each.kind]) + std::to_string(each.tooth);
  return all;
}

TEST(ParticularTeeth, EachIsFoundOnce) {
  constexpr double far = VEXMathInfinite;
  // Equal neighbours give one tooth, the last of them: {1, 2, 2, 3, 3, 1.5} has its peak at 4, and
  // the 2s on the slope are none. Equality depends on size: 1e-6 on top of 2 is nothing, while
  // 1e-7 counts among values as small.
  const struct {
    const char* what;
    std::vector<double> lengths;
    std::vector<int> signs;
    double least, greatest;
    const char* expected;
  } cases[] = {
      {"valleys, peaks and both ends", {2, 4, 1, 5, 3}, {}, 1, 5, "v0 p1 V2 P3 v4"},
      {"a plateau, but no shoulder", {1, 2, 2, 3, 3, 1.5}, {}, 1, 3, "V0 P4 v5"},
      {"a gentle curve", {1e-7, 3e-7, 2e-7, 5e-7, 1e-7}, {}, 1e-7, 5e-7, "V0 p1 v2 P3 V4"},
      {"noise among equals", {1, 2 + 1e-10, 2, 2 + 1e-10, 1}, {}, 1, 2, "V0 P3 V4"},
      {"all are equal", {2, 2 + 1e-6, 2}, {}, 2, 2, "o2"},
      {"equal, but not to both extremes", {2, 2, 2}, {}, 1, 2, "P2"},
      {"a straight place", {5, far, 7}, {}, 5, far, "V0 P1 v2"},
      {"an inflection", {2, 0, 1}, {1, 1, -1}, -1, 2, "P0 i1 V2"},
      {"one without sign", {2, 9, 1}, {1, 0, -1}, -1, 2, "P0 i1 V2"},
      {"several zeros in one", {2, 0, 0, 1}, {1, 1, 0, -1}, -1, 2, "P0 i2 V3"},
      {"touched, not crossed", {2, 0, 1}, {1, 1, 1}, 0, 2, "P0 V1 p2"},
      {"signs of another comb", {2, 1, 3}, {1, 0}, 1, 3, "p0 V1 P2"},
      {"left out", {2, 99, 3, 4, 1}, {1, 1, 1, 0, 1}, 1, 3, "v0 P2 V4"},
      {"a single one", {2}, {}, 0, 2, "P0"},
      {"none", {}, {}, 0, 1, ""},
  };
  for (const auto& c : cases) {
    VEXKyCombValues comb{c.lengths, c.signs, c.least, c.greatest};
    comb.longest = c.greatest == far ? far : 50;
    EXPECT_EQ(Find(comb), c.expected) << c.what;
  }
}

TEST(ParticularTeeth, SmallOnesCountAsNothingOnDemand) {
  VEXKyCombValues comb{{0.2, 3, 0.1, 0.3, 4}, {}, 0.1, 4};
  comb.resolution = 1;
  EXPECT_EQ(Find(comb), "v0 p1 V2 P4");
  // 0.2, 0.1 and 0.3 are below the resolution and count as zero, so tooth 0 is a least one too,
  // and of the equal teeth 2 and 3 the last is named.
  comb.smallIsNothing = true;
  EXPECT_EQ(Find(comb), "V0 p1 V3 P4");
}

TEST(ParticularTeeth, ExtremesBelowTheResolutionMayBeGivenAsNothing) {
  // Both extremes are given as zero although no length is. The largest and smallest lengths must
  // still be found as such.
  VEXKyCombValues comb{{4e-4, 7e-4, 2e-4, 5e-4}, {}, 0, 0};
  comb.resolution = 1e-3;
  EXPECT_EQ(Find(comb), "v0 P1 V2 p3");
  comb.lengths[1] = comb.greatest = 3;
  EXPECT_EQ(Find(comb), "v0 P1 V2 p3");
}

} // namespace
