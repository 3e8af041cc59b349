/*
 * Hands a picked colour to the colour manager, tells the manager's listeners, and reads the shown
 * colour back from there. A button other than Apply, or closing, ends the panel, but only if the
 * base class has accepted the act.
 */
#include "VEXVisColorEditorPanel.h"

#include "VEXColorManager.h"
#include "VEXEventScope.h"

bool VEXVisColorEditorPanel::UserPick(float red, float green, float blue) {
  VEXColorManager* manager = VEXColorManager::GetColorManager();
  // Without a manager the pick answers false and nothing runs.
  return manager && UserAct([=] {
           manager->SetCurrentColor(red, green, blue);
           manager->DispatchCallbacks(VEXColorManager::NEW_COLOR_CHANGED());
         });
}

bool VEXVisColorEditorPanel::UserPress(VEXDlgDiaButton button) {
  const VEXEventScope event;
  const bool isPressed = VEXDlgDialog::UserPress(button);
  if (isPressed && button != VEXDlgDiaApply)
    RequestDelayedDestruction();
  return isPressed;
}

bool VEXVisColorEditorPanel::UserClose() {
  const VEXEventScope event;
  const bool isClosed = VEXDlgDialog::UserClose();
  if (isClosed)
    RequestDelayedDestruction();
  return isClosed;
}

void VEXVisColorEditorPanel::GetShownColor(int& red, int& green, int& blue) const {
  float r = 0, g = 0, b = 0;
  if (const VEXColorManager* manager = VEXColorManager::GetColorManager())
    manager->GetCurrentColor(r, g, b);
  // The casts cut off fractions, so 0.5 becomes 127. Without a manager the colour is black.
  red = static_cast<int>(r * 255);
  green = static_cast<int>(g * 255);
  blue = static_cast<int>(b * 255);
}
