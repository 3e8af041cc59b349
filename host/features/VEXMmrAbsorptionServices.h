#pragma once

#include "VEXISpecObject.h"

struct VEXMmrAbsorptionServices {
  /// Only shape bodies take features up, and parts have none.
  static void GetLastAbsorbing(const VEXISpecObject_var&, VEXISpecObject_var& last, const VEXISpecObject_var& bound,
                               int, const VEXISpecObject_var&) {
    last = VEXISpecObject_var();
  }
};
