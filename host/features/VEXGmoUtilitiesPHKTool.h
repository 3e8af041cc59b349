#pragma once

#include "VEXISpecObject.h"

struct VEXGmoUtilitiesPHKTool {
  /// The set in which new features are put; null when that is the part itself.
  static VEXISpecObject_var GetCurrentPHKTool(const VEXIContainer_var&, int, int, int);
};
