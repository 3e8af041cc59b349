/*
 * Connects the workbench settings to one store and to the host's shape design. The store, the mode
 * of keeping originals and the shared object are static, so separate instances work on the same
 * ones. Opening puts the defaults in place first and then reads stored values over them. Changes
 * pass through Raise, which tells listeners at once or collects bits and an event name until
 * FlushEvt. A changed mode of keeping originals also goes to the host, whose callback comes back
 * to FollowHostKeepMode.
 */
#include "VEXKyGlobalUserSettings.h"

#include <optional>
#include <string>
#include <utility>

#include "VEXIKyVorlineSettings.h"
#include "VEXKyDashboardSettings.h"
#include "VEXPHKSettings.h"
#include "VEXScopeExit.h"

int VEXKyGlobalUserSettings::_KyGlobalUserSettingfirst = 1;
int VEXKyGlobalUserSettings::_KyKeepNoKeepMode = 1;
VEXSysSettingRepository* VEXKyGlobalUserSettings::_VorlineGlobalUserSettingRepository = nullptr;
VEXKyGlobalUserSettings* VEXKyGlobalUserSettings::_MgReposiInstance = nullptr;
int VEXKyGlobalUserSettings::_KyKeepModePHV = 0;

namespace {
constexpr VEXKySetting KeepOriginal{"KeepOriginal", 0,
                                    VEXKySharedEvent<VEXKySettingCBManager::KeepOriginalModification>, 0x2000};
} // namespace

VEXKyGlobalUserSettings::VEXKyGlobalUserSettings() { KyGlobalUserSettingsRepositoryInit(); }

/// A copy has its values, but not its ear for the host.
VEXKyGlobalUserSettings::VEXKyGlobalUserSettings(const VEXKyGlobalUserSettings& other) : VEXClass(other) {
  *this = other;
}

// Leaves out _keepModeSubscription: with its number copied, the destructor of the copy would
// remove a callback that the other object still needs.
VEXKyGlobalUserSettings& VEXKyGlobalUserSettings::operator=(const VEXKyGlobalUserSettings& other) {
  _accumulated = other._accumulated;
  _changed = other._changed;
  _wasReset = other._wasReset;
  _batchIsOpen = other._batchIsOpen;
  _pending = other._pending;
  return *this;
}

VEXKyGlobalUserSettings::~VEXKyGlobalUserSettings() {
  if (VEXPHKSettings* host = VEXPHKSettings::GetPHKSettings(); host && _keepModeSubscription)
    RemoveCallback(host, _keepModeSubscription);
  // Only the shared object clears the pointer; the end of a copy leaves it alone. The next
  // GetKyVorlineGlobalUserSettings then creates a new object.
  if (_MgReposiInstance == this)
    _MgReposiInstance = nullptr;
}

VEXKyGlobalUserSettings* VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings() {
  if (_MgReposiInstance)
    return _MgReposiInstance;
  auto* settings = new VEXKyDashboardSettings;
  // Set before the store is opened and read, so a nested call would find this object instead of
  // creating a second one.
  _MgReposiInstance = settings;
  OpenRepository();
  if (std::exchange(_KyGlobalUserSettingfirst, 0))
    settings->KyGlobalUserSettingsRepositoryInit();
  // Has to follow the initialisation, which puts the mode back to 0 and would otherwise wipe out
  // the stored one just read.
  ReadKeepMode();
  settings->ReadStoredValues();
  return settings;
}

void VEXKyGlobalUserSettings::OpenRepository() {
  _VorlineGlobalUserSettingRepository = VEXSysSettingRepository::GetRepository("VorlineGlobalUserSettings");
}

void VEXKyGlobalUserSettings::ReadKeepMode() {
  if (!IsOpen())
    return;
  _VorlineGlobalUserSettingRepository->ReadAttr(KeepOriginal.key, &_KyKeepNoKeepMode);
  _VorlineGlobalUserSettingRepository->Commit();
}

void VEXKyGlobalUserSettings::KyGlobalUserSettingsRepositoryInit() {
  _KyKeepNoKeepMode = KeepOriginal.initial;
  if (IsOpen())
    _VorlineGlobalUserSettingRepository->WriteAttr(DashboardStyle.key, &DashboardStyle.initial);
  VEXPHKSettings* host = VEXPHKSettings::GetPHKSettings();
  // This method runs repeatedly, from the constructor, Reset and mode 1. The check keeps it to one
  // subscription, while an object made before the host existed can still subscribe later.
  if (host && !_keepModeSubscription)
    _keepModeSubscription =
        AddCallback(host, VEXPHKSettings::KeepNoKeepModeCB(), &VEXKyGlobalUserSettings::FollowHostKeepMode);
}

void VEXKyGlobalUserSettings::OpenFirst() {
  OpenRepository();
  KyGlobalUserSettingsRepositoryInit();
  ReadKeepMode();
  _KyGlobalUserSettingfirst = 0;
}

void VEXKyGlobalUserSettings::InitializeGlobalUserSettingRepository(int mode) {
  OpenRepository();
  if (std::exchange(_KyGlobalUserSettingfirst, 0))
    KyGlobalUserSettingsRepositoryInit();
  if (mode == 1) {
    KyGlobalUserSettingsRepositoryInit();
    if (IsOpen()) {
      _VorlineGlobalUserSettingRepository->WriteAttr(KeepOriginal.key, &_KyKeepNoKeepMode);
      _VorlineGlobalUserSettingRepository->Commit();
    }
    return;
  }
  // Falls through to ReadKeepMode, so that the static mode follows the values that the store has
  // just gone back to.
  if (mode == 2 && IsOpen())
    _VorlineGlobalUserSettingRepository->ResetToAdminValues();
  ReadKeepMode();
}

void VEXKyGlobalUserSettings::Commit() {
  if (!IsOpen())
    return;
  _VorlineGlobalUserSettingRepository->WriteAttr(KeepOriginal.key, &_KyKeepNoKeepMode);
  _VorlineGlobalUserSettingRepository->Commit();
}

void VEXKyGlobalUserSettings::Rollback() {
  if (!IsOpen())
    return;
  _VorlineGlobalUserSettingRepository->Rollback();
  _KyKeepNoKeepMode = KeepOriginal.initial; // when it was never stored
  _VorlineGlobalUserSettingRepository->ReadAttr(KeepOriginal.key, &_KyKeepNoKeepMode);
}

void VEXKyGlobalUserSettings::Save() {
  // Brings the current mode of keeping originals into the store before that is saved.
  Commit();
  if (IsOpen())
    _VorlineGlobalUserSettingRepository->SaveRepository();
}

void VEXKyGlobalUserSettings::Reset(const VEXString* keys, int count, int) {
  KyGlobalUserSettingsRepositoryInit();
  if (IsOpen())
    _VorlineGlobalUserSettingRepository->ResetToAdminValues(keys, count);
  // Comes before SetMultiEvents, because it writes _accumulated itself and would replace or mix
  // the full set of bits with the last change.
  SetModifEvt(MultiModification);
  _wasReset = true;
  SetMultiEvents();
}

void VEXKyGlobalUserSettings::SetMultiEvents() { _accumulated = 0x3BFFFFFE; }

/// After a reset the open batch still has to announce it.
void VEXKyGlobalUserSettings::InitEvt() {
  if (_wasReset && _batchIsOpen)
    return;
  _batchIsOpen = true;
  _pending = nullptr;
  _accumulated = 0;
}

/// Closed before it is announced: a listener may flush, or batch changes of its own. Those after it are to hear what
/// the outer batch has changed.
void VEXKyGlobalUserSettings::FlushEvt() {
  static std::optional<unsigned> told; // what listeners are being told of; one object serves the process
  _wasReset = false;
  // Takes its copy of `told` before that is overwritten below. If 0x2000 is being announced and a
  // listener flushes a batch of 0x1000000, the inner call ends by putting 0x2000 back. Outside
  // such nesting `outer` is empty and _accumulated stays.
  const VEXScopeExit end([this, outer = told] {
    told = outer;
    _accumulated = outer.value_or(_accumulated);
  });
  if (!std::exchange(_batchIsOpen, false) || !_pending)
    return;
  told = _accumulated;
  Announce(_pending);
}

void VEXKyGlobalUserSettings::SetModifEvt(const char* event) {
  if (!_batchIsOpen)
    return;
  // The first change replaces old bits, later ones are added: 0x1000000 and then 0x2000 give
  // 0x1002000, and the event becomes MultiModification. Changing the same setting twice also
  // counts as several.
  _accumulated = _pending ? _accumulated | _changed : _changed;
  _pending = _pending ? MultiModification : event;
}

void VEXKyGlobalUserSettings::Raise(const char* event, unsigned bit, int now) {
  _changed = bit;
  if (now)
    Announce(event);
  else
    SetModifEvt(event);
}

int VEXKyGlobalUserSettings::GetLock(const char* key) {
  Open();
  VEXSettingInfo info;
  if (!IsOpen() || _VorlineGlobalUserSettingRepository->GetInfo(key, info) < 0)
    return 'V';
  return info.lock;
}

int VEXKyGlobalUserSettings::SetLock(const char* key, int on) {
  Open();
  if (!IsOpen())
    return 0;
  return on ? _VorlineGlobalUserSettingRepository->Lock(key) : _VorlineGlobalUserSettingRepository->Unlock(key);
}

int VEXKyGlobalUserSettings::GetKeepOriginal() {
  const VEXPHKSettings* host = VEXPHKSettings::GetPHKSettings();
  const int mode = host ? host->GetRealKeepMode() : -1;
  // Folds the host's modes into two: 2 and 4 become 0, 3 becomes 1. Others pass unchanged, as does
  // the -1 for no host.
  return mode == 2 || mode == 4 ? 0 : mode == 3 ? 1 : mode;
}

void VEXKyGlobalUserSettings::SetKeepOriginal(int mode, int now) {
  Open();
  SetPrivateKeepMode(mode);
  if (VEXPHKSettings* host = VEXPHKSettings::GetPHKSettings()) {
    // Keeps FollowHostKeepMode quiet while the host takes the mode; otherwise listeners would hear
    // of it there and again from Raise below.
    _isTellingHost = true;
    const VEXScopeExit told([this] { _isTellingHost = false; });
    host->SetKeepMode(mode, now);
  }
  Raise(KeepOriginal, now);
}

/// The host's answer to a change made here is no second change.
void VEXKyGlobalUserSettings::FollowHostKeepMode(const char*, void*, VEXNotification*, void*, int) {
  if (!_isTellingHost)
    KeepOriginalModify();
}

HRESULT VEXKyGlobalUserSettings::GetKeepMode(int& mode) {
  mode = GetKeepOriginal();
  return S_OK;
}

HRESULT VEXKyGlobalUserSettings::SetKeepMode(int mode, int now) {
  SetKeepOriginal(mode, now);
  return S_OK;
}

int VEXKyGlobalUserSettings::PHVKeepModeBackUp(unsigned char store) {
  const VEXPHKSettings* host = VEXPHKSettings::GetPHKSettings();
  if (!host)
    return -1;
  if (store == 1)
    _KyKeepModePHV = host->GetRealKeepMode();
  return _KyKeepModePHV;
}

VEXBaseUnknown* CreateTIEVEXIKyVorlineSettingsVEXKyGlobalUserSettings(VEXBaseUnknown* settings) {
  return new TIEVEXIKyVorlineSettings<VEXKyGlobalUserSettings>(settings);
}
