#pragma once

#include "VEXDlgCheckButton.h"
#include "VEXKyNotification.h"

/// The notification's value is 1 after a double click and 0 after a single one.
class VEXKyDoubleClickPushButtonNotification
    : public VEXClass<VEXKyDoubleClickPushButtonNotification, VEXKyNotification> {};

/// A button that only a double click turns on; a single click turns it off. A double click sends for each of its
/// clicks, too: 0, 0, 1.
class VEXKyDoubleClickPushButton : public VEXClass<VEXKyDoubleClickPushButton, VEXDlgCheckButton> {
public:
  VEXKyDoubleClickPushButton(VEXDialog* parent, const VEXString& name, std::uint64_t style);
  VEXKyDoubleClickPushButton(const VEXKyDoubleClickPushButton&) = delete;

  /// Mode 1 does what a double click (on) or a single one does, and sends. Any other mode just takes the state.
  void SetState(unsigned long state, unsigned char on, int mode);
  void DoubleClickCB(VEXCommand*, VEXNotification*, void* on);
};
