#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// 2 follows tangent neighbours and fails without any, 3 takes the cell alone.
using VEXIPHKExtractSolidePropag = int;

/// A cell taken out of its body.
class VEXIPHKExtractSolide : public VEXClass<VEXIPHKExtractSolide, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetInputElement() = 0;
  virtual void SetPropagation(VEXIPHKExtractSolidePropag) = 0;
};
using VEXIPHKExtractSolide_var = VEXVar<VEXIPHKExtractSolide>;
