#include "VEXKyPointOnCurve.h"

#include <cmath>

#include "VEXDistanceMin.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyTangentPlane.h"
#include "VEXKyTopologyServices.h"
#include "VEXMassProperties1D.h"
#include "VEXXHContext.h"

std::unique_ptr<VEXKyPointSupport> VEXKyPointOnCurve::Create(VEXGeometry* geometry) {
  if (const auto* edge = dynamic_cast<VEXEdge*>(geometry)) {
    VEXCrvParam start, end;
    edge->GetParams(start, end);
    return edge->GetCurve()
               ? std::make_unique<VEXKyPointOnCurve>(
                     edge->GetCurve(), end < start ? VEXCrvLimits(end, start) : VEXCrvLimits(start, end), true)
               : nullptr;
  }
  auto* curve = dynamic_cast<VEXCurve*>(geometry);
  if (!curve)
    return nullptr;
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  return std::make_unique<VEXKyPointOnCurve>(curve, limits, false);
}

VEXKyPointOnCurve::VEXKyPointOnCurve(VEXCurve* curve, const VEXCrvLimits& limits, bool isEdge)
    : VEXKyPointSupport(curve, limits.GetLow()), _limits(limits), _isEdge(isEdge) {
  _limits.GetExtremities(_low, _high);
}

bool VEXKyPointOnCurve::IsLike(const VEXKyPointSupport& other) const {
  const auto* curve = dynamic_cast<const VEXKyPointOnCurve*>(&other);
  return curve && curve->_isEdge == _isEdge;
}

bool VEXKyPointOnCurve::Eval(const VEXKyPlace& place, VEXMathPoint& point) const {
  return VEXXHContext::Run([&] { point = GetCurve()->EvalPoint(std::get<VEXCrvParam>(place)); });
}

bool VEXKyPointOnCurve::Place(VEXKyTranslatedPoint& point, const VEXKyPlace& place) {
  const VEXCrvParam param = std::get<VEXCrvParam>(place);
  VEXMathPoint at;
  if (!param.IsAttached() || !std::isfinite(param.GetParam()) || !Eval(param, at))
    return false;
  _place = param;
  point._Axis.SetOrigin(at);
  VEXXHContext::Run([&] { // a curve without length leads nowhere
    point.SetDirectionsOfLine(VEXMathDirection(VEXKyGetTangent(*GetCurve(), param)));
  });
  return true;
}

/// The point stops at the end to which it goes.
void VEXKyPointOnCurve::GoTo(VEXKyTranslatedPoint& point, double number) {
  point._DeltaValues[0] = number - GetParam().GetParam();
  VEXCrvParam next;
  next.SetParam((number - _low) / (_high - _low), _limits);
  _place = number <= _low ? _limits.GetLow() : number >= _high ? _limits.GetHigh() : next;
}

void VEXKyPointOnCurve::MoveBy(VEXKyTranslatedPoint& point, const VEXMathVector&, bool) {
  const double way = point._DeltaValues[0];
  double next = way < 0 ? _low : _high;
  VEXXHContext::Run(
      [&] { next = VEXMassProperties1D(GetCurve(), nullptr).GetParamFromLength(GetParam(), way).GetParam(); });
  GoTo(point, next);
}

void VEXKyPointOnCurve::Step(VEXKyTranslatedPoint& point, double part, bool) {
  const double sense = point._DeltaValues[0];
  GoTo(point, GetParam().GetParam() + (_high - _low) * part * ((sense > 0) - (sense < 0)));
}

void VEXKyPointOnCurve::MeasureWayTo(VEXKyTranslatedPoint& point, const VEXKyPlace& place, short) const {
  point._DeltaValues[0] = std::get<VEXCrvParam>(place).GetParam() - GetParam().GetParam();
}

bool VEXKyPointOnCurve::StopAtEnd(const VEXKyPlace& place, double tolerance) {
  const double number = std::get<VEXCrvParam>(place).GetParam();
  if (!std::isfinite(number) || (number >= _low - tolerance && number <= _high + tolerance))
    return false;
  _place = place;
  return BringIntoLimits(_place);
}

bool VEXKyPointOnCurve::BringIntoLimits(VEXKyPlace& place) const {
  const double number = std::get<VEXCrvParam>(place).GetParam();
  if (number < _low || number > _high)
    place = number > _high ? _limits.GetHigh() : _limits.GetLow();
  return true;
}

bool VEXKyPointOnCurve::IsAtEnd(double tolerance) const {
  const double number = GetParam().GetParam();
  return std::abs(number - _low) <= tolerance || std::abs(number - _high) <= tolerance;
}

std::optional<VEXKyPlace> VEXKyPointOnCurve::FindEnd(const VEXMathPoint& near, double reach) const {
  for (const VEXCrvParam& end : {_limits.GetLow(), _limits.GetHigh()})
    if (VEXMathPoint corner; Eval(end, corner) && near.DistanceTo(corner) <= reach)
      return end;
  return {};
}

void VEXKyPointOnCurve::SnapTo(VEXKyPointTranslator& point, const VEXMathPoint& target, short, const VEXCurve_var&,
                               VEXMathPoint& result, VEXKyPlace& place) const {
  VEXCrvParam param = GetParam();
  point.GetSnapTargetPosition(GetCurve(), target, result, param, VEXCurve_var());
  place = param;
}

void VEXKyPointOnCurve::FindNearest(const VEXCurve* curve, const VEXCrvLimits* limits, const VEXMathPoint& target,
                                    VEXMathPoint& result, VEXCrvParam& param) {
  VEXXHContext::Run([&] {
    VEXDistanceMinPtCrv nearest(curve->GetHome(), nullptr, target, const_cast<VEXCurve*>(curve));
    if (limits)
      nearest.SetLimits(*limits);
    param = nearest.GetParam();
    result = nearest.GetMathPoint();
  });
}

void VEXKyPointOnCurve::SnapToVertex(const VEXBody_var& body, const VEXVertex_var& vertex, VEXMathPoint& result,
                                     VEXKyPlace& place) const {
  VEXListPtrVEXEdge edges;
  GetEdges(vertex, body, edges);
  for (VEXEdge* edge : edges)
    if (VEXCrvParam param; edge->GetCurve() == GetCurve() && vertex->GetParam(edge, param) &&
                           _limits.IsContaining(param, VEXGetDefaultTolerance().GetParametricTolerance())) {
      place = param;
      result = vertex->GetMathPoint();
    }
}

void VEXKyPointOnCurve::ShowIn(VEXKyPointTranslatorDialog& panel, const VEXKyTranslatedPoint&, bool full) const {
  panel.Refresh(GetParam(), _limits, GetCurve());
  if (full)
    panel.SetInitialPosition(std::get<VEXCrvParam>(_reference));
}
