// An analysis hears of its inputs and of the document, and keeps up with them.

#include <algorithm>

#include "VEXFeatureNotifications.h"
#include "VEXIKyDynAnalysis.h"
#include "VEXIKyDynDistance.h"
#include "VEXIMfBRep.h"
#include "VEXIModelEvents.h"
#include "VEXISpecEvents.h"
#include "VEXInterfaceEvents.h"
#include "VEXKyDynAnalysisBaseImpl.h"
#include "VEXKyRWQLevelManager.h"
#include "VEXSpecNotification.h"

namespace {

/// Whose events tell of an input: its own, or those of the feature whose cell it stands for.
VEXBaseUnknown_var FindSpeaker(const VEXBaseUnknown_var& input) {
  // An input that sends model events speaks for itself, even if it also stands for a cell. The
  // answer is null when it neither sends events nor stands for a cell.
  if (VEXIModelEvents_var(input))
    return input;
  const VEXIMfBRep_var cells(input);
  return cells ? VEXBaseUnknown_var(cells->GetDesignatedFeature()) : VEXBaseUnknown_var();
}

// The input itself is compared first, so an input without a speaker still matches events about
// itself.
bool SpeaksFor(const VEXBaseUnknown* object, const VEXBaseUnknown_var& input) {
  if (input->IsEqual(object))
    return true;
  const VEXBaseUnknown_var speaker = FindSpeaker(input);
  return speaker && speaker->IsEqual(object);
}

// Null when there is no speaker, or when the designated feature found for a cell sends no model
// events.
VEXNotificationDispatcher* FindDispatcher(const VEXBaseUnknown_var& input) {
  const VEXIModelEvents_var events(FindSpeaker(input));
  return events ? events->GetDispatcher() : nullptr;
}

// Compares with IsEqual and passes over null entries, so lists with gaps are allowed.
bool Holds(const VEXListValVEXBaseUnknown_var& list, const VEXBaseUnknown* object) {
  return std::any_of(list.begin(), list.end(), [object](const auto& one) { return one && one->IsEqual(object); });
}

} // namespace

// Listen and ListenToFather both register this method. A batch is taken apart event by event. Any
// other notification goes to Update first, and what Update does not use is tried as an undo or
// redo, then as a paste.
void VEXKyDynAnalysisBaseImpl::RefreshBySpecModif(const char* event, void* publisher, VEXNotification* notification,
                                                  void* data, int id) {
  auto* undoRedo = dynamic_cast<VEXSpecNotification*>(notification);
  // Undo and redo are dropped while HasComeOrGone answers yes, and everything is dropped once
  // _isTakenBack is set. The cast above copes with null, so testing the notification here is early
  // enough.
  if (!notification || (undoRedo && HasComeOrGone()) || _isTakenBack)
    return;
  const auto* batch = dynamic_cast<VEXSOVisuEvents*>(notification);
  // A batch takes precedence over undo and redo when the caller is chosen.
  const VEXKyUpdateCaller caller = batch ? VEXKyBatchCaller : undoRedo ? VEXKyFeatureCaller : VEXKyPlainCaller;
  RefreshByCaller(caller, event, publisher, notification, data, id);
  if (batch) {
    // Number 0 ties an event to no single input, so Update compares it with every observed one.
    for (int i = 0; i < batch->GetSize(); ++i)
      Update(batch->GetEvent(i), 0);
    return;
  }
  const auto* ofModel = dynamic_cast<VEXModelEntityNotification*>(notification);
  if (SUCCEEDED(Update(ofModel, id)))
    return;
  if (undoRedo)
    RefreshAfterUndoRedo(event, publisher, undoRedo, data, id);
  else if (_refreshOnPaste && !ofModel) { // an input that only looks different is no paste
    // Cleared before the refresh, so one paste leads to one refresh, even if the refresh causes
    // further notifications.
    _refreshOnPaste = 0;
    ReadParamsFromSpec();
    Refresh({});
  }
}

// When nothing is impacted, FindUndoRedoImpact has already refreshed the analysis as a whole, and
// nothing more happens here than reading the parameters again if it succeeded.
void VEXKyDynAnalysisBaseImpl::RefreshAfterUndoRedo(const char* event, void* publisher,
                                                    VEXSpecNotification* notification, void* data, int id) {
  VEXListValVEXBaseUnknown_var impacted;
  if (FAILED(FindUndoRedoImpact(event, publisher, notification, static_cast<VEXBaseUnknown*>(data), id, impacted)))
    return;
  ReadParamsFromSpec();
  // A distance analysis is computed once however many inputs are impacted; other analyses are
  // refreshed once per impacted input.
  if (const VEXIKyDynDistance_var distance(this); distance) {
    if (impacted.Size())
      distance->RefreshDistance({});
    return;
  }
  for (const VEXBaseUnknown_var& input : impacted)
    Refresh(VEXISpecObject_var(input));
}

/// Who listens to an input hears of what stands below it too, to which it then listens as well: each event counts where
/// it is heard of the input itself. Several events at once have no number.
HRESULT VEXKyDynAnalysisBaseImpl::Update(const VEXModelEntityNotification* notification, int id) {
  // E_FAIL means that the notification was not used here, which lets RefreshBySpecModif go on to
  // undo, redo or paste.
  if (!notification || FAILED(CheckFilteredNotification(notification)))
    return E_FAIL;
  const auto heard = std::find_if(_inputCallbacks.begin(), _inputCallbacks.end(),
                                  [id](const InputCallback& one) { return id && one.id == id; });
  for (const VEXBaseUnknown_var& input : _observed) {
    // A known number restricts the search to the input registered under it. A number without an
    // entry, such as that of the father's callback, leaves all observed inputs open.
    if (heard != _inputCallbacks.end() && !(heard->input == input))
      continue;
    if (!SpeaksFor(notification->GetObject(), input))
      continue;
    Refresh(VEXISpecObject_var(input));
    // Ends at the first match, so one notification refreshes at most once.
    return S_OK;
  }
  return E_FAIL;
}

// RefreshBySpecModif ignores this result, so failing here does not stop the rest of its work.
HRESULT VEXKyDynAnalysisBaseImpl::RefreshByCaller(VEXKyUpdateCaller, const char*, void*, VEXNotification*, void*, int) {
  return E_FAIL;
}

HRESULT VEXKyDynAnalysisBaseImpl::ReadParamsFromSpec() { return S_OK; }

// The base does not distinguish inputs: whichever one changed, the parameters are read again.
HRESULT VEXKyDynAnalysisBaseImpl::Refresh(const VEXISpecObject_var&) { return ReadParamsFromSpec(); }

// Lets through modifications that may change the shape. The first test includes derived classes,
// whereas the table is compared with the exact class name, so a class derived from one in the
// table still passes.
HRESULT VEXKyDynAnalysisBaseImpl::CheckFilteredNotification(const VEXModelEntityNotification* notification) {
  if (!notification || !notification->IsAKindOf(VEXModify::ClassName()) ||
      notification->IsAKindOf(VEXModifyShowAttribut::ClassName()))
    return E_FAIL;
  static const std::string noShape[] = {VEXMuiModifyAttribute::ClassName(),  VEXModifyAttribut::ClassName(),
                                        VEXAppendConstraint::ClassName(),    VEXMuiAppendConstraint::ClassName(),
                                        VEXMuiRemoveConstraint::ClassName(), VEXModifyVisProperties::ClassName(),
                                        VEXModifyVisuMode::ClassName()};
  return std::find(std::begin(noShape), std::end(noShape), notification->IsA()) == std::end(noShape) ? S_OK : E_FAIL;
}

// Succeeds only if the number of inputs differs from the number observed. Otherwise it refreshes
// the whole analysis itself and fails, so that RefreshAfterUndoRedo stops.
HRESULT VEXKyDynAnalysisBaseImpl::FindUndoRedoImpact(const char*, void*, VEXSpecNotification* notification,
                                                     VEXBaseUnknown*, int, VEXListValVEXBaseUnknown_var& impacted) {
  const VEXListValVEXBaseUnknown_var* path = notification ? notification->GivePath() : nullptr;
  // An undo or redo whose path does not contain this analysis is left alone.
  if (!path || !Holds(*path, this))
    return E_FAIL;
  HRESULT result = E_FAIL;
  if (const VEXIKyDynAnalysis_var analysis(this); analysis) {
    VEXListValVEXISpecObject_var inputs, others;
    int mode = 0;
    analysis->GetInputElements(inputs, 1);
    if (SUCCEEDED(analysis->GetInputMode(mode)) && mode == 2)
      analysis->GetInputElements(others, 2);
    inputs.Append(others);
    // Only the counts are compared. With two observed and three inputs now, impacted becomes those
    // of the three that are on the path; with equal counts it stays empty, and the refresh below
    // covers the change.
    if (inputs.Size() != _observed.Size()) {
      VEXListValVEXBaseUnknown_var all;
      for (const VEXISpecObject_var& input : inputs)
        all.Append(VEXBaseUnknown_var(input));
      impacted = all.Intersection(*path);
      result = S_OK;
    }
  }
  _undoRedoMarker = 0;
  if (!impacted.Size())
    Refresh({});
  return result;
}

// Brings the followed list in line with the inputs and reports the difference. Following A and B,
// with inputs B, C, C, gives removed A, added C, and then follows B and C.
HRESULT VEXKyDynAnalysisBaseImpl::SetListAndCB(const VEXListValVEXISpecObject_var& inputs,
                                               VEXListValVEXISpecObject_var& added,
                                               VEXListValVEXISpecObject_var& removed,
                                               VEXListValVEXBaseUnknown_var* observed) {
  VEXListValVEXBaseUnknown_var& followed = observed ? *observed : _observed;
  VEXListValVEXBaseUnknown_var wanted;
  for (const VEXISpecObject_var& input : inputs)
    if (input && !Holds(wanted, input))
      wanted.Append(VEXBaseUnknown_var(input->GetImpl()));
  added.RemoveAll();
  removed.RemoveAll();
  // Walks over a copy, because the loop removes values from the followed list itself.
  for (const VEXBaseUnknown_var& former : VEXListValVEXBaseUnknown_var(followed))
    if (!Holds(wanted, former)) {
      removed.Append(VEXISpecObject_var(former));
      followed.RemoveValue(former);
      StopListening(former);
    }
  for (const VEXBaseUnknown_var& input : wanted)
    if (!Holds(followed, input)) {
      added.Append(VEXISpecObject_var(input));
      followed.Append(input);
      Listen(input);
    }
  // With this option Listen registers no dispatcher for an input, so the father's events have to
  // stand in while anything is followed.
  if (_eventManagement && VEXKyRWQLevelManager::GetSOVisuEventsOpt())
    ListenToFather(followed.Size() > 0);
  return S_OK;
}

void VEXKyDynAnalysisBaseImpl::Listen(const VEXBaseUnknown_var& input) {
  if (!_eventManagement)
    return;
  const auto known = FindCallback(input);
  // Several lists may follow the same input. They share one callback, and the count keeps it until
  // StopListening has been called for the last of them.
  if (known != _inputCallbacks.end()) {
    ++known->lists;
    return;
  }
  // The entry is stored even with a null dispatcher, since the counting and the removal of the
  // delete subscription depend on it.
  VEXNotificationDispatcher* dispatcher = VEXKyRWQLevelManager::GetSOVisuEventsOpt() ? nullptr : FindDispatcher(input);
  _inputCallbacks.push_back({input, AddCallback(dispatcher, VEXNotificationDispatcher::GetConnexion(),
                                                &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif)});
  const VEXInterfaceEvents_var publisher(input);
  if (const VEXISpecEvents_var events(input); publisher && events)
    AddSubscription(publisher, events->GetDeleteEvent());
}

void VEXKyDynAnalysisBaseImpl::StopListening(const VEXBaseUnknown_var& input) {
  const auto known = FindCallback(input);
  // No entry exists if event management was off when the input was added.
  if (known == _inputCallbacks.end() || --known->lists > 0)
    return;
  // The number is used before the erase, which makes the iterator invalid.
  Unsubscribe(known->id);
  _inputCallbacks.erase(known);
  const VEXInterfaceEvents_var publisher(input);
  if (const VEXISpecEvents_var events(input); publisher && events)
    RemoveSubscriptionsOn(publisher, events->GetDeleteEvent());
}

// Returns the end iterator if the input has no entry. Adding or erasing an entry makes the result
// invalid.
std::vector<VEXKyDynAnalysisBaseImpl::InputCallback>::iterator
VEXKyDynAnalysisBaseImpl::FindCallback(const VEXBaseUnknown_var& input) {
  return std::find_if(_inputCallbacks.begin(), _inputCallbacks.end(),
                      [&input](const InputCallback& one) { return one.input == input; });
}

/// The father tells of all inputs at once.
void VEXKyDynAnalysisBaseImpl::ListenToFather(bool on) {
  if (!on)
    Unsubscribe(_fatherCallback);
  // An existing callback is kept, so repeated calls of SetListAndCB do not register twice. Without
  // a father none is set, and the next call tries again.
  if (!on || _fatherCallback)
    return;
  const VEXISpecObject_var feature(this);
  const VEXIModelEvents_var father(VEXISpecObject_var::Take(feature ? feature->GetFather() : nullptr));
  if (father)
    _fatherCallback = AddCallback(father->GetDispatcher(), VEXNotificationDispatcher::GetConnexion(),
                                  &VEXKyDynAnalysisBaseImpl::RefreshBySpecModif);
}
