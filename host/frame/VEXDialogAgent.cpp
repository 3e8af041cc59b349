#include "VEXDialogAgent.h"

#include "VEXEventScope.h"
#include "VEXFrmEditor.h"

VEXFrmEditor* VEXDialogAgent::GetEditor() const { return VEXFrmEditor::GetCurrentEditor(); }

void VEXDialogAgent::AcceptOnNotify(VEXCommand* sender, VEXNotificationKey key) {
  AddAnalyseNotificationCB(sender, key, &VEXDialogAgent::AcceptNotified);
}

void VEXDialogAgent::Accept(VEXNotification* notification, int) {
  _valued = true;
  _accepted = std::make_shared<VEXNotification*>(notification);
  VEXEventScope::AtEnd([accepted = _accepted] { *accepted = nullptr; });
}

void VEXDialogAgent::InitializeAcquisition() {
  _valued = false;
  _accepted = nullptr;
}
