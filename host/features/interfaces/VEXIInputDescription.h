#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The input that a feature stands on first of all.
class VEXIInputDescription : public VEXClass<VEXIInputDescription, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetMainInput() = 0;
};
using VEXIInputDescription_var = VEXVar<VEXIInputDescription>;
