/*
 * Puts application items into the menu of a selector field and sends the field's father an event
 * for each one announced. The events are kept beside their titles until the item is removed or
 * this object ends, and then go to the cleaner, which deletes them when the transaction ends.
 */
#include "VEXKySelectorItems.h"

#include <algorithm>

#include "VEXCleaner.h"

VEXKySelectorItems::~VEXKySelectorItems() {
  for (const Item& item : _items)
    VEXCleaner::DeleteOnTransactionEnd(item.event);
}

HRESULT VEXKySelectorItems::Add(const VEXUnicodeString& title, const VEXString& name, VEXNotification* notification) {
  if (notification)
    _field.AddExternalApplicationContextualItem(title, name, notification);
  Announce(title, notification);
  return notification ? S_OK : E_FAIL;
}

void VEXKySelectorItems::Announce(const VEXUnicodeString& title, VEXNotification* notification) {
  auto* event = new VEXKyDlgSelectorExternAppliCtxItemEventNotification;
  event->SetExternAppliNotif(notification);
  // Recorded before it is sent, so that a father who reacts by removing this title finds the
  // entry.
  _items.push_back({title, event});
  _field.SendNotification(_field.GetFather(), event);
}

HRESULT VEXKySelectorItems::Remove(const VEXUnicodeString& title) {
  const HRESULT removed = _field.RemoveExternalApplicationContextualItem(title);
  // The entry here is looked up whatever the field answered, and the caller gets the field's
  // answer.
  const auto item =
      std::find_if(_items.begin(), _items.end(), [&title](const Item& one) { return one.title == title; });
  if (item != _items.end()) {
    VEXCleaner::DeleteOnTransactionEnd(item->event);
    _items.erase(item);
  }
  return removed;
}

unsigned char VEXKySelectorItems::GetOption(const VEXGuiContextualMenuData& menu) {
  const VEXGuiContextualMenuData empty(nullptr, nullptr, "", "", "");
  const VEXGuiContextualMenuData remove(nullptr, "VEXPHKRemoveMenu", "", "", "");
  return !(empty & menu) && !(menu == remove);
}

unsigned char VEXKySelectorItems::GetMenuStatus(const VEXGuiCommandStackFrame& field) {
  const VEXDlgContextualMenu* menu = field.GetContextualMenu();
  return menu && menu->GetVisibility() == VEXDlgShow && field.GetSensitivity() == VEXDlgEnable;
}
