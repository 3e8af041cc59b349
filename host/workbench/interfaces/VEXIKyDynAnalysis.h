#pragma once

#include "VEXISpecObject.h"

/// An analysis that follows the elements it is made of.
class VEXIKyDynAnalysis : public VEXClass<VEXIKyDynAnalysis, VEXBaseUnknown> {
public:
  virtual HRESULT GetInputElements(VEXListValVEXISpecObject_var&, int set) = 0;
  virtual HRESULT GetInputMode(int& mode) = 0; // 2: there is a second set
};
using VEXIKyDynAnalysis_var = VEXVar<VEXIKyDynAnalysis>;
