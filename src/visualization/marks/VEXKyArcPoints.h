#pragma once

#include <vector>

#include "VEXMathPoint.h"

/// Points of an arc about the origin; a positive angle (in radians) turns from the X axis to the Y axis. The larger the
/// arc is next to a pixel, the more points it gets. None when the whole circle is smaller than a pixel.
///
/// What is added to the exact number of points is cut off to a whole one.
std::vector<VEXMathVector2Df> VEXKyGetArcPoints(double radius, double from, double angle, double pixel, double added);
