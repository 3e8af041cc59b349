/*
 * Builds two radio buttons, one for a light of the view and one for a light of the model, and
 * sends the father a single notification when the choice changes. The father then asks for the
 * mode.
 */
#include "VEXKyLightSourceDialog.h"

#include "VEXCleaner.h"
#include "VEXDlgFrame.h"
#include "VEXKyLightSourceCommand.h"
#include "VEXKyLightSourceNotifications.h"

VEXKyLightSourceDialog::VEXKyLightSourceDialog(VEXDialog* parent, VEXKyLightSourceCommand* father,
                                               const VEXString& name)
    : VEXClass(parent, name, 0x1640401), _modified(new VEXKyLightSourceModeNotification) {
  SetFather(father);
  auto* frame = new VEXDlgFrame(this, "LightSourceModeFrm", 1);
  frame->SetGridConstraints(0, 0, 3, 1, VEXFillsCell);
  _inView = new VEXDlgRadioButton(frame, "LocalModeRdButton");
  _inView->SetGridConstraints(0, 0, 1, 1, VEXFillsCell);
  _inModel = new VEXDlgRadioButton(frame, "GlobalModeRdButton");
  _inModel->SetGridConstraints(0, 1, 1, 1, VEXFillsCell);
  // The first button changes whichever of the two is chosen.
  AddAnalyseNotificationCB(_inView, _inView->GetRadBModifyNotification(), &VEXKyLightSourceDialog::TellFather);
}

// The deletion waits for the end of the transaction, as the notification may still be in use.
VEXKyLightSourceDialog::~VEXKyLightSourceDialog() { VEXCleaner::DeleteOnTransactionEnd(_modified); }

// Any number but 0 chooses the model.
void VEXKyLightSourceDialog::SetMode(int mode) { (mode ? _inModel : _inView)->SetState(VEXDlgCheck, 0); }

// Level 0 is this class; higher levels are passed on to the base, counted from there.
const char* VEXKyLightSourceDialog::GetResourceFilename(int level) const {
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : "VEXKyLightSourceDialog";
}
