#pragma once

#include <vector>

#include "VEXUnicodeString.h"

/// Which items the menu of a field has: an ordered set, made of single ones.
class VEXGuiContextualMenuData {
public:
  struct Item {
    std::string category, menu, id;
    VEXUnicodeString title, help;
    friend bool operator==(const Item&, const Item&) = default;
  };

  VEXGuiContextualMenuData(const char* category, const char* menu, const VEXString& id, const VEXUnicodeString& title,
                           const VEXUnicodeString& help)
      : _items{{category ? category : "", menu ? menu : "", id.ConvertToChar(), title, help}} {}

  static VEXGuiContextualMenuData None() { return VEXGuiContextualMenuData(); }

  const std::vector<Item>& GetItems() const { return _items; }
  operator unsigned char() const { return !_items.empty(); } // also one of empty fields is an item

  friend VEXGuiContextualMenuData operator|(VEXGuiContextualMenuData left, const VEXGuiContextualMenuData& right);
  friend VEXGuiContextualMenuData operator&(VEXGuiContextualMenuData left, const VEXGuiContextualMenuData& right);
  friend bool operator==(const VEXGuiContextualMenuData&, const VEXGuiContextualMenuData&) = default;

private:
  VEXGuiContextualMenuData() = default;
  bool Has(const Item&) const;

  std::vector<Item> _items;
};
