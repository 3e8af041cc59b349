#include "VEXDlgCheckButton.h"

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

bool VEXDlgCheckButton::UserClick() {
  return UserAct([this] { SetState(GetState() == VEXDlgCheck ? VEXDlgUncheck : VEXDlgCheck, 1); });
}

bool VEXDlgCheckButton::UserDoubleClick() {
  return UserAct([this] {
    UserClick();
    if (UserClick())
      SendNotification(this, GetChkBDoubleClickNotification());
  });
}

void VEXDlgCheckButton::GetSize(int& width, int& height) const {
  width = GetTextWidth(GetCaption().GetLength()) + 20;
  height = VEXSvg::LineHeight;
}

void VEXDlgCheckButton::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  VEXSvg::WriteBox(out, 0, 3, 14, 14);
  if (GetState() == VEXDlgCheck)
    out << "<path d=\"M3 10l3 4l5 -8\" fill=\"none\" stroke=\"#1565c0\" stroke-width=\"2\"/>\n";
  VEXSvg::WriteText(out, 20, 14, GetCaption().ConvertToChar());
}
