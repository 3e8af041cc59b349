#pragma once

#include "VEXClass.h"

/// A feature that has a say in whether it is edited.
class VEXIKyEditableFeature : public VEXClass<VEXIKyEditableFeature, VEXBaseUnknown> {
public:
  virtual HRESULT SetEdited(int) = 0; // 0 the editing begins, 1 it was cancelled
  virtual HRESULT IsEditable(int& editable) = 0;
};
using VEXIKyEditableFeature_var = VEXVar<VEXIKyEditableFeature>;
