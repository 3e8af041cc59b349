#pragma once

#include "VEX3DBagRep.h"
#include "VEXKy3DISO.h"
#include "VEXKy3DLineRep.h"
#include "VEXKy3DManipulator.h"
#include "VEXKyAngleOrTensionDialog.h"
#include "VEXKyBaseComponent.h"
#include "VEXKyFixedAngleRep.h"
#include "VEXKyFixedCursorRep.h"
#include "VEXKySnapDirRep.h"
#include "VEXKyTangencyNotifications.h"

class VEXFreshStart;

/// Which handles a tangency has, and what their menus offer; bits that are added.
enum VEXKyTgMgtStyle {
  VEXKyTgMgtAngle = 1,
  VEXKyTgMgtTension = 2,
  VEXKyTgMgtNoInvert = 4,
  VEXKyTgMgtAngleByModes = 8 // the angle is never free
};

/// The tangency at a point of the edited part. Its angle, -180 to 180 degrees, turns a start direction about an axis:
/// an arc that people turn, onto a line or the normal of a plane on demand. Its tension, 0 to 1, is a cursor on a ruler
/// along the direction. Each can be typed, or take one of several named modes in place of a free value: a click on the
/// handle goes on to the next, with Shift to the one before. Mode 0 is the free value. The father hears the
/// notifications of VEXKyTangencyNotifications.h.
class VEXKyTangencyManagement : public VEXClass<VEXKyTangencyManagement, VEXKyBaseComponent> {
public:
  /// Titles are for the menus, texts for the view, both from mode 0 on; any list may be null. The size is in
  /// millimetres of the screen.
  VEXKyTangencyManagement(VEXCommand* father, const VEXString& name, int style, const VEXMathPoint& point,
                          const VEXMathDirection& rotDir, const VEXMathDirection& startDir, double angle,
                          double tension, int angleMode, int tensionMode,
                          const VEXListValVEXUnicodeString* angleModeTitles,
                          const VEXListValVEXUnicodeString* tensionModeTitles,
                          const VEXListValVEXUnicodeString* angleModeTexts,
                          const VEXListValVEXUnicodeString* tensionModeTexts, float size, int color);
  ~VEXKyTangencyManagement() override;
  HRESULT CleanDependencies();

  // "notify": the father is told
  void Set(const VEXMathPoint&, const VEXMathDirection& rotDir, const VEXMathDirection& startDir, double angle,
           double tension, int angleMode, int tensionMode);
  void SetPosition(const VEXMathPoint&);
  void SetPosition(const VEXMathPoint&, const VEXMathDirection& rotDir, const VEXMathDirection& startDir);
  void SetRotDir(const VEXMathDirection&);
  void SetStartDir(const VEXMathDirection&);
  void GetPosition(VEXMathPoint& point) const { point = _Position; }
  void GetRotDir(VEXMathDirection& direction) const { direction = _RotDir; }
  void GetStartDir(VEXMathDirection& direction) const { direction = _StartDir; }
  void SetAngle(double, int notify);
  void SetTension(double, int notify); // what it is already does nothing
  double GetAngle() const { return _angle.value; }
  double GetTension() const { return _tension.value; }
  void SetAngleMode(int, int notify);
  void SetTensionMode(int, int notify);
  int GetAngleMode() const { return _angle.mode; }
  int GetTensionMode() const { return _tension.mode; }

  /// Whether angles snap; of all tangencies.
  void SetAngleSnapMode(unsigned char on) { _snapAngle = on; }
  unsigned char GetAngleSnapMode() const { return _snapAngle; }
  unsigned char IsControlKeyOn() const { return _ControlKeyOn; } // as the cursor was last used

  void SetColor(int); // in force once the mouse has been there
  void SetNoShowMode(unsigned noShow);
  void SetShowModePossible(unsigned char); // 0: nothing shows it until it is possible again
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char force) override;
  HRESULT SetShowMode(unsigned char mode) override;
  void ManageDashboard(unsigned char now) override;

  virtual double AngleFilter(double) const; // what it makes of a value that it is given
  virtual double TensionFilter(double) const;
  virtual int PanelTypeFilter(int dialog) const; // the kind of VEXKyAngleOrTensionDialog: 0 tension, 1 angle

  VEXNotification* GetAnglePreActivateNotif() const { return _angle.preactivated; }
  VEXNotification* GetAngleBeginManipNotif() const { return _angle.begun; }
  VEXNotification* GetAngleManipNotif() const { return _angle.manipulated; }
  VEXNotification* GetAngleEndManipNotif() const { return _angle.ended; }
  VEXNotification* GetAngleChangedModeNotif() const { return _angle.modeChanged; }
  VEXNotification* GetTensionPreActivateNotif() const { return _tension.preactivated; }
  VEXNotification* GetTensionBeginManipNotif() const { return _tension.begun; }
  VEXNotification* GetTensionManipNotif() const { return _tension.manipulated; }
  VEXNotification* GetTensionEndManipNotif() const { return _tension.ended; }
  VEXNotification* GetTensionChangedModeNotif() const { return _tension.modeChanged; }
  VEXNotification* GetInvertNotif() const { return _inverted; }

protected:
  void RefreshDisplay();
  void RefreshManip(); // back to the point
  void RefreshDialog();

private:
  enum Kind { Tension, Angle };
  enum Stage { Begin, Move, End };
  /// What people change with one of the two handles.
  struct Edited {
    double value;
    int mode;
    VEXListValVEXUnicodeString modeTitles, modeTexts;
    VEXNotification_var preactivated, begun, manipulated, ended, modeChanged;
    VEXKy3DManipulator* manipulator = nullptr; // null: no such handle
    VEXVar<VEXKyAngleOrTensionDialog> dialog;  // while it is open
    double reference = 0;                      // how far the hand was at the last event
    double led = 0;                            // what the hand asks for, also beyond what is allowed
    bool isMoved = false;                      // the hand does more than click

    const VEXUnicodeString* GetModeText() const; // null: the value is shown
  };
  Edited& Get(void* kind) { return VEXIntOfData(kind) == Angle ? _angle : _tension; }

  void BuildHandles();
  template <class Rep> Rep* Add(VEX3DBagRep*, Rep*);
  VEXKy3DManipulator* AddManipulator(Kind, const VEXString& name, VEX3DRep*,
                                     VEXManipulationGeometry::ManipulationStyle);
  void UpdateView();
  VEXMathDirection GetTurned(double degrees) const;
  VEXMathDirection GetRulerDirection() const;
  void Tell(VEXNotification* notification) { SendNotification(GetFather(), notification); }

  void HighlightCB(VEXCommand*, VEXNotification*, void* kind);
  void CursorManipCB(VEXCommand*, VEXNotification*, void* stage);
  void AngleManipCB(VEXCommand*, VEXNotification*, void* stage);
  void ClickAngle(bool backwards);
  void StepMode(Edited&, int lowest, int highest, bool backwards);
  void SnapAngle(VEXCommand* sender, VEXNotification*, bool isReleased);

  void ContextCB(VEXCommand*, VEXNotification*, void* kind);
  void AddModes(VEXDlgContextualMenu*, Kind);
  void AngleCB(VEXCommand* item, VEXNotification*, void* mode);
  void CursorCB(VEXCommand* item, VEXNotification*, void* mode);
  void AngleSnapModeCB(VEXCommand* item, VEXNotification*, void*);
  void InvertCB(VEXCommand*, VEXNotification*, void*);
  void OpenDialogBoxCB(VEXCommand*, VEXNotification*, void* kind);
  void EditCB(VEXCommand*, VEXNotification*, void* kind);
  void CancelEditCB(VEXCommand*, VEXNotification*, void* kind);

  static unsigned char _snapAngle;
  static const VEXFreshStart _freshStart;

  const VEXKyPartPlacement _part = VEXKyPartPlacement::GetCurrent();
  const int _Style;
  const float _Size;
  int _Color;
  VEXMathPoint _Position;
  VEXMathDirection _RotDir, _StartDir;
  Edited _angle, _tension;
  const VEXNotification_var _inverted = VEXNotification_var::Take(new VEXKyInvertNotif);
  unsigned char _ShowPossible = 1, _ControlKeyOn = 0;

  VEXKy3DISO_var _DisplayISO; // null once it is cleaned, like its reps
  VEXKyFixedCursorRep* _CursorRep = nullptr;
  VEXKyFixedAngleRep* _AngleRep = nullptr;
  VEXKy3DLineRep *_TensionLineRep = nullptr, *_AngleLineRep = nullptr;
  VEXKySnapDirRep* _SnapDirRep = nullptr;
};
