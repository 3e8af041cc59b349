#pragma once

#include <vector>

#include "VEXNurbs.h"
#include "VEXSurfaceSide.h"

/// A side of a surface that a match holds, and so many rows of control points beside it.
struct VEXKyMatchedBorder {
  VEXSurfaceSide side;
  int rows;
};

/// Where a pull ends that has taken control points of a surface from here to there, if matches hold all of them: they
/// slide along the surface together until one has come too near to another that is held, too. That one stays there, and
/// the rest go on. Null if others have moved as well.
VEXVar<VEXNurbsSurface> VEXKyStopPull(const VEXNurbsSurface& from, const VEXNurbsSurface& to,
                                      const std::vector<VEXKyMatchedBorder>&);
