#pragma once

#include "VEXMathPoint.h"

/// Whether points are places that the edited part can hold; what is no number is none.
bool VEXKyAreInModel(const VEXMathPoint* points, int count);
