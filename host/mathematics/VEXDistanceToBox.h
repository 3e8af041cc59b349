#pragma once

#include <algorithm>

#include "VEXMathBox.h"

/// 0 inside. What the box bounds is no nearer.
inline double VEXDistanceToBox(const VEXMathPoint& point, const VEXMathBox& box) {
  const VEXMathPoint low = box.GetLow(), high = box.GetHigh();
  return point.DistanceTo(
      {std::clamp(point.x, low.x, high.x), std::clamp(point.y, low.y, high.y), std::clamp(point.z, low.z, high.z)});
}
