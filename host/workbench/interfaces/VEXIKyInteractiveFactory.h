#pragma once

#include "VEXClass.h"
#include "VEXString.h"

class VEXCallbackManager;
class VEXDialogAgent;

/// Makes selection agents for other libraries of the workbench.
class VEXIKyInteractiveFactory : public VEXClass<VEXIKyInteractiveFactory, VEXBaseUnknown> {
public:
  virtual HRESULT CreateFeatureAndSupportsSelectionAgent(VEXDialogAgent*&, const VEXString& name, unsigned options,
                                                         const char* type, uint64_t behaviour, unsigned long,
                                                         const VEXBaseUnknown_var&, unsigned long) = 0;
  virtual HRESULT GetVorlineSettings(VEXCallbackManager*&) = 0; // with a reference
};
using VEXIKyInteractiveFactory_var = VEXVar<VEXIKyInteractiveFactory>;
