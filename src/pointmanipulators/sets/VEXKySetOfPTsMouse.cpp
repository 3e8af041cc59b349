/*
 * Puts the handle on the grid point nearest to the mouse and gives it the directions in which it
 * may lead that point. A preactivation turns the mouse position into a row and a column, which
 * stay behind as the current point; the directions are then worked out for that point from the
 * grid or from the supporting body. The drag itself only sends notifications on, and its end works
 * the directions out again. The mouse is read in scene coordinates but compared with the grid in
 * those of the part.
 */
#include <memory>

#include "VEXCompanion.h"
#include "VEXGeoFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyScreen.h"
#include "VEXKySetOfPTs.h"
#include "VEXMouseEvent.h"

// The handle follows the mouse

void VEXKySetOfPTs::HandlePreactivation(VEXCommand* from, VEXNotification* notification, void*) {
  // On this path the handle stays where it is, and neither the current point nor _modifier
  // changes. TranslatorCustomizeContextualMenu sets the pick mode back to 0.
  if (_mainHandle && _ptrPT && _ptrPT->IsEnabled() && _ptrPT->IsRemote()) // the hand takes it through the grid
    return _mainHandle->GetRep()->SetPickMode(1);
  if (const auto mouse = VEXGetCompanion<VEXMouseEvent>(from, notification))
    _modifier = static_cast<int>(mouse->GetModifier());
  ChangeCursor(1);
  SendNotificationToSelector(notification);
  VEXMathPoint point, mouse;
  if (!_ptrPT || FAILED(_ptrPT->GetPosition(point)))
    return;
  // The screen's plane is moved through the handle's present place, which gives the mouse a depth.
  // It must still be in scene coordinates for GetMousePosition; only then do plane and mouse go
  // over to the part.
  VEXMathPlane plane = VEXKyScreen().plane;
  plane.SetOrigin(_part.ToScene(point));
  if (FAILED(GetMousePosition(from, notification, plane, mouse)))
    return;
  plane = _part.ToPart(plane);
  mouse = _part.ToPart(mouse);
  // This writes straight into _currentRow and _currentColumn, so it has to come before
  // HandlePreactivated, which takes the directions for just that point.
  ComputePTPosition(plane, mouse, point, _currentRow, _currentColumn);
  CreateCurrentPointIndicatorRep(plane);
  if (_ptrPT->IsEnabled())
    _ptrPT->SetVisibilityMode(1);
  _ptrPT->SetPosition(point, mouse);
  HandlePreactivated();
  if (!IsEnabled())
    SetSelPosition(_currentRow, _currentColumn);
}

void VEXKySetOfPTs::TranslatorPreactivated(VEXCommand* from, VEXNotification* notification, void* data) {
  HandlePreactivation(from, notification, data);
}

void VEXKySetOfPTs::HandleEndPreactivation(VEXCommand*, VEXNotification*, void*) { ChangeCursor(0); }

void VEXKySetOfPTs::HandleSendNotification(VEXCommand*, VEXNotification* notification, void*) {
  SendNotificationToSelector(notification);
}

HRESULT VEXKySetOfPTs::HandlePreactivated() {
  UpdateTranslatorAfterManipulation();
  return E_FAIL;
}

HRESULT VEXKySetOfPTs::ComputePTPosition(const VEXMathPlane& plane, const VEXMathPoint& mouse, VEXMathPoint& point,
                                         int& row, int& column) {
  double squareDistance = 0;
  const HRESULT found = GetClosestPoint(plane, mouse, _grid, point, row, column, squareDistance, VEXKyPointsOnly);
  if (!IsEnabled()) {
    SetManipulatorSelType(VEXKySelManipulatorPoint);
    SetSelPosition(point);
  }
  return found;
}

// The directions in which it leads the current point

HRESULT VEXKySetOfPTs::SetManipulationSupport(VEXKyPTSupportType support, const VEXISpecObject_var& feature) {
  _supportType = support;
  _supportFeature = feature;
  HRESULT result = E_FAIL;
  // Both tests rest on the order of the enumerators. The first group is left to the handle itself;
  // for the second the handle gets no support, and its directions come from here, so they must be
  // renewed whenever the current point changes.
  if (_ptrPT && support >= VEXKyCompassNormal && support <= VEXKyScreenPlane) {
    _ptrPT->SetManipulationSupport(support);
    result = S_OK;
  } else if (_ptrPT && support >= VEXKyMeshLines && support <= VEXKyElementTangent) {
    _ptrPT->SetManipulationSupport(VEXKyNoSupport);
    result = UpdateTranslatorAfterManipulation();
  }
  if (SUCCEEDED(UpdateColorFromSupport()))
    Refresh();
  return result;
}

HRESULT VEXKySetOfPTs::UpdateTranslatorAfterManipulation() {
  VEXMathVector* found = nullptr;
  short count = 0;
  const HRESULT result = ComputeManipulationDirections(_currentRow, _currentColumn, _supportType, found, count);
  // The array comes from a release() and belongs to this method now. For a support without
  // directions of its own the result is E_FAIL, and the handle keeps those it has.
  const std::unique_ptr<VEXMathVector[]> directions(found);
  if (SUCCEEDED(result) && _ptrPT)
    _ptrPT->SetTranslationDirections(directions.get(), count);
  return result;
}

HRESULT VEXKySetOfPTs::ComputeManipulationDirections(int row, int column, VEXKyPTSupportType support,
                                                     VEXMathVector*& directions, short& count) {
  // Four is the most that is needed: the mesh lines fill one slot for each neighbour. Afterwards
  // count alone decides between success and null.
  auto found = std::make_unique<VEXMathVector[]>(4);
  count = 0;
  if (support == VEXKyMeshLines)
    ComputeMeshLineDirections(row, column, found.get(), count);
  else if (support == VEXKyElementNormal || support == VEXKyElementTangent)
    ComputeElementDirections(row, column, support, found.get(), count);
  directions = count > 0 ? found.release() : nullptr;
  return directions ? S_OK : E_FAIL;
}

/// To the four neighbours. At a border the way back stands for the one that is missing.
HRESULT VEXKySetOfPTs::ComputeMeshLineDirections(int row, int column, VEXMathVector* directions, short& count) const {
  constexpr int ways[][2] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
  for (const auto& [down, right] : ways) {
    const int i = row + down, j = column + right;
    directions[count++] = IsInGrid(row, column) && IsInGrid(i, j) ? _grid(i, j) - _grid(row, column) : VEXMathVector();
  }
  const auto factory = GetCurrentGeoFactory();
  // The ways stand in opposite pairs, 0 with 1 and 2 with 3, and i ^ 1 finds the partner. In row 0
  // the way to row -1 is zero, so directions[1] becomes -directions[0]. Neighbours that coincide
  // with the point are treated alike; if both of a pair do, as in a grid with a single column, the
  // two stay zero.
  for (int i = 0; factory && i < count; ++i)
    if (directions[i].SquareNorm() <= factory->GetToleranceObject().GetSquaredLengthTolerance())
      directions[i] = -directions[i ^ 1];
  return S_OK;
}

HRESULT VEXKySetOfPTs::ComputeElementDirections(int row, int column, VEXKyPTSupportType support,
                                                VEXMathVector* directions, short& count) const {
  const auto body = VEXBody_var::Take(GetBodyFromSpec(_supportFeature));
  if (!body)
    return E_FAIL;
  // Faces come first; only a body without them is asked for its edges. The list counts from 1, so
  // cells[1] is the first cell.
  VEXListPtrVEXCell cells;
  body->GetAllCells(cells, 2);
  if (cells.Size() == 0)
    body->GetAllCells(cells, 1);
  return cells.Size() > 0 ? GetElementDirections(cells[1]->GetGeometry(), row, column, support, directions, count)
                          : E_FAIL;
}

// The drag of the handle

void VEXKySetOfPTs::TranslatorModified(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), _modifyNotification);
}

void VEXKySetOfPTs::TranslatorEndModified(VEXCommand*, VEXNotification*, void*) {
  // Before the father hears of the end, the directions are taken from the grid as it stands after
  // the drag.
  UpdateTranslatorAfterManipulation();
  Refresh();
  SendNotification(GetFather(), _endNotification);
}
