#pragma once

#include <iosfwd>
#include <memory>

#include "VEX2DViewpoint.h"
#include "VEX3DViewpoint.h"
#include "VEXColorMap.h"
#include "VEXDrawnItem.h"
#include "VEXLighting.h"
#include "VEXPick.h"

class VEXCommand;
class VEXGraphicWindow;
class VEXIndicator;
class VEXManipulator;
class VEXRender;
class VEXRepPath;
class VEXViewerHand;
class VEXVueSender;

/// A complete viewer that needs no panel and no screen: what it draws can be read or written as a picture, it finds
/// what lies under a pixel and tells who is there what the mouse does. Its main viewpoint makes it a view into space or
/// a flat one. The widget is a viewer too.
class VEXVizViewer {
public:
  VEXVizViewer(float width, float height, VEXViewpoint* main = nullptr); // null: a new one in space
  VEXVizViewer(const VEXVizViewer&) = delete;
  VEXVizViewer& operator=(const VEXVizViewer&) = delete;
  virtual ~VEXVizViewer();

  /// Reps are drawn in this order. Layer 1: interactive sets, over the scene.
  void AddRep(VEXRep*, int layer = 0);
  void RemoveRep(VEXRep*);

  void AddViewpoint(VEXViewpoint*, int placement); // 1 = in front of the others
  void RemoveViewpoint(VEXViewpoint*);
  VEXViewpoint* GetMainViewpoint() const { return _main; }
  VEX3DViewpoint* GetMain3DViewpoint() const { return _camera; } // null in a flat view
  VEX2DViewpoint* GetMain2DViewpoint() const { return _flat; }   // null in a view into space
  VEX2DViewpoint* GetOverlayViewpoint();                         // flat, over the scene, one unit a pixel

  void GetGraphicSize(float& width, float& height) const { width = _width, height = _height; }
  void SetGraphicSize(float width, float height);
  float GetMMInSupportUnit() const { return 4; }                   // pixels in a screen millimetre
  virtual VEXGraphicWindow* GetSupport() const { return nullptr; } // null without a widget
  virtual VEXCommand* GetCommand() { return nullptr; }             // the widget; null possible

  /// Draws at once; while an event is under way it only marks the viewer, which is then drawn when somebody looks at
  /// the drawing, at the latest before the next act of the mouse.
  void Draw();
  void Mark() { _marked |= !_drawing; } // what reps change while they are drawn is in the drawing
  static bool IsAnyOpen();
  static void DrawMarked();
  void Reframe();                                     // shows everything
  void FrameAtFirst(bool on) { _framesAtFirst = on; } // shows everything as soon as there is something

  const std::vector<VEXDrawnItem>& GetDrawnItems();
  /// What lies under a pixel, the best first; nothing that belongs to the one left out.
  std::vector<VEXPick> Pick(float x, float y, const VEXVueSender* without = nullptr);
  /// What a pixel shows, from the main viewpoint or another one: 0 near, 1 far; in a flat view 0 lies in its plane.
  VEXMathLine GetMouseLine(const VEXMathPoint2Df& pixel, const VEXViewpoint* = nullptr) const;

  /// A path to a rep that is drawn over the scene until it is taken away, and never picked. Paths are matched by what
  /// they lead to; they stay the caller's.
  void AddRepFurtiveOverlay(VEXRepPath*);
  void RemoveRepFurtiveOverlay(VEXRepPath*);
  void SwitchFurtive(VEXRepPath*); // draws it or, the second time, takes it away

  /// Who hears what hits nothing (mode 0), what no handle takes (2), or all that the mouse does (1). Null brings back
  /// the viewer's own.
  void SetIndicator(VEXIndicator*, int mode);
  VEXIndicator* GetIndicator(int& mode); // the one in force
  VEXIndicator* GetBackgroundIndicator();
  /// The active manipulator gets the mouse without a pick; made active during a press, it takes the drag over.
  void SetManipulatorToActive(VEXManipulator*);
  void RemoveManipulatorToActive(VEXManipulator*);
  void SetSelector(VEXManipulator*); // gets the objects of the model that nobody else takes
  static void Forget(const VEXVueSender*);

  /// A hand: the acts are those of VEXMouseEvent. All that it causes is done and drawn on return, unless an event is
  /// under way around it.
  void UserMouse(int act, float x, float y, unsigned keys);
  void GetMousePosition(float& x, float& y) const { x = _mouse.x, y = _mouse.y; }
  /// What lies under the mouse: found once an act, when somebody asks, and good until the event is over.
  const std::vector<VEXPick>& GetPicks();

  VEXColorMap* GetVEXColormap() { return &_colours; }
  /// The ground: one colour, 0 to 1, or graduated, as it is at first.
  void SetBackgroundColor(float r, float g, float b, int = 1);
  void SetGraduatedBackground(int on) { _isGraduated = on != 0, Mark(); }
  virtual VEXLighting GetLighting() const { return {}; }
  void WriteSvg(std::ostream&);

private:
  struct Overlay {
    VEXViewpoint_var viewpoint;
    int placement;
  };
  struct Furtive {
    VEXViewpoint_var viewpoint; // null: the main one
    std::unique_ptr<VEXRepList> rep;
    bool isOverlay = false, isSwitchedOn = false;
  };
  void DrawOn(VEXRender&);
  std::vector<std::pair<const VEXViewpoint*, VEXRep*>> GetFurtiveReps() const;
  void DrawNow();
  void ChangeFurtive(const VEXRepPath*, bool Furtive::*kind, bool on);
  Furtive* FindFurtive(const VEXRepPath&);

  float _width, _height;
  VEXViewpoint_var _main;
  VEX3DViewpoint* _camera;
  VEX2DViewpoint* _flat;
  VEX2DViewpoint_var _overlay;
  VEXRepList _layers[2] = {VEXRepList([this] { Mark(); }), VEXRepList([this] { Mark(); })};
  std::vector<Overlay> _overlays;
  std::vector<Furtive> _furtive;
  bool _marked = true, _drawing = false, _framesAtFirst = false;
  std::vector<VEXDrawnItem> _items;
  VEXColorMap _colours;
  unsigned _ground = 0xFFFFFFFF;
  bool _isGraduated = true;
  std::unique_ptr<VEXViewerHand> _hand;
  VEXMathPoint2Df _mouse;
  std::vector<VEXPick> _picks;
  unsigned _pickedIn = 0; // event
};
