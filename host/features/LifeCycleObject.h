#pragma once

#include "VEXClass.h"

/// Ends a feature.
class LifeCycleObject : public VEXClass<LifeCycleObject, VEXBaseUnknown> {
public:
  virtual int remove(int = 0) = 0; // its delete event, then out of the document; its holders can still read it
};
using LifeCycleObject_var = VEXVar<LifeCycleObject>;
