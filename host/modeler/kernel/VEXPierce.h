#pragma once

#include <Geom_Surface.hxx>

#include <vector>

#include "VEXMathLine.h"

/// Where a line meets a surface.
struct VEXPiercing {
  double t; // the length from the line's origin
  double u, v;
  VEXMathPoint point;
  bool touches; // without crossing: the line is tangent there, or runs along the surface
};

/// All places where a line meets a surface between two lengths, in their order. Of a line along the surface one.
/// On splines, whose poles hold each patch between them, only few patches are searched.
std::vector<VEXPiercing> VEXPierce(const Handle(Geom_Surface) &, const VEXMathLine&, double low, double high);
