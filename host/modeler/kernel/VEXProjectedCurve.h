#pragma once

#include <Adaptor3d_Curve.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Surface.hxx>

#include "VEXNearestOnSurface.h"
#include "VEXPierce.h"

/// A part of a curve as it lies on a surface, in (u, v).
struct VEXProjectedCurve {
  Handle(Geom2d_Curve) curve;
  double distance; // in its middle, from the curve it comes from
};

/// The feet of a curve on a surface, over the parameters of the curve. Each stretch that has feet gives a curve: one at
/// a time, which begins with the nearest foot and goes on from there, or all of them, one above the other. Beyond a rim
/// a point has a foot on that as long as it is within the tolerance of it, or within a reach of its own.
std::vector<VEXProjectedCurve> VEXProjectAcross(const Handle(Adaptor3d_Curve) &, const VEXNearestOnSurface&,
                                                const VEXNearestOnSurface::Limits&, double tolerance,
                                                bool wantsAll = false, double reach = 0);

/// Where a curve meets a surface when it is moved along a direction, either way.
std::vector<VEXProjectedCurve> VEXProjectAlong(const Handle(Adaptor3d_Curve) &, const VEXMathDirection&,
                                               const Handle(Geom_Surface) &, const VEXPierce&,
                                               const VEXNearestOnSurface::Limits&, double tolerance);
