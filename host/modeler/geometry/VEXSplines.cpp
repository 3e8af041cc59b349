/*
 * Converts between modeler curves and kernel splines, in both directions. OnSurface decides which
 * form applies: a curve on a surface can be handled by its (u, v) coordinates or in space, any
 * other only in space. Fitting and exact conversion yield kernel splines, which VEXWrapSpline
 * turns into modeler curves, while VEXReadSpline and VEXWriteSpline give access to the data of
 * existing NURBS curves.
 */
#include "VEXSplines.h"

#include <Geom2dAdaptor_Curve.hxx>

#include "VEXClosedSplines.h"
#include "VEXExactSpline.h"

namespace {

// Looks through to the reference curve, so an edge curve counts as what it refers to. The result
// is null for a curve in space.
const VEXPCurve* OnSurface(const VEXCurve* curve) {
  return dynamic_cast<const VEXPCurve*>(const_cast<VEXCurve*>(curve)->GetReferenceCurve());
}

} // namespace

bool VEXIsOnSurface(const VEXCurve* curve) { return OnSurface(curve) != nullptr; }

// With inSpace a curve on a surface is sampled as a plain space curve; otherwise its (u, v) curve
// is paired with the surface.
VEXFitSource VEXFitSourceOf(const VEXCurve* curve, double low, double high, bool inSpace) {
  return VEXGuard([&] {
    const VEXPCurve* on = OnSurface(curve);
    if (!on || inSpace)
      return VEXFitSourceOf(VEXAdaptor(curve, VEXCrvLimits({low, 0, 0}, {high, 0, 0})));
    return VEXFitSourceOf(Handle(Adaptor2d_Curve2d)(new Geom2dAdaptor_Curve(VEXKernelCurve2d(on), low, high)),
                          VEXAdaptor(on->GetSurface()));
  });
}

VEXKernelRef VEXExactSpline(const VEXCurve* curve, double low, double high, bool inSpace) {
  const VEXPCurve* on = OnSurface(curve);
  if (!on)
    return VEXKernelRef(VEXExactSpline(VEXRunOn(VEXKernelCurve(curve), low, high), low, high).get());
  const Handle(Geom2d_Curve) curve2d = VEXRunOn(VEXKernelCurve2d(on), low, high);
  if (!inSpace)
    return VEXKernelRef(VEXExactSpline(curve2d, low, high).get());
  // The surface goes along here, since the (u, v) curve alone does not give the points in space.
  return VEXKernelRef(VEXExactSpline(curve2d, low, high, VEXKernelSurface(on->GetSurface())).get());
}

VEXKernelRef VEXSplineOf(const VEXFitted& fit) {
  return fit.dimension == 3 ? VEXKernelRef(VEXMakeSpline(fit).get()) : VEXKernelRef(VEXMakeSpline2d(fit).get());
}

// The kind of the spline decides, not `like`: a spline in space ignores it, one of two coordinates
// takes its surface from it.
VEXCurve_var VEXWrapSpline(VEXGeoFactory* factory, const VEXKernelRef& spline, const VEXCurve* like) {
  const Handle(Standard_Transient) kernel = spline.Get();
  if (const auto inSpace = Handle(Geom_Curve)::DownCast(kernel))
    return VEXWrap(factory, inSpace);
  const VEXPCurve* on = OnSurface(like);
  if (!on)
    throw VEXError("A curve of two coordinates needs a surface to lie on");
  return static_cast<VEXCurve*>(VEXWrap(factory, Handle(Geom2d_Curve)::DownCast(kernel), on->GetSurface()));
}

VEXSpline VEXReadSpline(const VEXCurve* curve) {
  if (const auto inSpace = Handle(Geom_BSplineCurve)::DownCast(VEXKernelCurve(curve)))
    return VEXReadSpline(inSpace);
  if (const auto onSurface = Handle(Geom2d_BSplineCurve)::DownCast(VEXKernelCurve2d(curve)))
    return VEXReadSpline(onSurface);
  throw VEXError("This needs a NURBS curve");
}

void VEXWriteSpline(const VEXSpline& spline, VEXCurve* into) {
  // Works on the reference curve, so writing into an edge curve changes the curve it refers to.
  VEXCurve* curve = into->GetReferenceCurve();
  if (auto* inSpace = dynamic_cast<VEXNurbsCurve*>(curve))
    inSpace->Set(VEXKernelRef(VEXMakeSpline(spline).get()));
  else if (auto* onSurface = dynamic_cast<VEXPNurbs*>(curve))
    onSurface->Set(VEXKernelRef(VEXMakeSpline2d(spline).get()));
  else
    throw VEXError("This needs a NURBS curve");
}
