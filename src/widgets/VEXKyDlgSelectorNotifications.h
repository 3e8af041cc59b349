#pragma once

#include "VEXISpecObject.h"
#include "VEXNotification.h"

// What happens to the selector fields. Their fields send the same objects again and again.

/// Ahead of a selection, a clear, a removal, and when the list or the menu opens: what state the field is in.
class VEXKyDlgSelectorMultiSelectionNotification
    : public VEXClass<VEXKyDlgSelectorMultiSelectionNotification, VEXNotification> {
public:
  HRESULT GetMultiSelectionStatus(unsigned char& status) const { return Read(_multiSelection, status); }
  HRESULT SetMultiSelectionStatus(const unsigned char& status) { return Read(status, _multiSelection); }
  HRESULT GetSelectorListDialogState(unsigned char& open) const { return Read(_listDialog, open); }
  HRESULT SetSelectorListDialogState(const unsigned char& open) { return Read(open, _listDialog); }
  HRESULT GetClearRemoveRequestStatus(unsigned char& requested) const { return Read(_clearRemove, requested); }
  HRESULT SetClearRemoveRequestStatus(const unsigned char& requested) { return Read(requested, _clearRemove); }

private:
  static HRESULT Read(unsigned char from, unsigned char& into) {
    into = from;
    return S_OK;
  }
  unsigned char _multiSelection = 0, _listDialog = 0, _clearRemove = 0;
};

/// The menu opens: 1 when it can be used.
class VEXKyDlgSelectorCtxMenuActivationEventNotification
    : public VEXClass<VEXKyDlgSelectorCtxMenuActivationEventNotification, VEXNotification> {
public:
  HRESULT GetCtxMenuActivationStatus(unsigned char& status) const {
    status = _status;
    return S_OK;
  }
  HRESULT SetCtxMenuActivationStatus(unsigned char status) {
    _status = status;
    return S_OK;
  }

private:
  unsigned char _status = 0;
};
class VEXKyDlgSelectorCtxItemSelectionEventNotification
    : public VEXClass<VEXKyDlgSelectorCtxItemSelectionEventNotification, VEXNotification> {};

/// An item of the application came into the menu. Its notification stays the application's.
class VEXKyDlgSelectorExternAppliCtxItemEventNotification
    : public VEXClass<VEXKyDlgSelectorExternAppliCtxItemEventNotification, VEXNotification> {
public:
  HRESULT GetExternAppliNotif(VEXNotification*& notification) const {
    notification = _notification;
    return S_OK;
  }
  HRESULT SetExternAppliNotif(const VEXNotification* notification) {
    _notification = const_cast<VEXNotification*>(notification);
    return S_OK;
  }

private:
  VEXNotification* _notification = nullptr;
};

// The list of a field with several elements
class VEXKyDlgSelectorClearEventNotification
    : public VEXClass<VEXKyDlgSelectorClearEventNotification, VEXNotification> {};
class VEXKyDlgSelectorOpenEventNotification : public VEXClass<VEXKyDlgSelectorOpenEventNotification, VEXNotification> {
};
class VEXKyDlgSelectorCloseEventNotification
    : public VEXClass<VEXKyDlgSelectorCloseEventNotification, VEXNotification> {};
class VEXKyDlgSelectorRemoveElemEventNotification
    : public VEXClass<VEXKyDlgSelectorRemoveElemEventNotification, VEXNotification> {
public:
  HRESULT GetListOfSpecToKeep(VEXListValVEXISpecObject_var& features) const {
    features = _kept;
    return S_OK;
  }
  HRESULT SetListOfSpecToKeep(const VEXListValVEXISpecObject_var& features) {
    _kept = features;
    return S_OK;
  }

private:
  VEXListValVEXISpecObject_var _kept;
};
class VEXKyDlgSelectorReplaceElemEventNotification
    : public VEXClass<VEXKyDlgSelectorReplaceElemEventNotification, VEXNotification> {
public:
  HRESULT GetReplacedElementPosition(unsigned int& position) const { // from 1
    position = _position;
    return S_OK;
  }
  HRESULT SetReplacedElementPosition(unsigned int position) {
    _position = position;
    return S_OK;
  }

private:
  unsigned int _position = 0;
};

// The same events once more, when all else is told: owners get these from the field and subscribe to them.
class VEXKyDlgSelectorClearSelectionNotification
    : public VEXClass<VEXKyDlgSelectorClearSelectionNotification, VEXNotification> {};
class VEXKyDlgSelectorOpenListDialogNotification
    : public VEXClass<VEXKyDlgSelectorOpenListDialogNotification, VEXNotification> {};
class VEXKyDlgSelectorCloseListDialogNotification
    : public VEXClass<VEXKyDlgSelectorCloseListDialogNotification, VEXNotification> {};
class VEXKyDlgSelectorRemoveElemFromListNotification
    : public VEXClass<VEXKyDlgSelectorRemoveElemFromListNotification, VEXNotification> {};
class VEXKyDlgSelectorReplaceElemFromListNotification
    : public VEXClass<VEXKyDlgSelectorReplaceElemFromListNotification, VEXNotification> {};
