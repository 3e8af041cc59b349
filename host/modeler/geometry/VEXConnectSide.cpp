#include "VEXConnectSide.h"

#include "VEXKernel.h"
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

/// Where the border runs on the surface. With its step there in parameters, unless only its points are known.
VEXSurParam VEXConnectSide::FindPlace(double own, std::optional<VEXMathVector2D>& step) const {
  VEXCrvParam on;
  VEXSurParam place;
  if (_border && _edge->GetParamOn(_border, {own, 0, 0}, on)) {
    _border->EvalParam(on, place, &step.emplace());
    return place;
  }
  const auto foot = VEXSearch(_surface).Find(_edge->EvalPoint({own, 0, 0}));
  return _surface->CreateParam(foot.u, foot.v);
}

/// How clearly the surface has a tangent plane there: by the area that its derivatives span; 0 where it has none. The
/// surface is evaluated once: it is what takes the time.
double VEXConnectSide::Measure(double own, const VEXMathVector* given, Place& place) const {
  std::optional<VEXMathVector2D> step;
  const VEXSurParam at = FindPlace(own, step);
  gp_Pnt point;
  gp_Vec u, v, uu, vv, uv;
  VEXGuard([&] { VEXKernelSurface(_surface)->D2(at.GetU(), at.GetV(), point, u, v, uu, vv, uv); });
  place.point = VEXFromKernel(point);
  const int sense = step ? _edge->GetRelativeOrientation(_border) : 1; // of the border along the edge curve
  const VEXMathVector du = VEXFromKernel(u), dv = VEXFromKernel(v), across = du ^ dv,
                      along = step ? (du * step->x + dv * step->y) * sense : _edge->EvalFirstDeriv({own, 0, 0});
  // Rounding leaves a little of a derivative that vanishes, in any direction.
  const double less = std::min(du.Norm(), dv.Norm()), more = std::max(du.Norm(), dv.Norm());
  if (less <= 1e-9 * more || across.Norm() <= 1e-9 * less * more || along.Norm() < 1e-12)
    return 0;
  place.normal = across / across.Norm();
  place.along = along / along.Norm();
  if (given)
    if (const VEXMathVector there = *given - place.normal * (*given * place.normal); there.Norm() > 0.1)
      place.along = there / there.Norm();
  place.into = (place.normal ^ place.along) * (_sense * sense);
  const double e = du * du, f = du * dv, g = dv * dv, area = e * g - f * f;
  const double stepU = ((place.into * du) * g - (place.into * dv) * f) / area;
  const double stepV = ((place.into * dv) * e - (place.into * du) * f) / area;
  place.curvature =
      VEXFromKernel(uu * (stepU * stepU) + uv * (2 * stepU * stepV) + vv * (stepV * stepV)) * place.normal;
  return across.Norm() / (more * more);
}

VEXConnectSide::Place VEXConnectSide::At(double own, const VEXMathVector* along) const {
  Place place;
  constexpr double narrow = 1e-4; // a side that is drawn together is seldom exactly a point
  const double isClear = Measure(own, along, place);
  if (isClear > narrow)
    return place;
  // At a pole the tangent plane is that to which those beside it lead.
  VEXCrvLimits limits;
  _edge->GetLimits(limits);
  const double low = limits.GetLow().GetParam(), high = limits.GetHigh().GetParam();
  const double inwards = 2 * own > low + high ? low - high : high - low;
  Place next, further;
  double step = 1e-3 * inwards, isNextClear = Measure(own + step, along, next);
  if (isNextClear < 1e4 * isClear) // what turns the surface at the corner is still felt there
    isNextClear = Measure(own + (step = 1e-2 * inwards), along, next);
  if (isNextClear <= 100 * isClear || Measure(own + 2 * step, along, further) == 0) {
    if (isClear == 0)
      throw VEXError("A surface has no tangent plane along its border");
    return place; // as narrow all along
  }
  const auto goOn = [](const VEXMathVector& near, const VEXMathVector& far) {
    const VEXMathVector limit = near * 2 - far;
    return limit / limit.Norm();
  };
  next.point = place.point;
  next.normal = goOn(next.normal, further.normal);
  next.along = goOn(next.along, further.along);
  next.into = goOn(next.into, further.into);
  return next;
}
