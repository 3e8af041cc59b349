/*
 * Connects the point with the panel in which its position, steps and modes are typed. The points
 * share one panel through _DialogEditor, and its father tells whose it is, so the methods go
 * through GetOwnDialog before they act for a point. CreateDialogParameters makes a new panel and
 * TakeDialog moves the present one to this point; after either, RefreshPannel(1) sets what it
 * offers and takes over what is checked. What the user then does comes back through the callbacks
 * of ListenToDialog, which change the point and tell its owner.
 */
#include "VEXApplicationFrame.h"
#include "VEXKyPointTranslator.h"

namespace {
// The sum 128 + 4 + 1, built as in RefreshPannel, whose full refresh replaces it at the end of
// CreateDialogParameters.
constexpr int modeAtFirst = 133; // relative mode and its reset, along two directions
}

// The panel

VEXKyPointTranslatorDialog* VEXKyPointTranslator::GetOwnDialog() const {
  VEXKyPointTranslatorDialog* dialog = _DialogEditor;
  // Null also while the panel is closing or belongs to another point.
  return dialog && !dialog->IsEnding() && dialog->GetFather() == this ? dialog : nullptr;
}

void VEXKyPointTranslator::CloseDialog() {
  if (auto* dialog = GetOwnDialog()) {
    // Delayed, because OkDialogEditor comes here from a notification of the panel itself.
    dialog->RequestDelayedDestruction();
    _DialogEditor = nullptr;
    EndRelativeMode();
  }
}

TypeOfParameter VEXKyPointTranslator::GetParameterType() const {
  if (GetState(EditsOnlySteps))
    return GetGeometry() ? OnlyParametricStep : OnlyLengthStep;
  return _support->GetTypeOfParameter();
}

// Needs a panel in _DialogEditor. One list serves both ways, so that whatever is added can also be
// removed.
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

/// The panel goes with the mouse from point to point.
void VEXKyPointTranslator::TakeDialog(double attenuation) {
  // A panel may come back to a point that has listened to it before; removing first keeps its
  // callbacks from being added twice.
  ListenToDialog(false);
  // Has to come before SetFather, after which the former point can't be found from the panel.
  if (auto* former = dynamic_cast<VEXKyPointTranslator*>(_DialogEditor->GetFather()))
    former->EndRelativeMode();
  _DialogEditor->SetFather(this);
  _DialogEditor->SetData(_Step, _ParametricStep, _ModelSize, attenuation, GetParameterType(), _DialogEditor->GetMode());
  ListenToDialog(true);
}

/// Without the panel it compares itself with its reference no more, unless it always does.
void VEXKyPointTranslator::EndRelativeMode() {
  _RelativeMode = GetState(IsAlwaysRelative) != 0;
  ManageRelativeMode(_RelativeMode);
}

/// What is checked in the panel holds for this point, too, as far as it can and beside what it always does.
void VEXKyPointTranslator::TakeModes(const VEXKyPointTranslatorDialog& dialog) {
  _RelativeMode = dialog.IsRelativeMode() || GetState(IsAlwaysRelative);
  _LengthOnGeometry = dialog.HasLengthsOnGeometry() || GetState(AlwaysHasLengths);
  ManageRelativeMode(_RelativeMode);
}

void VEXKyPointTranslator::CreateDialogParameters(int mode) {
  // These hold for a first panel; if there is one already, its checks are carried over instead.
  // Lengths that are forced by the state don't count as checked by the user.
  VEXKyPointTranslatorDialog::Checks checks{.relative = false,
                                            .lengths = _LengthOnGeometry && !GetState(AlwaysHasLengths)};
  if (_DialogEditor) {
    checks = _DialogEditor->GetChecks();
    if (auto* former = dynamic_cast<VEXKyPointTranslator*>(_DialogEditor->GetFather()))
      former->EndRelativeMode();
    _DialogEditor->RequestDelayedDestruction();
  }
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  double attenuation = 1;
  GetAttenuationFactor(attenuation);
  // Any mode but 0 asks for coordinates in space, even on geometry, unless only steps may be
  // edited.
  const TypeOfParameter type = mode == 0 || GetState(EditsOnlySteps) ? GetParameterType() : PointInSpace;
  _DialogEditor = VEXVar<VEXKyPointTranslatorDialog>(
      new VEXKyPointTranslatorDialog(frame ? frame->GetMainWindow() : nullptr, this, _Step, _ParametricStep, _ModelSize,
                                     attenuation, type, modeAtFirst));
  // Before RefreshPannel(1), because TakeModes reads the checks back into the point there.
  _DialogEditor->SetChecks(checks);
  ListenToDialog(true);
  RefreshPannel(1);
}

void VEXKyPointTranslator::RefreshPannel(unsigned char full) {
  VEXKyPointTranslatorDialog* dialog = GetOwnDialog();
  if (!dialog)
    return;
  if (full) {
    // The summands use different bits, so adding them loses nothing. A point that is always
    // relative, offers a reset, has two directions and offers lengths gets 2 + 4 + 128 + 16 = 150.
    int mode = GetState(IsAlwaysRelative) ? 2 : GetState(OffersRelativeMode) ? 9 : 1;
    mode += GetState(OffersReset) ? 4 : 0;
    mode += _DirectionMode == 1 ? 128 : 64;
    mode += GetState(AlwaysHasLengths) ? 32 : GetState(OffersLengths) ? 16 : 0;
    // In direction mode 2 the panel offers none of these.
    dialog->SetMode(_DirectionMode != 2 ? mode : 0);
    TakeModes(*dialog);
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
  case LengthOnGeometryOn:
  case LengthOnGeometryOff:
    return TakeModes(*dialog);
  case ReferenceReset:
    SetReference(VEXKyPlace(_support->GetPlace()));
    return ManageRelativeMode(1);
  case NoDialogAction:
    return;
  }
}

void VEXKyPointTranslator::TakeTypedPosition(VEXKyPointTranslatorDialog* dialog) {
  VEXKyPlace place = _support->GetPlace();
  if (auto* point = std::get_if<VEXMathPoint>(&place)) {
    dialog->GetData(*point, _Step);
    // The typed position is turned into a movement: from (10, 0, 0) to a typed (12, 5, 0) it is
    // (2, 5, 0).
    ComputeLocationOnGeometry(*point - _Axis.GetOrigin(), 0, 0, 1);
    Put(place);
  } else {
    const auto read = [&](auto& parameter) {
      // The visitor must compile for every kind of place, but a point in space has been dealt with
      // above and is read by another GetData.
      if constexpr (!std::is_same_v<decltype(parameter), VEXMathPoint&>)
        dialog->GetData(parameter, _Step, _ParametricStep);
    };
    std::visit(read, place);
    auto* onSurface = std::get_if<VEXSurParam>(&place);
    // A parameter that is refused leaves the point where it is.
    if (onSurface ? CheckSurParamValidity(*onSurface) : _support->BringIntoLimits(place)) {
      // Measured before Put, while the point is still at its old place.
      _support->MeasureWayTo(*this, place, -1);
      Put(place);
    }
    SnapToMinCorner();
  }
  // To the owner a typed position looks like a complete drag, with beginning, change and end.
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
  // Without a repository the steps live only as long as the point.
  if (!_SettingRepository)
    return;
  _SettingRepository->WriteSetting("Step", &_Step);
  _SettingRepository->WriteSetting("ParametricStep", &_ParametricStep);
  _SettingRepository->SaveRepository();
}

void VEXKyPointTranslator::OkDialogEditor(VEXCommand*, VEXNotification*, void*) {
  CloseDialog();
  SaveSteps();
}
