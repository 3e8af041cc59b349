/*
 * Pairs up the borders of two edges on their faces and decides whether such a pair runs together.
 * Building a pair finds the curve of each edge on its face and adds limits, surfaces and
 * tolerance. The decision starts with points along the edges, which can already settle it either
 * way. Only if they don't is a merged curve built, its length and widest gap checked, and the
 * curve removed again.
 */
#include "VEXKyPairOfBorders.h"

#include "VEXEdgeCurveQuality.h"
#include "VEXKyEdgePoints.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"
#include "VEXScopeExit.h"

VEXPCurve* VEXKyGetCurveOnFace(VEXEdge* edge, VEXFace* face, const VEXCurve* other) {
  if (!edge || !face || !edge->GetCurve())
    return nullptr;
  const short side = edge->GetSide(face);
  if (side == 0)
    return edge->GetCurve()->GetCurveOn(face->GetSurface());
  VEXPCurve* curve = edge->GetPCurve(face, side);
  // The two curves of a seam are on opposite sides: if side 1 gives the other curve, side -1 gives
  // the one wanted.
  return curve && curve == other ? edge->GetPCurve(face, static_cast<short>(-side)) : curve;
}

std::unique_ptr<VEXKyPairOfCurves> VEXKyCreatePairOfBorders(VEXEdge* edge1, VEXFace* face1, VEXEdge* edge2,
                                                            VEXFace* face2, double tolerance) {
  VEXCurve* curve1 = VEXKyGetCurveOnFace(edge1, face1);
  // Passing the first curve lets an edge be paired with itself along a seam.
  VEXCurve* curve2 = curve1 ? VEXKyGetCurveOnFace(edge2, face2, curve1) : nullptr;
  if (!curve2)
    return nullptr;
  auto pair = std::make_unique<VEXKyPairOfCurves>(curve1, curve2);
  VEXCrvParam start, end;
  // When no limits are found, those that the pair has of its own stay.
  if (GetLimitsOfEdge(edge1, curve1, start, end)) {
    pair->SetStartLimitCurve1(start);
    pair->SetEndLimitCurve1(end);
  }
  if (GetLimitsOfEdge(edge2, curve2, start, end)) {
    pair->SetStartLimitCurve2(start);
    pair->SetEndLimitCurve2(end);
  }
  pair->SetSurface1(face1->GetSurface());
  pair->SetSurface2(face2->GetSurface());
  if (tolerance >= 0)
    pair->SetNeighborsTolerance(tolerance);
  pair->SetEdgeAndFace1(edge1, face1);
  pair->SetEdgeAndFace2(edge2, face2);
  return pair;
}

namespace {

constexpr double leastShare = 0.05; // of the shorter edge

/// Of the common part, as it runs on one of the curves.
double GetRoughLength(const VEXEdgeCurve* common, const VEXCurve* member) {
  constexpr int steps = 20;
  VEXCrvLimits limits;
  common->GetLimits(limits);
  double length = 0;
  VEXMathPoint last;
  for (int i = 0; i <= steps; ++i) {
    VEXCrvParam at;
    at.SetParam(double(i) / steps, limits);
    common->GetParamOn(member, at, at);
    const VEXMathPoint point = member->EvalPoint(at);
    length += i ? point.DistanceTo(last) : 0;
    last = point;
  }
  return length;
}

bool IsLongEnough(const VEXKyPairOfCurves& pair, double least, VEXSoftwareConfiguration* configuration) {
  VEXEdgeCurve* common = nullptr;
  pair.GetMergedCurve(common);
  double length = GetRoughLength(common, pair.GetCurve1());
  // From this level on the common part must be long enough on both curves, not just on the first.
  if (configuration && VEXKyGetLevel(configuration, ModifSurfConnectionLength) >= 1)
    length = std::min(length, GetRoughLength(common, pair.GetCurve2()));
  return least <= length;
}

} // namespace

bool VEXKyRunTogether(VEXKyPairOfCurves& pair, VEXSoftwareConfiguration* configuration) {
  VEXEdge *edge1 = nullptr, *edge2 = nullptr;
  double tolerance = 0;
  pair.GetEdge1(edge1);
  pair.GetEdge2(edge2);
  pair.GetNeighborsTolerance(tolerance);
  const VEXKyEdgePoints &along1 = VEXKyEdgePoints::Of(edge1), &along2 = VEXKyEdgePoints::Of(edge2);
  const double shorter = std::min(along1.GetLength(), along2.GetLength());
  // For edges of 100 and 10, at least 0.5 must lie beside the other.
  if (along1.GetMostBeside(along2, tolerance) < leastShare * shorter || shorter < edge1->GetHome()->GetResolution())
    return false; // most pairs only touch at a corner; at a pole nothing runs along
  // Likeness of the points settles it only for edges that are long against the tolerance: with
  // 0.1, longer than 1. Shorter ones go on to the merged curve.
  if (shorter > 10 * tolerance && along1.IsAlike(along2, tolerance))
    return true;
  if (!pair.UpdateMergedCurve(2))
    return false;
  const VEXScopeExit tidyUp([&pair] { pair.RemoveMergedCurve(); });
  VEXEdgeCurve* common = nullptr;
  VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
  pair.GetMergedCurve(common);
  pair.GetVerticesPointsOnEdgeCurve(start, end);
  if (!IsLongEnough(pair, leastShare * shorter, configuration))
    return false;
  const VEXEdgeCurveQuality quality(common->GetContainer(), common, start, end, pair.GetCurve1(), pair.GetCurve2());
  // The tiny surplus lets a gap equal to the tolerance pass in spite of rounding.
  return quality.ComputeMaxGap() <= tolerance * (1 + 1e-9);
}
