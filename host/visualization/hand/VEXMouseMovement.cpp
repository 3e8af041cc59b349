#include "VEXMouseMovement.h"

#include <algorithm>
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

/// Where a mouse line meets a ball, on its near side or behind; one that misses it touches its outline.
VEXMathDirection OnBall(const VEXMathLine& mouse, const VEXMathPoint& centre, double radius, bool isBehind) {
  const VEXMathVector across = mouse.Project(centre) - centre;
  const double left = radius * radius - across.SquareNorm();
  return left > 0 ? across + mouse.GetDirection() * (isBehind ? std::sqrt(left) : -std::sqrt(left)) : across;
}

} // namespace

VEXMathVector VEXMouseMovement::OnScreen(const VEXMathLine& mouse) const {
  const VEXMathVector sight = _start.GetDirection();
  return Meet(mouse, _grabbed, sight) - Meet(_start, _grabbed, sight);
}

bool VEXMouseMovement::IsGrabbedBehind(const VEXMathPoint& centre) const {
  constexpr double onOutline = 1e-3; // of the radius
  const VEXMathVector held = _grabbed - centre;
  return held * _start.GetDirection() > onOutline * held.Norm();
}

// A mouse line that leads away from a plane to which the first one led would meet it behind the eye.

double VEXMouseMovement::Along(const VEXMathDirection& direction) const {
  const VEXMathVector across = direction ^ _start.GetDirection();
  const auto way = [&](const VEXMathLine& mouse) {
    const VEXMathVector now = direction ^ mouse.GetDirection();
    const bool isSeen = std::min(across.Norm(), now.Norm()) >= SinOf2Degrees && across * now > 0;
    return isSeen ? Nearest(mouse, _grabbed, direction) - Nearest(_start, _grabbed, direction) : 0;
  };
  return way(_to) - way(_from);
}

VEXMathVector VEXMouseMovement::In(const VEXMathDirection& normal) const {
  const double slope = normal * _start.GetDirection();
  const auto way = [&](const VEXMathLine& mouse) {
    const double now = normal * mouse.GetDirection();
    if (std::min(std::abs(slope), std::abs(now)) >= SinOf2Degrees && slope * now > 0)
      return Meet(mouse, _grabbed, normal) - Meet(_start, _grabbed, normal);
    const VEXMathVector onScreen = OnScreen(mouse);
    return onScreen - normal * (normal * onScreen);
  };
  return way(_to) - way(_from);
}

double VEXMouseMovement::About(const VEXMathLine& axis) const {
  const VEXMathDirection about = axis.GetDirection();
  const VEXMathPoint centre = axis.Project(_grabbed);
  const double first = about * _from.GetDirection(), second = about * _to.GetDirection();
  if (std::min(std::abs(first), std::abs(second)) >= SinOf5Degrees && first * second > 0) {
    const VEXMathVector from = Meet(_from, _grabbed, about) - centre, to = Meet(_to, _grabbed, about) - centre;
    return std::atan2((from ^ to) * about, from * to);
  }
  // the circle is a line: the side that was grabbed is turned
  const VEXMathVector sight = _start.GetDirection();
  const double radius = axis.GetDistanceTo(Meet(_start, _grabbed, sight));
  const VEXMathDirection ahead = sight ^ about;
  const double way = (OnScreen(_to) - OnScreen(_from)) * ahead;
  return radius > 0 ? (IsGrabbedBehind(centre) ? -way : way) / radius : 0;
}

VEXMathTransformation VEXMouseMovement::About(const VEXMathPoint& centre) const {
  const double radius = centre.DistanceTo(_grabbed);
  const bool isBehind = IsGrabbedBehind(centre);
  const VEXMathDirection from = OnBall(_from, centre, radius, isBehind), to = OnBall(_to, centre, radius, isBehind);
  const VEXMathVector axis = from ^ to;
  if (radius == 0 || axis.SquareNorm() < 1e-24)
    return {};
  return {VEXMathLine(centre, VEXMathDirection(axis)), std::atan2(axis.Norm(), from * to) * VEXRadianToDegree};
}
