#pragma once

#include "VEXGeoFactory.h"

/// The tolerance of the part that an object belongs to.
inline const VEXTolerance& VEXToleranceOf(const VEXGeometry* object) {
  return object->GetHome() ? object->GetHome()->GetToleranceObject() : VEXGetDefaultTolerance();
}
