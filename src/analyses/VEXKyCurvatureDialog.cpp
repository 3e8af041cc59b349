/*
 * Runs the panel from its construction to OK or Cancel. A change of type, option or spinner
 * arrives in Actions, goes into _parameters, and Tell then notifies the father. SetParameters
 * works the other way round: it copies the values given and Refresh brings the widgets into line.
 * Options are looked up by flag, since a layout may lack some of the buttons. The constructor has
 * to build the widgets before the first Refresh, which dereferences them.
 */
#include "VEXKyCurvatureDialog.h"

#include <cstdlib>

#include "VEXCleaner.h"
#include "VEXDlgCombo.h"
#include "VEXDlgFrame.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgTabContainer.h"
#include "VEXExtremeScaleServices.h"
#include "VEXGeoFactory.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyDlgFastSpinner.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyNotification.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXMMUIStateCommand.h"
#include "VEXMsgCatalog.h"
#include "VEXSettingRepository.h"

namespace {

using Analysis = VEXKyCurvatureAnalysis;
// TextOf in the building code spells the same name, so both must change together.
constexpr const char* curvatureCatalogue = "VEXKyCurvatureDialog";
constexpr const char *settings = "VEXKyCrvAnalysis", *displayMore = "DisplayMore";

// The part of the command comes first, then the current factory; with neither, the scale is 1. It
// takes the father as an argument because it runs in the initialiser list, before SetFather.
double ScaleFor(VEXCommand* father) {
  if (const auto* command = dynamic_cast<VEXMMUIStateCommand*>(father))
    if (const VEXISpecObject_var part = command->GetPart())
      return VEXExtremeScaleServices::GetScaleFactor(part);
  const auto factory = GetCurrentGeoFactory();
  return factory ? VEXExtremeScaleServices::GetScaleFactor(static_cast<VEXGeoFactory*>(factory)) : 1;
}

} // namespace

VEXKyCurvatureDialog::VEXKyCurvatureDialog(VEXDialog* const parent, VEXCommand* father, std::uint64_t style,
                                           unsigned char withQuickMode)
    : VEXClass(parent, "Curvature_Analysis_Dialog", style | 0x1000000), _ok(new VEXDlgDiaOKNotification),
      _cancel(new VEXDlgDiaCANCELNotification), _modified(new VEXKyNotification),
      _isOldLayout(VEXKyRWQLevelManager::GetOld2DDiagram()), _scale(ScaleFor(father)) {
  SetFather(father);
  BuildDialog(withQuickMode == 1);
  Refresh();
  SetVisibility(VEXDlgShow);
  // The advanced frame is built hidden, so a single toggle opens it. OptionCB reads none of its
  // arguments, hence the nulls.
  int isOpen = 0;
  if (auto* repository = VEXSettingRepository::GetRepository(settings))
    repository->ReadSetting(displayMore, &isOpen);
  if (isOpen)
    OptionCB(nullptr, nullptr, nullptr);
}

VEXKyCurvatureDialog::~VEXKyCurvatureDialog() {
  if (_analysis)
    _analysis->DialogDeleted();
  // Deletion waits for the end of the transaction, so a notification still being handled outlives
  // the dialog. The cast gives the braced list a single element type, without which it would not
  // compile.
  for (VEXNotification* notification : {_ok, _cancel, static_cast<VEXNotification*>(_modified)})
    VEXCleaner::DeleteOnTransactionEnd(notification);
}

const char* VEXKyCurvatureDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : curvatureCatalogue;
}

// Options

VEXDlgCheckButton* VEXKyCurvatureDialog::OptionOf(unsigned flag) const {
  // Null tells callers that the layout has no such button; an entry with a null button must not
  // get into the map, as Refresh dereferences each one.
  const auto known = _options.find(flag);
  return known == _options.end() ? nullptr : known->second;
}

// The parameter is written even where the layout has no button for it.
void VEXKyCurvatureDialog::SetOption(unsigned flag, bool isOn) {
  Put(flag, isOn);
  if (VEXDlgCheckButton* button = OptionOf(flag))
    button->SetState(isOn ? VEXDlgCheck : VEXDlgUncheck, 0);
}

void VEXKyCurvatureDialog::Enable(unsigned flag, bool isPossible) {
  if (VEXDlgCheckButton* button = OptionOf(flag))
    button->SetSensitivity(isPossible ? VEXDlgEnable : VEXDlgDisable);
}

void VEXKyCurvatureDialog::SetParameters(VEXKyCurvatureParameters* parameters) {
  if (!parameters)
    return;
  // Refresh may alter this copy, so GetParameters can differ from what was passed in.
  _parameters = *parameters;
  Refresh();
}

void VEXKyCurvatureDialog::SetType(int type) {
  // The 1, where Refresh passes 0, lets the choice run on through Actions to TypeChosen; other
  // types are ignored.
  if (type == 0 || type == 1)
    _type->SetSelect(type, 1);
}

void VEXKyCurvatureDialog::Refresh() {
  _type->SetSelect(Has(Analysis::Curvature) ? 0 : 1, 0);
  if (!_isOldLayout && Has(Analysis::ParticularValues)) { // as older analyses say it
    // Replaced before the loop below, so that the buttons show the two new flags; this layout has
    // no button for the old one.
    Put(Analysis::ParticularValues, false);
    Put(Analysis::MinimumValues, true);
    Put(Analysis::MaximumValues, true);
  }
  for (const auto& [flag, button] : _options)
    button->SetState(Has(flag) ? VEXDlgCheck : VEXDlgUncheck, 0);
  ShowPlaneOptions();
  _density->SetCurrentValue(static_cast<float>(_parameters.GetDensity()));
  ShowAmplitude();
  // Comes last because it may untick an extreme that the loop has just ticked.
  ShowQuickMode();
}

void VEXKyCurvatureDialog::ShowPlaneOptions() {
  const bool isPlaneKnown = Has(Analysis::FollowsCompass);
  Enable(Analysis::InCompassPlane, isPlaneKnown);
  Enable(Analysis::InOwnPlanes, isPlaneKnown);
  if (!_tolerance)
    return;
  // The tolerance needs both flags: the plane must be known and the curves' own planes chosen.
  const unsigned long state = isPlaneKnown && Has(Analysis::InOwnPlanes) ? VEXDlgEnable : VEXDlgDisable;
  _toleranceFrame->SetSensitivity(state);
  _tolerance->SetSensitivity(state);
  double tolerance = 0.001;
  _parameters.GetTolerance(tolerance);
  _tolerance->SetValue(tolerance);
}

/// With an automatic amplitude a factor of its own is shown, which can be typed in the newer layout alone.
void VEXKyCurvatureDialog::ShowAmplitude() {
  const bool canVary = OptionOf(Analysis::VariableAmplitude) != nullptr;
  const bool isAutomatic = Has(Analysis::AutomaticAmplitude) || (canVary && Has(Analysis::VariableAmplitude));
  // With AutomaticAmplitude set, the newer layout shows the automatic factor and lets it be typed,
  // while the old one shows the plain amplitude greyed.
  _amplitude->SetValue(canVary && isAutomatic ? _parameters.GetAutoAmplitude() : _parameters.GetAmplitude(), 0);
  _amplitude->SetSensitivity(canVary || !isAutomatic ? VEXDlgEnable : VEXDlgDisable);
}

// Hands

void VEXKyCurvatureDialog::Tell(int value) {
  _modified->SetValue(value);
  SendNotification(GetFather(), _modified);
}

void VEXKyCurvatureDialog::Actions(VEXCommand* changed, VEXNotification*, void*) {
  // TypeChosen sends its own notification with 0, so going on to Tell(1) would tell the father
  // twice.
  if (changed == _type)
    return TypeChosen();
  if (changed == _diagram)
    Put(Analysis::SwitchDiagram, !Has(Analysis::SwitchDiagram));
  else if (changed == _tolerance)
    _parameters.SetTolerance(_tolerance->GetValue());
  else if (changed == _density)
    _parameters.SetDensity(static_cast<int>(_density->GetCurrentValue()));
  else if (changed == _amplitude) {
    const bool canVary = OptionOf(Analysis::VariableAmplitude) != nullptr;
    // Same condition as in ShowAmplitude, so the typed number goes to the factor that is on
    // display.
    if (canVary && (Has(Analysis::AutomaticAmplitude) || Has(Analysis::VariableAmplitude)))
      _parameters.SetAutoAmplitude(_amplitude->GetValue());
    else
      _parameters.SetAmplitude(_amplitude->GetValue());
  } else
    for (const auto& [flag, button] : _options)
      if (changed == button)
        OptionChanged(flag, button->GetState() == VEXDlgCheck);
  Tell(1);
}

void VEXKyCurvatureDialog::TypeChosen() {
  const int type = _type->GetSelect();
  // The exclusive or leaves the flag not chosen: Curvature ^ Radius ^ Curvature is Radius.
  const unsigned now = type == 0 ? Analysis::Curvature : Analysis::Radius,
                 other = Analysis::Curvature ^ Analysis::Radius ^ now;
  if (Has(other)) {
    Put(other, false);
    Put(now, true);
  }
  if (IsQuickPageSelected())
    LimitExtremes();
  // Converts the limit into the new quantity before Tell, because the father reads the parameters
  // when told.
  ManageQuickAnalysisValues(type);
  Tell(0);
}

void VEXKyCurvatureDialog::OptionChanged(unsigned flag, bool isOn) {
  const std::pair<unsigned, unsigned> exclusive[] = {{Analysis::InCompassPlane, Analysis::InOwnPlanes},
                                                     {Analysis::AutomaticAmplitude, Analysis::VariableAmplitude}};
  // Ticking one of a pair unticks its partner; unticking does nothing to the partner, so both may
  // be off.
  for (const auto& [one, other] : exclusive)
    if (isOn && (flag == one || flag == other))
      SetOption(flag == one ? other : one, false);
  // Unticking Teeth while Envelope is off turns isOn back to true, and SetOption below ticks the
  // button again.
  const unsigned drawn = flag == Analysis::Teeth ? Analysis::Envelope : Analysis::Teeth;
  if ((flag == Analysis::Teeth || flag == Analysis::Envelope) && !isOn && !Has(drawn))
    isOn = true; // nothing else would be drawn
  SetOption(flag, isOn);
  ShowPlaneOptions();
  ShowAmplitude();
}

void VEXKyCurvatureDialog::OkCB(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _ok);
  SetVisibility(VEXDlgHide);
}

void VEXKyCurvatureDialog::CancelCB(VEXCommand*, VEXNotification*, void*) {
  // _parameters keeps the changes made so far; only the notification tells the father of the
  // cancel.
  SendNotification(GetFather(), _cancel);
  SetVisibility(VEXDlgHide);
}

void VEXKyCurvatureDialog::OptionCB(VEXCommand*, VEXNotification*, void*) {
  const int isOpen = _advanced->GetVisibility() != VEXDlgShow;
  if (isOpen) {
    SetVerticalAttachment(0, 1, {_advanced});
    // Only the presence of the variable counts, not its value.
    if (!std::getenv("QXDlgMaxCharWidthBasedOnFont"))
      SetVerticalAttachment(1, 3, {_advanced});
    SetHorizontalAttachment(2, 1, {_advanced});
    SetHorizontalAttachment(3, 3, {_advanced});
  } else
    ResetAttachment(_advanced);
  _advanced->SetVisibility(isOpen ? VEXDlgShow : VEXDlgHide);
  SetButtonTitle(VEXDlgDiaApply,
                 VEXMsgCatalog::BuildMessage(curvatureCatalogue, isOpen ? "BCancelLess.Title" : "BCancelMore.Title"));
  if (auto* repository = VEXSettingRepository::GetRepository(settings)) {
    // Stored as an int through its address, the same type the constructor reads back.
    repository->WriteSetting(displayMore, &isOpen);
    repository->SaveRepository();
  }
}
