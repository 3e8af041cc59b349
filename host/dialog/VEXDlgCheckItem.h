#pragma once

#include "VEXDlgMenuItem.h"
#include "VEXDlgSwitch.h"

class VEXDlgCheckItem : public VEXClass<VEXDlgCheckItem, VEXDlgSwitch<VEXDlgMenuItem, VEXDlgMenuIModifyNotification>> {
public:
  using VEXClass::VEXClass;
  VEXNotification* GetMenuIModifyNotification() { return Event<VEXDlgMenuIModifyNotification>(); }

protected:
  void Act() override { SetState(GetState() == VEXDlgCheck ? VEXDlgUncheck : VEXDlgCheck, 1); }
  const char* GetMark() const override { return GetState() == VEXDlgCheck ? "\u2713" : ""; }
};
