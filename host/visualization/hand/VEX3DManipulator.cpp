/*
 * Turns a drag into a position reckoned from the place kept at its beginning, and passes the
 * target on to the handle that borrows this manipulator.
 */
#include "VEX3DManipulator.h"

#include "VEX3DVisuHandle.h"

VEXManipulator* VEX3DManipulator::GetTarget() {
  auto* handle = dynamic_cast<VEX3DVisuHandle*>(GetFather());
  return handle && handle->GetManipulator() == this ? handle->GetTarget() : this;
}

void VEX3DManipulator::Tell(VEXVueNotification& notification, VEXVueSender& part) {
  if (const VEXViewAct* act = notification.GetAct(); act && notification.IsAKindOf(GetVEXManipulate()))
    _position = GetMotion(_firstStyle, act->GetWay(_start.GetOrigin())) * _start;
  VEXManipulator::Tell(notification, part);
  // Comes after the father has heard of the beginning, so a position it sets then becomes the
  // start.
  if (notification.IsAKindOf(GetVEXBeginManipulate()))
    _start = _position;
}
