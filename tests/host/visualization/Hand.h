#pragma once

#include "Scene.h"
#include "VEXCommand.h"
#include "VEXMouseEvent.h"
#include "VEXVueNotification.h"

/// A father that writes down what reaches it: "handle Preactivate", and looks at each while it is delivered.
struct Father : VEXClass<Father, VEXCommand> {
  VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification* notification) override {
    heard.push_back(std::string(sender->GetName().ConvertToChar()) + " " + (notification->IsA() + 3));
    if (look)
      look(*static_cast<VEXVueNotification*>(notification), *sender);
    return VEXNotifDontTransmit;
  }
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
  std::function<void(VEXVueNotification&, VEXCommand&)> look;
  std::vector<std::string> heard;
};
using Texts = std::vector<std::string>;

/// A mouse over a viewer.
struct Mouse {
  explicit Mouse(VEXVizViewer& viewer) : viewer(viewer) {}
  void Act(int act, double x, double y, unsigned keys = 0) {
    viewer.UserMouse(act, static_cast<float>(x), static_cast<float>(y), keys);
  }
  void Move(double x, double y) { Act(VEXMouseMove, x, y); }
  void Click(double x, double y) {
    for (const int act : {VEXMouseMove, VEXMousePress, VEXMouseRelease})
      Act(act, x, y);
  }
  void Drag(double x, double y, double toX, double toY, int moves = 1) {
    Move(x, y);
    Act(VEXMousePress, x, y);
    for (int i = 1; i <= moves; ++i)
      Move(x + (toX - x) * i / moves, y + (toY - y) * i / moves);
    Act(VEXMouseRelease, toX, toY);
  }
  VEXVizViewer& viewer;
};

/// A scene in which a hand acts on what a father hears.
class Handled : public Scene {
protected:
  ~Handled() override {
    const VEXEventScope event;
    for (VEXCommand* child : std::vector(father.GetCommandList()))
      child->RequestDelayedDestruction();
  }
  Father father;
  Mouse mouse{viewer};
};
