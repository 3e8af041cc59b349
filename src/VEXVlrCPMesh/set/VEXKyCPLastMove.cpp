/*
 * Replays a drag of control points from the grids saved at its beginning. Begin marks one mesh as
 * taken and saves the grid of each mesh, Add sums the steps into one vector, and Make gives the
 * engine the saved grids with the whole vector, runs it and shows the outcome. A remembered move
 * keeps its start after the drag, so that another law or tension can run it again. Make needs an
 * operator and a taken mesh, and answers false without them.
 */
#include "VEXKyCPLastMove.h"

#include "VEXKyCPNetData.h"
#include "VEXKyCPResolution.h"
#include "VEXKyCPSeams.h"
#include "VEXKyEndComponent.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXKySetOfCPs.h"
#include "VEXPalette.h"

namespace {

/// With which each law begins, from the linear one on.
constexpr double tensions[] = {0.5, 0.3, 0.7, 0.7};
// The ids from the linear to the bell law index the table, so they must be consecutive and in its
// order. The law after the linear one gets tensions[1] = 0.3; one outside the range gets
// tensions[0] = 0.5.
constexpr bool HasTension(int law) { return law >= VEXKyCPLinearLaw && law <= VEXKyCPBellLaw; }
/// A law without a tension leaves the law across alone with the even one.
constexpr double GetTension(int law) { return tensions[HasTension(law) ? law - VEXKyCPLinearLaw : 0]; }

} // namespace

int VEXKyCPLastMove::FindMesh() const {
  for (int position = 1; position <= _edited.Size(); ++position)
    if (_edited[position].isTaken)
      return position;
  return 0;
}

void VEXKyCPLastMove::Begin(int position, bool isBezier) {
  for (int other = 1; other <= _edited.Size(); ++other)
    _edited[other].isTaken = other == position;
  _isDragged = true;
  _isBezier = isBezier;
  // With the setting on, the move lasts only as long as the drag: End drops its start, and nothing
  // can bend it later.
  _isRemembered = !VEXKyRWQLevelManager::GetKyCPPostLawAdj();
  StartFromPresent();
  // A handle that is still there keeps its tension in force; without one the engine begins with
  // that of the law.
  if (_isRemembered && !_tension)
    TakeTensionOfLaw();
}

void VEXKyCPLastMove::StartFromPresent() {
  _way = VEXMathVector();
  _isMade = false;
  _edited.Each([this](int position, VEXKyCPMesh& mesh) { mesh.GetPosition(_edited[position].atBeginOfMove); });
}

void VEXKyCPLastMove::DropStart() {
  _way = VEXMathVector();
  _isMade = false;
  _edited.Each([this](int position, VEXKyCPMesh&) { _edited[position].atBeginOfMove = {}; });
}

void VEXKyCPLastMove::End() {
  _isDragged = false;
  if (!_isRemembered)
    DropStart();
}

void VEXKyCPLastMove::Add(const VEXMathVector& way, unsigned char snapMode) {
  // Steps of (1,0,0) and (2,0,0) make (3,0,0), which Make applies to the saved grids and not to
  // its last result.
  _way = _way + way;
  _snapMode = snapMode;
}

void VEXKyCPLastMove::Forget() {
  _isRemembered = false;
  EndTension();
  // In the middle of a drag the sum and the saved grids must begin anew together, or the old way
  // would be added to grids that contain it already.
  if (IsDragged())
    StartFromPresent();
  else
    DropStart();
}

void VEXKyCPLastMove::MoveBezierNeighbours(int position, VEXMathGridOfPoints& grid) const {
  const VEXVar<VEXKyPTSelection> selection = _edited.GetSelection(position);
  if (!selection)
    return;
  const VEXKyCPNetData data(_edited[position].feature);
  if (!data.u)
    return;
  VEXMathGridOfPoints tensor(grid.GetNbRows(), grid.GetNbColumns());
  VEXKyCPServices::CreateTensorMatrix(grid, data.u->GetDegree(), data.v ? data.v->GetDegree() : 0, tensor);
  VEXRawCollint rows, columns;
  selection->GetSelection(rows, columns);
  VEXListValVEXMathVector ways;
  // The engine takes one vector for each selected point, and all of them go the same way.
  for (int i = 0; i < rows.Size(); ++i)
    ways.Append(_way);
  // Closing the seams compares with the grid as it was, which the next call overwrites.
  const VEXMathGridOfPoints before = grid;
  VEXKyCPServices::ModifyCPBezierWithTensor(ways, rows, columns, tensor, grid, 0);
  VEXKyCloseSeams(grid, before, VEXKyGetPartResolution(), VEXKyMostMovedLeads);
}

bool VEXKyCPLastMove::Make() {
  VEXKyCPOper* engine = _edited.GetOperator();
  const int hand = FindMesh();
  if (!engine || !hand)
    return false;
  const auto eachThatMayMove = [&](auto act) {
    _edited.Each([&](int position, VEXKyCPMesh&) {
      if (position == hand || _edited.AreLinked())
        act(position);
    });
  };
  engine->SetMoveVector(_way);
  // Without this reset the whole way would be added to the result of the previous run.
  eachThatMayMove([&](int position) { engine->SetGrid(position, _edited[position].atBeginOfMove); });
  if (_isBezier) {
    // A copy, because the saved grid has to stay as it is for the next run.
    VEXMathGridOfPoints grid = _edited[hand].atBeginOfMove;
    MoveBezierNeighbours(hand, grid);
    engine->SetGrid(hand, grid);
  }
  _edited.GetParameters()->SetSnapMode(_snapMode);
  engine->Run();
  // The snap mode holds for this run alone; a later one must not inherit it.
  _edited.GetParameters()->SetSnapMode(0);
  _isMade = true;
  // The mesh under the hand gets rank 1 even if it looks as before. The loop below then adds only
  // others, as a mesh with a rank keeps it.
  _edited.SetChanged(hand);
  bool isSeen = false;
  eachThatMayMove([&](int position) {
    if (!_edited.ShowIfOther(position))
      return;
    _edited.AddChanged(position);
    isSeen = true;
  });
  return isSeen;
}

// The tension of the last move

int VEXKyCPLastMove::GetLaw() const {
  const bool areLinked = _edited.GetParameter(VEXKyCPLinkLawsId) == 1;
  return _edited.GetParameter(areLinked ? VEXKyCPCrossDiffusionLawId : VEXKyCPDiffusionLawId, VEXKyCPNoLaw);
}

void VEXKyCPLastMove::TakeTensionOfLaw() {
  if (_tension)
    _tension->SetTension(GetTension(GetLaw()), 0);
  if (_edited.GetOperator())
    _edited.GetOperator()->SetTension(GetTension(GetLaw()));
}

void VEXKyCPLastMove::TakeTensionOfHandle() {
  if (_tension && _edited.GetOperator())
    _edited.GetOperator()->SetTension(_tension->GetTension());
}

void VEXKyCPLastMove::OfferTension() {
  const int law = GetLaw();
  if (!HasTension(law) || !_father.IsEnabled())
    return EndTension();
  if (!_tension) {
    constexpr int tensionAlone = VEXKyTgMgtTension;
    constexpr float size = 40;
    _tension = VEXVar<VEXKyTangencyManagement>(new VEXKyTangencyManagement(
        &_father, "VEXKyCmdCPTension", tensionAlone, VEXMathO, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0), 45,
        GetTension(law), 0, 0, nullptr, nullptr, nullptr, nullptr, size, VEXPalette::Teal));
    // The callbacks are bound once, with the new handle. Later calls find it there and only place
    // it.
    _father.AddAnalyseNotificationCB(_tension, _tension->GetTensionBeginManipNotif(), &VEXKySetOfCPs::TensionTaken);
    _father.AddAnalyseNotificationCB(_tension, _tension->GetTensionManipNotif(), &VEXKySetOfCPs::TensionUpdated);
    _father.AddAnalyseNotificationCB(_tension, _tension->GetTensionEndManipNotif(), &VEXKySetOfCPs::TensionLetGo);
  }
  PlaceTension();
}

void VEXKyCPLastMove::PlaceTension() {
  // Without a taken mesh this reads position 0, whose empty entry has no mesh.
  const VEXVar<VEXKyCPMesh> mesh = _edited[FindMesh()].mesh;
  if (!mesh || !_tension)
    return;
  int row = -1, column = -1;
  VEXMathVector way;
  // If the mesh names no row or column, they stay at -1 and the handle goes to the first one.
  mesh->GetMove(row, column, way);
  VEXMathPoint place;
  if (SUCCEEDED(mesh->GetPosition(row < 0 ? 1 : row, column < 0 ? 1 : column, place)))
    _tension->SetPosition(place);
}

void VEXKyCPLastMove::EndTension() {
  VEXKyEndComponent(_tension);
  // A handle that goes while it is held can't report its release any more, so the father is told
  // directly.
  if (_isTensionHeld)
    _father.TensionLetGo(nullptr, nullptr, nullptr);
}
