/*
 * Keeps the number of the current state and dresses the button for it. Clicks, SetState and new
 * lists all end in ApplyState, which also writes the number into the notification, so its value is
 * up to date before a click sends it to the father.
 */
#include "VEXKyStatePushButton.h"

VEXKyStatePushButton::VEXKyStatePushButton(VEXDialog* parent, const VEXString& name, std::uint64_t style)
    : VEXClass(parent, name, style) {
  Event<VEXKyStatePushButtonNotification>()->SetValue(_state);
  AddAnalyseNotificationCB(this, GetPushBActivateNotification(), &VEXKyStatePushButton::ActivateCB, VEXDataOfInt(1));
}

void VEXKyStatePushButton::SetIconNames(const VEXListValVEXString& names) {
  _iconNames = names;
  ApplyState(1);
}

void VEXKyStatePushButton::SetShortHelps(const VEXListValVEXUnicodeString& helps) {
  _shortHelps = helps;
  ApplyState(1);
}

void VEXKyStatePushButton::SetLongHelps(const VEXListValVEXUnicodeString& helps) {
  _longHelps = helps;
  ApplyState(1);
}

void VEXKyStatePushButton::SetState(short state) {
  // The icon names set the limit: with three of them 4 is refused, even if there are four helps.
  if (state >= 1 && state <= _iconNames.Size())
    ApplyState(state);
}

/// What a state doesn't have stays as it was.
void VEXKyStatePushButton::ApplyState(short state) {
  _state = state;
  Event<VEXKyStatePushButtonNotification>()->SetValue(state);
  // The lists count from 1, so a lower state is recorded but looks nothing up.
  if (state < 1)
    return;
  if (state <= _iconNames.Size())
    SetIconName(_iconNames[state]);
  if (state <= _shortHelps.Size())
    SetShortHelp(_shortHelps[state]);
  if (state <= _longHelps.Size())
    SetLongHelp(_longHelps[state]);
}

void VEXKyStatePushButton::ActivateCB(VEXCommand*, VEXNotification*, void*) {
  // With three icon names 1 leads to 2, 2 to 3 and 3 back to 1; with none it stays at 1.
  ApplyState(_state < _iconNames.Size() ? static_cast<short>(_state + 1) : static_cast<short>(1));
  SendNotification(GetFather(), GetStateNotification());
}
