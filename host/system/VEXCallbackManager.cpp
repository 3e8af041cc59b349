/*
 * Connects subscribers with the events of publishers and calls them when an event is dispatched.
 * One shared subscription is entered in two tables, the subscriber's and that of the publisher's
 * manager, and End takes it out of both. Whichever side goes first ends its subscriptions, so
 * neither keeps a pointer to the other. Dispatch works on its own list of shared pointers, so
 * callbacks may subscribe and unsubscribe while it runs.
 */
#include "VEXCallbackManager.h"

#include <string>
#include <vector>

#include "VEXEventScope.h"

/// One interest in one event; it is alive as long as both ends know it.
struct VEXSubscription {
  int id;
  std::string event;
  void* data;
  VEXEventSubscriber* subscriber;
  VEXCallbackManager* manager;
  VEXEventSubscriber::Call call;

  bool IsAlive() const { return manager != nullptr; }
  // The order matters: once the subscription has ended, the subscriber may be gone and must not be
  // asked.
  bool IsHeard() const { return IsAlive() && !subscriber->IsDeaf(); }

  static void Begin(const std::shared_ptr<VEXSubscription>& subscription) {
    subscription->manager->_subscribed.emplace(subscription->id, subscription);
    subscription->subscriber->_subscriptions.emplace(subscription->id, subscription);
  }

  static void End(std::shared_ptr<VEXSubscription> subscription) { // by value: it outlives both entries
    if (!subscription->IsAlive())
      return;
    // Clearing the manager marks the subscription as ended for a dispatch that still holds it.
    std::exchange(subscription->manager, nullptr)->_subscribed.erase(subscription->id);
    subscription->subscriber->_subscriptions.erase(subscription->id);
  }

  static void EndAll(VEXSubscriptions& subscriptions) {
    // End erases from this very table, so the loop takes the first entry anew instead of advancing
    // an iterator.
    while (!subscriptions.empty())
      End(subscriptions.begin()->second);
  }
};

int VEXEventSubscriber::Subscribe(VEXBaseUnknown* publisher, const char* event, void* data, Call call) {
  // The first id given is 1000; 0 means that nothing was subscribed.
  static int lastId = 999;
  if (!publisher || !event)
    return 0;
  VEXCallbackManager* manager = publisher->GetCallbackManager();
  VEXSubscription::Begin(
      std::make_shared<VEXSubscription>(VEXSubscription{++lastId, event, data, this, manager, std::move(call)}));
  return lastId;
}

// The id alone is enough, since one counter serves all publishers. An unknown id does nothing.
void VEXEventSubscriber::RemoveCallback(VEXBaseUnknown* /*publisher*/, int id) {
  if (const auto found = _subscriptions.find(id); found != _subscriptions.end())
    VEXSubscription::End(found->second);
}

void VEXEventSubscriber::RemoveCallbacksOn(VEXBaseUnknown* publisher, const char* event, void* data) {
  if (!publisher || !event)
    return;
  const VEXCallbackManager* manager = publisher->GetCallbackManager();
  // Goes through a copy, because End erases from the original. Null data matches subscriptions
  // with any data.
  for (const auto& [id, subscription] : VEXSubscriptions(_subscriptions))
    if (subscription->manager == manager && subscription->event == event && (!data || subscription->data == data))
      VEXSubscription::End(subscription);
}

void VEXEventSubscriber::EndSubscriptions() { VEXSubscription::EndAll(_subscriptions); }

VEXCallbackManager::~VEXCallbackManager() { VEXSubscription::EndAll(_subscribed); }

void VEXCallbackManager::DispatchCallbacks(const char* event, VEXNotification* notification, void* publisher) {
  if (!event)
    return;
  const VEXEventScope scope;
  // Collected before the first call: who subscribes during a callback waits for the next dispatch,
  // and who is removed is passed over by IsHeard.
  std::vector<std::shared_ptr<VEXSubscription>> listening;
  for (const auto& [id, subscription] : _subscribed)
    if (subscription->event == event)
      listening.push_back(subscription);
  if (listening.empty())
    return;
  // The handles on owner and subscriber are held during the calls, in case a callback gives back
  // the last other reference.
  const VEXBaseUnknown_var owner(GetImpl());
  for (const std::shared_ptr<VEXSubscription>& subscription : listening) {
    if (!subscription->IsHeard())
      continue;
    const VEXBaseUnknown_var subscriber(subscription->subscriber);
    subscription->call(event, publisher ? publisher : static_cast<VEXBaseUnknown*>(owner), notification,
                       subscription->data, subscription->id);
  }
}
