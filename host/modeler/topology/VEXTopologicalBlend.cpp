/*
 * Builds a strip surface that leaves a support along the first edge of a border, either straight
 * in the tangent plane or bent with the support's normal curvature. Departures answers, for a
 * parameter of the edge, where the strip starts and which way it goes; Run combines that with the
 * width law into a point function, has a surface fitted to it and wraps the surface as a skin.
 * Which way is away gets settled once, at the middle of the edge, and holds for its whole length.
 * Unusable input and a poor fit end in a VEXError.
 */
#include "VEXTopologicalBlend.h"

#include "VEXFacePosition.h"
#include "VEXKernelBridge.h"
#include "VEXLocalAnalysis.h"
#include "VEXPartTolerance.h"
#include "VEXPointSurface.h"
#include "VEXSearch.h"
#include "VEXTopCreation.h"

namespace {

/// How the strip leaves the support at a parameter of its edge.
struct Departure {
  VEXMathPoint from;
  VEXMathVector away, normal; // unit vectors
  double curvature;           // towards the normal
};

// Keeps plain pointers, so the edge and the face must outlive it.
class Departures {
public:
  Departures(const VEXEdge* edge, const VEXFace* face, int side) : _edge(edge), _face(face) {
    VEXCrvParam start, end, middle;
    edge->GetParams(start, end);
    middle.SetParam(0.5, start, end);
    // Away from the face: a small step that way leads out of it.
    const Departure there = At(middle.GetParam());
    // The foot must lie within half the step: where the surface ends at the edge, it stays behind
    // at about a whole step, and the probe does not count as inside.
    const double step = 20 * VEXToleranceOf(face).GetResolution();
    const auto foot = VEXSearch(face->GetSurface()).Find(there.from + there.away * step);
    const bool leadsInside = foot.distance <= step / 2 && VEXPositionOnFace(face, foot.u, foot.v) < 0;
    // A positive side heads out of the face, any other into it, so a probe that landed inside
    // turns the sign only for a positive side.
    _sign = leadsInside == (side > 0) ? -1 : 1;
  }

  Departure At(double t) const {
    const VEXEdgeCurve* curve = _edge->GetCurve();
    const VEXMathPoint point = curve->EvalPoint({t, 0, 0});
    VEXSurface* surface = _face->GetSurface();
    VEXSurParam at;
    if (const VEXPCurve* on = _edge->GetPCurve(_face)) {
      on->EvalParam({t, 0, 0}, at);
    } else {
      const auto foot = VEXSearch(surface).Find(point);
      at = surface->CreateParam(foot.u, foot.v);
    }
    VEXMathVector du, dv, along = curve->EvalFirstDeriv({t, 0, 0});
    surface->EvalFirstDeriv(at, du, dv);
    VEXMathVector normal = du ^ dv, away = normal ^ along;
    // Guards the normalizing below and the division by area, which is the squared length of the
    // unscaled normal.
    if (normal.Norm() < 1e-15 || away.Norm() < 1e-15 * along.Norm())
      throw VEXError("The support has no tangent plane along this border");
    normal.Normalize();
    away.Normalize();
    away *= _sign;
    // Solves away = stepU * du + stepV * dv. With du = (2, 0, 0), dv = (0, 1, 0) and away = (1, 0,
    // 0), area is 4, stepU 0.5 and stepV 0.
    const double uu = du * du, uv = du * dv, vv = dv * dv, area = uu * vv - uv * uv;
    const double stepU = ((away * du) * vv - (away * dv) * uv) / area, stepV = ((away * dv) * uu - (away * du) * uv) / area;
    return {point, away, normal, VEXLocalAnalysis2D(surface, at).GetNormalCurvature(stepU, stepV)};
  }

private:
  const VEXEdge* _edge;
  const VEXFace* _face;
  // The constructor calls At before the side is known, so this has to start as 1.
  double _sign = 1;
};

/// The face of a body that an edge lies on.
VEXFace* FindFace(const VEXEdge* edge, const VEXBody* support) {
  VEXListPtrVEXCell faces;
  // A face that uses the edge itself is preferred; the search by distance serves borders that
  // merely lie on the support.
  edge->GetUsers(support, faces);
  if (faces.Size() > 0)
    return static_cast<VEXFace*>(faces[1]);
  VEXMathPoint middle;
  edge->GetCentre(middle);
  support->GetAllCells(faces, 2);
  VEXFace* nearest = nullptr;
  // Starts as the greatest distance allowed and shrinks with each face found.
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

int VEXTopologicalBlend::Run() {
  _made = {};
  SetResult(nullptr);
  VEXListPtrVEXCell edges;
  _border->GetAllCells(edges, 1);
  if (edges.Size() == 0 || !_width)
    throw VEXError("A strip needs a border to leave from and a width");
  auto* edge = static_cast<VEXEdge*>(edges[1]);
  const Departures departures(edge, FindFace(edge, _support), _side);
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  const auto [low, high] = std::minmax({start.GetParam(), end.GetParam()});
  // Follows an arc whose length is the width, so bending does not shorten the strip. With bend 0.5
  // and way 2 the angle is 1: about 1.68 along away and 0.92 along the normal.
  const auto points = [&, low = low, high = high](double t, double ratio) {
    const Departure leave = departures.At(t);
    const double way = ratio * _width->Eval((t - low) / (high - low)), bend = _continuity > 1 ? leave.curvature : 0;
    // Also catches a bend of zero, by which the arc formula would divide.
    if (std::abs(bend * way) < 1e-9)
      return VEXToKernel(leave.from + leave.away * way);
    return VEXToKernel(leave.from + leave.away * (std::sin(bend * way) / bend) +
                       leave.normal * ((1 - std::cos(bend * way)) / bend));
  };
  VEXPointSurface::Range along{low, high};
  const Handle(Adaptor3d_Curve) curve = VEXAdaptor(edge->GetCurve());
  // A parameter may enter more than once: a corner of the curve turns up in all three lists, with
  // 0, 0 and 1.
  for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}, {GeomAbs_C3, 2}}) {
    TColStd_Array1OfReal bounds(1, curve->NbIntervals(shape) + 1);
    curve->Intervals(bounds, shape);
    for (const double t : bounds)
      along.breaks.push_back({t, std::max(0, continuity - 1)}); // its normals run one derivative less
  }
  const double tolerance = GetFactory()->GetResolution();
  // Without bending, the points run straight in the ratio, hence the lower value across. The fit
  // is given a hundredth of the tolerance but accepted up to all of it.
  const VEXFittedSurface strip = VEXFitSurface(new VEXPointSurface(points, along, {0, 1}), 5, _continuity > 1 ? 5 : 1,
                                               tolerance / 100, 100, 8);
  if (strip.deviation > tolerance)
    throw VEXError("The strip cannot be made exactly enough");
  const VEXSurface_var surface = VEXWrap(GetFactory(), Handle(Geom_Surface)(strip.surface));
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXTopSkin skin(GetFactory(), nullptr, surface, limits);
  skin.Run();
  SetResult(skin.GetResult());
  VEXListPtrVEXCell made;
  Result()->GetAllCells(made, 2);
  _made.Note(VEXHDKJournal::Creation, edge, made[1]);
  _made.NoteBorders({made[1]});
  return 0;
}

VEXTopologicalBlend* VEXCreateTopologicalBlend(VEXGeoFactory* factory, VEXTopData* data, VEXBody* border, VEXBody* support) {
  return new VEXTopologicalBlend(factory, data, border, support);
}
