#include "VEXCompanion.h"
#include "VEXIntersection.h"
#include "VEXKyPartsAlong.h"
#include "VEXKyPointTranslator.h"
#include "VEXKyScreen.h"
#include "VEXMouseEvent.h"
#include "VEXTemporary.h"
#include "VEXViewer.h"
#include "VEXXHContext.h"

void VEXKyPointTranslator::CallBackModify(VEXCommand* sender, VEXNotification* notification, void* data) {
  if (!sender || !notification || !_Handle || !_InteractiveSet)
    return;
  const int event = VEXIntOfData(data);
  double attenuation = 1;
  GetAttenuationFactor(attenuation);
  int snapMode = 0;
  GetSnappingMode(snapMode);
  if (const auto mouse = VEXGetCompanion<VEXMouseEvent>(sender, notification)) {
    _ShiftKeyOn = (mouse->GetModifier() & VEXShift) != 0;
    if (event == Begun || event == Manipulated || event == Ended)
      _ControlKeyOn = (mouse->GetModifier() & VEXControl) != 0;
  }
  switch (event) {
  case Preactivated:
    return Preactivate(sender, notification, attenuation);
  case PreactivationEnded:
    return EndPreactivate();
  case Begun:
    return BeginDrag();
  case Manipulated:
    return Drag(sender, notification, attenuation, snapMode);
  case Ended:
    return EndDrag();
  case Moved:
    return ManageArrowPreselection(sender, notification);
  case Edited:
    return Tell(notification);
  case MenuAsked:
    return FillMenu(notification);
  default:
    return;
  }
}

void VEXKyPointTranslator::Preactivate(VEXCommand* sender, VEXNotification* notification, double attenuation) {
  ManageArrowPreselection(sender, notification);
  if (!GetState(HasArrows))
    return;
  UpdateVisu();
  if (_DialogEditor && !_DialogEditor->IsEnding() && !GetOwnDialog())
    TakeDialog(attenuation);
  RefreshPannel(1);
  Tell(_NOTIF_preactivate);
}

void VEXKyPointTranslator::EndPreactivate() {
  if (GetState(HasArrows)) {
    PaintArrows(false);
    UpdateVisu();
  }
  Tell(_NOTIF_endpreactivate);
}

void VEXKyPointTranslator::BeginDrag() {
  _StepAction = 1;
  _hand = _Axis.GetOrigin();
  _leftPlace.reset();
  const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (const VEX3DViewpoint* viewpoint = viewer ? viewer->GetMain3DViewpoint() : nullptr) {
    _SightDirection = _part.ToPart(VEXMathDirection(viewpoint->GetSightDirection()));
    UpdateDirections(1);
  }
  Tell(_NOTIF_begin_modify);
}

/// How far the hand is from the point, in the plane of the drag: where the point could not follow, at an end or a
/// corner, it waits. That plane turns with the geometry, and the hand is where it is seen there.
VEXMathVector VEXKyPointTranslator::GetLag() const {
  const VEXMathVector lag = _hand - _Axis.GetOrigin();
  if (!GetGeometry())
    return lag;
  const VEXMathVector normal = VEXMathDirection(GetDragNormal()),
                      sight = _part.ToPart(VEXKyScreen().GetSight(_part.ToScene(_hand))).GetDirection();
  constexpr double fromItsEdge = 0.03;
  const double slope = sight * normal;
  const bool isSeen = std::abs(slope) > fromItsEdge && slope * (_SightDirection * normal) > 0;
  return lag - (isSeen ? sight / slope : normal) * (lag * normal);
}

/// On bent geometry a way along its tangents ends beside the hand. From there it goes on, until the hand has only left
/// the geometry, as near as people can see. False: it isn't there.
bool VEXKyPointTranslator::ApproachHand(short direction) {
  constexpr int most = 12;
  constexpr double inPixels = 0.02, still = 1e-8;
  constexpr double leastSeen = 0.03; // squared, as at 10 degrees: with less it would leap over bends
  const VEXKyScreen screen;
  const double near = inPixels * screen.viewpoint.ComputePixelSize(screen.mmInSupportUnit);
  const auto getWay = [&]() -> VEXMathVector {
    const VEXMathVector lag = GetLag();
    if (direction || _DirectionMode == 0) {
      const VEXMathDirection& along = _Directions[direction ? direction - 1 : 0];
      const double away = along * VEXMathDirection(GetDragNormal()); // 0 unless it is seen nearly from its end
      return along * (lag * along / std::max(1 - away * away, leastSeen));
    }
    const auto [first, second] = VEXKyGetPartsAlong(lag, _Directions[0], _Directions[1]);
    return _Directions[0] * first + _Directions[1] * second;
  };
  double parts[4];
  std::copy(_DeltaValues, _DeltaValues + 4, parts);
  VEXMathVector way = getWay();
  double share = 1;
  for (int i = 0; i < most && way.Norm() > near; ++i) {
    const VEXMathPoint before = _Axis.GetOrigin();
    ComputeLocationOnGeometry(way * share, 0, direction, 0);
    PutBack();
    std::transform(parts, parts + 4, _DeltaValues, parts, std::plus<>());
    if (_Axis.GetOrigin().DistanceTo(before) <= still)
      break; // at an end
    const VEXMathVector left = getWay();
    if (left * way < 0) // it has passed the hand
      share *= way.Norm() / (way.Norm() + left.Norm());
    way = left;
  }
  std::copy(parts, parts + 4, _DeltaValues);
  return way.Norm() <= near;
}

/// Where a surface is narrow and bent, its tangents lead over a border though the hand is still on it.
void VEXKyPointTranslator::GoWhereHandIsSeen(VEXSurface* surface) {
  const VEXMathLine sight = _part.ToPart(VEXKyScreen().GetSight(_part.ToScene(_hand)));
  std::optional<VEXKyPlace> seen;
  VEXXHContext::Run([&] {
    const VEXTemporary<VEXCurve> line(_GeoFactory->CreateLine(sight.GetOrigin(), sight.GetDirection()));
    VEXIntersection meeting(_GeoFactory, nullptr, line, nullptr, surface);
    double least = VEXMathInfinite;
    for (int i = 1; i <= meeting.GetNumberOfPoints(); ++i) {
      VEXSurParam param;
      meeting.GetParam(i, 2, param);
      const double distance = meeting.GetMathPoint(i).DistanceTo(_hand);
      if (VEXKyPlace inside = param;
          distance < least && _support->BringIntoLimits(inside) && inside == VEXKyPlace(param)) {
        least = distance;
        seen = param;
      }
    }
  });
  if (!seen)
    return;
  double parts[4];
  std::copy(_DeltaValues, _DeltaValues + 4, parts);
  _support->MeasureWayTo(*this, *seen, -1);
  std::transform(parts, parts + 2, _DeltaValues, _DeltaValues, std::plus<>());
  if (!_leftPlace)
    _leftPlace = _support->GetPlace();
  Put(*seen);
}

/// Beyond a border the hand may have been seen on another wall. Once it is over the near one again, so is the point.
bool VEXKyPointTranslator::ComeBackToHand(short direction) {
  const VEXKyPlace now = _support->GetPlace();
  const VEXMathPoint before = _Axis.GetOrigin();
  _support->Place(*this, *_leftPlace);
  _keepsSupport = true;
  const bool isBack = ApproachHand(direction) && (_Axis.GetOrigin() - before) * _SightDirection < 0;
  _keepsSupport = false;
  const VEXKyPlace reached = _support->GetPlace();
  _support->Place(*this, now);
  if (!isBack)
    return false;
  _support->MeasureWayTo(*this, reached, -1);
  Put(reached);
  _leftPlace.reset();
  return true;
}

/// What the hand has done since it was last heard of. The handle follows it at the depth at which it was taken, and as
/// it was led then: a point on geometry leaves that depth.
VEXMathVector VEXKyPointTranslator::GetStepOfHand(VEXCommand* sender, VEXNotification* notification,
                                                  const VEXMathPoint& hand, bool isLedAnew) const {
  const auto* told = dynamic_cast<VEXVueNotification*>(notification);
  if (const VEXViewAct* act = told ? told->GetAct() : nullptr; act && (isLedAnew || GetGeometry())) {
    const VEXMouseMovement step(_part.ToScene(hand), act->GetDrag().last, act->GetLine());
    return _part.ToPart(step.In(_part.ToScene(VEXMathDirection(GetDragNormal()))));
  }
  const VEXMathVector step = _Handle->GetPosition().GetOrigin() - _Axis.GetOrigin();
  const auto moved = VEXGetCompanion<VEXTransformationNotification>(sender, notification);
  return moved ? step + _part.ToPart(moved->GetTransformation() * VEXMathO - VEXMathO) : step;
}

void VEXKyPointTranslator::Drag(VEXCommand* sender, VEXNotification* notification, double attenuation, int snapMode) {
  if (_ShiftKeyOn && !_Manipulating)
    return _Handle->SetPosition(_Axis, 1); // the release will make a step
  const bool choosesArrow = !_Manipulating && _DirectionMode == 2 && _TranslationIndex == -1;
  if (choosesArrow) {
    _TranslationIndex = ComputeTranslationIndex(nullptr, nullptr, nullptr, 1);
    LeadHandles();
  }
  const short direction = _support->IsLedByArrows() ? _TranslationIndex + 1 : 0;
  _StepAction = 0;
  _Manipulating = 1;
  _Snapped = 0;

  const VEXMathPoint before = _Axis.GetOrigin(), from = before + GetLag();
  _hand = from + GetStepOfHand(sender, notification, from, choosesArrow) * attenuation;
  const bool isBack = _leftPlace && ComeBackToHand(direction);
  _Delta = _hand - before;
  if (direction)
    _Delta = _Directions[_TranslationIndex] * (_Delta * _Directions[_TranslationIndex]);
  if (!isBack && ComputeLocationOnGeometry(VEXMathVector(_Delta), 0, direction, 0)) {
    PutBack();
    if (!_support->Fits(VEXMathPoint())) // those of a cloud are where they are
      if (auto* surface = dynamic_cast<VEXSurface*>(_support->GetGeometry());
          !ApproachHand(direction) && surface && !direction && _DirectionMode && GetState(StaysInLimits))
        GoWhereHandIsSeen(surface);
  } else {
    RefreshPannel(0);
    PlaceHandle();
  }
  _Delta = GetPosition() - before;

  RemoveExtremity();
  if (IsSnapping(snapMode, ~0) && (direction || _DirectionMode != 2))
    SearchSnapTarget(sender, notification, direction, snapMode);
  ManageRelativeMode(1);
  Tell(_NOTIF_modify);
  if (GetState(RefreshesItself))
    UpdateVisu();
}

/// The owner may end the point whenever it is told something.
void VEXKyPointTranslator::EndDrag() {
  _Manipulating = 0;
  SnapToMinCorner();
  if (!_Handle)
    return;
  MarkExtremity(_ParameterTolerance, false);
  std::fill(_DeltaValues, _DeltaValues + 4, 0);
  if (!_StepAction) {
    if (_Snapped)
      LandOnTarget();
    return Tell(_NOTIF_end_modify);
  }
  if (_ShiftKeyOn && _TranslationIndex >= 0)
    return MakeStep(_TranslationIndex + 1);
  SetState(IsSelected, !GetState(IsSelected), 1);
  Tell(_NOTIF_selection);
  if (GetState(RefreshesItself))
    UpdateVisu();
}

/// A length where lengths count, else a part of the geometry.
void VEXKyPointTranslator::MakeStep(short direction) {
  const bool isPart = !(_LengthOnGeometry && _support->HasLengths());
  if (ComputeLocationOnGeometry(_Directions[direction - 1] * _Step, isPart, direction, 0)) {
    PutBack();
  } else {
    RefreshPannel(0);
    PlaceHandle();
  }
  ManageRelativeMode(1);
  Tell(_NOTIF_modify);
  Tell(_NOTIF_end_modify);
  if (GetState(RefreshesItself))
    UpdateVisu();
}

void VEXKyPointTranslator::LandOnTarget() {
  Tell(_NOTIF_snapping);
  if (!_Handle || !_support->Fits(_snapPlace))
    return;
  _support->MeasureWayTo(*this, _snapPlace, _TranslationIndex);
  Put(VEXKyPlace(_snapPlace));
  Tell(_NOTIF_modify);
}

// The menu

void VEXKyPointTranslator::FillMenu(VEXNotification* notification) {
  const auto* context = dynamic_cast<VEXContext*>(notification);
  if (VEXDlgContextualMenu* menu = context && GetState(HasArrows) ? context->GetContextualMenu() : nullptr)
    _menu.Fill(menu, [this](VEXDlgMenuItem* item, VEXNotification* chosen, int index) {
      item->SetFather(this);
      AddAnalyseNotificationCB(item, chosen, &VEXKyPointTranslator::CallBackContextualMenu, VEXDataOfInt(index));
    });
}

void VEXKyPointTranslator::CallBackContextualMenu(VEXCommand* sender, VEXNotification*, void* data) {
  switch (_menu.Choose(VEXIntOfData(data))) {
  case VEXKyPointMenu::Edits:
    return CreateDialogParameters(0);
  case VEXKyPointMenu::Drops:
    return DropPoint();
  case VEXKyPointMenu::Deletes:
    return Tell(_NOTIF_Destruction);
  case VEXKyPointMenu::IsOwners:
    return TellItem(sender);
  }
}

void VEXKyPointTranslator::TellItem(VEXCommand* item) {
  _menu.Mark(item);
  Tell(_NOTIF_contextual);
}
