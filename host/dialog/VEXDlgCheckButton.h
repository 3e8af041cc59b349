#pragma once

#include "VEXDlgControl.h"
#include "VEXDlgSwitch.h"

class VEXDlgCheckButton
    : public VEXClass<VEXDlgCheckButton, VEXDlgSwitch<VEXDlgControl, VEXDlgChkBModifyNotification>> {
public:
  using VEXClass::VEXClass;

  VEXNotification* GetChkBModifyNotification() { return Event<VEXDlgChkBModifyNotification>(); }
  VEXNotification* GetChkBDoubleClickNotification() { return Event<VEXDlgChkBDoubleClickNotification>(); }

  bool UserClick() override;
  bool UserDoubleClick(); // two clicks, then its own event

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
