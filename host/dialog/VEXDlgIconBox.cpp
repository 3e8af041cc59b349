/*
 * Draws the closed box as a small button with the caption of the selected child and an arrow at
 * its right edge. The natural size and the picture both take that caption from FindShown.
 */
#include "VEXDlgIconBox.h"

#include <algorithm>

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {
VEXUnicodeString FindShown(const VEXDlgIconBox& box) {
  const std::vector<VEXDialog*> icons = box.GetChildren();
  // A negative selection becomes a huge index here, so the one comparison below sends it, like an
  // index past the end, to the empty caption.
  const auto index = static_cast<std::size_t>(box.GetSelect());
  return index < icons.size() ? icons[index]->GetCaption() : VEXUnicodeString();
}
} // namespace

void VEXDlgIconBox::GetSize(int& width, int& height) const {
  width = VEXSvg::CharacterWidth * std::max(FindShown(*this).GetLength(), 3) + 30;
  height = VEXSvg::LineHeight + 4;
}

/// The palette is closed.
void VEXDlgIconBox::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height, "fill=\"#eceff1\" rx=\"3\"");
  VEXSvg::WriteText(out, 7, 16, FindShown(*this).ConvertToChar());
  out << "<path d=\"M" << width - 14 << " 8l5 4l-5 4z\" fill=\"#546e7a\"/>\n";
}
