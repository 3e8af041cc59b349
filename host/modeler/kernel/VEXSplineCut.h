#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>

#include <vector>

/// In place: a spline that is not periodic and ends in its control points, as all of ours do. Its points and range
/// stay.
void VEXOpen(const Handle(Geom_BSplineCurve) & spline);
void VEXOpen(const Handle(Geom2d_BSplineCurve) & spline);
void VEXOpen(const Handle(Geom_BSplineSurface) & spline);

// Parts of splines, exact, as new objects. A bound beyond an end is refused, but for a rounding error.

Handle(Geom_BSplineCurve) VEXCut(const Handle(Geom_BSplineCurve) &, double low, double high);
Handle(Geom2d_BSplineCurve) VEXCut(const Handle(Geom2d_BSplineCurve) &, double low, double high);
Handle(Geom_BSplineSurface) VEXCut(const Handle(Geom_BSplineSurface) &, const double u[2], const double v[2]);

/// One part more than there are cuts, which rise. Neighbours have the same control points where they meet.
std::vector<Handle(Geom_BSplineCurve)> VEXCutApart(const Handle(Geom_BSplineCurve) &, const std::vector<double>& cuts);
std::vector<Handle(Geom2d_BSplineCurve)> VEXCutApart(const Handle(Geom2d_BSplineCurve) &,
                                                     const std::vector<double>& cuts);
std::vector<Handle(Geom_BSplineSurface)> VEXCutApart(const Handle(Geom_BSplineSurface) &,
                                                     const std::vector<double>& cuts, bool alongU);

/// Without the inner knots that the surface can do without, all in all within the tolerance.
Handle(Geom_BSplineSurface) VEXDropKnots(const Handle(Geom_BSplineSurface) &, double tolerance);
