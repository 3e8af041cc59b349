// What people choose in the panel. It stands in the parameters already.

#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPDialogNotification.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCPSeams.h"
#include "VEXKyControlPointNotifications.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"

// Carries out what was chosen, reading the values from the parameters and handing them to the
// meshes, the operator or the last move. DialogModified sorts the requests: those that return at
// once leave the last move to their own method, while those that break end in ForgetLastMove.
// RunOnce sends out smoothing, symmetry and harmonizing, OneShotModificationCB works them out mesh
// by mesh, and TakeResult brings a result into operator and mesh. Meshes noted by AddChanged are
// what TellOfStep goes by, so they have to be noted before it is called.
void VEXKySetOfCPs::DialogModified(VEXCommand*, VEXNotification* notification, void*) {
  const auto* dialog = dynamic_cast<VEXKyCPDialogNotification*>(notification);
  switch (const int id = dialog ? dialog->GetDlgObjectName() : 0) {
  // Requests that leave the last move to be bent anew.
  case VEXKyCPDiffusionLawId:
    return ApplyLaw();
  case VEXKyCPCrossDiffusionLawId:
    return ApplyCrossLaw();
  case VEXKyCPInflexionsId:
    return _edited.Each([on = _edited.GetParameter(id) != 0](int, VEXKyCPMesh& mesh) { mesh.ShowInflexions(on); });
  case VEXKyCPDeviationId:
    if (_deltaAnalysis)
      _deltaAnalysis->SetVisibilityMode(_edited.GetParameter(id) == 1);
    return;
  case VEXKyCPHarmonizationPlaneId:
    return _edited.Each(
        [on = _edited.GetParameter(id) == 1](int, VEXKyCPMesh& mesh) { mesh.ShowHarmonizationPlanes(on); });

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

void VEXKySetOfCPs::ApplyLaw() {
  if (!VEXKyRWQLevelManager::GetKyCPPostLawAdj()) {
    if (!IsLawForNextMoveOnly() && _lastMove.CanBendAnew()) {
      // The order matters: the tension of the new law is taken before the move is replayed with
      // it, and the handle is placed once the points are where they belong.
      _lastMove.OfferTension();
      _lastMove.TakeTensionOfLaw();
      ReplayLastMove();
      _lastMove.PlaceTension();
    }
    SetMaximumLoadPointShowMode();
  }
  // Forgetting the move keeps the new law from being applied to what is already done; it first
  // acts on the next move.
  if (IsLawForNextMoveOnly())
    ForgetLastMove();
}

/// All that a hand does with it is one step for the father.
void VEXKySetOfCPs::TensionTaken(VEXCommand*, VEXNotification*, void*) {
  _lastMove.HoldTension(true);
  Tell(_beginNotification);
}

// Comes between TensionTaken and TensionLetGo, so the steps told by the replays lie within one
// begin and end.
void VEXKySetOfCPs::TensionUpdated(VEXCommand*, VEXNotification*, void*) {
  _lastMove.TakeTensionOfHandle();
  ReplayLastMove();
}

void VEXKySetOfCPs::TensionLetGo(VEXCommand*, VEXNotification*, void*) {
  _lastMove.HoldTension(false);
  Tell(_endNotification);
}

/// The father hears of it only where it makes a difference.
void VEXKySetOfCPs::ReplayLastMove() {
  if (_lastMove.CanBendAnew() && _lastMove.Make())
    TellOfStep();
}

bool VEXKySetOfCPs::IsLawForNextMoveOnly() const {
  // Without settings this stays 0, and a new law acts on the last move too.
  int isDelayed = 0;
  if (_Settings)
    _Settings->GetCPDelayLawApplicationMode(isDelayed);
  return isDelayed != 0;
}

void VEXKySetOfCPs::ApplyCrossLaw() {
  // With the link parameter at 1 a change of the cross law is treated like one of the main law,
  // tension included. Otherwise the last move is just replayed, or forgotten if laws are for the
  // next move only.
  const bool isMain = _edited.GetParameter(VEXKyCPLinkLawsId) == 1;
  if (isMain)
    ApplyLaw();
  else if (IsLawForNextMoveOnly())
    ForgetLastMove();
  else
    ReplayLastMove();
}

void VEXKySetOfCPs::ApplySupport() {
  const auto support = static_cast<VEXKyPTSupportType>(_edited.GetParameter(VEXKyCPSupportId));
  _edited.Each(
      [&](int position, VEXKyCPMesh& mesh) { mesh.SetManipulationSupport(support, _edited[position].feature); });
  // If the links can't be computed, none are kept, rather than those from before the change.
  if (FAILED(_edited.ComputeLinks(true)))
    _edited.CleanLinks();
  if (VEXKyRWQLevelManager::GetNQRR19SP6())
    UpdateSupportInfo();
}

void VEXKySetOfCPs::ApplyFilter() {
  constexpr int startsAnew = 1;
  _edited.Each(
      [filter = _edited.GetParameter(VEXKyCPFilterId)](int, VEXKyCPMesh& mesh) { mesh.SetManipulationFilter(filter); });
  // Differs from startsAnew, so without settings the selection is kept when the filter changes.
  int mode = -1;
  if (_Settings)
    _Settings->GetFilterSelectionMode(mode);
  if (mode == startsAnew)
    SelectInAllMeshes(false);
  // Needed here as well as after a change of law, since the display depends on both.
  SetMaximumLoadPointShowMode();
}

void VEXKySetOfCPs::SelectInAllMeshes(bool all) {
  _edited.Each([&](int position, VEXKyCPMesh&) {
    const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position);
    if (!selection)
      return;
    // Emptied in either case: "none" is then done, and "all" starts from a clean selection.
    selection->Empty();
    if (all)
      selection->SetSelected(-1, -1, 1);
    _edited.SetSelection(position, selection);
  });
  ShowCountsOfAllMeshes();
}

/// What is linked must be free to move.
void VEXKySetOfCPs::ApplyGlobalMode() {
  if (FAILED(_edited.ComputeLinks(true)))
    return _edited.CleanLinks();
  _edited.Each([this](int position, VEXKyCPMesh& mesh) {
    int levels[] = {VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel, VEXKyCPFreeLevel};
    mesh.GetContinuityValues(levels[0], levels[1], levels[2], levels[3]);
    bool isLinked = false;
    // Only linked borders are freed, the others keep the level just read. If border 2 alone is
    // linked, levels 0, 1 and 3 go back unchanged. A mesh without linked borders isn't touched.
    for (int border = 0; border < 4; ++border)
      if (_edited.IsBorderLinked(position, border))
        levels[border] = VEXKyCPFreeLevel, isLinked = true;
    if (isLinked)
      mesh.SetContinuityValues(levels[0], levels[1], levels[2], levels[3], 0);
  });
}

void VEXKySetOfCPs::ApplyHarmonizationMode() {
  // While harmonizing is switched on, a new mode is applied to the points at once. Otherwise only
  // the plane mode of the meshes changes.
  if (_edited.GetParameter(VEXKyCPHarmonizeId) == 1)
    RunOnce(VEXKyCPHarmonizationModeId);
  const bool on = _edited.GetParameter(VEXKyCPHarmonizationPlaneId) != 0;
  _edited.Each([on, mode = _edited.GetParameter(VEXKyCPHarmonizationModeId)](int, VEXKyCPMesh& mesh) {
    mesh.SetHarmonizationPlaneMode(on, mode);
  });
}

void VEXKySetOfCPs::SetMaximumLoadPointShowMode() {
  // The laws are compared by their order, so those before the linear one show no maximum load
  // point, and neither does the filter for points only.
  const bool on = _edited.GetParameter(VEXKyCPDiffusionLawId) >= VEXKyCPLinearLaw &&
                  _edited.GetParameter(VEXKyCPFilterId, -1) != VEXKyPointsOnly;
  _edited.Each([on](int, VEXKyCPMesh& mesh) { mesh.SetMaximumLoadPointShowMode(on); });
}

// Operations

void VEXKySetOfCPs::RunOnce(int operation) {
  Tell(_beginNotification);
  const auto request =
      VEXVar<CPMeshOneShotModificationNotification>::Take(new CPMeshOneShotModificationNotification(operation));
  SendNotification(this, request);
  TellOfStep();
  Tell(_endNotification);
}

void VEXKySetOfCPs::OneShotModificationCB(VEXCommand*, VEXNotification* notification, void*) {
  const auto* request = dynamic_cast<CPMeshOneShotModificationNotification*>(notification);
  if (!request || !_edited.GetOperator())
    return;
  const auto run = [&](int position, VEXMathGridOfPoints& result) {
    switch (request->GetOperation()) {
    case VEXKyCPSmoothId:
      return _edited.GetOperator()->Smooth(position, result);
    case VEXKyCPSymmetryId:
      return _edited.GetOperator()->ApplySymmetry(position, result);
    case VEXKyCPHarmonizeId:
    case VEXKyCPHarmonizationModeId:
      return _edited.GetOperator()->Harmonize(position, result);
    default:
      return E_FAIL;
    }
  };
  // Kept from before the first mesh is changed, because KeepJoined needs the former points to
  // close the joints.
  const VEXKyCPGrids before = _edited.GetGrids();
  _edited.Each([&](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints source, result;
    _edited.GetOperator()->GetGrid(position, source);
    // Patches can't be put into a copy of the feature: they are smoothed as it has them.
    if (request->GetOperation() == VEXKyCPSmoothId && !VEXKyCPNetData(_edited[position].feature).Fits(source))
      VEXKyCPServices::DecodeSpecGrid(_edited[position].feature, source, 1, 1);
    // A mesh whose operation fails, or whose result can't be taken, isn't noted as changed; the
    // others go on regardless.
    if (SUCCEEDED(run(position, result)) && SUCCEEDED(TakeResult(position, source, result)))
      _edited.AddChanged(position);
  });
  KeepJoined(before);
  _edited.ComputeLinks(true);
}

/// An operation works on each mesh alone. Where meshes are moved as one, it doesn't part them.
void VEXKySetOfCPs::KeepJoined(const VEXKyCPGrids& before) {
  if (!_edited.AreLinked())
    return;
  VEXKyCPGrids grids = _edited.GetGrids();
  VEXKyCloseJoints(grids, before, _edited.GetLinks(), VEXKyGetPartResolution());
  // Fetched a second time because VEXKyCloseJoints has worked on the copy in grids. Only meshes
  // where the two differ are written, shown and noted.
  const VEXKyCPGrids parted = _edited.GetGrids();
  _edited.Each([&](int position, VEXKyCPMesh&) {
    if (VEXKyIsSameGrid(grids[position], parted[position]))
      return;
    _edited.GetOperator()->SetGrid(position, grids[position]);
    _edited.Show(position);
    _edited.AddChanged(position);
  });
}

namespace {

/// The points of a curve on a surface stay there, as in a drag.
void PutOn(const VEXGeometry* surface, const VEXMathGridOfPoints& before, VEXMathGridOfPoints& moved) {
  // Only column 0 is walked, as the points of a curve form a single column. Points that didn't
  // move are left exactly as they were, and without a surface the loop ends at once. The target is
  // copied because the same grid element receives the answer.
  for (int i = 0; surface && i < moved.GetNbRows(); ++i)
    if (const VEXMathPoint to = moved(i, 0); to != before(i, 0))
      ComputePosition(surface, to, to, 0, 0, moved(i, 0));
}

} // namespace

/// As far as the borders and the surface below let it; the next operation starts there.
HRESULT VEXKySetOfCPs::TakeResult(int position, const VEXMathGridOfPoints& source, VEXMathGridOfPoints& result) {
  const double resolution = VEXKyGetPartResolution();
  VEXKyCloseSeams(result, source, resolution, VEXKyAllMovedLead);
  // The operator wants moves, not places: a point that goes from (0, 0, 2) to (0, 0, 5) gives the
  // way (0, 0, 3). Where the source has no such point, the way isn't set.
  VEXMathGridOfVectors ways(result.GetNbRows(), result.GetNbColumns());
  for (int i = 0; i < result.GetNbRows(); ++i)
    for (int j = 0; j < result.GetNbColumns(); ++j)
      if (VEXMathPoint before; source.GetPoint(i, j, before))
        ways(i, j) = result(i, j) - before;
  // A failure returns here, before operator or mesh has been given anything, so both keep their
  // former points.
  const HRESULT held = _edited.GetOperator()->ApplyVertexModification(position, ways, source, result);
  if (FAILED(held))
    return held;
  // The borders may have held one side of a seam back more than the other, so seams are closed
  // again, this time led by the side that moved least.
  VEXKyCloseSeams(result, source, resolution, VEXKyLeastMovedLeads);
  VEXGeometry* surface = nullptr;
  _edited.GetParameters()->GetGeometry(position, surface);
  PutOn(surface, source, result);
  // Comes after the points were put on the surface, so that operator and mesh hold the same final
  // grid.
  _edited.GetOperator()->SetGrid(position, result);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  mesh->SetPosition(result);
  MeasureDeviation(position);
  mesh->ModifyFeedbackRep();
  return S_OK;
}

void VEXKySetOfCPs::ProjectOnCompass(int id) {
  constexpr VEXCompassState atRest = 0;
  // Starts as a state that isn't at rest, so if the compass gives none, nothing is projected.
  VEXCompassState state = -1;
  GetCompassState(state);
  if (state != atRest || !_edited.GetOperator())
    return;
  VEXMathPlane plane;
  GetCompassPlane(plane);
  // Brings the plane of the compass into the coordinates of the part before it is used on the
  // points of the meshes.
  plane = VEXKyPartPlacement::GetCurrent().ToPart(plane);
  const VEXKyCPGrids before = _edited.GetGrids();
  bool isToBeTold = false;
  _edited.Each([&](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints source, result, mirrored;
    _edited.GetOperator()->GetGrid(position, source);
    if (FAILED(_edited.GetOperator()->Project(position, id, plane, result)) ||
        FAILED(TakeResult(position, source, result)))
      return;
    // The mirrored grid is only a trial of whether symmetry can be applied. It isn't used further,
    // since RunOnce works out the symmetry itself.
    const bool mirrors = _edited.GetParameter(VEXKyCPSymmetryId) == 1 &&
                         SUCCEEDED(_edited.GetOperator()->ApplySymmetry(position, mirrored));
    isToBeTold = !mirrors;
    if (mirrors) {
      _edited.ComputeLinks(true);
      RunOnce(VEXKyCPSymmetryId); // tells the father itself
    } else {
      _edited.AddChanged(position);
    }
  });
  if (isToBeTold)
    KeepJoined(before);
  _edited.ComputeLinks(true);
  if (!isToBeTold)
    return;
  Tell(_beginNotification);
  TellOfStep();
  Tell(_endNotification);
}
