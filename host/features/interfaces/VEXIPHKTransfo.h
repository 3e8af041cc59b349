#pragma once

#include "VEXClass.h"
#include "VEXMathTransformation.h"

/// A feature that is another one moved, turned or scaled.
class VEXIPHKTransfo : public VEXClass<VEXIPHKTransfo, VEXBaseUnknown> {
public:
  virtual VEXMathTransformation GetTransformation() = 0;
};
using VEXIPHKTransfo_var = VEXVar<VEXIPHKTransfo>;
