#pragma once

#include "VEXMathLine.h"

/// A plane that keeps the two directions it is given, perpendicular or not; coordinates are along these.
class VEXMathPlane {
public:
  VEXMathPlane() = default; // origin, X, Y
  VEXMathPlane(const VEXMathPoint& origin, const VEXMathDirection& first, const VEXMathDirection& second);
  /// The directions are X and Y after the shortest turn that brings Z onto the normal; for -Z, X and -Y.
  VEXMathPlane(const VEXMathPoint& origin, const VEXMathDirection& normal);
  VEXMathPlane(const VEXMathPoint& p, const VEXMathPoint& q, const VEXMathPoint& r);

  VEXMathPoint GetOrigin() const { return _origin; }
  VEXMathDirection GetFirstDirection() const { return _first; }
  VEXMathDirection GetSecondDirection() const { return _second; }
  void GetDirections(VEXMathDirection& first, VEXMathDirection& second) const { first = _first, second = _second; }
  VEXMathDirection GetNormal() const { return _first ^ _second; }
  void SetOrigin(const VEXMathPoint& origin) { _origin = origin; }
  void SetDirections(const VEXMathDirection& first, const VEXMathDirection& second);

  VEXMathPoint EvalPoint(double u, double v) const { return _origin + _first * u + _second * v; }
  void GetParam(const VEXMathPoint&, double& u, double& v) const; // of the foot
  VEXMathPoint Project(const VEXMathPoint&) const;

private:
  VEXMathPoint _origin;
  VEXMathDirection _first, _second{0, 1, 0};
};

using VEXListPtrVEXMathPlane = VEXListPtr<VEXMathPlane>;

int Intersect(const VEXMathLine&, const VEXMathPlane&, double tolerance, double& parameter, double* u = nullptr,
              double* v = nullptr); // 0 when parallel
int Intersect(const VEXMathPlane&, const VEXMathPlane&, VEXMathLine&);
int Projection(const VEXMathPoint&, const VEXMathPlane&, double& u, double& v);
