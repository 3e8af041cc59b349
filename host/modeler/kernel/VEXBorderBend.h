#pragma once

#include "VEXBorderLine.h"

// The curvature of a target moves the third row of control points by the square of how far they reach: a flat sheet
// would bulge beside a tight rounding. There the rows get knots that let them reach less far.

/// How a border takes the curvature that its target asks for. All of this changes gradually with it, so that no drag
/// makes the surface jump.
struct VEXBorderBend {
  double ownPart = 1;       // of it that the rows of the net bear as they are
  std::vector<double> room; // for rows that bear the rest: how far from the border they need knots

  VEXBorderBend(const Geom_BSplineSurface& net, const VEXBorderLine&);
};

/// Of two nets with the same knots, so much of the second one.
Handle(Geom_BSplineSurface)
    VEXMixNets(const Handle(Geom_BSplineSurface) & a, const Handle(Geom_BSplineSurface) & b, double part);

/// The net with these knots.
Handle(Geom_BSplineSurface)
    VEXGiveRoomToBend(const Handle(Geom_BSplineSurface) & net, const VEXBorderLine&, const VEXBorderBend&);
