/*
 * Checks a multiple selection field through its list dialog, its menu and its program interface.
 * The driver acts as the user, the field sends its events to the panel, and the panel's father,
 * the witness, records them for comparison by name. Reading the record empties it, so a test
 * compares the events since its last reading, and a bare call of Heard discards what came before.
 * Features set by program are expected to send nothing.
 */
#include "Panel.h"
#include "VEXDlgCheckItem.h"
#include "VEXKyDlgMultiSelector.h"
#include "VEXKyFeatureVocabulary.h"
#include "VEXPartContainer.h"

namespace {

struct MultiSelector : Panel {
  VEXISpecObject_var Curve(double y) { return driver.AddCurve({{-20, y, 0}, {20, y, 0}}); }
  static VEXListValVEXISpecObject_var List(const std::vector<VEXISpecObject_var>& features) {
    VEXListValVEXISpecObject_var list;
    for (const VEXISpecObject_var& feature : features)
      list.Append(feature);
    return list;
  }
  std::vector<VEXISpecObject_var> Shown() {
    VEXListValVEXISpecObject_var features;
    field->GetFeatureList(features);
    return {features.begin(), features.end()};
  }
  // Cuts the common beginning and end off the field's own events, so "Field
  // VEXKyDlgSelectorReplaceElemEventNotification" becomes "ReplaceElemEvent". The end is cut by
  // length and not compared. An event with another beginning stays whole and so shows up in a
  // comparison.
  Events Heard() {
    Events events;
    const std::string own = "Field VEXKyDlgSelector", end = "Notification";
    for (const std::string& event : witness.Heard())
      events.push_back(event.starts_with(own) ? event.substr(own.size(), event.size() - own.size() - end.size())
                                              : event);
    return events;
  }

  // The order matters beyond the positions: the curves are numbered as they are made, so b is
  // Curve.2 and c is Curve.3 where names are read.
  VEXISpecObject_var a = Curve(0), b = Curve(10), c = Curve(20);
  VEXKyDlgMultiSelector* field = new VEXKyDlgMultiSelector(
      panel, "Field", VEXGuiContextualMenuData(nullptr, "VEXPHKRemoveMenu", "", "", ""), 0x100000);
};

} // namespace

TEST_F(MultiSelector, TheListIsOpenedAndElementsAreReplacedAndRemoved) {
  field->SetFeatureList(List({a, b, c}));
  driver.Push("Field.Bag");
  EXPECT_EQ(Heard(), (Events{"MultiSelection", "OpenEvent", "OpenListDialog"}));
  driver.Select("SelectorList.List", 2);
  Heard();
  unsigned position = 0;
  witness.Then([&](VEXCommand*, VEXNotification* event) {
    if (const auto* replaced = dynamic_cast<VEXKyDlgSelectorReplaceElemEventNotification*>(event))
      replaced->GetReplacedElementPosition(position);
  });
  driver.Push("SelectorList.Replace");
  EXPECT_EQ(position, 3u);
  EXPECT_EQ(Heard(), (Events{"ReplaceElemEvent", "ReplaceElemFromList"}));
  // The third line is still selected after Replace, so c is the one that goes.
  driver.Push("SelectorList.Remove");
  EXPECT_EQ(Shown(), (std::vector{a, b}));
  EXPECT_EQ(Heard(), (Events{"MultiSelection", "RemoveElemEvent", "RemoveElemFromList"}));
  driver.Close("SelectorList");
  EXPECT_EQ(Heard(), (Events{"MultiSelection", "CloseEvent", "CloseListDialog"}));
}

TEST_F(MultiSelector, WhatItHoldsIsReadByName) {
  // Takes the common base of editor and list, so that one helper reads both.
  const auto line = [](const VEXDlgLines* list, int i) { return std::string(list->GetLine(i).ConvertToChar()); };
  field->SetFeatureList(List({b}));
  EXPECT_EQ(line(field->GetEditor(), 0), "Curve.2");
  field->SetFeatureList(List({b, c}));
  driver.Push("Field.Bag");
  auto* list = driver.Widget<VEXDlgSelectorList>("SelectorList.List");
  EXPECT_EQ(line(list, 0) + ' ' + line(list, 1), "Curve.2 Curve.3");
}

// A new list takes the place of the old one and keeps the given order: {b, c} after {a, b} leaves
// no a and no second b. An empty list empties the field.
TEST_F(MultiSelector, FeaturesAreSetAnew) {
  field->SetFeatureList(List({a, b}));
  field->SetFeatureList(List({b, c}));
  EXPECT_EQ(Shown(), (std::vector{b, c}));
  field->SetFeatureList(List({c, a, b}));
  EXPECT_EQ(Shown(), (std::vector{c, a, b}));
  field->SetFeatureList(List({a}));
  EXPECT_EQ(Shown(), (std::vector{a}));
  field->SetFeatureList({});
  EXPECT_TRUE(Shown().empty());
  EXPECT_EQ(Heard(), Events{});
}

TEST_F(MultiSelector, AnotherCommandIsAskedForFromTheMenu) {
  field->SetMenu(VEXKyContextualMenuData(1) | VEXKyContextualMenuData(2));
  driver.RightClick("Field");
  EXPECT_EQ(driver.Menu().size(), 4u); // remove, a separator, two curves
  driver.Choose("Create 3D Curve");
  VEXUnicodeString name, type;
  field->GetContextualFeatTypeAndName(name, type);
  EXPECT_EQ(Text(name) + " " + Text(type), "VEXKy3DCurveFeatureName Ky3DCurveFeature");
  // The first reading uses up the choice. The strings still hold the earlier answer, so this call
  // has to empty them itself.
  field->GetContextualFeatTypeAndName(name, type);
  EXPECT_TRUE(name.IsEmpty() && type.IsEmpty());
}

TEST_F(MultiSelector, TheDisplaySetIsSwitchedInTheMenu) {
  // An empty type of its own is enough, as the notification is recognised by its address. It lives
  // on the stack, so the item is removed before the test ends.
  struct Switched : VEXClass<Switched, VEXNotification> {
  } switched;
  VEXUnicodeString title = "Show Set";
  unsigned long state = VEXDlgCheck;
  EXPECT_EQ(field->RemoveDisplaySetContextualItem(), E_FAIL);
  field->AddDisplaySetContextualItem(title, state, &switched);
  int received = 0;
  // Adds one for each delivery of this very object, so a second delivery would show as 2.
  witness.Then([&](VEXCommand*, VEXNotification* event) { received += event == &switched; });
  driver.RightClick("Field");
  // The check item is taken by index next, so the test must stop here if the menu is shorter.
  ASSERT_EQ(driver.Menu().size(), 2u); // it alone, and remove
  EXPECT_EQ(dynamic_cast<VEXDlgCheckItem&>(*driver.Menu()[1]).GetState(), VEXDlgCheck);
  Heard();
  driver.Choose("Show Set");
  EXPECT_EQ(received, 1);
  EXPECT_EQ(Heard().back(), "CtxItemSelectionEvent");
  EXPECT_EQ(field->RemoveDisplaySetContextualItem(), S_OK);
  driver.RightClick("Field");
  EXPECT_EQ(driver.Menu().size(), 1u);
}

TEST_F(MultiSelector, TheSelectedCurveIsEdited) {
  const char* type = VEXKy3DCurveFeatType.ConvertToChar();
  const VEXISpecObject_var curve(
      driver.Document()->GetPartContainer()->Create(VEXStartUp::Declare(type, "VEXKyFeaturesStartUps.feat"), "Curve"));
  VEXISpecObject_var edited;
  witness.Then([&](VEXCommand*, VEXNotification* event) {
    if (const auto* start = dynamic_cast<VEXGuiCommandStackNotification*>(event))
      edited = start->GetInfo()->GetCreationMode() == VEXGuiCommandStackInfo::Edition ? start->GetInfo()->GetFeature()
                                                                                      : nullptr;
  });
  field->SetMenu(VEXKyContextualMenuData(1) | VEXKyContextualMenuData(2));
  field->SetFeatureList(List({a, curve}));
  driver.RightClick("Field");
  EXPECT_EQ(driver.Menu().size(), 4u) << "nothing is selected among two";
  driver.LeaveMenu();
  driver.Push("Field.Bag");
  driver.Select("SelectorList.List", 1);
  driver.RightClick("Field");
  EXPECT_EQ(driver.Menu().size(), 5u);
  driver.Choose("Edit 3D Curve");
  EXPECT_EQ(edited, curve);
}
