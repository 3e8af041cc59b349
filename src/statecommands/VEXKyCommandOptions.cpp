/*
 * Carries dashboard options between the shared settings and the repository of one command. Apply
 * reads the stored values over the present ones and puts them in force; Store writes the present
 * ones back and saves. Both walk the list that GetOptions builds, so a new entry there is read and
 * written without further code. The original-keeping mode and the manipulator step stand outside
 * that list, because one depends on the workbench and the other is no int.
 */
#include "VEXKyCommandOptions.h"

#include "VEXApplicationFrame.h"
#include "VEXKyDashboardSettings.h"

namespace {

constexpr unsigned KeepButton = 1u << 27; // of the dashboard's style
constexpr const char* KeepKey = "KeepOriginalMode";

} // namespace

/// The keys of the step are the wrong way round when compared with everybody's; stored files have them so.
VEXKyCommandOptions::VEXKyCommandOptions(VEXKyGlobalUserSettings& settings, VEXSettingRepository* ofCommand,
                                         double scaleFactor, bool withTemporaryAnalysis)
    : _settings(settings), _stored(ofCommand),
      _stepKey(scaleFactor < 0.9 ? "ManipStepValue" : "ManipStepValueSmallScale"),
      _withTemporaryAnalysis(withTemporaryAnalysis) {}

// Needs a frame, a current workbench of this one name and the button's bit in the style; if any is
// missing, the mode is neither read nor written.
bool VEXKyCommandOptions::OffersToKeepOriginals() const {
  VEXApplicationFrame* const frame = VEXApplicationFrame::GetFrame();
  const VEXFrmWorkbench* workbench = frame ? frame->GetCurrentWorkbench() : nullptr;
  return workbench && workbench->GetName() == "VEXKyDRQ" && (_settings.GetDashboardStyle() & KeepButton);
}

// Each entry holds the value at the time of the call and a setter. Setters refer to this object
// and its settings, so the list must not outlive them.
std::vector<VEXKyCommandOptions::Option> VEXKyCommandOptions::GetOptions() const {
  using Settings = VEXKyGlobalUserSettings;
  std::vector<Option> options;
  const auto add = [&](const char* key, int (Settings::*get)(), void (Settings::*set)(int, int)) {
    options.push_back({key, (_settings.*get)(), [this, set](int value) { (_settings.*set)(value, 0); }});
  };
  add("InNewBodyMode", &Settings::GetNewOpenBody, &Settings::SetNewOpenBody);
  if (_withTemporaryAnalysis)
    add("TemporaryAnalysis", &Settings::GetTemporyAnalysis, &Settings::SetTemporyAnalysis);
  add("ControlPointShowMode", &Settings::GetControlPointShowMode, &Settings::SetControlPointShowMode);
  // Written out by hand because this getter answers through its argument and the setter is passed
  // 1, which the helper above cannot express.
  int snap = 0;
  _settings.GetAutoDetectSnapMode(snap);
  options.push_back({"CornerSnapMode", snap, [this](int value) { _settings.SetAutoDetectSnapMode(value, 1); }});
  add("AttenuateSpeed", &Settings::GetAttenuateSpeed, &Settings::SetAttenuateSpeed);
  add("ContinuityShowMode", &Settings::GetContinuityShowMode, &Settings::SetContinuityShowMode);
  add("CouplingPointShowMode", &Settings::GetCouplingPointShowMode, &Settings::SetCouplingPointShowMode);
  add("TensionShowMode", &Settings::GetTensionShowMode, &Settings::SetTensionShowMode);
  add("OrderShowMode", &Settings::GetOrderShowMode, &Settings::SetOrderShowMode);
  add("ManipMoveMode", &Settings::GetManipMoveMode, &Settings::SetManipMoveMode);
  // The settings may be of another class; then the value is -1 and the setter does nothing.
  auto* dashboard = dynamic_cast<VEXKyDashboardSettings*>(&_settings);
  options.push_back({"DistanceFeedbackType", dashboard ? dashboard->GetFeedbackType() : -1, [dashboard](int value) {
                       if (dashboard)
                         dashboard->SetFeedbackType(value, 0);
                     }});
  return options;
}

void VEXKyCommandOptions::Apply() {
  _settings.InitEvt();
  // Tells "nothing stored" from a real mode: if it is still -1 after reading, the present mode is
  // left alone.
  int keep = -1; // never stored
  if (_stored && OffersToKeepOriginals())
    _stored->ReadSetting(KeepKey, &keep);
  if (keep != -1)
    _settings.SetKeepOriginal(keep, 0);
  // The value starts as the present one, so a key that was never stored sets what is already in
  // force.
  for (Option& option : GetOptions()) {
    if (_stored)
      _stored->ReadSetting(option.key, &option.value);
    option.set(option.value);
  }
  // Stored as double but held as float, hence the cast. Store writes a double under the same key,
  // and the two types must stay alike.
  double step = _settings.GetManipStepValue();
  if (_stored)
    _stored->ReadSetting(_stepKey, &step);
  _settings.SetManipStepValue(static_cast<float>(step), 0);
  _settings.FlushEvt();
}

void VEXKyCommandOptions::Store() {
  if (!_stored)
    return;
  if (OffersToKeepOriginals()) {
    const int keep = _settings.GetKeepOriginal();
    _stored->WriteSetting(KeepKey, &keep);
  }
  for (const Option& option : GetOptions())
    _stored->WriteSetting(option.key, &option.value);
  const double step = _settings.GetManipStepValue();
  _stored->WriteSetting(_stepKey, &step);
  _stored->SaveRepository();
}
