/*
 * Builds the frame in two turns, first about the upright axis and then up or down to the
 * direction, and picks from it the axes of each circle.
 */
#include "VEXKyLightSourceFrame.h"

#include "VEXMathTransformation.h"

VEXMathAxis VEXKyMakeLightFrame(const VEXMathPoint& origin, const VEXMathVector& direction) {
  const VEXMathVector upright(0, 1, 0);
  // An upright direction has no level part to measure an angle from, so X stands in for it.
  const bool isUpright = direction.x == 0 && direction.z == 0;
  const VEXMathVector level = isUpright ? VEXMathVector(1, 0, 0) : VEXMathVector(direction.x, 0, direction.z);
  const VEXMathTransformation turn(VEXMathLine(VEXMathPoint(), upright),
                                   VEXMathVector(1, 0, 0).AngleTo(level, upright));
  const VEXMathVector aside = turn * VEXMathVector(0, 0, 1);
  // For 1, 1, 0 the first turn is 0 and this one is 45 degrees about Z.
  const VEXMathTransformation raise(VEXMathLine(VEXMathPoint(), aside), level.AngleTo(direction, aside));
  VEXMathAxis frame = raise * (turn * VEXMathOIJK);
  frame.SetOrigin(origin);
  return frame;
}

std::pair<VEXMathDirection, VEXMathDirection> VEXKyDirectionsOfCircle(int circle, const VEXMathAxis& frame) {
  switch (circle) {
  case 0:
    return {frame.GetSecondDirection(), frame.GetFirstDirection()};
  case 1:
    return {frame.GetThirdDirection(), frame.GetFirstDirection()};
  default:
    return {frame.GetFirstDirection(), frame.GetSecondDirection()};
  }
}
