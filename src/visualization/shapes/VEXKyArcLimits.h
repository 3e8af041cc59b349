#pragma once

#include <vector>

#include "VEXBody.h"

// The arcs of a curve are its polynomial pieces. A curve without knots is a single arc, as long as it is shown.

/// The parameters at which the arcs of a curve begin and end, rising; the last one is the end of the last arc.
std::vector<double> VEXKyGetArcEnds(const VEXCurve&, const VEXCrvLimits& shown);

/// The points of them that lie in what is shown. Its own ends count only where an arc begins or ends.
std::vector<VEXMathPoint> VEXKyFindArcLimits(const VEXCurve&, const VEXCrvLimits& shown);
std::vector<VEXMathPoint> VEXKyFindArcLimits(const VEXWire&); // edge after edge
