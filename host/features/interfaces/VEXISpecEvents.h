#pragma once

#include "VEXClass.h"

/// The names of what a feature publishes.
class VEXISpecEvents : public VEXClass<VEXISpecEvents, VEXBaseUnknown> {
public:
  virtual const char* GetDeleteEvent() = 0;
};
using VEXISpecEvents_var = VEXVar<VEXISpecEvents>;
