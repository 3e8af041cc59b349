#pragma once

#include "VEXMathTransformation.h"

/// What a hand does that moves from one mouse line to another one, at the depth of the point it has grabbed. It may be
/// a part of a longer way: all parts together lead as far as the whole way does.
class VEXMouseMovement {
public:
  /// The point was grabbed under the first line.
  VEXMouseMovement(const VEXMathPoint& grabbed, const VEXMathLine& start, const VEXMathLine& from,
                   const VEXMathLine& to)
      : _grabbed(grabbed), _start(start), _from(from), _to(to) {}
  VEXMouseMovement(const VEXMathPoint& grabbed, const VEXMathLine& from, const VEXMathLine& to)
      : VEXMouseMovement(grabbed, from, from, to) {}

  /// No way along a direction that points at the eye, nor where a line along it has passed out of sight.
  double Along(const VEXMathDirection&) const;
  /// Parallel to that plane, even if it is seen from its edge or the hand has passed its horizon.
  VEXMathVector In(const VEXMathDirection& normal) const;
  double About(const VEXMathLine& axis) const;                   // an angle up to half a turn to either side
  VEXMathTransformation About(const VEXMathPoint& centre) const; // as if a ball were turned

private:
  VEXMathVector OnScreen(const VEXMathLine& mouse) const; // since the start
  bool IsGrabbedBehind(const VEXMathPoint& centre) const;

  VEXMathPoint _grabbed;
  VEXMathLine _start, _from, _to;
};
