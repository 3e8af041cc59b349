#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The place of a feature in its part.
class VEXIMechanicalFeature : public VEXClass<VEXIMechanicalFeature, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetPart() = 0;
  virtual VEXISpecObject_var GetFather() = 0; // null at the top
};
using VEXIMechanicalFeature_var = VEXVar<VEXIMechanicalFeature>;
