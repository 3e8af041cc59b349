/*
 * Sizes a label from the length of its caption and writes it as one line of text.
 */
#include "VEXDlgLabel.h"

#include "VEXSvg.h"

void VEXDlgLabel::GetSize(int& width, int& height) const {
  width = GetTextWidth(GetCaption().GetLength());
  height = VEXSvg::LineHeight;
}

void VEXDlgLabel::WriteSvg(std::ostream& out) const { VEXSvg::WriteText(out, 0, 14, GetCaption().ConvertToChar()); }
