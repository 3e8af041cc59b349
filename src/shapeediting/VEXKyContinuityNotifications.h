#pragma once

#include "VEXNotification.h"

/// Another continuity was chosen in a tag.
class VEXKyContinuityModifNotification : public VEXClass<VEXKyContinuityModifNotification, VEXNotification> {
public:
  VEXBaseUnknown* GetSender() const { return _sender; }
  void SetSender(VEXBaseUnknown* sender) { _sender = sender; } // never owned

private:
  VEXBaseUnknown* _sender = nullptr;
};

/// The mouse is over a tag.
class VEXKyContinuityPreactivateNotification
    : public VEXClass<VEXKyContinuityPreactivateNotification, VEXNotification> {};
