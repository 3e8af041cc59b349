/*
 * Turns a light's direction with the mouse, by five handles under one main handle or by a drag on
 * the ground of the view. Whatever moves the figure ends in Place, which stores the frame, moves
 * the handles' axes along and takes the direction from the frame's first axis. Arrange derives
 * from axis mode and lock which parts can be seen or taken, and whether the ground needs an
 * indicator. The viewer may change or vanish at any time, so EnterViewer and LeaveViewer set up
 * and undo all that hangs on it. After CleanUp _main is null, which is what the public methods
 * test.
 */
#include "VEXKySphericLightSourceManipulator.h"

#include <utility>

#include "VEX3DCustomRep.h"
#include "VEXCleaner.h"
#include "VEXCompanion.h"
#include "VEXKyArcCircleArrowGP.h"
#include "VEXKyLightSourceDirectionGP.h"
#include "VEXKyLightSourceFrame.h"
#include "VEXKyLightSourceNotifications.h"
#include "VEXKyOriginHandleArea.h"
#include "VEXKyShownHandle.h"
#include "VEXKyThirdCircleGP.h"
#include "VEXKyViewerFollower.h"
#include "VEXMathPlane.h"
#include "VEXMouseEvent.h"
#include "VEXPalette.h"
#include "VEXViewer.h"

namespace {

constexpr int turningCursor = 8;

VEXGraphicAttributeSet MakeAttributes(unsigned colour, unsigned thickness, unsigned lineType) {
  VEXGraphicAttributeSet attributes;
  attributes.SetColor(colour);
  attributes.SetThickness(thickness);
  attributes.SetLineType(lineType);
  return attributes;
}

} // namespace

VEXKySphericLightSourceManipulator::VEXKySphericLightSourceManipulator(VEXCommand* father, const VEXString& name,
                                                                       const VEXMathDirection& initial,
                                                                       unsigned char followViewpoint)
    : VEXClass(father, name), _set(VEXKyShownHandle::GetCurrentSet()), _followsView(followViewpoint),
      _modeModified(new VEXKyManipulationModeModifyNotif) {
  // The handles must exist first, because SetDirection does nothing without _main.
  MakeHandles();
  _follower =
      VEXVar<VEXKyViewerFollower>::Take(new VEXKyViewerFollower([this](VEXViewer* viewer) { EnterViewer(viewer); }));
  SetDirection(VEXMathDirectionf(initial), 1);
  // Callbacks are set on the main handle alone; GetActivePart then finds which of its children is
  // meant.
  const auto hear = [this](const char* event, auto method) { AddAnalyseNotificationCB(_main, event, method); };
  hear(VEXManipulator::GetVEXManipulate(), &VEXKySphericLightSourceManipulator::CallbackDrag);
  hear(VEXManipulator::GetVEXActivate(), &VEXKySphericLightSourceManipulator::CallbackActivate);
  hear(VEXManipulator::GetVEXPreactivate(), &VEXKySphericLightSourceManipulator::CallbackBegin);
  hear(VEXManipulator::GetVEXBeginManipulate(), &VEXKySphericLightSourceManipulator::CallbackBegin);
  hear(VEXManipulator::GetVEXEndPreactivate(), &VEXKySphericLightSourceManipulator::CallbackEnd);
  hear(VEXManipulator::GetVEXEndManipulate(), &VEXKySphericLightSourceManipulator::CallbackEnd);
  hear(VEXManipulator::GetVEXContext(), &VEXKySphericLightSourceManipulator::CallbackContext);
  if (_set)
    _set->AddElement(_main);
}

VEXKySphericLightSourceManipulator::~VEXKySphericLightSourceManipulator() { CleanUp(); }

// A null _main marks that this has been done, so the destructor may call it again after an
// explicit call.
void VEXKySphericLightSourceManipulator::CleanUp() {
  if (!_main)
    return;
  // The follower goes first so that it can bring in no new viewer while the rest is taken down.
  _follower = nullptr;
  LeaveViewer();
  if (_set)
    _set->RemoveElement(_main);
  for (VEXVar<VEXKy3DVisuHandle>& handle : _handles) {
    // Arrange may have left a handle without a father, so each is put back under the main one
    // before it is given up.
    handle->SetFather(_main);
    handle->RequestDelayedDestruction();
    handle = nullptr;
  }
  _main->RequestDelayedDestruction();
  _main = nullptr;
  _reps = {};
  _arcs = {};
  _thirdCircle = nullptr;
  _arrow = nullptr;
  ReleaseNotifications();
  VEXCleaner::DeleteOnTransactionEnd(std::exchange(_modeModified, nullptr));
}

// The figure

void VEXKySphericLightSourceManipulator::MakeHandles() {
  using Style = VEXManipulationGeometry;
  _main = new VEXKy3DVisuHandle(this, "MainSphere", 1, 1, 0, nullptr, Style::NoManipulation, 0);
  // The planes have the normals Y and Z, so both contain X, the axis that Place reads as the
  // light's direction. That is why the two arcs cross at the arrow's end.
  _arcs = {new VEXKyArcCircleArrowGP(VEXMathPlane(VEXMathPoint(), VEXMathDirection(0, 1, 0))),
           new VEXKyArcCircleArrowGP(VEXMathPlane(VEXMathPoint(), VEXMathDirection(0, 0, 1)))};
  _thirdCircle = new VEXKyThirdCircleGP;
  _arrow = new VEXKyLightSourceDirectionGP;
  const VEXGraphicAttributeSet ofArcs = MakeAttributes(VEXPalette::Green, 2, 1),
                               dashed = MakeAttributes(VEXPalette::Olive, 1, 2);
  VEXGraphicAttributeSet inFront = dashed; // all figures meet at the end of the arrow
  inFront.RaisePriority(1);
  AddPart(FirstCircle, "FirstCircle", Style::AboutLine, _arcs[0], ofArcs);
  AddPart(SecondCircle, "SecondCircle", Style::AboutLine, _arcs[1], ofArcs);
  AddPart(ThirdCircle, "ThirdCircle", Style::AboutLine, _thirdCircle, dashed);
  AddPart(Origin, "OriginManipulator", Style::AboutPoint, new VEXKyOriginHandleArea, inFront);
  AddPart(Arrow, "ArrowManipulator", Style::NoManipulation, _arrow, VEXGraphicAttributeSet());
}

// Builds representation and handle of one part and files both under its number, on which Arrange,
// Highlight and GetActivePart rely. The figure stays reachable only through the pointers that
// MakeHandles keeps.
void VEXKySphericLightSourceManipulator::AddPart(Part part, const char* name,
                                                 VEXManipulationGeometry::ManipulationStyle style,
                                                 VEXGraphicPrimitive* figure,
                                                 const VEXGraphicAttributeSet& attributes) {
  auto* rep = new VEX3DCustomRep;
  rep->AddGP(figure, attributes);
  if (part != Arrow)
    rep->SetBoundingElement(VEX3DBoundingSphere(VEXMathPointf(), 0, 150));
  _reps[part] = rep;
  _handles[part] =
      new VEXKy3DVisuHandle(_main, name, 3, style, rep, VEXManipulationGeometry::NoManipulation, nullptr, 0);
}

// Parts stands for no active part. It lies above every real part, so comparisons such as part <=
// ThirdCircle fail for it.
VEXKySphericLightSourceManipulator::Part VEXKySphericLightSourceManipulator::GetActivePart() const {
  const VEX3DVisuHandle* active = _main->GetActiveChild();
  for (int part = 0; part < Parts; ++part)
    if (active && active == _handles[part])
      return Part(part);
  return Parts;
}

bool VEXKySphericLightSourceManipulator::IsTakenOut(Part part) const {
  switch (part) {
  case FirstCircle:
  case SecondCircle:
    // Locks count from 1 and parts from 0: lock 1 takes out FirstCircle, as 0 + 1 = 1, and leaves
    // SecondCircle.
    return _lockedCircle == part + 1;
  case ThirdCircle:
    return _lockedCircle;
  case Origin:
    // The arrow's end turns freely about the point, which would break both a lock and a fixed
    // axis.
    return _lockedCircle || IsAboutAxis();
  default:
    return false;
  }
}

// To be called after each change of mode or lock, since nothing else brings handles, figures and
// indicator in line with them.
void VEXKySphericLightSourceManipulator::Arrange() {
  // Without a father a handle is no child of _main and cannot become its active part. The figure
  // may still be seen: with an arc locked the third circle is shown but cannot be taken.
  for (int part = 0; part < Parts; ++part)
    _handles[part]->SetFather(IsTakenOut(Part(part)) ? nullptr : _main);
  for (int i = 0; i < 2; ++i)
    _arcs[i]->SetHidden(IsAboutAxis() || _lockedCircle == i + 1);
  _thirdCircle->SetHidden(IsAboutAxis());
  _arrow->SetMarkerShown(IsAboutAxis());
  // A part that was lit may just have been taken out, and would otherwise stay lit.
  Highlight(false);
  ArrangeIndicator();
  Update();
}

void VEXKySphericLightSourceManipulator::Update() {
  if (_set)
    _set->UpdateElement(_main);
}

// Moves the figure to a frame in model coordinates. It does not touch _rotationPoint, so a caller
// that changes the point must do so before.
void VEXKySphericLightSourceManipulator::Place(const VEXMathAxis& frame) {
  _position = frame;
  _main->SetPosition(frame, 0);
  // The circles' axes turn with the frame, so their lines are set anew after every move; with old
  // ones the next drag would turn about a former axis.
  for (const int circle : {FirstCircle, SecondCircle, ThirdCircle})
    _handles[circle]->SetRotationLine(VEXMathLine(_rotationPoint, VEXKyDirectionsOfCircle(circle, frame).first));
  _handles[Origin]->SetRotationPoint(_rotationPoint);
  _direction = VEXMathDirectionf(frame.GetFirstDirection());
  Update();
}

// The frame is made from point and direction alone, so how the arcs stood round the former arrow
// is not kept. A notify of 0 lets the father set a direction without hearing of it again.
void VEXKySphericLightSourceManipulator::SetDirection(const VEXMathDirectionf& direction, int notify) {
  if (!_main)
    return;
  if (const VEX3DViewpoint* view = GetView(); view && _followsView)
    _rotationPoint = VEXMathPoint(view->GetTarget());
  Place(VEXKyMakeLightFrame(_rotationPoint, VEXMathDirection(VEXMathVector(direction))));
  if (notify)
    Tell(GetDirectionModifiedNotif());
}

void VEXKySphericLightSourceManipulator::SetShowMode(unsigned char shown) {
  // Stored before the test so that GetShowMode answers correctly even after CleanUp.
  _isShown = shown;
  if (!_main)
    return;
  for (VEX3DCustomRep* rep : _reps)
    rep->SetShowMode(shown != 1, 0);
  // What the indicator takes depends on whether the figure is shown, so it is made anew.
  ArrangeIndicator();
  Update();
}

// Modes

void VEXKySphericLightSourceManipulator::SetRotationAxis(int mode) {
  // The exchange stores the mode before anything is tested. Setting the same mode twice therefore
  // neither rearranges nor notifies the second time.
  if (std::exchange(_axisMode, mode) == mode || !_main || mode < 0 || mode > 3)
    return;
  Arrange();
  Tell(_modeModified);
}

void VEXKySphericLightSourceManipulator::LockCircle(int circle) {
  if (!_main)
    return;
  _isLocked = 1;
  // Any other number locks the figure without taking out an arc: 3 gives _isLocked 1 and
  // _lockedCircle 0, and the ground then turns about the first circle's axis.
  _lockedCircle = circle == 1 || circle == 2 ? circle : 0;
  Arrange();
  Tell(_modeModified);
}

void VEXKySphericLightSourceManipulator::UnlockCircle() {
  if (!_main)
    return;
  _isLocked = 0;
  _lockedCircle = 0;
  Arrange();
  Tell(_modeModified);
}

// The mouse on the figure

void VEXKySphericLightSourceManipulator::Highlight(bool on) {
  // With Parts every comparison below is false, so the same lines also switch everything off.
  const Part active = on ? GetActivePart() : Parts;
  for (int i = 0; i < 2; ++i) {
    // FirstCircle and SecondCircle are 0 and 1, so i serves as part and as index of the arc.
    _arcs[i]->SetHighlight(active == i);
    // Holding the arrow's end can turn the light along both arcs, so both light up.
    _reps[i]->SetHighlightMode(active == Origin);
  }
  _thirdCircle->SetShown(active == ThirdCircle);
  _arrow->SetCrossShown(active == FirstCircle || active == SecondCircle || active == Origin);
}

void VEXKySphericLightSourceManipulator::CallbackBegin(VEXCommand*, VEXNotification*, void*) {
  Highlight(!IsAboutAxis());
  Update();
}

// Serves the end of a drag and also the mouse leaving a handle, so the father hears of an end even
// when nothing was turned.
void VEXKySphericLightSourceManipulator::CallbackEnd(VEXCommand*, VEXNotification*, void*) {
  _isSnapping = false;
  Highlight(false);
  Update();
  Tell(GetDirectionEndModifiedNotif());
}

void VEXKySphericLightSourceManipulator::CallbackDrag(VEXCommand* from, VEXNotification* notification, void*) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(from, notification);
  // A step of 0 means no snapping; Snap divides by it and relies on this test.
  const bool snaps = mouse && (mouse->GetModifier() & VEXControl) && _step != 0;
  // Control may be pressed in the middle of a drag. Steps then count from _position, the frame
  // before this event, and not from where the drag began.
  if (snaps && !_isSnapping) { // the handle has moved already
    _snapStart = _position;
    _turned = 0;
  }
  _isSnapping = snaps;
  const Part part = GetActivePart();
  const VEXMathAxis moved = _main->GetPosition();
  // The arrow's end, and no active part, lie above ThirdCircle and follow the mouse without steps.
  // Place also puts the main handle back from where the mouse took it to the snapped frame.
  Place(snaps && part <= ThirdCircle ? Snap(part, moved) : moved);
  Tell(GetDirectionModifiedNotif());
}

// Sums up the raw turn since _snapStart and returns that start turned by the nearest whole number
// of steps.
VEXMathAxis VEXKySphericLightSourceManipulator::Snap(Part circle, const VEXMathAxis& moved) {
  const auto [axis, now] = VEXKyDirectionsOfCircle(circle, moved);
  const double turned = VEXMathVector(VEXKyDirectionsOfCircle(circle, _position).second).AngleTo(now, axis);
  // An angle above 180 is a turn backwards: 350 counts as -10.
  _turned += turned > 180 ? turned - 360 : turned;
  // Only the result is rounded, never the sum, so slow moves are not lost. With steps of 10 and
  // events of 3 degrees, a sum of 3 gives 0 and a sum of 6 gives 10.
  const double snapped = _step * std::round(_turned / _step);
  // Turning the start frame, not the last one, keeps rounding errors from adding up over a long
  // drag.
  return VEXMathTransformation(VEXMathLine(_rotationPoint, VEXKyDirectionsOfCircle(circle, _snapStart).first),
                               snapped) *
         _snapStart;
}

void VEXKySphericLightSourceManipulator::CallbackActivate(VEXCommand*, VEXNotification*, void*) {
  if (GetActivePart() == Arrow)
    SetDirection(VEXMathDirectionf(-VEXMathVectorf(_direction)), 1);
}

void VEXKySphericLightSourceManipulator::CallbackContext(VEXCommand*, VEXNotification* notification, void*) {
  const Part part = GetActivePart();
  // Set before the father is told, so that it can ask GetPickedCircle while it handles the
  // notification. SecondCircle, part 1, becomes 2.
  _pickedCircle = part == FirstCircle || part == SecondCircle ? part + 1 : 0;
  Highlight(false);
  Update();
  Tell(notification);
}

// The mouse on the ground

void VEXKySphericLightSourceManipulator::ArrangeIndicator() {
  // Our own indicator must be gone before the viewer is asked for its current one, or it would be
  // remembered as the former one.
  RemoveIndicator();
  VEX3DViewpoint* view = GetView();
  // While the figure turns freely the ground is left to the viewer.
  if (!view || (!_isLocked && !IsAboutAxis()))
    return;
  int mode = 0;
  _formerIndicator = _viewer->GetIndicator(mode);
  _formerMode = mode;
  _indicator =
      VEXIndicator_var::Take(new VEX3DIndicator(this, _isShown ? "BackgroundIndicator" : "ForegroundIndicator", view));
  _indicator->SetMultiSelectionBehavior(0);
  const auto hear = [this](const char* event, auto method) { AddAnalyseNotificationCB(_indicator, event, method); };
  hear(VEXManipulator::GetVEXMove(), &VEXKySphericLightSourceManipulator::CallbackGroundMove);
  hear(VEXManipulator::GetVEXBeginManipulate(), &VEXKySphericLightSourceManipulator::CallbackGroundBegin);
  hear(VEXManipulator::GetVEXManipulate(), &VEXKySphericLightSourceManipulator::CallbackGroundDrag);
  hear(VEXManipulator::GetVEXEndManipulate(), &VEXKySphericLightSourceManipulator::CallbackGroundEnd);
  hear(VEXManipulator::GetVEXEndActivate(), &VEXKySphericLightSourceManipulator::CallbackGroundEnd);
  constexpr int anything = 1, allButHandles = 2;
  // A shown figure keeps its handles within reach of the mouse; with a hidden one the drag may
  // start anywhere.
  _viewer->SetIndicator(_indicator, _isShown ? allButHandles : anything);
}

void VEXKySphericLightSourceManipulator::RemoveIndicator() {
  if (!_indicator)
    return;
  // True if there is nobody to give the ground back to: no former indicator, one that is ending,
  // or the viewer's own background indicator. The viewer then gets null and mode 0.
  const bool isOwn = !_formerIndicator || _formerIndicator->IsEnding() ||
                     (_viewer && _formerIndicator == _viewer->GetBackgroundIndicator());
  if (_viewer) {
    _viewer->SetIndicator(isOwn ? nullptr : _formerIndicator, isOwn ? 0 : _formerMode);
    _viewer->ResetCursor();
  }
  _indicator->RequestDelayedDestruction();
  _indicator = _formerIndicator = nullptr;
}

// A fixed axis goes before a lock. Mode 2 takes axes[1], which is Y; without a mode, the circle
// that is not locked gives the axis.
VEXMathLine VEXKySphericLightSourceManipulator::GetLineOfGround() const {
  constexpr VEXMathVector axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  if (IsAboutAxis())
    return {_rotationPoint, VEXMathDirection(axes[_axisMode - 1])};
  return {_rotationPoint, VEXKyDirectionsOfCircle(_lockedCircle == 1 ? SecondCircle : FirstCircle, _position).first};
}

void VEXKySphericLightSourceManipulator::CallbackGroundMove(VEXCommand*, VEXNotification*, void*) {
  if (_viewer)
    _viewer->SetCursor(turningCursor);
}

void VEXKySphericLightSourceManipulator::CallbackGroundBegin(VEXCommand* from, VEXNotification* notification, void*) {
  if (const auto mouse = VEXGetCompanion<VEXMouseEvent>(from, notification))
    _mouse = mouse->GetPosition();
  _hasUntold = false;
}

void VEXKySphericLightSourceManipulator::CallbackGroundDrag(VEXCommand* from, VEXNotification* notification, void*) {
  const auto mouse = VEXGetCompanion<VEXMouseEvent>(from, notification);
  if (!mouse || !_viewer)
    return;
  _viewer->SetCursor(turningCursor);
  float width, height;
  _viewer->GetGraphicSize(width, height);
  // A drag over the full height is one whole turn: 50 in a view 600 high gives 360 * 50 / 600 = 30
  // degrees.
  const double degrees = 360.0 * (mouse->GetPosition().y - _mouse.y) / height;
  // Each event turns the last frame by its own share, so the mouse position must move along, or
  // earlier shares would count again.
  _mouse = mouse->GetPosition();
  Place(VEXMathTransformation(GetLineOfGround(), degrees) * _position);
  // The flag's old value decides. Starting from false, the first drag event is placed but not
  // told, the second is told. The flag is not reset between drags, so the next one may begin with
  // either.
  _hasUntold = !std::exchange(_tellsNextDrag, !_tellsNextDrag);
  if (!_hasUntold)
    Tell(GetDirectionModifiedNotif());
}

void VEXKySphericLightSourceManipulator::CallbackGroundEnd(VEXCommand*, VEXNotification*, void*) {
  // The last drag event may have gone untold, so it is made up for before the end is told. The
  // exchange keeps a second end event from repeating it.
  if (std::exchange(_hasUntold, false))
    Tell(GetDirectionModifiedNotif());
  Tell(GetDirectionEndModifiedNotif());
}

// The view

VEX3DViewpoint* VEXKySphericLightSourceManipulator::GetView() const {
  return _viewer ? _viewer->GetMain3DViewpoint() : nullptr;
}

void VEXKySphericLightSourceManipulator::EnterViewer(VEXViewer* viewer) {
  // The old viewer must be left while _viewer still points to it, since its callback and indicator
  // are undone through it.
  LeaveViewer();
  _viewer = viewer;
  _viewChanged = AddCallback(GetView(), VEXViewpoint::VIEWPOINT_MODIFIED,
                             &VEXKySphericLightSourceManipulator::CallbackViewChanged);
  // Taken before FollowView, so that an attached light does not turn by the difference between the
  // old view and the new one.
  if (GetView())
    _viewFrame = VEXKyViewFrame(*GetView());
  FollowView();
  ArrangeIndicator();
}

void VEXKySphericLightSourceManipulator::LeaveViewer() {
  // Goes before _viewer is cleared, because the former indicator is given back through the viewer.
  RemoveIndicator();
  if (!_viewer)
    return;
  RemoveCallback(GetView(), std::exchange(_viewChanged, 0));
  _viewer = nullptr;
}

void VEXKySphericLightSourceManipulator::SetAttachedToViewpoint(unsigned char attached) {
  _isAttached = attached;
  // The view at this moment is the reference, so only later turns of it move the light.
  if (attached && GetView())
    _viewFrame = VEXKyViewFrame(*GetView());
}

void VEXKySphericLightSourceManipulator::CallbackViewChanged(const char*, void*, VEXNotification*, void*, int) {
  FollowView();
  // Merely following the target moves the figure but leaves the direction as it was, so there is
  // nothing to tell.
  if (_isAttached)
    Tell(GetDirectionModifiedNotif());
}

void VEXKySphericLightSourceManipulator::FollowView() {
  const VEX3DViewpoint* view = GetView();
  if (!view || !_main)
    return;
  VEXMathAxis frame = _position;
  if (_followsView)
    _rotationPoint = VEXMathPoint(view->GetTarget());
  if (_isAttached) {
    const VEXKyViewFrame now(*view);
    // Expresses a direction in the old view and reads it back in the new one, so the light keeps
    // its place relative to the viewer.
    const auto turn = [&](const VEXMathDirection& direction) { return now.ToModel(_viewFrame.ToView(direction)); };
    frame = VEXMathAxis(_rotationPoint, turn(frame.GetFirstDirection()), turn(frame.GetSecondDirection()),
                        turn(frame.GetThirdDirection()));
    // Without this the next change of view would apply the same turn again.
    _viewFrame = now;
  }
  frame.SetOrigin(_rotationPoint);
  Place(frame);
}
