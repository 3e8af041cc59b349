#pragma once

#include "VEXDlgDialog.h"
#include "VEXRawColl.h"

class VEXDlgEditor;
class VEXDlgPushButton;
class VEXDlgSelectorList;
class VEXDlgSpinner;

/// Values were taken out of the list.
class VEXKyMultiValueRemoveNotif : public VEXClass<VEXKyMultiValueRemoveNotif, VEXNotification> {};

/// The panel of a VEXKyDlgMultiValueSelector: lengths are typed into a list, edited there and removed. Each line is a
/// number with the symbol of the current length unit, short enough to be read; its value is kept whole beside it.
class VEXKyDlgMultiValueListPanel : public VEXDlgDialog {
public:
  VEXKyDlgMultiValueListPanel(VEXDialog* parent, const VEXString& name);
  VEXKyDlgMultiValueListPanel(const VEXKyDlgMultiValueListPanel&) = delete;

  HRESULT GetValues(VEXRawColldouble& values) const; // appends them
  HRESULT SetValues(const VEXRawColldouble& values); // E_FAIL for none: the list is empty then

  // What the father hears.
  VEXNotification* GetValueAddedNotification();
  VEXNotification* GetValueModifiedNotification();
  VEXNotification* GetValueRemovedNotification() { return Event<VEXKyMultiValueRemoveNotif>(); }

  const char* GetResourceFilename(int level) const override;

  void CBFocusIn(VEXCommand*, VEXNotification*, void*);
  void CBValueAdded(VEXCommand*, VEXNotification*, void*);
  void CBListElementSelected(VEXCommand*, VEXNotification*, void*);
  void CBValueModified(VEXCommand*, VEXNotification*, void*);
  void CBRemovePressed(VEXCommand*, VEXNotification*, void* which); // 1: the selected value, 2: all

private:
  void AddNotifications();
  void ResetSpinner();
  void Edit(double value);

  VEXDlgEditor* _input;
  VEXDlgSpinner* _edited; // insensitive while no line is selected
  VEXDlgSelectorList* _list;
  std::vector<double> _values; // of its lines
  VEXDlgPushButton *_remove, *_removeAll;
};
