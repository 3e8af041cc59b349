/*
 * Turns clicks and holds into notifications and draws the button with its caption centred. Both
 * actions are handed to UserAct as functions.
 */
#include "VEXDlgPushButton.h"

#include "VEXPlainNumbers.h"
#include "VEXSvg.h"

bool VEXDlgPushButton::UserClick() {
  return UserAct([this] { SendNotification(this, GetPushBActivateNotification()); });
}

bool VEXDlgPushButton::UserHold(int repeats) {
  return UserAct([this, repeats] {
    // Asked again before each event, because a receiver may have made the button unreachable; the
    // remaining repeats are then dropped.
    for (int i = 0; i < repeats && IsReachable(); ++i)
      SendNotification(this, GetPushBRepetitiveNotification());
  });
}

void VEXDlgPushButton::GetSize(int& width, int& height) const {
  width = GetTextWidth(GetCaption().GetLength()) + 14;
  height = VEXSvg::LineHeight + 4;
}

void VEXDlgPushButton::WriteSvg(std::ostream& out) const {
  const VEXPlainNumbers plain(out);
  int width = 0, height = 0;
  GetArea(width, height);
  VEXSvg::WriteBox(out, 0, 0, width, height, "fill=\"#eceff1\" rx=\"3\"");
  VEXSvg::WriteText(out, width / 2.0, 16, GetCaption().ConvertToChar(), "text-anchor=\"middle\"");
}
