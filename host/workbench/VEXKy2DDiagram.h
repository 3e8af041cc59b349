#pragma once

#include "VEXCommand.h"
#include "VEXKy2DDiagramCurveData.h"
#include "VEXKy2DDiagramNotifications.h"
#include "VEXKyCurvatureParameters.h"

/// Curves of an analysis in a window of their own, with a cursor that runs along them. It is hidden until it is shown
/// for the first time. Curves count from 1 where nothing else is said.
///
/// What a hand does is in functions named User…; they answer false, doing nothing, while the diagram can't be reached.
class VEXKy2DDiagram : public VEXClass<VEXKy2DDiagram, VEXCommand> {
public:
  enum Kind { Curvature = 2, Distance = 4 };
  VEXKy2DDiagram(VEXCommand* father, int kind);
  VEXKy2DDiagram(const VEXKy2DDiagram&) = delete;
  ~VEXKy2DDiagram() override;
  void RequestDelayedDestruction() override; // the window vanishes at once

  int GetKind() const { return _kind; }
  void SetCurvatureParameters(const VEXKyCurvatureParameters*) {} // what it is given to draw follows them
  void SetXLabel(const VEXUnicodeString& title, const VEXUnicodeString& symbol, const VEXUnicodeString& unit);
  void SetYLabel(const VEXUnicodeString& title, const VEXUnicodeString& symbol, const VEXUnicodeString& unit);

  int GetNbCurves() const { return static_cast<int>(_curves.size()); }
  unsigned GetCurveColor(int curve) const; // as it is now; 0 without that curve
  int GetShowMode(int curve) const;
  const VEXKy2DDiagramCurveData* GetData(int curve) const; // null without that curve
  void AddData(VEXKy2DDiagramCurveData*);                  // held by reference, as the next
  void ModifyData(VEXKy2DDiagramCurveData*);               // replaces the curve of its number, if there is one
  void Clean();                                            // no curves any more
  void Draw();                                             // fits the window to the curves

  void SetVisibility(unsigned long state); // 2 shown, 4 hidden; others change nothing
  unsigned long GetVisibility() const;

  void Active2DCursor(int on);
  void SetXPositionCursor2D(float x, int curve, int);
  float GetXPositionCursor2D() const { return _cursor; }

  // The diagram's one object for each event
  VEXNotification* GetExitNotification() { return &_exit; }
  VEXNotification* GetRunningPointNotification() { return &_runningPoint; }
  VEXNotification* GetCreateDropNotification() { return &_drop; }
  VEXNotification* GetColorNotification() { return &_color; }
  VEXNotification* GetHighlightNotification() { return &_highlight; }
  VEXNotification* GetNoHighlightNotification() { return &_noHighlight; }

  // The hand
  bool UserClose(); // if nobody then has hidden or ended it, it hides itself
  bool UserMoveCursor(float x);
  bool UserDrop(float x, int curve);          // from 1; 0: on all curves
  bool UserColor(int curve, unsigned colour); // from 0
  bool UserFeatureColors();                   // each curve gets the colour of its feature
  bool UserHighlight(int curve, bool on);     // from 0
  bool UserStretch(bool on);                  // all curves as wide as the longest; the cursor then tells percentages

private:
  class Window;
  class Sheet;
  struct Curve {
    VEXKy2DDiagramCurveData_var data;
    unsigned colour;
    bool isHighlighted = false;
  };
  struct Label {
    VEXUnicodeString title, symbol, unit;
  };
  struct Range {
    float low, high;
  };
  const Curve* Find(int curve) const;
  float GetStretch(const VEXKy2DDiagramCurveData&) const;
  bool UserAct(const std::function<void()>& act);

  int _kind;
  VEXVar<Window> _window;
  Label _xLabel, _yLabel;
  std::vector<Curve> _curves;
  Range _x{0, 1}, _y{0, 1}; // what the window shows
  float _cursor = 0;
  bool _hasCursor = true, _isStretched = false;
  VEXKy2DDiagramExitNotification _exit;
  VEXKy2DDiagramRunningPointNotification _runningPoint;
  VEXKy2DDiagramDropPointNotification _drop;
  VEXKy2DDiagramColorNotification _color;
  VEXKy2DDiagramHighlightNotification _highlight;
  VEXKy2DDiagramNoHighlightNotification _noHighlight;
};
