/*
 * Joins a point that is dragged in a plane with an angle handle that sits on it. The base class
 * moves the point, and the tangency manager draws and turns the angle. A new place or axis goes to
 * the manager through PlaceAngle, which also sets it to 45 degrees. _Angle outlives that reset, so
 * FollowPoint can put the angle back after a drag or a typed position. Turning the handle reaches
 * the father as the point's own notifications.
 */
#include "VEXKyAngleAndPoint.h"
#include "VEXPalette.h"

#include <cmath>

namespace {
constexpr double angleAtFirst = 45, tensionAtFirst = 0.5;
}

VEXKyAngleAndPoint::VEXKyAngleAndPoint(VEXCommand* father, VEXMathPlane& plane)
    : VEXClass(father, 0, 0, VEXSymbolType(5), 1, 0), _Plane(plane), _Normal(plane.GetNormal()),
      _StartDirection(plane.GetFirstDirection()) {
  VEXMathPoint origin = _Plane.GetOrigin();
  _AngleManager =
      new VEXKyTangencyManagement(this, "rotation", VEXKyTgMgtAngle, origin, VEXMathI, VEXMathJ, angleAtFirst,
                                  tensionAtFirst, 0, 0, nullptr, nullptr, nullptr, nullptr, 40, VEXPalette::Teal);
  AddAnalyseNotificationCB(_AngleManager, _AngleManager->GetAngleManipNotif(),
                           &VEXKyAngleAndPoint::CallBackAngleModify);
  AddAnalyseNotificationCB(_AngleManager, _AngleManager->GetAnglePreActivateNotif(),
                           &VEXKyAngleAndPoint::CallBackAngleModifyBegin);
  SetPoint(origin);
  // Comes after SetPoint, which leaves the manager at 45 degrees. The other way round the manager
  // would read 45 while _Angle held 0.
  SetAngle(0);
}

VEXKyAngleAndPoint::~VEXKyAngleAndPoint() { _AngleManager->RequestDelayedDestruction(); }

void VEXKyAngleAndPoint::CleanUp() {
  _AngleManager->CleanDependencies();
  VEXKyPointTranslator::CleanUp();
}

void VEXKyAngleAndPoint::ShowReps() {
  VEXKyPointTranslator::ShowReps();
  _AngleManager->SetShowMode(GetState(IsVisible));
}

void VEXKyAngleAndPoint::SetAngle(double angle) {
  // Infinity is refused here although the manager would clamp it to 180, because _Angle keeps the
  // number as given and FollowPoint hands it over again.
  if (!std::isfinite(angle))
    return;
  _AngleManager->SetAngle(angle, 0);
  _Angle = angle;
}

void VEXKyAngleAndPoint::SetPoint(VEXMathPoint& point) {
  if (!CheckPositionValidity(point))
    return;
  const VEXMathDirection d1 = _Plane.GetFirstDirection(), d2 = _Plane.GetSecondDirection();
  Set(point, &d1, &d2, nullptr, nullptr, 1);
  PlaceAngle(point);
}

void VEXKyAngleAndPoint::SetRotation(VEXMathPoint& at, VEXMathDirection& axis, VEXMathDirection& start) {
  if (!CheckPositionValidity(at))
    return;
  // Stored before the placing, since PlaceAngle reads both, now and at each later FollowPoint. A
  // refused point leaves them as they were.
  _Normal = axis;
  _StartDirection = start;
  PlaceAngle(at);
}

void VEXKyAngleAndPoint::PlaceAngle(const VEXMathPoint& at) {
  _AngleManager->Set(at, _Normal, _StartDirection, angleAtFirst, tensionAtFirst, 0, 0);
}

void VEXKyAngleAndPoint::CallBackModify(VEXCommand* sender, VEXNotification* notification, void* event) {
  // The base goes first, because FollowPoint takes the new origin from _Axis.
  VEXKyPointTranslator::CallBackModify(sender, notification, event);
  if (VEXIntOfData(event) == Manipulated || VEXIntOfData(event) == Ended)
    FollowPoint();
}

void VEXKyAngleAndPoint::CallBackActionDialogEditor(VEXCommand* dialog, VEXNotification* notification, void* data) {
  // Copied before the base acts, so that a dialog event that leaves the point in place does not
  // touch the angle.
  const VEXMathPoint before = _Axis.GetOrigin();
  VEXKyPointTranslator::CallBackActionDialogEditor(dialog, notification, data);
  if (_Axis.GetOrigin().DistanceTo(before) > 0)
    FollowPoint();
}

void VEXKyAngleAndPoint::FollowPoint() {
  PlaceAngle(_Axis.GetOrigin());
  _AngleManager->SetAngle(_Angle, 0);
}

void VEXKyAngleAndPoint::CallBackAngleModify(VEXCommand*, VEXNotification*, void*) {
  // Kept so that the next FollowPoint restores the dragged angle and not an older one.
  _Angle = _AngleManager->GetAngle();
  SendNotification(GetFather(), GetModifyNotification());
}

void VEXKyAngleAndPoint::CallBackAngleModifyBegin(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), GetBeginModifyNotification());
}
