#include "VEXApplicationFrame.h"
#include "VEXKyPointTranslator.h"

namespace {
constexpr int modeAtFirst = 133; // relative mode and its reset, along two directions
}

// The panel

VEXKyPointTranslatorDialog* VEXKyPointTranslator::GetOwnDialog() const {
  VEXKyPointTranslatorDialog* dialog = _DialogEditor;
  return dialog && !dialog->IsEnding() && dialog->GetFather() == this ? dialog : nullptr;
}

void VEXKyPointTranslator::CloseDialog() {
  if (auto* dialog = GetOwnDialog()) {
    dialog->RequestDelayedDestruction();
    _DialogEditor = nullptr;
  }
}

TypeOfParameter VEXKyPointTranslator::GetParameterType() const {
  if (GetState(EditsOnlySteps))
    return GetGeometry() ? OnlyParametricStep : OnlyLengthStep;
  return _support->GetTypeOfParameter();
}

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
  if (_DialogEditor) {
    TakeDialogOver();
    _DialogEditor->RequestDelayedDestruction();
  }
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  double attenuation = 1;
  GetAttenuationFactor(attenuation);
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
  if (full) {
    int mode = GetState(IsAlwaysRelative) ? 2 : GetState(OffersRelativeMode) ? 9 : 1;
    mode += GetState(OffersReset) ? 4 : 0;
    mode += _DirectionMode == 1 ? 128 : 64;
    mode += GetState(AlwaysHasLengths) ? 32 : GetState(OffersLengths) ? 16 : 0;
    dialog->SetMode(_DirectionMode != 2 ? mode : 0);
  }
  _support->ShowIn(*dialog, *this, full);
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
  case ReferenceReset:
    SetReference(VEXKyPlace(_support->GetPlace()));
    return ManageRelativeMode(1);
  case LengthOnGeometryOn:
  case LengthOnGeometryOff:
    _LengthOnGeometry = dialog->GetAction() == LengthOnGeometryOn;
    return;
  case NoDialogAction:
    return;
  }
}

void VEXKyPointTranslator::TakeTypedPosition(VEXKyPointTranslatorDialog* dialog) {
  VEXKyPlace place = _support->GetPlace();
  if (auto* point = std::get_if<VEXMathPoint>(&place)) {
    dialog->GetData(*point, _Step);
    ComputeLocationOnGeometry(*point - _Axis.GetOrigin(), 0, 0, 1);
    Put(place);
  } else {
    const auto read = [&](auto& parameter) {
      if constexpr (!std::is_same_v<decltype(parameter), VEXMathPoint&>)
        dialog->GetData(parameter, _Step, _ParametricStep);
    };
    std::visit(read, place);
    auto* onSurface = std::get_if<VEXSurParam>(&place);
    if (onSurface ? CheckSurParamValidity(*onSurface) : _support->BringIntoLimits(place)) {
      _support->MeasureWayTo(*this, place, -1);
      Put(place);
    }
    SnapToMinCorner();
  }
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
  _RelativeMode = GetState(IsAlwaysRelative) != 0;
}
