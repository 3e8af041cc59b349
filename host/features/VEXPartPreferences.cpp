/*
 * Keeps the datum mode in memory as a chosen value and an optional temporary one that hides it.
 * UserSetDatumMode changes only the chosen value, which shows once the temporary one has ended.
 */
#include <optional>

#include "VEXFillDictionary.h"
#include "VEXFreshStart.h"
#include "VEXIMmiPartInfrastructurePreferencesAtt.h"

namespace {

struct {
  int chosen = 0;
  std::optional<int> meanwhile;
} theDatumMode;
const VEXFreshStart freshDatumMode([] { theDatumMode = {}; });

class VEXMmuPartInfrastructurePreferencesCtrl
    : public VEXClass<VEXMmuPartInfrastructurePreferencesCtrl, VEXIMmiPartInfrastructurePreferencesAtt> {
public:
  static VEXBaseUnknown* CreateItself() { return new VEXMmuPartInfrastructurePreferencesCtrl; }

  HRESULT GetDatumMode(int& mode) override {
    // With 0 chosen and 1 meanwhile this gives 1, and 0 again after EndTemporaryDatumMode.
    mode = theDatumMode.meanwhile.value_or(theDatumMode.chosen);
    return S_OK;
  }
  HRESULT SetTemporaryDatumMode(int mode, int) override {
    // Temporary modes do not nest: a second one replaces the first, and one end drops it.
    theDatumMode.meanwhile = mode;
    return S_OK;
  }
  HRESULT EndTemporaryDatumMode(int) override {
    theDatumMode.meanwhile.reset();
    return S_OK;
  }
};
const VEXMetaClass* const known = VEXMmuPartInfrastructurePreferencesCtrl::MetaObject();

} // namespace

void VEXIMmiPartInfrastructurePreferencesAtt::UserSetDatumMode(int mode) { theDatumMode.chosen = mode; }
