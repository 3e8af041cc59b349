/*
 * Builds curves and wires on faces: lines along the borders of a surface, straight curves in
 * parameter space, isoparametric wires, and the part of a curve that lies on a face. The border
 * functions reduce a curve to a direction and a position across it, then choose the nearer side of
 * the surface. The wire functions make a temporary edge from the curve, split it against the face
 * and keep the piece nearest the picked point. SplitCell uses the same kind of edge to cut the
 * face itself. An isoparametric wire is a line that is handed to CreateWireOnFace.
 */
#include "VEXKyTopologyServices.h"

#include <memory>

#include "VEXKyTopologicalContext.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

// Borders of a surface

namespace {

/// How a curve runs on its surface: along u or along v, and where its middle lies across.
struct Course {
  bool alongU;
  double across;
};

// Only the two ends are compared, each difference divided by its range. From (0, 2) to (10, 4)
// with ranges of 1 the course is along u, as 10 exceeds 2, and lies at v 3. With ranges 100 and 4
// it is along v, as 0.1 is less than 0.5, and lies at u 5. A tie, as for a closed curve, counts as
// along v.
Course CourseOf(const VEXPCurve* curve, const VEXCrvLimits& part, double uRange = 1, double vRange = 1) {
  VEXSurParam start, end;
  curve->EvalParam(part.GetLow(), start);
  curve->EvalParam(part.GetHigh(), end);
  const bool alongU = std::abs(start.GetU() - end.GetU()) / uRange > std::abs(start.GetV() - end.GetV()) / vRange;
  return {alongU, alongU ? (start.GetV() + end.GetV()) / 2 : (start.GetU() + end.GetU()) / 2};
}

/// The low or the high limit across a course.
double SideOf(const VEXSurLimits& limits, bool alongU, bool high) {
  const VEXSurParam& corner = high ? limits.GetHigh() : limits.GetLow();
  return alongU ? corner.GetV() : corner.GetU();
}

// Between limits 0 and 10, a course at 3 is 7 from the high side and 3 from the low one, so it is
// low; one at 5 is high.
bool IsNearHighSide(const Course& course, const VEXSurLimits& limits) { // halfway too
  return std::abs(course.across - SideOf(limits, course.alongU, true)) <=
         std::abs(course.across - SideOf(limits, course.alongU, false));
}

VEXPLine* LineAlongBorder(VEXGeoFactory* factory, VEXSurface* surface, const VEXSurLimits& limits, bool alongU,
                          bool high) {
  // The ratios 0 and 1 stand for the low and high limit, and the flag converts to one of them.
  // Along u on the high side the line runs from (0, 1) to (1, 1), from low to high whichever way
  // the original curve went.
  VEXSurParam start, end;
  start.SetParam(alongU ? 0 : high, alongU ? high : 0, limits);
  end.SetParam(alongU ? 1 : high, alongU ? high : 1, limits);
  return factory ? factory->CreatePLine(surface, start, end) : nullptr;
}

/// The curve of an edge on a surface, or the one it has elsewhere, with the edge's limits; null for a curve in space.
VEXPCurve* CurveOf(VEXEdge* edge, VEXSurface* surface, VEXCrvLimits& limits) {
  // The curve must be found before the limits are asked for, since they are parameters on that
  // very curve. The caller's limits are written only on success.
  VEXCurve* curve = surface ? GetRefCurve(edge, surface) : nullptr;
  if (!curve)
    curve = GetRefCurve(edge);
  VEXCrvParam start, end;
  auto* on = dynamic_cast<VEXPCurve*>(curve);
  if (!on || !GetLimitsOfEdge(edge, curve, start, end))
    return nullptr;
  limits = VEXCrvLimits(start, end);
  return on;
}

/// Does another border of the face that runs the same way lie nearer that side of the surface?
bool IsSideTaken(VEXFace* face, const Course& course, double side) {
  int count = 0;
  const std::unique_ptr<VEXEdge*[]> edges(GetFaceBoundaries(face, count));
  for (int i = 0; i < count; ++i) {
    VEXCrvLimits limits;
    const VEXPCurve* curve = CurveOf(edges[i], face->GetSurface(), limits);
    // An edge without a usable curve borrows the course under test, and equal distance is not
    // nearer, so it never takes the side. For the same reason the edge under test does not
    // displace itself.
    const Course other = curve ? CourseOf(curve, limits) : course;
    if (other.alongU == course.alongU && std::abs(other.across - side) < std::abs(course.across - side))
      return true;
  }
  return false;
}

} // namespace

VEXPLine* CreatePLineOnBasicSurface(VEXGeoFactory* factory, VEXPCurve* curve) {
  VEXSurface* surface = curve ? curve->GetSurface() : nullptr;
  if (!surface)
    return nullptr;
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXCrvLimits whole;
  curve->GetLimits(whole);
  const Course course = CourseOf(curve, whole);
  return LineAlongBorder(factory, surface, limits, course.alongU, IsNearHighSide(course, limits));
}

// With a face the line is made on the face's surface, otherwise on that of the curve.
VEXPLine* CreatePLineOnBasicSurface(VEXGeoFactory* factory, VEXEdge* edge, VEXFace* face) {
  VEXCrvLimits part;
  const VEXPCurve* curve = edge ? CurveOf(edge, face ? face->GetSurface() : nullptr, part) : nullptr;
  VEXSurface* surface = face ? face->GetSurface() : curve ? curve->GetSurface() : nullptr;
  if (!curve || !surface)
    return nullptr;
  VEXSurLimits limits;
  // Course and side are measured within the limits of the surface that carries the curve. The
  // limits are read again below for the surface that gets the line, which may be another one.
  curve->GetSurface()->GetLimits(limits);
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  const Course course = CourseOf(curve, part, uHigh - uLow, vHigh - vLow);
  bool high = IsNearHighSide(course, limits);
  surface->GetLimits(limits);
  // Two borders along u at v 1 and v 3, on a surface from 0 to 10, both lie nearer the low side.
  // The one at 3 finds the other closer to 0 and moves to the high side, so they do not end on the
  // same line.
  if (face && IsSideTaken(face, course, SideOf(limits, course.alongU, high)))
    high = !high;
  return LineAlongBorder(factory, surface, limits, course.alongU, high);
}

// Curves and wires

VEXPNurbs* CreatePNurbsCurve(VEXGeoFactory* factory, const VEXSurParam& first, const VEXSurParam& second,
                             VEXSurface* surface, int degree) {
  // A degree below 1 is refused, which also keeps the division by it defined.
  if (!surface || !factory || degree < 1)
    return nullptr;
  // Poles are evenly spaced pairs of u and v: degree 2 from (0, 0) to (4, 2) gives 0, 0, 2, 1, 4,
  // 2. That makes a straight line in parameter space at any degree.
  std::vector<double> poles;
  for (int i = 0; i <= degree; ++i) {
    const double ratio = double(i) / degree;
    poles.push_back(first.GetU() + ratio * (second.GetU() - first.GetU()));
    poles.push_back(first.GetV() + ratio * (second.GetV() - first.GetV()));
  }
  const std::vector<double> weights(poles.size() / 2, 1.0);
  return factory->CreatePNurbs(VEXKnotVector(degree), 0, poles.data(), weights.data(), surface, 1);
}

namespace {

/// Faces such as threads run on over several turns of their surface. A line over more than one comes in pieces, so it
/// is the turn round a place.
void KeepWithinTurn(double& low, double& high, double at, double turn) {
  // The small margin keeps a range of one full turn whole despite rounding. With a turn of 360, a
  // range of 0 to 1080 around 500 becomes 320 to 680.
  if (high - low <= turn * (1 + 1e-9))
    return;
  low = at - turn / 2;
  high = at + turn / 2;
}

} // namespace

VEXBody* CreateIsoparameter(VEXFace* face, const VEXSurParam& param, const VEXMathPoint& picked, int direction) {
  VEXGeoFactory* factory = face ? face->GetContainer() : nullptr;
  VEXSurface* surface = factory ? face->GetSurface() : nullptr;
  VEXBody* wire = nullptr;
  if (surface)
    VEXXHContext::Run([&] {
      VEXSurLimits limits, whole;
      face->GetLimits(limits);
      surface->GetLimits(whole);
      double uLow, vLow, uHigh, vHigh, uFirst, vFirst, uLast, vLast;
      limits.GetExtremities(uLow, vLow, uHigh, vHigh);
      whole.GetExtremities(uFirst, vFirst, uLast, vLast);
      // Limits are narrowed round the parameter before one direction is pinned to it. Direction 2
      // fixes v and runs along u; any other value fixes u.
      KeepWithinTurn(uLow, uHigh, param.GetU(), uLast - uFirst);
      KeepWithinTurn(vLow, vHigh, param.GetV(), vLast - vFirst);
      if (direction == 2)
        vLow = vHigh = param.GetV();
      else
        uLow = uHigh = param.GetU();
      const VEXTemporary<VEXPCurve> line(
          factory->CreatePLine(surface, surface->CreateParam(uLow, vLow), surface->CreateParam(uHigh, vHigh)));
      int status = 0;
      wire = CreateWireOnFace(face, line, picked, status);
    });
  return wire;
}

namespace {

/// Of the pieces of a wire that lie on a face the one nearest a point.
VEXEdge* PieceAt(VEXWire* wire, VEXFace* face, const VEXMathPoint& point, const VEXKyTopologicalContext& context) {
  // Both arrays are allocated by the split and owned here. They start null with a count of 0, so a
  // failed split finds no piece.
  VEXCell** cells = nullptr;
  short* positions = nullptr;
  int count = 0;
  VEXXHContext::Run(
      [&] { count = VEXTopologicalOperator(face->GetContainer(), context).SplitWire(wire, face, cells, positions); });
  const std::unique_ptr<VEXCell*[]> pieces(cells);
  const std::unique_ptr<short[]> codes(positions);
  VEXEdge* nearest = nullptr;
  double least = VEXMathInfinite;
  for (int i = 0; i < count; ++i) {
    auto* edge = dynamic_cast<VEXEdge*>(pieces[i]);
    if (!edge || codes[i] == 1)
      continue;
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    // The projection is bounded by the ends of the piece, not by the whole curve. Without a foot
    // the distance equals the least so far and the piece is passed over; of equally near pieces
    // the first wins.
    const VEXTemporary<VEXPointOnCurve> foot(CreateProjectionOnCrv(edge->GetCurve(), point, VEXCrvLimits(start, end)));
    if (const double distance = foot ? foot->GetMathPoint().DistanceTo(point) : least; distance < least) {
      least = distance;
      nearest = edge;
    }
  }
  return nearest;
}

/// Curves of one kind give way to a straight line between their ends: a wire on it, or null for all others.
VEXBody* CreateStraightWire(VEXEdge* edge, const VEXSurface* surface, const VEXKyTopologicalContext& context) {
  constexpr unsigned kind = 0x03740004;
  int count = 0;
  const std::unique_ptr<VEXCurve*[]> curves(GetCurves(edge, count));
  // A single curve is taken whatever its kind or surface, and its kind is tested further down.
  // Among several, the first of this kind that lies on the given surface is chosen.
  VEXCurve* curve = count == 1 ? curves[0] : nullptr;
  for (int i = 0; i < count && count > 1 && !curve; ++i)
    if (const auto* on = dynamic_cast<VEXPCurve*>(curves[i]); on && on->IsATypeOf(kind) && on->GetSurface() == surface)
      curve = curves[i];
  const auto* on = dynamic_cast<VEXPCurve*>(curve);
  VEXCrvParam start, end;
  if (!on || !on->IsATypeOf(kind) || !GetLimitsOfEdge(edge, curve, start, end))
    return nullptr;
  VEXSurParam from, to;
  on->EvalParam(start, from);
  on->EvalParam(end, to);
  const VEXTemporary<VEXCurve> line(CreatePNurbsCurve(edge->GetContainer(), from, to, on->GetSurface(), 1));
  VEXEdge* made = nullptr;
  return CreateEdgeFromCurve(edge->GetContainer(), line, made, nullptr, context);
}

} // namespace

// Null when the curve gives no edge, when the edge is shorter than the resolution of the factory,
// or when no piece lies on the face. The status argument is not written.
VEXBody* CreateWireOnFace(VEXFace* face, VEXPCurve* curve, const VEXMathPoint& picked, int&, VEXTopData* data) {
  VEXGeoFactory* factory = face && curve ? face->GetContainer() : nullptr;
  if (!factory)
    return nullptr;
  const VEXKyTopologicalContext context(data);
  VEXEdge* edge = nullptr;
  // Mode 0 removes the whole wire at the end but leaves the geometry under it, because the
  // returned body may be built on a piece of it.
  const VEXTemporary<VEXBody> whole = context.Temporary(CreateEdgeFromCurve(factory, curve, edge, nullptr, context), 0);
  if (!whole || !edge || edge->GetLength() < factory->GetResolution())
    return nullptr;
  VEXEdge* piece = PieceAt(static_cast<VEXWire*>(whole->GetDomain(1)), face, picked, context);
  VEXTopCutting::DesactivateCutting(whole);
  if (!piece)
    return nullptr;
  if (VEXBody* straight = CreateStraightWire(piece, face->GetSurface(), context))
    return straight;
  // The piece itself becomes the cell of the new wire; it is not copied.
  VEXBody* body = factory->CreateBody(1, "Unknown");
  VEXDomain* wire = body->CreateDomain(1);
  wire->AddCell(piece, 1);
  body->AddDomain(wire, 3);
  return body;
}

// Answers 1 only if the face falls into more than one. The face is cut only when the curve gives
// exactly one piece on it; any other count, or a failure, leaves 0.
unsigned char SplitCell(VEXFace* face, VEXPCurve* curve) {
  VEXGeoFactory* factory = face && curve ? face->GetContainer() : nullptr;
  int faces = 0;
  if (factory)
    VEXXHContext::Run([&] {
      const VEXKyTopologicalContext context;
      VEXEdge* edge = nullptr;
      const VEXTemporary<VEXBody> cut =
          context.Temporary(CreateEdgeFromCurve(factory, curve, edge, nullptr, context), 0);
      VEXEdge** parts = nullptr;
      short* codes = nullptr;
      VEXTopologicalOperator edit(factory, context);
      const int count = edge ? edit.SplitEdge(edge, face, parts, codes) : 0;
      const std::unique_ptr<VEXEdge*[]> ownParts(parts);
      const std::unique_ptr<short[]> ownCodes(codes);
      if (count == 1)
        faces = edit.DisconnectFace(face, cut);
    });
  return faces > 1;
}
