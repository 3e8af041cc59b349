#pragma once

/// What is picked: something like a point, which curves carry, or like a curve, which surfaces carry.
enum VEXElemAndSuppAcquType : unsigned { VEXPointOnCurves = 0, VEXCurveOnSurfaces = 1 };
