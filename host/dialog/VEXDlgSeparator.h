/*
 * Declares a separator control that overrides only its size and its drawing.
 */
#pragma once

#include "VEXDlgControl.h"

class VEXDlgSeparator : public VEXClass<VEXDlgSeparator, VEXDlgControl> {
public:
  using VEXClass::VEXClass;
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
