#pragma once

#include "VEXClass.h"

/// A constraint in its block.
class VEXIKyCst : public VEXClass<VEXIKyCst, VEXBaseUnknown> {
public:
  virtual VEXBaseUnknown_var GetBloc() = 0;
  virtual void SetBloc(const VEXBaseUnknown_var&) = 0;
};
using VEXIKyCst_var = VEXVar<VEXIKyCst>;
