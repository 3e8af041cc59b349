/*
 * Builds planes from directions, a normal or three points, and relates points, lines and other
 * planes to them. Directions may be slanted, so coordinates are solved for rather than projected.
 * The Intersect functions answer 0 when parallel and then leave their outputs untouched.
 */
#include "VEXMathPlane.h"

#include "VEXError.h"

VEXMathPlane::VEXMathPlane(const VEXMathPoint& origin, const VEXMathDirection& first, const VEXMathDirection& second)
    : _origin(origin) {
  SetDirections(first, second);
}

VEXMathPlane::VEXMathPlane(const VEXMathPoint& origin, const VEXMathDirection& normal) : _origin(origin) {
  const auto [a, b, c] = static_cast<const VEXMathVector&>(normal);
  const double aside = a * a + b * b;
  // At -Z the factor below would divide by 0; the first direction keeps its default.
  if (c < 0 && aside < 1e-300) {
    _second = VEXMathDirection(0, -1, 0);
    return;
  }
  // Both forms are equal, as a² + b² = (1 - c)(1 + c), but 1 + c loses digits near c = -1. Normal
  // X gives k = 1 and the directions -Z and Y.
  const double k = c < 0 ? (1 - c) / aside : 1 / (1 + c); // of the turn about Z ^ normal; exact near -Z too
  _first = VEXMathVector(1 - a * a * k, -a * b * k, -a);
  _second = VEXMathVector(-a * b * k, 1 - b * b * k, -b);
}

VEXMathPlane::VEXMathPlane(const VEXMathPoint& p, const VEXMathPoint& q, const VEXMathPoint& r)
    : VEXMathPlane(p, q - p, r - p) {
  // Reached after the delegated constructor, which has already thrown for parallel directions.
  if (p == q || p == r)
    throw VEXError("Two points make no plane");
}

void VEXMathPlane::SetDirections(const VEXMathDirection& first, const VEXMathDirection& second) {
  if ((first ^ second).SquareNorm() < 1e-24)
    throw VEXError("Two parallel directions make no plane");
  _first = first;
  _second = second;
}

void VEXMathPlane::GetParam(const VEXMathPoint& p, double& u, double& v) const {
  // With first (1, 0, 0) and second (0.6, 0.8, 0), a distance of (1.6, 0.8, 0) gives u = v = 1,
  // where a product with first would give 1.6.
  const VEXMathVector from = p - _origin, across = _first ^ _second;
  u = (from ^ _second) * across / across.SquareNorm();
  v = (_first ^ from) * across / across.SquareNorm();
}

VEXMathPoint VEXMathPlane::Project(const VEXMathPoint& p) const {
  const VEXMathDirection normal = GetNormal();
  return p - normal * ((p - _origin) * normal);
}

int Intersect(const VEXMathLine& line, const VEXMathPlane& plane, double tolerance, double& parameter, double* u,
              double* v) {
  const VEXMathDirection normal = plane.GetNormal();
  // The step's length on the right makes the tolerance the sine of an angle.
  if (std::abs(line.GetStep() * normal) <= tolerance * line.GetStep().Norm())
    return 0;
  parameter = (plane.GetOrigin() - line.GetOrigin()) * normal / (line.GetStep() * normal);
  double first = 0, second = 0;
  plane.GetParam(line.EvalPoint(parameter), first, second);
  if (u)
    *u = first;
  if (v)
    *v = second;
  return 1;
}

int Intersect(const VEXMathPlane& a, const VEXMathPlane& b, VEXMathLine& line) {
  const VEXMathDirection n1 = a.GetNormal(), n2 = b.GetNormal();
  const VEXMathVector along = n1 ^ n2;
  if (along.SquareNorm() <= 1e-12)
    return 0;
  // From a's origin across the line, within a, down to b.
  const VEXMathVector across = along ^ n1;
  // Planes z = 0 from the origin and x = 5 give a line that starts at (5, 0, 0).
  const double distance = (b.GetOrigin() - a.GetOrigin()) * n2 / (across * n2);
  line = VEXMathLine(a.GetOrigin() + across * distance, VEXMathDirection(along));
  return 1;
}

int Projection(const VEXMathPoint& p, const VEXMathPlane& plane, double& u, double& v) {
  plane.GetParam(p, u, v);
  return 1;
}
