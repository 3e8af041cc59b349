/*
 * Turns the mouse events of a viewer into notifications for whatever the pointer meets. Follow
 * keeps the event and chooses by its act: Hover renews _hovered through Find, PressOn puts a Press
 * on a stack, Drag works on the top of it, Release empties it, and OpenMenu runs the context menu.
 * All of them send through Tell, and receivers may change the stack meanwhile, so presses are
 * copied before telling and the stack is looked at again afterwards. Two pointers shared by all
 * hands note where the button and the pointer are, so that a press ends in the view where it
 * began.
 */
#include "VEXViewerHand.h"

#include <algorithm>
#include <cmath>

#include "VEX2DIndicator.h"
#include "VEX3DIndicator.h"
#include "VEXEventScope.h"
#include "VEXFirstError.h"
#include "VEXMouseButton.h"
#include "VEXRep.h"
#include "VEXVizViewer.h"

namespace {
constexpr float Still = 2; // pixels that a click may move
/// Where the button went down, and where the pointer is.
VEXViewerHand *pressing = nullptr, *pointing = nullptr;
} // namespace

bool VEXIsMouseButtonDown() { return pressing != nullptr; }

VEXViewerHand::~VEXViewerHand() {
  if (pressing == this)
    pressing = nullptr;
  if (pointing == this)
    pointing = nullptr;
  // Emptied before the call, since RequestDelayedDestruction makes the viewers forget the
  // indicator while this hand is ending.
  if (_own)
    std::exchange(_own, nullptr)->RequestDelayedDestruction();
}

void VEXViewerHand::LetGo(const VEXVizViewer& closing) {
  if (pressing && &pressing->_viewer == &closing)
    EndPress();
  if (pointing && &pointing->_viewer == &closing)
    PointFrom(nullptr);
}

/// What was hovered in another view hears that the pointer has left it.
void VEXViewerHand::PointFrom(VEXViewerHand* now) {
  // _hovered is emptied as well, so when the pointer comes back to that view, Hover finds a new
  // target and sends VEXPreactivate again.
  if (VEXViewerHand* before = std::exchange(pointing, now); before && before != now)
    before->Tell<VEXEndPreactivate>(std::exchange(before->_hovered, {}), {});
}

/// Whichever view the button went down in.
void VEXViewerHand::EndPress() {
  // Null before Release runs: receivers of the end are told that no button is down, and a nested
  // EndPress does nothing.
  if (pressing)
    std::exchange(pressing, nullptr)->Release();
}

// The pointer is only compared, never followed, because a sender calls for this from its
// destructor too.
void VEXViewerHand::Forget(const VEXVueSender* gone) {
  const auto forget = [gone](auto*& one) {
    if (one == gone)
      one = nullptr;
  };
  forget(_indicator);
  forget(_own);
  forget(_active);
  forget(_selector);
  std::erase_if(_presses, [gone](const Press& press) { return press.target.receiver == gone; });
  // A lost part is replaced by the receiver, since Tell dereferences the part whenever there is a
  // receiver.
  const auto forgetTarget = [gone](Target& target) {
    if (target.receiver == gone)
      target = {};
    else if (target.part == gone)
      target.part = target.receiver;
  };
  forgetTarget(_hovered);
  forgetTarget(_asked);
  for (Press& press : _presses)
    forgetTarget(press.target);
}

void VEXViewerHand::SetIndicator(VEXIndicator* indicator, int mode) {
  // The own indicator counts as none set, so GetIndicator answers mode 0 for it.
  _indicator = indicator == _own ? nullptr : indicator;
  _mode = mode;
}

VEXIndicator* VEXViewerHand::GetIndicator(int& mode) {
  mode = _indicator ? _mode : 0;
  return _indicator ? _indicator : GetOwnIndicator();
}

VEXIndicator* VEXViewerHand::GetOwnIndicator() {
  if (_own)
    return _own;
  if (VEX2DViewpoint* flat = _viewer.GetMain2DViewpoint())
    _own = new VEX2DIndicator(_viewer.GetCommand(), "BackgroundIndicator", flat);
  else
    _own = new VEX3DIndicator(_viewer.GetCommand(), "BackgroundIndicator", _viewer.GetMain3DViewpoint());
  return _own;
}

void VEXViewerHand::SetActive(VEXManipulator* manipulator) {
  _active = manipulator;
  VEXManipulator* target = manipulator ? manipulator->GetTarget() : nullptr;
  if (!target || _presses.empty())
    return;
  // The line through the pixel where the button went down, not through the present one, so the new
  // drag is measured from the press.
  const VEXMathLine line = _viewer.GetMouseLine(_presses.back().pixel);
  // The former press stays below. After a press on A and SetActive with target B the stack is A,
  // B: moves go to B, and Release ends B, then A.
  _presses.push_back({.target = {.receiver = target, .part = target},
                      .pixel = _presses.back().pixel,
                      .drag = {.dragged = target, .grabbed = {}, .start = line, .last = line},
                      .start = VEXVueSender::DragStart::AtPress});
  Begin(target);
}

void VEXViewerHand::RemoveActive(VEXManipulator* manipulator) {
  if (_active != manipulator)
    return;
  _active = nullptr;
  // Only a press lying on another one is taken off. A manipulator that was active before the
  // button went down has the single entry and keeps it until the release.
  if (_presses.size() > 1)
    _presses.pop_back();
}

VEXViewerHand::Target VEXViewerHand::Find() {
  if (VEXManipulator* target = _active ? _active->GetTarget() : nullptr)
    return {.receiver = target, .part = target};
  if (_indicator && _mode == 1)
    return {.receiver = _indicator, .part = _indicator};
  const bool isForObjects = !_indicator || _mode == 0;
  std::optional<Target> shown;
  // A manipulator wins over objects in front of it: the first object is only noted in shown, and
  // the loop goes on looking for a manipulator with a target.
  for (const VEXPick& pick : _viewer.GetPicks())
    if (VEXManipulator* hit = VEXManipulator::Find(pick.reps)) {
      if (VEXManipulator* target = hit->GetTarget())
        return {.receiver = target, .part = hit, .at = pick.point};
    } else if (const VEXBaseUnknown* object = pick.GetObject(); object && _selector && isForObjects && !shown)
      shown = {.receiver = _selector, .part = _selector, .object = object, .cell = pick.object, .at = pick.point};
  if (shown) {
    std::span<const VEXPick> picks = _viewer.GetPicks();
    unsigned refused = 0;
    while (const VEXPick* next = VEXFindNextMeant(picks, refused)) {
      shown->beside.push_back(next->object);
      // The rest begins with the pick just found. Of five picks with the next at index 2, last(3)
      // leaves those at 2, 3 and 4.
      picks = picks.last(picks.data() + picks.size() - next);
    }
    return *shown;
  }
  VEXIndicator* ground = _indicator ? _indicator : GetOwnIndicator();
  return {.receiver = ground, .part = ground};
}

/// Sends a notification of the present act.
template <class N, class... More>
void VEXViewerHand::Tell(const Target& target, const VEXViewAct::Drag& drag, More... more) {
  if (!target.receiver || target.receiver->IsEnding())
    return;
  const VEXEventScope scope; // a manipulator may be made active between two acts
  // Both are held until the end of the call, as a receiver may ask for its own destruction while
  // it hears.
  const VEXVar<VEXVueSender> receiver(target.receiver), part(target.part);
  const auto act = VEXVar<VEXViewAct>::Take(new VEXViewAct(_viewer, _mouse));
  act->SetDrag(drag);
  const auto event = VEXVar<VEXViewerEvent>::Take(new VEXViewerEvent(act));
  auto* notification = new N(event, more...); // it ends with the event
  // The selector hears first of acts on the own indicator, but not of those on one given by
  // SetIndicator.
  if (_selector && receiver == _own)
    _selector->HearGround(*notification);
  receiver->Tell(*notification, *part);
}

void VEXViewerHand::Follow(VEXMouseEvent* mouse) {
  _mouse = mouse;
  // While a button is down, the hover stays with its view, even if acts arrive from another one.
  if (!pressing)
    PointFrom(this);
  switch (mouse->GetAct()) {
  case VEXMouseMove:
    return _presses.empty() ? Hover(true) : Drag();
  case VEXMousePress:
  case VEXMouseSecondPress:
    EndPress(); // in case its release was missed
    pressing = this;
    return PressOn(mouse->GetAct() == VEXMouseSecondPress);
  case VEXMouseRelease:
    return EndPress();
  case VEXMouseRightPress:
    return OpenMenu();
  }
}

void VEXViewerHand::Hover(bool moved) {
  const Target now = Find(), before = std::exchange(_hovered, now);
  // A change in beside alone counts as new but still as being on the same thing, so a move then
  // sends VEXEndPreactivate, VEXPreactivate and VEXMove. In mode 1 the indicator gets VEXMove even
  // with the act that brings the pointer upon it.
  const bool isNew = !now.IsSameAs(before);
  if (isNew) {
    Tell<VEXEndPreactivate>(before, {});
    Tell<VEXPreactivate>(_hovered, {});
  }
  if (moved && (now.IsOn(before) || (_mode == 1 && _hovered.receiver == _indicator)))
    Tell<VEXMove>(_hovered, {});
}

void VEXViewerHand::PressOn(bool secondTime) {
  Hover(false);
  const VEXMathLine line = _viewer.GetMouseLine(_mouse->GetPosition());
  const Press press{.target = _hovered,
                    .pixel = _mouse->GetPosition(),
                    .drag = {.dragged = _hovered.receiver, .grabbed = _hovered.at, .start = line, .last = line},
                    .edits = secondTime};
  // Find always gives a receiver, but one that ended while Hover was telling has been forgotten.
  if (!press.target.receiver)
    return;
  // Stacked before VEXActivate goes out, so that SetActive called by a receiver finds a press to
  // take over.
  _presses.push_back(press);
  if (secondTime)
    return Tell<VEXEdit>(press.target, {});
  Tell<VEXActivate>(press.target, {});
  if (_presses.empty()) // it has ended
    return;
  // The front, not the back: a manipulator made active during VEXActivate lies above the press
  // made here.
  Press& own = _presses.front();
  own.start = own.target.receiver->GetDragStart(*own.target.part);
  if (own.start == VEXVueSender::DragStart::AtPress)
    Begin(own.target.receiver);
}

void VEXViewerHand::Begin(VEXVueSender* dragged) {
  const auto press = std::find_if(_presses.begin(), _presses.end(),
                                  [dragged](const Press& one) { return one.target.receiver == dragged; });
  if (press == _presses.end())
    return;
  // Marked before telling, so that a release during VEXBeginManipulate still sends
  // VEXEndManipulate.
  press->begun = true;
  const Press present = *press;
  Tell<VEXBeginManipulate>(present.target, present.drag);
}

void VEXViewerHand::Drag() {
  const Press before = _presses.back();
  const VEXMathPoint2Df& at = _mouse->GetPosition();
  // Measured from the press, and once true it stays so. A distance of 2 is still a click, 3 is a
  // drag, and going back to 1 remains a drag.
  const bool moved = before.drag.moved || at.DistanceTo(before.pixel) > Still;
  _presses.back().drag.moved = moved;
  if (before.edits || before.start == VEXVueSender::DragStart::Never ||
      !(moved || before.target.receiver->HearsEachMove()))
    return;
  if (!before.begun)
    Begin(before.target.receiver);
  // A receiver of VEXBeginManipulate may have ended the press or handed the drag on; this move is
  // then dropped.
  if (_presses.empty() || _presses.back().target.receiver != before.target.receiver)
    return;
  const Press present = _presses.back();
  _presses.back().drag.last = _viewer.GetMouseLine(at);
  Tell<VEXManipulate>(present.target, present.drag);
}

/// All hear of the end, also when one of them fails.
void VEXViewerHand::Release() {
  VEXFirstError errors;
  while (!_presses.empty()) {
    const Press press = _presses.back();
    // Taken off before it hears, so the loop comes to its end even if telling fails.
    _presses.pop_back();
    errors.Run([&] { TellOfEnd(press); });
  }
  errors.Throw();
}

void VEXViewerHand::TellOfEnd(const Press& press) {
  // Asked first, because the start of a double click stays at Never. A press with AtFirstMove that
  // never began hears no end.
  if (press.edits)
    Tell<VEXEndEdit>(press.target, {});
  else if (press.begun)
    Tell<VEXEndManipulate>(press.target, press.drag);
  else if (press.start == VEXVueSender::DragStart::Never)
    Tell<VEXEndActivate>(press.target, {});
}

void VEXViewerHand::OpenMenu() {
  Hover(false);
  // _hovered is emptied without VEXEndPreactivate, so the next move sends VEXPreactivate anew.
  _asked = std::exchange(_hovered, {});
  const auto close = [this] { Tell<VEXEndContext>(std::exchange(_asked, {}), {}); };
  auto* widget = dynamic_cast<VEXDialog*>(_viewer.GetCommand());
  // Without a dialog to hold a menu, receivers get a null one and the end follows at once.
  if (!widget) {
    Tell<VEXContext>(_asked, {}, nullptr);
    return close();
  }
  if (_menu)
    _menu->RequestDelayedDestruction(); // with the items that it was filled with
  _menu = VEXVar<VEXDlgContextualMenu>(new VEXDlgContextualMenu(widget, "ContextualMenu"));
  // Both callbacks read _asked when they run; if Forget has emptied it by then, nothing is sent.
  _menu->PopUp([this] { Tell<VEXContext>(_asked, {}, static_cast<VEXDlgContextualMenu*>(_menu)); }, close);
}
