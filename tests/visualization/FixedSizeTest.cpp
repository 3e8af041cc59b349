/*
 * Shows figures that keep their size on the screen, such as hidden areas, lines, circles and
 * detection marks, and measures them from changing camera positions. A primitive is wrapped in a
 * RepOf to be shown, and the primitive itself is returned so that a test can still change it.
 * Inside FromEverywhere, places are relative to the point handed to it, so (0, 0) is the figure's
 * own point.
 */
#include "Looks.h"

#include "VEXKy3DLineGP.h"
#include "VEXKyAutoDetectionGP.h"
#include "VEXKyCircleOnScreenGP.h"
#include "VEXKyHiddenAreaRep.h"
#include "VEXSymbolType.h"

namespace {

class FixedSizeTest : public Looks {
protected:
  template <class Primitive> Primitive* ShowPrimitive(Primitive* gp) {
    ShowInPart(new RepOf(gp));
    return gp;
  }
  const VEXMathPoint point{3, 4, 5};
};

VEXMathPoint2D operator*(const VEXMathPoint2D& p, double factor) { return {p.x * factor, p.y * factor}; }

TEST_F(FixedSizeTest, AHiddenAreaIsHitWithinItsRadiusAndNeverSeen) {
  auto* area = ShowInPart(new VEXKyHiddenAreaRep);
  EXPECT_FALSE(IsHit(0, 0));
  area->Modify(point, 5);
  EXPECT_STREQ(area->IsA(), "VEX3DRep");
  FromEverywhere(point, [&] {
    EXPECT_TRUE(viewer.GetDrawnItems().empty());
    // The diagonal sides are 0.99 long, so they are tried at 4.85 and 5.05 from the centre. This
    // tells a round area from a square one, which would be hit at (3.57, 3.57).
    for (const VEXMathPoint2D& side : Figure{{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {0.7, 0.7}, {-0.7, -0.7}}) {
      EXPECT_TRUE(IsHit(4.9 * side.x, 4.9 * side.y)) << side.x << " " << side.y;
      EXPECT_FALSE(IsHit(5.1 * side.x, 5.1 * side.y)) << side.x << " " << side.y;
    }
  });
}

TEST_F(FixedSizeTest, LinesAndBarsKeepTheirLengthsAndLieOnTheScreen) {
  const VEXMathDirection way(1, 0, 0), leaning(0, 3, 4);
  ShowPrimitive(new VEXKy3DLineGP(point, way, 10));
  ShowPrimitive(new VEXKy3DLineGP(point, way, 10, leaning, 6));
  FromEverywhere(point, [&] {
    const std::vector<Figure> lines = Drawn(VEXDrawnItem::Lines);
    ASSERT_EQ(lines.size(), 2u);
    // The bar is centred on the end of the line of 10, and 6 is its whole length, so it reaches 3
    // to each side.
    const VEXMathPoint2D end = Seen(way) * 10, half = Seen(leaning) * 3;
    ExpectNear(lines[0], {{0, 0}, end});
    ExpectNear(lines[1], {{end.x - half.x, end.y - half.y}, {end.x + half.x, end.y + half.y}});
  });
}

TEST_F(FixedSizeTest, ACircleIsRoundAndWritesItsTextBesideIt) {
  auto* circle = ShowPrimitive(new VEXKyCircleOnScreenGP({}, 5));
  circle->SetOrigin(point);
  circle->AssociateText("3", VEXMathDirection2D(1, 0));
  FromEverywhere(point, [&] {
    const std::vector<Figure> circles = Drawn(VEXDrawnItem::Polyline);
    ASSERT_EQ(circles.size(), 1u);
    // The last corner repeats the first, so 16 corners make 15 sides.
    ASSERT_EQ(circles[0].size(), 16u);
    for (const VEXMathPoint2D& corner : circles[0])
      EXPECT_NEAR(corner.DistanceTo({}), 5, 0.1 / 4);
    ExpectNear({circles[0].front()}, {circles[0].back()});
    EXPECT_TRUE(IsHit(5, 0));
    // The text stands 1 beyond the radius: 5 + 1 = 6.
    ExpectNear({Drawn(VEXDrawnItem::Writing).at(0).at(0)}, {{6, 0}});
  });
}

TEST_F(FixedSizeTest, ATextTurnsTheRightSideToItsCircle) {
  auto* circle = ShowPrimitive(new VEXKyCircleOnScreenGP({}, 5));
  // The text is 6 from the centre in the direction given: (3, 4) has length 5 and leads to (3.6,
  // 4.8). A direction along z has no place of its own on the screen, and the one above the circle
  // is taken.
  const struct {
    VEXMathDirection way;
    VEXMathPoint2D at;
    int sideways, upwards; // of the text, from there
  } cases[] = {
      {{1, 0, 0}, {6, 0}, 1, 0},        {{-1, 0, 0}, {-6, 0}, -1, 0},     {{0, 1, 0}, {0, 6}, 0, 1},
      {{0, -1, 0}, {0, -6}, 0, -1},     {{0, 0, 1}, {0, 6}, -1, -1},      {{3, 4, 0}, {3.6, 4.8}, 1, 1},
      {{-3, 4, 0}, {-3.6, 4.8}, -1, 1}, {{3, -4, 0}, {3.6, -4.8}, 1, -1},
  };
  const auto sign = [](double x) { return x > 0.01 ? 1 : x < -0.01 ? -1 : 0; };
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.at.x << " " << c.at.y);
    circle->AssociateText("text", c.way);
    viewer.Draw();
    const Figure text = Drawn(VEXDrawnItem::Writing).at(0); // where it is, then two corners of its box
    ExpectNear({text[0]}, {c.at});
    // The sum of the two corners less twice the anchor tells on which side of the anchor the
    // middle of the box lies; 0 means centred on it.
    EXPECT_EQ(sign(text[1].x + text[2].x - 2 * text[0].x), c.sideways);
    EXPECT_EQ(sign(text[1].y + text[2].y - 2 * text[0].y), c.upwards);
  }
}

TEST_F(FixedSizeTest, WhatIsDetectedShowsByItsKind) {
  using enum VEXKyAutoDetectAcquType;
  const auto see = [&](VEXKyAutoDetectAcquType type, auto... modification) {
    auto* gp = new VEXKyAutoDetectionGP(type);
    auto* rep = ShowInPart(new RepOf(gp));
    // Without arguments the mark stays as it was constructed; `if constexpr` keeps a Modify
    // without any from being compiled.
    if constexpr (sizeof...(modification) > 0)
      gp->Modify(modification...);
    viewer.Draw();
    std::string seen;
    for (const VEXDrawnItem& item : viewer.GetDrawnItems())
      seen += item.kind == VEXDrawnItem::Lines ? "line " : item.kind == VEXDrawnItem::Polyline ? "circle " : "marker ";
    const VEXEventScope scope;
    // Destroyed before the next call, so each string lists one mark alone.
    rep->Destroy();
    return seen;
  };
  const VEXMathPoint pointer, found(10, 0, 0);
  EXPECT_EQ(see(VEXKyAutoDetectPoint), "line marker ");
  EXPECT_EQ(see(VEXKyAutoDetectPoint, found, 1), "circle ");
  EXPECT_EQ(see(VEXKyAutoDetectPoint, found, 0), "marker ");
  EXPECT_EQ(see(VEXKyAutoDetectPoint, pointer, found, 2), "line circle marker ");
  EXPECT_EQ(see(VEXKyAutoDetectPoint, pointer, found, 4), "line circle marker ");
  EXPECT_EQ(see(VEXKyAutoDetectPoint, pointer, found, 1), "line marker ");
  EXPECT_EQ(see(VEXKyAutoDetectWire, pointer, found, 2), "line ");
  EXPECT_EQ(see(VEXKyAutoDetectWire, found, 0), "");
}

TEST_F(FixedSizeTest, TheDetectedPointHasACircleOfFiveMillimetresAndALineToThePointer) {
  const VEXMathPoint pointer(2, 4, 5);
  ShowPrimitive(new VEXKyAutoDetectionGP(VEXKyAutoDetectPoint))->Modify(pointer, point, 2);
  FromEverywhere(point, [&] {
    for (const VEXMathPoint2D& corner : FirstDrawn(VEXDrawnItem::Polyline))
      EXPECT_NEAR(corner.DistanceTo({}), 5, 0.1 / 4);
    ExpectNear({Drawn(VEXDrawnItem::Lines).at(0).at(0)}, {{0, 0}});
    // The order of drawing is line, circle, marker, so the symbol is on the third item.
    EXPECT_EQ(viewer.GetDrawnItems().at(2).symbol, VEXSymbolDetectedPoint);
  });
}

} // namespace
