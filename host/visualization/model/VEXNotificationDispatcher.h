#pragma once

#include "VEXCallbackManager.h"
#include "VEXNotification.h"

/// Passes on the model events of an object and of all below it, whatever their kind: one subscription hears them all.
class VEXNotificationDispatcher : public VEXClass<VEXNotificationDispatcher, VEXCallbackManager> {
public:
  static const char* GetConnexion() { return "VEXNotificationDispatcher::CONNEXION"; } // the event it publishes
};
