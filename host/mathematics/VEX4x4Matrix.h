/*
 * Holds a placement as three directions and an origin, and applies it to points; the default one
 * is the identity.
 */
#pragma once

#include "VEXMathTransformation.h"

/// A placement for display, in single precision.
class VEX4x4Matrix {
public:
  VEX4x4Matrix() : VEX4x4Matrix(VEXMathVectorf(1, 0, 0), {0, 1, 0}, {0, 0, 1}, {}) {}
  VEX4x4Matrix(const VEXMathVectorf& x, const VEXMathVectorf& y, const VEXMathVectorf& z, const VEXMathPointf& origin)
      : _x(x), _y(y), _z(z), _origin(origin) {}
  explicit VEX4x4Matrix(const VEXMathAxis&);
  explicit VEX4x4Matrix(const VEXMathTransformation&);

  // Each coordinate scales its direction: with the default directions and the origin (5, 0, 0),
  // the point (1, 2, 3) goes to (6, 2, 3).
  VEXMathPointf multiply(const VEXMathPointf& p) const { return _origin + _x * p.x + _y * p.y + _z * p.z; }
  VEXMathTransformation GetTransformation() const;
  int IsIdentity() const { return GetTransformation().IsIdentity(); }
  friend bool operator==(const VEX4x4Matrix&, const VEX4x4Matrix&) = default;

private:
  VEXMathVectorf _x, _y, _z;
  VEXMathPointf _origin;
};
