#pragma once

#include "VEXKernel.h"
#include "VEXSplineApproximation.h"

// Kernel splines of our curves, for the modeler alone. A curve on a surface has one in space and one in (u, v).

bool VEXIsOnSurface(const VEXCurve*); // also an edge curve whose reference is

VEXFitSource VEXFitSourceOf(const VEXCurve*, double low, double high, bool inSpace);
VEXKernelRef VEXExactSpline(const VEXCurve*, double low, double high, bool inSpace); // none where there is no exact one
VEXKernelRef VEXSplineOf(const VEXFitted&);                                          // of two coordinates or of three

/// The object of a spline: in space, or on the surface that `like` lies on. It is not held.
VEXCurve_var VEXWrapSpline(VEXGeoFactory*, const VEXKernelRef&, const VEXCurve* like);

/// Of a NURBS curve in space or on a surface; VEXError for any other.
VEXSpline VEXReadSpline(const VEXCurve*);
void VEXWriteSpline(const VEXSpline&, VEXCurve* into); // in place

inline VEXGeoFactory* VEXFactoryFor(VEXGeoFactory* given, const VEXGeometry* source) {
  return given ? given : source->GetHome();
}
