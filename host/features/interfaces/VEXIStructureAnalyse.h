#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The components of a feature that answer an interface.
class VEXIStructureAnalyse : public VEXClass<VEXIStructureAnalyse, VEXBaseUnknown> {
public:
  virtual void GetComponents(const char* interfaceName, VEXListValVEXISpecObject_var&) = 0;
};
using VEXIStructureAnalyse_var = VEXVar<VEXIStructureAnalyse>;
