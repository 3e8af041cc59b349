#pragma once

#include <optional>

#include "VEX2DBagRep.h"
#include "VEX2DCustomRep.h"
#include "VEX2DManipulator.h"
#include "VEXFrmDialog.h"

class VEXDlgSpinner;
class VEXKy2DViewer;

/// The frame round the curves of a diagram: a rectangle whose sides are dragged, with axes, a grid and a cursor. The
/// area is the rectangle in the viewer's plane, the window the range of real values for which it stands; both are
/// {xmin, xmax, ymin, ymax}.
class VEXKyStrechRectangle : public VEXClass<VEXKyStrechRectangle, VEXCommand> {
public:
  // What the viewer hears.
  class VEXKyStrechNotification : public VEXClass<VEXKyStrechNotification, VEXNotification> {
  public:
    explicit VEXKyStrechNotification(const float* area) { std::copy_n(area, 4, _area); }
    const float* GetArea() const { return _area; }

  private:
    float _area[4];
  };
  class VEXKyMarkerNotification : public VEXClass<VEXKyMarkerNotification, VEXNotification> {
  public:
    VEXKyMarkerNotification(float position, float x, unsigned char forward)
        : _position(position), _x(x), _forward(forward) {}
    float GetPosition() const { return _position; }       // in the viewer's plane
    float GetXValue() const { return _x; }                // the real one
    unsigned char GetForward() const { return _forward; } // 0: a program moved the cursor, its owner knows

  private:
    float _position, _x;
    unsigned char _forward;
  };
  class VEXKyXDropNotification : public VEXClass<VEXKyXDropNotification, VEXNotification> {
  public:
    explicit VEXKyXDropNotification(float x) : _x(x) {}
    float GetXValue() const { return _x; }

  private:
    float _x;
  };

  /// A small panel for a coordinate of the cursor. Closing it hides it.
  class VEXKyEdit : public VEXClass<VEXKyEdit, VEXFrmDialog> {
  public:
    class VEXKyEditValueChanged : public VEXClass<VEXKyEditValueChanged, VEXNotification> {}; // what its father hears

    VEXKyEdit(VEXDialog* parent, VEXCommand* father, const VEXString& name);
    VEXKyEdit(const VEXKyEdit&) = delete;
    float GetValue() const;
    void SetValue(float); // silently
    void Admit(float low, float high);

  private:
    void Hide(VEXCommand*, VEXNotification*, void*) { SetVisibility(VEXDlgHide); }
    void SpinnerModified(VEXCommand*, VEXNotification*, void*);

    VEXDlgSpinner* _spinner;
  };

  VEXKyStrechRectangle(VEXKy2DViewer* viewer, const float* area);
  VEXKyStrechRectangle(const VEXKyStrechRectangle&) = delete;
  ~VEXKyStrechRectangle() override;

  /// Why it is drawn anew, which decides on the colours.
  enum Mode { SideTouched = 0, SideDragged, SideLeft, Changed, CursorTouched, CursorLeft, Snapping };
  void BuildGP(int mode);
  VEX2DRep* GetNewRep();
  VEX2DRep* GetLastRep() const { return _root; }
  void EmptyRep(VEX2DCustomRep*); // null allowed

  // None of these draws; the next BuildGP shows it.
  const float* GetArea() const { return _area; }
  void SetArea(const float* area); // the cursor keeps its place in it
  const float* GetWindow() const { return _window; }
  void SetWindow(const float* window);
  void SetXLabel(const VEXUnicodeString& label) { _xLabel = label; }
  void SetYLabel(const VEXUnicodeString& label) { _yLabel = label; }

  void BuildVertex(float* corners, unsigned char closed) const; // x y of 4 or 5 corners, the lower left one first
  void BuildWindow(const float* corners);                       // takes the area from them

  unsigned char GetCursorActivity() const { return _isActive; }
  void SetCursorActivity(unsigned char on);
  unsigned char IsXLocked() const { return _x.isLocked; }
  unsigned char IsYLocked() const { return _y.isLocked; }

  void PlaceManipulators();
  float GetRealX() const { return GetReal(_x, _x.cursor); }
  /// The cursor goes to a real value, in the area or not, unless it is locked.
  void SetCursorX(float value, unsigned char = 0);
  void SetCursorY(float value);
  void SetCursor(); // shows it where it is, and tells
  /// 0: shows a point to which the cursor would go; 1: no longer; 2: the cursor goes there.
  void SetSnap(int mode, const float* point);
  bool IsSnapping() const { return _isSnapping; }
  void SetDropSensitivity(unsigned long sensitivity) { _dropSensitivity = sensitivity; }

  // Callbacks. The data of the first two: 1 dragged, 2 come upon, 3 left, 4 pressed.
  void ManipulatorModifed(VEXCommand*, VEXNotification*, void* act);
  void CursorMoved(VEXCommand*, VEXNotification*, void* act);
  void CursorContext(VEXCommand*, VEXNotification*, void*);
  void XEditIsRequested(VEXCommand*, VEXNotification*, void*) { Edit(_x); }
  void YEditIsRequested(VEXCommand*, VEXNotification*, void*) { Edit(_y); }
  void XIsEdited(VEXCommand*, VEXNotification*, void*);
  void YIsEdited(VEXCommand*, VEXNotification*, void*);
  void XLockIsToBeChanged(VEXCommand*, VEXNotification*, void*) { SwitchLock(_x); }
  void YLockIsToBeChanged(VEXCommand*, VEXNotification*, void*) { SwitchLock(_y); }
  void DropCurrentX(VEXCommand*, VEXNotification*, void*);

private:
  static constexpr int Sides = 4; // bottom, right, top, left
  static constexpr float Nowhere = 1000000;

  /// What the cursor has once for X and once for Y.
  struct Coordinate {
    int first;               // its place in area and window
    float unplaced;          // where the cursor is before it is shown first
    float cursor = unplaced; // in the viewer's plane, as the next
    float snap = 0;
    bool isLocked = false;
    VEXVar<VEXKyEdit> edit = {};
    std::optional<float> given = {}; // its real value, when it was told; the way over the plane isn't exact
  };
  struct Look {
    VEXGraphicAttributeSet sides, cursor, labels, corners;
    bool showsRatio = true;
  };

  float GetLow(const Coordinate& c) const { return _area[c.first]; }
  float GetHigh(const Coordinate& c) const { return _area[c.first + 1]; }
  float GetReal(const Coordinate&, float position) const;
  float GetPosition(const Coordinate&, float real) const;
  bool IsInside(const Coordinate& c) const { return GetLow(c) < c.cursor && c.cursor < GetHigh(c); }
  float GetShown(const Coordinate& c, int mode) const { return mode == Snapping && !c.isLocked ? c.snap : c.cursor; }

  VEX2DManipulator* MakeHandle(VEX2DCustomRep*,
                               void (VEXKyStrechRectangle::*moved)(VEXCommand*, VEXNotification*, void*));
  void PlaceHandles();
  void Edit(Coordinate&);
  void SwitchLock(Coordinate&);
  bool MoveCursor(Coordinate&, float value);
  void ShowInEditors(float x, float y);
  void TellCursor(float position, unsigned char forward = 1);
  void Redraw();

  static Look GetLook(int mode);
  VEXUnicodeString WriteValue(const Coordinate&, const char* key, int mode) const;
  void BuildSides(const Look&);
  void BuildTexts(const Look&, int mode);
  void BuildCursor(const Look&, int mode);
  void BuildSnap(const VEXMathPoint2Df& cursor, const VEXMathPoint2Df& snap);
  void BuildGrid();
  void AddLine(VEX2DCustomRep*, float x0, float y0, float x1, float y1, const VEXGraphicAttributeSet&);
  void AddCross(float x, float y, bool vertical, bool horizontal, const VEXGraphicAttributeSet&);
  void AddText(const VEXUnicodeString&, float x, float y, VEXAnchorPoint, const VEXGraphicAttributeSet&);
  void AddMarginText(const VEXUnicodeString&, float x, float y, VEXAnchorPoint inMargin, VEXAnchorPoint withoutRoom,
                     const VEXGraphicAttributeSet&);

  VEXKy2DViewer* _viewer;
  float _area[4], _window[4] = {1, 1, -1, -1};
  Coordinate _x{.first = 0, .unplaced = -Nowhere}, _y{.first = 2, .unplaced = Nowhere};
  VEXUnicodeString _xLabel, _yLabel;
  bool _isActive = true, _isSnapping = false;
  unsigned long _dropSensitivity = VEXDlgEnable;

  VEX2DBagRep* _root = new VEX2DBagRep;
  VEX2DCustomRep *_sideReps[Sides], *_textRep = new VEX2DCustomRep, *_cursorRep = new VEX2DCustomRep,
                                    *_gridRep = new VEX2DCustomRep;
  VEX2DManipulator *_sideHandles[Sides], *_cursorHandle;
};
