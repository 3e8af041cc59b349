/*
 * Turns what the user does by hand into changes of the cursors: dragging, typing and choosing a
 * colour. A drag starts with InitMoveCB, which keeps the old state, and goes on in MoveCursorCB; a
 * colour goes from EditColorCB through the panel's callbacks, with the cursor's number passed
 * along as data. A refused place or number changes no value, and ShowAll then restores what is
 * seen.
 */
#include <cmath>

#include "VEX2DManipulator.h"
#include "VEXColorEditorPanel.h"
#include "VEXDlgEditor.h"
#include "VEXKyColorRamp.h"

void VEXKyColorRamp::InitMoveCB(VEXCommand*, VEXNotification*, void*) {
  if (_sensitivity == VEXDlgEnable)
    StoreValue();
}

void VEXKyColorRamp::MoveCursorCB(VEXCommand*, VEXNotification*, void* data) {
  constexpr double takenOutBelow = -11, putBackAfter = 7;
  const int cursor = VEXIntOfData(data);
  if (!IsCursor(cursor))
    return;
  if (_sensitivity != VEXDlgEnable)
    return SetManipPosition(cursor);
  VEXKyColorRampCursorRep& dragged = *_cursors[cursor];
  const VEXMathPoint2D hand = _manipulators[cursor]->GetPosition().GetOrigin();
  // The two limits lie apart so that a cursor doesn't flicker between its states: a placed one
  // goes out below -11, and one taken out comes back only from -7.25 (-14.25 + 7) upwards.
  if (dragged.IsPlaced() && hand.y < takenOutBelow)
    dragged.SetPosition(Unplaced);
  else if (dragged.IsPlaced() || hand.y - RestingY >= putBackAfter) {
    // A hand at x 511.5 gives 0.5, which is the value 100 in a range from 0 to 200. Closer than
    // Gap to an end, the place snaps to that end.
    const double x = hand.x / RampWidth;
    const double position = PushAside(cursor, x > 1 - Gap ? 1 : x < Gap ? 0 : x);
    if (CheckPosition(cursor, std::lerp(_minimum, _maximum, position)))
      dragged.SetPosition(position);
  }
  _undoState = UndoState::CanUndo;
  ShowAll();
  Tell();
}

void VEXKyColorRamp::IMEditorCB(VEXCommand* editor, VEXNotification*, void* data) {
  const int cursor = VEXIntOfData(data);
  const auto* typedIn = dynamic_cast<const VEXDlgEditor*>(editor);
  double value = 0;
  if (!IsCursor(cursor) || !typedIn)
    return;
  const VEXUnicodeString text = typedIn->GetText();
  const bool isNew = !(text == WriteValueOf(cursor)); // what was shown is rounded, the value is not
  if (isNew && Read(text, value) && CheckPosition(cursor, value))
    SetInternalPosition(cursor, value);
  ShowAll();
  Tell();
}

void VEXKyColorRamp::EditColorCB(VEXCommand*, VEXNotification*, void* data) {
  const int cursor = VEXIntOfData(data);
  if (!IsCursor(cursor) || _sensitivity != VEXDlgEnable || (_colourPanel && !_colourPanel->IsEnding()))
    return;
  unsigned red, green, blue;
  _cursors[cursor]->GetColor(red, green, blue);
  _colourPanel = new VEXColorEditorPanel(this, "Color_Chooser", 0);
  _colourPanel->SetSelectedColor(static_cast<int>(red), static_cast<int>(green), static_cast<int>(blue));
  _colourPanel->SetVisibility(VEXDlgShow);
  const auto subscribe = [&](VEXNotification* event, auto callback) {
    AddAnalyseNotificationCB(_colourPanel, event, callback, data);
  };
  subscribe(_colourPanel->GetDiaOKNotification(), &VEXKyColorRamp::EditColorOK_CB);
  subscribe(_colourPanel->GetDiaAPPLYNotification(), &VEXKyColorRamp::EditColorAPPLY_CB);
  subscribe(_colourPanel->GetDiaCANCELNotification(), &VEXKyColorRamp::EditColorCANCEL_CB);
  subscribe(_colourPanel->GetWindCloseNotification(), &VEXKyColorRamp::EditColorCANCEL_CB);
}

void VEXKyColorRamp::EditColorAPPLY_CB(VEXCommand*, VEXNotification*, void* data) {
  const int cursor = VEXIntOfData(data);
  if (!IsCursor(cursor) || !_colourPanel)
    return;
  int red, green, blue;
  _colourPanel->GetSelectedColor(red, green, blue);
  // Stored before the colour changes, or Undo would bring back the new one.
  StoreValue();
  _undoState = UndoState::CanUndo;
  SetCursorColor(cursor, static_cast<unsigned>(red), static_cast<unsigned>(green), static_cast<unsigned>(blue), 1);
}

void VEXKyColorRamp::EditColorOK_CB(VEXCommand* from, VEXNotification* notification, void* data) {
  EditColorAPPLY_CB(from, notification, data);
  EndColourPanel();
}

void VEXKyColorRamp::EditColorCANCEL_CB(VEXCommand*, VEXNotification*, void*) { EndColourPanel(); }

void VEXKyColorRamp::EndColourPanel() {
  // The member is emptied first, so a second call finds nothing to do and EditColorCB can open a
  // new panel. Destruction is delayed because a callback of the panel itself may still be running.
  if (const VEXVar<VEXColorEditorPanel> panel = std::exchange(_colourPanel, {}))
    panel->RequestDelayedDestruction();
}
