/*
 * Checks how path agents turn hovering, clicks and picks in the tree into values for a running
 * command. Picking and Noting loop on a single state: a valued agent fulfils the transition, the
 * action runs, and the agent is ready for the next pick. The tests send events through the Office
 * window, then compare the agent's value with the sizes of the editor's sets, which show what is
 * hovered and what is kept highlighted.
 */
#include "Office.h"
#include "VEX3DPointRep.h"
#include "VEXDiaNoEngine.h"
#include "VEXGraphicElementIntersection.h"
#include "VEXPathElementAgent.h"
#include "VEXStateCommand.h"

namespace {

/// A command that picks one thing after the other, and writes down what it got.
struct Picking : VEXClass<Picking, VEXStateCommand> {
  explicit Picking(VEXPathElementAgent* agent) : VEXClass("Picking"), agent(agent) {}
  void BuildGraph() override {
    VEXDialogState* only = GetInitialState("Pick");
    only->AddDialogAgent(agent);
    // As a client of the selection the agent can be valued by what was selected before the command
    // started.
    AddCSOClient(agent);
    // The transition leads back to its own state, so one command can take pick after pick.
    AddTransition(only, only, IsOutputSetCondition(agent), Action(&Picking::Take));
  }
  unsigned char Take(void*) {
    values.push_back(agent->GetValue());
    if (VEXCSO* selected = GetCSO()) { // as commands do after each pick
      // Emptying first leaves just the newest pick selected. The agent is a client of this same
      // set, so the refill must not come back to it as a further pick.
      selected->Empty();
      selected->AddElement(agent->GetValue());
    }
    return 1;
  }
  VEXPathElementAgent* agent;
  // Counted references keep earlier picks alive after the agent has moved on to another value.
  std::vector<VEXPathElement_var> values;
};

constexpr std::uint64_t One = 0x20000;

class PathAgentTest : public Office {
protected:
  // Runs before the base destructor, which calls Close on the same editor once more.
  ~PathAgentTest() override { editor->Close(); }
  Picking* Start(VEXPathElementAgent* agent) {
    auto* command = new Picking(agent);
    frame.UserStart(command);
    return command;
  }
  // Elements are counted from 1, so the size is also the index of the leaf. A null path gives a
  // null leaf, which lets tests compare without asking first.
  static VEXBaseUnknown* Leaf(VEXPathElement* path) { return path ? path->GetElement(path->GetSize()) : nullptr; }
  // Hovered first, highlighted second: {1, 0} means that something is under the pointer and
  // nothing has been picked.
  std::vector<int> Sizes() { return {editor->GetPSO()->GetSize(), editor->GetHSO()->GetSize()}; }
};

} // namespace

// The path under the pointer ends at the face, but the agent asks for a plate and so gets the path
// cut there. Hovering already gives the agent a value, while IsOutputSet stays false until a
// click.
TEST_F(PathAgentTest, PeoplePointAndPickTheFeatureThoughTheyHitItsFace) {
  auto* agent = new VEXPathElementAgent("Agent", office::Plate::ClassName(), One);
  Picking* command = Start(agent);
  Move(window, 320, 300);
  EXPECT_EQ(Leaf(agent->GetValue()), left);
  EXPECT_FALSE(agent->IsOutputSet());
  EXPECT_EQ(Sizes(), (std::vector{1, 0}));
  Move(window, 400, 300);
  EXPECT_EQ(agent->GetValue(), nullptr);
  EXPECT_EQ(Sizes(), (std::vector{0, 0}));
  // The last argument is the state of the keys, which the agent must hand on unchanged as its
  // modifier.
  Click(window, 480, 300, 4);
  ASSERT_EQ(command->values.size(), 1u);
  VEXPathElement* picked = command->values[0];
  EXPECT_EQ(Leaf(picked), right);
  // The place that was hit can still be found from the path, although the path was cut at the
  // plate.
  EXPECT_TRUE(VEXGraphicElementIntersection_var(picked->Search(VEXGraphicElementIntersection::ClassId())));
  EXPECT_EQ(agent->GetModifier(), 4);
  EXPECT_EQ(Sizes(), (std::vector{1, 1}));
  Click(window, 400, 300); // nothing there
  EXPECT_EQ(command->values.size(), 1u);
  // A pick in the tree has no hit on a face behind it, so its path is a plain one and not a
  // graphic one.
  editor->UserPickInTree(left, 0);
  ASSERT_EQ(command->values.size(), 2u);
  EXPECT_EQ(Leaf(command->values[1]), left);
  EXPECT_FALSE(VEXVar<VEXGraphicPathElement>(command->values[1]));
}

// The click comes before the start, so the value can reach the agent through the selection alone.
TEST_F(PathAgentTest, WhatIsSelectedIsTakenAtTheStart) {
  Click(window, 320, 300);
  auto* agent = new VEXPathElementAgent("Agent", office::Plate::ClassName());
  Picking* command = Start(agent);
  ASSERT_EQ(command->values.size(), 1u) << "once, though the command has filled the selection anew";
  EXPECT_EQ(Leaf(command->values[0]), left);
  {
    const VEXEventScope act;
    // A second activation finds the plate still selected and must not take it again.
    command->Activate(nullptr, nullptr);
  }
  EXPECT_EQ(command->values.size(), 1u);
}

/// A command that fills the selection itself, as most do, is no help here.
TEST_F(PathAgentTest, PicksStayHighlightedUntilTheyAreTakenBackOrTheCommandEnds) {
  // Leaves the selection alone and keeps no values, so the highlight seen below is the agent's own
  // work.
  struct Noting : VEXClass<Noting, VEXStateCommand> {
    Noting() : VEXClass("Noting") {}
    void BuildGraph() override {
      VEXDialogState* only = GetInitialState("Pick");
      only->AddDialogAgent(agent);
      AddTransition(only, only, IsOutputSetCondition(agent), Action(&Noting::Take));
    }
    unsigned char Take(void*) { return 1; }
    VEXPathElementAgent* agent = new VEXPathElementAgent("Agent", office::Plate::ClassName(), One);
  };
  const auto lit = [this] { return editor->GetHSO()->GetSize(); };
  frame.UserStart(new Noting);
  for (const float x : {320, 480, 320})
    Click(window, x, 300);
  // Three picks on two plates: the third repeats the left one, which adds no member.
  EXPECT_EQ(lit(), 2);
  std::vector<int> backAndForth;
  VEXDiaNoEngine* steps = VEXDiaNoEngine::GetNoEngine();
  // The picks were left, right, left. The first undo takes back the repeated left, which the first
  // pick still holds, so 2 remain; the next leave 1 and 0. Two redos bring back left and then
  // right.
  for (const auto go : {&VEXDiaNoEngine::UserUndo, &VEXDiaNoEngine::UserUndo, &VEXDiaNoEngine::UserUndo,
                        &VEXDiaNoEngine::UserRedo, &VEXDiaNoEngine::UserRedo}) {
    EXPECT_TRUE((steps->*go)());
    backAndForth.push_back(lit());
  }
  EXPECT_EQ(backAndForth, (std::vector{2, 1, 0, 1, 2}));
  frame.UserCancel();
  EXPECT_EQ(lit(), 0);
}

TEST_F(PathAgentTest, PicksLoseTheirLightThoughAnotherDocumentIsInFront) {
  Start(new VEXPathElementAgent("Agent", office::Plate::ClassName(), One));
  for (const float x : {320, 480}) // the command selects the last one
    Click(window, x, 300);
  // Leaves the left plate hovered while the right one is selected, so that the cancel has both
  // kinds of light to deal with.
  Move(window, 320, 300);
  const auto otherModel = VEXVar<office::Model>::Take(new office::Model);
  const auto other = VEXFrmEditor_var::Take(new VEXFrmEditor(otherModel, otherModel->part));
  OpenWindow(other);
  frame.UserCancel();
  // The hover is gone. The one member left is the right plate, which the command itself put into
  // the selection.
  EXPECT_EQ(Sizes(), (std::vector{0, 1}));
  other->Close();
}

// The first click hits the left plate: the filter turns it away from Refusing, Taking gets it, and
// Late is left without. The second hits the right plate, which Refusing accepts, so Taking keeps
// the left one and two plates are highlighted.
TEST_F(PathAgentTest, OneClickValuesTheFirstAgentThatTakesIt) {
  struct Choosy : VEXClass<Choosy, VEXStateCommand> {
    Choosy() : VEXClass("Choosy") {}
    void BuildGraph() override {
      VEXDialogState* only = GetInitialState("Pick");
      // The order of adding is the order in which the agents are offered a click.
      for (VEXPathElementAgent* agent : {refusing, taking, late})
        only->AddDialogAgent(agent);
      refusing->SetFilter(Filter(&Choosy::IsRight));
    }
    unsigned char IsRight(VEXDialogAgent* agent, void*) {
      // The path on offer is already the agent's value when the filter runs, so the filter can
      // judge it from there.
      const VEXPathElement* path = static_cast<VEXPathElementAgent*>(agent)->GetValue();
      return path && path->GetElement(path->GetSize()) == right;
    }
    VEXBaseUnknown* right = nullptr;
    VEXPathElementAgent* refusing = new VEXPathElementAgent("Refusing", office::Plate::ClassName(), One);
    VEXPathElementAgent* taking = new VEXPathElementAgent("Taking", office::Plate::ClassName(), One);
    // It names no class, so its place behind Taking is what keeps it without a value after the
    // first click.
    VEXPathElementAgent* late = new VEXPathElementAgent("Late", nullptr, One);
  };
  auto* command = new Choosy;
  command->right = right;
  frame.UserStart(command);
  Click(window, 320, 300);
  EXPECT_FALSE(command->refusing->IsOutputSet());
  EXPECT_TRUE(command->taking->IsOutputSet());
  EXPECT_FALSE(command->late->IsOutputSet());
  Click(window, 480, 300);
  EXPECT_TRUE(command->refusing->IsOutputSet());
  EXPECT_EQ(Leaf(command->taking->GetValue()), left);
  EXPECT_EQ(editor->GetHSO()->GetSize(), 2);
  frame.UserCancel(); // what nobody has taken is let go
  EXPECT_EQ(editor->GetHSO()->GetSize(), 0);
}

TEST_F(PathAgentTest, AnAgentTellsItsCommandOfEachHoverOnce) {
  struct Telling : VEXClass<Telling, VEXPathElementAgent> {
    Telling() : VEXClass("Telling", nullptr, One | 0x2000000000000) {}
    // Tells the command first and then returns the answer of the base class unchanged, so the
    // choice of path is not affected.
    VEXPathElement* PrecheckPath(VEXPathElement* path) override {
      // The notification lives on the stack and is good for the length of this call.
      VEXMove told;
      SendNotification(GetFather(), &told);
      return VEXPathElementAgent::PrecheckPath(path);
    }
  };
  struct Hearing : VEXClass<Hearing, Picking> {
    using VEXClass::VEXClass;
    void Hear(VEXCommand*, VEXNotification*, void*) { ++heard; }
    int heard = 0;
  };
  auto* agent = new Telling;
  auto* command = new Hearing(agent);
  command->AddAnalyseNotificationCB(agent, VEXMove::ClassName(), &Hearing::Hear);
  frame.UserStart(command);
  // Three moves within one plate make three hovers, so a count of 3 shows that none was lost or
  // told twice.
  for (const float x : {315, 320, 325})
    Move(window, x, 300);
  EXPECT_EQ(command->heard, 3);
}

TEST_F(PathAgentTest, ShiftKeepsTheElementThatTheMouseHasLeft) {
  auto* agent = new VEXPathElementAgent("Agent", nullptr, One);
  Start(agent);
  Move(window, 320, 300);
  // The same move onto empty ground is made twice, here with the key held and below without it,
  // and the key alone decides whether the value stays.
  Move(window, 400, 300, 1);
  EXPECT_TRUE(agent->GetValue());
  Move(window, 320, 300);
  Move(window, 400, 300);
  EXPECT_FALSE(agent->GetValue());
}
