#include "VEXDlgCombo.h"

#include <algorithm>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

void VEXDlgCombo::SetSelect(int line, int notify) {
  if (line == -1)
    _selected.clear();
  else if (HasLine(line))
    _selected = {line};
  else
    return;
  if (notify)
    SendNotification(this, GetComboSelectNotification());
}

bool VEXDlgCombo::UserSelect(int line) {
  return HasLine(line) && UserAct([this, line] { SetSelect(line, 1); });
}

void VEXDlgCombo::GetSize(int& width, int& height) const {
  width = GetTextWidth(std::max(GetLongestLine(), 5)) + 24;
  height = VEXSvg::LineHeight + 4;
}

void VEXDlgCombo::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height);
  VEXSvg::WriteFieldText(out, 16, width - 15, GetLine(GetSelect()).ConvertToChar());
  out << "<path d=\"M" << width - 15 << " 10l5 5l5 -5z\" fill=\"#546e7a\"/>\n";
}
