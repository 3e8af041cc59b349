/*
 * Checks that a backup writes saved values back into the variables whose addresses it was given.
 * Each test registers addresses, calls Save, changes the variables and steps through the saved
 * states with Restore, then compares what the variables hold. Registration comes before Save,
 * because a state knows just what was registered when it was taken. Changes to the arrows run
 * inside an event scope that ends before the next drawing.
 */
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyModelServices.h"
#include "VEXKySetOfFlipArrow.h"
#include "VEXKyStateBackup.h"
#include "VEXWitness.h"

namespace {

constexpr auto Back = VEXKyStateBackup::PreviousState, On = VEXKyStateBackup::NextState;

VEXRawColldouble Doubles(std::initializer_list<double> values) {
  VEXRawColldouble list;
  for (const double value : values)
    list.Append(value);
  return list;
}
std::vector<double> All(const VEXRawColldouble& list) { return {list.begin(), list.end()}; }

} // namespace

TEST(StateBackupTest, TheCursorRunsThroughTheSavedStates) {
  int state = 1;
  VEXKyStateBackup states;
  states.SetStatIntData(&state, nullptr);
  // Restore writes into state before the exchange reads it, and the exchange leaves 0 behind. A
  // result of 0 therefore means that Restore wrote nothing.
  const auto go = [&](VEXKyStateBackup::VEXKyState where) { return states.Restore(where), std::exchange(state, 0); };
  states.Save();
  state = 2;
  states.Save();
  EXPECT_EQ(go(Back), 1);
  EXPECT_EQ(go(Back), 0) << "before the first state lies nothing";
  EXPECT_EQ(go(Back), 0);
  // Stepping back twice past the start counts as once: the cursor waits just before the first
  // state, so one step on meets 1 and not 2.
  EXPECT_EQ(go(On), 1);
  state = 3;
  states.Save(); // instead of 2
  state = 0;
  EXPECT_EQ(go(On), 0);
  EXPECT_EQ(go(Back), 1);
  EXPECT_EQ(go(On), 3);
  // The copy has its own states and its own cursor, standing on 3, but the address of the same
  // variable. It still steps back to 1 after the original is emptied.
  VEXKyStateBackup copy = states;
  states.Reset();
  EXPECT_EQ(go(Back), 0);
  copy.Restore(Back);
  EXPECT_EQ(state, 1);
}

TEST(StateBackupTest, NumbersReturnToTheVariablesTheyCameFrom) {
  VEXRawColldouble first = Doubles({1, 2}), second = Doubles({3, 4, 5}), late = Doubles({6});
  VEXRawCollint forgotten;
  double x = 1, y = 2, ignored = 3;
  VEXKyStateBackup states;
  states.SetDynDoubleData(&first, &second, nullptr);
  states.SetDynIntData(&forgotten, nullptr);
  states.SetDynIntData(&forgotten, nullptr); // switched off
  states.SetStatDoubleData(&x, &y, nullptr);
  states.SetStatDoubleData(&ignored, nullptr);
  states.Save();
  // The lengths change along with the values, so Restore has to bring back the sizes too: from
  // none to two and from one to three.
  first = Doubles({}), second = Doubles({7}), x = y = ignored = 9;
  forgotten.Append(1);
  states.Save();
  states.Restore(Back);
  EXPECT_EQ(All(first), (std::vector<double>{1, 2}));
  EXPECT_EQ(All(second), (std::vector<double>{3, 4, 5}));
  // The second call for single doubles adds nothing: x and y return, while ignored keeps its 9.
  EXPECT_EQ(std::vector({x, y, ignored}), (std::vector<double>{1, 2, 9}));
  EXPECT_EQ(forgotten.Size(), 1);
  states.Restore(On);
  EXPECT_EQ(All(first).size() + All(second).size(), 1U);
}

TEST(StateBackupTest, ElementsReturnToListsArraysAndTheSelection) {
  VEXDriver hand;
  VEXISpecObject_var curves[] = {hand.AddCurve({{0, 0, 0}, {9, 0, 0}}), hand.AddCurve({{0, 5, 0}, {9, 5, 0}})};
  VEXBody* const bodies[] = {FindBodyInSpec(curves[0]), FindBodyInSpec(curves[1])};

  VEXSO *selection = nullptr, *const set = new VEXSO;
  const auto owner = VEXSO_var::Take(set);
  VEXListPtrVEXBody list;
  VEXBody* array[2] = {bodies[0], bodies[1]};
  int count = 2;
  VEXISpecObject_var single = curves[1];
  VEXKyStateBackup states;
  // The address of the pointer is registered while the pointer is still null. The set assigned to
  // it later is the one that is saved and refilled.
  states.SetSelection(&selection);
  states.SetSelection(&list, nullptr, nullptr, nullptr);
  states.Save(); // without selection and without arrays
  states.SetStatSelection(array, &count, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &single, nullptr);
  selection = set;
  set->AddElement(VEXPathElement_var::Take(BuildPathFromSpec(curves[0])));
  list.Append(bodies[1]);
  states.Save();

  list.RemoveAll(), set->Empty(), array[0] = nullptr, count = 1, single = nullptr;
  states.Save();
  states.Restore(Back);
  EXPECT_EQ(list[1], bodies[1]);
  EXPECT_EQ(GetFeature(set->GetElement(1)), curves[0]);
  EXPECT_EQ(count, 2);
  EXPECT_TRUE(array[0] == bodies[0] && array[1] == bodies[1]);
  EXPECT_EQ(single, curves[1]);
  states.Restore(Back);
  EXPECT_EQ(list.Size() + set->GetSize(), 0);
  EXPECT_EQ(count, 2) << "the first state knows nothing of the arrays";
  EXPECT_EQ(single, curves[1]);
}

TEST(StateBackupTest, ArrowsPointAgainAsTheyDidAndOldOnesAreNotSeen) {
  VEXDriver hand;
  VEXWitness ear;
  VEXKySetOfFlipArrow arrows(&ear);
  VEXKyStateBackup states;
  const auto inEvent = [](const auto& act) {
    const VEXEventScope event;
    act();
  };
  const auto add = [&](float y) {
    arrows.Add({0, y, 0}, {1, 0, 0}, VEXGraphicAttributeSet(), 20, 5, 2, 1, 0, 0, 0, nullptr, 1);
  };
  const auto pointing = [&] {
    std::string all;
    for (int i = 1; i <= arrows.GetNbArrows(); ++i)
      all += arrows.GetArrow(i)->IsArrowFlipped() ? '<' : '>';
    return all;
  };
  const auto seen = [&] {
    hand.View()->Draw();
    return hand.View()->GetCore()->GetDrawnItems().size();
  };
  states.SetOrientation(&arrows, 0);
  inEvent([&] { add(0), states.Save(); });
  // Serves as the measure for the counts below, so that the test needn't know how many items an
  // arrow is drawn with.
  const std::size_t one = seen();
  inEvent([&] { add(30), arrows.GetArrow(1)->FlipArrow(), states.Save(); });
  EXPECT_EQ(seen(), 2 * one);
  inEvent([&] { states.Restore(Back); });
  EXPECT_EQ(pointing(), ">");
  EXPECT_EQ(seen(), one);
  hand.Scale(0.25);
  hand.Centre({0, 0, 0});
  ear.Heard();
  // The restored arrow points along X from 0 to 20, so 18 lies on its head. Exactly one
  // notification shows that the arrow of the other state, which has the same origin, does not
  // answer as well.
  hand.Click({18, 0, 0}); // the head
  EXPECT_EQ(std::ranges::count(ear.Heard(), "VEXKySetOfFlipArrow VEXKyArrowActivateNotification"), 1);
  inEvent([&] { states.Restore(On); });
  EXPECT_EQ(pointing(), "<>");
  inEvent([&] { states.Reset(); });
  // Reset drops the saved states but leaves the arrows of the set on display.
  EXPECT_EQ(seen(), 2 * one);
}
