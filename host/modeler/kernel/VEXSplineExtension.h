#pragma once

#include "VEXSpline.h"

/// Lets the end arcs run on to bounds beyond the ends, exactly, with no further arc. Bounds inside change nothing.
void VEXExtend(VEXSpline& spline, double low, double high);

/// One more arc, by which each row goes on along its own circle, all by the same share of their lengths. `time` is the
/// length to add over the speed at the end. The knot before the arc counts as often as the degree. Every so manieth
/// coordinate is a weight; none when that is 0.
void VEXAddArc(VEXSpline& spline, bool atHigh, double time, int weightEvery);

/// The same for rational rows that end on circles, which they keep to exactly. All turn by less than half a circle,
/// however long `time` is.
void VEXAddRoundArc(VEXSpline& spline, bool atHigh, double time);

/// Whether all control points are still numbers, and their weights, every so manieth coordinate, above 0. A curve that
/// runs on too far has no such.
bool VEXIsSound(const VEXSpline& spline, int weightEvery = 0);
