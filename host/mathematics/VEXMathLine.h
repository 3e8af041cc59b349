#pragma once

#include "VEXMathBox.h"

/// A line with a parameter: the length from the origin, or, made from two points, 0 at the first and 1 at the second.
class VEXMathLine {
public:
  VEXMathLine() = default;
  VEXMathLine(const VEXMathPoint& origin, const VEXMathDirection& direction) : _origin(origin), _step(direction) {}
  VEXMathLine(const VEXMathPoint& p, const VEXMathPoint& q) : _origin(p), _step(q - p) {}
  static VEXMathLine WithStep(const VEXMathPoint& origin, const VEXMathVector& step) { // from parameter 0 to 1
    VEXMathLine line;
    line._origin = origin;
    line._step = step;
    return line;
  }

  VEXMathPoint GetOrigin() const { return _origin; }
  VEXMathDirection GetDirection() const { return _step; }
  VEXMathVector GetStep() const { return _step; }

  VEXMathPoint EvalPoint(double parameter) const { return _origin + _step * parameter; }
  double GetParam(const VEXMathPoint&) const; // of the foot; 0 on a line made of one point
  /// 1: the point lies within the tolerance of the part from low to high. VEXError on a line made of one point.
  int GetParam(const VEXMathPoint&, double tolerance, double low, double high) const;
  VEXMathPoint Project(const VEXMathPoint& p) const { return EvalPoint(GetParam(p)); }
  double GetDistanceTo(const VEXMathPoint& p) const { return p.DistanceTo(Project(p)); }
  int Cross(const VEXMathBox&) const;

private:
  VEXMathPoint _origin;
  VEXMathVector _step{1, 0, 0};
};

class VEXMathLine2D {
public:
  VEXMathLine2D() = default;
  VEXMathLine2D(const VEXMathPoint2D& origin, const VEXMathDirection2D& direction)
      : _origin(origin), _direction(direction) {}
  VEXMathPoint2D GetOrigin() const { return _origin; }
  VEXMathDirection2D GetDirection() const { return _direction; }
  void SetOrigin(const VEXMathPoint2D& origin) { _origin = origin; }
  void SetDirection(const VEXMathDirection2D& direction) { _direction = direction; }
  VEXMathPoint2D EvalPoint(double parameter) const { return _origin + _direction * parameter; }

private:
  VEXMathPoint2D _origin;
  VEXMathDirection2D _direction;
};

int Intersect(const VEXMathLine2D&, const VEXMathLine2D&, double& t1, double& t2); // 0 when parallel
