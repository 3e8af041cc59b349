/*
 * Holds the place of a point, kept as a ratio on a wire, a parameter on a curve or surface, or a
 * free place in space. The Set overloads check what they are given, evaluate it into _Axis, bring
 * the directions up to date and pass on to PlaceHandle, the panel and ManageRelativeMode. With
 * geometry underneath, a place in space is first turned into a move and then set again as a ratio
 * or parameter by ReapplyPosition. While _InitialPositionSet is 0, a Set that runs to its end also
 * makes its place the reference.
 */
#include <cmath>

#include "VEXCldProjectionManager.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "VEXXHContext.h"

namespace {

bool EvalOnWire(VEXBody* wire, double ratio, VEXMathPoint& point) {
  bool isFound = false;
  VEXTopData data;
  VEXXHContext::Run([&] { isFound = VEXPGMStaticGlobalRatio::VEXMathPointFromGR(wire, &data, ratio, point); });
  return isFound;
}

} // namespace

// Reading

unsigned char VEXKyPointTranslator::GetPosition(VEXSurParam& param) const {
  // The argument is written only when the point stands on a surface; otherwise it keeps the
  // caller's value and the result is 0.
  if (GetSurface())
    param = _SurfaceParam;
  return GetSurface() != nullptr;
}

unsigned char VEXKyPointTranslator::GetPosition(double& ratio) const {
  if (GetWire())
    ratio = _ScalarPosition;
  return GetWire() != nullptr;
}

unsigned char VEXKyPointTranslator::GetPosition(VEXCrvParam& param) const {
  if (GetCurve())
    param = _CurveParam;
  return GetCurve() != nullptr;
}

void VEXKyPointTranslator::GetDelta(double& d1, double& d2, double& d3, double& d4) const {
  d1 = _DeltaValues[0], d2 = _DeltaValues[1], d3 = _DeltaValues[2], d4 = _DeltaValues[3];
}

void VEXKyPointTranslator::GetDirections(VEXMathDirection& d1, VEXMathDirection& d2, VEXMathDirection& d3,
                                         VEXMathDirection& d4) const {
  d1 = _Directions[0], d2 = _Directions[1], d3 = _Directions[2], d4 = _Directions[3];
}

void VEXKyPointTranslator::GetDirections(VEXMathDirection2D& d1, VEXMathDirection2D& d2) const {
  d1 = _Directions2D[0], d2 = _Directions2D[1];
}

// Setting

void VEXKyPointTranslator::SetDirectionsOfLine(const VEXMathDirection& along) {
  _DirectionMode = 0;
  _Directions[0] = _Directions[1] = along;
  _Directions[2] = _Directions[3] = -along;
}

void VEXKyPointTranslator::DeriveDirections(const VEXMathDirection* d1, const VEXMathDirection* d2,
                                            const VEXMathDirection* d3, const VEXMathDirection* d4) {
  // Without a first direction the mode and all directions stay as they are.
  if (!d1)
    return;
  // Mode 0 is a line, mode 1 two directions with their opposites, mode 2 four directions of their
  // own. With d3 but not all four, the former mode remains.
  const bool isLine = !d2 || d1->IsParallel(*d2);
  if (d1 && d2 && d3 && d4)
    _DirectionMode = isLine && d1->IsParallel(*d3) && d2->IsParallel(*d4) ? 0 : 2;
  else if (!d3)
    _DirectionMode = isLine ? 0 : 1;
  if (_DirectionMode == 0)
    return SetDirectionsOfLine(*d1);
  // Copied before anything is written, because the pointers may lead into _Directions itself.
  const VEXMathDirection first = *d1, second = d2 ? *d2 : *d1;
  _Directions[0] = first;
  _Directions[1] = second;
  _Directions[2] = _DirectionMode == 2 && d3 ? *d3 : -first;
  _Directions[3] = _DirectionMode == 2 && d4 ? *d4 : -second;
}

void VEXKyPointTranslator::PlaceHandle() {
  CreateHandles();
  _Handle->SetPosition(_Axis, 1);
  _PointRep->SetAbsolutePosition(_Axis.GetOrigin());
}

bool VEXKyPointTranslator::ReapplyPosition() {
  // The stored value goes through its own Set again, which brings the axis and the handle to it.
  if (GetWire())
    Set(_ScalarPosition, 0);
  else if (GetCurve())
    Set(_CurveParam);
  else if (GetSurface())
    Set(_SurfaceParam, nullptr, nullptr, 0, 1);
  else
    return false;
  return true;
}

void VEXKyPointTranslator::Set(const VEXMathPoint& point, const VEXMathDirection* d1, const VEXMathDirection* d2,
                               const VEXMathDirection* d3, const VEXMathDirection* d4, unsigned char refresh) {
  if (IsOnCloud())
    return SetPositionOnCloud(point, _Geometry);
  // Only the difference from the present origin is handed on, so the geometry decides where the
  // point ends; directions passed in are not used here.
  if (_Geometry) {
    if (point.DistanceTo(_Axis.GetOrigin()) < VEXMathInfinite) // no number is never less
      ComputeLocationOnGeometry(point - _Axis.GetOrigin(), 0, 0, 0);
    ReapplyPosition();
    return;
  }
  DeriveDirections(d1, d2, d3, d4);
  if (CheckPositionValidity(point))
    _Axis.SetOrigin(point);
  PlaceHandle();
  if (d1 || d2 || d3 || d4)
    UpdateDirections(refresh);
  else if (refresh && GetState(RefreshesItself))
    UpdateVisu();
  RefreshPannel(d1 != nullptr);
  if (!_InitialPositionSet)
    SetInitialPosition(_Axis.GetOrigin());
  ManageRelativeMode(1);
}

void VEXKyPointTranslator::Set(double& given, unsigned char showsEnd) {
  VEXBody* wire = GetWire();
  // Copied first, because ReapplyPosition passes _ScalarPosition itself by reference.
  const double ratio = given;
  if (!wire || !std::isfinite(ratio))
    return;
  // Out of limits the nearer end is stored, 1.2 as 1 and -0.3 as 0, and only the panel is
  // refreshed.
  if (GetState(StaysInLimits) && !(ratio >= 0 && ratio <= 1)) {
    _ScalarPosition = ratio > 1 ? 1 : 0;
    return RefreshPannel(0);
  }
  _ScalarPosition = ratio;
  if (VEXMathPoint point; EvalOnWire(wire, ratio, point))
    _Axis.SetOrigin(point);
  _DirectionMode = 0;
  VEXXHContext::Run([&] {
    VEXCrvParam param;
    if (const auto curve = VEXCurve_var::Take(GetCurveFromBody(wire, ratio, param)))
      SetDirectionsOfLine(VEXMathDirection(curve->EvalFirstDeriv(param)));
  });
  PlaceHandle();
  UpdateDirections(1);
  RefreshPannel(0);
  MarkExtremity(_ScalarPosition, _ParameterTolerance, showsEnd == 1);
  if (!_InitialPositionSet)
    SetInitialPosition(_ScalarPosition);
  ManageRelativeMode(2);
}

void VEXKyPointTranslator::Set(const VEXCrvParam& param) {
  VEXCurve* curve = GetCurve();
  const double value = param.GetParam();
  if (!curve || !param.IsAttached() || !std::isfinite(value))
    return;
  // The tolerance lets a value just past an end through: with a high limit of 10 and a tolerance
  // of 0.01, 10.005 is evaluated, while 12 is replaced by the limit.
  if (GetState(StaysInLimits) && !(value >= _LowU - _ParameterTolerance && value <= _HighU + _ParameterTolerance)) {
    _CurveParam = value > _HighU ? _CurveLimits.GetHigh() : _CurveLimits.GetLow();
    return RefreshPannel(0);
  }
  // Evaluated into a local, so a failure returns before the parameter, the axis or the directions
  // are touched.
  VEXCrvEvalResult here;
  if (!VEXXHContext::Run([&] { curve->Eval(param, EvalUpToFirstDerivative, here); }))
    return;
  _CurveParam = param;
  _Axis.SetOrigin(here.GetPoint());
  SetDirectionsOfLine(VEXMathDirection(here.GetFirstDeriv()));
  PlaceHandle();
  UpdateDirections(1);
  RefreshPannel(0);
  MarkExtremity(_CurveParam.GetParam(), _ParameterTolerance, false);
  if (!_InitialPositionSet)
    SetInitialPosition(_CurveParam);
  ManageRelativeMode(2);
}

void VEXKyPointTranslator::Set(const VEXSurParam& param, const VEXMathDirection2D* d1, const VEXMathDirection2D* d2,
                               unsigned char fourDirections, unsigned char refresh) {
  const VEXSurface* surface = GetSurface();
  if (!surface)
    return;
  if (d1) {
    // Copies again, since VEXKyIsoParamPointTranslator passes the addresses of its own
    // _Directions2D.
    const VEXMathDirection2D first = *d1, second = d2 ? *d2 : *d1;
    _Directions2D[0] = first;
    _Directions2D[1] = second;
    // The product of two parallel unit directions is 1 or -1. For (1, 0) and (0, 1) it is 0, which
    // differs from 1 by far more than a small tolerance, so the mode becomes 1, or 2 with four
    // directions.
    const bool isLine = std::abs(std::abs(first * second) - 1) <= _ParameterTolerance;
    _DirectionMode = isLine ? 0 : fourDirections ? 2 : 1;
  }
  VEXMathPoint point;
  VEXMathVector alongU, alongV;
  // The class is named so that the override in VEXKyIsoParamPointTranslator, which may change the
  // face and call this Set, is not run from here.
  if (!VEXXHContext::Run([&] {
        point = surface->EvalPoint(param);
        surface->EvalFirstDeriv(param, alongU, alongV);
      }) ||
      !VEXKyPointTranslator::CheckPositionValidity(point))
    return;
  _SurfaceParam = param;
  _Axis.SetOrigin(point);
  for (int i = 0; i < 2; ++i) {
    // A direction in the parameter plane becomes one in space through the two derivatives: (1, 0)
    // follows alongU, (0, 1) follows alongV.
    _Directions[i] = VEXMathDirection(alongU * _Directions2D[i].x + alongV * _Directions2D[i].y);
    _Directions[i + 2] = _DirectionMode == 2 ? _Directions[i] : -_Directions[i];
  }
  CreatePLines(0);
  PlaceHandle();
  UpdateDirections(refresh);
  if (GetState(RefreshesItself))
    UpdateVisu();
  RefreshPannel(d1 != nullptr);
  if (!_InitialPositionSet)
    SetInitialPosition(_SurfaceParam);
  ManageRelativeMode(2);
}

void VEXKyPointTranslator::SetDelta(double d1, double d2, double d3, double d4) {
  const double values[] = {d1, d2, d3, d4};
  std::copy(values, values + 4, _DeltaValues);
  if (!_Geometry) {
    // In mode 0 the third and fourth directions only reverse the first two and are left out; the
    // first two are the same, so steps of 2 and 3 ask for a move of 5.
    VEXMathVector way = _Directions[0] * d1 + _Directions[1] * d2;
    if (_DirectionMode)
      way += _Directions[2] * d3 + _Directions[3] * d4;
    Set(_Axis.GetOrigin() + way, nullptr, nullptr, nullptr, nullptr, 1);
  } else if (GetSurface())
    Set(_SurfaceParam + (_Directions2D[0] * d1 + _Directions2D[1] * d2), nullptr, nullptr, 0, 1);
}

void VEXKyPointTranslator::SetDelta(const VEXMathVector& way) {
  _Delta = way;
  Set(_Axis.GetOrigin() + way, nullptr, nullptr, nullptr, nullptr, 1);
}

// The reference

void VEXKyPointTranslator::ReferenceMoved() {
  _InitialPositionSet = 1;
  ManageRelativeMode(1);
}

void VEXKyPointTranslator::SetInitialPosition(double& ratio) {
  if (!std::isfinite(ratio))
    return;
  _InitialScalarPosition = ratio;
  if (VEXMathPoint point; GetWire() && EvalOnWire(GetWire(), _InitialScalarPosition, point))
    _InitialAxis.SetOrigin(point);
  ReferenceMoved();
  if (auto* dialog = GetOwnDialog())
    dialog->SetInitialPosition(_InitialScalarPosition);
}

void VEXKyPointTranslator::SetInitialPosition(const VEXCrvParam& param) {
  _InitialCurveParam = param;
  if (const VEXCurve* curve = GetCurve())
    VEXXHContext::Run([&] { _InitialAxis.SetOrigin(curve->EvalPoint(_InitialCurveParam)); });
  ReferenceMoved();
  if (auto* dialog = GetOwnDialog())
    dialog->SetInitialPosition(_InitialCurveParam);
}

void VEXKyPointTranslator::SetInitialPosition(const VEXMathPoint& point) {
  // The class is named here too: an override may move the point, and a new reference must not do
  // that.
  if (!VEXKyPointTranslator::CheckPositionValidity(point))
    return;
  _InitialAxis.SetOrigin(point);
  ReferenceMoved();
  if (auto* dialog = GetOwnDialog())
    dialog->SetInitialPosition(_InitialAxis.GetOrigin());
}

void VEXKyPointTranslator::SetInitialPosition(const VEXSurParam& param) {
  _InitialSurfaceParam = param;
  // An evaluation that fails leaves _InitialAxis where it was, while the parameter, the flag and
  // the dialog still take the new reference.
  if (const VEXSurface* surface = GetSurface())
    VEXXHContext::Run([&] { _InitialAxis.SetOrigin(surface->EvalPoint(_InitialSurfaceParam)); });
  ReferenceMoved();
  if (auto* dialog = GetOwnDialog())
    dialog->SetInitialPosition(_InitialSurfaceParam);
}
