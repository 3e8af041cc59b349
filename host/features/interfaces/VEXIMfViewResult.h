#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The result of a feature in a view.
class VEXIMfViewResult : public VEXClass<VEXIMfViewResult, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetResult(int view) = 0;
};
using VEXIMfViewResult_var = VEXVar<VEXIMfViewResult>;
