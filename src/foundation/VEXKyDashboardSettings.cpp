#include "VEXKyDashboardSettings.h"

#include <algorithm>
#include <utility>

#include "VEXFreshStart.h"

VEXKyDashboardSettings* VEXKyDashboardSettings::_TheDBSettingInstance = nullptr;
int VEXKyDashboardSettings::_KyRepositorySupIntValue[5] = {0, 0, 0, -1, 1};
double VEXKyDashboardSettings::_KyRepositorySupDblValue[1] = {1};

namespace {
constexpr const char* Keys[] = {"CompassToolbarLaunched", "SetCompassLaunched", "ResetCompassLaunched",
                                "DistanceFeedbackType"};
constexpr int InitialValues[] = {0, 0, 0, -1};
constexpr unsigned CompassToolbarBit = 0x80000000;

const VEXFreshStart freshStart([] {
  VEXKyGlobalUserSettings::_KyGlobalUserSettingfirst = 1;
  auto* settings = static_cast<VEXKyDashboardSettings*>(VEXKyGlobalUserSettings::_MgReposiInstance);
  if (!settings)
    return;
  settings->InitializeDashboardSettingRepository(0);
  settings->FlushEvt(); // what was left open
  settings->InitEvt();
});
} // namespace

VEXKyDashboardSettings::VEXKyDashboardSettings() { KyDashboardSettingsInit(); }

VEXKyDashboardSettings::~VEXKyDashboardSettings() { _TheDBSettingInstance = nullptr; }

VEXKyDashboardSettings* VEXKyDashboardSettings::GetKyDashboardSettings() {
  if (!_TheDBSettingInstance)
    _TheDBSettingInstance = static_cast<VEXKyDashboardSettings*>(GetKyVorlineGlobalUserSettings());
  return _TheDBSettingInstance;
}

void VEXKyDashboardSettings::KyDashboardSettingsInit() {
  KyGlobalUserSettingsRepositoryInit();
  SetValues(InitialValues[Feedback]);
}

void VEXKyDashboardSettings::SetValues(int feedback) {
  const int values[] = {0, 0, 0, feedback, 1};
  std::copy(std::begin(values), std::end(values), _KyRepositorySupIntValue);
  _KyRepositorySupDblValue[0] = 1;
}

void VEXKyDashboardSettings::ReadStoredValues() {
  for (int i = 0; IsOpen() && i < NumberOfStored; ++i)
    _VorlineGlobalUserSettingRepository->ReadAttr(Keys[i], &_KyRepositorySupIntValue[i]);
}

void VEXKyDashboardSettings::InitializeDashboardSettingRepository(int mode) {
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

void VEXKyDashboardSettings::Set(Value which, int value, const Event& event, int now) {
  BeReady();
  if (IsOpen() && _VorlineGlobalUserSettingRepository->WriteAttr(Keys[which], &value) != -1)
    _KyRepositorySupIntValue[which] = value;
  Raise(event, now);
}

void VEXKyDashboardSettings::SetCompassToolbarVisibility(int value, int now) {
  Set(CompassToolbar, value, {LaunchCompassTbModification(), CompassToolbarBit}, now);
}
void VEXKyDashboardSettings::SetCompassOrientCmdStatus(int value, int now) {
  Set(SetCompass, value, {SetCompassOrientationModification(), 0}, now);
}
void VEXKyDashboardSettings::SetCompassResetStatus(int value, int now) {
  Set(ResetCompass, value, {ResetCompassOrientationModification(), 0}, now);
}
void VEXKyDashboardSettings::SetFeedbackType(int value, int now) {
  Set(Feedback, value, {FeedbackTypeModification(), 0}, now);
}

HRESULT VEXKyDashboardSettings::GetPositionFeedbackMode(unsigned& mode) {
  mode = static_cast<unsigned>(GetFeedbackType());
  return S_OK;
}
HRESULT VEXKyDashboardSettings::SetPositionFeedbackMode(unsigned mode, int now) {
  SetFeedbackType(static_cast<int>(mode), now);
  return S_OK;
}

void VEXKyDashboardSettings::SetToggleActivation(int, int now) {
  BeReady();
  Raise({ToggleSelectionModification(), 0}, now);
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
  SetValues(1);
  VEXKyGlobalUserSettings::Reset(nullptr, 0);
}

void VEXKyDashboardSettings::Commit() {
  for (int i = 0; IsOpen() && i < NumberOfStored; ++i)
    _VorlineGlobalUserSettingRepository->WriteAttr(Keys[i], &_KyRepositorySupIntValue[i]);
  VEXKyGlobalUserSettings::Commit();
}

void VEXKyDashboardSettings::Rollback() {
  VEXKyGlobalUserSettings::Rollback();
  if (IsOpen()) // what was never stored
    std::copy(std::begin(InitialValues), std::end(InitialValues), _KyRepositorySupIntValue);
  ReadStoredValues();
}

void VEXKyDashboardSettings::SetMultiEvents() {
  VEXKyGlobalUserSettings::SetMultiEvents();
  _accumulated |= CompassToolbarBit;
}

const char* VEXKyDashboardSettings::LaunchCompassTbModification() {
  static const char* const event = VEXKyOwnEvent(ClassName(), "LaunchCompassTb");
  return event;
}
const char* VEXKyDashboardSettings::SetCompassOrientationModification() {
  static const char* const event = VEXKyOwnEvent(ClassName(), "SetCompassOrientation");
  return event;
}
const char* VEXKyDashboardSettings::ResetCompassOrientationModification() {
  static const char* const event = VEXKyOwnEvent(ClassName(), "ResetCompassOrientation");
  return event;
}
const char* VEXKyDashboardSettings::FeedbackTypeModification() {
  static const char* const event = VEXKyOwnEvent(ClassName(), "FeedbackType");
  return event;
}
const char* VEXKyDashboardSettings::ToggleSelectionModification() {
  static const char* const event = VEXKyOwnEvent(ClassName(), "ToggleSelection");
  return event;
}
