/*
 * Extends a field for several features so that its father hears what happens in the list, the
 * panel and the menu. The overrides let the base class act first and report afterwards, so the
 * reports describe the new state. _isOpen and _isAsked carry that state into
 * SendMultiSelectionNotif. For the menu, ContextualMenuActivation adds the curve items; a chosen
 * one fills _stackInfo through StartCommand, which then sends _stackEvent, and the father can
 * fetch the choice with GetContextualFeatTypeAndName.
 */
#include "VEXKyDlgMultiSelector.h"

#include <algorithm>
#include <unordered_set>

#include "VEXDlgCheckItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXIPHKInverse.h"
#include "VEXKyCurveItem.h"
#include "VEXMsgCatalog.h"

VEXKyDlgMultiSelector::VEXKyDlgMultiSelector(VEXDialog* parent, const VEXString& name, VEXGuiContextualMenuData menu,
                                             std::uint64_t style)
    : VEXClass(parent, name, 0xC0000, style, VEXPHKUISelectorUsual, menu, VEXPHKUISelectionViewUsual, 1, 1, 1,
               VEXKySelectorItems::GetOption(menu)) {
  // There may be no editor list; selections in it are then not reported.
  if (VEXDlgSelectorList* list = GetEditor())
    AddAnalyseNotificationCB(list, list->GetListSelectNotification(), &VEXKyDlgMultiSelector::SelectorSelectCB);
  AddAnalyseNotificationCB(this, GetRemoveNotification(), &VEXKyDlgMultiSelector::ClearSelectionCB);
}

// Features

HRESULT VEXKyDlgMultiSelector::GetFeatureList(VEXListValVEXISpecObject_var& features) const {
  const VEXPHKUISelectorList* list = GetPHKSelectorList();
  // The caller's list is left as it was, so whoever ignores the result goes on with what it held
  // before.
  if (!list)
    return E_FAIL;
  list->GetFeatures(features);
  return S_OK;
}

HRESULT VEXKyDlgMultiSelector::SetFeatureList(const VEXListValVEXISpecObject_var& given) {
  VEXListValVEXISpecObject_var current;
  if (FAILED(GetFeatureList(current)))
    return E_FAIL;
  // Nulls and repeats are dropped and the first of each feature keeps its place: A, B, A, null
  // becomes A, B. Features are compared by their implementation, since two handles may refer to
  // the same one.
  std::unordered_set<const VEXBaseUnknown*> listed;
  VEXListValVEXISpecObject_var wanted;
  for (const VEXISpecObject_var& feature : given)
    if (feature && listed.insert(feature->GetImpl()).second)
      wanted.Append(feature);
  // The list counts from 1. An inverse given alone is set even if the field already holds it;
  // otherwise an unchanged list is not set again.
  const bool isInverseAlone = given.Size() == 1 && VEXIPHKInverse_var(given[1]);
  if (isInverseAlone || !std::ranges::equal(wanted, current))
    SetFeatures(wanted);
  return S_OK;
}

HRESULT VEXKyDlgMultiSelector::GetSelectorList(VEXDlgSelectorList*& list) const {
  // S_OK is returned even when there is no editor, so the caller has to test the list for null.
  list = GetEditor();
  return S_OK;
}

// What is told, and in which order

HRESULT VEXKyDlgMultiSelector::SendMultiSelectionNotif() {
  auto* state = Event<VEXKyDlgSelectorMultiSelectionNotification>();
  state->SetSelectorListDialogState(_isOpen);
  // Reading the request also clears it, so it goes out with one report only: after a removal the
  // first report says true and the next one false.
  state->SetClearRemoveRequestStatus(std::exchange(_isAsked, false));
  Tell(state);
  return S_OK;
}

void VEXKyDlgMultiSelector::SelectorSelectCB(VEXCommand* list, VEXNotification* selected, void*) {
  SendMultiSelectionNotif();
  // Here the list is the sender and not this field, so the father can also react to the list's own
  // notification.
  if (list)
    list->SendNotification(GetFather(), selected);
}

void VEXKyDlgMultiSelector::ClearSelectionCB(VEXCommand*, VEXNotification*, void*) {
  // Must be set before the report below, which uses it up.
  _isAsked = true;
  SendMultiSelectionNotif();
  // The father gets the event in two forms: a notification specific to the event, then the one
  // that GetClearSelectionNotification hands out to subscribers. Opening, closing, removing and
  // replacing follow the same pattern.
  Tell(Event<VEXKyDlgSelectorClearEventNotification>());
  Tell(GetClearSelectionNotification());
}

void VEXKyDlgMultiSelector::OpenPanelFeatureList(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelectorMulti::OpenPanelFeatureList(sender, notification, data);
  // Set before anything is told, so that the report already says the panel is open.
  _isOpen = true;
  SendMultiSelectionNotif();
  Tell(Event<VEXKyDlgSelectorOpenEventNotification>());
  Tell(GetOpenSelectorListDialogNotification());
}

void VEXKyDlgMultiSelector::ClosePanelFeatureList(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelectorMulti::ClosePanelFeatureList(sender, notification, data);
  _isOpen = false;
  SendMultiSelectionNotif();
  Tell(Event<VEXKyDlgSelectorCloseEventNotification>());
  Tell(GetCloseSelectorListDialogNotification());
}

void VEXKyDlgMultiSelector::RemoveElementFromList(VEXCommand* sender, VEXNotification* notification, void* data) {
  // The base class removes the element first, so the list sent by SendRemoveElemEventNotif holds
  // just what is left.
  VEXPHKUISelectorMulti::RemoveElementFromList(sender, notification, data);
  _isAsked = true;
  SendMultiSelectionNotif();
  SendRemoveElemEventNotif();
  Tell(GetRemoveElementFromListNotification());
  if (VEXPHKUISelectorList* list = GetPHKSelectorList())
    list->Refresh();
}

HRESULT VEXKyDlgMultiSelector::SendRemoveElemEventNotif() {
  VEXListValVEXISpecObject_var kept;
  // If this fails, the list stays empty and is sent that way.
  GetFeatureList(kept);
  auto* removed = Event<VEXKyDlgSelectorRemoveElemEventNotification>();
  removed->SetListOfSpecToKeep(kept);
  Tell(removed);
  return S_OK;
}

void VEXKyDlgMultiSelector::ReplaceElementFromList(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelectorMulti::ReplaceElementFromList(sender, notification, data);
  SendReplaceElemEventNotif();
  Tell(GetReplaceElementFromListNotification());
}

HRESULT VEXKyDlgMultiSelector::SendReplaceElemEventNotif() {
  const VEXPHKUISelectorList* list = GetPHKSelectorList();
  const std::vector<int> selected = list ? list->GetSelectedPositions() : std::vector<int>();
  // Without a selection there is no position to tell. This still counts as success, and
  // ReplaceElementFromList sends its other notification all the same.
  if (selected.empty())
    return S_OK;
  auto* replaced = Event<VEXKyDlgSelectorReplaceElemEventNotification>();
  // Only the first selected position is told, and one higher than the list gives it: 0 becomes 1.
  replaced->SetReplacedElementPosition(static_cast<unsigned>(selected.front() + 1));
  Tell(replaced);
  return S_OK;
}

// The panel

HRESULT VEXKyDlgMultiSelector::GetSelectorListBagOpenState(unsigned char& open) const {
  open = _isOpen;
  return S_OK;
}

HRESULT VEXKyDlgMultiSelector::SetBagButtonSensitivity(unsigned long sensitivity, unsigned char closeThroughSelector) {
  const HRESULT result = VEXPHKUISelectorMulti::SetBagButtonSensitivity(sensitivity);
  // Only disabling the button closes the panel; other values just pass to the base class.
  if (sensitivity != VEXDlgDisable)
    return result;
  // With 1, an open panel is closed by way of the override, which tells the father. In the other
  // cases it closes without a word.
  if (closeThroughSelector == 1 && _isOpen)
    RunAsDelivery([this] { ClosePanelFeatureList(nullptr, nullptr, nullptr); }); // it tells more than once
  else
    CloseSelectorListDialog();
  return result;
}

HRESULT VEXKyDlgMultiSelector::CloseSelectorListDialog() {
  // Naming the base class bypasses the override in this class and with it the notifications.
  VEXPHKUISelectorMulti::ClosePanelFeatureList(nullptr, nullptr, nullptr);
  _isOpen = false;
  return S_OK;
}

HRESULT VEXKyDlgMultiSelector::SetSelectorListDialogTitle(const VEXUnicodeString& title) {
  SetListSelectorTitle(title);
  return S_OK;
}

// The menu

void VEXKyDlgMultiSelector::ContextualMenuActivation(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelectorMulti::ContextualMenuActivation(sender, notification, data);
  SendMultiSelectionNotif();
  auto* activation = Event<VEXKyDlgSelectorCtxMenuActivationEventNotification>();
  const unsigned char status = VEXKySelectorItems::GetMenuStatus(*this);
  activation->SetCtxMenuActivationStatus(status);
  // The items are added before the activation is told, so the father finds them in the menu. A
  // status of 0 adds none.
  if (status)
    AddQMSContextualItems();
  Tell(activation);
}

void VEXKyDlgMultiSelector::ContextualMenuSelection(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelectorMulti::ContextualMenuSelection(sender, notification, data);
  // The data must be null or a pointer to a VEXNotification, since void* is cast to that type
  // before its real type is tested. The display set item meets this by passing _displaySet.
  const auto* asked = dynamic_cast<VEXGuiCommandStackNotification*>(static_cast<VEXNotification*>(data));
  if (const VEXGuiCommandStackInfo* info = asked ? asked->GetInfo() : nullptr) {
    _stackInfo.SetStartUp(info->GetStartUp());
    _stackInfo.SetStackItem(info->GetStackItem());
  }
  Tell(Event<VEXKyDlgSelectorCtxItemSelectionEventNotification>());
}

void VEXKyDlgMultiSelector::AddDisplaySetContextualItem(VEXUnicodeString& title, unsigned long& state,
                                                        VEXNotification* notification) {
  // Nothing appears yet: these values are kept and the item is built from them whenever
  // AddParticularContextualsItems runs.
  _displaySetTitle = title;
  _displaySetState = state;
  _displaySet = notification;
}

HRESULT VEXKyDlgMultiSelector::RemoveDisplaySetContextualItem() {
  if (!_displaySet)
    return E_FAIL;
  _displaySetTitle = "";
  _displaySetState = VEXDlgUncheck;
  _displaySet = nullptr;
  return S_OK;
}

HRESULT VEXKyDlgMultiSelector::SetMenu(VEXKyContextualMenuData mask) {
  // Takes effect when the items are next added; a menu already filled does not change.
  _mask = mask;
  return S_OK;
}

HRESULT VEXKyDlgMultiSelector::GetFeatTypeAndName(int item, VEXUnicodeString& name, VEXUnicodeString& type,
                                                  VEXString& icon, VEXKyContextualMenuData& data) {
  const VEXKyCurveItem curve = VEXKyCurveItem::Get(item);
  name = curve.name;
  type = curve.type;
  icon = curve.icon;
  data = curve.data;
  return name.IsEmpty() ? E_FAIL : S_OK;
}

void VEXKyDlgMultiSelector::AddQMSContextualItems() {
  const VEXISpecObject_var selected = GetFeature();
  // Without a selected feature the type stays empty, so AddItem finds no curve to offer for
  // editing.
  const VEXUnicodeString type = selected ? selected->GetType() : VEXUnicodeString();
  for (const int item : {VEXKyCurveItem::IsoparamCurve, VEXKyCurveItem::Curve3D})
    if (_mask & VEXKyContextualMenuData(item))
      AddItem(item, type);
  AddParticularContextualsItems();
}

void VEXKyDlgMultiSelector::AddItem(int item, const VEXUnicodeString& selectedType) {
  VEXDlgContextualMenu* menu = GetContextualMenu();
  const VEXKyCurveItem curve = VEXKyCurveItem::Get(item);
  if (item == VEXKyCurveItem::IsoparamCurve)
    new VEXDlgSeparatorItem(menu, "Separator", 0x40000);
  // The item number travels as callback data; ContextualCallBack turns it back into a number to
  // find the curve again.
  const auto add = [&](const char* verb, auto reaction) {
    VEXDlgPushItem* push = VEXKyCurveItem::AddTo(menu, "VEXKyDlgMultiSelector", verb, curve.name, curve.icon);
    AddAnalyseNotificationCB(push, push->GetMenuIActivateNotification(), reaction, VEXDataOfInt(item));
  };
  // Editing is offered only if the selected feature is of this very type, while creating is
  // offered in any case.
  if (selectedType == curve.type)
    add("Edit.", &VEXKyDlgMultiSelector::ContextualCallBackEdit);
  _items.Announce(VEXMsgCatalog::BuildMessage("VEXKyFeaturesStartUpsNLS", curve.name.ConvertToChar()), nullptr);
  add("Create.", &VEXKyDlgMultiSelector::ContextualCallBack);
}

void VEXKyDlgMultiSelector::AddParticularContextualsItems() {
  VEXDlgContextualMenu* menu = GetContextualMenu();
  if (!_displaySet || !menu)
    return;
  auto* check = new VEXDlgCheckItem(menu, "DisplaySetCtxItem", 0);
  check->SetState(_displaySetState, 0);
  check->SetTitle(_displaySetTitle);
  AddAnalyseNotificationCB(check, check->GetMenuIModifyNotification(), &VEXKyDlgMultiSelector::ContextualMenuSelection,
                           _displaySet);
}

void VEXKyDlgMultiSelector::GetContextualFeatTypeAndName(VEXUnicodeString& stackItem, VEXUnicodeString& startUp) {
  stackItem = _stackInfo.GetStackItem();
  startUp = _stackInfo.GetStartUp();
  // A pair is cleared only when both texts are filled. After a creation the first call returns
  // name and type and the second returns empty texts.
  if (stackItem.IsEmpty() || startUp.IsEmpty())
    return;
  _stackInfo.SetStackItem("");
  _stackInfo.SetStartUp("");
}

void VEXKyDlgMultiSelector::StartCommand(int mode, const VEXISpecObject_var& feature, const VEXUnicodeString& startUp,
                                         const VEXUnicodeString& stackItem) {
  // _stackEvent was made with the address of _stackInfo, so the content is assigned in place, and
  // before the event is sent.
  _stackInfo = VEXGuiCommandStackInfo(mode, feature, startUp, stackItem);
  Tell(_stackEvent);
}

void VEXKyDlgMultiSelector::ContextualCallBack(VEXCommand*, VEXNotification*, void* item) {
  if (VEXDlgContextualMenu* menu = GetContextualMenu())
    menu->SetVisibility(VEXDlgHide);
  const VEXKyCurveItem curve = VEXKyCurveItem::Get(VEXIntOfData(item));
  // The type goes in as the start-up and the name as the stack item; GetContextualFeatTypeAndName
  // returns them the other way round, name first.
  StartCommand(VEXGuiCommandStackInfo::Creation, nullptr, curve.type, curve.name);
}

void VEXKyDlgMultiSelector::ContextualCallBackEdit(VEXCommand*, VEXNotification*, void*) {
  // The feature alone says what to edit. The empty texts also overwrite an earlier choice that was
  // not fetched.
  StartCommand(VEXGuiCommandStackInfo::Edition, GetFeature(), "", "");
}
