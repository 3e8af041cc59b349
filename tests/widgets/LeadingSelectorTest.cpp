/*
 * Runs a small two-state command against two selector fields and checks that fields and command
 * lead each other. A pick fills the agent of the current state, and its transition writes the
 * feature into a field. The field then sends a transition notification with a state number, which
 * the agent lead receives and which moves the command. Clicks into a field and its list take this
 * second path too. Some tests put a witness in the father's place to count what is sent.
 */
#include "Panel.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKyTransitionNotification.h"
#include "VEXKyUISelector.h"
#include "VEXKyUISelectorMulti.h"
#include "VEXMmuIntraPartAgent.h"
#include "VEXStateCommand.h"

namespace {

VEXListValVEXISpecObject_var List(const std::vector<VEXISpecObject_var>& features) {
  VEXListValVEXISpecObject_var list;
  for (const VEXISpecObject_var& feature : features)
    list.Append(feature);
  return list;
}

// GetElement counts from one here, so the element at GetSize is the last of the path. A null path
// gives a null feature.
VEXISpecObject_var FeatureOf(VEXPathElement* path) {
  return path ? VEXISpecObject_var(path->GetElement(path->GetSize())) : VEXISpecObject_var();
}

/// Sweeps profiles along a guide: state 1 takes the guide, state 2 the profiles. Its panel has a field for each.
struct Sweep : VEXClass<Sweep, VEXStateCommand> {
  Sweep() : VEXClass("Sweep"), panel(new VEXFrmDialog(nullptr, "Sweep", VEXDlgDiaOK)) {
    panel->SetFather(this);
    const VEXGuiContextualMenuData none = VEXGuiContextualMenuData::None();
    // The numbers 1 and 2 are the state this field asks for when it is clicked and the one it asks
    // for once it is set. The profiles have them the other way round.
    guide = new VEXKyUISelector(this, panel, "Guide", 1, 2, 0, 0, VEXPHKUISelector::VEXPHKUISelectorUsual, none,
                                VEXPHKUISelector::VEXPHKUISelectionViewUsual, 0);
    profiles = new VEXKyUISelectorMulti(this, panel, "Profiles", 2, 1, 0, 0, VEXPHKUISelector::VEXPHKUISelectorUsual,
                                        none, VEXPHKUISelector::VEXPHKUISelectionViewUsual, 0);
    // The agent exists already, as default member initialisers run before the constructor's body.
    // Through it the field hands over what is removed in its list.
    profiles->SetActiveStateAgent(picked);
    panel->SetVisibility(VEXDlgShow);
  }
  void BuildGraph() override {
    VEXDialogState *first = GetInitialState("Guide"), *second = AddDialogState("Profiles");
    lead->AcceptOnNotify(nullptr, VEXKyTransitionNotification::ClassName());
    for (VEXDialogState* state : {first, second}) {
      state->AddDialogAgent(lead);
      state->AddDialogAgent(state == first ? only : picked);
      // The pairs include a state with itself, so a request for the current state has a transition
      // too. IsAskedFor gets the target state and lets through the transition that leads to the
      // requested one.
      for (VEXDialogState* to : {first, second})
        AddTransition(state, to, AndCondition(IsOutputSetCondition(lead), Condition(&Sweep::IsAskedFor, to)));
    }
    AddTransition(first, first, IsOutputSetCondition(only), Action(&Sweep::TakeGuide));
    AddTransition(second, second, IsOutputSetCondition(picked), Action(&Sweep::TakeProfiles));
  }
  // Turns the target state into its number, 1 for the initial state and 2 otherwise, and compares
  // that with the number in the notification. Without a transition notification the condition is
  // false.
  int IsAskedFor(void* state) {
    const auto* asked = dynamic_cast<VEXKyTransitionNotification*>(lead->GetNotification());
    return asked && asked->GetValue() == (state == GetStates()[0] ? 1 : 2);
  }
  int TakeGuide(void*) {
    // The last argument makes the field tell of the change, and that takes the command on to state
    // 2.
    guide->SetFeature(VEXISpecObject_var(only->GetValue()), 1, 1);
    return 1;
  }
  /// What is picked comes in, what was removed in the list goes out.
  int TakeProfiles(void*) {
    taken.clear();
    if (VEXSO* values = picked->GetListOfValues())
      for (const VEXPathElement_var& path : values->GetElements())
        taken.push_back(FeatureOf(path));
    // While the list is shown, the agent holds what was removed. When b and d are removed from a,
    // b, c, d, taken is {d, b}, and writing that back would overwrite the {a, c} that is left.
    if (profiles->GetPHKSelectorList()->GetVisibility() == VEXDlgHide)
      profiles->SetFeatureList(List(taken), 1, 0);
    return 1;
  }
  int GetState() { return GetCurrentState() == GetStates()[0] ? 1 : 2; }

  VEXFrmDialog* panel;
  VEXKyUISelector* guide;
  VEXKyUISelectorMulti* profiles;
  VEXDialogAgent* lead = new VEXDialogAgent("Lead");
  VEXMmuIntraPartAgent* only = new VEXMmuIntraPartAgent("Guide", VEXIMfMonoDimResult::ClassName(), 0x20000);
  VEXMmuIntraPartAgent* picked = new VEXMmuIntraPartAgent("Profiles", VEXIMfMonoDimResult::ClassName(), 0x40000);
  std::vector<VEXISpecObject_var> taken;
};

struct LeadingSelector : testing::Test {
  LeadingSelector() {
    driver.Look({0, 0, -1}, {0, 1, 0});
    driver.Start(sweep);
  }
  VEXISpecObject_var Curve(double y) { return driver.AddCurve({{-20, y, 0}, {20, y, 0}}); }
  std::vector<VEXISpecObject_var> Shown() {
    VEXListValVEXISpecObject_var features;
    sweep->profiles->GetPHKSelectorList()->GetFeatures(features);
    return {features.begin(), features.end()};
  }
  std::vector<std::string> Menu() {
    std::vector<std::string> titles;
    for (const VEXDlgMenuItem* item : driver.Menu())
      titles.push_back(Text(item->GetTitle()));
    return titles;
  }

  // Members are initialised in this order: Curve needs the driver, and the constructor's body
  // starts a sweep that exists by then. The curves lie at y 0, 10, 20 and 30, so a click at y 10
  // picks b.
  VEXDriver driver;
  VEXISpecObject_var a = Curve(0), b = Curve(10), c = Curve(20), d = Curve(30);
  Sweep* sweep = new Sweep;
};

} // namespace

// Setting the guide moves the command to state 2, so the same kind of click fills the profiles
// next. After a click back into the guide, curve c replaces a there and the profiles keep b.
TEST_F(LeadingSelector, ClicksIntoTheFieldsAndPicksLeadTheCommand) {
  EXPECT_EQ(sweep->GetState(), 1);
  driver.Click({5, 0, 0});
  EXPECT_EQ(sweep->guide->GetFeature(), a);
  EXPECT_EQ(sweep->GetState(), 2) << "the guide was set, so the profiles are next";
  driver.Click({5, 10, 0});
  EXPECT_EQ(Shown(), std::vector{b});
  driver.Select("Guide.Editor", 0);
  EXPECT_EQ(sweep->GetState(), 1);
  driver.Click({5, 20, 0});
  EXPECT_EQ(sweep->guide->GetFeature(), c);
  EXPECT_EQ(Shown(), std::vector{b});
}

// The command is in state 1 already, so neither a click into the guide nor emptying it sends
// anything. A real feature sends one event, the request for the next state.
TEST_F(LeadingSelector, NothingIsAskedOfACommandThatIsThere) {
  VEXWitness father;
  sweep->guide->SetFather(&father);
  driver.Select("Guide.Editor", 0);
  EXPECT_EQ(father.Heard(), Events{});
  sweep->guide->SetFeature(nullptr, 1, 1);
  EXPECT_EQ(father.Heard(), Events{});
  sweep->guide->SetFeature(a, 1, 1);
  EXPECT_EQ(father.Heard().size(), 1u);
  // The witness is a local and ends with the test, so the field gets its panel back as father
  // first.
  sweep->guide->SetFather(sweep->panel);
}

TEST_F(LeadingSelector, WhatIsRemovedInTheListReachesTheAgent) {
  sweep->profiles->SetFeatureList(List({a, b, c, d}), 1, 0);
  EXPECT_EQ(Shown(), (std::vector{a, b, c, d}));
  driver.Push("Profiles.Bag");
  int open = 0;
  sweep->profiles->GetMultiSelectionBagOpenState(open);
  EXPECT_EQ(open, 1);
  EXPECT_EQ(sweep->GetState(), 2);
  // Lines count from zero, so 1 and 3 are b and d; the true adds the second line to the selection.
  driver.Select("SelectorList.List", 1);
  driver.Select("SelectorList.List", 3, true);
  driver.Push("SelectorList.Remove");
  EXPECT_EQ(Shown(), (std::vector{a, c}));
  EXPECT_EQ(sweep->taken, (std::vector{d, b}));
  driver.Close("SelectorList");
  EXPECT_EQ(sweep->GetState(), 1);
}

// Opening the list asks for state 2. Once the program has closed it, a feature that is set with
// notification leads on to state 1 again.
TEST_F(LeadingSelector, AListThatAProgramHasClosedIsClosed) {
  driver.Push("Profiles.Bag");
  EXPECT_EQ(sweep->GetState(), 2);
  sweep->profiles->CloseMultiBag();
  sweep->profiles->SetFeature(d, 1, 1);
  EXPECT_EQ(sweep->GetState(), 1);
}

TEST_F(LeadingSelector, TheFieldsOutliveTheCommand) {
  VEXWitness father;
  // Both pointers are copied and the panel gets another father before Escape ends the command, as
  // the fields are used afterwards without going through sweep.
  VEXFrmDialog* panel = sweep->panel;
  VEXKyUISelectorMulti* profiles = sweep->profiles;
  panel->SetFather(&father);
  profiles->SetFeatureList(List({b, a}), 1, 0);
  driver.Escape();
  driver.Select("Guide.Editor", 0);
  driver.Push("Profiles.Bag");
  driver.Select("SelectorList.List", 0);
  driver.Push("SelectorList.Remove");
  VEXListValVEXISpecObject_var left;
  profiles->GetPHKSelectorList()->GetFeatures(left);
  EXPECT_EQ(left.Size(), 1);
  panel->RequestDelayedDestruction();
}

TEST_F(LeadingSelector, APanelMayEndWithTheFirstFeatureThatIsSet) {
  VEXWitness father;
  VEXFrmDialog* panel = sweep->panel;
  panel->SetFather(&father);
  // The panel asks for its own end while the field is still delivering the notification. Three
  // features are set, yet exactly one event may arrive.
  father.Then([panel](VEXCommand*, VEXNotification*) { panel->RequestDelayedDestruction(); });
  sweep->profiles->SetFeatureList(List({a, b, c}), 1, 1);
  EXPECT_EQ(father.Heard().size(), 1u);
}

TEST_F(LeadingSelector, OneFeatureTakesThePlaceOfTheReplacedOne) {
  const struct {
    // Curve b is being replaced in {a, b, c}. A single new feature goes to the end, as {d} gives
    // {a, c, d}; b given along with d is left out, and c, which is there already, is not doubled.
    // Two new ones such as {d, c}, or none, become the whole list.
    std::vector<VEXISpecObject_var> given, shown;
  } cases[] = {{{d}, {a, c, d}}, {{b, d}, {a, c, d}}, {{b}, {a, c, b}}, {{c}, {a, c}}, {{d, c}, {d, c}}, {{}, {}}};
  for (const auto& one : cases) {
    sweep->profiles->SetFeatureList(List({a, b, c}), 1, 0);
    driver.Push("Profiles.Bag");
    driver.Select("SelectorList.List", 1);
    driver.Push("SelectorList.Replace");
    sweep->profiles->SetFeatureList(List(one.given), 1, 0);
    EXPECT_EQ(Shown(), one.shown);
    driver.Close("SelectorList");
    sweep->profiles->SetFeatureList(List({a}), 1, 0);
    EXPECT_EQ(Shown(), std::vector{a}) << "nothing is replaced any more";
  }
}

TEST_F(LeadingSelector, TheMenuEmptiesTheFieldAndStartsCommands) {
  sweep->profiles->SetMenu(VEXKyContextualMenuData(1) | VEXKyContextualMenuData(2));
  sweep->profiles->SetFeatureList(List({b, a}), 1, 0);
  // The second round shows that opening the menu again does not add its entries twice.
  for (int times = 0; times < 2; ++times) {
    driver.RightClick("Profiles");
    EXPECT_EQ(Menu(), (Events{"Clear Selection", "", "Create Isoparametric Curve", "Create 3D Curve"}));
  }
  std::string asked;
  VEXWitness father;
  father.Then([&](VEXCommand*, VEXNotification* event) {
    // The father hears other notifications as well, so the cast picks out the request to start a
    // command.
    if (const auto* start = dynamic_cast<VEXGuiCommandStackNotification*>(event))
      asked = Text(start->GetInfo()->GetStartUp());
  });
  sweep->profiles->SetFather(&father);
  driver.Choose("Create 3D Curve");
  EXPECT_EQ(asked, "Ky3DCurveFeature");
  sweep->profiles->SetFather(sweep->panel);
  driver.Select("Profiles.Editor", 0);
  driver.RightClick("Profiles");
  driver.Choose("Clear Selection");
  EXPECT_TRUE(Shown().empty());

  // With this menu the first entry reads Remove in place of Clear Selection, while the commands
  // given by SetMenu stay.
  sweep->profiles->SetContextualMenu(VEXGuiContextualMenuData(nullptr, "VEXPHKRemoveMenu", "", "", ""));
  sweep->profiles->SetFeatureList(List({a}), 1, 0);
  driver.Push("Profiles.Bag");
  driver.Select("SelectorList.List", 0);
  driver.RightClick("SelectorList.List");
  EXPECT_EQ(Menu(), (Events{"Remove", "", "Create Isoparametric Curve", "Create 3D Curve"}));
}
