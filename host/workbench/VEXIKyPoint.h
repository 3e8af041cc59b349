/*
 * Lets callers place a point and give it a support without knowing the class that implements it.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"
#include "VEXMathPoint.h"

/// A point of the workbench.
class VEXIKyPoint : public VEXClass<VEXIKyPoint, VEXBaseUnknown> {
public:
  virtual HRESULT SetCoordinates(const VEXMathPoint&) = 0;
  virtual HRESULT SetSupport(const VEXISpecObject_var&) = 0;
};
using VEXIKyPoint_var = VEXVar<VEXIKyPoint>;
