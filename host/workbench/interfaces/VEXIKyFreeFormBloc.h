/*
 * Applies and removes constraints one at a time; both calls return void, so no result code reports
 * a failure.
 */
#pragma once

#include "VEXClass.h"
#include "VEXICst.h"

/// A block that applies its constraints.
class VEXIKyFreeFormBloc : public VEXClass<VEXIKyFreeFormBloc, VEXBaseUnknown> {
public:
  virtual void ApplyConstraint(VEXICst*) = 0;
  virtual void RemoveConstraint(VEXICst*, int) = 0;
};
using VEXIKyFreeFormBloc_var = VEXVar<VEXIKyFreeFormBloc>;
