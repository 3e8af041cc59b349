/*
 * Sets up and ends the application frame, and turns what a person does into work for the command
 * selector. GetFrame finds the frame through theFrame, which is set at the end of the constructor
 * and cleared in the destructor. The User methods open an event scope before they act.
 */
#include "VEXApplicationFrame.h"

#include "VEXDiaNoEngine.h"
#include "VEXError.h"
#include "VEXEventScope.h"

namespace {
VEXApplicationFrame* theFrame = nullptr;
} // namespace

VEXApplicationFrame::VEXApplicationFrame(int width, int height)
    : _layout(VEXFrmLayout_var::Take(new VEXFrmLayout)),
      _mainWindow(VEXVar<VEXFrmWindow>(new VEXFrmWindow(nullptr, "MainWindow", width, height))) {
  for (const char* name : {"TrapSelect", "TrapSelectIntersect"})
    _headers.push_back(VEXVar<VEXCommandHeader>::Take(new VEXCommandHeader(name)));
  _headers.push_back(VEXVar<VEXCommandHeader>::Take(new VEXCheckHeader("TrapSelectionOnGeometry")));
  theFrame = this;
}

VEXApplicationFrame::~VEXApplicationFrame() {
  const VEXEventScope act;
  // Comes before theFrame is cleared, so commands that are cancelled can still reach the frame.
  _selector.CancelAll();
  VEXDiaNoEngine::GetNoEngine()->Forget(nullptr); // steps made outside all documents
  theFrame = nullptr;
  _mainWindow->RequestDelayedDestruction();
  _mainWindow = nullptr;
}

VEXApplicationFrame* VEXApplicationFrame::GetFrame() { return theFrame; }

VEXFrmWindow* VEXApplicationFrame::GetMainWindow() const { return _mainWindow->IsEnding() ? nullptr : _mainWindow; }

void VEXApplicationFrame::SetBusyCursor() {
  _busy = true;
  VEXEventScope::AtEnd([] {
    // The frame may have ended before the event does, so it is looked up again instead of being
    // captured.
    if (theFrame)
      theFrame->_busy = false;
  });
}

void VEXApplicationFrame::UserStart(VEXCommand* command) {
  const VEXEventScope act;
  _selector.StartCommand(command);
}

void VEXApplicationFrame::UserCancel() {
  const VEXEventScope act;
  if (VEXCommand* running = _selector.GetRunningCommand())
    _selector.EndCommand(running, true);
}

void VEXApplicationFrame::UserPress(const VEXString& name) {
  const VEXEventScope act;
  VEXCommandHeader* header = VEXCommandHeader::Find(name);
  if (!header)
    throw VEXError(("There is no command " + name).ConvertToChar());
  // A check header flips its state; no command is started for it.
  if (auto* check = dynamic_cast<VEXCheckHeader*>(header))
    check->SetState(!check->GetState());
  else
    header->StartCommand();
}
