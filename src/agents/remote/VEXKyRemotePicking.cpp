/*
 * Turns what the mouse does into a position on the element under it, and has the sniffer mark that
 * position. DecodeNotification decides whether an action counts, keeps the mouse segment and the
 * hit point in scene coordinates, and raises _isLocationPending. GetLocation lowers that flag, has
 * the sniffer decode in the edited part and then asks FindASolution; it runs from PutIntoHSO and
 * PutIntoPSO, or straight from DecodeNotification for moves decoded at once and clicks on nothing.
 * With Shift, _keptPath stands in for the element under the mouse.
 */
#include "VEXKyRemotePicking.h"

#include "VEXCompanion.h"
#include "VEXFrmEditor.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXKyPartPlacement.h"
#include "VEXKyStillThere.h"
#include "VEXVueNotification.h"

namespace {

// The first row that fits wins, so the order matters if one notification class derives from
// another. The codes are single bits, which lets DecodeNotification test them against sums. A null
// notification fits no row.
unsigned FindAction(const VEXNotification* notification) {
  const struct {
    const char* className;
    VEXKyMouseAction action;
  } actions[] = {{VEXMove::ClassName(), VEXKyMoved},
                 {VEXPreactivate::ClassName(), VEXKyPreactivated},
                 {VEXEndPreactivate::ClassName(), VEXKyPreactivationEnded},
                 {VEXActivate::ClassName(), VEXKyActivated},
                 {VEXManipulate::ClassName(), VEXKyManipulated},
                 {VEXBeginManipulate::ClassName(), VEXKyManipulationBegun},
                 {VEXEndManipulate::ClassName(), VEXKyManipulationEnded},
                 {VEXContext::ClassName(), VEXKyMenuOpened},
                 {VEXEndContext::ClassName(), VEXKyMenuClosed},
                 {VEXEdit::ClassName(), VEXKyEdited}};
  for (const auto& one : actions)
    if (notification && notification->IsAKindOf(one.className))
      return one.action;
  return VEXKyNoMouseAction;
}

// Overload resolution on the static type of the agent picks one of these in each instantiation, so
// the sniffer gets an import agent from the VEXMmuPartAgent variant and null from the other.
VEXMmuPartAgent* AsImportAgent(VEXMmuPartAgent* agent) { return agent; }
VEXMmuPartAgent* AsImportAgent(VEXPathElementAgent*) { return nullptr; }

} // namespace

template <class Agent> void VEXKyRemotePicking<Agent>::Start(int dimension) {
  this->SetBehavior(0x2000000008800);
  this->SetBehaviorOnNotify(VEXActivate::ClassName(), 1);
  for (const char* className : {VEXMove::ClassName(), VEXBeginManipulate::ClassName(), VEXManipulate::ClassName(),
                                VEXEndManipulate::ClassName(), VEXContext::ClassName(), VEXEdit::ClassName()})
    this->SetBehaviorOnNotify(className, 0);
  _editor = this->GetEditor();
  _sniffer->SetDimensionAcquisition(dimension);
}

template <class Agent> VEXKyRemotePicking<Agent>::~VEXKyRemotePicking() { VEXKyRemotePicking::ResetAll(); }

template <class Agent> void VEXKyRemotePicking<Agent>::Reset() {
  if (_sniffer)
    _sniffer->Reset();
  _mouseLine.reset();
}

template <class Agent> void VEXKyRemotePicking<Agent>::ResetAll() {
  // The sniffer goes last because Reset still uses it. Reset and the setters test for a null
  // sniffer, so a second call, such as the one from the destructor, does no harm.
  _keptPath = nullptr;
  VEXKyRemotePicking::Reset();
  _sniffer.reset();
}

/// Only what was picked stays marked.
template <class Agent>
VEXStatusChangeRC VEXKyRemotePicking<Agent>::Desactivate(VEXCommand* by, VEXNotification* notification) {
  if (_sniffer && this->_valuationState != this->Valued)
    _sniffer->HideSniffer();
  return Agent::Desactivate(by, notification);
}

/// The command may be kept, and with it this agent.
template <class Agent>
VEXStatusChangeRC VEXKyRemotePicking<Agent>::Cancel(VEXCommand* by, VEXNotification* notification) {
  // Without this, Shift still being down at the next notification would make FindElement go on
  // with the element of the cancelled run.
  _keptPath = nullptr;
  this->Reset();
  return Agent::Cancel(by, notification);
}

// One notification

template <class Agent>
VEXNotifPropagationMode VEXKyRemotePicking<Agent>::AnalyseNotification(VEXCommand* sender,
                                                                       VEXNotification* notification) {
  // Cleared first, because DecodeNotification leaves the flag alone when it returns early; a
  // leftover true would then hold back a notification that found nothing.
  _hasFoundOnMove = false;
  const VEXNotifPropagationMode mode = Agent::AnalyseNotification(sender, notification);
  return _hasFoundOnMove ? VEXNotifDontTransmit : mode;
}

template <class Agent> bool VEXKyRemotePicking<Agent>::IsOfAnotherEditor() const {
  const VEXFrmEditor* current = VEXFrmEditor::GetCurrentEditor();
  return current && current != _editor;
}

template <class Agent> bool VEXKyRemotePicking<Agent>::IsHeard(VEXCommand* sender) const {
  const VEXString name = sender ? sender->IsA() : "VEXSelector";
  return name == "VEXSelector" || name == "VEX3DIndicator" ||
         (std::is_base_of_v<VEXMmuPartAgent, Agent> && name == "VEXKy3DIndicator");
}

/// With Shift it goes on with the element that it has, whatever lies under the mouse.
template <class Agent> bool VEXKyRemotePicking<Agent>::FindElement(VEXCommand* sender, VEXNotification* notification) {
  const bool keepsElement = this->GetModifier() & VEXShift;
  if (keepsElement && !_keptPath)
    _keptPath = this->GetValue();
  // Letting go of Shift, or the loss of the element, ends the keeping within this same
  // notification, and the element under the mouse is decoded as usual.
  if (!keepsElement || !VEXKyIsStillThere(_keptPath))
    _keptPath = nullptr;
  if (!_keptPath)
    return Agent::DecodeNotification(sender, notification) != nullptr;
  if (!this->GetValue()) // its command has taken it
    this->SetValue(_keptPath);
  return true;
}

/// Once valued it keeps its place until it takes another click.
template <class Agent>
void* VEXKyRemotePicking<Agent>::DecodeNotification(VEXCommand* sender, VEXNotification* notification) {
  if (!IsHeard(sender) || !VEXFrmEditor::GetCurrentEditor())
    return nullptr;
  const unsigned action = FindAction(notification);
  const bool isValued = this->_valuationState == this->Valued;
  // Nothing is decoded for another editor. An agent without a value still answers with the
  // notification, but PutIntoHSO and PutIntoPSO then return at once.
  if (IsOfAnotherEditor())
    return isValued ? nullptr : notification;
  if (isValued && action != VEXKyActivated) {
    Agent::DecodeNotification(sender, notification); // the end of a hover
    return nullptr;
  }
  const bool isOnElement = FindElement(sender, notification);
  // With the default masks, 266 over an element and 0 over nothing, a move (256) counts over an
  // element because 256 & 266 is not zero, a preactivation (8192) doesn't, and over nothing no
  // action counts.
  const bool counts = (_activityOnSpace & action) || (isOnElement && (_activityOnResult & action));
  if (isValued && !counts)
    return nullptr;

  // Comes after the returns above, so that a valued agent keeps its place when a click doesn't
  // count. From here on the old result and mouse line are gone before the new segment and hit are
  // stored.
  this->Reset();
  _mouseAction = action;
  _underMouse = VEXGetCompanion<VEXIndicationSegment>(sender, notification);
  const auto hit = VEXGetCompanion<VEXGraphicElementIntersection>(sender, notification);
  _hit = hit ? std::optional(hit->GetIntersectionPoint()) : std::nullopt;
  _isLocationPending = counts && action != VEXKyEdited;
  if (!_isLocationPending)
    return action == VEXKyEdited ? notification : nullptr;
  if (!isOnElement && action == VEXKyActivated) {
    TakeNothing(notification);
    return nullptr;
  }
  // In the usual case the position is still pending here and is decoded by PutIntoHSO or
  // PutIntoPSO. A move decoded at once returns null instead, so it can't value the agent, and
  // AnalyseNotification learns of its success through _hasFoundOnMove.
  if (!_decodesMoves || action != VEXKyMoved)
    return notification;
  GetLocation();
  _hasFoundOnMove = GetResult() && GetResult()->HasASolution();
  return nullptr;
}

/// The agent has the mouse line then, but no element.
template <class Agent> void VEXKyRemotePicking<Agent>::TakeNothing(VEXNotification* click) {
  this->SetValue(nullptr);
  GetLocation();
  this->_valuationState = this->Valued;
  this->Accept(click);
}

template <class Agent> VEXPathElement* VEXKyRemotePicking<Agent>::ProcessPath(VEXPathElement* path, int mode) {
  return _isLocationPending ? Agent::ProcessPath(path, mode) : nullptr;
}

template <class Agent> void VEXKyRemotePicking<Agent>::PutIntoHSO() {
  if (IsOfAnotherEditor())
    return;
  Agent::PutIntoHSO();
  if (VEXFrmEditor* editor = this->GetEditor(); editor && this->GetValue())
    editor->GetHSO()->RemoveElement(this->GetValue()); // the marks say enough
  GetLocation();
}

template <class Agent> void VEXKyRemotePicking<Agent>::PutIntoPSO() {
  if (IsOfAnotherEditor())
    return;
  // Emptied before the base class adds the value, so that nothing selected earlier stays beside
  // it.
  if (VEXFrmEditor* editor = this->GetEditor())
    editor->GetPSO()->Empty();
  Agent::PutIntoPSO();
  GetLocation();
}

// The position

/// 1 when nothing could be decoded.
template <class Agent> int VEXKyRemotePicking<Agent>::GetLocation() {
  // The flag is taken down even if there is no mouse line, so one notification is decoded at most
  // once, although both PutIntoHSO and PutIntoPSO call this.
  if (!std::exchange(_isLocationPending, 0) || !GetMouseLine())
    return 1;
  const VEXPathElement_var path = _keptPath ? _keptPath : VEXPathElement_var(this->GetValue());
  const VEXMathLine mouse = *_mouseLine;
  VEXMathPoint point;
  const bool isFound = FindPointUnderMouse(mouse, point);
  // When moves are decoded at once, FindASolution is asked even without a point. The code stays 0
  // then, so its figure can still be shown.
  if (!isFound && !_decodesMoves)
    return 1;
  int code = 0;
  if (isFound) {
    code = _sniffer ? _sniffer->Decode(_factory, path, mouse, point, _keptPath ? 1 : 0, AsImportAgent(this)) : 0;
    // Kept beyond this notification: with Shift held and nothing hit, FindPointUnderMouse projects
    // it onto the new mouse line.
    if (const VEXKyAutoDetectionOper* found = GetResult(); code == 0 && found && found->HasASolution())
      found->GetPosition(_location, 2);
  }
  VEX3DRep* figure = nullptr;
  const int refusal = FindASolution(figure);
  Show(code, refusal, figure);
  return isFound ? 0 : 1;
}

// The figure is either handed to the sniffer or destroyed here, so FindASolution gives it away for
// good. In silent mode it is destroyed too, and the sniffer is left as it is.
template <class Agent> void VEXKyRemotePicking<Agent>::Show(int code, int refusal, VEX3DRep* figure) {
  const bool isShown = _sniffer && code == 0 && refusal == 0 && !_isSilent;
  if (isShown) {
    if (_sniffer->DisplaySniffer(figure))
      this->Reset();
    return;
  }
  if (figure)
    figure->Destroy();
  if (_sniffer && !_isSilent)
    _sniffer->HideSniffer();
}

/// Over nothing, the place from before follows the mouse.
template <class Agent>
bool VEXKyRemotePicking<Agent>::FindPointUnderMouse(const VEXMathLine& mouse, VEXMathPoint& point) const {
  if (_hit)
    point = VEXKyPartPlacement::GetCurrent().ToPart(*_hit);
  else if (_keptPath)
    point = mouse.Project(_location);
  return _hit || _keptPath;
}

template <class Agent> VEXMathLine* VEXKyRemotePicking<Agent>::GetMouseLine() {
  // The returned pointer leads into this member, so it holds until the next call or Reset. With a
  // solution the line passes through a position of the result and isn't clipped; otherwise it is
  // clipped in the scene and then brought into the part.
  _mouseLine.reset();
  if (!_underMouse)
    return nullptr;
  const VEXMathPoint a = _underMouse->GetFirstPoint(), b = _underMouse->GetSecondPoint();
  const VEXKyPartPlacement placement = VEXKyPartPlacement::GetCurrent();
  if (const VEXKyAutoDetectionOper* found = GetResult(); found && found->HasASolution()) {
    VEXMathPoint support;
    found->GetPosition(support, 3);
    _mouseLine = VEXMathLine(support, VEXMathDirection(placement.ToPart(b - a)));
  } else if (const auto line = ClipToModel(a, b)) {
    _mouseLine = VEXMathLine(placement.ToPart(line->EvalPoint(0)), placement.ToPart(line->EvalPoint(1)));
  }
  return _mouseLine ? &*_mouseLine : nullptr;
}

/// Between the first two places where the line leaves the box of the model.
template <class Agent>
std::optional<VEXMathLine> VEXKyRemotePicking<Agent>::ClipToModel(const VEXMathPoint& a, const VEXMathPoint& b) const {
  const double half = _factory ? _factory->GetToleranceObject().GetModelSize() / 2 : 50000;
  const double resolution = _factory ? _factory->GetToleranceObject().GetResolution() : 0.001;
  const VEXTolerance& tolerance = _factory ? _factory->GetToleranceObject() : VEXGetDefaultTolerance();
  const VEXMathLine line(a, b);
  std::optional<VEXMathPoint> first;
  for (const VEXMathDirection& axis : {VEXMathI, VEXMathJ, VEXMathK})
    for (const double at : {half, -half}) {
      // The box is centred on the scene's origin. u and v count from the centre of the face, so a
      // crossing beyond half in either lies off it. With half at 50000, a line along x at y = 10,
      // z = 0 meets x = 50000, then x = -50000, and these two points are returned in that order.
      const VEXMathPlane face(VEXMathPoint() + axis * at, axis);
      double parameter, u, v;
      if (!Intersect(line, face, tolerance.GetIntersectionTolerance(), parameter, &u, &v) || std::abs(u) > half ||
          std::abs(v) > half)
        continue;
      // A line through an edge meets two faces in one place: (50000, 50000, 0) lies on both the x
      // and the y face. The second crossing is at distance 0, below the resolution, so the search
      // goes on for a distinct one.
      const VEXMathPoint crossing = line.EvalPoint(parameter);
      if (!first)
        first = crossing;
      else if (first->DistanceTo(crossing) >= resolution)
        return VEXMathLine(*first, crossing);
    }
  // The line misses the box or touches it in one place; GetMouseLine then gives null and
  // GetLocation gives up.
  return {};
}

// The projection

template <class Agent>
void VEXKyRemotePicking<Agent>::SetProjectionDirection(const VEXMathDirection* direction, int compass) {
  _projectionDirection = direction ? std::optional(*direction) : std::nullopt;
  _isAlongCompass = compass;
}

template <class Agent> VEXMathDirection* VEXKyRemotePicking<Agent>::GetProjectionDirection() {
  const VEXFrmEditor* editor = this->GetEditor();
  // The compass is read afresh at each call, so the direction follows it when it is turned. Its
  // normal replaces the stored direction, which is used as it stands if there is no editor or
  // compass.
  if (const VEXI3DCompass_var compass = editor && _isAlongCompass ? editor->Get3DCompass() : VEXI3DCompass_var()) {
    VEXMathPlane plane;
    compass->GetPlane(plane);
    _projectionDirection = VEXMathDirection(VEXKyPartPlacement::GetCurrent().ToPart(VEXMathVector(plane.GetNormal())));
  }
  return _projectionDirection ? &*_projectionDirection : nullptr;
}

// The member templates are defined in this file, so an agent on another base class needs its own
// instantiation here and an extern declaration in the header.
template class VEXKyRemotePicking<VEXPathElementAgent>;
template class VEXKyRemotePicking<VEXMmuPartAgent>;
