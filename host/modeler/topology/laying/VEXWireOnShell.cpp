/*
 * Leads wires on from their ends, straight in space or over the faces they lie on, and builds the
 * longer wires. On faces the work goes in rounds: find the face ahead, draw a line in its
 * parameters up to its border, then take the last point and derivative of that line into the next
 * round. VEXExtendOnShell ties this together: it takes the ends of a wire, asks whether they stop
 * inside a shell, gathers a way for each and has VEXProlong turn the curves into edges. Nothing is
 * kept between calls.
 */
#include "VEXWireOnShell.h"

#include <Geom2d_Line.hxx>
#include <TopoDS.hxx>

#include <algorithm>
#include <optional>

#include "VEXCurveMeeting.h"
#include "VEXEdgeSearch.h"
#include "VEXEdgeShapes.h"
#include "VEXFacePosition.h"
#include "VEXFaceStretches.h"
#include "VEXKernelBridge.h"
#include "VEXMassProperties1D.h"
#include "VEXPartTolerance.h"
#include "VEXSurfaceContact.h"

namespace {

std::vector<VEXFace*> FacesOf(const VEXBody* body) {
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  std::vector<VEXFace*> faces;
  for (VEXCell* cell : cells)
    faces.push_back(static_cast<VEXFace*>(cell));
  return faces;
}

// Several feet are tried, since one within the tolerance may lie outside the borders of the face
// while another is in it. A foot on the border counts as held.
bool Holds(const VEXFace* face, const VEXMathPoint& point, double tolerance) {
  for (const auto& foot : VEXSearch(face->GetSurface()).FindFeet(point, tolerance))
    if (foot.distance <= tolerance && VEXPositionOnFace(face, foot.u, foot.v) <= 0)
      return true;
  return false;
}

/// Where a curve first meets a body, but for its own beginning; nothing when it doesn't.
std::optional<double> FindMeeting(const VEXCurvePart& way, const VEXBody* limit, double tolerance) {
  std::optional<double> first;
  const VEXMathPoint from = VEXFromKernel(way.search.GetCurve().Value(way.range.low));
  // Keeps the lowest parameter, whatever the order of the calls. Meetings near the beginning are
  // dropped by distance in space; otherwise a way that starts on the limit would end at once. On a
  // line with length as parameter and tolerance 0.001, meetings at 0.0005, 7 and 3 give 3.
  const auto take = [&](double t) {
    if (VEXFromKernel(way.search.GetCurve().Value(t)).DistanceTo(from) > tolerance && (!first || t < *first))
      first = t;
  };
  VEXListPtrVEXCell cells;
  // A limit is met by its cells of its own dimension: vertices, edges or faces. A solid is clamped
  // to 2 and so met by its faces.
  limit->GetAllCells(cells, std::clamp(limit->GetDimension(), 0, 2));
  for (const VEXCell* cell : cells)
    if (const auto* edge = dynamic_cast<const VEXEdge*>(cell)) {
      for (const VEXApproach& meeting : VEXFindMeetings(way, VEXPartOf(edge), tolerance))
        take(meeting.t[0]);
    } else if (const auto* face = dynamic_cast<const VEXFace*>(cell)) {
      for (const VEXContact& contact : VEXFindContacts(way, VEXSearch(face->GetSurface()), tolerance))
        if (VEXPositionOnFace(face, contact.foot.u, contact.foot.v) <= 0)
          take(contact.t);
    } else if (const auto foot = way.search.Find(static_cast<const VEXVertex*>(cell)->GetMathPoint(), &way.range);
               foot.distance <= tolerance) {
      take(foot.parameter);
    }
  return first;
}

/// A place on a face with the way on, in its parameters; as long as one unit in space.
struct Start {
  const VEXFace* face;
  gp_Pnt2d at;
  gp_Vec2d along;
};

/// The face on which a way goes on.
std::optional<Start> FindStart(const std::vector<VEXFace*>& faces, const VEXMathPoint& from, const VEXMathVector& along,
                               double tolerance) {
  // The first face that the way really enters is taken. At a common border the point lies on
  // several faces, so being near is not enough and a step ahead has to decide.
  for (const VEXFace* face : faces) {
    const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
    const VEXNearestOnSurface& search = VEXSearch(face->GetSurface());
    const auto foot = search.Find(from);
    if (foot.distance > tolerance)
      continue;
    const auto [uLow, uHigh, vLow, vHigh] = search.GetLimits();
    // The same point on a closed surface has places one turn apart. With u from 0 to 6 and a foot
    // at 6, a way with rising u leaves the limits from 6, but from the place at 0 it leads in.
    std::vector<gp_Pnt2d> places = {gp_Pnt2d(foot.u, foot.v)}; // on a seam on both of its sides
    if (surface->IsUClosed())
      places.insert(places.end(), {gp_Pnt2d(foot.u + uHigh - uLow, foot.v), gp_Pnt2d(foot.u - uHigh + uLow, foot.v)});
    // The turns in v are added to the places already turned in u, which covers the corner where
    // two seams cross: up to nine places. The count n is taken first because the list grows in the
    // loop.
    if (surface->IsVClosed())
      for (std::size_t i = 0, n = places.size(); i < n; ++i)
        for (const double turn : {vHigh - vLow, vLow - vHigh})
          places.emplace_back(places[i].X(), places[i].Y() + turn);
    gp_Pnt p;
    gp_Vec du, dv;
    surface->D1(foot.u, foot.v, p, du, dv);
    const gp_Vec way = VEXToKernel(along * (1 / along.Norm()));
    // Products of the derivatives for solving du * x + dv * y = way as nearly as the tangent plane
    // allows. With du = (2, 0, 0), dv = (0, 1, 0) and way = (1, 0, 0) the area is 4 and the step
    // (0.5, 0).
    const double uu = du * du, uv = du * dv, vv = dv * dv, area = uu * vv - uv * uv;
    // Relative to the lengths, so that the scale of the parameters doesn't matter; a derivative of
    // zero is caught too, as both sides are then 0.
    if (area <= 1e-12 * uu * vv)
      continue; // a pole
    const gp_Vec2d step(((way * du) * vv - (way * dv) * uv) / area, ((way * dv) * uu - (way * du) * uv) / area);
    const gp_Vec reached = du * step.X() + dv * step.Y();
    // The way has length 1, so this magnitude is the cosine of its angle to the surface; below 0.1
    // it stands steeper than about 84 degrees.
    if (reached.Magnitude() < 0.1) // it leaves the surface
      continue;
    const gp_Vec2d unit = step / reached.Magnitude();
    // The probe at 20 tolerances must be strictly inside: a way that merely runs along the border
    // of this face doesn't enter it. The turned place is returned, not the foot, so that the line
    // starts on the right side of a seam.
    for (const gp_Pnt2d& at : places)
      if (const gp_Pnt2d next = at.Translated(unit * (20 * tolerance)); next.X() >= uLow && next.X() <= uHigh &&
                                                                        next.Y() >= vLow && next.Y() <= vHigh &&
                                                                        VEXPositionOnFace(face, next.X(), next.Y()) < 0)
        return Start{face, at, unit};
  }
  return std::nullopt;
}

/// How far a line may lead through the parameters of a face: no farther than the face is wide, nor beyond the limits of
/// its surface, where one with weights may run to infinity. Over a seam it goes on anew.
double ReachOf(const VEXFace* face, const gp_Pnt2d& from, const gp_Dir2d& ahead) {
  const Handle(Geom_Surface) surface = VEXKernelSurface(face->GetSurface());
  VEXSurLimits box;
  face->GetLimits(box);
  double low[2], high[2];
  box.GetExtremities(low[0], low[1], high[0], high[1]);
  // No straight line within the face is longer than the diagonal of its parameter box.
  double reach = std::hypot(high[0] - low[0], high[1] - low[1]);
  // The arrays are used again, now for the limits of the surface.
  surface->Bounds(low[0], high[0], low[1], high[1]);
  for (const int i : {0, 1})
    if (const double step = ahead.Coord(i + 1); step != 0)
      reach = std::min(reach, ((step > 0 ? high[i] : low[i]) - from.Coord(i + 1)) / step);
  return reach;
}

} // namespace

int VEXLiesOn(const VEXBody* wire, const VEXBody* faces, double tolerance) {
  VEXListPtrVEXCell edges;
  wire->GetAllCells(edges, 1);
  const std::vector<VEXFace*> all = FacesOf(faces);
  // Five places on an edge are tried, the middle first, and one hit is enough. The ends are not
  // among them, so an edge that just touches a face with an end is not found by that.
  for (const VEXCell* edge : edges)
    for (const double ratio : {0.5, 0.25, 0.75, 0.1, 0.9}) {
      const VEXCurvePart part = VEXPartOf(static_cast<const VEXEdge*>(edge));
      const VEXMathPoint point =
          VEXFromKernel(part.search.GetCurve().Value(part.range.low + ratio * (part.range.high - part.range.low)));
      if (std::any_of(all.begin(), all.end(), [&](const VEXFace* face) { return Holds(face, point, tolerance); }))
        return 1;
    }
  return 0;
}

int VEXStopsInside(const VEXVertex* end, const VEXDomain* shell, double tolerance) {
  const VEXMathPoint point = end->GetMathPoint();
  VEXListPtrVEXCell borders;
  // The borders go first, because Holds also accepts a point on the border of a face.
  VEXTopBodyTools::GetDomainBoundingCells(shell, 1, borders);
  for (const VEXCell* border : borders) {
    const VEXCurvePart part = VEXPartOf(static_cast<const VEXEdge*>(border));
    if (part.search.Find(point, &part.range).distance <= tolerance)
      return 0;
  }
  for (int i = 1; i <= shell->GetNumberOfCells(); ++i)
    if (Holds(static_cast<const VEXFace*>(shell->GetCell(i)), point, tolerance))
      return 1;
  return 0;
}

VEXWayOn VEXGoOnInSpace(VEXGeoFactory* factory, const VEXMathPoint& from, const VEXMathVector& along, double length,
                        const VEXBody* limit) {
  const VEXVar<VEXLine> line(factory->CreateLine(from, VEXMathDirection(along)));
  factory->Remove(line); // an edge will use it
  VEXWayOn way;
  // A length without end is cut to what the factory takes as infinite.
  double end = std::min(length, factory->GetInfinite());
  line->SetLimits(VEXCrvLimits({0, 1, 0}, {end, 1, 0}));
  if (limit) {
    VEXCrvLimits limits;
    line->GetLimits(limits);
    const std::optional<double> meeting = FindMeeting(VEXPartOf(line, limits), limit, factory->GetResolution());
    // A limit that isn't met gives no curve at all, unlike on faces, where the way up to the free
    // border is kept.
    if (!meeting)
      return way;
    line->SetLimits(VEXCrvLimits({0, 1, 0}, {*meeting, 1, 0}));
  }
  way.hasMet = true;
  way.curves.emplace_back(line);
  return way;
}

VEXWayOn VEXGoOnOnFaces(VEXGeoFactory* factory, const VEXMathPoint& start, const VEXMathVector& direction,
                        const VEXBody* body, double length, const VEXBody* limit) {
  const double tolerance = factory->GetResolution();
  const std::vector<VEXFace*> faces = FacesOf(body);
  VEXMathPoint from = start;
  VEXMathVector along = direction;
  VEXWayOn way;
  return VEXGuard([&] {
    // The bound ends a way that goes round a closed body without meeting anything.
    for (int crossed = 0; crossed < 100 && !way.hasMet; ++crossed) {
      const std::optional<Start> next = FindStart(faces, from, along, tolerance);
      // No face ahead: the free border is reached, and the curves so far stay with hasMet false.
      if (!next)
        break;
      const gp_Dir2d ahead(next->along);
      const double reach = ReachOf(next->face, next->at, ahead);
      const Handle(Geom2d_Line) line = new Geom2d_Line(next->at, ahead);
      // Ten tolerances in space, turned into a length in parameters. It is less than the 20 of the
      // probe in FindStart, so the stretch that holds it is the one the way enters.
      const double shortest = 10 * tolerance * next->along.Magnitude();
      double end = reach;
      // Slivers at the starting border are passed over: with shortest 0.005 and stretches 0 to
      // 0.002 and 0.004 to 3, the line ends at 3. If none fits, the whole reach is used.
      for (const auto& [low, high] : VEXFindStretches(line, 0, reach, next->face))
        if (low <= shortest && high > shortest) {
          end = high;
          break;
        }
      const VEXPCurve_var curve = VEXWrap(factory, Handle(Geom2d_Curve)(line), next->face->GetSurface());
      curve->SetLimits(VEXCrvLimits({0, 1, 0}, {end, 1, 0}));
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      // With a limit the length isn't looked at; the meeting is sought on the part within this
      // face.
      if (limit) {
        if (const std::optional<double> meeting = FindMeeting(VEXPartOf(curve, limits), limit, tolerance))
          end = *meeting, way.hasMet = true;
      } else {
        // The length is used up from face to face: of 10, faces with 4 and 3 leave 6 and then 3,
        // and a third with 5 is cut after 3.
        const VEXMassProperties1D mass(curve, nullptr);
        const double here = mass.GetLengthFromParams(limits.GetLow(), limits.GetHigh());
        if (here >= length)
          end = mass.GetParamFromLength(limits.GetLow(), length).GetParam(), way.hasMet = true;
        length -= here;
      }
      curve->SetLimits(VEXCrvLimits({0, 1, 0}, {end, 1, 0}));
      way.curves.emplace_back(curve);
      // The derivative needn't have length 1, as FindStart scales it. It projects it onto the next
      // face, so the way also bends over an edge between faces.
      from = curve->EvalPoint({end, 0, 0});
      along = curve->EvalFirstDeriv({end, 0, 0});
    }
    return way;
  });
}

VEXWireEnd VEXGetWireEnd(const VEXWirePath& path, bool atStart) {
  const VEXWirePath::Step& step = atStart ? path.GetSteps().front() : path.GetSteps().back();
  // The edge may run against the wire: with a negative orientation the wire starts at the end
  // vertex of its first edge.
  const bool isStartOfEdge = atStart == (step.orientation > 0);
  VEXVertex* vertex = isStartOfEdge ? step.edge->GetStartVertex() : step.edge->GetEndVertex();
  VEXCrvParam start, end;
  step.edge->GetParams(start, end);
  const VEXMathVector tangent = step.edge->GetTangent(isStartOfEdge ? start : end);
  if (tangent.Norm() < VEXToleranceOf(step.edge).GetSmallLength())
    throw VEXError("A wire without a tangent at its end cannot go on");
  // At the start of an edge the tangent points into the wire, so it is turned round to lead away.
  return {vertex, vertex->GetMathPoint(), isStartOfEdge ? -tangent : tangent};
}

VEXWirePath::Steps VEXProlong(VEXGeoFactory* factory, const VEXWirePath& path, const VEXWayOn& atStart,
                              const VEXWayOn& atEnd) {
  VEXWirePath::Steps steps = path.GetSteps();
  for (const bool isStart : {true, false}) {
    VEXCorners corners(factory->GetResolution());
    // The vertex of the wire is given beforehand, so that the first new edge can share it, and the
    // same corners serve the edges that follow.
    corners.Add(VEXGetWireEnd(path, isStart).vertex);
    // Taken from the path, not from the growing steps: each new edge is noted as coming from the
    // old edge at this end.
    const VEXEdge_var from = (isStart ? path.GetSteps().front() : path.GetSteps().back()).edge;
    for (const VEXCurve* curve : (isStart ? atStart : atEnd).curves) {
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      const VEXEdge_var edge = VEXGuard([&] {
        return VEXEdge_var(static_cast<VEXEdge*>(static_cast<VEXCell*>(VEXCellOf(
            factory, VEXMakeEdgeShape(curve, limits.GetLow().GetParam(), limits.GetHigh().GetParam(), corners)))));
      });
      edge->SetSense(isStart ? short(-1) : short(1)); // along the wire
      // Curves are ordered away from the wire. Before the start, each goes in front of the last:
      // curves a, b give b, a, wire; behind the end they give wire, a, b.
      steps.insert(isStart ? steps.begin() : steps.end(), {edge, 1, from, VEXHDKJournal::Creation});
    }
  }
  return steps;
}

VEXBody* VEXExtendOnShell(VEXGeoFactory* factory, const VEXBody* wires, const VEXBody* shells) {
  std::vector<VEXWirePath::Steps> all;
  bool isLonger = false;
  for (int i = 1; i <= wires->GetNumberOfDomains(); ++i) {
    if (wires->GetDomain(i)->GetDimension() != 1)
      continue;
    const VEXWirePath path(wires->GetDomain(i));
    VEXWayOn ways[2];
    for (const bool atStart : {true, false}) {
      if (path.IsClosed())
        continue;
      const VEXWireEnd end = VEXGetWireEnd(path, atStart);
      for (int k = 1; k <= shells->GetNumberOfDomains(); ++k)
        if (shells->GetDomain(k)->GetDimension() == 2 &&
            VEXStopsInside(end.vertex, shells->GetDomain(k), factory->GetResolution())) {
          // Index 0 is the way at the start, 1 the one at the end. The way may cross the faces of
          // the whole body, not just those of the shell it stops in; the first such shell is
          // enough.
          ways[!atStart] = VEXGoOnOnFaces(factory, end.point, end.away, shells, VEXMathInfinite, nullptr);
          isLonger |= !ways[!atStart].curves.empty();
          break;
        }
    }
    // Wires that stay as they are go in too, so that a new body holds them beside the longer ones.
    all.push_back(VEXProlong(factory, path, ways[0], ways[1]));
  }
  VEXCellHistory history;
  return isLonger ? VEXWirePath::MakeBody(factory, all, history) : nullptr;
}
