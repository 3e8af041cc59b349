#pragma once

#include "VEXISpecObject.h"

/// Tells how an input of a feature is offered to people.
class VEXISpecVisibleChild : public VEXClass<VEXISpecVisibleChild, VEXBaseUnknown> {
public:
  /// 0: itself; 1: the feature that is seen in its place; 2: what it is made from.
  virtual void GetStatus(const VEXISpecObject_var& input, int& status) = 0;
};
using VEXISpecVisibleChild_var = VEXVar<VEXISpecVisibleChild>;
