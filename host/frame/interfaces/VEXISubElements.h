#pragma once

#include "VEXClass.h"

/// Leads from a displayed cell to the element that people pick.
class VEXISubElements : public VEXClass<VEXISubElements, VEXBaseUnknown> {
public:
  virtual VEXBaseUnknown* GetSubElement(VEXBaseUnknown* modelObject) = 0; // with a reference; null possible
};
using VEXISubElements_var = VEXVar<VEXISubElements>;
