#include "VEXDistanceMin.h"

#include <Extrema_ExtCC.hxx>

#include "VEXSearch.h"

VEXDistanceMinPtCrv::VEXDistanceMinPtCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point, VEXCurve* curve)
    : VEXGeoOperator(configuration), _factory(factory), _point(point), _curve(curve) {}

void VEXDistanceMinPtCrv::SetPoint(const VEXWhere& point) {
  _point = point;
  _start.reset();
  _found.reset();
}

void VEXDistanceMinPtCrv::SetPoint(const VEXWhere& point, const VEXCrvParam& start) {
  SetPoint(point);
  _start = start.GetParam();
}

void VEXDistanceMinPtCrv::SetLimits(const VEXCrvLimits& limits) {
  _limits = limits;
  _found.reset();
}

int VEXDistanceMinPtCrv::Run() {
  VEXCrvLimits limits;
  if (_limits)
    limits = *_limits;
  else
    _curve->GetLimits(limits);
  const VEXNearestOnCurve::Range within = VEXRange(limits);
  const VEXNearestOnCurve& search = VEXSearch(_curve);
  const VEXNearestOnCurve::Answer answer =
      VEXGuard([&] { return _start ? search.FindFrom(_point, *_start, &within) : search.Find(_point, &within); });
  _found = Found{_curve->CreateParam(answer.parameter), answer.point, VEXFinite(answer.distance)};
  return 0;
}

double VEXDistanceMinPtCrv::GetDistance() { return Need(), _found->distance; }
VEXCrvParam VEXDistanceMinPtCrv::GetParam() { return Need(), _found->param; }
VEXMathPoint VEXDistanceMinPtCrv::GetMathPoint() { return Need(), _found->point; }

VEXPointOnCurve* VEXDistanceMinPtCrv::GetPointOnCurve() {
  Need();
  return (_factory ? _factory : _curve->GetHome())->CreatePointOnCurve(_curve, _found->param);
}

VEXDistanceMinPtSur::VEXDistanceMinPtSur(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point, VEXSurface* surface)
    : VEXGeoOperator(configuration), _factory(factory), _point(point), _surface(surface) {}

void VEXDistanceMinPtSur::SetPoint(const VEXWhere& point) {
  _point = point;
  _start.reset();
  _found.reset();
}

void VEXDistanceMinPtSur::SetPoint(const VEXWhere& point, const VEXSurParam& start) {
  SetPoint(point);
  _start = start;
}

void VEXDistanceMinPtSur::SetLimits(const VEXSurLimits& limits) {
  _limits = limits;
  _found.reset();
}

int VEXDistanceMinPtSur::Run() {
  const VEXNearestOnSurface& search = VEXSearch(_surface);
  const VEXNearestOnSurface::Limits within = _limits ? VEXRange(*_limits) : search.GetLimits();
  const VEXNearestOnSurface::Limits* part = _limits ? &within : nullptr;
  const VEXNearestOnSurface::Answer answer = VEXGuard(
      [&] { return _start ? search.FindFrom(_point, _start->GetU(), _start->GetV(), part) : search.Find(_point, part); });
  _found = Found{_surface->CreateParam(answer.u, answer.v), answer.point, VEXFinite(answer.distance)};
  return 0;
}

double VEXDistanceMinPtSur::GetDistance() { return Need(), _found->distance; }
VEXSurParam VEXDistanceMinPtSur::GetParam() { return Need(), _found->param; }
VEXMathPoint VEXDistanceMinPtSur::GetMathPoint() { return Need(), _found->point; }

VEXPointOnSurface* VEXDistanceMinPtSur::GetPointOnSurface() {
  Need();
  return (_factory ? _factory : _surface->GetHome())->CreatePointOnSurface(_surface, _found->param);
}

VEXDistanceMinCrvCrv::VEXDistanceMinCrvCrv(VEXGeoFactory*, VEXSoftwareConfiguration* configuration, VEXCurve* first,
                                           const VEXCrvLimits* limits1, VEXCurve* second, const VEXCrvLimits* limits2)
    : VEXGeoOperator(configuration), _curves{first, second} {
  const VEXCrvLimits* given[2] = {limits1, limits2};
  for (int i = 0; i < 2; ++i)
    if (given[i])
      _limits[i] = *given[i];
    else
      _curves[i]->GetLimits(_limits[i]);
}

int VEXDistanceMinCrvCrv::Run() {
  const auto take = [this](double distance, double t1, double t2) {
    if (_distance >= 0 && distance >= _distance)
      return;
    _distance = distance;
    _params[0] = _curves[0]->CreateParam(t1);
    _params[1] = _curves[1]->CreateParam(t2);
  };
  _distance = -1;
  const VEXNearestOnCurve::Range within[2] = {VEXRange(_limits[0]), VEXRange(_limits[1])};
  VEXGuard([&] {
    for (const double t : {within[0].low, within[0].high}) {
      const auto foot = VEXSearch(_curves[1]).Find(_curves[0]->EvalPoint({t, 0, 0}), &within[1]);
      take(foot.distance, t, foot.parameter);
    }
    for (const double t : {within[1].low, within[1].high}) {
      const auto foot = VEXSearch(_curves[0]).Find(_curves[1]->EvalPoint({t, 0, 0}), &within[0]);
      take(foot.distance, foot.parameter, t);
    }
    const Handle(Adaptor3d_Curve) a = VEXAdaptor(_curves[0], _limits[0]), b = VEXAdaptor(_curves[1], _limits[1]);
    Extrema_ExtCC between(*a, *b);
    if (between.IsDone() && !between.IsParallel())
      for (int i = 1; i <= between.NbExt(); ++i) {
        Extrema_POnCurv p, q;
        between.Points(i, p, q);
        take(std::sqrt(between.SquareDistance(i)), p.Parameter(), q.Parameter());
      }
  });
  for (int i = 0; i < 2; ++i)
    _points[i] = _curves[i]->EvalPoint(_params[i]);
  return 0;
}

double VEXDistanceMinCrvCrv::GetDistance() { return Need(), _distance; }
VEXCrvParam VEXDistanceMinCrvCrv::GetParam(int curve) { return Need(), _params[curve == 2]; }
VEXMathPoint VEXDistanceMinCrvCrv::GetMathPoint(int curve) { return Need(), _points[curve == 2]; }

VEXDistanceMinPtCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point,
                                          VEXCurve* curve, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinPtCrv>(factory, configuration, point, curve), skill);
}
VEXDistanceMinPtCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, const VEXWhere& point, VEXCurve* curve, VEXSkillValue skill) {
  return VEXCreateDistanceMin(factory, nullptr, point, curve, skill);
}
VEXDistanceMinPtSur* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point,
                                          VEXSurface* surface, int, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinPtSur>(factory, configuration, point, surface), skill);
}
VEXDistanceMinPtSur* VEXCreateDistanceMin(VEXGeoFactory* factory, const VEXWhere& point, VEXSurface* surface, int, VEXSkillValue skill) {
  return VEXCreateDistanceMin(factory, nullptr, point, surface, 1, skill);
}
VEXDistanceMinCrvCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a, VEXCurve* b,
                                           VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinCrvCrv>(factory, configuration, a, nullptr, b, nullptr), skill);
}
VEXDistanceMinCrvCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a,
                                           const VEXCrvLimits& limitsA, VEXCurve* b, const VEXCrvLimits& limitsB, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinCrvCrv>(factory, configuration, a, &limitsA, b, &limitsB), skill);
}
VEXDistanceMinPtSur* VEXCreateDistanceMinLim(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point,
                                             VEXSurface* surface, const VEXSurLimits& limits, int, VEXSkillValue skill) {
  auto made = std::make_unique<VEXDistanceMinPtSur>(factory, configuration, point, surface);
  made->SetLimits(limits);
  return VEXReady(std::move(made), skill);
}
