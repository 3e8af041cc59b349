#include "VEXDlgEditor.h"

#include <algorithm>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

void VEXDlgEditor::SetText(const VEXUnicodeString& text, int notify) {
  _text = text;
  if (notify)
    SendNotification(this, GetEditorModifyNotification());
}

double VEXDlgEditor::GetValue() const {
  double value = 0;
  _text.ConvertToNum(value);
  return value;
}

void VEXDlgEditor::SetValue(double value, int notify) { SetText(WriteNumber(value, -1), notify); }

void VEXDlgEditor::SetPrecision(int decimals, int redisplay) {
  _decimals = decimals;
  if (redisplay)
    _text = Limit(_text);
}

/// A number with too many decimals is rounded; anything else stays as it was typed.
VEXUnicodeString VEXDlgEditor::Limit(const VEXUnicodeString& typed) const {
  VEXUnicodeString text = typed;
  if (_maxLength > 0)
    text.CutTo(_maxLength);
  double number = 0, rounded = 0;
  const bool isNumber = std::string(text.ConvertToChar()).find_first_not_of("0123456789+-.eE \t") == std::string::npos;
  if (_decimals < 0 || !isNumber || !text.ConvertToNum(number))
    return text;
  const VEXUnicodeString limited = WriteNumber(number, _decimals);
  limited.ConvertToNum(rounded);
  return rounded == number ? text : limited;
}

bool VEXDlgEditor::UserType(const VEXUnicodeString& text) {
  return UserAct([&] { SetText(Limit(text), 1); });
}

void VEXDlgEditor::FocusComes() { SendNotification(this, GetEditorFocusInNotification()); }

void VEXDlgEditor::GetSize(int& width, int& height) const {
  width = GetTextWidth(10) + 8;
  height = VEXSvg::LineHeight * std::max(GetVisibleTextHeight(), 1) + 4;
}

void VEXDlgEditor::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height);
  VEXSvg::WriteFieldText(out, 16, width, _text.ConvertToChar());
}
