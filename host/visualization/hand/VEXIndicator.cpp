/*
 * Sends the three stages of a drag through virtual methods that a subclass can override, and
 * reports everything else directly.
 */
#include "VEXIndicator.h"

#include "VEXCompanion.h"
#include "VEXVizViewer.h"

const VEXIndicationSegment* VEXIndicator::GetIndicateEvent(VEXNotification* notification) {
  // Held in a member so that the plain pointer returned stays valid until the next call.
  _segment = VEXGetCompanion<VEXIndicationSegment>(this, notification);
  return _segment;
}

void VEXIndicator::Tell(VEXVueNotification& notification, VEXVueSender&) {
  if (notification.IsAKindOf(VEXBeginManipulate::ClassName()))
    BeginManipulate(&notification);
  else if (notification.IsAKindOf(VEXManipulate::ClassName()))
    Manipulate(&notification);
  else if (notification.IsAKindOf(VEXEndManipulate::ClassName()))
    EndManipulate(&notification);
  else
    Report(&notification);
}

void VEXIndicator::Report(VEXNotification* notification) {
  VEXVizViewer* viewer = _viewpoint ? _viewpoint->GetViewer() : nullptr;
  // An own father comes first; with neither father nor viewer, null is passed on.
  SendNotification(GetFather() || !viewer ? GetFather() : viewer->GetBackgroundIndicator()->GetFather(), notification);
}
