#include <cmath>

#include "VEXCompanion.h"
#include "VEXKyModelSize.h"
#include "VEXKyPT.h"
#include "VEXKyPTEditDialog.h"
#include "VEXKyScreen.h"
#include "VEXMouseEvent.h"

namespace {

int GetKeys(VEXCommand* from, VEXNotification* notification, int otherwise) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(from, notification);
  return mouse ? static_cast<int>(mouse->GetModifier()) : otherwise;
}

} // namespace

void VEXKyPT::Tell(VEXNotification* notification) {
  if (_Enabled)
    SendNotification(GetFather(), notification);
}

void VEXKyPT::HandleActivation(VEXCommand* from, VEXNotification* notification, void*) {
  _manipulationState = 1;
  ChangeCursor(1);
  _modifier = GetKeys(from, notification, _modifier);
  if (VEXCommand* father = nullptr; !_Enabled && SUCCEEDED(GetFatherForSnap(father)))
    SendNotification(father, notification);
}

void VEXKyPT::HandleBeginManipulation(VEXCommand* from, VEXNotification* notification, void*) {
  _manipulationState = 2;
  _manipulateCount = 0;
  _stepRemainder = VEXMathVector();
  GetPosition(_startPosition);
  ChangeCursor(1);
  Follow(from, notification);
  UpdateVisu();
  CreateFeedbackRep();
}

void VEXKyPT::HandleManipulation(VEXCommand* from, VEXNotification* notification, void*) {
  _manipulationState = 3;
  const bool isFirst = ++_manipulateCount == 1;
  if (isFirst)
    Tell(_beginNotification);
  ChangeCursor(1);
  Follow(from, notification);
  HandleManipulated();
  if (VEXMathPoint now; isFirst && SUCCEEDED(GetPosition(now)))
    _moveVector = now - _startPosition; // a magnet moves it as soon as it is taken
  UpdateVisu();
  CreateFeedbackRep();
  Tell(_modifyNotification);
}

void VEXKyPT::HandleEndManipulation(VEXCommand* from, VEXNotification* notification, void*) {
  _manipulationState = 4;
  if (_manipulateCount > 0)
    Tell(_endNotification);
  else if (!EndClick(from, notification))
    return;
  ChangeCursor(0);
  EndPreactivateChild();
  UpdateVisu();
}

/// The point was pressed and let go. False when nothing has moved.
bool VEXKyPT::EndClick(VEXCommand* from, VEXNotification* notification) {
  if (IsFree() && !IsMagnetic()) {
    if (_remoteMode == 0)
      Tell(_selectNotification);
    return false;
  }
  double step = 1;
  if (!IsFree() && !(GetKeys(from, notification, 0) & VEXControl) && IsIndex(_manipulatedDirection) &&
      SUCCEEDED(GetDiscreteStep(step))) {
    _moveVector = _givenDirections[_manipulatedDirection] * step;
    SetPosition(_previousPosition + _moveVector, 0, 0, 0);
    CreateFeedbackRep();
  }
  HandleManipulated();
  if (VEXMathPoint now; SUCCEEDED(GetPosition(now)))
    _moveVector = now - _startPosition; // with what a magnet has done at the press
  Tell(_beginNotification);
  Tell(_modifyNotification);
  Tell(_endNotification);
  return true;
}

/// A point that cannot follow stays where it was.
void VEXKyPT::Follow(VEXCommand* from, VEXNotification* notification) {
  if (SUCCEEDED(ComputePosition(from, notification)))
    return;
  _moveVector = VEXMathVector();
  SetPosition(_previousPosition, 0, 0, 0);
}

/// The host has led the handle so far; the settings say how far the point goes.
HRESULT VEXKyPT::ComputePosition(VEXCommand* from, VEXNotification* notification) {
  VEXMathPoint led;
  if (FAILED(GetPosition(led)))
    return E_FAIL;
  const bool isReplaced =
      HasStyle(Geometry::AlongDirection) && IsIndex(_manipulatedDirection) && IsReplaced(_manipulatedDirection);
  if (IsMagnetic() && !isReplaced)
    return FollowMouse(from, notification);
  VEXMathVector way = LayAlongArrow(led - _previousPosition);
  if (IsMagnetic())
    return MoveTo(_previousPosition + way);
  if (!IsFree())
    return MoveTo(_previousPosition + TakeSteps(way));
  double attenuation = 1;
  GetAttenuationFactor(attenuation);
  return attenuation == 1 && !isReplaced ? StayAt(led) : MoveTo(_previousPosition + way * attenuation);
}

/// The handle is there already.
HRESULT VEXKyPT::StayAt(const VEXMathPoint& position) {
  if (!VEXKyAreInModel(&position, 1))
    return E_FAIL;
  _moveVector = position - _previousPosition;
  _previousPosition = position;
  if (VEXKyPTEditDialog* dialog = GetEditDialog())
    dialog->SetPosition(position);
  return S_OK;
}

HRESULT VEXKyPT::MoveTo(const VEXMathPoint& position) {
  const VEXMathVector way = position - _previousPosition;
  const HRESULT result = SetPosition(position, 0, 0, 0);
  if (SUCCEEDED(result))
    _moveVector = way;
  return result;
}

/// Along an arrow that another one stands for on the screen, the point goes as far as the hand does on the screen.
VEXMathVector VEXKyPT::LayAlongArrow(const VEXMathVector& way) const {
  const bool countsByLength =
      _supportType == VEXKyCompassNormal || _supportType == VEXKyCompassPlane || GetCount() == 2;
  if (!countsByLength || HasStyle(Geometry::InPlane) || !IsIndex(_manipulatedDirection))
    return way;
  const double length = way * _directions[_manipulatedDirection] < 0 ? -way.Norm() : way.Norm();
  return _givenDirections[_manipulatedDirection] * length;
}

/// As many whole steps as the hand has gone, to the nearest one.
VEXMathVector VEXKyPT::TakeSteps(const VEXMathVector& way) {
  double step = 1;
  GetDiscreteStep(step);
  _stepRemainder += way;
  if (way.Norm() <= VEXGetDefaultTolerance().GetSmallLength() || step <= 0)
    return {};
  const double steps = std::round(_stepRemainder.Norm() / step);
  if (steps == 0)
    return {};
  const VEXMathVector taken = VEXMathDirection(_stepRemainder) * (steps * step);
  _stepRemainder -= taken;
  return taken;
}

/// The point stands under the mouse, or on its line as near to it as it is seen.
HRESULT VEXKyPT::FollowMouse(VEXCommand* from, VEXNotification* notification) {
  const VEXMathPoint previous = _part.ToScene(_previousPosition);
  const bool isInPlane = HasStyle(Geometry::InPlane);
  const VEXKyScreen screen;
  VEXMathPlane plane = isInPlane ? _mainHandle->GetTranslationPlane(0) : screen.plane;
  plane.SetOrigin(previous);
  VEXMathPoint mouse;
  if (const HRESULT found = GetMousePosition(from, notification, plane, mouse); FAILED(found))
    return found;
  const VEX3DViewpoint& eye = screen.viewpoint;
  const VEXMathDirection ahead(eye.GetSightDirection());
  const bool isPerspective = eye.GetProjectionType() == VEXConicProjection;
  const VEXMathDirection sight = isPerspective ? VEXMathDirection(mouse - VEXMathPoint(eye.GetOrigin())) : ahead;
  const double tolerance = VEXGetDefaultTolerance().GetIntersectionTolerance();
  double way = 0;
  if (!Intersect(VEXMathLine(mouse, sight), plane, tolerance, way)) // it is seen from its edge
    return MoveTo(_previousPosition);
  if (!isInPlane) {
    const VEXMathDirection along = _mainHandle->GetTranslationDirection(0);
    const VEXMathDirection first = plane.GetFirstDirection(), second = plane.GetSecondDirection();
    const VEXMathVector across = std::abs(along * first) >= std::abs(along * second) ? second : first;
    // as far as the mouse along the one of the screen's directions that the arrow follows more
    if (!Intersect(VEXMathLine(previous, along), VEXMathPlane(mouse, VEXMathDirection(sight ^ across)), tolerance, way))
      return MoveTo(_previousPosition);
    mouse = previous + along * way;
  }
  if (isPerspective && (mouse - VEXMathPoint(eye.GetOrigin())) * ahead <= 0) // the hand has passed the horizon
    return MoveTo(_previousPosition);
  return MoveTo(_part.ToPart(mouse));
}
