#pragma once

#include "VEXClass.h"

/// A feature that is told when a command works on it.
class VEXIKyEditableFeature : public VEXClass<VEXIKyEditableFeature, VEXBaseUnknown> {
public:
  virtual HRESULT SetEdited(int) = 0; // 0 the command is active, 1 it was cancelled
  virtual HRESULT IsEditable(int&) = 0;
};
using VEXIKyEditableFeature_var = VEXVar<VEXIKyEditableFeature>;
