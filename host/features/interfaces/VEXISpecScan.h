#pragma once

#include "VEXISpecAttribute.h"

/// Finds who refers to a feature.
class VEXISpecScan : public VEXClass<VEXISpecScan, VEXBaseUnknown> {
public:
  virtual void GetPointingAttributes(VEXListPtrVEXISpecAttribute&) = 0; // each with a reference
};
using VEXISpecScan_var = VEXVar<VEXISpecScan>;
