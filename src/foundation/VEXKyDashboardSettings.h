#pragma once

#include "VEXKyGlobalUserSettings.h"

/// The settings object of the process: the user's settings with the state of the dashboard. That state lives in memory
/// and is stored by Commit.
class VEXKyDashboardSettings : public VEXClass<VEXKyDashboardSettings, VEXKyGlobalUserSettings> {
public:
  VEXKyDashboardSettings();
  ~VEXKyDashboardSettings() override;
  static VEXBaseUnknown* CreateItself() { return nullptr; }
  static VEXKyDashboardSettings* GetKyDashboardSettings(); // no reference added

  int GetCompassToolbarVisibility() { return Get(CompassToolbar) != 0; }
  void SetCompassToolbarVisibility(int value, int now);
  int GetCompassOrientCmdStatus() { return Get(SetCompass) != 0; }
  void SetCompassOrientCmdStatus(int value, int now);
  int GetCompassResetStatus() { return Get(ResetCompass) != 0; }
  void SetCompassResetStatus(int value, int now);
  int GetFeedbackType() { return Get(Feedback); } // of distances, while points move
  void SetFeedbackType(int value, int now);
  HRESULT GetPositionFeedbackMode(unsigned& mode);
  HRESULT SetPositionFeedbackMode(unsigned mode, int now);

  // Requests that only tell who listens.
  void SetToggleActivation(int value, int now);
  HRESULT ActivateToggleSelection(unsigned value, int now);

  // Manipulation steps as the dashboard has them
  HRESULT GetStepMode(unsigned& mode);
  HRESULT SetStepMode(unsigned mode, int now);
  HRESULT GetTranslationStepValue(double& step);
  HRESULT SetTranslationStepValue(double step, int now);
  HRESULT GetRotationStepValue(double& step);
  HRESULT SetRotationStepValue(double step, int now);

  void InitializeDashboardSettingRepository(int mode); // modes of InitializeGlobalUserSettingRepository
  using VEXKyGlobalUserSettings::Reset;
  void Reset(); // everything
  void Commit() override;
  void Rollback() override;
  std::int64_t GetMultiModifEvt() const { return _accumulated | 0xF80000000; }
  void ReadStoredValues();

  static const char* LaunchCompassTbModification();
  static const char* SetCompassOrientationModification();
  static const char* ResetCompassOrientationModification();
  static const char* FeedbackTypeModification();
  static const char* ToggleSelectionModification();
  void LaunchCompassTbModify() { Announce(LaunchCompassTbModification()); }
  void SetCompassOrientationModify() { Announce(SetCompassOrientationModification()); }
  void ResetCompassOrientationModify() { Announce(ResetCompassOrientationModification()); }
  void FeedbackTypeModify() { Announce(FeedbackTypeModification()); }
  void ToggleSelectionModify() { Announce(ToggleSelectionModification()); }

  static VEXKyDashboardSettings* _TheDBSettingInstance;
  static int _KyRepositorySupIntValue[5];    // the four stored values and whether selecting toggles
  static double _KyRepositorySupDblValue[1]; // the step of the dashboard

protected:
  void SetMultiEvents() override;

private:
  enum Value { CompassToolbar, SetCompass, ResetCompass, Feedback, NumberOfStored };
  int Get(Value);
  void Set(Value, int value, int now);
  void BeReady(); // before the first use
  void KyDashboardSettingsInit();
  static void SetValues(int feedback);
  static void ForgetStoredValues();
};
