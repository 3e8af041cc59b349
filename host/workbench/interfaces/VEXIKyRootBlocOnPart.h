#pragma once

#include "VEXClass.h"
#include "VEXIKyRootBloc.h"

/// Leads from a part to its blocks.
class VEXIKyRootBlocOnPart : public VEXClass<VEXIKyRootBlocOnPart, VEXBaseUnknown> {
public:
  virtual void GetRootBloc(VEXIKyRootBloc_var&) = 0;
};
using VEXIKyRootBlocOnPart_var = VEXVar<VEXIKyRootBlocOnPart>;
