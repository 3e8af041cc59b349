/*
 * Declares a field that stands in a dialog like a single widget while its values live in a panel
 * of the main window. The father subscribes to the notifications that the getters return, and the
 * callbacks translate what the inner widgets and the panel report into them. Only the open flag is
 * kept here; the count is taken from the panel's values or from those just set.
 */
#pragma once

#include "VEXDlgFrame.h"
#include "VEXKyDlgMultiValueListPanel.h"

class VEXDlgPushButton;
class VEXDlgSelectorList;

// What happened to the field.
class VEXKyMultiValueSelectNotif : public VEXClass<VEXKyMultiValueSelectNotif, VEXNotification> {};
class VEXKyMultiValueBagOpenNotif : public VEXClass<VEXKyMultiValueBagOpenNotif, VEXNotification> {};
class VEXKyMultiValueBagCloseNotif : public VEXClass<VEXKyMultiValueBagCloseNotif, VEXNotification> {};
// Covers values added or edited in the panel, and SetValues when asked to notify. Removals have a
// notification of their own.
class VEXKyMultiValueModifyNotif : public VEXClass<VEXKyMultiValueModifyNotif, VEXNotification> {};

/// A field for several lengths: it shows how many there are, and its button opens the panel that holds them. Without a
/// main window of the application there is no panel.
class VEXKyDlgMultiValueSelector : public VEXClass<VEXKyDlgMultiValueSelector, VEXDlgFrame, VEXBaseUnknown> {
public:
  // The style is accepted but not used.
  VEXKyDlgMultiValueSelector(VEXDialog* parent, const VEXString& name, std::uint64_t style);
  VEXKyDlgMultiValueSelector(const VEXKyDlgMultiValueSelector&) = delete;

  HRESULT GetValues(VEXRawColldouble& values) const; // appends them
  // Replaces the panel's values. It notifies the father only for notify equal to 1, and only when
  // the panel accepted the values.
  HRESULT SetValues(const VEXRawColldouble& values, int notify);
  HRESULT CloseValueListDialog(); // silently
  HRESULT GetMultiValueBagOpenState(unsigned char& open) const;
  HRESULT SetBagButtonSensitivity(unsigned long);
  void SetMultiValueListTitle(VEXUnicodeString title);
  HRESULT SetSelect();
  HRESULT ClearSelect();
  void SetVisibleTextWidth(int characters);

  VEXNotification* GetListSelectNotification() { return Event<VEXKyMultiValueSelectNotif>(); }
  VEXNotification* GetMultiValueBagOpenNotification() { return Event<VEXKyMultiValueBagOpenNotif>(); }
  VEXNotification* GetMultiValueBagCloseNotification() { return Event<VEXKyMultiValueBagCloseNotif>(); }
  VEXNotification* GetValueModifyNotification() { return Event<VEXKyMultiValueModifyNotif>(); }
  // The same class as the panel's own removal notification, but sent by the field to its father
  // after the count is up to date.
  VEXNotification* GetValueRemovedNotification() { return Event<VEXKyMultiValueRemoveNotif>(); }

  void CBListSelect(VEXCommand*, VEXNotification*, void*);
  void CBOpenMultiValueList(VEXCommand*, VEXNotification*, void*);
  void CBCloseMultiValueList(VEXCommand*, VEXNotification*, void*);
  void CBValueAdded(VEXCommand*, VEXNotification*, void*);
  void CBValueModified(VEXCommand*, VEXNotification*, void*);
  void CBValueRemoved(VEXCommand*, VEXNotification*, void*);

private:
  void BuildPanel();
  // The answer holds only for the moment, since the panel can end with the main window; ask again
  // in each method and don't store the pointer.
  VEXKyDlgMultiValueListPanel* GetPanel() const { return _panel && !_panel->IsEnding() ? _panel : nullptr; }
  void Tell(VEXNotification* notification) { SendNotification(GetFather(), notification); }
  void WriteCount(int count);
  void CountAgain();

  VEXDlgSelectorList* _countLine;
  VEXDlgPushButton* _bagButton;
  VEXVar<VEXKyDlgMultiValueListPanel> _panel; // it may end with the main window
  // Set when the button shows the panel and cleared when it is hidden; it is not read from the
  // panel's visibility.
  bool _isOpen = false;
};
