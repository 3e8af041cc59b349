#pragma once

#include "VEXCommandSelector.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"

/// The application round its documents, with the selector that runs commands. There is one at most, and its windows end
/// with it.
class VEXApplicationFrame : public VEXClass<VEXApplicationFrame, VEXBaseUnknown> {
public:
  VEXApplicationFrame(int width, int height);
  VEXApplicationFrame(const VEXApplicationFrame&) = delete;
  VEXApplicationFrame& operator=(const VEXApplicationFrame&) = delete;
  ~VEXApplicationFrame() override;

  static VEXApplicationFrame* GetFrame(); // null without an application
  VEXFrmWindow* GetMainWindow() const { return _mainWindow; }
  VEXFrmLayout* GetLayout() const { return _layout; }

  void UserStart(VEXCommand*); // the host owns it from now on
  void UserCancel();           // of the running command
  void UserPress(const VEXString& header);

private:
  VEXCommandSelector _selector;
  VEXFrmLayout_var _layout;
  VEXFrmWindow* _mainWindow;
};
