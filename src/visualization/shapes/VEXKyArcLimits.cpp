/*
 * Finds the points where the arcs of a curve begin and end, by evaluating it at its knots and
 * keeping those within the shown limits. The wire version does this for each edge that has a
 * curve, within the parameters of the edge, so a vertex shared by two edges can appear twice.
 */
#include "VEXKyArcLimits.h"

#include <algorithm>

std::vector<double> VEXKyGetArcEnds(const VEXCurve& curve, const VEXCrvLimits& shown) {
  if (const VEXKnotVector* knots = curve.GetKnotVector())
    return knots->GetKnots();
  // Limits may run backwards: 5 and 2 give 2 and 5.
  const auto [low, high] = std::minmax({shown.GetLow().GetParam(), shown.GetHigh().GetParam()});
  return {low, high};
}

std::vector<VEXMathPoint> VEXKyFindArcLimits(const VEXCurve& curve, const VEXCrvLimits& shown) {
  std::vector<VEXMathPoint> points;
  if (shown.GetStatus() != 0)
    return points;
  // Parameters that the curve makes lie exactly on the knots beside them.
  const VEXCrvLimits placed(curve.CreateParam(shown.GetLow().GetParam()),
                            curve.CreateParam(shown.GetHigh().GetParam()));
  // With knots 0, 1, 2 and 3 and limits 0.5 to 2.5, the points at 1 and 2 remain.
  for (const double end : VEXKyGetArcEnds(curve, placed))
    if (const VEXCrvParam at = curve.CreateParam(end); placed.IsContaining(at))
      points.push_back(curve.EvalPoint(at));
  return points;
}

std::vector<VEXMathPoint> VEXKyFindArcLimits(const VEXWire& wire) {
  std::vector<VEXMathPoint> points;
  for (VEXCell* cell : wire.Collect(1)) {
    const auto& edge = static_cast<const VEXEdge&>(*cell);
    const VEXCurve* curve = edge.GetCurve();
    if (!curve)
      continue;
    VEXCrvParam start, end;
    edge.GetParams(start, end);
    const std::vector<VEXMathPoint> ofEdge = VEXKyFindArcLimits(*curve, {start, end});
    points.insert(points.end(), ofEdge.begin(), ofEdge.end());
  }
  return points;
}
