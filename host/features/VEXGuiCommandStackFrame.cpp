/*
 * Fills a field's contextual menu whenever it opens and passes on what is chosen. UserContext pops
 * the menu up, and ContextualMenuActivation then builds the items from the data, followed by those
 * of the application. Each item carries its notification as callback data, which
 * ContextualMenuSelection gets back and sends to the father, or to the field itself for the item
 * that removes.
 */
#include "VEXGuiCommandStackFrame.h"

#include <algorithm>
#include <map>

#include "VEXDlgPushItem.h"
#include "VEXFillDictionary.h"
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
  // A fixed title wins over that of a part plane, and the name itself is the last resort. In that
  // case the result points into the name and is valid only as long as the name is.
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
  // Null is refused here, though an item from the data may well carry none.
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

VEXDialog* VEXGuiCommandStackFrame::AddItem(VEXDlgContextualMenu* menu, const VEXString& name,
                                            const VEXUnicodeString& title, VEXNotification* notification) {
  auto* item = new VEXDlgPushItem(menu, name);
  item->SetTitle(title);
  // The notification travels as the callback's data, so one handler serves all items.
  AddAnalyseNotificationCB(item, item->GetMenuIActivateNotification(),
                           &VEXGuiCommandStackFrame::ContextualMenuSelection, notification);
  return item;
}

bool VEXGuiCommandStackFrame::AddItemOfClass(VEXDlgContextualMenu* menu, const std::string& className) {
  if (className.empty())
    return false;
  const VEXIPHKCtxItem_var item(VEXBaseUnknown_var::Take(VEXCreateExternalObject(nullptr, className.c_str())));
  if (!item)
    return false;
  // Keeps the item until the next filling, so that it still exists when it is chosen.
  _itemsOfClasses.push_back(item);
  VEXBaseUnknown* context = menu;
  context->AddRef(); // which the item takes over
  item->SetContextObject(context);
  VEXString name;
  VEXUnicodeString title;
  VEXNotification* notification = nullptr;
  unsigned char available = 0, active = 0;
  item->GetItemId(name);
  item->GetTitle(title);
  item->GetNotification(notification);
  item->IsAvailable(available, {});
  item->IsActive(active);
  // An unavailable item is left out, an inactive one is shown but disabled. Either way the answer
  // is true, or Fill would add a plain item in its place.
  if (available)
    AddItem(menu, name, title, notification)->SetSensitivity(active ? VEXDlgEnable : VEXDlgDisable);
  return true;
}

void VEXGuiCommandStackFrame::Fill(VEXDlgContextualMenu* menu, const VEXGuiContextualMenuData& data) {
  for (VEXDialog* former : menu->GetChildren())
    former->RequestDelayedDestruction();
  _itemsOfClasses.clear();
  for (const VEXGuiContextualMenuData::Item& item : data.GetItems()) {
    // The id is first tried as a class. Failing that, the menu name is used, or the id if there is
    // none: VEXPHKPlaneMenu without a title reads "Create plane".
    if (AddItemOfClass(menu, item.id))
      continue;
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
  // The removing item is known by the identity of its notification. The field is emptied before
  // the notification goes out, so whoever receives it finds the selection already removed.
  const bool removes = notification && notification == GetRemoveNotification();
  if (removes)
    RemoveSelection();
  SendNotification(removes ? this : GetFather(), notification);
}

VEXDlgContextualMenu* VEXGuiCommandStackFrame::UserContext() {
  VEXDlgContextualMenu* menu = GetContextualMenu();
  // The filling is handed over as a callback, so it happens as part of opening. Null is returned
  // when the menu is ending or the act is not carried out.
  const auto open = [&] { menu->PopUp([this] { ContextualMenuActivation(this, nullptr, nullptr); }); };
  return menu && UserAct(open) ? VEXDlgContextualMenu::GetOpened() : nullptr;
}
