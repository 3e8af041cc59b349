/*
 * Leaves the caller's point as it was when the path was not picked in a view.
 */
#include "VEXKyPathAndPointAgent.h"

#include "VEXKyPickedPoint.h"

unsigned char VEXKyPathAndPointAgent::Get3DPosition(VEXPathElement* path, VEXMathPoint& point) {
  const auto picked = VEXKyGetPickedPoint(path);
  point = picked.value_or(point);
  return picked.has_value();
}
