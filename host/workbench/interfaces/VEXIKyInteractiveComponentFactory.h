#pragma once

#include "VEXIKyMaxDeviationOp.h"

/// Makes what commands of the workbench show while they run. Whatever it makes has a reference for the caller.
class VEXIKyInteractiveComponentFactory : public VEXClass<VEXIKyInteractiveComponentFactory, VEXBaseUnknown> {
public:
  virtual VEXIKyMaxDeviationOp* CreateMaxDeviationOp(VEXGeoFactory*) = 0;
};
using VEXIKyInteractiveComponentFactory_var = VEXVar<VEXIKyInteractiveComponentFactory>;

VEXIKyInteractiveComponentFactory* VEXCreateKyInteractiveComponentFactory();
