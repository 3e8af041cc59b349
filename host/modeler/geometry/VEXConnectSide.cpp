#include "VEXConnectSide.h"

#include "VEXLocalAnalysis.h"
#include "VEXSearch.h"

VEXConnectSide::VEXConnectSide(const VEXEdgeCurve* edge, VEXSurface* surface, VEXPCurve* border, short sense)
    : _edge(edge), _surface(surface), _border(border ? border : edge->GetCurveOn(surface)), _sense(sense < 0 ? -1 : 1) {
  if (sense != 0)
    return;
  VEXCrvLimits range;
  edge->GetLimits(range);
  VEXCrvParam middle;
  middle.SetParam(0.5, range);
  const Place there = At(middle.GetParam());
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXSurParam centre;
  centre.SetParam(0.5, 0.5, limits);
  // Across the border, not along it
  VEXMathVector inwards = surface->EvalPoint(centre) - there.point;
  inwards -= there.along * (inwards * there.along);
  _sense = inwards * there.into < 0 ? -1 : 1;
}

/// The parameters of the border on the surface, with its derivative in space.
VEXSurParam VEXConnectSide::FindPlace(double own, VEXMathVector& along) const {
  VEXCrvParam on;
  VEXSurParam place;
  if (_border && _edge->GetParamOn(_border, {own, 0, 0}, on)) {
    _border->EvalParam(on, place);
    along = _border->EvalFirstDeriv(on);
    return place;
  }
  VEXCrvEvalResult border;
  _edge->Eval({own, 0, 0}, EvalUpToFirstDerivative, border);
  along = border.first;
  const auto foot = VEXSearch(_surface).Find(border.point);
  return _surface->CreateParam(foot.u, foot.v);
}

/// False where the surface has no tangent plane.
bool VEXConnectSide::Measure(double own, Place& place) const {
  VEXMathVector along;
  const VEXSurParam at = FindPlace(own, along);
  VEXMathVector du, dv;
  VEXMathDirection normal;
  _surface->EvalFirstDeriv(at, du, dv);
  place.point = _surface->EvalPoint(at);
  if (!_surface->EvalNormal(at, normal) || along.Norm() < 1e-12)
    return false;
  place.normal = normal;
  place.along = along / along.Norm();
  place.into = (place.normal ^ place.along) * _sense;
  const double uu = du * du, uv = du * dv, vv = dv * dv, area = uu * vv - uv * uv;
  const double stepU = ((place.into * du) * vv - (place.into * dv) * uv) / area;
  const double stepV = ((place.into * dv) * uu - (place.into * du) * uv) / area;
  place.curvature = VEXLocalAnalysis2D(_surface, at).GetNormalCurvature(stepU, stepV);
  return true;
}

VEXConnectSide::Place VEXConnectSide::At(double own) const {
  Place place;
  if (Measure(own, place))
    return place;
  // At a pole the tangent plane is that of the neighbourhood.
  const VEXMathPoint there = place.point;
  VEXCrvLimits limits;
  _edge->GetLimits(limits);
  const double low = limits.GetLow().GetParam(), high = limits.GetHigh().GetParam();
  const double step = (2 * own > low + high ? -1e-4 : 1e-4) * (high - low);
  if (!Measure(own + step, place) && !Measure(own + 10 * step, place))
    throw VEXError("A surface has no tangent plane along its border");
  place.point = there;
  return place;
}
