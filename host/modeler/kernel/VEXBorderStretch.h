#pragma once

#include "VEXBorderLine.h"

/// A solution has moved the rows of control points beside borders, from where they are on the net. What lies between
/// two borders across from each other goes along with both, like a sheet of rubber.
void VEXStretchBetween(const Handle(Geom_BSplineSurface) & moved, const Handle(Geom_BSplineSurface) & net,
                       const std::vector<VEXBorderLine>&);
