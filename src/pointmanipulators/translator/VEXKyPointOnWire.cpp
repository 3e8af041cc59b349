/*
 * Keeps a point on a wire body by one number, the ratio along the wire, clamped to 0 to 1 when a
 * move chooses it. A move first becomes a ratio in GoTo, which records the signed change in
 * _DeltaValues[0] and the new _place; Place then evaluates that ratio and turns the direction of
 * the point. Calls into the modeler go through VEXXHContext::Run, with results preset outside it,
 * so that a run which yields nothing leaves a usable value.
 */
#include "VEXKyPointOnWire.h"

#include <algorithm>
#include <cmath>

#include "VEXIntersection.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyTangentPlane.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

// The dynamic_cast gives null for a null geometry as well as for one that is no body, so both are
// refused here. Only the first domain is looked at, and it must have dimension 1.
std::unique_ptr<VEXKyPointSupport> VEXKyPointOnWire::Create(VEXGeometry* geometry) {
  auto* body = dynamic_cast<VEXBody*>(geometry);
  const bool isWire = body && body->GetDomain(1) && body->GetDomain(1)->GetDimension() == 1;
  return isWire ? std::make_unique<VEXKyPointOnWire>(body) : nullptr;
}

bool VEXKyPointOnWire::Eval(const VEXKyPlace& place, VEXMathPoint& point) const {
  bool isFound = false;
  VEXTopData data;
  VEXXHContext::Run(
      [&] { isFound = VEXPGMStaticGlobalRatio::VEXMathPointFromGR(GetWire(), &data, std::get<double>(place), point); });
  return isFound;
}

namespace {

/// Whether the ratio grows with the parameter of the curve there.
bool IsCurveAlongWire(const VEXBody* wire, double ratio) {
  VEXEdge* edge = nullptr;
  double local = 0;
  VEXPGMStaticGlobalRatio::VEXLocaleFromGR(wire, ratio, edge, local);
  const VEXDomain* domain = wire->GetDomain(1);
  for (int i = 1; edge && i <= domain->GetNumberOfCells(); ++i)
    if (domain->GetCell(i) == edge) {
      VEXCrvParam start, end;
      edge->GetParams(start, end);
      return (domain->GetCellOrientation(i) > 0) == (start < end);
    }
  return true;
}

} // namespace

bool VEXKyPointOnWire::Place(VEXKyTranslatedPoint& point, const VEXKyPlace& place) {
  const double ratio = std::get<double>(place);
  // Infinity and NaN are turned away before _place is touched, so a refused place changes nothing.
  if (!std::isfinite(ratio))
    return false;
  _place = place;
  if (VEXMathPoint at; Eval(place, at))
    point._Axis.SetOrigin(at);
  VEXXHContext::Run([&] {
    VEXCrvParam param;
    if (const auto curve = VEXCurve_var::Take(GetCurveFromBody(GetWire(), ratio, param))) {
      // The tangent points along the curve, so it is reversed where the curve runs against the
      // wire; the direction of the point thus shows growing ratios.
      const VEXMathDirection along(VEXKyGetTangent(*curve, param));
      point.SetDirectionsOfLine(IsCurveAlongWire(GetWire(), ratio) ? along : -along);
    }
  });
  return true;
}

void VEXKyPointOnWire::GoTo(VEXKyTranslatedPoint& point, double ratio) {
  // This must come before _place changes, as GetRatio reads it. The delta keeps the way asked for,
  // not the clamped one: from 0.75 to 1.25 it is 0.5, while the place becomes 1.
  point._DeltaValues[0] = ratio - GetRatio();
  _place = std::clamp(ratio, 0., 1.);
}

void VEXKyPointOnWire::MoveBy(VEXKyTranslatedPoint& point, const VEXMathVector& way, bool) {
  // Starts from the present ratio, so that the delta is 0 when no ratio is found.
  double ratio = GetRatio();
  VEXTopData data;
  VEXXHContext::Run(
      [&] { VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(GetWire(), &data, point._Axis.GetOrigin() + way, ratio); });
  GoTo(point, ratio);
}

void VEXKyPointOnWire::Step(VEXKyTranslatedPoint& point, double part, bool) {
  const double sense = point._DeltaValues[0];
  // Only the sign of the last delta counts: with delta -0.3, part 0.25 and ratio 0.5 the point
  // goes to 0.25. With delta 0 it stays.
  GoTo(point, GetRatio() + part * ((sense > 0) - (sense < 0)));
}

void VEXKyPointOnWire::MeasureWayTo(VEXKyTranslatedPoint& point, const VEXKyPlace& place, short) const {
  point._DeltaValues[0] = std::get<double>(place) - GetRatio();
}

bool VEXKyPointOnWire::StopAtEnd(const VEXKyPlace& place, double) {
  const double ratio = std::get<double>(place);
  if (std::isfinite(ratio) && ratio >= 0 && ratio <= 1)
    return false;
  // A ratio beyond an end, such as 1.2, leaves the point at that end. One that isn't finite also
  // answers true, but has no nearest end, so _place is kept.
  if (std::isfinite(ratio))
    BringIntoLimits(_place = place);
  return true;
}

bool VEXKyPointOnWire::BringIntoLimits(VEXKyPlace& place) const {
  place = std::clamp(std::get<double>(place), 0., 1.);
  return true;
}

bool VEXKyPointOnWire::IsAtEnd(double tolerance) const {
  // The tolerance is compared with ratios, not lengths: 0.995 is at the end for a tolerance of
  // 0.01.
  return std::abs(GetRatio()) <= tolerance || std::abs(GetRatio() - 1) <= tolerance;
}

void VEXKyPointOnWire::SnapTo(VEXKyPointTranslator& point, const VEXMathPoint& target, short,
                              const VEXCurve_var& crossing, VEXMathPoint& result, VEXKyPlace& place) const {
  double ratio = GetRatio();
  point.GetSnapTargetPosition(GetWire(), target, result, ratio, crossing);
  place = ratio;
}

bool VEXKyPointOnWire::IsOn(const VEXCurve* curve) const {
  VEXListPtrVEXCell edges;
  GetWire()->GetAllCells(edges, 1);
  // Curves are compared by address, so another curve object of the same shape doesn't count.
  return std::any_of(edges.begin(), edges.end(),
                     [&](VEXCell* edge) { return static_cast<VEXEdge*>(edge)->GetCurve() == curve; });
}

void VEXKyPointOnWire::FindNearest(VEXBody* wire, const VEXMathPoint& target, const VEXCurve_var& crossing,
                                   VEXMathPoint& result, double& ratio) {
  VEXTopData data;
  VEXListPtrVEXCell edges;
  // Without a crossing curve the list stays empty, the loop does nothing and the target itself is
  // projected onto the wire.
  if (crossing)
    wire->GetAllCells(edges, 1);
  bool isCrossed = false;
  // Shared by all edges, so the crossing kept is the nearest of the whole wire; of two equally
  // near ones the first stays.
  double least = VEXMathInfinite;
  for (VEXCell* edge : edges)
    VEXXHContext::Run([&] { // an edge that cannot be met is passed over
      VEXIntersection meeting(wire->GetHome(), nullptr, static_cast<VEXEdge*>(edge)->GetCurve(), crossing, nullptr);
      for (int i = 1; i <= meeting.GetNumberOfPoints(); ++i)
        if (const VEXMathPoint point = meeting.GetMathPoint(i); point.SquareDistanceTo(target) < least) {
          least = point.SquareDistanceTo(target);
          result = point;
          isCrossed = true;
        }
    });
  VEXXHContext::Run([&] {
    VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(wire, &data, isCrossed ? result : target, ratio);
    VEXPGMStaticGlobalRatio::VEXMathPointFromGR(wire, &data, ratio, result); // its curve may be met beyond its end
  });
}

void VEXKyPointOnWire::ShowIn(VEXKyPointTranslatorDialog& panel, const VEXKyTranslatedPoint&, bool full) const {
  double ratio = GetRatio();
  panel.Refresh(ratio, GetWire());
  if (full)
    panel.SetInitialPosition(std::get<double>(_reference));
}
