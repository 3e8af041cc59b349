/*
 * Tells a constraint's type as a plain int and its elements singly, by index.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// A constraint.
class VEXICst : public VEXClass<VEXICst, VEXBaseUnknown> {
public:
  virtual int GetCstType() = 0;
  virtual VEXISpecObject_var GetElement(int i) = 0; // 1 to 3, null possible
};
using VEXICst_var = VEXVar<VEXICst>;
