/*
 * Moves a plane position along with a drag, keeping its directions.
 */
#include "VEX2DManipulator.h"

void VEX2DManipulator::Tell(VEXVueNotification& notification, VEXVueSender& part) {
  if (const VEXViewAct* act = notification.GetAct(); act && notification.IsAKindOf(GetVEXManipulate())) {
    // Measured from the start of the drag, not from the last move, so steps do not add up.
    const VEXMathVector way = act->GetLine().GetOrigin() - act->GetDrag().start.GetOrigin();
    _position = {_start.GetOrigin() + VEXMathVector2D(way.x, way.y), _start.GetFirstDirection(),
                 _start.GetSecondDirection()};
  }
  VEXManipulator::Tell(notification, part);
  // The next drag starts from here.
  if (notification.IsAKindOf(GetVEXBeginManipulate()))
    _start = _position;
}
