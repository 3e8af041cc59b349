/*
 * Runs a command that asks for a wire and its support, and answers it with clicks at points of the
 * model or at pixels. Laying stays in one state and records the latest pair it is given, while
 * WireScene builds the sheets and wires, starts the command and tells which sheets are shown and
 * how many texts are drawn. Most tests open the question about several supports with a right
 * click, then answer, interrupt, undo or drop it.
 */
#include <gtest/gtest.h>

#include <set>

#include <BRepPrimAPI_MakeBox.hxx>

#include "LifeCycleObject.h"
#include "SupportedCurves.h"
#include "VEXDialogState.h"
#include "VEXKernelBridge.h"
#include "VEXKyFeatureShow.h"
#include "VEXKyWireAndSupportFeatureAgent.h"

namespace {

// Round a point in the middle of the view, where a pixel is a quarter of a millimetre.
const VEXSpot second(445, 314), another(400, 252), away(100, 500);

class Laying : public VEXStateCommand {
public:
  explicit Laying(unsigned options)
      : VEXStateCommand("Laying"), agent(new VEXKyWireAndSupportFeatureAgent("Wire", 0x100000, 0, options)) {}
  void BuildGraph() override {
    VEXDialogState* state = GetInitialState("Wire");
    state->AddDialogAgent(agent);
    // The transition returns to its own state, so the command goes on asking for the next wire.
    AddTransition(state, state, IsOutputSetCondition(agent), Action(&Laying::Take));
  }
  int Take(void*) {
    ++taken;
    // The pair is read first, since InitializeAcquisition below makes the agent start anew.
    wire = VEXISpecObject_var(agent->GetEdge());
    support = VEXISpecObject_var(agent->GetSupport());
    agent->InitializeAcquisition();
    return 1;
  }
  VEXKyWireAndSupportFeatureAgent* agent;
  VEXISpecObject_var wire, support;
  int taken = 0;
};

struct WireScene : SupportedCurves {
  std::string Seen() const { // of the sheets
    std::string seen;
    // 1 stands for sheets[0] and 2 for sheets[1], so "12" means that both are shown.
    for (int i = 0; i < 2; ++i)
      if (VEXKyReadShow(sheets[i]) == VEXShown)
        seen += static_cast<char>('1' + i);
    return seen;
  }
  int CountTexts() const {
    const auto& items = hand.View()->GetDrawnItems();
    return static_cast<int>(std::count_if(items.begin(), items.end(),
                                          [](const VEXDrawnItem& item) { return item.kind == VEXDrawnItem::Writing; }));
  }
  // The members are built before this body runs, so the command starts with the sheets and wires
  // in place.
  explicit WireScene(unsigned options = 4) { // what a wire was made from carries it
    hand.Scale(1);
    hand.Centre({0, 0, 0});
    hand.Start(command = new Laying(options));
  }
  VEXISpecObject_var sheets[2] = {AddSheet(-300, -300, 100), AddSheet(-300, 0, 100)};
  VEXISpecObject_var carrier = AddSheet(-200, -100, 400);
  // Both wires lie on the carrier, at x = 0 and x = 100, but are recorded as made from other
  // sheets, so a support found by position differs from one found by inputs.
  VEXISpecObject_var two = Make(LineOn(carrier, 0.5), {sheets[0], sheets[1]});
  VEXISpecObject_var one = Make(LineOn(carrier, 0.75), {sheets[1]});
  Laying* command;
};

} // namespace

TEST(WireTest, AWireComesWithItsFirstSupportAndAFaceGivesItsNearestBorder) {
  WireScene scene;
  scene.hand.Click({0, 0, 0});
  EXPECT_EQ(scene.command->taken, 1);
  EXPECT_TRUE(scene.command->wire == scene.two && scene.command->support == scene.sheets[0]);
  // Ten from the left border at x = -300 and farther from the other three.
  scene.hand.Click({-290, 50, 0});
  EXPECT_EQ(scene.command->taken, 2);
  EXPECT_TRUE(scene.command->wire == scene.sheets[1] && scene.command->support == scene.sheets[1]);
}

TEST(WireTest, OneOfSeveralSupportsIsChosenRoundTheMouse) {
  WireScene scene;
  scene.hand.RightClick({100, 0, 0});
  EXPECT_EQ(scene.command->taken, 0);
  scene.hand.RightClick({0, 0, 0});
  EXPECT_TRUE(scene.hand.Menu().empty());
  scene.hand.Click(away);
  // The click away took nothing, as the count of 1 at the end shows, so the question is opened
  // again.
  scene.hand.RightClick({0, 0, 0});
  scene.hand.Click(second);
  EXPECT_EQ(scene.command->taken, 1);
  EXPECT_TRUE(scene.command->wire == scene.two && scene.command->support == scene.sheets[1]);
}

TEST(WireTest, AnotherSupportCanBePickedAndAllFeedbackEndsWithTheCommand) {
  WireScene scene(4 | 8);
  // Brings this wire to the middle of the view, where the fixed pixels of the texts apply.
  scene.hand.Centre({100, 0, 0});
  scene.hand.RightClick({100, 0, 0});
  scene.hand.Click(another);
  EXPECT_EQ(scene.command->taken, 0);
  // Inside the carrier and 50 from either wire, so the face itself is hit.
  scene.hand.Click({50, 150, 0});
  EXPECT_EQ(scene.command->taken, 1);
  EXPECT_TRUE(scene.command->wire == scene.one && scene.command->support == scene.carrier);
  scene.hand.RightClick({0, 0, 0});
  scene.hand.Escape();
  EXPECT_TRUE(scene.hand.Editor()->GetISO()->GetElements().empty());
  EXPECT_EQ(scene.hand.Editor()->GetPSO()->GetSize(), 0);
}

TEST(WireTest, TheTextsRestWhileAnotherCommandRunsOrTheirOpeningIsUndone) {
  WireScene scene;
  scene.hand.RightClick({0, 0, 0});
  scene.hand.Move(second);
  EXPECT_EQ(scene.Seen(), "2");
  scene.hand.Start(new VEXStateCommand("Another"));
  EXPECT_EQ(scene.Seen(), "12");
  EXPECT_EQ(scene.CountTexts(), 0);
  scene.hand.Escape();
  EXPECT_EQ(scene.CountTexts(), 2);
  scene.hand.Move(away);
  scene.hand.Move(second);
  EXPECT_EQ(scene.Seen(), "2");
  scene.hand.Undo();
  EXPECT_EQ(scene.Seen(), "12");
  EXPECT_EQ(scene.CountTexts(), 0);
  scene.hand.Redo();
  scene.hand.Click(second);
  EXPECT_TRUE(scene.command->support == scene.sheets[1]);
}

TEST(WireTest, AWireThatWasRemovedMeanwhileGivesWayToANewOne) {
  // First the wire goes while the texts are open, then while a support is being picked in the
  // view.
  for (const bool inView : {false, true}) {
    WireScene scene(4 | 8);
    scene.hand.RightClick({0, 0, 0});
    if (inView)
      scene.hand.Click(another);
    LifeCycleObject_var(scene.two)->remove();
    if (inView)
      scene.hand.Click({50, 50, 0});
    else
      scene.hand.Click(second);
    EXPECT_EQ(scene.command->taken, 0);
    scene.hand.Click({100, 0, 0});
    EXPECT_EQ(scene.command->taken, 1);
    EXPECT_TRUE(scene.command->wire == scene.one);
  }
}

TEST(WireTest, TheFacesOfOneSolidAreToldApart) {
  WireScene scene(2);
  scene.hand.Add(VEXBodyOf(scene.hand.Factory(), BRepPrimAPI_MakeBox(gp_Pnt(100, -50, 0), 100, 100, 100).Solid()));
  // Looks at the edge x = 200, z = 100 of the box, where its top and its side meet, so both
  // supports belong to one feature.
  scene.hand.Look({-1, 0, -1}, {0, 1, 0});
  scene.hand.Scale(1);
  scene.hand.Centre({200, 0, 100});
  scene.hand.RightClick({200, 0, 100});
  std::set<std::string> texts;
  for (const VEXDrawnItem& item : scene.hand.View()->GetDrawnItems())
    if (item.kind == VEXDrawnItem::Writing)
      texts.insert(item.text.ConvertToChar());
  EXPECT_EQ(texts.size(), 2u);
}

TEST(WireTest, AskedAnewItGivesUpItsQuestion) {
  WireScene scene;
  scene.hand.RightClick({0, 0, 0});
  EXPECT_EQ(scene.CountTexts(), 2);
  // No answer was given; starting anew must drop the texts and the highlighting with them.
  scene.command->agent->InitializeAcquisition();
  scene.hand.Move(away);
  EXPECT_EQ(scene.CountTexts(), 0);
  EXPECT_EQ(scene.hand.Editor()->GetHSO()->GetSize(), 0);
}
