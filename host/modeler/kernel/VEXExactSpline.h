#pragma once

#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>

// The same shape as a spline, rational where it must be, on the same range of parameters; between the ends they may run
// at another pace. Null where there is no such spline.

Handle(Geom_BSplineCurve) VEXExactSpline(const Handle(Geom_Curve) &, double low, double high);
Handle(Geom2d_BSplineCurve) VEXExactSpline(const Handle(Geom2d_Curve) &, double low, double high);
Handle(Geom_BSplineSurface) VEXExactSpline(const Handle(Geom_Surface) &, const double u[2], const double v[2]);

/// Whether two surfaces have their points at the same parameters, within a range.
bool VEXKeepsParameters(const Handle(Geom_Surface) &, const Handle(Geom_Surface) &, const double u[2],
                        const double v[2], double tolerance);

/// In space, of a curve in the parameters of a surface: on planes and along lines of constant u or v.
Handle(Geom_BSplineCurve)
    VEXExactSpline(const Handle(Geom2d_Curve) &, double low, double high, const Handle(Geom_Surface) &);
