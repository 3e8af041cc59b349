/*
 * Declares a factory interface through which an analysis is deleted, with the document given by a
 * separate call.
 */
#pragma once

#include "VEXISpecObject.h"

class VEXDocument;

/// Ends analyses that follow their elements.
class VEXIKyDynAnalysisFactory : public VEXClass<VEXIKyDynAnalysisFactory, VEXBaseUnknown> {
public:
  virtual void SetDocument(VEXDocument*) = 0;
  virtual HRESULT Delete(const VEXISpecObject_var&) = 0;
};
using VEXIKyDynAnalysisFactory_var = VEXVar<VEXIKyDynAnalysisFactory>;
