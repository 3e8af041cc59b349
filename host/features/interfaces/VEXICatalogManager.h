#pragma once

#include "VEXClass.h"
#include "VEXUnicodeString.h"

/// Opens the catalogues in which start-ups are found.
class VEXICatalogManager : public VEXClass<VEXICatalogManager, VEXBaseUnknown> {
public:
  virtual VEXBaseUnknown* OpenCatalogue(const VEXUnicodeString& name, const char* client) = 0; // with a reference
};
using VEXICatalogManager_var = VEXVar<VEXICatalogManager>;
