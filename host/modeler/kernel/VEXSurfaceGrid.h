#pragma once

#include <Geom_Surface.hxx>

#include <vector>

#include "VEXMathGridOfPoints.h"

/// From its derivatives; null where a surface has no normal.
VEXMathVector VEXUnitNormal(const VEXMathVector& du, const VEXMathVector& dv);

/// Points of a surface and its unit normals at all crossings of parameter lines, a row for each u; either may be left
/// out. Where there is no normal it is null. Splines are evaluated row by row, which takes a small part of the time
/// that as many single points do.
void VEXEvalGrid(const Handle(Geom_Surface) &, const std::vector<double>& u, const std::vector<double>& v,
                 VEXMathGridOfPoints* points, VEXMathGridOfVectors* normals);
