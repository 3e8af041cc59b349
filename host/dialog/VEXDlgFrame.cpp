#include "VEXDlgFrame.h"

#include <algorithm>

#include "VEXDlgLayout.h"
#include "VEXSvg.h"

namespace {
constexpr int Border = 4, TitleHeight = 16;

int HeadOf(const VEXDlgFrame& frame) { return frame.GetTitle().IsEmpty() ? Border : TitleHeight; }
bool IsPlain(const VEXDlgFrame& frame) { return (frame.GetStyle() & 0x80000) != 0; }
} // namespace

void VEXDlgFrame::GetSize(int& width, int& height) const {
  VEXDialog::GetSize(width, height);
  if (IsPlain(*this))
    return;
  width = std::max(width, VEXSvg::CharacterWidth * GetTitle().GetLength() + Border) + 2 * Border;
  height += HeadOf(*this) + Border;
}

void VEXDlgFrame::WriteSvg(std::ostream& out) const {
  if (IsPlain(*this)) {
    VEXDialog::WriteSvg(out);
    return;
  }
  int width = 0, height = 0;
  GetArea(width, height);
  const int head = HeadOf(*this);
  VEXSvg::WriteBox(out, 0, head / 2.0, width, height - head / 2.0, "fill=\"none\" rx=\"3\"");
  if (!GetTitle().IsEmpty())
    VEXSvg::WriteText(out, 2 * Border, 12, GetTitle().ConvertToChar(),
                      "paint-order=\"stroke\" stroke=\"#f5f5f5\" stroke-width=\"6\"");
  out << "<g transform=\"translate(" << Border << ' ' << head << ")\">\n";
  VEXDlgLayout(*this).WriteSvg(out, width - 2 * Border, height - head - Border);
  out << "</g>\n";
}
