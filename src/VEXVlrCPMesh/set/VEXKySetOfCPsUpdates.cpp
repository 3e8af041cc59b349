// Features that change: the father writes each step into them, others do as they like.

#include <utility>

#include "VEXKyCPResolution.h"
#include "VEXKyCPServices.h"
#include "VEXKySetOfCPs.h"
#include "VEXKyStillThere.h"
#include "VEXScopeExit.h"

/// Features whose bodies share a border are all told of when the father writes the first of them. The others still have
/// their old control points then, which is no reason to take these over. Those that are matched to it follow it at
/// once, and yet get what the step has made of them.
void VEXKySetOfCPs::TellOfStep() {
  const VEXScopeExit end([this, outer = std::exchange(_isTellingOfStep, true)] {
    _isTellingOfStep = outer;
    _edited.Each([this](int at, VEXKyCPMesh&) { _edited[at].step.reset(); });
  });
  const VEXRawCollint changed = _edited.GetChanged();
  if (changed.Size() > 1)
    for (const int position : changed)
      if (const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh) {
        auto& step = _edited[position].step.emplace();
        VEXKyCPServices::DecodeSpecGrid(_edited[position].feature, step.before, 1, 1);
        mesh->GetPosition(step.after);
      }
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
  if (auto& step = _edited[position].step; step && !step->isWritten) {
    if (VEXKyIsSameGrid(grid, step->before))
      return S_OK;
    step->isWritten = true; // a match may bring the former points back now
  }
  if (IsMeshOutdated(position)) {
    areOther = true;
    SetUpMesh(feature, position, grid);
    ForgetLastMove();
    return S_OK;
  }
  mesh->GetPosition(own);
  areOther = !VEXKyIsSameGrid(grid, own);
  if (!areOther) { // the father has written what it read here
    if (_edited.GetParameter(VEXKyCPInflexionsId))
      mesh->ShowInflexions(1);
    return S_OK;
  }
  mesh->SetPosition(grid);
  _edited.GetOperator()->SetGrid(position, grid);
  const bool isMoved = _edited[position].isTaken || _edited.AreLinked();
  if (isMoved && (grid.GetNbRows() != own.GetNbRows() || grid.GetNbColumns() != own.GetNbColumns()))
    ForgetLastMove(); // the points it began with are no more
  if (!_lastMove.IsDragged())
    _edited.ComputeLinks(true);
  return S_OK;
}

void VEXKySetOfCPs::ForgetLastMove() {
  _lastMove.Forget();
  if (_lastMove.IsDragged())
    _edited.ComputeLinks(true); // for the rest of the drag, which starts here
}

HRESULT VEXKySetOfCPs::UpdateSpecBezierModification(const VEXISpecObject_var& feature) {
  bool areOther = false;
  return TakeControlPointsOf(feature, areOther);
}

/// One that was deleted is edited again when undo brings it back.
void VEXKySetOfCPs::ComeOrGo(const VEXISpecObject_var& feature, bool isThere) {
  if (!isThere)
    _ownDisplay.GiveBack(feature);
  VEXListValVEXISpecObject_var present;
  for (const VEXISpecObject_var& one : _selected)
    if (one == feature ? isThere : _edited.Locate(one) > 0)
      present.Append(one);
  Edit(present);
}

void VEXKySetOfCPs::ManageSpecModification(const VEXISpecObject_var& feature, int what) {
  constexpr int modified = 1, undoneOrRedone = 2, removed = 4;
  const bool isThere = what != removed && VEXKyIsFeatureStillThere(feature);
  if (const bool isEdited = _edited.Locate(feature); isEdited != isThere) {
    if (what != modified)
      ComeOrGo(feature, isThere);
    return;
  }
  bool areOther = false;
  TakeControlPointsOf(feature, areOther);
  if (areOther && !_isTellingOfStep)
    ForgetLastMove();
  const int position = _edited.Locate(feature);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  RefreshMinMaxContinuities(feature, position); // its tags have taken those of the new geometry
  if (!mesh || what != undoneOrRedone)
    return;
  if (VEXMathGridOfPoints unwritten; mesh->TakeFormerNet(unwritten)) {
    mesh->SetPosition(unwritten);
    _edited.GetOperator()->SetGrid(position, unwritten);
    _edited.ComputeLinks(true);
  }
  MeasureDeviation(position);
  ForgetLastMove();
  mesh->ModifyFeedbackRep();
  VEXMathGridOfPoints grid;
  mesh->GetPosition(grid);
  mesh->RefreshPTPosition(grid);
}
