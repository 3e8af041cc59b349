/*
 * Delivers an event to the listeners of an object and then of its fathers, upwards, before the
 * manager of what is shown gets it.
 */
#include "VEXModelEvents.h"

#include "VEXCallbackManager.h"
#include "VEXVisManager.h"

void VEXModelEvents::Dispatch(VEXNotification& notification) {
  // Each step up asks this extension's GetFatherOf, also for the fathers, so an override must know
  // the whole chain.
  for (VEXBaseUnknown_var at(GetImpl()); at; at = GetFatherOf(at)) {
    at->GetCallbackManager()->DispatchCallbacks(notification.IsA(), &notification);
    if (const auto* events =
            dynamic_cast<const VEXModelEvents*>(static_cast<VEXIModelEvents*>(VEXIModelEvents_var(at)));
        events && events->_dispatcher)
      events->_dispatcher->DispatchCallbacks(VEXNotificationDispatcher::GetConnexion(), &notification);
  }
  VEXVisManager::GetVisManager()->Inform(notification);
}

VEXNotificationDispatcher* VEXModelEvents::GetDispatcher() {
  if (!_dispatcher)
    _dispatcher = VEXVar<VEXNotificationDispatcher>::Take(new VEXNotificationDispatcher);
  return _dispatcher;
}
