#pragma once

#include <span>

#include "VEXMathMatrix.h"
#include "VEXMathPoint.h"

/// How points are spread about their mean: sums of the products of their coordinates. The eigenvectors are the
/// directions of least to greatest spread. Without points the mean is the origin.
inline VEXMath3x3Matrix VEXScatterOf(std::span<const VEXMathPoint> points, VEXMathPoint& mean) {
  VEXMathVector sum, x, y, z;
  for (const VEXMathPoint& point : points)
    sum += point - VEXMathO;
  mean = points.empty() ? VEXMathO : VEXMathO + sum / static_cast<double>(points.size());
  for (const VEXMathPoint& point : points) {
    const VEXMathVector away = point - mean;
    x += away * away.x;
    y += away * away.y;
    z += away * away.z;
  }
  return {x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z};
}
