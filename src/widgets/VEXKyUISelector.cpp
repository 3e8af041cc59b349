/*
 * Ties a field for one feature to the states of a command. A click asks the father for the target
 * state unless the command is there already, and a feature set with send 1 asks for the state
 * after. A removal asks for the target state too, and goes on only if the command has reached it
 * by the time the request returns.
 */
#include "VEXKyUISelector.h"

#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyTransitionNotification.h"
#include "VEXStateCommand.h"

VEXKyUISelector::VEXKyUISelector(VEXCommand* stateCommand, VEXDialog* parent, const VEXString& name, int targetState,
                                 int stateAfterSet, std::uint64_t style1, std::uint64_t style2,
                                 VEXPHKUISelectorStyle style, VEXGuiContextualMenuData menu,
                                 VEXPHKUISelectionViewStyle view, unsigned char option)
    : VEXPHKUISelector(parent, name, style1, style2, style, menu, view, option, 0), _stateCommand(stateCommand),
      _targetState(targetState), _stateAfterSet(stateAfterSet) {
  if (VEXDlgSelectorList* editor = GetEditor())
    AddAnalyseNotificationCB(editor, GetSelectNotification(), &VEXKyUISelector::SelectCB);
  AddAnalyseNotificationCB(this, GetRemoveNotification(), &VEXKyUISelector::RemoveCB);
}

bool VEXKyUISelector::IsElsewhere(const VEXCommand* stateCommand, int state) {
  // Null, or a command without states, gives null here, and then no transition is asked for.
  const auto* command = dynamic_cast<const VEXStateCommand*>(stateCommand);
  if (!command)
    return false;
  const std::vector<VEXDialogState*>& states = command->GetStates();
  const bool exists = state >= 1 && state <= static_cast<int>(states.size());
  // A number outside the list counts as elsewhere: with three states 0 and 4 give true, while 2 is
  // compared with the entry at place 1.
  return !exists || states[static_cast<std::size_t>(state - 1)] != command->GetCurrentState();
}

void VEXKyUISelector::AskFor(int state) {
  auto* transition = Event<VEXKyTransitionNotification>();
  transition->SetValue(state);
  SendNotification(GetFather(), transition);
}

void VEXKyUISelector::SelectCB(VEXCommand*, VEXNotification*, void*) {
  if (IsElsewhere(_stateCommand, _targetState))
    AskFor(_targetState);
}

/// The command lets go of the feature, too.
void VEXKyUISelector::RemoveCB(VEXCommand* sender, VEXNotification* notification, void* data) {
  SelectCB(sender, notification, data);
  // Has to follow the request above, which may have changed the state.
  if (!IsFor(_stateCommand, _targetState))
    return;
  // Named with its class because the override here does nothing; a plain call would leave the
  // field filled.
  VEXPHKUISelector::RemoveSelection();
  if (VEXCommand* command = _stateCommand)
    RunAsDelivery([&] { command->Receive(this, Event<VEXKyDlgSelectorClearEventNotification>()); });
}

void VEXKyUISelector::SetFeature(const VEXISpecObject_var& feature, unsigned char flag, unsigned char send) {
  VEXPHKUISelector::SetFeature(feature, flag, "");
  // Setting an empty feature doesn't move the command on.
  if (feature && send == 1)
    AskFor(_stateAfterSet);
}
