/*
 * Carries a notification from the object up through its fathers, running the callbacks of each,
 * and then informs the visualization manager once.
 */
#include "VEXModelEvents.h"

#include "VEXCallbackManager.h"
#include "VEXVisManager.h"

void VEXModelEvents::Dispatch(VEXNotification& notification) {
  for (VEXBaseUnknown_var at(GetImpl()); at; at = GetFatherOf(at))
    at->GetCallbackManager()->DispatchCallbacks(notification.IsA(), &notification);
  VEXVisManager::GetVisManager()->Inform(notification);
}
