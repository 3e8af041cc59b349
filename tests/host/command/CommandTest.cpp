/*
 * Drives the command tree through its notifications, its delayed destruction and the selector that
 * stacks running commands. Node writes what it hears to a shared log and can run a test's own code
 * inside a callback, which is how the tests nest events. A notification climbs from its target
 * through the fathers until a callback takes it or an analysis stops it. Commands that end during
 * an event are deleted when the outermost event closes, so many tests open and close an empty
 * scope before they count what is alive.
 */
#include <gtest/gtest.h>

#include <random>

#include "VEXCleaner.h"
#include "VEXCommandHeader.h"
#include "VEXCommandSelector.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXScopeExit.h"

namespace {

// Two classes in one line of descent, so that a match by exact class can be told from a match by
// kind.
class Typed : public VEXClass<Typed, VEXNotification> {};
class Stepped : public VEXClass<Stepped, Typed> {};

std::vector<std::string> heard; // "receiver<sender" in order
// Counts the living commands of the tests. Tests that delete through the tree compare it at the
// end to find commands left over.
int alive = 0;

// A command that records its calls. The function in then runs inside the first callback, where a
// test can send, subscribe or end commands while a delivery is under way.
struct Node : VEXClass<Node, VEXCommand> {
  explicit Node(VEXCommand* father = nullptr, const char* name = "") : VEXClass(father, name) { ++alive; }
  ~Node() override { --alive; }
  void Hear(VEXCommand* sender, VEXNotification*, void* data) {
    heard.push_back(std::string(GetName().ConvertToChar()) + "<" + sender->GetName().ConvertToChar());
    lastData = VEXIntOfData(data);
    if (then)
      then();
  }
  void HearToo(VEXCommand*, VEXNotification*, void*) { heard.push_back("too"); }
  void Last(VEXCommand*, VEXNotification*, void*) { heard.push_back("last"); }
  // Counts how often the command is asked and gives the prepared answer; the default lets the
  // notification climb on.
  VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification*) override {
    ++analysed;
    return answer;
  }
  VEXStatusChangeRC Activate(VEXCommand*, VEXNotification* n) override {
    auto* activate = dynamic_cast<VEXStateActivateNotification*>(n);
    // A notification of another class is logged as -1, so it can't pass for a real activation
    // type.
    return Note("activate", activate ? activate->GetType() : -1);
  }
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override { return Note("deactivate", 0); }
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification* n) override {
    return Note("cancel", dynamic_cast<VEXStateCancelNotification*>(n)->GetType());
  }
  VEXStatusChangeRC Note(const char* what, int type) {
    // Gives entries such as "a activate 0": name, change, type of the notification.
    heard.push_back(std::string(GetName().ConvertToChar()) + " " + what + " " + std::to_string(type));
    return VEXStatusChangeRCCompleted;
  }
  HRESULT LogicalDeath() override {
    ++deaths;
    // The base class has to do the real work; the override just counts.
    return VEXCommand::LogicalDeath();
  }
  bool IsKeptAfterEnd() const override { return isKept; }
  bool IsParallel() const override { return isParallel; }
  std::function<void()> then;
  bool isKept = false, isParallel = false;
  int lastData = 0, analysed = 0;
  static inline int deaths = 0;
  VEXNotifPropagationMode answer = VEXNotifTransmit;
};

// Hands over the log and empties it, so a check sees only what came after the previous one.
std::vector<std::string> Heard() { return std::exchange(heard, {}); }
using Texts = std::vector<std::string>;

class Tree : public testing::Test {
protected:
  // The log outlives a single test, so leftovers are dropped here.
  void SetUp() override { heard.clear(); }
  Typed typed;
  Stepped stepped;
};

} // namespace

TEST_F(Tree, ACallbackTakesTheNotification) {
  Node root(nullptr, "root"), panel(&root, "panel"), frame(&panel, "frame"), spinner(&frame, "spinner");
  // A null sender stands for any sender. The notification passes three commands without a
  // callback, and the root still sees the spinner as its sender.
  root.AddAnalyseNotificationCB(nullptr, "Typed", &Node::Hear);
  spinner.SendNotification(&spinner, &typed);
  EXPECT_EQ(Heard(), Texts{"root<spinner"});
  // The panel now takes the notification on its way, so the root is not even asked.
  panel.AddAnalyseNotificationCB(&spinner, &typed, &Node::Hear);
  root.analysed = 0;
  spinner.SendNotification(&spinner, &typed);
  EXPECT_EQ(Heard(), Texts{"panel<spinner"});
  EXPECT_EQ(root.analysed, 0); // although the panel's analysis said "transmit"
  // Once for each of the two events: a command is asked for its analysis whether it has a callback
  // or not.
  EXPECT_EQ(panel.analysed, 2);
}

TEST_F(Tree, WhatIsHandedDownDoesNotClimb) {
  Node father(nullptr, "father"), agent(&father, "agent"), view(nullptr, "view");
  father.AddAnalyseNotificationCB(nullptr, &typed, &Node::Hear);
  // Receive delivers to this one command and reports whether a callback took the notification. The
  // father has a matching callback but is left out.
  EXPECT_FALSE(agent.Receive(&view, &typed));
  EXPECT_EQ(agent.analysed, 1);
  agent.AddAnalyseNotificationCB(&view, &typed, &Node::Hear);
  EXPECT_TRUE(agent.Receive(&view, &typed));
  EXPECT_EQ(Heard(), Texts{"agent<view"});
}

TEST_F(Tree, ASenderMayHearItselfAndPassOn) {
  Node father(nullptr, "father"), spinner(&father, "spinner");
  spinner.AddAnalyseNotificationCB(&spinner, &typed, &Node::Hear);
  father.AddAnalyseNotificationCB(&spinner, &typed, &Node::Hear);
  // The callback sends the same notification on to the father, so this delivery is nested in the
  // first one.
  spinner.then = [&] { spinner.SendNotification(&father, &typed); };
  spinner.SendNotification(&spinner, &typed);
  EXPECT_EQ(Heard(), (Texts{"spinner<spinner", "father<spinner"}));
}

TEST_F(Tree, AnObjectMeansItsClassAndANameItsKind) {
  Node father(nullptr, "father"), child(&father, "child");
  father.AddAnalyseNotificationCB(&child, &typed, &Node::Hear);
  // Stepped derives from Typed, but a subscription made with an object wants exactly the class of
  // that object.
  child.SendNotification(&father, &stepped);
  EXPECT_EQ(Heard(), Texts{});
  // A class name also accepts derived classes. The null notification on the following subscription
  // names no class and brings no second "too".
  father.AddAnalyseNotificationCB(&child, "Typed", &Node::HearToo);
  father.AddAnalyseNotificationCB(&child, static_cast<VEXNotification*>(nullptr), &Node::HearToo);
  child.SendNotification(&father, &stepped);
  EXPECT_EQ(Heard(), Texts{"too"});
}

TEST_F(Tree, ASharedPanelIsHeardWhereItStands) {
  Node a(nullptr, "a"), b(nullptr, "b"), panel(&a, "panel");
  a.AddAnalyseNotificationCB(&panel, &typed, &Node::Hear, VEXDataOfInt(3));
  // Same sender, class and method: this replaces the earlier subscription, so one call comes and
  // it carries -5. The negative number also has to survive being carried as a data pointer.
  a.AddAnalyseNotificationCB(&panel, &typed, &Node::Hear, VEXDataOfInt(-5));
  panel.SetFather(&b);
  b.AddAnalyseNotificationCB(&panel, &typed, &Node::Hear);
  panel.SendNotification(panel.GetFather(), &typed);
  EXPECT_EQ(Heard(), Texts{"b<panel"});
  // The subscriptions of the first father outlast the panel's stay elsewhere and work again once
  // it is back.
  panel.SetFather(&a);
  panel.SendNotification(panel.GetFather(), &typed);
  EXPECT_EQ(Heard(), Texts{"a<panel"});
  EXPECT_EQ(a.lastData, -5);
}

TEST_F(Tree, SubscriptionsChangeFromTheNextEventOn) {
  Node father(nullptr, "father"), child(&father, "child");
  father.AddAnalyseNotificationCB(&child, &typed, &Node::Hear);
  father.AddAnalyseNotificationCB(&child, &typed, &Node::HearToo);
  father.AddAnalyseNotificationCB(&child, "Typed", &Node::Last);
  // Changes the list while it is being worked through. The removed callback is skipped in this
  // same event, whereas the added one waits for the next. The second event adds the same
  // subscription again, which doesn't make a third "last".
  father.then = [&] {
    father.RemoveAnalyseNotificationCB(&child, &typed, &Node::HearToo);
    father.AddAnalyseNotificationCB(nullptr, "Typed", &Node::Last);
  };
  child.SendNotification(&father, &typed);
  EXPECT_EQ(Heard(), (Texts{"father<child", "last"}));
  child.SendNotification(&father, &typed);
  EXPECT_EQ(Heard(), (Texts{"father<child", "last", "last"}));
}

TEST_F(Tree, WhatEndsInsideAnEventStaysReadableAndDeaf) {
  Node owner(nullptr, "owner");
  auto* palette = new Node(&owner, "palette");
  auto* icon = new Node(palette, "icon");
  const int before = alive;
  palette->AddAnalyseNotificationCB(icon, &typed, &Node::Hear);
  palette->AddAnalyseNotificationCB(icon, &typed, &Node::HearToo);
  // Both commands end inside the callback, the icon by two requests. From then on the palette
  // hears neither its second callback nor the new notification, but both objects remain in memory
  // and can be read until the event is over.
  palette->then = [&] {
    palette->RequestDelayedDestruction();
    icon->RequestDelayedDestruction();
    icon->RequestDelayedDestruction();
    icon->SendNotification(palette, &typed);
    EXPECT_EQ(alive, before);
    EXPECT_STREQ(icon->GetName().ConvertToChar(), "icon");
  };
  icon->SendNotification(icon, &typed);
  EXPECT_EQ(Heard(), Texts{"palette<icon"});
  // The palette ended during the delivery, so the notification doesn't climb past it.
  EXPECT_EQ(owner.analysed, 0);
  // Exactly two are gone: the double request deleted the icon once.
  EXPECT_EQ(alive, before - 2);
  EXPECT_TRUE(owner.GetCommandList().empty());
}

TEST_F(Tree, AnOwnerMayCloseItsCommandBeforeTheEnd) {
  Node::deaths = 0;
  // Holds back the deletions to the end of the test, so the closed command can still be used
  // below.
  const VEXEventScope act;
  auto* closed = new Node;
  closed->AddAnalyseNotificationCB(nullptr, "Typed", &Node::Hear);
  // Closes the command ahead of its destruction. It hears nothing from here on, and the later
  // request must not close it a second time.
  closed->LogicalDeath();
  closed->SendNotification(closed, &typed);
  closed->RequestDelayedDestruction();
  (new Node)->RequestDelayedDestruction();
  { const VEXCommand_var kept(closed); } // a handle given back changes nothing
  // Runs when the scope closes, after the deletions, which is why the counts are checked in here.
  // Two deaths for two commands show that the one closed early was closed once.
  VEXEventScope::AtEnd([] {
    EXPECT_EQ(Node::deaths, 2);
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(Heard(), Texts{});
  });
}

TEST_F(Tree, ACommandThatGoesDoesNotHearItsParts) {
  struct Panel : Node {
    Typed closing;
    Node* field = new Node(this, "field");
    // The body of this destructor still runs as a Panel, so the override below could be reached.
    // The members exist until the body has ended, so the field and its notification are still
    // usable.
    ~Panel() override { field->SendNotification(this, &closing); }
    VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification*) override {
      heard.push_back("too late");
      return VEXNotifDontTransmit;
    }
  };
  (new Panel)->Release();
  EXPECT_EQ(Heard(), Texts{});
  { const VEXEventScope drain; }
  EXPECT_EQ(alive, 0);
}

TEST_F(Tree, NotificationsOfTheirOwnGoAfterTheDelivery) {
  // A notification built with 1 is deleted after it has been delivered; the counter shows when
  // that happens.
  struct Single : VEXClass<Single, VEXNotification> {
    int& count;
    explicit Single(int& count) : VEXClass(1), count(++count) {}
    ~Single() override { --count; }
  };
  int singles = 0;
  Node father(nullptr, "father"), child(&father, "child");
  father.AddAnalyseNotificationCB(&child, "VEXNotification", &Node::Hear);
  // The inner delivery is still running here and the notification has to exist. It must also
  // outlast this delivery, since the outer one is using the same object.
  father.then = [&] { EXPECT_EQ(singles, 1); };
  auto* sentOn = new Single(singles);
  child.AddAnalyseNotificationCB(&child, sentOn, &Node::Hear);
  child.then = [&] { child.SendNotification(&father, sentOn); };
  child.SendNotification(&child, sentOn);
  EXPECT_EQ(singles, 0);
  child.SendNotification(nullptr, new Single(singles)); // there is nobody to send it to
  EXPECT_EQ(singles, 0);
}

TEST_F(Tree, WhatTheCleanerDeletesMayHandOverMore) {
  struct Event { // not counted
    // An object with a virtual destructor and no reference count, whose end runs a given function.
    explicit Event(std::function<void()> atEnd) : atEnd(std::move(atEnd)) {}
    std::function<void()> atEnd;
    virtual ~Event() { atEnd(); }
  };
  Node a(nullptr, "a"), b(nullptr, "b"), c(nullptr, "c");
  Texts order;
  a.AddAnalyseNotificationCB(nullptr, &typed, &Node::Hear);
  b.AddAnalyseNotificationCB(nullptr, &typed, &Node::Hear);
  c.AddAnalyseNotificationCB(nullptr, &typed, &Node::Hear);
  a.then = [&] {
    a.SendNotification(&b, &typed);
    order.push_back("a");
  };
  b.then = [&] {
    b.SendNotification(&c, &typed);
    order.push_back("b");
  };
  // The third level of nested sends. What is handed to the cleaner here waits for the outermost
  // one, so "b" and "a" are written first.
  c.then = [&] {
    auto* inner = new Event([&] { order.push_back("inner"); });
    // Takes inner by value because this variable is gone when the function runs. Its deletion is
    // asked for while the cleaner is already at work and must still happen in the same round.
    auto* event = new Event([&order, inner] {
      order.push_back("event");
      VEXCleaner::DeleteOnTransactionEnd(inner);
    });
    VEXCleaner::DeleteOnTransactionEnd(event);
    // A second request for the same object must not delete it twice, and a null pointer is
    // ignored.
    VEXCleaner::DeleteOnTransactionEnd(event);
    VEXCleaner::DeleteOnTransactionEnd(static_cast<Event*>(nullptr));
  };
  a.SendNotification(&a, &typed);
  EXPECT_EQ(order, (Texts{"b", "a", "event", "inner"}));
}

TEST_F(Tree, ChildrenOutliveTheirFatherUntilTheEventIsOver) {
  struct Owner : Node {
    Node* child = new Node(this, "child");
    // The father is being deleted when it asks for the end of its child. The child must still
    // exist at this point and go before the scope has finished closing.
    ~Owner() override { child->RequestDelayedDestruction(); }
  };
  {
    const VEXEventScope act;
    (new Owner)->RequestDelayedDestruction();
  }
  EXPECT_EQ(alive, 0);
}

TEST_F(Tree, AnOwnerFindsWhatItEndsWhoeverAskedFirst) {
  struct Owner : Node {
    using Node::Node;
    ~Owner() override {
      // Calls into the owned commands during destruction, so these have to be deleted later than
      // their owner.
      for (Node* one : owned)
        one->RequestDelayedDestruction();
    }
    std::vector<Node*> owned;
  };
  for (const bool childFirst : {true, false}) {
    {
      const VEXEventScope event;
      auto *grandfather = new Owner, *father = new Owner(grandfather);
      auto* child = new Node(father);
      father->owned = {child};
      grandfather->owned = {father, child};
      // Asked in this order, the child would be the first to go if requests were simply served in
      // turn, and both destructors above would then reach a deleted object. The deletion has to
      // start from the grandfather in either order.
      std::vector<Node*> asked{child, father, grandfather};
      if (!childFirst)
        std::reverse(asked.begin(), asked.end());
      for (Node* one : asked)
        one->RequestDelayedDestruction();
    }
    EXPECT_EQ(alive, 0);
  }
}

TEST_F(Tree, AnEndedCommandAndItsChildrenHearNoPublishedEvent) {
  struct Listener : Node {
    using Node::Node;
    void HearEvent(const char*, void*, VEXNotification*, void*, int) { heard.emplace_back(GetName().ConvertToChar()); }
  };
  const auto publisher = VEXBaseUnknown_var::Take(new Typed);
  // Keeps the ended commands in memory until the test is over, so the silence below comes from
  // their ending and not from their deletion.
  const VEXEventScope event;
  auto *father = new Listener(nullptr, "father"), *child = new Listener(father, "child");
  for (Listener* listener : {father, child})
    listener->AddCallback(publisher, "moved", &Listener::HearEvent);
  publisher->GetCallbackManager()->DispatchCallbacks("moved");
  EXPECT_EQ(Heard(), (Texts{"father", "child"}));
  // Ends the father alone, yet the child falls silent with it.
  father->RequestDelayedDestruction();
  publisher->GetCallbackManager()->DispatchCallbacks("moved");
  EXPECT_EQ(Heard(), Texts{});
}

TEST_F(Tree, ACompanionIsAskedOfWhoeverSentTheEventOn) {
  struct Handle : Node {
    using Node::Node;
    VEXBaseUnknown* SendCommandSpecificObject(const char* className, VEXNotification*) override {
      // Makes a new object that the caller takes over, and answers for this one class name.
      return std::string(className) == "MouseEvent" ? new Typed : nullptr;
    }
  };
  Node set(nullptr, "set"), point(&set, "point");
  Handle handle(&point, "handle");
  VEXBaseUnknown_var companion;
  point.AddAnalyseNotificationCB(&handle, &typed, &Node::Hear);
  // The point passes the event on under its own name, so the set knows the point as sender and not
  // the handle.
  point.then = [&] { point.SendNotification(&set, &typed); };
  set.AddAnalyseNotificationCB(&point, &typed, &Node::Hear);
  // The point has no such object itself. The question goes back to the handle, whose notification
  // the point is passing on.
  set.then = [&] { companion = VEXBaseUnknown_var::Take(point.SendObject("MouseEvent", &typed)); };
  handle.SendNotification(&handle, &typed);
  EXPECT_TRUE(companion);
  // The path back to the handle exists only while the delivery runs.
  EXPECT_EQ(point.SendObject("MouseEvent", &typed), nullptr); // over
}

TEST_F(Tree, ACompanionIsNotSoughtInACircle) {
  Node a(nullptr, "a"), b(nullptr, "b");
  b.AddAnalyseNotificationCB(&a, &typed, &Node::Hear);
  a.AddAnalyseNotificationCB(&b, &typed, &Node::Hear);
  b.then = [&] { b.SendNotification(&a, &typed); };
  // b is handling an event from a, and a one from b, so passing the question back to the sender
  // would go round without end. It has to stop with null.
  a.then = [&] { EXPECT_EQ(b.SendObject("MouseEvent", &typed), nullptr); };
  a.SendNotification(&b, &typed);
  EXPECT_EQ(Heard(), (Texts{"b<a", "a<b"}));
}

TEST_F(Tree, AnErrorLeavesTheTreeInOrder) {
  Node father(nullptr, "father"), child(&father, "child");
  father.AddAnalyseNotificationCB(&child, &typed, &Node::Hear);
  father.then = [] {
    // Put off until the delivery is done, but the delivery fails, so this work is dropped and
    // "after" is not heard.
    VEXCommand::AfterDelivery([] { heard.push_back("after"); });
    throw VEXError("refused");
  };
  EXPECT_THROW(child.SendNotification(&father, &typed), VEXError);
  EXPECT_FALSE(VEXEventScope::IsOpen());
  father.then = nullptr;
  child.SendNotification(&father, &typed);
  // Runs at once only if the failed delivery was properly counted out; otherwise it would still be
  // waiting.
  VEXCommand::AfterDelivery([] { heard.push_back("at once"); });
  EXPECT_EQ(Heard(), (Texts{"father<child", "father<child", "at once"}));
}

TEST_F(Tree, WhatIsPutOffRunsBeforeTheSenderGoesOn) {
  Node father(nullptr, "father"), child(&father, "child");
  father.AddAnalyseNotificationCB(&child, &typed, &Node::Hear);
  // The work waits for the callback to finish and runs before SendNotification returns, hence
  // "after" ahead of "back". Outside a delivery there is nothing to wait for.
  father.then = [] { VEXCommand::AfterDelivery([] { heard.push_back("after"); }); };
  father.answer = VEXNotifDontTransmit;
  child.SendNotification(&father, &typed);
  heard.push_back("back");
  VEXCommand::AfterDelivery([] { heard.push_back("at once"); });
  EXPECT_EQ(Heard(), (Texts{"father<child", "after", "back", "at once"}));
}

TEST_F(Tree, AnAddressUsedAgainBringsNoOldSubscriptions) {
  Node listener(nullptr, "listener");
  // Storage for one node, so that two commands can follow each other at the same address.
  alignas(Node) unsigned char place[sizeof(Node)];
  auto* first = new (place) Node(nullptr, "first");
  listener.AddAnalyseNotificationCB(first, &typed, &Node::Hear);
  // The destructor has to take the subscriptions to this sender with it. If they were found by
  // address alone, the listener would hear the second command. Both nodes are ended by hand
  // because they stand in local storage.
  first->~Node();
  auto* second = new (place) Node(nullptr, "second");
  second->SendNotification(&listener, &typed);
  EXPECT_EQ(Heard(), Texts{});
  second->~Node();
}

/// Everybody does anything to anybody inside everybody's callbacks; the sanitizers watch.
TEST_F(Tree, SurvivesWhateverItsCallbacksDo) {
  // The commands share the list, the dice and the depth by reference, so whatever one does takes
  // effect for the others, also in the middle of a callback.
  struct Wild : VEXClass<Wild, VEXCommand> {
    std::vector<VEXVar<Wild>>& all;
    std::mt19937& dice;
    int& depth;
    Wild(VEXCommand* father, std::vector<VEXVar<Wild>>& all, std::mt19937& dice, int& depth)
        : VEXClass(father), all(all), dice(dice), depth(depth) {
      ++alive;
    }
    ~Wild() override { --alive; }
    void Hear(VEXCommand*, VEXNotification* notification, void*) { Act(notification); }
    void HearToo(VEXCommand*, VEXNotification* notification, void*) { Act(notification); }
    void HearEvent(const char*, void*, VEXNotification*, void*, int) { Act(nullptr); }
    VEXNotifPropagationMode AnalyseNotification(VEXCommand* sender, VEXNotification* notification) override {
      VEXBaseUnknown_var::Take(sender->SendObject("MouseEvent", notification));
      return dice() % 4 ? VEXNotifTransmit : VEXNotifDontTransmit;
    }
    // The list can run empty through the actions below; the command then picks itself.
    Wild* Any() { return all.empty() ? this : static_cast<Wild*>(all[dice() % all.size()]); }
    // Climbs the fathers and counts a command as below itself. The check keeps SetFather from
    // closing a circle, in which climbing would not end.
    static bool IsBelow(const VEXCommand* command, const VEXCommand* above) {
      return command && (command == above || IsBelow(command->GetFather(), above));
    }
    void Act(VEXNotification* received) {
      // Actions send notifications that lead to further actions; this limit ends the nesting.
      if (depth > 5)
        return;
      ++depth;
      const VEXScopeExit back([this] { --depth; });
      // Handles and not plain pointers: an action can drop either command from the list while it
      // is still in use here.
      const VEXVar<Wild> one(Any()), other(Any());
      Typed fresh;
      switch (dice() % 16) {
      case 0:
      case 10:
        // The new command gets two references, one for the list and one for the tree. A command
        // that is ending can no longer be a father, so the new one then starts without.
        all.push_back(
            VEXVar<Wild>::Take(new Wild(one->IsEnding() ? nullptr : static_cast<Wild*>(one), all, dice, depth)));
        all.back()->AddRef(); // the tree's own
        break;
      case 1: {
        one->RequestDelayedDestruction();
        // An ending command must not be picked again. The handles above still hold it until this
        // action returns.
        std::erase_if(all, [](const VEXVar<Wild>& wild) { return wild->IsEnding(); });
        break;
      }
      case 2:
        if (!IsBelow(other, one))
          one->SetFather(other);
        break;
      case 3:
        one->AddAnalyseNotificationCB(other, "Typed", &Wild::HearToo);
        break;
      case 4:
        // The notification is local and gone after this action; the subscription needs it just for
        // its class.
        one->AddAnalyseNotificationCB(dice() % 2 ? other : nullptr, &fresh, &Wild::Hear);
        break;
      case 5:
        one->RemoveAnalyseNotificationCB(other, "Typed");
        break;
      case 6:
        one->AddCallback(other, "moved", &Wild::HearEvent);
        break;
      case 7:
        one->RemoveCallbacksOn(other, "moved");
        break;
      case 8:
        other->GetCallbackManager()->DispatchCallbacks("moved");
        break;
      case 9:
        // The copy of the handle keeps the command in memory until the work that was put off has
        // run.
        VEXCommand::AfterDelivery([other] { other->Act(nullptr); });
        break;
      default:
        // The faces 11 to 15 come here, so 5 of 16 actions send. A received notification is passed
        // on where there is one.
        one->SendNotification(other, received ? received : &fresh);
      }
    }
  };
  // The seeds are fixed, so a failure can be repeated from the seed it prints.
  for (unsigned seed = 1; seed <= 20; ++seed) {
    std::vector<VEXVar<Wild>> all;
    std::mt19937 dice(seed);
    int depth = 0;
    // Made without Take, so the handle adds a reference of its own beside that of the tree. The
    // root therefore outlasts its end and is the one command still alive in the final check.
    const VEXVar<Wild> root(new Wild(nullptr, all, dice, depth)); // held beyond its end
    for (int acts = 0; acts < 2000; ++acts)
      root->Act(nullptr);
    root->RequestDelayedDestruction();
    for (const VEXVar<Wild>& wild : all)
      wild->RequestDelayedDestruction();
    { const VEXEventScope drain; }
    // Gives up the last references of the list; until then these commands could not be deleted.
    all.clear();
    EXPECT_EQ(alive, 1) << seed;
  }
}

TEST_F(Tree, RunningCommandsAreStackedAndEnded) {
  {
    VEXCommandSelector selector;
    auto *a = new Node(nullptr, "a"), *b = new Node(nullptr, "b");
    selector.StartCommand(a);
    EXPECT_EQ(Heard(), Texts{"a activate 0"});
    selector.StartCommand(b);
    // A child of the selector, so what it sends climbs to the selector, which hands it to the
    // running command.
    Node view(&selector, "view");
    b->AddAnalyseNotificationCB(&view, &typed, &Node::Hear);
    view.SendNotification(&view, &typed);
    // Ending the command on top wakes the one below: activation type 1 is a return, 0 a first
    // start.
    selector.EndCommand(b);
    EXPECT_EQ(Heard(),
              (Texts{"a deactivate 0", "b activate 0", "b<view", "b deactivate 0", "b cancel 0", "a activate 1"}));
    // With false the running command is ended and not laid on the stack, which shows as cancel
    // type 1.
    selector.StartCommand(new Node(nullptr, "c"), false);
    EXPECT_EQ(Heard(), (Texts{"a deactivate 0", "a cancel 1", "c activate 0"}));
  }
  EXPECT_EQ(VEXCommandSelector::GetCommandSelectorInstance(), nullptr);
  { const VEXEventScope drain; }
  EXPECT_EQ(alive, 0);
}

TEST_F(Tree, AParallelCommandStaysActiveWhileOthersRun) {
  VEXCommandSelector selector;
  auto *a = new Node(nullptr, "a"), *parallel = new Node(nullptr, "p"), *b = new Node(nullptr, "b");
  // The parallel command still puts the one before it to sleep, but stays active itself when
  // another starts.
  parallel->isParallel = true;
  for (Node* command : {a, parallel, b})
    selector.StartCommand(command);
  EXPECT_EQ(Heard(), (Texts{"a activate 0", "a deactivate 0", "p activate 0", "b activate 0"}));
  selector.EndCommand(b);
  // No new activation for the parallel command, as it was not deactivated before.
  EXPECT_EQ(Heard(), (Texts{"b deactivate 0", "b cancel 0"}));
  // With true the command gets cancel type 2.
  selector.EndCommand(parallel, true);
  EXPECT_EQ(Heard(), (Texts{"p deactivate 0", "p cancel 2", "a activate 1"}));
}

TEST_F(Tree, AKeptCommandStartsAgain) {
  {
    VEXCommandSelector selector;
    auto *kept = new Node(nullptr, "kept"), *other = new Node(nullptr, "other");
    kept->isKept = true;
    // Two rounds: the command is not deleted when it ends and starts afresh with type 0. The
    // doubled start and the doubled end must add nothing to the log.
    for (int times = 2; times > 0; --times) {
      selector.StartCommand(kept);
      selector.StartCommand(kept); // runs already
      selector.EndCommand(kept);
      selector.EndCommand(kept);
      EXPECT_EQ(Heard(), (Texts{"kept activate 0", "kept deactivate 0", "kept cancel 0"}));
    }
    selector.StartCommand(kept);
    selector.StartCommand(other);
    // The selector has to notice that the command on top has gone and fall back to the one below.
    other->RequestDelayedDestruction(); // went without the selector
    { const VEXEventScope drain; }
    EXPECT_EQ(selector.GetRunningCommand(), kept);
  }
  { const VEXEventScope drain; }
  EXPECT_EQ(alive, 0);
}

TEST_F(Tree, ACommandThatIsRepeatedNoMoreEndsForGood) {
  VEXCommandSelector selector;
  auto* kept = new Node(nullptr, "kept");
  kept->isKept = true;
  selector.StartCommand(kept);
  // Withdraws the repetition, so the end deletes the command although it asks to be kept. No event
  // is open, so this happens before EndCommand returns.
  selector.UnsetRepeated();
  selector.EndCommand(kept);
  EXPECT_EQ(alive, 0);
}

TEST_F(Tree, ACheckHeaderStartsAndStops) {
  VEXCheckHeader header("TrapSelect");
  // A header can be found under its name once it is constructed; an unknown name gives null.
  EXPECT_EQ(VEXCommandHeader::Find("TrapSelect"), &header);
  EXPECT_EQ(VEXCommandHeader::Find("None"), nullptr);
  struct Listener : VEXEventSubscriber {
    void Hear(const char* event, void*, VEXNotification*, void*, int) { heard.push_back(event); }
  } listener;
  listener.AddCallback(&header, VEXCommandHeader::COMMAND_STARTED, &Listener::Hear);
  listener.AddCallback(&header, VEXCommandHeader::COMMAND_CANCELLED, &Listener::Hear);
  // Only a change of state is published, so the repeated 1 sends nothing.
  header.SetState(1);
  header.SetState(1);
  header.SetState(0);
  EXPECT_EQ(Heard(), (Texts{VEXCommandHeader::COMMAND_STARTED, VEXCommandHeader::COMMAND_CANCELLED}));
  header.SetState(1);
  // Puts the state back to 0, so the next SetState(1) is a change again. The three events are the
  // two starts and one from this stop.
  header.StopCommand(); // by what it started
  EXPECT_EQ(header.GetState(), 0);
  header.SetState(1);
  EXPECT_EQ(Heard().size(), 3u);
}
