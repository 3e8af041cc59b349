/*
 * Finds how to leave an edge at a parameter: the direction square to it within a supporting
 * surface, with the surface normal and the curvature that way. The constructor settles the surface
 * first; for a body it then calls At once and probes both sides to fix the sign that later calls
 * apply. Without a body the surface comes from the edge's own curve, and no side is probed.
 */
#include "VEXDepartures.h"

#include "VEXFacePosition.h"
#include "VEXLocalAnalysis.h"
#include "VEXPartTolerance.h"
#include "VEXSearch.h"

namespace {

/// The face of a body that an edge lies on.
VEXFace* FindFace(const VEXEdge* edge, const VEXBody* support) {
  VEXListPtrVEXCell faces;
  edge->GetUsers(support, faces);
  // A face that already uses the edge wins outright; the search by distance below serves an edge
  // that merely lies on the body.
  if (faces.Size() > 0)
    return static_cast<VEXFace*>(faces[1]);
  VEXMathPoint middle;
  edge->GetCentre(middle);
  support->GetAllCells(faces, 2);
  VEXFace* nearest = nullptr;
  // Starts at the edge's tolerance and shrinks with each hit, so the nearest face within it wins.
  double least = VEXToleranceOf(edge).GetResolution();
  for (VEXCell* cell : faces) {
    auto* face = static_cast<VEXFace*>(cell);
    if (const auto foot = VEXSearch(face->GetSurface()).Find(middle);
        foot.distance <= least && VEXPositionOnFace(face, foot.u, foot.v) <= 0)
      nearest = face, least = foot.distance;
  }
  if (!nearest)
    throw VEXError("The support does not carry this border");
  return nearest;
}

} // namespace

VEXDepartures::VEXDepartures(const VEXEdge* edge, const VEXBody* support) : _edge(edge) {
  if (!support) {
    const auto* on = dynamic_cast<VEXPCurve*>(edge->GetCurve()->GetReferenceCurve());
    if (!on)
      throw VEXError("Nothing tells how to leave this border");
    _surface = on->GetSurface();
    return;
  }
  _face = FindFace(edge, support);
  _surface = _face->GetSurface();
  VEXCrvParam start, end, middle;
  edge->GetParams(start, end);
  middle.SetParam(0.5, start, end);
  const VEXDeparture there = At(middle.GetParam());
  const double step = 20 * VEXToleranceOf(_face).GetResolution();
  const auto leadsInside = [&](double way) { // a small step
    const auto foot = VEXSearch(_surface).Find(there.from + there.away * way);
    return foot.distance <= step / 2 && VEXPositionOnFace(_face, foot.u, foot.v) < 0;
  };
  const bool isInside = leadsInside(step);
  // With face on both sides, or on neither, there is no single open side. The sign turns the
  // direction out of the face when the probe along it lands inside.
  _oneSide = isInside != leadsInside(-step);
  _sign = isInside ? -1 : 1;
}

VEXDeparture VEXDepartures::At(double t) const {
  const VEXEdgeCurve* curve = _edge->GetCurve();
  const VEXMathPoint point = curve->EvalPoint({t, 0, 0});
  VEXSurParam at;
  if (const VEXPCurve* on = _face ? _edge->GetPCurve(_face) : curve->GetCurveOn(_surface)) {
    on->EvalParam({t, 0, 0}, at);
  } else {
    const auto foot = VEXSearch(_surface).Find(point);
    at = _surface->CreateParam(foot.u, foot.v);
  }
  VEXMathVector du, dv, along = curve->EvalFirstDeriv({t, 0, 0});
  _surface->EvalFirstDeriv(at, du, dv);
  VEXMathVector normal = du ^ dv, away = normal ^ along;
  if (normal.Norm() < 1e-15 || away.Norm() < 1e-15 * along.Norm())
    throw VEXError("The support has no tangent plane along this border");
  normal.Normalize();
  away.Normalize();
  away *= _sign;
  // Solves away = stepU * du + stepV * dv by dot products with du and dv. For du = (2, 0, 0), dv =
  // (0, 1, 0), away = (1, 0, 0) the area is 4 and the steps are 0.5 and 0.
  const double uu = du * du, uv = du * dv, vv = dv * dv, area = uu * vv - uv * uv;
  const double stepU = ((away * du) * vv - (away * dv) * uv) / area,
               stepV = ((away * dv) * uu - (away * du) * uv) / area;
  return {point, away, normal, VEXLocalAnalysis2D(_surface, at).GetNormalCurvature(stepU, stepV)};
}
