#pragma once

#include "VEXCommand.h"

/// What comes with a notification, asked of its sender: the mouse event, the line under the mouse, what was hit. Null
/// possible.
template <class T>
VEXVar<T> VEXGetCompanion(VEXCommand* sender, VEXNotification* notification, const char* name = T::ClassName()) {
  return VEXVar<T>(VEXBaseUnknown_var::Take(sender ? sender->SendCommandSpecificObject(name, notification) : nullptr));
}
