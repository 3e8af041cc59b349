// Where match constraints are shown, and which way their arrows point.

#include <memory>

#include "VEXDistanceMin.h"
#include "VEXKyConstraintElements.h"
#include "VEXKyConstraintServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyTopologyServices.h"

namespace {

// Computes anchor points, normals and arrow directions for showing match constraints. The tension
// functions get the source curve from a SourceBorder and hand it to a ConstrainedBorder, which
// finds out whether the border runs along U or V and at which end of the surface it lies, and so
// which way leads inward. The SourceBorder must be declared first and outlive the other, because
// its destructor may remove the curve. Arrows start from the border point nearest to a given one,
// and OrientDirection turns them with the same upper-end test.
struct Derivatives {
  Derivatives(const VEXSurface& surface, const VEXSurParam& at) { surface.EvalFirstDeriv(at, u, v); }
  VEXMathVector u, v;
};

// A vector of length zero has no direction, so the X axis stands in for it.
VEXMathDirection Unit(const VEXMathVector& vector) {
  return vector.Norm() > 0 ? VEXMathDirection(vector) : VEXMathDirection(1, 0, 0);
}

/// The border of a surface as a part of a curve in its parameters.
class ConstrainedBorder {
public:
  ConstrainedBorder(const VEXPCurve& curve, const VEXCrvLimits& limits) : surface(curve.GetSurface()) {
    curve.EvalParam(limits.GetLow(), start);
    curve.EvalParam(limits.GetHigh(), end);
    surface->GetLimits(_limits);
  }
  // From (0, 5) to (10, 5) U changes by 10, so the border runs along U. A slanted border that
  // changes in both also counts as along U.
  bool RunsAlongU() const { return std::abs(start.GetU() - end.GetU()) > VEXKyGetResolution(); }
  bool IsAtUpperEnd() const {
    double u0, v0, u1, v1;
    _limits.GetExtremities(u0, v0, u1, v1);
    const double from = RunsAlongU() ? std::min(v0, v1) : std::min(u0, u1);
    const double at = RunsAlongU() ? start.GetV() : start.GetU();
    // Anything away from the lower limit counts as upper: with V from 0 to 5, a border at V = 5 is
    // upper, and so is one at V = 2. A nonzero status of the limits rules it out.
    return !_limits.GetStatus() && std::abs(at - from) >= VEXKyGetResolution();
  }
  /// Into the surface.
  VEXMathDirection Across(const VEXSurParam& at) const {
    const Derivatives derivatives(*surface, at);
    // The derivative of the other parameter points towards growing values, which leads out of the
    // surface at the upper end and is reversed there.
    return Unit((RunsAlongU() ? derivatives.v : derivatives.u) * (IsAtUpperEnd() ? -1.0 : 1.0));
  }
  VEXMathDirection Normal(const VEXSurParam& at) const {
    VEXMathDirection normal(1, 0, 0);
    surface->EvalNormal(at, normal);
    return normal;
  }

  VEXSurface* surface;
  VEXSurParam start, end;

private:
  VEXSurLimits _limits;
};

/// The source border of a constraint; a curve that was made for it goes with the object.
class SourceBorder {
public:
  explicit SourceBorder(const VEXIKyCstMatch_var& constraint)
      : _factory(VEXGeoFactory_var::Take(GetGeometricalFactory(GetDocumentFromSpec(VEXISpecObject_var(constraint))))) {
    VEXCrvLimits onTarget;
    GetSurfaceMatchCurvesAndLimits(constraint, curve, _created[0], limits, _target, _created[1], onTarget, 1);
  }
  // Only curves flagged as created are removed; the others belong to the model. The factory handle
  // is a member and so still holds while this body runs.
  ~SourceBorder() {
    if (_factory && _created[0] && curve)
      _factory->Remove(curve, 0);
    if (_factory && _created[1] && _target)
      _factory->Remove(_target, 0);
  }
  // A copy would remove the same curves a second time.
  SourceBorder(const SourceBorder&) = delete;
  SourceBorder& operator=(const SourceBorder&) = delete;

  VEXPCurve* curve = nullptr;
  VEXCrvLimits limits;

private:
  VEXGeoFactory_var _factory;
  VEXCurve* _target = nullptr;
  unsigned char _created[2] = {};
};

} // namespace

void GetVisuAnchorPoint(const VEXIKyCstMatch_var& constraint, VEXMathPoint& point) {
  if (constraint)
    GetVisuAnchorPoint(VEXKyFindCell(VEXKyConstraintElements(constraint).source, GetCstInactivityStatus(constraint)),
                       point);
}

void GetVisuAnchorPoint(VEXCell* cell, VEXMathPoint& point) {
  VEXXHContext::Run([&] {
    VEXCurve* curve = nullptr;
    VEXCrvParam start, end;
    // The middle is taken in the parameter, not in length: ends at 2 and 6 give 4. A null cell
    // fails both casts and leaves the point unchanged.
    if (auto* edge = dynamic_cast<VEXEdge*>(cell); edge && GetLimitsOfEdge(edge, curve, start, end) && curve)
      point = curve->EvalPoint(curve->CreateParam((start.GetParam() + end.GetParam()) / 2));
    else if (const auto* vertex = dynamic_cast<VEXVertex*>(cell))
      point = vertex->GetMathPoint();
  });
}

void GetGlobalTensionPosition(VEXIKyCstMatch_var& constraint, VEXMathPoint& point, VEXMathDirection& normal,
                              VEXMathDirection& direction) {
  const SourceBorder source(constraint);
  if (!source.curve)
    return;
  const ConstrainedBorder border(*source.curve, source.limits);
  const VEXCrvParam middle =
      source.curve->CreateParam((source.limits.GetLow().GetParam() + source.limits.GetHigh().GetParam()) / 2);
  VEXSurParam at;
  // The curve parameter is turned into surface parameters here, since Across and Normal evaluate
  // the surface.
  source.curve->EvalParam(middle, at);
  point = source.curve->EvalPoint(middle);
  direction = border.Across(at);
  normal = border.Normal(at);
}

void GetLocalTensionPosition(VEXIKyCstMatch_var& constraint, VEXMathPoint& start, VEXMathDirection& startNormal,
                             VEXMathDirection& startDirection, VEXMathPoint& end, VEXMathDirection& endNormal,
                             VEXMathDirection& endDirection) {
  const SourceBorder source(constraint);
  if (!source.curve)
    return;
  const ConstrainedBorder border(*source.curve, source.limits);
  VEXSurParam from = border.start, to = border.end;
  const int iso = dynamic_cast<VEXPLine*>(source.curve) ? source.curve->GetIsoType() : 0;
  // A line along V from 8 to 2 is swapped to run from 2 to 8. Curves that are not lines have iso 0
  // and keep their own order.
  if ((iso == 1 && to.GetV() < from.GetV()) || (iso == 2 && to.GetU() < from.GetU()))
    std::swap(from, to); // lines are shown from their lower end
  start = border.surface->EvalPoint(from);
  end = border.surface->EvalPoint(to);
  startDirection = border.Across(from);
  endDirection = border.Across(to);
  startNormal = border.Normal(from);
  endNormal = border.Normal(to);
}

namespace {

/// Of an edge on the face beside it, else its own one.
VEXCurve* CurveOn(VEXEdge* edge, const VEXCell* support) {
  const auto* face = dynamic_cast<const VEXFace*>(support);
  VEXCurve* curve = face ? GetRefCurve(edge, face->GetSurface()) : nullptr;
  return curve ? curve : GetRefCurve(edge);
}

/// The direction across a border at its point nearest to another one. The normal is written where there is a surface.
VEXMathDirection ArrowAcross(VEXCell* border, VEXCell* support, const VEXMathPoint& near, VEXMathDirection* normal) {
  auto* edge = dynamic_cast<VEXEdge*>(border);
  // When the border is a vertex, the edge that supports it supplies the curve.
  if (!edge && border)
    edge = dynamic_cast<VEXEdge*>(support);
  VEXCurve* curve = edge ? CurveOn(edge, support) : nullptr;
  if (!curve)
    return VEXMathDirection(1, 0, 0);
  VEXMathVector direction;
  VEXXHContext::Run([&] {
    const std::unique_ptr<VEXDistanceMinPtCrv> foot(VEXCreateDistanceMin(curve->GetContainer(), near, curve));
    const VEXCrvParam at = foot->GetParam();
    const VEXMathVector tangent(Unit(curve->EvalFirstDeriv(at)));
    // Stays the direction of an edge that has no face beside it.
    direction = tangent;
    if (const auto* onSurface = dynamic_cast<VEXPCurve*>(curve); onSurface && dynamic_cast<VEXFace*>(support)) {
      VEXSurParam param;
      onSurface->EvalParam(at, param);
      const Derivatives derivatives(*onSurface->GetSurface(), param);
      const VEXMathVector u(Unit(derivatives.u)), v(Unit(derivatives.v));
      // Of the two surface directions, the one less aligned with the border leads across it. With
      // the tangent along u, the products are 0 for v and 1 for u, so v is taken.
      direction = std::abs(tangent * v) <= std::abs(tangent * u) ? v : u;
      if (normal)
        *normal = Unit(u ^ v);
    }
    // The same vector is passed as the one to read and the one to write, which works because
    // OrientDirection ignores the former.
    OrientDirection(support, direction, border, curve, tangent, direction);
  });
  return Unit(direction);
}

} // namespace

void GetArrowsDirections(VEXCell* border1, VEXCell* border2, VEXCell* support1, VEXCell* support2, VEXMathPoint& point,
                         VEXMathDirection*& first, VEXMathDirection*& second, VEXMathDirection& normal) {
  if (border1)
    normal = VEXMathDirection(1, 0, 0);
  // Only the first border writes the normal, so the second cannot overwrite it.
  const VEXMathDirection one = ArrowAcross(border1, support1, point, &normal),
                         other = ArrowAcross(border2, support2, point, nullptr);
  if (support1 && border1)
    first = new VEXMathDirection(one);
  if (support2 && border2) {
    second = new VEXMathDirection(other);
    return;
  }
  // The pointer must be null or come from new, as it is deleted here. With the second side
  // missing, first ends as null and second holds the reverse of the first arrow: (0, 1, 0) becomes
  // (0, -1, 0).
  delete std::exchange(first, nullptr); // one side alone is shown from outside
  const VEXMathDirection back = Unit(VEXMathVector(one) * -1.0);
  second ? void(*second = back) : void(second = new VEXMathDirection(back));
}

namespace {

bool IsAtUpperEnd(const VEXVertex& vertex, const VEXEdge& edge) {
  VEXCrvParam start, end;
  edge.GetParams(start, end);
  // The tolerance grows with the parameter span: a span of 1000 gives 1e-6, and spans up to 1 give
  // 1e-9.
  const double near = 1e-9 * std::max(1.0, std::abs(end.GetParam() - start.GetParam()));
  VEXCrvParam at;
  if (!vertex.GetParam(&edge, at)) // an end that lies there speaks for it
    for (const VEXVertex* own : {edge.GetStartVertex(), edge.GetEndVertex()})
      if (own && own->GetMathPoint().DistanceTo(vertex.GetMathPoint()) <= VEXKyGetResolution())
        own->GetParam(&edge, at);
  // Upper means the larger parameter, not the end vertex: on an edge from 10 to 0, a vertex at 10
  // matches the start and is upper. One that lies at neither end is not.
  if (std::abs(at.GetParam() - start.GetParam()) <= near)
    return at > end;
  return std::abs(at.GetParam() - end.GetParam()) <= near && at > start;
}

bool IsAtUpperEnd(VEXEdge* edge, const VEXCell* support) {
  auto* curve = dynamic_cast<VEXPCurve*>(CurveOn(edge, support));
  if (!curve || !curve->GetSurface())
    return false;
  VEXCrvLimits limits;
  VEXKyFindSpan(edge, curve, limits);
  return ConstrainedBorder(*curve, limits).IsAtUpperEnd();
}

} // namespace

void OrientDirection(const VEXCell* support, const VEXMathVector&, const VEXCell* border, const VEXCurve*,
                     const VEXMathVector&, VEXMathVector& direction) {
  const auto* edge = dynamic_cast<const VEXEdge*>(border);
  const auto* vertex = dynamic_cast<const VEXVertex*>(border);
  const auto* supportingEdge = dynamic_cast<const VEXEdge*>(support);
  // A border edge is judged on its support's surface, a border vertex along its supporting edge.
  // In other cases the direction stays as it is.
  if ((edge && IsAtUpperEnd(const_cast<VEXEdge*>(edge), support)) ||
      (vertex && supportingEdge && IsAtUpperEnd(*vertex, *supportingEdge)))
    direction = direction * -1.0;
}
