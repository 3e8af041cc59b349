/*
 * Cuts a surface with a plane and hands out the sections as curves on either of the two. Against
 * another plane, Run clips the common line to the limits of both and stores its ends in _lines;
 * against other surfaces it fills _curves with splines in the parameters of that surface. Only one
 * of the lists is filled by a run, and GetCurve relies on this to tell the cases apart. The
 * samples of a curved surface stay with the surface, so moving the plane repeats only the search
 * in them.
 */
#include "VEXIntersectionSurSur.h"

#include <GeomAPI.hxx>
#include <Geom_Plane.hxx>

#include "VEXPlaneCut.h"
#include "VEXSearch.h"
#include "VEXSplines.h"

namespace {

/// How much nearer than the resolution of the part a section keeps to its plane.
constexpr double precision = 0.01;

/// The samples of a surface, kept until it changes, for the last parts of it that were cut.
struct PreparedCuts {
  struct Part {
    VEXSurfaceRange limits;
    std::shared_ptr<const VEXPlaneCut> cut;
  };
  // Mutable, because Derive is given a const object while the list still has to grow.
  mutable std::vector<Part> parts;
};

// The plane plays no part in the key, which is what lets a dragged plane use the same samples
// again.
std::shared_ptr<const VEXPlaneCut> CutOf(const VEXSurface* surface, const VEXSurLimits& limits) {
  constexpr std::size_t most = 8;
  VEXSurfaceRange within{};
  limits.GetExtremities(within.uLow, within.vLow, within.uHigh, within.vHigh);
  const Handle(Geom_Surface) kernel = VEXKernelSurface(surface);
  // Going round more than once would find the same section again: limits from 0 to three periods
  // are cut down to 0 to one.
  if (kernel->IsUPeriodic()) // a thread winds round it several times
    within.uHigh = std::min(within.uHigh, within.uLow + kernel->UPeriod());
  if (kernel->IsVPeriodic())
    within.vHigh = std::min(within.vHigh, within.vLow + kernel->VPeriod());
  auto& parts = surface->Derive<PreparedCuts>([] { return std::make_shared<const PreparedCuts>(); }).parts;
  for (const PreparedCuts::Part& part : parts)
    if (part.limits == within)
      return part.cut;
  // The part that was added first goes, however recently it was used. Callers hold a shared
  // pointer, so a cut in use outlives its removal.
  if (parts.size() == most)
    parts.erase(parts.begin());
  return parts.emplace_back(within, VEXGuard([&] { return std::make_shared<const VEXPlaneCut>(kernel, within); })).cut;
}

/// Cuts a line, from low to high, at the limits of a plane that it lies in.
void Clip(const VEXMathLine& line, const VEXPlane& plane, const VEXSurLimits& limits, double& low, double& high) {
  double uLow, vLow, uHigh, vHigh, u, v, nextU, nextV;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  // Parameters on a plane change evenly along a line, so the values at 0 and 1 give the start and
  // the step per unit.
  plane.GetMathPlane().GetParam(line.EvalPoint(0), u, v);
  plane.GetMathPlane().GetParam(line.EvalPoint(1), nextU, nextV);
  const auto clip = [&](double at, double step, double from, double to) {
    // A line that runs along these limits is either wholly inside or wholly outside. Outside, high
    // falls below low, and later clips cannot undo that, since they only raise low and lower high.
    if (std::abs(step) < 1e-12) {
      if (at < from - 1e-9 || at > to + 1e-9)
        high = low - 1;
      return;
    }
    // With at = 2, step = 4 and limits 0 to 10 the line stays inside from -0.5 to 2. A negative
    // step swaps the two, hence minmax.
    const auto [first, last] = std::minmax({(from - at) / step, (to - at) / step});
    low = std::max(low, first);
    high = std::min(high, last);
  };
  clip(u, nextU - u, uLow, uHigh);
  clip(v, nextV - v, vLow, vHigh);
}

} // namespace

VEXIntersectionSurSur::VEXIntersectionSurSur(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                             VEXPlane* plane, VEXSurface* other)
    : VEXGeoOperator(configuration), _factory(VEXFactoryFor(factory, other)), _plane(MakeSide(plane)),
      _other(MakeSide(other)) {}

VEXIntersectionSurSur::Side VEXIntersectionSurSur::MakeSide(VEXSurface* surface) {
  Side side{surface, {}};
  surface->GetLimits(side.limits);
  return side;
}

void VEXIntersectionSurSur::SetPlane(VEXPlane* plane) {
  // This also brings back the plane's own limits, so SetLimits for a new plane must come after it.
  _plane = MakeSide(plane);
  _ran = false;
}

void VEXIntersectionSurSur::SetLimits(VEXSurface* surface, const VEXSurLimits& limits) {
  (surface == _other.surface ? _other : _plane).limits = limits;
  _ran = false;
}

int VEXIntersectionSurSur::Run() {
  _ran = true;
  _curves.clear();
  _lines.clear();
  const VEXMathPlane plane = static_cast<VEXPlane*>(static_cast<VEXSurface*>(_plane.surface))->GetMathPlane();
  if (dynamic_cast<VEXPlane*>(static_cast<VEXSurface*>(_other.surface))) {
    MeetPlane(plane);
    return 0;
  }
  // The limits of the plane are not used here: a curved surface is cut by the unbounded plane.
  const auto cut = CutOf(_other.surface, _other.limits);
  for (const Handle(Geom2d_BSplineCurve) & curve : cut->Find(plane, precision * _factory->GetResolution()))
    _curves.emplace_back(curve.get());
  return 0;
}

void VEXIntersectionSurSur::MeetPlane(const VEXMathPlane& plane) {
  const auto& other = static_cast<const VEXPlane&>(*static_cast<VEXSurface*>(_other.surface));
  VEXMathLine line;
  if (!Intersect(plane, other.GetMathPlane(), line))
    return;
  // Starts beyond the range the factory counts as finite, so that the limits of the planes decide
  // the ends.
  double low = -2 * _factory->GetInfinite(), high = -low;
  Clip(line, static_cast<const VEXPlane&>(*static_cast<VEXSurface*>(_plane.surface)), _plane.limits, low, high);
  Clip(line, other, _other.limits, low, high);
  // The step need not have length 1: from 1 to 4 with a step of length 2 the section measures 6.
  // An empty range is negative and drops out here too.
  if ((high - low) * line.GetStep().Norm() > _factory->GetResolution())
    _lines.push_back({line.EvalPoint(low), line.EvalPoint(high)});
}

int VEXIntersectionSurSur::GetNumberOfCurves() {
  Need();
  return static_cast<int>(_curves.size() + _lines.size());
}

VEXPCurve* VEXIntersectionSurSur::GetCurve(int i, VEXSurface* on) {
  if (i < 1 || i > GetNumberOfCurves() || (on != _plane.surface && on != _other.surface))
    throw VEXError("There is no such section");
  const auto rank = static_cast<std::size_t>(i - 1);
  if (!_lines.empty()) {
    const auto place = [&](const VEXMathPoint& point) {
      double u, v;
      static_cast<VEXPlane*>(on)->GetMathPlane().GetParam(point, u, v);
      return on->CreateParam(u, v);
    };
    return _factory->CreatePLine(on, place(_lines[rank].from), place(_lines[rank].to));
  }
  // The stored curve already lies in the parameters of the other surface; for the plane it has to
  // be fitted anew on each call.
  const VEXKernelRef curve = on == _other.surface ? _curves[rank] : PutIntoPlane(rank);
  return _factory->Hold<VEXPCurve>(
      VEXWrap(_factory, Handle(Geom2d_Curve)(static_cast<Geom2d_Curve*>(curve.Get())), on));
}

VEXKernelRef VEXIntersectionSurSur::PutIntoPlane(std::size_t rank) const {
  const VEXPCurve_var curve =
      VEXWrap(_factory, Handle(Geom2d_Curve)(static_cast<Geom2d_Curve*>(_curves[rank].Get())), _other.surface);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  // The section is followed in space, fitted by a spline within the precision, and only then
  // expressed in the axes of the plane.
  const VEXFitSource source = VEXFitSourceOf(curve, limits.GetLow().GetParam(), limits.GetHigh().GetParam(), true);
  const VEXFitted fit = VEXFitWithin(source, VEXFitKnots(5, source.breaks), precision * _factory->GetResolution(), 500);
  return VEXGuard([&] {
    const auto plane = Handle(Geom_Plane)::DownCast(VEXKernelSurface(_plane.surface));
    return VEXKernelRef(GeomAPI::To2d(VEXMakeSpline(fit), plane->Pln()).get());
  });
}

VEXIntersectionSurSur* VEXCreateIntersectionPlnSur(VEXGeoFactory* factory, VEXSoftwareConfiguration* configuration,
                                                   VEXPlane* plane, VEXSurface* surface, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXIntersectionSurSur>(factory, configuration, plane, surface), skill);
}
