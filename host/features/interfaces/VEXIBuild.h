#pragma once

#include "VEXClass.h"

/// Completes a new feature.
class VEXIBuild : public VEXClass<VEXIBuild, VEXBaseUnknown> {
public:
  virtual void Build() = 0; // throws
};
using VEXIBuild_var = VEXVar<VEXIBuild>;
