/*
 * Turns what happens in a field for one feature into notifications for its father. A selection, a
 * clear or the opening of the menu first sends the state of the field and then the event itself,
 * so a listener knows the state before it reacts. The feature-list methods give the single feature
 * the interface of a field for several.
 */
#include "VEXKyDlgSelector.h"

VEXKyDlgSelector::VEXKyDlgSelector(VEXDialog* parent, const VEXString& name, VEXGuiContextualMenuData menu,
                                   std::uint64_t style)
    : VEXClass(parent, name, 0xC0000, style, VEXPHKUISelectorUsual, menu, VEXPHKUISelectionViewUsual,
               VEXKySelectorItems::GetOption(menu), 0) {
  // The editor can be null, and then there is no selection to listen to.
  if (VEXDlgSelectorList* list = GetEditor())
    AddAnalyseNotificationCB(list, list->GetListSelectNotification(), &VEXKyDlgSelector::SelectorSelectCB);
  AddAnalyseNotificationCB(this, GetRemoveNotification(), &VEXKyDlgSelector::ClearSelectionCB);
}

HRESULT VEXKyDlgSelector::GetFeatureList(VEXListValVEXISpecObject_var& features) const {
  const VEXISpecObject_var feature = GetFeature();
  if (!feature)
    return E_FAIL;
  features.Append(feature);
  return S_OK;
}

HRESULT VEXKyDlgSelector::SetFeatureList(const VEXListValVEXISpecObject_var& features) {
  // The list counts from 1. Of two features the first is shown and the second ignored; an empty
  // list hands over a null feature.
  SetFeature(features.Size() ? features[1] : VEXISpecObject_var(), 1, "");
  return S_OK;
}

HRESULT VEXKyDlgSelector::GetSelectorList(VEXDlgSelectorList*& list) const {
  list = GetEditor();
  return S_OK;
}

HRESULT VEXKyDlgSelector::SendMultiSelectionNotif() {
  auto* state = Event<VEXKyDlgSelectorMultiSelectionNotification>();
  // The notification object is used again for later sends, so its states are written each time.
  // This field has no list dialog, hence 0.
  state->SetSelectorListDialogState(0);
  state->SetClearRemoveRequestStatus(0);
  Tell(state);
  return S_OK;
}

void VEXKyDlgSelector::SelectorSelectCB(VEXCommand* list, VEXNotification* selected, void*) {
  SendMultiSelectionNotif();
  // The list sends the notification on itself, so the father sees the list as the sender and not
  // this field.
  if (list)
    list->SendNotification(GetFather(), selected);
}

void VEXKyDlgSelector::ClearSelectionCB(VEXCommand*, VEXNotification*, void*) {
  SendMultiSelectionNotif();
  Tell(Event<VEXKyDlgSelectorClearEventNotification>());
  // Comes last: owners who subscribe to this one act after the state and the event have been told.
  Tell(GetClearSelectionNotification());
}

void VEXKyDlgSelector::ContextualMenuActivation(VEXCommand* sender, VEXNotification* notification, void* data) {
  // The base class handles the menu first; the father is told afterwards.
  VEXPHKUISelector::ContextualMenuActivation(sender, notification, data);
  SendMultiSelectionNotif();
  auto* activation = Event<VEXKyDlgSelectorCtxMenuActivationEventNotification>();
  activation->SetCtxMenuActivationStatus(VEXKySelectorItems::GetMenuStatus(*this));
  Tell(activation);
}

void VEXKyDlgSelector::ContextualMenuSelection(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelector::ContextualMenuSelection(sender, notification, data);
  Tell(Event<VEXKyDlgSelectorCtxItemSelectionEventNotification>());
}
