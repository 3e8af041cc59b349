/*
 * Declares a menu item that keeps no state of its own: when it is chosen, Act sends the activation
 * event.
 */
#pragma once

#include "VEXDlgMenuItem.h"

class VEXDlgPushItem : public VEXClass<VEXDlgPushItem, VEXDlgMenuItem> {
public:
  using VEXClass::VEXClass;
  VEXNotification* GetMenuIActivateNotification() { return Event<VEXDlgMenuIActivateNotification>(); }

protected:
  void Act() override { SendNotification(this, GetMenuIActivateNotification()); }
};
