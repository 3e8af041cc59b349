/*
 * Finds where the second curve runs along the first within a tolerance. The first is cut at the
 * given ends, and on each piece of it a companion starts at the middle and steps outwards both
 * ways, projecting onto the second curve. Pieces that stay near are joined when they follow on
 * from each other in the same direction, and short stretches are dropped last.
 */
#include "VEXCommonStretch.h"

#include <algorithm>

namespace {

/// A stretch of the first curve, followed on the second.
class Companion {
public:
  Companion(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance)
      : _first(first), _second(second), _tolerance(tolerance) {}

  /// No length when the curves part between these parameters.
  VEXCommonStretch Follow(double from, double to) const {
    const double middle = (from + to) / 2;
    const auto start = _second.search.Find(VEXPointAt(_first, middle), &_second.range);
    if (start.distance > _tolerance)
      return {};
    const int half = std::max(5, 2 * static_cast<int>(VEXPiecesOf({_first.search, {from, to}}).size()));
    // Both walks start from the foot of the middle and add their chords to one length, so a curved
    // arc comes out slightly short. When either walk fails, the half-filled stretch is dropped.
    VEXCommonStretch stretch{{from, start.parameter}, {to, start.parameter}, 0};
    const bool together = Walk(middle, from, half, stretch.from[1], stretch.length) &&
                          Walk(middle, to, half, stretch.to[1], stretch.length);
    return together ? stretch : VEXCommonStretch();
  }

private:
  bool Walk(double from, double to, int steps, double& on, double& length) const {
    VEXMathPoint before = VEXPointAt(_first, from);
    for (int i = 1; i <= steps; ++i) {
      // The last step takes the bound itself, since the sum could miss it by rounding.
      const VEXMathPoint here = VEXPointAt(_first, i == steps ? to : from + (to - from) * i / steps);
      const auto foot = _second.search.FindFrom(here, on, &_second.range); // it stays on its side of a seam
      if (foot.distance > _tolerance)
        return false;
      on = foot.parameter;
      length += before.DistanceTo(here);
      before = here;
    }
    return true;
  }

  const VEXCurvePart &_first, &_second;
  double _tolerance;
};

} // namespace

std::vector<VEXCommonStretch> VEXStretchesOf(const VEXCurvePart& first, const VEXCurvePart& second,
                                             const std::vector<VEXApproach>& ends, double tolerance) {
  std::vector<double> bounds;
  for (const VEXApproach& end : ends)
    if (end.distance <= tolerance || end.t[0] == first.range.low || end.t[0] == first.range.high)
      bounds.push_back(end.t[0]);
  std::sort(bounds.begin(), bounds.end());
  const double near = 1e-9 * (first.range.high - first.range.low), range = second.range.high - second.range.low;
  const auto isRising = [](const VEXCommonStretch& stretch) { return stretch.to[1] > stretch.from[1]; };
  const Companion companion(first, second, tolerance);
  std::vector<VEXCommonStretch> stretches;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    // Ends of both curves may share a place: bounds 0, 0, 4, 10 leave the pieces 0 to 4 and 4 to
    // 10.
    if (bounds[i + 1] - bounds[i] <= near)
      continue;
    const VEXCommonStretch next = companion.Follow(bounds[i], bounds[i + 1]);
    if (next.length == 0 || next.from[1] == next.to[1])
      continue;
    VEXCommonStretch* last = stretches.empty() ? nullptr : &stretches.back();
    // Parameters on the second curve must go on too, so a jump over its seam, from high to low,
    // begins a new stretch.
    if (last && std::abs(next.from[0] - last->to[0]) <= near && isRising(next) == isRising(*last) &&
        std::abs(next.from[1] - last->to[1]) <= 1e-6 * range) { // it goes on
      last->to[0] = next.to[0];
      last->to[1] = next.to[1];
      last->length += next.length;
    } else {
      stretches.push_back(next);
    }
  }
  // Only after joining, or a long stretch made of short pieces would be lost.
  std::erase_if(stretches, [tolerance](const VEXCommonStretch& stretch) { return stretch.length <= tolerance; });
  return stretches;
}
