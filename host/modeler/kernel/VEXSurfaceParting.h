#pragma once

#include <Geom2d_Curve.hxx>
#include <Geom_BSplineSurface.hxx>

#include <vector>

/// The two sides of a surface that was parted; one is missing when nothing lies there.
struct VEXPartedSurface {
  Handle(Geom_BSplineSurface) low, high; // of the parameter that the cut crosses
  double deviation = 0;                  // the largest, of points of equal parameter
};

/// Parts a surface along curves in (u, v) that follow one another, within their own ranges. The cut runs on straight to
/// the borders of the surface and becomes a border of both sides. Along a line of constant u or v that is exact, else
/// the sides are fitted; their degree may rise by so much. Sides that are `useless` far off fail.
VEXPartedSurface VEXPartSurface(const Handle(Geom_BSplineSurface) &, const std::vector<Handle(Geom2d_Curve)>& cut,
                                double tolerance, double useless, int extraDegree);
