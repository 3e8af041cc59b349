#pragma once

#include <Adaptor3d_Curve.hxx>

double VEXLengthBetween(const Adaptor3d_Curve&, double from, double to); // whatever their order

/// The parameter at a length from another one, towards a bound; the bound itself when it is nearer.
double VEXParamAtLength(const Adaptor3d_Curve&, double from, double length, double bound);
/// The same for a bound that is farther away, with no corner or knot before it.
double VEXParamInArc(const Adaptor3d_Curve&, double from, double length, double bound);
