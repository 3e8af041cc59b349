#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

class VEXDocument;

/// Handles the analyses of a part. Asked of its container.
class VEXIKyDynAnalysisFactory : public VEXClass<VEXIKyDynAnalysisFactory, VEXBaseUnknown> {
public:
  virtual void SetDocument(VEXDocument*) = 0;
  virtual HRESULT Delete(const VEXISpecObject_var&) = 0;
};
using VEXIKyDynAnalysisFactory_var = VEXVar<VEXIKyDynAnalysisFactory>;
