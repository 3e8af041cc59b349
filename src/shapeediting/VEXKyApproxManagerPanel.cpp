/*
 * The manager's side of the panel: opens and closes it, passes the owner's wishes on to it and
 * turns what is done there into new conversions. A null _dialog means that there is no panel, and
 * the accessors then give a fixed or a remembered answer. EditModified builds the panel, sets its
 * state and then listens to it; RemoveNotifs undoes that and lets it go. The handlers ask the
 * panel which control acted, take over its state and clear the sender before they convert, since a
 * conversion may end with the panel gone.
 */
#include "VEXApplicationFrame.h"
#include "VEXKyApproxManagerDialog.h"
#include "VEXKyApproxManagerParts.h"
#include "VEXKyElementCells.h"
#include "VEXKyTopologyServices.h"

namespace {
using Panel = VEXKyApproxManagerDialog;
constexpr unsigned continuityInDashboard = 32;
} // namespace

void VEXKyApproxManager::MakeDialog() {
  VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = frame ? frame->GetMainWindow() : nullptr;
  // Callers have to test _dialog afterwards, as it stays null without a factory or a main window.
  if (!_factory || !window)
    return;
  _dialog = new Panel(window, this, _factory->GetToleranceObject().GetResolution(), _factory->GetResolution(),
                      _factory->GetInfinite());
  // Nothing to accept or apply yet: ShowResults opens OK once there is a result, and
  // AllowWhatElementsNeed opens Apply once there is an element.
  _dialog->SetButtonSensitivity(VEXDlgDiaOK, VEXDlgDisable);
  _dialog->SetButtonSensitivity(VEXDlgDiaApply, VEXDlgDisable);
  _isIn3D = Get3DConversionCheckState() == VEXDlgCheck;
}

void VEXKyApproxManager::AddNotifs() {
  if (!_dialog)
    return;
  using Manager = VEXKyApproxManager;
  // Whatever is added here has to be in the list of RemoveNotifs too.
  AddAnalyseNotificationCB(_dialog, _dialog->GetTolerCheckNotif(), &Manager::CheckModified);
  AddAnalyseNotificationCB(_dialog, _dialog->GetTolerSpinnerNotif(), &Manager::SpinnerModified);
  AddAnalyseNotificationCB(_dialog, _dialog->GetOrderUSpinnerNotif(), &Manager::SpinnerModified);
  AddAnalyseNotificationCB(_dialog, _dialog->GetRadButtonNotif(), &Manager::Conversion3DCheckModified);
  AddAnalyseNotificationCB(_dialog, _dialog->GetControlPointsCheckNotif(), &Manager::ControlPointsCheckModified);
  AddAnalyseNotificationCB(_dialog, _dialog->GetDiaOKNotification(), &Manager::OKCB);
  AddAnalyseNotificationCB(_dialog, _dialog->GetDiaCANCELNotification(), &Manager::CANCELCB);
  AddAnalyseNotificationCB(_dialog, _dialog->GetDiaAPPLYNotification(), &Manager::ApplyCB);
}

/// The panel goes with them; its options are kept for the next one.
void VEXKyApproxManager::RemoveNotifs() {
  // Nulled first, so that whatever is called during the rest finds no panel, and a second call
  // ends at once.
  const auto dialog = std::exchange(_dialog, nullptr);
  if (!dialog)
    return;
  for (VEXNotification* heard :
       {dialog->GetTolerCheckNotif(), dialog->GetTolerSpinnerNotif(), dialog->GetOrderUSpinnerNotif(),
        dialog->GetRadButtonNotif(), dialog->GetControlPointsCheckNotif(), dialog->GetDiaOKNotification(),
        dialog->GetDiaCANCELNotification(), dialog->GetDiaAPPLYNotification()})
    RemoveAnalyseNotificationCB(dialog, heard);
  dialog->WriteSettings();
  // Delayed because this can run inside a notification from the panel itself, as after a cancel.
  dialog->RequestDelayedDestruction();
}

// From and for the owner

void VEXKyApproxManager::SetPanelVisibility(unsigned long state) {
  if (_dialog)
    _dialog->SetVisibility(state);
}
unsigned long VEXKyApproxManager::GetPanelVisibility() const { return _dialog ? _dialog->GetVisibility() : VEXDlgHide; }

void VEXKyApproxManager::SetKeepCheckSensitivity(unsigned long state) {
  // Kept even without a panel, for AllowWhatElementsNeed to hand to the next one.
  _keepSensitivity = state;
  if (_dialog)
    _dialog->SetKeepCheckSensitivity(state);
}
unsigned long VEXKyApproxManager::GetKeepCheckState() {
  // Refreshes the kept copy, so that the answer outlives the panel.
  if (_dialog)
    _keepState = _dialog->GetKeepCheckState();
  return _keepState;
}

void VEXKyApproxManager::Set3DConversionCheckState(unsigned long state) {
  if (_dialog)
    _dialog->Set3DConversionCheckState(state);
  // Taken over here so that Conversion3DCheckModified sees no difference and doesn't convert again
  // for a change by the owner. Without a panel this gives false.
  _isIn3D = Get3DConversionCheckState() == VEXDlgCheck;
}
void VEXKyApproxManager::Set3DConversionCheckSensitivity(unsigned long state) {
  if (_dialog)
    _dialog->Set3DConversionCheckSensitivity(state);
}
unsigned long VEXKyApproxManager::Get3DConversionCheckState() const {
  // Without a panel, curves on surfaces therefore stay on their surfaces in MakeResult.
  return _dialog ? _dialog->Get3DConversionCheckState() : VEXDlgUncheck;
}

void VEXKyApproxManager::SetAutoCheckState(unsigned long state) {
  if (_dialog)
    _dialog->SetAutoCheckState(state);
}
unsigned long VEXKyApproxManager::GetAutoCheckState() const {
  return _dialog ? _dialog->GetAutoCheckState() : VEXDlgUncheck;
}

void VEXKyApproxManager::SetDashboardCWStyle(unsigned int style, int notify) {
  if (_dialog)
    _dialog->SetDashboardCWStyle(style, notify);
}

VEXNotification* VEXKyApproxManager::GetDiaOKNotification() const {
  return _dialog ? _dialog->GetDiaOKNotification() : nullptr;
}
VEXNotification* VEXKyApproxManager::GetDiaCANCELNotification() const {
  return _dialog ? _dialog->GetDiaCANCELNotification() : nullptr;
}

// The options

bool VEXKyApproxManager::HasNoOption() const {
  // Having no panel is not the same as having no option: the answer is then false.
  return _dialog && _dialog->GetTolerCheckState() != VEXDlgCheck && _dialog->GetOrdersCheckState() != VEXDlgCheck &&
         _dialog->GetSegmentsCheckState() != VEXDlgCheck;
}

/// Where something is asked for, exact forms don't count and continuities matter.
void VEXKyApproxManager::FollowOptions() {
  // A mode of 2 or more is left as it is. Below that it becomes 1 when no limit is on and 0
  // otherwise.
  if (_exactMode < 2 && _dialog)
    _exactMode = HasNoOption();
  if (!_settings)
    return;
  // Clears one bit and leaves the rest of the style alone. A style of 5 becomes 37 when a limit is
  // on, and 37 goes back to 5 when none is.
  const unsigned style = _settings->GetDashboardStyle(), others = style & ~continuityInDashboard;
  const unsigned wanted = _elements.empty() || HasNoOption() ? others : others | continuityInDashboard;
  // Written when it differs, so that the settings aren't touched for nothing.
  if (wanted != style)
    _settings->SetDashboardStyle(wanted, 1);
}

/// Only surfaces have a second direction, and only curves on surfaces can stay there.
void VEXKyApproxManager::AllowWhatElementsNeed() {
  // Needs a panel; EditModified makes sure of it.
  bool hasOthersThanCurves = false, hasCurvesOnSurfaces = false;
  for (const Element& element : _elements) {
    // An input without a first cell lands here as well, among those that aren't curves.
    if (!dynamic_cast<VEXEdge*>(VEXKyFirstCell(element.input))) {
      hasOthersThanCurves = true;
      continue;
    }
    // One curve on a surface among all the edges is enough to open the choice.
    for (int i = 1; i <= element.input->GetNumberOfDomains(); ++i)
      for (VEXCell* cell : element.input->GetDomain(i)->Collect(1))
        hasCurvesOnSurfaces |= dynamic_cast<VEXPCurve*>(GetFirstCurve(static_cast<VEXEdge*>(cell))) != nullptr;
  }
  _dialog->SetNotCurveDataSensitivity(hasOthersThanCurves ? VEXDlgEnable : VEXDlgDisable);
  _dialog->Set3DConversionCheckSensitivity(hasCurvesOnSurfaces ? VEXDlgEnable : VEXDlgDisable);
  _dialog->SetKeepCheckSensitivity(_keepSensitivity);
  if (!_elements.empty())
    _dialog->SetButtonSensitivity(VEXDlgDiaApply, VEXDlgEnable);
}

// What a hand does there

void VEXKyApproxManager::CheckModified(VEXCommand* sender, VEXNotification* notification, void* data) {
  if (!_dialog)
    return;
  // Several checks share one notification, so the sender decides. Those with a handler of their
  // own for another notification leave by the default, with the sender untouched for it.
  const short check = _dialog->GetCheckSender();
  switch (check) {
  case Panel::InformationCheck:
    return InformationCheckModified(sender, notification, data);
  case Panel::AutomaticCheck:
    return AutoCheckModified();
  case Panel::ToleranceCheck:
  case Panel::OrdersCheck:
  case Panel::SegmentsCheck:
    RefreshContinuityDisplay();
    [[fallthrough]];
  case Panel::SingleSegmentCheck:
    break;
  default:
    return;
  }
  // Kept in the manager as well, where it serves the next panel and ReadRequest.
  _isSingle = _dialog->GetMonoCheckState() == VEXDlgCheck;
  // Has to come before ConvertAgain, during which the father may close the panel and leave _dialog
  // null.
  _dialog->CheckSenderReinit();
  if (_isAutomatic)
    ConvertAgain();
}

void VEXKyApproxManager::SpinnerModified(VEXCommand*, VEXNotification*, void*) {
  // Without automatic conversion the new value waits in its field until Apply, when ReadRequest
  // reads them all.
  if (!_dialog || _dialog->GetSpinnerSender() == Panel::NoSpinner || !_isAutomatic)
    return;
  _dialog->SpinnerSenderReinit();
  ConvertAgain();
}

void VEXKyApproxManager::Conversion3DCheckModified(VEXCommand*, VEXNotification*, void*) {
  const bool isIn3D = Get3DConversionCheckState() == VEXDlgCheck;
  // The same state reported twice leads to no second conversion.
  if (!_dialog || _dialog->GetCheckSender() != Panel::In3DCheck || !_isAutomatic || isIn3D == _isIn3D)
    return;
  _isIn3D = isIn3D;
  _dialog->CheckSenderReinit();
  ConvertAgain();
}

void VEXKyApproxManager::ControlPointsCheckModified(VEXCommand*, VEXNotification*, void*) {
  if (!_dialog || _dialog->GetCheckSender() != Panel::ControlPointsCheck)
    return;
  _showsControlPoints = _dialog->GetControlPointsCheckState() == VEXDlgCheck;
  // Changes the view alone; the results stay as they are.
  ShowControlPoints();
  _dialog->CheckSenderReinit();
}

void VEXKyApproxManager::AutoCheckModified() {
  _isAutomatic = GetAutoCheckState() == VEXDlgCheck;
  _dialog->CheckSenderReinit();
  // Catches up at once with what was changed while it was off.
  if (_isAutomatic)
    return ConvertAgain();
  if (!_orderTag)
    return;
  if (_orderTag->GetVisibility())
    _orderTag->SetVisibility(0, 1);
  // ShowSingleOrder took the words away in favour of the tag. With the tag hidden they come back.
  if (_showsInformation)
    SetSegmentMode(GetSegmentMode(HasOneSegmentDisplay()) | outlines);
}

void VEXKyApproxManager::ApplyCB(VEXCommand*, VEXNotification*, void*) {
  // Lets CanRun pass for this one conversion while automatic is off.
  _isApplied = true;
  ConvertAgain();
  _isApplied = false;
}

void VEXKyApproxManager::OKCB(VEXCommand*, VEXNotification*, void*) {
  if (!_dialog)
    return;
  // Called for its side effect: the state is saved before the father hears of the OK and may close
  // the panel.
  GetKeepCheckState();
  SendNotification(GetFather(), GetDiaOKNotification());
}

void VEXKyApproxManager::CANCELCB(VEXCommand*, VEXNotification*, void*) {
  if (!_dialog)
    return;
  // The father hears of it while the panel is still there. If it has closed the panel itself,
  // RemoveNotifs finds nothing to do.
  SendNotification(GetFather(), GetDiaCANCELNotification());
  RemoveNotifs();
}

void VEXKyApproxManager::EditModified(VEXCommand* sender, VEXNotification*, void*) {
  if (!_factory)
    return;
  _edited = VEXVar<VEXKyApproxManagerVisu>(sender);
  if (_dialog) {
    _isIn3D = Get3DConversionCheckState() == VEXDlgCheck;
    // A panel that exists is shown again with the values it has, and the notifications aren't
    // added twice.
    return SetPanelVisibility(VEXDlgShow);
  }
  MakeDialog();
  if (!_dialog)
    return;
  AllowWhatElementsNeed();
  _dialog->SetMonoCheckState(_isSingle ? VEXDlgCheck : VEXDlgUncheck, 1);
  _dialog->SetAutoCheckState(_isAutomatic ? VEXDlgCheck : VEXDlgUncheck);
  // Comes last, so that the states set above aren't heard as changes by hand.
  AddNotifs();
}

void VEXKyApproxManager::ContinuityDisplayModified(const char*, void*, VEXNotification*, void*, int) {
  RefreshContinuityDisplay();
  // While the order tag is visible the segments keep the plain mode that ShowSingleOrder gave
  // them.
  if (!_orderTag || !_orderTag->GetVisibility())
    SetSegmentMode(GetSegmentMode(HasOneSegmentDisplay()) | outlines);
}
