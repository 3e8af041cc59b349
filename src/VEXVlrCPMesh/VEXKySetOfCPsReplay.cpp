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
  _edited.Each([this](int position, VEXKyCPMesh& mesh) { mesh.GetPosition(_edited[position].atBeginOfMove); });
  _isRemembered = true;
  _accumulatedMove = VEXMathVector();
  _hasMoved = false;
}

void VEXKySetOfCPs::ForgetLastMove() {
  _accumulatedMove = VEXMathVector();
  _isRemembered = false;
  _hasMoved = false;
  EndTensionManipulator();
}

void VEXKySetOfCPs::ReplayLastMove() {
  if (!_edited.GetOperator() || !CanReplay())
    return;
  _edited.GetOperator()->SetMoveVector(_accumulatedMove);
  _edited.Each([this](int position, VEXKyCPMesh&) {
    VEXMathGridOfPoints grid = _edited[position].atBeginOfMove;
    MoveBezierNeighbours(grid, position, _accumulatedMove);
    _edited.GetOperator()->SetGrid(position, grid);
  });
  _edited.GetParameters()->SetSnapMode(_snapMode);
  _edited.GetOperator()->Run();
  _edited.GetParameters()->SetSnapMode(0);
  _edited.Each([this](int position, VEXKyCPMesh& mesh) {
    VEXMathGridOfPoints shown, bent;
    mesh.GetPosition(shown);
    _edited.Show(position);
    mesh.GetPosition(bent);
    if (!IsSame(shown, bent)) // something else may have been told as changed since the move
      _edited.AddChanged(position);
  });
  TellOfStep();
}

// Law and tension

int VEXKySetOfCPs::GetLawUnderHand() const {
  const bool areLinked = _edited.GetParameter(VEXKyCPLinkLawsId) == 1;
  return _edited.GetParameter(areLinked ? VEXKyCPCrossDiffusionLawId : VEXKyCPDiffusionLawId, VEXKyCPNoLaw);
}

void VEXKySetOfCPs::ApplyTensionOfLaw() {
  if (_edited.GetOperator())
    _edited.GetOperator()->SetTension(GetTension(GetLawUnderHand()));
}

void VEXKySetOfCPs::TensionUpdated(VEXCommand*, VEXNotification*, void*) {
  if (!_tension || !_edited.GetOperator())
    return;
  _edited.GetOperator()->SetTension(_tension->GetTension());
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
  const VEXVar<VEXKyCPMesh> mesh = _edited[_edited.GetChanged()[1]].mesh;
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
  const VEXScopeExit end([this] { _edited.Each([this](int at, VEXKyCPMesh&) { _edited[at].beforeWriting.reset(); }); });
  const VEXRawCollint changed = _edited.GetChanged();
  if (changed.Size() > 1)
    for (const int position : changed)
      if (VEXMathGridOfPoints grid; SUCCEEDED(VEXKyCPServices::DecodeSpecGrid(_edited[position].feature, grid, 1, 1)))
        _edited[position].beforeWriting = grid;
  Tell(_modifyNotification);
}

// Features that change otherwise

HRESULT VEXKySetOfCPs::TakeControlPointsOf(const VEXISpecObject_var& feature, bool& areOther) {
  const int position = _edited.Locate(feature);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  VEXMathGridOfPoints grid, own;
  if (!mesh || !_edited.GetOperator())
    return E_FAIL;
  const HRESULT result = VEXKyCPServices::DecodeSpecGrid(feature, grid, 1, 1);
  if (FAILED(result) || (grid.GetNbRows() < 2 && grid.GetNbColumns() < 2))
    return FAILED(result) ? result : E_FAIL;
  if (const auto& former = _edited[position].beforeWriting; former && IsSame(grid, *former))
    return S_OK;
  if (IsMeshOutdated(position)) {
    areOther = true;
    SetUpMesh(feature, position, grid);
    return S_OK;
  }
  mesh->GetPosition(own);
  areOther = !IsSame(grid, own);
  if (!areOther) { // the father has written what it read here
    if (_edited.GetParameter(VEXKyCPInflexionsId))
      mesh->ShowInflexions(1);
    return S_OK;
  }
  mesh->SetPosition(grid);
  _edited.GetOperator()->SetGrid(position, grid);
  _edited.ComputeLinks(true);
  return S_OK;
}

HRESULT VEXKySetOfCPs::UpdateSpecBezierModification(const VEXISpecObject_var& feature) {
  bool areOther = false;
  return TakeControlPointsOf(feature, areOther);
}

void VEXKySetOfCPs::ManageSpecModification(const VEXISpecObject_var& feature, int what) {
  constexpr int undoneOrRedone = 2, removed = 4;
  if (what == removed) {
    VEXListValVEXISpecObject_var others = _edited.GetFeatures();
    others.RemoveValue(feature);
    SetSelection(others);
    return;
  }
  bool areOther = false;
  TakeControlPointsOf(feature, areOther);
  if (areOther)
    ForgetLastMove();
  const int position = _edited.Locate(feature);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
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
