#pragma once

#include "VEXDlgMenuItem.h"
#include "VEXDlgSwitch.h"

/// Exclusive among the radio items between two separators. Both that change send, so receivers ask whether it is on.
class VEXDlgRadioItem
    : public VEXClass<VEXDlgRadioItem,
                      VEXDlgExclusiveSwitch<VEXDlgRadioItem, VEXDlgMenuItem, VEXDlgMenuIModifyNotification>> {
public:
  using VEXClass::VEXClass;
  VEXNotification* GetMenuIModifyNotification() { return Event<VEXDlgMenuIModifyNotification>(); }

protected:
  void Act() override { Choose(1); }
  const char* GetMark() const override { return GetState() == VEXDlgCheck ? "\u2022" : ""; }
  std::vector<VEXDlgRadioItem*> GetGroup() const override;
};
