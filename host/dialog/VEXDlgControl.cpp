#include "VEXDlgControl.h"

#include "VEXSvg.h"

bool VEXDlgControl::UserClick() {
  return UserAct([] {});
}

VEXDlgContextualMenu* VEXDlgControl::UserContext() {
  VEXDlgContextualMenu* menu = GetContextualMenu();
  if (!menu)
    return VEXDialog::UserContext();
  return UserAct([menu] { menu->PopUp(); }) ? VEXDlgContextualMenu::GetOpened() : nullptr;
}

VEXUnicodeString VEXDlgControl::WriteNumber(double value, int decimals) {
  VEXUnicodeString text;
  text.BuildFromNum(value, decimals < 0 ? "%.15g" : ("%." + std::to_string(decimals) + "f").c_str());
  if (decimals <= 0)
    return text;
  const std::string digits = text.ConvertToChar();
  const std::size_t last = digits.find_last_not_of('0');
  text.CutTo(static_cast<int>(digits[last] == '.' ? last : last + 1));
  return text;
}

int VEXDlgControl::GetTextWidth(int usual) const {
  return VEXSvg::CharacterWidth * (_textWidth > 0 ? _textWidth : usual);
}
