/*
 * Gathers a state's agents, each once, makes the command wait for them, and finds them by number.
 */
#include "VEXDialogState.h"

#include <algorithm>

#include "VEXStateCommand.h"

void VEXDialogState::AddDialogAgent(VEXDialogAgent* agent) {
  if (!agent || std::find(_agents.begin(), _agents.end(), agent) != _agents.end())
    return;
  _agents.push_back(agent);
  _command.WaitFor(agent);
  if (!agent->GetFather())
    agent->SetFather(&_command);
  if (_command.GetCurrentState() == this)
    _command.SwitchAgents();
}

VEXDialogAgent* VEXDialogState::GetDialogAgent(int i) const {
  // Number 1 is _agents[0]; 0 and size + 1 give null.
  return i >= 1 && i <= GetDialogAgentSize() ? _agents[static_cast<std::size_t>(i - 1)] : nullptr;
}
