#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// An analysis.
class VEXIKyDynAnalysis : public VEXClass<VEXIKyDynAnalysis, VEXBaseUnknown> {
public:
  virtual HRESULT GetInputElements(VEXListValVEXISpecObject_var&, int set) = 0;
  virtual HRESULT GetInputMode(int&) = 0; // 2: there is a second set
};
using VEXIKyDynAnalysis_var = VEXVar<VEXIKyDynAnalysis>;
