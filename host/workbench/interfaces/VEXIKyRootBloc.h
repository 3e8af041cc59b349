/*
 * Declares access to the blocks of a part as a list, and an update that takes one object.
 */
#pragma once

#include "VEXClass.h"

/// The blocks of a part.
class VEXIKyRootBloc : public VEXClass<VEXIKyRootBloc, VEXBaseUnknown> {
public:
  virtual void GetBlocs(VEXListValVEXBaseUnknown_var&) = 0;
  virtual void Update(const VEXBaseUnknown_var&) = 0;
};
using VEXIKyRootBloc_var = VEXVar<VEXIKyRootBloc>;
