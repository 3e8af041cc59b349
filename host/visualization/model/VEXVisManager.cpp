/*
 * Keeps which objects are shown in which viewer and layer, and renews their reps after changes.
 * Inform only stores a copy of each change and marks the viewers; Commit hands the copies to
 * Follow, which adapts or replaces the rep, and Refresh puts it into the viewers. _places gives
 * the index in _changes for an object and a kind of event, so the two must be emptied together.
 */
#include "VEXVisManager.h"

#include <algorithm>
#include <utility>

#include "VEXScopeExit.h"
#include "VEXVizViewer.h"

VEXVisManager* VEXVisManager::GetVisManager() {
  // Never deleted, so it can still be reached while other static objects end.
  static VEXVisManager* const manager = new VEXVisManager;
  return manager;
}

std::vector<VEXVisManager::Shown>::iterator VEXVisManager::Find(VEXBaseUnknown* object, const VEXVizViewer* viewer,
                                                                int layer) {
  return std::find_if(_shown.begin(), _shown.end(),
                      [&](const Shown& it) { return it.viewer == viewer && it.layer == layer && it.object == object; });
}

void VEXVisManager::Attach(VEXBaseUnknown* object, VEXVizViewer* viewer, int layer) {
  if (!object || !viewer)
    return;
  if (const auto known = Find(object, viewer, layer); known != _shown.end()) {
    // Repeated attaching only counts; the rep leaves the viewer with the last Detach.
    ++known->times;
    return;
  }
  Shown shown{object, viewer, layer, {}};
  Show(shown);
  _shown.push_back(std::move(shown));
}

void VEXVisManager::Detach(VEXBaseUnknown* object, VEXVizViewer* viewer, int layer) {
  const auto shown = Find(object, viewer, layer);
  if (shown == _shown.end() || --shown->times > 0)
    return;
  const Shown gone = std::move(*shown); // its object may end with it
  _shown.erase(shown);
  viewer->RemoveRep(gone.rep);
}

void VEXVisManager::DetachAll(VEXVizViewer* viewer) {
  const auto its =
      std::stable_partition(_shown.begin(), _shown.end(), [viewer](const Shown& it) { return it.viewer != viewer; });
  // Holds the entries until the function returns, so objects that end with them do not meet a list
  // in the middle of being erased.
  const std::vector<Shown> gone(its, _shown.end());
  _shown.erase(its, _shown.end());
  if (_shown.empty()) // nobody will look, and changes keep their objects alive
    Commit();
}

/// The rep that the object has now takes the place of the former.
void VEXVisManager::Show(Shown& shown) {
  const VEXI3DGeoVisu_var visu(shown.object);
  VEXVar<VEXRep> rep(visu ? visu->GetRep() : nullptr);
  if (visu && !rep)
    rep = visu->GiveRep();
  if (shown.rep && !(shown.rep == rep))
    shown.viewer->RemoveRep(shown.rep);
  shown.rep = rep;
  shown.viewer->AddRep(rep, shown.layer);
  shown.viewer->Mark();
}

/// Shown, or with a rep that somebody may show.
bool VEXVisManager::IsSeen(VEXBaseUnknown* object) const {
  const VEXI3DGeoVisu_var visu(object);
  return (visu && visu->GetRep()) ||
         std::any_of(_shown.begin(), _shown.end(), [object](const Shown& shown) { return shown.object == object; });
}

void VEXVisManager::Inform(const VEXNotification& event) {
  if (const auto* batch = dynamic_cast<const VEXSOVisuEvents*>(&event))
    for (int i = 0; i < batch->GetSize(); ++i)
      Inform(*batch->GetEvent(i));
  const auto* change = dynamic_cast<const VEXModify*>(&event);
  if (!change || !change->GetObject() || !IsSeen(change->GetObject()))
    return;
  // A copy, since the sender's event need not live until Commit.
  const auto kept = VEXVar<VEXModify>::Take(change->Clone());
  // Two colour changes and one VEXModifyShowAttribut of an object leave two entries, the later
  // colour change at the index of the earlier.
  const auto [place, isNew] = _places.try_emplace({kept->GetObject()->GetImpl(), kept->IsA()}, _changes.size());
  if (isNew)
    _changes.push_back(kept);
  else
    _changes[place->second] = kept; // the last one of a kind tells all
  for (const Shown& shown : _shown)
    shown.viewer->Mark();
  if (!VEXVizViewer::IsAnyOpen()) // nobody will look, and changes keep their objects alive
    Commit();
}

void VEXVisManager::Commit() {
  while (!_changes.empty()) {
    // Taken out first: what changes while these are followed gathers in the emptied list and gets
    // another round.
    const std::vector<VEXVar<VEXModify>> changes = std::exchange(_changes, {});
    _places.clear();
    std::size_t next = 0;
    const VEXScopeExit end([&] { // a failure leaves the others for the next time
      for (; next < changes.size(); ++next)
        Inform(*changes[next]);
    });
    // Counted up before Follow runs, so a change that fails is not stored again, only those after
    // it.
    while (next < changes.size())
      Follow(*changes[next++]);
  }
}

void VEXVisManager::Follow(const VEXModify& change) {
  const VEXI3DGeoVisu_var visu(change.GetObject());
  if (!visu)
    return;
  if (VEXRep* old = visu->GetRep(); old && !visu->ModifyRep(change)) {
    // Needed before GiveRep, which would otherwise hand back the rep that is kept. The old one is
    // destroyed only after the new one has taken its place.
    visu->UnreferenceRep();
    if (VEXRep* now = visu->GiveRep())
      now->TakePlaceOf(old);
    old->Destroy();
  }
  // Also without an old rep: Show then has the object make one for each place where it is shown.
  Refresh(change.GetObject());
}

void VEXVisManager::Refresh(VEXBaseUnknown* object) {
  for (std::size_t i = 0; i < _shown.size(); ++i)
    if (_shown[i].object == object)
      Show(_shown[i]);
}
