#pragma once

#include "VEXIPqxParm.h"

/// The number that places a point on its support.
class VEXPHKPosition : public VEXClass<VEXPHKPosition, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXPHKPointOnSupport";
  VEXIPqxParm_var parm; // null counts as 0
  double Read() const {
    double value = 0;
    if (parm)
      parm->GetStoredValue(value);
    return value;
  }
};
using VEXPHKPosition_var = VEXVar<VEXPHKPosition>;
