#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// A point on a curve.
class VEXIKyPointOnCurve : public VEXClass<VEXIKyPointOnCurve, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetSupport() = 0; // null possible
};
using VEXIKyPointOnCurve_var = VEXVar<VEXIKyPointOnCurve>;
