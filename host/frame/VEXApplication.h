#pragma once

#include "VEXApplicationFrame.h"
#include "VEXVizViewer.h"

/// The application as something that draws.
class VEXInteractiveApplication {
public:
  void UpdateDisplay() { VEXVizViewer::DrawMarked(); } // nothing that a user does comes in between
};

class VEXApplication {
public:
  static VEXInteractiveApplication* MainApplication() { // null without one
    static VEXInteractiveApplication application;
    return VEXApplicationFrame::GetFrame() ? &application : nullptr;
  }
};
