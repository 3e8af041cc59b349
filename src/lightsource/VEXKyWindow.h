#pragma once

#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"

/// The window over which panels open; null possible.
inline VEXFrmWindow* VEXKyGetCurrentWindow() {
  VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  return layout ? layout->GetCurrentWindow() : nullptr;
}

/// Ends a panel, if it is there, and forgets it. The application may have ended it already.
template <class Panel> void VEXKyEndPanel(VEXVar<Panel>& panel) {
  if (panel)
    panel->RequestDelayedDestruction();
  panel = nullptr;
}
