#pragma once

#include "VEXDlgFrame.h"

/// A page of a VEXDlgTabContainer, its parent. One that isn't selected can't be reached.
class VEXDlgTabPage : public VEXClass<VEXDlgTabPage, VEXDlgFrame> {
public:
  using VEXClass::VEXClass;

protected:
  bool IsOpen() const override;
};
