#pragma once

#include "VEXNurbs.h"

// What somebody has changed on a surface, apart from its shape: by how much each of its points has moved. Both surfaces
// have the same weights everywhere.

/// On as few knots as can tell it within the tolerance. None if that saves no control points of the changed surface.
VEXKernelRef VEXChangeBetween(const VEXNurbsSurface* from, const VEXNurbsSurface* to, double tolerance);

/// The surface also gets the knots of the change.
void VEXAddChange(const VEXKernelRef& change, VEXNurbsSurface*);
