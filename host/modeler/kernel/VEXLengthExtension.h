#pragma once

#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>

// Longer splines as new objects: C2 where they go on, and with the old parameters on the old part. The length is true
// within the tolerance.

Handle(Geom_BSplineCurve) VEXLengthen(const Handle(Geom_BSplineCurve) &, bool atHigh, double length, double tolerance);

/// Across a border, measured on its middle line.
Handle(Geom_BSplineSurface)
    VEXLengthen(const Handle(Geom_BSplineSurface) &, bool alongU, bool atHigh, double length, double tolerance);
