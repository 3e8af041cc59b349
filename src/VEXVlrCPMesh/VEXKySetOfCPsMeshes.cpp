// Features come and go, each with a mesh and all that is known of it; meshes are linked where they agree.

#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPFrame.h"
#include "VEXKyCPMeshOnSpec.h"
#include "VEXKyCPServices.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySetOfCPs.h"
#include "VEXPCurve.h"
#include "VEXSurface.h"

namespace {

/// On which a curve lies that isn't free.
VEXSurface* FindSurfaceBelow(const VEXISpecObject_var& feature) {
  // The pointer stays null unless the call fills it, and a dynamic_cast of null is null. A feature
  // without geometry and one whose geometry is no VEXPCurve therefore both give null, which
  // BuildMesh takes as a free curve.
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(feature, geometry);
  const auto* curve = dynamic_cast<const VEXPCurve*>(geometry);
  return curve ? curve->GetSurface() : nullptr;
}

} // namespace

// Brings the features and their meshes in line with the wanted list: first what is no longer
// wanted goes, then what is new comes in at its place. With A, B, C present and A, C, D wanted, B
// goes from 2, C slides to 2 and D is added at 3. Kept features are not reordered. The result is
// that of the last removal or addition, and E_FAIL if there was neither.
HRESULT VEXKySetOfCPs::SetSelection(const VEXListValVEXISpecObject_var& features) {
  constexpr int modifiedUndoneOrRemoved = 7;
  HRESULT result = E_FAIL;
  // Only a kept feature moves the position on; after a removal the next one already stands at the
  // same position.
  for (int position = 1; position <= _features.Size();) {
    // Held by value, because the feature is still needed once its entry is gone from the list.
    const VEXISpecObject_var feature = _features[position];
    if (features.Locate(feature)) {
      ++position;
      continue;
    }
    ShowDressUp(feature);
    _features.RemovePosition(position);
    result = RemoveMesh(position);
    RemoveSpecReaction(feature);
  }
  int position = 1;
  for (const VEXISpecObject_var& feature : VEXListValVEXISpecObject_var(features)) {
    if (!_features.Locate(feature)) {
      // A feature named twice advances the position twice but fills one entry. For A, A, B the
      // position is 3 when B comes, while only 2 can be inserted at.
      position = std::min(position, _features.Size() + 1);
      _features.InsertAt(position, feature);
      HideDressUp(feature);
      result = AddMesh(feature, position);
      // AddMesh fails before it has made room anywhere, so only the entry and the hidden dress-up
      // have to be taken back. The position isn't advanced, and the next feature gets this place.
      if (FAILED(result)) {
        _features.RemovePosition(position);
        ShowDressUp(feature);
        continue;
      }
      AddSpecReaction(feature, modifiedUndoneOrRemoved);
    }
    ++position;
  }
  // Each callback carries the position its mesh had when it was registered. Insertions and
  // removals shift positions, so all meshes are registered again with their present ones.
  EachMesh([this](int at, VEXKyCPMesh& mesh) {
    RemoveCB(&mesh);
    AddCB(&mesh, at);
  });
  if (_meshes.Size() == 0)
    UpdateCpInfo(0, 0, -1);
  ForgetLastMove();
  return result;
}

HRESULT VEXKySetOfCPs::AddMesh(const VEXISpecObject_var& feature, int position) {
  VEXMathGridOfPoints grid;
  const HRESULT result = VEXKyCPServices::DecodeAndUpdateSpecGrid(feature, grid);
  if (FAILED(result) || !_parameters || !_operator)
    return FAILED(result) ? result : E_FAIL;
  // Anything outside the present meshes means the end: with two meshes, both 0 and 5 become 3.
  if (position < 1 || position > _meshes.Size())
    position = _meshes.Size() + 1;
  // Leaves an empty slot at the position, which SetUpMesh then fills.
  MakeRoomForMesh(position, grid);
  SetUpMesh(feature, position, grid);
  if (_deltaAnalysis) {
    _deltaAnalysis->SetReference(position, feature);
    _deltaAnalysis->SetSpecReaction(position, feature);
    _deltaAnalysis->SetVisibilityMode(GetParameter(VEXKyCPDeviationId) == 1);
  }
  if (_panel)
    _panel->UpdateGlobalAvailability();
  return result;
}

// Serves a new slot as well as a mesh that must be replaced because its surface has changed;
// EndMesh does nothing on an empty slot. The new mesh must stand in the list before the parameters
// and the selection are applied, since these find it by position. Both the operator and the
// parameters must exist.
void VEXKySetOfCPs::SetUpMesh(const VEXISpecObject_var& feature, int position, const VEXMathGridOfPoints& grid) {
  EndMesh(position);
  const VEXVar<VEXKyCPMesh> mesh = BuildMesh(feature, position);
  _meshes[position] = mesh;
  mesh->SetPosition(grid);
  mesh->RefreshPTPosition(grid);
  mesh->SetSupport(feature);
  _operator->SetGrid(position, grid);
  _parameters->SetElement(position, feature);
  ApplyParameters(feature, position);
  AddCB(mesh, position);
  SelectAtStart(position);
  SetMaximumLoadPointShowMode();
  // Links are worked out from the points the meshes show, so the grid has to be set by now.
  ComputeLinks(1);

  int removedReactions = 0;
  GetDashboardReactionToTakeIntoAccount(removedReactions);
  mesh->RemoveDashboardReaction(removedReactions);
  mesh->ManageShowMode(this);
  if (!_ShowMode)
    mesh->SetShowMode(0);
  if (!IsEnabled())
    mesh->Disable(nullptr, nullptr);
}

/// A mesh leads its points on one surface, or freely.
bool VEXKySetOfCPs::IsMeshOutdated(int position) const {
  // Compares the surface noted by BuildMesh with the one below the feature now. A curve that was
  // free and still is gives null on both sides and isn't outdated; nor is a mesh whose noted
  // surface can't be read.
  VEXGeometry* surface = nullptr;
  return _parameters && SUCCEEDED(_parameters->GetGeometry(position, surface)) &&
         surface != FindSurfaceBelow(_features[position]);
}

/// What is known of this mesh and of later ones moves up.
void VEXKySetOfCPs::MakeRoomForMesh(int position, const VEXMathGridOfPoints& grid) {
  // Must be asked before the insertion, which makes the list longer. A mesh at the end shifts no
  // other, so nothing else has to make room.
  const bool isBetween = position <= _meshes.Size();
  _meshes.InsertAt(position, nullptr);
  if (!isBetween)
    return;
  _parameters->InsertMesh(position);
  _operator->InsertGrid(position, grid);
  if (_global)
    _global->InsertGrid(position, grid);
  if (_deltaAnalysis)
    _deltaAnalysis->InsertMesh(position);
  // The comparison counts as 0 or 1: with a new mesh at 2, the positions 1, 2, 3 become 1, 3, 4.
  for (int& modified : _modifiedMeshes)
    modified += modified >= position;
}

VEXVar<VEXKyCPMesh> VEXKySetOfCPs::BuildMesh(const VEXISpecObject_var& feature, int position) {
  VEXSurface* surface = FindSurfaceBelow(feature);
  // Noted even when null, since IsMeshOutdated later compares against it.
  _parameters->SetGeometry(position, surface);
  if (!surface) {
    const VEXVar<VEXKyCPMesh> mesh(
        new VEXKyCPMesh(this, _orderManipulation, _continuityManipulation, _orderUndoStacking, 1));
    mesh->Build();
    return mesh;
  }
  const VEXVar<VEXKyCPMeshOnSpec> mesh(new VEXKyCPMeshOnSpec(this, _orderUndoStacking));
  mesh->Build();
  mesh->SetSupportGeometry(surface);
  return mesh;
}

// The slot at this position must be filled, as the mesh is used without a check.
void VEXKySetOfCPs::ApplyParameters(const VEXISpecObject_var& feature, int position) {
  VEXKyCPMesh& mesh = *_meshes[position];
  mesh.SetManipulationSupport(static_cast<VEXKyPTSupportType>(GetParameter(VEXKyCPSupportId)), feature);
  mesh.SetManipulationFilter(GetParameter(VEXKyCPFilterId));
  if (const VEXIKy3DCurve_var curve = feature)
    InitContinuitiesOf3DCurve(curve, position);
  // Borders for which the mesh gives no value count as free.
  int levels[] = {VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel};
  mesh.GetContinuityValues(levels[0], levels[1], levels[2], levels[3]);
  _parameters->SetContinuityLevels(position, levels[0], levels[1], levels[2], levels[3]);
  mesh.ShowInflexions(GetParameter(VEXKyCPInflexionsId) != 0);
  mesh.SetHarmonizationPlaneMode(GetParameter(VEXKyCPHarmonizationPlaneId) != 0,
                                 GetParameter(VEXKyCPHarmonizationModeId));
}

void VEXKySetOfCPs::SelectAtStart(int position) {
  constexpr int allPoints = 1;
  int mode = 0;
  if (_Settings)
    _Settings->GetCptSelectionMode(mode);
  const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(position);
  if (mode == allPoints && selection)
    selection->SetSelected(-1, -1, 1);
  // Written back even if nothing was selected here, so that the parameters hold the selection of
  // the new mesh too.
  SetSelectionOfMesh(position, selection);
  ShowCountsOfMesh(position);
}

// The reverse of MakeRoomForMesh: later meshes move down in every list kept by position. The slot
// goes even if it was empty, but only a mesh that was really there gives S_OK.
HRESULT VEXKySetOfCPs::RemoveMesh(int position) {
  HRESULT result = E_FAIL;
  if (_meshes[position]) {
    EndMesh(position);
    result = S_OK;
  }
  _meshes.RemovePosition(position);
  if (_global)
    _global->RemoveGrid(position);
  if (_operator)
    _operator->RemoveGrid(position);
  if (_parameters)
    _parameters->RemoveMesh(position);
  // The position itself goes before the later ones move down. Removing 2 from 2, 3, 4 leaves 3, 4
  // and then 2, 3; shifted first, the former 3 would be taken for the removed mesh.
  _modifiedMeshes.RemoveValue(position);
  for (int& modified : _modifiedMeshes)
    modified -= modified > position;
  if (_panel)
    _panel->UpdateGlobalAvailability();
  if (_deltaAnalysis) {
    _deltaAnalysis->RemoveReference(position);
    _deltaAnalysis->RemoveSpecReaction(position);
  }
  // Links name meshes by position, so they are stale after a removal.
  ComputeLinks(1);
  return result;
}

void VEXKySetOfCPs::EndMesh(int position) {
  // The slot is emptied first, while the local reference keeps the mesh alive until its callbacks
  // are gone and its destruction is requested.
  const VEXVar<VEXKyCPMesh> mesh = std::exchange(_meshes[position], nullptr);
  if (!mesh)
    return;
  RemoveCB(mesh);
  mesh->CleanDependancies();
  mesh->RequestDelayedDestruction();
}

// Events of a mesh

template <class F> void VEXKySetOfCPs::EachEventOfMesh(const VEXKyCPMesh& mesh, F act) {
  // The one table of events and handlers, used for both adding and removing, so that whatever is
  // registered is also taken off again.
  act(mesh.GetBeginModifyNotification(), &VEXKySetOfCPs::MeshBeginModified);
  act(mesh.GetModifyNotification(), &VEXKySetOfCPs::MeshModified);
  act(mesh.GetEndModifyNotification(), &VEXKySetOfCPs::MeshEndModified);
  act(mesh.GetOrderNotification(), &VEXKySetOfCPs::MeshDegreeModified);
  act(mesh.GetContinuityNotification(), &VEXKySetOfCPs::MeshContinuityModified);
  act(VEXKySelectPointTranslator::ClassName(), &VEXKySetOfCPs::MeshSelectionModified);
  act(VEXKy3DTextOptionPreactivated::ClassName(), &VEXKySetOfCPs::OtherNotifsCB);
  act(mesh.GetResetReferenceNotification(), &VEXKySetOfCPs::ResetDeltaReference);
}

void VEXKySetOfCPs::AddCB(VEXKyCPMesh* mesh, int position) {
  if (mesh)
    EachEventOfMesh(*mesh, [&](const VEXNotificationKey& event, auto handler) {
      AddAnalyseNotificationCB(mesh, event, handler, VEXDataOfInt(position));
    });
}

void VEXKySetOfCPs::RemoveCB(VEXKyCPMesh* mesh) {
  if (mesh)
    EachEventOfMesh(*mesh, [&](const VEXNotificationKey& event, auto handler) {
      RemoveAnalyseNotificationCB(mesh, event, handler);
    });
}

// Links

bool VEXKySetOfCPs::IsGlobal() const {
  int mode = 0;
  return _parameters && _global && SUCCEEDED(_parameters->GetGlobalMode(mode)) && mode == 1;
}

HRESULT VEXKySetOfCPs::ComputeLinks(unsigned char propagate) {
  // Outside global mode the former links stay as they are; callers that want them gone call
  // CleanLinks on failure.
  if (!IsGlobal())
    return E_FAIL;
  EachMesh([this](int position, VEXKyCPMesh& mesh) {
    VEXMathGridOfPoints grid;
    mesh.GetPosition(grid);
    _global->SetGrid(position, grid);
  });
  VEXListPtrVEXKyCPMeshLinks links;
  _global->ComputeMeshLinks(links);
  // Has to be compared before CleanLinks releases the former links. Lists of different length
  // count as different.
  const bool isSame = std::equal(links.begin(), links.end(), _links.begin(), _links.end(),
                                 [](VEXKyCPMeshLinks* now, VEXKyCPMeshLinks* before) { return before->IsEqual(now); });
  CleanLinks();
  _links = links;
  // Selections spread across linked borders only when the links have changed; otherwise the ones
  // shown are left alone.
  if (propagate && !isSame) {
    _global->PropagateBorderSelection(_links);
    ShowStoredSelections();
  }
  return S_OK;
}

void VEXKySetOfCPs::CleanLinks() {
  // The member is emptied before the release, so it never holds a released pointer.
  for (VEXKyCPMeshLinks* links : std::exchange(_links, {}))
    links->Release();
}

// Selections. The mesh shows them, the engine reads them.

VEXVar<VEXKyPTSelection> VEXKySetOfCPs::GetSelectionOfMesh(int position) const {
  VEXKyPTSelection* selection = nullptr;
  if (const VEXVar<VEXKyCPMesh> mesh = _meshes[position])
    mesh->GetSelection(selection);
  return VEXVar<VEXKyPTSelection>::Take(selection);
}

void VEXKySetOfCPs::SetSelectionOfMesh(int position, VEXKyPTSelection* selection) {
  // Without a selection both sides keep what they have; otherwise mesh and parameters are set
  // together, so that they agree.
  if (!selection)
    return;
  if (const VEXVar<VEXKyCPMesh> mesh = _meshes[position])
    mesh->SetSelection(selection);
  if (_parameters)
    _parameters->SetSelection(position, selection);
}

void VEXKySetOfCPs::ShowStoredSelections() {
  // The other way round from SetSelectionOfMesh: what the engine has changed in the parameters is
  // brought to the meshes.
  EachMesh([this](int position, VEXKyCPMesh& mesh) {
    VEXKyPTSelection* stored = nullptr;
    _parameters->GetSelection(position, stored);
    if (const auto selection = VEXVar<VEXKyPTSelection>::Take(stored))
      mesh.SetSelection(selection);
  });
}
