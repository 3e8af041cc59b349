/*
 * These tests draw rectangles, shaded planes and the guide of a snapped direction, and compare the
 * corners with ones computed from the camera. Rectangle turns half sizes into places on the screen
 * with the axes of the part as Seen, so a single expectation serves all looks of FromEverywhere.
 * That helper leaves its last look in the camera and in the part, which later steps must allow
 * for.
 */
#include "Looks.h"

#include "VEXKy3DFixedPlanGP.h"
#include "VEXKy3DShadedPlaneRep.h"
#include "VEXKySnapDirRep.h"

namespace {

class PlanesTest : public Looks {
protected:
  /// Corners of a rectangle along the X and Y axes of the part, from its middle.
  Figure Rectangle(double x, double y) {
    const VEXMathPoint2D u = Seen(VEXMathI), v = Seen(VEXMathJ);
    Figure corners;
    // The first corner comes again at the end, as an outline is a closed polyline.
    for (const VEXMathPoint2D& side : Figure{{x, y}, {-x, y}, {-x, -y}, {x, -y}, {x, y}})
      corners.emplace_back(u.x * side.x + v.x * side.y, u.y * side.x + v.y * side.y);
    return corners;
  }
  const VEXMathPoint point{3, 4, 5};
};

TEST_F(PlanesTest, ARectangleHasSizesOnTheScreenOrInTheModel) {
  auto* rep = ShowInPart(new RepOf(new VEXKy3DFixedPlanGP({3, 4, 5}, {1, 0, 0}, {0, 1, 0}, 10, 6, 0, 1)));
  FromEverywhere(point, [&] {
    ExpectNear(FirstDrawn(VEXDrawnItem::Polyline), Rectangle(10, 6));
    EXPECT_EQ(viewer.GetDrawnItems().size(), 1u); // not filled
  });
  // The items are counted below, so the first rectangle has to go.
  rep->Destroy();
  // The last look was stretched, in perspective and at zoom 90. Show leaves the new rectangle out
  // of the part, which is still moved.
  Camera() = VEX3DViewpoint();
  Camera().SetZoom(2);
  Show(new RepOf(new VEXKy3DFixedPlanGP({}, {1, 0, 0}, {0, 1, 0}, 10, 6, 1, 0)));
  viewer.Draw();
  // At zoom 2 a unit is 8 pixels, so 9 units from the middle is within the 10 of the model. With a
  // size fixed on the screen the edge would be at 40 pixels.
  EXPECT_TRUE(viewer.GetDrawnItems().size() == 2 && !viewer.Pick(400 + 8 * 9, 300).empty());
}

TEST_F(PlanesTest, AShadedPlaneStaysSquareAndHasAnOutlineOfItsOwnColour) {
  auto* rep = ShowInPart(new VEXKy3DShadedPlaneRep({point, VEXMathI, VEXMathJ}, 20, 1, 1, 0));
  rep->SetColor(240);
  FromEverywhere(point, [&] {
    const Figure square = Rectangle(10, 10);
    ExpectNear(FirstDrawn(VEXDrawnItem::Polyline), square);
    // Faces have four corners, without the repeated one.
    ExpectNear(FirstDrawn(VEXDrawnItem::Faces), Figure(square.begin(), square.end() - 1));
    EXPECT_TRUE(IsHit(9, 9));
  });
  EXPECT_EQ(viewer.GetDrawnItems().at(0).attributes.GetColor(), 240u);
  EXPECT_EQ(viewer.GetDrawnItems().at(1).attributes.GetColor(), 248u);
}

TEST_F(PlanesTest, ASnappedDirectionShowsItsWayItsBarsAndItsLabel) {
  auto* guide = ShowInPart(new VEXKySnapDirRep);
  const VEXMathPoint reference(0, 0, 0), snapped(30, 20, 0);
  guide->Modify({reference, VEXMathI}, {snapped, VEXMathJ}, "parallel");
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty()); // born hidden
  guide->SetShowMode(0, 0);
  viewer.Draw();
  // From the reference across to the height of the snapped line, then to it; there two bars along it.
  ExpectNear(FirstDrawn(VEXDrawnItem::Polyline), {{0, 0}, {0, 20}, {30 - 1.75, 20}});
  // The bars stand 1.75 mm before and behind the snapped point and reach 3.5 mm to both sides, so
  // the way ends at the first bar.
  ExpectNear(FirstDrawn(VEXDrawnItem::Lines), {{28.25, 23.5}, {28.25, 16.5}, {31.75, 16.5}, {31.75, 23.5}});
  ExpectNear({FirstDrawn(VEXDrawnItem::Writing)[0]}, {{30 + 2.625, 20 - 5.25}});
  EXPECT_EQ(viewer.GetDrawnItems().at(0).attributes.GetLineType(), 2u);
  EXPECT_FALSE(IsHit(30, 20));
}

} // namespace
