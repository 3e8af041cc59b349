/*
 * Bounds points by a low and a high corner, with sides along the axes. The space box grows from
 * empty, and its flag rather than its corners tells whether it holds anything; the plane box is
 * fixed when made.
 */
#pragma once

#include "VEXMathPoint.h"

/// A bounding box. An empty one answers the origin twice and diagonal 0.
class VEXMathBox {
public:
  VEXMathBox() = default;
  VEXMathBox(const VEXMathPoint& low, const VEXMathPoint& high) { SetExtremities(low, high); }

  int IsEmpty() const { return _empty; }
  VEXMathPoint GetLow() const { return _low; }
  VEXMathPoint GetHigh() const { return _high; }
  void GetExtremities(VEXMathPoint& low, VEXMathPoint& high) const { low = _low, high = _high; }
  void SetExtremities(const VEXMathPoint& low, const VEXMathPoint& high);
  double GetDiagonal() const { return _low.DistanceTo(_high); }
  void Add(const VEXMathPoint&);
  void Add(const VEXMathBox&);
  int IsIntersecting(const VEXMathBox&, double margin = 0) const;

private:
  VEXMathPoint _low, _high;
  bool _empty = true;
};

class VEXMathBox2D {
public:
  // Corners are stored unsorted: with low above high in a coordinate, no point is contained.
  VEXMathBox2D(const VEXMathPoint2D& low, const VEXMathPoint2D& high) : _low(low), _high(high) {}
  int IsContaining(const VEXMathPoint2D& p) const { // borders count
    return p.x >= _low.x && p.x <= _high.x && p.y >= _low.y && p.y <= _high.y;
  }

private:
  VEXMathPoint2D _low, _high;
};
