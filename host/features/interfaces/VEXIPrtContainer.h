/*
 * Leads from the container of a part to the part feature and to its general container interface.
 */
#pragma once

#include "VEXClass.h"
#include "VEXISpecObject.h"

/// The container of a part.
class VEXIPrtContainer : public VEXClass<VEXIPrtContainer, VEXBaseUnknown> {
public:
  virtual VEXISpecObject_var GetPart() = 0;
  virtual VEXIContainer_var GetContainer() = 0;
};
using VEXIPrtContainer_var = VEXVar<VEXIPrtContainer>;
