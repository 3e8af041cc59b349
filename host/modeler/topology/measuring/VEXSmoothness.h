#pragma once

#include "VEXCell.h"
#include "VEXMathConstant.h"

constexpr double VEXSmoothAngle = 0.5 * VEXDegreeToRadian; // what bends less goes on smoothly

/// Whether an edge continues another smoothly at a vertex between them.
inline bool VEXGoesOnSmoothly(const VEXEdge* edge, const VEXEdge* other, const VEXVertex* between,
                              double angle = VEXSmoothAngle) {
  return edge->GetContinuity(other, between, angle) == 2;
}
