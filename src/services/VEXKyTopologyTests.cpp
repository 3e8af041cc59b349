/*
 * Answers questions about how cells, curves and surfaces lie to each other. The tests of cells
 * narrow a body to its single cell, then judge an edge by its ends and a face by its borders,
 * which pass through IsAKindOfSurfaceBorder and, from there, IsAKindOfIsopar. The tests of curves
 * on surfaces share one pattern: take the ends or the box of the curve in parameters, take the
 * bounds of the surface, and compare them. The tolerance is fixed in AreOppositeCurves and
 * GetDegreeAlongPCurve; elsewhere Nearness derives it from the factory's resolution.
 */
#include <array>
#include <memory>

#include "VEXKyTopologicalContext.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

void Tell(VEXKyBasicElementType* type, VEXKyBasicElementType reason) {
  if (type)
    *type = reason;
}

bool IsNear(double a, double b, double near) { return std::abs(a - b) <= near; }

// Domains and cells count from 1. Null stands for a null body, for no or several domains, and for
// a domain with no or several cells, so callers need a single test.
VEXCell* OnlyCell(const VEXBody* body) {
  const VEXDomain* domain = body && body->GetNumberOfDomains() == 1 ? body->GetDomain(1) : nullptr;
  return domain && domain->GetNumberOfCells() == 1 ? domain->GetCell(1) : nullptr;
}

VEXPCurve* FirstCurveOnSurface(VEXEdge* edge) { return dynamic_cast<VEXPCurve*>(GetFirstCurve(edge)); }

struct Rectangle {
  double uLow, vLow, uHigh, vHigh;

  explicit Rectangle(const VEXSurLimits& limits) { limits.GetExtremities(uLow, vLow, uHigh, vHigh); }
  explicit Rectangle(const VEXSurface* surface) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  }
  double GetWidth() const { return uHigh - uLow; }
  double GetHeight() const { return vHigh - vLow; }
};

// The first entry lies at the curve's low parameter and the second at its high one, whatever their
// order in u or v. Callers that measure an extent therefore take absolute differences.
std::array<VEXSurParam, 2> EndsOf(const VEXPCurve* curve) {
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  std::array<VEXSurParam, 2> ends;
  curve->EvalParam(limits.GetLow(), ends[0]);
  curve->EvalParam(limits.GetHigh(), ends[1]);
  return ends;
}

/// By how much parameters differ over a length in space, beside a curve. Its ends don't tell: they may lie in a pole.
struct Nearness {
  double u = VEXMathInfinite, v = VEXMathInfinite;

  // Divides the length by the speed of the surface in u and v at three inner points and keeps the
  // smallest quotient. With a length of 0.001 and du norms of 10, 20 and 10, u becomes 0.001 / 20
  // = 0.00005. The curve must not be null.
  Nearness(const VEXPCurve* curve, double length) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    for (const double ratio : {0.25, 0.5, 0.75}) {
      VEXCrvParam at;
      VEXSurParam place;
      VEXMathVector du, dv;
      at.SetParam(ratio, limits);
      curve->EvalParam(at, place);
      curve->GetSurface()->EvalFirstDeriv(place, du, dv);
      // The floor keeps a vanishing derivative from dividing by zero. Such a sample gives a huge
      // quotient, which loses against that of a regular sample.
      u = std::min(u, length / std::max(du.Norm(), 1e-12));
      v = std::min(v, length / std::max(dv.Norm(), 1e-12));
    }
  }
};

bool FindBox(const VEXPCurve* curve, VEXSurLimits& box) {
  VEXXHContext::Run([&] { curve->GetBox(box); });
  return box.GetStatus() == 0;
}

} // namespace

// Basic cells

unsigned char IsABasicBody(VEXBody* body, int dimension, VEXKyBasicElementType* type) {
  VEXCell* cell = OnlyCell(body);
  if (!cell) {
    // Names the first condition that failed: a body, exactly one domain, exactly one cell.
    Tell(type, !body ? VEXKyNoBasicElement : body->GetNumberOfDomains() != 1 ? VEXKySeveralDomains : VEXKySeveralCells);
    return 0;
  }
  auto* face = dynamic_cast<VEXFace*>(cell);
  auto* edge = dynamic_cast<VEXEdge*>(cell);
  const bool isVertex = dynamic_cast<VEXVertex*>(cell);
  if (dimension == 2 && face)
    return IsABasicFace(face, type, 0);
  if (dimension == 0 && isVertex)
    return 1;
  if (dimension >= 0 && dimension <= 2)
    Tell(type, VEXKyNoBasicElement);
  // A lone vertex passes for dimension 0 and for dimension 1, an edge only for 1. With a single
  // cell, a dimension outside 0 to 2 answers 0 and leaves the type untouched.
  return dimension == 1 && (edge ? IsABasicEdge(edge) : isVertex);
}

unsigned char IsABasicCell(VEXCell* cell, VEXKyBasicElementType* type) {
  if (auto* face = dynamic_cast<VEXFace*>(cell))
    return IsABasicFace(face, type, 0);
  if (auto* edge = dynamic_cast<VEXEdge*>(cell))
    return IsABasicEdge(edge);
  if (dynamic_cast<VEXVertex*>(cell))
    return 1;
  Tell(type, VEXKyNoBasicElement);
  return 0;
}

// Compares ends by length along the reference curve, not by parameter, so that the resolution
// applies directly. Either direction counts: on a curve bounded by 0 and 10, an edge from 10 to 0
// passes like one from 0 to 10, while one from 0 to 5 fails unless the rest is shorter than the
// resolution.
unsigned char IsABasicEdge(VEXEdge* edge) {
  const VEXCurve* curve = edge && edge->GetCurve() ? edge->GetCurve()->GetReferenceCurve() : nullptr;
  const VEXGeoFactory* factory = edge ? edge->GetContainer() : nullptr;
  if (!curve || !factory || dynamic_cast<const VEXLine*>(curve))
    return 0;
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  VEXCrvParam low, high, start, end;
  limits.GetExtremities(low, high);
  edge->GetParams(start, end);
  const VEXMassProperties1D along(const_cast<VEXCurve*>(curve), nullptr);
  const auto isNear = [&](const VEXCrvParam& a, const VEXCrvParam& b) {
    return std::abs(along.GetRoughLengthFromParams(a, b)) <= factory->GetResolution();
  };
  return (isNear(start, low) && isNear(end, high)) || (isNear(start, high) && isNear(end, low));
}

unsigned char IsABasicFace(VEXFace* face, VEXKyBasicElementType* type, int allowMoreBorders) {
  if (!face || !face->GetSurface() || dynamic_cast<VEXPlane*>(face->GetSurface())) {
    Tell(type, face && face->GetSurface() ? VEXKyOnPlane : VEXKyNoBasicElement);
    return 0;
  }
  int number = 0;
  for (const VEXCellIterator::Entry& border : face->GetBorders()) {
    // The fifth border is reported once, however many follow. If more are allowed the loop goes
    // on, so the type can hold this reason although the answer is 1; callers must go by the
    // answer.
    if (++number == 5) {
      Tell(type, VEXKyMoreThanFourBorders);
      if (!allowMoreBorders)
        return 0;
    }
    const auto* edge = static_cast<VEXEdge*>(border.cell);
    // An edge between two faces can have a curve on each, hence the question for this face and
    // side. A border without such a curve is passed over, not refused.
    VEXPCurve* on = edge->GetPCurve(face, edge->GetSide(face));
    if (on && !IsAKindOfSurfaceBorder(on, type))
      return 0;
  }
  return 1;
}

unsigned char IsABreakableBody(VEXBody* body) {
  const VEXCell* cell = OnlyCell(body);
  return dynamic_cast<const VEXFace*>(cell) || dynamic_cast<const VEXEdge*>(cell);
}

unsigned char IsABodyIsolated(VEXBody* body, VEXGeometry* geometry) {
  if (!body)
    return 0;
  const VEXIsolateAnalysis analysis(body);
  return analysis.IsIsolated() && (!geometry || analysis.IsIsolated(geometry));
}

unsigned char IsACrossFullShellEdge(VEXBody* body, VEXEdge* edge) {
  int numberOfFaces = 0;
  const std::unique_ptr<VEXFace*[]> faces(GetFaces(edge, body, numberOfFaces));
  if (numberOfFaces != 2)
    return 0;
  // The shared edge is exempt; the other three borders are judged on their first curve. If that is
  // no curve on a surface, the cast gives null and the face fails.
  const auto hasFullBorders = [edge](VEXFace* face) {
    int count = 0;
    const std::unique_ptr<VEXEdge*[]> borders(GetFaceBoundaries(face, count));
    return count == 4 && std::all_of(borders.get(), borders.get() + count, [edge](VEXEdge* border) {
             return border == edge || IsAKindOfSurfaceBorder(FirstCurveOnSurface(border));
           });
  };
  return hasFullBorders(faces[0]) && hasFullBorders(faces[1]);
}

// Curves on surfaces

unsigned char IsAKindOfIsopar(VEXPCurve* curve) {
  VEXSurLimits limits;
  const VEXGeoFactory* factory = curve ? curve->GetContainer() : nullptr;
  if (!factory || !FindBox(curve, limits))
    return 0;
  const Rectangle box(limits);
  const Nearness near(curve, factory->GetResolution());
  // A curve of constant u has a box of almost no width: 0.00001 by 10 passes when near.u is
  // 0.00005. One thin side is enough.
  return box.GetWidth() <= near.u || box.GetHeight() <= near.v;
}

unsigned char IsAKindOfIsopar(VEXEdge* edge) { return IsAKindOfIsopar(FirstCurveOnSurface(edge)); }

unsigned char IsAKindOfSurfaceBorder(VEXPCurve* curve, VEXKyBasicElementType* type) {
  if (!curve)
    return 0;
  if (!IsAKindOfIsopar(curve)) {
    Tell(type, VEXKyBorderNotIsoparametric);
    return 0;
  }
  // The curve is known to follow one parameter by now, so one end in a corner proves that it runs
  // along a border. On a surface from 0 to 10 both ways, (0, 0) to (0, 4) passes by its first end;
  // (0, 4) to (10, 4) reaches two borders but no corner and is refused.
  const Rectangle whole(curve->GetSurface());
  // IsAKindOfIsopar has already refused a curve without a container, so it can be used here
  // without a test.
  const Nearness near(curve, curve->GetContainer()->GetResolution());
  for (const VEXSurParam& end : EndsOf(curve))
    if ((IsNear(end.GetU(), whole.uLow, near.u) || IsNear(end.GetU(), whole.uHigh, near.u)) &&
        (IsNear(end.GetV(), whole.vLow, near.v) || IsNear(end.GetV(), whole.vHigh, near.v)))
      return 1;
  Tell(type, VEXKyBorderInsideSurface);
  return 0;
}

unsigned char IsACrossPCurve(VEXPCurve* curve) {
  const VEXGeoFactory* factory = curve ? curve->GetContainer() : nullptr;
  if (!factory)
    return 0;
  const Nearness near(curve, 2 * factory->GetResolution());
  const Rectangle whole(curve->GetSurface());
  const auto [from, to] = EndsOf(curve);
  const double du = std::abs(to.GetU() - from.GetU()), dv = std::abs(to.GetV() - from.GetV());
  // Spanning the full width or the full height is enough. On a surface 10 wide and 5 high, (0, 2)
  // to (10, 3) has du = 10 and goes on to the corner test, where (0, 0) to (10, 3) would fail.
  if (!IsNear(du, std::abs(whole.GetWidth()), near.u) && !IsNear(dv, std::abs(whole.GetHeight()), near.v))
    return 0;
  const auto isCorner = [&](const VEXSurParam& end) {
    const auto touches = [](double t, double low, double high, double within) {
      return std::abs(t - low) < within || std::abs(t - high) < within;
    };
    return touches(end.GetU(), whole.uLow, whole.uHigh, near.u) && touches(end.GetV(), whole.vLow, whole.vHigh, near.v);
  };
  return !isCorner(from) && !isCorner(to);
}

unsigned char IsAnEdgeToEdgeCurve(VEXPCurve* curve) {
  const VEXGeoFactory* factory = curve ? curve->GetContainer() : nullptr;
  if (!factory)
    return 0;
  const Nearness near(curve, factory->GetResolution());
  const Rectangle whole(curve->GetSurface());
  int touched = 0;
  for (const VEXSurParam& end : EndsOf(curve)) {
    // An end on a low border adds one, and so does an end on a high border. On a surface from 0 to
    // 10 both ways, (0, 3) to (4, 10) gives 1 + 1 and passes, so neighbouring borders count here,
    // unlike in IsACrossPCurve.
    touched += IsNear(end.GetU(), whole.uLow, near.u) || IsNear(end.GetV(), whole.vLow, near.v);
    touched += IsNear(end.GetU(), whole.uHigh, near.u) || IsNear(end.GetV(), whole.vHigh, near.v);
  }
  return touched >= 2;
}

unsigned char AreOppositeCurves(VEXPCurve* first, VEXPCurve* second) {
  VEXSurLimits firstLimits, secondLimits;
  if (!first || !second || !FindBox(first, firstLimits) || !FindBox(second, secondLimits))
    return 0;
  // Measured in parameters, not in length. The bounds come from the first curve's surface, so the
  // second curve has to lie on the same one for the answer to mean anything.
  constexpr double near = 0.001;
  const Rectangle whole(first->GetSurface()), one(firstLimits), other(secondLimits);
  const auto areOpposite = [](double a, double b, double low, double high) {
    return (IsNear(a, low, near) && IsNear(b, high, near)) || (IsNear(a, high, near) && IsNear(b, low, near));
  };
  // The second curve's box picks the direction, and the first must be thin in the same one. With u
  // from 0 to 10, curves at u = 0 and u = 10 are opposite, two at u = 0 are not.
  if (IsNear(other.uLow, other.uHigh, near))
    return IsNear(one.uLow, one.uHigh, near) && areOpposite(one.uHigh, other.uHigh, whole.uLow, whole.uHigh);
  if (IsNear(other.vLow, other.vHigh, near))
    return IsNear(one.vLow, one.vHigh, near) && areOpposite(one.vHigh, other.vHigh, whole.vLow, whole.vHigh);
  return 0;
}

int GetDegreeAlongPCurve(VEXPCurve* curve) {
  const auto* surface = dynamic_cast<VEXNurbsSurface*>(curve ? curve->GetSurface() : nullptr);
  if (!surface)
    return 0;
  const auto [from, to] = EndsOf(curve);
  const double du = std::abs(to.GetU() - from.GetU());
  // A curve whose ends differ in u by the full width, to within 0.01, runs along u; any other is
  // taken to run along v. On a width of 10, a du of 10 reads the u degree and a du of 0 the v
  // degree.
  const bool alongV = std::abs(du - Rectangle(surface).GetWidth()) >= 0.01;
  return (alongV ? surface->GetKnotVectorV() : surface->GetKnotVectorU())->GetDegree();
}

// Geometry

namespace {

bool IsNupbsEdge(const VEXEdge* edge, bool curvesOnly) {
  VEXEdgeCurveIterator leaves(edge->GetCurve());
  leaves.SetLeafScan(1);
  while (const VEXCurve* leaf = leaves.Next()) {
    const auto* nurbs = dynamic_cast<const VEXNurbsCurve*>(leaf);
    const auto* onSurface = dynamic_cast<const VEXPNurbs*>(leaf);
    // Each leaf must be a spline without weights. Splines on a surface count too, unless
    // curvesOnly restricts the test to those in space.
    if (!(nurbs && !nurbs->IsRational()) && !(onSurface && !onSurface->IsRational() && !curvesOnly))
      return false;
  }
  return true;
}

bool IsNupbsCell(const VEXCell* cell, bool curvesOnly) {
  if (const auto* edge = dynamic_cast<const VEXEdge*>(cell))
    return edge->GetCurve() && IsNupbsEdge(edge, curvesOnly);
  const auto* face = dynamic_cast<const VEXFace*>(cell);
  const auto* surface = dynamic_cast<VEXNurbsSurface*>(face ? face->GetSurface() : nullptr);
  // Vertices end up here with a null surface and fail, and so does a body that lists one among its
  // cells. For faces curvesOnly makes no difference.
  return surface && !surface->IsRational();
}

} // namespace

unsigned char IsANupbsBody(VEXBody* body, unsigned char curvesOnly) {
  if (!body || body->GetNumberOfDomains() == 0)
    return 0;
  for (int i = 1; i <= body->GetNumberOfDomains(); ++i)
    for (int k = 1; k <= body->GetDomain(i)->GetNumberOfCells(); ++k)
      if (!IsNupbsCell(body->GetDomain(i)->GetCell(k), curvesOnly))
        return 0;
  return 1;
}

unsigned char IsAnExtrapolatedSurface(VEXSurface* surface) {
  const VEXKnotVector* u = surface ? surface->GetKnotVectorU() : nullptr;
  const VEXKnotVector* v = surface ? surface->GetKnotVectorV() : nullptr;
  return (u && u->GetExtrapolation()) || (v && v->GetExtrapolation());
}

void IsAPlaneCurve(VEXCurve* curve, double tolerance, VEXCurveAffineSupport::AffineSpace& space, unsigned char& planar,
                   VEXMathPlane& plane, VEXSoftwareConfiguration* configuration) {
  // Without a curve or its container none of the outputs is written, so the caller has to set them
  // beforehand.
  VEXGeoFactory* factory = curve ? curve->GetContainer() : nullptr;
  if (!factory)
    return;
  const std::unique_ptr<VEXCurveAffineSupport> support(VEXCreateCurveAffineSupport(factory, configuration, curve, 1));
  support->SetTolerance(tolerance);
  support->Run();
  space = support->GetAffineSpace();
  planar = space == VEXCurveAffineSupport::Plane || space == VEXCurveAffineSupport::Line;
  if (space == VEXCurveAffineSupport::Plane) {
    plane = support->GetPlane();
  } else if (planar) { // one of the planes through the line
    const VEXMathLine line = support->GetLine();
    const VEXMathDirection along = line.GetDirection();
    plane = VEXMathPlane(line.GetOrigin(), along, along ^ (along.IsParallel(VEXMathI) ? VEXMathJ : VEXMathI));
  }
}

unsigned char AreConfusedSurfaces(VEXSurface* first, VEXSurface* second) {
  if (first == second)
    return 1;
  // Each ratio is applied to the surface's own limits, so different parameter ranges can still
  // match: ratio 0.2 means 0.2 on a range of 0 to 1 and 2 on one of 0 to 10.
  const auto pointOf = [](const VEXSurface* surface, double ratioU, double ratioV) {
    if (!surface)
      return VEXMathPoint();
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXSurParam param;
    param.SetParam(ratioU, ratioV, limits);
    return surface->EvalPoint(param);
  };
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 5; ++j)
      if (pointOf(first, i / 5.0, j / 5.0).DistanceTo(pointOf(second, i / 5.0, j / 5.0)) >= 0.0001)
        return 0;
  return 1;
}

int GetInfoPositionOnSegment(VEXSurface* surface, const VEXSurParam& param) {
  if (!surface)
    return 0;
  VEXSurLimits limits;
  surface->GetLimits(param, limits);
  const Rectangle patch(limits);
  // The comparison is exact, without a tolerance: only a parameter that equals a bound of its
  // patch counts.
  const bool onU = param.GetU() == patch.uLow || param.GetU() == patch.uHigh;
  const bool onV = param.GetV() == patch.vLow || param.GetV() == patch.vHigh;
  return (onU ? 1 : 0) + (onV ? 2 : 0);
}
