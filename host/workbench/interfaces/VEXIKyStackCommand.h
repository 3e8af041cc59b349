#pragma once

#include "VEXClass.h"

class VEXCommand;
class VEXNotification;

/// A command that lets others be stacked upon it, or not.
class VEXIKyStackCommand : public VEXClass<VEXIKyStackCommand, VEXBaseUnknown> {
public:
  virtual HRESULT AllowManagementInCmdStack(VEXCommand*, VEXNotification*, void*) = 0;
  virtual HRESULT PreventManagementInCmdStack(VEXCommand*, VEXNotification*, void*) = 0;
};
using VEXIKyStackCommand_var = VEXVar<VEXIKyStackCommand>;
