#pragma once

#include "VEXMathGridOfPoints.h"

/// 3 x 3 control points over 20 x 20 mm, the middle one lifted.
inline VEXMathGridOfPoints Poles(double x, double height) {
  VEXMathGridOfPoints poles(3, 3);
  for (int n = 0; n < 9; ++n)
    poles.SetPoint(n / 3, n % 3, {x + 10 * (n / 3), 10.0 * (n % 3), n == 4 ? height : 0});
  return poles;
}
