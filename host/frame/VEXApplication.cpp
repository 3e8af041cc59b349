/*
 * Hands out one application object, never deleted, as long as a VEXApplicationFrame exists.
 */
#include "VEXApplication.h"

#include "VEXApplicationFrame.h"

VEXInteractiveApplication* VEXApplication::MainApplication() {
  static auto& application = *new VEXInteractiveApplication;
  return VEXApplicationFrame::GetFrame() ? &application : nullptr;
}
