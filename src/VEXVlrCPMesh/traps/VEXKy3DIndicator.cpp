/*
 * Passes the drags in a view on to the trap selection and tells clicks from rectangles while all
 * drags are heard. A press is then held back in Tell, and the base hears of it as a click once the
 * button is up, if nothing was dragged. When the indicator ends while in force, the view gets its
 * former one back.
 */
#include "VEXKy3DIndicator.h"

#include "VEXKyCPTrapSelection.h"
#include "VEXManipulator.h"
#include "VEXVizViewer.h"

bool VEXKy3DIndicator::HearsAll() const {
  int mode = 0;
  VEXVizViewer* viewer = GetViewpoint() ? GetViewpoint()->GetViewer() : nullptr;
  return viewer && viewer->GetIndicator(mode) == this && mode == 1;
}

/// Where it hears all, a press may begin a rectangle, which picks nothing. It was a click if none has come of it.
void VEXKy3DIndicator::Tell(VEXVueNotification& notification, VEXVueSender& part) {
  if (notification.IsAKindOf(VEXActivate::ClassName()) && HearsAll()) {
    // Kept as a flag, since the mode may be 0 again when the button goes up: the listener stops
    // the trap command at the end of a drag.
    _mayClick = true;
    return;
  }
  VEX3DIndicator::Tell(notification, part);
  if (!notification.IsAKindOf(VEXEndManipulate::ClassName()) || !std::exchange(_mayClick, false))
    return;
  VEXViewAct& act = *notification.GetAct();
  const bool isOnHandle = !act.GetPicks().empty() && VEXManipulator::Find(act.GetPicks().front().reps);
  if (!act.GetDrag().moved && !isOnHandle) // as a control point is
    VEX3DIndicator::Tell(*new VEXActivate(VEXVar<VEXViewerEvent>::Take(new VEXViewerEvent(&act))), part);
}

void VEXKy3DIndicator::BeginManipulate(VEXNotification* notification) {
  VEX3DIndicator::BeginManipulate(notification);
  // The local reference keeps the listener alive while its callbacks run.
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
  // Asked before the base begins the destruction. If another indicator has taken over since, that
  // one stays.
  const bool isInForce = viewer && viewer->GetIndicator(mode) == this;
  VEX3DIndicator::RequestDelayedDestruction();
  if (isInForce && _previous && !_previous->IsEnding())
    viewer->SetIndicator(_previous, _previousMode);
  _previous = nullptr;
}
