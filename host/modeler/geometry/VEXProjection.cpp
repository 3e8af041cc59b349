/*
 * Finds the feet of a point on a curve or surface, or the projected pieces of a curve on a
 * surface. The constructor used settles which of the three searches Run takes; each fills the same
 * list of solutions, which Run then sorts by distance and may cut down to the nearest. Reading a
 * solution starts Run when it is due, and setting a point, limits or the mode makes it due again.
 * Results are turned into parameters, points or curves only when they are asked for.
 */
#include "VEXProjection.h"

#include <Geom2d_TrimmedCurve.hxx>

#include "VEXIntersection.h"
#include "VEXProjectedCurve.h"
#include "VEXSearch.h"
#include "VEXTemporary.h"

namespace {
// Keeps the direction by value, so the caller's may go away before Run; null becomes an empty
// optional, which means perpendicular.
std::optional<VEXMathDirection> Copy(const VEXMathDirection* given) {
  return given ? std::optional(*given) : std::nullopt;
}
} // namespace

// Without a factory, the one that the target belongs to is used, for its resolution as well as for
// new objects.
VEXProjection::VEXProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point,
                             VEXCurve* onto, const VEXMathDirection* along)
    : VEXGeoOperator(configuration), _factory(factory ? factory : onto->GetHome()), _point(point), _curve(onto),
      _along(Copy(along)) {}

VEXProjection::VEXProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, const VEXWhere& point,
                             VEXSurface* onto, const VEXMathDirection* along)
    : VEXGeoOperator(configuration), _factory(factory ? factory : onto->GetHome()), _point(point), _surface(onto),
      _along(Copy(along)) {}

// Here _curve is what gets projected and not the target, so _ofCurve has to tell Run the
// difference: _curve and _surface are both set.
VEXProjection::VEXProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                             VEXSurface* onto, const VEXMathDirection* along)
    : VEXGeoOperator(configuration), _factory(factory ? factory : onto->GetHome()), _curve(curve), _surface(onto),
      _along(Copy(along)), _ofCurve(true) {}

void VEXProjection::SetPoint(const VEXWhere& point) {
  _point = point;
  _ran = false;
}

void VEXProjection::SetLimits(const VEXCrvLimits& limits) {
  _curveLimits = limits;
  _ran = false;
}

void VEXProjection::SetLimits(const VEXSurLimits& limits) {
  _surfaceLimits = limits;
  _ran = false;
}

// With a direction, the feet are the meetings of the curve with a line through the point; else
// they come from the nearest-point search. Limits that were set take the place of the curve's own.
void VEXProjection::OntoCurve() {
  VEXCrvLimits limits;
  if (_curveLimits)
    limits = *_curveLimits;
  else
    _curve->GetLimits(limits);
  if (_along) {
    // The line serves only this search, hence the temporary holder.
    const VEXTemporary<VEXLine> line(_factory->CreateLine(_point, *_along));
    VEXIntersection meeting(_factory, GetConfiguration(), line, _curve, nullptr);
    meeting.SetLimits(2, limits);
    for (int i = 1; i <= meeting.GetNumberOfPoints(); ++i) {
      VEXCrvParam param;
      // The curve was given second to the intersection, so limits and parameters are asked for
      // with 2.
      meeting.GetParam(i, 2, param);
      _solutions.push_back({meeting.GetMathPoint(i).DistanceTo(_point), param.GetParam(), 0, 0, {}});
    }
    return;
  }
  const VEXNearestOnCurve::Range within = VEXRange(limits);
  for (const auto& foot : VEXSearch(_curve).FindFeet(_point, _factory->GetResolution(), &within))
    _solutions.push_back({foot.distance, foot.parameter, 0, 0, {}});
}

void VEXProjection::OntoSurface() {
  if (_along) {
    const double far = _factory->GetInfinite();
    // The line is followed both ways from the point, so hits behind it count too. It starts at the
    // point, which makes the size of hit.t the distance: a hit at -3 is 3 away.
    for (const VEXPiercing& hit : VEXFindPiercings(_surface, VEXMathLine(_point, *_along), -far, far))
      if (!_surfaceLimits || _surfaceLimits->IsContaining({0, hit.u, 0, hit.v}, 1e-9))
        _solutions.push_back({std::abs(hit.t), 0, hit.u, hit.v, {}});
    return;
  }
  const VEXNearestOnSurface& search = VEXSearch(_surface);
  const VEXNearestOnSurface::Limits within = _surfaceLimits ? VEXRange(*_surfaceLimits) : search.GetLimits();
  // Null limits leave the search to the whole surface; a range is passed only when one was set.
  for (const auto& foot : search.FindFeet(_point, _factory->GetResolution(), _surfaceLimits ? &within : nullptr))
    _solutions.push_back({foot.distance, 0, foot.u, foot.v, {}});
}

// Yields one solution for each projected piece. Its t, u and v stay 0, because a piece is read
// through GetCurve.
void VEXProjection::CurveOntoSurface() {
  VEXCrvLimits limits;
  if (_curveLimits)
    limits = *_curveLimits;
  else
    _curve->GetLimits(limits);
  const VEXNearestOnSurface& search = VEXSearch(_surface);
  const VEXNearestOnSurface::Limits within = _surfaceLimits ? VEXRange(*_surfaceLimits) : search.GetLimits();
  const Handle(Adaptor3d_Curve) curve = VEXAdaptor(_curve, limits);
  // A tenth of the resolution, so that the error of the approximation stays well below what counts
  // as the same place.
  const double tolerance = _factory->GetResolution() / 10;
  for (const VEXProjectedCurve& part :
       _along ? VEXProjectAlong(curve, *_along, VEXKernelSurface(_surface), VEXPierceOf(_surface), within, tolerance)
              : VEXProjectAcross(curve, search, within, tolerance, _mode == 1))
    _solutions.push_back({part.distance, 0, 0, 0, VEXKernelRef(part.curve.get())});
}

int VEXProjection::Run() {
  _solutions.clear();
  _ran = true;
  VEXGuard([this] { _ofCurve ? CurveOntoSurface() : _surface ? OntoSurface() : OntoCurve(); });
  // Stable, so that solutions equally far away keep the order in which the search found them.
  std::stable_sort(_solutions.begin(), _solutions.end(),
                   [](const Solution& a, const Solution& b) { return a.distance < b.distance; });
  // Cuts to one solution for a point onto a curve, and for a point onto a surface along a
  // direction unless the mode is 1. Perpendicular feet on a surface and the pieces of a curve all
  // stay. Hits at 5, 2 and 9 along a direction leave just 2, or 2, 5, 9 in mode 1.
  const bool onlyNearest = !_ofCurve && (!_surface || (_along && _mode != 1));
  if (onlyNearest && _solutions.size() > 1)
    _solutions.erase(_solutions.begin() + 1, _solutions.end());
  return 0;
}

int VEXProjection::GetNumberOfSolutions() {
  if (!_ran)
    Run();
  return static_cast<int>(_solutions.size());
}

const VEXProjection::Solution& VEXProjection::At(int i) {
  // Asking for the number runs the projection if needed, so the list is up to date before it is
  // indexed. With three solutions, 1 to 3 are valid and stand at 0 to 2.
  if (i < 1 || i > GetNumberOfSolutions())
    throw VEXError("There is no such projection");
  return _solutions[static_cast<std::size_t>(i - 1)];
}

double VEXProjection::GetDistance(int i) { return At(i).distance; }
void VEXProjection::GetParam(int i, VEXCrvParam& param) { param = _curve->CreateParam(At(i).t); }
void VEXProjection::GetParam(int i, VEXSurParam& param) { param = _surface->CreateParam(At(i).u, At(i).v); }

VEXPointOnCurve* VEXProjection::GetPointOnCurve(int i) {
  return _factory->CreatePointOnCurve(_curve, _curve->CreateParam(At(i).t));
}

VEXPointOnSurface* VEXProjection::GetPointOnSurface(int i) {
  return _factory->CreatePointOnSurface(_surface, _surface->CreateParam(At(i).u, At(i).v));
}

VEXPCurve* VEXProjection::GetCurve(int i) {
  Handle(Geom2d_Curve) made = Handle(Geom2d_Curve)::DownCast(Handle(Standard_Transient)(At(i).curveOn.Get()));
  // Solutions of a point carry no curve, so the cast gives null for them.
  if (made.IsNull())
    throw VEXError("A projected point is no curve");
  // The ends must be read before the trimming is taken off, since the basis curve may reach
  // further. A line trimmed to 2..5 is wrapped as the whole line and gets 2..5 back as its limits.
  const double low = made->FirstParameter(), high = made->LastParameter();
  if (const auto trimmed = Handle(Geom2d_TrimmedCurve)::DownCast(made))
    made = trimmed->BasisCurve();
  const VEXPCurve_var curve = VEXWrap(_factory, made, _surface);
  curve->SetLimits(VEXCrvLimits({low, 0, 0}, {high, 0, 0}));
  return _factory->Hold<VEXPCurve>(curve);
}

VEXProjection* VEXCreateProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                   const VEXWhere& point, VEXCurve* onto, const VEXMathDirection* along,
                                   VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXProjection>(factory, configuration, point, onto, along), skill);
}
VEXProjection* VEXCreateProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                   const VEXWhere& point, VEXSurface* onto, const VEXMathDirection* along,
                                   VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXProjection>(factory, configuration, point, onto, along), skill);
}
VEXProjection* VEXCreateProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                   const VEXWhere& point, VEXCurve* onto, const VEXCrvLimits& limits,
                                   VEXSkillValue skill) {
  auto made = std::make_unique<VEXProjection>(factory, configuration, point, onto, nullptr);
  // The limits are set before VEXReady gets the operator, so that a run started from there on
  // keeps to them.
  made->SetLimits(limits);
  return VEXReady(std::move(made), skill);
}
VEXProjection* VEXCreateProjection(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration, VEXCurve* curve,
                                   const VEXCrvLimits& curveLimits, VEXSurface* onto, const VEXSurLimits& surfaceLimits,
                                   const VEXMathDirection* along, VEXSkillValue skill) {
  auto made = std::make_unique<VEXProjection>(factory, configuration, curve, onto, along);
  made->SetLimits(curveLimits);
  made->SetLimits(surfaceLimits);
  return VEXReady(std::move(made), skill);
}
