/*
 * Hands out constraints through a list the caller supplies, typed only as VEXBaseUnknown.
 */
#pragma once

#include "VEXClass.h"

/// A set of constraints.
class VEXIBloc : public VEXClass<VEXIBloc, VEXBaseUnknown> {
public:
  virtual void GetConstraints(VEXListValVEXBaseUnknown_var&) = 0;
};
using VEXIBloc_var = VEXVar<VEXIBloc>;
