/*
 * Checks the tags beside the borders of a curve or surface, through which a person chooses the
 * continuity at each border. The tests click tags or take menu items, then compare the stored
 * values, the drawn texts and the notifications heard. Values run from 0 for free over 1, 2 and 3
 * for point, tangent and curvature to 4 for the third order. Borders 0 and 1 lie in U, 2 and 3 in
 * V, and a curve has the first two.
 */
#include <gmock/gmock.h>

#include "ShapesInView.h"
#include "VEXKyContinuityModification.h"
#include "VEXKyTopologyServices.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

class ContinuityModification : public ShapesInView {
protected:
  void Show(VEXGeometry* geometry, bool limited, bool g3) {
    tags.reset(new VEXKyContinuityModification(geometry, &ear, 1, 0, limited, 0, g3));
    // Reading the witness also empties it, so later checks hear nothing of the construction.
    ear.Heard();
  }
  std::vector<int> Values() const {
    std::vector<int> values(4);
    tags->GetContinuities(values[0], values[1], values[2], values[3]);
    return values;
  }
  VEXSpot Start() const { return Tag(0, 0); } // of a curve
  VEXSpot End() const { return Tag(100, 0); }
  Ended<VEXKyContinuityModification> tags;
};

} // namespace

TEST_F(ContinuityModification, EachSideOfASurfaceHasItsTag) {
  Show(Sheet(VEXKnotVector(5), VEXKnotVector(5)), true, false);
  const double sides[][2] = {{0, 50}, {100, 50}, {50, 0}, {50, 100}};
  const char* const items[] = {"Point continuity", "Tangent continuity", "Curvature continuity", "Point continuity"};
  for (int i = 0; i < 4; ++i) {
    Choose(Tag(sides[i][0], sides[i][1]), items[i]);
    EXPECT_EQ(tags->GetBorderSender(), i);
  }
  EXPECT_THAT(Values(), ElementsAre(1, 2, 3, 1));
  EXPECT_THAT(Texts(), UnorderedElementsAre("Point", "Tangent", "Curvature", "Point"));
  EXPECT_THAT(ear.Heard(), testing::Contains(testing::EndsWith(" VEXKyContinuityModifNotification")).Times(4));
  tags->SetVisibility(0, 1, 1);
  EXPECT_THAT(Texts(), UnorderedElementsAre("Curvature", "Point"));

  const VEXNurbsSurface* half = Sheet(VEXKnotVector(1), VEXKnotVector(1));
  // Limited to its first half in U, the sheet has its second border at x = 50 instead of 100, so
  // the tag nearest to (50, 50) must be that of border 1.
  const VEXSurLimits limits(half->CreateParam(0, 0), half->CreateParam(0.5, 1));
  tags->SetGeometry(half, 1);
  tags->SetSurfLim(&limits, 1);
  tags->SetVisibility(1, 1, 1);
  hand.Click(Tag(50, 50));
  EXPECT_EQ(tags->GetBorderSender(), 1);
}

TEST_F(ContinuityModification, BothEndsTogetherAskForNoMoreThanThereIs) {
  struct Case {
    int degree;
    bool g3;
    int atStart, mostAtEnd;
  };
  // A value uses up as many control points as its number, and these curves of one arc have degree
  // + 1 of them. Degree 3 has four, so 1 at the start leaves 3 and 2 leaves 2; degree 6 has seven,
  // so 3 leaves 4.
  for (const auto& [degree, g3, atStart, most] : {Case{3, false, 1, 3}, Case{3, false, 2, 2}, Case{1, false, 2, 0},
                                                  Case{5, false, 3, 3}, Case{6, true, 3, 4}, Case{5, true, 3, 3}}) {
    Show(Curve(VEXKnotVector(degree)), true, g3);
    tags->SetContinuities(atStart, 0, 0, 0, 1);
    hand.Click(End(), VEXShift); // from none round to the most
    EXPECT_EQ(Values()[1], most) << degree << ' ' << g3 << ' ' << atStart;
  }
  // The last curve still has 3 at both ends of its six points. A step up to 4 would need a
  // seventh, so the click goes round to the minimum, 2.
  tags->SetMinimumContinuities(2, 2, 2, 2);
  hand.Click(End());
  EXPECT_EQ(Values()[1], 2);
}

TEST_F(ContinuityModification, FewerTextsAreThoseOfTheHighestContinuities) {
  Show(Curve(VEXKnotVector(9)), false, true);
  const VEXUnicodeString items[] = {"tangency", "curvature", "third"}, words[] = {"T", "C", "3"};
  tags->SetMaximumContinuities(3, 3, 3, 3);
  // Three texts stand for the values 2, 3 and 4. The first list is drawn in the tags and the
  // second fills the menu, so "curvature" gives 3.
  tags->Set(words, items, 3, 1);
  Choose(Start(), "curvature");
  EXPECT_EQ(Values()[0], 3);
  hand.Click(Start());
  EXPECT_EQ(Values()[0], 2) << "the third order is beyond the limit";
  EXPECT_THAT(Texts(), ElementsAre("T", "T"));
  tags->Set(VEXKyBorderHighU, items, items, 3, 1);
  EXPECT_THAT(Texts(), UnorderedElementsAre("T", "tangency"));
}

TEST_F(ContinuityModification, TagsFollowTheKindOfGeometry) {
  Show(nullptr, true, false);
  EXPECT_TRUE(Texts().empty());
  tags->SetVisibility(0, 0, 1); // nothing to hide yet
  tags->SetGeometry(Curve(VEXKnotVector(3)), 1);
  EXPECT_THAT(Texts(), ElementsAre("Free", "Free"));
  tags->SetGeometry(Sheet(VEXKnotVector(3), VEXKnotVector(3)), 1);
  EXPECT_EQ(Texts().size(), 2u);
  Show(Sheet(VEXKnotVector(3), VEXKnotVector(3)), true, false);
  EXPECT_EQ(Texts().size(), 4u);

  VEXEdge* edge = nullptr;
  CreateEdgeFromCurve(hand.Factory(), Curve(VEXKnotVector(3)), edge);
  tags->SetGeometry(edge, 1);
  EXPECT_EQ(Texts().size(), 2u);
  hand.Click(End());
  EXPECT_EQ(tags->GetBorderSender(), 1);
}

TEST_F(ContinuityModification, TheSettingForContinuitiesShowsThem) {
  auto* settings = VEXKyGlobalUserSettings::GetKyVorlineGlobalUserSettings();
  settings->SetContinuityShowMode(0, 1);
  tags.reset(new VEXKyContinuityModification(&ear, "Named", 0));
  tags->SetGeometry(Curve(VEXKnotVector(3)), 1);
  tags->SetVisibility(1, 1, 1);
  EXPECT_TRUE(Texts().empty());
  // The component follows the setting by itself: no call to it stands between this change and the
  // two tags.
  settings->SetContinuityShowMode(1, 1);
  EXPECT_EQ(Texts().size(), 2u);
  tags->Disable(nullptr, nullptr);
  EXPECT_TRUE(Texts().empty());
}

TEST_F(ContinuityModification, ACurveHasTwoTagsWhateverWasBeforeIt) {
  Show(Sheet(VEXKnotVector(3), VEXKnotVector(3)), true, false);
  const VEXMathPlane plane(VEXMathO, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0));
  tags->SetGeometry(hand.Factory()->CreatePlane(plane), 1);
  tags->SetGeometry(Curve(VEXKnotVector(3)), 1);
  EXPECT_EQ(Texts().size(), 2u);
}
