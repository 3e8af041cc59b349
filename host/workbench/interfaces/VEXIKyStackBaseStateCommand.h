#pragma once

#include "VEXClass.h"
#include "VEXCommandEnums.h"

class VEXCommand;
class VEXNotification;

/// A state command that others are stacked upon.
class VEXIKyStackBaseStateCommand : public VEXClass<VEXIKyStackBaseStateCommand, VEXBaseUnknown> {
public:
  virtual VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) = 0;
  virtual VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) = 0;
};
using VEXIKyStackBaseStateCommand_var = VEXVar<VEXIKyStackBaseStateCommand>;
