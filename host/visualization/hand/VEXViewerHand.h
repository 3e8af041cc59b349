#pragma once

#include <vector>

#include "VEXDlgContextualMenu.h"
#include "VEXIndicator.h"
#include "VEXManipulator.h"

/// Follows the mouse in a viewer and tells manipulators, handles and indicators what it does to them. They are known by
/// themselves, never by what they show: that may be built anew while the pointer rests on it.
class VEXViewerHand {
public:
  explicit VEXViewerHand(VEXVizViewer& viewer) : _viewer(viewer) {}
  VEXViewerHand(const VEXViewerHand&) = delete;
  VEXViewerHand& operator=(const VEXViewerHand&) = delete;
  ~VEXViewerHand();

  void Follow(VEXMouseEvent*);
  /// The viewer closes: what is dragged or hovered in it hears that this is over.
  static void LetGo(const VEXVizViewer&);
  void Forget(const VEXVueSender*);

  /// Mode 0 for what hits nothing, 1 for everything, 2 for all but handles and manipulators. Null: none but the own
  /// one.
  void SetIndicator(VEXIndicator*, int mode);
  VEXIndicator* GetIndicator(int& mode);
  VEXIndicator* GetOwnIndicator();
  /// The active manipulator gets all that the mouse does; made so during a press, it takes the drag over.
  void SetActive(VEXManipulator*);
  void RemoveActive(VEXManipulator*);
  void SetSelector(VEXManipulator* selector) { _selector = selector; } // gets what nobody else takes

private:
  struct Target {
    VEXVueSender *receiver = nullptr, *part = nullptr;       // hit: the receiver or one below it
    const VEXBaseUnknown *object = nullptr, *cell = nullptr; // of the selector: what was hit
    std::optional<VEXMathPoint> at;
    std::vector<const VEXBaseUnknown*> beside = {}; // what else may be meant

    bool IsOn(const Target& other) const {
      return receiver == other.receiver && object == other.object && cell == other.cell;
    }
    bool IsSameAs(const Target& other) const { return IsOn(other) && beside == other.beside; }
  };
  struct Press {
    Target target;
    VEXMathPoint2Df pixel;
    VEXViewAct::Drag drag;
    VEXVueSender::DragStart start = VEXVueSender::DragStart::Never;
    bool begun = false, edits = false;
  };

  Target Find();
  void Hover(bool moved);
  void PressOn(bool secondTime);
  void Drag();
  static void EndPress();
  static void PointFrom(VEXViewerHand*); // null: from none
  void Release();
  void TellOfEnd(const Press&);
  void OpenMenu();
  void Begin(VEXVueSender* dragged);
  template <class N, class... More> void Tell(const Target&, const VEXViewAct::Drag&, More... more);

  VEXVizViewer& _viewer;
  VEXVar<VEXMouseEvent> _mouse; // the present act
  Target _hovered;
  std::vector<Press> _presses; // the last one has the drag
  VEXIndicator* _indicator = nullptr;
  int _mode = 0;
  VEXIndicator* _own = nullptr;
  VEXManipulator *_active = nullptr, *_selector = nullptr;
  VEXVar<VEXDlgContextualMenu> _menu; // the last one opened
  Target _asked;                      // for it
};
