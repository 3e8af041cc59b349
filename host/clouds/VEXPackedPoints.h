#pragma once

#include <vector>

#include "VEXMathPoint.h"

/// Coordinates of points one after the other, new[], the caller's; null without any.
inline float* VEXPackPoints(const std::vector<VEXMathPoint>& points, int& number) {
  number = static_cast<int>(points.size());
  if (points.empty())
    return nullptr;
  auto* xyz = new float[3 * points.size()];
  for (std::size_t i = 0; i < points.size(); ++i)
    VEXMathPointf(static_cast<float>(points[i].x), static_cast<float>(points[i].y), static_cast<float>(points[i].z))
        .GetCoord(xyz + 3 * i);
  return xyz;
}
