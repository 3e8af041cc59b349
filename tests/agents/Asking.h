#pragma once

#include <functional>
#include <utility>

#include "VEXDialogState.h"
#include "VEXDriver.h"
#include "VEXStateCommand.h"

/// A command that asks one agent for a value, again and again, until it is ended.
class Asking : public VEXStateCommand {
public:
  explicit Asking(
      VEXDialogAgent* agent, std::function<void()> taken = [] {})
      : VEXStateCommand("Asking"), _agent(agent), _taken(std::move(taken)) {}
  void BuildGraph() override {
    VEXDialogState* asked = GetInitialState("Asked");
    asked->AddDialogAgent(_agent);
    AddTransition(asked, asked, IsOutputSetCondition(_agent), Action(&Asking::Take));
  }

private:
  int Take(void*) {
    _taken();
    _agent->InitializeAcquisition();
    return 1;
  }
  VEXDialogAgent* _agent;
  std::function<void()> _taken;
};

/// An empty part before a person who sees a millimetre as a pixel.
struct AgentScene {
  VEXDriver hand;
  int taken = 0;

  AgentScene() {
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  template <class A>
  A* Ask(
      A* agent, std::function<void()> look = [] {}) {
    hand.Start(new Asking(agent, [this, look] { ++taken, look(); }));
    return agent;
  }
  /// How often the agent was valued by it.
  int Click(const VEXSpot& spot, VEXKeys keys = VEXNoKey) {
    taken = 0;
    hand.Click(spot, keys);
    return taken;
  }
};
