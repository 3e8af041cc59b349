#include "VEXCompanion.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXKyScreen.h"
#include "VEXKyTangencyManagement.h"
#include "VEXKyTangentPlane.h"
#include "VEXLine.h"
#include "VEXMouseEvent.h"
#include "VEXMsgCatalog.h"
#include "VEXPalette.h"
#include "VEXPlane.h"
#include "VEXSO.h"
#include "VEXTolerance.h"
#include "VEXXHContext.h"

namespace {

unsigned GetKeys(VEXCommand* sender, VEXNotification* notification) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification);
  return mouse ? mouse->GetModifier() : 0;
}

/// The same angle above -180 up to 180 degrees.
double Unwind(double degrees) {
  const double angle = std::remainder(degrees, 360);
  return angle <= -180 ? 180 : angle;
}

/// Its length in the scene, as the current view shows that place: the ruler was last drawn in any of them.
double GetMillimetre(const VEXMathPoint& at) {
  const VEXKyScreen screen;
  const VEXProjector projector = screen.viewpoint.GetProjector(screen.width, screen.height, screen.mmInSupportUnit);
  return screen.mmInSupportUnit * projector.GetPixelLength(projector.ToPixel(at).z);
}

/// How far the hand has gone round a point since the press, in degrees. The arc that it holds is drawn flat on the
/// screen: the depth at which it was hit says nothing.
double GetTurn(VEXNotification* notification, const VEXMathLine& about) {
  const auto* told = dynamic_cast<VEXVueNotification*>(notification);
  const VEXViewAct* act = told ? told->GetAct() : nullptr;
  if (!act)
    return 0;
  return VEXMouseMovement(about.GetOrigin(), act->GetDrag().start, act->GetLine()).About(about) * VEXRadianToDegree;
}

bool IsMirrored(const VEXKyPartPlacement& part) {
  const VEXMathVector x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
  return (part.ToScene(x) ^ part.ToScene(y)) * part.ToScene(z) < 0;
}

/// A line or the normal of a plane that was picked, in the scene.
struct Guide {
  VEXMathPoint picked;
  VEXMathDirection inPart;
};

/// Of a line, also when it is drawn as another kind of curve.
std::optional<VEXMathDirection> GetDirection(const VEXCurve* curve) {
  std::optional<VEXMathDirection> direction;
  if (const auto* line = dynamic_cast<const VEXLine*>(curve))
    direction = line->GetMathLine().GetDirection();
  else if (curve)
    VEXXHContext::Run([&] {
      VEXCrvLimits limits;
      curve->GetLimits(limits);
      if (!VEXKyGetNormal(*curve, limits.GetLow()))
        direction = VEXKyGetTangent(*curve, limits.GetLow());
    });
  return direction;
}

/// The first one that can turn an angle about the axis.
std::optional<Guide> FindGuide(VEXCommand* sender, VEXNotification* notification, const VEXMathDirection& axis) {
  if (const auto all = VEXGetCompanion<VEXSO>(sender, notification, VEXManipulator::PickAllUnder))
    for (const VEXPathElement_var& path : all->GetElements()) {
      const VEXCurve_var curve = path;
      const VEXVar<VEXPlane> plane = path;
      const VEXGraphicElementIntersection_var at = path;
      std::optional<VEXMathDirection> direction = GetDirection(curve);
      if (!direction && plane)
        direction = plane->GetMathPlane().GetNormal();
      if (at && direction && !direction->IsParallel(axis))
        return Guide{at->GetIntersectionPoint(), *direction};
    }
  return {};
}

} // namespace

void VEXKyTangencyManagement::HighlightCB(VEXCommand*, VEXNotification* notification, void* kind) {
  const bool isOn = notification->IsAKindOf(VEXManipulator::GetVEXPreactivate()), isAngle = VEXIntOfData(kind) == Angle;
  const auto paint = [&](bool angle, unsigned color) {
    for (VEX3DRep* rep : std::initializer_list<VEX3DRep*>{angle ? _AngleRep : nullptr, angle ? _AngleLineRep : nullptr,
                                                          angle ? nullptr : _CursorRep})
      if (rep)
        rep->SetColor(color);
  };
  const auto usual = static_cast<unsigned>(_Color);
  if (isOn)
    paint(!isAngle, usual);
  paint(isAngle, isOn ? VEXPalette::Highlight : usual);
  UpdateView();
  if (isOn)
    Tell(Get(kind).preactivated);
}

// Drags and clicks. A named mode holds its value: the handle goes back to the point, and the father hears nothing.

void VEXKyTangencyManagement::CursorManipCB(VEXCommand* sender, VEXNotification* notification, void* stage) {
  const unsigned keys = GetKeys(sender, notification);
  _ControlKeyOn = (keys & VEXControl) != 0;
  VEXNotification* told = _tension.manipulated;
  if (VEXIntOfData(stage) == Move) {
    const double unit = _Size * GetMillimetre(_part.ToScene(_Position));
    const VEXMathVector way = _tension.manipulator->GetPosition().GetOrigin() - _Position;
    const double reached = unit > 0 ? way * GetRulerDirection() / unit : 0;
    double factor = 1;
    GetAttenuationFactor(factor);
    _tension.led += (reached - _tension.reference) * factor;
    if (_tension.mode)
      RefreshManip();
    else
      SetTension(_tension.led, 0);
    _tension.reference = reached;
    _tension.isMoved = true;
  } else {
    _tension.reference = 0;
    _tension.led = _tension.value;
    RefreshManip();
    told = _tension.begun;
    if (VEXIntOfData(stage) == End) {
      told = _tension.ended;
      if (!std::exchange(_tension.isMoved, false))
        StepMode(_tension, 0, std::max(_tension.modeTitles.Size() - 1, 0), keys & VEXShift);
    }
  }
  if (!_tension.mode)
    Tell(told);
}

void VEXKyTangencyManagement::AngleManipCB(VEXCommand* sender, VEXNotification* notification, void* stage) {
  const bool isEnd = VEXIntOfData(stage) == End;
  _SnapDirRep->SetShowMode(1);
  if (isEnd && !std::exchange(_angle.isMoved, false))
    ClickAngle(GetKeys(sender, notification) & VEXShift);
  else if (_snapAngle && !_angle.mode)
    SnapAngle(sender, notification, isEnd);
  UpdateView();
  VEXNotification* told = _angle.manipulated;
  if (VEXIntOfData(stage) == Move) {
    const double turn = GetTurn(notification, _part.ToScene(VEXMathLine(_Position, _RotDir)));
    const double reached = IsMirrored(_part) ? -turn : turn;
    double factor = 1;
    GetAttenuationFactor(factor);
    _angle.led += Unwind(reached - _angle.reference) * factor;
    if (_angle.mode)
      RefreshManip();
    else
      SetAngle(std::abs(_angle.led) > 180 ? Unwind(_angle.led) : _angle.led, 0);
    _angle.reference = reached;
    _angle.isMoved = true;
  } else {
    _angle.reference = 0;
    _angle.led = _angle.value;
    RefreshManip();
    told = isEnd ? _angle.ended : _angle.begun;
  }
  if (!_angle.mode)
    Tell(told);
}

/// On to the next mode; without a choice of modes to the other side.
void VEXKyTangencyManagement::ClickAngle(bool backwards) {
  const int lowest = _Style & VEXKyTgMgtAngleByModes ? 1 : 0, count = _angle.modeTitles.Size(),
            highest = count ? count - 1 : lowest;
  if (highest < 1)
    SetAngle(_angle.value > 0 ? _angle.value - 180 : _angle.value + 180, 1);
  else
    StepMode(_angle, lowest, highest, backwards);
}

void VEXKyTangencyManagement::StepMode(Edited& edited, int lowest, int highest, bool backwards) {
  edited.mode += backwards ? -1 : 1;
  if (edited.mode < lowest)
    edited.mode = highest;
  else if (edited.mode > highest)
    edited.mode = lowest;
  RefreshDisplay();
  Tell(edited.modeChanged);
}

/// A line under the mouse, or the normal of a plane, shows itself as the angle that the release will take.
void VEXKyTangencyManagement::SnapAngle(VEXCommand* sender, VEXNotification* notification, bool isReleased) {
  const std::optional<Guide> guide = FindGuide(sender, notification, _RotDir);
  if (!guide)
    return;
  VEXMathVector across = guide->inPart - _RotDir * (guide->inPart * _RotDir);
  if (across.SquareNorm() <= 100 * VEXGetDefaultTolerance().GetAngularTolerance())
    return;
  if (across * _StartDir < 0)
    across = -across;
  if (isReleased)
    return SetAngle(Unwind(_StartDir.AngleTo(across, _RotDir)), 1);
  _SnapDirRep->Modify(VEXMathLine(_Position, _RotDir), VEXMathLine(_part.ToPart(guide->picked), guide->inPart),
                      VEXMsgCatalog::BuildMessage("VEXKyAngleAndTension", "SnapHelp.Title"));
  _SnapDirRep->SetShowMode(0);
}
