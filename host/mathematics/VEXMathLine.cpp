/*
 * Measures along lines by their parameter: finds the foot of a point, tests a box and crosses two
 * lines in a plane.
 */
#include "VEXMathLine.h"

#include "VEXError.h"

double VEXMathLine::GetParam(const VEXMathPoint& p) const {
  const double square = _step.SquareNorm();
  // In steps, not lengths: 3 along a step of length 2 gives 6 / 4 = 1.5.
  return square > 0 ? (p - _origin) * _step / square : 0;
}

int VEXMathLine::GetParam(const VEXMathPoint& p, double tolerance, double low, double high) const {
  if (_step.SquareNorm() == 0)
    throw VEXError("A line through one point has no parameters");
  const double nearest = std::clamp(GetParam(p), std::min(low, high), std::max(low, high));
  return p.DistanceTo(EvalPoint(nearest)) <= tolerance;
}

int VEXMathLine::Cross(const VEXMathBox& box) const {
  if (box.IsEmpty())
    return 0;
  double first = -VEXMathInfinite, last = VEXMathInfinite;
  const auto cut = [&](double origin, double step, double low, double high) {
    // Parallel to these two faces, so the origin decides and nothing is divided by 0.
    if (step == 0)
      return low <= origin && origin <= high;
    // A negative step meets the high face first; the braces make minmax return copies, not
    // references to temporaries.
    const auto [enter, leave] = std::minmax({(low - origin) / step, (high - origin) / step});
    first = std::max(first, enter);
    last = std::min(last, leave);
    return first <= last;
  };
  const VEXMathPoint low = box.GetLow(), high = box.GetHigh();
  return cut(_origin.x, _step.x, low.x, high.x) && cut(_origin.y, _step.y, low.y, high.y) &&
         cut(_origin.z, _step.z, low.z, high.z);
}

int Intersect(const VEXMathLine2D& a, const VEXMathLine2D& b, double& t1, double& t2) {
  const double across = a.GetDirection() ^ b.GetDirection();
  if (std::abs(across) <= 1e-12)
    return 0;
  const VEXMathVector2D between = b.GetOrigin() - a.GetOrigin();
  // Crossing with the other direction removes the other parameter: X from (0, 0) and Y from (3,
  // -2) give t1 = 3 and t2 = 2.
  t1 = (between ^ b.GetDirection()) / across;
  t2 = (between ^ a.GetDirection()) / across;
  return 1;
}
