/*
 * Carries the selection of a command over the time that it is away. Desactivate copies the CSO
 * into _buffered, and the next Activate takes that copy and decides whether to put it back. Both
 * then hand over to one of two base classes, depending on _isManaged, which Activate sets again on
 * a start of type 1.
 */
#include "VEXKyStackBaseStateCommandExt.h"

#include <algorithm>

#include "VEXCommandSelector.h"
#include "VEXKyBaseStateCommand.h"
#include "VEXKyStillThere.h"
#include "VEXXSO.h"

// Null if the extended object is no such command; callers check for it.
VEXKyBaseStateCommand* VEXKyStackBaseStateCommandExt::GetCommand() const {
  return dynamic_cast<VEXKyBaseStateCommand*>(GetImpl());
}

VEXStatusChangeRC VEXKyStackBaseStateCommandExt::Desactivate(VEXCommand* from, VEXNotification* notification) {
  VEXKyBaseStateCommand* const command = GetCommand();
  // Copied before the base class runs, so the copy does not depend on what that does to the CSO.
  BufferCSO(command);
  if (!command)
    return VEXStatusChangeRCCompleted;
  return _isManaged ? command->VEXPHKUIStackStateCommand::Desactivate(from, notification)
                    : command->VEXStateCommand::Desactivate(from, notification);
}

VEXStatusChangeRC VEXKyStackBaseStateCommandExt::Activate(VEXCommand* from, VEXNotification* notification) {
  // Taken out at once, so a copy serves one activation at most, even if this one returns early.
  const VEXSO_var buffered = std::exchange(_buffered, nullptr);
  VEXKyBaseStateCommand* const command = GetCommand();
  const auto* start = dynamic_cast<VEXStateActivateNotification*>(notification);
  if (!command)
    return VEXStatusChangeRCCompleted;
  if (!start || start->GetType() != 1)
    return command->VEXPHKUIStackStateCommand::Activate(from, notification);
  const VEXCSO_var selected = command->GetCSO();
  const bool isToReturn =
      selected && buffered && (command->GetConversionState() == 1 || IsFormer(*selected, *buffered));
  // Emptied before the base class activates and filled afterwards with what still exists of the
  // copy.
  if (isToReturn)
    selected->Empty(1);
  const VEXStatusChangeRC result = std::exchange(_isManaged, 1)
                                       ? command->VEXPHKUIStackStateCommand::Activate(from, notification)
                                       : command->VEXStateCommand::Activate(from, notification);
  if (isToReturn)
    selected->AddSO(VEXKyWhatIsStillThere(buffered), 0);
  return result;
}

void VEXKyStackBaseStateCommandExt::BufferCSO(const VEXKyBaseStateCommand* command) {
  _buffered = VEXSO_var::Take(new VEXSO);
  if (VEXCSO* selected = command ? command->GetCSO() : nullptr)
    _buffered->AddSO(selected, 0);
}

// Two empty selections have nothing in common and so do not count as former.
bool VEXKyStackBaseStateCommandExt::IsFormer(const VEXSO& selected, const VEXSO& buffered) {
  const std::vector<VEXPathElement_var>& now = selected.GetElements();
  return selected.GetSize() == buffered.GetSize() &&
         std::ranges::any_of(now, [&](const VEXPathElement_var& path) { return buffered.IsMember(path); });
}
