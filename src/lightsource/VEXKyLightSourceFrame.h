#pragma once

#include <utility>

#include "VEXMathAxis.h"

// The frame of a figure that turns a light.

/// The first direction leads along the given one; the others stand as upright as they can.
VEXMathAxis VEXKyMakeLightFrame(const VEXMathPoint& origin, const VEXMathVector& direction);
/// What a circle, from 0, turns about, and a direction that it turns.
std::pair<VEXMathDirection, VEXMathDirection> VEXKyDirectionsOfCircle(int circle, const VEXMathAxis& frame);
