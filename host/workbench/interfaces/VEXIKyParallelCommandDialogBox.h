#pragma once

#include "VEXClass.h"

/// Says how the panel of a command is shown.
class VEXIKyParallelCommandDialogBox : public VEXClass<VEXIKyParallelCommandDialogBox, VEXBaseUnknown> {
public:
  virtual HRESULT GetVisibility(unsigned long&) = 0;
};
using VEXIKyParallelCommandDialogBox_var = VEXVar<VEXIKyParallelCommandDialogBox>;
