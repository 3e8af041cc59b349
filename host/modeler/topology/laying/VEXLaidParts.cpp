#include "VEXLaidParts.h"

#include <BRep_Tool.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom_Plane.hxx>
#include <TopoDS.hxx>

#include <algorithm>

#include "VEXFaceStretches.h"
#include "VEXKernelBridge.h"
#include "VEXPartsWhere.h"
#include "VEXProjectedCurve.h"
#include "VEXSearch.h"
#include "VEXSplineExtension.h"

namespace {

using LaidRange = std::pair<double, double>;

struct LaidStretch {
  LaidRange range;
  VEXLaidPart::Support on;
};

/// An edge with the curve that it has in space.
struct Way {
  explicit Way(const VEXEdge* edge) : edge(edge), shape(TopoDS::Edge(VEXShape(edge))) {
    curve = BRep_Tool::Curve(shape, low, high);
  }
  VEXMathPoint At(double t) const { return VEXFromKernel(curve->Value(t)); }
  double Between(double from, double to) const { // of a short part
    const VEXMathPoint middle = At((from + to) / 2);
    return At(from).DistanceTo(middle) + middle.DistanceTo(At(to));
  }
  const VEXEdge* edge;
  TopoDS_Edge shape;
  double low = 0, high = 0;
  Handle(Geom_Curve) curve;
};

/// Where feet are searched: round the face, so that the way over a border is followed. The seam of a closed surface
/// comes to lie opposite.
VEXNearestOnSurface::Limits LimitsRound(const VEXFace* face) {
  VEXNearestOnSurface::Limits all = VEXSearch(face->GetSurface()).GetLimits();
  if (face->IsInfinite())
    return all;
  VEXSurLimits box;
  face->GetLimits(box);
  const VEXNearestOnSurface::Limits own = VEXRange(box);
  const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
  const auto widen = [](double& low, double& high, double from, double to, bool isPeriodic) {
    const double period = high - low, middle = (from + to) / 2, width = to - from;
    if (isPeriodic)
      low = middle - period / 2, high = middle + period / 2;
    else
      low = std::max(low, from - width), high = std::min(high, to + width);
  };
  widen(all.uLow, all.uHigh, own.uLow, own.uHigh, surface->IsUPeriodic());
  widen(all.vLow, all.vHigh, own.vLow, own.vHigh, surface->IsVPeriodic());
  return all;
}

/// The way in the parameters of a surface: several curves where it passes a seam or a pole, or has no foot for a while.
std::vector<std::pair<LaidRange, Handle(Geom2d_Curve)>> FindCurvesOn(const Way& way, const VEXFace* face,
                                                                     double tolerance) {
  const LaidRange whole{way.low, way.high};
  if (const VEXPCurve* own = way.edge->GetCurve()->GetCurveOn(face->GetSurface()))
    return {{whole, VEXKernelCurve2d(own)}};
  const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
  double low, high;
  if (surface->IsKind(STANDARD_TYPE(Geom_Plane)))
    return {{whole, BRep_Tool::CurveOnPlane(way.shape, surface, TopLoc_Location(), low, high)}};
  const double exact = std::min(1e-5, tolerance / 100); // in a small part too, no deviation counts as a gap
  const Handle(Adaptor3d_Curve) curve =
      VEXAdaptor(way.edge->GetCurve(), VEXCrvLimits({way.low, 0, 0}, {way.high, 0, 0}));
  const auto project = [&](double reach) {
    std::vector<std::pair<LaidRange, Handle(Geom2d_Curve)>> curves;
    for (const VEXProjectedCurve& part :
         VEXProjectAcross(curve, VEXSearch(face->GetSurface()), LimitsRound(face), exact, false, reach))
      curves.push_back({{part.curve->FirstParameter(), part.curve->LastParameter()}, part.curve});
    return curves;
  };
  const auto measure = [&](const std::vector<std::pair<LaidRange, Handle(Geom2d_Curve)>>& curves) {
    constexpr int steps = 16;
    double length = 0;
    for (const auto& [range, on] : curves)
      for (int i = 0; i < steps; ++i)
        length += way.At(range.first + (range.second - range.first) * i / steps)
                      .DistanceTo(way.At(range.first + (range.second - range.first) * (i + 1) / steps));
    return length;
  };
  auto curves = project(exact);
  const double found = measure(curves), all = measure({{whole, {}}}), most = 100 * tolerance;
  if (all - found <= most)
    return curves;
  // Perhaps it runs along the rim of the surface, right beside it.
  auto more = project(tolerance);
  return measure(more) > found + most ? more : curves;
}

/// Where the way is near enough to a curve on a surface. What it only pierces gives short parts, which don't count.
std::vector<LaidRange> FindNearParts(const Way& way, const LaidRange& whole, const Handle(Geom2d_Curve) & on,
                                     const Handle(Geom_Surface) & surface, double tolerance) {
  const auto isNear = [&](double t) {
    const gp_Pnt2d foot = on->Value(t);
    return way.curve->Value(t).Distance(surface->Value(foot.X(), foot.Y())) <= tolerance;
  };
  std::vector<LaidRange> parts = VEXPartsWhere(isNear, whole.first, whole.second);
  std::erase_if(parts, [&](const LaidRange& part) {
    return part != whole && way.Between(part.first, part.second) < 100 * tolerance;
  });
  return parts;
}

void FindStretches(const Way& way, VEXFace* face, double tolerance, std::vector<LaidStretch>& found) {
  const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
  const bool isOn = way.edge->GetCurve()->GetCurveOn(face->GetSurface()); // however far its curve in space strays
  for (const auto& [whole, curve] : FindCurvesOn(way, face, tolerance))
    for (const auto& [low, high] :
         isOn ? std::vector<LaidRange>{whole} : FindNearParts(way, whole, curve, surface, tolerance))
      for (const LaidRange& range : VEXFindStretches(curve, low, high, face))
        found.push_back({range, {face, curve}});
}

/// The bounds of all stretches, once each; those next to an end of the way are that end.
std::vector<double> FindBounds(const Way& way, const std::vector<LaidStretch>& stretches, double near) {
  std::vector<double> all;
  for (const LaidStretch& stretch : stretches)
    for (const double t : {stretch.range.first, stretch.range.second})
      if (way.Between(way.low, t) > near && way.Between(t, way.high) > near)
        all.push_back(t);
  std::sort(all.begin(), all.end());
  std::vector<double> bounds = {way.low};
  for (const double t : all)
    if (bounds.size() == 1 || way.Between(bounds.back(), t) > near)
      bounds.push_back(t);
  bounds.push_back(way.high);
  return bounds;
}

/// The end arcs of a curve run on to where its part ends.
void Reach(Handle(Geom2d_Curve) & curve, double low, double high) {
  const auto spline = Handle(Geom2d_BSplineCurve)::DownCast(curve);
  if (!spline || spline->IsPeriodic() || (low >= spline->FirstParameter() && high <= spline->LastParameter()))
    return;
  VEXSpline longer = VEXReadSpline(spline);
  VEXExtend(longer, low, high);
  curve = VEXMakeSpline2d(longer);
}

} // namespace

std::vector<VEXLaidPart> VEXFindLaidParts(const VEXEdge* edge, const std::vector<VEXFace*>& faces, double tolerance) {
  const Way way(edge);
  VEXMathBox box;
  edge->GetBoundingBox(box);
  std::vector<LaidStretch> stretches;
  for (VEXFace* face : faces) {
    VEXMathBox other;
    face->GetBoundingBox(other);
    if (face->IsInfinite() || box.IsIntersecting(other, tolerance))
      FindStretches(way, face, tolerance, stretches);
  }
  // Over a bent border the faces leave a gap to a way that lies above them, or overlap.
  const std::vector<double> bounds = FindBounds(way, stretches, 2 * tolerance);
  std::vector<VEXLaidPart> parts;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    const double middle = (bounds[i] + bounds[i + 1]) / 2;
    VEXLaidPart part{bounds[i], bounds[i + 1], {}};
    for (const LaidStretch& stretch : stretches)
      if (middle > stretch.range.first && middle < stretch.range.second)
        part.on.push_back(stretch.on);
    if (part.on.empty())
      continue;
    if (!parts.empty() && parts.back().high == part.low && parts.back().on == part.on)
      parts.back().high = part.high;
    else
      parts.push_back(std::move(part));
  }
  for (VEXLaidPart& part : parts)
    for (VEXLaidPart::Support& support : part.on)
      Reach(support.curve, part.low, part.high);
  return parts;
}
