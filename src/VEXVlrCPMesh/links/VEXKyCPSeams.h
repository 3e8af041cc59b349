#pragma once

#include "VEXKyCPJoint.h"

/// Where a surface closes, its first and its last row or column are one; where it ends in a pole, a whole border is one
/// point; the ends of a closed curve are one. What was one before a move stays one, as it is in the topology. It takes
/// the place of the point that moved most or least, or the middle of all that moved. Where several moved equally far,
/// at a kink each its own way, the one nearest to the hand leads.
bool VEXKyCloseSeams(VEXMathGridOfPoints& moved, const VEXMathGridOfPoints& before, double resolution, VEXKyJointLead,
                     int handRow = 0, int handColumn = 0);
