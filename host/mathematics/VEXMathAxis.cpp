/*
 * Builds an axis system from an origin and three directions, refusing those whose triple product
 * is below 1e-12 in size.
 */
#include "VEXMathAxis.h"

#include "VEXError.h"

VEXMathAxis::VEXMathAxis(const VEXMathPoint& origin, const VEXMathDirection& first, const VEXMathDirection& second,
                         const VEXMathDirection& third)
    : _origin(origin), _first(first), _second(second), _third(third) {
  if (std::abs((first ^ second) * third) < 1e-12)
    throw VEXError("Three directions in one plane make no axis system");
}
