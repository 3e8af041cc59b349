#pragma once

#include <deque>
#include <string>
#include <vector>

#include "VEXApplicationFrame.h"
#include "VEXDlgMenuItem.h"
#include "VEXDlgNotify.h"
#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXMathGridOfPoints.h"
#include "VEXMouseEvent.h"

class VEXCldBody;

/// A place to point at: a pixel, or a point of the edited part.
struct VEXSpot {
  VEXSpot(double x, double y) : pixel(static_cast<float>(x), static_cast<float>(y)), isPixel(true) {}
  VEXSpot(double x, double y, double z) : point(x, y, z) {}
  VEXSpot(const VEXMathPoint& point) : point(point) {}
  VEXMathPoint2Df pixel;
  VEXMathPoint point;
  bool isPixel = false;
};

/// A person at the application: opens a part, looks at it, points, presses, answers, takes pictures. One at a time; it
/// is the application, which ends in order with the driver. Its settings are empty at the start, unless
/// "VEXSettingPath" leads to a folder where they are kept.
///
/// When an act returns, all that it causes is done. What a person could not do throws std::runtime_error.
class VEXDriver {
public:
  explicit VEXDriver(int width = 800, int height = 600); // an empty part in one view, seen along -Z
  VEXDriver(const VEXDriver&) = delete;
  VEXDriver& operator=(const VEXDriver&) = delete;
  ~VEXDriver();

  // The part. What is added is an isolated feature, shown.
  VEXDocument* Document() const { return _document; }
  VEXGeoFactory* Factory() const { return _document->GetGeoFactory(); }
  VEXFrmEditor* Editor() const { return _editor; }
  VEXViewer* View() const;
  VEXISpecObject_var Add(VEXBody*);
  VEXISpecObject_var Add(VEXCurve*);
  VEXISpecObject_var Add(VEXSurface*);
  VEXISpecObject_var Add(VEXCldBody*);
  VEXISpecObject_var AddCurve(const std::vector<VEXMathPoint>& poles, int degree = 0); // degree 0: one arc
  VEXISpecObject_var AddSurface(const VEXMathGridOfPoints& poles, int degreeU = 0, int degreeV = 0);
  /// A feature for each body of a kernel file, a `.brep` text; VEXError adds nothing.
  std::vector<VEXISpecObject_var> Open(const std::string& file);
  void Place(const VEXMathTransformation&); // shows the part moved, as in an assembly

  // The view.
  void Look(const VEXMathDirection& sight, const VEXMathDirection& up, bool perspective = false); // frames everything
  void Scale(double lengthOfPixel);
  void Centre(const VEXMathPoint&);
  void Resize(int width, int height);
  void Turn(const VEXMathDirection& axis, double degrees); // an animated move
  void OpenView();                                         // current from now on
  void CloseView();
  void CloseEditor();

  // The mouse. A move between Down and Up drags.
  void Move(const VEXSpot&, VEXKeys = VEXNoKey);
  void Down(VEXKeys = VEXNoKey);
  void Up(VEXKeys = VEXNoKey);
  void Click(const VEXSpot&, VEXKeys = VEXNoKey);
  void DoubleClick(const VEXSpot&, VEXKeys = VEXNoKey);
  void Drag(const VEXSpot& from, const VEXSpot& to, VEXKeys = VEXNoKey, int moves = 4);
  void Key(int code); // pressed and released
  /// The next acts of the mouse go to this viewer of a panel, in its pixels; null: back to the view of the part.
  void In(VEXViewer* viewer) { _panelView = viewer; }
  // The flat view that In names, as far as its bounds allow.
  void Pan(float dx, float dy); // pixels
  void Zoom(float factor);
  /// 2 to 4: along a direction, 5 to 7: in a plane, 9 to 11: about a direction, 12: aims.
  void DragCompass(int mode, const VEXSpot& from, const VEXSpot& to);
  void PickInTree(const VEXISpecObject_var&, VEXKeys = VEXNoKey);

  // Panels. A widget is named by its path, as in "FrmU._DegreeU": its own name last, before it those of ancestors, of
  // which any may be left out. The window shown last that has a match wins.
  template <class W = VEXDialog> W* Widget(const char* path) const { // one that is seen, to read it
    return dynamic_cast<W*>(FindWidget(path, [](VEXDialog* widget) { return dynamic_cast<W*>(widget) != nullptr; }));
  }
  void Push(const char* path); // push, check and radio buttons; another control just gets the focus
  void PushTwice(const char* path);
  void Hold(const char* path, int repeats);
  void Type(const char* path, const char* text); // in place of the old one, then Enter
  void Arrow(const char* path, int steps);       // up or down by sign
  void Slide(const char* path, double value);
  void Select(const char* path, int line, bool extend = false);
  void Page(const char* path);
  void Pick(int red, int green, int blue); // in the colour panel
  void OK(const char* window = nullptr);   // null: the one shown last
  void Cancel(const char* window = nullptr);
  void Apply(const char* window = nullptr);
  void Close(const char* window = nullptr);                    // by its frame
  void Answer(int button) { _desk.answers.push_back(button); } // to the next blocking panel, which else gets the first
  std::vector<VEXDlgNotifyRecord> Messages();                  // the blocking panels since the last call

  // The contextual menu.
  void RightClick(const VEXSpot&, VEXKeys = VEXNoKey);
  void RightClick(const char* path);         // opens it; one that stays empty closes again
  std::vector<VEXDlgMenuItem*> Menu() const; // from the top, separators and submenus included; empty when none is open
  void Choose(const char* item, int which = 1); // by title or name, in submenus too; names may repeat
  void LeaveMenu();

  // Commands.
  void Start(VEXCommand*); // the host owns it from now on
  void Start(const char* header);
  void Escape();
  void Undo(int steps = 1); // in a running command its own
  void Redo(int steps = 1);

  void Save(const std::string& file); // the view and, beside or below it, the open panels as SVG

private:
  /// Where answers lie ready. The first to come and the last to go: the application starts and ends with it.
  struct Desk {
    Desk();
    Desk(const Desk&) = delete;
    Desk& operator=(const Desk&) = delete;
    ~Desk();
    std::deque<int> answers;
    std::size_t read; // messages
  };

  VEXFrmEditor& OpenEditor() const;
  VEXFrmWindow* Window() const;
  VEX3DViewpoint& Camera() const;
  VEXMathPoint2Df PixelOf(const VEXSpot&) const;
  void Mouse(int act, const VEXMathPoint2Df&, VEXKeys);
  VEXViewer* Pointed() const; // where the mouse is
  VEX2DViewpoint& FlatView() const;
  VEXDialog* FindWidget(const char* path, const std::function<bool(VEXDialog*)>& fits) const;
  static VEXDlgWindow* FindPanel(const char* name);
  static void Press(const char* window, int button);

  Desk _desk;
  VEXApplicationFrame _frame;
  VEXDocument_var _document;
  VEXFrmEditor_var _editor;
  int _width, _height;
  VEXMathPoint2Df _mouse;
  VEXViewer* _panelView = nullptr;
};
