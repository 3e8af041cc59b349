#pragma once

#include "VEXSpline.h"

// The same spline of another degree, with all knots where they were. Upwards it is exact. Downwards every knot counts
// as many times less, so that it loses that many control points for each arc; a knot cannot count less than once.

/// How many derivatives the ends keep when the degree falls.
struct VEXKeptDerivatives {
  int start = 1, end = 1;
};

void VEXChangeDegree(VEXSpline& spline, int degree, VEXKeptDerivatives kept = {});

Handle(Geom_BSplineSurface) VEXChangeDegree(const Handle(Geom_BSplineSurface) & surface, int degreeU, int degreeV,
                                            VEXKeptDerivatives keptU = {}, VEXKeptDerivatives keptV = {});
