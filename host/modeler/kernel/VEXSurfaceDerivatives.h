#pragma once

#include <Geom_Surface.hxx>

#include <functional>

#include "VEXMathVector.h"

/// First and second derivatives of a surface at a place.
struct VEXSurfaceDerivatives {
  VEXMathVector u, v, uu, uv, vv;
};

VEXSurfaceDerivatives VEXEvalDerivatives(const Handle(Geom_Surface) &, double u, double v);

/// At many places, given as u and v in turn. The parameters of splines that were rounded beyond the end of their range
/// count as that end; where a surface has no derivatives they are null. Places that follow each other on a parameter
/// line take a small part of the time that as many single ones do.
void VEXEvalDerivatives(const Handle(Geom_Surface) &, int n, const float* uv,
                        const std::function<void(int, const VEXSurfaceDerivatives&)>& take);
