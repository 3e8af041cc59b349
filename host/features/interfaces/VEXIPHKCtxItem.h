#pragma once

#include "VEXISpecObject.h"

class VEXNotification;

/// An item of the contextual menu of a selector. Its class is found by name and made through VEXICreateInstance.
class VEXIPHKCtxItem : public VEXClass<VEXIPHKCtxItem, VEXBaseUnknown> {
public:
  virtual HRESULT SetContextObject(VEXBaseUnknown*&) = 0; // takes the reference over; called once
  virtual HRESULT GetContextObject(VEXBaseUnknown*&) = 0; // adds none
  virtual HRESULT GetItemId(VEXString&) = 0;
  virtual HRESULT GetTitle(VEXUnicodeString&) = 0;
  virtual HRESULT GetIconName(VEXString&) = 0;
  virtual HRESULT GetNotification(VEXNotification*&) = 0;
  virtual HRESULT IsAvailable(unsigned char& available, VEXListValVEXISpecObject_var features) = 0;
  virtual HRESULT IsActive(unsigned char& active) = 0;
  virtual HRESULT GetItemCount(int& count) = 0;
};
using VEXIPHKCtxItem_var = VEXVar<VEXIPHKCtxItem>;
