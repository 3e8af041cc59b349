#pragma once

#include "VEXColorManager.h"
#include "VEXCommandHeader.h"
#include "VEXCommandSelector.h"
#include "VEXFrmLayout.h"
#include "VEXFrmWindow.h"
#include "VEXFrmWorkbench.h"

/// The application round its documents, with the selector that runs commands. There is one at most, and its windows end
/// with it.
class VEXApplicationFrame : public VEXClass<VEXApplicationFrame, VEXBaseUnknown> {
public:
  VEXApplicationFrame(int width, int height);
  VEXApplicationFrame(const VEXApplicationFrame&) = delete;
  VEXApplicationFrame& operator=(const VEXApplicationFrame&) = delete;
  ~VEXApplicationFrame() override;

  static VEXApplicationFrame* GetFrame(); // null without an application
  VEXFrmWindow* GetMainWindow() const;    // null once it is closed
  VEXFrmLayout* GetLayout() const { return _layout; }
  VEXFrmWorkbench* GetCurrentWorkbench() { return &_workbench; }

  void SetBusyCursor(); // until the event is over
  bool IsBusy() const { return _busy; }
  const VEXUnicodeString& GetPrompt() const { return _prompt; } // what the running command asks for
  void SetPrompt(const VEXUnicodeString& prompt) { _prompt = prompt; }

  void UserStart(VEXCommand*); // the host owns it from now on
  void UserCancel();           // of the running command
  void UserPress(const VEXString& header);

private:
  VEXCommandSelector _selector;
  VEXColorManager _colours;
  VEXFrmLayout_var _layout;
  VEXVar<VEXFrmWindow> _mainWindow;
  VEXFrmWorkbench _workbench;
  std::vector<VEXVar<VEXCommandHeader>> _headers;
  VEXUnicodeString _prompt;
  bool _busy = false;
};
