/*
 * Sets up a selector field whose contextual menu offers planes and an item of its own, and turns
 * what happens in that menu into notifications for the father. When the menu opens, the base class
 * builds it first and the automatic item is added after that. The field does not search for a
 * plane itself: the automatic item merely asks the father to.
 */
#include "VEXKyEditor.h"

#include "VEXDlgPushItem.h"
#include "VEXKyCPText.h"
#include "VEXKyControlPointNotifications.h"
#include "VEXKySelectorItems.h"

namespace {

constexpr std::uint64_t style = 0xC0001;
constexpr int editorListWidth = 7; // in characters
constexpr int onAllSides = 2 | 4 | 8 | 16;

VEXGuiContextualMenuData GetPlaneMenu() {
  VEXGuiContextualMenuData data = VEXGuiContextualMenuData::None();
  for (const char* menu : {"VEXPHKPlaneMenu", "VEXPHKRefXYPlaneMenu", "VEXPHKRefYZPlaneMenu", "VEXPHKRefZXPlaneMenu",
                           "VEXPHKRefLocalXYPlaneMenu", "VEXPHKRefLocalYZPlaneMenu", "VEXPHKRefLocalZXPlaneMenu",
                           "VEXPHKRefPlaneBrowserMenu"})
    data = data | VEXGuiContextualMenuData("VEXPHKWireframeCategory", menu, "", "", "");
  return data;
}

} // namespace

VEXKyEditor::VEXKyEditor(VEXDialog* parent, const VEXString& name) : VEXClass(parent, name, style, GetPlaneMenu()) {
  VEXDlgSelectorList* list = GetEditor();
  // Without a list there is nothing to lay out, and the field stays as the base class made it.
  if (!list)
    return;
  list->SetVisibleTextWidth(editorListWidth);
  list->SetGridConstraints(0, 0, 1, 1, onAllSides);
  SetGridRowResizable(0);
  SetGridColumnResizable(0);
}

void VEXKyEditor::ContextualMenuActivation(VEXCommand* sender, VEXNotification* notification, void* data) {
  VEXPHKUISelector::ContextualMenuActivation(sender, notification, data); // fills the menu anew
  const unsigned char isUsable = VEXKySelectorItems::GetMenuStatus(*this);
  if (isUsable) {
    // Made at each opening, and after the base call, because an item added before it would be lost
    // when the menu is filled.
    auto* automatic = new VEXDlgPushItem(GetContextualMenu(), "AutomaticItem");
    automatic->SetTitle(
        VEXKyCPText("CPTabContainer.CPAdvTabPage.SymmetryFrame.SymmetryEditor.Automatic.Title", "automatic"));
    AddAnalyseNotificationCB(automatic, automatic->GetMenuIActivateNotification(), &VEXKyEditor::AutomaticCB);
  }
  // Sent for an unusable menu too, so the father learns the status either way.
  auto* activation = Event<VEXKyDlgSelectorCtxMenuActivationEventNotification>();
  activation->SetCtxMenuActivationStatus(isUsable);
  SendNotification(GetFather(), activation);
}

void VEXKyEditor::ContextualMenuSelection(VEXCommand* sender, VEXNotification* notification, void* data) {
  // The base class handles the choice first, so the father is told afterwards.
  VEXPHKUISelector::ContextualMenuSelection(sender, notification, data);
  SendNotification(GetFather(), Event<VEXKyDlgSelectorCtxItemSelectionEventNotification>());
}

void VEXKyEditor::AutomaticCB(VEXCommand*, VEXNotification*, void*) {
  SendNotification(GetFather(), Event<VEXKyCPAutoSymmetryNotification>());
}
