#pragma once

#include <algorithm>
#include <vector>

#include "VEXKyPolygon.h"

/// The corners of a polygon, each once.
class VEXKyTrapOutline {
public:
  VEXKyTrapOutline(std::vector<VEXMathPoint2D> corners);
  static VEXKyTrapOutline Round(std::vector<VEXMathPoint2D> points); // without dents

  VEXMathPoint2D GetLow() const { return _low; }
  VEXMathPoint2D GetHigh() const { return _high; }
  double GetWidth() const { return std::min(_high.x - _low.x, _high.y - _low.y); }
  VEXKyTrapOutline Widen(double distance) const; // every corner moves outwards
  std::vector<VEXMathPoint2D> GetClosed() const; // the first corner again at the end
  VEXKyPolygon GetPolygon() const { return {GetClosed(), VEXMathPoint2D(_high.x + GetWidth(), _high.y + GetWidth())}; }

private:
  std::vector<VEXMathPoint2D> _corners;
  VEXMathPoint2D _low, _high;
};
