#pragma once

#include "VEXClass.h"

/// Leads from a document to its root container.
class VEXInit : public VEXClass<VEXInit, VEXBaseUnknown> {
public:
  virtual VEXBaseUnknown* GetRootContainer(const char* interfaceName) = 0; // with a reference
};
using VEXInit_var = VEXVar<VEXInit>;
