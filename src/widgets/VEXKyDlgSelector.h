#pragma once

#include "VEXKySelectorItems.h"
#include "VEXPHKUISelector.h"

/// A field for one feature. Its father hears of each event by a notification of its own.
class VEXKyDlgSelector : public VEXClass<VEXKyDlgSelector, VEXPHKUISelector, VEXBaseUnknown> {
public:
  VEXKyDlgSelector(VEXDialog* parent, const VEXString& name, VEXGuiContextualMenuData menu, std::uint64_t style);

  HRESULT AddApplicationContextualItem(VEXUnicodeString& title, VEXString& name, VEXNotification* notification) {
    return _items.Add(title, name, notification);
  }
  HRESULT RemoveApplicationContextualItem(VEXUnicodeString& title) { return _items.Remove(title); }

  HRESULT GetFeatureList(VEXListValVEXISpecObject_var& features) const; // appends; E_FAIL when the field is empty
  HRESULT SetFeatureList(const VEXListValVEXISpecObject_var& features); // shows the first one
  HRESULT GetSelectorList(VEXDlgSelectorList*& list) const;
  VEXNotification* GetClearSelectionNotification() { return Event<VEXKyDlgSelectorClearSelectionNotification>(); }

  // Like the field for several features, which has a list to open.
  VEXNotification* GetCloseSelectorListDialogNotification() const { return nullptr; }
  VEXNotification* GetOpenSelectorListDialogNotification() const { return nullptr; }
  VEXNotification* GetRemoveElementFromListNotification() const { return nullptr; }
  VEXNotification* GetReplaceElementFromListNotification() const { return nullptr; }
  HRESULT CloseSelectorListDialog() { return S_OK; }
  HRESULT SetSelectorListDialogTitle(const VEXUnicodeString&) { return E_NOTIMPL; }

  void ContextualMenuActivation(VEXCommand*, VEXNotification*, void*) override;
  void ContextualMenuSelection(VEXCommand*, VEXNotification*, void*) override;

private:
  void SelectorSelectCB(VEXCommand*, VEXNotification*, void*);
  void ClearSelectionCB(VEXCommand*, VEXNotification*, void*);
  HRESULT SendMultiSelectionNotif();
  void Tell(VEXNotification* notification) { SendNotification(GetFather(), notification); }

  VEXKySelectorItems _items{*this};
};
