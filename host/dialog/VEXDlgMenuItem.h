#pragma once

#include "VEXDialog.h"

/// What stands in a menu or submenu, its parent. The father, often a command far from it, gets the event.
class VEXDlgMenuItem : public VEXClass<VEXDlgMenuItem, VEXDialog> {
public:
  using VEXClass::VEXClass;

  virtual bool CanBeChosen() const { return true; }
  void GetSize(int& width, int& height) const override;
  void WriteSvg(std::ostream&) const override;

protected:
  friend class VEXDlgContextualMenu;
  virtual void Act() {} // it was chosen
  virtual const char* GetMark() const { return ""; }
};
