#pragma once

#include <optional>

#include "VEXMouseEvent.h"
#include "VEXMouseMovement.h"
#include "VEXPick.h"

class VEXVizViewer;
class VEXVueSender;

/// One act of the mouse in a viewer, with all that its notifications tell or are asked for. Good for one event.
class VEXViewAct : public VEXClass<VEXViewAct, VEXBaseUnknown> {
public:
  /// A drag, as lines under the pointer: at the press, at the last notification and now.
  struct Drag {
    const VEXVueSender* dragged = nullptr;
    std::optional<VEXMathPoint> grabbed;
    VEXMathLine start, last;
    bool moved = false; // more than a click does
  };
  VEXViewAct(VEXVizViewer&, VEXMouseEvent*);

  VEXMouseEvent* GetMouse() const { return _mouse; }
  const VEXMathLine& GetLine() const { return _line; } // under the pointer: 0 near, 1 far
  const std::vector<VEXPick>& GetPicks();              // under the pointer, without what is dragged
  /// Nobody wants the best pick: what else people may mean there is the best one from now on. False when there is
  /// nothing, or nobody has looked.
  bool GoOnToNextMeant();
  bool HasGoneOn() const { return _refused != 0; }
  /// What accompanies a notification, by its class name: with a reference, or null.
  VEXBaseUnknown* GetCompanion(const char* className);

  void SetDrag(const Drag& drag) { _drag = drag; }
  const Drag& GetDrag() const { return _drag; }
  // What the hand has done: since the press, and since the last notification. What was not grabbed at a point is taken
  // at another one.
  VEXMouseMovement GetWay(const VEXMathPoint& otherwise) const { return {At(otherwise), _drag.start, _line}; }
  VEXMouseMovement GetStep(const VEXMathPoint& otherwise) const {
    return {At(otherwise), _drag.start, _drag.last, _line};
  }

private:
  const VEXMathPoint& At(const VEXMathPoint& otherwise) const { return _drag.grabbed ? *_drag.grabbed : otherwise; }

  VEXVizViewer& _viewer;
  VEXVar<VEXMouseEvent> _mouse;
  VEXMathLine _line;
  Drag _drag;
  unsigned _event; // while which the viewer is surely there
  std::optional<std::vector<VEXPick>> _picks;
  unsigned _refused = 0; // kinds of cells that nobody wants
};
