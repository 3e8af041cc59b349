// How a command comes and goes, with its options, its panel and its feature.

#include "VEXCommandSelector.h"
#include "VEXDlgDialog.h"
#include "VEXExtremeScaleServices.h"
#include "VEXFrmEditor.h"
#include "VEXGmoInputDescriptionSwitch.h"
#include "VEXIDescendants.h"
#include "VEXIKyCstMatch.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIKyEditableFeature.h"
#include "VEXIKyParallelCommandDialogBox.h"
#include "VEXIKyStackBaseStateCommand.h"
#include "VEXIPrtManagement.h"
#include "VEXIVisProperties.h"
#include "VEXKyApproxManager.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyCommandOptions.h"
#include "VEXKyCrossHair.h"
#include "VEXKyDashboardBackUp.h"
#include "VEXKyModelServices.h"
#include "VEXKyParallelNotifyDesactivate.h"
#include "VEXMMUIServices.h"

namespace {

constexpr unsigned NewBodyButton = 4, TemporaryAnalysisButton = 8; // of the dashboard's style

// Gives -1 for a null notification or one of another class, so Activate takes only a real
// activation of type 0 for a start.
int TypeOf(VEXNotification* notification) {
  const auto* start = dynamic_cast<VEXStateActivateNotification*>(notification);
  return start ? start->GetType() : -1;
}

} // namespace

// Runs at the start and at each return from another command. The first time it brings the options;
// later it only restores the datum mode that Desactivate noted. The flag is cleared after that
// choice, and from then on RestoreDashboard has something to restore.
VEXStatusChangeRC VEXKyBaseStateCommand::Activate(VEXCommand* command, VEXNotification* notification) {
  StSetModeOfInputDescription(0);
  if (_editedFeature)
    VEXGmoInputDescriptionSwitch::SetCurrentEditedFeature(_editedFeature);
  if (const VEXIKyEditableFeature_var editable = _editedFeature; editable)
    editable->SetEdited(0);
  if (_isFirstActivation)
    BringOptions();
  else
    SetDatumMode();
  HideCreationOptions();
  ShowPanels();
  _isFirstActivation = 0;
  if (_editMode == 1 && _editedFeature)
    OpenEditedFeature(TypeOf(notification) == 0);
  if (GetStartMode() == 1)
    SetSpecAsCurrent(_editedFeature, _previousCurrent);
  // The extension is optional; without it the activation counts as completed.
  const VEXIKyStackBaseStateCommand_var stacked(this);
  const VEXStatusChangeRC result = stacked ? stacked->Activate(command, notification) : VEXStatusChangeRCCompleted;
  // Fetched once per run: later activations keep the object of the first editor until Clean or
  // LetGo empties it.
  if (const VEXFrmEditor* editor = GetEditor(); editor && !_editorObject)
    _editorObject = VEXBaseUnknown_var::Take(editor->GetEditorObject());
  SetActiveObject(_editedFeature);
  return result;
}

VEXStatusChangeRC VEXKyBaseStateCommand::Desactivate(VEXCommand* command, VEXNotification* notification) {
  // The panel stays open only when the notification is the parallel kind; a null one hides it too.
  if (_panel && !(notification && notification->IsAKindOf(VEXKyParallelNotifyDesactivate::ClassName())))
    _panel->SetVisibility(VEXDlgHide);
  if (_approximationManager)
    _approximationManager->SetPanelVisibility(VEXDlgHide);
  // A parallel command and the manager named here leave the dashboard as it is, for they do not
  // have it to themselves.
  if (_globalSettings && !IsParallel() && GetName() != "VEXKyParallelCommandManager")
    _globalSettings->SetDashboardStyle(0, 1);
  // Another command may change the mode meanwhile; Activate sets this value again on return.
  _datumMode = GetDatumMode();
  if (_info)
    _info->SetContextualAggregation(1);
  const VEXIKyStackBaseStateCommand_var stacked(this);
  return stacked ? stacked->Desactivate(command, notification) : VEXStatusChangeRCCompleted;
}

// Options

bool VEXKyBaseStateCommand::WorksWithTemporaryAnalyses() const { return GetStartMode() == 0 || IsParallel(); }

// Dereferences the global settings, so callers have to test them first, as BringOptions and
// SaveSettings do.
VEXKyCommandOptions VEXKyBaseStateCommand::GetOptions() const {
  VEXGeoFactory* const factory = _geoFactory;
  return {*_globalSettings, _settingRepository, VEXExtremeScaleServices::GetScaleFactor(factory),
          WorksWithTemporaryAnalyses()};
}

void VEXKyBaseStateCommand::BringOptions() {
  // Null after a kept command has ended; the factories then come from the part that is in front
  // now.
  if (!_geoFactory)
    FindFactories();
  // Has to precede HideCreationOptions, or the backup would hold the style already cut down for
  // this command.
  if (_dashboardBackUp)
    _dashboardBackUp->SaveDashboardState();
  HideCreationOptions();
  if (_globalSettings)
    GetOptions().Apply();
  _temporaryAnalyses.Watch(GetPart(), _globalSettings);
  _crossHair->Build(); // one that is kept has ended it
}

void VEXKyBaseStateCommand::SaveSettings() {
  if (_globalSettings)
    GetOptions().Store();
}

/// Who edits a feature makes no new one.
void VEXKyBaseStateCommand::HideCreationOptions() {
  // Outside edit mode the style counts as 0 and nothing changes. Otherwise bit 8 decides and both
  // bits go: 13 becomes 1, while 5 stays 5 because it lacks bit 8. A repeated call does nothing
  // until the bit is set again.
  const unsigned style = _globalSettings && _editMode == 1 ? _globalSettings->GetDashboardStyle() : 0;
  if (style & TemporaryAnalysisButton)
    _globalSettings->SetDashboardStyle(style & ~(NewBodyButton | TemporaryAnalysisButton), 1);
}

void VEXKyBaseStateCommand::RestoreDashboard() {
  // While the flag is still set, this run has not been through Activate, so there is no saved
  // state of its own to bring back.
  if (_dashboardBackUp && !_isFirstActivation)
    _dashboardBackUp->Refresh();
}

// Panels

void VEXKyBaseStateCommand::ShowPanels() {
  // A conversion that nobody was asked about keeps its manager hidden at each activation.
  if (_approximationManager && (_conversionFlags & Unasked))
    _approximationManager->SetVisibility(VEXKyApproxManager::Hidden, 0);
  else if (_approximationManager)
    _approximationManager->SetPanelVisibility(VEXDlgShow);
  // Shown by default; a command that has the parallel extension may decide otherwise. This method
  // never hides the command's own panel, it merely leaves it alone.
  unsigned long visibility = VEXDlgShow;
  if (const VEXIKyParallelCommandDialogBox_var parallel(this); parallel)
    parallel->GetVisibility(visibility);
  if (_panel && visibility == VEXDlgShow)
    _panel->SetVisibility(VEXDlgShow);
}

// Features

void VEXKyBaseStateCommand::StSetModeOfInputDescription(int mode) {
  VEXGmoInputDescriptionSwitch::SetModeOfInputDescription(mode);
  if (_editedFeature)
    VEXGmoInputDescriptionSwitch::ManageInputDescriptionCache(_editedFeature, 2);
}

void VEXKyBaseStateCommand::OpenEditedFeature(bool isStart) {
  SetSpecAsCurrent(_editedFeature, _previousCurrent);
  // On a return from another command _previousCurrent is overwritten, whereas _savedCurrent keeps
  // the feature that was current at the start.
  if (!isStart)
    return;
  _savedCurrent = _previousCurrent;
  // Noted before the feature is shown, or a hidden one would be remembered as visible.
  _wasVisible = GetVisibilityStatus(_editedFeature);
  if (!_wasVisible)
    ShowSpec(_editedFeature);
  ForEachChild(_editedFeature, &VEXKyBaseStateCommand::ShowSpec);
}

void VEXKyBaseStateCommand::ForEachChild(const VEXISpecObject_var& feature, void (*act)(const VEXISpecObject_var&)) {
  const VEXIDescendants_var descendants = feature;
  // Children are numbered from 1 up to and including the count. That is read once, so the action
  // must not add or remove children. Without descendants it is 0 and nothing is called.
  for (int i = 1, count = descendants ? descendants->GetNumberOfChildren() : 0; i <= count; ++i)
    if (const VEXISpecObject_var child = descendants->GetChild(i); child)
      act(child);
}

/// The former one is answered when there is one to be replaced.
void VEXKyBaseStateCommand::SetSpecAsCurrent(const VEXISpecObject_var& feature, VEXISpecObject_var& previous) {
  // For these the part's current feature stays as it is, and so does previous, which keeps
  // whatever the caller had in it.
  if (!feature || VEXIKyDynAnalysis_var(feature) || VEXIKyCstMatch_var(feature))
    return;
  if (const VEXIPrtManagement_var part = VEXMMUIServices::GetPart(feature); part) {
    // Read before the change below, after which the part would answer the new feature.
    previous = part->GetCurrentFeature();
    part->SetCurrentFeature(feature);
  }
}

unsigned char VEXKyBaseStateCommand::GetVisibilityStatus(const VEXISpecObject_var& feature) {
  VEXVisPropertiesValues values;
  // The starting value is the answer when the feature has no visual properties or they cannot be
  // read: it then counts as visible.
  VEXShowAttribut show = VEXShown;
  if (const VEXIVisProperties_var properties = feature; properties)
    if (SUCCEEDED(properties->GetPropertiesAtt(values, VEXIVisProperties::Show)))
      values.GetShowAttr(show);
  return show != VEXHidden;
}

// The leading colons reach the global function; without them the method would call itself without
// end.
void VEXKyBaseStateCommand::ShowSpec(const VEXISpecObject_var& feature) { ::ShowSpec(feature); }
void VEXKyBaseStateCommand::HideSpec(const VEXISpecObject_var& feature) { ::HideSpec(feature); }
