#pragma once

#include "VEXISpecObject.h"
#include "VEXMathPoint.h"

/// A point, perhaps on a curve or a surface.
class VEXIKyPoint : public VEXClass<VEXIKyPoint, VEXBaseUnknown> {
public:
  virtual HRESULT SetCoordinates(const VEXMathPoint&) = 0; // on a support the nearest place
  virtual HRESULT SetSupport(const VEXISpecObject_var&) = 0;
};
using VEXIKyPoint_var = VEXVar<VEXIKyPoint>;
