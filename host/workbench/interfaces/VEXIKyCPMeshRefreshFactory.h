#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// Has a feature drawn again after its control points moved.
class VEXIKyCPMeshRefreshFactory : public VEXClass<VEXIKyCPMeshRefreshFactory, VEXBaseUnknown> {
public:
  virtual HRESULT RefreshVisu(const VEXISpecObject_var&) = 0;
};
using VEXIKyCPMeshRefreshFactory_var = VEXVar<VEXIKyCPMeshRefreshFactory>;
