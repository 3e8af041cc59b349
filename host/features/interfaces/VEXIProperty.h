#pragma once

#include "VEXClass.h"

/// Named numbers of a feature.
class VEXIProperty : public VEXClass<VEXIProperty, VEXBaseUnknown> {
public:
  virtual HRESULT GetValue(const char* name, int& value) = 0;
};
using VEXIProperty_var = VEXVar<VEXIProperty>;
