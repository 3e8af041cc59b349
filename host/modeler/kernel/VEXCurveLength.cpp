/*
 * Measures length along a curve and finds the parameter at a given length. The range is split at
 * its smooth bounds, as the quadrature converges well only on smooth arcs, and each arc is halved
 * until its estimate settles. The search for a parameter uses up whole arcs first, then narrows
 * down inside the one where the length runs out.
 */
#include "VEXCurveLength.h"

#include <math.hxx>
#include <math_Vector.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSmoothBounds.h"

namespace {

constexpr double lengthPrecision = 1e-9; // of a length, on each smooth arc

double SpeedAt(const Adaptor3d_Curve& curve, double t) {
  gp_Pnt point;
  gp_Vec along;
  curve.D1(t, point, along);
  return along.Magnitude();
}

double RoughLength(const Adaptor3d_Curve& curve, double low, double high) {
  constexpr int order = 8;
  static const auto [places, weights] = [] {
    std::pair gauss(math_Vector(1, order), math_Vector(1, order));
    math::GaussPoints(order, gauss.first);
    math::GaussWeights(order, gauss.second);
    return gauss;
  }();
  // Gauss places lie between -1 and 1: on an arc from 2 to 6 the place 0.5 falls on 5.
  const double middle = (low + high) / 2, half = (high - low) / 2;
  double sum = 0;
  for (int i = 1; i <= order; ++i)
    sum += weights(i) * SpeedAt(curve, middle + half * places(i));
  return sum * half;
}

/// Halves the arc until both halves together tell what the whole did.
double LengthOfArc(const Adaptor3d_Curve& curve, double low, double high, double rough, int depth = 20) {
  const double middle = (low + high) / 2;
  const double first = RoughLength(curve, low, middle), second = RoughLength(curve, middle, high);
  // The 1 keeps the limit from shrinking to nothing with tiny arcs; the depth ends the halving
  // where estimates don't settle.
  if (depth == 0 || std::abs(first + second - rough) <= lengthPrecision * (1 + rough))
    return first + second;
  return LengthOfArc(curve, low, middle, first, depth - 1) + LengthOfArc(curve, middle, high, second, depth - 1);
}

double LengthOfArc(const Adaptor3d_Curve& curve, double a, double b) {
  const auto [low, high] = std::minmax(a, b);
  return low < high ? LengthOfArc(curve, low, high, RoughLength(curve, low, high)) : 0;
}

} // namespace

double VEXLengthBetween(const Adaptor3d_Curve& curve, double from, double to) {
  const auto [low, high] = std::minmax(from, to);
  return VEXGuard([&, low = low, high = high] {
    const std::vector<double> bounds = VEXSmoothBounds(curve, low, high);
    double length = 0;
    for (std::size_t i = 0; i + 1 < bounds.size(); ++i)
      length += LengthOfArc(curve, bounds[i], bounds[i + 1]);
    return VEXFinite(length);
  });
}

double VEXParamInArc(const Adaptor3d_Curve& curve, double from, double length, double bound) {
  // The length grows all the way: Newton's steps, halving where they would leave what is left of the arc.
  double before = from, beyond = bound, at = before, still = length;
  const double sign = beyond > before ? 1 : -1;
  for (int step = 0; step < 60 && std::abs(still) > lengthPrecision * 1e-3; ++step) {
    (still > 0 ? before : beyond) = at;
    const double speed = SpeedAt(curve, at);
    double next = speed > 0 ? at + sign * still / speed : beyond;
    // From 0 towards 10 with 3 left, a speed of 2 gives 1.5; a speed of 0.1 gives 30, past the
    // bound, and 5 is taken. The negated test also halves when the step isn't a number.
    if (!((next - before) * sign > 0 && (beyond - next) * sign > 0))
      next = (before + beyond) / 2;
    if (next == at)
      break;
    // Only the move is measured, and a move back returns its length, so nothing is integrated
    // again from the start.
    still -= sign * (next > at ? 1 : -1) * LengthOfArc(curve, at, next);
    at = next;
  }
  return at;
}

double VEXParamAtLength(const Adaptor3d_Curve& curve, double from, double length, double bound) {
  return VEXGuard([&] {
    std::vector<double> bounds = VEXSmoothBounds(curve, std::min(from, bound), std::max(from, bound));
    if (bound < from)
      std::reverse(bounds.begin(), bounds.end());
    for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
      const double all = VEXFinite(LengthOfArc(curve, bounds[i], bounds[i + 1]));
      // With arcs of 2, 3 and 4 and a length of 4, the first arc leaves 2, which the second one
      // holds.
      if (all >= length)
        return VEXParamInArc(curve, bounds[i], length, bounds[i + 1]);
      length -= all;
    }
    return bound;
  });
}
