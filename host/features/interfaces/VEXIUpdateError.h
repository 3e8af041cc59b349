#pragma once

#include "VEXClass.h"

/// Whether the last update failed.
class VEXIUpdateError : public VEXClass<VEXIUpdateError, VEXBaseUnknown> {
public:
  virtual int GetError() = 0; // 1 in error
  virtual void Reset() = 0;
};
using VEXIUpdateError_var = VEXVar<VEXIUpdateError>;
