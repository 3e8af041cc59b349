/*
 * Routes double clicks and plain modifications of a check button into one callback, whose data, 1
 * or 0, decides both the state shown and the value sent to the father.
 */
#include "VEXKyDoubleClickPushButton.h"

VEXKyDoubleClickPushButton::VEXKyDoubleClickPushButton(VEXDialog* parent, const VEXString& name, std::uint64_t style)
    : VEXClass(parent, name, style) {
  AddAnalyseNotificationCB(this, GetChkBDoubleClickNotification(), &VEXKyDoubleClickPushButton::DoubleClickCB,
                           VEXDataOfInt(1));
  AddAnalyseNotificationCB(this, GetChkBModifyNotification(), &VEXKyDoubleClickPushButton::DoubleClickCB,
                           VEXDataOfInt(0));
}

void VEXKyDoubleClickPushButton::SetState(unsigned long state, unsigned char on, int mode) {
  if (mode == 1)
    DoubleClickCB(nullptr, nullptr, VEXDataOfInt(on));
  else
    VEXDlgCheckButton::SetState(state, 0);
}

void VEXKyDoubleClickPushButton::DoubleClickCB(VEXCommand*, VEXNotification*, void* on) {
  // The base class is named here because this class's own three-argument SetState hides the
  // inherited one with two.
  VEXDlgCheckButton::SetState(on ? VEXDlgCheck : VEXDlgUncheck, 0);
  auto* notification = Event<VEXKyDoubleClickPushButtonNotification>();
  notification->SetValue(on ? 1 : 0);
  SendNotification(GetFather(), notification);
}
