#pragma once

#include "VEXDlgContextualMenu.h"

/// The menu that a VEXContext brings, emptied for the receiver's own items. Null when there is none.
VEXDlgContextualMenu* VEXKyGetOpenedMenu(VEXNotification*);

/// An item "itm0", "itm1"... whose events come to the owner.
template <class Item>
Item* VEXKyAddNumberedItem(VEXDlgContextualMenu* menu, int number, const VEXUnicodeString& title, VEXCommand* owner) {
  auto* item = new Item(menu, VEXString("itm") + VEXString(number));
  item->SetTitle(title);
  item->SetFather(owner);
  return item;
}
