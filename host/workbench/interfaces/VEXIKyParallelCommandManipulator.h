#pragma once

#include "VEXClass.h"

/// Says how the handles of a command are shown.
class VEXIKyParallelCommandManipulator : public VEXClass<VEXIKyParallelCommandManipulator, VEXBaseUnknown> {
public:
  virtual HRESULT GetVisibility(unsigned long&) = 0;
  virtual HRESULT GetSensitivity(unsigned long&) = 0;
};
using VEXIKyParallelCommandManipulator_var = VEXVar<VEXIKyParallelCommandManipulator>;
