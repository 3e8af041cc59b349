#include "VEXDlgColorPanel.h"

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

namespace {
constexpr int Patch = 60, PanelMargin = 12;
} // namespace

void VEXDlgColorPanel::GetSize(int& width, int& height) const {
  VEXDlgDialog::GetSize(width, height);
  height += Patch;
}

void VEXDlgColorPanel::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  VEXDlgDialog::WriteSvg(out);
  int width = 0, height = 0, red = 0, green = 0, blue = 0;
  GetSize(width, height);
  GetShownColor(red, green, blue);
  const std::string fill =
      "fill=\"rgb(" + std::to_string(red) + "," + std::to_string(green) + "," + std::to_string(blue) + ")\"";
  VEXSvg::WriteBox(out, PanelMargin, HeadHeight + PanelMargin, width - 2 * PanelMargin, Patch - PanelMargin,
                   fill.c_str());
}
