#pragma once

#include <vector>

#include "VEXNurbs.h"
#include "VEXSurfaceSide.h"

/// A side of a surface that a match holds, and so many rows of control points beside it.
struct VEXKyMatchedBorder {
  VEXSurfaceSide side;
  int rows;
};

/// Where a pull ends that has taken control points of a surface from here to there. All go the same share of their way,
/// so far that none that matches hold comes too near to another. Null if none is held, or the whole surface has moved:
/// it goes where the matches let it.
VEXVar<VEXNurbsSurface> VEXKyStopPull(const VEXNurbsSurface& from, const VEXNurbsSurface& to,
                                      const std::vector<VEXKyMatchedBorder>&);
