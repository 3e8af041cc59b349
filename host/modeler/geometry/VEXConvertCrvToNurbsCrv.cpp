/*
 * Turns a curve into a NURBS curve, by the exact form where possible. With an option below 0 the
 * exact form must also keep the parameters of points; if it does not, a fit of degree 5 replaces
 * it, or nothing if the fit misses the tolerance.
 */
#include "VEXConvertCrvToNurbsCrv.h"

#include "VEXPartTolerance.h"
#include "VEXSplines.h"

VEXConvertCrvToNurbsCrv::VEXConvertCrvToNurbsCrv(VEXGeoFactory* factory, VEXCurve* curve)
    : VEXCurveConversion(factory, nullptr, curve) {}

VEXKernelRef VEXConvertCrvToNurbsCrv::Convert() const {
  const VEXKernelRef exact = VEXExactSpline(GetSource(), _low, _high, IsInSpace());
  // An empty exact form is returned as it is; no fit is tried for it.
  if (_option >= 0 || !exact.Get() || KeepsParameters(exact))
    return exact;
  const VEXFitSource source = VEXFitSourceOf(GetSource(), _low, _high, IsInSpace());
  const double tolerance = VEXToleranceOf(GetSource()).GetSmallLength();
  const VEXFitted fit =
      VEXFitWithin(source, VEXFitKnots(5, {source.breaks.front(), source.breaks.back()}), tolerance, 200);
  return fit.deviation <= tolerance ? VEXSplineOf(fit) : VEXKernelRef();
}

bool VEXConvertCrvToNurbsCrv::KeepsParameters(const VEXKernelRef& spline) const {
  const VEXCurve_var made = VEXWrapSpline(GetSource()->GetHome(), spline, GetSource());
  // The middle is left out, since a symmetric arc passes it at the same parameter whatever its
  // pace.
  for (const double ratio : {0.1, 0.3, 0.7}) {
    const VEXCrvParam t(_low + ratio * (_high - _low), 0, 0);
    if (made->EvalPoint(t).DistanceTo(GetSource()->EvalPoint(t)) > VEXToleranceOf(GetSource()).GetSmallLength())
      return false;
  }
  return true;
}

VEXConvertCrvToNurbsCrv* CreateConvertCrvToNurbsCrv(VEXGeoFactory* factory, VEXCurve* curve, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXConvertCrvToNurbsCrv>(factory, curve), skill);
}
