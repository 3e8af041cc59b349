/*
 * Keeps the rectangle round the curves, its four side handles and its cursor in step, and tells
 * the viewer when a hand or a program changes them. Handle events come in through
 * ManipulatorModifed and CursorMoved, typed values through the two small panels, and values from a
 * program through the setters. Each path updates the area or a Coordinate first, then puts the
 * handles back on it, rebuilds the graphics with BuildGP and only then draws. Positions are kept
 * in the viewer's plane; GetReal and GetPosition convert them to and from real values by means of
 * area and window.
 */
#include "VEXKyStrechRectangle.h"

#include "VEXApplicationFrame.h"
#include "VEXDlgSpinner.h"
#include "VEXKy2DViewer.h"
#include "VEXKyDiagramRange.h"
#include "VEXKyDiagramText.h"
#include "VEXKyNextName.h"

namespace {

enum class Act { Dragged = 1, Reached, Left, Pressed };
enum Side { Bottom, Right, Top, LeftSide };

void Place(VEX2DManipulator* handle, float x, float y) { handle->SetPosition({{x, y}, {1, 0}, {0, 1}}); }

} // namespace

VEXKyStrechRectangle::VEXKyEdit::VEXKyEdit(VEXDialog* parent, VEXCommand* father, const VEXString& name)
    : VEXClass(parent, name, 0x244000) {
  SetFather(father);
  SetTitle(name.ConvertToChar());
  auto* frame = new VEXDlgFrame(this, "edit", 0x80000);
  Attach4Sides(frame);
  _spinner = new VEXDlgSpinner(frame, "spinner", 0x40000);
  frame->Attach4Sides(_spinner);
  Admit(0, 0);
  _spinner->SetFormat("%.7g"); // curvatures are small
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyEdit::Hide);
  AddAnalyseNotificationCB(_spinner, _spinner->GetSpinnerModifyNotification(), &VEXKyEdit::SpinnerModified);
}

float VEXKyStrechRectangle::VEXKyEdit::GetValue() const { return _spinner->GetCurrentValue(); }

void VEXKyStrechRectangle::VEXKyEdit::SetValue(float value) { _spinner->SetCurrentValue(value, 0); }

// The range is never narrower than -10000 to 10000: a window from -5 to 20000 admits -10000 to
// 20000.
void VEXKyStrechRectangle::VEXKyEdit::Admit(float low, float high) {
  constexpr float usual = 10000;
  _spinner->SetRange(std::min(low, -usual), std::max(high, usual), 1000000, 0);
}

void VEXKyStrechRectangle::VEXKyEdit::SpinnerModified(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), Event<VEXKyEditValueChanged>());
}

VEXKyStrechRectangle::VEXKyStrechRectangle(VEXKy2DViewer* viewer, const float* area)
    : VEXClass(viewer, VEXKyNextName<"StrechRectangleCommand", 1>()), _viewer(viewer) {
  std::copy_n(area, 4, _area);
  // Without an application frame the two panels get a null parent.
  VEXApplicationFrame* application = VEXApplicationFrame::GetFrame();
  VEXDialog* window = application ? application->GetMainWindow() : nullptr;
  _x.edit = new VEXKyEdit(window, this, VEXKyDiagramText("paramX").ConvertToChar());
  _y.edit = new VEXKyEdit(window, this, VEXKyDiagramText("paramY").ConvertToChar());
  // The panels send to their father, which is this command, so XIsEdited and YIsEdited are called
  // here.
  const char* edited = VEXKyEdit::VEXKyEditValueChanged::ClassName();
  AddAnalyseNotificationCB(_x.edit, edited, &VEXKyStrechRectangle::XIsEdited);
  AddAnalyseNotificationCB(_y.edit, edited, &VEXKyStrechRectangle::YIsEdited);

  for (int side = 0; side < Sides; ++side) {
    _root->AddChild(_sideReps[side] = new VEX2DCustomRep);
    _sideHandles[side] = MakeHandle(_sideReps[side], &VEXKyStrechRectangle::ManipulatorModifed);
    _sideHandles[side]->SetTranslationDirection(side % 2 ? VEXMathDirection2D(0, 1) : VEXMathDirection2D(1, 0));
  }
  for (VEX2DCustomRep* rep : {_textRep, _cursorRep, _gridRep})
    _root->AddChild(rep);
  _cursorHandle = MakeHandle(_cursorRep, &VEXKyStrechRectangle::CursorMoved);
  AddAnalyseNotificationCB(_cursorHandle, VEXManipulator::GetVEXContext(), &VEXKyStrechRectangle::CursorContext);
  BuildGP(SideDragged);
}

VEXKyStrechRectangle::~VEXKyStrechRectangle() {
  for (VEX2DManipulator* handle : _sideHandles)
    handle->RequestDelayedDestruction();
  _cursorHandle->RequestDelayedDestruction();
  _root->Destroy();
}

// One callback hears all five events of a handle and tells them apart by the Act in its data. The
// end of a contextual menu counts as leaving, like the end of preactivation.
VEX2DManipulator* VEXKyStrechRectangle::MakeHandle(VEX2DCustomRep* rep,
                                                   void (VEXKyStrechRectangle::*moved)(VEXCommand*, VEXNotification*,
                                                                                       void*)) {
  auto* handle = new VEX2DManipulator(this, "tmp", rep, 2, 0);
  for (const auto& [event, act] : {std::pair(VEXManipulator::GetVEXManipulate(), Act::Dragged),
                                   {VEXManipulator::GetVEXPreactivate(), Act::Reached},
                                   {VEXManipulator::GetVEXEndPreactivate(), Act::Left},
                                   {VEXManipulator::GetVEXEndContext(), Act::Left},
                                   {VEXManipulator::GetVEXActivate(), Act::Pressed}})
    AddAnalyseNotificationCB(handle, event, moved, VEXDataOfInt(static_cast<int>(act)));
  return handle;
}

// The manipulators come first, since they give a cursor not yet placed its position, which the
// graphics then show.
VEX2DRep* VEXKyStrechRectangle::GetNewRep() {
  _isSnapping = false; // the marked points are new, too
  PlaceManipulators();
  BuildGP(Changed);
  return _root;
}

void VEXKyStrechRectangle::EmptyRep(VEX2DCustomRep* rep) {
  if (rep)
    rep->EmptyGPs();
}

void VEXKyStrechRectangle::SetArea(const float* area) {
  if (std::equal(area, area + 4, _area))
    return;
  // The bounds in _area must still be the old ones here, so the copy comes after the loop. A
  // cursor at 2.5 in 0 to 10 goes to 5 in 0 to 20. The told real value stays valid, because the
  // window has not changed. A cursor not yet placed is left alone, so that PlaceManipulators still
  // recognises it.
  for (Coordinate* c : {&_x, &_y})
    if (c->cursor != c->unplaced) {
      const float low = area[c->first], high = area[c->first + 1];
      c->cursor = VEXKyMapRange(c->cursor, GetLow(*c), GetHigh(*c), low, high, low);
    }
  std::copy_n(area, 4, _area);
}

void VEXKyStrechRectangle::SetWindow(const float* window) {
  if (std::equal(window, window + 4, _window))
    return;
  std::copy_n(window, 4, _window);
  for (Coordinate* c : {&_x, &_y}) {
    // The cursor stays where it is in the plane but now stands for another real value: in the
    // middle, 5 for a window of 0 to 10 becomes 50 for 0 to 100. The value told before would be
    // wrong.
    c->given.reset();
    c->edit->Admit(window[c->first], window[c->first + 1]);
  }
}

void VEXKyStrechRectangle::BuildVertex(float* corners, unsigned char closed) const {
  const auto [xmin, xmax, ymin, ymax] = _area;
  // The corners run from the lower left to the lower right, upper right and upper left; the closed
  // form repeats the first. The array needs room for 8 or 10 floats.
  const float all[] = {xmin, ymin, xmax, ymin, xmax, ymax, xmin, ymax, xmin, ymin};
  std::copy_n(all, closed ? 10 : 8, corners);
}

void VEXKyStrechRectangle::BuildWindow(const float* corners) {
  // One number comes from each corner in the order of BuildVertex: xmin from the upper left, xmax
  // from the lower right, ymin from the lower left, ymax from the upper right.
  const float area[] = {corners[6], corners[2], corners[1], corners[5]};
  SetArea(area);
}

float VEXKyStrechRectangle::GetReal(const Coordinate& c, float position) const {
  // The told value holds for the cursor's own position only; any other is worked out. With an area
  // of 0 to 100 and a window of 0 to 200, position 25 gives 50.
  if (c.given && position == c.cursor)
    return *c.given;
  return VEXKyMapRange(position, GetLow(c), GetHigh(c), _window[c.first], _window[c.first + 1], 0);
}

float VEXKyStrechRectangle::GetPosition(const Coordinate& c, float real) const {
  return VEXKyMapRange(real, _window[c.first], _window[c.first + 1], GetLow(c), GetHigh(c), GetLow(c));
}

void VEXKyStrechRectangle::Redraw() {
  if (_viewer)
    _viewer->Draw();
}

// The position need not be the cursor's: while snapping, it is that of the point shown.
void VEXKyStrechRectangle::TellCursor(float position, unsigned char forward) {
  VEXKyMarkerNotification moved(position, GetReal(_x, position), forward);
  SendNotification(_viewer, &moved);
}

void VEXKyStrechRectangle::ShowInEditors(float x, float y) {
  _x.edit->SetValue(GetReal(_x, x));
  _y.edit->SetValue(GetReal(_y, y));
}

void VEXKyStrechRectangle::SetCursorActivity(unsigned char on) {
  _isActive = on != 0;
  BuildGP(Changed);
  TellCursor(_x.cursor, 0); // the curves mark where it crosses them
  Redraw();
}

// Side handles sit in the middle of their sides: for an area of 0 to 10 by 0 to 4, the bottom one
// is at (5, 0) and the right one at (10, 2).
void VEXKyStrechRectangle::PlaceHandles() {
  const auto [xmin, xmax, ymin, ymax] = _area;
  const float x = (xmin + xmax) / 2, y = (ymin + ymax) / 2;
  Place(_sideHandles[Bottom], x, ymin);
  Place(_sideHandles[Right], xmax, y);
  Place(_sideHandles[Top], x, ymax);
  Place(_sideHandles[LeftSide], xmin, y);
  Place(_cursorHandle, _x.cursor, _y.cursor);
}

void VEXKyStrechRectangle::PlaceManipulators() {
  // The exact comparison works because the start value is assigned, never computed. Such a cursor
  // goes to the middle of the area, 5 for 0 to 10.
  for (Coordinate* c : {&_x, &_y})
    if (c->cursor == c->unplaced)
      c->cursor = (GetLow(*c) + GetHigh(*c)) / 2;
  PlaceHandles();
  ShowInEditors(_x.cursor, _y.cursor);
  TellCursor(_x.cursor);
}

void VEXKyStrechRectangle::ManipulatorModifed(VEXCommand*, VEXNotification*, void* data) {
  const auto act = static_cast<Act>(VEXIntOfData(data));
  if (act == Act::Pressed)
    return;
  const auto at = [this](Side side) { return _sideHandles[side]->GetPosition().GetOrigin(); };
  const float area[] = {static_cast<float>(at(LeftSide).x), static_cast<float>(at(Right).x),
                        static_cast<float>(at(Bottom).y), static_cast<float>(at(Top).y)};
  // A side dragged onto or past the opposite one is refused: with the right side at 10, a left one
  // at 12 leaves the area as it was, and PlaceHandles takes the handle back.
  const bool isRectangle = area[0] < area[1] && area[2] < area[3];
  if (isRectangle)
    SetArea(area);
  PlaceHandles(); // they are free, and each moves in one direction only
  if (!isRectangle)
    return;
  BuildGP(act == Act::Dragged ? SideDragged : act == Act::Reached ? SideTouched : SideLeft);
  // After a drag the viewer hears the new area; the other acts change only the look, so drawing is
  // enough.
  if (act == Act::Dragged) {
    VEXKyStrechNotification stretched(_area);
    SendNotification(_viewer, &stretched);
  } else
    Redraw();
  // SetArea may have moved the cursor in the plane, though its real value is the same.
  TellCursor(_x.cursor);
}

void VEXKyStrechRectangle::CursorMoved(VEXCommand*, VEXNotification*, void* data) {
  const auto act = static_cast<Act>(VEXIntOfData(data));
  if (act == Act::Pressed)
    return;
  const VEXMathPoint2D at = _cursorHandle->GetPosition().GetOrigin();
  for (const auto& [c, moved] : {std::pair(&_x, at.x), std::pair(&_y, at.y)}) {
    // A locked coordinate ignores the hand, and both are kept within the area: with 0 to 10, a
    // drag to 12 stops at 10. The told value is dropped only if the position really changes, so
    // merely touching the cursor keeps it exact.
    const float to = std::max(GetLow(*c), std::min(GetHigh(*c), c->isLocked ? c->cursor : static_cast<float>(moved)));
    if (to != c->cursor)
      c->given.reset();
    c->cursor = to;
  }
  PlaceHandles();
  BuildGP(act == Act::Left ? CursorLeft : CursorTouched);
  // The viewer is told only of a real x within the window.
  if (const float x = GetRealX(); _window[0] <= x && x <= _window[1])
    TellCursor(_x.cursor);
  ShowInEditors(_x.cursor, _y.cursor);
  Redraw();
}

void VEXKyStrechRectangle::CursorContext(VEXCommand*, VEXNotification* notification, void*) {
  const auto* context = dynamic_cast<VEXContext*>(notification);
  VEXDlgContextualMenu* menu = context ? context->GetContextualMenu() : nullptr;
  if (!menu)
    return;
  VEXKyAddDiagramItem(menu, "EditX", this, &VEXKyStrechRectangle::XEditIsRequested);
  auto* lockX = VEXKyAddDiagramItem(menu, "LockX", this, &VEXKyStrechRectangle::XLockIsToBeChanged);
  VEXKyAddDiagramItem(menu, "DropX", this, &VEXKyStrechRectangle::DropCurrentX)->SetSensitivity(_dropSensitivity);
  VEXKyAddDiagramItem(menu, "EditY", this, &VEXKyStrechRectangle::YEditIsRequested);
  auto* lockY = VEXKyAddDiagramItem(menu, "LockY", this, &VEXKyStrechRectangle::YLockIsToBeChanged);
  // The item names what a click will do, so a locked coordinate offers to unlock.
  if (_x.isLocked)
    lockX->SetTitle(VEXKyDiagramText("UnlockX"));
  if (_y.isLocked)
    lockY->SetTitle(VEXKyDiagramText("UnlockY"));
}

void VEXKyStrechRectangle::Edit(Coordinate& c) {
  // The panel may have been hidden for a while, so it gets the present value before it is shown.
  c.edit->SetValue(GetReal(c, c.cursor));
  c.edit->SetVisibility(VEXDlgShow);
}

void VEXKyStrechRectangle::XIsEdited(VEXCommand*, VEXNotification*, void*) {
  // When X is locked, the typed value is replaced by the one in force. Otherwise the viewer is
  // told with forward 1, since a hand made the change; SetCursorX sends 0.
  if (!MoveCursor(_x, _x.edit->GetValue()))
    return _x.edit->SetValue(GetRealX());
  TellCursor(_x.cursor);
  Redraw();
}

// Nothing is sent to the viewer for Y, as the marker notification carries only X.
void VEXKyStrechRectangle::YIsEdited(VEXCommand*, VEXNotification*, void*) {
  if (_y.isLocked)
    _y.edit->SetValue(GetReal(_y, _y.cursor));
  else
    SetCursorY(_y.edit->GetValue());
}

// The lock holds against the hand, typed values, the setters and snapping, but SetArea still moves
// the cursor along with the area.
void VEXKyStrechRectangle::SwitchLock(Coordinate& c) {
  c.isLocked = !c.isLocked;
  BuildGP(Changed);
  Redraw();
}

void VEXKyStrechRectangle::DropCurrentX(VEXCommand*, VEXNotification*, void*) {
  VEXKyXDropNotification dropped(GetRealX());
  SendNotification(_viewer, &dropped);
}

/// False when it is locked.
bool VEXKyStrechRectangle::MoveCursor(Coordinate& c, float value) {
  if (c.isLocked)
    return false;
  // The value isn't clamped, so one beyond the window puts the cursor outside the area. Keeping it
  // in given makes GetReal return just what was told instead of a rounded result. The panel is set
  // silently, so this doesn't come back through XIsEdited or YIsEdited.
  c.cursor = GetPosition(c, value);
  c.given = value;
  PlaceHandles();
  c.edit->SetValue(value);
  BuildGP(Changed);
  return true;
}

void VEXKyStrechRectangle::SetCursorX(float value, unsigned char) {
  if (!MoveCursor(_x, value))
    return;
  TellCursor(_x.cursor, 0);
  Redraw();
}

void VEXKyStrechRectangle::SetCursorY(float value) {
  if (MoveCursor(_y, value))
    Redraw();
}

void VEXKyStrechRectangle::SetCursor() {
  PlaceHandles();
  TellCursor(_x.cursor);
  ShowInEditors(_x.cursor, _y.cursor);
  BuildGP(Changed);
  Redraw();
}

// The point is x and y in the viewer's plane. Mode 1 doesn't read it.
void VEXKyStrechRectangle::SetSnap(int mode, const float* point) {
  _isSnapping = mode == 0;
  // Locked coordinates are passed over, and GetShown gives their cursor instead of the snap, so a
  // point can pull the cursor in one direction alone.
  const auto take = [&](float Coordinate::*place) {
    if (!_x.isLocked)
      _x.*place = point[0];
    if (!_y.isLocked)
      _y.*place = point[1];
  };
  switch (mode) {
  case 0:
    // The cursor itself stays put, so that mode 1 can go back to it.
    take(&Coordinate::snap);
    ShowInEditors(GetShown(_x, Snapping), GetShown(_y, Snapping));
    TellCursor(GetShown(_x, Snapping));
    BuildGP(Snapping);
    break;
  case 1:
    ShowInEditors(_x.cursor, _y.cursor);
    TellCursor(_x.cursor);
    BuildGP(Changed);
    break;
  case 2:
    take(&Coordinate::cursor);
    // GetReal would otherwise return the value told for the old position, as it finds the new one
    // equal to the cursor.
    for (Coordinate* c : {&_x, &_y})
      if (!c->isLocked)
        c->given.reset();
    // SetCursor places the handles, tells the viewer and draws, so the Redraw below is not needed.
    return SetCursor();
  }
  Redraw();
}
