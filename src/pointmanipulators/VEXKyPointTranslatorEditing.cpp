/*
 * Runs the panel in which a point's position, steps and reference are edited. A panel can pass
 * from point to point, and its father says whose it is, so most work here starts from GetOwnDialog
 * and stops when that gives null. Values go to the panel through RefreshPannel and come back
 * through three callbacks, which change the point, tell its owner and save the steps.
 */
#include "VEXApplicationFrame.h"
#include "VEXKyPointTranslator.h"

namespace {
// The sum is 128 + 4 + 1, in the bits that RefreshPannel puts together; its full refresh sets the
// mode that suits the point.
constexpr int modeAtFirst = 133; // relative mode and its reset, along two directions
}

// The panel

VEXKyPointTranslatorDialog* VEXKyPointTranslator::GetOwnDialog() const {
  // Null when there is no panel, when it is already ending or when another point is its father.
  // Callers can then use the result without testing these cases again.
  VEXKyPointTranslatorDialog* dialog = _DialogEditor;
  return dialog && !dialog->IsEnding() && dialog->GetFather() == this ? dialog : nullptr;
}

void VEXKyPointTranslator::CloseDialog() {
  if (auto* dialog = GetOwnDialog()) {
    // The destruction is delayed because OkDialogEditor gets here from a notification of the panel
    // itself, which must outlive that call.
    dialog->RequestDelayedDestruction();
    _DialogEditor = nullptr;
  }
}

TypeOfParameter VEXKyPointTranslator::GetParameterType() const {
  // A point that edits only steps is settled first, whatever it stands on. A cloud has no type of
  // its own and is edited like a point in space.
  if (GetState(EditsOnlySteps))
    return _Geometry ? OnlyParametricStep : OnlyLengthStep;
  return GetWire() ? RatioOnWire : GetCurve() ? ParameterOnCurve : GetSurface() ? ParameterOnSurface : PointInSpace;
}

// Adds or removes the same three callbacks, so that the two lists cannot drift apart. A callback
// added here must be able to cope with a panel that has since gone to another father.
void VEXKyPointTranslator::ListenToDialog(bool on) {
  VEXKyPointTranslatorDialog* dialog = _DialogEditor;
  const auto follow = [&](VEXNotification* notification, auto method) {
    if (on)
      AddAnalyseNotificationCB(dialog, notification, method);
    else
      RemoveAnalyseNotificationCB(dialog, notification, method);
  };
  follow(dialog->GetDiaOKNotification(), &VEXKyPointTranslator::OkDialogEditor);
  follow(dialog->GetParametersModifiedNotification(), &VEXKyPointTranslator::CallBackActionDialogEditor);
  follow(dialog->GetStepModifiedNotification(), &VEXKyPointTranslator::CallBackStepModified);
}

/// The point that had it compares itself with its reference no more, unless it always does.
void VEXKyPointTranslator::TakeDialogOver() {
  auto* former = dynamic_cast<VEXKyPointTranslator*>(_DialogEditor->GetFather());
  if (!former || former == this || former->GetState(IsAlwaysRelative))
    return;
  former->_RelativeMode = 0;
  former->ManageRelativeMode(0);
}

void VEXKyPointTranslator::CreateDialogParameters(int mode) {
  // A panel still there is replaced, even if it is another point's; that point leaves its relative
  // mode first, while the panel can still name it as father.
  if (_DialogEditor) {
    TakeDialogOver();
    _DialogEditor->RequestDelayedDestruction();
  }
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  double attenuation = 1;
  GetAttenuationFactor(attenuation);
  // A mode other than 0 asks for plain coordinates even on a geometry, unless only the steps are
  // edited.
  const TypeOfParameter type = mode == 0 || GetState(EditsOnlySteps) ? GetParameterType() : PointInSpace;
  _DialogEditor = VEXVar<VEXKyPointTranslatorDialog>(
      new VEXKyPointTranslatorDialog(frame ? frame->GetMainWindow() : nullptr, this, _Step, _ParametricStep, _ModelSize,
                                     attenuation, type, modeAtFirst));
  ListenToDialog(true);
  RefreshPannel(1);
  if (_DirectionMode != 2 && GetState(IsAlwaysRelative))
    ManageRelativeMode(1);
}

void VEXKyPointTranslator::RefreshPannel(unsigned char full) {
  VEXKyPointTranslatorDialog* dialog = GetOwnDialog();
  if (!dialog)
    return;
  const bool hasPlane = _DirectionMode == 1, hasWays = _DirectionMode != 2;
  if (full) {
    // Each line adds bits that do not overlap. With two directions, an offered relative mode, a
    // reset and offered lengths the sum is 9 + 4 + 128 + 16 = 157. A point that is always relative
    // gets 2 and is not offered the choice. In direction mode 2 the panel gets 0 instead.
    int mode = GetState(IsAlwaysRelative) ? 2 : GetState(OffersRelativeMode) ? 9 : 1;
    mode += GetState(OffersReset) ? 4 : 0;
    mode += hasPlane ? 128 : 64;
    mode += GetState(AlwaysHasLengths) ? 32 : GetState(OffersLengths) ? 16 : 0;
    dialog->SetMode(hasWays ? mode : 0);
  }
  if (const VEXCurve* curve = GetCurve()) {
    dialog->Refresh(_CurveParam, _CurveLimits, curve);
    if (full)
      dialog->SetInitialPosition(_InitialCurveParam);
  } else if (const VEXBody* wire = GetWire()) {
    dialog->Refresh(_ScalarPosition, wire);
    if (full)
      dialog->SetInitialPosition(_InitialScalarPosition);
  } else if (GetSurface()) {
    dialog->SetPLines(_InitialPLine1, _InitialPLine2);
    dialog->Refresh(_SurfaceParam, _SurfaceLimits);
    if (!hasWays)
      return;
    // The panel takes directions in space, so those of the parameter plane get a third coordinate
    // of 0. A null second direction means that there is only one.
    const VEXMathDirection first(_Directions2D[0].x, _Directions2D[0].y, 0),
        second(_Directions2D[1].x, _Directions2D[1].y, 0);
    dialog->SetDirections(&first, hasPlane ? &second : nullptr);
    if (full)
      dialog->SetInitialPosition(_InitialSurfaceParam);
  } else {
    if (hasWays)
      dialog->SetDirections(&_Directions[0], hasPlane ? &_Directions[1] : nullptr);
    dialog->Refresh(_Axis.GetOrigin());
    if (full)
      dialog->SetInitialPosition(_InitialAxis.GetOrigin());
  }
}

// What is done in it

void VEXKyPointTranslator::CallBackActionDialogEditor(VEXCommand*, VEXNotification*, void*) {
  const VEXVar<VEXKyPointTranslatorDialog> dialog = GetOwnDialog();
  if (!dialog)
    return;
  switch (dialog->GetAction()) {
  case PositionTyped:
    return TakeTypedPosition(dialog);
  case RelativeModeOn:
  case RelativeModeOff:
    _RelativeMode = dialog->GetAction() == RelativeModeOn;
    return ManageRelativeMode(_RelativeMode);
  // The present position becomes the reference, in the parameters of whatever the point stands on.
  // On a surface the lines through the reference are made again too.
  case ReferenceReset:
    if (GetCurve())
      SetInitialPosition(_CurveParam);
    else if (GetWire())
      SetInitialPosition(_ScalarPosition);
    else if (GetSurface()) {
      SetInitialPosition(_SurfaceParam);
      CreatePLines(1);
    } else
      SetInitialPosition(_Axis.GetOrigin());
    return ManageRelativeMode(1);
  case LengthOnGeometryOn:
  case LengthOnGeometryOff:
    // MakeStep reads this: when it is on, a step on a curve is a length along it instead of a
    // share of its range.
    _LengthOnGeometry = dialog->GetAction() == LengthOnGeometryOn;
    return;
  case NoDialogAction:
    return;
  }
}

void VEXKyPointTranslator::TakeTypedPosition(VEXKyPointTranslatorDialog* dialog) {
  if (GetCurve()) {
    VEXCrvParam param = _CurveParam;
    dialog->GetData(param, _Step, _ParametricStep);
    // The change is taken before Set replaces the current parameter. The steps typed along with
    // the position are read in the same GetData call.
    _DeltaValues[0] = param.GetParam() - _CurveParam.GetParam();
    Set(param);
    SnapToMinCorner();
  } else if (GetWire()) {
    double ratio = _ScalarPosition;
    dialog->GetData(ratio, _Step, _ParametricStep);
    _DeltaValues[0] = ratio - _ScalarPosition;
    Set(ratio, 0);
  } else if (GetSurface()) {
    VEXSurParam param = _SurfaceParam;
    dialog->GetData(param, _Step, _ParametricStep);
    // The check may bring the typed parameter back into the limits, so the change is computed
    // after it. If the limits themselves are not valid the point stays, yet the three
    // notifications below still go out.
    if (CheckSurParamValidity(param)) {
      const VEXMathVector2D way(param.GetU() - _SurfaceParam.GetU(), param.GetV() - _SurfaceParam.GetV());
      const double values[] = {way * _Directions2D[0], way * _Directions2D[1], 0, 0};
      std::copy(values, values + 4, _DeltaValues);
      Set(param, nullptr, nullptr, 0, 1);
    }
  } else {
    VEXMathPoint point = _Axis.GetOrigin();
    dialog->GetData(point, _Step);
    // Called for the changes along the directions and for the marks of a typed move; Set then puts
    // the point at the typed coordinates.
    ComputeLocationOnGeometry(point - _Axis.GetOrigin(), 0, 0, 1);
    Set(point, nullptr, nullptr, nullptr, nullptr, 1);
  }
  // A typed position is told as a whole drag, but the beginning too is told only once the point
  // has moved.
  Tell(_NOTIF_begin_modify);
  Tell(_NOTIF_modify);
  Tell(_NOTIF_end_modify);
}

void VEXKyPointTranslator::CallBackStepModified(VEXCommand*, VEXNotification*, void*) {
  if (const auto* dialog = GetOwnDialog()) {
    dialog->GetSteps(_Step, _ParametricStep);
    SaveSteps();
  }
}

void VEXKyPointTranslator::SaveSteps() {
  // Without a repository the steps live only in this point.
  if (!_SettingRepository)
    return;
  _SettingRepository->WriteSetting("Step", &_Step);
  _SettingRepository->WriteSetting("ParametricStep", &_ParametricStep);
  _SettingRepository->SaveRepository();
}

void VEXKyPointTranslator::OkDialogEditor(VEXCommand*, VEXNotification*, void*) {
  CloseDialog();
  SaveSteps();
  ManageRelativeMode(0);
  // The relative display is switched off first; the flag then goes back to what the point's state
  // asks for, ready for the next panel.
  _RelativeMode = GetState(IsAlwaysRelative) != 0;
}
