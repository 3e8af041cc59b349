#pragma once

#include "VEXClass.h"

class VEXPathElement;

/// A picked element that knows the path of its support.
class VEXIKySupportPathAccess : public VEXClass<VEXIKySupportPathAccess, VEXBaseUnknown> {
public:
  virtual HRESULT GetSupportPath(VEXPathElement*&) = 0;
};
using VEXIKySupportPathAccess_var = VEXVar<VEXIKySupportPathAccess>;
