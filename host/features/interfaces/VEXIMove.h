#pragma once

#include "VEXISpecObject.h"

/// What a picked cell was taken over from.
class VEXIMove : public VEXClass<VEXIMove, VEXBaseUnknown> {
public:
  virtual void GetFeatures(VEXListValVEXISpecObject_var&) = 0; // may throw
};
using VEXIMove_var = VEXVar<VEXIMove>;
