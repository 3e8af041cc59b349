#pragma once

#include "VEXISpecObject.h"

/// A line of constant parameter on a surface.
class VEXIKyIsoparamCurve : public VEXClass<VEXIKyIsoparamCurve, VEXBaseUnknown> {
public:
  virtual HRESULT SetDefinition(const VEXISpecObject_var& support, const VEXISpecObject_var& point,
                                const VEXISpecObject_var& direction) = 0;
};
using VEXIKyIsoparamCurve_var = VEXVar<VEXIKyIsoparamCurve>;
