#pragma once

#include "VEXClass.h"

/// An interactive component that follows the dashboard.
class VEXIKyBaseComponentManipulator : public VEXClass<VEXIKyBaseComponentManipulator, VEXBaseUnknown> {
public:
  virtual HRESULT RemoveDashboardReaction(int) = 0;
  virtual HRESULT SetShowMode(unsigned char, int, unsigned char, unsigned char) = 0;
};
using VEXIKyBaseComponentManipulator_var = VEXVar<VEXIKyBaseComponentManipulator>;
