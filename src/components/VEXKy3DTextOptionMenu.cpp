/*
 * Fills the menu of the handle as it opens and acts on the choice. Entries hand their index to
 * their callback as data, so the order of the items is also their identity. A push item changes
 * the text and tells the father with _modified and _selected; a check item puts its index into
 * _context and sends that.
 */
#include "VEXDlgCheckItem.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXKy3DTextOption.h"
#include "VEXKyOpenedMenu.h"
#include "VEXMsgCatalog.h"

void VEXKy3DTextOption::ContextualMenu(VEXCommand*, VEXNotification* notification, void*) {
  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  if (menu && _hasContextMenu)
    _hasCheckItems ? FillWithCheckItems(menu) : FillWithPushItems(menu);
}

void VEXKy3DTextOption::FillWithPushItems(VEXDlgContextualMenu* menu) {
  for (int i = 0; i < GetCount(); ++i) {
    const Item& option = _items[static_cast<std::size_t>(i)];
    auto* item = VEXKyAddNumberedItem<VEXDlgPushItem>(menu, i, option.text, this);
    if (i < _minIndex || i > _maxIndex || !option.state)
      item->SetSensitivity(VEXDlgDisable);
    AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), &VEXKy3DTextOption::ActionContextualMenu,
                             VEXDataOfInt(i));
  }
}

void VEXKy3DTextOption::FillWithCheckItems(VEXDlgContextualMenu* menu) {
  const VEXUnicodeString linkOrders = VEXMsgCatalog::BuildMessage("VEXKyDegreeModification", "LinkOrders");
  for (int i = 0; i < GetCount(); ++i) {
    // Separators stand before items 4 and 7: break mode 2 gives the groups 0 to 3, 4 to 6 and 7
    // on, other modes 0 to 3 and 4 on.
    if (_hasSeparators && (i == 4 || (i == 7 && _breakMode == 2)))
      new VEXDlgSeparatorItem(menu, "Separator");
    const VEXUnicodeString& title = _items[static_cast<std::size_t>(i)].text;
    auto* item = VEXKyAddNumberedItem<VEXDlgCheckItem>(menu, i, title, this);
    item->SetState(_checkedItems.Locate(i) ? VEXDlgCheck : VEXDlgUncheck, 0);
    if (!linkOrders.IsEmpty() && title == linkOrders)
      item->SetIconName(_linkOrderStatus ? "I_KyLinkOrders" : "I_KyUnlinkOrders");
    // The items left out still exist, so the others keep their index; continue leaves these
    // without a callback.
    if (_breakMode == 1 && (i == 3 || i == 7 || i == 8)) {
      item->SetState(VEXDlgUncheck, 0);
      item->SetSensitivity(VEXDlgDisable);
      item->SetVisibility(VEXDlgHide);
      continue;
    }
    AddAnalyseNotificationCB(item, item->GetMenuIModifyNotification(), &VEXKy3DTextOption::ActionCheckBtnContextualMenu,
                             VEXDataOfInt(i));
  }
}

void VEXKy3DTextOption::ActionContextualMenu(VEXCommand*, VEXNotification*, void* item) {
  const int chosen = VEXIntOfData(item);
  _isControlOn = _isShiftOn = false;
  // Choosing the shown item again neither accepts nor sends _modified.
  if (chosen != _currentItem) {
    _isAccepted = true;
    _currentItem = chosen;
    SetPosition(_position, 1);
    SendNotification(GetFather(), _modified);
  }
  SendNotification(GetFather(), _selected);
}

void VEXKy3DTextOption::ActionCheckBtnContextualMenu(VEXCommand*, VEXNotification*, void* item) {
  const int chosen = VEXIntOfData(item);
  _isControlOn = _isShiftOn = false;
  // _context exists here, because check items are added only with _hasCheckItems, for which the
  // constructor creates it.
  _context->SetValue(chosen);
  if (chosen != _currentItem) {
    _isAccepted = true;
    _currentItem = chosen;
    SetPosition(_position, 1);
  }
  SendNotification(GetFather(), _context);
}
