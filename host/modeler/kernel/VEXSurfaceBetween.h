#pragma once

#include <Geom2d_Curve.hxx>

#include <vector>

#include "VEXSplineApproximation.h"

/// The part of a surface between four curves in (u, v), within their own ranges and in any order: a surface that has
/// them as its borders and runs the same way. Between lines of constant u and v it is exact. One that is `useless` far
/// off fails.
VEXFittedSurface VEXSurfaceBetween(const Handle(Geom_BSplineSurface) &,
                                   const std::vector<Handle(Geom2d_Curve)>& borders, double tolerance, double useless,
                                   int extraDegree);
