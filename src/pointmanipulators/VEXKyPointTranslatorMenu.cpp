/*
 * Keeps the items of the point's contextual menu and builds the menu from them each time it is
 * asked for. Titles, kinds and states lie in parallel arrays, and an item's number in them is what
 * its callback gets back. Items 0 and 1 are made by CreateMenu, and later ones are added behind. A
 * choice is handled here for the editing, drop and delete items, and otherwise told to the owner.
 */
#include "VEXDlgCheckItem.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXKyPointTranslator.h"
#include "VEXMsgCatalog.h"

namespace {

// A kind of 0 is a plain item and other kinds are check items; 10 more puts a separator behind, so
// 10 itself is a plain item with one.
constexpr int editItem = 0, dropItem = 1, separated = 10;
// Item 0 is the editing item, so 0 can never be the number of one that the owner asks for.
constexpr int notAdded = -1, takenOut = 0; // in place of the index of an item that the owner asks for

bool IsCheck(int kind) { return kind != 0 && kind != separated; }

} // namespace

void VEXKyPointTranslator::CreateMenu() {
  // The order matters: in an empty list each call appends, which gives these two the numbers 0 and
  // 1.
  SetText(VEXMsgCatalog::BuildMessage("VEXKyPointTranslatorDialog", "MenuEditTitle"), separated, editItem);
  SetText(VEXMsgCatalog::BuildMessage("VEXKyCurvatureDialog", "ContextualMenuDropAnalysis.Message"), 0, dropItem);
}

int VEXKyPointTranslator::SetText(const VEXUnicodeString& text, int kind, int index) {
  if (index > MostItems)
    return -1;
  // A number beyond the last item appends instead: with 3 items, 7 gives 3. Callers must go by the
  // number returned, which is -1 when the list is full.
  if (index < 0 || index >= _ItemCount) {
    if (_ItemCount == MostItems)
      return -1;
    index = _ItemCount++;
  }
  _ItemTitles[index] = text;
  _ItemKinds[index] = kind;
  _ItemStates[index] = 0;
  return index;
}

void VEXKyPointTranslator::AddSeparator(int index) {
  if (index == -1)
    index = _ItemCount - 1;
  if (index >= 0 && index < MostItems && _ItemKinds[index] < separated)
    _ItemKinds[index] += separated;
}

void VEXKyPointTranslator::SetItemState(int index, int state) {
  if (index < 0 || index >= _ItemCount)
    return;
  int& now = _ItemStates[index];
  if (!IsCheck(_ItemKinds[index]) || state >= 0)
    now = state;
  else if (now >= 0) // it keeps its check mark
    now = now == 1 ? -2 : -1;
}

void VEXKyPointTranslator::CleanItems() {
  for (int i = 1; i < MostItems; ++i) {
    _ItemTitles[i] = VEXUnicodeString();
    _ItemKinds[i] = _ItemStates[i] = 0;
  }
  _ItemCount = 1;
  _DeleteItemIndex = _MoveItemIndex = notAdded;
  // The next item added takes number 1, which was the drop item's; with this at 0 the callback
  // does not mistake it for that.
  _HasDropItem = 0;
}

HRESULT VEXKyPointTranslator::AddOwnItem(const char* key, int& index) {
  // An item that was taken out holds 0 here, so it cannot be added again until CleanItems.
  if (index != notAdded)
    return S_FALSE;
  // Tested before the separator goes in, so that a full list is left as it was.
  if (_ItemCount == MostItems)
    return E_FAIL;
  AddSeparator(-1);
  index = SetText(VEXMsgCatalog::BuildMessage("VEXKyPointTranslatorDialog", key), 0, -1);
  return S_OK;
}

HRESULT VEXKyPointTranslator::SetContextualDeleteMenu() { return AddOwnItem("DeletePointText", _DeleteItemIndex); }
HRESULT VEXKyPointTranslator::SetContextualMoveMenu() { return AddOwnItem("MoveExtrimityPointText", _MoveItemIndex); }

/// One in the middle leaves its number free, so that those behind keep theirs.
HRESULT VEXKyPointTranslator::RemoveContextualItem() {
  if (_MoveItemIndex <= takenOut)
    return E_FAIL;
  const int index = std::exchange(_MoveItemIndex, takenOut);
  _ItemTitles[index] = VEXUnicodeString();
  _ItemKinds[index] = _ItemStates[index] = 0;
  if (index == _ItemCount - 1)
    --_ItemCount;
  return S_OK;
}

void VEXKyPointTranslator::FillMenu(VEXNotification* notification) {
  const auto* context = dynamic_cast<VEXContext*>(notification);
  VEXDlgContextualMenu* menu = context && GetState(HasArrows) ? context->GetContextualMenu() : nullptr;
  if (!menu)
    return;
  // Items from the last opening go first, as the menu is filled again from the arrays.
  for (VEXDialog* item : menu->GetChildren())
    item->RequestDelayedDestruction();
  for (int i = 0; i < _ItemCount; ++i) {
    // An empty title marks a number left free by RemoveContextualItem.
    if (_ItemTitles[i].IsEmpty())
      continue;
    const VEXString name = VEXString("PointTranslatorItem") + VEXString(i);
    VEXDlgMenuItem* item = nullptr;
    VEXNotification* chosen = nullptr;
    if (IsCheck(_ItemKinds[i])) {
      auto* check = new VEXDlgCheckItem(menu, name);
      check->SetState(_ItemStates[i] == 1 || _ItemStates[i] == -2 ? VEXDlgCheck : VEXDlgUncheck, 0);
      chosen = check->GetMenuIModifyNotification();
      item = check;
    } else {
      auto* push = new VEXDlgPushItem(menu, name);
      chosen = push->GetMenuIActivateNotification();
      item = push;
    }
    item->SetTitle(_ItemTitles[i]);
    item->SetSensitivity(_ItemStates[i] < 0 ? VEXDlgDisable : VEXDlgEnable);
    item->SetFather(this);
    AddAnalyseNotificationCB(item, chosen, &VEXKyPointTranslator::CallBackContextualMenu, VEXDataOfInt(i));
    if (_ItemKinds[i] >= separated)
      new VEXDlgSeparatorItem(menu, name);
  }
}

void VEXKyPointTranslator::CallBackContextualMenu(VEXCommand* sender, VEXNotification*, void* data) {
  // Set before anything is told, as TellItem uses it to find the state of the item chosen.
  _ItemSelected = VEXIntOfData(data);
  if (_ItemSelected == editItem)
    return CreateDialogParameters(0);
  if (_ItemSelected == dropItem && _HasDropItem)
    return DropPoint();
  if (_ItemSelected == _DeleteItemIndex)
    return Tell(_NOTIF_Destruction);
  TellItem(sender);
}

void VEXKyPointTranslator::TellItem(VEXCommand* item) {
  // The new check mark is stored before the owner is told, so that the next menu shows it.
  if (const auto* check = dynamic_cast<VEXDlgCheckItem*>(item))
    _ItemStates[_ItemSelected] = check->GetState() == VEXDlgCheck;
  Tell(_NOTIF_contextual);
}
