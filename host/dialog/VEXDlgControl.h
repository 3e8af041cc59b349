#pragma once

#include "VEXDlgContextualMenu.h"

/// What a panel is made of: labels, buttons, fields.
class VEXDlgControl : public VEXClass<VEXDlgControl, VEXDialog> {
public:
  using VEXClass::VEXClass;

  /// 43 m, 45 mm, 46 cm, 47 km, 48 in, 49 ft, 11 deg, 12 rad, 15 grad, 121 none.
  void SetUnit(int unit) { _unit = unit; }
  int GetUnit() const { return _unit; } // 0: never set
  VEXDlgContextualMenu* GetContextualMenu() const { return _menu && !_menu->IsEnding() ? _menu : nullptr; }
  void SetContextualMenu(VEXDlgContextualMenu* menu) { _menu = menu; }
  void SetVisibleTextWidth(int characters) { _textWidth = characters; }
  void SetVisibleTextHeight(int lines) { _textHeight = lines; }
  int GetVisibleTextHeight() const { return _textHeight; }

  virtual bool UserClick(); // takes the focus; buttons act
  VEXDlgContextualMenu* UserContext() override;

protected:
  bool FillsHeight() const override { return false; }
  /// At most so many decimals, -1 for all there are, and no zeros behind the last digit.
  static VEXUnicodeString WriteNumber(double, int decimals);
  int GetTextWidth(int usual) const; // in pixels, for so many characters unless a width was set

private:
  int _unit = 0, _textWidth = 0, _textHeight = 1;
  VEXVar<VEXDlgContextualMenu> _menu;
};
