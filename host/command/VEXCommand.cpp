/*
 * Carries notifications up a tree of commands and keeps the subscriptions that listen on the way.
 * SendNotification climbs from the target through its fathers, and each stop goes through Receive,
 * which calls the matching subscriptions and then AnalyseNotification. Deliveries nest on one
 * process-wide stack, and what AfterDelivery puts off runs as the innermost one closes. Ending
 * goes in steps: RequestDelayedDestruction marks the command, WaitForTurn queues it for the end of
 * the event scope, and there LogicalDeath drops the subscriptions before the reference is
 * released.
 */
#include "VEXCommand.h"

#include <algorithm>

#include "VEXCleaner.h"
#include "VEXEventScope.h"
#include "VEXScopeExit.h"

struct VEXCommand::Subscription {
  int order; // of all subscriptions, since those to one sender and those to any are kept apart
  // Empty in a subscription to any sender. An empty weak pointer counts as expired, so the sender
  // must be tested for null before this is asked.
  std::weak_ptr<char> senderLife;
  VEXNotificationKey key;
  std::vector<char> method;
  void* data;
  Call call;
  // A delivery under way holds its own list of shared pointers; without this flag it would still
  // call a subscription that has left the map.
  bool removed = false;
};

namespace {

/// What waits for the running deliveries, innermost last.
std::vector<std::vector<std::function<void()>>>& Deliveries() {
  static auto& running = *new std::vector<std::vector<std::function<void()>>>;
  return running;
}

} // namespace

VEXCommand::VEXCommand(VEXCommand* father, const VEXString& name, VEXCommandMode mode) : _name(name), _mode(mode) {
  VEXCommand::SetFather(father);
}

VEXCommand::VEXCommand(const VEXCommand& other) : VEXCommand(nullptr, other._name, other._mode) {}

VEXCommand::~VEXCommand() {
  LeaveFather();
  // The copy keeps the loop valid if an override changes _children. The father is cleared first,
  // because a child may outlive this command and would otherwise erase itself from a destroyed
  // list.
  for (VEXCommand* child : std::vector(_children)) {
    child->_father = nullptr;
    child->RequestDelayedDestruction(); // at the end of the queue: an owner that asks too finds them alive
  }
}

void VEXCommand::LeaveFather() {
  if (_father)
    std::erase(_father->_children, this);
  _father = nullptr;
}

void VEXCommand::SetFather(VEXCommand* father) {
  if (father == _father)
    return;
  LeaveFather();
  _father = father;
  if (father)
    father->_children.push_back(this);
}

void VEXCommand::SendNotification(VEXCommand* to, VEXNotification* notification) {
  if (!notification)
    return;
  const VEXEventScope scope;
  const VEXNotification_var kept(notification);
  // Comes before the test of the target, so that a notification sent to nobody is still cleaned
  // up.
  if (notification->IsDeletedAfterDelivery())
    VEXCleaner::DeleteOnTransactionEnd(notification);
  if (!to)
    return;
  const VEXCommand_var self(this);
  RunAsDelivery([&] {
    // Moves on to the father that the command has after Receive, so a callback that reattaches it
    // changes the route.
    for (VEXCommand_var at(to); at && !at->IsEnding() && !at->Receive(this, notification); at = at->_father)
      ;
  });
}

bool VEXCommand::Receive(VEXCommand* from, VEXNotification* notification) {
  _receptions.push_back({from, notification});
  const VEXScopeExit over([this] { _receptions.pop_back(); });
  bool taken = false;
  // The list is a snapshot: callbacks may subscribe and unsubscribe during the loop. A new
  // subscription waits for the next notification.
  for (const std::shared_ptr<Subscription>& heard : FindListeners(from, *notification))
    if (!heard->removed && !IsEnding()) {
      taken = true;
      heard->call(from, notification, heard->data);
    }
  // A command that a callback has asked to end counts as having taken the notification, and its
  // AnalyseNotification is not called.
  if (IsEnding())
    return true;
  // The call stands before the flag on purpose of order: the other way round, a callback that took
  // the notification would cut it short.
  return AnalyseNotification(from, notification) == VEXNotifDontTransmit || taken;
}

/// In the order in which they subscribed.
VEXCommand::Subscriptions VEXCommand::FindListeners(VEXCommand* from, const VEXNotification& notification) const {
  Subscriptions listeners;
  for (const VEXCommand* sender : {from, static_cast<VEXCommand*>(nullptr)}) {
    const auto heard = _heard.find(sender);
    if (heard == _heard.end())
      continue;
    for (const std::shared_ptr<Subscription>& subscription : heard->second)
      if ((!sender || !subscription->senderLife.expired()) && subscription->key.Matches(notification))
        listeners.push_back(subscription);
  }
  // The two lists are each in order but joined end to end: 1 and 4 from this sender, then 2 from
  // any, become 1, 2, 4.
  std::sort(listeners.begin(), listeners.end(), [](const auto& a, const auto& b) { return a->order < b->order; });
  return listeners;
}

void VEXCommand::Subscribe(VEXCommand* sender, const VEXNotificationKey& key, std::vector<char> method, void* data,
                           Call call) {
  static int subscriptionsMade = 0;
  if (key.IsNull())
    return;
  // The sweep walks the whole map, so it waits until the map has as many senders as buckets.
  if (_heard.size() >= _heard.bucket_count()) // before it grows
    ForgetDeadSenders();
  Subscriptions& heard = _heard[sender];
  if (sender) // another one may have lived at its address
    std::erase_if(heard, [](const auto& subscription) { return subscription->senderLife.expired(); });
  // The entry found keeps its order, so subscribing twice still means one call, in the first
  // position.
  for (const std::shared_ptr<Subscription>& subscription : heard)
    if (subscription->key == key && subscription->method == method) {
      subscription->data = data;
      return;
    }
  heard.push_back(std::make_shared<Subscription>(Subscription{.order = ++subscriptionsMade,
                                                              .senderLife = sender ? sender->_life : nullptr,
                                                              .key = key,
                                                              .method = std::move(method),
                                                              .data = data,
                                                              .call = std::move(call)}));
}

// The front entry speaks for its list, since Subscribe removes expired entries before it adds one.
// The list for any sender is spared: its lives are empty and would look expired.
void VEXCommand::ForgetDeadSenders() {
  std::erase_if(_heard, [](const auto& heard) {
    return heard.first && (heard.second.empty() || heard.second.front()->senderLife.expired());
  });
}

void VEXCommand::Unsubscribe(VEXCommand* sender, const VEXNotificationKey& key, const std::vector<char>& method) {
  const auto heard = _heard.find(sender);
  if (heard == _heard.end())
    return;
  std::erase_if(heard->second, [&](const std::shared_ptr<Subscription>& subscription) {
    // MethodId gives at least one byte, which leaves the empty vector free to mean all methods.
    const bool goes = subscription->key == key && (method.empty() || subscription->method == method);
    subscription->removed |= goes;
    return goes;
  });
}

void VEXCommand::RemoveAnalyseNotificationCB(VEXCommand* sender, VEXNotificationKey key) {
  Unsubscribe(sender, key, {});
}

void VEXCommand::RunAsDelivery(const std::function<void()>& deliver) {
  const VEXEventScope scope;
  Deliveries().emplace_back();
  const VEXScopeExit leave([] { Deliveries().pop_back(); });
  deliver();
  // Each function is copied before it runs, because one that puts off another may make the list
  // move its elements. The list is looked up afresh each time, as nested deliveries can move it
  // too.
  for (std::size_t i = 0; i < Deliveries().back().size(); ++i) // it may grow; an exception drops the rest
    std::function<void()>(Deliveries().back()[i])();
}

void VEXCommand::AfterDelivery(std::function<void()> act) {
  if (Deliveries().empty())
    act();
  else
    Deliveries().back().push_back(std::move(act));
}

// Asks back along the way the notification came: if A hands it to B and B to C, C asks B, and the
// base version in B asks A. The newest reception comes first.
VEXBaseUnknown* VEXCommand::SendCommandSpecificObject(const char* className, VEXNotification* notification) {
  for (std::size_t i = _receptions.size(); i-- > 0;) {
    const Reception reception = _receptions[i];
    if (reception.notification != notification || reception.from == this || reception.isAsked)
      continue;
    _receptions[i].isAsked = true; // two that send it to each other would ask in a circle
    // Goes by index, since a reception that starts during the question may move the elements.
    const VEXScopeExit answered([this, i] { _receptions[i].isAsked = false; });
    return reception.from->SendCommandSpecificObject(className, notification);
  }
  return nullptr;
}

// Worked out from the fathers and not stored, so one request silences the whole subtree at once.
bool VEXCommand::IsEnding() const { return _asked || (_father && _father->IsEnding()); }

// Only the first request queues; a second would release the same reference again.
void VEXCommand::RequestDelayedDestruction() {
  if (!std::exchange(_asked, true))
    WaitForTurn();
}

void VEXCommand::WaitForTurn() {
  _waiting = true;
  VEXEventScope::AtEnd([this, life = std::weak_ptr<char>(_life)] {
    if (life.expired())
      return; // it went by itself
    // Makes fathers end before their children: if child C comes up while its father F still waits,
    // C queues again behind F.
    if (IsBelowWaiting())
      return WaitForTurn(); // who stands above it may ask for it again while ending
    // Cleared even if other references keep the command alive, or those below it would queue again
    // without end.
    _waiting = false;
    if (!_dead)
      LogicalDeath();
    // Must stay last, as it may destroy the command whose members are used above.
    Release();
  });
}

bool VEXCommand::IsBelowWaiting() const { return _father && (_father->_waiting || _father->IsBelowWaiting()); }

void VEXCommand::LastReferenceGone() {
  _asked = true; // what its parts still send while it ends does not reach it
  VEXEventSubscriber::LastReferenceGone();
}

HRESULT VEXCommand::LogicalDeath() {
  if (std::exchange(_dead, true))
    return S_FALSE;
  EndSubscriptions();
  return S_OK;
}

void VEXCommand::EndSubscriptions() {
  for (const auto& [sender, heard] : _heard)
    for (const std::shared_ptr<Subscription>& subscription : heard)
      subscription->removed = true;
  _heard.clear();
  VEXEventSubscriber::EndSubscriptions();
}
