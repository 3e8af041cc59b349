/*
 * Answers for size and resolution from its viewer, publishes keys as events, and passes rep paths
 * on to be switched on or off.
 */
#include "VEXGraphicWindow.h"

#include "VEXCallbackManager.h"
#include "VEXEventScope.h"
#include "VEXKeybdEvent.h"
#include "VEXViewer.h"

float VEXGraphicWindow::GetWidth() const {
  float width, height;
  _viewer->GetGraphicSize(width, height);
  return width;
}

float VEXGraphicWindow::GetHeight() const {
  float width, height;
  _viewer->GetGraphicSize(width, height);
  return height;
}

float VEXGraphicWindow::GetXResolution() const { return _viewer->GetMMInSupportUnit(); }

float VEXGraphicWindow::GetYResolution() const { return _viewer->GetMMInSupportUnit(); }

void VEXGraphicWindow::UserKey(int code, int state) {
  // Redraws that listeners cause are only marked while this is open, so several changes after one
  // key need not each draw.
  const VEXEventScope event;
  VEXKeybdEvent key(code, state);
  GetCallbackManager()->DispatchCallbacks(KEYBD_EVENT, &key);
}

void VEXGraphicWindow::DrawRepPath(VEXRepPath* path) { _viewer->SwitchFurtive(path); }
