/*
 * Holds the colour that the user picks and accepts a pick only while the panel can be reached.
 */
#include "VEXColorEditorPanel.h"

#include <algorithm>

void VEXColorEditorPanel::SetSelectedColor(int red, int green, int blue) {
  // Out of range values move to the nearest end: 300 becomes 255.
  _red = std::clamp(red, 0, 255);
  _green = std::clamp(green, 0, 255);
  _blue = std::clamp(blue, 0, 255);
}

void VEXColorEditorPanel::GetSelectedColor(int& red, int& green, int& blue) const {
  red = _red;
  green = _green;
  blue = _blue;
}

bool VEXColorEditorPanel::UserPick(int red, int green, int blue) {
  return UserAct([=, this] { SetSelectedColor(red, green, blue); });
}
