/*
 * Keeps lines of text together with the indices of the selected ones, so that the selection stays
 * on the same texts when lines come and go. Indices that match no line are ignored.
 */
#include "VEXDlgLines.h"

#include <algorithm>

void VEXDlgLines::SetLine(const VEXUnicodeString& text, int line, int flag) {
  const int count = GetLineCount();
  if (flag == Replace && HasLine(line))
    _lines[static_cast<std::size_t>(line)] = text;
  else if (flag == Replace ? line == count : flag == Insert && (line == -1 || line == count))
    _lines.push_back(text);
  else if (flag == Insert && HasLine(line)) {
    _lines.insert(_lines.begin() + line, text);
    for (int& selected : _selected)
      selected += selected >= line;
  }
}

VEXUnicodeString VEXDlgLines::GetLine(int line) const {
  return HasLine(line) ? _lines[static_cast<std::size_t>(line)] : VEXUnicodeString();
}

void VEXDlgLines::RemoveLine(int line) {
  if (!HasLine(line))
    return;
  _lines.erase(_lines.begin() + line);
  // The removed line leaves the selection before higher indices move down, or its index would then
  // denote the next line.
  std::erase(_selected, line);
  for (int& selected : _selected)
    selected -= selected > line;
}

void VEXDlgLines::ClearLine() {
  _lines.clear();
  _selected.clear();
}

int VEXDlgLines::GetLongestLine() const {
  int longest = 0;
  for (const VEXUnicodeString& line : _lines)
    longest = std::max(longest, line.GetLength());
  return longest;
}
