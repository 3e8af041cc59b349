/*
 * Draws an upright rectangle as a polyline of five points, the first repeated to close it.
 */
#pragma once

#include "VEX2DPointsGP.h"

/// The outline of a rectangle, by two opposite corners.
class VEX2DRectangleGP : public VEXClass<VEX2DRectangleGP, VEX2DPointsGP> {
public:
  // The temporary Corners lives until the base constructor has copied its array.
  VEX2DRectangleGP(const VEXMathPoint2Df& a, const VEXMathPoint2Df& b) : VEXClass(Corners{a, b}.xy, 5) {}

protected:
  void DrawOn(VEXRender& render) override { render.DrawPolyline(GetPoints(), GetNbPoints()); }

private:
  struct Corners {
    Corners(const VEXMathPoint2Df& a, const VEXMathPoint2Df& b)
        : xy{a.x, a.y, b.x, a.y, b.x, b.y, a.x, b.y, a.x, a.y} {}
    float xy[10];
  };
};
