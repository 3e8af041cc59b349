#pragma once

#include "VEXPointSurface.h"

#include <Geom_BSplineSurface.hxx>

/// A part of a surface on parameters of its own: `place` leads back to those of the whole. Both degrees may rise by so
/// much. A part of a rational surface is rational. One that is `useless` far off fails.
VEXFittedSurface VEXReparametrized(const Handle(Geom_BSplineSurface) &,
                                   const std::function<gp_Pnt2d(double u, double v)>& place, VEXPointSurface::Range u,
                                   VEXPointSurface::Range v, double tolerance, double useless, int extraDegree);
