#pragma once

#include "VEXFillDictionary.h"

class VEXCommand;
class VEXNotification;

/// A command that lets others be stacked upon it, or not.
class VEXIKyStackCommand : public VEXClass<VEXIKyStackCommand, VEXBaseUnknown> {
public:
  virtual HRESULT AllowManagementInCmdStack(VEXCommand*, VEXNotification*, void*) = 0;
  virtual HRESULT PreventManagementInCmdStack(VEXCommand*, VEXNotification*, void*) = 0;
};
using VEXIKyStackCommand_var = VEXVar<VEXIKyStackCommand>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyStackCommand : public VEXTIE<VEXIKyStackCommand, Class> {
public:
  using VEXTIE<VEXIKyStackCommand, Class>::VEXTIE;
  HRESULT AllowManagementInCmdStack(VEXCommand* from, VEXNotification* notification, void* data) override {
    return this->Self()->AllowManagementInCmdStack(from, notification, data);
  }
  HRESULT PreventManagementInCmdStack(VEXCommand* from, VEXNotification* notification, void* data) override {
    return this->Self()->PreventManagementInCmdStack(from, notification, data);
  }
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyStackCommand(object); }
};
