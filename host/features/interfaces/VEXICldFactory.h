#pragma once

#include "VEXISpecObject.h"

/// Makes features on clouds. Asked of the container of a part.
class VEXICldFactory : public VEXClass<VEXICldFactory, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var CreatePointOnCloud() = 0; // without a cloud yet
};
using VEXICldFactory_var = VEXVar<VEXICldFactory>;
