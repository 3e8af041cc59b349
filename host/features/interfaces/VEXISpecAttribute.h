/*
 * Leads from an attribute back to the feature that has it and to the name it goes by there.
 */
#pragma once

#include "VEXISpecObject.h"

/// An attribute of some feature.
class VEXISpecAttribute : public VEXClass<VEXISpecAttribute, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetOwner() = 0;
  virtual VEXUnicodeString GetName() = 0;
};
using VEXISpecAttribute_var = VEXVar<VEXISpecAttribute>;
using VEXListPtrVEXISpecAttribute = VEXListPtr<VEXISpecAttribute>;
