#pragma once

#include "VEXPCurve.h"
#include "VEXPlane.h"
#include "VEXTemporary.h"

/// The mirror image of a surface and its border there. Both leave the factory with this.
struct VEXKyMirroredBorder {
  VEXTemporary<VEXSurface> surface;
  VEXTemporary<VEXPCurve> border; // null when the surface can't become a spline
};

/// Mirrors the surface of a border, from there to its farther side. Its image has the border on the plane, which it
/// leaves at a right angle: so a surface that does the same smoothly goes on in its image. Throws VEXFrFOpeInputError
/// unless the border runs along a parameter line.
VEXKyMirroredBorder VEXKyMirrorBorder(VEXPCurve* border, const VEXPlane*);
