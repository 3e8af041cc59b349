#pragma once

#include <vector>

#include "VEXGuiCommandStackFrame.h"
#include "VEXKyDlgSelectorNotifications.h"

/// The items that the application has put into the menu of a selector field. The field tells its father of each.
class VEXKySelectorItems {
public:
  explicit VEXKySelectorItems(VEXGuiCommandStackFrame& field) : _field(field) {}
  VEXKySelectorItems(const VEXKySelectorItems&) = delete;
  VEXKySelectorItems& operator=(const VEXKySelectorItems&) = delete;
  ~VEXKySelectorItems();

  HRESULT Add(const VEXUnicodeString& title, const VEXString& name, VEXNotification*);
  HRESULT Remove(const VEXUnicodeString& title); // the first one of that title
  void Announce(const VEXUnicodeString& title, VEXNotification*);

  /// What the host's field wants to know of its menu: whether that has more than the item that empties the field.
  static unsigned char GetOption(const VEXGuiContextualMenuData&);
  /// 1 when the menu is open and the field can be used.
  static unsigned char GetMenuStatus(const VEXGuiCommandStackFrame&);

private:
  struct Item {
    VEXUnicodeString title;
    VEXKyDlgSelectorExternAppliCtxItemEventNotification* event;
  };
  VEXGuiCommandStackFrame& _field;
  std::vector<Item> _items;
};
