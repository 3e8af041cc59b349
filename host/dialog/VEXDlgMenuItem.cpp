/*
 * Sizes and draws a menu item as a mark, supplied by subclasses through GetMark, followed by the
 * caption in a column of its own.
 */
#include "VEXDlgMenuItem.h"

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

void VEXDlgMenuItem::GetSize(int& width, int& height) const {
  width = VEXSvg::CharacterWidth * GetCaption().GetLength() + 34;
  height = VEXSvg::LineHeight;
}

void VEXDlgMenuItem::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  VEXSvg::WriteText(out, 7, 14, GetMark());
  VEXSvg::WriteText(out, 24, 14, GetCaption().ConvertToChar());
}
