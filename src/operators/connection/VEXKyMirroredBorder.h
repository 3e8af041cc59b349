#pragma once

#include "VEXFace.h"
#include "VEXPCurve.h"
#include "VEXPlane.h"
#include "VEXTemporary.h"

/// The surface beside a border, from there on, and its mirror image. All leave the factory with this.
struct VEXKyMirroredBorder {
  struct Side {
    VEXTemporary<VEXSurface> surface;
    VEXTemporary<VEXPCurve> border; // null when the surface can't become a spline
  };
  Side own, image;
};

/// Mirrors the surface of a border on the side of the face, without one on the farther side. Its image has the border
/// on the plane, which it leaves at a right angle: so a surface that does the same smoothly goes on in its image.
/// Throws VEXFrFOpeInputError unless the border runs along a parameter line.
VEXKyMirroredBorder VEXKyMirrorBorder(VEXPCurve* border, const VEXPlane*, const VEXFace* = nullptr);
