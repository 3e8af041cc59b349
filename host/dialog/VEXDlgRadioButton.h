#pragma once

#include "VEXDlgControl.h"
#include "VEXDlgSwitch.h"

/// Exclusive among the radio buttons of its parent.
class VEXDlgRadioButton
    : public VEXClass<VEXDlgRadioButton,
                      VEXDlgExclusiveSwitch<VEXDlgRadioButton, VEXDlgControl, VEXDlgRadBModifyNotification>> {
public:
  using VEXClass::VEXClass;

  VEXNotification* GetRadBModifyNotification() { return Event<VEXDlgRadBModifyNotification>(); }

  bool UserClick() override; // sends also when it is on already

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  std::vector<VEXDlgRadioButton*> GetGroup() const override;
};
