// The panel with what the set adds to it: the deviation, what is selected, where points are led, and the choice between
// dynamic and static modification.

#include "VEXDlgCombo.h"
#include "VEXDlgLabel.h"
#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPFrame.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"
#include "VEXMsgCatalog.h"
#include "VEXSettingRepository.h"
#include "VEXViewer.h"

namespace {

constexpr std::uint64_t plainGrid = 0x80001;
constexpr int fillsCell = 30;

VEXUnicodeString Text(const VEXString& key) { return VEXMsgCatalog::BuildMessage("VEXKyCPFrame", key); }

// Pads to two places, so 5 becomes a blank and 5.
VEXUnicodeString Number(int number) {
  VEXUnicodeString text;
  text.BuildFromNum(number, "%2d");
  return text;
}

VEXVar<VEXDlgLabel> AddLabel(VEXDialog* panel, const char* name, int row) {
  auto* frame = new VEXDlgFrame(panel, name, plainGrid);
  frame->SetGridConstraints(row, 0, 2, 1, fillsCell);
  return new VEXDlgLabel(frame, name);
}

/// For each privileged plane of the compass, which of its directions must be the model's own.
const char* FindPlaceOfCompass(int privileged, const VEXMathAxis& axis, bool isNormal) {
  // The order follows the number of the privileged plane: 1 is XY, 2 is YZ, 3 is XZ. Each plane is
  // paired with the compass direction that stands on it. For 2, a first direction parallel to the
  // model's X gives PlaneYZ, or NormalX if the normal is asked for; a tilted compass gives
  // Unknown.
  const struct {
    VEXMathDirection own, model;
    const char *plane, *normal;
  } cases[] = {
      {axis.GetThirdDirection(), {0, 0, 1}, "PlaneXY", "NormalZ"},
      {axis.GetFirstDirection(), {1, 0, 0}, "PlaneYZ", "NormalX"},
      {axis.GetSecondDirection(), {0, 1, 0}, "PlaneXZ", "NormalY"},
  };
  // Keeps the index into the table below within its three entries.
  if (privileged < 1 || privileged > 3)
    return "Unknown";
  const auto& found = cases[privileged - 1];
  return !found.own.IsParallel(found.model) ? "Unknown" : isNormal ? found.normal : found.plane;
}

/// The plane of the compass that lies in the screen.
const char* FindPlaceOfScreen(const VEXMathPlane& screen, const VEXMathAxis& axis) {
  const VEXMathDirection first = screen.GetFirstDirection(), second = screen.GetSecondDirection();
  // The two directions may match those of the screen in either order, so a view turned by a
  // quarter still counts. Turned by 30 degrees within the same plane, neither is parallel and the
  // place is Unknown.
  const auto lieIn = [&](const VEXMathDirection& a, const VEXMathDirection& b) {
    return (a.IsParallel(first) && b.IsParallel(second)) || (a.IsParallel(second) && b.IsParallel(first));
  };
  const VEXMathDirection u = axis.GetFirstDirection(), v = axis.GetSecondDirection(), w = axis.GetThirdDirection();
  return lieIn(u, v) ? "PlaneXY" : lieIn(u, w) ? "PlaneXZ" : lieIn(v, w) ? "PlaneYZ" : "Unknown";
}

} // namespace

// May be called again: the frame, the analysis, the labels and the combo are each built only while
// they are missing. The frame comes first, since the others are placed in it.
void VEXKySetOfCPs::BuildPanel(VEXDialog* parentDialog) {
  if (!_panel) {
    _panel = VEXVar<VEXKyCPFrame>(new VEXKyCPFrame(this, parentDialog, _edited.GetParameters()));
    if (parentDialog)
      parentDialog->Attach4Sides(_panel);
  }
  AddAnalyseNotificationCB(_panel, _panel->GetDialogNotification(), &VEXKySetOfCPs::DialogModified);
  AddAnalyseNotificationCB(_panel, VEXKyTransitionNotification::ClassName(), &VEXKySetOfCPs::SymmetryActivated);
  if (!_deltaAnalysis) {
    _deltaAnalysis = VEXVar<VEXKyCPDeltaAnalysis>(new VEXKyCPDeltaAnalysis(this, "DeltaAnalysis"));
    VEXDlgFrame* frame = nullptr;
    if (SUCCEEDED(_deltaAnalysis->CreateDialogUI(_panel, frame)) && frame)
      frame->SetGridConstraints(2, 0, 2, 1, fillsCell);
  }
  if (!_cpInfo)
    _cpInfo = AddLabel(_panel, "CpInfo", 3);
  // A negative number of selected points means that none are known yet, and the label shows
  // dashes.
  UpdateCpInfo(0, 0, -1);
  if (VEXKyRWQLevelManager::GetNQRR19SP6())
    BuildSupportInfo();
  if (_modificationModeChoice == 1 && !_modificationMode)
    BuildModificationModeChoice();
}

void VEXKySetOfCPs::BuildSupportInfo() {
  if (!_supportInfo)
    _supportInfo = AddLabel(_panel, "SupportInfo", 4);
  UpdateSupportInfo();
  // The callbacks are registered once, while the text above is refreshed on each call. If there
  // was neither a compass nor a viewer, the list is still empty and the next call tries again.
  if (!_viewCallbacks.empty())
    return;
  if (_Compass)
    _viewCallbacks.push_back(AddCallback(_Compass->GetPublisher(), _Compass->GetEventName(VEXI3DCompass::Moved),
                                         &VEXKySetOfCPs::CallbackOnCompassModif));
  if (VEXViewer* viewer = VEXViewer::GetCurrentViewer())
    _viewCallbacks.push_back(AddCallback(viewer->GetMain3DViewpoint(), VEXViewpoint::VIEWPOINT_MODIFIED,
                                         &VEXKySetOfCPs::CallbackViewerModified));
}

void VEXKySetOfCPs::BuildModificationModeChoice() {
  // Stays 0, the dynamic mode, if there is no repository to read from.
  int mode = 0;
  if (auto* repository = VEXSettingRepository::GetRepository(_repositoryName))
    repository->ReadSetting("ModificationMode", &mode);
  auto* frame = new VEXDlgFrame(_panel, "CpStatic", plainGrid);
  frame->SetGridConstraints(2, 2, 1, 1, fillsCell);
  _modificationMode = VEXVar<VEXDlgCombo>(new VEXDlgCombo(frame, "Combo"));
  _modificationMode->SetLine(Text("VEXKyCPFrame.CpStatic.Combo.DynamicMode.Title"), 0);
  _modificationMode->SetLine(Text("VEXKyCPFrame.CpStatic.Combo.StaticMode.Title"), 1);
  _modificationMode->SetVisibleTextWidth(5);
  // The comparison gives the line to choose, 0 for dynamic or 1 for static, so a stored value
  // other than 1 falls back to dynamic.
  _modificationMode->SetSelect(mode == 1, 0);
  _modificationMode->SetShortHelp(Text("StaticDynamicComboShortHelpMsg.Message"));
  _modificationMode->SetLongHelp(Text("StaticDynamicComboLongHelpMsg.Message"));
}

// What is selected

HRESULT VEXKySetOfCPs::UpdateCpInfo(int position, int total, int selected) {
  // Meshes can be counted before the panel has been built; there is no label to write to then.
  if (!_cpInfo)
    return E_FAIL;
  const auto text = [](const char* key) { return Text(VEXString("VEXKyCPFrame.CPInfoFrame.CPInfoLabel.") + key); };
  VEXUnicodeString element, count = "--/--";
  // Positions from 0 on name one element and -1 stands for all meshes together; anything lower
  // leaves the name empty.
  if (position >= 0)
    element = text("Element") + Number(position);
  else if (position == -1)
    element = text("AllMesh");
  // With 16 points, 0 selected reads as the text for none, 3 as 3/16 and 16 as the text for all. A
  // negative number, or more than the total, keeps the dashes.
  if (selected == 0)
    count = text("None");
  else if (selected > 0 && selected < total)
    count = Number(selected) + "/" + Number(total);
  else if (selected > 0 && selected == total)
    count = text("All");
  _cpInfo->SetTitle(element + "- " + text("Selected") + count);
  return S_OK;
}

void VEXKySetOfCPs::ShowCountsOfMesh(int position) {
  // A mesh without a selection counts as 0 of 0, which is shown as none.
  int total = 0, selected = 0;
  if (const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position))
    selection->GetSelectionInfo(total, selected);
  UpdateCpInfo(position, total, selected);
}

void VEXKySetOfCPs::ShowCountsOfAllMeshes() {
  int total = 0, selected = 0;
  // Sums over the meshes: 4 of 4 points in one and 0 of 9 in another are shown as 4/13, not as
  // all.
  _edited.Each([&](int position, VEXKyCPMesh&) {
    int ownTotal = 0, ownSelected = 0;
    if (const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position))
      selection->GetSelectionInfo(ownTotal, ownSelected);
    total += ownTotal, selected += ownSelected;
  });
  if (_edited.Size() > 0)
    UpdateCpInfo(-1, total, selected);
  else
    UpdateCpInfo(0, 0, -1);
}

// Where points are led

HRESULT VEXKySetOfCPs::UpdateSupportInfo() {
  // Stands for every case not recognised below: no compass, another kind of support, or directions
  // that don't line up.
  const char* place = "Unknown";
  if (_Compass) {
    VEXMathAxis axis;
    _Compass->GetPosition(axis);
    const int support = _edited.GetParameter(VEXKyCPSupportId);
    if (support == VEXKyCompassNormal || support == VEXKyCompassPlane) {
      place = FindPlaceOfCompass(_Compass->GetPrivilegedPlane(), axis, support == VEXKyCompassNormal);
    } else if (support == VEXKyScreenPlane) {
      VEXMathPlane screen;
      SetViewerReaction(1);
      GetScreenPlane(screen);
      // The screen is compared with the compass's own axes, not with those of the model, so a
      // tilted compass can still give a named plane.
      place = FindPlaceOfScreen(screen, axis);
    }
  }
  const VEXString keys = "VEXKyCPFrame.SupportInfoFrame.SupportInfoLabel.";
  // The place is the end of a catalogue key, so the names returned by the two finders must match
  // the keys there.
  if (_supportInfo)
    _supportInfo->SetTitle(Text(keys + "Support") + Text(keys + place));
  return S_OK;
}

// The arguments aren't needed, as the text is worked out anew from the present compass, view and
// support.
void VEXKySetOfCPs::CallbackOnCompassModif(const char*, void*, VEXNotification*, void*, int) { UpdateSupportInfo(); }

void VEXKySetOfCPs::CallbackViewerModified(const char*, void*, VEXNotification*, void*, int) { UpdateSupportInfo(); }
