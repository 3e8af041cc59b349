#pragma once

#include <vector>

#include "VEXMathSetOfPointsND.h"

/// The points of sections, a set for each curve to be.
using VEXKySectionPoints = std::vector<VEXMathSetOfPointsND>;

/// Leaves out sets that others contain, and chains those whose ends lie close together.
void VEXKyChainSections(VEXKySectionPoints&, double tolerance);

/// Each place once in a set, but for the first of a closed one, which comes again at its end. Sets that are left with
/// fewer than two points go.
void VEXKyCloseSections(VEXKySectionPoints&, double tolerance);
