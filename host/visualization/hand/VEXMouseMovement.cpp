#include "VEXMouseMovement.h"

#include <cmath>

#include "VEXMathConstant.h"

namespace {

const double SinOf2Degrees = std::sin(2 * VEXDegreeToRadian);
const double SinOf5Degrees = std::sin(5 * VEXDegreeToRadian);

/// Where the plane through a point meets a mouse line.
VEXMathPoint Meet(const VEXMathLine& line, const VEXMathPoint& point, const VEXMathVector& normal) {
  return line.EvalPoint((point - line.GetOrigin()) * normal / (line.GetStep() * normal));
}

/// Parameter of the point of the line through a point that is nearest to a mouse line.
double Nearest(const VEXMathLine& mouse, const VEXMathPoint& point, const VEXMathDirection& direction) {
  const VEXMathVector across = direction ^ mouse.GetDirection();
  return ((mouse.GetOrigin() - point) ^ mouse.GetDirection()) * across / across.SquareNorm();
}

/// Where a mouse line meets a ball on the side of the eye; one that misses it touches its outline.
VEXMathDirection OnBall(const VEXMathLine& mouse, const VEXMathPoint& centre, double radius) {
  const VEXMathVector across = mouse.Project(centre) - centre;
  const double left = radius * radius - across.SquareNorm();
  return left > 0 ? across - mouse.GetDirection() * std::sqrt(left) : across;
}

} // namespace

VEXMathVector VEXMouseMovement::OnScreen() const {
  const VEXMathVector sight = _from.GetDirection();
  return Meet(_to, _grabbed, sight) - Meet(_from, _grabbed, sight);
}

double VEXMouseMovement::Along(const VEXMathDirection& direction) const {
  for (const VEXMathLine& mouse : {_from, _to})
    if ((direction ^ mouse.GetDirection()).Norm() < SinOf2Degrees)
      return 0;
  return Nearest(_to, _grabbed, direction) - Nearest(_from, _grabbed, direction);
}

VEXMathVector VEXMouseMovement::In(const VEXMathDirection& normal) const {
  for (const VEXMathLine& mouse : {_from, _to})
    if (std::abs(normal * mouse.GetDirection()) < SinOf2Degrees) {
      const VEXMathVector way = OnScreen();
      return way - normal * (normal * way);
    }
  return Meet(_to, _grabbed, normal) - Meet(_from, _grabbed, normal);
}

double VEXMouseMovement::About(const VEXMathLine& axis) const {
  const VEXMathDirection about = axis.GetDirection();
  const VEXMathPoint centre = axis.Project(_grabbed);
  for (const VEXMathLine& mouse : {_from, _to})
    if (std::abs(about * mouse.GetDirection()) < SinOf5Degrees) { // the circle is a line: its near side is turned
      const double radius = axis.GetDistanceTo(Meet(_from, _grabbed, _from.GetDirection()));
      const VEXMathDirection ahead = mouse.GetDirection() ^ about;
      return radius > 0 ? OnScreen() * ahead / radius : 0;
    }
  const VEXMathVector from = Meet(_from, _grabbed, about) - centre, to = Meet(_to, _grabbed, about) - centre;
  return std::atan2((from ^ to) * about, from * to);
}

VEXMathTransformation VEXMouseMovement::About(const VEXMathPoint& centre) const {
  const double radius = centre.DistanceTo(_grabbed);
  const VEXMathDirection from = OnBall(_from, centre, radius), to = OnBall(_to, centre, radius);
  const VEXMathVector axis = from ^ to;
  if (radius == 0 || axis.SquareNorm() < 1e-24)
    return {};
  return {VEXMathLine(centre, VEXMathDirection(axis)), std::atan2(axis.Norm(), from * to) * VEXRadianToDegree};
}
