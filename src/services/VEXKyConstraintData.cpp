// What a match constraint joins, as cells and curves.

#include "VEXIBRepAccess.h"
#include "VEXIGeometricalElement.h"
#include "VEXKyConstraintElements.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyTopologyServices.h"

// Resolves a match constraint into the edges, faces, curves and matched ends that it joins. Cells
// come from the present model or, for an inactive constraint, from the accesses it remembers;
// where no usable support is recorded, the body of the owning feature is searched instead. The
// order of steps matters: an edge is needed to find the face beside it, and the face's surface to
// pick the curve, while for curves the point comes first, then the edge, then its matched end.
// Many outputs are written only when something is found, so callers must initialise them.
double VEXKyGetResolution() {
  const auto factory = GetCurrentGeoFactory();
  return factory ? factory->GetResolution() : 0.001;
}

void VEXKyFindSpan(VEXEdge* edge, VEXCurve* curve, VEXCrvLimits& limits) {
  VEXCrvParam start, end;
  bool found = false;
  VEXXHContext::Run([&] { found = GetLimitsOfEdge(edge, curve, start, end); });
  // An edge may run against its curve, so the ends are sorted: a start of 5 and an end of 2 give
  // limits from 2 to 5.
  if (found)
    limits = VEXCrvLimits(std::min(start, end), std::max(start, end));
  else
    curve->GetLimits(limits);
}

VEXListValVEXCell_var VEXKyFindCells(const VEXIMfBRep_var& element, bool isInactive) {
  if (!isInactive)
    return VEXKyCellsOf(element);
  VEXListPtrVEXCell cells;
  VEXXHContext::Run([&] {
    VEXListValVEXBaseUnknown_var accesses;
    if (element)
      element->GetDecodedAccesses(VEXISpecObject_var(), accesses);
    // Only the first decoded access is asked; without one the list stays empty.
    if (const VEXIBRepAccess_var access(accesses.Size() ? accesses[1] : VEXBaseUnknown_var()); access)
      access->GetCells(cells);
  });
  VEXListValVEXCell_var found;
  for (VEXCell* cell : cells)
    found.Append(VEXCell_var(cell));
  return found;
}

VEXCell* VEXKyFindCell(const VEXIMfBRep_var& element, bool isInactive) {
  const VEXListValVEXCell_var cells = VEXKyFindCells(element, isInactive);
  // Several cells of the present model are ambiguous and give null, while for an inactive
  // constraint the first of them is taken: three cells give null or the first.
  return cells.Size() == 1 || (isInactive && cells.Size()) ? static_cast<VEXCell*>(cells[1]) : nullptr;
}

namespace {

/// Of the feature that owns an element, none on failure.
VEXBody* BodyOf(const VEXIMfBRep_var& element) {
  VEXBody* body = nullptr;
  VEXXHContext::Run([&] {
    if (const VEXIGeometricalElement_var owner(VEXKyOwnerOf(element)); owner)
      body = owner->GetBody();
  });
  return body;
}

/// A face of the owner's body, beside the edge when there is one.
VEXFace* FindFace(const VEXIMfBRep_var& element, const VEXEdge* edge) {
  const VEXBody* body = BodyOf(element);
  VEXListPtrVEXCell faces;
  // With an edge, only the faces that use it in this body are candidates; an edge shared by two
  // faces gives the one listed first.
  if (body && edge)
    edge->GetUsers(body, faces);
  else if (body)
    body->GetAllCells(faces, 2);
  return faces.Size() ? dynamic_cast<VEXFace*>(faces[1]) : nullptr;
}

/// The edge of the owner's body that ends at a point.
VEXEdge* FindEdge(const VEXIMfBRep_var& element, const VEXMathPoint& at) {
  VEXListPtrVEXCell edges;
  if (const VEXBody* body = BodyOf(element))
    body->GetAllCells(edges, 1);
  const double near = VEXKyGetResolution();
  for (VEXCell* cell : edges) {
    auto* edge = dynamic_cast<VEXEdge*>(cell);
    for (const VEXVertex* end : {edge->GetStartVertex(), edge->GetEndVertex()})
      if (end && end->GetMathPoint().SquareDistanceTo(at) <= near)
        return edge;
  }
  return nullptr;
}

VEXIMfBRep_var TargetSupport(const VEXIKyCstMatch_var& constraint, int number) {
  VEXBaseUnknown_var support;
  constraint->GetTargetSupport(support, number);
  return VEXIMfBRep_var(support);
}

VEXIMfBRep_var SourceSupport(const VEXIKyCstMatch_var& constraint) {
  VEXBaseUnknown_var support;
  constraint->GetSourceSupport(support);
  return VEXIMfBRep_var(support);
}

} // namespace

void GetSurfaceMatchConstraintData(const VEXIKyCstMatch_var& constraint, VEXEdge*& sourceEdge, VEXFace*& sourceFace,
                                   VEXPCurve*& sourceCurve, VEXEdge*& targetEdge, VEXFace*& targetFace,
                                   VEXCurve*& targetCurve, int number) {
  if (!constraint)
    return;
  const VEXKyConstraintElements elements(constraint);
  const VEXIMfBRep_var& target = elements.GetTarget(number);
  // A missing alternative target ends the call before the source outputs are written too.
  if (number == 2 && !target)
    return;
  const bool isInactive = GetCstInactivityStatus(constraint);

  // An edge passed in by the caller survives when none is found here and is then used for the face
  // and curve below.
  if (auto* edge = VEXKyFindCellOf<VEXEdge>(elements.source, isInactive))
    sourceEdge = edge;
  sourceFace = VEXKyFindCellOf<VEXFace>(SourceSupport(constraint), isInactive);
  if (!sourceFace)
    sourceFace = FindFace(elements.source, sourceEdge);
  // The source curve must lie on a surface, so another kind of curve leaves the output as it was;
  // the target accepts any curve.
  if (sourceEdge)
    if (auto* curve =
            dynamic_cast<VEXPCurve*>(GetRefCurve(sourceEdge, sourceFace ? sourceFace->GetSurface() : nullptr)))
      sourceCurve = curve;

  if (auto* edge = VEXKyFindCellOf<VEXEdge>(target, isInactive))
    targetEdge = edge;
  // Supports are numbered one above their targets: target 1 has support 2, target 2 has support 3.
  const VEXIMfBRep_var support = TargetSupport(constraint, number + 1);
  const VEXListValVEXCell_var faces = VEXKyFindCells(support, isInactive);
  targetFace = faces.Size() == 1 ? dynamic_cast<VEXFace*>(static_cast<VEXCell*>(faces[1])) : nullptr;
  // The search runs when no support is recorded or its single cell is not a face. A support that
  // gives no cells, or several, leaves the face null.
  if (!targetFace && (!support || faces.Size() == 1)) // of several none is meant
    targetFace = FindFace(target, targetEdge);
  if (targetEdge)
    if (VEXCurve* curve = GetRefCurve(targetEdge, targetFace ? targetFace->GetSurface() : nullptr))
      targetCurve = curve;
}

namespace {

/// The end of a curve at which it is matched.
struct MatchedEnd {
  VEXCrvLimits limits;
  VEXCrvParam param;
  VEXMathPoint point;
};

/// On closed curves both ends lie at the point; the other vertex of the edge then tells them apart.
MatchedEnd FindMatchedEnd(VEXEdge& edge, VEXCurve& curve, const VEXMathPoint& at) {
  constexpr double same = 1e-6;
  const VEXVertex* other = edge.GetStartVertex();
  // The start vertex lies at the point itself, within 0.001 as the distance is squared, so the end
  // vertex is the other one.
  if (other && other->GetMathPoint().SquareDistanceTo(at) <= same)
    other = edge.GetEndVertex();
  const VEXMathPoint far = other ? other->GetMathPoint() : VEXMathPoint();
  MatchedEnd end;
  VEXKyFindSpan(&edge, &curve, end.limits);
  const VEXMathPoint low = curve.EvalPoint(end.limits.GetLow()), high = curve.EvalPoint(end.limits.GetHigh());
  const double toLow = at.SquareDistanceTo(low), toHigh = at.SquareDistanceTo(high);
  // The nearer end wins unless the other vertex is at least as near to it. With ends at 0 and 10
  // and the point at 10, toHigh is 0 and the other vertex is 100 from high, so high is taken. On a
  // closed edge with a single vertex at the point, the distances are 0 and low is taken.
  const bool isLow = toHigh <= toLow ? far.SquareDistanceTo(high) <= toHigh : far.SquareDistanceTo(low) > toLow;
  end.param = isLow ? end.limits.GetLow() : end.limits.GetHigh();
  end.point = isLow ? low : high;
  return end;
}

} // namespace

void GetCurveMatchConstraintData(const VEXIKyCstMatch_var& constraint, VEXEdge*& sourceEdge, VEXCurve*& sourceCurve,
                                 VEXMathPoint& sourcePoint, VEXCrvLimits& sourceLimits, VEXCrvParam& sourceParam,
                                 VEXEdge*& targetEdge, VEXCurve*& targetCurve, VEXMathPoint& targetPoint,
                                 VEXCrvLimits& targetLimits, VEXCrvParam& targetParam) {
  if (!constraint)
    return;
  const VEXKyConstraintElements elements(constraint);
  const bool isInactive = GetCstInactivityStatus(constraint);
  // A vertex sets the point; without one, the caller's point is what FindEdge searches with. A
  // recorded support edge is preferred to that search.
  const auto find = [&](const VEXIMfBRep_var& element, const VEXIMfBRep_var& support, VEXMathPoint& point) {
    if (const auto* vertex = VEXKyFindCellOf<VEXVertex>(element, isInactive))
      VEXXHContext::Run([&] { point = vertex->GetMathPoint(); });
    auto* edge = VEXKyFindCellOf<VEXEdge>(support, isInactive);
    return edge ? edge : FindEdge(element, point);
  };
  const auto takeEnd = [](const MatchedEnd& end, VEXCrvLimits& limits, VEXCrvParam& param, VEXMathPoint& point) {
    limits = end.limits, param = end.param, point = end.point;
  };

  if (VEXEdge* edge = find(elements.source, SourceSupport(constraint), sourcePoint)) {
    sourceEdge = edge;
    if ((sourceCurve = GetRefCurve(edge)))
      VEXXHContext::Run(
          [&] { takeEnd(FindMatchedEnd(*edge, *sourceCurve, sourcePoint), sourceLimits, sourceParam, sourcePoint); });
  }
  if (!elements.target)
    return;
  int ownTarget = 0;
  constraint->GetTargetElementFlag(ownTarget);
  // A target flagged as its own passes an empty support, which sends find straight to the edges of
  // the owner's body.
  VEXEdge* edge = find(elements.target, ownTarget ? VEXIMfBRep_var() : TargetSupport(constraint, 2), targetPoint);
  if (!edge)
    return;
  targetEdge = edge;
  // Preset to 1, so the edge's own curve is used unless the constraint says otherwise.
  unsigned char basic = 1;
  constraint->GetBasicSurface(basic);
  VEXXHContext::Run([&] {
    targetCurve = basic == 1 ? edge->GetCurve() : GetRefCurve(edge);
    if (targetCurve)
      takeEnd(FindMatchedEnd(*edge, *targetCurve, targetPoint), targetLimits, targetParam, targetPoint);
  });
}
