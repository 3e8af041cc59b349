#pragma once

#include <utility>

#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"

/// The window over which panels open; null possible.
inline VEXFrmWindow* VEXKyGetCurrentWindow() {
  VEXFrmLayout* layout = VEXFrmLayout::GetCurrentLayout();
  return layout ? layout->GetCurrentWindow() : nullptr;
}

/// Ends a panel, if it is there, and forgets it.
template <class Panel> void VEXKyEndPanel(Panel*& panel) {
  if (Panel* ended = std::exchange(panel, nullptr))
    ended->RequestDelayedDestruction();
}
