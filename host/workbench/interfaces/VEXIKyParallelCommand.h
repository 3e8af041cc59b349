#pragma once

#include "VEXCommand.h"

class VEXDialog;

/// A command that shares its panel with others.
class VEXIKyParallelCommand : public VEXClass<VEXIKyParallelCommand, VEXBaseUnknown> {
public:
  virtual HRESULT GetDialog(VEXDialog*&) = 0;
  virtual HRESULT GetComponents(VEXListPtrVEXCommand&) = 0;
};
using VEXIKyParallelCommand_var = VEXVar<VEXIKyParallelCommand>;
