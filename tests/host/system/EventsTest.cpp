#include <gtest/gtest.h>

#include "VEXCallbackManager.h"
#include "VEXEventScope.h"

namespace {

struct Listener : VEXClass<Listener, VEXEventSubscriber> {
  std::vector<void*> publishers, data;
  std::function<void()> then;
  void Hear(const char*, void* publisher, VEXNotification*, void* given, int) {
    publishers.push_back(publisher);
    data.push_back(given);
    if (then)
      then();
  }
  int Listen(VEXBaseUnknown* to, const char* event = "moved", void* given = nullptr) {
    return AddCallback(to, event, &Listener::Hear, given);
  }
};

} // namespace

TEST(Events, ARemovedListenerIsSkippedAndANewOneWaits) {
  VEXCallbackManager settings;
  Listener a, b, c, d;
  a.Listen(&settings);
  const int ofB = b.Listen(&settings);
  c.Listen(&settings);
  a.then = [&] {
    b.RemoveCallback(&settings, ofB);
    if (a.data.size() == 1)
      d.Listen(&settings);
  };
  settings.DispatchCallbacks("moved");
  EXPECT_EQ(a.data.size() + 10 * b.data.size() + 100 * c.data.size() + 1000 * d.data.size(), 101u);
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
  EXPECT_EQ(listener.Listen(nullptr), 0);
  thing.GetCallbackManager()->DispatchCallbacks("moved");
  EXPECT_EQ(listener.data, (std::vector<void*>{&seven, nullptr}));
  EXPECT_EQ(listener.publishers[0], &thing);
  thing.GetCallbackManager()->DispatchCallbacks("moved", nullptr, &settings);
  EXPECT_EQ(listener.publishers[2], &settings);
}

TEST(Events, EitherSideMayEndInsideOrBefore) {
  auto* listener = new Listener;
  auto* publisher = new VEXBaseUnknown;
  listener->Listen(publisher);
  listener->then = [&] { listener->Release(); };
  publisher->GetCallbackManager()->DispatchCallbacks("moved");
  publisher->GetCallbackManager()->DispatchCallbacks("moved"); // nobody is left

  Listener other;
  const int id = other.Listen(publisher);
  void* address = publisher;
  publisher->Release();
  other.RemoveCallback(static_cast<VEXBaseUnknown*>(address), id);
}

TEST(Events, WhatIsHandedOverLivesUntilTheOutermostEventEnds) {
  std::vector<int> order;
  {
    const VEXEventScope outermost;
    {
      const VEXEventScope inner;
      VEXEventScope::AtEnd([&] {
        order.push_back(1);
        VEXEventScope::AtEnd([&] { order.push_back(3); });
        EXPECT_TRUE(VEXEventScope::IsOpen());
      });
      VEXEventScope::AtEnd([&] { order.push_back(2); });
    }
    EXPECT_TRUE(order.empty());
  }
  EXPECT_EQ(order, (std::vector<int>{1, 2, 3}));
  EXPECT_FALSE(VEXEventScope::IsOpen());
}
