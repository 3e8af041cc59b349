#include "VEXPHKUISelectorList.h"

#include "VEXPHKUISelectorMulti.h"

VEXPHKUISelectorList::VEXPHKUISelectorList(VEXPHKUISelectorMulti& field)
    : VEXClass(&field, "SelectorList", VEXDlgDiaClose), _menu(VEXGuiContextualMenuData::None()),
      _list(new VEXDlgSelectorList(this, "List")) {
  _list->SetVisibleTextHeight(10);
  const auto button = [this](const char* name, const char* title) {
    auto* made = new VEXDlgPushButton(this, name);
    made->SetTitle(title);
    return made;
  };
  VEXDlgPushButton *remove = button("Remove", "Remove"), *replace = button("Replace", "Replace");
  field.Listen(remove, remove->GetPushBActivateNotification(), &VEXPHKUISelectorMulti::RemoveElementFromList);
  field.Listen(replace, replace->GetPushBActivateNotification(), &VEXPHKUISelectorMulti::ReplaceElementFromList);
  for (VEXNotification* closed : {GetDiaCLOSENotification(), GetWindCloseNotification()})
    field.Listen(this, closed, &VEXPHKUISelectorMulti::ClosePanelFeatureList);
}

void VEXPHKUISelectorList::SetFeatures(const VEXListValVEXISpecObject_var& features) {
  _features = features;
  _list->ClearLine();
  Refresh();
}

/// Alone, as many may come one after the other.
void VEXPHKUISelectorList::AddFeature(const VEXISpecObject_var& feature) {
  // The selection goes even when the feature is there already, so the field's GetFeature no longer
  // goes by an old one.
  _list->ClearSelect();
  if (_features.Locate(feature))
    return;
  _features.Append(feature);
  _list->SetLine(VEXPHKUISelector::NameOf(feature), -1, VEXDlgLines::Insert);
}

void VEXPHKUISelectorList::Refresh() {
  for (int line = _list->GetLineCount() - 1; line >= _features.Size(); --line)
    _list->RemoveLine(line);
  for (int i = 1; i <= _features.Size(); ++i)
    _list->SetLine(VEXPHKUISelector::NameOf(_features[i]), i - 1, VEXDlgLines::Replace);
}

void VEXPHKUISelectorList::SetContextualMenu(const VEXGuiContextualMenuData& data) {
  _menu = data;
  // The control gets one menu; later calls only change the data with which the field fills it.
  if (!_list->GetContextualMenu())
    _list->SetContextualMenu(new VEXDlgContextualMenu(_list, "ContextualMenu"));
}
