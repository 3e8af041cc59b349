/*
 * Holds a frame of reference: an origin with three directions in space, or with two in a plane.
 * Neither type makes its directions perpendicular or puts them in a right-handed order. Only the
 * space constructor that takes directions tests them; the setters store one value at a time
 * without that test.
 */
#pragma once

#include "VEXMathPoint.h"

/// An origin and three directions, kept as they are given.
class VEXMathAxis {
public:
  constexpr VEXMathAxis() = default; // VEXMathOIJK
  VEXMathAxis(const VEXMathPoint& origin, const VEXMathDirection& first, const VEXMathDirection& second,
              const VEXMathDirection& third); // VEXError when the three lie in a plane

  VEXMathPoint GetOrigin() const { return _origin; }
  VEXMathDirection GetFirstDirection() const { return _first; }
  VEXMathDirection GetSecondDirection() const { return _second; }
  VEXMathDirection GetThirdDirection() const { return _third; }
  void SetOrigin(const VEXMathPoint& origin) { _origin = origin; }
  void SetFirstDirection(const VEXMathDirection& direction) { _first = direction; }
  void SetSecondDirection(const VEXMathDirection& direction) { _second = direction; }
  void SetThirdDirection(const VEXMathDirection& direction) { _third = direction; }

private:
  VEXMathPoint _origin;
  // X, Y and Z, so that the default constructor can stay constexpr and VEXMathOIJK can be a
  // constant made from it.
  VEXMathDirection _first{1, 0, 0}, _second{0, 1, 0}, _third{0, 0, 1};
};

constexpr VEXMathAxis VEXMathOIJK;

class VEXMathAxis2D {
public:
  VEXMathAxis2D() = default;
  VEXMathAxis2D(const VEXMathPoint2D& origin, const VEXMathDirection2D& first, const VEXMathDirection2D& second)
      : _origin(origin), _first(first), _second(second) {}
  VEXMathPoint2D GetOrigin() const { return _origin; }
  VEXMathDirection2D GetFirstDirection() const { return _first; }
  VEXMathDirection2D GetSecondDirection() const { return _second; }

private:
  VEXMathPoint2D _origin;
  VEXMathDirection2D _first, _second{0, 1};
};
