/*
 * Turns mouse events on a point's arrows and handle into moves of the point. One callback sorts
 * the events: a press starts a drag, each move carries it on and the release closes it. The flags
 * _StepAction, _Manipulating and _Snapped tell the release what happened in between, so that a
 * press without a move ends as a step along an arrow or as a change of selection. The hand is
 * brought into the part's axes before it is compared with the point, and the owner is told of each
 * stage.
 */
#include "VEXKyPartsAlong.h"
#include "VEXKyPointTranslator.h"
#include "VEXMassProperties1D.h"
#include "VEXMouseEvent.h"
#include "VEXViewer.h"
#include "VEXXHContext.h"

namespace {

// Asks the sender for the object of class T that goes with the notification. The cast gives null
// when nothing comes back or when it is of another class, so callers must test the result.
template <class T> VEXVar<T> GetCompanion(VEXCommand* sender, VEXNotification* notification) {
  const auto found = VEXBaseUnknown_var::Take(sender->SendCommandSpecificObject(T::ClassName(), notification));
  return dynamic_cast<T*>(static_cast<VEXBaseUnknown*>(found));
}

} // namespace

void VEXKyPointTranslator::CallBackModify(VEXCommand* sender, VEXNotification* notification, void* data) {
  if (!sender || !notification || !_Handle || !_InteractiveSet)
    return;
  const int event = VEXIntOfData(data);
  double attenuation = 1;
  GetAttenuationFactor(attenuation);
  int snapMode = 0;
  GetSnappingMode(snapMode);
  if (const auto mouse = GetCompanion<VEXMouseEvent>(sender, notification)) {
    _ShiftKeyOn = (mouse->GetModifier() & 1) != 0;
    // Shift is read at each event that has a mouse event with it, control only at the three drag
    // events; at the others control keeps its last value.
    if (event == Begun || event == Manipulated || event == Ended)
      _ControlKeyOn = (mouse->GetModifier() & 4) != 0;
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
  const bool isOwn = GetOwnDialog() != nullptr;
  if (_DialogEditor && !_DialogEditor->IsEnding()) {
    if (!isOwn) { // the panel follows the mouse from point to point
      // TakeDialogOver reads the former father, so it must run before SetFather replaces it. This
      // point's callbacks are taken off before they are put on, so that a panel coming back to a
      // point that listened to it earlier does not end up with two registrations.
      TakeDialogOver();
      ListenToDialog(false);
      _DialogEditor->SetFather(this);
      _DialogEditor->SetData(_Step, _ParametricStep, _ModelSize, attenuation, GetParameterType(),
                             _DialogEditor->GetMode());
      ListenToDialog(true);
    }
    _RelativeMode = _DialogEditor->IsRelativeMode() != 0;
    ManageRelativeMode(_RelativeMode);
  }
  // A panel that was already this point's needs only its values; one just taken over also needs
  // its mode and reference position.
  RefreshPannel(!isOwn);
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
  // The press counts as a click until Drag clears this, and EndDrag decides by it.
  _StepAction = 1;
  const VEXViewer* viewer = VEXViewer::GetCurrentViewer();
  if (const VEX3DViewpoint* viewpoint = viewer ? viewer->GetMain3DViewpoint() : nullptr) {
    _SightDirection = _part.ToPart(VEXMathDirection(viewpoint->GetSightDirection()));
    UpdateDirections(1);
  }
  Tell(_NOTIF_begin_modify);
}

void VEXKyPointTranslator::Drag(VEXCommand* sender, VEXNotification* notification, double attenuation, int snapMode) {
  // Shift holds the handle back only before the first real move. Once _Manipulating is set,
  // pressing shift no longer stops the drag, and _StepAction is already 0.
  if (_ShiftKeyOn && !_Manipulating)
    return _Handle->SetPosition(_Axis, 1); // the release will make a step
  VEXMathPoint hand = _Handle->GetPosition().GetOrigin();
  // The image of the origin minus the origin leaves only the translation: a move by (2, 0, 0)
  // gives (2, 0, 0), whatever rotation about the origin goes with it.
  if (const auto moved = GetCompanion<VEXTransformationNotification>(sender, notification))
    hand = hand + _part.ToPart(moved->GetTransformation() * VEXMathO - VEXMathO);
  // In mode 2 the arrow is chosen at the first move, when none is chosen yet. LeadHandles then
  // changes how the handle is led, so the hand is worked out again from the act's step.
  if (!_Manipulating && _DirectionMode == 2 && _TranslationIndex == -1) {
    _TranslationIndex = ComputeTranslationIndex(nullptr, nullptr, nullptr, 1);
    LeadHandles();
    if (const auto* told = dynamic_cast<VEXVueNotification*>(notification); told && told->GetAct()) { // led anew
      const VEXMathPoint from = _part.ToScene(_Axis.GetOrigin());
      hand = _part.ToPart(from + told->GetAct()->GetStep(from).In(_part.ToScene(VEXMathDirection(GetDragNormal()))));
    }
  }
  const short direction = _TranslationIndex + 1;
  _StepAction = 0;
  _Manipulating = 1;
  _Snapped = 0;

  const VEXMathPoint before = _Axis.GetOrigin();
  // With an arrow, only the part of the way along it counts, and attenuation then scales it: (3,
  // 4, 0) along (1, 0, 0) at 0.5 gives a _Delta of (1.5, 0, 0). A direction of 0 leaves the way
  // whole.
  VEXMathVector way = hand - before;
  if (direction)
    way = _Directions[_TranslationIndex] * (way * _Directions[_TranslationIndex]);
  _Delta = way * attenuation;
  // The callee writes _Delta itself, so it is handed a copy as its way.
  if (!ComputeLocationOnGeometry(VEXMathVector(_Delta), 0, direction, 0))
    RefreshPannel(0);
  if (IsOnCloud())
    Set(before + (hand - before) * attenuation, nullptr, nullptr, nullptr, nullptr, 1);
  else if (!ReapplyPosition())
    PlaceHandle();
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
  RemoveExtremity();
  if (GetCurve() && _GeoFactory)
    MarkExtremity(_CurveParam.GetParam(), _GeoFactory->GetResolution(), false);
  // Cleared so that LandOnTarget leaves only the jump to the target in them, without the last move
  // of the drag.
  std::fill(_DeltaValues, _DeltaValues + 4, 0);
  // A drag ends here, on its target if it snapped. What follows handles a click: a step if shift
  // is down and an arrow is chosen, otherwise the selection is switched.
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

// In space the point moves by _Step. On a curve, wire or surface ComputeLocationOnGeometry takes
// only the sense from that way and the size from _ParametricStep. Both the modification and its
// end are told here, because EndDrag returns straight after the step.
void VEXKyPointTranslator::MakeStep(short direction) {
  if (!_LengthOnGeometry || !_Geometry) {
    if (!ComputeLocationOnGeometry(_Directions[direction - 1] * _Step, 1, direction, 0))
      RefreshPannel(0);
  } else if (VEXCurve* curve = GetCurve())
    StepAlongCurve(curve, direction);
  if (IsOnCloud())
    Set(_Axis.GetOrigin(), nullptr, nullptr, nullptr, nullptr, 1);
  else
    ReapplyPosition();
  ManageRelativeMode(1);
  PlaceHandle();
  Tell(_NOTIF_modify);
  Tell(_NOTIF_end_modify);
  if (GetState(RefreshesItself))
    UpdateVisu();
}

void VEXKyPointTranslator::StepAlongCurve(VEXCurve* curve, short direction) {
  // Directions 3 and 4 go backwards: a _Step of 5 in direction 3 is a length of -5.
  const double length = direction > 2 ? -_Step : _Step;
  const bool isInside = VEXXHContext::Run(
      [&] { _CurveParam = VEXMassProperties1D(curve, nullptr).GetParamFromLength(_CurveParam, length); });
  // When the length cannot be followed or leads out of the limits, the point stops at the end it
  // was heading for.
  if (!isInside || !_CurveLimits.IsContaining(_CurveParam))
    _CurveParam = length <= 0 ? _CurveLimits.GetLow() : _CurveLimits.GetHigh();
}

void VEXKyPointTranslator::LandOnTarget() {
  Tell(_NOTIF_snapping);
  if (!_Handle)
    return;
  if (GetCurve()) {
    // The jump must be taken before Set changes the current parameter: from 0.2 to a target at 0.5
    // it is 0.3.
    _DeltaValues[0] = _SnapCurveParam.GetParam() - _CurveParam.GetParam();
    Set(_SnapCurveParam);
  } else if (GetWire()) {
    _DeltaValues[0] = _SnapScalar - _ScalarPosition;
    Set(_SnapScalar, 0);
  } else if (GetSurface()) {
    _DeltaValues[0] = _SnapSurfaceParam.GetU() - _SurfaceParam.GetU();
    _DeltaValues[1] = _SnapSurfaceParam.GetV() - _SurfaceParam.GetV();
    Set(_SnapSurfaceParam, nullptr, nullptr, 0, 1);
  } else {
    const VEXMathVector way = _SnapPoint - _Axis.GetOrigin();
    // Mode 1 shares the jump between two directions, mode 0 puts it on the first, and mode 2 puts
    // it on the chosen arrow or, with an index of -1, nowhere.
    if (_DirectionMode == 1)
      std::tie(_DeltaValues[0], _DeltaValues[1]) = VEXKyGetPartsAlong(way, _Directions[0], _Directions[1]);
    else if (const int i = _DirectionMode == 0 ? 0 : _TranslationIndex; i >= 0)
      _DeltaValues[i] = way * _Directions[i];
    Set(_SnapPoint, nullptr, nullptr, nullptr, nullptr, 1);
  }
  Tell(_NOTIF_modify);
}
