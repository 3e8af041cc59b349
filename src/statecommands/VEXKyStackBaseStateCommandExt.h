#pragma once

#include "VEXCommandEnums.h"
#include "VEXSO.h"

class VEXCommand;
class VEXKyBaseStateCommand;
class VEXNotification;

/// Takes part when a command of the workbench gives way to another one and comes back: what was selected then is
/// selected again, unless people have selected something else meanwhile. What is being converted always is.
class VEXKyStackBaseStateCommandExt : public VEXClass<VEXKyStackBaseStateCommandExt, VEXBaseUnknown> {
public:
  static constexpr const char* Extends = "VEXKyBaseStateCommand";

  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*);
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*);

  /// Whether the host's stack of commands has a say; prevented once, it has it again when the command has come back.
  HRESULT AllowManagementInCmdStack(VEXCommand*, VEXNotification*, void*) { return _isManaged = 1, S_OK; }
  HRESULT PreventManagementInCmdStack(VEXCommand*, VEXNotification*, void*) { return _isManaged = 0, S_OK; }

private:
  VEXKyBaseStateCommand* GetCommand() const;
  void BufferCSO(const VEXKyBaseStateCommand*);
  /// Of the same size, with something in common.
  static bool IsFormer(const VEXSO& selected, const VEXSO& buffered);

  unsigned char _isManaged = 1;
  VEXSO_var _buffered; // while the command is away
};
