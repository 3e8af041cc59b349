/*
 * Replaces a curve, or a part of it, by a NURBS curve. Convert prefers the exact form and fits one
 * only if there is none or its degree is too high. Parameters of the source can then be carried
 * over to the result, which may run at another pace.
 */
#include "VEXCrvFittingToNurbsCrv.h"

#include "VEXSearch.h"
#include "VEXSplines.h"

VEXCrvFittingToNurbsCrv::VEXCrvFittingToNurbsCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                 VEXCurve* curve, const VEXCrvLimits* part, double tolerance,
                                                 int maxDegree)
    : VEXCurveConversion(factory, configuration, curve, part), _tolerance(tolerance), _maxDegree(maxDegree) {}

VEXKernelRef VEXCrvFittingToNurbsCrv::Convert() const {
  const VEXKernelRef exact = VEXExactSpline(GetSource(), _low, _high, IsInSpace());
  // With a greatest degree of 3, an exact form of degree 5 is passed over and a fit is made; with
  // 0 it is taken.
  if (exact.Get() &&
      (_maxDegree <= 0 || VEXMathNurbsMultiForm(exact, GetSource()).GetKnotVector()->GetDegree() <= _maxDegree))
    return exact;
  const VEXFitSource source = VEXFitSourceOf(GetSource(), _low, _high, IsInSpace());
  // The limit can only lower the usual degree of a fit, not raise it.
  const int degree = _maxDegree > 0 ? std::min(_maxDegree, VEXUsualFitDegree) : VEXUsualFitDegree;
  const VEXFitted fit = VEXFitWithin(source, VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()}),
                                     _tolerance, VEXMostFitArcs);
  // A fit beyond the tolerance gives an empty result, on which GetCorrespondingParam throws.
  return fit.deviation <= _tolerance ? VEXSplineOf(fit) : VEXKernelRef();
}

double VEXCrvFittingToNurbsCrv::GetCorrespondingParam(const VEXCrvParam& param) {
  const VEXCurve* result = GetResult();
  if (!result)
    throw VEXError("There is no NURBS curve to find a parameter on");
  const double t = param.GetParam();
  const VEXMathPoint point = GetSource()->EvalPoint(param);
  // Parameters at or beyond the ends come back unchanged, without a search. So do those whose
  // point already agrees; the floor of 1e-9 leaves room for rounding when the tolerance is 0.
  if (t <= _low || t >= _high || result->EvalPoint({t, 0, 0}).DistanceTo(point) <= std::max(_tolerance, 1e-9))
    return t;
  return VEXSearch(result).FindFrom(point, t).parameter; // an exact conic runs at another pace
}

VEXCrvFittingToNurbsCrv* CreateCrvFittingToNurbsCrv(VEXGeoFactory* factory, VEXCurve* curve, double tolerance,
                                                    int maxDegree, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXCrvFittingToNurbsCrv>(factory, nullptr, curve, nullptr, tolerance, maxDegree),
                  skill);
}

VEXCrvFittingToNurbsCrv* VEXCreateCrvFittingToNurbsCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                       VEXCurve* curve, const VEXCrvParam& from, const VEXCrvParam& to,
                                                       double tolerance, int maxDegree, VEXSkillValue skill) {
  const VEXCrvLimits part(from, to);
  return VEXReady(std::make_unique<VEXCrvFittingToNurbsCrv>(factory, configuration, curve, &part, tolerance, maxDegree),
                  skill);
}
