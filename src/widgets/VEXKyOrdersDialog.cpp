/*
 * Builds a panel with a spinner for U and, on request, one for V and a link button, and passes
 * what happens in it to the father. A changed spinner arrives in DegreeCB, which copies the value
 * to the other spinner when linked and then sends, so the father finds both orders up to date in
 * GetOrders. V and the link may be absent; their pointers then stay null, and the methods that use
 * them check for that.
 */
#include "VEXKyOrdersDialog.h"

#include <algorithm>

#include "VEXDlgFrame.h"
#include "VEXDlgLabel.h"
#include "VEXDlgSpinner.h"
#include "VEXKyGlobalUserSettings.h"
#include "VEXKyStatePushButton.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr int LowestOrder = 2;
// The states number the entries of the lists in BuildLink from 1, unlinked first, so both must
// keep the same order.
enum LinkState : short { Unlinked = 1, Linked = 2 };

void SetOrderRange(VEXDlgSpinner* spinner, int minimum, int maximum) {
  // The third argument is the number of steps, so that each is 1 wide: 2 to 16 gives 14. It stays
  // at 1 when both ends are equal.
  if (spinner)
    spinner->SetRange(static_cast<float>(minimum), static_cast<float>(maximum), std::max(maximum - minimum, 1), 1);
}

int GetHighestOrder() {
  VEXKyGlobalUserSettings* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  // Without settings the highest order is 16. The result is never below LowestOrder, so the range
  // can't be turned around.
  return std::max(settings ? settings->GetMaxOrderValue() : 16, LowestOrder);
}

} // namespace

VEXKyOrdersDialog::VEXKyOrdersDialog(VEXCommand* father, VEXDialog* parent, int showV, unsigned char withLink)
    : VEXFrmDialog(parent, "PatchCreation", 0x240801) {
  SetFather(father);
  SetButtonTitle(VEXDlgDiaCancel, "Close");
  _u = BuildOrder(0, "U");
  if (showV == 1)
    _v = BuildOrder(1, "V");
  AddAnalyseNotificationCB(this, GetDiaOKNotification(), &VEXKyOrdersDialog::OKCB);
  AddAnalyseNotificationCB(this, GetWindCloseNotification(), &VEXKyOrdersDialog::OKCB);
  if (father && withLink)
    BuildLink();
}

VEXKyOrdersDialog::Order VEXKyOrdersDialog::BuildOrder(int row, const char* letter) {
  Order order;
  order.frame = new VEXDlgFrame(this, VEXString("Frm") + letter, 0x80000);
  order.frame->SetGridConstraints(row, 0, 2, 1, 24);
  (new VEXDlgLabel(order.frame, VEXString("label") + letter))->SetGridConstraints(0, 0, 1, 1, 2);
  order.spinner = new VEXDlgSpinner(order.frame, VEXString("_Degree") + letter, 0x40000);
  order.spinner->SetGridConstraints(0, 1, 1, 1, 2);
  order.spinner->SetFormat("%2.0f");
  SetOrderRange(order.spinner, LowestOrder, GetHighestOrder());
  order.spinner->SetCurrentValue(LowestOrder, 0);
  AddAnalyseNotificationCB(order.spinner, order.spinner->GetSpinnerModifyNotification(), &VEXKyOrdersDialog::DegreeCB,
                           VEXDataOfInt(row + 1));
  return order;
}

void VEXKyOrdersDialog::BuildLink() {
  _link = new VEXKyStatePushButton(this, "LinkIcon", 0x80000);
  VEXListValVEXString icons;
  VEXListValVEXUnicodeString shortHelps, longHelps;
  for (const char* icon : {"I_MatUnlink", "I_MatLink"})
    icons.Append(icon);
  for (const char* key : {"UnlinkOrders", "LinkOrders"}) {
    shortHelps.Append(VEXMsgCatalog::BuildMessage("VEXKyOrdersDialog", VEXString(key) + ".Title"));
    longHelps.Append(VEXMsgCatalog::BuildMessage("VEXKyOrdersDialog", VEXString(key) + ".LongHelp"));
  }
  _link->SetIconNames(icons);
  _link->SetShortHelps(shortHelps);
  _link->SetLongHelps(longHelps);
  _link->SetGridConstraints(0, 2, 1, 2, 126);
  AddAnalyseNotificationCB(_link, _link->GetStateNotification(), &VEXKyOrdersDialog::LinkStatusModifiedCB);
}

const char* VEXKyOrdersDialog::GetResourceFilename(int level) const {
  // Level 0 is this class; higher levels go to the base, counted from its own 0, so level 1 asks
  // it for level 0.
  return level > 0 ? VEXFrmDialog::GetResourceFilename(level - 1) : "VEXKyOrdersDialog";
}

VEXNotification* VEXKyOrdersDialog::GetLinkOrderChkBNotification() {
  return _link ? Event<VEXKyLinkOrderChkBNotification>() : nullptr;
}

void VEXKyOrdersDialog::GetOrders(int& u, int& v) const {
  u = static_cast<int>(_u.spinner->GetCurrentValue());
  v = _v.spinner ? static_cast<int>(_v.spinner->GetCurrentValue()) : 0;
}

void VEXKyOrdersDialog::SetOrders(int u, int v) {
  // The link isn't consulted here: 3 and 5 go in as they are, even when linked.
  _u.spinner->SetCurrentValue(static_cast<float>(u), 0);
  if (_v.spinner)
    _v.spinner->SetCurrentValue(static_cast<float>(v), 0);
}

void VEXKyOrdersDialog::SetURange(int minimum, int maximum) { SetOrderRange(_u.spinner, minimum, maximum); }
void VEXKyOrdersDialog::SetVRange(int minimum, int maximum) { SetOrderRange(_v.spinner, minimum, maximum); }

void VEXKyOrdersDialog::SetSensitivityOfOrderUFrame(unsigned long state) { _u.frame->SetSensitivity(state); }

void VEXKyOrdersDialog::SetSensitivityOfOrderVFrame(unsigned long state) {
  if (_v.frame)
    _v.frame->SetSensitivity(state);
}

unsigned char VEXKyOrdersDialog::GetLinkOrderStatus() const {
  short state = Unlinked;
  if (_link)
    _link->GetState(state);
  return state == Linked;
}

void VEXKyOrdersDialog::SetLinkOrderStatus(unsigned char linked) {
  if (!_link)
    return;
  _link->SetState(linked ? Linked : Unlinked);
  // Linking leaves the frames as they are; unlinking enables both, also one that the caller had
  // disabled.
  if (linked)
    return;
  SetSensitivityOfOrderUFrame(VEXDlgEnable);
  SetSensitivityOfOrderVFrame(VEXDlgEnable);
}

void VEXKyOrdersDialog::DegreeCB(VEXCommand*, VEXNotification*, void* which) {
  if (GetLinkOrderStatus() && _v.spinner) {
    // When linked, a change of U from 4 to 5 comes with 1 and sets V to 5. The fraction is cut off
    // as in GetOrders, so 5.7 counts as 5 for both.
    const auto [changed, other] = VEXIntOfData(which) == 1 ? std::pair(_u, _v) : std::pair(_v, _u);
    other.spinner->SetCurrentValue(std::trunc(changed.spinner->GetCurrentValue()), 0);
  }
  SendNotification(GetFather(), GetDegreeModifyNotification());
}

void VEXKyOrdersDialog::LinkStatusModifiedCB(VEXCommand*, VEXNotification*, void*) {
  auto* notification = Event<VEXKyLinkOrderChkBNotification>();
  notification->SetChkBState(GetLinkOrderStatus());
  SendNotification(GetFather(), notification);
}

void VEXKyOrdersDialog::OKCB(VEXCommand*, VEXNotification* notification, void*) {
  // The notification is passed on as it came, so the father can tell OK from closing the window.
  SendNotification(GetFather(), notification);
}
