#pragma once

#include "VEXClass.h"
#include "VEXUnicodeString.h"

/// The name of a feature in the tree.
class VEXIAlias : public VEXClass<VEXIAlias, VEXBaseUnknown> {
public:
  virtual VEXUnicodeString GetAlias() = 0;
};
using VEXIAlias_var = VEXVar<VEXIAlias>;
