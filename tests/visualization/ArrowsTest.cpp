/*
 * Checks the arrow between two points and the arc with its label, as seen from different views.
 * The expected corners are built from projected directions, so that they turn with the camera
 * while the sizes in the window stay the same. Picking is tested separately from drawing, since a
 * display may be seen and still not answer.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKy3DArcCircleRep.h"
#include "VEXKy3DArrowRep.h"

namespace {

class ArrowsTest : public Looks {
  VEXDriver hand; // the part that is edited
};

TEST_F(ArrowsTest, TheHeadOfAnArrowBetweenPointsKeepsItsSizeAndFacesTheEye) {
  ShowInPart(new VEXKy3DArrowRep({3, 4, 5}, {103, 4, 5}));
  FromEverywhere({103, 4, 5}, [&] {
    const VEXMathPoint2D way = Seen({1, 0, 0});
    // The tip is the origin; the other corners lie 4 back along the arrow and 2 to each side. With
    // way = (1, 0) they are (-4, -2) and (-4, 2).
    ExpectNear(
        Drawn(VEXDrawnItem::Faces).at(0),
        {{0, 0}, {-4 * way.x + 2 * way.y, -4 * way.y - 2 * way.x}, {-4 * way.x - 2 * way.y, -4 * way.y + 2 * way.x}});
    EXPECT_FALSE(IsHit(0, 0));
  });
}

TEST_F(ArrowsTest, AnArcKeepsItsRadiusAndItsLabelStandsOutsideItsMiddle) {
  const VEXMathPoint point(3, 4, 5);
  // The arc passes through 0 degrees: 350 is the same as -10, so it spans 50 degrees and its
  // middle is at 15. Taking the start as greater than the end would give the wrong label and the
  // wrong side.
  constexpr float start = 350 * VEXDegreeToRadian, end = 40 * VEXDegreeToRadian;
  ShowInPart(new VEXKy3DArcCircleRep(point, {0, 0, 1}, 10, {1, 0, 0}, start, end, nullptr, 2));
  FromEverywhere(point, [&] {
    const auto place = [&](double degrees, double distance) {
      const double angle = degrees * VEXDegreeToRadian;
      const VEXMathPoint2D seen = Seen({std::cos(angle), std::sin(angle), 0});
      return VEXMathPoint2D(seen.x * distance, seen.y * distance);
    };
    const Figure arc = Drawn(VEXDrawnItem::Polyline).at(0);
    ExpectNear({arc.front(), arc.back()}, {place(-10, 10), place(40, 10)});
    for (const VEXMathPoint2D& corner : arc)
      EXPECT_NEAR(corner.DistanceTo({}), 10, 0.1 / 4);
    ExpectNear({Drawn(VEXDrawnItem::Writing).at(0)[0]}, {place(15, 12)});
  });
  EXPECT_EQ(viewer.GetDrawnItems().back().text, "50.00 °");
}

TEST_F(ArrowsTest, ALongLabelOfAnArcIsHitUpToItsEnd) {
  const VEXUnicodeString text("far beyond the arc, its label still belongs to it");
  ShowInPart(new VEXKy3DArcCircleRep({}, {0, 0, 1}, 10, {1, 0, 0}, -0.5, 0.5, &text, 2));
  EXPECT_TRUE(IsHit(13, 0) && IsHit(90, 0));
  EXPECT_FALSE(IsHit(90, 5));
}

} // namespace
