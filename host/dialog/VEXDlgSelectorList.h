#pragma once

#include "VEXDlgLines.h"

/// A list in which several lines can be selected.
class VEXDlgSelectorList : public VEXClass<VEXDlgSelectorList, VEXDlgLines> {
public:
  using VEXClass::VEXClass;

  void SetSelect(int line); // adds it to the selection
  void ClearSelect() { _selected.clear(); }
  const std::vector<int>& GetSelect() const { return _selected; } // from the top
  VEXNotification* GetListSelectNotification() { return Event<VEXDlgListSelectNotification>(); }

  bool UserSelect(int line, bool extend = false); // extending keeps the others and turns a selected line off

  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  bool FillsHeight() const override { return true; }
};
