// The panel with what the set adds to it.

#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPFrame.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"
#include "VEXSettingRepository.h"
#include "VEXViewer.h"

// Creates the panel if there is none, ties its notifications to the set and fills its displays.
// The frame has to come first, because the delta analysis puts its dialog into it and the displays
// are added to it. Later on, moves of the compass or the viewpoint lead to UpdateSupportInfo and
// counted selections to UpdateCpInfo, and both pass on to _panelInfo.
void VEXKySetOfCPs::BuildPanel(VEXDialog* parentDialog) {
  if (!_panel) {
    _panel = VEXVar<VEXKyCPFrame>(new VEXKyCPFrame(this, parentDialog, _edited.GetParameters()));
    if (parentDialog)
      parentDialog->Attach4Sides(_panel);
  }
  AddAnalyseNotificationCB(_panel, _panel->GetDialogNotification(), &VEXKySetOfCPs::DialogModified);
  AddAnalyseNotificationCB(_panel, VEXKyTransitionNotification::ClassName(), &VEXKySetOfCPs::SymmetryActivated);
  if (!_deltaAnalysis)
    BuildDeltaAnalysis();
  _panelInfo.AddSelection(_panel);
  UpdateCpInfo(0, 0, -1);
  if (VEXKyRWQLevelManager::GetNQRR19SP6()) {
    _panelInfo.AddSupport(_panel);
    UpdateSupportInfo();
    FollowView();
  }
  if (_modificationModeChoice == 1) {
    int mode = 0;
    if (auto* repository = VEXSettingRepository::GetRepository(_repositoryName))
      repository->ReadSetting("ModificationMode", &mode);
    _panelInfo.AddModes(_panel, mode);
  }
}

void VEXKySetOfCPs::BuildDeltaAnalysis() {
  _deltaAnalysis = VEXVar<VEXKyCPDeltaAnalysis>(new VEXKyCPDeltaAnalysis(this, "DeltaAnalysis"));
  VEXDlgFrame* frame = nullptr;
  if (SUCCEEDED(_deltaAnalysis->CreateDialogUI(_panel, frame)) && frame)
    frame->SetGridConstraints(2, 0, 2, 1, VEXFillsCell);
}

/// Where points are led depends on it.
void VEXKySetOfCPs::FollowView() {
  // The list also marks that the view is followed already, so a second call doesn't register
  // twice. If neither compass nor viewer was there, it is still empty and the next call tries
  // again.
  if (!_viewCallbacks.empty())
    return;
  if (_Compass)
    _viewCallbacks.push_back(AddCallback(_Compass->GetPublisher(), _Compass->GetEventName(VEXI3DCompass::Moved),
                                         &VEXKySetOfCPs::CallbackOnCompassModif));
  if (VEXViewer* viewer = VEXViewer::GetCurrentViewer())
    _viewCallbacks.push_back(AddCallback(viewer->GetMain3DViewpoint(), VEXViewpoint::VIEWPOINT_MODIFIED,
                                         &VEXKySetOfCPs::CallbackViewerModified));
}

void VEXKySetOfCPs::CallbackOnCompassModif(const char*, void*, VEXNotification*, void*, int) { UpdateSupportInfo(); }

void VEXKySetOfCPs::CallbackViewerModified(const char*, void*, VEXNotification*, void*, int) { UpdateSupportInfo(); }

HRESULT VEXKySetOfCPs::UpdateSupportInfo() {
  const int support = _edited.GetParameter(VEXKyCPSupportId);
  VEXMathPlane screen;
  // Only this support needs the plane of the screen; for others the plane is passed on as
  // constructed.
  if (support == VEXKyScreenPlane) {
    SetViewerReaction(1);
    GetScreenPlane(screen);
  }
  _panelInfo.ShowSupport(support, _Compass, screen);
  return S_OK;
}

HRESULT VEXKySetOfCPs::UpdateCpInfo(int position, int total, int selected) {
  return _panelInfo.ShowSelection(position, total, selected);
}

void VEXKySetOfCPs::ShowCountsOfMesh(int position) {
  const auto [total, selected] = _edited.CountPoints(position);
  UpdateCpInfo(position, total, selected);
}

// Adds up all meshes: 16 points with 4 selected and 9 with 1 are shown as 25 and 5. Position -1
// stands for all meshes together, while 0, 0, -1 says that nothing is edited.
void VEXKySetOfCPs::ShowCountsOfAllMeshes() {
  int total = 0, selected = 0;
  _edited.Each([&](int position, VEXKyCPMesh&) {
    const auto [ownTotal, ownSelected] = _edited.CountPoints(position);
    total += ownTotal, selected += ownSelected;
  });
  if (_edited.Size() > 0)
    UpdateCpInfo(-1, total, selected);
  else
    UpdateCpInfo(0, 0, -1);
}
