#include "VEXCommandSelector.h"

#include <algorithm>

namespace {
VEXCommandSelector* theSelector = nullptr;
} // namespace

VEXCommandSelector::VEXCommandSelector() { theSelector = this; }

VEXCommandSelector::~VEXCommandSelector() {
  CancelAll();
  for (VEXCommand* kept : std::vector(_kept))
    kept->RequestDelayedDestruction();
  if (theSelector == this)
    theSelector = nullptr;
}

VEXCommandSelector* VEXCommandSelector::GetCommandSelectorInstance() { return theSelector; }

void VEXCommandSelector::StartCommand(VEXCommand* command, bool stacked) {
  if (!command)
    return;
  RunAsDelivery([&] {
    if (!stacked)
      CancelAll();
    VEXCommand* running = GetRunningCommand();
    if (running && !command->IsParallel())
      running->Desactivate(this, nullptr);
    std::erase(_kept, command);
    _stack.push_back(command);
    VEXStateActivateNotification starts(0);
    command->Activate(this, &starts);
  });
}

void VEXCommandSelector::EndCommand(VEXCommand* command, bool fromOutside) {
  const auto place = std::find(_stack.begin(), _stack.end(), command);
  if (place == _stack.end())
    return;
  RunAsDelivery([&] {
    const bool ran = command == _stack.back();
    _stack.erase(place);
    VEXStateCancelNotification ends(!fromOutside ? 0 : command->IsParallel() ? 2 : 1);
    command->Desactivate(this, &ends);
    command->Cancel(this, &ends); // always both: the first only hides, the second restores and frees
    if (command->IsKeptAfterEnd())
      _kept.push_back(command);
    else
      command->RequestDelayedDestruction();
    VEXStateActivateNotification comesBack(1);
    if (VEXCommand* below = GetRunningCommand(); below && ran && !command->IsParallel())
      below->Activate(this, &comesBack);
  });
}

void VEXCommandSelector::CancelAll() {
  while (!_stack.empty()) {
    VEXCommand* last = _stack.back();
    std::vector<VEXCommand*> below(_stack.begin(), _stack.end() - 1);
    _stack = {last}; // nobody comes back in between
    EndCommand(last, true);
    _stack.insert(_stack.begin(), below.begin(), below.end());
  }
}

VEXNotifPropagationMode VEXCommandSelector::AnalyseNotification(VEXCommand* sender, VEXNotification* notification) {
  if (sender != this)
    sender->SendNotification(GetRunningCommand(), notification);
  return VEXNotifDontTransmit;
}
