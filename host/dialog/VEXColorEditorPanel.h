#pragma once

#include "VEXDlgColorPanel.h"

/// Lets the user choose a colour, 0 to 255 each. Its owner reads the colour and ends it.
class VEXColorEditorPanel : public VEXClass<VEXColorEditorPanel, VEXDlgColorPanel> {
public:
  using VEXClass::VEXClass;

  void SetSelectedColor(int red, int green, int blue);
  void GetSelectedColor(int& red, int& green, int& blue) const;

  bool UserPick(int red, int green, int blue);

protected:
  void GetShownColor(int& red, int& green, int& blue) const override { GetSelectedColor(red, green, blue); }

private:
  int _red = 0, _green = 0, _blue = 0;
};
