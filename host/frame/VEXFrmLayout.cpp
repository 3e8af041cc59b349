/*
 * Keeps the windows in order of use and, when the last one in the list changes, moves viewer and
 * editor along before telling the listeners.
 */
#include "VEXFrmLayout.h"

#include "VEXApplicationFrame.h"
#include "VEXFrmEditor.h"
#include "VEXFrmWindow.h"

VEXFrmLayout* VEXFrmLayout::GetCurrentLayout() {
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  return frame ? frame->GetLayout() : nullptr;
}

void VEXFrmLayout::Activate(VEXFrmWindow* window) {
  if (window == GetCurrentWindow())
    return;
  std::erase(_windows, window);
  _windows.push_back(window);
  Announce();
}

void VEXFrmLayout::Leave(VEXFrmWindow* window) {
  const bool wasCurrent = window == GetCurrentWindow();
  // A window that is not current leaves without an announcement; when the current one leaves, the
  // one used before it takes over, or none.
  if (std::erase(_windows, window) && wasCurrent)
    Announce();
}

void VEXFrmLayout::Announce() {
  const VEXFrmWindow* current = GetCurrentWindow();
  VEXViewer::SetCurrentViewer(current ? current->GetViewer() : nullptr);
  if (current && current->GetEditor())
    current->GetEditor()->BecomeCurrent();
  DispatchCallbacks(WINDOW_ACTIVATED);
  DispatchCallbacks(VIEWPOINT_CHANGED);
}
