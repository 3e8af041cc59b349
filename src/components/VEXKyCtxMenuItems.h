#pragma once

#include "VEXICreateInstance.h"
#include "VEXIPHKCtxItem.h"
#include "VEXNotification.h"

/// An item that the library adds to the menus of selector fields, whatever is selected there. The host finds its class
/// by name, makes one for each opening and sends its notification when it is chosen.
class VEXKyCtxMenuItem : public VEXIPHKCtxItem {
public:
  VEXKyCtxMenuItem(const VEXKyCtxMenuItem&) = delete;
  VEXKyCtxMenuItem& operator=(const VEXKyCtxMenuItem&) = delete;
  ~VEXKyCtxMenuItem() override;

  HRESULT SetContextObject(VEXBaseUnknown*&) override; // the former one isn't released
  HRESULT GetContextObject(VEXBaseUnknown*&) override;
  HRESULT GetItemId(VEXString&) override;
  HRESULT GetTitle(VEXUnicodeString&) override;
  HRESULT GetIconName(VEXString&) override;
  HRESULT GetNotification(VEXNotification*&) override;
  HRESULT IsAvailable(unsigned char& available, VEXListValVEXISpecObject_var) override;
  HRESULT IsActive(unsigned char& active) override;
  HRESULT GetItemCount(int& count) override;

protected:
  VEXKyCtxMenuItem(const char* id, const char* titleKey, const char* icon, VEXNotification* sent)
      : _id(id), _titleKey(titleKey), _icon(icon), _notification(sent) {}

private:
  const char *const _id, *const _titleKey, *const _icon;
  VEXNotification* const _notification;
  VEXBaseUnknown* _context = nullptr;
};

/// Starts the creation of a curve in space.
class VEXKy3DCurveCtxMenu : public VEXClass<VEXKy3DCurveCtxMenu, VEXKyCtxMenuItem, VEXBaseUnknown> {
public:
  VEXKy3DCurveCtxMenu();
};

/// Asks for the compass.
class VEXKyCompassDirectionCtxMenu : public VEXClass<VEXKyCompassDirectionCtxMenu, VEXKyCtxMenuItem, VEXBaseUnknown> {
public:
  VEXKyCompassDirectionCtxMenu();
};

/// Starts the creation of an isoparametric curve.
class VEXKyIsoparamCurveCtxMenu : public VEXClass<VEXKyIsoparamCurveCtxMenu, VEXKyCtxMenuItem, VEXBaseUnknown> {
public:
  VEXKyIsoparamCurveCtxMenu();
};

// What makes them

template <class Item> class VEXKyCtxMenuItemMaker : public VEXICreateInstance {
public:
  HRESULT CreateInstance(void** out) override {
    if (!out)
      return E_FAIL;
    *out = static_cast<VEXBaseUnknown*>(new Item);
    return S_OK;
  }
};

class VEXKy3DCurveCtxMenuInstance
    : public VEXClass<VEXKy3DCurveCtxMenuInstance, VEXKyCtxMenuItemMaker<VEXKy3DCurveCtxMenu>, VEXBaseUnknown> {
public:
  static constexpr const char* CodeExtends = "VEXKy3DCurveCtxMenu";
};

class VEXKyCompassDirectionCtxMenuInstance
    : public VEXClass<VEXKyCompassDirectionCtxMenuInstance, VEXKyCtxMenuItemMaker<VEXKyCompassDirectionCtxMenu>,
                      VEXBaseUnknown> {
public:
  static constexpr const char* CodeExtends = "VEXKyCompassDirectionCtxMenu";
};

class VEXKyIsoparamCurveCtxMenuInstance
    : public VEXClass<VEXKyIsoparamCurveCtxMenuInstance, VEXKyCtxMenuItemMaker<VEXKyIsoparamCurveCtxMenu>,
                      VEXBaseUnknown> {
public:
  static constexpr const char* CodeExtends = "VEXKyIsoparamCurveCtxMenu";
};
