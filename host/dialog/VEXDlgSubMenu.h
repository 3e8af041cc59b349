#pragma once

#include "VEXDlgMenuItem.h"

/// An item that opens further items, which are built in it.
class VEXDlgSubMenu : public VEXClass<VEXDlgSubMenu, VEXDlgMenuItem> {
public:
  using VEXClass::VEXClass;
  bool CanBeChosen() const override { return false; }

protected:
  const char* GetMark() const override { return "\u25B8"; }
};
