#pragma once

#include <array>

#include "VEX3DIndicator.h"
#include "VEXISO.h"
#include "VEXKy3DVisuHandle.h"
#include "VEXKyLightManipulator.h"
#include "VEXKyViewFrame.h"

class VEX3DCustomRep;
class VEXKyArcCircleArrowGP;
class VEXKyLightSourceDirectionGP;
class VEXKyThirdCircleGP;
class VEXKyViewerFollower;
class VEXMouseEvent;
class VEXViewer;

/// Shows a light as an arrow on a sphere of constant size. Arcs and a small circle turn it about one direction, the end
/// of its arrow freely; a click on the arrow reverses it. With the Control key circles turn in steps. About a fixed
/// axis, or with one arc locked, it is turned by a drag from anywhere in the view.
///
/// All of it stands in the scene, wherever the edited part is shown.
class VEXKySphericLightSourceManipulator : public VEXClass<VEXKySphericLightSourceManipulator, VEXKyLightManipulator> {
public:
  /// Following the viewpoint it stands at its target, else where it is put.
  VEXKySphericLightSourceManipulator(VEXCommand* father, const VEXString& name, const VEXMathDirection& initial,
                                     unsigned char followViewpoint);
  ~VEXKySphericLightSourceManipulator() override;

  void SetDirection(const VEXMathDirectionf&, int notify);
  void SetAttachedToViewpoint(unsigned char attached); // it turns with the view
  void SetRotationAxis(int mode);                      // 0 free, 1 to 3 about X, Y or Z
  int GetRotationAxis() const { return _axisMode; }
  void LockCircle(int circle); // 1 or 2: the other one turns
  void UnlockCircle();
  unsigned char IsLocked() const { return _isLocked; }
  int GetPickedCircle() const { return _pickedCircle; } // under the mouse when the menu opened last; 0: none of the two
  void SetStepValue(float degrees) { _step = degrees; }
  void SetRotationPoint(const VEXMathPoint& point) { _rotationPoint = point; }
  VEXMathPoint GetRotationPoint() const { return _rotationPoint; }
  void SetShowMode(unsigned char shown) override;
  unsigned char GetShowMode() override { return _isShown; }
  VEXNotification* GetManipulationModeNotif() const { return _modeModified; }
  void CleanUp(); // once; it shows nothing any more

private:
  enum Part { FirstCircle, SecondCircle, ThirdCircle, Origin, Arrow, Parts };

  void MakeHandles();
  void AddPart(Part, const char* name, VEXManipulationGeometry::ManipulationStyle, VEXGraphicPrimitive*,
               const VEXGraphicAttributeSet&);
  bool IsAboutAxis() const { return _axisMode >= 1 && _axisMode <= 3; }
  bool IsTakenOut(Part) const;
  void Arrange(); // what is shown and can be taken follows from mode and lock
  void Update();
  void Place(const VEXMathAxis&); // the whole figure; the direction follows
  Part GetActivePart() const;

  // Steps, with the Control key.
  VEXMathAxis Snap(Part circle, const VEXMathAxis& moved);
  void Highlight(bool on);

  void CallbackDrag(VEXCommand*, VEXNotification*, void*);
  void CallbackBegin(VEXCommand*, VEXNotification*, void*);
  void CallbackEnd(VEXCommand*, VEXNotification*, void*);
  void CallbackActivate(VEXCommand*, VEXNotification*, void*);
  void CallbackContext(VEXCommand*, VEXNotification*, void*);

  // The ground of the view: all but the handles.
  void ArrangeIndicator();
  void RemoveIndicator();
  VEXMathLine GetLineOfGround() const;
  void CallbackGroundMove(VEXCommand*, VEXNotification*, void*);
  void CallbackGroundBegin(VEXCommand*, VEXNotification*, void*);
  void CallbackGroundDrag(VEXCommand*, VEXNotification*, void*);
  void CallbackGroundEnd(VEXCommand*, VEXNotification*, void*);

  // The view.
  VEX3DViewpoint* GetView() const;
  void EnterViewer(VEXViewer*); // null: none
  void LeaveViewer();
  void FollowView();
  void CallbackViewChanged(const char*, void*, VEXNotification*, void*, int);

  VEXISO_var _set;
  VEXVar<VEXKyViewerFollower> _follower;
  VEXViewer* _viewer = nullptr;
  int _viewChanged = 0; // a subscription
  VEXIndicator_var _indicator, _formerIndicator;
  int _formerMode = 0;

  VEXVar<VEXKy3DVisuHandle> _main;
  std::array<VEXVar<VEXKy3DVisuHandle>, Parts> _handles;
  std::array<VEX3DCustomRep*, Parts> _reps{};
  std::array<VEXKyArcCircleArrowGP*, 2> _arcs{};
  VEXKyThirdCircleGP* _thirdCircle = nullptr;
  VEXKyLightSourceDirectionGP* _arrow = nullptr;

  VEXMathPoint _rotationPoint;
  VEXMathAxis _position; // after the last event
  VEXKyViewFrame _viewFrame;
  unsigned char _isShown = 1, _isLocked = 0, _followsView, _isAttached = 0;
  int _pickedCircle = 0, _lockedCircle = 0, _axisMode = 0;

  float _step = 10;
  bool _isSnapping = false;
  VEXMathAxis _snapStart;
  double _turned = 0; // degrees since then

  VEXMathPoint2Df _mouse;
  bool _tellsNextDrag = false; // of the ground: every second one
  bool _hasUntold = false;
  VEXNotification* _modeModified;
};
