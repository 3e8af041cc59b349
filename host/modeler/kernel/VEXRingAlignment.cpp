/*
 * Tries each start of the second ring, forwards and then backwards, and keeps the one with the
 * least sum of squared distances. The backward way wins only if it is strictly better.
 */
#include "VEXRingAlignment.h"

#include <algorithm>

VEXRingAlignment VEXAlignRings(const std::vector<VEXMathPoint>& first, const std::vector<VEXMathPoint>& second,
                               bool mayTurn) {
  const std::size_t n = first.size();
  VEXRingAlignment best{0, false};
  double least = 0;
  for (const bool isTurned : {false, true}) {
    std::vector<double> sums(n); // for each start
    for (std::size_t start = 0; start < n; ++start)
      for (std::size_t i = 0; i < n; ++i)
        sums[start] += first[i].SquareDistanceTo(second[(isTurned ? start + n - i : start + i) % n]);
    const std::size_t at = static_cast<std::size_t>(std::min_element(sums.begin(), sums.end()) - sums.begin());
    if (isTurned && (!mayTurn || sums[at] >= least))
      continue;
    least = sums[at];
    const double before = sums[(at + n - 1) % n], after = sums[(at + 1) % n], bend = before + after - 2 * sums[at];
    // A parabola through three sums finds the least between points: with 4, 1 and 2, bend is 4 and
    // the start moves on by 2 / 8 = 0.25 of a step.
    const double aside = bend > 1e-9 * (before + after) ? (before - after) / (2 * bend) : 0; // between the points
    const double start = (static_cast<double>(at) + aside) / static_cast<double>(n);
    best = {start < 0 ? start + 1 : start, isTurned};
  }
  return best;
}
