#pragma once

#include "VEXISpecObject.h"

/// A point on a curve.
class VEXIPHKPointOnCurve : public VEXClass<VEXIPHKPointOnCurve, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetCurve() = 0;
};
using VEXIPHKPointOnCurve_var = VEXVar<VEXIPHKPointOnCurve>;
