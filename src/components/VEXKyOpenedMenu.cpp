/*
 * Hands out the contextual menu of a notification after requesting the delayed destruction of each
 * item it holds.
 */
#include "VEXKyOpenedMenu.h"

#include "VEXVueNotification.h"

VEXDlgContextualMenu* VEXKyGetOpenedMenu(VEXNotification* notification) {
  const auto* context = dynamic_cast<VEXContext*>(notification);
  VEXDlgContextualMenu* menu = context ? context->GetContextualMenu() : nullptr;
  if (menu)
    for (VEXDialog* item : menu->GetChildren())
      item->RequestDelayedDestruction();
  return menu;
}
