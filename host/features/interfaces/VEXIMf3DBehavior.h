#pragma once

#include "VEXClass.h"

/// How a feature came to be.
class VEXIMf3DBehavior : public VEXClass<VEXIMf3DBehavior, VEXBaseUnknown> {
public:
  virtual HRESULT IsDatum() = 0; // S_OK only without history
};
using VEXIMf3DBehavior_var = VEXVar<VEXIMf3DBehavior>;
