#pragma once

#include <cmath>

#include "VEXMathGridOfPoints.h"

/// A four-sided sheet over a round opening on a slope, written with three digits: at its corners the borders run on as
/// one line. Its side at the end of u reaches a sheet that goes on from there, as flat.
struct RoundLid {
  VEXMathGridOfPoints lid{3, 3}, next{2, 3};

  RoundLid() {
    const double side[3][2] = {{1, -1}, {2, 0}, {1, 1}};
    for (int j = 0; j < 3; ++j) {
      const auto [x, y] = side[j];
      lid(0, j) = OnSlope(-x, y);
      lid(1, j) = OnSlope(0, 2 * y);
      lid(2, j) = next(0, j) = OnSlope(x, y);
      next(1, j) = OnSlope(1.4 * x, 1.4 * y);
    }
  }

private:
  static VEXMathPoint OnSlope(double x, double y) {
    const auto written = [](double each) { return std::round(each * 1000) / 1000; };
    const double r = 50 / std::sqrt(2.0), c = std::cos(0.1), s = std::sin(0.1), along = r * (c * x - s * y),
                 across = r * (s * x + c * y);
    return {written(along), written(across), written(0.31 * along + 0.17 * across)};
  }
};
