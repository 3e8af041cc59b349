/*
 * Combines menus as ordered sets whose items are the same only when every field is equal.
 */
#include "VEXGuiContextualMenuData.h"

#include <algorithm>

bool VEXGuiContextualMenuData::Has(const Item& item) const {
  return std::find(_items.begin(), _items.end(), item) != _items.end();
}

VEXGuiContextualMenuData operator|(VEXGuiContextualMenuData left, const VEXGuiContextualMenuData& right) {
  // New items go to the end: A, B joined with B, C gives A, B, C.
  for (const VEXGuiContextualMenuData::Item& item : right._items)
    if (!left.Has(item))
      left._items.push_back(item);
  return left;
}

VEXGuiContextualMenuData operator&(VEXGuiContextualMenuData left, const VEXGuiContextualMenuData& right) {
  std::erase_if(left._items, [&right](const auto& item) { return !right.Has(item); });
  return left;
}
