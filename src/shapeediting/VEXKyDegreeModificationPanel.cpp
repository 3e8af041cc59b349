/*
 * Runs the dialog in which orders are typed, an order being the degree plus one. Opening fills the
 * fields from _directions before the callbacks are attached; later edits arrive through
 * CallbackModify, which calls ManageOrdersFromOrdersDialog and then writes the result back with
 * ShowOrdersInDialog. _dialog is null while none is open, and the methods that need it then do
 * nothing.
 */
#include <algorithm>

#include "VEXApplicationFrame.h"
#include "VEXKyDegreeModification.h"
#include "VEXKyOrdersDialog.h"

void VEXKyDegreeModification::OpenOrdersDialog(int which) {
  CloseOrdersDialog();
  const unsigned char isLinked = GetLinkOrderStatus(1);
  const VEXApplicationFrame* frame = VEXApplicationFrame::GetFrame();
  auto* dialog = new VEXKyOrdersDialog(this, frame ? frame->GetMainWindow() : nullptr, 1, 1);
  // Set before the calls below, which return at once without it.
  _dialog = dialog;
  ShowOrdersInDialog();
  dialog->SetLinkOrderStatus(isLinked);
  if (isLinked)
    LetOneOrderLead(which);

  using Owner = VEXKyDegreeModification;
  // One is added so that direction 0 differs from null data; CallbackModify takes it off again.
  void* const data = VEXDataOfInt(which + 1);
  AddAnalyseNotificationCB(dialog, dialog->GetDegreeModifyNotification(), &Owner::CallbackModify, data);
  AddAnalyseNotificationCB(dialog, dialog->GetLinkOrderChkBNotification(), &Owner::LinkStatusModifiedCB, data);
  AddAnalyseNotificationCB(dialog, dialog->GetDiaCANCELNotification(), &Owner::CancelOrdersDlgCB);
  AddAnalyseNotificationCB(dialog, dialog->GetWindCloseNotification(), &Owner::CancelOrdersDlgCB);
  dialog->SetVisibility(VEXDlgShow);
}

void VEXKyDegreeModification::CloseOrdersDialog() {
  // _dialog is cleared first, so a second call on the way finds nothing to close. Destruction is
  // delayed because Cancel and the window's close button come here from the dialog's own
  // notifications.
  const auto dialog = std::exchange(_dialog, nullptr);
  if (!dialog)
    return;
  for (VEXNotification* heard : {dialog->GetDegreeModifyNotification(), dialog->GetLinkOrderChkBNotification(),
                                 dialog->GetDiaCANCELNotification(), dialog->GetWindCloseNotification()})
    RemoveAnalyseNotificationCB(dialog, heard);
  dialog->RequestDelayedDestruction();
}

void VEXKyDegreeModification::ShowOrdersInDialog() {
  if (!_dialog)
    return;
  int orders[2];
  for (int i = 0; i < 2; ++i) {
    const Direction& direction = _directions[i];
    orders[i] = GetOrderOfDialog(direction);
    // The range widens to hold an order outside the menu: with lowest 1 and upper 6 it is 2 to 6,
    // but degree 7 makes it 2 to 8. Without a tag it shrinks to the one order.
    const int lowest = direction.tag ? std::min(direction.menu.lowest + 1, orders[i]) : orders[i];
    const int highest = direction.tag ? std::max(direction.menu.upper, orders[i]) : orders[i];
    i == 0 ? _dialog->SetURange(lowest, highest) : _dialog->SetVRange(lowest, highest);
  }
  _dialog->SetOrders(orders[0], orders[1]);
  // Read back as the dialog holds them, to tell later which field was typed in.
  _dialog->GetOrders(_directions[0].orderInDialog, _directions[1].orderInDialog);
}

/// An automatic one looks like the lowest.
int VEXKyDegreeModification::GetOrderOfDialog(const Direction& direction) const {
  return (direction.degree == Automatic ? direction.menu.lowest : direction.degree) + 1;
}

/// Of linked orders only one can be typed.
void VEXKyDegreeModification::LetOneOrderLead(int which) {
  if (!_dialog)
    return;
  _dialog->SetSensitivityOfOrderUFrame(which == 0 ? VEXDlgEnable : VEXDlgDisable);
  _dialog->SetSensitivityOfOrderVFrame(which == 1 ? VEXDlgEnable : VEXDlgDisable);
}

void VEXKyDegreeModification::ManageOrdersFromOrdersDialog(int which) {
  if (!_dialog)
    return;
  int orders[2];
  _dialog->GetOrders(orders[0], orders[1]);
  // An untouched field is left out, or an automatic degree, shown as the lowest order, would
  // become that degree.
  for (int i = 0; i < 2; ++i)
    if (orders[i] != _directions[i].orderInDialog && Offers(_directions[i], orders[i] - 1))
      _directions[i].degree = orders[i] - 1;
  if (!_dialog->GetLinkOrderStatus())
    return;
  Follow(_directions[1 - which], _directions[which]);
  LetOneOrderLead(which);
}

void VEXKyDegreeModification::LinkStatusModifiedCB(VEXCommand* sender, VEXNotification* notification, void* which) {
  if (!_dialog)
    return;
  const unsigned char isLinked = _dialog->GetLinkOrderStatus();
  SetLinkOrderStatus(isLinked);
  // Linking makes the other degree follow at once; unlinking leaves both as they are.
  if (isLinked)
    CallbackModify(sender, notification, which);
}

void VEXKyDegreeModification::CancelOrdersDlgCB(VEXCommand*, VEXNotification*, void*) { CloseOrdersDialog(); }
