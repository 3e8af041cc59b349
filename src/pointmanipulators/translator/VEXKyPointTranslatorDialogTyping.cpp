/*
 * Takes what was typed or pressed in the panel into the held values and tells the father.
 * CallBackParametersModif finds the sender among the widgets, lets one method change the state and
 * only then sends a notification, so the father reads finished values. TakePosition picks the
 * method for the current type; these undo what the Refresh overloads show, adding relative input
 * to the reference and not to the current position. When they return false the father is not told.
 */
#include <algorithm>

#include "VEXDlgCheckButton.h"
#include "VEXDlgPushButton.h"
#include "VEXKyPointTranslatorDialog.h"
#include "VEXKyRatios.h"
#include "VEXMassProperties1D.h"
#include "VEXTolerance.h"
#include "VEXXHContext.h"

namespace {

/// What was computed anew from shown numbers, though nobody has typed it, keeps its last digit.
double Keep(double before, double computed) { return std::abs(computed - before) < 1e-9 ? before : computed; }

// Coordinates are compared one by one, so a change along one axis leaves the others exactly as
// they were.
VEXMathPoint Keep(const VEXMathPoint& before, const VEXMathPoint& computed) {
  return {Keep(before.x, computed.x), Keep(before.y, computed.y), Keep(before.z, computed.z)};
}

// Only u and v are compared; the patch numbers come from the computed parameter.
VEXSurParam Keep(const VEXSurParam& before, const VEXSurParam& computed) {
  return {computed.GetPatchU(), Keep(before.GetU(), computed.GetU()), computed.GetPatchV(),
          Keep(before.GetV(), computed.GetV())};
}

} // namespace

void VEXKyPointTranslatorDialog::CallBackClose(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), GetDiaOKNotification());
}

void VEXKyPointTranslatorDialog::CallBackParametersModif(VEXCommand* sender, VEXNotification*, void*) {
  _Action = NoDialogAction;
  bool isMoved = true, isStep = false;
  // Widgets that were not built are null members, so a null sender would match the first of them
  // below and the method called for it would use a null pointer.
  if (!sender)
    return;
  if (sender == _CheckRelativeMode)
    SwitchRelativeMode();
  else if (sender == _CheckLengthOnGeomMode)
    SwitchLengths();
  else if (sender == _PushResetRelative)
    ResetReference();
  else if (sender == _SpinnerStep || sender == _SpinnerAttenuation || sender == _ButtonMultiply ||
           sender == _ButtonDivide) {
    isMoved = false;
    isStep = true;
    if (sender == _SpinnerStep)
      TakeStep();
    else
      TakeAttenuation(sender == _ButtonMultiply ? 10 : sender == _ButtonDivide ? 0.1 : 1);
  } else {
    _Action = PositionTyped;
    isMoved = TakePosition(sender);
  }
  if (isMoved)
    SendNotification(GetFather(), GetParametersModifiedNotification());
  if (isStep)
    SendNotification(GetFather(), GetStepModifiedNotification());
}

void VEXKyPointTranslatorDialog::SwitchRelativeMode() {
  // The choice goes into the current flag and into _checks, from which ApplyMode restores it when
  // a later mode offers it again.
  _RelativeMode = _checks.relative = _CheckRelativeMode->GetState() == VEXDlgCheck;
  _Action = _RelativeMode ? RelativeModeOn : RelativeModeOff;
  ManageDisplay();
}

void VEXKyPointTranslatorDialog::SwitchLengths() {
  _LengthOnGeomMode = _checks.lengths = _CheckLengthOnGeomMode->GetState() == VEXDlgCheck;
  _Action = _LengthOnGeomMode ? LengthOnGeometryOn : LengthOnGeometryOff;
  ManageDisplay();
}

void VEXKyPointTranslatorDialog::ResetReference() {
  _Action = ReferenceReset;
  // The references of all four kinds are copied, though only that of the current type is shown.
  // Relative spinners that show a distance from it then go back to 0.
  _InitialValue = _Value;
  _InitialPoint = _Point;
  _InitialCrvParam = _CrvParam;
  _InitialSurParam = _SurParam;
  ShowPosition();
}

void VEXKyPointTranslatorDialog::TakeStep() {
  double& step = _ParametricStepShown ? _ParametricStep : _Step;
  step = _SpinnerStep->GetValue();
  if (_InitialPositionSet)
    ShowPosition(); // its arrows go by that, if they count the same
}

void VEXKyPointTranslatorDialog::TakeAttenuation(double factor) {
  double least = 0, most = 1, step = 0;
  _SpinnerAttenuation->GetMinMaxStep(least, most, step);
  // With bounds up to 1, a value of 0.5 multiplied by 10 gives 5 and is cut to 1; divided it gives
  // 0.05, unless the lower bound is higher.
  _Attenuation = std::clamp(factor * _SpinnerAttenuation->GetValue(), least, most);
  _SpinnerAttenuation->SetValue(_Attenuation);
}

// Positions

bool VEXKyPointTranslatorDialog::TakePosition(const VEXCommand* typed) {
  switch (_Type) {
  case PointInSpace:
    return TakePoint(typed);
  case RatioOnWire:
    return TakeRatio(typed);
  case ParameterOnCurve:
    return TakeOnCurve(typed);
  case ParameterOnSurface:
    return TakeOnSurface(typed);
  default:
    return false;
  }
}

bool VEXKyPointTranslatorDialog::TakePoint(const VEXCommand* typed) {
  if (_RelativeMode) {
    if (typed != _SpinnerRelativeU && typed != _SpinnerRelativeV)
      return false;
    const double v = _Mode & 128 ? _SpinnerRelativeV->GetValue() : 0;
    // Counted from the reference: with (1, 2, 3), a first direction along x and 4 typed, the point
    // becomes (5, 2, 3). Any offset the point had outside the directions in use is dropped.
    _Point = Keep(_Point, _InitialPoint + _Direction1 * _SpinnerRelativeU->GetValue() + _Direction2 * v);
    return true;
  }
  const VEXMathPoint point(_SpinnerX->GetValue(), _SpinnerY->GetValue(), _SpinnerZ->GetValue());
  // Moves within the part's resolution do not count as a change. The negated comparison also
  // refuses a distance that is not a number.
  if (!(point.DistanceTo(_Point) > GetPartTolerance().GetResolution()))
    return false;
  // Has to come before the assignment below, as the translation is the difference from the old
  // point: from (1, 0, 0) to (4, 0, 0) it is (3, 0, 0).
  _TransformationNotification.SetTransformation(VEXMathTransformation(point - _Point));
  _Point = point;
  return true;
}

bool VEXKyPointTranslatorDialog::TakeRatio(const VEXCommand* typed) {
  if (_RelativeMode) {
    if (typed != _SpinnerRelativeU || _LengthOnGeomMode)
      return false;
    _Value = _InitialValue + _SpinnerRelativeU->GetValue();
    return true;
  }
  const double ratio = _SpinnerX->GetValue();
  // The exchange stores the new ratio and returns the old one, so the result is true only if they
  // differ.
  return std::exchange(_Value, ratio) != ratio;
}

bool VEXKyPointTranslatorDialog::TakeOnCurve(const VEXCommand* typed) {
  if (!_RelativeMode) {
    VEXCrvParam param;
    param.SetParam(_SpinnerX->GetValue(), _CrvLimits);
    return !(std::exchange(_CrvParam, param) == param);
  }
  if (typed != _SpinnerRelativeU || (_LengthOnGeomMode && !_Curve))
    return false;
  const double way = _SpinnerRelativeU->GetValue();
  if (!_LengthOnGeomMode)
    _CrvParam.SetParam(VEXKyGetRatio(_InitialCrvParam, _CrvLimits) + way, _CrvLimits);
  else if (!VEXXHContext::Run(
               [&] { _CrvParam = VEXMassProperties1D(_Curve, nullptr).GetParamFromLength(_InitialCrvParam, way); }))
    _CrvParam = way < 0 ? _CrvLimits.GetLow() : _CrvLimits.GetHigh(); // the curve is not that long
  return true;
}

bool VEXKyPointTranslatorDialog::TakeOnSurface(const VEXCommand* typed) {
  VEXSurParam param;
  if (!_RelativeMode) {
    param.SetParam(_SpinnerX->GetValue(), _SpinnerY->GetValue(), _SurLimits);
    // Converting the shown ratios back can alter the last digits; without Keep, an unchanged
    // position could look like a move.
    param = Keep(_SurParam, param);
    return !(std::exchange(_SurParam, param) == param);
  }
  const bool isU = typed == _SpinnerRelativeU, hasV = _Mode & 128;
  // Without a line the input is read as a ratio below, which matches what ShowOnSurface displays
  // in that case.
  if (_LengthOnGeomMode && (isU ? _PLineU : _PLineV))
    return (isU || hasV) && TakeLengthOnSurface(isU);
  // Both spinners are read whichever was typed, since the new position is the sum of both parts
  // from the reference. From (0.2, 0.3), with the first direction along u, 0.4 typed there and 0
  // in the other, it is (0.6, 0.3).
  const double u = _SpinnerRelativeU->GetValue(), v = hasV ? _SpinnerRelativeV->GetValue() : 0;
  const VEXMathPoint2D reference = VEXKyGetRatios(_InitialSurParam, _SurLimits);
  const VEXMathVector way = _Direction1 * u + _Direction2 * v;
  param.SetParam(reference.x + way.x, reference.y + way.y, _SurLimits);
  _SurParam = Keep(_SurParam, param);
  return true;
}

/// One parameter goes on by a length from the reference, along the line through that, and stops at its ends.
bool VEXKyPointTranslatorDialog::TakeLengthOnSurface(bool alongU) {
  // The caller has checked that this line exists.
  VEXPLine* line = alongU ? _PLineU : _PLineV;
  if (line->GetIsoType() != (alongU ? 2 : 1))
    return false;
  return VEXXHContext::Run([&] {
    const VEXMassProperties1D ruler(line, nullptr);
    const VEXMathPoint2D reference = VEXKyGetRatios(_InitialSurParam, _SurLimits);
    VEXCrvLimits ends;
    line->GetLimits(ends);
    VEXCrvParam from;
    from.SetParam(alongU ? reference.x : reference.y, ends);
    const double way = (alongU ? _SpinnerRelativeU : _SpinnerRelativeV)->GetValue();
    // Lengths are counted from the low end of the line. With a line of 200 and the reference at
    // 50, typing 180 gives 230, cut to 200, and typing -80 gives -30, cut to 0.
    const double length = std::clamp(ruler.GetLengthFromParams(ends.GetLow(), from) + way, 0.0, ruler.GetLength());
    const double ratio = VEXKyGetRatio(ruler.GetParamFromLength(ends.GetLow(), length), ends);
    VEXSurParam param;
    // The ratio is given for both parameters only to obtain patch and value; the half that is not
    // wanted is thrown away, and the other parameter stays that of the current position. As this
    // assignment comes last, a failure before it leaves the position unchanged.
    param.SetParam(ratio, ratio, _SurLimits);
    _SurParam = alongU ? VEXSurParam(param.GetPatchU(), param.GetU(), _SurParam.GetPatchV(), _SurParam.GetV())
                       : VEXSurParam(_SurParam.GetPatchU(), _SurParam.GetU(), param.GetPatchV(), param.GetV());
  });
}
