/*
 * Draws arrows and handles whose sizes are lengths on the screen, and compares their corners with
 * places worked out from the direction as the camera sees it. The last number given to Modify
 * picks the shape: 0 is an arrow, 2 to 5 are handles. The variable that asks for dumps is set
 * while globals are initialised, before a test can make the first arrow.
 */
#include <cstdlib>

#include "Looks.h"

#include "VEXKyFixedArrowRep.h"
#include "VEXSurfacicDumpController.h"
#include "VEXSymbolType.h"

namespace {

// Whether arrows are written down is asked once, at the first arrow.
const int isDumpRequested = setenv("VEXDumps", "VEXKyDumpFixedArrowRep", 1);

class FixedArrowTest : public Looks {
protected:
  const VEXMathPoint point{3, 4, 5};
  const VEXMathPointf at{3, 4, 5};
};

TEST_F(FixedArrowTest, AnArrowKeepsItsSizesAndPointsWhereTheModelIsSeenToPoint) {
  ShowInPart(new VEXKyFixedArrowRep(at, {3, 4, 0}, 20, 5, 10, 1, 1));
  FromEverywhere(point, [&] {
    VEXMathVector2D way(VEXMathPoint2D(), Seen({3, 4, 0}));
    // The stretch is divided out of the horizontal part before the length is made 1; `aside` is
    // the result turned by a quarter.
    way = VEXMathVector2D(way.x / Camera().GetStretchRatio(), way.y).Normalize();
    const VEXMathVector2D aside(-way.y, way.x);
    const auto place = [&](double along, double across) { return VEXMathPoint2D() + way * along + aside * across; };
    // The head takes the last 5 of the 20: it starts at 15, reaches 1 to each side and has its tip
    // at 20. The shaft begins at 5.
    ExpectNear(Drawn(VEXDrawnItem::Polyline).at(0),
               {place(5, 0), place(15, 0), place(15, 1), place(20, 0), place(15, -1), place(15, 0)});
    EXPECT_TRUE(IsHit(place(6, 9.5).x, place(6, 9.5).y)); // the wide area around it
    EXPECT_FALSE(IsHit(place(10, 10.5).x, place(10, 10.5).y));
  });
}

TEST_F(FixedArrowTest, WhatWasSetOnceOutlivesTheNextArrow) {
  auto* arrow = ShowInPart(new VEXKyFixedArrowRep);
  // Both are set before the arrow has any sizes and still hold after Modify. Reversed, a place s
  // along the arrow moves to 20 - s: the tip from 20 to 0, the start of the shaft from 5 to 15.
  arrow->ReverseDirection(1);
  arrow->SetExtendedArea(0);
  arrow->Modify({}, {1, 0, 0}, 20, 5, 10, 1, 1, 0);
  ExpectNear(DrawnNow(VEXDrawnItem::Polyline).at(0), {{15, 0}, {5, 0}, {5, 1}, {0, 0}, {5, -1}, {5, 0}});
  EXPECT_FALSE(IsHit(20, 5));
}

TEST_F(FixedArrowTest, AHandleIsAStemThatEndsAtACircleAroundASymbol) {
  const struct {
    int type;
    VEXSymbolType symbol;
    unsigned thickness;
  } cases[] = {{2, VEXSymbolCross, 1}, {3, VEXSymbolPoint, 1}, {4, VEXSymbolCross, 2}, {5, VEXSymbolPoint, 2}};
  auto* arrow = ShowInPart(new VEXKyFixedArrowRep);
  for (const auto& c : cases) {
    arrow->Modify(at, {0, 1, 0}, 20, 4, 10, 1, 1, c.type);
    FromEverywhere(point, [&] {
      const VEXMathPoint2D way = Seen({0, 1, 0}), centre(5 * way.x, 5 * way.y);
      // The centre is 5 away although the length passed is 20. The circle has a radius of 1.7 and
      // the stem stops at its edge: 5 - 1.7 = 3.3.
      ExpectNear(Drawn(VEXDrawnItem::Lines).at(0), {{0, 0}, {3.3 * way.x, 3.3 * way.y}});
      ExpectNear(Drawn(VEXDrawnItem::Markers).at(0), {centre});
      for (const VEXMathPoint2D& corner : FirstDrawn(VEXDrawnItem::Polyline))
        EXPECT_NEAR(corner.DistanceTo(centre), 1.7, 0.1 / 4);
    });
    EXPECT_EQ(viewer.GetDrawnItems().back().symbol, c.symbol);
    EXPECT_EQ(viewer.GetDrawnItems().back().attributes.GetThickness(), c.thickness);
  }
}

TEST_F(FixedArrowTest, AHandleThatPointsAtTheEyeIsSeenFromAbove) {
  const struct {
    VEXMathDirectionf way;
    double x; // of its end
  } cases[] = {{{0, 0, 1}, 0}, {{3, 0, 4}, 3}, {{3, 0, -4}, 3}, {{1e-7f, 0, 1}, 0}};
  // Only the x part is seen here: (3, 0, 4) has length 5, so a handle of 5 ends at 3. A direction
  // that is almost z ends at 0.
  auto* arrow = ShowInPart(new VEXKyFixedArrowRep);
  for (const auto& c : cases) {
    arrow->Modify({}, c.way, 4, 4, 0, 1, 1, 3);
    ExpectNear(DrawnNow(VEXDrawnItem::Markers).at(0), {{c.x, 0}});
  }
}

TEST_F(FixedArrowTest, ItsTextLiesBesideItsHead) {
  auto* arrow = new VEXKyFixedArrowGP({}, {1, 0, 0}, 20, 5, 10, 1, 0, 1);
  ShowInPart(new RepOf(arrow));
  arrow->AssociateText("4", 0);
  const Figure text = DrawnNow(VEXDrawnItem::Writing).at(0);
  // The head starts at 20 - 5 = 15; the text stands 3 aside, clear of the head's 1.
  ExpectNear({text[0]}, {{15, 3}});
  EXPECT_NEAR(text[1].x, 15, 0.1); // to the right of there
  ExpectNear(Drawn(VEXDrawnItem::Faces).at(0), {{15, 1}, {20, 0}, {15, -1}});
  EXPECT_EQ(viewer.GetDrawnItems()[1].background, 0);
  EXPECT_TRUE(viewer.GetDrawnItems()[2].normals.empty()); // the head is not lit
}

TEST_F(FixedArrowTest, AnArrowOfAKnownTypeIsWrittenDownForWhoAsks) {
  // The last dump is shared by the whole program, so it is compared with what was there, not with
  // an empty one.
  const VEXString before = VEXSurfacicDumpController::GetLast();
  ShowInPart(new VEXKyFixedArrowRep({1, 2, 3}, {0, 1, 0}, 20, 5, 10, 1, 1))->Modify(at, {0, 0, 1}, 8, 3, 5, 1, 1, -1);
  EXPECT_EQ(VEXSurfacicDumpController::GetLast(), before);
  ShowInPart(new VEXKyFixedArrowRep)->Modify({1, 2, 3}, {0, 1, 0}, 20, 5, 10, 1, 1, 0);
  EXPECT_EQ(VEXSurfacicDumpController::GetLast(), "___ArrowGP___Ranlow_Rep\n"
                                                  "  ArrowGP_Param_Dumper = VEXKyDumpFixedArrowRep\n"
                                                  "  Begin\n    X = 1\n    Y = 2\n    Z = 3\n"
                                                  "  Direction\n    X = 0\n    Y = 1\n    Z = 0\n"
                                                  "  Dimensions\n"
                                                  "    length_in_mm = 20\n    length_arrow = 5\n    length_base = 10\n"
                                                  "  Arrow_type\n    type = 0\n");
}

} // namespace
