/*
 * Saves the dashboard's settings into plain members and later writes them back. SaveDashboardState
 * has to run before Refresh, and a second save replaces the first. Both do nothing when there are
 * no dashboard settings.
 */
#include "VEXKyDashboardBackUp.h"

#include "VEXKyDashboardSettings.h"
#include "VEXPHKSettings.h"

void VEXKyDashboardBackUp::SaveDashboardState() {
  const VEXVar<VEXKyDashboardSettings> settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  if (!settings)
    return;
  _style = settings->GetDashboardStyle();
  // Read from the host's settings, not from the dashboard; without a host the member keeps its
  // former value, -1 at first. Refresh nevertheless writes it to the dashboard.
  if (VEXPHKSettings* host = VEXPHKSettings::GetPHKSettings())
    _keepMode = host->GetRealKeepMode();
  _newOpenBody = settings->GetNewOpenBody();
  _temporaryAnalysis = settings->GetTemporyAnalysis();
  settings->GetAutoDetectSnapMode(_snapMode);
  _attenuateSpeed = settings->GetAttenuateSpeed();
  _moveMode = settings->GetManipMoveMode();
  _continuityShow = settings->GetContinuityShowMode();
  _couplingPointShow = settings->GetCouplingPointShowMode();
  _tensionShow = settings->GetTensionShowMode();
  _orderShow = settings->GetOrderShowMode();
  _controlPointShow = settings->GetControlPointShowMode();
  settings->GetPositionFeedbackMode(_positionFeedback);
  _translationStep = settings->GetManipStepValue();
  _rotationStep = settings->GetRotationStep();
}

void VEXKyDashboardBackUp::Refresh() {
  const VEXVar<VEXKyDashboardSettings> settings = VEXKyDashboardSettings::GetKyDashboardSettings();
  if (!settings)
    return;
  // Stands before InitEvt, so the style is not part of the bracketed group of changes that
  // FlushEvt closes.
  settings->SetDashboardStyle(_style, 1);
  settings->InitEvt();
  settings->SetKeepOriginal(_keepMode, 1);
  settings->SetNewOpenBody(_newOpenBody, 0);
  settings->SetTemporyAnalysis(_temporaryAnalysis, 0);
  settings->SetAutoDetectSnapMode(_snapMode, 0);
  settings->SetAttenuateSpeed(_attenuateSpeed, 0);
  settings->SetManipMoveMode(_moveMode, 0);
  settings->SetContinuityShowMode(_continuityShow, 0);
  settings->SetCouplingPointShowMode(_couplingPointShow, 0);
  settings->SetTensionShowMode(_tensionShow, 0);
  settings->SetOrderShowMode(_orderShow, 0);
  settings->SetControlPointShowMode(_controlPointShow, 0);
  settings->SetPositionFeedbackMode(_positionFeedback, 0);
  // The member for translation holds the manipulator step; rotation has a setting of its own.
  settings->SetManipStepValue(_translationStep, 0);
  settings->SetRotationStep(_rotationStep, 0);
  settings->FlushEvt();
}
