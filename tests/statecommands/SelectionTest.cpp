#include "LifeCycleObject.h"
#include "VEXDriver.h"
#include "VEXEventScope.h"
#include "VEXIKyFeaturesFactory.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyDocumentServices.h"
#include "VEXKyModelServices.h"
#include "VEXKySelManager.h"
#include "VEXPartContainer.h"

namespace {

using Features = VEXListValVEXISpecObject_var;

/// Curves named by letters; the support of each is the sheet.
struct SelectionTest : testing::Test {
  SelectionTest() {
    for (int i = 0; i < 4; ++i)
      curves[i] = hand.AddCurve({{0, 9.0 * i, 0}, {10, 9.0 * i, 0}});
  }
  Features List(const char* letters) const {
    Features list;
    for (; *letters; ++letters)
      list.Append(*letters == '-' ? VEXISpecObject_var() : curves[*letters - 'a']);
    return list;
  }
  std::string Letters(const Features& list) const {
    std::string letters;
    for (const VEXISpecObject_var& one : list)
      letters += one ? static_cast<char>('a' + (std::ranges::find(curves, one) - curves)) : '-';
    return letters;
  }
  std::string Selected() const { // "features supports"
    Features features, supports;
    selection.GetSelection(features);
    selection.GetSupports(supports);
    return Letters(features) + ' ' + Letters(supports);
  }
  std::string Shown() const {
    Features features;
    for (const VEXPathElement_var& path : hand.Editor()->GetCSO()->GetElements()) {
      EXPECT_TRUE(hand.Editor()->GetHSO()->IsMember(path));
      features.Append(GetFeature(path));
    }
    EXPECT_EQ(hand.Editor()->GetHSO()->GetSize(), features.Size());
    return Letters(features);
  }
  void Replace(const char* features, const char* supports = "") {
    selection.AddOrRemoveElements(List(features), List(supports), 0, 0, 1, 0, 0);
  }

  VEXDriver hand;
  VEXISpecObject_var curves[4];
  VEXKySelManager selection;
};

} // namespace

TEST_F(SelectionTest, EachWayOfPickingChangesItAsAsked) {
  const struct {
    const char *before, *picked, *supports;
    unsigned char addMode, addOnly, replace;
    unsigned position;
    const char* after;
  } cases[] = {
      {"ab", "c", "d", 0, 0, 0, 0, "c d"},     // in place of all
      {"ab", "c", "d", 1, 0, 0, 0, "abc --d"}, // added
      {"ab", "a", "d", 1, 0, 0, 0, "b -"},     // taken out
      {"ab", "ca", "", 1, 0, 0, 0, "abc ---"}, // after a new one nothing is taken out
      {"ab", "ac", "dd", 1, 1, 0, 0, "abc --d"}, {"abc", "d", "a", 1, 0, 1, 2, "adc -a-"},
      {"ab", "cd", "", 1, 0, 1, 1, "cdb ---"},   {"abc", "a", "d", 1, 0, 1, 2, "abc ---"}, // selected already
      {"ab", "c", "d", 1, 0, 1, 0, "ab --"},     {"ab", "c", "d", 1, 0, 1, 3, "abc --d"},
      {"ab", "c", "d", 1, 0, 1, 4, "ab --"},     {"ab", "c", "d", 1, 0, 2, 1, "b -"}, // only taken out
  };
  for (const auto& [before, picked, supports, addMode, addOnly, replace, position, after] : cases) {
    Replace(before);
    selection.AddOrRemoveElements(List(picked), List(supports), addMode, addOnly, 1, replace, position);
    EXPECT_EQ(Selected(), after) << before << " and " << picked;
    EXPECT_EQ(Shown(), std::string(after).substr(0, std::string(after).find(' ')));
  }
  for (const VEXISpecObject_var& curve : curves)
    EXPECT_TRUE(FindBodyInSpec(curve)) << "what stands in the tree outlives its selection";
}

TEST_F(SelectionTest, SavedStepsGoBackAndForth) {
  selection.Undo();
  EXPECT_EQ(Selected(), " ");
  Replace("a", "d");
  Replace("bc");
  selection.Empty(0);
  EXPECT_EQ(Shown(), "");
  selection.Undo(); // to before the last step that was saved
  EXPECT_EQ(Selected(), "a d");
  selection.Redo();
  EXPECT_EQ(Selected(), "bc --");
  EXPECT_EQ(Shown(), "bc");
  selection.Empty(1);
  selection.Undo();
  EXPECT_EQ(Selected(), "bc --");
}

TEST_F(SelectionTest, AnElementRemovedMeanwhileIsNeitherShownNorGiven) {
  Replace("abc", "bda");
  LifeCycleObject_var(curves[1])->remove();
  EXPECT_EQ(Shown(), "ac");
  EXPECT_EQ(Selected(), "ac -a");
  selection.AddOrRemoveElements(List("d"), {}, 1, 0, 1, 1, 2); // in place of the second
  EXPECT_EQ(Shown(), "ad");
  EXPECT_EQ(Selected(), "ad --");
}

TEST_F(SelectionTest, WhatWasMadeOnlyToBeSelectedEndsWhenItIsTakenOut) {
  const auto factory = VEXIKyFeaturesFactory_var::Take(GetKyFeaturesFactory(nullptr));
  VEXListPtrVEXCell edges;
  FindBodyInSpec(curves[0])->GetAllCells(edges, 1);
  Features first, again;
  first.Append(factory->CreateBRepFeature(edges[1], curves[0]));
  again.Append(factory->CreateBRepFeature(edges[1], curves[0]));
  const auto isThere = [this](const VEXISpecObject_var& feature) {
    const auto& all = hand.Document()->GetPartContainer()->GetFeatures();
    return std::ranges::find(all, feature->GetImpl(), [](const auto& one) -> VEXBaseUnknown* { return one; }) !=
           all.end();
  };
  ASSERT_TRUE(isThere(first[1]) && isThere(again[1]));
  selection.AddOrRemoveElements(first, {}, 1, 0, 1, 0, 0);
  selection.AddOrRemoveElements(again, {}, 1, 0, 1, 0, 0);
  EXPECT_EQ(Selected(), " ");
  EXPECT_FALSE(isThere(first[1]) || isThere(again[1]));
}

TEST_F(SelectionTest, ARecordOfAnotherKindHoldsNothing) {
  struct Other : VEXKySelectionBU {
    VEXString ClassName() const override { return "Other"; }
  } other;
  other.SetSelection(List("a"), List("b"));
  VEXKySelectionBU record = other;
  record.Copy(&other);
  Features features, supports = List("c");
  record.GetSelection(features, supports);
  EXPECT_EQ(Letters(features) + Letters(supports), "");
}
