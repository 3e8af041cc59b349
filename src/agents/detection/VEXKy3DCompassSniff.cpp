/*
 * Moves or turns the compass while it is dragged over an element. IsActive stores whether the
 * user's setting or the compass itself wants detection, and SniffManipulation works only while one
 * of these holds. Each such call brings compass and sight into the part, lets the sniffer decode
 * the element, has Place compute new axes together with a figure that explains them, and brings
 * the axes back to the scene. SniffLine is a single decoding with a sniffer of its own, while
 * Reset drops the one kept between moves.
 */
#include "VEXKy3DCompassSniff.h"

#include <cstdlib>

#include "VEX3DCompass.h"
#include "VEX3DCustomRep.h"
#include "VEXFrmEditor.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyFixedArrowGP.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyPickedPoint.h"
#include "VEXLineType.h"
#include "VEXPalette.h"
#include "VEXScopeExit.h"
#include "VEXTemporary.h"

namespace {

constexpr int Aims = 12;

// Modes 2 to 4 move along one axis and 5 to 7 in a plane of two; 9 to 11 turn about the first,
// second or third axis. These numbers also index arrays of directions below, so ranges and offsets
// must change together.
bool Translates(int mode) { return mode >= 2 && mode <= 7; }
bool Turns(int mode) { return mode >= 9 && mode <= 11; }

void Draw(VEX3DBagRep& figure, const std::vector<VEXMathPoint>& points, unsigned lineType) {
  auto* line = new VEXKy3DPolylineRep(points.data(), static_cast<int>(points.size()), 0);
  line->SetPickMode(1);
  line->SetColor(VEXPalette::Crimson);
  line->SetLineType(lineType);
  figure.AddChild(line);
}

/// An axis that seems endless.
void DrawAxis(VEX3DBagRep& figure, const VEXMathPoint& origin, const VEXMathDirection& direction) {
  constexpr double reach = 10000;
  Draw(figure, {origin - direction * reach, origin + direction * reach}, VEXLineType::Dotted);
}

VEXMathAxis Turned(const VEXMathAxis& compass, const VEXMathDirection& first, const VEXMathDirection& second,
                   const VEXMathDirection& third) {
  // The copy keeps the origin. The directions are set as given, so callers must pass three
  // perpendicular ones in right-handed order.
  VEXMathAxis turned = compass;
  turned.SetFirstDirection(first);
  turned.SetSecondDirection(second);
  turned.SetThirdDirection(third);
  return turned;
}

/// By how much the compass turns, from the start direction to the point.
void DrawArc(VEX3DBagRep& figure, const VEXMathPoint& origin, const VEXMathDirection& about,
             const VEXMathDirection& start, const VEXMathVector& arm) {
  const double radius = arm.Norm();
  if (radius < 1e-4)
    return;
  Draw(figure, {origin, origin + start * radius}, VEXLineType::Solid);
  double angle = start.AngleTo(arm, about);
  // Takes the shorter way round: 270 degrees become -90, and the arc then runs backwards from the
  // start direction.
  if (angle > 180)
    angle -= 360;
  // Three points for each whole degree: -90 gives 270 points, a third of a degree apart. Below one
  // degree the count is 0, so the loop with its division is not entered.
  const int count = 3 * std::abs(static_cast<int>(angle));
  // Start and side span the plane of the turn, so cosine and sine lead round the circle from the
  // start direction, and the sign of the angle gives the sense.
  const VEXMathDirection side = about ^ start;
  std::vector<VEXMathPoint> arc;
  for (int k = 1; k <= count; ++k) {
    const double at = k * angle * VEXDegreeToRadian / count;
    arc.push_back(origin + (start * std::cos(at) + side * std::sin(at)) * (0.9 * radius));
  }
  // The arrow takes its direction from the last two points of the arc, so it needs at least two.
  if (count < 2)
    return;
  Draw(figure, arc, VEXLineType::Solid);
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(VEXPalette::Crimson);
  attributes.SetThickness(2);
  auto* arrow = new VEX3DCustomRep;
  const VEXMathPoint& tip = arc.back();
  arrow->AddGP(new VEXKyFixedArrowGP(VEXMathPointf(tip), VEXMathDirectionf(VEXMathDirection(tip - arc[arc.size() - 2])),
                                     0, 7, 0, 1, 1, 0),
               attributes);
  arrow->SetPickMode(1);
  figure.AddChild(arrow);
}

// Turns the compass about the axis that the mode names until another of its axes points towards
// the detected point: the third for modes 9 and 10, the first for 11.
std::optional<VEXMathAxis> TurnTowards(const VEXMathPoint& point, int mode, const VEXMathAxis& compass,
                                       VEX3DBagRep& figure) {
  const VEXMathPoint origin = compass.GetOrigin();
  const VEXMathDirection directions[] = {compass.GetFirstDirection(), compass.GetSecondDirection(),
                                         compass.GetThirdDirection()};
  const VEXMathDirection about = directions[mode - 9], start = directions[mode == 11 ? 0 : 2];
  const VEXMathVector way = point - origin;
  // Takes away the part along the axis, so that the arm stands square on it: about (0, 0, 1) and
  // way (3, 4, 5) give the arm (3, 4, 0).
  const VEXMathVector arm = way - about * (about * way);
  // A point on the axis gives no direction to turn to.
  if (way.IsParallel(about) || arm.SquareNorm() == 0)
    return {};
  DrawAxis(figure, origin, about);
  Draw(figure, {origin, origin + arm}, VEXLineType::Dotted);
  Draw(figure, {point, origin + arm}, VEXLineType::Solid);
  DrawArc(figure, origin, about, start, arm);
  const VEXMathDirection towards = arm;
  // The order in each cross product keeps the axes right-handed: in mode 9, with about along x and
  // towards along z, the second is z ^ x = y.
  return mode == 9    ? Turned(compass, about, towards ^ about, towards)
         : mode == 10 ? Turned(compass, about ^ towards, about, towards)
                      : Turned(compass, towards, about ^ towards, about);
}

// Points the third direction from the origin to the detected point and keeps the second as close
// to its former direction as that allows.
std::optional<VEXMathAxis> AimAt(const VEXMathPoint& point, const VEXMathAxis& compass, VEX3DBagRep& figure) {
  const VEXMathPoint origin = compass.GetOrigin();
  if (point.DistanceTo(origin) <= 0.001)
    return {};
  Draw(figure, {origin, point}, VEXLineType::Solid);
  const VEXMathDirection aim = point - origin, second = compass.GetSecondDirection();
  if ((second ^ aim).Norm() >= 1e-6) {
    const VEXMathDirection first = second ^ aim;
    return Turned(compass, first, aim ^ first, aim);
  }
  // The aim runs along the second direction, so the first one has to fix the rest. With the aim
  // along y, across is y ^ x = -z and the new first is -z ^ y = x, as before.
  const VEXMathDirection across = aim ^ compass.GetFirstDirection();
  return Turned(compass, across ^ aim, across, aim);
}

} // namespace

HRESULT VEXKy3DCompassSniff::Reset() {
  _sniffer.reset();
  return S_OK;
}

bool VEXKy3DCompassSniff::FindFactory() {
  // A lookup that failed is tried again at the next call.
  if (!_factory)
    _factory = GetCurrentGeoFactory();
  return _factory;
}

// Has to run before SniffManipulation, which reads the two members set here. The flag is left as
// it is when nobody wants detection, so the caller gives it a start value.
HRESULT VEXKy3DCompassSniff::IsActive(int* flag) {
  const VEXFrmEditor* editor = VEXFrmEditor::GetCurrentEditor();
  if (!editor)
    return E_UNEXPECTED;
  int snapMode = 0;
  if (VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings())
    settings->GetAutoDetectSnapMode(snapMode);
  _snaps = snapMode != 0;
  _isAsked = editor->Get3DCompass()->GetSniffRequest() != 0;
  if (flag && (_snaps || _isAsked))
    *flag = 1;
  return S_OK;
}

// The axis is both input and output: its origin starts the line, and it is overwritten only after
// a successful decoding.
HRESULT VEXKy3DCompassSniff::SniffLine(VEXPathElement* path, const VEXMathDirection* direction, VEXMathAxis* axis,
                                       void*) {
  if (!path || !direction || !axis)
    return Reset();
  if (!FindFactory()) {
    Reset();
    return E_UNEXPECTED;
  }
  const VEXKyPartPlacement part = VEXKyPartPlacement::GetCurrent();
  const VEXMathPoint from = part.ToPart(axis->GetOrigin());
  VEXKySniffer sniffer;
  if (sniffer.Decode(_factory, path, {from, part.ToPart(*direction)}, VEXKyGetPickedPoint(path).value_or(from), 0,
                     nullptr) != 0)
    return S_OK;
  VEXMathAxis found;
  sniffer.GetResult()->GetOrientation(&found);
  *axis = part.ToScene(found);
  return S_OK;
}

// S_OK does not mean that the compass moved: when nothing is found, compass and changed keep their
// values.
HRESULT VEXKy3DCompassSniff::SniffManipulation(VEXPathElement* under, const VEXMathDirection* sight,
                                               const VEXMathAxis* eye, const int* mode, VEXMathAxis* compass,
                                               int* changed, void*) {
  if (!under || !sight || !mode || !compass || !(_snaps || _isAsked))
    return Reset();
  if (!_isAsked && !Translates(*mode) && !Turns(*mode) && *mode != Aims)
    return Reset();
  if (!FindFactory()) {
    Reset();
    return E_UNEXPECTED;
  }
  const VEXKyPartPlacement part = VEXKyPartPlacement::GetCurrent();
  const VEXMathAxis from = part.ToPart(*compass);
  const VEXMathPoint eyePoint = part.ToPart(eye ? eye->GetOrigin() : VEXMathPoint());
  if (!_sniffer)
    _sniffer.emplace();
  {
    const VEXTemporary<VEXGeometry> support(MakeSupport(*mode, from)); // the operator uses it as long as it needs it
    // The support has to be set before Decode, because Place reads position 3, the point on the
    // support.
    _sniffer->GetResult()->SetSupport(support);
  }
  if (_sniffer->Decode(_factory, under, {eyePoint, part.ToPart(*sight)}, VEXKyGetPickedPoint(under).value_or(eyePoint),
                       0, nullptr) != 0) {
    _sniffer->Reset();
    return S_OK;
  }
  // The figure belongs to this method until DisplaySniffer gets it, so it must be destroyed here
  // when Place gives no axes.
  auto* figure = new VEX3DBagRep;
  const std::optional<VEXMathAxis> to = Place(*mode, from, *figure);
  if (!to) {
    figure->Destroy();
    return Reset();
  }
  _sniffer->DisplaySniffer(figure);
  *compass = part.ToScene(*to);
  if (changed)
    *changed = 1;
  return S_OK;
}

/// The line or plane in which a translation keeps the compass; none when the compass asks by itself.
VEXGeometry* VEXKy3DCompassSniff::MakeSupport(int mode, const VEXMathAxis& compass) const {
  if (_isAsked || !Translates(mode))
    return nullptr;
  const VEXMathDirection directions[] = {compass.GetFirstDirection(), compass.GetSecondDirection(),
                                         compass.GetThirdDirection()};
  if (mode <= 4)
    return _factory->CreateLine(compass.GetOrigin(), directions[mode - 2]);
  // The plane is spanned by one direction and the next, wrapping round: mode 7 takes the third
  // and, as (7 - 4) % 3 = 0, the first.
  return _factory->CreatePlane({compass.GetOrigin(), directions[mode - 5], directions[(mode - 4) % 3]});
}

// The order of the cases matters. A request by the compass goes before the user's setting, so a
// turning mode then only moves the origin, and aiming takes the element's orientation only when
// the setting is off.
std::optional<VEXMathAxis> VEXKy3DCompassSniff::Place(int mode, const VEXMathAxis& compass, VEX3DBagRep& figure) {
  if (_isAsked && !_snaps && mode == Aims)
    return Orient(compass, figure);
  VEXMathPoint point;
  _sniffer->GetResult()->GetPosition(point, 3);
  if (!_isAsked && Turns(mode))
    return TurnTowards(point, mode, compass, figure);
  if (!_isAsked && mode == Aims)
    return AimAt(point, compass, figure);
  if (_isAsked)
    Draw(figure, {compass.GetOrigin(), point}, VEXLineType::Dotted);
  VEXMathAxis moved = compass;
  moved.SetOrigin(point);
  return moved;
}

/// As the element lies there.
std::optional<VEXMathAxis> VEXKy3DCompassSniff::Orient(const VEXMathAxis& compass, VEX3DBagRep& figure) {
  const VEXKyAutoDetectionOper* found = _sniffer->GetResult();
  if (!found->HasASolution())
    return {};
  VEXMathAxis oriented;
  found->GetOrientation(&oriented);
  for (const VEXMathPoint& through : {compass.GetOrigin(), oriented.GetOrigin()})
    DrawAxis(figure, through, oriented.GetThirdDirection());
  // Only the directions are taken over. This comes after the loop, which still needs the element's
  // own origin for the second axis.
  oriented.SetOrigin(compass.GetOrigin());
  return oriented;
}
