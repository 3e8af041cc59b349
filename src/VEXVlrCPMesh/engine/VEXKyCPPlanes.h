#pragma once

#include "VEXMathGridOfPoints.h"
#include "VEXMathPlane.h"

enum VEXKyCPPlaneKind {
  VEXKyCPMeanPlane = 1,
  VEXKyCPThreePointPlane = 2, // through one of its points
  VEXKyCPScreenPlane = 3      // seen from the side
};

// The planes through both ends of a row or a column towards which it is flattened. With an origin wanted, the plane
// starts beside the line, so that it can be drawn there. E_FAIL where the points don't make a plane.
HRESULT VEXKyComputeRowPlane(const VEXMathGridOfPoints&, int kind, int row, int column, unsigned char setOrigin,
                             VEXMathPlane&);
HRESULT VEXKyComputeColumnPlane(const VEXMathGridOfPoints&, int kind, int row, int column, unsigned char setOrigin,
                                VEXMathPlane&);
/// How the user sees the part, in the part.
VEXMathDirection VEXKyGetSightInPart();
