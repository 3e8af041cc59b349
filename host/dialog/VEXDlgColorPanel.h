#pragma once

#include "VEXDlgDialog.h"

/// What the panels that choose a colour have in common: OK, Apply and Cancel in any style, and a patch of the colour.
class VEXDlgColorPanel : public VEXClass<VEXDlgColorPanel, VEXDlgDialog> {
public:
  using VEXClass::VEXClass;
  bool HasButton(VEXDlgDiaButton button) const override { return button != VEXDlgDiaClose; }
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  virtual void GetShownColor(int& red, int& green, int& blue) const = 0;
};
