/*
 * Lets the user place coloured cursors along a range of values, with an undo of one step. Cursors
 * store positions from 0 to 1, which GetPositionOf and GetCursorPosition convert from and to
 * values, so a change of the range shifts the meaning of each stored position. The first and last
 * cursor stand for the minimum and maximum, and setting their value changes the range itself. The
 * nominal range limits how far the ends can go and is what Reset returns to. Changes that can be
 * undone call StoreValue before they touch anything; ShowAll and Tell follow the change.
 */
#include "VEXKyColorRamp.h"

#include <algorithm>
#include <cmath>

#include "VEX2DManipulator.h"
#include "VEX2DQuadStripGP.h"
#include "VEX2DViewer.h"
#include "VEXDlgEditor.h"
#include "VEXGeoFactory.h"
#include "VEXIndicator.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyUnitServices.h"

namespace {

/// At the beginning, and after a reset.
constexpr unsigned FirstColours[][3] = {{255, 0, 0}, {255, 255, 0}, {0, 255, 0}, {0, 255, 255}, {0, 0, 255}};
// The five cursors start at 0, 0.25, 0.5, 0.75 and 1.
constexpr double GetFirstPosition(int cursor) { return cursor * 0.25; }

} // namespace

VEXKyColorRamp::VEXKyColorRamp(double minimum, double maximum, int interpolation, VEXDialog* father,
                               const VEXString& name, std::uint64_t style, int keepOrder, VEXKyUnitType unit)
    : VEXDlgFrame(father, name, style), _minimum(std::min(minimum, maximum)), _maximum(std::max(minimum, maximum)),
      _interpolation(interpolation > 3 ? 0 : interpolation), _keepsOrder(keepOrder != 0), _unit(unit),
      _sensitivity(VEXDlgDisable) {
  // Equal limits would leave no range to divide by: 5 and 5 become 4 and 6.
  if (_minimum == _maximum) {
    _minimum -= 1;
    _maximum += 1;
  }
  _nominalMinimum = _minimum, _nominalMaximum = _maximum;

  SetDefaultOrientation(Vertical);
  _viewer = new VEX2DViewer(this, "2DViewer", 0xc0000, 420, 65, 0);
  _viewer->SetBackgroundColor(247 / 255.f, 231 / 255.f, 198 / 255.f, 1);
  _viewer->ReframeOn(-15, 1039, -5, 9);
  AddAnalyseNotificationCB(_viewer->GetBackgroundIndicator(), VEXManipulator::GetVEXActivate(),
                           &VEXKyColorRamp::ActivateTrapCB);
  _ramp = VEXVar<VEX2DCustomRep>(new VEX2DCustomRep);
  _viewer->AddRep(_ramp);
  MakeEditors();
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    MakeCursor(cursor);
  // Reads the cursors, so it must come after they are made.
  StoreValue();
  ShowAll();
}

void VEXKyColorRamp::MakeEditors() {
  auto* frame = new VEXDlgFrame(this, "Frame_Editor", 0xc0000);
  frame->SetDefaultOrientation(Horizontal);
  for (VEXDlgEditor*& editor : _editors) {
    editor = new VEXDlgEditor(frame, "_IndexEditor");
    editor->SetVisibleTextWidth(6);
    editor->SetVisibleTextHeight(1);
    editor->SetPrecision(6, 0);
  }
  SetVerticalAttachment(0, 1, {_viewer, frame});
  SetVerticalAttachment(1, 4, {_viewer, frame});
  SetHorizontalAttachment(0, 1, {_viewer});
  SetHorizontalAttachment(1, 1, {frame});
}

void VEXKyColorRamp::MakeCursor(int cursor) {
  const auto& [red, green, blue] = FirstColours[cursor];
  auto* rep = new VEXKyColorRampCursorRep(red, green, blue, cursor, GetFirstPosition(cursor), IsEnd(cursor) ? 15 : 17);
  _cursors[cursor] = VEXVar<VEXKyColorRampCursorRep>(rep);
  _viewer->AddRep(rep);

  VEXString name("manip");
  name.Append(std::to_string(cursor).c_str());
  auto* manipulator = new VEX2DManipulator(this, name, nullptr, 2, 0);
  _manipulators[cursor] = VEXVar<VEX2DManipulator>(manipulator);
  manipulator->AddRepToManipulate(rep);
  void* data = VEXDataOfInt(cursor);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXActivate(), &VEXKyColorRamp::ActivateTrapCB, data);
  AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXEdit(), &VEXKyColorRamp::EditColorCB, data);
  // The ends can be activated and recoloured but get no callbacks for dragging; data tells the
  // shared callbacks which cursor is meant.
  if (!IsEnd(cursor)) {
    AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXBeginManipulate(), &VEXKyColorRamp::InitMoveCB, data);
    AddAnalyseNotificationCB(manipulator, VEXManipulator::GetVEXManipulate(), &VEXKyColorRamp::MoveCursorCB, data);
  }
}

// Without a factory the tolerance is 0, and any range with maximum above minimum then counts as
// not empty.
double VEXKyColorRamp::GetTolerance() {
  const auto factory = GetCurrentGeoFactory();
  return factory ? factory->GetResolution() : 0;
}

VEXKyColorRamp::~VEXKyColorRamp() { CleanDependancies(); }

void VEXKyColorRamp::CleanDependancies() {
  if (!_viewer)
    return;
  // The viewer doubles as the mark that cleaning is still due. It is cleared first, so that a
  // further call, such as the one from the destructor, returns at once.
  _viewer = nullptr;
  EndColourPanel();
  for (const auto& manipulator : _manipulators)
    manipulator->Destroy();
  for (const auto& cursor : _cursors)
    cursor->Destroy();
  _ramp->Destroy();
}

// Values

/// Where a value stands; in an empty range nowhere.
double VEXKyColorRamp::GetPositionOf(double value) const {
  return _maximum > _minimum ? (value - _minimum) / (_maximum - _minimum) : Unplaced;
}

// Returns -2 for a number that is no cursor and -1 for a cursor out of use. A range below zero can
// contain both as real values; IsCursorDisable tells whether the cursor is in use.
double VEXKyColorRamp::GetCursorPosition(int cursor) const {
  if (!IsCursor(cursor))
    return -2;
  return _cursors[cursor]->IsPlaced() ? std::lerp(_minimum, _maximum, _cursors[cursor]->GetPosition()) : -1;
}

unsigned char VEXKyColorRamp::IsCursorDisable(int cursor) const {
  return !IsCursor(cursor) || !_cursors[cursor]->IsPlaced();
}

void VEXKyColorRamp::SetMinMaxValues(double minimum, double maximum, int notify) {
  // Written as a negation so that NaN is turned away as well.
  if (!(minimum <= maximum))
    return;
  _minimum = _nominalMinimum = minimum;
  _maximum = _nominalMaximum = maximum;
  const bool isEmpty = minimum == maximum;
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    _cursors[cursor]->SetPosition(isEmpty && !IsEnd(cursor) ? Unplaced : GetFirstPosition(cursor));
  SetSensitivity(isEmpty ? VEXDlgDisable : VEXDlgEnable);
  // The stored state belongs to the former range, so it can no longer be brought back.
  _undoState = UndoState::Nothing;
  ShowAll();
  Tell(notify);
}

// Takes one value for each cursor, the first and last being the new range; the nominal range stays
// and nobody is told.
void VEXKyColorRamp::SetAllCursorsPosition(const double values[5]) {
  _minimum = values[0];
  _maximum = values[Last];
  const bool isEmpty = !(_maximum - _minimum > GetTolerance());
  _cursors[0]->SetPosition(0);
  _cursors[Last]->SetPosition(1);
  for (const int cursor : Between) {
    const double value = values[cursor];
    // Here -1 takes a cursor out only where it lies outside the range: from -5 to 5 it is a value
    // at position 0.4. Other values outside are clamped to the nearer end.
    const bool isOut = isEmpty || (value == -1 && (value < _minimum || value > _maximum));
    _cursors[cursor]->SetPosition(isOut ? Unplaced : std::clamp(GetPositionOf(value), 0., 1.));
  }
  _undoState = UndoState::Nothing;
  ShowAll();
}

// The 1 returned only says that the cursor exists; SetInternalPosition may have kept the old
// position.
int VEXKyColorRamp::SetCursorPosition(int cursor, double value, int notify) {
  if (!IsCursor(cursor))
    return 0;
  SetInternalPosition(cursor, value);
  ShowAll();
  Tell(notify);
  return 1;
}

int VEXKyColorRamp::SetCursorDisable(int cursor, int notify) {
  if (!IsCursor(cursor))
    return 0;
  _cursors[cursor]->SetPosition(Unplaced);
  ShowAll();
  Tell(notify);
  return 1;
}

void VEXKyColorRamp::SetInternalPosition(int cursor, double value) {
  if (IsEnd(cursor))
    return SetEnd(cursor, value);
  const double there = GetPositionOf(value);
  const bool isTakenOut = value == -1 || !(_maximum > _minimum);
  // Values beyond the range land one Gap inside the end, just far enough from the end cursor to
  // count as free.
  const double position = isTakenOut ? Unplaced : there < 0 ? Gap : there > 1 ? 1 - Gap : there;
  const bool isFree = position == Unplaced || IsInOtherPosition(cursor, position) < 0;
  // Leaves before StoreValue, so that a refused or empty change does not overwrite the state kept
  // for undo.
  if (position == _cursors[cursor]->GetPosition() || !isFree)
    return;
  StoreValue();
  _undoState = UndoState::CanUndo;
  _cursors[cursor]->SetPosition(position);
}

/// An end of the range keeps clear of the cursors between, whose values stay.
void VEXKyColorRamp::SetEnd(int end, double value) {
  const bool isMinimum = end == 0;
  double bound = isMinimum ? _maximum : _minimum;
  std::array<double, CursorCount> values{};
  for (const int cursor : Between)
    if (_cursors[cursor]->IsPlaced()) {
      // Read before the range changes, because the same position would afterwards mean another
      // value.
      values[cursor] = GetCursorPosition(cursor);
      bound = isMinimum ? std::min(bound, values[cursor]) : std::max(bound, values[cursor]);
    }
  const double gap = Gap * (_maximum - _minimum);
  // The new end must lie in the nominal range and at least one gap, measured in the old range,
  // from the nearest placed cursor, or from the other end if none is placed. NaN fails the negated
  // test.
  if (!(value >= _nominalMinimum && value <= _nominalMaximum) ||
      (isMinimum ? value > bound - gap : value < bound + gap))
    return;
  StoreValue();
  _undoState = UndoState::CanUndo;
  (isMinimum ? _minimum : _maximum) = value;
  // Moves the cursors so that their values stay: when the minimum goes from 0 to 20 below a
  // maximum of 100, a cursor at 50 goes from 0.5 to 0.375.
  for (const int cursor : Between)
    if (_cursors[cursor]->IsPlaced())
      _cursors[cursor]->SetPosition(std::clamp(GetPositionOf(values[cursor]), 0., 1.));
}

/// Whether a cursor may have this value: where the order is kept, only between its placed neighbours.
bool VEXKyColorRamp::CheckPosition(int cursor, double value) const {
  if (!_keepsOrder)
    return true;
  // Cursors out of use are skipped, so if cursor 1 is unplaced, cursor 2 may go down to just above
  // the minimum. An end is tested only against its inner neighbour, which lets it move outwards.
  int lower = std::max(cursor - 1, 0), upper = std::min(cursor + 1, Last);
  while (lower > 0 && !_cursors[lower]->IsPlaced())
    --lower;
  while (upper < Last && !_cursors[upper]->IsPlaced())
    ++upper;
  const double least = lower == 0 ? _minimum : GetCursorPosition(lower);
  const double greatest = upper == Last ? _maximum : GetCursorPosition(upper);
  return (cursor == 0 || value > least) && (cursor == Last || value < greatest);
}

/// The last other cursor that is too near to a position, or -1.
int VEXKyColorRamp::IsInOtherPosition(int cursor, double position) const {
  // Two cursors exactly one Gap apart are allowed; without this margin a rounded difference could
  // make them too near.
  constexpr double rounding = 1e-9;
  for (int other = Last; other >= 0; --other)
    if (other != cursor && _cursors[other]->IsPlaced() &&
        std::abs(_cursors[other]->GetPosition() - position) < Gap - rounding)
      return other;
  return -1;
}

/// Dragged onto others, a cursor is pushed aside by each once, to the side that it came from.
double VEXKyColorRamp::PushAside(int cursor, double position) const {
  const VEXKyColorRampCursorRep& dragged = *_cursors[cursor];
  // An unplaced cursor has no position to come from, so the place where it waits, worked out from
  // its index, is used.
  const double from = dragged.IsPlaced() ? dragged.GetPosition() : dragged.GetIndex() * EditorDistance / RampWidth;
  std::array<bool, CursorCount> hasPushed{};
  // Between two cursors with too little room the position would go back and forth for ever, so the
  // loop stops when one would push again. The result can then still be too near to another.
  for (int other; (other = IsInOtherPosition(cursor, position)) >= 0 && !hasPushed[other]; hasPushed[other] = true) {
    const double there = _cursors[other]->GetPosition();
    position = from > there ? there + Gap : there - Gap;
  }
  return position;
}

/// The placed cursors between the ends, from left to right.
std::vector<int> VEXKyColorRamp::OrderTab() const {
  std::vector<int> placed;
  for (const int cursor : Between)
    if (_cursors[cursor]->IsPlaced())
      placed.push_back(cursor);
  // Cursors at equal positions keep the order of their numbers.
  std::stable_sort(placed.begin(), placed.end(),
                   [this](int a, int b) { return _cursors[a]->GetPosition() < _cursors[b]->GetPosition(); });
  return placed;
}

// The last change

VEXKyColorRamp::State VEXKyColorRamp::GetState() const {
  State state{_minimum, _maximum, {}, {}};
  // The ends need no position here, as moving one changes the minimum or maximum; hence the index
  // is one less than the cursor.
  for (const int cursor : Between)
    state.positions[cursor - 1] = _cursors[cursor]->GetPosition();
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    state.colours[cursor] = GetColourOf(cursor);
  return state;
}

void VEXKyColorRamp::StoreValue() { _stored = GetState(); }

void VEXKyColorRamp::SwapWithStored() {
  // GetState runs before _stored is overwritten, so the present state goes in as the old one comes
  // out. That lets the same swap serve Undo and Redo in turn.
  const State now = std::exchange(_stored, GetState());
  _minimum = now.minimum;
  _maximum = now.maximum;
  for (const int cursor : Between)
    _cursors[cursor]->SetPosition(now.positions[cursor - 1]);
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    SetColourOf(cursor, now.colours[cursor]);
  ShowAll();
  Tell();
}

void VEXKyColorRamp::Undo() {
  // Only one step is kept: after an Undo nothing but Redo is possible until another change is
  // stored.
  if (_undoState != UndoState::CanUndo)
    return;
  _undoState = UndoState::CanRedo;
  SwapWithStored();
}

void VEXKyColorRamp::Redo() {
  if (_undoState != UndoState::CanRedo)
    return;
  _undoState = UndoState::CanUndo;
  SwapWithStored();
}

/// The colour of the minimum stays.
void VEXKyColorRamp::Reset() {
  StoreValue();
  _undoState = UndoState::CanUndo;
  // Back to the nominal range, which SetEnd may have narrowed; the loop below leaves out cursor 0
  // and its colour.
  _minimum = _nominalMinimum;
  _maximum = _nominalMaximum;
  for (int cursor = 1; cursor < CursorCount; ++cursor) {
    const auto& [red, green, blue] = FirstColours[cursor];
    _cursors[cursor]->SetColor(red, green, blue);
    // The ends get only their colour back; the others return to their first positions, or out of
    // use if the range is empty.
    if (!IsEnd(cursor))
      _cursors[cursor]->SetPosition(_maximum > _minimum ? GetFirstPosition(cursor) : Unplaced);
  }
  ShowAll();
  Tell();
}
