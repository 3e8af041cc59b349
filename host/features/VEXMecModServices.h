#pragma once

#include "VEXISpecObject.h"

struct VEXMecModServices {
  /// The one that people see in its place: itself, since nothing is hidden behind another feature.
  static VEXISpecObject_var GetVisibleFeature(const VEXISpecObject_var& feature) { return feature; }
  static int IsShapeBody(const VEXISpecObject_var&) { return 0; } // parts have none
};
