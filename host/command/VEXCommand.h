#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "VEXCallbackManager.h"
#include "VEXCommandEnums.h"
#include "VEXNotificationKey.h"
#include "VEXUnicodeString.h"

class VEXCommand;

/// Small integers that travel as client data.
inline void* VEXDataOfInt(int value) { return reinterpret_cast<void*>(static_cast<std::intptr_t>(value)); }
inline int VEXIntOfData(void* data) { return static_cast<int>(reinterpret_cast<std::intptr_t>(data)); }

/// A node of the tree that events climb: whatever acts or is acted on. A subscription filters what its owner RECEIVES;
/// what a callback has taken climbs no further.
class VEXCommand : public VEXClass<VEXCommand, VEXEventSubscriber> {
public:
  VEXCommand(VEXCommand* father = nullptr, const VEXString& name = "", VEXCommandMode mode = VEXCommandMsgUndefined);
  VEXCommand(const VEXCommand& other); // name and mode; neither father nor children nor subscriptions
  VEXCommand& operator=(const VEXCommand&) = delete;
  ~VEXCommand() override;

  VEXCommand* GetFather() const { return _father; }
  virtual void SetFather(VEXCommand*); // null detaches
  const std::vector<VEXCommand*>& GetCommandList() const { return _children; }
  const VEXString& GetName() const { return _name; }
  void SetName(const VEXString& name) { _name = name; }
  VEXCommandMode GetMode() const { return _mode; }

  /// Sends to a command, from which the notification climbs until somebody takes it. Returns when all is done.
  void SendNotification(VEXCommand* to, VEXNotification*);
  /// Hands a notification to this command alone: it does not climb. True: taken. For who passes events down.
  bool Receive(VEXCommand* from, VEXNotification*);

  /// Null as sender means any. Subscribing again replaces the client data.
  template <class C>
  void AddAnalyseNotificationCB(VEXCommand* sender, VEXNotificationKey key,
                                void (C::*method)(VEXCommand* sender, VEXNotification*, void* data),
                                void* data = nullptr) {
    auto* self = static_cast<C*>(this);
    Subscribe(sender, key, MethodId(method), data,
              [self, method](VEXCommand* from, VEXNotification* n, void* given) { (self->*method)(from, n, given); });
  }
  void RemoveAnalyseNotificationCB(VEXCommand* sender, VEXNotificationKey key); // all methods for the pair
  template <class C>
  void RemoveAnalyseNotificationCB(VEXCommand* sender, VEXNotificationKey key,
                                   void (C::*method)(VEXCommand*, VEXNotification*, void*)) {
    Unsubscribe(sender, key, MethodId(method));
  }
  /// Asked always, also after a callback.
  virtual VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification*) { return VEXNotifTransmit; }

  /// Runs a function when the innermost running delivery is over; outside any delivery at once.
  static void AfterDelivery(std::function<void()>);

  /// What accompanies the notification under way, with a reference, or null. The base asks the one from whom it is just
  /// receiving it.
  virtual VEXBaseUnknown* SendCommandSpecificObject(const char* className, VEXNotification*);
  VEXBaseUnknown* SendObject(const char* className, VEXNotification* n) {
    return SendCommandSpecificObject(className, n);
  }

  virtual VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) { return VEXStatusChangeRCCompleted; }
  virtual VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) { return VEXStatusChangeRCCompleted; }
  virtual VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) { return VEXStatusChangeRCCompleted; }
  virtual void Reset() {}

  /// Marks the command: it and everything below receives nothing more, and it goes when the event is over, what stands
  /// below it later.
  virtual void RequestDelayedDestruction();
  virtual HRESULT LogicalDeath(); // drops the subscriptions; once
  bool IsEnding() const;          // this or a command above it was asked to end
  virtual bool IsKeptAfterEnd() const { return false; }
  virtual bool IsParallel() const { return false; }

protected:
  bool IsDeaf() const override { return IsEnding(); }
  void EndSubscriptions() override;
  void LastReferenceGone() override;
  /// Runs a function as a delivery: events it causes and what they put off are done when this returns.
  static void RunAsDelivery(const std::function<void()>&);

private:
  using Call = std::function<void(VEXCommand*, VEXNotification*, void*)>;
  struct Subscription;
  using Subscriptions = std::vector<std::shared_ptr<Subscription>>;
  struct Reception { // a notification being received
    VEXCommand* from;
    VEXNotification* notification;
    bool isAsked = false; // for a companion, just now
  };

  template <class M> static std::vector<char> MethodId(M method) { // member pointers compare by their bytes
    const char* bytes = reinterpret_cast<const char*>(&method);
    return {bytes, bytes + sizeof method};
  }
  void Subscribe(VEXCommand* sender, const VEXNotificationKey&, std::vector<char> method, void* data, Call);
  void Unsubscribe(VEXCommand* sender, const VEXNotificationKey&, const std::vector<char>& method);
  void ForgetDeadSenders();
  Subscriptions FindListeners(VEXCommand* from, const VEXNotification&) const;
  void LeaveFather();
  void WaitForTurn();
  bool IsBelowWaiting() const;

  VEXCommand* _father = nullptr;
  std::vector<VEXCommand*> _children;
  VEXString _name;
  VEXCommandMode _mode;
  std::unordered_map<const VEXCommand*, Subscriptions> _heard; // by sender; null: any
  std::vector<Reception> _receptions;
  std::shared_ptr<char> _life = std::make_shared<char>(); // whoever must know of its end holds it weakly
  bool _asked = false, _waiting = false, _dead = false;
};

using VEXCommand_var = VEXVar<VEXCommand>;
using VEXListPtrVEXCommand = VEXListPtr<VEXCommand>;
