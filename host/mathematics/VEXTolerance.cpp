/*
 * Hands out one shared tolerance of scale 1, built at the first call.
 */
#include "VEXTolerance.h"

const VEXTolerance& VEXGetDefaultTolerance() {
  static const VEXTolerance byDefault;
  return byDefault;
}
