#pragma once

#include "VEXClass.h"

/// Tells a feature of shape design that it is worked on.
class VEXIPHKFeatureType : public VEXClass<VEXIPHKFeatureType, VEXBaseUnknown> {
public:
  virtual void Activate(int) = 0;
  virtual int GetActivation() = 0;
};
using VEXIPHKFeatureType_var = VEXVar<VEXIPHKFeatureType>;
