#pragma once

#include "VEXEventSubscriber.h"

/// Base of data extensions that listen to events.
class VEXExtensionAdapter : public VEXClass<VEXExtensionAdapter, VEXEventSubscriber> {
public:
  // These subscriptions carry the adapter itself as data, which tells them from its other callbacks.
  void AddSubscription(VEXBaseUnknown* publisher, const char* event) {
    AddCallback(publisher, event, &VEXExtensionAdapter::Deliver, this);
  }
  void RemoveSubscriptionsOn(VEXBaseUnknown* publisher, const char* event) {
    RemoveCallbacksOn(publisher, event, this);
  }

protected:
  virtual void OnSubscription(const char* event, void* publisher, VEXNotification*, void* data, int id) {}

private:
  void Deliver(const char* event, void* publisher, VEXNotification* notification, void* /*mark*/, int id) {
    OnSubscription(event, publisher, notification, nullptr, id);
  }
};
