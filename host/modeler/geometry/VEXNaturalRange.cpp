/*
 * Cuts the full parameter range of a line in (u, v) down to the stretch over its surface, one
 * direction after the other; other curves keep their full range.
 */
#include "VEXNaturalRange.h"

#include <algorithm>
#include <cmath>

VEXNearestOnCurve::Range VEXNaturalRange(const VEXCurve* curve) {
  VEXCrvLimits whole;
  curve->GetMaxLimits(whole);
  VEXNearestOnCurve::Range range{whole.GetLow().GetParam(), whole.GetHigh().GetParam()};
  const auto* line = dynamic_cast<const VEXPLine*>(curve);
  if (!line)
    return range;
  VEXSurLimits limits;
  line->GetSurface()->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  VEXSurParam at;
  VEXMathVector2D along;
  line->EvalParam(whole.GetLow(), at, &along);
  const double origin = whole.GetLow().GetParam();
  const auto clip = [&](double from, double step, double low, double high) {
    // A line that hardly moves in this direction sets no bound here, and dividing by its step
    // would blow up.
    if (std::abs(step) < 1e-12)
      return;
    // A negative step swaps the ends: from 2 with step -1 over 0 to 10, origin 0, gives -8 to 2.
    const auto [first, last] = std::minmax({origin + (low - from) / step, origin + (high - from) / step});
    range = {std::max(range.low, first), std::min(range.high, last)};
  };
  clip(at.GetU(), along.x, uLow, uHigh);
  clip(at.GetV(), along.y, vLow, vHigh);
  return range;
}
