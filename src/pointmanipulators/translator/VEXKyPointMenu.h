#pragma once

#include <functional>

#include "VEXDlgMenuItem.h"
#include "VEXUnicodeString.h"

class VEXDlgContextualMenu;

/// The contextual menu of a translated point: it edits, drops a point, and offers what the owner adds. Items keep their
/// numbers. Kind 0: push item, 1: check item. State 0: enabled, 1: and checked, -1: disabled, -2: and checked.
class VEXKyPointMenu {
public:
  enum Choice { Edits, Drops, Deletes, IsOwners };

  VEXKyPointMenu();
  int SetText(const VEXUnicodeString&, int kind, int index); // -1: at the end. Answers the index, -1 when full
  void AddSeparator(int index);                              // behind it; -1: behind the last one
  void SetItemState(int index, int state);
  int* GetStates() { return _states; }
  void CleanItems(); // all but the first
  void OfferDrop(bool offered);
  HRESULT AddDelete() { return AddOwn("DeletePointText", _delete); } // S_FALSE: it is there
  HRESULT AddMove() { return AddOwn("MoveExtrimityPointText", _move); }
  HRESULT RemoveMove();

  using Listen = std::function<void(VEXDlgMenuItem*, VEXNotification* chosen, int index)>;
  void Fill(VEXDlgContextualMenu*, const Listen&) const;
  Choice Choose(int index);
  void Mark(VEXCommand* item); // as the chosen one now is checked
  int GetSelected() const { return _selected; }

private:
  static constexpr int most = 10;
  HRESULT AddOwn(const char* key, int& index);

  VEXUnicodeString _titles[most];
  int _kinds[most] = {}, _states[most] = {};
  int _count = 0, _selected = 0, _delete = -1, _move = -1;
  bool _hasDrop = true;
};
