#include "VEXCallbackManager.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "VEXEventScope.h"

/// One interest in one event; it is alive as long as both ends know it.
struct VEXSubscription : std::enable_shared_from_this<VEXSubscription> {
  VEXSubscription(int id, const char* event, void* data, VEXEventSubscriber* subscriber, VEXCallbackManager* manager,
                  VEXEventSubscriber::Call call)
      : id(id), event(event), data(data), subscriber(subscriber), manager(manager), call(std::move(call)) {}

  int id;
  std::string event;
  void* data;
  VEXEventSubscriber* subscriber;
  VEXCallbackManager* manager;
  VEXEventSubscriber::Call call;

  bool IsAlive() const { return manager != nullptr; }

  void Begin() { manager->_subscribed.push_back(shared_from_this()); }

  void End() {
    if (!IsAlive())
      return;
    const auto isThis = [this](const std::shared_ptr<VEXSubscription>& other) { return other.get() == this; };
    std::erase_if(std::exchange(manager, nullptr)->_subscribed, isThis);
    std::erase_if(subscriber->_subscriptions, isThis);
  }
};

int VEXEventSubscriber::Subscribe(VEXBaseUnknown* publisher, const char* event, void* data, Call call) {
  static int lastId = 999;
  if (!publisher || !event)
    return 0;
  VEXCallbackManager* manager = publisher->GetCallbackManager();
  const auto subscription =
      std::make_shared<VEXSubscription>(++lastId, event, data, this, manager, std::move(call));
  subscription->Begin();
  _subscriptions.push_back(subscription);
  return subscription->id;
}

void VEXEventSubscriber::RemoveCallback(VEXBaseUnknown* /*publisher*/, int id) {
  for (const std::shared_ptr<VEXSubscription>& subscription : _subscriptions)
    if (subscription->id == id)
      return std::shared_ptr(subscription)->End();
}

void VEXEventSubscriber::RemoveCallbacksOn(VEXBaseUnknown* publisher, const char* event, void* data) {
  if (!publisher || !event)
    return;
  const VEXCallbackManager* manager = publisher->GetCallbackManager();
  for (const std::shared_ptr<VEXSubscription>& subscription : std::vector(_subscriptions))
    if (subscription->manager == manager && subscription->event == event && (!data || subscription->data == data))
      subscription->End();
}

void VEXEventSubscriber::EndSubscriptions() {
  for (const std::shared_ptr<VEXSubscription>& subscription : std::vector(_subscriptions))
    subscription->End();
}

VEXCallbackManager::~VEXCallbackManager() {
  for (const std::shared_ptr<VEXSubscription>& subscription : std::vector(_subscribed))
    subscription->End();
}

void VEXCallbackManager::DispatchCallbacks(const char* event, VEXNotification* notification, void* publisher) {
  if (!event)
    return;
  const VEXEventScope scope;
  const std::vector<std::shared_ptr<VEXSubscription>> subscribed = _subscribed;
  if (subscribed.empty())
    return;
  const VEXBaseUnknown_var owner(GetImpl());
  for (const std::shared_ptr<VEXSubscription>& subscription : subscribed) {
    if (!subscription->IsAlive() || subscription->event != event)
      continue;
    const VEXBaseUnknown_var subscriber(subscription->subscriber);
    subscription->call(event, publisher ? publisher : static_cast<VEXBaseUnknown*>(owner), notification,
                       subscription->data, subscription->id);
  }
}
