/*
 * Lets a field hold several features, with the list in the panel as their one store. Changes by
 * program, from the menu or by the Remove button go to that list, and ShowHeld then writes the
 * name or the number into the field. GetFeatures gives a copy, so a method that takes features out
 * changes the copy and puts it back with Hold. The button opens or closes the panel, depending on
 * whether it is shown.
 */
#include "VEXPHKUISelectorMulti.h"

namespace {
constexpr int MenuOfList = 2;
} // namespace

VEXPHKUISelectorMulti::VEXPHKUISelectorMulti(VEXDialog* parent, const VEXString& name, std::uint64_t style1,
                                             std::uint64_t style2, VEXPHKUISelectorStyle style,
                                             const VEXGuiContextualMenuData& menu, VEXPHKUISelectionViewStyle view,
                                             unsigned char, int, unsigned char, unsigned char)
    : VEXClass(parent, name, style1, style2, style, menu, view, 0, 0), _button(new VEXDlgPushButton(this, "Bag")),
      _list(new VEXPHKUISelectorList(*this)) {
  SetDefaultOrientation(Horizontal);
  AddAnalyseNotificationCB(_button, _button->GetPushBActivateNotification(), &VEXPHKUISelectorMulti::ButtonPushed);
}

VEXListValVEXISpecObject_var VEXPHKUISelectorMulti::GetFeatures() const {
  VEXListValVEXISpecObject_var features;
  _list->GetFeatures(features);
  return features;
}

void VEXPHKUISelectorMulti::Hold(const VEXListValVEXISpecObject_var& features) {
  _list->SetFeatures(features);
  ShowHeld();
}

void VEXPHKUISelectorMulti::ShowHeld() {
  const VEXListValVEXISpecObject_var& features = _list->GetFeatures();
  // Only a single feature is named: three show as "3 elements", and none shows as nothing
  // selected.
  if (features.Size() > 1)
    Show((std::to_string(features.Size()) + " elements").c_str());
  else
    Show(features.Size() ? NameOf(features[1]) : VEXUnicodeString());
}

VEXISpecObject_var VEXPHKUISelectorMulti::GetFeature() const {
  const VEXListValVEXISpecObject_var features = GetFeatures();
  const std::vector<int> selected = _list->GetSelectedPositions();
  if (!selected.empty())
    return features[selected.front() + 1];
  return features.Size() == 1 ? features[1] : VEXISpecObject_var();
}

void VEXPHKUISelectorMulti::SetFeature(const VEXISpecObject_var& feature, unsigned char, const VEXUnicodeString&) {
  if (!feature)
    return RemoveAllFeatures();
  _list->AddFeature(feature);
  ShowHeld();
}

void VEXPHKUISelectorMulti::RemoveFeature(const VEXISpecObject_var& feature) {
  VEXListValVEXISpecObject_var features = GetFeatures();
  features.RemoveValue(feature);
  Hold(features);
}

HRESULT VEXPHKUISelectorMulti::SetBagButtonSensitivity(unsigned long state) {
  if (state != VEXDlgEnable && state != VEXDlgDisable)
    return E_INVALIDARG;
  _button->SetSensitivity(state);
  return S_OK;
}

void VEXPHKUISelectorMulti::ButtonPushed(VEXCommand* button, VEXNotification* pushed, void* data) {
  if (_list->GetVisibility() == VEXDlgShow)
    ClosePanelFeatureList(button, pushed, data);
  else
    OpenPanelFeatureList(button, pushed, data);
}

void VEXPHKUISelectorMulti::OpenPanelFeatureList(VEXCommand*, VEXNotification*, void*) {
  _list->SetVisibility(VEXDlgShow);
}

void VEXPHKUISelectorMulti::ClosePanelFeatureList(VEXCommand*, VEXNotification*, void*) {
  _list->SetVisibility(VEXDlgHide);
}

void VEXPHKUISelectorMulti::RemoveElementFromList(VEXCommand*, VEXNotification*, void*) {
  VEXListValVEXISpecObject_var features = GetFeatures();
  const std::vector<int> selected = _list->GetSelectedPositions();
  // From the last to the first, as each removal moves those behind it: with positions 1 and 3
  // selected, 4 goes before 2. This relies on the positions coming in ascending order.
  for (auto position = selected.rbegin(); position != selected.rend(); ++position)
    features.RemovePosition(*position + 1);
  Hold(features);
}

void VEXPHKUISelectorMulti::ContextualMenuActivation(VEXCommand* sender, VEXNotification* notification, void* data) {
  if (VEXIntOfData(data) != MenuOfList)
    return VEXPHKUISelector::ContextualMenuActivation(sender, notification, data);
  // The panel's SetContextualMenu gives the control its menu; before that there may be none to
  // fill.
  if (VEXDlgContextualMenu* menu = _list->GetControl()->GetContextualMenu())
    Fill(menu, _list->GetMenuData());
}
