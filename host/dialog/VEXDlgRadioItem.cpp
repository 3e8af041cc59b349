/*
 * Finds the radio items that share a stretch between separators with this one.
 */
#include "VEXDlgRadioItem.h"

#include "VEXDlgSeparatorItem.h"

std::vector<VEXDlgRadioItem*> VEXDlgRadioItem::GetGroup() const {
  std::vector<VEXDlgRadioItem*> group;
  bool isOurs = false;
  if (!GetParent())
    return group;
  for (VEXDialog* sibling : GetParent()->GetChildren()) {
    // A separator before this item starts the group afresh, one behind it ends the search. In A,
    // B, separator, C, D the group of C is C and D.
    if (dynamic_cast<VEXDlgSeparatorItem*>(sibling)) {
      if (isOurs)
        break;
      group.clear();
    } else if (auto* radio = dynamic_cast<VEXDlgRadioItem*>(sibling))
      group.push_back(radio);
    isOurs |= sibling == this;
  }
  return group;
}
