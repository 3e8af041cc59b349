/*
 * Takes an edge, a projected edge, the border's projection on a face, or a plane as the target of
 * the match, and settles which part of it is used and by which mode. Curves go through TakeTarget,
 * which clears the former target, stores the new one with its limits and then creates the
 * operator. _edgeLimits keeps the part first taken, while _limits is the part in use, which the
 * limit and projection setters change before they call PassTarget. ComputeMatchMode goes by the
 * kind of target and may put a line of constant parameter in _isoTarget.
 */
#include "VEXCloneManager.h"
#include "VEXDistanceMin.h"
#include "VEXIntersection.h"
#include "VEXKySurfaceMatchingOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXProjection.h"
#include "VEXXHContext.h"

// The operator is removed before the plane and the curves are let go. _targetFeature and
// _isInverted are not reset here, so callers must see to them.
void VEXKySurfaceMatchingOper::CleanTarget() {
  RemoveFrFMatchOperator();
  _plane = {};
  _target = {};
  _isoTarget = {};
  _limits = _edgeLimits = VEXCrvLimits();
  _aim = nullptr;
  _targetEdge = nullptr;
  _targetFace = nullptr;
  std::fill(std::begin(_values), std::end(_values), 0.0);
}

void VEXKySurfaceMatchingOper::TakeTarget(VEXTemporary<VEXCurve> curve, const VEXCrvLimits& limits, VEXEdge* edge,
                                          VEXFace* face) {
  // The cell that was picked identifies the target. Taking the same one again keeps _isInverted,
  // and another one resets it. The comparison must come before CleanTarget, which clears _aim.
  VEXCell* aim = edge ? static_cast<VEXCell*>(edge) : face;
  if (_aim != aim)
    _isInverted = false;
  CleanTarget();
  _aim = aim;
  _targetEdge = edge;
  // A face without an edge is remembered in _aim alone, since readers of _targetFace also use
  // _targetEdge.
  _targetFace = edge ? face : nullptr;
  _target = std::move(curve);
  if (!IsCrvLimitsLenghtNull(limits)) {
    _target->SetLimits(limits);
    _limits = _edgeLimits = limits;
  }
  // Comes last, when the curve, the cells and the limits are in place.
  CreateFrFMatchOperator();
}

/// A null edge only takes the old target away.
bool VEXKySurfaceMatchingOper::TakeNoTarget(const VEXEdge* edge) {
  if (edge)
    return false;
  CleanTarget();
  _targetFeature = nullptr;
  return true;
}

// Edges, faces, planes

namespace {

/// On the same surface, if it lies on one.
VEXTemporary<VEXCurve> CopyOf(VEXGeoFactory* factory, VEXCurve* curve) {
  VEXCloneManager copies(factory, 1);
  copies.Add(curve);
  copies.Run();
  VEXTemporary copy(static_cast<VEXCurve*>(copies.ReadImage(curve)), 1);
  // If the copy is a curve on a surface, so is the original, which is why the second cast goes
  // unchecked.
  if (auto* on = dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(copy)))
    on->SetSurface(static_cast<VEXPCurve*>(curve)->GetSurface());
  return copy;
}

/// The part of one of its curves that an edge covers, from low to high.
VEXCrvLimits GetPart(VEXEdge* edge, VEXCurve* curve) {
  VEXCrvParam start, end;
  // An edge that runs from 0.8 to 0.2 gives 0.2 to 0.8. On failure the limits are default ones,
  // which SetTargetEdge recognises by their status.
  return curve && GetLimitsOfEdge(edge, curve, start, end) ? VEXCrvLimits(std::min(start, end), std::max(start, end))
                                                           : VEXCrvLimits();
}

} // namespace

void VEXKySurfaceMatchingOper::SetTargetEdge(VEXEdge* const edge, VEXFace* const face, VEXISpecObject_var& feature) {
  // TakeNoTarget must be asked first: it handles the null edge, which the last condition would
  // otherwise dereference, and it clears the target even without a factory.
  if (TakeNoTarget(edge) || !_factory || !edge->GetCurve())
    return;
  const VEXSurface* surface = face ? face->GetSurface() : nullptr;
  VEXCurve* curve = surface ? edge->GetCurve()->GetCurveOn(surface) : GetFirstCurve(edge);
  const VEXCrvLimits part = GetPart(edge, curve);
  // Left before TakeTarget, so an edge whose part can't be found leaves the former target in
  // place.
  if (part.GetStatus())
    return;
  VEXXHContext::Run([&] {
    // TakeTarget sets limits on the curve it is given; with a copy, the edge's own curve stays as
    // it is.
    TakeTarget(CopyOf(_factory, curve), part, edge, face);
    _targetFeature = feature;
  });
}

void VEXKySurfaceMatchingOper::SetTargetEdgeToProject(VEXEdge* const edge, VEXFace* const face,
                                                      VEXISpecObject_var& feature) {
  VEXCurve* curve = GetFirstCurve(edge);
  if (TakeNoTarget(edge) || !_factory || !face || !curve)
    return;
  const VEXCrvLimits part = GetPart(edge, curve);
  VEXXHContext::Run([&] {
    VEXSurLimits limits;
    face->GetLimits(limits);
    const std::unique_ptr<VEXProjection> laid(
        VEXCreateProjection(_factory, nullptr, curve, part, face->GetSurface(), limits));
    // Without a solution the former target stays. If there are several, the first is used.
    if (!laid->GetNumberOfSolutions())
      return;
    VEXTemporary<VEXCurve> found(laid->GetCurve(1));
    VEXCrvLimits whole;
    found->GetLimits(whole);
    // No face is passed, so GetConnection uses the projected curve itself instead of looking for
    // the edge's curve on a face.
    TakeTarget(std::move(found), whole, edge, nullptr);
    _targetFeature = feature;
  });
}

void VEXKySurfaceMatchingOper::SetTargetFace(VEXFace* const face, const VEXMathDirection* direction) {
  if (!_factory || !_border || !face)
    return;
  OnFirstShape([&] {
    VEXSurLimits limits;
    face->GetLimits(limits);
    // The border is projected over its whole length, from its start to its end, and the limits of
    // the curve found become those of the target.
    const VEXCrvLimits whole(GetBorderEnd(VEXKyBorderStart), GetBorderEnd(VEXKyBorderEnd));
    const std::unique_ptr<VEXProjection> laid(
        VEXCreateProjection(_factory, nullptr, _border, whole, face->GetSurface(), limits, direction));
    if (!laid->GetNumberOfSolutions())
      return;
    VEXTemporary<VEXCurve> found(laid->GetCurve(1));
    VEXCrvLimits part;
    found->GetLimits(part);
    TakeTarget(std::move(found), part, nullptr, face);
  });
}

void VEXKySurfaceMatchingOper::SetTargetPlane(const VEXMathPlane& plane) {
  if (!_factory)
    return;
  // A plane has no cell to compare with the former one, so the inversion is dropped each time.
  // _target stays empty, and ComputeMatchMode recognises this case by _plane.
  _isInverted = false;
  CleanTarget();
  _plane = VEXTemporary(_factory->CreatePlane(plane));
  CreateFrFMatchOperator();
}

// Limits

int VEXKySurfaceMatchingOper::IsCrvLimitsLenghtNull(const VEXCrvLimits& limits) const {
  double low = 0, high = 0;
  limits.GetExtremities(low, high);
  // Also true for invalid limits or without a factory, so a false answer means that the limits can
  // be used. The length is a difference of parameters, not a distance in space.
  return limits.GetStatus() || !_factory || std::abs(high - low) <= _factory->GetResolution();
}

VEXCrvLimits VEXKySurfaceMatchingOper::LimitToEdge(const VEXCrvLimits& limits) const {
  if (_edgeLimits.GetStatus() || limits.GetStatus())
    return limits;
  constexpr double step = 0.1;
  double least, most, low, high;
  _edgeLimits.GetExtremities(least, most);
  limits.GetExtremities(low, high);
  // high is held between the new low and the edge's end, which keeps the order. On an edge from 0
  // to 1, limits of 0.4 to 2 become 0.4 to 1.
  low = std::clamp(low, least, most);
  high = std::clamp(high, low, most);
  VEXCrvLimits part;
  part.SetExtremities(low, high, _edgeLimits.GetLow());
  if (!IsCrvLimitsLenghtNull(part))
    return part;
  // Limits wholly beside the edge have shrunk to one of its ends, and a short piece there replaces
  // them. On an edge from 0 to 1, limits of 2 to 3 give 0.9 to 1, and -3 to -2 give 0 to 0.1. An
  // edge shorter than the step is taken whole.
  if (low + step <= most || low == least)
    high = std::min(low + step, most);
  else
    high = most, low = std::max(most - step, least);
  part.SetExtremities(low, high, _edgeLimits.GetLow());
  return part;
}

void VEXKySurfaceMatchingOper::SetTargetCurveLimits(const VEXCrvLimits& limits) {
  if (IsCrvLimitsLenghtNull(limits))
    return;
  // Limits may come in either order and are sorted here, because LimitToEdge expects the low one
  // first.
  const VEXCrvParam &low = limits.GetLow(), &high = limits.GetHigh();
  _limits = LimitToEdge(VEXCrvLimits(std::min(low, high), std::max(low, high)));
  if (_target)
    PassTarget();
}

void VEXKySurfaceMatchingOper::SetProjectionMode(VEXKyProjectionMatchMode mode) {
  if (!_target)
    return;
  // Restore runs while _projection still holds the former mode.
  if (mode != _projection)
    Restore();
  _projection = mode;
  if (mode == VEXKyWholeEdge) {
    VEXCrvLimits whole;
    _target->GetLimits(whole);
    _limits = LimitToEdge(whole);
  } else if (mode == VEXKyProjectLimits && _border) {
    // Starting from the present limits lets an end stay where it is if its projection finds
    // nothing.
    VEXCrvParam start = _limits.GetLow(), end = _limits.GetHigh();
    OnFirstShape([&] {
      ComputeProjection(GetBorderEnd(VEXKyBorderStart), start);
      ComputeProjection(GetBorderEnd(VEXKyBorderEnd), end);
    });
    // The border may run against the target, so the projected ends can come out in reverse order.
    _limits = VEXCrvLimits(std::min(start, end), std::max(start, end));
  } else if (IsCrvLimitsLenghtNull(_limits)) {
    _limits.SetExtremities(0, 1, _target->CreateParam(0));
  }
  if (!IsCrvLimitsLenghtNull(_limits))
    PassTarget();
}

/// The place of the target that faces a place of the border: the nearest one, in a given direction where one is set.
bool VEXKySurfaceMatchingOper::ComputeProjection(const VEXCrvParam& onBorder, VEXCrvParam& onTarget) const {
  bool found = false;
  VEXXHContext::Run([&] {
    const VEXMathPoint point = _border->EvalPoint(onBorder);
    if (_isPlanar) {
      VEXSurParam at;
      VEXMathVector du, dv;
      _border->EvalParam(onBorder, at);
      _border->GetSurface()->EvalFirstDeriv(at, du, dv);
      const VEXMathVector across = _border->GetIsoType() == 1 ? du : dv;
      // The section plane needs two different directions. If the set direction runs along the
      // cross tangent, the surface normal takes its place; for unit vectors the norm is the sine
      // of the angle between them.
      const bool isParallel = (VEXMathDirection(_planar) ^ VEXMathDirection(across)).Norm() < 1e-6;
      const VEXTemporary<VEXPlane> section(
          _factory->CreatePlane(VEXMathPlane(point, _planar, VEXMathDirection(isParallel ? du ^ dv : across))));
      const std::unique_ptr<VEXIntersection> meeting(VEXCreateIntersection(_factory, nullptr, _target, section));
      double least = VEXMathInfinite;
      for (int i = 1; i <= meeting->GetNumberOfPoints(); ++i)
        if (const double distance = point.DistanceTo(meeting->GetMathPoint(i)); distance <= least) {
          least = distance;
          meeting->GetParam(i, 1, onTarget);
          found = true;
        }
    }
    // Reached without a set direction, or if the section plane misses the target.
    if (!found) {
      const std::unique_ptr<VEXDistanceMinPtCrv> nearest(VEXCreateDistanceMin(_factory, point, _target));
      onTarget = nearest->GetParam();
      found = true;
    }
  });
  return found;
}

/// The host lays the target along the border the way they run together.
bool VEXKySurfaceMatchingOper::IsTargetReversed() const {
  if (!_border || !_target || _limits.GetStatus())
    return false;
  const VEXCrvLimits whole(GetBorderEnd(VEXKyBorderStart), GetBorderEnd(VEXKyBorderEnd));
  double along = 0, against = 0;
  // Compares five pairs of points laid both ways. For a border from 0 to 4 and a target on the
  // same line from 4 to 0, along adds up to 4 + 2 + 0 + 2 + 4 = 12 and against to 0, so it is
  // reversed. Equal sums count as not reversed.
  for (const double ratio : {0.0, 0.25, 0.5, 0.75, 1.0}) {
    VEXCrvParam here, there, back;
    here.SetParam(ratio, whole);
    there.SetParam(ratio, _limits);
    back.SetParam(1 - ratio, _limits);
    along += _border->EvalPoint(here).DistanceTo(_target->EvalPoint(there));
    against += _border->EvalPoint(here).DistanceTo(_target->EvalPoint(back));
  }
  return against < along;
}

// Modes

/// The analytic way is for curves in space and for lines of constant parameter.
VEXKyMatchMode VEXKySurfaceMatchingOper::ComputeMatchMode() {
  // Cleared first, so that a line made for an earlier target or other limits can't decide the mode
  // below.
  _isoTarget = {};
  if (_plane)
    return VEXKyAnalyticMatch;
  if (!_target || (_wanted != 0 && _wanted != 2))
    return VEXKyGeometricMatch;
  const auto* on = dynamic_cast<const VEXPCurve*>(static_cast<VEXCurve*>(_target));
  if (!on || (dynamic_cast<const VEXPLine*>(on) && on->GetIsoType()))
    return VEXKyAnalyticMatch;
  VEXXHContext::Run([this] { MakeIsoTarget(); });
  return _isoTarget ? VEXKyAnalyticMatch : VEXKyGeometricMatch;
}

/// A curve that is such a line within the tolerance is replaced by one.
void VEXKySurfaceMatchingOper::MakeIsoTarget() {
  // The cast is unchecked: ComputeMatchMode has already returned for targets that are not on a
  // surface.
  const auto* on = static_cast<const VEXPCurve*>(static_cast<VEXCurve*>(_target));
  VEXSurLimits box;
  on->GetBox(box);
  double low[2], high[2];
  box.GetExtremities(low[0], low[1], high[0], high[1]);
  VEXSurParam from = box.GetLow(), to = box.GetHigh();
  // The corners of the box serve as ends only without usable limits; otherwise the line covers the
  // part in use and keeps its direction.
  if (!IsCrvLimitsLenghtNull(_limits)) {
    on->EvalParam(_limits.GetLow(), from);
    on->EvalParam(_limits.GetHigh(), to);
  }
  const double near = _factory->GetResolution();
  // A box narrow in u means a line along v, and the reverse. If it is narrow both ways, the line
  // along v is taken.
  const bool isAlongV = high[0] - low[0] <= near, isAlongU = !isAlongV && high[1] - low[1] <= near;
  if (!isAlongV && !isAlongU)
    return;
  const double middle[] = {(low[0] + high[0]) / 2, (low[1] + high[1]) / 2};
  VEXSurface* surface = on->GetSurface();
  const auto onLine = [&](const VEXSurParam& end) {
    // The coordinate that hardly varies is set to the middle of the box for both ends, which makes
    // the line one of constant parameter: a box from 2 to 2.0004 in u gives u = 2.0002.
    return surface->CreateParam(isAlongV ? middle[0] : end.GetU(), isAlongU ? middle[1] : end.GetV());
  };
  _isoTarget = VEXTemporary(_factory->CreatePLine(surface, onLine(from), onLine(to)));
}
