// A control point, a row or a column under the hand: each step goes through the engine and back into the meshes.

#include <algorithm>

#include "VEXIKyPointOnCurve.h"
#include "VEXKyCPDeltaAnalysis.h"
#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyGeometryReading.h"
#include "VEXKyManipulationFunctions.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"
#include "VEXQMSDumpControlPoints.h"

namespace {

void Dump(const VEXKyCPMesh& mesh, int position, const char* moment) {
  if (!VEXQMSDumpControlPoints::IsDumpOn())
    return;
  VEXMathGridOfPoints grid;
  mesh.GetPosition(grid);
  VEXQMSDumpControlPoints dump;
  dump.SetControlPoints(position, grid, moment);
  dump.Dump();
}

bool IsBezierManipulation(VEXKyGlobalUserSettings* settings) {
  int mode = 0;
  if (VEXKyRWQLevelManager::GetCPManipulationBezier() && settings)
    settings->GetBezierManipulationMode(mode);
  return mode == 1;
}

} // namespace

VEXKySetOfCPs::Move::Move(const VEXKyCPMesh& mesh) {
  mesh.GetMove(row, column, way);
  mesh.GetManipulatedLineKind(lineKind);
  mesh.GetReferenceIndices(referenceRow, referenceColumn);
}

// The drag begins

void VEXKySetOfCPs::MeshBeginModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  if (!mesh)
    return;
  Dump(*mesh, position, "BeginManip");
  StoreElementDirections();
  if (_deltaAnalysis) {
    _deltaAnalysis->SetHighQuality(0);
    _deltaAnalysis->SetVisibilityMode(_edited.GetParameter(VEXKyCPDeviationId) == 1);
  }
  ShowCountsOfMesh(position);
  if (_edited.AreLinked())
    _edited.SetClearOtherSelections(mesh->SelectionUpdated());
  _lastMove.Begin(position, IsBezierManipulation(_Settings));
  Tell(_beginNotification);
}

/// Where points move along the element, the engine needs its directions at all of them.
void VEXKySetOfCPs::StoreElementDirections() {
  const int support = _edited.GetParameter(VEXKyCPSupportId);
  if (support != VEXKyElementNormal && support != VEXKyElementTangent)
    return;
  _edited.GetParameters()->RemoveDirectionGrids();
  _edited.Each([&](int position, VEXKyCPMesh& mesh) {
    VEXMathGridOfPoints grid;
    mesh.GetPosition(grid);
    VEXMathGridOfVectors ways[] = {{grid.GetNbRows(), grid.GetNbColumns()}, {grid.GetNbRows(), grid.GetNbColumns()}};
    const VEXKyGeometryReading reading(_edited[position].feature, true);
    bool hasSecond = false;
    for (int i = 0; reading.geometry && i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j) {
        VEXMathVector found[4];
        short count = 0;
        if (FAILED(
                GetElementDirections(reading.geometry, i, j, static_cast<VEXKyPTSupportType>(support), found, count)))
          continue;
        ways[0](i, j) = found[0];
        if (count == 4)
          ways[1](i, j) = found[2], hasSecond = support == VEXKyElementTangent;
      }
    _edited.GetParameters()->SetDirectionGrids(position, &ways[0], hasSecond ? &ways[1] : nullptr);
  });
}

// A step

void VEXKySetOfCPs::MeshModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  if (!mesh || !_edited.GetOperator())
    return;
  _edited.SetChanged(position);
  if (mesh->IsPuttingLine())
    return TakePutLine(position);
  const Move move(*mesh);
  unsigned char snapMode = 0;
  mesh->GetSnapMode(snapMode);
  const bool isAtOnce = !_lastMove.IsDragged(); // a point that snaps
  if (isAtOnce)
    _lastMove.Begin(position, IsBezierManipulation(_Settings));
  _lastMove.Add(move.way, snapMode);
  ShowHarmonizationPlanesAt(*mesh, move);
  PrepareEngine(position, move);
  if (TellEngineOfMove(position, move))
    _lastMove.Make();
  if (isAtOnce)
    EndDrag();
  mesh->SetSnapMode(0);
  TellOfStep();
}

/// A row goes onto its targets, as far as its borders let it. No other law could repeat that.
void VEXKySetOfCPs::TakePutLine(int position) {
  ForgetLastMove();
  const VEXKyCPGrids before = _edited.GetGrids();
  VEXKyCPGrids put = before;
  _edited[position].mesh->GetPosition(put[position]);
  if (_edited.AreLinked())
    VEXKyCloseJoints(put, before, _edited.GetLinks(), VEXKyGetPartResolution(), VEXKyMostMovedLeads);
  _edited.Each([&](int mesh, VEXKyCPMesh&) {
    if (VEXKyIsSameGrid(put[mesh], before[mesh]))
      return;
    _edited.AddChanged(mesh);
    if (FAILED(TakeResult(mesh, before[mesh], put[mesh])))
      _edited.Show(mesh);
  });
  KeepJoined(before);
  _edited.ComputeLinks(true);
  TellOfStep();
}

void VEXKySetOfCPs::ShowHarmonizationPlanesAt(VEXKyCPMesh& mesh, const Move& move) {
  mesh.SetHarmonizationPlaneIndices(_edited.GetParameter(VEXKyCPHarmonizationPlaneId) != 0, move.row, move.column,
                                    move.referenceRow, move.referenceColumn);
}

void VEXKySetOfCPs::PrepareEngine(int position, const Move& move) {
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  VEXMathVector direction;
  short index = -1;
  const bool isLed = mesh->GetLeadingDirection(_edited[position].atBeginOfMove, direction, index);
  _edited.GetParameters()->SetManipulationDirection(isLed ? &direction : nullptr, isLed ? index : -1);
  TellEngineOfSelection(position, move);
}

void VEXKySetOfCPs::TellEngineOfSelection(int position, const Move& move) {
  _edited.GetParameters()->SetReferenceIndices(move.referenceRow, move.referenceColumn);
  if (const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position))
    _edited.GetParameters()->SetSelection(position, selection);
}

bool VEXKySetOfCPs::TellEngineOfMove(int position, const Move& move) {
  if (_edited.AreLinked() && _edited.Size() >= 2) {
    SetMoveWithLinks(position, move);
    _edited.SetClearOtherSelections(0);
    return true;
  }
  if (IsHeldByCurve(position))
    return false;
  _edited.GetOperator()->SetMove(position, move.row, move.column, move.lineKind, move.way);
  return true;
}

void VEXKySetOfCPs::SetMoveWithLinks(int position, const Move& move) {
  VEXRawCollint chain, lines;
  _edited.SetManipulatedPoint(position, move.row, move.column);
  _edited.SelectLinked(position, chain, lines);
  _edited.GetOperator()->SetMoveWithLinks(position, move.row, move.column, move.lineKind, move.way, _edited.GetLinks(),
                                          chain, lines);
}

/// A curve through points follows these. The last one selected counts: it may lie on another curve.
bool VEXKySetOfCPs::IsHeldByCurve(int position) const {
  const VEXIKy3DCurve_var curve = _edited[position].feature;
  const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position);
  bool isHeld = false;
  VEXRawCollint rows, columns;
  if (curve && selection)
    selection->GetSelection(rows, columns);
  for (const int row : rows)
    if (const VEXBaseUnknown_var point = curve->GetPoint(row + 1)) {
      const VEXIKyPointOnCurve_var onCurve = point;
      isHeld = onCurve && onCurve->GetSupport();
    }
  return isHeld;
}

HRESULT VEXKySetOfCPs::UpdateSelectionWithGlobalOption(int position, VEXRawCollint& chain, VEXRawCollint& lines) {
  return _edited.SelectLinked(position, chain, lines);
}

HRESULT VEXKySetOfCPs::UpdateGridOfMesh(int position) { return _edited.Show(position); }

// The drag ends

/// Until now the links were those of its beginning, as the control points that go through the engine.
void VEXKySetOfCPs::EndDrag() {
  if (_lastMove.IsDragged())
    _edited.ComputeLinks(true);
  _lastMove.End();
}

void VEXKySetOfCPs::MeshEndModified(VEXCommand*, VEXNotification* end, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  EndDrag();
  if (_deltaAnalysis) {
    _deltaAnalysis->SetHighQuality(1);
    _deltaAnalysis->ForceUpdate(position, _edited.GetParameter(VEXKyCPDeviationId) == 1);
  }
  if (mesh) {
    Dump(*mesh, position, "EndManip");
    if (_edited.CountPoints(position).second > 1 && _lastMove.CanBendAnew())
      _lastMove.OfferTension();
    else
      _lastMove.EndTension();
  }
  Tell(end);
}

// Another selection

void VEXKySetOfCPs::MeshSelectionModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _edited[position].mesh;
  if (!mesh || !_edited.GetOperator())
    return;
  _edited.SetChanged(position);
  const Move move(*mesh);
  ShowHarmonizationPlanesAt(*mesh, move);
  TellEngineOfSelection(position, move);
  if (_edited.AreLinked()) {
    _edited.SetClearOtherSelections(1);
    SetMoveWithLinks(position, move);
  } else {
    _edited.GetOperator()->SetMove(position, move.row, move.column, move.lineKind, move.way);
  }
  ShowCountsOfMesh(position);
  ForgetLastMove();
}

void VEXKySetOfCPs::ResetDeltaReference(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXISpecObject_var feature = _edited[position].feature;
  if (!_deltaAnalysis || !feature)
    return;
  _deltaAnalysis->SetReference(position, feature);
  _deltaAnalysis->SetHighQuality(1);
  _deltaAnalysis->ForceUpdate(position, 1);
}
