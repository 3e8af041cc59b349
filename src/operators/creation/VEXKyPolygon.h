#pragma once

#include <vector>

#include "VEXMathBox.h"

/// A polygon of the plane that tells quickly what lies in it.
class VEXKyPolygon {
public:
  /// The last corner repeats the first. It needs a point that lies outside.
  VEXKyPolygon(std::vector<VEXMathPoint2D> corners, const VEXMathPoint2D& outside);
  bool Holds(const VEXMathPoint2D& point) const { return _around.IsContaining(point) && IsParted(point); }

private:
  bool IsParted(const VEXMathPoint2D&) const; // from the outside

  std::vector<VEXMathPoint2D> _corners;
  VEXMathPoint2D _outside;
  VEXMathBox2D _around;
};
