#pragma once

#include <functional>
#include <utility>

#include "VEXDialogState.h"
#include "VEXDriver.h"
#include "VEXStateCommand.h"

/// A command that waits for one agent, again and again, and says so each time.
class Asking : public VEXStateCommand {
public:
  explicit Asking(VEXDialogAgent& agent, std::function<void()> onValue = {})
      : VEXStateCommand("Asking"), _agent(agent), _onValue(std::move(onValue)) {}

  void BuildGraph() override {
    VEXDialogState* waiting = GetInitialState("Waiting");
    waiting->AddDialogAgent(&_agent);
    AddTransition(waiting, waiting, IsOutputSetCondition(&_agent), Action(&Asking::UseValue));
  }

private:
  int UseValue(void*) {
    if (_onValue)
      _onValue();
    _agent.InitializeAcquisition();
    return 1;
  }

  VEXDialogAgent& _agent;
  std::function<void()> _onValue;
};

/// A command that uses its agent only when told.
struct Later : VEXStateCommand {
  explicit Later(VEXDialogAgent* agent) : VEXStateCommand("Later"), agent(agent) {}
  void BuildGraph() override { GetInitialState("Later")->AddDialogAgent(agent); }
  VEXDialogAgent* agent;
};

/// A part before a person who sees a millimetre as a pixel, the origin in the middle.
class AgentTable {
public:
  VEXDriver hand;
  int values = 0; // that agents have had

  AgentTable() {
    hand.Scale(1);
    hand.Centre(VEXMathPoint());
  }
  /// The agent is the command's from now on.
  template <class Agent> Agent& Ask(Agent* agent, std::function<void(Agent&)> onValue = {}) {
    hand.Start(new Asking(*agent, [this, agent, onValue] {
      ++values;
      if (onValue)
        onValue(*agent);
    }));
    return *agent;
  }
  bool IsTaken(const VEXSpot& spot, VEXKeys keys = VEXNoKey) { // by one click
    const int before = values;
    hand.Click(spot, keys);
    return values == before + 1;
  }
  VEXISpecObject_var AddSheet(const VEXMathPoint& corner, double size) { // flat
    VEXMathGridOfPoints net(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        net(i, j) = corner + VEXMathVector(i * size, j * size, 0);
    return hand.AddSurface(net);
  }
  /// Something of that colour is drawn where a point of the part is seen.
  bool IsMarked(const VEXMathPoint& point, unsigned colour) {
    VEXViewer* view = hand.View();
    const VEXMathPoint seen = hand.Editor()->GetModelTransformation() * point;
    float width, height;
    view->GetGraphicSize(width, height);
    const VEXMathPoint pixel =
        view->GetMain3DViewpoint()->GetProjector(width, height, view->GetMMInSupportUnit()).ToPixel(seen);
    for (const VEXDrawnItem& item : view->GetDrawnItems())
      if (item.kind == VEXDrawnItem::Markers && item.attributes.GetColor() == colour &&
          std::hypot(item.pixels[0].x - pixel.x, item.pixels[0].y - pixel.y) < 1.5)
        return true;
    return false;
  }
};

/// A part that is shown somewhere else, turned.
inline VEXMathTransformation Elsewhere() {
  return VEXMathTransformation(VEXMathVector(40, -30, 70)) *
         VEXMathTransformation(VEXMathLine(VEXMathPoint(), VEXMathDirection(1, 1, 0)), 25);
}
