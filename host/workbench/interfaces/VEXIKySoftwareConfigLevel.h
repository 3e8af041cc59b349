#pragma once

#include "VEXClass.h"

/// The level at which a feature was computed.
class VEXIKySoftwareConfigLevel : public VEXClass<VEXIKySoftwareConfigLevel, VEXBaseUnknown> {
public:
  virtual int GetLevel() = 0;
};
using VEXIKySoftwareConfigLevel_var = VEXVar<VEXIKySoftwareConfigLevel>;
