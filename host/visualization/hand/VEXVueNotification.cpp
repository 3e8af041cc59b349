/*
 * Leads from a notification to its viewer event, whose path is built from the front pick when
 * first asked for and then kept.
 */
#include "VEXVueNotification.h"

VEXRepPath* VEXViewerEvent::GetPickPathUnder() {
  if (!_path && _act && !_act->GetPicks().empty())
    _path = VEXVar<VEXPickPath>::Take(new VEXPickPath(_act->GetPicks().front().reps, _act->GetPicks().front().point));
  return _path;
}

VEXPickPath* VEXVueNotification::GetPath() {
  return _event ? static_cast<VEXPickPath*>(_event->GetPickPathUnder()) : nullptr;
}

VEXViewAct* VEXVueNotification::GetAct() const { return _event ? _event->GetAct() : nullptr; }
