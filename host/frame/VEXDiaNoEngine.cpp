/*
 * Keeps the steps that can be undone in _done and those that can be redone in _undone, the next
 * one to replay at the back of each. During an event at most one step is open, at the back of
 * _done, and Add puts items into it. Close drops it when it is empty; otherwise it clears _undone
 * and may join the step to an earlier one of the same command. Replay moves a step to the other
 * list and then runs it, while _replaying keeps new items from being recorded.
 */
#include "VEXDiaNoEngine.h"

#include <algorithm>
#include <iterator>

#include "VEXCleaner.h"
#include "VEXCommandSelector.h"
#include "VEXEventScope.h"
#include "VEXFirstError.h"
#include "VEXFrmEditor.h"
#include "VEXMouseButton.h"

// Deletion is put off, so a raw pointer to a request that has just left a list can still be read.
void VEXDiaNoEngine::EndLater::operator()(VEXUndoRequest* request) const {
  VEXCleaner::DeleteOnTransactionEnd(request);
}

VEXDiaNoEngine* VEXDiaNoEngine::GetNoEngine() {
  static auto* const engine = new VEXDiaNoEngine;
  return engine;
}

VEXUndoRequest* VEXDiaNoEngine::GetLastUndoRequest() const {
  // An open step counts as 1 here and is passed over: of three steps with the last one open, the
  // second is returned.
  const std::size_t closed = _done.size() - _open;
  return closed ? _done[closed - 1].get() : nullptr;
}

VEXUndoRequest* VEXDiaNoEngine::NewTransaction() {
  VEXUndoRequest* open = GetCurrentTransaction();
  return open ? open : new VEXUndoRequest("", "");
}

VEXUndoRequest* VEXDiaNoEngine::GetCurrentTransaction() {
  const VEXDiaNoEngine& engine = *GetNoEngine();
  if (engine._replaying)
    return nullptr;
  if (engine._open)
    return engine._done.back().get();
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  // A step is begun only inside an event and with a command running; otherwise the result is null
  // and Add drops its item.
  const bool isAtWork = VEXEventScope::IsOpen() && selector && selector->GetRunningCommand();
  return isAtWork ? new VEXUndoRequest("", "") : nullptr;
}

std::shared_ptr<const VEXUndoOutcome> VEXDiaNoEngine::GetOutcomeAtWork() const {
  // The step being replayed has already changed lists. In an undo the back of _done is therefore
  // the step before it, in a redo the step itself; with nothing left, the state is the beginning.
  return !_replaying ? _coming : _done.empty() ? _beginning : _done.back()->_outcomes.back();
}

void VEXDiaNoEngine::CommitTransaction(VEXUndoRequest* first) {
  if (first)
    GetNoEngine()->Join(*first, first->GetUndoNumber());
}

void VEXDiaNoEngine::Add(std::unique_ptr<VEXUndoItem> item) {
  // A null item is tested first, so that it does not cause a new step.
  if (VEXUndoRequest* open = item ? GetCurrentTransaction() : nullptr)
    open->_items.push_back(std::move(item));
}

/// What the event has done so far goes over to the new step.
void VEXDiaNoEngine::Open(VEXUndoRequest* request) {
  _done.emplace_back(request);
  // An event has one step: a second request takes over the items and outcomes of the former, which
  // is then erased. Only the first one registers Close.
  if (std::exchange(_open, true)) {
    const auto former = _done.end() - 2;
    request->_items = std::move((*former)->_items);
    request->_outcomes = std::move((*former)->_outcomes);
    request->_commandsStarted = (*former)->_commandsStarted;
    request->_startOfCommand = std::max(request->_startOfCommand, (*former)->_startOfCommand);
    _done.erase(former);
  } else {
    request->_outcomes = {_coming};
    VEXEventScope::AtEnd([this] { Close(); });
  }
}

void VEXDiaNoEngine::Close() {
  // Replay, TakeBack and the end of the event may each call this; whoever comes later finds
  // nothing open.
  if (!std::exchange(_open, false))
    return;
  // An empty step leaves _undone alone, so a redo is still possible.
  if (_done.back()->_items.empty()) {
    _done.pop_back();
    return;
  }
  _coming = std::make_shared<VEXUndoOutcome>(_coming->number + 1);
  _undone.clear();
  JoinToPerson();
}

/// What a command has gone on to by itself is undone together with what the person did that led to it.
void VEXDiaNoEngine::JoinToPerson() {
  const VEXCommand* command = _done.back()->GetCommandAtWork();
  if (!command)
    return;
  // Searches backwards from the step before the new one, so the nearest step of the command is
  // found. Steps in between are joined as well.
  const auto before =
      std::find_if(_done.rbegin() + 1, _done.rend(), [command](const Step& step) { return step->IsOf(command); });
  if (before != _done.rend())
    Join(**before, (*before)->_number);
}

// Merges all steps from the first that is into or has at least fromNumber, up to the end, keeping
// the order of their items. With steps 4, 5, 6 and 7, into being 7 and fromNumber 5, steps 4 and 7
// remain, and 7 holds the items of 5, 6 and 7. Nothing happens if into is not in _done.
void VEXDiaNoEngine::Join(VEXUndoRequest& into, int fromNumber) {
  const auto isInto = [&](const Step& step) { return step.get() == &into; };
  if (std::none_of(_done.begin(), _done.end(), isInto))
    return;
  const auto first = std::find_if(_done.begin(), _done.end(),
                                  [&](const Step& step) { return isInto(step) || step->_number >= fromNumber; });
  std::vector<std::unique_ptr<VEXUndoItem>> items;
  std::vector<std::shared_ptr<VEXUndoOutcome>> outcomes;
  for (auto step = first; step != _done.end(); ++step) {
    std::move((*step)->_items.begin(), (*step)->_items.end(), std::back_inserter(items));
    std::move((*step)->_outcomes.begin(), (*step)->_outcomes.end(), std::back_inserter(outcomes));
    into._startOfCommand = std::max(into._startOfCommand, (*step)->_startOfCommand);
  }
  into._items = std::move(items);
  into._outcomes = std::move(outcomes);
  into._commandsStarted = (*first)->_commandsStarted;
  // Only the owning pointers change places, so the reference to into stays valid while the rest is
  // erased.
  std::iter_swap(first, std::find_if(first, _done.end(), isInto));
  _done.erase(first + 1, _done.end());
}

bool VEXDiaNoEngine::Replay(std::vector<Step>& from, std::vector<Step>& to, void (VEXUndoRequest::*act)()) {
  const VEXEventScope event;
  Close(); // the event may have done something before
  if (from.empty() || _replaying)
    return false;
  const VEXCommandSelector* selector = VEXCommandSelector::GetCommandSelectorInstance();
  const VEXCommand* running = selector ? selector->GetRunningCommand() : nullptr;
  // A running command bars steps from before its start: if GetStartOf gives 5, a step with 4 is
  // refused and one with 5 is replayed.
  if (running && from.back()->_commandsStarted < selector->GetStartOf(running))
    return false;
  VEXUndoRequest* step = from.back().get(); // readable until the event ends
  to.push_back(std::move(from.back()));     // even when it fails
  from.pop_back();
  Run(*step, act);
  return true;
}

void VEXDiaNoEngine::Run(VEXUndoRequest& step, void (VEXUndoRequest::*act)()) {
  VEXFirstError errors;
  // Set only while the step acts. The first error is thrown at the end, after the flag is cleared
  // and the postponed acts have run.
  _replaying = &step;
  errors.Run([&] { (step.*act)(); });
  _replaying = nullptr;
  // The list is emptied before the loop, so an act that leads to another Run does not set these
  // off again.
  for (const std::function<void()>& next : std::exchange(_afterReplay, {}))
    errors.Run(next);
  errors.Throw();
}

bool VEXDiaNoEngine::IsReplaying(const VEXCommand* command) const { return _replaying && _replaying->IsOf(command); }

bool VEXDiaNoEngine::IsRedoing(const VEXUndoOutcome& outcome) const {
  // Only in a redo does the step at work lie at the back of _done.
  const bool isRedo = _replaying && !_done.empty() && _done.back().get() == _replaying;
  return isRedo && std::any_of(_replaying->_outcomes.begin(), _replaying->_outcomes.end(),
                               [&outcome](const auto& own) { return own.get() == &outcome; });
}

void VEXDiaNoEngine::AfterReplay(std::function<void()> act) {
  if (_replaying)
    _afterReplay.push_back(std::move(act));
  else
    act();
}

void VEXDiaNoEngine::TakeBack(int fromNumber, int start) {
  const VEXEventScope event;
  Close();
  const auto isLater = [fromNumber](const Step& step) { return step->_number >= fromNumber; };
  std::erase_if(_undone, isLater);
  // Worked out before the loop, which empties _done of these steps. One later step whose
  // _startOfCommand is above start is enough to keep them all for redo.
  const bool areKept = std::any_of(_done.begin(), _done.end(),
                                   [&](const Step& step) { return isLater(step) && step->_startOfCommand > start; });
  VEXFirstError errors;
  // Goes from the newest step to the oldest, so the oldest ends at the back of _undone and is
  // redone first. A failing step does not stop the others.
  while (!_done.empty() && isLater(_done.back())) {
    Step step = std::move(_done.back());
    _done.pop_back();
    errors.Run([&] { Run(*step, &VEXUndoRequest::Undo); });
    if (areKept)
      _undone.push_back(std::move(step));
  }
  errors.Throw();
}

void VEXDiaNoEngine::Gather(int fromNumber) {
  const auto isLater = [fromNumber](const Step& step) { return step->_number >= fromNumber; };
  std::erase_if(_undone, isLater);
  if (std::none_of(_done.begin(), _done.end(), isLater))
    return;
  VEXUndoRequest& whole = *_done.back();
  Join(whole, fromNumber);
  whole.Gather();
  std::erase_if(whole._items, [](const auto& item) { return !item->Settle(); });
  // An open step stays even when empty, because Close still expects it at the back.
  if (whole._items.empty() && !_open)
    _done.pop_back();
}

bool VEXDiaNoEngine::UndoStep() { return Replay(_done, _undone, &VEXUndoRequest::Undo); }

void VEXDiaNoEngine::KeepUndone() {
  // Items without a command go from the step that was undone last; the step itself stays, even
  // with none left.
  if (!_undone.empty())
    std::erase_if(_undone.back()->_items, [](const auto& item) { return !item->GetCommand(); });
}

bool VEXDiaNoEngine::UserUndo() { return !VEXIsMouseButtonDown() && UndoStep(); }

bool VEXDiaNoEngine::UserRedo() { return !VEXIsMouseButtonDown() && Replay(_undone, _done, &VEXUndoRequest::Redo); }

void VEXDiaNoEngine::TakeOut(const std::function<bool(const VEXUndoRequest&, const VEXUndoItem&)>& isToGo) {
  // Waits for the replay, which would otherwise lose items while it goes through them. The
  // condition is captured by value, as the caller's may be gone by then.
  if (_replaying)
    return AfterReplay([this, isToGo] { TakeOut(isToGo); });
  for (std::vector<Step>* steps : {&_done, &_undone})
    std::erase_if(*steps, [&](const Step& step) {
      const bool hasLeft = std::erase_if(step->_items, [&](const auto& item) { return isToGo(*step, *item); });
      // A step goes only if this call took its last item. One that was empty before stays, and so
      // does the open one.
      return hasLeft && step->_items.empty() && !(_open && step == _done.back());
    });
}

void VEXDiaNoEngine::Forget(const VEXFrmEditor* editor) {
  const VEXBaseUnknown* closed = editor ? editor->GetDocument() : nullptr;
  TakeOut([editor, closed](const VEXUndoRequest& step, const VEXUndoItem& item) {
    const VEXBaseUnknown* document = closed ? item.GetDocument() : nullptr;
    // The document of an item decides if it names one; otherwise the editor of its step does. With
    // a null editor, only the steps without an editor are affected.
    return document ? document == closed : step._editor == editor;
  });
}

void VEXDiaNoEngine::ForgetWaysOf(const VEXCommand* command) {
  TakeOut([command](const VEXUndoRequest&, const VEXUndoItem& item) { return item.GetCommand() == command; });
}
