/*
 * Finds the least distance from a point to a curve, from a point to a surface, and between two
 * curves. Each operator keeps its input, does the search in Run and stores distance, parameters
 * and points, which the getters read after calling Need. For a point, a given start makes the
 * search local, while without one Find searches the range. Changing the point or the limits drops
 * the stored answer, so the next getter cannot return an old one. The creating functions at the
 * end build an operator and pass it with the skill to VEXReady.
 */
#include "VEXDistanceMin.h"

#include "VEXCurveApproach.h"
#include "VEXSearch.h"

VEXDistanceMinPtCrv::VEXDistanceMinPtCrv(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                         const VEXWhere& point, VEXCurve* curve)
    : VEXGeoOperator(configuration), _factory(factory), _point(point), _curve(curve) {}

// A start belongs to the point it was given with, so a new point drops it together with the
// answer.
void VEXDistanceMinPtCrv::SetPoint(const VEXWhere& point) {
  _point = point;
  _start.reset();
  _found.reset();
}

// The start has to be stored after the call to the other SetPoint, which clears it.
void VEXDistanceMinPtCrv::SetPoint(const VEXWhere& point, const VEXCrvParam& start) {
  SetPoint(point);
  _start = start.GetParam();
}

void VEXDistanceMinPtCrv::SetLimits(const VEXCrvLimits& limits) {
  // Both ends go through VEXFinite before anything is stored, so if it throws, the former limits
  // and answer remain.
  VEXFinite(limits.GetLow().GetParam());
  VEXFinite(limits.GetHigh().GetParam());
  _limits = limits;
  _found.reset();
}

namespace {

/// Near a start; on a closed curve the way leads on over its ends.
VEXNearestOnCurve::Answer FindFrom(const VEXNearestOnCurve& search, const VEXMathPoint& point, double start,
                                   const VEXNearestOnCurve::Range& within) {
  const VEXNearestOnCurve::Answer answer = search.FindFrom(point, start, &within);
  // An answer on an end may mean that the search was stopped there while the distance was still
  // falling.
  const bool isLow = answer.parameter <= within.low, isHigh = answer.parameter >= within.high;
  const Adaptor3d_Curve& curve = search.GetCurve();
  // The ends of the searched range are compared, not those of the whole curve: a part of a circle
  // whose ends lie apart is not carried over them.
  if ((!isLow && !isHigh) || curve.Value(within.low).Distance(curve.Value(within.high)) > 1e-7)
    return answer;
  // On a closed curve over 0 to 10, with the start at 9.8 and the nearest point at 0.3, the first
  // search stops at 10. The second one starts from 0 and can reach 0.3.
  const VEXNearestOnCurve::Answer beyond = search.FindFrom(point, isLow ? within.high : within.low, &within);
  // The second answer counts only when it is really nearer; at equal distance the one reached from
  // the given start stays.
  return beyond.distance < answer.distance ? beyond : answer;
}

} // namespace

int VEXDistanceMinPtCrv::Run() {
  VEXCrvLimits limits;
  // Without limits of its own the operator asks for the curve's present ones at each run, so a
  // change of them between runs takes effect.
  if (_limits)
    limits = *_limits;
  else
    _curve->GetLimits(limits);
  const VEXNearestOnCurve::Range within = VEXRange(limits);
  const VEXNearestOnCurve& search = VEXSearch(_curve);
  const VEXNearestOnCurve::Answer answer =
      VEXGuard([&] { return _start ? FindFrom(search, _point, *_start, within) : search.Find(_point, &within); });
  // The answer is stored as the last step, so an exception in the search leaves _found as it was.
  // CreateParam gives the plain number its arc.
  _found = Found{_curve->CreateParam(answer.parameter), answer.point, VEXFinite(answer.distance)};
  return 0;
}

// The getters call Need before they touch _found, which is empty until a run has filled it.
double VEXDistanceMinPtCrv::GetDistance() { return Need(), _found->distance; }
VEXCrvParam VEXDistanceMinPtCrv::GetParam() { return Need(), _found->param; }
VEXMathPoint VEXDistanceMinPtCrv::GetMathPoint() { return Need(), _found->point; }

VEXPointOnCurve* VEXDistanceMinPtCrv::GetPointOnCurve() {
  Need();
  // Without a factory the point is created in the one the curve belongs to.
  return (_factory ? _factory : _curve->GetHome())->CreatePointOnCurve(_curve, _found->param);
}

VEXDistanceMinPtSur::VEXDistanceMinPtSur(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                         const VEXWhere& point, VEXSurface* surface)
    : VEXGeoOperator(configuration), _factory(factory), _point(point), _surface(surface) {}

void VEXDistanceMinPtSur::SetPoint(const VEXWhere& point) {
  _point = point;
  _start.reset();
  _found.reset();
}

// As for a curve, the start is stored after the call that clears it.
void VEXDistanceMinPtSur::SetPoint(const VEXWhere& point, const VEXSurParam& start) {
  SetPoint(point);
  _start = start;
}

void VEXDistanceMinPtSur::SetLimits(const VEXSurLimits& limits) {
  // Both corners are checked in u and v before the limits change.
  for (const VEXSurParam& corner : {limits.GetLow(), limits.GetHigh()}) {
    VEXFinite(corner.GetU());
    VEXFinite(corner.GetV());
  }
  _limits = limits;
  _found.reset();
}

int VEXDistanceMinPtSur::Run() {
  const VEXNearestOnSurface& search = VEXSearch(_surface);
  const VEXNearestOnSurface::Limits within = _limits ? VEXRange(*_limits) : search.GetLimits();
  // Null tells the search that no part was given. Otherwise it points to the local range, which
  // lives until the search below is done.
  const VEXNearestOnSurface::Limits* part = _limits ? &within : nullptr;
  const VEXNearestOnSurface::Answer answer = VEXGuard([&] {
    // The start is given as its plain u and v; unlike on a curve, nothing here carries the search
    // on over a closed side.
    return _start ? search.FindFrom(_point, _start->GetU(), _start->GetV(), part) : search.Find(_point, part);
  });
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

// The limits are copied, so the pointers need to be good only during this call. Where one is null,
// the present limits of that curve are taken now, and a later change of them has no effect on the
// runs.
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
  // The answer keeps the order of the arguments: index 0 is the first curve, index 1 the second.
  const VEXApproach closest = VEXFindClosest(VEXPartOf(_curves[0], _limits[0]), VEXPartOf(_curves[1], _limits[1]));
  _distance = VEXFinite(closest.distance);
  for (int i = 0; i < 2; ++i) {
    _params[i] = _curves[i]->CreateParam(closest.t[i]);
    _points[i] = closest.point[i];
  }
  return 0;
}

double VEXDistanceMinCrvCrv::GetDistance() { return Need(), _distance; }
// Curves are counted from 1: 2 gives index 1, and any other number gives the first curve.
VEXCrvParam VEXDistanceMinCrvCrv::GetParam(int curve) { return Need(), _params[curve == 2]; }
VEXMathPoint VEXDistanceMinCrvCrv::GetMathPoint(int curve) { return Need(), _points[curve == 2]; }

VEXDistanceMinPtCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                          const VEXWhere& point, VEXCurve* curve, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinPtCrv>(factory, configuration, point, curve), skill);
}
VEXDistanceMinPtCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, const VEXWhere& point, VEXCurve* curve,
                                          VEXSkillValue skill) {
  return VEXCreateDistanceMin(factory, nullptr, point, curve, skill);
}
// The unnamed int is not used, so its value makes no difference to the search.
VEXDistanceMinPtSur* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                          const VEXWhere& point, VEXSurface* surface, int, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinPtSur>(factory, configuration, point, surface), skill);
}
VEXDistanceMinPtSur* VEXCreateDistanceMin(VEXGeoFactory* factory, const VEXWhere& point, VEXSurface* surface, int,
                                          VEXSkillValue skill) {
  return VEXCreateDistanceMin(factory, nullptr, point, surface, 1, skill);
}
VEXDistanceMinCrvCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a,
                                           VEXCurve* b, VEXSkillValue skill) {
  // Null limits stand for the present limits of each curve.
  return VEXReady(std::make_unique<VEXDistanceMinCrvCrv>(factory, configuration, a, nullptr, b, nullptr), skill);
}
VEXDistanceMinCrvCrv* VEXCreateDistanceMin(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* a,
                                           const VEXCrvLimits& limitsA, VEXCurve* b, const VEXCrvLimits& limitsB,
                                           VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXDistanceMinCrvCrv>(factory, configuration, a, &limitsA, b, &limitsB), skill);
}
VEXDistanceMinPtSur* VEXCreateDistanceMinLim(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                             const VEXWhere& point, VEXSurface* surface, const VEXSurLimits& limits,
                                             int, VEXSkillValue skill) {
  auto made = std::make_unique<VEXDistanceMinPtSur>(factory, configuration, point, surface);
  // The limits are set before VEXReady gets the operator, so that a run started there would
  // already keep to them.
  made->SetLimits(limits);
  return VEXReady(std::move(made), skill);
}
