/*
 * Checks a field for one feature: how it is filled from the view and the tree, what its menu does
 * and what its father hears. A small command with one state writes each pick into the field
 * through SetFeatureList, which sends nothing. What the user does in the field or its menu goes to
 * the witness, whose record is emptied by reading. Tests therefore read it once before the step
 * they are about, where earlier events would get in the way.
 */
#include "Panel.h"
#include "VEXIMfMonoDimResult.h"
#include "VEXKyDlgSelector.h"
#include "VEXPathElementAgent.h"
#include "VEXStateCommand.h"

namespace {

const VEXGuiContextualMenuData removeMenu(nullptr, "VEXPHKRemoveMenu", "", "", "");

struct Selector : Panel {
  VEXISpecObject_var Curve(double y) { return driver.AddCurve({{-20, y, 0}, {20, y, 0}}); }
  VEXISpecObject_var Shown() {
    VEXListValVEXISpecObject_var features;
    field->GetFeatureList(features);
    // The list counts from one. For an empty field this is expected to give a null feature.
    return features[1];
  }
  /// What the father heard of the field itself, without the beginning and end that all have in common.
  Events Heard() {
    Events events;
    for (const std::string& event : witness.Heard()) {
      const std::string own = "Field VEXKyDlgSelector", end = "Notification";
      // An event that comes from a part of the field, such as "Editor
      // VEXDlgListSelectNotification", does not begin with the field's name and stays whole.
      const bool isOwn = event.starts_with(own);
      events.push_back(isOwn ? event.substr(own.size(), event.size() - own.size() - end.size()) : event);
    }
    return events;
  }

  VEXKyDlgSelector* field = new VEXKyDlgSelector(panel, "Field", removeMenu, 0);
};

/// Puts each curve that is picked into a field.
struct Picking : VEXClass<Picking, VEXStateCommand> {
  explicit Picking(VEXKyDlgSelector* field) : VEXClass("Picking"), field(field) {}
  void BuildGraph() override {
    VEXDialogState* only = GetInitialState("Pick");
    only->AddDialogAgent(agent);
    // The transition leads back to the same state, so the command goes on taking picks, and a
    // later one replaces the feature before it.
    AddTransition(only, only, IsOutputSetCondition(agent), Action(&Picking::Take));
  }
  int Take(void*) {
    VEXListValVEXISpecObject_var features;
    features.Append(VEXISpecObject_var(agent->GetValue()));
    // The action reports 1 when the field has accepted the list and 0 when it has refused it.
    return SUCCEEDED(field->SetFeatureList(features));
  }
  VEXKyDlgSelector* field;
  VEXPathElementAgent* agent = new VEXPathElementAgent("Agent", VEXIMfMonoDimResult::ClassName(), 0x20000);
};

} // namespace

TEST_F(Selector, FeaturesArePickedIntoTheFieldAndRemovedFromIt) {
  const VEXISpecObject_var low = Curve(0), high = Curve(20);
  // The view looks down along z with y upwards, so points in the plane of the curves can be
  // clicked. The curves lie at y 0 and 20, and the click at y 10 misses both.
  driver.Look({0, 0, -1}, {0, 1, 0});
  driver.Start(new Picking(field));
  driver.Click({5, 0, 0});
  EXPECT_EQ(Shown(), low);
  driver.Click({5, 10, 0}); // between them
  EXPECT_EQ(Shown(), low);
  driver.Click({5, 20, 0});
  EXPECT_EQ(Shown(), high);
  driver.PickInTree(low);
  EXPECT_EQ(Shown(), low);
  EXPECT_EQ(Heard(), Events{});

  driver.RightClick("Field");
  EXPECT_EQ(Heard(), (Events{"MultiSelection", "CtxMenuActivationEvent"}));
  driver.Choose("Remove");
  EXPECT_EQ(Shown(), nullptr);
  // Choosing Remove reports the clearing first and the choice of the menu item last.
  EXPECT_EQ(Heard(), (Events{"MultiSelection", "ClearEvent", "ClearSelection", "CtxItemSelectionEvent"}));
}

TEST_F(Selector, AClickIntoTheFieldIsPassedOn) {
  driver.Select("Field.Editor", 0);
  EXPECT_EQ(Heard(), (Events{"MultiSelection", "Editor VEXDlgListSelectNotification"}));
  field->SetFeatureList({});
  VEXDlgSelectorList* list = nullptr;
  field->GetSelectorList(list);
  EXPECT_EQ(list->GetSelect(), std::vector<int>{0}) << "the field waits for the next one";
}

TEST_F(Selector, ItemsOfTheApplicationReachTheFather) {
  // Two objects of one type tell the two items apart, as both have the same title. They are
  // locals, so both items are removed before the test ends.
  struct Chosen : VEXClass<Chosen, VEXNotification> {
  } chosen, other;
  VEXUnicodeString title = "Project";
  VEXString name = "Item";
  EXPECT_EQ(field->AddApplicationContextualItem(title, name, &chosen), S_OK);
  EXPECT_EQ(field->AddApplicationContextualItem(title, name, &other), S_OK);
  EXPECT_EQ(field->AddApplicationContextualItem(title, name, nullptr), E_FAIL);
  // The third call fails for want of a notification, but its event is sent all the same.
  EXPECT_EQ(Heard(), (Events{"ExternAppliCtxItemEvent", "ExternAppliCtxItemEvent", "ExternAppliCtxItemEvent"}));
  EXPECT_EQ(field->RemoveApplicationContextualItem(title), S_OK);
  // The menu has two entries each time, Remove and the item that is left, so opening it does not
  // add the item again.
  for (int times = 0; times < 3; ++times) {
    driver.RightClick("Field");
    EXPECT_EQ(driver.Menu().size(), 2u);
  }
  Heard();
  VEXNotification* received = nullptr;
  // Keeps the first event that arrives and ignores later ones. It is set after the menu was
  // opened, so that the opening is not taken for the choice.
  witness.Then([&](VEXCommand*, VEXNotification* event) { received = received ? received : event; });
  driver.Choose("Project");
  EXPECT_EQ(received, &other) << "the first one of that title has gone";
  // This takes away the second item of that title, so the next call finds none and fails.
  EXPECT_EQ(field->RemoveApplicationContextualItem(title), S_OK);
  EXPECT_EQ(field->RemoveApplicationContextualItem(title), E_FAIL);
}

TEST_F(Selector, TheMenuOfAGreyedFieldIsToldAsOutOfUse) {
  std::vector<int> states;
  witness.Then([&](VEXCommand*, VEXNotification* event) {
    // Neither 0 nor 1, so a status that is not written would show in the result.
    unsigned char state = 9;
    if (const auto* opened = dynamic_cast<VEXKyDlgSelectorCtxMenuActivationEventNotification*>(event)) {
      opened->GetCtxMenuActivationStatus(state);
      states.push_back(state);
    }
  });
  driver.RightClick("Field");
  driver.LeaveMenu();
  field->SetSensitivity(VEXDlgDisable);
  // Called directly, without the driver, since the field is disabled by now. The event is still
  // sent, with status 0 instead of 1.
  field->ContextualMenuActivation(nullptr, nullptr, nullptr);
  EXPECT_EQ(states, (std::vector{1, 0}));
}
