#pragma once

#include <optional>

#include "VEXMathPoint.h"

class VEXPathElement;

/// Where a path was picked in a view, in the edited part. None when it comes from elsewhere, as from the tree.
std::optional<VEXMathPoint> VEXKyGetPickedPoint(VEXPathElement*);
