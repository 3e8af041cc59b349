/*
 * Shows how many values there are in a one-line list and leaves the values themselves to a
 * separate panel, which a button shows. Calls on the field go down to the panel; the panel's
 * notifications come back through callbacks that refresh the count where it can have changed and
 * then tell the father. The panel may be absent or already ending, so the methods that work on it
 * ask GetPanel first.
 */
#include "VEXKyDlgMultiValueSelector.h"

#include "VEXApplicationFrame.h"
#include "VEXDlgPushButton.h"
#include "VEXDlgSelectorList.h"
#include "VEXMsgCatalog.h"

VEXKyDlgMultiValueSelector::VEXKyDlgMultiValueSelector(VEXDialog* parent, const VEXString& name, std::uint64_t)
    : VEXClass(parent, name, 0xC0000) {
  auto* frame = new VEXDlgFrame(this, "MainFrame", 0xC0001);
  Attach4Sides(frame);
  // No count is written during construction; the first one comes with SetValues or with a value
  // added or removed.
  _countLine = new VEXDlgSelectorList(frame, "ValueSelector");
  _countLine->SetVisibleTextHeight(1);
  _countLine->SetVisibleTextWidth(10);
  _countLine->SetGridConstraints(0, 0, 1, 1, 2);
  AddAnalyseNotificationCB(_countLine, _countLine->GetListSelectNotification(),
                           &VEXKyDlgMultiValueSelector::CBListSelect);
  _bagButton = new VEXDlgPushButton(frame, "PushBMulti");
  _bagButton->SetIconName("I_MultiSel", "", "", "", 1);
  _bagButton->SetShortHelp(VEXMsgCatalog::BuildMessage("VEXKyDlgMultiValueSelector", "PushBMulti.ShortHelp"));
  _bagButton->SetGridConstraints(0, 1, 1, 1, 2);
  AddAnalyseNotificationCB(_bagButton, _bagButton->GetPushBActivateNotification(),
                           &VEXKyDlgMultiValueSelector::CBOpenMultiValueList);
  // This may build nothing. The field then still stands, but SetValues and GetValues answer E_FAIL
  // and the button has no effect.
  BuildPanel();
}

void VEXKyDlgMultiValueSelector::BuildPanel() {
  const VEXApplicationFrame* application = VEXApplicationFrame::GetFrame();
  VEXFrmWindow* window = application ? application->GetMainWindow() : nullptr;
  if (!window)
    return;
  using Field = VEXKyDlgMultiValueSelector;
  // Its parent is the main window and not this field, so the field is made its father by hand: the
  // father is the one who hears the panel's notifications.
  _panel = new VEXKyDlgMultiValueListPanel(window, "MultiValueListPanel");
  _panel->SetFather(this);
  // Both ways of closing lead to the same callback, so the open flag is cleared and the father
  // told in either case.
  AddAnalyseNotificationCB(_panel, _panel->GetDiaCLOSENotification(), &Field::CBCloseMultiValueList);
  AddAnalyseNotificationCB(_panel, _panel->GetWindCloseNotification(), &Field::CBCloseMultiValueList);
  AddAnalyseNotificationCB(_panel, _panel->GetValueAddedNotification(), &Field::CBValueAdded);
  AddAnalyseNotificationCB(_panel, _panel->GetValueModifiedNotification(), &Field::CBValueModified);
  AddAnalyseNotificationCB(_panel, _panel->GetValueRemovedNotification(), &Field::CBValueRemoved);
}

HRESULT VEXKyDlgMultiValueSelector::GetValues(VEXRawColldouble& values) const {
  const VEXKyDlgMultiValueListPanel* panel = GetPanel();
  return panel ? panel->GetValues(values) : E_FAIL;
}

HRESULT VEXKyDlgMultiValueSelector::SetValues(const VEXRawColldouble& values, int notify) {
  VEXKyDlgMultiValueListPanel* panel = GetPanel();
  if (!panel)
    return E_FAIL;
  // An empty collection empties the panel but gives E_FAIL, so the count becomes 0 and no
  // notification goes out. Three values with notify 1 write a line that begins with 3 and send one
  // modification.
  const HRESULT result = panel->SetValues(values);
  WriteCount(values.Size());
  if (SUCCEEDED(result) && notify == 1)
    Tell(GetValueModifyNotification());
  return result;
}

/// The line stays selected if it was.
void VEXKyDlgMultiValueSelector::WriteCount(int count) {
  VEXUnicodeString text;
  text.BuildFromNum(count);
  _countLine->SetLine(text + VEXMsgCatalog::BuildMessage("VEXKyDlgMultiValueSelector", "Position.Message"), 0, 128);
}

void VEXKyDlgMultiValueSelector::CountAgain() {
  // GetValues appends, so counting needs a fresh collection. If it fails, the collection stays
  // empty and the count is 0.
  VEXRawColldouble values;
  GetValues(values);
  WriteCount(values.Size());
  _countLine->SetSelect(0);
}

HRESULT VEXKyDlgMultiValueSelector::CloseValueListDialog() {
  VEXKyDlgMultiValueListPanel* panel = GetPanel();
  if (!panel)
    return E_FAIL;
  // The panel is only hidden, so its values can still be read and set while it is closed.
  panel->SetVisibility(VEXDlgHide);
  _isOpen = false;
  return S_OK;
}

HRESULT VEXKyDlgMultiValueSelector::GetMultiValueBagOpenState(unsigned char& open) const {
  open = _isOpen;
  return S_OK;
}

HRESULT VEXKyDlgMultiValueSelector::SetBagButtonSensitivity(unsigned long state) {
  _bagButton->SetSensitivity(state);
  return S_OK;
}

void VEXKyDlgMultiValueSelector::SetMultiValueListTitle(VEXUnicodeString title) {
  // The title is not kept here: without a panel it is lost.
  if (VEXKyDlgMultiValueListPanel* panel = GetPanel())
    panel->SetTitle(title);
}

HRESULT VEXKyDlgMultiValueSelector::SetSelect() {
  _countLine->SetSelect(0);
  return S_OK;
}

HRESULT VEXKyDlgMultiValueSelector::ClearSelect() {
  _countLine->ClearSelect();
  return S_OK;
}

void VEXKyDlgMultiValueSelector::SetVisibleTextWidth(int characters) { _countLine->SetVisibleTextWidth(characters); }

void VEXKyDlgMultiValueSelector::CBListSelect(VEXCommand*, VEXNotification*, void*) {
  Tell(GetListSelectNotification());
}

void VEXKyDlgMultiValueSelector::CBOpenMultiValueList(VEXCommand*, VEXNotification*, void*) {
  VEXKyDlgMultiValueListPanel* panel = GetPanel();
  if (!panel)
    return;
  panel->SetVisibility(VEXDlgShow);
  _isOpen = true;
  Tell(GetMultiValueBagOpenNotification());
}

void VEXKyDlgMultiValueSelector::CBCloseMultiValueList(VEXCommand*, VEXNotification*, void*) {
  // CloseValueListDialog itself tells nobody; the father hears of a closing only through this
  // callback.
  if (SUCCEEDED(CloseValueListDialog()))
    Tell(GetMultiValueBagCloseNotification());
}

void VEXKyDlgMultiValueSelector::CBValueAdded(VEXCommand*, VEXNotification*, void*) {
  CountAgain();
  Tell(GetValueModifyNotification());
}

void VEXKyDlgMultiValueSelector::CBValueModified(VEXCommand*, VEXNotification*, void*) {
  // An edit leaves the number of values as it was, so the count line is not rewritten.
  Tell(GetValueModifyNotification());
}

void VEXKyDlgMultiValueSelector::CBValueRemoved(VEXCommand*, VEXNotification*, void*) {
  // When the panel is already ending its values can't be read. Going on would write a count of 0
  // and report a removal to the father.
  if (!GetPanel())
    return;
  CountAgain();
  Tell(GetValueRemovedNotification());
}
