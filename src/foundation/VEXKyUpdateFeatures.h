#pragma once

#include <vector>

#include "VEXISpecObject.h"

/// Updates these features. A report of this kind tells people what failed; with 0 nobody is told.
void VEXKyUpdateFeatures(const std::vector<VEXISpecObject_var>&, int report, bool keepsFormerReport = false);
