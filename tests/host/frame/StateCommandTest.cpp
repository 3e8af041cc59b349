/*
 * Drives state commands through user events and checks from a text log what they did. A test
 * builds a Graph of states, agents and transitions, starts it with frame.UserStart, then sends
 * notifications from a nested button or values an agent directly, each inside a VEXEventScope.
 * Transition actions write their text and the state current at that moment into the fixture's log,
 * and Heard hands those lines over and empties it. The undo tests run the transitions back and
 * forth through the undo engine.
 */
#include "Office.h"
#include "VEXDiaNoEngine.h"
#include "VEXStateCommand.h"

namespace {

// The agents accept these two by class name, as in AcceptOnNotify(&button, "Pressed"), so a new
// name here needs the same change in those strings.
struct Pressed : VEXClass<Pressed, VEXNotification> {};
struct Turned : VEXClass<Turned, VEXNotification> {};

/// Writes down what it does, each time with the state that is current then.
struct Graph : VEXClass<Graph, VEXStateCommand> {
  Graph(std::vector<std::string>& log, const char* name, std::uint64_t behaviour = 0)
      : VEXClass(name, behaviour), log(log) {}

  VEXDialogAgent* Agent(const char* name) { return new VEXDialogAgent(name); }
  VEXAcquisitionAgent* Own(const char* name) { return new VEXAcquisitionAgent(name); }
  // The first call makes the initial state, because GetStates() is still empty then; later calls
  // add further ones. The order of the calls therefore decides where the command starts.
  VEXDialogState* State(const char* name, const std::vector<VEXDialogAgent*>& agents) {
    VEXDialogState* state = GetStates().empty() ? GetInitialState(name) : AddDialogState(name);
    for (VEXDialogAgent* agent : agents)
      state->AddDialogAgent(agent);
    return state;
  }
  // The text travels as the untyped data of the action, hence the const_cast; Write only reads it.
  // The pointer is kept until undo and redo, so pass string literals or something that lives as
  // long.
  VEXDiaAction* Tell(const char* text) {
    return Action(&Graph::Done, &Graph::Undone, &Graph::Redone, const_cast<char*>(text));
  }
  std::string Where() const { return GetCurrentState() ? GetCurrentState()->GetName().ConvertToChar() : "-"; }

  // Logged before the base class acts, so "off" stands ahead of what leaving causes in the agents,
  // as in "off", "off b".
  VEXStatusChangeRC Desactivate(VEXCommand* by, VEXNotification* n) override {
    log.push_back("off");
    return VEXStateCommand::Desactivate(by, n);
  }
  // The cast is unchecked: n has to be a VEXStateCancelNotification whenever this is called.
  VEXStatusChangeRC Cancel(VEXCommand* by, VEXNotification* n) override {
    log.push_back("cancel " + std::to_string(static_cast<VEXStateCancelNotification*>(n)->GetType()));
    return VEXStateCommand::Cancel(by, n);
  }

  std::vector<std::string>& log;
  // Runs inside each forward action, after its line is logged. Zero makes the action fail,
  // anything else lets the transition happen; undo and redo do not call it.
  std::function<int()> act = [] { return 1; };

private:
  // Where() is asked at the moment of writing, which shows when the state changes. For a
  // transition "a" from 1 to 2 the lines are "a in 1", "undo a in 1" and "redo a in 2": undo has
  // already gone back and redo has already gone on when their methods run.
  int Write(const char* verb, void* data) {
    log.push_back(std::string(verb) + static_cast<const char*>(data) + " in " + Where());
    return 1;
  }
  // Write returns 1, so act() is reached each time, and the line is in the log before anything
  // act() sets off.
  int Done(void* data) { return Write("", data) && act(); }
  int Undone(void* data) { return Write("undo ", data); }
  int Redone(void* data) { return Write("redo ", data); }
};

/// A command under way, with a panel whose button and knob stand deep inside.
class StateCommandTest : public Office {
protected:
  ~StateCommandTest() override { editor->Close(); } // while the log can still be written

  using Log = std::vector<std::string>;

  // Empties the log as it returns it, so each check sees what happened since the one before.
  Log Heard() { return std::exchange(log, {}); }
  void Press() {
    Pressed pressed;
    // Declared after the notification, the scope ends first, so what runs at the end of the event
    // still finds the notification alive.
    const VEXEventScope act;
    button.SendNotification(&frameOfButton, &pressed);
  }
  void Turn() {
    Turned turned;
    const VEXEventScope act;
    button.SendNotification(&frameOfButton, &turned);
  }
  // Sets the agent without any notification, as a value that comes from the program and not from
  // the button.
  void Value(VEXAcquisitionAgent* agent) {
    const VEXEventScope act;
    agent->SetValuation();
  }

  Log log;
  VEXCommand panel{VEXCommandSelector::GetCommandSelectorInstance(), "Panel"};
  // Each command names the one before it as its parent, so this order also destroys children
  // before their parents.
  VEXCommand frameOfButton{&panel, "Frame"}, button{&frameOfButton, "Button"};
  // The fixture does not delete it. A test that never starts it has to request its destruction
  // itself.
  Graph* graph = new Graph(log, "Graph");
  VEXDiaNoEngine* undo = VEXDiaNoEngine::GetNoEngine();
};

} // namespace

// One press satisfies both pressed and greedy in state 1, yet only "go" is logged: the transition
// added first is taken, and its partner is not tried afterwards against the old state.
TEST_F(StateCommandTest, AnEventLeadsOnBeforeItsSenderGoesOn) {
  VEXDialogAgent *pressed = graph->Agent("Pressed"), *turned = graph->Agent("Turned"), *greedy = graph->Agent("Greedy");
  pressed->AcceptOnNotify(&button, "Pressed");
  greedy->AcceptOnNotify(nullptr, "Pressed");
  turned->AcceptOnNotify(nullptr, "Turned");
  VEXDialogState *first = graph->State("1", {pressed, greedy, turned}), *second = graph->State("2", {turned});
  first->SetResourceID("Press it");
  second->SetResourceID("Turn it");
  graph->AddTransition(first, second, graph->IsOutputSetCondition(pressed), graph->Tell("go"));
  graph->AddTransition(first, first, graph->IsOutputSetCondition(greedy), graph->Tell("never"));
  // The agent was valued by a Turned notification, so the test for "Pressed" fails and the next
  // transition is taken. A null target ends the command, which gives "off" and then "cancel 0".
  graph->AddTransition(second, nullptr, graph->IsLastModifiedAgentCondition(turned, "Pressed"), graph->Tell("wrong"));
  graph->AddTransition(second, nullptr, graph->IsLastModifiedAgentCondition(turned, "Turned"), graph->Tell("end"));
  const VEXStateCommand_var kept(graph);
  frame.UserStart(graph);
  EXPECT_EQ(frame.GetPrompt(), VEXUnicodeString("Press it"));
  {
    // Written out instead of calling Press(), because the state has to be checked before the scope
    // closes: the transition is done by the time SendNotification returns.
    const VEXEventScope act;
    Pressed event;
    button.SendNotification(&frameOfButton, &event);
    EXPECT_EQ(graph->GetCurrentState(), second);
    EXPECT_EQ(graph->GetPreviousState(), first);
  }
  EXPECT_EQ(frame.GetPrompt(), VEXUnicodeString("Turn it"));
  Press(); // nobody waits for it any more
  EXPECT_EQ(Heard(), (Log{"go in 1"}));
  Turn();
  EXPECT_EQ(Heard(), (Log{"end in 2", "off", "cancel 0"}));
  EXPECT_EQ(VEXCommandSelector::GetCommandSelectorInstance()->GetRunningCommand(), nullptr);
  EXPECT_EQ(frame.GetPrompt(), VEXUnicodeString());
}

// An agent valued inside an action waits until that action is over and the new state is current.
// "over" therefore comes before "b in 2", and "too early", which would leave state 1 on b, is not
// run. The agent a is used up by the first transition, or "twice" could fire in state 2.
TEST_F(StateCommandTest, WhatAnActionValuesIsSeenByTheNewState) {
  VEXAcquisitionAgent *a = graph->Own("a"), *b = graph->Own("b");
  VEXDialogState *first = graph->State("1", {a, b}), *second = graph->State("2", {a, b});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(a), graph->Tell("a"));
  graph->AddTransition(first, first, graph->IsOutputSetCondition(b), graph->Tell("too early"));
  graph->AddTransition(second, first, graph->IsOutputSetCondition(b), graph->Tell("b"));
  graph->AddTransition(second, first, graph->IsOutputSetCondition(a), graph->Tell("twice"));
  graph->act = [&] {
    // The action of the way back from 2 calls this too; without the check it would value b a
    // second time.
    if (graph->Where() == "1") {
      b->SetValuation();
      log.push_back("over");
    }
    return 1;
  };
  frame.UserStart(graph);
  Value(a);
  EXPECT_EQ(Heard(), (Log{"a in 1", "over", "b in 2"}));
  EXPECT_EQ(graph->Where(), "1");
  EXPECT_FALSE(a->IsOutputSet() || b->IsOutputSet());
}

// The first transition finds the agent set, but its second condition clears the agent and answers
// 0. When the other transition asks isSet it is no longer true, so "later" is not run and the log
// stays empty.
TEST_F(StateCommandTest, AConditionMayRefuseAnAgent) {
  struct Choosy : VEXClass<Choosy, Graph> {
    using VEXClass::VEXClass;
    unsigned char Refuse(void* agent) {
      static_cast<VEXDialogAgent*>(agent)->InitializeAcquisition();
      return 0;
    }
  };
  auto* choosy = new Choosy(log, "Choosy");
  VEXAcquisitionAgent* a = choosy->Own("a");
  VEXDialogState* only = choosy->State("1", {a});
  const VEXStateCondition isSet = choosy->IsOutputSetCondition(a);
  choosy->AddTransition(only, only, choosy->AndCondition(isSet, choosy->Condition(&Choosy::Refuse, a)));
  choosy->AddTransition(only, only, isSet, choosy->Tell("later"));
  frame.UserStart(choosy);
  Value(a);
  EXPECT_EQ(Heard(), Log{});
  // This test starts choosy instead, so nobody else takes the fixture's graph over.
  graph->RequestDelayedDestruction();
}

// A zero from the action keeps the command in state 1 and leaves no step to undo, and the same
// agent can be valued again for another try.
TEST_F(StateCommandTest, AnActionThatFailsLeavesTheState) {
  VEXAcquisitionAgent* a = graph->Own("a");
  VEXDialogState *first = graph->State("1", {a}), *second = graph->State("2", {a});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(a), graph->Tell("try"));
  int answer = 0;
  // Captured by reference, so changing answer below changes the next result without a new action.
  graph->act = [&] { return answer; };
  frame.UserStart(graph);
  Value(a);
  EXPECT_EQ(graph->Where(), "1");
  EXPECT_FALSE(undo->UserUndo());
  answer = 1;
  Value(a);
  EXPECT_EQ(graph->Where(), "2");
}

// The path is 1, 2, 1. Two undos lead back to 2 and then to 1, a redo leads to 2, and the new
// press takes "b" to 1. That press replaces the old "b", which was still waiting to be redone.
TEST_F(StateCommandTest, UndoLeadsBackThroughTheStates) {
  VEXDialogAgent* pressed = graph->Agent("Pressed");
  pressed->AcceptOnNotify(&button, "Pressed");
  VEXDialogState *first = graph->State("1", {pressed}), *second = graph->State("2", {pressed});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(pressed), graph->Tell("a"));
  graph->AddTransition(second, first, graph->IsOutputSetCondition(pressed), graph->Tell("b"));
  frame.UserStart(graph);
  Press();
  Press();
  // Drops the forward lines, so the next check holds the undo lines alone.
  Heard();
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_FALSE(undo->UserUndo());
  EXPECT_EQ(Heard(), (Log{"undo b in 2", "undo a in 1"}));
  EXPECT_TRUE(undo->UserRedo());
  EXPECT_EQ(Heard(), (Log{"redo a in 2"}));
  Press(); // a new step
  EXPECT_EQ(graph->Where(), "1");
  EXPECT_FALSE(undo->UserRedo());
  frame.UserCancel();
  EXPECT_FALSE(undo->UserUndo()) << "the ways of an ended command are gone";
}

// Four transitions make two undo steps. The first pick stands alone; the second carries "on",
// which its action caused, and "off", which came two events later. One undo takes those three back
// in reverse order, and one redo repeats them forwards.
TEST_F(StateCommandTest, WhatTheCommandDidByItselfGoesBackWithThePick) {
  VEXDialogAgent* pressed = graph->Agent("Pressed");
  pressed->AcceptOnNotify(&button, "Pressed");
  VEXAcquisitionAgent* converting = graph->Own("Converting");
  VEXDialogState* picking = graph->State("pick", {pressed, converting});
  VEXDialogState* conversion = graph->State("convert", {converting});
  graph->AddTransition(picking, picking, graph->IsOutputSetCondition(pressed), graph->Tell("pick"));
  graph->AddTransition(picking, conversion, graph->IsOutputSetCondition(converting), graph->Tell("on"));
  graph->AddTransition(conversion, picking, graph->IsOutputSetCondition(converting), graph->Tell("off"));
  bool converts = false;
  graph->act = [&] {
    // Reset as it is read, because the action of "on" comes through here as well and would
    // otherwise value the agent again and leave "convert" at once.
    if (std::exchange(converts, false))
      converting->SetValuation();
    return 1;
  };
  frame.UserStart(graph);
  Press();
  converts = true;
  Press();
  EXPECT_EQ(graph->Where(), "convert");
  // No agent here accepts Turned, so this is just an event that passes between "on" and "off".
  Turn();
  Value(converting); // its panel is closed, some events later
  EXPECT_EQ(Heard(), (Log{"pick in pick", "pick in pick", "on in pick", "off in convert"}));
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_EQ(Heard(), (Log{"undo off in convert", "undo on in pick", "undo pick in pick"}));
  EXPECT_TRUE(undo->UserRedo());
  EXPECT_EQ(Heard(), (Log{"redo pick in pick", "redo on in convert", "redo off in pick"}));
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_FALSE(undo->UserUndo());
}

// The undo asked for inside the action is held back until the action has ended: "over" is logged
// before "undo a in 1", and the command is in state 1 afterwards.
TEST_F(StateCommandTest, AnActionMayTakeItselfBack) {
  VEXAcquisitionAgent* a = graph->Own("a");
  VEXDialogState *first = graph->State("1", {a}), *second = graph->State("2", {a});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(a), graph->Tell("a"));
  graph->act = [&] {
    graph->RequestLocalUndo(1);
    log.push_back("over");
    return 1;
  };
  frame.UserStart(graph);
  Value(a);
  EXPECT_EQ(Heard(), (Log{"a in 1", "over", "undo a in 1"}));
  EXPECT_EQ(graph->Where(), "1");
}

// The value goes to 1 before the command starts, to 3 with two picks and to 4 in the last action.
// The undo at the end takes back the command's three items and leaves 1. They cannot be redone,
// while the step from before the command can still be undone to 0.
TEST_F(StateCommandTest, ACancelledCommandMayTakeBackAllItDid) {
  struct Item : VEXUndoItem {
    // Creating the item makes the change, so adding it records something already done.
    explicit Item(int& value) : value(value) { ++value; }
    void Undo() override { --value; }
    void Redo() override { ++value; }
    int& value;
  };
  int value = 0;
  VEXAcquisitionAgent *a = graph->Own("a"), *end = graph->Own("end");
  VEXDialogState* only = graph->State("1", {a, end});
  graph->AddTransition(only, only, graph->IsOutputSetCondition(a), graph->Tell("a"));
  graph->AddTransition(only, nullptr, graph->IsOutputSetCondition(end), graph->Tell("end"));
  graph->act = [&] {
    undo->Add(std::make_unique<Item>(value));
    // The agent that led to a transition is still set while its action runs, which tells the last
    // action from the others.
    if (end->IsOutputSet())
      graph->ExecuteUndoAtEnd();
    return 1;
  };
  {
    const VEXEventScope before;
    // No command runs yet, so the step has to be opened by hand for the item to be undoable.
    VEXDiaNoEngine::NewTransaction();
    undo->Add(std::make_unique<Item>(value));
  }
  frame.UserStart(graph);
  Value(a);
  Value(a);
  EXPECT_EQ(value, 3);
  Value(end);
  EXPECT_EQ(value, 1);
  EXPECT_FALSE(undo->UserRedo());
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_EQ(value, 0);
}

// The inner command counts as valued when it reaches its end, and that drives the outer transition
// in the same event. Neither "off" nor "cancel" is logged for it. State 2 holds it too, so it
// starts over in "one". One undo takes back "outer" and "whole" together, which puts it in "two".
TEST_F(StateCommandTest, ACommandInsideAnotherIsAnAgentOfIt) {
  auto* inner = new Graph(log, "Inner");
  VEXDialogAgent* pressed = inner->Agent("Pressed");
  pressed->AcceptOnNotify(&button, "Pressed");
  VEXDialogState *one = inner->State("one", {pressed}), *two = inner->State("two", {pressed});
  inner->AddTransition(one, two, inner->IsOutputSetCondition(pressed), inner->Tell("half"));
  inner->AddTransition(two, nullptr, inner->IsOutputSetCondition(pressed), inner->Tell("whole"));
  VEXDialogState *first = graph->State("1", {inner}), *second = graph->State("2", {inner});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(inner), graph->Tell("outer"));
  frame.UserStart(graph);
  Press();
  EXPECT_EQ(Heard(), (Log{"half in one"}));
  Press();
  EXPECT_EQ(Heard(), (Log{"whole in two", "outer in 1"}));
  EXPECT_EQ(inner->Where(), "one");
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_EQ(graph->Where(), "1");
  EXPECT_EQ(inner->Where(), "two");
  EXPECT_TRUE(undo->UserUndo());
  EXPECT_EQ(inner->Where(), "one");
}

TEST_F(StateCommandTest, AKeptCommandBeginsAnew) {
  graph->SetBehavior(0x20);
  graph->SetStartMode(1);
  VEXAcquisitionAgent *a = graph->Own("a"), *end = graph->Own("end");
  VEXDialogState *first = graph->State("1", {a}), *second = graph->State("2", {end});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(a));
  graph->AddTransition(second, nullptr, graph->IsOutputSetCondition(end));
  // The second round uses the same object: it has to begin in state 1 again, with no valuation
  // left from the first, and must not still be ending.
  for (int times = 0; times < 2; ++times) {
    frame.UserStart(graph);
    EXPECT_EQ(graph->Where(), "1");
    Value(a);
    EXPECT_EQ(graph->Where(), "2");
    Value(end);
    EXPECT_FALSE(graph->IsEnding());
  }
}

// Going from {a, b, next} to {b, c, next} switches a off and c on, but leaves b alone because both
// states hold it. The agent next logs nothing, as it is not a Switch.
TEST_F(StateCommandTest, AgentsAreSwitchedOnceAndMayGoBeforeTheirCommand) {
  struct Switch : VEXClass<Switch, VEXDialogAgent> {
    Switch(std::vector<std::string>& log, const char* name) : VEXClass(name), log(log) {}
    VEXStatusChangeRC Activate(VEXCommand*, VEXNotification*) override {
      log.push_back(std::string("on ") + GetName().ConvertToChar());
      return VEXStatusChangeRCCompleted;
    }
    VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override {
      log.push_back(std::string("off ") + GetName().ConvertToChar());
      return VEXStatusChangeRCCompleted;
    }
    std::vector<std::string>& log;
  };
  auto *a = new Switch(log, "a"), *b = new Switch(log, "b"), *c = new Switch(log, "c");
  VEXAcquisitionAgent* next = graph->Own("next");
  VEXDialogState *first = graph->State("1", {a, b, next}), *second = graph->State("2", {b, c, next});
  graph->AddTransition(first, second, graph->IsOutputSetCondition(next));
  graph->AddTransition(second, first, graph->IsOutputSetCondition(c));
  frame.UserStart(graph);
  Value(next);
  EXPECT_EQ(Heard(), (Log{"on a", "on b", "off a", "on c"}));
  {
    // The agent is gone once this event has ended. State 2 then counts two agents, and the
    // transition that asked for c stays in place without ever being taken.
    const VEXEventScope act;
    c->RequestDelayedDestruction();
  }
  EXPECT_EQ(second->GetDialogAgentSize(), 2);
  Value(next);
  EXPECT_EQ(graph->Where(), "2");
  // Another command pushes the graph out: its own "off" comes first, then that of b, the one
  // Switch still active.
  frame.UserStart(new Graph(log, "Other"));
  EXPECT_EQ(Heard(), (Log{"off", "off b"}));
}
