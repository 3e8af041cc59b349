/*
 * Menu items that share one implementation and differ in what their constructors pass up: an
 * identifier, a title key, an icon and the notification to be sent. The texts and the notification
 * are fixed at construction, and the getters hand them out on demand. The base holds two resources
 * until its destructor: the context object it was given and the notification, which is handed over
 * for deletion at the end of the transaction.
 */
#include "VEXKyCtxMenuItems.h"

#include "VEXCleaner.h"
#include "VEXGuiCommandStackNotification.h"
#include "VEXKyCompassSelectionNotification.h"
#include "VEXMsgCatalog.h"

namespace {

/// Starts the creation of a feature, and brings what it says of it.
class CreationNotification : public VEXGuiCommandStackNotification {
public:
  // The base is constructed before _info, so its constructor can keep this address but must not
  // read through it yet.
  CreationNotification(const char* startUp, const char* stackItem)
      : VEXGuiCommandStackNotification(&_info),
        _info(VEXGuiCommandStackInfo::Creation, VEXISpecObject_var(), startUp, stackItem) {}

private:
  VEXGuiCommandStackInfo _info;
};

} // namespace

VEXKy3DCurveCtxMenu::VEXKy3DCurveCtxMenu()
    : VEXClass("Create 3DCurve", "Ky3DCurveMenu", "I_Ky3DCurve",
               new CreationNotification("Ky3DCurveFeature", "VEXKy3DCurveFeatureName")) {}

VEXKyCompassDirectionCtxMenu::VEXKyCompassDirectionCtxMenu()
    : VEXClass("KyCompassDirectionMenu", "KyCompassDirectionMenu", "I_KyCompassIco",
               new VEXKyCompassSelectionNotification) {}

VEXKyIsoparamCurveCtxMenu::VEXKyIsoparamCurveCtxMenu()
    : VEXClass("Create Isoparameter", "KyIsoparamCurveMenu", "I_KyIsoparamCurve",
               new CreationNotification("KyIsoparamCurveFeature", "VEXKyIsoparamCurveFeatureName")) {}

VEXKyCtxMenuItem::~VEXKyCtxMenuItem() {
  if (_context)
    _context->Release();
  VEXCleaner::DeleteOnTransactionEnd(_notification); // it may be on its way
}

// Takes over the caller's reference: none is added here, yet the destructor releases one.
HRESULT VEXKyCtxMenuItem::SetContextObject(VEXBaseUnknown*& context) {
  _context = context;
  return S_OK;
}

// Lends the pointer without adding a reference; it is null until a context has been set.
HRESULT VEXKyCtxMenuItem::GetContextObject(VEXBaseUnknown*& context) {
  context = _context;
  return S_OK;
}

HRESULT VEXKyCtxMenuItem::GetItemId(VEXString& id) {
  id = _id;
  return S_OK;
}

HRESULT VEXKyCtxMenuItem::GetTitle(VEXUnicodeString& title) {
  title = VEXMsgCatalog::BuildMessage("VEXKyCtxComponentDefs", _titleKey);
  return S_OK;
}

HRESULT VEXKyCtxMenuItem::GetIconName(VEXString& icon) {
  icon = _icon;
  return S_OK;
}

// The item stays the owner. Whoever receives the pointer must not delete it, because the
// destructor already arranges for that.
HRESULT VEXKyCtxMenuItem::GetNotification(VEXNotification*& notification) {
  notification = _notification;
  return S_OK;
}

HRESULT VEXKyCtxMenuItem::IsAvailable(unsigned char& available, VEXListValVEXISpecObject_var) {
  available = 1;
  return S_OK;
}

HRESULT VEXKyCtxMenuItem::IsActive(unsigned char& active) {
  active = 1;
  return S_OK;
}

HRESULT VEXKyCtxMenuItem::GetItemCount(int& count) {
  count = 1;
  return S_OK;
}
