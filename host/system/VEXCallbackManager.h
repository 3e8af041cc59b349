#pragma once

#include "VEXEventSubscriber.h"

/// The subscriptions to the events of one object. It is its own callback manager, so settings objects derive from it.
class VEXCallbackManager : public VEXClass<VEXCallbackManager, VEXEventSubscriber> {
public:
  VEXCallbackManager() = default;
  VEXCallbackManager(const VEXCallbackManager&) : VEXCallbackManager() {}
  VEXCallbackManager& operator=(const VEXCallbackManager&) { return *this; }
  ~VEXCallbackManager() override;

  VEXCallbackManager* GetCallbackManager() override { return this; }
  /// Delivers to all who listen now and still do when their turn comes. Without a publisher callbacks get the object
  /// that owns this manager.
  void DispatchCallbacks(const char* event, VEXNotification* = nullptr, void* publisher = nullptr);

private:
  friend struct VEXSubscription;
  VEXSubscriptions _subscribed;
};
