#pragma once

#include <deque>

#include "VEXAcquisitionAgent.h"
#include "VEXUnicodeString.h"

class VEXStateCommand;

/// Something that must hold before a transition is taken: a value made by the command, of its agents and methods.
struct VEXStateCondition {
  std::function<bool()> holds;
  std::vector<VEXDialogAgent*> agents; // that it looks at
};

/// What a command does on the way to another state, and how that goes back and forth. Each answers whether it was done.
struct VEXDiaAction {
  std::function<bool()> run, undo, redo; // the last two may be empty
};

/// A state of a command: the agents that wait for people, and what they are asked for.
class VEXDialogState : public VEXClass<VEXDialogState, VEXBaseUnknown> {
public:
  VEXDialogState(VEXStateCommand& command, const VEXString& name) : _command(command), _name(name) {}
  VEXDialogState(const VEXDialogState&) = delete;
  VEXDialogState& operator=(const VEXDialogState&) = delete;

  const VEXString& GetName() const { return _name; }
  void AddDialogAgent(VEXDialogAgent*); // an agent may be in many states; without father it gets the command
  int GetDialogAgentSize() const { return static_cast<int>(_agents.size()); }
  VEXDialogAgent* GetDialogAgent(int i) const; // from 1; null outside
  const std::vector<VEXDialogAgent*>& GetAgents() const { return _agents; }

  void SetResourceID(const VEXUnicodeString& prompt) { _prompt = prompt; }
  const VEXUnicodeString& GetResourceID() const { return _prompt; }

private:
  friend class VEXStateCommand;
  struct Transition {
    VEXDialogState* to; // null: the end
    VEXStateCondition condition;
    const VEXDiaAction* action; // null possible
  };

  VEXStateCommand& _command;
  VEXString _name;
  VEXUnicodeString _prompt;
  std::vector<VEXDialogAgent*> _agents;
  std::deque<Transition> _transitions; // tried in this order; may grow while one is
};
