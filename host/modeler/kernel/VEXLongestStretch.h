#pragma once

#include "VEXCommonStretch.h"

/// The longest stretch over which two curves run together within a tolerance, wherever it lies. The seam of a closed
/// curve does not part it: there the parameters run on beyond the range, by at most its length. One that is hardly
/// longer than wide, as where curves cross, counts only as the whole of a curve.
VEXCommonStretch VEXFindLongestStretch(const VEXCurvePart&, const VEXCurvePart&, double tolerance);
