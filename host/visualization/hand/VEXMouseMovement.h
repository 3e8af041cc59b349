#pragma once

#include "VEXMathTransformation.h"

/// What a hand does that moves from one mouse line to another one, at the depth of the point it has grabbed.
class VEXMouseMovement {
public:
  VEXMouseMovement(const VEXMathPoint& grabbed, const VEXMathLine& from, const VEXMathLine& to)
      : _grabbed(grabbed), _from(from), _to(to) {}

  double Along(const VEXMathDirection&) const;            // no way along a direction that points at the eye
  VEXMathVector In(const VEXMathDirection& normal) const; // parallel to that plane, even if it is seen from its edge
  double About(const VEXMathLine& axis) const;            // an angle up to half a turn to either side
  VEXMathTransformation About(const VEXMathPoint& centre) const; // as if a ball were turned

private:
  VEXMathVector OnScreen() const;
  VEXMathPoint _grabbed;
  VEXMathLine _from, _to;
};
