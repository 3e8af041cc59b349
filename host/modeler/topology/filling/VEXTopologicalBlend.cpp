/*
 * Lets a strip grow out of a support along an edge, in straight lines or in arcs that take over
 * its curvature. Run turns what VEXDepartures tells at each place of the edge into points over the
 * edge parameter and the share of the width, and fits a surface to them. The width law has to be
 * set before; without it, without an edge or with too poor a fit, Run throws.
 */
#include "VEXTopologicalBlend.h"

#include "VEXDepartures.h"
#include "VEXEdgeParts.h"
#include "VEXKernelBridge.h"
#include "VEXPointSurface.h"
#include "VEXWholeSkin.h"

int VEXTopologicalBlend::Run() {
  _made = {};
  SetResult(nullptr);
  VEXListPtrVEXCell edges;
  _border->GetAllCells(edges, 1);
  if (edges.Size() == 0 || !_width)
    throw VEXError("A strip needs a border to leave from and a width");
  auto* edge = static_cast<VEXEdge*>(edges[1]);
  VEXDepartures departures(edge, _support);
  if (_side < 0)
    departures.Turn();
  const auto [low, high] = VEXRangeOf(edge);
  const auto curvatureAt = [&, low = low, high = high](double along) {
    return _continuity > 1 ? std::abs(departures.At(low + along * (high - low)).curvature) : 0;
  };
  const auto runsIntoTip = [](double veryNear, double near, double far) { // else it only turns over on the way
    return veryNear > 5 * near && near > far;
  };
  // Curvature that grows like 1 / distance gives 1000, 100 and 10 at these places, and 1000 > 5 *
  // 100 marks a tip.
  const bool isTip[] = {runsIntoTip(curvatureAt(0.001), curvatureAt(0.01), curvatureAt(0.1)),
                        runsIntoTip(curvatureAt(0.999), curvatureAt(0.99), curvatureAt(0.9))};
  const auto fade = [&](double along) { // towards a tip the support bends endlessly, and the strip would roll up
    // Full curvature is reached a fifth of the edge away from a tip; at a tenth x is 0.5 and half
    // of it is left.
    const double x = std::min({1.0, isTip[0] ? 5 * along : 1, isTip[1] ? 5 * (1 - along) : 1});
    return std::pow(x, 3) * (10 - 15 * x + 6 * x * x);
  };
  const auto points = [&, low = low, high = high](double t, double ratio) {
    const VEXDeparture leave = departures.At(t);
    const double along = (t - low) / (high - low), way = ratio * _width->Eval(along),
                 bend = _continuity > 1 ? leave.curvature * fade(along) : 0;
    // The arc below divides by bend, so a nearly straight way is taken as a line.
    if (std::abs(bend * way) < 1e-9)
      return VEXToKernel(leave.from + leave.away * way);
    // The arc is as long as the width: a bend of 1 over a way of pi / 2 ends 1 away and 1 along
    // the normal.
    return VEXToKernel(leave.from + leave.away * (std::sin(bend * way) / bend) +
                       leave.normal * ((1 - std::cos(bend * way)) / bend));
  };
  VEXPointSurface::Range along{low, high};
  const Handle(Adaptor3d_Curve) curve = VEXAdaptor(edge->GetCurve());
  for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}, {GeomAbs_C3, 2}}) {
    TColStd_Array1OfReal bounds(1, curve->NbIntervals(shape) + 1);
    curve->Intervals(bounds, shape);
    for (const double t : bounds)
      along.breaks.push_back({t, std::max(0, continuity - 1)}); // its normals run one derivative less
  }
  const double tolerance = GetFactory()->GetResolution();
  // Degree 1 is enough across a straight strip. The fit aims at a hundredth of the tolerance that
  // is accepted below.
  const VEXFittedSurface strip =
      VEXFitSurface(new VEXPointSurface(points, along, {0, 1}), 5, _continuity > 1 ? 5 : 1, tolerance / 100, 100, 8);
  if (strip.deviation > tolerance)
    throw VEXError("The strip cannot be made exactly enough");
  SetResult(VEXMakeWholeSkin(GetFactory(), strip.surface));
  VEXNoteSpannedFace(_made, {edge}, Result());
  return 0;
}

VEXTopologicalBlend* VEXCreateTopologicalBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* border,
                                               VEXBody* support) {
  return new VEXTopologicalBlend(factory, data, border, support);
}
