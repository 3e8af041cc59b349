#include "PickingCommand.h"
#include "VEXKyDlgMultiSelector.h"
#include "VEXKyUISelector.h"
#include "VEXKyUISelectorMulti.h"

namespace {

/// A command whose panel has a field that shows what is selected.
template <class Field> struct PickingWithField : Picking {
  PickingWithField() {
    if constexpr (std::is_same_v<Field, VEXKyDlgMultiSelector>)
      field = new Field(_panel, "Field", VEXGuiContextualMenuData(nullptr, "VEXPHKRemoveMenu", "", "", ""), 0);
    else
      field = new Field(this, _panel, "Field", 1, 1, 0, 0, VEXPHKUISelector::VEXPHKUISelectorUsual,
                        VEXGuiContextualMenuData::None(), VEXPHKUISelector::VEXPHKUISelectionViewUsual, 0);
  }
  void BuildGraph() override {
    Picking::BuildGraph();
    if constexpr (std::is_same_v<Field, VEXKyUISelectorMulti>)
      field->SetActiveStateAgent(dynamic_cast<VEXMmuIntraPartAgent*>(GetStates()[0]->GetAgents()[0]));
  }
  HRESULT FeatureSelected(const Features& features, const Features& supports) override {
    if constexpr (std::is_same_v<Field, VEXKyDlgMultiSelector>)
      field->SetFeatureList(features);
    else
      field->SetFeatureList(features, 1, 0);
    return Picking::FeatureSelected(features, supports);
  }
  Field* field;
};

template <class Field> struct SelectionFields : SelectionCommandTest {
  SelectionFields() {
    elements[3] = hand.AddCurve({{0, -15, 0}, {10, -15, 0}});
    Start<PickingWithField<Field>>();
    Pick('a'), Pick('b', VEXControl), Pick('c', VEXControl);
  }
  VEXPHKUISelectorMulti* GetField() { return static_cast<PickingWithField<Field>*>(command)->field; }
  std::string Listed() {
    Features features;
    GetField()->GetPHKSelectorList()->GetFeatures(features);
    return Letters(features);
  }
  std::string PushFor(char letter, const char* button) { // in the list
    hand.Select("SelectorList.List", static_cast<int>(Listed().find(letter)));
    hand.Push(button);
    return Told();
  }
};
/// A field for the curves of the first state, and one for the sheet of the second.
struct PickingWithTwoFields : Picking {
  PickingWithTwoFields() {
    const VEXGuiContextualMenuData menu(nullptr, "VEXPHKRemoveMenu", "", "", "");
    curves = new VEXKyUISelectorMulti(this, _panel, "Curves", 1, 1, 0, 0, VEXPHKUISelector::VEXPHKUISelectorUsual, menu,
                                      VEXPHKUISelector::VEXPHKUISelectionViewUsual, 0);
    sheet = new VEXKyUISelector(this, _panel, "Sheet", 2, 2, 0, 0, VEXPHKUISelector::VEXPHKUISelectorUsual, menu,
                                VEXPHKUISelector::VEXPHKUISelectionViewUsual, 0);
  }
  HRESULT FeatureSelected(const Features& features, const Features& supports) override {
    int state = 0;
    GetPseudoState(state);
    if (state == 1)
      curves->SetFeatureList(features, 1, 0);
    else
      sheet->SetFeature(features[1], 1, 0);
    return Picking::FeatureSelected(features, supports);
  }
  VEXKyUISelectorMulti* curves;
  VEXKyUISelector* sheet;
};
struct TwoFields : SelectionCommandTest {
  TwoFields() {
    Start<PickingWithTwoFields>();
    Pick('a'), Pick('b', VEXControl), AskFor(2), Pick('s');
  }
  std::string Selected() { // what the command has, and the fields show
    const auto& panel = static_cast<PickingWithTwoFields&>(*command);
    Features curves, sheets, supports, listed;
    command->GetSelection(1, curves, supports);
    command->GetSelection(2, sheets, supports);
    panel.curves->GetPHKSelectorList()->GetFeatures(listed);
    const VEXISpecObject_var sheet = panel.sheet->GetFeature();
    EXPECT_EQ(Letters(listed), Letters(curves));
    EXPECT_EQ(sheet, sheets[1]);
    return Letters(curves) + '|' + Letters(sheets);
  }
};
using BothFields = testing::Types<VEXKyDlgMultiSelector, VEXKyUISelectorMulti>;
TYPED_TEST_SUITE(SelectionFields, BothFields);

} // namespace

TYPED_TEST(SelectionFields, TheListChangesWhatItSaysAndNothingElse) {
  this->hand.Push("Field.Bag");
  EXPECT_EQ(this->PushFor('b', "SelectorList.Remove"), "1ac ");
  EXPECT_EQ(this->Undo(), "1abc* ");
  EXPECT_EQ(this->Listed(), "abc");
  this->PushFor('c', "SelectorList.Replace");
  EXPECT_EQ(this->Pick('s'), "1abs ");
  EXPECT_EQ(this->Pick('c'), "1absc ") << "as long as the list is open, each pick is added";
  EXPECT_EQ(this->Listed(), "absc");
  this->hand.Close("SelectorList");
  EXPECT_EQ(this->Pick('b'), "1b ");
}

/// Then no field tells that.
TYPED_TEST(SelectionFields, AListClosedByProgramAddsNoPicks) {
  const auto openAndClose = [this] {
    this->hand.Push("Field.Bag");
    auto* field = this->GetField();
    if (auto* multi = dynamic_cast<VEXKyDlgMultiSelector*>(field))
      multi->CloseSelectorListDialog();
    else
      dynamic_cast<VEXKyUISelectorMulti&>(*field).CloseMultiBag();
  };
  openAndClose();
  EXPECT_EQ(this->Pick('s'), "1s ");
  this->command->ForceCTRLKeyForSelection(1);
  openAndClose();
  EXPECT_EQ(this->Pick('b'), "1sb ") << "the command itself wants that";
}

TYPED_TEST(SelectionFields, WhatWasToBeReplacedMayBeGone) {
  this->hand.Push("Field.Bag");
  this->PushFor('c', "SelectorList.Replace");
  EXPECT_EQ(InOrder({this->Pick('.'), this->Pick('s')}), "1 1s ");
  this->hand.Undo(2);
  this->Told();
  this->PushFor('a', "SelectorList.Replace");
  EXPECT_EQ(InOrder({this->Undo(), this->Undo(), this->Undo(), this->Pick('b')}), "1ab* 1a* 1* 1b ");
}

TYPED_TEST(SelectionFields, ItsMenuEmptiesTheSelection) {
  this->hand.RightClick("Field");
  this->hand.Choose(std::is_same_v<TypeParam, VEXKyDlgMultiSelector> ? "Remove" : "Clear Selection");
  EXPECT_EQ(this->Told(), "1 ");
  EXPECT_EQ(this->Undo(), "1abc* ");
  EXPECT_EQ(this->Listed(), "abc");
}

TEST_F(TwoFields, OneEmptiedByItsMenuEmptiesItsOwnState) {
  ASSERT_EQ(Selected(), "ab|s");
  for (const auto& [field, left] : {std::pair("Curves", "|s"), std::pair("Sheet", "ab|")}) {
    hand.RightClick(field);
    hand.Choose("Remove");
    EXPECT_EQ(Selected(), left) << field;
    hand.Undo();
    EXPECT_EQ(Selected(), "ab|s");
    AskFor(1);
  }
}

TEST_F(TwoFields, NothingChangesWhereTheCommandMayNotGo) {
  const auto empty = [this](const char* field) {
    hand.RightClick(field);
    hand.Choose("Remove");
  };
  const auto push = [this](const char* button) {
    hand.Select("SelectorList.List", 0);
    hand.Push(button);
  };
  command->mayLeave = false;
  empty("Curves");
  EXPECT_EQ(Selected(), "ab|s");
  hand.Push("Curves.Bag");
  push("SelectorList.Remove");
  EXPECT_EQ(Selected(), "ab|s");
  push("SelectorList.Replace");
  elements.push_back(hand.AddSurface(Net(15)));
  hand.Click({5, 17, 0});
  EXPECT_EQ(Selected(), "ab|t") << "neither replaced nor added, though a list is open";
  command->mayLeave = true;
  AskFor(1);
  command->mayLeave = false;
  empty("Sheet");
  EXPECT_EQ(Selected(), "ab|t");
}

TEST_F(TwoFields, WhatIsDoneInAListIsForItsOwnState) {
  Send<VEXKyDlgSelectorOpenEventNotification>();
  Send<VEXKyDlgSelectorReplaceElemEventNotification>([](auto& replaced) { replaced.SetReplacedElementPosition(1); });
  AskFor(1);
  EXPECT_EQ(Pick('a'), "1a ");
}

TEST_F(TwoFields, APickInAnotherFieldEndsTheWishToReplace) {
  hand.Push("Curves.Bag");
  hand.Select("SelectorList.List", 0);
  hand.Push("SelectorList.Replace");
  hand.Close("SelectorList");
  AskFor(2), Pick('s'), AskFor(1), Pick('c');
  EXPECT_EQ(Selected(), "c|s");
}

/// A command on top, as the menu of the field starts one.
TYPED_TEST(SelectionFields, TheyKeepTheirElementsWhileAnotherCommandPicks) {
  Picking* const below = this->command;
  const auto isListSeen = [] {
    return std::ranges::any_of(VEXDlgWindow::GetWindows(),
                               [](auto* window) { return window->GetName() == "SelectorList"; });
  };
  this->hand.Push("Field.Bag");
  EXPECT_TRUE(isListSeen());
  this->Start();
  EXPECT_FALSE(isListSeen()) << "nobody would hear what is done there";
  EXPECT_EQ(this->Told() + this->Letters(this->Selected()), "") << "it begins with nothing";
  this->Pick('s');
  this->hand.Escape();
  this->command = below;
  EXPECT_EQ(this->Told(), "") << "it has got nothing new";
  EXPECT_EQ(this->Listed(), "abc");
  EXPECT_EQ(this->Letters(this->Selected()), "abc");
  EXPECT_EQ(this->hand.Editor()->GetHSO()->GetSize(), 3);
  EXPECT_TRUE(isListSeen());
}
