#include <gtest/gtest.h>

#include "VEXFootTrace.h"

/// On a short piece of a long curve the steps to the end of a run come down to the rounding of its parameters.
TEST(FootTrace, ARunEndsOnAShortPieceToo) {
  constexpr double low = 1, high = 1 + 1e-7, last = 1 + 3.3e-8;
  VEXFootFinder finder;
  finder.follow = [&](double t, const VEXFoot&) {
    return t <= last ? std::optional(VEXFoot{t, (t - low) / (high - low), 0.5, 1}) : std::nullopt;
  };
  finder.find = [&](double t) {
    return t <= last ? std::vector<VEXFoot>{*finder.follow(t, {})} : std::vector<VEXFoot>();
  };
  finder.place = [](double u, double v) { return gp_Pnt(u, v, 0); };
  finder.looksAround = [](std::size_t, const std::vector<VEXFoot>&) { return true; };
  const VEXFootTrace trace(finder, {0, 1, 0, 1}, low, high, 0);
  const std::vector<VEXFootTrace::Run> runs = trace.FindRuns({low, (low + high) / 2, high});
  ASSERT_EQ(runs.size(), 1u);
  EXPECT_NEAR(runs[0].back().t, last, 1e-14);
}
