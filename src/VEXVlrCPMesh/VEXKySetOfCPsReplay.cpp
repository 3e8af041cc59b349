// The last move is remembered from its beginning, so that another law or tension can bend it anew; until something else
// has changed the control points.

#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCPServices.h"
#include "VEXKyEndComponent.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"
#include "VEXScopeExit.h"

namespace {

/// With which each law begins, from the linear one on.
constexpr double tensions[] = {0.5, 0.3, 0.7, 0.7};
constexpr bool HasTension(int law) { return law >= VEXKyCPLinearLaw && law <= VEXKyCPBellLaw; }
/// A law without a tension leaves the law across alone with the even one.
constexpr double GetTension(int law) { return tensions[HasTension(law) ? law - VEXKyCPLinearLaw : 0]; }

} // namespace

bool VEXKySetOfCPs::IsSame(const VEXMathGridOfPoints& a, const VEXMathGridOfPoints& b) {
  if (a.GetNbRows() != b.GetNbRows() || a.GetNbColumns() != b.GetNbColumns())
    return false;
  const double resolution = VEXKyGetPartResolution();
  return std::equal(a.GetPointArray(), a.GetPointArray() + a.GetNbRows() * a.GetNbColumns(), b.GetPointArray(),
                    [resolution](const VEXMathPoint& one, const VEXMathPoint& other) {
                      return one.SquareDistanceTo(other) <= resolution * resolution;
                    });
}

void VEXKySetOfCPs::StartLastMove() {
  _savedGrids.assign(static_cast<std::size_t>(_meshes.Size()), {});
  EachMesh([this](int position, VEXKyCPMesh& mesh) { mesh.GetPosition(_savedGrids[position - 1]); });
  _accumulatedMove = VEXMathVector();
  _hasMoved = false;
}

void VEXKySetOfCPs::ForgetLastMove() {
  _accumulatedMove = VEXMathVector();
  _savedGrids.clear();
  _hasMoved = false;
  EndTensionManipulator();
}

void VEXKySetOfCPs::ReplayLastMove() {
  if (!_operator || !CanReplay())
    return;
  _operator->SetMoveVector(_accumulatedMove);
  for (int position = 1; position <= static_cast<int>(_savedGrids.size()); ++position) {
    VEXMathGridOfPoints grid = _savedGrids[position - 1];
    MoveBezierNeighbours(grid, position, _accumulatedMove);
    _operator->SetGrid(position, grid);
  }
  _parameters->SetSnapMode(_snapMode);
  _operator->Run();
  _parameters->SetSnapMode(0);
  EachMesh([this](int position, VEXKyCPMesh& mesh) {
    VEXMathGridOfPoints shown, bent;
    mesh.GetPosition(shown);
    UpdateGridOfMesh(position);
    mesh.GetPosition(bent);
    if (!IsSame(shown, bent)) // something else may have been told as changed since the move
      AddModifiedMesh(position);
  });
  TellOfStep();
}

// Law and tension

int VEXKySetOfCPs::GetLawUnderHand() const {
  const bool areLinked = GetParameter(VEXKyCPLinkLawsId) == 1;
  return GetParameter(areLinked ? VEXKyCPCrossDiffusionLawId : VEXKyCPDiffusionLawId, VEXKyCPNoLaw);
}

void VEXKySetOfCPs::ApplyTensionOfLaw() {
  if (_operator)
    _operator->SetTension(GetTension(GetLawUnderHand()));
}

void VEXKySetOfCPs::TensionUpdated(VEXCommand*, VEXNotification*, void*) {
  if (!_tension || !_operator)
    return;
  _operator->SetTension(_tension->GetTension());
  ReplayLastMove();
}

/// After a drag of several points, and where a law with a tension is chosen later.
void VEXKySetOfCPs::OfferTension() {
  const int law = GetLawUnderHand();
  if (!HasTension(law) || !IsEnabled())
    return EndTensionManipulator();
  if (!_tension) {
    constexpr int tensionAlone = VEXKyTgMgtTension, colour = 246;
    constexpr float size = 40;
    _tension = VEXVar<VEXKyTangencyManagement>(new VEXKyTangencyManagement(
        this, "VEXKyCmdCPTension", tensionAlone, VEXMathO, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0), 45,
        GetTension(law), 0, 0, nullptr, nullptr, nullptr, nullptr, size, colour));
    AddAnalyseNotificationCB(_tension, _tension->GetTensionManipNotif(), &VEXKySetOfCPs::TensionUpdated);
  }
  PlaceTension();
}

void VEXKySetOfCPs::PlaceTension() {
  const VEXVar<VEXKyCPMesh> mesh = _meshes[_modifiedMeshes[1]];
  if (!mesh || !_tension)
    return;
  const Move move(*mesh);
  VEXMathPoint place;
  if (SUCCEEDED(mesh->GetPosition(move.row < 0 ? 1 : move.row, move.column < 0 ? 1 : move.column, place)))
    _tension->SetPosition(place);
}

void VEXKySetOfCPs::EndTensionManipulator() { VEXKyEndComponent(_tension); }

void VEXKySetOfCPs::ApplyLaw() {
  if (!VEXKyRWQLevelManager::GetKyCPPostLawAdj()) {
    if (!IsLawForNextMoveOnly() && CanReplay()) {
      OfferTension();
      if (_tension)
        _tension->SetTension(GetTension(GetLawUnderHand()), 0);
      ApplyTensionOfLaw();
      ReplayLastMove();
      PlaceTension();
    }
    SetMaximumLoadPointShowMode();
  }
  if (IsLawForNextMoveOnly())
    ForgetLastMove();
}

bool VEXKySetOfCPs::IsLawForNextMoveOnly() const {
  int isDelayed = 0;
  if (_Settings)
    _Settings->GetCPDelayLawApplicationMode(isDelayed);
  return isDelayed != 0;
}

/// Features whose bodies share a border are all told of when the father writes the first of them. The others still have
/// their old control points then, which is no reason to take these over.
void VEXKySetOfCPs::TellOfStep() {
  const VEXScopeExit end([this] { _toBeWritten.clear(); });
  if (_modifiedMeshes.Size() > 1)
    for (const int position : _modifiedMeshes)
      if (VEXMathGridOfPoints grid; SUCCEEDED(VEXKyCPServices::DecodeSpecGrid(_features[position], grid, 1, 1)))
        _toBeWritten.emplace_back(_features[position], grid);
  Tell(_modifyNotification);
}

// Features that change otherwise

HRESULT VEXKySetOfCPs::TakeControlPointsOf(const VEXISpecObject_var& feature, bool& areOther) {
  const int position = _features.Locate(feature);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  VEXMathGridOfPoints grid, own;
  if (!mesh || !_operator)
    return E_FAIL;
  const HRESULT result = VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 1);
  if (FAILED(result) || (grid.GetNbRows() < 2 && grid.GetNbColumns() < 2))
    return FAILED(result) ? result : E_FAIL;
  for (const auto& [awaiting, former] : _toBeWritten)
    if (awaiting == feature && IsSame(grid, former))
      return S_OK;
  if (IsMeshOutdated(position)) {
    areOther = true;
    SetUpMesh(feature, position, grid);
    return S_OK;
  }
  mesh->GetPosition(own);
  areOther = !IsSame(grid, own);
  if (!areOther) { // the father has written what it read here
    if (GetParameter(VEXKyCPInflexionsId))
      mesh->ShowInflexions(1);
    return S_OK;
  }
  mesh->SetPosition(grid);
  _operator->SetGrid(position, grid);
  ComputeLinks(1);
  return S_OK;
}

HRESULT VEXKySetOfCPs::UpdateSpecBezierModification(const VEXISpecObject_var& feature) {
  bool areOther = false;
  return TakeControlPointsOf(feature, areOther);
}

void VEXKySetOfCPs::ManageSpecModification(const VEXISpecObject_var& feature, int what) {
  constexpr int undoneOrRedone = 2, removed = 4;
  if (what == removed) {
    VEXListValVEXISpecObject_var others = _features;
    others.RemoveValue(feature);
    SetSelection(others);
    return;
  }
  bool areOther = false;
  TakeControlPointsOf(feature, areOther);
  if (areOther)
    ForgetLastMove();
  const int position = _features.Locate(feature);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  RefreshMinMaxContinuities(feature, position); // its tags have taken those of the new geometry
  if (!mesh || what != undoneOrRedone)
    return;
  MeasureDeviation(position);
  ForgetLastMove();
  mesh->ModifyFeedbackRep();
  VEXMathGridOfPoints grid;
  mesh->GetPosition(grid);
  mesh->RefreshPTPosition(grid);
}
