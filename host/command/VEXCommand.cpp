#include "VEXCommand.h"

#include <algorithm>

#include "VEXCleaner.h"
#include "VEXEventScope.h"
#include "VEXScopeExit.h"

struct VEXCommand::Subscription {
  VEXCommand* sender; // null: any
  std::weak_ptr<char> senderLife;
  VEXNotificationKey key;
  std::vector<char> method;
  void* data;
  Call call;
  bool removed = false;

  bool IsAbout(const VEXCommand* from, const VEXNotificationKey& about) const { return sender == from && key == about; }
  bool Hears(const VEXCommand* from, const VEXNotification& notification) const {
    return !removed && (!sender || (sender == from && !senderLife.expired())) && key.Matches(notification);
  }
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
  LeaveFather();
  _father = father;
  if (father)
    father->_children.push_back(this);
}

void VEXCommand::SendNotification(VEXCommand* to, VEXNotification* notification) {
  if (!to || !notification)
    return;
  const VEXNotification_var kept(notification);
  if (notification->IsDeletedAfterDelivery())
    VEXCleaner::DeleteOnTransactionEnd(notification);
  const VEXCommand_var self(this);
  RunAsDelivery([&] {
    for (VEXCommand_var at(to); at && !at->IsEnding() && !at->Receive(this, notification); at = at->_father)
      ;
  });
}

bool VEXCommand::Receive(VEXCommand* from, VEXNotification* notification) {
  _receptions.push_back({from, notification});
  const VEXScopeExit over([this] { _receptions.pop_back(); });
  bool taken = false;
  for (const std::shared_ptr<Subscription>& heard : std::vector(_heard))
    if (!IsEnding() && heard->Hears(from, *notification)) {
      taken = true;
      heard->call(from, notification, heard->data);
    }
  if (IsEnding())
    return true;
  return AnalyseNotification(from, notification) == VEXNotifDontTransmit || taken;
}

void VEXCommand::Subscribe(VEXCommand* sender, const VEXNotificationKey& key, std::vector<char> method, void* data,
                           Call call) {
  if (key.IsNull())
    return;
  for (const std::shared_ptr<Subscription>& heard : _heard)
    if (heard->IsAbout(sender, key) && heard->method == method && (!sender || !heard->senderLife.expired())) {
      heard->data = data;
      return;
    }
  std::erase_if(_heard, [](const auto& heard) { return heard->sender && heard->senderLife.expired(); });
  const std::weak_ptr<char> life = sender ? sender->_life : std::shared_ptr<char>();
  _heard.push_back(std::make_shared<Subscription>(Subscription{sender, life, key, std::move(method), data, std::move(call)}));
}

void VEXCommand::Unsubscribe(VEXCommand* sender, const VEXNotificationKey& key, const std::vector<char>& method) {
  std::erase_if(_heard, [&](const std::shared_ptr<Subscription>& heard) {
    const bool goes = heard->IsAbout(sender, key) && (method.empty() || heard->method == method);
    heard->removed |= goes;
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
  for (std::size_t i = 0; i < Deliveries().back().size(); ++i) // it may grow; an exception drops the rest
    std::function<void()>(Deliveries().back()[i])();
}

void VEXCommand::AfterDelivery(std::function<void()> act) {
  if (Deliveries().empty())
    act();
  else
    Deliveries().back().push_back(std::move(act));
}

VEXBaseUnknown* VEXCommand::SendCommandSpecificObject(const char* className, VEXNotification* notification) {
  for (std::size_t i = _receptions.size(); i-- > 0;)
    if (_receptions[i].notification == notification && _receptions[i].from != this)
      return _receptions[i].from->SendCommandSpecificObject(className, notification);
  return nullptr;
}

bool VEXCommand::IsEnding() const { return _asked || (_father && _father->IsEnding()); }

void VEXCommand::RequestDelayedDestruction() {
  if (std::exchange(_asked, true))
    return;
  VEXEventScope::AtEnd([this, life = std::weak_ptr<char>(_life)] {
    if (life.expired())
      return; // it went by itself
    LogicalDeath();
    Release();
  });
}

HRESULT VEXCommand::LogicalDeath() {
  if (std::exchange(_dead, true))
    return S_FALSE;
  EndSubscriptions();
  return S_OK;
}

void VEXCommand::EndSubscriptions() {
  for (const std::shared_ptr<Subscription>& heard : _heard)
    heard->removed = true;
  _heard.clear();
  VEXEventSubscriber::EndSubscriptions();
}
