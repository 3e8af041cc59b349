#pragma once

#include "VEXDlgContextualMenu.h"
#include "VEXDlgFrame.h"
#include "VEXGuiContextualMenuData.h"
#include "VEXIPHKCtxItem.h"

/// The field was emptied from its menu.
class VEXGuiRemoveNotification : public VEXClass<VEXGuiRemoveNotification, VEXNotification> {};

/// A field with a menu from which other commands can be started. The menu is filled anew each time it opens: by its
/// data, then by the items of the application. An id in the data may name a class of items, which then says what its
/// item is called and what the father gets when it is chosen.
class VEXGuiCommandStackFrame : public VEXClass<VEXGuiCommandStackFrame, VEXDlgFrame> {
public:
  VEXGuiCommandStackFrame(VEXDialog* parent, const VEXString& name, std::uint64_t style,
                          const VEXGuiContextualMenuData&);
  VEXGuiCommandStackFrame(const VEXGuiCommandStackFrame&) = delete;

  VEXDlgContextualMenu* GetContextualMenu() const { return _menu->IsEnding() ? nullptr : _menu; }
  virtual void SetContextualMenu(VEXGuiContextualMenuData data) { _data = std::move(data); }
  VEXNotification* GetRemoveNotification() { return Event<VEXGuiRemoveNotification>(); } // sent to the field itself
  /// The notification stays its owner's; the father gets it when the item is chosen.
  HRESULT AddExternalApplicationContextualItem(const VEXUnicodeString& title, const VEXString& name, VEXNotification*);
  HRESULT RemoveExternalApplicationContextualItem(const VEXUnicodeString& title); // the first one of that title

  virtual void ContextualMenuActivation(VEXCommand*, VEXNotification*, void*); // the menu opens
  /// An item was chosen; the data is the notification that it stands for, or null.
  virtual void ContextualMenuSelection(VEXCommand*, VEXNotification*, void*);

  VEXDlgContextualMenu* UserContext() override;

protected:
  virtual void RemoveSelection() {} // the item that empties the field was chosen
  void Fill(VEXDlgContextualMenu*, const VEXGuiContextualMenuData&);

private:
  struct ApplicationItem {
    VEXUnicodeString title;
    VEXString name;
    VEXNotification* notification;
  };
  VEXDialog* AddItem(VEXDlgContextualMenu*, const VEXString& name, const VEXUnicodeString& title, VEXNotification*);
  bool AddItemOfClass(VEXDlgContextualMenu*, const std::string& className); // false: there is no such class of items

  VEXGuiContextualMenuData _data;
  std::vector<ApplicationItem> _applicationItems;
  std::vector<VEXIPHKCtxItem_var> _itemsOfClasses; // of the last opening
  VEXVar<VEXDlgContextualMenu> _menu;
};
