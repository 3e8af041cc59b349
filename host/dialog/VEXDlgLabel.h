/*
 * Declares a control that is nothing but its caption, without events of its own.
 */
#pragma once

#include "VEXDlgControl.h"

class VEXDlgLabel : public VEXClass<VEXDlgLabel, VEXDlgControl> {
public:
  using VEXClass::VEXClass;
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
