/*
 * Creates, shows and retires the dialog of a curvature analysis and passes on what happens in it.
 * The first showing builds the dialog and subscribes to its OK, cancel and change notifications;
 * later ones only make the same dialog visible. A change made there is copied into the analysis's
 * parameters before it is published. Once EndDialog has cleared _dialog, the next showing builds
 * another.
 */
#include "VEXApplicationFrame.h"
#include "VEXFrmWindow.h"
#include "VEXIKyDatumFactory.h"
#include "VEXKyCurvatureAnalysis.h"
#include "VEXKyCurvatureDialog.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyNotification.h"
#include "VEXParmDictionary.h"

void VEXKyCurvatureAnalysis::ShowDialog() {
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = frame ? frame->GetMainWindow() : nullptr;
  if (_dialog)
    _dialog->SetVisibility(VEXDlgShow);
  else if (window) {
    _dialog = new VEXKyCurvatureDialog(window, this, Has(WideDialog) ? 0x442C00 : 0x442000, _hasQuickMode);
    _dialog->SetFatherCurvatureAnalysis(this);
    AddAnalyseNotificationCB(_dialog, _dialog->GetOkNotification(), &VEXKyCurvatureAnalysis::DialogAccepted);
    AddAnalyseNotificationCB(_dialog, _dialog->GetCancelNotification(), &VEXKyCurvatureAnalysis::DialogCancelled);
    AddAnalyseNotificationCB(_dialog, _dialog->GetParametersModifiedNotification(),
                             &VEXKyCurvatureAnalysis::DialogChanged);
    if (SUCCEEDED(CreateQuickModeParameters())) {
      TellDialog(); // whose limits the fields then show
      _dialog->SetMinCurvaturePqx(_minCurvature);
      _dialog->SetMaxRadiusPqx(_maxRadius);
      _dialog->InitialisePqxAttributes(_maxRadius, _minCurvature);
    }
  }
}

HRESULT VEXKyCurvatureAnalysis::CreateQuickModeParameters() {
  if (!_hasQuickMode)
    return E_FAIL;
  // A complete pair is kept, so a dialog built after EndDialog edits the same two parameters.
  if (_maxRadius && _minCurvature)
    return S_OK;
  const auto datums = VEXIKyDatumFactory_var::Take(GetKyDatumFactory(nullptr));
  const VEXIPqxParmFactory_var factory = datums ? datums->GetContainer() : VEXIContainer_var();
  if (!factory)
    return E_FAIL;
  double radius = _tolerance, curvature = _tolerance;
  _parameters.GetMaxRadiusValue(radius);
  _parameters.GetMinCurvatureValue(curvature);
  // A radius of 2500 in the analysis's parameters becomes a length of 2.5.
  _maxRadius = factory->CreateLength("MaxRadiusValue", radius / 1000);
  _minCurvature = factory->CreateParm("MinCurvature", VEXParmDictionary::FindMagnitude("CURVATURE"), curvature / 1000);
  return _maxRadius && _minCurvature ? S_OK : E_FAIL;
}

void VEXKyCurvatureAnalysis::HideDialog(bool isShown) {
  if (_dialog)
    _dialog->SetVisibility(isShown ? VEXDlgShow : VEXDlgHide);
}

void VEXKyCurvatureAnalysis::TellDialog() {
  if (_dialog)
    _dialog->SetParameters(&_parameters);
}

void VEXKyCurvatureAnalysis::EndDialog() {
  if (!_dialog)
    return;
  // The dialog lives on until its delayed destruction, so it must lose its way back here first.
  // _dialog is already null when the request goes out.
  _dialog->SetFatherCurvatureAnalysis(nullptr);
  std::exchange(_dialog, nullptr)->RequestDelayedDestruction();
}

void VEXKyCurvatureAnalysis::DialogDeleted() { _dialog = nullptr; }

// Accepting and cancelling send the father the same notification; only the published one tells
// them apart.
void VEXKyCurvatureAnalysis::DialogAccepted(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _endNotification);
  Publish(ANALYSIS_OK());
}

void VEXKyCurvatureAnalysis::DialogCancelled(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _endNotification);
  Publish(ANALYSIS_CANCEL());
}

void VEXKyCurvatureAnalysis::DialogChanged(VEXCommand*, VEXNotification*, void*) {
  SetParameters(_dialog->GetParameters());
  // The parameters are taken over in either case; without elements there is just nothing to
  // publish.
  if (!_elements.empty())
    Publish(ANALYSIS_UPDATE());
}
