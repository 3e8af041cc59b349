#pragma once

#include <functional>
#include <map>
#include <memory>

#include "VEXClass.h"

class VEXNotification;
struct VEXSubscription;
using VEXSubscriptions = std::map<int, std::shared_ptr<VEXSubscription>>; // by number, so in the order they were made

template <class S>
using VEXCallback = void (S::*)(const char* event, void* publisher, VEXNotification*, void* data, int id);

/// Whoever listens to events. A subscription ends with either side.
class VEXEventSubscriber : public VEXClass<VEXEventSubscriber, VEXBaseUnknown> {
public:
  VEXEventSubscriber() = default;
  VEXEventSubscriber(const VEXEventSubscriber&) : VEXEventSubscriber() {}
  VEXEventSubscriber& operator=(const VEXEventSubscriber&) { return *this; }
  ~VEXEventSubscriber() override { EndSubscriptions(); }

  /// Answers the number of the subscription, unique in the process, from 1000 on; 0 for a null publisher or event.
  template <class S>
  int AddCallback(VEXBaseUnknown* publisher, const char* event, VEXCallback<S> method, void* data = nullptr) {
    auto* self = static_cast<S*>(this);
    return Subscribe(publisher, event, data,
                     [self, method](const char* event, void* publisher, VEXNotification* notification, void* data,
                                    int id) { (self->*method)(event, publisher, notification, data, id); });
  }
  /// Looks up the number and never follows the publisher's pointer, which may be dead.
  void RemoveCallback(VEXBaseUnknown* publisher, int id);
  void RemoveCallbacksOn(VEXBaseUnknown* publisher, const char* event, void* data = nullptr); // null: whatever the data

protected:
  virtual bool IsDeaf() const { return false; } // while it is, no callback reaches it
  void EndSubscriptions() override;

private:
  using Call = std::function<void(const char* event, void* publisher, VEXNotification*, void* data, int id)>;
  friend struct VEXSubscription;
  int Subscribe(VEXBaseUnknown* publisher, const char* event, void* data, Call);

  VEXSubscriptions _subscriptions;
};
