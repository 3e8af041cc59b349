/*
 * Slides a point along a line and shows its signed distance from _Origin, as text beside the
 * handle and in an editor. The distance is not stored: GetValue reads it from the position, and
 * ShowValue writes it to both places after a change. A new origin or direction, or a missing line,
 * goes through Stand, which sets up the support anew; a new value alone only moves the parameter
 * on the line. Typed values come in through EditorModifiedCB, dragged ones through CallBackModify.
 */
#include "VEXKyDistanceManipulator.h"

#include "VEXApplicationFrame.h"
#include "VEXKyShownHandle.h"
#include "VEXKyUnitServices.h"
#include "VEXPalette.h"
#include "VEXXHContext.h"

VEXKyDistanceManipulator::VEXKyDistanceManipulator(VEXCommand* father, VEXString& settingsSuffix)
    : VEXClass(father, settingsSuffix, VEXSymbolType(5), 1, 0) {
  SetState(AlwaysHasLengths, 1, 0); // steps are lengths: the line has no end that a part of it could count to
}

void VEXKyDistanceManipulator::CleanUp() {
  // May run twice, since the destructor calls it too; cleared pointers leave the second run
  // nothing to destroy.
  CloseDialogEditor(nullptr, nullptr, nullptr);
  if (_GeoFactory)
    _GeoFactory->Remove(std::exchange(_SupportLine, nullptr));
  if (_TextRep)
    _TextRep->Destroy();
  _TextRep = nullptr;
  _TextHandle = nullptr;
  VEXKyPointTranslator::CleanUp();
}

// The distance

double VEXKyDistanceManipulator::GetValue() const {
  VEXMathPoint point;
  GetPosition(point);
  // The full distance, signed by the side of the origin: along x from 0, a point at x = -3 gives 3
  // and a negative product, so -3.
  const double distance = point.DistanceTo(_Origin);
  return (point - _Origin) * _Direction < 0 ? -distance : distance;
}

void VEXKyDistanceManipulator::SetValue(double value) {
  if (!_SupportLine)
    return Stand(_Origin, _Direction, value);
  if (!CheckPositionValidity(_Origin + _Direction * value))
    return;
  // Taken before Set, while GetValue still reads the old place: from 10 to 25 the step is 15.
  _DeltaValues[0] = value - GetValue();
  Set(_SupportLine->CreateParam(value));
  ShowValue();
}

void VEXKyDistanceManipulator::SetDirection(const VEXMathVector& direction) {
  Stand(_Origin, VEXMathDirection(direction), GetValue());
}

void VEXKyDistanceManipulator::SetOrigin(const VEXMathPoint& origin) { Stand(origin, _Direction, GetValue()); }

void VEXKyDistanceManipulator::Stand(const VEXMathPoint& origin, const VEXMathDirection& direction, double value) {
  const VEXMathPoint point = origin + direction * value;
  // Both ends are checked before a member changes, so a refusal leaves the former line in place.
  if (!CheckPositionValidity(origin) || !CheckPositionValidity(point))
    return;
  _Origin = origin;
  _Direction = direction;
  VEXLine* line = nullptr;
  if (_GeoFactory)
    VEXXHContext::Run([&] { line = _GeoFactory->CreateLine(origin, direction); });
  // The new line becomes the geometry before the former one is removed, so the point does not
  // stand on a removed line.
  SetGeometry(line, nullptr, 0);
  if (_GeoFactory)
    _GeoFactory->Remove(std::exchange(_SupportLine, line));
  if (line) {
    // The origin becomes the reference first; otherwise Set could take the end at value for it.
    SetInitialPosition(line->CreateParam(0));
    Set(line->CreateParam(value));
  } else {
    Set(point, &direction, nullptr, nullptr, nullptr, 1);
  }
  ShowValue();
}

// What is shown

void VEXKyDistanceManipulator::UpdateText() {
  constexpr int beside = 10; // millimetres on the screen
  if (!_Handle)
    return;
  VEXUnicodeString text;
  GetLengthInCurrentUnit(GetValue(), text, VEXKyWithoutUnitSuffix);
  if (!_TextRep) {
    const VEXMathDirection2D right(1, 0);
    _TextRep = new VEXKy3DAnnotationTextRep(VEXMathO, text, VEXAnchorPoint(3), &right, beside, 0, 0);
    _TextRep->SetColor(VEXPalette::Green);
    _TextHandle = new VEXKy3DVisuHandle(_Handle, "TextHandle", 2, VEXManipulationGeometry::AlongDirection, _TextRep,
                                        VEXManipulationGeometry::NoManipulation, nullptr, 0);
    ShowReps();
  }
  _TextHandle->SetTranslationDirection(_part.ToScene(_Direction), 0); // it stands in a handle of the part
  _TextRep->SetText(text);
}

void VEXKyDistanceManipulator::ShowReps() {
  VEXKyPointTranslator::ShowReps();
  if (_TextRep)
    VEXKySetVisible(_TextRep, GetState(IsVisible));
}

HRESULT VEXKyDistanceManipulator::SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char force) {
  // Unless forced, one of the kinds must be among the reactions: 6 & 2 is 2 and counts, 6 & 1 is 0
  // and does not. E_FAIL says only that the base was not asked.
  if (force == 1 || _DashboardReaction & kinds)
    SetState(IsVisible, mode != 0, 1);
  return apply == 1 ? VEXKyBaseComponent::SetShowMode(mode) : E_FAIL;
}

// What people do

void VEXKyDistanceManipulator::CallBackModify(VEXCommand* sender, VEXNotification* notification, void* event) {
  VEXKyPointTranslator::CallBackModify(sender, notification, event);
  ShowValue();
}

/// The panel of another point follows the mouse to this one.
void VEXKyDistanceManipulator::CallBackActionDialogEditor(VEXCommand* dialog, VEXNotification* notification,
                                                          void* data) {
  VEXKyPointTranslator::CallBackActionDialogEditor(dialog, notification, data);
  ShowValue();
}

void VEXKyDistanceManipulator::ShowValue() {
  if (_EditorDlg)
    _EditorDlg->SetValue(GetValue());
  UpdateText();
}

void VEXKyDistanceManipulator::CallBackContextualMenu(VEXCommand* sender, VEXNotification*, void* item) {
  const VEXKyPointMenu::Choice choice = _menu.Choose(VEXIntOfData(item));
  if (choice == VEXKyPointMenu::Drops)
    return DropPoint();
  if (choice == VEXKyPointMenu::Edits)
    OpenEditor();
  TellItem(sender);
}

void VEXKyDistanceManipulator::OpenEditor() {
  CloseDialogEditor(nullptr, nullptr, nullptr);
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  _EditorDlg =
      VEXVar<VEXKyDistanceEditorDlg>(new VEXKyDistanceEditorDlg(frame ? frame->GetMainWindow() : nullptr, "EditorDlg"));
  // Filled before the callbacks are added, so that this does not come back as a typed value.
  _EditorDlg->SetValue(GetValue());
  _EditorDlg->SetFather(this);
  _EditorDlg->SetVisibility(VEXDlgShow);
  for (VEXNotification* closed : {_EditorDlg->GetDiaCANCELNotification(), _EditorDlg->GetWindCloseNotification()})
    AddAnalyseNotificationCB(_EditorDlg, closed, &VEXKyDistanceManipulator::CloseDialogEditor);
  AddAnalyseNotificationCB(_EditorDlg, _EditorDlg->GetModifiedNotification(),
                           &VEXKyDistanceManipulator::EditorModifiedCB);
}

void VEXKyDistanceManipulator::CloseDialogEditor(VEXCommand*, VEXNotification*, void*) {
  // This also runs as a callback of the dialog itself, so its destruction is put off; without the
  // pointer ShowValue passes it by.
  if (_EditorDlg)
    _EditorDlg->RequestDelayedDestruction();
  _EditorDlg = nullptr;
}

void VEXKyDistanceManipulator::EditorModifiedCB(VEXCommand*, VEXNotification*, void*) {
  if (!_EditorDlg)
    return;
  SetValue(_EditorDlg->GetValue());
  // The father hears of it after SetValue has run, so that GetValue answers with the present
  // distance.
  SendNotification(GetFather(), GetModifyNotification());
}
