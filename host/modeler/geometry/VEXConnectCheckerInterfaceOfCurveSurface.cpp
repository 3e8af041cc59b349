/*
 * Measures the gap, angle and curvature difference where a curve's end meets a surface. Run
 * evaluates the curve, finds the nearest point on the surface within the limits, and compares both
 * there. The getters return what the last Run stored, so IsRunOK should be asked before them.
 */
#include "VEXConnectCheckerInterfaceOfCurveSurface.h"

#include "VEXCurvatureDeviation.h"
#include "VEXLocalAnalysis.h"
#include "VEXPartTolerance.h"
#include "VEXSearch.h"

int VEXConnectCheckerInterfaceOfCurveSurface::Run() {
  // Stays false when a step below throws, though the distance may already be new by then.
  _ran = false;
  VEXCrvEvalResult end;
  _curve->Eval(_at, EvalUpToSecondDerivative, end);
  const VEXNearestOnSurface::Limits within = VEXRange(_limits);
  const auto foot = VEXSearch(_surface).Find(end.point, &within);
  _distance = foot.distance;
  const VEXSurParam at = _surface->CreateParam(foot.u, foot.v);
  VEXMathDirection normal;
  const double pace = end.first.Norm();
  if (!_surface->EvalNormal(at, normal) || pace < VEXToleranceOf(_curve).GetSmallLength())
    throw VEXError("There is no tangent where the curve meets the surface");
  const VEXMathVector along = end.first / pace, up(normal.x, normal.y, normal.z);
  // 0 when the curve touches the tangent plane, half of pi when it runs along the normal. The
  // bound of 1 keeps rounding from leading asin out of its range.
  _angle = std::asin(std::min(1.0, std::abs(along * up)));
  // Of the surface, where the curve goes; of the curve, towards the same normal
  VEXMathVector du, dv;
  _surface->EvalFirstDeriv(at, du, dv);
  const double uu = du * du, uv = du * dv, vv = dv * dv, area = uu * vv - uv * uv;
  // The curve's direction laid into the tangent plane. It is written as a * du + b * dv below,
  // where a and b solve the two equations of its products with du and dv.
  const VEXMathVector way = along - up * (along * up);
  double ofSurface = 0;
  // A curve along the normal picks no direction on the surface, whose curvature then counts as 0.
  if (way.Norm() > 1e-6)
    ofSurface =
        VEXLocalAnalysis2D(_surface, at)
            .GetNormalCurvature(((way * du) * vv - (way * dv) * uv) / area, ((way * dv) * uu - (way * du) * uv) / area);
  // The squared speed takes out the parametrisation: a circle of radius 10 run at speed 2 has a
  // second derivative of 0.4, and 0.4 / 4 gives 0.1.
  const double ofCurve = end.second * up / (pace * pace);
  _curvature = VEXCurvatureDeviation(ofSurface, ofCurve);
  // A flat curve or surface makes the product 0 and counts as bending to the same side.
  _convexity = ofSurface * ofCurve >= 0;
  _ran = true;
  return 0;
}

VEXConnectCheckerInterfaceOfCurveSurface* VEXCreateConnectChecker(VEXGeoFactory*,
                                                                  VEXSoftwareConfiguration* configuration,
                                                                  VEXEdgeCurve* curve, VEXPointOnEdgeCurve**,
                                                                  VEXPointOnEdgeCurve* at, VEXSurface* surface,
                                                                  const VEXSurLimits* given) {
  // Without given limits the search covers the surface's own.
  VEXSurLimits limits;
  if (given)
    limits = *given;
  else
    surface->GetLimits(limits);
  return new VEXConnectCheckerInterfaceOfCurveSurface(configuration, curve, at->GetParam(), surface, limits);
}
