/*
 * Turns a mouse movement into the transformation that the style allows, leaving unknown styles
 * without motion.
 */
#include "VEXManipulationGeometry.h"

VEXMathTransformation VEXManipulationGeometry::GetMotion(ManipulationStyle style, const VEXMouseMovement& hand) const {
  switch (style) {
  case AlongDirection:
    return VEXMathTransformation(_direction * hand.Along(_direction));
  case InPlane:
    return VEXMathTransformation(hand.In(_plane.GetNormal()));
  case AboutLine:
    // About gives radians, while the transformation takes degrees.
    return {_line, hand.About(_line) * VEXRadianToDegree};
  case AboutPoint:
    return hand.About(_point);
  default:
    return {};
  }
}
