/*
 * Builds the contextual menu of either handle and carries out what is chosen in it. ContextCB adds
 * the items for one handle, and its kind travels as callback data, so the dialog functions serve
 * tension and angle alike; for the radio items that data is the mode instead. Modes and typed
 * values go through the setters with notify on, whereas inverting tells the father itself and
 * snapping only changes a shared flag.
 */
#include "VEXApplicationFrame.h"
#include "VEXDlgCheckItem.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgRadioItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXKyOpenedMenu.h"
#include "VEXKyTangencyManagement.h"
#include "VEXMsgCatalog.h"

namespace {

template <class Item>
Item* AddItem(VEXDlgContextualMenu* menu, const VEXString& name, const char* key, VEXCommand* owner) {
  auto* item = new Item(menu, name);
  item->SetTitle(VEXMsgCatalog::BuildMessage("VEXKyAngleAndTension", key));
  item->SetFather(owner);
  return item;
}

} // namespace

void VEXKyTangencyManagement::ContextCB(VEXCommand*, VEXNotification* notification, void* kind) {
  VEXDlgContextualMenu* menu = VEXKyGetOpenedMenu(notification);
  if (!menu)
    return;
  using Owner = VEXKyTangencyManagement;
  // The kind is handed on as callback data, which is how OpenDialogBoxCB knows whose value to
  // edit; InvertCB ignores it.
  const auto addPush = [&](const char* name, const char* key, auto chosen) {
    auto* item = AddItem<VEXDlgPushItem>(menu, name, key, this);
    AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(), chosen, kind);
  };
  if (VEXIntOfData(kind) == Tension) {
    addPush("CursorEditContext", "EditTension.Title", &Owner::OpenDialogBoxCB);
    if (!(_Style & VEXKyTgMgtNoInvert))
      addPush("CursorInvertContext", "InvertDirection.Title", &Owner::InvertCB);
    return AddModes(menu, Tension);
  }
  // Typing and snapping both lead to a free angle, so neither is offered when the angle goes by
  // modes only.
  if (!(_Style & VEXKyTgMgtAngleByModes)) {
    addPush("AngleEditContext", "EditAngle.Title", &Owner::OpenDialogBoxCB);
    new VEXDlgSeparatorItem(menu, "AngleSepContext");
    auto* snap = AddItem<VEXDlgCheckItem>(menu, "AngleSnapContext", "Snap.Title", this);
    snap->SetState(_snapAngle ? VEXDlgCheck : VEXDlgUncheck, 0);
    AddAnalyseNotificationCB(snap, snap->GetMenuIModifyNotification(), &Owner::AngleSnapModeCB);
  }
  AddModes(menu, Angle);
}

// Modes

void VEXKyTangencyManagement::AddModes(VEXDlgContextualMenu* menu, Kind kind) {
  // Titles count from 1 and modes from 0, so item i stands for mode i - 1. An angle that is never
  // free starts at item 2: with three titles it offers modes 1 and 2, and needs no separator
  // because nothing comes before them.
  const bool isAngle = kind == Angle, isNeverFree = isAngle && _Style & VEXKyTgMgtAngleByModes;
  const Edited& edited = isAngle ? _angle : _tension;
  if (edited.modeTitles.Size() > 0 && !isNeverFree)
    new VEXDlgSeparatorItem(menu, isAngle ? "AngleSepBisContext" : "CursorSepContext");
  for (int i = isNeverFree ? 2 : 1; i <= edited.modeTitles.Size(); ++i) {
    auto* item = new VEXDlgRadioItem(menu, VEXString(isAngle ? "AngleOption_" : "CursorOption_") + VEXString(i));
    item->SetTitle(edited.modeTitles[i]);
    item->SetFather(this);
    item->SetState(i - 1 == edited.mode ? VEXDlgCheck : VEXDlgUncheck, 0);
    AddAnalyseNotificationCB(item, item->GetMenuIModifyNotification(),
                             isAngle ? &VEXKyTangencyManagement::AngleCB : &VEXKyTangencyManagement::CursorCB,
                             VEXDataOfInt(i - 1));
  }
}

// The state is tested so that an item that loses its check does not set its mode.
void VEXKyTangencyManagement::AngleCB(VEXCommand* item, VEXNotification*, void* mode) {
  if (static_cast<VEXDlgRadioItem*>(item)->GetState() == VEXDlgCheck)
    SetAngleMode(VEXIntOfData(mode), 1);
}

void VEXKyTangencyManagement::CursorCB(VEXCommand* item, VEXNotification*, void* mode) {
  if (static_cast<VEXDlgRadioItem*>(item)->GetState() == VEXDlgCheck)
    SetTensionMode(VEXIntOfData(mode), 1);
}

void VEXKyTangencyManagement::AngleSnapModeCB(VEXCommand* item, VEXNotification*, void*) {
  _snapAngle = static_cast<VEXDlgCheckItem*>(item)->GetState() == VEXDlgCheck;
}

// The angle keeps its value and is now measured from the opposite direction. SetStartDir takes no
// notify argument, so the father is told here, once the new direction can be read.
void VEXKyTangencyManagement::InvertCB(VEXCommand*, VEXNotification*, void*) {
  SetStartDir(-_StartDir);
  Tell(_inverted);
}

// Values that are typed

void VEXKyTangencyManagement::OpenDialogBoxCB(VEXCommand*, VEXNotification*, void* kind) {
  // A handle has at most one dialog: an earlier one goes first, while that of the other handle
  // stays open.
  CancelEditCB(nullptr, nullptr, kind);
  Edited& edited = Get(kind);
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  auto* dialog = new VEXKyAngleOrTensionDialog(edited.value, frame ? frame->GetMainWindow() : nullptr, this,
                                               PanelTypeFilter(VEXIntOfData(kind)), nullptr);
  edited.dialog = VEXVar<VEXKyAngleOrTensionDialog>(dialog);
  AddAnalyseNotificationCB(dialog, VEXDlgSpinnerModifyNotification::ClassName(), &VEXKyTangencyManagement::EditCB,
                           kind);
  AddAnalyseNotificationCB(dialog, dialog->GetWindCloseNotification(), &VEXKyTangencyManagement::CancelEditCB, kind);
  dialog->SetVisibility(VEXDlgShow);
}

void VEXKyTangencyManagement::EditCB(VEXCommand*, VEXNotification*, void* kind) {
  Edited& edited = Get(kind);
  // The mode is cleared before the setters run, so they already find a free value.
  const bool isNamed = std::exchange(edited.mode, 0) != 0; // the typed value is a free one
  double value = 0;
  if (edited.dialog)
    edited.dialog->GetValue(value);
  if (VEXIntOfData(kind) == Angle)
    return SetAngle(value, 1);
  // SetTension ignores a value that is already there. If mode 2 held 0.5 and 0.5 is typed, with a
  // filter that leaves it alone, only the mode changes, so the display and the father are served
  // below.
  if (!isNamed || TensionFilter(value) != _tension.value)
    return SetTension(value, 1);
  RefreshDisplay();
  Tell(_tension.manipulated);
}

void VEXKyTangencyManagement::CancelEditCB(VEXCommand*, VEXNotification*, void* kind) {
  if (Edited& edited = Get(kind); edited.dialog) {
    // This also runs from the dialog's own close notification, so the dialog has to outlive the
    // call. Clearing the pointer makes a second call harmless.
    edited.dialog->RequestDelayedDestruction();
    edited.dialog = nullptr;
  }
}

void VEXKyTangencyManagement::RefreshDialog() {
  for (Edited* edited : {&_tension, &_angle})
    if (edited->dialog)
      edited->dialog->SetValue(edited->value);
}
