/*
 * Decides which widgets of the panel are seen, in which unit, and turns the held position into the
 * numbers in its spinners. ManageDisplay derives from type and mode whether lengths or ratios are
 * shown, sets units and titles, and by way of UpdateUnits has the position shown again. The
 * Refresh overloads store a position, take it as the reference if there is none yet, and fill the
 * absolute spinners and, as far as the mode allows, the relative ones. ShowPosition calls them
 * with the dialog's own members, so they must bear being given what they already hold.
 */
#include "VEXDlgCheckButton.h"
#include "VEXDlgFrame.h"
#include "VEXDlgPushButton.h"
#include "VEXKyPartsAlong.h"
#include "VEXKyPointTranslatorDialog.h"
#include "VEXKyRatios.h"
#include "VEXMassProperties1D.h"
#include "VEXXHContext.h"

namespace {

// A null widget is passed over, because a panel built for one type may later be given data of
// another.
void Show(VEXDialog* widget, bool shown) {
  if (widget)
    widget->SetVisibility(shown ? VEXDlgShow : VEXDlgHide);
}

// The range goes in before the value, so that a new value meets its own range and not that of the
// previous position or unit.
void Put(VEXKyDlgSpinner* spinner, double low, double high, double step, double value) {
  if (!spinner)
    return;
  spinner->SetMinMaxStep(low, high, step);
  spinner->SetValue(value);
}

} // namespace

// Which widgets are seen, and what they are called

void VEXKyPointTranslatorDialog::ManagePanelOptions() {
  // Shows both the absolute and the relative frame for types with a position; ManageDisplay hides
  // one of them afterwards, so it has to run after this method.
  const bool hasPosition = _Type <= ParameterOnSurface;
  for (VEXDialog* widget : std::initializer_list<VEXDialog*>{
           _CheckRelativeMode, _FramePosition, _CheckLengthOnGeomMode, _FramePositionAbsolute, _SpinnerX,
           _FramePositionRelative, _SpinnerRelativeU, _SpinnerRelativeV, _FrameReset, _PushResetRelative})
    Show(widget, hasPosition);
  Show(_SpinnerY, _Type == PointInSpace || _Type == ParameterOnSurface);
  Show(_SpinnerZ, _Type == PointInSpace);
  for (VEXDialog* widget : std::initializer_list<VEXDialog*>{_FrameMicro, _SpinnerStep})
    Show(widget, _Type != OnlyAttenuation);
  ManageHelps();
}

void VEXKyPointTranslatorDialog::ManageHelps() {
  const auto give = [this](VEXDialog* widget, const VEXString& key) {
    if (!widget)
      return;
    widget->SetShortHelp(GetMsg(key + ".ShortHelp"));
    widget->SetLongHelp(GetMsg(key + ".LongHelp"));
  };
  // Indexed by the type, so the order has to follow TypeOfParameter from 0 to 3. A ratio has no
  // suffix, and higher types must not get here, hence the test in the next line. For a point in
  // space, a spinner named SpinnerX asks for "FramePosition.SpinnerX.3D.ShortHelp".
  const char* const kinds[] = {".3D", "", ".Curve", ".Surface"};
  const VEXString kind = _Type <= ParameterOnSurface ? kinds[_Type] : "";
  for (VEXKyDlgSpinner* spinner : {_SpinnerX, _SpinnerY, _SpinnerZ})
    if (spinner)
      give(spinner, VEXString("FramePosition.") + spinner->GetName() + kind);
  const bool onGeometry = _Type == ParameterOnCurve || _Type == ParameterOnSurface;
  give(_SpinnerStep, VEXString("FrameMicro.SpinnerStep.") + (onGeometry ? "CurveSurface" : "3D"));
}

void VEXKyPointTranslatorDialog::ManageDisplay() {
  if (!_FrameMicro)
    return;
  // A panel with only a step counts as relative, so that the flag for lengths can take effect
  // there without a check button.
  const bool isRelative = _RelativeMode || !_FramePosition;
  const bool showsLengths = _Type == PointInSpace || _Type == OnlyLengthStep || (isRelative && _LengthOnGeomMode);
  // On a wire with mode 33 and the relative check off, the position is shown as a ratio, yet bit
  // 32 keeps the step a length. With mode 1 instead, position and step are both parametric.
  _ParametricStepShown = !showsLengths && !(_Mode & 32); // where lengths are forced, each step is one
  if (_FramePosition) {
    Show(_CheckRelativeMode, _Mode & 1);
    _CheckRelativeMode->SetState(_Mode & 1 && _RelativeMode ? VEXDlgCheck : VEXDlgUncheck, 0);
    Show(_CheckLengthOnGeomMode, isRelative && _Mode & 16 && !(_Mode & 32));
    _CheckLengthOnGeomMode->SetState(_LengthOnGeomMode ? VEXDlgCheck : VEXDlgUncheck, 0);
    _FramePosition->SetTitle(GetMsg(VEXString("FramePosition.") + (showsLengths ? "Point3D" : "CurveSurface") +
                                    (isRelative ? "Relative" : "") + ".Title"));
    Show(_FramePositionAbsolute, !isRelative);
    Show(_FramePositionRelative, isRelative);
    Show(_SpinnerRelativeV, _Mode & 128);
    Show(_FrameReset, _Mode & 4);
    Show(_PushResetRelative, _Mode & 4);
  }
  // This gives the step spinner the unit of the position as well, so its own unit has to be set
  // afterwards: with mode 33 on a wire in absolute mode they differ. The step is then shown again
  // under its final unit.
  UpdateUnits(showsLengths ? LengthUnit : NoUnit);
  _SpinnerStep->SetTypeOfUnit(_ParametricStepShown ? NoUnit : LengthUnit);
  _FrameMicro->SetTitle(GetMsg(_ParametricStepShown ? "FrameMicro.Title2" : "FrameMicro.Title1"));
  ShowStep();
}

void VEXKyPointTranslatorDialog::SetDatasFrameSensitivity(unsigned long state) {
  if (_FramePosition)
    _FramePosition->SetSensitivity(state);
}

void VEXKyPointTranslatorDialog::UpdateUnits(TypeOfUnit unit) {
  for (VEXKyDlgSpinner* spinner : {_SpinnerX, _SpinnerY, _SpinnerZ, _SpinnerRelativeU, _SpinnerRelativeV, _SpinnerStep})
    if (spinner)
      spinner->SetTypeOfUnit(unit);
  ShowStep();
  // Without a reference, the Refresh behind ShowPosition would take whatever position is held as
  // the reference.
  if (_InitialPositionSet)
    ShowPosition();
}

// Values

void VEXKyPointTranslatorDialog::ShowStep() {
  // The range is symmetric, so a step may be negative: at first -10000 to 10000 for lengths and -1
  // to 1 for parameters.
  const double most = _ParametricStepShown ? _MaxParametricStep : _MaxStep;
  Put(_SpinnerStep, -most, most, 0.1, _ParametricStepShown ? _ParametricStep : _Step);
}

void VEXKyPointTranslatorDialog::ShowPosition() {
  switch (_Type) {
  case PointInSpace:
    return Refresh(_Point);
  case RatioOnWire:
    return Refresh(_Value, _Body);
  case ParameterOnCurve:
    return Refresh(_CrvParam, _CrvLimits, _Curve);
  case ParameterOnSurface:
    return Refresh(_SurParam, _SurLimits);
  default:
    return;
  }
}

void VEXKyPointTranslatorDialog::Refresh(double& ratio, const VEXBody* body) {
  if (_Type != RatioOnWire || !_SpinnerX || !body)
    return;
  _Value = ratio;
  _Body = const_cast<VEXBody*>(body);
  // The exchange marks the reference as set and returns the former state, so only the first
  // position given becomes the reference. Later ones are measured against it: with reference 0.2
  // and ratio 0.5 the relative spinner shows 0.3.
  if (!std::exchange(_InitialPositionSet, 1))
    _InitialValue = _Value;
  Put(_SpinnerX, 0, 1, _ParametricStep, _Value);
  // No length is computed for a wire. In length mode this spinner keeps what it has, and TakeRatio
  // accepts nothing typed in it.
  if (!_LengthOnGeomMode)
    Put(_SpinnerRelativeU, -1, 1, _ParametricStep, _Value - _InitialValue);
}

void VEXKyPointTranslatorDialog::Refresh(const VEXCrvParam& param, const VEXCrvLimits& limits, const VEXCurve* curve) {
  if (_Type != ParameterOnCurve || !_SpinnerX || !curve)
    return;
  _CrvParam = param;
  _CrvLimits = limits;
  _Curve = const_cast<VEXCurve*>(curve);
  if (!std::exchange(_InitialPositionSet, 1))
    _InitialCrvParam = _CrvParam;
  const double ratio = VEXKyGetRatio(_CrvParam, _CrvLimits);
  // The cast drops digits beyond float precision from the number shown; the difference below is
  // still computed from the full ratio.
  Put(_SpinnerX, 0, 1, _ParametricStep, static_cast<float>(ratio));
  if (!_LengthOnGeomMode)
    return Put(_SpinnerRelativeU, -1, 1, _ParametricStep, ratio - VEXKyGetRatio(_InitialCrvParam, _CrvLimits));
  // This 0 is what the spinner gets if the measuring inside Run does not come to its end.
  double length = 0;
  VEXXHContext::Run(
      [&] { length = VEXMassProperties1D(_Curve, nullptr).GetLengthFromParams(_InitialCrvParam, _CrvParam); });
  Put(_SpinnerRelativeU, -_CoordinateBound, _CoordinateBound, _Step, length);
}

void VEXKyPointTranslatorDialog::Refresh(const VEXMathPoint& point) {
  if (_Type != PointInSpace || !_SpinnerX)
    return;
  _Point = point;
  if (!std::exchange(_InitialPositionSet, 1))
    _InitialPoint = _Point;
  const auto put = [this](VEXKyDlgSpinner* spinner, double value) {
    Put(spinner, -_CoordinateBound, _CoordinateBound, _Step, value);
  };
  put(_SpinnerX, _Point.x);
  put(_SpinnerY, _Point.y);
  put(_SpinnerZ, _Point.z);
  const VEXMathVector way = _Point - _InitialPoint;
  // With two directions the way is split into a part along each; with one, only its projection
  // counts. A way of (3, 4, 0) against a first direction along x shows 3. With neither bit the
  // relative spinners are left alone.
  if (_Mode & 128) {
    const auto [along1, along2] = VEXKyGetPartsAlong(way, _Direction1, _Direction2);
    put(_SpinnerRelativeU, along1);
    put(_SpinnerRelativeV, along2);
  } else if (_Mode & 64)
    put(_SpinnerRelativeU, way * _Direction1);
}

void VEXKyPointTranslatorDialog::Refresh(const VEXSurParam& param, const VEXSurLimits& limits) {
  if (_Type != ParameterOnSurface || !_SpinnerX)
    return;
  _SurParam = param;
  _SurLimits = limits;
  if (!std::exchange(_InitialPositionSet, 1))
    _InitialSurParam = _SurParam;
  const VEXMathPoint2D now = VEXKyGetRatios(_SurParam, _SurLimits),
                       before = VEXKyGetRatios(_InitialSurParam, _SurLimits);
  // Ratios run from 0 to 1 inside the limits; the wider range leaves room for positions up to one
  // full width outside on either side.
  Put(_SpinnerX, -1, 2, _ParametricStep, now.x);
  Put(_SpinnerY, -1, 2, _ParametricStep, now.y);
  std::pair<double, double> shown(now.x, now.y);
  // The directions lie in (u, v), so the way is built from ratios with a third component of 0.
  // From (0.2, 0.3) to (0.5, 0.7) it is (0.3, 0.4), and a first direction along u shows 0.3.
  if (const VEXMathVector way(now.x - before.x, now.y - before.y, 0); _Mode & 128)
    shown = VEXKyGetPartsAlong(way, _Direction1, _Direction2);
  else if (_Mode & 64)
    shown.first = way * _Direction1;
  ShowOnSurface(_SpinnerRelativeU, _PLineU, 2, before.x, now.x, shown.first);
  if (_Mode & 128)
    ShowOnSurface(_SpinnerRelativeV, _PLineV, 1, before.y, now.y, shown.second);
}

/// As a length along the line if that runs along the parameter, else the value.
void VEXKyPointTranslatorDialog::ShowOnSurface(VEXKyDlgSpinner* spinner, const VEXPLine* line, int isoType,
                                               double reference, double current, double value) {
  if (!_LengthOnGeomMode || !line)
    return Put(spinner, -1, 1, _ParametricStep, value);
  // A line of the other iso type cannot measure this parameter, so the spinner is left as it is.
  // Iso type 2 belongs to u and 1 to v, as in TakeLengthOnSurface.
  if (line->GetIsoType() != isoType)
    return;
  VEXXHContext::Run([&] {
    const VEXMassProperties1D ruler(const_cast<VEXPLine*>(line), nullptr);
    VEXCrvLimits ends;
    line->GetLimits(ends);
    VEXCrvParam from, to;
    // The surface ratios are used as ratios on the line, so the line has to span the same range as
    // the surface limits. On an evenly parametrised line of length 200, going from 0.25 to 0.75
    // shows 100 in a range from -200 to 200.
    from.SetParam(reference, ends);
    to.SetParam(current, ends);
    const double most = ruler.GetLength();
    Put(spinner, -most, most, _Step, ruler.GetLengthFromParams(from, to));
  });
}
