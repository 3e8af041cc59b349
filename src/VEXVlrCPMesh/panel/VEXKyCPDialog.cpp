/*
 * Builds the dialog that edits control points and turns what happens in it into notifications for
 * its father. The constructor wires OK, Cancel and the closing of the window, and adds the field
 * for the elements only when it is asked for. The events of that field all reach
 * SelectorListDialogCB, which tells them apart by a small code sent along as callback data. The
 * dialog itself remembers only whether the list of elements is open.
 */
#include "VEXKyCPDialog.h"

#include "VEXDlgLabel.h"
#include "VEXKyDlgMultiSelector.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr std::uint64_t ownStyle = 0x1440000 | VEXDlgDiaOK | VEXDlgDiaCancel;
constexpr int listWidth = 9; // in characters

// The order counts: SelectorListDialogCB compares with <= ListOpened and >= Removed, so a new
// entry must go into the right group.
enum WhatHappened : std::uintptr_t { Selected, ListOpened, ListClosed, Removed, Replaced, Cleared };

} // namespace

VEXKyCPDialog::VEXKyCPDialog(VEXDialog* window, VEXCommand* father, std::uint64_t style, unsigned char withSelector)
    : VEXClass(window, "VEXKyCPDialog", style | ownStyle) {
  SetFather(father);
  SetDefaultOrientation(0);
  SetDefaultButton(0);
  if (withSelector)
    BuildSelectionFrame();
  AddAnalyseNotificationCB(this, GetDiaOKNotification(), &VEXKyCPDialog::OKCB);
  AddAnalyseNotificationCB(this, GetDiaCANCELNotification(), &VEXKyCPDialog::CANCELCB);
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyCPDialog::CANCELCB);
}

const char* VEXKyCPDialog::GetResourceFilename(int level) const {
  // Level 0 is this class's own resource file. Higher levels go to the base class one lower, so
  // that its numbering starts at 0 again.
  return level <= 0 ? "VEXKyCPDialog" : VEXDlgDialog::GetResourceFilename(level - 1);
}

void VEXKyCPDialog::BuildSelectionFrame() {
  auto* frame = new VEXDlgFrame(this, "SelectionFrame", 1);
  Attach4Sides(frame);
  frame->SetGridRowResizable(0);
  frame->SetGridColumnResizable(0);
  frame->SetGridColumnResizable(1);
  (new VEXDlgLabel(frame, "ElementsLabel"))->SetGridConstraints(0, 0, 1, 1, 0);

  const VEXGuiContextualMenuData menu(nullptr, "VEXPHKRemoveMenu", "", "", "");
  _selector = new VEXKyDlgMultiSelector(frame, "ElementSelector", menu, 0);
  _selector->SetGridConstraints(0, 1, 1, 1, 0);
  _selector->SetSelectorListDialogTitle(
      VEXMsgCatalog::BuildMessage("VEXKyCPDialog", "SelectionFrame.ElementsLabel.Title"));
  // The code travels inside the data pointer. Its underlying type is uintptr_t, so nothing is lost
  // on the way there and back.
  const auto listen = [this](VEXCommand* sender, VEXNotification* event, WhatHappened what) {
    AddAnalyseNotificationCB(sender, event, &VEXKyCPDialog::SelectorListDialogCB, reinterpret_cast<void*>(what));
  };
  if (VEXDlgSelectorList* list = _selector->GetEditor()) {
    list->SetVisibleTextWidth(listWidth);
    listen(list, list->GetListSelectNotification(), Selected);
  }
  listen(_selector, _selector->GetOpenSelectorListDialogNotification(), ListOpened);
  listen(_selector, _selector->GetCloseSelectorListDialogNotification(), ListClosed);
  listen(_selector, _selector->GetRemoveElementFromListNotification(), Removed);
  listen(_selector, _selector->GetReplaceElementFromListNotification(), Replaced);
  listen(_selector, _selector->GetClearSelectionNotification(), Cleared);
  // The field starts out selected, so the first pick goes to it without a click.
  SetSelectorState(1);
}

// The field

HRESULT VEXKyCPDialog::GetFeatureList(VEXListValVEXISpecObject_var& features) const {
  return _selector ? _selector->GetFeatureList(features) : E_FAIL;
}

HRESULT VEXKyCPDialog::SetFeatureList(const VEXListValVEXISpecObject_var& features) {
  return _selector ? _selector->SetFeatureList(features) : E_FAIL;
}

HRESULT VEXKyCPDialog::SetSelectorState(unsigned char selected) {
  VEXDlgSelectorList* list = _selector ? _selector->GetEditor() : nullptr;
  if (!list)
    return E_FAIL;
  // Only exactly 1 selects; other values clear the selection.
  if (selected == 1)
    list->SetSelect(0);
  else
    list->ClearSelect();
  return S_OK;
}

HRESULT VEXKyCPDialog::CloseSelectorDialog() {
  if (!_selector)
    return E_FAIL;
  // Reset before the list closes, so GetSelectorDialogState answers 0 from here on without waiting
  // for the close event.
  _isListOpen = 0;
  return _selector->CloseSelectorListDialog();
}

VEXNotification* VEXKyCPDialog::GetMultiDialogOpenNotification() {
  return _selector ? _selector->GetOpenSelectorListDialogNotification() : nullptr;
}

VEXNotification* VEXKyCPDialog::GetMultiDialogCloseNotification() {
  return _selector ? _selector->GetCloseSelectorListDialogNotification() : nullptr;
}

// What is told

void VEXKyCPDialog::OKCB(VEXCommand*, VEXNotification* ok, void*) { SendNotification(GetFather(), ok); }

// Also serves the closing of the window, so the father has just one notification to handle for
// both ways of giving up.
void VEXKyCPDialog::CANCELCB(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), GetDiaCANCELNotification());
}

void VEXKyCPDialog::SelectorListDialogCB(VEXCommand*, VEXNotification* event, void* data) {
  const auto what = static_cast<WhatHappened>(reinterpret_cast<std::uintptr_t>(data));
  auto* selection = Event<VEXKyDlgSelectorMultiSelectionNotification>();
  auto* frameSelection = Event<VEXPHKUIFrameSelNotification>();
  // True for Removed, Replaced and Cleared (3 to 5), false for 0 to 2.
  selection->SetClearRemoveRequestStatus(what >= Removed);
  if (what == ListOpened || what == ListClosed) {
    // Set before the father is told, so that he gets the new state if he asks while handling the
    // event.
    _isListOpen = what == ListOpened;
    SendNotification(GetFather(), event);
  }
  // Opening and closing thus send two notifications, the list's own event first. For ListOpened
  // (1) the frame selection follows, for ListClosed (2) the multiple selection.
  SendNotification(GetFather(), what <= ListOpened ? static_cast<VEXNotification*>(frameSelection) : selection);
}
