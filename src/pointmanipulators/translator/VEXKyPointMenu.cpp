#include "VEXKyPointMenu.h"

#include <utility>

#include "VEXDlgCheckItem.h"
#include "VEXDlgContextualMenu.h"
#include "VEXDlgPushItem.h"
#include "VEXDlgSeparatorItem.h"
#include "VEXMsgCatalog.h"

namespace {

constexpr int editItem = 0, dropItem = 1, separated = 10;
constexpr int notAdded = -1, takenOut = 0; // in place of the index of an item that the owner asks for

bool IsCheck(int kind) { return kind != 0 && kind != separated; }

} // namespace

VEXKyPointMenu::VEXKyPointMenu() {
  SetText(VEXMsgCatalog::BuildMessage("VEXKyPointTranslatorDialog", "MenuEditTitle"), separated, editItem);
  SetText(VEXMsgCatalog::BuildMessage("VEXKyCurvatureDialog", "ContextualMenuDropAnalysis.Message"), 0, dropItem);
}

// The items

int VEXKyPointMenu::SetText(const VEXUnicodeString& text, int kind, int index) {
  if (index > most)
    return -1;
  if (index < 0 || index >= _count) {
    if (_count == most)
      return -1;
    index = _count++;
  }
  _titles[index] = text;
  _kinds[index] = kind;
  _states[index] = 0;
  return index;
}

void VEXKyPointMenu::AddSeparator(int index) {
  if (index == -1)
    index = _count - 1;
  if (index >= 0 && index < most && _kinds[index] < separated)
    _kinds[index] += separated;
}

void VEXKyPointMenu::SetItemState(int index, int state) {
  if (index < 0 || index >= _count)
    return;
  int& now = _states[index];
  if (!IsCheck(_kinds[index]) || state >= 0)
    now = state;
  else if (now >= 0) // it keeps its check mark
    now = now == 1 ? -2 : -1;
}

void VEXKyPointMenu::OfferDrop(bool offered) {
  if (_hasDrop)
    SetItemState(dropItem, offered ? 0 : -1);
}

void VEXKyPointMenu::CleanItems() {
  for (int i = 1; i < most; ++i) {
    _titles[i] = VEXUnicodeString();
    _kinds[i] = _states[i] = 0;
  }
  _count = 1;
  _delete = _move = notAdded;
  _hasDrop = false;
}

HRESULT VEXKyPointMenu::AddOwn(const char* key, int& index) {
  if (index != notAdded)
    return S_FALSE;
  if (_count == most)
    return E_FAIL;
  AddSeparator(-1);
  index = SetText(VEXMsgCatalog::BuildMessage("VEXKyPointTranslatorDialog", key), 0, -1);
  return S_OK;
}

/// An item in the middle leaves its number free, so that those behind keep theirs.
HRESULT VEXKyPointMenu::RemoveMove() {
  if (_move <= takenOut)
    return E_FAIL;
  const int index = std::exchange(_move, takenOut);
  _titles[index] = VEXUnicodeString();
  _kinds[index] = _states[index] = 0;
  if (index == _count - 1)
    --_count;
  return S_OK;
}

// Shown and chosen from

void VEXKyPointMenu::Fill(VEXDlgContextualMenu* menu, const Listen& listen) const {
  for (VEXDialog* item : menu->GetChildren())
    item->RequestDelayedDestruction();
  for (int i = 0; i < _count; ++i) {
    if (_titles[i].IsEmpty())
      continue;
    const VEXString name = VEXString("PointTranslatorItem") + VEXString(i);
    VEXDlgMenuItem* item = nullptr;
    VEXNotification* chosen = nullptr;
    if (IsCheck(_kinds[i])) {
      auto* check = new VEXDlgCheckItem(menu, name);
      check->SetState(_states[i] == 1 || _states[i] == -2 ? VEXDlgCheck : VEXDlgUncheck, 0);
      chosen = check->GetMenuIModifyNotification();
      item = check;
    } else {
      auto* push = new VEXDlgPushItem(menu, name);
      chosen = push->GetMenuIActivateNotification();
      item = push;
    }
    item->SetTitle(_titles[i]);
    item->SetSensitivity(_states[i] < 0 ? VEXDlgDisable : VEXDlgEnable);
    listen(item, chosen, i);
    if (_kinds[i] >= separated)
      new VEXDlgSeparatorItem(menu, name);
  }
}

VEXKyPointMenu::Choice VEXKyPointMenu::Choose(int index) {
  _selected = index;
  return index == editItem ? Edits : index == dropItem && _hasDrop ? Drops : index == _delete ? Deletes : IsOwners;
}

void VEXKyPointMenu::Mark(VEXCommand* item) {
  if (const auto* check = dynamic_cast<VEXDlgCheckItem*>(item))
    _states[_selected] = check->GetState() == VEXDlgCheck;
}
