/*
 * Keeps a selection of several lines and draws the lines that fit completely into the area.
 * UserSelect changes the selection and sends the event, while SetSelect only changes it. Both
 * leave _selected ascending and without duplicates, which the binary searches need.
 */
#include "VEXDlgSelectorList.h"

#include <algorithm>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

void VEXDlgSelectorList::SetSelect(int line) {
  const auto place = std::lower_bound(_selected.begin(), _selected.end(), line);
  if (HasLine(line) && (place == _selected.end() || *place != line))
    _selected.insert(place, line);
}

bool VEXDlgSelectorList::UserSelect(int line, bool extend) {
  // A line that does not exist is refused before UserAct. With 1 and 3 selected, extending by 3
  // leaves 1, while extending by 2 gives 1, 2, 3.
  return HasLine(line) && UserAct([this, line, extend] {
           if (!extend)
             _selected = {line};
           else if (!std::erase(_selected, line))
             SetSelect(line);
           SendNotification(this, GetListSelectNotification());
         });
}

void VEXDlgSelectorList::GetSize(int& width, int& height) const {
  // Room for at least ten characters and one line, so an empty list remains visible.
  width = GetTextWidth(std::max(GetLongestLine(), 10)) + 8;
  height = VEXSvg::LineHeight * std::max(GetVisibleTextHeight(), 1) + 4;
}

void VEXDlgSelectorList::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height);
  for (int line = 0, y = 2; line < GetLineCount() && y + VEXSvg::LineHeight <= height;
       ++line, y += VEXSvg::LineHeight) {
    if (std::binary_search(_selected.begin(), _selected.end(), line))
      out << "<rect x=\"1\" y=\"" << y << "\" width=\"" << width - 2 << "\" height=\"" << VEXSvg::LineHeight
          << "\" fill=\"#bbdefb\"/>\n";
    VEXSvg::WriteFieldText(out, y + 14, width, GetLine(line).ConvertToChar());
  }
}
