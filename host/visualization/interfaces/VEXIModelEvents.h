#pragma once

#include "VEXNotificationDispatcher.h"

/// Through it an object tells the world that it has changed.
class VEXIModelEvents : public VEXClass<VEXIModelEvents, VEXBaseUnknown> {
public:
  /// Delivers at once to who listens to the object, for an event named as the notification's class; then what shows the
  /// object is brought up to date before it is looked at again.
  virtual void Dispatch(VEXNotification&) = 0;
  /// Publishes these events, and those of everything below the object, under one name. It ends with the object.
  virtual VEXNotificationDispatcher* GetDispatcher() = 0;
};

using VEXIModelEvents_var = VEXVar<VEXIModelEvents>;
