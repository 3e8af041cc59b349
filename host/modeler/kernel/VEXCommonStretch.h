#pragma once

#include "VEXCurveApproach.h"

/// A stretch over which two curves run together.
struct VEXCommonStretch {
  double from[2] = {}, to[2] = {}; // on either curve; falling on the second when it runs back
  double length = 0;               // 0: there is none, a point is none
};

/// All that are longer than the tolerance. Each begins and ends where one of the curves does; a closed one ends at its
/// seam.
std::vector<VEXCommonStretch> VEXStretchesOf(const VEXCurvePart&, const VEXCurvePart&,
                                             const std::vector<VEXApproach>& ends, double tolerance);
