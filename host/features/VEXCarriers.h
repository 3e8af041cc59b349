#pragma once

#include <vector>

#include "VEXBody.h"

/// The cells of a body on whose geometry another cell was made: a face under a curve in its parameters, an edge or a
/// face under a point. Nothing is measured; a cell that only touches them has none.
std::vector<VEXCell*> VEXFindCarriers(const VEXCell*, const VEXBody*);
