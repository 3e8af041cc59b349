/*
 * Reads and replaces the one feature that counts as current in a part, the setter taking a handle.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The current object of a part.
class VEXIPrtManagement : public VEXClass<VEXIPrtManagement, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetCurrentFeature() = 0;
  virtual void SetCurrentFeature(const VEXISpecObject_var&) = 0;
};
using VEXIPrtManagement_var = VEXVar<VEXIPrtManagement>;
