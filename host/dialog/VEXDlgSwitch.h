#pragma once

#include <vector>

#include "VEXDialog.h"

/// What is on or off: a check or radio button or item. Modified is the event of its changes.
template <class Base, class Modified> class VEXDlgSwitch : public Base {
public:
  using Base::Base;

  unsigned long GetState() const { return _on ? VEXDlgCheck : VEXDlgUncheck; }
  /// VEXDlgCheck or VEXDlgUncheck. A change sends when notify is 1.
  void SetState(unsigned long state, int notify) {
    if (Turn(state) && notify)
      SendModified();
  }

protected:
  bool Turn(unsigned long state) { // true: it has changed
    if ((state != VEXDlgCheck && state != VEXDlgUncheck) || state == GetState())
      return false;
    _on = !_on;
    return true;
  }
  void SendModified() { this->SendNotification(this, this->template Event<Modified>()); }

private:
  bool _on = false;
};

/// A switch that turns the others of its group off. The one that went off sends before the one that went on.
template <class Self, class Base, class Modified> class VEXDlgExclusiveSwitch : public VEXDlgSwitch<Base, Modified> {
public:
  using VEXDlgSwitch<Base, Modified>::VEXDlgSwitch;

  void SetState(unsigned long state, int notify) {
    if (state == VEXDlgCheck && this->GetState() != state)
      Choose(notify);
    else
      VEXDlgSwitch<Base, Modified>::SetState(state, notify);
  }

protected:
  virtual std::vector<Self*> GetGroup() const = 0; // itself included

  void Choose(int notify) {
    std::vector<Self*> changed;
    for (Self* other : GetGroup())
      if (other != this && other->Turn(VEXDlgUncheck))
        changed.push_back(other);
    this->Turn(VEXDlgCheck);
    if (!notify)
      return;
    for (Self* other : changed)
      other->SendModified();
    this->SendModified();
  }
};
