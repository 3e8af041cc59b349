#pragma once

#include "VEXCurveApproach.h"

/// Where two curves come within a tolerance, each place once, in the order of the first curve. Of a common stretch the
/// ends.
std::vector<VEXApproach> VEXFindMeetings(const VEXCurvePart&, const VEXCurvePart&, double tolerance);
