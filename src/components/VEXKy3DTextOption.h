#pragma once

#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyBaseComponent.h"
#include "VEXKyNotifications.h"
#include "VEXKyShownHandle.h"

class VEXIKyRefresh;
using VEXIKyRefresh_var = VEXVar<VEXIKyRefresh>;

/// A text at a point of the edited part that shows one of its items. A click goes on to the next, with Shift to the one
/// before, and the contextual menu offers them all; the father is told. Items count from 0.
class VEXKy3DTextOption : public VEXClass<VEXKy3DTextOption, VEXKyBaseComponent> {
public:
  /// The contextual menu holds an item for each text, to choose it or, as a check item, to switch it on and off.
  VEXKy3DTextOption(VEXCommand* father, const VEXMathPoint& position, int count, const VEXUnicodeString* texts,
                    unsigned char refresh, unsigned char reactToActivation, unsigned char withLeader, VEXAnchorPoint,
                    int contextMenu, unsigned char checkItems);
  ~VEXKy3DTextOption() override;
  HRESULT CleanDependencies();

  // "refresh": the view shows it at once
  void SetTextItems(int count, const VEXUnicodeString* texts, unsigned char refresh);
  void SetShortText(int count, const VEXUnicodeString* texts, unsigned char refresh); // shown in place of the items
  void SetBackground(int count, const int* values, unsigned char refresh);
  void SetItemSelected(int index, unsigned char refresh); // the nearest that there is
  int GetItemSelected() const { return _currentItem; }
  void SetItemState(int index, int state); // 0: greyed in the menu
  void SetMinMaxIndex(int min, int max);   // of what people may choose; -1: no limit
  /// Of a menu of check items: 1 without the orders of breaks, 2 in three groups.
  void SetBreakOptions(int mode, VEXRawCollint& checkedItems);
  void SetLinkOrderStatus(unsigned char linked) { _linkOrderStatus = linked; }
  unsigned char GetLinkOrderStatus() const { return _linkOrderStatus; }
  void SetNoSeperatorInContextualMenu() { _hasSeparators = false; }

  void SetPosition(const VEXMathPoint&, unsigned char refresh);
  void SetShiftDirection(VEXMathDirection&, int shift); // in the part; millimetres of the screen
  void SetSpecificDirection(VEXMathDirection& direction, int shift) { SetShiftDirection(direction, shift); }
  void SetColor(unsigned);
  void SetVisibility(int visible, unsigned char refresh);
  int GetVisibility() const { return _isVisible; }

  unsigned char IsCTRLKeyPressed() const { return _isControlOn; } // at the last click; not for a choice in the menu
  unsigned char IsSHIFTKeyPressed() const { return _isShiftOn; }
  VEXNotification* GetItemSelectedNotification() const { return _selected; }
  VEXNotification* GetItemModifiedNotification() const { return _modified; }
  VEXNotification* GetItemPreactivatedNotification() const { return _preactivated; }
  VEXNotification* GetContextMenuNotification() const { return _context; } // null without check items

  HRESULT Enable(VEXCommand*, VEXNotification*) override;
  HRESULT Disable(VEXCommand*, VEXNotification*) override;
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char force) override;
  HRESULT SetShowMode(unsigned char mode) override;
  void ManageDashboard(unsigned char now) override;
  VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification*) override;
  void InitializeAcquisition() override;
  virtual HRESULT SetRefreshMethod(const VEXISpecObject_var&, VEXIKyRefresh_var&) { return E_NOTIMPL; }

private:
  struct Item {
    VEXUnicodeString text;
    int state = 1;
  };
  int GetCount() const { return static_cast<int>(_items.size()); }
  VEXUnicodeString GetShownText() const;
  void PutText();
  void BuildHandle();
  void Show(bool visible);
  bool IsShownAsAWhole() const;
  void FillWithPushItems(VEXDlgContextualMenu*);
  void FillWithCheckItems(VEXDlgContextualMenu*);

  void Activation(VEXCommand*, VEXNotification*, void*);
  void ContextualMenu(VEXCommand*, VEXNotification*, void*);
  void CallbackPreactivate(VEXCommand*, VEXNotification*, void*);
  void CallbackEndPreactivate(VEXCommand*, VEXNotification*, void*);
  void CallbackEdit(VEXCommand*, VEXNotification*, void*);
  void ActionContextualMenu(VEXCommand*, VEXNotification*, void* item);
  void ActionCheckBtnContextualMenu(VEXCommand*, VEXNotification*, void* item);

  static int _Counter;
  const VEXAnchorPoint _anchor;
  const bool _reactsToActivation, _hasContextMenu, _hasCheckItems;
  const unsigned char _withLeader;

  std::vector<Item> _items;
  std::vector<VEXUnicodeString> _shortTexts;
  std::vector<int> _backgrounds; // none: opaque
  int _currentItem = 0, _minIndex = 0, _maxIndex = 0;
  bool _hasSeparators = true;
  int _breakMode = 0;
  VEXRawCollint _checkedItems;
  unsigned char _linkOrderStatus = 0;

  VEXMathPoint _position;
  VEXMathDirection _shiftDirection{1, 0, 0};
  int _shift = 0;
  unsigned _color = 0;
  bool _isVisible = true;
  VEXVar<VEX3DBagRep> _bag;
  VEXVar<VEXKy3DAnnotationTextRep> _text;
  VEXKyShownHandle _handle;

  bool _isControlOn = false, _isShiftOn = false;
  bool _isAccepted = false;
  const VEXNotification_var _selected = VEXNotification_var::Take(new VEXKy3DTextOptionSelected),
                            _modified = VEXNotification_var::Take(new VEXKy3DTextOptionModified),
                            _preactivated = VEXNotification_var::Take(new VEXKy3DTextOptionPreactivated);
  VEXVar<VEXKy3DTextOptionContext> _context;
};
