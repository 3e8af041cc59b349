#include "VEXApplicationFrame.h"

#include "VEXEventScope.h"

namespace {
VEXApplicationFrame* theFrame = nullptr;
} // namespace

VEXApplicationFrame::VEXApplicationFrame(int width, int height) : _mainWindow(new VEXDlgWindow(nullptr, "MainWindow")) {
  _mainWindow->UserResize(width, height);
  theFrame = this;
}

VEXApplicationFrame::~VEXApplicationFrame() {
  const VEXEventScope act;
  theFrame = nullptr;
  _mainWindow->RequestDelayedDestruction();
}

VEXApplicationFrame* VEXApplicationFrame::GetFrame() { return theFrame; }
