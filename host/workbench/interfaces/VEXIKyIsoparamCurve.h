#pragma once

#include "VEXISpecObject.h"

/// A curve of a constant parameter of its support.
class VEXIKyIsoparamCurve : public VEXClass<VEXIKyIsoparamCurve, VEXBaseUnknown> {
public:
  /// Through a point, in that of the two ways of the surface that runs most nearly along the direction.
  virtual HRESULT SetDefinition(const VEXISpecObject_var& support, const VEXISpecObject_var& point,
                                const VEXISpecObject_var& direction) = 0;
};
using VEXIKyIsoparamCurve_var = VEXVar<VEXIKyIsoparamCurve>;
