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
  // A feature without geometry and one whose geometry isn't a VEXPCurve both end as null here,
  // since dynamic_cast of a null pointer gives null. Callers take null as "free".
  VEXGeometry* geometry = nullptr;
  GetGeometryFromSpec(feature, geometry);
  const auto* curve = dynamic_cast<const VEXPCurve*>(geometry);
  return curve ? curve->GetSurface() : nullptr;
}

} // namespace

// The new list is stored first and the loop runs over the former one. Only features that leave the
// selection lose their reaction. One that is merely away keeps it, so that ManageSpecModification
// can still bring it back through ComeOrGo.
HRESULT VEXKySetOfCPs::SetSelection(const VEXListValVEXISpecObject_var& features) {
  for (const VEXISpecObject_var& former : std::exchange(_selected, features))
    if (!features.Locate(former))
      RemoveSpecReaction(former);
  return Edit(features);
}

/// Features that are selected may be away for a while.
HRESULT VEXKySetOfCPs::Edit(const VEXListValVEXISpecObject_var& features) {
  // The sum of the codes that ManageSpecModification tells apart: 1 modified, 2 undone or redone,
  // 4 removed.
  constexpr int modifiedUndoneOrRemoved = 7;
  // Stays E_FAIL if no mesh is added or removed. Otherwise the last AddMesh or RemoveMesh decides
  // what is returned.
  HRESULT result = E_FAIL;
  // A removal makes the counts in the panel stale. A mesh added later shows its own through
  // SelectAtStart, which makes up for it.
  bool isToldOf = true; // what is selected
  const bool wasDragged = _lastMove.IsDragged();
  // The position advances only past entries that are kept, because RemoveMesh lets the next one
  // move up. With A, B, C and B gone, C stands at 2 and is looked at next.
  for (int position = 1; position <= _edited.Size();) {
    const VEXISpecObject_var feature = _edited[position].feature;
    if (features.Locate(feature)) {
      ++position;
      continue;
    }
    ShowDressUp(feature);
    _ownDisplay.Forget(feature);
    result = RemoveMesh(position);
    isToldOf = false;
  }
  int position = 1;
  // Runs over a copy, so that the loop holds even if the caller's list changes while meshes are
  // added.
  for (const VEXISpecObject_var& feature : VEXListValVEXISpecObject_var(features)) {
    if (!_edited.Locate(feature)) {
      position = std::min(position, _edited.Size() + 1);
      HideDressUp(feature);
      result = AddMesh(feature, position);
      if (FAILED(result)) {
        // Takes back HideDressUp, as there is no mesh to stand in for the feature. The position
        // isn't advanced: if B fails in A, B, C, then C is put at 2.
        ShowDressUp(feature);
        _ownDisplay.Forget(feature);
        continue;
      }
      AddSpecReaction(feature, modifiedUndoneOrRemoved);
      isToldOf = true;
    }
    ++position;
  }
  // The callbacks carry the position as their data, and insertions and removals shift it. A mesh
  // pushed from 1 to 2 would go on reporting 1 if it weren't registered anew.
  _edited.Each([this](int at, VEXKyCPMesh& mesh) {
    RemoveCB(&mesh);
    AddCB(&mesh, at);
  });
  if (!isToldOf || _edited.Size() == 0)
    ShowCountsOfAllMeshes();
  ForgetLastMove();
  if (wasDragged && !_lastMove.IsDragged()) { // out of the hand: what the father has written of it is still a drag
    _lastMove.End();
    Tell(_endNotification);
  }
  return result;
}

// Everything that can fail is checked before the first change, so a failed call leaves entries and
// analysis as they were. A position outside 1 to Size() means the end.
HRESULT VEXKySetOfCPs::AddMesh(const VEXISpecObject_var& feature, int position) {
  VEXMathGridOfPoints grid;
  const HRESULT result = VEXKyCPServices::DecodeAndUpdateSpecGrid(feature, grid);
  if (FAILED(result) || !_edited.GetParameters() || !_edited.GetOperator())
    return FAILED(result) ? result : E_FAIL;
  if (position < 1 || position > _edited.Size())
    position = _edited.Size() + 1;
  // The analysis makes room only when a mesh is put before others. At the end nothing has to
  // shift.
  if (_deltaAnalysis && position <= _edited.Size())
    _deltaAnalysis->InsertMesh(position);
  _edited.Insert(position, feature, grid);
  SetUpMesh(feature, position, grid);
  if (_deltaAnalysis) {
    _deltaAnalysis->SetReference(position, feature);
    _deltaAnalysis->SetSpecReaction(position, feature);
    _deltaAnalysis->SetVisibilityMode(_edited.GetParameter(VEXKyCPDeviationId) == 1);
  }
  if (_panel)
    _panel->UpdateGlobalAvailability();
  return result;
}

// Serves a new entry as well as one whose mesh has to be replaced because the surface below has
// changed; EndMesh then takes the old mesh away while the entry and its feature stay. The new mesh
// must be in the entry before ApplyParameters, which fetches it from there. Mesh and operator get
// the same grid, and the links are computed once both have it.
void VEXKySetOfCPs::SetUpMesh(const VEXISpecObject_var& feature, int position, const VEXMathGridOfPoints& grid) {
  EndMesh(position);
  const VEXVar<VEXKyCPMesh> mesh = BuildMesh(feature, position);
  _edited[position].mesh = mesh;
  mesh->SetPosition(grid);
  mesh->RefreshPTPosition(grid);
  mesh->SetSupport(feature);
  _edited.GetOperator()->SetGrid(position, grid);
  _edited.GetParameters()->SetElement(position, feature);
  ApplyParameters(feature, position);
  AddCB(mesh, position);
  SelectAtStart(position);
  SetMaximumLoadPointShowMode();
  _edited.ComputeLinks(true);

  int removedReactions = 0;
  GetDashboardReactionToTakeIntoAccount(removedReactions);
  mesh->RemoveDashboardReaction(removedReactions);
  mesh->ManageShowMode(this);
  // A mesh may be replaced while the command is hidden or disabled, so the new one has to take
  // over that state.
  if (!_ShowMode)
    mesh->SetShowMode(0);
  if (!IsEnabled())
    mesh->Disable(nullptr, nullptr);
}

/// A mesh leads its points on one surface, or freely.
bool VEXKySetOfCPs::IsMeshOutdated(int position) const {
  // Compares with the surface that BuildMesh stored, null for a free mesh. A curve put on a
  // surface, taken off it or moved to another one is thus outdated. If nothing can be read from
  // the parameters, the mesh counts as up to date.
  VEXGeometry* surface = nullptr;
  return _edited.GetParameters() && SUCCEEDED(_edited.GetParameters()->GetGeometry(position, surface)) &&
         surface != FindSurfaceBelow(_edited[position].feature);
}

VEXVar<VEXKyCPMesh> VEXKySetOfCPs::BuildMesh(const VEXISpecObject_var& feature, int position) {
  VEXSurface* surface = FindSurfaceBelow(feature);
  // Stored even when null: IsMeshOutdated compares with it later, and TakeResult puts the points
  // of a curve back on it.
  _edited.GetParameters()->SetGeometry(position, surface);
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

void VEXKySetOfCPs::ApplyParameters(const VEXISpecObject_var& feature, int position) {
  VEXKyCPMesh& mesh = *_edited[position].mesh;
  mesh.SetManipulationSupport(static_cast<VEXKyPTSupportType>(_edited.GetParameter(VEXKyCPSupportId)), feature);
  mesh.SetManipulationFilter(_edited.GetParameter(VEXKyCPFilterId));
  if (const VEXIKy3DCurve_var curve = feature)
    InitContinuitiesOf3DCurve(curve, position);
  int levels[] = {VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel};
  // Read back from the mesh after the continuities of a curve were set up, so that the parameters
  // hold what the mesh really has. The free levels are there in case it leaves some untouched.
  mesh.GetContinuityValues(levels[0], levels[1], levels[2], levels[3]);
  _edited.GetParameters()->SetContinuityLevels(position, levels[0], levels[1], levels[2], levels[3]);
  mesh.ShowInflexions(_edited.GetParameter(VEXKyCPInflexionsId) != 0);
  mesh.SetHarmonizationPlaneMode(_edited.GetParameter(VEXKyCPHarmonizationPlaneId) != 0,
                                 _edited.GetParameter(VEXKyCPHarmonizationModeId));
}

// Without settings the mode stays 0 and the selection is handed back as it was found. Row and
// column -1 address all points at once.
void VEXKySetOfCPs::SelectAtStart(int position) {
  constexpr int allPoints = 1;
  int mode = 0;
  if (_Settings)
    _Settings->GetCptSelectionMode(mode);
  const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position);
  if (mode == allPoints && selection)
    selection->SetSelected(-1, -1, 1);
  _edited.SetSelection(position, selection);
  ShowCountsOfMesh(position);
}

// The mesh is ended before its entry goes, since EndMesh finds it by position. An entry without a
// mesh is removed as well, but the result is then E_FAIL.
HRESULT VEXKySetOfCPs::RemoveMesh(int position) {
  HRESULT result = E_FAIL;
  if (_edited[position].mesh) {
    EndMesh(position);
    result = S_OK;
  }
  _edited.Remove(position);
  _traps.TakeBack(); // lent again when the next rectangle begins
  if (_panel)
    _panel->UpdateGlobalAvailability();
  if (_deltaAnalysis) {
    _deltaAnalysis->RemoveReference(position);
    _deltaAnalysis->RemoveSpecReaction(position);
  }
  _edited.ComputeLinks(true);
  return result;
}

// The entry is emptied first, so whatever is called during the teardown finds no mesh there. The
// callbacks go before the mesh is taken apart. Calling it for an entry without a mesh does
// nothing.
void VEXKySetOfCPs::EndMesh(int position) {
  const VEXVar<VEXKyCPMesh> mesh = std::exchange(_edited[position].mesh, nullptr);
  if (!mesh)
    return;
  RemoveCB(mesh);
  mesh->CleanDependancies();
  mesh->RequestDelayedDestruction();
}

// Events of a mesh

template <class F> void VEXKySetOfCPs::EachEventOfMesh(const VEXKyCPMesh& mesh, F act) {
  // AddCB and RemoveCB both run through this one list, so that what is added is also removed. A
  // further event has to be entered here and nowhere else.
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
