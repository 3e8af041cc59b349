/*
 * Gives the component tests one awkward placement, turned by 90 degrees, tilted by 30 and then
 * moved, and a point comparison by distance that prints the point on failure.
 */
#pragma once

#include <gtest/gtest.h>

#include "VEXMathTransformation.h"

/// Tilted, turned and moved.
inline VEXMathTransformation ShownTurned() {
  return VEXMathTransformation(VEXMathVector(100, 20, 5)) *
         VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathDirection(1, 0, 0)), 30) *
         VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathDirection(0, 0, 1)), 90);
}

inline void ExpectNear(const VEXMathPoint& point, const VEXMathPoint& expected, double tolerance = 1e-6) {
  EXPECT_LT(point.DistanceTo(expected), tolerance) << point.x << ' ' << point.y << ' ' << point.z;
}
