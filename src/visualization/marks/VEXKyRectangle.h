#pragma once

#include "VEXMathPoint.h"

class VEXRender;

/// A flat rectangle around a point, by its two half sides.
class VEXKyRectangle {
public:
  VEXKyRectangle(const VEXMathPointf& middle, const VEXMathVectorf& u, const VEXMathVectorf& v)
      : _corners{middle + u + v, middle - u + v, middle - u - v, middle + u - v, middle + u + v}, _normal(u ^ v) {}
  void Fill(VEXRender&) const;
  void DrawOutline(VEXRender&) const;

private:
  const VEXMathPointf _corners[5]; // the last one closes it
  const VEXMathDirectionf _normal;
};
