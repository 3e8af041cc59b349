/*
 * Finds the position on a picked face, edge, vertex or bare geometry. For faces and edges the bits
 * of option 0 choose between projecting and snapping, and the order of the tests decides when
 * several are set. A success stores the picked cell or geometry with its positions, often with a
 * new point in the factory, and answers 0. Failures go through HasNoSolution, which clears the
 * result, except that HitFace's own codes are passed on as they are.
 */
#include <algorithm>
#include <limits>
#include <memory>

#include "VEXKyAutoDetectionOper.h"
#include "VEXKyMouseHit.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"

namespace {

unsigned Option(const unsigned* options, int i) { return options ? options[i] : 0; }

/// The nearest of some points; the first of equal ones. -1 when there is none.
int FindNearest(const VEXMathPoint& from, const std::vector<VEXMathPoint>& points) {
  int nearest = -1;
  from.DistanceTo(points.data(), static_cast<int>(points.size()), nearest);
  return nearest;
}

/// Collected once for all moves over an element that stays as it is.
struct ControlPoints : std::vector<VEXMathPoint> {};
const ControlPoints& ControlPointsOf(VEXGeometry* geometry) {
  return geometry->Derive<ControlPoints>([geometry] {
    VEXSurParam* params = nullptr;
    // Both the grid and the array of parameters are released here; only the copied points are
    // kept. Without a grid the list is empty, which the snaps answer with no solution.
    const std::unique_ptr<VEXMathGridOfPoints> grid(GetControlPoints(geometry, params));
    const std::unique_ptr<VEXSurParam[]> released(params);
    auto points = std::make_shared<ControlPoints>();
    for (int i = 0; grid && i < grid->GetNbRows(); ++i)
      for (int j = 0; j < grid->GetNbColumns(); ++j)
        points->push_back((*grid)(i, j));
    return points;
  });
}

} // namespace

void VEXKyAutoDetectionOper::SetRemote(VEXBody* body, unsigned mode, const VEXMathPoint& input,
                                       const VEXMathPoint& onElement) {
  _remoteBody = body;
  _remoteMode = mode;
  _inputPosition = input;
  _elementPosition = onElement;
}

// On a face

int VEXKyAutoDetectionOper::GetPositionOnFace(VEXBody* body, VEXFace* face, const VEXMathLine& mouse,
                                              const VEXMathPoint& picked, const unsigned* options) {
  VEXSurface* surface = face ? face->GetSurface() : nullptr;
  if (!surface)
    return HasNoSolution();
  const unsigned mode = Option(options, 0);
  _isExtended = Option(options, 4) != 0;
  Hit hit;
  // With the extended option the surface itself is hit, also beyond the borders; otherwise the
  // line has to stop at this very face.
  if (_isExtended && !HitSurface(surface, mouse, picked, hit))
    return HasNoSolution();
  if (const int missed = _isExtended ? 0 : HitFace(body, face, mouse, picked, hit.param))
    return missed;
  const VEXMathPoint at = surface->EvalPoint(hit.param);
  // Set before the snaps, which may add an edge or a vertex to it. If they fail, HasNoSolution
  // clears it again.
  _remote.face = face;
  if (mode & 1) {
    if (_factory)
      SetOTFPoint(_factory->CreatePointOnSurface(surface, hit.param));
    // On a hit, input and element position are the same point. When the mouse misses the surface,
    // the picked point is the input and its projection the position on the element.
    SetRemote(body, 1, hit.isProjected ? picked : at, at);
    return 0;
  }
  // An infinite face answers to bit 1 only.
  if (face->IsInfinite())
    return HasNoSolution();
  // The first bit in this order wins: with 6, that is 2 and 4, the border is taken and not the
  // corner.
  return mode & 4    ? SnapOnBorder(body, face, at, picked)
         : mode & 2  ? SnapOnCorner(body, face, at, picked)
         : mode & 8  ? SnapOnControlPoint(body, face, mouse, picked)
         : mode & 16 ? SnapOnPatchBorder(body, face, hit.param)
                     : HasNoSolution();
}

/// Without a factory any face of the body stops the line, with one only this.
int VEXKyAutoDetectionOper::HitFace(VEXBody* body, VEXFace* face, const VEXMathLine& mouse, const VEXMathPoint& picked,
                                    VEXSurParam& param) const {
  constexpr int isGone = 100, isMissed = 200;
  if (!face->GetContainer())
    return isGone;
  const VEXKyMouseHit hit = !_factory && body ? VEXKyHitBody(body, mouse, picked) : VEXKyHitFace(face, mouse, picked);
  param = hit.param;
  return hit.face == face ? 0 : isMissed;
}

bool VEXKyAutoDetectionOper::HitSurface(VEXSurface* surface, const VEXMathLine& mouse, const VEXMathPoint& picked,
                                        Hit& hit) const {
  if (CreateIntersection(surface, mouse, picked, hit.param) == 0)
    return true;
  // The line misses the surface, so the picked point is projected on it instead. Only if that
  // fails too is there no hit.
  const VEXTemporary<VEXPointOnSurface> foot(CreateProjectionOnSur(surface, picked));
  hit.isProjected = true;
  if (foot)
    hit.param = foot->GetParam();
  return foot;
}

int VEXKyAutoDetectionOper::SnapOnBorder(VEXBody* body, VEXFace* face, const VEXMathPoint& hit,
                                         const VEXMathPoint& picked) {
  VEXEdge* edge = nullptr;
  VEXPointOnCurve* point = nullptr;
  if (CreatePointOnClosestEdge(face, hit, edge, point) != 0)
    return HasNoSolution();
  // From here on the operator owns the point and removes it at the next reset.
  SetOTFPoint(point);
  _remote.edge = edge;
  SetRemote(body, 4, picked, point->GetMathPoint());
  return 0;
}

int VEXKyAutoDetectionOper::SnapOnCorner(VEXBody* body, VEXFace* face, const VEXMathPoint& hit,
                                         const VEXMathPoint& picked) {
  std::vector<VEXMathPoint> ends; // two of each edge
  std::vector<VEXEdge*> edges;
  for (const VEXCellIterator::Entry& border : face->GetBorders()) {
    auto* edge = static_cast<VEXEdge*>(border.cell);
    VEXCrvParam start, end;
    // The ends are read from the edge's curve on this face, with the side on which the face uses
    // the edge. An edge without such a curve is left out of both lists.
    const VEXPCurve* curve = edge->GetPCurve(face, edge->GetSide(face), &start, &end);
    if (!curve)
      continue;
    edges.push_back(edge);
    // Edges and ends grow together, so ends 2i and 2i + 1 belong to edge i.
    ends.insert(ends.end(), {curve->EvalPoint(start), curve->EvalPoint(end)});
  }
  const int nearest = FindNearest(hit, ends);
  if (nearest < 0)
    return HasNoSolution();
  const VEXMathPoint& corner = ends[static_cast<std::size_t>(nearest)];
  // Halving the index leads back to the edge: end 5 belongs to edge 2. The vertex is then looked
  // up by nearness, because the order of the ends does not tell which one it is.
  _remote.vertex = GetClosestVertex(edges[static_cast<std::size_t>(nearest / 2)], corner);
  SetRemote(body, 2, picked, corner);
  return 0;
}

// Control points often lie off the surface, so the distance counts from the line of the mouse and
// not from the place where it hits.
int VEXKyAutoDetectionOper::SnapOnControlPoint(VEXBody* body, VEXFace* face, const VEXMathLine& mouse,
                                               const VEXMathPoint& picked) {
  double least = std::numeric_limits<double>::infinity();
  const VEXMathPoint* nearest = nullptr;
  const ControlPoints& points = ControlPointsOf(face->GetSurface());
  for (const VEXMathPoint& point : points)
    if (const double distance = mouse.GetDistanceTo(point); distance < least) {
      least = distance;
      nearest = &point;
    }
  if (!nearest)
    return HasNoSolution();
  // The factory is needed only to create the point; without one the position is still stored.
  if (_factory)
    SetOTFPoint(_factory->CreatePoint(*nearest));
  SetRemote(body, 8, picked, *nearest);
  return 0;
}

/// A surface without an end has no border on that side.
int VEXKyAutoDetectionOper::SnapOnPatchBorder(VEXBody* body, VEXFace* face, const VEXSurParam& hit) {
  VEXSurface* surface = face->GetSurface();
  VEXSurLimits patch;
  surface->GetLimits(hit, patch);
  // Keeps a foot in the patch that was hit, even where its bound is shared with the next patch.
  const auto inPatch = [&](double u, double v) { return VEXSurParam(hit.GetPatchU(), u, hit.GetPatchV(), v); };
  std::vector<VEXSurParam> feet;
  std::vector<VEXMathPoint> points;
  const auto add = [&](double bound, const VEXSurParam& foot) {
    // A bound as large as the model size counts as endless. Skipping both lists at once keeps one
    // index valid for feet and points.
    if (std::abs(bound) >= surface->GetModelSize())
      return;
    feet.push_back(foot);
    points.push_back(surface->EvalPoint(foot));
  };
  // Each bound is combined with the other parameter of the hit. With u from 0 to 10, v from 0 to 5
  // and a hit at (3, 4), the feet are (0, 4), (10, 4), (3, 0) and (3, 5); on a flat surface with
  // equal scales the last is nearest.
  for (const double u : {patch.GetLow().GetU(), patch.GetHigh().GetU()})
    add(u, inPatch(u, hit.GetV()));
  for (const double v : {patch.GetLow().GetV(), patch.GetHigh().GetV()})
    add(v, inPatch(hit.GetU(), v));
  const VEXMathPoint at = surface->EvalPoint(hit);
  const int nearest = FindNearest(at, points);
  if (nearest < 0)
    return HasNoSolution();
  const auto index = static_cast<std::size_t>(nearest);
  if (_factory)
    SetOTFPoint(_factory->CreatePointOnSurface(surface, feet[index]));
  SetRemote(body, 16, at, points[index]);
  return 0;
}

// On an edge

int VEXKyAutoDetectionOper::GetPositionOnEdge(VEXBody* body, VEXEdge* edge, const VEXMathPoint& picked,
                                              const unsigned* options) {
  const unsigned mode = Option(options, 0);
  VEXCurve* curve = body && edge ? GetWorkingCurve(edge) : nullptr;
  if (!curve)
    return HasNoSolution();
  const bool isSpline = curve->IsATypeOf(VEXNurbsCurve::TypeCode) || curve->IsATypeOf(VEXPNurbs::TypeCode);
  // Both bits project on the edge, and ProjectOnEdge notes mode 1 for either.
  if (mode & (1 | 4))
    return ProjectOnEdge(body, edge, curve, picked);
  // On a curve that is no spline, bit 8 ends without a solution even if bit 2 is set too, whereas
  // bit 16 goes on to the test of bit 2.
  if (mode & 8)
    return isSpline ? SnapOnControlPoint(body, edge, curve, picked) : HasNoSolution();
  if (mode & 16 && isSpline)
    return SnapOnArcEnd(body, edge, curve, picked);
  return mode & 2 ? SnapOnEnd(body, edge, picked) : HasNoSolution();
}

/// On the first face of the support, where the edge lies there too.
VEXCurve* VEXKyAutoDetectionOper::GetWorkingCurve(VEXEdge* edge) const {
  int count = 0;
  // Only the array is released here, not the curves in it, so one of them can be returned.
  const std::unique_ptr<VEXCurve*[]> curves(GetCurves(edge, count));
  const VEXSurface* surface = _supportFaces.empty() ? nullptr : _supportFaces.front()->GetSurface();
  // Only a VEXPCurve tells its surface. If none lies on that of the support, the first curve of
  // the edge is used.
  for (int i = 0; surface && i < count; ++i)
    if (const auto* on = dynamic_cast<VEXPCurve*>(curves[i]); on && on->GetSurface() == surface)
      return curves[i];
  return count > 0 ? curves[0] : nullptr;
}

int VEXKyAutoDetectionOper::ProjectOnEdge(VEXBody* body, VEXEdge* edge, VEXCurve* curve, const VEXMathPoint& picked) {
  VEXCrvParam start, end;
  VEXPointOnCurve* foot =
      GetLimitsOfEdge(edge, curve, start, end)
          ? CreateProjectionOnCrv(curve, picked, VEXCrvLimits(std::min(start, end), std::max(start, end)))
          : nullptr;
  if (!foot)
    return HasNoSolution();
  SetOTFPoint(foot);
  _remote.edge = edge;
  SetRemote(body, 1, picked, foot->GetMathPoint());
  return 0;
}

// Unlike on a face, nearness counts from the picked point, as no line of the mouse is at hand.
int VEXKyAutoDetectionOper::SnapOnControlPoint(VEXBody* body, VEXEdge* edge, VEXCurve* curve,
                                               const VEXMathPoint& picked) {
  const ControlPoints& points = ControlPointsOf(curve);
  const int nearest = FindNearest(picked, points);
  if (nearest < 0)
    return HasNoSolution();
  const VEXMathPoint& point = points[static_cast<std::size_t>(nearest)];
  if (_factory)
    SetOTFPoint(_factory->CreatePoint(point));
  _remote.edge = edge;
  SetRemote(body, 8, picked, point);
  return 0;
}

int VEXKyAutoDetectionOper::SnapOnArcEnd(VEXBody* body, VEXEdge* edge, VEXCurve* curve, const VEXMathPoint& picked) {
  // The foot only tells which arc of the curve is meant, so it is temporary; the result is one of
  // the arc's two ends.
  const VEXTemporary<VEXPointOnCurve> foot(CreateProjectionOnCrv(curve, picked));
  if (!foot)
    return HasNoSolution();
  VEXCrvLimits arc;
  curve->GetLimits(foot->GetParam().GetArc(), arc);
  const std::vector<VEXMathPoint> ends = {curve->EvalPoint(arc.GetLow()), curve->EvalPoint(arc.GetHigh())};
  // With two ends there is always a nearest one, so no test for -1 is needed. Index 0 is the low
  // end and 1 the high one, for parameter and position alike.
  const int nearest = FindNearest(picked, ends);
  if (_factory)
    SetOTFPoint(_factory->CreatePointOnCurve(curve, nearest == 0 ? arc.GetLow() : arc.GetHigh()));
  _remote.edge = edge;
  SetRemote(body, 16, picked, ends[static_cast<std::size_t>(nearest)]);
  return 0;
}

// Makes no point, since the vertex is there already; Decode then takes it as the reference unless
// the support gave another.
int VEXKyAutoDetectionOper::SnapOnEnd(VEXBody* body, VEXEdge* edge, const VEXMathPoint& picked) {
  VEXVertex* end = GetClosestVertex(edge, picked);
  if (!end)
    return HasNoSolution();
  _remote.vertex = end;
  SetRemote(body, 2, picked, end->GetMathPoint());
  return 0;
}

// On a vertex or on bare geometry

int VEXKyAutoDetectionOper::GetPositionOnVertex(VEXBody* body, VEXVertex* vertex, const unsigned*) {
  if (!vertex)
    return HasNoSolution();
  _remote.vertex = vertex;
  // A vertex has just one place, so the options do not matter and both positions are the same.
  SetRemote(body, 1, vertex->GetMathPoint(), vertex->GetMathPoint());
  return 0;
}

// Projects on a plane or line and takes the place of a cartesian point. Any other geometry keeps
// the picked point, so the answer is 0 in every case. The remote mode is not touched and stays 0
// after a reset.
int VEXKyAutoDetectionOper::GetPositionOnGeometry(VEXGeometry* geometry, const VEXMathPoint& picked, const unsigned*) {
  _elementPosition = picked;
  if (const auto* plane = dynamic_cast<VEXPlane*>(geometry))
    _elementPosition = plane->GetMathPlane().Project(picked);
  else if (const auto* line = dynamic_cast<VEXLine*>(geometry))
    _elementPosition = line->GetMathLine().Project(picked);
  else if (const auto* point = dynamic_cast<VEXCartesianPoint*>(geometry))
    _elementPosition = point->GetMathPoint();
  _inputPosition = _elementPosition;
  _remoteGeometry = geometry;
  if (_factory)
    SetOTFPoint(_factory->CreatePoint(_elementPosition));
  return 0;
}
