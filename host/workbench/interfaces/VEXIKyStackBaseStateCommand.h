/*
 * Lets a command be switched on and off through two calls that take the sending command and its
 * notification. The template adapter keeps no state of its own: it passes each call to the object
 * it was created for and hands back that object's status unchanged.
 */
#pragma once

#include "VEXCommandEnums.h"
#include "VEXFillDictionary.h"

class VEXCommand;
class VEXNotification;

/// A state command that others are stacked upon.
class VEXIKyStackBaseStateCommand : public VEXClass<VEXIKyStackBaseStateCommand, VEXBaseUnknown> {
public:
  virtual VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) = 0;
  virtual VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) = 0;
};
using VEXIKyStackBaseStateCommand_var = VEXVar<VEXIKyStackBaseStateCommand>;

/// Answers the interface on a class with the same operations.
template <class Class> class TIEVEXIKyStackBaseStateCommand : public VEXTIE<VEXIKyStackBaseStateCommand, Class> {
public:
  using VEXTIE<VEXIKyStackBaseStateCommand, Class>::VEXTIE;
  VEXStatusChangeRC Activate(VEXCommand* from, VEXNotification* notification) override {
    return this->Self()->Activate(from, notification);
  }
  VEXStatusChangeRC Desactivate(VEXCommand* from, VEXNotification* notification) override {
    return this->Self()->Desactivate(from, notification);
  }
  // Each call allocates a new adapter, so two calls for one object give two adapters.
  static VEXBaseUnknown* Create(VEXBaseUnknown* object) { return new TIEVEXIKyStackBaseStateCommand(object); }
};
