#pragma once

#include "VEXDlgFrame.h"

/// A button that shows one icon and opens a palette of check buttons, its children. It does not make them exclusive; a
/// hand reaches them all.
class VEXDlgIconBox : public VEXClass<VEXDlgIconBox, VEXDlgFrame> {
public:
  using VEXClass::VEXClass;

  void SetSelect(int index, int notify) { _selected = index; } // from 0: the icon it shows. It has no event of its own
  int GetSelect() const { return _selected; }

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

private:
  int _selected = 0;
};
