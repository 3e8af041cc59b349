#pragma once

#include "VEXNurbs.h"

// What somebody has changed on a surface, apart from its shape: by how much each of its points has moved. Both surfaces
// have the same weights everywhere.

/// On as few knots as can tell it within the tolerance. None if that saves no control points of the changed surface.
VEXKernelRef VEXChangeBetween(const VEXNurbsSurface* from, const VEXNurbsSurface* to, double tolerance);

/// The surface also gets the knots of the change.
void VEXAddChange(const VEXKernelRef& change, VEXNurbsSurface*);

/// Whether the change has a higher degree: then it would make knots of the surface count several times.
bool VEXMultipliesKnots(const VEXKernelRef& change, const VEXNurbsSurface&);

/// The surface gets at least the degrees of the change.
void VEXTakeDegrees(const VEXKernelRef& change, VEXNurbsSurface*);
