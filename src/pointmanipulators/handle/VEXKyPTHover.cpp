/*
 * Decides whether a drag will go in a plane or along an arrow, and places the handle in the model.
 * HandlePreactivation brings point and mouse together for PreactivateChild, which ends in
 * ChoosePlane or ChooseArrow; these set the style of the main handle, _manipulatedDirection,
 * _manipulationType and the highlights together. E_FAIL from them can simply mean that the choice
 * is unchanged. Both forms of SetPosition go through PlaceHandle, which keeps _previousPosition
 * and an open edit dialog in step.
 */
#include <algorithm>

#include "VEXKyModelSize.h"
#include "VEXKyPT.h"
#include "VEXKyPTEditDialog.h"
#include "VEXKyScreen.h"

// Before a drag: where it stands, and whether the mouse takes its plane or an arrow.

void VEXKyPT::HandlePreactivation(VEXCommand* from, VEXNotification* notification, void*) {
  ChangeCursor(1);
  // The style left from earlier is dropped, because ChooseArrow and ChoosePlane report no change
  // while it still fits.
  if (_mainHandle && notification && notification->IsAKindOf(VEXPreactivate::ClassName()))
    _mainHandle->SetStyle(Geometry::NoManipulation, Geometry::NoManipulation);
  if (VEXMathPoint at;
      SUCCEEDED(HandlePreactivated()) && (_ownPreactivation || _remoteMode == 1) && SUCCEEDED(GetPosition(at))) {
    VEXKyScreen screen;
    // The point is known in the part, the screen and the mouse in the scene. Pixels are measured
    // in the scene, and plane and mouse are then taken back to the part for the choice.
    screen.plane.SetOrigin(_part.ToScene(at));
    VEXMathPoint mouse;
    if (SUCCEEDED(GetMousePosition(from, notification, screen.plane, mouse)) &&
        SUCCEEDED(PreactivateChild(_part.ToPart(screen.plane), _part.ToPart(mouse), screen.stretchRatio,
                                   screen.GetSquarePixelDistance(_part.ToScene(at), mouse))))
      UpdateVisu();
  }
  VEXCommand* father = nullptr;
  if (_remoteMode == 0 && SUCCEEDED(GetFatherForSnap(father)))
    SendNotification(father, notification);
}

void VEXKyPT::HandleEndPreactivation(VEXCommand*, VEXNotification*, void*) {
  ChangeCursor(0);
  if (SUCCEEDED(HandleEndPreactivated())) {
    // Reset before the arrows are updated, so that one enlarged for manipulation returns to its
    // normal size.
    _manipulatedDirection = -1;
    UpdateDirectionReps();
    EndPreactivateChild();
  }
  UpdateVisu();
}

HRESULT VEXKyPT::PreactivateChild(const VEXMathPlane& screen, const VEXMathPoint& mouse, float ratio,
                                  float squaredPixelDistance) {
  // A squared distance, about 22 pixels: 20 pixels give 400 and are near, 30 give 900 and are not.
  constexpr float near = 500;
  VEXMathPoint at;
  if (FAILED(GetPosition(at)))
    return E_FAIL;
  if (_Enabled)
    _freezeSnapSelection = 0;
  const bool isNear = squaredPixelDistance < near;
  // A feature geometry offers a plane from three directions on; with fewer the choice falls to an
  // arrow.
  const bool hasPlane = _supportType == VEXKyCompassPlane || _supportType == VEXKyScreenPlane ||
                        (_supportType == VEXKyFeatureGeometry && GetCount() >= 3);
  VEXMathPlane plane;
  if (hasPlane && IsFree() && SUCCEEDED(GetPlane(at, _givenDirections.data(), GetCount(), plane)) &&
      (isNear || IsMagnetic()))
    return ChoosePlane(plane);
  if (_freezeSnapSelection)
    return E_FAIL;
  return _Enabled || !isNear ? ChooseArrow(screen, mouse, ratio) : ChoosePlane(plane);
}

/// The first one; -1 without any.
short VEXKyPT::FindArrow() const {
  const auto arrow = std::ranges::find_if(_directionReps, [](const VEXKyFixedArrowRep* rep) { return rep != nullptr; });
  return arrow == _directionReps.end() ? -1 : static_cast<short>(arrow - _directionReps.begin());
}

HRESULT VEXKyPT::ChooseArrow(const VEXMathPlane& screen, const VEXMathPoint& mouse, float ratio) {
  VEXMathPoint at;
  GetPosition(at);
  short index = -1;
  // The fallback serves a handle that has no choice yet. If one was made before, a failed search
  // leaves it as it is.
  if (FAILED(GetTranslationDirection(screen, mouse, ratio, at, _directions.data(), GetCount(), index)) &&
      !HasStyle(Geometry::AlongDirection) && !HasStyle(Geometry::InPlane))
    index = FindArrow(); // the mouse is across all of them, but it is there
  if (!IsIndex(index) || (HasStyle(Geometry::AlongDirection) && index == _manipulatedDirection))
    return E_FAIL;
  _manipulatedDirection = index;
  _mainHandle->SetStyle(Geometry::AlongDirection, Geometry::NoManipulation);
  _mainHandle->SetTranslationDirection(VEXMathDirection(_directions[index]), 1);
  // The old highlights go first, then the arrows are updated, which may create or destroy some;
  // the new highlight comes last and has to test for null.
  EndPreactivateChild();
  UpdateDirectionReps();
  if (_directionReps[index])
    _directionReps[index]->SetHighlightMode(1);
  // Indices 0 and 1 belong to the first line, 2 and above to a later one. VEXKyPTOnSpec hands this
  // type to its search on the geometry.
  _manipulationType = index < 2 ? VEXKyDragAlongFirstLine : VEXKyDragAlongLaterLine;
  return S_OK;
}

/// The mouse may have chosen another one than the way that was typed follows; that may follow none of them.
void VEXKyPT::ChooseArrowAlong(const VEXMathVector& way) {
  if (!HasStyle(Geometry::AlongDirection))
    return;
  const auto end = _givenDirections.begin() + GetCount();
  // Compares with the given directions, since those drawn may have been replaced for the view.
  // Parallel also covers the opposite sense, hence the product: a way of (0, 0, -2) fits (0, 0,
  // -1) but not (0, 0, 1).
  const auto along = std::find_if(_givenDirections.begin(), end, [&](const VEXMathVector& direction) {
    return direction.IsParallel(way) && direction * way > 0;
  });
  _manipulatedDirection = along == end ? -1 : static_cast<short>(along - _givenDirections.begin());
  // Without a fitting arrow the style is taken away, so that the handle is not left tied to a
  // direction the point did not follow.
  if (along == end)
    _mainHandle->SetStyle(Geometry::NoManipulation, Geometry::NoManipulation);
  else
    _mainHandle->SetTranslationDirection(VEXMathDirection(*along), 1);
}

HRESULT VEXKyPT::ChoosePlane(const VEXMathPlane& plane) {
  _mainHandle->SetTranslationPlane(plane, 1); // compass or view may have turned meanwhile
  // The plane has been renewed by now; E_FAIL says just that the choice is the same.
  if (HasStyle(Geometry::InPlane))
    return E_FAIL;
  _mainHandle->SetStyle(Geometry::InPlane, Geometry::NoManipulation);
  _manipulatedDirection = -1;
  _manipulationType = VEXKyDragInPlane;
  HighlightCenterRep(1);
  UpdateDirectionReps();
  for (VEXKyFixedArrowRep* arrow : _directionReps)
    if (arrow)
      arrow->SetHighlightMode(1);
  return S_OK;
}

HRESULT VEXKyPT::EndPreactivateChild() {
  HighlightCenterRep(0);
  for (VEXKyFixedArrowRep* arrow : _directionReps)
    if (arrow)
      arrow->SetHighlightMode(0);
  return S_OK;
}

// Placing it

HRESULT VEXKyPT::PlaceHandle(const VEXMathPoint& position) {
  // A point outside the model fails before anything is changed, so handle, _previousPosition and
  // dialog still agree.
  if (!_mainHandle || !VEXKyAreInModel(&position, 1))
    return E_FAIL;
  VEXMathAxis axis = _mainHandle->GetPosition();
  axis.SetOrigin(position);
  _mainHandle->SetPosition(axis, 1);
  _previousPosition = position;
  if (VEXKyPTEditDialog* dialog = GetEditDialog())
    dialog->SetPosition(position);
  return S_OK;
}

HRESULT VEXKyPT::SetPosition(const VEXMathPoint& position, const VEXMathPoint& mouse) {
  constexpr double samePlace = 1e-6;
  // Measured before PlaceHandle overwrites _previousPosition. It is a squared length, so the bound
  // 1e-6 stands for a distance of 0.001.
  const double moved = position.SquareDistanceTo(_previousPosition);
  if (FAILED(PlaceHandle(position)))
    return E_FAIL;
  VEXKyScreen screen;
  screen.plane.SetOrigin(_part.ToScene(position));
  const HRESULT chosen = PreactivateChild(_part.ToPart(screen.plane), mouse, screen.stretchRatio,
                                          screen.GetSquarePixelDistance(_part.ToScene(position), _part.ToScene(mouse)));
  if (SUCCEEDED(chosen) || moved > samePlace)
    UpdateVisu();
  return chosen;
}

HRESULT VEXKyPT::SetPosition(const VEXMathPoint& position, unsigned char correct, unsigned char updateMove,
                             unsigned char keep) {
  VEXMathPoint current, target = position;
  if (FAILED(GetPosition(current)))
    return E_FAIL;
  // The point is taken as it is if correct is not 1 or if keep is set.
  if (correct == 1 && keep == 0)
    CorrectPosition(position, current, _givenDirections.data(), GetCount(), target);
  if (target.DistanceTo(position) <= VEXGetDefaultTolerance().GetSmallLength())
    target = position; // to the last bit
  if (FAILED(PlaceHandle(target)))
    return E_FAIL;
  // Measured from the position read at the start, since the handle has already moved.
  // EditDialogModified passes 0 here and sets the vector itself at the end.
  if (updateMove == 1)
    _moveVector = target - current;
  UpdateVisu();
  return S_OK;
}
