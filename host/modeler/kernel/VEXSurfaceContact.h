#pragma once

#include "VEXCurvePart.h"
#include "VEXNearestOnSurface.h"

/// A place where a curve touches or pierces a surface.
struct VEXContact {
  double t = 0;
  VEXNearestOnSurface::Answer foot;
};
/// All of them in their order. Of a stretch on the surface the ends.
std::vector<VEXContact> VEXFindContacts(const VEXCurvePart&, const VEXNearestOnSurface&, double tolerance);
