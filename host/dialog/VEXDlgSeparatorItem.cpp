/*
 * Gives a menu separator its fixed size and draws one line.
 */
#include "VEXDlgSeparatorItem.h"

void VEXDlgSeparatorItem::GetSize(int& width, int& height) const {
  width = 40;
  height = 7;
}

void VEXDlgSeparatorItem::WriteSvg(std::ostream& out) const { out << "<path d=\"M4 3.5h72\" stroke=\"#90a4ae\"/>\n"; }
