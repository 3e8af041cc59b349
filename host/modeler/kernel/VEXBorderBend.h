#pragma once

#include "VEXBorderLine.h"

// The curvature of a target moves the third row of control points by the square of how far they reach: a flat sheet
// would bulge beside a tight rounding. There the rows get knots that let them reach less far.

/// How much of the curvature that its target asks for a border bears on this net, from 0 to 1.
double VEXFindBearableBend(const Geom_BSplineSurface& net, const VEXBorderLine&);

/// The net with more knots beside the border, on which it bears at least so much. They lie at halves, so that they stay
/// while the border changes. The same net where no knots help.
Handle(Geom_BSplineSurface)
    VEXGiveRoomToBend(const Handle(Geom_BSplineSurface) & net, const VEXBorderLine&, double least);
