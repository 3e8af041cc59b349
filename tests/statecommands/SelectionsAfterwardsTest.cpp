#include "LifeCycleObject.h"
#include "PickingCommand.h"
#include "VEXDiaNoEngine.h"
#include "VEXEventScope.h"
#include "VEXIMfBRep.h"
#include "VEXIPHKExtractSolide.h"
#include "VEXIPHKFactory.h"
#include "VEXIPrtContainer.h"
#include "VEXIREdge.h"
#include "VEXKyDlgSelectorNotifications.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXPartContainer.h"
#include "VEXViewer.h"

namespace {

/// What is seen and selected, and which steps there are, when a command has worked with its picks.
struct SelectionsAfterwards : SelectionCommandTest {
  bool IsAnythingHighlighted() const {
    return std::ranges::any_of(hand.View()->GetDrawnItems(),
                               [](const VEXDrawnItem& item) { return item.attributes.IsHighlight() != 0; });
  }
  std::size_t CountFeatures() const { return hand.Document()->GetPartContainer()->GetFeatures().size(); }
};

/// Makes a feature of each picked edge, and at OK curves that stand on them.
struct PickingEdges : Picking {
  void BuildGraph() override {
    CreateSelectionStates(1, nullptr);
    Command::BuildGraph();
  }
  HRESULT GetSelectionType(short, VEXListValVEXString& types) override {
    types.Append(VEXIREdge::ClassName());
    return S_OK;
  }
  HRESULT GetSelectedObject(VEXPathElement* path, VEXISpecObject_var& edge) override {
    VEXISpecObject_var support;
    int isNew = 0;
    return readsEdges && GetBrepWithSupportFromPath(path, _featuresFactory, edge, support, isNew) ? S_OK : E_FAIL;
  }
  void OkModification() override {
    Features edges, supports;
    GetSelection(1, edges, supports);
    const VEXIPHKFactory_var factory(GetPartContainer(nullptr)->GetContainer());
    for (const VEXISpecObject_var& edge : edges) {
      const VEXISpecObject_var curve = VEXIPHKExtractSolide_var::Take(factory->CreateExtract(edge, 3));
      curve->Update(nullptr);
      VEXIDescendants_var(GetPart())->Append(curve);
    }
  }
  bool readsEdges = true;
};

/// Selects another element at its end.
struct Selecting : Picking {
  void OkModification() override { VEXPathElement_var::Take(AddInCSO(result)); }
  VEXISpecObject_var result;
};

} // namespace

TEST_F(SelectionsAfterwards, ACommandTakesItsPicksAlong) {
  for (const bool isCancelled : {true, false}) {
    Start<Selecting>();
    static_cast<Selecting*>(command)->result = elements[3];
    Pick('a'), Pick('b', VEXControl);
    isCancelled ? hand.Cancel("Panel") : hand.OK("Panel");
    EXPECT_EQ(Letters(Selected()), isCancelled ? "" : "s");
  }
}

TEST_F(SelectionsAfterwards, APickIsLitAgainAfterACommandThatLeftSomethingElseSelected) {
  Start();
  Pick('a');
  Start<Selecting>();
  static_cast<Selecting*>(command)->result = elements[3]; // which the first one doesn't take
  hand.OK("Panel");
  EXPECT_EQ(Letters(Selected()), "a");
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 1);
}

TEST_F(SelectionsAfterwards, ACommandHearsWhenAnotherOneHasDeletedItsPick) {
  for (const bool isOtherPicked : {false, true}) {
    Start();
    Pick('a');
    hand.Start(new VEXCommand);
    {
      const VEXEventScope act;
      LifeCycleObject_var(elements[0])->remove();
      if (isOtherPicked)
        AddElementToCSO(elements[1]);
    }
    hand.Escape();
    EXPECT_EQ(Told(), isOtherPicked ? "1* 1b " : "1* ");
    hand.Cancel("Panel");
    elements[0] = hand.AddCurve({{0, 0, 0}, {5, 1, 0}, {10, 0, 0}});
  }
}

TEST_F(SelectionsAfterwards, NewElementsAreHighlightedAsSoonAsTheyAreSeen) {
  Start(Picking::WithApproximation);
  EXPECT_EQ(Pick('c'), "1n ");
  hand.Move({5, 5, 0});
  EXPECT_TRUE(IsAnythingHighlighted());
  Undo();
  EXPECT_FALSE(IsAnythingHighlighted());
  Redo();
  EXPECT_TRUE(IsAnythingHighlighted()) << "it was removed and came back";
}

TEST_F(SelectionsAfterwards, APickThatWasRemovedAndComesBackIsSelectedAgain) {
  Start();
  Pick('a');
  Pick('b', VEXControl);
  {
    const VEXEventScope act;
    LifeCycleObject_var(elements[0])->remove();
  }
  EXPECT_EQ(Letters(Selected()), "b");
  Told();
  EXPECT_EQ(Undo(), "1ab* ");
  EXPECT_EQ(Letters(Selected()), "ab");
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 2);
  EXPECT_EQ(Redo(), "1b* ");
}

TEST_F(SelectionsAfterwards, AFieldHearsOfItsPickThatComesBackWhileAnotherOneIsUsed) {
  Start();
  Pick('a');
  AskFor(2);
  {
    const VEXEventScope act;
    VEXDiaNoEngine::NewTransaction();
    LifeCycleObject_var(elements[0])->remove();
  }
  AskFor(1);
  Pick('b');
  EXPECT_EQ(InOrder({Undo(), Undo()}), "1* to2u ");
  EXPECT_EQ(Undo(), "1a* ");
  EXPECT_EQ(Pick('s'), "2s ") << "the other one is still used";
}

TEST_F(SelectionsAfterwards, AnEdgeIsLitAgainWhenItsSheetComesBack) {
  Start<PickingEdges>();
  hand.Click({5, -20, 0});
  {
    const VEXEventScope act;
    LifeCycleObject_var(elements[3])->remove();
  }
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 0);
  Undo();
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 1);
}

/// A command below has made it, and has not given it a place yet.
TEST_F(SelectionsAfterwards, APickedFeatureThatStandsInNoTreeStays) {
  const std::function<void()> ends[] = {[this] { hand.OK("Panel"); }, [this] { hand.Cancel("Panel"); },
                                        [this] { hand.Escape(); }};
  Start();
  VEXIDescendants_var(hand.Document()->GetPart())->Remove(elements[0]);
  for (const auto& end : ends) {
    Start();
    EXPECT_EQ(InOrder({Pick('a'), Pick('a', VEXControl), Pick('a')}), "1a 1 1a ");
    end();
    EXPECT_TRUE(elements[0]->GetContainer());
  }
}

TEST_F(SelectionsAfterwards, FeaturesMadeForPicksLeaveNoSteps) {
  const std::size_t before = CountFeatures();
  const VEXUndoRequest* last = VEXDiaNoEngine::GetNoEngine()->GetLastUndoRequest();
  const auto pickEdges = [this] {
    Start<PickingEdges>();
    hand.Click({5, -20, 0});
    EXPECT_EQ(Told(), "1n ");
    hand.Click({5, -10, 0}, VEXControl);
    EXPECT_EQ(Told(), "1nn ");
    hand.Move({5, 5, 0});
    EXPECT_TRUE(IsAnythingHighlighted());
  };
  pickEdges();
  Undo();
  hand.Cancel("Panel");
  EXPECT_EQ(VEXDiaNoEngine::GetNoEngine()->GetLastUndoRequest(), last);
  EXPECT_THROW(hand.Redo(), std::runtime_error);
  EXPECT_EQ(CountFeatures(), before);

  pickEdges();
  hand.OK("Panel");
  const std::size_t after = CountFeatures();
  EXPECT_EQ(CountElements(), 6);
  hand.Undo();
  EXPECT_EQ(VEXDiaNoEngine::GetNoEngine()->GetLastUndoRequest(), last);
  EXPECT_EQ(CountFeatures(), before);
  hand.Redo();
  EXPECT_EQ(CountFeatures(), after);
}

TEST_F(SelectionsAfterwards, APickOfWhichNoFeatureIsMadeChangesNothing) {
  Start<PickingEdges>();
  hand.Click({5, -20, 0});
  Told();
  static_cast<PickingEdges*>(command)->readsEdges = false;
  hand.Click({5, -10, 0});
  EXPECT_EQ(Told(), "");
  EXPECT_EQ(Selected().Size(), 1);
  EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), 1);
  EXPECT_EQ(Undo(), "1* ") << "it is no step";
}

TEST_F(SelectionsAfterwards, WhatIsSelectedIsntAddedAgain) {
  const VEXMathPoint first(5, -20, 0), second(5, -10, 0);
  Start<PickingEdges>();
  hand.Click(first);
  hand.Click(second, VEXControl);
  const Features before = Selected();
  hand.Click(first, VEXKeys(VEXControl | VEXShift));
  EXPECT_TRUE(std::ranges::equal(Selected(), before));
  Send<VEXKyDlgSelectorReplaceElemEventNotification>([](auto& replaced) { replaced.SetReplacedElementPosition(1); });
  hand.Click(second);
  EXPECT_TRUE(std::ranges::equal(Selected(), before));
}
