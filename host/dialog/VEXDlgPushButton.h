/*
 * Declares a button that answers a click with one activation event and a hold with a series of
 * repetitive ones. The getters hand out the same notifications that these actions send.
 */
#pragma once

#include "VEXDlgControl.h"

class VEXDlgPushButton : public VEXClass<VEXDlgPushButton, VEXDlgControl> {
public:
  using VEXClass::VEXClass;

  VEXNotification* GetPushBActivateNotification() { return Event<VEXDlgPushBActivateNotification>(); }
  VEXNotification* GetPushBRepetitiveNotification() { return Event<VEXDlgPushBRepetitiveNotification>(); }

  bool UserClick() override;
  bool UserHold(int repeats); // a repetitive event each, and no activation

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
