/*
 * Turns a mask of dashboard settings into subscriptions and passes changes on to ManageDashboard,
 * where a derived class reacts. SetDashboardReaction is the centre: Enable,
 * SetManipulatorsShowMode and RemoveDashboardReaction come back to it with the stored mask, so
 * following can stop and start again without the mask being lost. A change arrives in
 * CallbackDashBoardReaction, which leaves its bits in _DashboardEvent before it calls
 * ManageDashboard. The show modes, as a whole and by kind, are kept beside this, and
 * ManageShowMode copies them from another component.
 */
#include "VEXKyBaseComponent.h"

namespace {

using Settings = VEXKyGlobalUserSettings;

/// What a component may show or hide by kind, in the order in which the first of a mask is chosen.
struct ShowKind {
  int bit;
  int (Settings::*isShown)();
};
// The order is part of the data: a row's place plus one is its index in _ShowModes, and FindKind
// stops at the first match. 0x30 holds 0x10 and 0x20 and gives 1, continuity, not 5.
constexpr ShowKind showKinds[] = {
    {0x20, &Settings::GetContinuityShowMode},   {0x40, &Settings::GetCouplingPointShowMode},
    {0x80, &Settings::GetTensionShowMode},      {0x200, &Settings::GetOrderShowMode},
    {0x10, &Settings::GetControlPointShowMode}, {0x100, &Settings::GetCurvatureShowMode},
};
// The second mask adds the kinds shifted left by 16: 0x3F0 becomes 0x3F00000, together 0x3F003F0.
constexpr int allKinds = 0x3F0, allKindsAndSilent = 0x3F003F0;

/// The place of a mask's kind in the list of show modes, from 1; 0 for none.
int FindKind(int mask) {
  for (int i = 0; i < static_cast<int>(std::size(showKinds)); ++i)
    if (mask & showKinds[i].bit)
      return i + 1;
  return 0;
}

/// A setting that can be followed, and the bit by which a batch of changes names it.
struct Followed {
  int bit;
  const char* event;
  // Comes back as the data of the callback. 0 is kept for a batch, so no row may use it.
  std::uintptr_t code;
};
const std::vector<Followed>& GetFollowed() {
  // Rows may share a bit: 0x400 alone leads to four subscriptions. The codes of the six kinds
  // together make up ShowEvents, 0x1F8000; a new kind needs its code there too.
  static const std::vector<Followed> all = {
      {0x20, Settings::ContinuityShowModification, 0x20000},
      {0x40, Settings::CouplingPointShowModification, 0x80000},
      {0x10, Settings::ControlPointShowModification, 0x8000},
      {0x80, Settings::TensionShowModification, 0x10000},
      {0x100, Settings::CurvatureShowModification(), 0x40000},
      {0x200, Settings::OrderShowModification, 0x100000},
      {0x400, Settings::AutoDetectControlPointSnapModification(), 0x400},
      {0x400, Settings::AutoDetectSnapModification, 0x100},
      {0x400, Settings::AutoDetectEdgeSnapModification(), 0x200},
      {0x400, Settings::AutoDetectSegmentSnapModification(), 0x800},
      {0x80000, Settings::ManipLaunchSnapModification(), 0x40000000},
      {0x800, Settings::AttenuateSpeedModification, 0x4000},
  };
  return all;
}

} // namespace

void VEXKyBaseComponent::SetDashboardReaction(int mask) {
  // The old subscriptions go first, so a repeated call does not make the component hear of a
  // change twice.
  StopListening(_toSettings);
  if (_Settings) {
    for (const auto& [bit, event, code] : GetFollowed()) {
      // The shift binds before the &: with a mask of 0x200020, 0x20 is silent because 0x20 << 16
      // is 0x200000. isKind has to be tested first, as 0x80000 shifted by 16 would not fit into an
      // int.
      const bool isKind = bit & allKinds, isSilent = isKind && (_DashboardReactionRemoved || mask & bit << 16);
      if (mask & bit && !isSilent)
        Listen(_toSettings, _Settings, event, &VEXKyBaseComponent::CallbackDashBoardReaction, code);
    }
    if (mask != 1)
      Listen(_toSettings, _Settings, Settings::MultiModification, &VEXKyBaseComponent::CallbackDashBoardReaction, 0);
  }
  // Stored before ManageDashboard is called, so that an override which asks for the mask finds the
  // new one.
  _DashboardReaction = mask;
  if (!(mask & allKindsAndSilent && _DashboardReactionRemoved))
    ManageDashboard(1);
}

void VEXKyBaseComponent::CallbackDashBoardReaction(const char*, void*, VEXNotification*, void* code, int) {
  if (!_Settings)
    return;
  _DashboardEvent = reinterpret_cast<std::uintptr_t>(code);
  // Code 0 means that several settings may have changed at once, and the settings themselves tell
  // which.
  if (!_DashboardEvent)
    _DashboardEvent = static_cast<std::uint64_t>(_Settings->GetMultiModifEvt());
  // Once the kinds are removed, their own events are no longer subscribed to, but a batch can
  // still bring their bits; this test holds it back.
  if (_DashboardReaction != 1 && !(_DashboardEvent & ShowEvents && _DashboardReactionRemoved))
    ManageDashboard(0);
}

HRESULT VEXKyBaseComponent::RemoveDashboardReaction(int mask) {
  if (!mask)
    return S_OK;
  _ReactionsToTakeIntoAccount = mask;
  if (mask & allKindsAndSilent)
    _DashboardReactionRemoved = 1;
  // Kinds that are there already are not mixed with new ones: 0x20 stays 0x20 when 0x40 is
  // removed, while 0x400 becomes 0x440. The bits remain in the mask because GetVisibilityStatus
  // and ManageShowMode still read them; the flag is what keeps them from being followed.
  if (!(_DashboardReaction & allKinds && mask & allKinds))
    _DashboardReaction |= mask;
  SetDashboardReaction(_DashboardReaction);
  return S_OK;
}

HRESULT VEXKyBaseComponent::GetDashboardReaction(int& mask) const {
  mask = _DashboardReaction;
  return S_OK;
}

HRESULT VEXKyBaseComponent::GetDashboardReactionToTakeIntoAccount(int& mask) const {
  mask = _ReactionsToTakeIntoAccount;
  return S_OK;
}

HRESULT VEXKyBaseComponent::IsDashboardReactionRemoved(unsigned char& removed) const {
  removed = _DashboardReactionRemoved;
  return S_OK;
}

HRESULT VEXKyBaseComponent::Enable(VEXCommand*, VEXNotification*) {
  _Enabled = 1;
  // Subscribes again and, unless the kinds are removed, applies the settings at once, which makes
  // up for changes missed in between.
  SetDashboardReaction(_DashboardReaction);
  return S_OK;
}

HRESULT VEXKyBaseComponent::Disable(VEXCommand*, VEXNotification*) {
  _Enabled = 0;
  StopListening(_toSettings);
  return S_OK;
}

HRESULT VEXKyBaseComponent::SetManipulatorsShowMode(unsigned char mode) {
  _ShowMode = mode;
  // Only mode 1 follows the settings; with another mode the mask stays for the next time.
  if (mode == 1)
    SetDashboardReaction(_DashboardReaction);
  else
    StopListening(_toSettings);
  return S_OK;
}

HRESULT VEXKyBaseComponent::SetShowMode(unsigned char mode) {
  // Named with its class, so an override of SetManipulatorsShowMode is not called from here.
  return VEXKyBaseComponent::SetManipulatorsShowMode(mode);
}

// Sets one kind for each call: 0x60 changes continuity and leaves coupling points as they are.
HRESULT VEXKyBaseComponent::SetShowMode(unsigned char mode, int kinds, unsigned char, unsigned char) {
  _ShowModes[FindKind(kinds)] = mode;
  return S_OK;
}

HRESULT VEXKyBaseComponent::GetShowMode(unsigned char& mode) const {
  mode = _ShowMode;
  return S_OK;
}

HRESULT VEXKyBaseComponent::GetShowMode(int kinds, unsigned char& mode) const {
  // Without a kind in the mask, mode is left untouched although S_OK is returned, so the caller
  // has to give it a value first.
  if (const int kind = FindKind(kinds))
    mode = static_cast<unsigned char>(_ShowModes[kind]);
  return S_OK;
}

HRESULT VEXKyBaseComponent::ManageShowMode(VEXKyBaseComponent* like) {
  // Copies only when the mask removed last had a kind, that is, when showing has been taken over
  // by the owner.
  if (!like || !(_ReactionsToTakeIntoAccount & allKindsAndSilent))
    return S_OK;
  unsigned char whole = 1;
  like->GetShowMode(whole);
  const int mask = _DashboardReaction;
  if (!(mask & allKinds)) {
    SetShowMode(whole, 0, 1, 1);
    return S_OK;
  }
  // The mask 1 holds no kind and stands for the whole; the kinds in the component's own mask
  // follow one by one.
  SetShowMode(whole, 1, 1, 0);
  for (const ShowKind& kind : showKinds)
    if (mask & kind.bit) {
      unsigned char mode = 1;
      like->GetShowMode(kind.bit, mode);
      SetShowMode(mode, kind.bit, 0, 0);
    }
  return S_OK;
}

// One shown kind is enough: with 0x60, continuity off and coupling points on give 1. Only
// unshifted bits count, so a mask of 0x200000 alone fails, with visible at 0.
HRESULT VEXKyBaseComponent::GetVisibilityStatus(unsigned char& visible) const {
  visible = 0;
  if (!_Settings || !(_DashboardReaction & allKinds))
    return E_FAIL;
  for (const ShowKind& kind : showKinds)
    if (_DashboardReaction & kind.bit && (static_cast<Settings*>(_Settings)->*kind.isShown)())
      visible = 1;
  return S_OK;
}
