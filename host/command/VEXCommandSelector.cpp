/*
 * Keeps the started commands on a stack, of which the last one not ending counts as running. A
 * start puts the running command to sleep unless it is parallel; an end takes the command off the
 * stack and wakes the one below. These steps run as deliveries, so the events they cause are done
 * when the call returns. Events that reach the selector go on to the running command.
 */
#include "VEXCommandSelector.h"

#include <algorithm>

#include "VEXScopeExit.h"

namespace {
VEXCommandSelector* theSelector = nullptr;
} // namespace

VEXCommandSelector::VEXCommandSelector() { theSelector = this; }

VEXCommandSelector::~VEXCommandSelector() {
  // Comes before the loop, since a command that ends here may still be added to _kept.
  CancelAll();
  for (const VEXCommand_var& kept : _kept)
    kept->RequestDelayedDestruction();
  if (theSelector == this)
    theSelector = nullptr;
}

VEXCommandSelector* VEXCommandSelector::GetCommandSelectorInstance() { return theSelector; }

VEXCommand* VEXCommandSelector::GetRunningCommand() const {
  for (auto started = _stack.rbegin(); started != _stack.rend(); ++started)
    if (!started->command->IsEnding())
      return started->command;
  return nullptr;
}

int VEXCommandSelector::GetStartOf(const VEXCommand* command) const {
  for (const Started& started : _stack)
    if (started.command == command)
      return started.start;
  return 0;
}

const VEXBaseUnknown* VEXCommandSelector::GetPlaceOf(const VEXCommand* command) const {
  for (const Started& started : _stack)
    if (started.command == command)
      return started.place;
  return nullptr;
}

void VEXCommandSelector::RunInPlaceOf(const VEXCommand* command, const std::function<void()>& act) {
  const VEXBaseUnknown* place = theSelector ? theSelector->GetPlaceOf(command) : nullptr;
  if (place && place != FindPlace())
    RunIn(place, act);
  else
    act();
}

std::vector<VEXCommandSelector::Started>::iterator VEXCommandSelector::Find(const VEXCommand* command) {
  return std::find_if(_stack.begin(), _stack.end(),
                      [command](const Started& started) { return started.command == command; });
}

void VEXCommandSelector::StartCommand(VEXCommand* command, bool stacked) {
  if (!command || Find(command) != _stack.end())
    return;
  RunAsDelivery([&] {
    if (!stacked)
      CancelAll();
    // A parallel command stays active, so WakeLast will not activate it a second time.
    if (VEXCommand* running = GetRunningCommand(); running && !running->IsParallel()) {
      Find(running)->isActive = false;
      RunInPlaceOf(running, [&] { running->Desactivate(this, nullptr); });
    }
    // Pushed before Activate, so that the command already counts as running while it starts.
    _stack.push_back(
        {.command = command, .isActive = true, .start = ++_starts, .place = FindPlace ? FindPlace() : nullptr});
    // The stack holds its own reference by now, so dropping the kept one does not free the
    // command.
    std::erase_if(_kept, [command](const VEXCommand_var& kept) { return kept == command; });
    VEXStateActivateNotification starts(0);
    command->Activate(this, &starts);
  });
}

void VEXCommandSelector::EndCommand(VEXCommand* command, bool fromOutside) {
  RunAsDelivery([&] {
    Finish(command, fromOutside);
    WakeLast();
  });
}

void VEXCommandSelector::UnsetRepeated() {
  if (const auto running = Find(GetRunningCommand()); running != _stack.end())
    running->isForGood = true;
}

// Ends the newest first and wakes nothing; after a partial cancel, ComeBack does that.
void VEXCommandSelector::CancelAll(const VEXBaseUnknown* place) {
  RunAsDelivery([&] {
    const std::vector<Started> running = _stack; // not what their ends start
    for (auto last = running.rbegin(); last != running.rend(); ++last)
      if (!place || last->place == place)
        Finish(last->command, true);
  });
}

void VEXCommandSelector::ComeBack() {
  RunAsDelivery([this] { WakeLast(); });
}

void VEXCommandSelector::Finish(VEXCommand* command, bool fromOutside) {
  const auto place = Find(command);
  // Also turns away an end that the command asks for within its own Desactivate or Cancel.
  if (place == _stack.end() || std::exchange(place->isFinishing, true))
    return;
  const VEXCommand_var ended = place->command;
  bool isForGood = false;
  RunAsDelivery([&] {
    // Runs before the functions that this delivery has put off, so those find the command gone
    // from the stack. Find is called afresh, because the callbacks may have moved the elements,
    // and isForGood is read late, because UnsetRepeated may be called until then.
    const VEXScopeExit gone([&] {
      isForGood = Find(ended)->isForGood;
      _stack.erase(Find(ended));
    }); // until then it runs: what it changes can be undone
    VEXStateCancelNotification ends(!fromOutside ? 0 : ended->IsParallel() ? 2 : 1);
    RunInPlaceOf(ended, [&] {
      ended->Desactivate(this, &ends);
      ended->Cancel(this, &ends); // always both: the first only hides, the second restores and frees
    });
  });
  if (ended->IsKeptAfterEnd() && !isForGood)
    _kept.push_back(ended);
  else
    ended->RequestDelayedDestruction();
}

/// The last one comes back, unless it never left.
void VEXCommandSelector::WakeLast() {
  std::erase_if(_stack, [](const Started& started) { return started.command->IsEnding(); });
  if (_stack.empty() || _stack.back().isActive)
    return;
  // Set before Activate, so that a nested WakeLast does not activate the command again.
  _stack.back().isActive = true;
  VEXStateActivateNotification comesBack(1);
  const VEXCommand_var last = _stack.back().command;
  RunInPlaceOf(last, [&] { last->Activate(this, &comesBack); });
}

VEXNotifPropagationMode VEXCommandSelector::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  // Sent on in the name of the first sender, so subscriptions to that sender match and companions
  // are asked of it. Without a running command the target is null and nobody receives it.
  if (sender != this)
    sender->SendNotification(GetRunningCommand(), notification);
  return VEXNotifDontTransmit;
}
