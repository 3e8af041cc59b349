#pragma once

#include "VEXISpecObject.h"

/// Has a feature drawn anew after its control points were moved.
class VEXKyCPMeshRefreshFactoryImpl : public VEXClass<VEXKyCPMeshRefreshFactoryImpl, VEXBaseUnknown> {
public:
  HRESULT RefreshVisu(const VEXISpecObject_var&);
};
