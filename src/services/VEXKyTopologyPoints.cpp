/*
 * Projects points on curves and surfaces, finds the border of a face nearest a position, and
 * intersects lines with bodies and surfaces. Measure does the distance work for the projections,
 * for the search along edges and for the parameters of a hit. Meet does the same for lines and
 * bodies, and its two callers differ in how they treat a line that lies along the body. Functions
 * that return an int give 0 when done, and most kernel calls run inside VEXXHContext::Run so that
 * a failure leaves the empty answer set beforehand.
 */
#include "VEXKyTopologyServices.h"

#include <memory>
#include <optional>

#include "VEXDistanceMin.h"
#include "VEXHybIntersect.h"
#include "VEXIntersection.h"
#include "VEXKyTopologicalContext.h"
#include "VEXTopCreation.h"
#include "VEXXHContext.h"

namespace {

VEXGeoFactory* FactoryOf(const VEXGeometry* object) { return object ? object->GetContainer() : nullptr; }

using PointToCurve = std::unique_ptr<VEXDistanceMinPtCrv>;
using PointToSurface = std::unique_ptr<VEXDistanceMinPtSur>;

// Takes the factory from the curve without a check, so callers must first make sure that the curve
// has one. Null limits mean the whole curve.
PointToCurve Measure(VEXCurve* curve, const VEXMathPoint& point, const VEXCrvLimits* limits) {
  const VEXKyTopologicalContext context;
  PointToCurve distance(
      VEXCreateDistanceMin(curve->GetContainer(), context.GetSoftwareConfiguration(), point, curve, 1));
  if (limits)
    distance->SetLimits(*limits);
  distance->Run();
  return distance;
}

PointToSurface Measure(VEXSurface* surface, const VEXMathPoint& point, const VEXSurLimits* limits) {
  const VEXKyTopologicalContext context;
  PointToSurface distance(
      VEXCreateDistanceMin(surface->GetContainer(), context.GetSoftwareConfiguration(), point, surface, 1, 1));
  if (limits)
    distance->SetLimits(*limits);
  distance->Run();
  return distance;
}

// Null comes back for a null curve, for one without a factory, and when the measurement fails.
VEXPointOnCurve* ProjectOn(VEXCurve* curve, const VEXMathPoint& point, const VEXCrvLimits* limits) {
  VEXPointOnCurve* foot = nullptr;
  if (FactoryOf(curve))
    VEXXHContext::Run([&] { foot = Measure(curve, point, limits)->GetPointOnCurve(); });
  return foot;
}

VEXPointOnSurface* ProjectOn(VEXSurface* surface, const VEXMathPoint& point, const VEXSurLimits* limits) {
  VEXPointOnSurface* foot = nullptr;
  if (FactoryOf(surface))
    VEXXHContext::Run([&] { foot = Measure(surface, point, limits)->GetPointOnSurface(); });
  return foot;
}

} // namespace

VEXPointOnCurve* CreateProjectionOnCrv(VEXCurve* curve, const VEXMathPoint& point) {
  return ProjectOn(curve, point, nullptr);
}
VEXPointOnCurve* CreateProjectionOnCrv(VEXCurve* curve, const VEXMathPoint& point, const VEXCrvLimits& limits) {
  return ProjectOn(curve, point, &limits);
}
VEXPointOnSurface* CreateProjectionOnSur(VEXSurface* surface, const VEXMathPoint& point) {
  return ProjectOn(surface, point, nullptr);
}
VEXPointOnSurface* CreateProjectionOnSur(VEXSurface* surface, const VEXMathPoint& point, const VEXSurLimits& limits) {
  return ProjectOn(surface, point, &limits);
}

// Borders

namespace {

std::vector<VEXEdge*> BordersOf(const VEXFace* face) {
  std::vector<VEXEdge*> edges;
  const std::unique_ptr<VEXCellIterator> borders(face ? face->CreateBoundaryIterator() : nullptr);
  // The iterator is null for a null face, which ends the loop at once.
  while (VEXCell* border = borders ? borders->Next() : nullptr)
    edges.push_back(static_cast<VEXEdge*>(border));
  return edges;
}

/// The first curve of an edge in the parameters of a surface.
VEXCurve* CurveOn(const VEXEdge* edge, VEXSurface* surface) {
  VEXEdgeCurveIterator curves(edge->GetCurve());
  curves.SetLeafScan(1);
  curves.AppendMandatorySurface(surface);
  return curves.Next();
}

/// The point of an edge nearest a position.
struct Nearest {
  VEXEdge* edge;
  VEXCurve* curve;
  VEXCrvParam param;
  double distance;
  VEXVertex* vertex = nullptr; // when the point is an end of the edge
};

/// None for an edge that is gone or has no curve, or when no point is found. Points within `near` of an end are that
/// end.
std::optional<Nearest> NearestOn(VEXEdge* edge, VEXCurve* curve, const VEXMathPoint& point, double near = -1) {
  VEXCrvParam start, end;
  std::optional<Nearest> nearest;
  // The curve is tested first because the edge may be null when there is no curve.
  if (!curve || !edge->GetContainer() || !GetLimitsOfEdge(edge, curve, start, end))
    return nearest;
  VEXXHContext::Run([&] {
    const VEXCrvLimits limits(start, end);
    const PointToCurve distance = Measure(curve, point, &limits);
    nearest = Nearest{edge, curve, distance->GetParam(), distance->GetDistance()};
    const VEXMathPoint foot = curve->EvalPoint(nearest->param);
    // A distance cannot be -1 or less, so the default for near switches the search for vertices
    // off. On an edge shorter than near the start vertex wins.
    nearest->vertex = foot.DistanceTo(curve->EvalPoint(start)) <= near ? edge->GetStartVertex()
                      : foot.DistanceTo(curve->EvalPoint(end)) <= near ? edge->GetEndVertex()
                                                                       : nullptr;
    // Measured again from the vertex itself, so that edges meeting there get the same distance
    // whatever their curves' small deviations. KeepNearer then keeps the first of them.
    if (nearest->vertex)
      nearest->distance = nearest->vertex->GetMathPoint().DistanceTo(point);
  });
  return nearest;
}

void KeepNearer(std::optional<Nearest>& best, const std::optional<Nearest>& other) {
  if (other && (!best || other->distance < best->distance))
    best = other;
}

} // namespace

// Returns 1 when there is nothing to search, such as a face without borders, and 2 when no border
// gave a point. Both outputs are null in either case.
int CreatePointOnClosestEdge(VEXFace* face, const VEXMathPoint& point, VEXEdge*& edge, VEXPointOnCurve*& onEdge) {
  edge = nullptr;
  onEdge = nullptr;
  const std::vector<VEXEdge*> borders = BordersOf(face);
  VEXSurface* surface = face ? face->GetSurface() : nullptr;
  VEXGeoFactory* factory = FactoryOf(surface);
  if (borders.empty() || !factory)
    return 1;
  std::optional<Nearest> best;
  for (VEXEdge* border : borders)
    KeepNearer(best, NearestOn(border, CurveOn(border, surface), point));
  if (!best)
    return 2;
  edge = best->edge;
  onEdge = factory->CreatePointOnCurve(best->curve, best->param);
  return 0;
}

int CreatePointOnClosestEdge(VEXFace* face, VEXEdge** edges, int number, const VEXMathPoint& point, VEXEdge*& edge,
                             VEXVertex*& vertex, VEXPointOnCurve*& onEdge) {
  edge = nullptr;
  vertex = nullptr;
  onEdge = nullptr;
  VEXGeoFactory* factory = nullptr;
  for (int i = 0; edges && i < number && !factory; ++i)
    factory = FactoryOf(edges[i]);
  if (!factory)
    return 1;
  VEXSurface* surface = face ? face->GetSurface() : nullptr;
  std::optional<Nearest> best;
  for (int i = 0; i < number; ++i) {
    // Prefers the edge's curve on the face's surface, so that the point is made on that one, and
    // falls back on the first curve.
    VEXCurve* curve = edges[i] && surface ? CurveOn(edges[i], surface) : nullptr;
    KeepNearer(best, NearestOn(edges[i], curve ? curve : GetFirstCurve(edges[i]), point, factory->GetResolution()));
  }
  if (!best)
    return 1;
  edge = best->edge;
  vertex = best->vertex;
  // A hit on a vertex is reported through vertex alone, with onEdge left null.
  if (!vertex)
    onEdge = factory->CreatePointOnCurve(best->curve, best->param);
  return 0;
}

// Finds the vertex among the ends of the border curves, which gives its surface parameters without
// a projection. The first end within the resolution is taken, even if a seam gives the vertex a
// second pair of parameters.
VEXPointOnSurface* CreatePointFromVertex(VEXVertex* vertex, VEXFace* face) {
  VEXSurface* surface = face ? face->GetSurface() : nullptr;
  VEXGeoFactory* factory = FactoryOf(surface);
  if (!vertex || !factory)
    return nullptr;
  const VEXMathPoint point = vertex->GetMathPoint();
  for (const VEXEdge* border : BordersOf(face)) {
    VEXCrvParam start, end;
    const VEXPCurve* curve = border->GetPCurve(face, border->GetSide(face), &start, &end);
    for (const VEXCrvParam& at : {start, end})
      if (curve && curve->EvalPoint(at).DistanceTo(point) <= factory->GetResolution()) {
        VEXSurParam param;
        curve->EvalParam(at, param);
        return factory->CreatePointOnSurface(surface, param);
      }
  }
  return nullptr;
}

// Intersections

namespace {

/// How a line meets a body.
struct Meeting {
  bool points = false, stretches = false;
  VEXFace* face = nullptr; // the one face that the hit nearest the reference point lies inside of
  VEXSurParam param;
};

/// The part of a line beside a body: the kernel samples all that it is given.
VEXCrvLimits LimitsBeside(const VEXBody* body, const VEXMathLine& line, const VEXCurve* curve) {
  VEXMathBox box;
  body->GetBoundingBox(box);
  // The middle of the box is projected on the line, and half the diagonal reaches any point of the
  // box from there; the factor 0.51 and the extra 1 are margin. With a diagonal of 100 the reach
  // is 52, so a middle at 30 gives -22 to 82.
  const double at = VEXMathLine(line.GetOrigin(), line.GetDirection())
                        .GetParam(box.GetLow() + (box.GetHigh() - box.GetLow()) * 0.5),
               reach = 0.51 * box.GetDiagonal() + 1;
  VEXCrvLimits whole;
  curve->GetLimits(whole);
  // The curve has limits of its own, which the computed range must not exceed.
  const auto within = [&](double t) { return std::clamp(curve->CreateParam(t), whole.GetLow(), whole.GetHigh()); };
  return {within(at - reach), within(at + reach)};
}

// Builds a wire from the part of the line beside the body and intersects the two. The temporaries
// are destroyed in reverse order, so the common body goes before the wire and the curve it came
// from.
Meeting Meet(VEXBody* body, const VEXMathLine& line, const VEXMathPoint& reference) {
  Meeting meeting;
  VEXGeoFactory* factory = body->GetContainer();
  const VEXKyTopologicalContext context;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXCurve> curve(factory->CreateLine(line.GetOrigin(), line.GetDirection()), 1);
    VEXCurve* curves[] = {curve};
    VEXCrvLimits limits = LimitsBeside(body, line, curve);
    short along = 1;
    const std::unique_ptr<VEXTopWire> make(VEXCreateTopWire(factory, context, 1, curves, &limits, &along));
    make->Run();
    const VEXTemporary<VEXBody> wire = context.Temporary(make->GetResult());
    const std::unique_ptr<VEXHybIntersect> intersect(VEXCreateTopIntersect(factory, context, body, wire));
    intersect->Run();
    const VEXTemporary<VEXBody> common = context.Temporary(intersect->GetResult());
    const VEXVertex* nearest = nullptr;
    for (int i = 1; common && i <= common->GetNumberOfDomains(); ++i) {
      const VEXDomain* domain = common->GetDomain(i);
      // A domain of dimension 1 means that the line runs along the body for a stretch; dimension 0
      // is a single hit.
      meeting.stretches |= domain->GetDimension() == 1;
      const auto* hit = domain->GetDimension() == 0 ? dynamic_cast<VEXVertex*>(domain->GetCell(1)) : nullptr;
      if (hit &&
          (!nearest || hit->GetMathPoint().DistanceTo(reference) < nearest->GetMathPoint().DistanceTo(reference)))
        nearest = hit;
    }
    if (!nearest)
      return;
    meeting.points = true;
    VEXListPtrVEXCell carriers;
    // A hit inside a face has that face as its one support. On an edge or a vertex the test below
    // fails, and the meeting has points but no face.
    nearest->GetSupportCells(body, carriers);
    if (auto* face = carriers.Size() == 1 ? dynamic_cast<VEXFace*>(carriers[1]) : nullptr) {
      // The parameters are measured before face is set, so a failure here leaves face null and
      // callers do not read param.
      meeting.param = Measure(face->GetSurface(), nearest->GetMathPoint(), nullptr)->GetParam();
      meeting.face = face;
    }
  });
  return meeting;
}

} // namespace

// Only a hit inside a face counts; a line that just touches an edge or runs along the body gives
// 1, with cell null and param untouched.
int CreateIntersection(VEXBody* body, const VEXMathLine& line, const VEXMathPoint& reference, VEXCell*& cell,
                       VEXSurParam& param) {
  cell = nullptr;
  if (!FactoryOf(body))
    return 1;
  const Meeting meeting = Meet(body, line, reference);
  if (!meeting.face)
    return 1;
  cell = meeting.face;
  param = meeting.param;
  return 0;
}

// Cell is both input and output: it brings in the face found before, which serves when the line
// runs along the body without a separate hit. The reference point is then projected on a surface
// instead.
int FindClosestIntersectionPoint(VEXBody* body, const VEXMathLine& line, const VEXMathPoint& reference, VEXCell*& cell,
                                 VEXSurParam& param) {
  VEXCell* before = cell;
  cell = nullptr;
  if (!FactoryOf(body))
    return 1;
  const Meeting meeting = Meet(body, line, reference);
  if (meeting.face) {
    cell = meeting.face;
    param = meeting.param;
  } else if (meeting.stretches && !meeting.points) {
    VEXListPtrVEXCell faces; // the caller's cell may be gone
    body->GetAllCells(faces, 2);
    // The earlier cell is used only after it is found among the body's faces, which also makes the
    // static_cast valid.
    VEXSurface* surface = faces.Locate(before) ? static_cast<VEXFace*>(before)->GetSurface() : GetSurfaceFromBody(body);
    if (const VEXTemporary<VEXPointOnSurface> foot(CreateProjectionOnSur(surface, reference)); foot) {
      param = foot->GetParam();
      cell = before;
    }
  }
  return cell ? 0 : 1;
}

int CreateIntersection(VEXSurface* surface, const VEXMathLine& line, const VEXMathPoint& reference,
                       VEXSurParam& param) {
  VEXGeoFactory* factory = FactoryOf(surface);
  // Points count from 1, so 0 stands for no hit and decides the status at the end.
  int nearest = 0;
  if (factory)
    VEXXHContext::Run([&] {
      const VEXTemporary<VEXCurve> curve(factory->CreateLine(line.GetOrigin(), line.GetDirection()));
      const std::unique_ptr<VEXIntersection> meeting(CreateIntersection(factory, curve, surface, 0));
      for (int i = 1; i <= meeting->GetNumberOfPoints(); ++i)
        if (nearest == 0 ||
            meeting->GetMathPoint(i).DistanceTo(reference) < meeting->GetMathPoint(nearest).DistanceTo(reference))
          nearest = i;
      // The 2 selects the second operand of the intersection, which is the surface.
      if (nearest > 0)
        meeting->GetParam(nearest, 2, param);
    });
  return nearest > 0 ? 0 : 1;
}

// Looks for a point of the body on a circle laid round the given point. The status is 0 whenever
// there is a body, even if nothing was found, so the caller should set result beforehand.
int OffsetPointOnBody(VEXGeoFactory* factory, VEXBody* body, const VEXMathPoint& point,
                      const VEXMathDirection& direction, VEXMathPoint& result) {
  if (!body)
    return 1;
  if (!factory)
    return 0;
  const VEXKyTopologicalContext context;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXCurve> circle(factory->CreateCircle(VEXMathPlane(point, direction), 2.0));
    VEXEdge* edge = nullptr;
    const VEXTemporary<VEXBody> round = context.Temporary(CreateEdgeFromCurve(factory, circle, edge));
    if (!round)
      return;
    const std::unique_ptr<VEXHybIntersect> intersect(VEXCreateTopIntersect(factory, context, round, body));
    intersect->Run();
    const VEXTemporary<VEXBody> common = context.Temporary(intersect->GetResult());
    const VEXDomain* first = common ? common->GetDomain(1) : nullptr;
    // GetPointFromBody reads the first domain too, so the check of its dimension applies to the
    // point returned.
    const VEXPoint* met = first && first->GetDimension() == 0 ? GetPointFromBody(common) : nullptr;
    // A hit nearer than 0.01 is taken as the point itself and leaves result unchanged.
    if (met && met->GetMathPoint().DistanceTo(point) >= 0.01)
      result = met->GetMathPoint();
  });
  return 0;
}
