#pragma once

#include "VEXPathElement.h"

/// Knows the path of an object.
class VEXIPathAccess : public VEXClass<VEXIPathAccess, VEXBaseUnknown> {
public:
  virtual VEXPathElement* GetPath() = 0; // a new one, below the document
};
using VEXIPathAccess_var = VEXVar<VEXIPathAccess>;
