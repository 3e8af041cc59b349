/*
 * Brings the editors, the handles and the drawn ramp into line with the cursors, and converts
 * between values and the text that people see. ShowAll is called after a change: it orders and
 * fills the editors, sets the handles and lastly redraws the ramp. Write and Read are a pair, one
 * turning a value into the user's unit and the other turning it back.
 */
#include <algorithm>

#include "VEX2DManipulator.h"
#include "VEXDlgEditor.h"
#include "VEXKyColorRamp.h"
#include "VEXKyUnitServices.h"

void VEXKyColorRamp::ShowAll() {
  OrderEditor();
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    SetManipPosition(cursor);
  CreateModifyRamp();
}

void VEXKyColorRamp::Tell(int notify) {
  if (notify)
    SendNotification(GetFather(), GetModifyNotification());
}

/// Puts the handle of a cursor into its place.
void VEXKyColorRamp::SetManipPosition(int cursor) {
  constexpr double placedY = -3.25;
  // A placed handle follows the position, 0.5 being at x 511.5; one that is not placed rests at
  // its editor's x, 510 for index 2. MoveCursorCB counts from RestingY how far it has been lifted.
  const VEXKyColorRampCursorRep& rep = *_cursors[cursor];
  const VEXMathPoint2D place = rep.IsPlaced() ? VEXMathPoint2D(rep.GetPosition() * RampWidth, placedY)
                                              : VEXMathPoint2D(rep.GetIndex() * EditorDistance, RestingY);
  _manipulators[cursor]->SetPosition({place, VEXMathDirection2D(1, 0), VEXMathDirection2D(0, 1)});
}

/// The editors show the values in their order: placed cursors share the editors that they have, the lower value
/// getting the left one.
void VEXKyColorRamp::OrderEditor() {
  const std::vector<int> placed = OrderTab();
  // With cursor 1 at 0.7 in editor 1 and cursor 2 at 0.4 in editor 2, placed is {2, 1} and held,
  // once sorted, {1, 2}: the two change editors. A cursor that is not placed keeps its own, so no
  // two cursors get the same one.
  std::vector<int> held;
  for (const int cursor : placed)
    held.push_back(_cursors[cursor]->GetIndex());
  std::sort(held.begin(), held.end());
  for (std::size_t i = 0; i < placed.size(); ++i)
    _cursors[placed[i]]->SetIndex(held[i]);

  for (int cursor = 0; cursor < CursorCount; ++cursor) {
    VEXDlgEditor* editor = _editors[_cursors[cursor]->GetIndex()];
    AddAnalyseNotificationCB(editor, editor->GetEditorModifyNotification(), &VEXKyColorRamp::IMEditorCB,
                             VEXDataOfInt(cursor));
    editor->SetText(WriteValueOf(cursor), 0);
  }
}

/// Empty for a cursor that is not placed.
VEXUnicodeString VEXKyColorRamp::WriteValueOf(int cursor) const {
  if (IsEnd(cursor))
    return Write(cursor == 0 ? _minimum : _maximum);
  return _cursors[cursor]->IsPlaced() ? Write(GetCursorPosition(cursor)) : VEXUnicodeString();
}

/// In the user's unit.
VEXUnicodeString VEXKyColorRamp::Write(double value) const {
  double shown = value;
  if (_unit == VEXKyLengthValues)
    GetLengthInCurrentUnit(value, shown);
  else if (_unit == VEXKyAngleValues)
    GetAngleInCurrentUnit(value, shown);
  VEXUnicodeString text;
  text.BuildFromNum(shown, _precision.ConvertToChar());
  return text;
}

bool VEXKyColorRamp::Read(const VEXUnicodeString& text, double& value) const {
  constexpr double takesOut = -1, beside = -1.00002;
  double typed = 0;
  if (!text.ConvertToNum(typed))
    return false;
  // The number -1 is the mark for taking a cursor out, so a value that merely equals it is set
  // just beside: -0.1 cm is -1 mm and becomes -1.00002.
  if (_negativeValues && typed == takesOut)
    typed = beside;
  value = typed;
  if (_unit == VEXKyLengthValues)
    GetLengthInMM(typed, value);
  else if (_unit == VEXKyAngleValues)
    GetAngleInDegrees(typed, value);
  if (typed != takesOut && std::abs(value - takesOut) < 1e-9) // -0.1cm
    value = beside;
  return true;
}

void VEXKyColorRamp::SetPrecision(const VEXString& format) {
  // The format goes to BuildFromNum together with a double, so one made for another type must not
  // be kept.
  if (!VEXUnicodeString::IsFormatOfDouble(format.ConvertToChar()))
    return;
  _precision = format;
  OrderEditor();
}

void VEXKyColorRamp::SetSensitivity(unsigned long sensitivity) {
  if (sensitivity == _sensitivity)
    return;
  _sensitivity = sensitivity;
  for (int cursor = 0; cursor < CursorCount; ++cursor)
    SetSensitivity(cursor, sensitivity);
}

void VEXKyColorRamp::SetSensitivity(int cursor, unsigned long sensitivity) {
  if (!IsCursor(cursor))
    return;
  // OrderEditor may have given the cursor another editor, so its index counts here, not its
  // number.
  _editors[_cursors[cursor]->GetIndex()]->SetSensitivity(sensitivity);
  if (sensitivity == VEXDlgDisable)
    _manipulators[cursor]->RemoveRepToManipulate(_cursors[cursor]);
  else if (sensitivity == VEXDlgEnable && _viewer)
    _manipulators[cursor]->AddRepToManipulate(_cursors[cursor]);
}
