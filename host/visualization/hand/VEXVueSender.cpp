/*
 * Passes notifications on to the father and answers what accompanies them: from the act if a
 * viewer sent them, otherwise through VEXCommand.
 */
#include "VEXVueSender.h"

#include "VEXVizViewer.h"

VEXVueSender::~VEXVueSender() { VEXVizViewer::Forget(this); }

void VEXVueSender::RequestDelayedDestruction() {
  // Not left to the destructor, which runs later: until then no viewer may act on it.
  VEXVizViewer::Forget(this);
  VEXCommand::RequestDelayedDestruction();
}

VEXBaseUnknown* VEXVueSender::SendCommandSpecificObject(const char* className, VEXNotification* notification) {
  const auto* own = dynamic_cast<const VEXVueNotification*>(notification);
  return own && own->GetAct() ? own->GetAct()->GetCompanion(className)
                              : VEXCommand::SendCommandSpecificObject(className, notification);
}

void VEXVueSender::Tell(VEXVueNotification& notification, VEXVueSender&) {
  SendNotification(GetFather(), &notification);
}
