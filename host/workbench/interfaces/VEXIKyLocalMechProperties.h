#pragma once

#include "VEXClass.h"

/// Takes a constraint out of updates for a while.
class VEXIKyLocalMechProperties : public VEXClass<VEXIKyLocalMechProperties, VEXBaseUnknown> {
public:
  virtual int IsInactive() = 0;
  virtual void SetInactive(int) = 0;
};
using VEXIKyLocalMechProperties_var = VEXVar<VEXIKyLocalMechProperties>;
