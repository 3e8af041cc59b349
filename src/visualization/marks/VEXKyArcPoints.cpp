/*
 * Spreads points evenly over an arc, both ends included, with a finer step for a larger circle.
 */
#include "VEXKyArcPoints.h"

std::vector<VEXMathVector2Df> VEXKyGetArcPoints(double radius, double from, double angle, double pixel, double added) {
  const double circumference = VEX2PI * radius;
  // Negated so that a NaN radius also ends here.
  if (!(circumference >= pixel))
    return {};
  constexpr double quantum = VEX2PI / 1000, finest = 4 * quantum;
  const double wanted = 2 * std::acos(1 - pixel / circumference), step = wanted < finest + 0.001 ? finest : wanted;
  const double ofWholeCircle = (VEX2PI / quantum + 0.5) / (step / quantum + 0.5);
  // At the finest step the whole circle counts 1000.5 / 4.5 = 222.3, so a quarter with 2 added
  // gives 57 points.
  const int n = static_cast<int>(ofWholeCircle * std::abs(angle) / VEX2PI + added);
  std::vector<VEXMathVector2Df> points;
  for (int i = 0; n >= 2 && i < n; ++i) {
    const double at = from + angle * i / (n - 1);
    points.emplace_back(VEXMathVector2D(std::cos(at), std::sin(at)) * radius);
  }
  return points;
}
