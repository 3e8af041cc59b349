/*
 * Gives a highlight its data directly, without an agent, and measures what is drawn. Show makes
 * the highlight for one type of acquisition; a test then sets its data, displays it and calls
 * Look, which reads the drawn items back as pixels. Scale 1 and a view centred on the origin make
 * a pixel equal a millimetre, so the results compare directly with model coordinates.
 */
#include <gtest/gtest.h>

#include "Cells.h"
#include "VEXDriver.h"
#include "VEXKyAutoDetectHighlight.h"
#include "VEXKyCurveBasedServices.h"

namespace {

struct AutoDetectHighlightTest : testing::Test {
  AutoDetectHighlightTest() {
    hand.Scale(1);
    hand.Centre({0, 0, 0});
  }
  void Show(VEXKyAutoDetectAcquType type) {
    mark = VEXKyAutoDetectHighlight_var::Take(new VEXKyAutoDetectHighlight(type, hand.Editor()));
  }
  /// Where its markers are seen, and how long its lines: in pixels from the middle of the view.
  struct Seen {
    std::vector<VEXMathPoint> markers;
    double longest = 0;
  };
  Seen Look() const {
    Seen seen;
    for (const VEXDrawnItem& item : hand.View()->GetCore()->GetDrawnItems()) {
      if (item.attributes.GetColor() != 240 || item.pixels.empty())
        continue;
      const VEXMathPoint first = item.pixels.front(), last = item.pixels.back();
      // Pixel rows grow downwards, so y is turned round: pixel (430, 260) becomes (30, 40).
      if (item.kind == VEXDrawnItem::Markers)
        seen.markers.emplace_back(first.x - 400, 300 - first.y, 0);
      else
        seen.longest = std::max(seen.longest, std::hypot(first.x - last.x, first.y - last.y));
    }
    return seen;
  }

  VEXDriver hand;
  VEXKyAutoDetectHighlight_var mark;
};

} // namespace

TEST_F(AutoDetectHighlightTest, AMarkStandsWhereTheFeatureIsSeen) {
  const VEXMathTransformation shown =
      VEXMathTransformation(VEXMathVector(10, 20, 0)) * VEXMathTransformation(VEXMathLine(VEXMathO, VEXMathK), 90);
  hand.Place(shown);
  Show(VEXKyAutoDetectPoint);
  const VEXMathTransformation toPart(VEXMathVector(100, 0, 0));
  // The found point (30, 40, 0) goes through toPart to (130, 40, 0); shown turns that by 90
  // degrees and shifts it to (-30, 150, 0). The line from the mouse to the point is 50 long, as 30
  // and 40 are the sides of a right angle.
  mark->SetSnapOnBorderHighlightData({0, 0, 0}, {30, 40, 0}, toPart);
  // Setting the data draws nothing yet; DisplayHighlights does.
  EXPECT_TRUE(Look().markers.empty());
  mark->DisplayHighlights();
  const Seen seen = Look();
  ASSERT_EQ(seen.markers.size(), 1u);
  EXPECT_LT(seen.markers[0].DistanceTo(shown * VEXMathPoint(130, 40, 0)), 0.1);
  EXPECT_NEAR(seen.longest, 50, 0.1);
  // Drops the data as well as the drawing, so displaying again must show nothing.
  mark->CleanUpDependencies();
  mark->DisplayHighlights();
  EXPECT_TRUE(Look().markers.empty() && hand.Editor()->GetISO()->GetElements().empty());
}

TEST_F(AutoDetectHighlightTest, AnEdgeIsFollowedWhenItIsAnotherOneOrChanges) {
  VEXBody* body = FindBodyInSpec(hand.AddCurve({{-40, 0, 0}, {40, 0, 0}}));
  VEXBody* other = FindBodyInSpec(hand.AddCurve({{-40, 90, 0}, {30, 90, 0}}));
  Show(VEXKyAutoDetectWire);
  const auto show = [this](VEXBody* of) {
    mark->SetWireHighlightData({0, 5, 0}, {0, 0, 0}, All<VEXEdge>(of)[0], {});
    mark->DisplayHighlights();
    return Look().longest;
  };
  EXPECT_NEAR(show(body), 80, 0.1);
  EXPECT_NEAR(show(other), 70, 0.1);
  // Moves the end of the same edge from x = 30 to x = 60, so its length goes from 70 to 100. A
  // highlight that compared edges by identity alone would still show 70.
  static_cast<VEXNurbsCurve*>(All<VEXEdge>(other)[0]->GetCurve()->GetReferenceCurve())
      ->SetOneControlPoint(2, {60, 90, 0});
  EXPECT_NEAR(show(other), 100, 0.1);
}
