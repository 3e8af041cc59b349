/*
 * Gives write and read access to one direction; reading returns a VEXMathDirection by value, not a
 * reference.
 */
#pragma once

#include "VEXClass.h"
#include "VEXMathVector.h"

/// A direction.
class VEXIPHKDirection : public VEXClass<VEXIPHKDirection, VEXBaseUnknown> {
public:
  virtual void SetDirection(const VEXMathDirection&) = 0;
  virtual VEXMathDirection GetDirection() = 0;
};
using VEXIPHKDirection_var = VEXVar<VEXIPHKDirection>;
