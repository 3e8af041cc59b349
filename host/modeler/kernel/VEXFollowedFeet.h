#pragma once

#include "VEXFootTrace.h"
#include "VEXProjectedCurve.h"

/// A curve for each stretch over which the feet of another follow each other. What is too short for a curve is left
/// out.
std::vector<VEXProjectedCurve> VEXFollowFeet(const Handle(Adaptor3d_Curve) &, const VEXFootFinder&,
                                             const VEXNearestOnSurface::Limits&, double tolerance);
