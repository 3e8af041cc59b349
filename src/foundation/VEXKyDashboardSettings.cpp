/*
 * Keeps four dashboard values in a static array, exchanges them with the user settings repository
 * and raises an event when one is set. A table gives each value its key, initial value and event,
 * and one index serves the table, the array and the enumeration Value. Get and Set call BeReady
 * first, so the repository is read at the latest on first use. The step methods only convert types
 * and pass on to inherited settings. The flag _KyGlobalUserSettingfirst, inherited too, tells
 * whether the initialization is still due.
 */
#include "VEXKyDashboardSettings.h"

#include <algorithm>
#include <utility>

#include "VEXFreshStart.h"

VEXKyDashboardSettings* VEXKyDashboardSettings::_TheDBSettingInstance = nullptr;

namespace {
using DashboardSettings = VEXKyDashboardSettings;
// A new row needs an entry at the same place in Value, before NumberOfStored, and its own element
// in _KyRepositorySupIntValue.
constexpr VEXKySetting<int> Stored[] = { // in the order of the values
    {"CompassToolbarLaunched", 0, VEXKyOwnEvent<DashboardSettings, "LaunchCompassTb">, 0x80000000},
    {"SetCompassLaunched", 0, VEXKyOwnEvent<DashboardSettings, "SetCompassOrientation">},
    {"ResetCompassLaunched", 0, VEXKyOwnEvent<DashboardSettings, "ResetCompassOrientation">},
    {"DistanceFeedbackType", -1, VEXKyOwnEvent<DashboardSettings, "FeedbackType">}};

const VEXFreshStart freshStart([] {
  // Marks the settings as not yet initialized. An existing object catches up at once below;
  // without one, the first BeReady does it.
  VEXKyGlobalUserSettings::_KyGlobalUserSettingfirst = 1;
  auto* settings = static_cast<VEXKyDashboardSettings*>(VEXKyGlobalUserSettings::_MgReposiInstance);
  if (!settings)
    return;
  settings->InitializeDashboardSettingRepository(0);
  settings->FlushEvt(); // what was left open
  settings->InitEvt();
});
} // namespace

// The last element has no key. Its index is NumberOfStored, where reading and committing stop.
int VEXKyDashboardSettings::_KyRepositorySupIntValue[5] = {Stored[CompassToolbar].initial, Stored[SetCompass].initial,
                                                           Stored[ResetCompass].initial, Stored[Feedback].initial, 1};
double VEXKyDashboardSettings::_KyRepositorySupDblValue[1] = {1};

VEXKyDashboardSettings::VEXKyDashboardSettings() { KyDashboardSettingsInit(); }

VEXKyDashboardSettings::~VEXKyDashboardSettings() { _TheDBSettingInstance = nullptr; }

VEXKyDashboardSettings* VEXKyDashboardSettings::GetKyDashboardSettings() {
  // The cast holds only if the global settings object is of this class. The destructor clears the
  // pointer, so a later call asks for the object again.
  if (!_TheDBSettingInstance)
    _TheDBSettingInstance = static_cast<VEXKyDashboardSettings*>(GetKyVorlineGlobalUserSettings());
  return _TheDBSettingInstance;
}

void VEXKyDashboardSettings::KyDashboardSettingsInit() {
  KyGlobalUserSettingsRepositoryInit();
  SetValues(Stored[Feedback].initial);
}

void VEXKyDashboardSettings::SetValues(int feedback) {
  // Must come first, since it also writes the initial feedback, -1, which the parameter then
  // replaces.
  ForgetStoredValues();
  _KyRepositorySupIntValue[Feedback] = feedback;
  _KyRepositorySupIntValue[NumberOfStored] = 1;
  _KyRepositorySupDblValue[0] = 1;
}

void VEXKyDashboardSettings::ForgetStoredValues() {
  std::transform(std::begin(Stored), std::end(Stored), _KyRepositorySupIntValue,
                 [](const VEXKySetting<int>& stored) { return stored.initial; });
}

void VEXKyDashboardSettings::ReadStoredValues() {
  for (int i = 0; IsOpen() && i < NumberOfStored; ++i)
    _VorlineGlobalUserSettingRepository->ReadAttr(Stored[i].key, &_KyRepositorySupIntValue[i]);
}

void VEXKyDashboardSettings::InitializeDashboardSettingRepository(int mode) {
  // The flag is cleared before the initialization runs, so a BeReady called from within does not
  // start it again.
  if (std::exchange(_KyGlobalUserSettingfirst, 0))
    KyDashboardSettingsInit();
  ReadStoredValues();
  InitializeGlobalUserSettingRepository(mode);
}

void VEXKyDashboardSettings::BeReady() {
  if (_KyGlobalUserSettingfirst)
    InitializeDashboardSettingRepository(0);
}

int VEXKyDashboardSettings::Get(Value which) {
  BeReady();
  return _KyRepositorySupIntValue[which];
}

void VEXKyDashboardSettings::Set(Value which, int value, int now) {
  BeReady();
  // With a closed repository or a failed write (-1), the value in memory stays as it was. The
  // event is raised in either case.
  if (IsOpen() && _VorlineGlobalUserSettingRepository->WriteAttr(Stored[which].key, &value) != -1)
    _KyRepositorySupIntValue[which] = value;
  Raise(Stored[which], now);
}

void VEXKyDashboardSettings::SetCompassToolbarVisibility(int value, int now) { Set(CompassToolbar, value, now); }
void VEXKyDashboardSettings::SetCompassOrientCmdStatus(int value, int now) { Set(SetCompass, value, now); }
void VEXKyDashboardSettings::SetCompassResetStatus(int value, int now) { Set(ResetCompass, value, now); }
void VEXKyDashboardSettings::SetFeedbackType(int value, int now) { Set(Feedback, value, now); }

HRESULT VEXKyDashboardSettings::GetPositionFeedbackMode(unsigned& mode) {
  // The initial feedback of -1 comes out as the largest unsigned value, 4294967295 with 32 bits;
  // the cast in SetPositionFeedbackMode turns it back into -1.
  mode = static_cast<unsigned>(GetFeedbackType());
  return S_OK;
}
HRESULT VEXKyDashboardSettings::SetPositionFeedbackMode(unsigned mode, int now) {
  SetFeedbackType(static_cast<int>(mode), now);
  return S_OK;
}

void VEXKyDashboardSettings::SetToggleActivation(int, int now) {
  BeReady();
  Raise(ToggleSelectionModification(), 0, now);
}
HRESULT VEXKyDashboardSettings::ActivateToggleSelection(unsigned value, int now) {
  SetToggleActivation(static_cast<int>(value), now);
  return S_OK;
}

HRESULT VEXKyDashboardSettings::GetStepMode(unsigned& mode) {
  mode = static_cast<unsigned>(GetManipMoveMode());
  return S_OK;
}
HRESULT VEXKyDashboardSettings::SetStepMode(unsigned mode, int now) {
  SetManipMoveMode(static_cast<int>(mode), now);
  return S_OK;
}
HRESULT VEXKyDashboardSettings::GetTranslationStepValue(double& step) {
  step = GetManipStepValue();
  return S_OK;
}
HRESULT VEXKyDashboardSettings::SetTranslationStepValue(double step, int now) {
  // The step is narrowed to float, so 0.1 is passed on as about 0.1000000015.
  SetManipStepValue(static_cast<float>(step), now);
  return S_OK;
}
HRESULT VEXKyDashboardSettings::GetRotationStepValue(double& step) {
  step = GetRotationStep();
  return S_OK;
}
HRESULT VEXKyDashboardSettings::SetRotationStepValue(double step, int now) {
  SetRotationStep(static_cast<float>(step), now);
  return S_OK;
}

void VEXKyDashboardSettings::Reset() {
  // Feedback becomes 1 here, unlike the -1 of a first initialization.
  SetValues(1);
  VEXKyGlobalUserSettings::Reset(nullptr, 0);
}

void VEXKyDashboardSettings::Commit() {
  // The values in memory are handed to the repository before the base class commits.
  for (int i = 0; IsOpen() && i < NumberOfStored; ++i)
    _VorlineGlobalUserSettingRepository->WriteAttr(Stored[i].key, &_KyRepositorySupIntValue[i]);
  VEXKyGlobalUserSettings::Commit();
}

void VEXKyDashboardSettings::Rollback() {
  VEXKyGlobalUserSettings::Rollback();
  // With a closed repository nothing can be read back, so the values in memory are left alone.
  if (IsOpen()) // what was never stored
    ForgetStoredValues();
  ReadStoredValues();
}

void VEXKyDashboardSettings::SetMultiEvents() {
  VEXKyGlobalUserSettings::SetMultiEvents();
  _accumulated |= Stored[CompassToolbar].bit;
}

const char* VEXKyDashboardSettings::LaunchCompassTbModification() { return Stored[CompassToolbar].event(); }
const char* VEXKyDashboardSettings::SetCompassOrientationModification() { return Stored[SetCompass].event(); }
const char* VEXKyDashboardSettings::ResetCompassOrientationModification() { return Stored[ResetCompass].event(); }
const char* VEXKyDashboardSettings::FeedbackTypeModification() { return Stored[Feedback].event(); }
const char* VEXKyDashboardSettings::ToggleSelectionModification() {
  return VEXKyOwnEvent<VEXKyDashboardSettings, "ToggleSelection">();
}
