#pragma once

#include <iosfwd>

#include "VEX2DViewpoint.h"
#include "VEX3DViewpoint.h"
#include "VEXDrawnItem.h"
#include "VEXPick.h"

class VEXGraphicWindow;
class VEXRender;

/// A complete viewer that needs no panel and no screen: what it draws can be read or written as a picture, and it finds
/// what lies under a pixel. The widget is one too.
class VEXVizViewer {
public:
  VEXVizViewer(float width, float height);
  VEXVizViewer(const VEXVizViewer&) = delete;
  VEXVizViewer& operator=(const VEXVizViewer&) = delete;
  virtual ~VEXVizViewer();

  /// Reps are drawn in this order. Layer 1: interactive sets, over the scene.
  void AddRep(VEXRep*, int layer = 0);
  void RemoveRep(VEXRep*);

  void AddViewpoint(VEXViewpoint*, int placement); // 1 = in front of the others
  void RemoveViewpoint(VEXViewpoint*);
  VEXViewpoint* GetMainViewpoint() const { return _camera; }
  VEX3DViewpoint* GetMain3DViewpoint() const { return _camera; }

  void GetGraphicSize(float& width, float& height) const { width = _width, height = _height; }
  void SetGraphicSize(float width, float height);
  float GetMMInSupportUnit() const { return 4; }                   // pixels in a screen millimetre
  virtual VEXGraphicWindow* GetSupport() const { return nullptr; } // null without a widget

  /// Draws at once; while an event is under way it only marks the viewer, which is then drawn when somebody looks at
  /// the drawing, at the latest before the next act of the mouse.
  void Draw();
  void Mark() { _marked |= !_drawing; } // what reps change while they are drawn is in the drawing
  static bool IsAnyOpen();
  static void DrawMarked();
  void Reframe();                                     // shows everything
  void FrameAtFirst(bool on) { _framesAtFirst = on; } // shows everything as soon as there is something

  const std::vector<VEXDrawnItem>& GetDrawnItems();
  std::vector<VEXPick> Pick(float x, float y); // what lies under a pixel, the best first

  /// A hand: the acts are those of VEXMouseEvent. All that it causes is done and drawn on return, unless an event is
  /// under way around it.
  void UserMouse(int act, float x, float y, unsigned keys);
  void GetMousePosition(float& x, float& y) const { x = _mouse.x, y = _mouse.y; }
  /// What lies under the mouse: found once an act, when somebody asks, and good until the event is over.
  const std::vector<VEXPick>& GetPicks();
  void WriteSvg(std::ostream&);

private:
  struct Overlay {
    VEXViewpoint_var viewpoint;
    int placement;
  };
  void DrawOn(VEXRender&);
  void DrawNow();

  float _width, _height;
  VEX3DViewpoint_var _camera;
  VEXRepList _layers[2] = {VEXRepList([this] { Mark(); }), VEXRepList([this] { Mark(); })};
  std::vector<Overlay> _overlays;
  bool _marked = true, _drawing = false, _framesAtFirst = false;
  std::vector<VEXDrawnItem> _items;
  VEXMathPoint2Df _mouse;
  std::vector<VEXPick> _picks;
  unsigned _pickedIn = 0; // event
};
