#pragma once

#include "VEXNotification.h"

// One class an event, none derived from another: subscriptions match by class and sender.
class VEXDlgWindCloseNotification : public VEXClass<VEXDlgWindCloseNotification, VEXNotification> {};
class VEXDlgWindSizeNotification : public VEXClass<VEXDlgWindSizeNotification, VEXNotification> {};
