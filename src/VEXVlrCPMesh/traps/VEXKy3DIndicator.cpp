#include "VEXKy3DIndicator.h"

#include "VEXKyCPTrapSelection.h"
#include "VEXVizViewer.h"

void VEXKy3DIndicator::BeginManipulate(VEXNotification* notification) {
  VEX3DIndicator::BeginManipulate(notification);
  if (const VEXVar<VEXKyCPTrapSelection> listener(_listener); listener)
    listener->BeginManipulate(this, notification);
}

void VEXKy3DIndicator::Manipulate(VEXNotification* notification) {
  VEX3DIndicator::Manipulate(notification);
  if (const VEXVar<VEXKyCPTrapSelection> listener(_listener); listener)
    listener->Manipulate(this, notification);
}

void VEXKy3DIndicator::EndManipulate(VEXNotification* notification) {
  VEX3DIndicator::EndManipulate(notification);
  if (const VEXVar<VEXKyCPTrapSelection> listener(_listener); listener)
    listener->EndManipulate(this, notification);
}

void VEXKy3DIndicator::RequestDelayedDestruction() {
  VEXVizViewer* viewer = GetViewpoint() ? GetViewpoint()->GetViewer() : nullptr;
  int mode = 0;
  const bool isInForce = viewer && viewer->GetIndicator(mode) == this;
  VEX3DIndicator::RequestDelayedDestruction();
  if (isInForce && _previous && !_previous->IsEnding())
    viewer->SetIndicator(_previous, _previousMode);
  _previous = nullptr;
}
