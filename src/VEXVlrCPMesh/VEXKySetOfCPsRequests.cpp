// What people choose in the panel. It stands in the parameters already.

#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPDialogNotification.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyControlPointNotifications.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"

// Sends each choice to the method that carries it out, reading the new value from the parameters.
// Cases that return leave the remembered move to their method or untouched; those that break
// forget it, because points, selection or support may no longer be those it was made with. Modes
// are handed on to every mesh, while operations go through RunOnce or ProjectOnCompass, which
// change the grids in the engine, mark the changed meshes and tell the father. A new case must
// therefore choose between return and break with the last move in mind.
void VEXKySetOfCPs::DialogModified(VEXCommand*, VEXNotification* notification, void*) {
  const auto* dialog = dynamic_cast<VEXKyCPDialogNotification*>(notification);
  switch (const int id = dialog ? dialog->GetDlgObjectName() : 0) {
  // These leave the last move to be bent anew.
  case VEXKyCPDiffusionLawId:
    return ApplyLaw();
  case VEXKyCPCrossDiffusionLawId:
    return ApplyCrossLaw();
  case VEXKyCPInflexionsId:
    return EachMesh([on = GetParameter(id) != 0](int, VEXKyCPMesh& mesh) { mesh.ShowInflexions(on); });
  case VEXKyCPDeviationId:
    if (_deltaAnalysis)
      _deltaAnalysis->SetVisibilityMode(GetParameter(id) == 1);
    return;
  case VEXKyCPHarmonizationPlaneId:
    return EachMesh([on = GetParameter(id) == 1](int, VEXKyCPMesh& mesh) { mesh.ShowHarmonizationPlanes(on); });

  case VEXKyCPSupportId:
    ApplySupport();
    break;
  case VEXKyCPFilterId:
    ApplyFilter();
    break;
  case VEXKyCPSelectAllId:
  case VEXKyCPSelectNoneId:
    SelectInAllMeshes(id == VEXKyCPSelectAllId);
    break;
  case VEXKyCPGlobalId:
    ApplyGlobalMode();
    break;
  case VEXKyCPHarmonizationModeId:
    ApplyHarmonizationMode();
    break;
  case VEXKyCPHarmonizeId:
  case VEXKyCPSmoothId:
  case VEXKyCPSymmetryId:
    RunOnce(id);
    break;
  case VEXKyCPLineProjectionId:
  case VEXKyCPPlaneProjectionId:
    ProjectOnCompass(id);
    break;
  default:
    break;
  }
  ForgetLastMove();
}

void VEXKySetOfCPs::SymmetryActivated(VEXCommand*, VEXNotification* notification, void*) { Tell(notification); }

// Modes

void VEXKySetOfCPs::ApplyCrossLaw() {
  // When the laws are linked, the law across is the one the tension is taken from, so the change
  // goes the full way of ApplyLaw. Otherwise the last move is only bent again with the tension it
  // has.
  const bool isMain = GetParameter(VEXKyCPLinkLawsId) == 1;
  if (isMain)
    ApplyLaw();
  else if (IsLawForNextMoveOnly())
    ForgetLastMove();
  else
    ReplayLastMove();
}

void VEXKySetOfCPs::ApplySupport() {
  const auto support = static_cast<VEXKyPTSupportType>(GetParameter(VEXKyCPSupportId));
  EachMesh([&](int position, VEXKyCPMesh& mesh) { mesh.SetManipulationSupport(support, _features[position]); });
  // Outside global mode this fails and leaves the old links standing, so they are dropped here.
  if (FAILED(ComputeLinks(1)))
    CleanLinks();
  if (VEXKyRWQLevelManager::GetNQRR19SP6())
    UpdateSupportInfo();
}

void VEXKySetOfCPs::ApplyFilter() {
  constexpr int startsAnew = 1;
  EachMesh([filter = GetParameter(VEXKyCPFilterId)](int, VEXKyCPMesh& mesh) { mesh.SetManipulationFilter(filter); });
  // Without settings no mode matches, and the selection is kept.
  int mode = -1;
  if (_Settings)
    _Settings->GetFilterSelectionMode(mode);
  if (mode == startsAnew)
    SelectInAllMeshes(false);
  // Whether these points are shown depends on the filter as well as on the law.
  SetMaximumLoadPointShowMode();
}

void VEXKySetOfCPs::SelectInAllMeshes(bool all) {
  EachMesh([&](int position, VEXKyCPMesh&) {
    const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(position);
    if (!selection)
      return;
    // Emptied for both choices, so that the outcome doesn't depend on what was selected before.
    selection->Empty();
    if (all)
      selection->SetSelected(-1, -1, 1);
    SetSelectionOfMesh(position, selection);
  });
  ShowCountsOfAllMeshes();
}

/// What is linked must be free to move.
void VEXKySetOfCPs::ApplyGlobalMode() {
  // Also the way out when global mode has just been switched off: the links go and the
  // continuities stay as they are.
  if (FAILED(ComputeLinks(1)))
    return CleanLinks();
  EachMesh([this](int position, VEXKyCPMesh& mesh) {
    int levels[] = {VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel};
    mesh.GetContinuityValues(levels[0], levels[1], levels[2], levels[3]);
    bool isLinked = false;
    // If borders 0 and 2 are linked, these two become free while 1 and 3 keep the levels the mesh
    // gave. A mesh without a linked border isn't written to at all.
    for (const VEXKyCPMeshLinks* links : _links)
      for (int border = 0; border < 4; ++border)
        if (links->GetMeshIndex() == position && VEXKyIsBorderLinked(*links, border))
          levels[border] = VEXKyCPFreeLevel, isLinked = true;
    if (isLinked)
      mesh.SetContinuityValues(levels[0], levels[1], levels[2], levels[3], 0);
  });
}

void VEXKySetOfCPs::ApplyHarmonizationMode() {
  // While harmonizing is on, a change of its mode takes effect on the points at once.
  if (GetParameter(VEXKyCPHarmonizeId) == 1)
    RunOnce(VEXKyCPHarmonizationModeId);
  const bool on = GetParameter(VEXKyCPHarmonizationPlaneId) != 0;
  EachMesh([on, mode = GetParameter(VEXKyCPHarmonizationModeId)](int, VEXKyCPMesh& mesh) {
    mesh.SetHarmonizationPlaneMode(on, mode);
  });
}

void VEXKySetOfCPs::SetMaximumLoadPointShowMode() {
  // Needs a law from the linear one on and a filter that shows more than the points. A missing
  // filter gives -1, which doesn't hide them.
  const bool on =
      GetParameter(VEXKyCPDiffusionLawId) >= VEXKyCPLinearLaw && GetParameter(VEXKyCPFilterId, -1) != VEXKyPointsOnly;
  EachMesh([on](int, VEXKyCPMesh& mesh) { mesh.SetMaximumLoadPointShowMode(on); });
}

// Operations

void VEXKySetOfCPs::RunOnce(int operation) {
  // Begin and end enclose the operation as they would a drag. OneShotModificationCB does the work
  // for such a request, and TellOfStep comes after it because it tells of the meshes marked there.
  Tell(_beginNotification);
  const auto request =
      VEXVar<CPMeshOneShotModificationNotification>::Take(new CPMeshOneShotModificationNotification(operation));
  SendNotification(this, request);
  TellOfStep();
  Tell(_endNotification);
}

void VEXKySetOfCPs::OneShotModificationCB(VEXCommand*, VEXNotification* notification, void*) {
  const auto* request = dynamic_cast<CPMeshOneShotModificationNotification*>(notification);
  if (!request || !_operator)
    return;
  // An unknown operation fails for each mesh, and so leaves the grids and the marks as they were.
  const auto run = [&](int position, VEXMathGridOfPoints& result) {
    switch (request->GetOperation()) {
    case VEXKyCPSmoothId:
      return _operator->Smooth(position, result);
    case VEXKyCPSymmetryId:
      return _operator->ApplySymmetry(position, result);
    case VEXKyCPHarmonizeId:
    case VEXKyCPHarmonizationModeId:
      return _operator->Harmonize(position, result);
    default:
      return E_FAIL;
    }
  };
  // Taken before the loop overwrites the grids in the engine, since KeepJoined needs to know which
  // points met before.
  const VEXKyCPGrids before = GetGrids();
  EachMesh([&](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints source, result;
    _operator->GetGrid(position, source);
    // Patches can't be put into a copy of the feature: they are smoothed as it has them.
    if (request->GetOperation() == VEXKyCPSmoothId && !VEXKyCPNetData(_features[position]).Fits(source))
      VEXKyCPServices::DecodeSpecGrid(_features[position], source, 1, 1);
    // A mesh is marked as modified only if the operation succeeded and the borders let its result
    // be taken over.
    if (SUCCEEDED(run(position, result)) && SUCCEEDED(TakeResult(position, source, result)))
      AddModifiedMesh(position);
  });
  KeepJoined(before);
  ComputeLinks(1);
}

VEXKyCPGrids VEXKySetOfCPs::GetGrids() const {
  // A copy by position of what the engine holds now; the operator must exist.
  VEXKyCPGrids grids;
  EachMesh([&](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints grid;
    _operator->GetGrid(position, grid);
    grids.SetInPlace(position, grid);
  });
  return grids;
}

/// An operation works on each mesh alone. Where meshes are moved as one, it doesn't part them.
void VEXKySetOfCPs::KeepJoined(const VEXKyCPGrids& before) {
  if (!IsGlobal())
    return;
  // Starts as the separate results of the operation, and closing the joints then changes it in
  // place. The engine still holds the unjoined state, which is read again below for comparison.
  VEXKyCPGrids grids = GetGrids();
  VEXKyCloseJoints(grids, before, _links, VEXKyGetPartResolution());
  const VEXKyCPGrids parted = GetGrids();
  EachMesh([&](int position, VEXKyCPMesh&) {
    // Meshes whose points stayed within the resolution are neither written nor marked, so they
    // aren't told of as changed.
    if (IsSame(grids[position], parted[position]))
      return;
    _operator->SetGrid(position, grids[position]);
    UpdateGridOfMesh(position);
    AddModifiedMesh(position);
  });
}

/// As far as the borders let it; the next operation starts there.
HRESULT VEXKySetOfCPs::TakeResult(int position, const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result) {
  // The borders are applied to displacements, not to points: a point taken from (1, 0, 0) to (1,
  // 0, 2) has the way (0, 0, 2).
  VEXMathGridOfVectors ways(result.GetNbRows(), result.GetNbColumns());
  for (int i = 0; i < result.GetNbRows(); ++i)
    for (int j = 0; j < result.GetNbColumns(); ++j)
      if (VEXMathPoint before; source.GetPoint(i, j, before))
        ways(i, j) = result(i, j) - before;
  // Replaces the wanted points in the result by those the borders allow. If this fails, neither
  // engine nor mesh has been touched.
  const HRESULT held = _operator->ApplyVertexModification(position, ways, source, result);
  if (FAILED(held))
    return held;
  // Engine and mesh get the same points, and only then is the deviation measured and the display
  // refreshed.
  _operator->SetGrid(position, result);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  mesh->SetPosition(result);
  MeasureDeviation(position);
  mesh->ModifyFeedbackRep();
  return S_OK;
}

void VEXKySetOfCPs::ProjectOnCompass(int id) {
  constexpr VEXCompassState atRest = 0;
  // If the state can't be read it stays -1, which isn't at rest, and nothing is projected.
  VEXCompassState state = -1;
  GetCompassState(state);
  if (state != atRest || !_operator)
    return;
  VEXMathPlane plane;
  GetCompassPlane(plane);
  // The plane is brought into the coordinates of the part before it is used on the grids.
  plane = VEXKyPartPlacement::GetCurrent().ToPart(plane);
  const VEXKyCPGrids before = GetGrids();
  // Stays false if no mesh could be projected, so nobody is told of a step that didn't happen.
  bool isToBeTold = false;
  EachMesh([&](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints source, result, mirrored;
    _operator->GetGrid(position, source);
    if (FAILED(_operator->Project(position, id, plane, result)) || FAILED(TakeResult(position, source, result)))
      return;
    // The mirrored grid is only a trial and is thrown away; its success decides whether RunOnce
    // carries out the symmetry.
    const bool mirrors =
        GetParameter(VEXKyCPSymmetryId) == 1 && SUCCEEDED(_operator->ApplySymmetry(position, mirrored));
    isToBeTold = !mirrors;
    if (mirrors) {
      ComputeLinks(1);
      RunOnce(VEXKyCPSymmetryId); // tells the father itself
    } else {
      AddModifiedMesh(position);
    }
  });
  if (isToBeTold)
    KeepJoined(before);
  ComputeLinks(1);
  if (!isToBeTold)
    return;
  // The same frame of begin, step and end that RunOnce sends for its own operations.
  Tell(_beginNotification);
  TellOfStep();
  Tell(_endNotification);
}
