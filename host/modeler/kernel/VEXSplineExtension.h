#pragma once

#include "VEXSpline.h"

/// Lets the end arcs run on to bounds beyond the ends, exactly, with no further arc. Bounds inside change nothing.
void VEXExtend(VEXSpline& spline, double low, double high);
