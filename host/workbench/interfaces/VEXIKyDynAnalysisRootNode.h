#pragma once

#include "VEXISpecObject.h"

/// The feature below which the analyses of a part stand.
class VEXIKyDynAnalysisRootNode : public VEXClass<VEXIKyDynAnalysisRootNode, VEXBaseUnknown> {
public:
  virtual void GetChildren(const char* interfaceName, VEXListValVEXISpecObject_var&) = 0;
  virtual void RemoveChild(const VEXISpecObject_var&) = 0;
};
using VEXIKyDynAnalysisRootNode_var = VEXVar<VEXIKyDynAnalysisRootNode>;
