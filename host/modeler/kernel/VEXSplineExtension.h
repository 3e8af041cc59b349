#pragma once

#include "VEXSpline.h"

/// Lets the end arcs run on to bounds beyond the ends, exactly, with no further arc. Bounds inside change nothing.
void VEXExtend(VEXSpline& spline, double low, double high);

/// Whether all control points are still numbers, and their weights, every so manieth coordinate, above 0. A curve that
/// runs on too far has no such.
bool VEXIsSound(const VEXSpline& spline, int weightEvery = 0);
