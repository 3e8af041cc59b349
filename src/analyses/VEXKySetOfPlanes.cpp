/*
 * Fills a set with planes from flat faces, points, distances or places along curves, and then
 * makes a face body from each plane. An update clears the set before it adds planes and makes the
 * bodies last, so one that returns early leaves the set empty. Spreading across shapes measures
 * their common box along the reference normal, then passes rounded distances to the update that
 * counts from start to end. Updates across curves turn edges into spans, find a parameter on the
 * curve and build the plane from the derivatives there.
 */
#include "VEXKySetOfPlanes.h"

#include <map>

#include "VEXCldBody.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

enum Spacing { ByNumber = 2, ByStep = 3 };
constexpr double MostPlanes = 10000; // each is a face and, later, a section

/// Whole steps towards 0. What a rounding error lacks counts as there.
double CountSteps(double length, double step) {
  // 0.3 / 0.1 comes out just below 3 in floating point; the small push away from 0 makes it 3
  // steps instead of 2.
  const double steps = length / step;
  return std::trunc(steps + std::copysign(1e-6, steps));
}

VEXListPtrVEXCell CellsOf(const VEXBody* body, int dimension) {
  VEXListPtrVEXCell cells;
  if (body)
    body->GetAllCells(cells, dimension);
  return cells;
}

void AddBox(const VEXGeometry* geometry, VEXMathBox& all) {
  VEXXHContext::Run([&] {
    VEXMathBox box;
    geometry->GetBoundingBox(box);
    all.Add(box);
  });
}

/// The box of a face on a spline holds the control points of whole patches, however little of them the face has.
void AddPlaces(const VEXFace* face, const VEXNurbsSurface* surface, VEXMathBox& all) {
  // The box is taken from 101 by 101 points on the surface, evenly spaced between the extreme
  // parameters of the face. Bulges between these points are not seen, and places in the rectangle
  // that the face leaves out still count.
  VEXXHContext::Run([&] {
    constexpr int last = 100;
    VEXSurLimits limits;
    face->GetLimits(limits);
    double uLow, vLow, uHigh, vHigh;
    limits.GetExtremities(uLow, vLow, uHigh, vHigh);
    std::vector<double> u, v;
    for (int i = 0; i <= last; ++i) {
      u.push_back(std::lerp(uLow, uHigh, double(i) / last));
      v.push_back(std::lerp(vLow, vHigh, double(i) / last));
    }
    VEXMathGridOfPoints places;
    surface->EvalGrid(u, v, &places, nullptr);
    for (int i = 0; i <= last; ++i)
      for (int j = 0; j <= last; ++j)
        all.Add(places(i, j));
  });
}

void AddBoxes(const VEXBody* body, VEXMathBox& all) {
  for (const VEXCell* cell : CellsOf(body, 2)) {
    const auto* face = static_cast<const VEXFace*>(cell);
    if (const auto* surface = dynamic_cast<const VEXNurbsSurface*>(face->GetSurface()))
      AddPlaces(face, surface, all);
    else
      AddBox(face, all);
  }
}

} // namespace

/// The part of a curve that an edge covers, in the way of its wire.
struct VEXKySetOfPlanes::Span {
  VEXCurve* curve;
  VEXCrvParam start, end;

  /// With an orientation of 0 it runs as its curve.
  static std::optional<Span> Of(VEXEdge* edge, short orientation = 0) {
    VEXCurve* curve = edge && edge->GetCurve() ? edge->GetCurve()->GetReferenceCurve() : nullptr;
    VEXCrvParam start, end;
    if (!curve || !GetLimitsOfEdge(edge, curve, start, end))
      return {};
    // The orientation in a wire decides the direction. Without one, the span runs from the lower
    // parameter to the higher.
    const bool isTurned = orientation ? orientation < 0 : end < start;
    return isTurned ? Span{curve, end, start} : Span{curve, start, end};
  }
  VEXCrvLimits GetLimits() const { return start < end ? VEXCrvLimits(start, end) : VEXCrvLimits(end, start); }
  double GetLength() const { return std::abs(VEXMassProperties1D(curve, nullptr).GetLengthFromParams(start, end)); }
  VEXCrvParam GetParam(double length) const {
    // Lengths count from the start of the span, so they are negative where it runs against its
    // curve.
    return VEXMassProperties1D(curve, nullptr).GetParamFromLength(start, start < end ? length : -length);
  }
};

void VEXKySetOfPlanes::GetPlaneBodies(VEXListPtrVEXBody& bodies) const {
  bodies.RemoveAll();
  for (const VEXTemporary<VEXBody>& body : _bodies)
    bodies.Append(body);
}

// The step stays, as updates that spread nothing do not set it.
void VEXKySetOfPlanes::RemovePlanes() {
  _planes.clear();
  _bodies.clear();
}

// A plane for which no body comes back is passed over, so bodies can be fewer than planes and
// their indexes need not match.
void VEXKySetOfPlanes::ComputePlaneBodies() {
  for (const auto& plane : _planes) {
    const VEXTemporary<VEXPlane> surface(_factory ? _factory->CreatePlane(*plane) : nullptr, 1); // its face keeps it
    VEXFace* face = nullptr;
    if (VEXBody* body = CreateFaceFromSurface(_factory, surface, face))
      _bodies.emplace_back(body, 1);
  }
}

double VEXKySetOfPlanes::GetResolution() const {
  return (_factory ? _factory->GetToleranceObject() : VEXGetDefaultTolerance()).GetResolution();
}

void VEXKySetOfPlanes::AddParallel(const VEXMathPlane& reference, double distance) {
  Add({reference.GetOrigin() + reference.GetNormal() * distance, reference.GetFirstDirection(),
       reference.GetSecondDirection()});
}

// Faces and points

void VEXKySetOfPlanes::AddFaces(const VEXListValVEXISpecObject_var& features) {
  // Cells of dimension 2 are faces; those on curved surfaces are skipped. Two faces in one plane
  // give two equal planes.
  for (const VEXISpecObject_var& feature : features)
    for (VEXCell* cell : CellsOf(FindBodyInSpec(feature), 2))
      if (const auto* plane = dynamic_cast<VEXPlane*>(cell->GetGeometry()))
        Add(plane->GetMathPlane());
}

void VEXKySetOfPlanes::Update(VEXListValVEXISpecObject_var& features) {
  RemovePlanes();
  AddFaces(features);
  ComputePlaneBodies();
}

void VEXKySetOfPlanes::Update(const VEXMathPlane& reference, const VEXListValVEXISpecObject_var& features) {
  const VEXMathPlane kept = reference; // it may be one of the set
  RemovePlanes();
  Add(kept);
  AddFaces(features);
  ComputePlaneBodies();
}

void VEXKySetOfPlanes::Update(VEXListValVEXISpecObject_var& points, const VEXMathPlane& reference) {
  const VEXMathPlane kept = reference;
  RemovePlanes();
  // A feature without a point adds no plane, so plane indexes need not follow the list of
  // features.
  for (const VEXISpecObject_var& feature : points)
    if (const VEXPoint* point = GetPointFromBody(FindBodyInSpec(feature)))
      Add({point->GetMathPoint(), kept.GetFirstDirection(), kept.GetSecondDirection()});
  ComputePlaneBodies();
}

// Parallel planes

void VEXKySetOfPlanes::Update(const VEXMathPlane& reference, VEXRawColldouble& distances) {
  const VEXMathPlane kept = reference;
  RemovePlanes();
  for (const double distance : distances)
    AddParallel(kept, distance);
  ComputePlaneBodies();
}

// By number, the planes include both ends. By step, they begin at the start and may stop short of
// the end: 0 to 10 with step 3 gives 0, 3, 6 and 9, while 10 to 0 gives 10, 7, 4 and 1.
void VEXKySetOfPlanes::Update(VEXMathPlane& reference, double start, double end, int mode, double step, int number) {
  const VEXMathPlane kept = reference;
  RemovePlanes();
  double count = 0, spacing = _step;
  if (mode == ByNumber) {
    count = number;
    // A single plane stands at the start, and there is no division by 0.
    spacing = number == 1 ? 0 : (end - start) / (number - 1);
  } else if (mode == ByStep) {
    spacing = start > end ? -AsStep(step) : AsStep(step);
    count = spacing == 0 ? 1 : std::abs(CountSteps(end - start, spacing)) + 1;
  }
  // The count is a double, so a huge one is caught here before anything is made, and the negated
  // test also refuses NaN. The former step is then kept.
  if (!(count <= MostPlanes))
    return;
  _step = spacing;
  // Each distance is worked out from the start, so rounding errors do not add up from plane to
  // plane.
  for (int i = 0; i < count; ++i)
    AddParallel(kept, start + i * _step);
  ComputePlaneBodies();
}

void VEXKySetOfPlanes::Update(VEXMathPlane& reference, VEXListPtrVEXGeometry& geometry, int mode, double step,
                              int number) {
  // Shapes that are neither body nor cloud are ignored. If nothing is added the box stays empty,
  // and no planes are made.
  VEXMathBox box;
  for (const VEXGeometry* shape : geometry)
    if (const auto* body = dynamic_cast<const VEXBody*>(shape))
      AddBoxes(body, box);
    else if (const auto* cloud = dynamic_cast<const VEXCldBody*>(shape))
      AddBox(cloud, box);
  SpreadAcross(reference, box, mode, step, number);
}

void VEXKySetOfPlanes::Update(VEXMathPlane& reference, VEXListValVEXISpecObject_var& features, int mode, double step,
                              int number) {
  VEXMathBox box;
  for (const VEXISpecObject_var& feature : features)
    if (const VEXBody* body = FindBodyInSpec(feature))
      AddBoxes(body, box);
    else if (const VEXCldBody_var cloud(feature); cloud)
      AddBox(cloud, box);
  SpreadAcross(reference, box, mode, step, number);
}

void VEXKySetOfPlanes::SpreadAcross(VEXMathPlane& reference, const VEXMathBox& box, int mode, double step, int number) {
  const VEXMathPlane kept = reference;
  RemovePlanes();
  // This follows RemovePlanes, so unusable input leaves no planes from before.
  if (box.IsEmpty() || (mode == ByNumber ? number < 1 : mode != ByStep))
    return;
  double low = VEXMathInfinite, high = -VEXMathInfinite;
  const VEXMathPoint bounds[] = {box.GetLow(), box.GetHigh()};
  // The bits of the corner number choose low or high for x, y and z: 5 is high x, low y, high z.
  // The eight signed distances bound the box along the normal, whatever its tilt.
  for (int corner = 0; corner < 8; ++corner) {
    const VEXMathPoint at(bounds[corner & 1].x, bounds[corner >> 1 & 1].y, bounds[corner >> 2].z);
    const double distance = (at - kept.GetOrigin()) * kept.GetNormal();
    low = std::min(low, distance);
    high = std::max(high, distance);
  }
  VEXMathPlane from = kept;
  // One plane by number is the reference itself, wherever the box lies.
  if (mode == ByNumber && number == 1)
    return Update(from, 0, 0, mode, 0, 1);
  const double spacing = AsStep(mode == ByNumber ? (high - low) / number : std::abs(step));
  // A box without thickness along the normal, or a step below the resolution, gives one plane at
  // the low side, not a division by 0.
  if (spacing == 0)
    return Update(from, low, low, mode, 0, 1);
  // Both ends are rounded into the box. From -3 to 7 with step 2, start is -1 and end is 3, so the
  // planes lie at -2, 0, 2, 4 and 6. CountSteps rounds towards 0, which is outwards for a positive
  // low or a negative high, hence the corrections by 1.
  const double start = CountSteps(low, spacing) + (low > 0 ? 1 : 0),
               end = CountSteps(high, spacing) - (high < 0 ? 1 : 0); // no step of a thin body may lie in it
  // A box from 3 to 3.5 with step 2 gives start 2 and end 1, hence no plane. By number, the call
  // shares the rounded range out anew, so the final step can differ from the spacing used here.
  if (start <= end)
    Update(from, start * spacing, end * spacing, mode, spacing, number);
}

// Planes across curves

std::vector<VEXKySetOfPlanes::Span> VEXKySetOfPlanes::FindCurves(const VEXListValVEXISpecObject_var& features) {
  std::vector<Span> curves;
  for (const VEXISpecObject_var& feature : features) {
    const VEXBody* body = FindBodyInSpec(feature);
    std::map<const VEXCell*, short> orientations; // of what stands in wires
    for (int i = 1; body && i <= body->GetNumberOfDomains(); ++i)
      if (const VEXDomain* domain = body->GetDomain(i); domain->GetDimension() == 1)
        for (int k = 1; k <= domain->GetNumberOfCells(); ++k)
          orientations[domain->GetCell(k)] = domain->GetCellOrientation(k);
    // An edge that stands in no wire gets 0 from the map, and so runs as its curve.
    for (VEXCell* cell : CellsOf(body, 1))
      if (const auto span = Span::Of(static_cast<VEXEdge*>(cell), orientations[cell]))
        curves.push_back(*span);
  }
  return curves;
}

void VEXKySetOfPlanes::AddAcross(VEXCurve* curve, const VEXCrvParam& param) {
  VEXCrvEvalResult at;
  curve->Eval(param, EvalUpToSecondDerivative, at);
  // Across and its product with along are both at right angles to the tangent, so they span the
  // plane that cuts the curve squarely.
  const VEXMathVector along = at.GetFirstDeriv(), bend = at.GetSecondDeriv(), across = along ^ bend;
  // The test is relative, so the scale of the curve does not matter. On a straight stretch the
  // cross product gives no usable direction, and the tangent alone serves as normal; where the
  // first derivative vanishes, the second one takes its place.
  if (across.Norm() > 1e-7 * along.Norm() * bend.Norm())
    Add({at.GetPoint(), across, across ^ along});
  else
    Add({at.GetPoint(), VEXMathDirection(along.SquareNorm() > 0 ? along : bend)});
}

void VEXKySetOfPlanes::AddAcross(const Span& span, const VEXMathPoint& beside) {
  const VEXTemporary<VEXPointOnCurve> foot(CreateProjectionOnCrv(span.curve, beside, span.GetLimits()), 1);
  // A point without a projection on this part of the curve adds no plane.
  if (foot)
    AddAcross(span.curve, foot->GetParam());
}

void VEXKySetOfPlanes::Update(VEXListValVEXISpecObject_var& points, VEXListValVEXISpecObject_var& curves) {
  RemovePlanes();
  // Planes come curve by curve: all points on the first, then all on the next.
  for (const Span& span : FindCurves(curves))
    for (const VEXISpecObject_var& feature : points)
      if (const VEXPoint* point = GetPointFromBody(FindBodyInSpec(feature)))
        AddAcross(span, point->GetMathPoint());
  ComputePlaneBodies();
}

void VEXKySetOfPlanes::Update(VEXListValVEXISpecObject_var& features, int mode, double step, int number) {
  RemovePlanes();
  const std::vector<Span> curves = FindCurves(features);
  if (curves.empty() || (mode != ByNumber && mode != ByStep))
    return;
  std::vector<double> lengths;
  double whole = 0;
  // Curves count as laid end to end in the order found, even if there are gaps between them in
  // space.
  for (const Span& span : curves)
    whole += lengths.emplace_back(span.GetLength());
  const double spacing = mode == ByStep ? AsStep(step) : number == 1 ? 0 : whole / (number - 1);
  const double count = mode == ByNumber ? number : spacing == 0 ? 1 : CountSteps(whole, spacing) + 1;
  if (!(count <= MostPlanes))
    return;
  _step = spacing;
  std::size_t j = 0;
  double passed = 0;
  // Curves of lengths 4 and 6 with 3 planes have a step of 5. The planes stand at the start of the
  // first, at 1 on the second, and at 6, its end. Distances only grow, so j and passed never go
  // back.
  for (int i = 0; i < count; ++i) {
    constexpr double near = 1e-6; // the last plane stands at the end, whatever the rounding error
    while (j < curves.size() && i * _step - passed > lengths[j] + near)
      passed += lengths[j++];
    if (j == curves.size())
      break;
    const double length = i * _step - passed;
    const Span& span = curves[j];
    // A length that exceeds the curve by no more than the allowance is held at its end.
    AddAcross(span.curve, length >= lengths[j] ? span.end : span.GetParam(length));
  }
  ComputePlaneBodies();
}

void VEXKySetOfPlanes::Update(VEXRawColldouble& lengths, VEXListValVEXISpecObject_var& features) {
  RemovePlanes();
  for (const VEXISpecObject_var& feature : features) {
    const VEXBody* body = FindBodyInSpec(feature);
    // Only a wire in the first domain is followed; other features are skipped.
    const auto* wire = body ? dynamic_cast<VEXWire*>(body->GetDomain(1)) : nullptr;
    if (!wire)
      continue;
    double whole = 0;
    for (const VEXCell* edge : wire->Collect(1))
      whole += static_cast<const VEXEdge*>(edge)->GetLength();
    VEXVertex *start = nullptr, *end = nullptr;
    wire->GetExtremities(start, end); // none of a closed one, which is followed from its first vertex
    // Lengths count from the end nearer to the origin, so a wire whose last vertex is nearer is
    // measured from there.
    const bool isBackwards =
        start && end && end->GetMathPoint().DistanceTo(VEXMathO) < start->GetMathPoint().DistanceTo(VEXMathO);
    for (const double length : lengths) {
      // Lengths off the wire are left out rather than moved to an end, and a wire without length
      // never reaches the division.
      if (!(length >= 0 && length <= whole && whole > 0))
        continue;
      // On a wire of length 10 followed backwards, a length of 3 becomes the ratio 0.7.
      const double ratio = (isBackwards ? whole - length : length) / whole;
      VEXMathPoint point;
      VEXEdge* edge = nullptr;
      double local = 0;
      if (!VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, nullptr, ratio, point) ||
          !VEXPGMStaticGlobalRatio::VEXLocaleFromGR(body, ratio, edge, local))
        continue;
      // The point is projected back onto its edge to find the curve parameter. The direction of
      // the span has no effect here, so no orientation is given.
      if (const auto span = Span::Of(edge))
        AddAcross(*span, point);
    }
  }
  ComputePlaneBodies();
}
