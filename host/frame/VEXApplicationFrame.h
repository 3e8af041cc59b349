#pragma once

#include "VEXDlgWindow.h"

/// The application round its documents. There is one at most, and its windows end with it.
class VEXApplicationFrame : public VEXClass<VEXApplicationFrame, VEXBaseUnknown> {
public:
  VEXApplicationFrame(int width, int height);
  VEXApplicationFrame(const VEXApplicationFrame&) = delete;
  VEXApplicationFrame& operator=(const VEXApplicationFrame&) = delete;
  ~VEXApplicationFrame() override;

  static VEXApplicationFrame* GetFrame(); // null without an application
  VEXDlgWindow* GetMainWindow() const { return _mainWindow; }

private:
  VEXDlgWindow* _mainWindow;
};
