/*
 * Shows one feature in an editor line and keeps it for the command. Changes by program, emptying
 * and a plane chosen from the menu all come to SetFeature, which stores the feature and then
 * writes its text.
 */
#include "VEXPHKUISelector.h"

#include "VEXPartPlane.h"
#include "VEXSpecObject.h"

VEXPHKUISelector::VEXPHKUISelector(VEXDialog* parent, const VEXString& name, std::uint64_t style1, std::uint64_t,
                                   VEXPHKUISelectorStyle, const VEXGuiContextualMenuData& menu,
                                   VEXPHKUISelectionViewStyle, unsigned char, int)
    : VEXClass(parent, name, style1, menu), _editor(new VEXDlgSelectorList(this, "Editor")) {
  Show("");
}

void VEXPHKUISelector::Show(const VEXUnicodeString& text) {
  _editor->SetLine(text.IsEmpty() ? VEXUnicodeString("No selection") : text, 0, VEXDlgLines::Replace); // stays selected
}

VEXUnicodeString VEXPHKUISelector::NameOf(const VEXISpecObject_var& feature) {
  // An object that is no VEXSpecObject has no alias to show, so its type stands in. The feature
  // itself must not be null.
  const auto* known = dynamic_cast<VEXSpecObject*>(static_cast<VEXISpecObject*>(feature));
  const VEXUnicodeString name = known ? known->GetAlias() : VEXUnicodeString();
  return name.IsEmpty() ? feature->GetType() : name;
}

void VEXPHKUISelector::SetFeature(const VEXISpecObject_var& feature, unsigned char, const VEXUnicodeString& text) {
  _feature = feature;
  // Null wins over a given text: the field then shows that nothing is selected.
  Show(feature && text.IsEmpty() ? NameOf(feature) : feature ? text : VEXUnicodeString());
}

void VEXPHKUISelector::ContextualMenuSelection(VEXCommand* item, VEXNotification* notification, void* data) {
  const VEXPartPlane* plane = item ? VEXPartPlane::Find(item->GetName().ConvertToChar()) : nullptr;
  if (const VEXISpecObject_var feature = plane ? plane->GetFeature() : VEXISpecObject_var(); feature)
    TakeFeature(feature, plane->title);
  VEXGuiCommandStackFrame::ContextualMenuSelection(item, notification, data);
}
