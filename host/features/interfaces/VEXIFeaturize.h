#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

// Each value is a separate bit, so options can be joined with |: 1 and 2 give 3.
enum : int { MfLastFeatureSupport = 1, MfPermanentBody = 2, MfNoFeaturization = 0x100000 };

/// Makes a feature of a cell.
class VEXIFeaturize : public VEXClass<VEXIFeaturize, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var Featurize(int options) = 0;
};
using VEXIFeaturize_var = VEXVar<VEXIFeaturize>;
