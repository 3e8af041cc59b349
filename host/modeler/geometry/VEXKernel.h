#pragma once

#include <Adaptor3d_Curve.hxx>
#include <Adaptor3d_Surface.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>

#include "VEXGeoFactory.h"
#include "VEXKernelGuard.h"

// The bridge between our objects and the kernel's, for the modeler alone. Never keep an adaptor over a change of its
// object: it caches what it evaluated last.

Handle(Adaptor3d_Curve) VEXAdaptor(const VEXCurve*); // any curve, on its whole range
Handle(Adaptor3d_Curve) VEXAdaptor(const VEXCurve*, const VEXCrvLimits&);
Handle(Adaptor3d_Surface) VEXAdaptor(const VEXSurface*);

Handle(Geom_Curve) VEXKernelCurve(const VEXCurve*);     // of a curve in space, null for others
Handle(Geom2d_Curve) VEXKernelCurve2d(const VEXCurve*); // of a curve on a surface, null for others
Handle(Geom_Surface) VEXKernelSurface(const VEXSurface*);

gp_Pnt VEXToPole(const VEXMathPoint&); // whose coordinates must be numbers

/// The one object of the factory that stands for a kernel object. It is not held: use it or hold it.
VEXCurve_var VEXWrap(VEXGeoFactory*, const Handle(Geom_Curve) &);
VEXSurface_var VEXWrap(VEXGeoFactory*, const Handle(Geom_Surface) &);
VEXPCurve_var VEXWrap(VEXGeoFactory*, const Handle(Geom2d_Curve) &, VEXSurface*);

VEXKnotVector VEXKnotsOf(int degree, const TColStd_Array1OfReal& knots, const TColStd_Array1OfInteger& multiplicities);
Handle(Geom_BSplineCurve)
    VEXMakeKernelNurbs(const VEXKnotVector&, const std::vector<VEXMathPoint>& poles, const double* weights);
Handle(Geom2d_BSplineCurve) VEXMakeKernelNurbs2d(const VEXKnotVector&, const double* uv, const double* weights);
Handle(Geom_BSplineSurface)
    VEXMakeKernelNurbs(const VEXKnotVector& u, const VEXKnotVector& v, const VEXMathGridOfPoints&,
                       const double* weights); // of the weights U runs fastest
