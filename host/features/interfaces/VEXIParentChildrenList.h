#pragma once

#include "VEXISpecObject.h"

/// What a feature is made from.
class VEXIParentChildrenList : public VEXClass<VEXIParentChildrenList, VEXBaseUnknown> {
public:
  virtual void GetParents(VEXListValVEXBaseUnknown_var&) = 0; // its inputs, in the order of its attributes
};
using VEXIParentChildrenList_var = VEXVar<VEXIParentChildrenList>;
