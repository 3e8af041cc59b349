#pragma once

#include "VEXIModelEvents.h"

/// Model events ready made: data extensions of the objects that send them derive from it.
class VEXModelEvents : public VEXClass<VEXModelEvents, VEXIModelEvents> {
public:
  void Dispatch(VEXNotification&) override;
  VEXNotificationDispatcher* GetDispatcher() override;

protected:
  /// Who publishes the events of an object too. The base: nobody.
  virtual VEXBaseUnknown_var GetFatherOf(VEXBaseUnknown* object) const { return {}; }

private:
  VEXVar<VEXNotificationDispatcher> _dispatcher; // made when somebody asks for it
};
