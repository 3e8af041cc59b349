#pragma once

#include "VEXClass.h"

/// Tells a feature whether it is designed where it stands.
class VEXIMmiContextualManager : public VEXClass<VEXIMmiContextualManager, VEXBaseUnknown> {
public:
  virtual void Activate(int) = 0;
  virtual int GetActivation() = 0;
};
using VEXIMmiContextualManager_var = VEXVar<VEXIMmiContextualManager>;
