#pragma once

#include "VEXClass.h"

/// A code extension that makes instances of the class it extends.
class VEXICreateInstance : public VEXClass<VEXICreateInstance, VEXBaseUnknown> {
public:
  virtual HRESULT CreateInstance(void** out) = 0;
};
