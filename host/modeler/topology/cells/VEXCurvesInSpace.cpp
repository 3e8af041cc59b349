/*
 * Finds or makes the curve in space that matches a range of a curve on a surface, and keeps it
 * with that curve for later edges. Find looks for a kept run that covers the range and otherwise
 * calls Make, which takes an exact spline, a fitted one or the kernel's own curve, depending on
 * the surface and curve. All access to the kept runs goes through Of, which drops them once the
 * curve has changed.
 */
#include "VEXCurvesInSpace.h"

#include <BRepLib.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_Line.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <TopoDS_Edge.hxx>

#include <algorithm>
#include <functional>

#include "VEXExactSpline.h"
#include "VEXKernel.h"
#include "VEXSplineApproximation.h"

namespace {

using Run = VEXCurvesInSpace::Run;

constexpr double precision = 1e-5;

Run MakeByKernel(const Handle(Geom2d_Curve) & curve, const Handle(Geom_Surface) & surface, double low, double high) {
  BRep_Builder builder;
  TopoDS_Edge edge;
  builder.MakeEdge(edge);
  // The edge gets its curve on the surface and its range first, as BuildCurve3d derives the curve
  // in space from these.
  builder.UpdateEdge(edge, curve, surface, TopLoc_Location(), 1e-7);
  builder.Range(edge, low, high);
  if (!BRepLib::BuildCurve3d(edge, precision))
    throw VEXError("The curve of an edge could not follow its surface");
  double first, last;
  const Handle(Geom_Curve) made = BRep_Tool::Curve(edge, first, last);
  return {made, low, high, BRep_Tool::Tolerance(edge)};
}

/// Within each arc as well: at its ends and in its middle a curve is nearer to the surface than where it crosses a knot
/// of that.
double FindDeviation(const Handle(Geom_BSplineCurve) & made, const std::function<gp_Pnt(double)>& pointAt) {
  const GeomAdaptor_Curve curve(made); // it keeps the arc that it met last
  double most = 0;
  for (int i = 1; i < made->NbKnots(); ++i)
    for (const double ratio : {0.25, 0.75}) {
      // Knots 0, 1 and 3 give the places 0.25, 0.75, 1.5 and 2.5. If the largest distance there is
      // 2e-5, the result is 3e-5.
      const double t = made->Knot(i) + (made->Knot(i + 1) - made->Knot(i)) * ratio;
      most = std::max(most, pointAt(t).Distance(curve.Value(t)));
    }
  return 1.5 * most; // somewhere beside these places
}

/// On splines by hand: the kernel would need a hundred times as long where there are many poles.
Run Make(const VEXPCurve* on, double low, double high) {
  const Handle(Geom2d_Curve) curve = VEXKernelCurve2d(on);
  const Handle(Geom_Surface) surface = VEXKernelSurface(on->GetSurface());
  if (!surface->IsKind(STANDARD_TYPE(Geom_BSplineSurface)))
    return MakeByKernel(curve, surface, low, high);
  // A null result means that there is no exact spline for this line, and the fit below takes over.
  if (curve->IsKind(STANDARD_TYPE(Geom2d_Line)))
    if (const Handle(Geom_Curve) exact = VEXExactSpline(curve, low, high, surface); !exact.IsNull())
      return {exact, low, high, 1e-7};
  const GeomAdaptor_Surface place(surface); // it keeps the patch that it met last
  const auto pointAt = [&](double t) {
    const gp_Pnt2d at = curve->Value(t);
    return place.Value(at.X(), at.Y());
  };
  VEXFitSource source = VEXFitSourceOf(Handle(Adaptor2d_Curve2d)(new Geom2dAdaptor_Curve(curve, low, high)), nullptr);
  // The source describes the curve in the two parameters of the surface; with dimension, eval and
  // distance replaced, the same breaks serve a fit in space.
  source.dimension = 3;
  source.eval = [&](double t, int) {
    const gp_Pnt point = pointAt(t);
    return std::vector{point.X(), point.Y(), point.Z()};
  };
  source.distance = [&](double t, const std::vector<double>& fitted) {
    return pointAt(t).Distance(gp_Pnt(fitted[0], fitted[1], fitted[2]));
  };
  const std::vector<VEXFitBreak>& breaks = source.breaks;
  // Few breaks would give too few points to pass through, so each span is divided: breaks at 0 and
  // 1 give nine points, 0, 0.125 and so on to 1. The last point of a span takes the value of the
  // break itself, free of rounding.
  const int parts = breaks.size() > 8 ? 1 : 8;
  std::vector<double> at = {low};
  for (std::size_t i = 1; i < breaks.size(); ++i)
    for (int k = 1; k <= parts; ++k)
      at.push_back(k == parts ? breaks[i].at : breaks[i - 1].at + (breaks[i].at - breaks[i - 1].at) * k / parts);
  const Handle(Geom_BSplineCurve) made = VEXMakeSpline(VEXPassThrough(source, at, precision));
  return {Handle(Geom_Curve)(made), low, high, std::max(precision, FindDeviation(made, pointAt))};
}

} // namespace

VEXCurvesInSpace& VEXCurvesInSpace::Of(const VEXPCurve* on) {
  auto& kept = on->VEXGeometry::Keep<VEXCurvesInSpace>();
  // A changed count means that the kept curves may no longer follow the surface.
  if (kept._seen != on->GetChangeCount())
    kept._runs.clear();
  kept._seen = on->GetChangeCount();
  return kept;
}

Run VEXCurvesInSpace::Find(const VEXPCurve* on, double low, double high) {
  // A run from 0 to 10 serves 2 to 5, but 2 to 12 needs a new one. The run returned may reach
  // beyond the range asked for.
  const double near = 1e-9 * (high - low);
  for (const Run& run : Of(on)._runs)
    if (run.low <= low + near && run.high >= high - near)
      return run;
  return Of(on)._runs.emplace_back(Make(on, low, high));
}

void VEXCurvesInSpace::Keep(const VEXPCurve* on, const Run& given) {
  std::vector<Run>& runs = Of(on)._runs;
  // Handles are compared, so only the very same curve object is widened: 0 to 4 and 3 to 7 become
  // 0 to 7, with the larger distance.
  const auto known = std::find_if(runs.begin(), runs.end(), [&](const Run& run) { return run.curve == given.curve; });
  if (known == runs.end()) {
    runs.push_back(given);
    return;
  }
  known->low = std::min(known->low, given.low);
  known->high = std::max(known->high, given.high);
  known->distance = std::max(known->distance, given.distance);
}

// The curves in space are shared, not duplicated, so both curves must have the same parameters and
// the same place in space.
void VEXCurvesInSpace::Copy(const VEXPCurve* from, const VEXPCurve* to) { Of(to)._runs = Of(from)._runs; }
