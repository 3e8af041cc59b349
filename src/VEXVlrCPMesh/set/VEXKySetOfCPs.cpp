/*
 * Joins the edited meshes, the panel, the last move and the features' own display into one
 * component of the command that owns it. Both constructors end in Init, which builds the engine
 * before the settings are loaded and the panel is built. CleanDependancies takes everything down
 * again, on request or from the destructor. Enabling, disabling and showing reach the meshes and
 * the deviation analysis before the base class. The father reads which positions have changed and
 * then fetches their grids, and notifications go up to it through Tell.
 */
#include "VEXKySetOfCPs.h"

#include "VEXCleaner.h"
#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPFrame.h"
#include "VEXKyControlPointNotifications.h"
#include "VEXKyEndComponent.h"

VEXKySetOfCPs::VEXKySetOfCPs(VEXCommand* father, const VEXString& name, VEXDialog* parentDialog,
                             unsigned char orderManipulation, unsigned char continuityManipulation,
                             unsigned char modificationModeChoice, unsigned char)
    : VEXClass(father, name, 0), _repositoryName(name), _orderManipulation(orderManipulation),
      _continuityManipulation(continuityManipulation), _orderUndoStacking(1), _withTrapSelection(0),
      _modificationModeChoice(modificationModeChoice) {
  Init(parentDialog);
}

VEXKySetOfCPs::VEXKySetOfCPs(VEXCommand* father, VEXDialog* parentDialog, unsigned char orderManipulation,
                             unsigned char continuityManipulation, unsigned char orderUndoStacking,
                             unsigned char trapSelection, unsigned char modificationModeChoice, unsigned char)
    : VEXClass(father, "VEXKySetOfCPs", 0), _repositoryName("VEXKyCPComponent"), _orderManipulation(orderManipulation),
      _continuityManipulation(continuityManipulation), _orderUndoStacking(orderUndoStacking),
      _withTrapSelection(trapSelection), _modificationModeChoice(modificationModeChoice) {
  Init(parentDialog);
}

VEXKySetOfCPs::~VEXKySetOfCPs() { CleanDependancies(); }

HRESULT VEXKySetOfCPs::Init(VEXDialog* parentDialog) {
  constexpr int snapAtStartOfManipulators = 0x80000;
  _edited.BuildEngine();
  LoadSettings();
  BuildPanel(parentDialog);
  // The five notifications are made together and kept, so one of them tells whether they exist.
  // Cleaning sets them to null, after which Init would make new ones.
  if (!_modifyNotification) {
    _modifyNotification = new VEXKyPointTranslatorModification;
    _beginNotification = new VEXKyBeginPointTranslatorModification;
    _endNotification = new VEXKyEndPointTranslatorModification;
    _orderNotification = new VEXKyDegreeModifNotification;
    _continuityNotification = new VEXKyContinuityModifNotification;
  }
  SetDashboardReaction(snapAtStartOfManipulators);
  CreateTrapSelection();
  AddAnalyseNotificationCB(this, CPMeshOneShotModificationNotification::ClassName(),
                           &VEXKySetOfCPs::OneShotModificationCB);
  return S_OK;
}

void VEXKySetOfCPs::CleanDependancies() {
  // This needs the list of features and the notes of what was hidden, so it comes before both are
  // emptied.
  SetDressUpShowMode(1);
  ForgetLastMove();
  // From the last to the first, so no position shifts. EndMesh runs while the entry is still
  // there.
  while (const int last = _edited.Size()) {
    EndMesh(last);
    _edited.Remove(last);
  }
  _selected.RemoveAll();
  // Remove still tells the engine of each mesh that goes, so the engine ends only after the loop.
  _edited.EndEngine();
  _panelInfo = {};
  _panel = nullptr; // it goes with its dialog
  VEXKyEndComponent(_deltaAnalysis);
  for (VEXNotification** own :
       {&_modifyNotification, &_beginNotification, &_endNotification, &_orderNotification, &_continuityNotification})
    VEXCleaner::DeleteOnTransactionEnd(std::exchange(*own, nullptr));
  // The list is empty before the first callback is removed, so a second cleaning, as from the
  // destructor, removes none twice.
  for (const int callback : std::exchange(_viewCallbacks, {}))
    RemoveCallback(nullptr, callback);
  RemoveTrapSelection();
  _ownDisplay.ForgetAll();
  Clean();
}

HRESULT VEXKySetOfCPs::CleanDependencies() {
  CleanDependancies();
  return S_OK;
}

// Enabled and shown

HRESULT VEXKySetOfCPs::Enable(VEXCommand* from, VEXNotification* notification) {
  _edited.Each([&](int, VEXKyCPMesh& mesh) { mesh.Enable(from, notification); });
  if (_deltaAnalysis)
    _deltaAnalysis->Enable(from, notification);
  // Disable takes the trap selection away, so it has to be made again here.
  CreateTrapSelection();
  return VEXKyBaseComponent::Enable(from, notification);
}

HRESULT VEXKySetOfCPs::Disable(VEXCommand* from, VEXNotification* notification) {
  _edited.Each([&](int, VEXKyCPMesh& mesh) { mesh.Disable(from, notification); });
  if (_deltaAnalysis)
    _deltaAnalysis->Disable(from, notification);
  RemoveTrapSelection();
  EndDrag(); // the mesh tells of no end any more
  // OfferTension gives no handle while this is disabled, so one that is there must go as well.
  _lastMove.EndTension();
  return VEXKyBaseComponent::Disable(from, notification);
}

HRESULT VEXKySetOfCPs::SetShowMode(unsigned char mode) {
  _edited.Each([&](int, VEXKyCPMesh& mesh) { mesh.SetShowMode(mode); });
  if (_deltaAnalysis)
    _deltaAnalysis->SetShowMode(mode);
  VEXKyBaseComponent::SetShowMode(mode);
  // The mode is set in any case; E_FAIL only says that there is no feature to show.
  return _edited.Size() > 0 ? S_OK : E_FAIL;
}

HRESULT VEXKySetOfCPs::SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char extra) {
  _edited.Each([&](int, VEXKyCPMesh& mesh) { mesh.SetShowMode(mode, kinds, apply, extra); });
  // Only with apply at 1 does the mode also count for the deviation analysis and for this
  // component as a whole.
  if (apply == 1) {
    if (_deltaAnalysis)
      _deltaAnalysis->SetShowMode(mode);
    VEXKyBaseComponent::SetShowMode(mode);
  }
  VEXKyBaseComponent::SetShowMode(mode, kinds, 0, 0);
  return _edited.Size() > 0 ? S_OK : E_FAIL;
}

void VEXKySetOfCPs::SetDressUpShowMode(unsigned char show) {
  // GetFeatures answers a list of its own, so the loop doesn't depend on the edited ones staying
  // as they are. Any value but 1 hides.
  for (const VEXISpecObject_var& feature : _edited.GetFeatures())
    show == 1 ? ShowDressUp(feature) : HideDressUp(feature);
}

HRESULT VEXKySetOfCPs::RemoveDashboardReaction(int mask) {
  _edited.Each([&](int, VEXKyCPMesh& mesh) { mesh.RemoveDashboardReaction(mask); });
  return VEXKyBaseComponent::RemoveDashboardReaction(mask);
}

// What the father reads

HRESULT VEXKySetOfCPs::GetModifiedFeatures(VEXRawCollint& positions) const {
  // The mesh under the hand comes first. The positions hold only until a feature is inserted or
  // removed, which shifts the later ones.
  positions = _edited.GetChanged();
  return S_OK;
}

HRESULT VEXKySetOfCPs::GetFeatureModifications(int position, VEXISpecObject_var& feature,
                                               VEXMathGridOfPoints& grid) const {
  // Positions count from 1. The 0 that Locate gives for a feature that isn't edited also ends
  // here, which is how GetModificationData fails for it.
  if (position < 1 || position > _edited.Size())
    return E_FAIL;
  feature = _edited[position].feature;
  // While a step is being written its own grid counts, even if the mesh shows another. With
  // neither a step nor a mesh the grid stays as the caller passed it.
  if (const auto& step = _edited[position].step)
    grid = step->after;
  else if (const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh)
    mesh->GetPosition(grid);
  return S_OK;
}

HRESULT VEXKySetOfCPs::GetModificationData(const VEXISpecObject_var& feature, VEXMathGridOfPoints& grid) const {
  VEXISpecObject_var found;
  return GetFeatureModifications(_edited.Locate(feature), found, grid);
}

HRESULT VEXKySetOfCPs::SetSymmetryPlane(const VEXISpecObject_var& plane) {
  if (!_edited.GetParameters())
    return E_FAIL;
  const HRESULT result = _edited.GetParameters()->SetSymmetryPlane(plane);
  // With a panel its answer counts, and that of the parameters only without one.
  return _panel ? _panel->SetSymmetryPlane(plane) : result;
}

// For all its parts

VEXVar<VEXKyCPMesh> VEXKySetOfCPs::FindMesh(const VEXISpecObject_var& feature) const {
  // An unknown feature leads to position 0, whose empty entry gives a null mesh.
  return _edited[_edited.Locate(feature)].mesh;
}

void VEXKySetOfCPs::MeasureDeviation(int position) {
  // Nothing is measured unless the analysis exists and the deviation parameter is 1.
  if (!_deltaAnalysis || _edited.GetParameter(VEXKyCPDeviationId) != 1)
    return;
  // The quality is set first, so that the forced update already uses it.
  _deltaAnalysis->SetHighQuality(1);
  _deltaAnalysis->ForceUpdate(position, 1);
}

void VEXKySetOfCPs::Tell(VEXNotification* notification) { SendNotification(GetFather(), notification); }

// What the parts report is passed on unchanged, so the father receives it as if it came from this
// component.
void VEXKySetOfCPs::OtherNotifsCB(VEXCommand*, VEXNotification* notification, void*) { Tell(notification); }
