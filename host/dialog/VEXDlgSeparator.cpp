/*
 * Draws a separator as a box filling the area it is given, and asks for only 3 by 3.
 */
#include "VEXDlgSeparator.h"

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

void VEXDlgSeparator::GetSize(int& width, int& height) const { width = height = 3; }

void VEXDlgSeparator::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height);
}
