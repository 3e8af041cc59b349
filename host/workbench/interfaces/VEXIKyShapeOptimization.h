#pragma once

#include "VEXISpecObject.h"

/// A feature that only improves the shape of another one.
class VEXIKyShapeOptimization : public VEXClass<VEXIKyShapeOptimization, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetInputFeature() = 0;
};
using VEXIKyShapeOptimization_var = VEXVar<VEXIKyShapeOptimization>;
