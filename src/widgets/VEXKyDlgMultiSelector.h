#pragma once

#include "VEXGuiCommandStackNotification.h"
#include "VEXKyContextualMenuData.h"
#include "VEXKySelectorItems.h"
#include "VEXPHKUISelectorMulti.h"

/// A field for several features, with a panel that lists them. From its menu people can make an isoparametric or a 3D
/// curve, or edit the one selected. Its father hears of each event by a notification of its own.
class VEXKyDlgMultiSelector : public VEXClass<VEXKyDlgMultiSelector, VEXPHKUISelectorMulti, VEXBaseUnknown> {
public:
  VEXKyDlgMultiSelector(VEXDialog* parent, const VEXString& name, VEXGuiContextualMenuData menu, std::uint64_t style);

  // Features
  HRESULT GetFeatureList(VEXListValVEXISpecObject_var& features) const;
  HRESULT SetFeatureList(const VEXListValVEXISpecObject_var& features); // in this order
  HRESULT GetSelectorList(VEXDlgSelectorList*& list) const;

  // The panel
  HRESULT GetSelectorListBagOpenState(unsigned char& open) const;
  HRESULT SetBagButtonSensitivity(unsigned long sensitivity, unsigned char closeThroughSelector);
  HRESULT CloseSelectorListDialog(); // silently
  HRESULT SetSelectorListDialogTitle(const VEXUnicodeString& title);

  // The menu
  HRESULT AddApplicationContextualItem(VEXUnicodeString& title, VEXString& name, VEXNotification* notification) {
    return _items.Add(title, name, notification);
  }
  HRESULT RemoveApplicationContextualItem(VEXUnicodeString& title) { return _items.Remove(title); }
  void AddDisplaySetContextualItem(VEXUnicodeString& title, unsigned long& state, VEXNotification* notification);
  HRESULT RemoveDisplaySetContextualItem();
  HRESULT SetMenu(VEXKyContextualMenuData mask); // items that it offers: 1 isoparametric curve, 2 3D curve
  void AddQMSContextualItems();
  void AddParticularContextualsItems();
  HRESULT GetFeatTypeAndName(int item, VEXUnicodeString& name, VEXUnicodeString& type, VEXString& icon,
                             VEXKyContextualMenuData& data);
  /// What was chosen last in the menu; given once.
  void GetContextualFeatTypeAndName(VEXUnicodeString& stackItem, VEXUnicodeString& startUp);
  void ContextualCallBack(VEXCommand*, VEXNotification*, void* item);
  void ContextualCallBackEdit(VEXCommand*, VEXNotification*, void*);

  // To subscribe to
  VEXNotification* GetClearSelectionNotification() { return Event<VEXKyDlgSelectorClearSelectionNotification>(); }
  VEXNotification* GetOpenSelectorListDialogNotification() {
    return Event<VEXKyDlgSelectorOpenListDialogNotification>();
  }
  VEXNotification* GetCloseSelectorListDialogNotification() {
    return Event<VEXKyDlgSelectorCloseListDialogNotification>();
  }
  VEXNotification* GetRemoveElementFromListNotification() {
    return Event<VEXKyDlgSelectorRemoveElemFromListNotification>();
  }
  VEXNotification* GetReplaceElementFromListNotification() {
    return Event<VEXKyDlgSelectorReplaceElemFromListNotification>();
  }

  void ContextualMenuActivation(VEXCommand*, VEXNotification*, void*) override;
  void ContextualMenuSelection(VEXCommand*, VEXNotification*, void*) override;
  void OpenPanelFeatureList(VEXCommand*, VEXNotification*, void*) override;
  void ClosePanelFeatureList(VEXCommand*, VEXNotification*, void*) override;
  void RemoveElementFromList(VEXCommand*, VEXNotification*, void*) override;
  void ReplaceElementFromList(VEXCommand*, VEXNotification*, void*) override;

private:
  void SelectorSelectCB(VEXCommand*, VEXNotification*, void*);
  void ClearSelectionCB(VEXCommand*, VEXNotification*, void*);
  HRESULT SendMultiSelectionNotif();
  HRESULT SendRemoveElemEventNotif();
  HRESULT SendReplaceElemEventNotif();
  void Tell(VEXNotification* notification) { SendNotification(GetFather(), notification); }
  void AddItem(int item, const VEXUnicodeString& selectedType);
  void StartCommand(int mode, const VEXISpecObject_var&, const VEXUnicodeString& startUp,
                    const VEXUnicodeString& stackItem);

  bool _isOpen = false;
  bool _isAsked = false; // to clear or remove, until that is told
  VEXKyContextualMenuData _mask{0};
  VEXKySelectorItems _items{*this};
  unsigned long _displaySetState = VEXDlgUncheck;
  VEXUnicodeString _displaySetTitle;
  VEXNotification* _displaySet = nullptr; // the owner's; null: no such item
  VEXGuiCommandStackInfo _stackInfo{VEXGuiCommandStackInfo::Creation, nullptr, "", ""};
  VEXVar<VEXGuiCommandStackNotification> _stackEvent =
      VEXVar<VEXGuiCommandStackNotification>::Take(new VEXGuiCommandStackNotification(&_stackInfo));
};
