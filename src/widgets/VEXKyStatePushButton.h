#pragma once

#include "VEXDlgPushButton.h"
#include "VEXKyNotification.h"
#include "VEXRawColl.h"

class VEXKyPushButtonNotification : public VEXClass<VEXKyPushButtonNotification, VEXKyNotification> {};
/// The notification's value is the state now shown.
class VEXKyStatePushButtonNotification
    : public VEXClass<VEXKyStatePushButtonNotification, VEXKyPushButtonNotification> {};

/// A button that goes through states, from 1, each with its icon and helps. There are as many as icon names.
class VEXKyStatePushButton : public VEXClass<VEXKyStatePushButton, VEXDlgPushButton> {
public:
  VEXKyStatePushButton(VEXDialog* parent, const VEXString& name, std::uint64_t style);
  VEXKyStatePushButton(const VEXKyStatePushButton&) = delete;

  // New names or helps lead back to state 1.
  void SetIconNames(const VEXListValVEXString&);
  void SetShortHelps(const VEXListValVEXUnicodeString&);
  void SetLongHelps(const VEXListValVEXUnicodeString&);

  void SetState(short); // one that there isn't changes nothing. Never sends
  void GetState(short& state) const { state = _state; }
  VEXNotification* GetStateNotification() { return Event<VEXKyStatePushButtonNotification>(); }
  void ApplyState(short);
  void ActivateCB(VEXCommand*, VEXNotification*, void*);

private:
  VEXListValVEXString _iconNames;
  VEXListValVEXUnicodeString _shortHelps, _longHelps;
  short _state = 1;
};
