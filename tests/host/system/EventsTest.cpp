/*
 * Checks how events travel from publishers to listeners, and what happens when either side changes
 * or ends during a delivery. Listener records what it hears and can run an action from inside the
 * callback, which is how the tests disturb a delivery under way. Analysis does the same work as an
 * extension that lives as long as the object it belongs to. Further tests cover the event scope,
 * which holds back actions until the outermost scope closes.
 */
#include <gtest/gtest.h>

#include "VEXCallbackManager.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXExtensionAdapter.h"
#include "VEXFillDictionary.h"

namespace {

struct Listener : VEXClass<Listener, VEXEventSubscriber> {
  std::vector<void*> publishers, data;
  std::function<void()> then;
  void Hear(const char*, void* publisher, VEXNotification*, void* given, int) {
    publishers.push_back(publisher);
    data.push_back(given);
    // Runs after the recording, so the action finds its own delivery counted. Nothing is touched
    // afterwards, because the action may release this listener.
    if (then)
      then();
  }
  int Listen(VEXBaseUnknown* to, const char* event = "moved", void* given = nullptr) {
    return AddCallback(to, event, &Listener::Hear, given);
  }
};

class IListens : public VEXClass<IListens, VEXBaseUnknown> {};
class Analysis : public VEXClass<Analysis, VEXExtensionAdapter> {
public:
  static constexpr const char* Extends = "Analysed";
  static inline int ended = 0;
  ~Analysis() override {
    RemoveSubscriptionsOn(GetImpl(), "moved"); // its whole still publishes
    ++ended;
  }
  // Subscribes twice to one event, once for OnSubscription and once for OwnCallback, so one
  // dispatch raises both counters.
  void Follow(VEXBaseUnknown* publisher) {
    AddSubscription(publisher, "moved");
    AddCallback(publisher, "moved", &Analysis::OwnCallback);
  }
  int heard = 0, own = 0;

protected:
  // Counts just deliveries without data, which is how Follow subscribes.
  void OnSubscription(const char*, void*, VEXNotification*, void* data, int) override { heard += data == nullptr; }

private:
  void OwnCallback(const char*, void*, VEXNotification*, void*, int) { ++own; }
};
class Analysed : public VEXClass<Analysed, VEXBaseUnknown> {};
// Registered when the program loads, so the test can ask an Analysed for IListens by name.
const VEXFillDictionary listens(Analysis::MetaObject(), IListens::MetaObject());

} // namespace

TEST(Events, ARemovedListenerIsSkippedAndANewOneWaits) {
  VEXCallbackManager settings;
  Listener a, b, c, d;
  a.Listen(&settings);
  const int ofB = b.Listen(&settings);
  c.Listen(&settings);
  a.then = [&] {
    b.RemoveCallback(&settings, ofB);
    // True in the first delivery only, so d is added once, while that dispatch is still under way.
    if (a.data.size() == 1)
      d.Listen(&settings);
  };
  settings.DispatchCallbacks("moved");
  // One decimal digit for each listener, a last: 101 means that a and c heard once, b was removed
  // in time and d has to wait.
  EXPECT_EQ(a.data.size() + 10 * b.data.size() + 100 * c.data.size() + 1000 * d.data.size(), 101u);
  // The name comes from another address, so events must be compared by their characters. Now a and
  // c stand at 2 and d at 1, which makes 1202.
  settings.DispatchCallbacks(std::string("moved").c_str());
  EXPECT_EQ(a.data.size() + 10 * b.data.size() + 100 * c.data.size() + 1000 * d.data.size(), 1202u);
}

TEST(Events, EachSubscriptionGetsItsOwnDataAndThePublisher) {
  VEXBaseUnknown thing;
  VEXCallbackManager settings;
  Listener listener;
  int seven = 7;
  EXPECT_GE(listener.Listen(&thing, "moved", &seven), 1000);
  listener.Listen(&thing);
  // No publisher gives 0, which cannot be mistaken for an id, as those start at 1000.
  EXPECT_EQ(listener.Listen(nullptr), 0);
  thing.GetCallbackManager()->DispatchCallbacks("moved");
  EXPECT_EQ(listener.data, (std::vector<void*>{&seven, nullptr}));
  // The object itself is reported, not the callback manager it dispatches through.
  EXPECT_EQ(listener.publishers[0], &thing);
  thing.GetCallbackManager()->DispatchCallbacks("moved", nullptr, &settings);
  // Two deliveries came before, so index 2 is the first with the publisher named in the call.
  EXPECT_EQ(listener.publishers[2], &settings);
}

TEST(Events, EitherSideMayEndInsideOrBefore) {
  auto* listener = new Listener;
  auto* publisher = new VEXBaseUnknown;
  listener->Listen(publisher);
  int heard = 0;
  listener->then = [&] {
    ++heard;
    // The listener gives up its last reference while it is being called.
    listener->Release();
  };
  publisher->GetCallbackManager()->DispatchCallbacks("moved");
  publisher->GetCallbackManager()->DispatchCallbacks("moved"); // nobody is left
  EXPECT_EQ(heard, 1);

  Listener other;
  const int id = other.Listen(publisher);
  void* address = publisher;
  publisher->Release();
  other.RemoveCallback(static_cast<VEXBaseUnknown*>(address), id);
  VEXCallbackManager settings;
  other.Listen(&settings);
  settings.DispatchCallbacks("moved");
  EXPECT_EQ(other.publishers.size(), 1u) << "others are heard as before";
}

TEST(Events, WhatIsHandedOverLivesUntilTheOutermostEventEnds) {
  std::vector<int> order;
  {
    const VEXEventScope outermost;
    {
      const VEXEventScope inner;
      VEXEventScope::AtEnd([&] {
        order.push_back(1);
        // Handed over while the actions run, so it goes to the end of the queue, behind 2.
        VEXEventScope::AtEnd([&] { order.push_back(3); });
        EXPECT_TRUE(VEXEventScope::IsOpen());
      });
      VEXEventScope::AtEnd([&] { order.push_back(2); });
    }
    // Closing the inner scope runs nothing.
    EXPECT_TRUE(order.empty());
  }
  EXPECT_EQ(order, (std::vector<int>{1, 2, 3}));
  EXPECT_FALSE(VEXEventScope::IsOpen());
}

TEST(Events, AListenerMayReplaceAllItsSubscriptionsAndDispatchAgain) {
  VEXCallbackManager settings;
  Listener listener;
  const int first = listener.Listen(&settings), second = listener.Listen(&settings);
  listener.then = [&] {
    // Stops the nested dispatch from starting another one.
    if (listener.data.size() > 1)
      return;
    listener.RemoveCallback(&settings, first);
    // Removing the same id twice must not disturb the other subscriptions.
    listener.RemoveCallback(&settings, first);
    listener.RemoveCallback(&settings, second);
    listener.Listen(&settings, "moved", &settings);
    settings.DispatchCallbacks("moved");
  };
  settings.DispatchCallbacks("moved");
  // The outer dispatch gave the null. Both old subscriptions were then gone, so the second entry
  // comes from the nested dispatch to the new one.
  EXPECT_EQ(listener.data, (std::vector<void*>{nullptr, &settings}));
  listener.Listen(&settings, "stopped");
  listener.RemoveCallbacksOn(&settings, "moved");
  settings.DispatchCallbacks("moved");
  settings.DispatchCallbacks("stopped");
  // Removal by event leaves the subscription to "stopped", which adds the third entry.
  EXPECT_EQ(listener.data.size(), 3u);
}

TEST(Events, AnErrorEndsTheDelivery) {
  VEXCallbackManager settings;
  Listener first, second;
  first.Listen(&settings);
  second.Listen(&settings);
  first.then = [] { throw VEXError("refused"); };
  EXPECT_THROW(settings.DispatchCallbacks("moved"), VEXError);
  EXPECT_TRUE(second.data.empty());
  // The scope opened for the dispatch must be closed by the exception as well.
  EXPECT_FALSE(VEXEventScope::IsOpen());
}

TEST(Events, AnExtensionListensUntilItsWholeEnds) {
  VEXCallbackManager settings;
  Analysis::ended = 0;
  {
    const auto analysed = VEXVar<Analysed>::Take(new Analysed);
    // The handle ends with this statement, but the pointer stays valid because the whole keeps its
    // extension.
    auto* analysis = dynamic_cast<Analysis*>(VEXBaseUnknown_var::Take(analysed->Query("IListens")).operator->());
    ASSERT_TRUE(analysis);
    analysis->Follow(&settings);
    analysis->Follow(analysed);
    settings.DispatchCallbacks("moved");
    analysed->GetCallbackManager()->DispatchCallbacks("moved");
    analysis->RemoveSubscriptionsOn(&settings, "moved");
    settings.DispatchCallbacks("moved");
    EXPECT_EQ(analysis->heard, 2);
    // The first two dispatches raise both counters to 2. RemoveSubscriptionsOn takes away just the
    // plain subscription, so the third reaches OwnCallback alone.
    EXPECT_EQ(analysis->own, 3);
  }
  EXPECT_EQ(Analysis::ended, 1);
  // The extension is gone, and the publisher that outlived it must not call it.
  settings.DispatchCallbacks("moved");
}
