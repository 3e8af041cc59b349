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

// The switch is asked first, so that without dumping the grid is not even copied.
void Dump(const VEXKyCPMesh& mesh, int position, const char* moment) {
  if (!VEXQMSDumpControlPoints::IsDumpOn())
    return;
  VEXMathGridOfPoints grid;
  mesh.GetPosition(grid);
  VEXQMSDumpControlPoints dump;
  dump.SetControlPoints(position, grid, moment);
  dump.Dump();
}

// Needs both the general switch and the user's mode 1. Without settings mode stays 0 and the
// answer is no.
bool IsBezierManipulation(VEXKyGlobalUserSettings* settings) {
  int mode = 0;
  if (VEXKyRWQLevelManager::GetCPManipulationBezier() && settings)
    settings->GetBezierManipulationMode(mode);
  return mode == 1;
}

// Compares lists in order: the same points selected in another order count as a change.
struct Places { // that are selected
  VEXRawCollint rows, columns;
  friend bool operator==(const Places& a, const Places& b) {
    return std::ranges::equal(a.rows, b.rows) && std::ranges::equal(a.columns, b.columns);
  }
};

} // namespace

// Reads the state of the manipulation once, so that all parts of a step work with the same row,
// column and way.
VEXKySetOfCPs::Move::Move(const VEXKyCPMesh& mesh) {
  mesh.GetMove(row, column, way);
  mesh.GetManipulatedLineKind(lineKind);
  mesh.GetReferenceIndices(referenceRow, referenceColumn);
}

// It begins

void VEXKySetOfCPs::MeshBeginModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  if (!mesh)
    return;
  Dump(*mesh, position, "BeginManip");
  // Done before the first step, as the engine needs the directions when it runs.
  StoreElementDirections();
  if (_deltaAnalysis) {
    // Coarse while dragging; MeshEndModified sets the high quality again.
    _deltaAnalysis->SetHighQuality(0);
    _deltaAnalysis->SetVisibilityMode(GetParameter(VEXKyCPDeviationId) == 1);
  }
  // Left empty outside Bezier manipulation, which makes MoveBezierNeighbours return at once during
  // the steps.
  _bezierFeature = IsBezierManipulation(_Settings) ? _features[position] : VEXISpecObject_var();
  ShowCountsOfMesh(position);
  // Decides whether the first step may empty the selections of other meshes. MoveLinkedMeshes sets
  // it to 0 after each run, so later steps of the drag keep them.
  if (IsGlobal())
    _global->SetClearOtherSelections(mesh->SelectionUpdated());
  if (!VEXKyRWQLevelManager::GetKyCPPostLawAdj()) {
    StartLastMove();
    if (!_tension)
      ApplyTensionOfLaw();
  }
  // From here MeshModified adds its steps to the move just started instead of starting a new one.
  _isDragging = true;
  Tell(_beginNotification);
}

/// Where points move along the element, the engine needs its directions at all of them.
void VEXKySetOfCPs::StoreElementDirections() {
  const int support = GetParameter(VEXKyCPSupportId);
  if (support != VEXKyElementNormal && support != VEXKyElementTangent)
    return;
  _parameters->RemoveDirectionGrids();
  EachMesh([&](int position, VEXKyCPMesh& mesh) {
    VEXMathGridOfPoints grid;
    mesh.GetPosition(grid);
    // One vector for each control point and direction. A point whose directions cannot be found
    // keeps the vector the grid was created with.
    VEXMathGridOfVectors ways[] = {{grid.GetNbRows(), grid.GetNbColumns()}, {grid.GetNbRows(), grid.GetNbColumns()}};
    const VEXKyGeometryReading reading(_features[position], true);
    bool hasSecond = false;
    for (int i = 0; reading.geometry && i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j) {
        VEXMathVector found[4];
        short count = 0;
        if (FAILED(
                GetElementDirections(reading.geometry, i, j, static_cast<VEXKyPTSupportType>(support), found, count)))
          continue;
        ways[0](i, j) = found[0];
        // Four vectors found means that the third is the second direction. It is handed on only
        // for the tangent support; for the normal one hasSecond stays false and the engine gets a
        // null pointer.
        if (count == 4)
          ways[1](i, j) = found[2], hasSecond = support == VEXKyElementTangent;
      }
    _parameters->SetDirectionGrids(position, &ways[0], hasSecond ? &ways[1] : nullptr);
  });
}

// A step

void VEXKySetOfCPs::MeshModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  if (!mesh || !_operator)
    return;
  _modifiedMeshes.RemoveAll();
  _modifiedMeshes.Append(position);
  // Putting a line onto targets is no translation, so it bypasses the engine's move and the
  // recorded one.
  if (mesh->IsPuttingLine())
    return TakePutLine(position);
  const Move move(*mesh);
  if (!VEXKyRWQLevelManager::GetKyCPPostLawAdj()) {
    if (!_isDragging) // a point that snaps does so at once
      StartLastMove();
    // Sums the steps of the drag: (1,0,0) followed by (0,2,0) leaves (1,2,0) as the whole move.
    _accumulatedMove = _accumulatedMove + move.way;
  }
  ShowHarmonizationPlanesAt(*mesh, move);
  PrepareEngine(position, move);

  VEXMathGridOfPoints grid;
  mesh->GetPosition(grid);
  // The neighbours move before the engine gets the grid, so that its run starts from points that
  // already went along.
  MoveBezierNeighbours(grid, position, move.way);
  _operator->SetGrid(position, grid);
  mesh->GetSnapMode(_snapMode);
  _parameters->SetSnapMode(_snapMode);
  // With a single mesh there is nothing to link to, so even the global option takes the plain way.
  if (IsGlobal() && _meshes.Size() >= 2)
    MoveLinkedMeshes(position, move);
  else
    MoveMesh(position, move);
  // Only after the meshes have their new points, as the links depend on where borders meet.
  ComputeLinks(1);
  // A snap holds for one step: the engine's mode is reset after its run, the mesh's here.
  mesh->SetSnapMode(0);
  TellOfStep();
}

/// A row goes onto its targets, as far as its borders let it. No other law could repeat that.
void VEXKySetOfCPs::TakePutLine(int position) {
  ForgetLastMove();
  const VEXKyCPGrids before = GetGrids();
  // A copy in which only the dragged mesh differs at first. Closing the joints may then change its
  // neighbours too.
  VEXKyCPGrids put = before;
  _meshes[position]->GetPosition(put[position]);
  if (IsGlobal())
    VEXKyCloseJoints(put, before, _links, VEXKyGetPartResolution(), VEXKyMostMovedLeads);
  EachMesh([&](int mesh, VEXKyCPMesh&) {
    // Meshes that the closing left alone are neither marked as modified nor written.
    if (IsSame(put[mesh], before[mesh]))
      return;
    AddModifiedMesh(mesh);
    // A result that is refused is undone on screen by giving the mesh the grid the engine holds.
    if (FAILED(TakeResult(mesh, before[mesh], put[mesh])))
      UpdateGridOfMesh(mesh);
  });
  KeepJoined(before);
  ComputeLinks(1);
  TellOfStep();
}

void VEXKySetOfCPs::ShowHarmonizationPlanesAt(VEXKyCPMesh& mesh, const Move& move) {
  mesh.SetHarmonizationPlaneIndices(GetParameter(VEXKyCPHarmonizationPlaneId) != 0, move.row, move.column,
                                    move.referenceRow, move.referenceColumn);
}

void VEXKySetOfCPs::PrepareEngine(int position, const Move& move) {
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  VEXMathVector direction;
  short index = -1;
  if (SUCCEEDED(mesh->GetManipulatedDirection(direction))) {
    mesh->GetManipulatedDirection(index);
    _parameters->SetManipulationDirection(&direction, index);
  } else {
    // Cleared explicitly, or the direction of an earlier step would still steer this one.
    _parameters->SetManipulationDirection(nullptr, -1);
  }
  TellEngineOfSelection(position, move);
}

void VEXKySetOfCPs::TellEngineOfSelection(int position, const Move& move) {
  _parameters->SetReferenceIndices(move.referenceRow, move.referenceColumn);
  // A mesh without a selection leaves the engine's entry for it as it was.
  if (const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(position))
    _parameters->SetSelection(position, selection);
}

/// Patches stay joined smoothly: what must go along with the selected points does.
void VEXKySetOfCPs::MoveBezierNeighbours(VEXMathGridOfPoints& grid, int position, const VEXMathVector& way) const {
  const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(position);
  // The feature must still be the one the drag began with; another mesh or a mode changed
  // meanwhile leaves the grid untouched.
  if (!_bezierFeature || _bezierFeature != _features[position] || !selection || !IsBezierManipulation(_Settings))
    return;
  const VEXKyCPNetData data(_bezierFeature);
  if (!data.u)
    return;
  VEXMathGridOfPoints tensor(grid.GetNbRows(), grid.GetNbColumns());
  // A curve has no second direction, so degree 0 is passed for it.
  VEXKyCPServices::CreateTensorMatrix(grid, data.u->GetDegree(), data.v ? data.v->GetDegree() : 0, tensor);
  VEXRawCollint rows, columns;
  selection->GetSelection(rows, columns);
  VEXListValVEXMathVector ways;
  // Rows and columns are parallel lists, one entry for each selected point. Three selected points
  // therefore get three copies of the same way.
  for (int i = 0; i < rows.Size(); ++i)
    ways.Append(way);
  VEXKyCPServices::ModifyCPBezierWithTensor(ways, rows, columns, tensor, grid, 0);
}

void VEXKySetOfCPs::MoveLinkedMeshes(int position, const Move& move) {
  // Has to come before the run: it spreads the selection and gives the engine the move together
  // with the chain.
  const VEXRawCollint meshes = SetMoveWithLinks(position, move);
  _operator->Run();
  _hasMoved = true;
  _parameters->SetSnapMode(0);
  _global->SetClearOtherSelections(0);
  // Only meshes whose new grid was fetched and accepted are reported as modified.
  for (const int moved : meshes)
    if (SUCCEEDED(UpdateGridOfMesh(moved)))
      AddModifiedMesh(moved);
}

/// Answers the meshes that take part.
VEXRawCollint VEXKySetOfCPs::SetMoveWithLinks(int position, const Move& move) {
  VEXRawCollint chain, lines;
  _global->SetManipulatedPoint(position, move.row, move.column);
  // If this fails, both lists stay empty and the engine is given a move without a chain.
  UpdateSelectionWithGlobalOption(position, chain, lines);
  _operator->SetMoveWithLinks(position, move.row, move.column, move.lineKind, move.way, _links, chain, lines);
  // The engine needs chain and lines apart; callers only want to know which meshes to refresh. A
  // mesh in both appears twice, which AddModifiedMesh sorts out.
  chain.Append(lines);
  return chain;
}

void VEXKySetOfCPs::MoveMesh(int position, const Move& move) {
  // For a held curve the engine does not run, so the mesh gets back below the grid that
  // MeshModified passed in.
  if (!IsHeldByCurve(position)) {
    _operator->SetMove(position, move.row, move.column, move.lineKind, move.way);
    _operator->Run();
    _hasMoved = true;
  }
  _parameters->SetSnapMode(0);
  UpdateGridOfMesh(position);
}

/// A curve through points follows these. The last one selected counts: it may lie on another curve.
bool VEXKySetOfCPs::IsHeldByCurve(int position) const {
  const VEXIKy3DCurve_var curve = _features[position];
  const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(position);
  bool isHeld = false;
  VEXRawCollint rows, columns;
  if (curve && selection)
    selection->GetSelection(rows, columns);
  // Selected rows count from 0 and points of the curve from 1: row 0 asks for point 1. Rows
  // without a point keep the answer so far.
  for (const int row : rows)
    if (const VEXBaseUnknown_var point = curve->GetPoint(row + 1)) {
      const VEXIKyPointOnCurve_var onCurve = point;
      isHeld = onCurve && onCurve->GetSupport();
    }
  return isHeld;
}

// Lets the global option change the selections of all meshes, with the modifier keys of the drag
// as its flags. Chain and lines are left untouched on failure.
HRESULT VEXKySetOfCPs::UpdateSelectionWithGlobalOption(int position, VEXRawCollint& chain, VEXRawCollint& lines) {
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  if (!_global || !_parameters || !mesh)
    return E_FAIL;
  // Takes a picture of all selections. Meshes count from 1 and the vector from 0; a mesh without a
  // selection leaves its entry empty.
  const auto read = [this] {
    std::vector<Places> places(static_cast<std::size_t>(_meshes.Size()));
    EachMesh([&](int at, VEXKyCPMesh&) {
      if (const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(at))
        selection->GetSelection(places[at - 1].rows, places[at - 1].columns);
    });
    return places;
  };
  int keys = 0;
  mesh->GetTranslatorModifier(keys);
  const std::vector<Places> before = read();
  _global->UpdateSelectionWithGlobalOption(keys, _links, chain, lines);
  if (read() != before) // mostly only the first step of a drag selects
    ShowStoredSelections();
  return S_OK;
}

// The way from the engine back to the mesh. If the engine has no grid to give, the mesh keeps its
// points and the error is passed on.
HRESULT VEXKySetOfCPs::UpdateGridOfMesh(int position) {
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  if (!_operator || !mesh)
    return E_FAIL;
  VEXMathGridOfPoints grid;
  const HRESULT result = _operator->GetGrid(position, grid);
  return SUCCEEDED(result) ? mesh->SetPosition(grid) : result;
}

void VEXKySetOfCPs::AddModifiedMesh(int position) {
  // Locate answers 0 for an absent entry, so each mesh is listed once however often it is
  // reported.
  if (!_modifiedMeshes.Locate(position))
    _modifiedMeshes.Append(position);
}

// It ends

void VEXKySetOfCPs::MeshEndModified(VEXCommand*, VEXNotification* end, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  // Reset before the mesh is looked at, so that the drag ends even if the mesh is gone.
  _isDragging = false;
  if (_deltaAnalysis) {
    _deltaAnalysis->SetHighQuality(1);
    _deltaAnalysis->ForceUpdate(position, GetParameter(VEXKyCPDeviationId) == 1);
  }
  if (mesh) {
    Dump(*mesh, position, "EndManip");
    int total = 0, selected = 0;
    if (const VEXVar<VEXKyPTSelection> selection = GetSelectionOfMesh(position))
      selection->GetSelectionInfo(total, selected);
    // A tension spreads a move over several points, so it takes at least two of them and a last
    // move that can be repeated.
    if (selected > 1 && CanReplay())
      OfferTension();
    else
      EndTensionManipulator();
  }
  // The notification that came in is passed on itself, with or without a mesh.
  Tell(end);
}

// Another selection

void VEXKySetOfCPs::MeshSelectionModified(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXVar<VEXKyCPMesh> mesh = _meshes[position];
  if (!mesh || !_operator)
    return;
  _modifiedMeshes.RemoveAll();
  _modifiedMeshes.Append(position);
  const Move move(*mesh);
  ShowHarmonizationPlanesAt(*mesh, move);
  TellEngineOfSelection(position, move);
  if (IsGlobal()) {
    _global->SetClearOtherSelections(1);
    // Prepares the engine and spreads the selection, but does not run it: no point moves by
    // selecting.
    SetMoveWithLinks(position, move);
  } else {
    _operator->SetMove(position, move.row, move.column, move.lineKind, move.way);
  }
  ShowCountsOfMesh(position);
  // The recorded move belonged to the former selection and must not be repeated on this one.
  ForgetLastMove();
}

void VEXKySetOfCPs::ResetDeltaReference(VEXCommand*, VEXNotification*, void* data) {
  const int position = VEXIntOfData(data);
  const VEXISpecObject_var feature = _features[position];
  if (!_deltaAnalysis || !feature)
    return;
  // The feature as it is now becomes what deviations are measured against. The update is forced
  // with 1 here, whatever the deviation parameter says.
  _deltaAnalysis->SetReference(position, feature);
  _deltaAnalysis->SetHighQuality(1);
  _deltaAnalysis->ForceUpdate(position, 1);
}
