/*
 * Marks an agent as valued when an input arrives and passes that on to the waiting commands, until
 * InitializeAcquisition makes it ready again.
 */
#include "VEXDialogAgent.h"

#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXStateCommand.h"

VEXDialogAgent::~VEXDialogAgent() {
  for (VEXStateCommand* command : std::vector(_waiting))
    command->Forget(this);
}

VEXFrmEditor* VEXDialogAgent::GetEditor() const { return VEXFrmEditor::GetCurrentEditor(); }

void VEXDialogAgent::AcceptOnNotify(VEXCommand* sender, VEXNotificationKey key) {
  AddAnalyseNotificationCB(sender, key, &VEXDialogAgent::AcceptNotified);
}

void VEXDialogAgent::Accept(VEXNotification* notification, int) {
  _valued = true;
  ++_acceptances;
  // False when an earlier value is still unspent: a second Accept in a row replaces the
  // notification but does not count as news.
  const bool isNews = !std::exchange(_isUnspent, true);
  _accepted = std::make_shared<VEXNotification*>(notification);
  VEXEventScope::AtEnd([accepted = _accepted] { *accepted = nullptr; });
  for (VEXStateCommand* command : std::vector(_waiting))
    command->Hear(*this, isNews);
}

void VEXDialogAgent::InitializeAcquisition() {
  _valued = _isUnspent = false;
  _accepted = nullptr;
}
