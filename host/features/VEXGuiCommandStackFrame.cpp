#include "VEXGuiCommandStackFrame.h"

#include <algorithm>
#include <map>

#include "VEXDlgPushItem.h"
#include "VEXPartPlane.h"

namespace {
constexpr const char* RemoveMenu = "VEXPHKRemoveMenu";

/// What people read of an item that brings no text.
const char* GetUsualTitle(const std::string& name) {
  static const std::map<std::string, const char*, std::less<>> titles = {
      {RemoveMenu, "Remove"},
      {"VEXPHKPlaneMenu", "Create plane"},
      {"VEXPHKRefLocalXYPlaneMenu", "Local XY plane"},
      {"VEXPHKRefLocalYZPlaneMenu", "Local YZ plane"},
      {"VEXPHKRefLocalZXPlaneMenu", "Local ZX plane"},
      {"VEXPHKRefPlaneBrowserMenu", "Other planes"}};
  const auto title = titles.find(name);
  const VEXPartPlane* plane = VEXPartPlane::Find(name);
  return title != titles.end() ? title->second : plane ? plane->title : name.c_str();
}
} // namespace

VEXGuiCommandStackFrame::VEXGuiCommandStackFrame(VEXDialog* parent, const VEXString& name, std::uint64_t style,
                                                 const VEXGuiContextualMenuData& data)
    : VEXClass(parent, name, style), _data(data), _menu(new VEXDlgContextualMenu(this, "ContextualMenu")) {}

HRESULT VEXGuiCommandStackFrame::AddExternalApplicationContextualItem(const VEXUnicodeString& title,
                                                                      const VEXString& name,
                                                                      VEXNotification* notification) {
  if (!notification)
    return E_FAIL;
  _applicationItems.push_back({title, name, notification});
  return S_OK;
}

HRESULT VEXGuiCommandStackFrame::RemoveExternalApplicationContextualItem(const VEXUnicodeString& title) {
  const auto item = std::find_if(_applicationItems.begin(), _applicationItems.end(),
                                 [&title](const ApplicationItem& one) { return one.title == title; });
  if (item == _applicationItems.end())
    return E_FAIL;
  _applicationItems.erase(item);
  return S_OK;
}

void VEXGuiCommandStackFrame::AddItem(VEXDlgContextualMenu* menu, const VEXString& name, const VEXUnicodeString& title,
                                      VEXNotification* notification) {
  auto* item = new VEXDlgPushItem(menu, name);
  item->SetTitle(title);
  AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(),
                           &VEXGuiCommandStackFrame::ContextualMenuSelection, notification);
}

void VEXGuiCommandStackFrame::Fill(VEXDlgContextualMenu* menu, const VEXGuiContextualMenuData& data) {
  for (VEXDialog* former : menu->GetChildren())
    former->RequestDelayedDestruction();
  for (const VEXGuiContextualMenuData::Item& item : data.GetItems()) {
    const bool removes = item.menu == RemoveMenu;
    const std::string& name = item.menu.empty() ? item.id : item.menu;
    if (!name.empty())
      AddItem(menu, name.c_str(), item.title.IsEmpty() ? GetUsualTitle(name) : item.title,
              removes ? GetRemoveNotification() : nullptr);
  }
}

void VEXGuiCommandStackFrame::ContextualMenuActivation(VEXCommand*, VEXNotification*, void*) {
  VEXDlgContextualMenu* menu = GetContextualMenu();
  if (!menu)
    return;
  Fill(menu, _data);
  for (const ApplicationItem& item : _applicationItems)
    AddItem(menu, item.name, item.title, item.notification);
}

void VEXGuiCommandStackFrame::ContextualMenuSelection(VEXCommand*, VEXNotification*, void* data) {
  auto* notification = static_cast<VEXNotification*>(data);
  const bool removes = notification && notification == GetRemoveNotification();
  if (removes)
    RemoveSelection();
  SendNotification(removes ? this : GetFather(), notification);
}

VEXDlgContextualMenu* VEXGuiCommandStackFrame::UserContext() {
  VEXDlgContextualMenu* menu = GetContextualMenu();
  const auto open = [&] { menu->PopUp([this] { ContextualMenuActivation(this, nullptr, nullptr); }); };
  return menu && UserAct(open) ? VEXDlgContextualMenu::GetOpened() : nullptr;
}
