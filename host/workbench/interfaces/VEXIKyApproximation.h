/*
 * Declares the queries that lead from an approximation back to its input feature; the answers come
 * from the implementing class.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// An approximation of another feature.
class VEXIKyApproximation : public VEXClass<VEXIKyApproximation, VEXBaseUnknown> {
public:
  virtual int IsApproximation(const VEXISpecObject_var&) = 0;
  virtual VEXISpecObject_var GetInput() = 0;
  virtual int GetApproximationType() = 0;
};
using VEXIKyApproximation_var = VEXVar<VEXIKyApproximation>;
