#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// A fillet between bodies.
class VEXIKyTopoFillet : public VEXClass<VEXIKyTopoFillet, VEXBaseUnknown> {
public:
  virtual int GetKind() = 0;                                              // 1 along an edge
  virtual HRESULT GetInputList(int n, VEXListValVEXISpecObject_var&) = 0; // 1, 2 and 7
};
using VEXIKyTopoFillet_var = VEXVar<VEXIKyTopoFillet>;
