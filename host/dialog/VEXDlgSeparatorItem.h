/*
 * Declares a menu entry that is drawn and takes up space but cannot be chosen.
 */
#pragma once

#include "VEXDlgMenuItem.h"

class VEXDlgSeparatorItem : public VEXClass<VEXDlgSeparatorItem, VEXDlgMenuItem> {
public:
  using VEXClass::VEXClass;
  bool CanBeChosen() const override { return false; }
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;
};
