#pragma once

#include "VEXClass.h"

struct VEXGmoDatumServices {
  static void SetDatum(VEXBaseUnknown* feature, int on); // whether it counts as one without history
};
