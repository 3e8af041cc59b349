/*
 * These tests cover points, lines, chains of points and sets of many lines: what is drawn, where a
 * pick finds them and when a change takes effect. Reps are put into the part of Looks and changed
 * with Modify, and several switches wait for that call. Line draws and turns pixels back into
 * model coordinates for the plain camera, dropping the depth; the other tests compare figures in
 * millimetres.
 */
#include "Looks.h"

#include "VEXGeoFactory.h"
#include "VEXKy3DExtendedLineRep.h"
#include "VEXKy3DGridRep.h"
#include "VEXKy3DLineRep.h"
#include "VEXKy3DPointRep.h"
#include "VEXKy3DPolylineRep.h"
#include "VEXKySetOf3DLinesGP.h"
#include "VEXPalette.h"

namespace {

class PointsAndLinesTest : public Looks {
protected:
  /// The points of the only figure, in the model.
  std::vector<VEXMathPoint> Line() {
    viewer.Draw();
    std::vector<VEXMathPoint> points;
    // Any other number of items gives an empty list, so a test of the size fails before a point is
    // read.
    if (viewer.GetDrawnItems().size() == 1)
      for (const VEXMathPoint& pixel : viewer.GetDrawnItems()[0].pixels)
        points.emplace_back((pixel.x - 400) / 4, (300 - pixel.y) / 4, 0);
    return points;
  }
};

TEST_F(PointsAndLinesTest, APointIsHitAroundItsSymbolWhateverTheZoom) {
  ShowInPart(new VEXKy3DPointRep({3, 4, 5}, VEXSymbolPoint, 20));
  FromEverywhere({3, 4, 5}, [&] {
    ASSERT_EQ(viewer.GetDrawnItems().size(), 1u);
    ExpectNear(Drawn(VEXDrawnItem::Markers).at(0), {{0, 0}});
    EXPECT_TRUE(IsHit(0, 19.5));
    EXPECT_FALSE(IsHit(0, 20.5));
  });
}

TEST_F(PointsAndLinesTest, TheHiddenAreaOfAPointGoesAtOnceAndComesBackWithTheNextChange) {
  auto* point = ShowInPart(new VEXKy3DPointRep);
  point->WorkWithHidenArea(1);
  EXPECT_FALSE(IsHit(0, 0)); // nowhere yet
  point->Modify({}, VEXSymbolPoint, 5);
  EXPECT_TRUE(IsHit(3, 0));
  point->WorkWithHidenArea(0);
  // Without the area the point itself can still be hit, but nothing 3 mm away.
  EXPECT_TRUE(IsHit(0, 0) && !IsHit(3, 0));
  point->Modify({}, VEXSymbolPoint, 5);
  // Switching on does nothing by itself, and a new symbol is not enough either: only the next
  // Modify brings the area back.
  point->WorkWithHidenArea(1);
  point->SetSymbolType(VEXSymbolCross);
  viewer.Draw();
  EXPECT_EQ(viewer.GetDrawnItems().at(0).symbol, VEXSymbolCross);
  EXPECT_FALSE(IsHit(3, 0));
  point->Modify({}, VEXSymbolPoint, 5);
  EXPECT_TRUE(IsHit(3, 0));
}

TEST_F(PointsAndLinesTest, TheSecondPointStartsWhereTheFirstIsShownAndStays) {
  auto* point = ShowInPart(new VEXKy3DPointRep);
  auto* line = ShowInPart(new VEXKy3DExtendedLineRep({2, 0, 0}, {4, 0, 0}, 5));
  // The first round sets the position and the second must not move it, so 3 is expected in both.
  for (const double x : {3, 9}) {
    point->Modify({x, 0, 0}, VEXSymbolPoint, 5);
    line->Modify({x, 0, 0}, {x, 8, 0}, 5);
    EXPECT_EQ(point->GetAbsolutePosition(), VEXMathPoint(3, 0, 0));
    EXPECT_EQ(line->GetAbsoluteCenter(), VEXMathPoint(3, 0, 0));
  }
  VEXMathGridOfPoints net(1, 1);
  auto* grid = ShowInPart(new VEXKy3DGridRep(net, 5));
  grid->SetSymbolType(VEXSymbolPoint);
  for (const double x : {3, 9}) { // a net tells its points where they are
    net(0, 0) = {x, 0, 0};
    grid->Modify(net);
    EXPECT_EQ(dynamic_cast<VEXKy3DPointRep*>(grid->GetChild(0))->GetAbsolutePosition(), net(0, 0));
  }
}

TEST_F(PointsAndLinesTest, ALineRepFollowsItsLastChange) {
  // The second direction and length give a bar of 6 across the end of the line, from -3 to 3.
  auto* line = ShowInPart(new VEXKy3DLineRep({}, {1, 0, 0}, 10, {0, 1, 0}, 6));
  ExpectNear(DrawnNow(VEXDrawnItem::Lines).at(0), {{10, -3}, {10, 3}});
  // Without them the line itself is drawn, from the point along the new direction.
  line->Modify({}, {0, 1, 0}, 10);
  ExpectNear(DrawnNow(VEXDrawnItem::Lines).at(0), {{0, 0}, {0, 10}});
}

TEST_F(PointsAndLinesTest, ALineBetweenPointsIsHitFromEndToEndOrOnlyInItsMiddle) {
  auto* line = ShowInPart(new VEXKy3DExtendedLineRep({-80, 0, 0}, {80, 0, 0}, 5));
  // The area lies around the middle only, so the ends at 79 of 80 can be hit just when the line
  // itself is pickable.
  const struct {
    int area, line;
    bool besideTheMiddle, atTheEnd;
  } cases[] = {{1, 1, true, true}, {1, 0, true, false}, {0, 1, false, true}, {0, 0, false, false}};
  for (const auto& c : cases) {
    line->WorkWithHidenArea(c.area);
    line->WorkWithPickableLine(c.line);
    line->Modify({-80, 0, 0}, {80, 0, 0}, 5);
    viewer.Draw();
    EXPECT_EQ(viewer.GetDrawnItems().size(), 1u);
    EXPECT_EQ(IsHit(0, 3), c.besideTheMiddle) << c.area << c.line;
    EXPECT_EQ(IsHit(-79, 0) && IsHit(79, 0), c.atTheEnd) << c.area << c.line;
  }
  VEXMathDirection way;
  line->GetDirection(way);
  EXPECT_EQ(way, VEXMathI);
  // Equal points give no direction, so the last one stays.
  line->Modify({1, 2, 3}, {1, 2, 3}, 5);
  line->GetDirection(way);
  EXPECT_EQ(way, VEXMathI);
}

TEST_F(PointsAndLinesTest, AChainCanBeHitAtItsFarEndThoughItsPointsAreElsewhere) {
  // Five of the six points are crowded at the left. Bounds taken around their average could miss
  // the far end of the long last piece.
  const VEXMathPoint uneven[] = {{-80, 0, 0}, {-79, 0, 0}, {-78, 0, 0}, {-77, 0, 0}, {-76, 0, 0}, {80, 0, 0}};
  auto* chain = ShowInPart(new VEXKy3DPolylineRep(uneven, 6, 1));
  EXPECT_TRUE(IsHit(79, 0) && IsHit(-79, 0));
  viewer.Draw();
  EXPECT_TRUE(viewer.GetDrawnItems().empty()); // for picks only
  // One point makes no piece, so there is nothing left to hit.
  chain->Modify(uneven, 1);
  EXPECT_FALSE(IsHit(-79, 0));
}

TEST_F(PointsAndLinesTest, AChainFollowsCurvesAndWaysOverSurfaces) {
  VEXGeoFactory factory;
  VEXSurface* plane = factory.CreatePlane(VEXMathPlane({0, 0, 7}, VEXMathI, VEXMathJ));
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane({}, VEXMathI, VEXMathJ), 10);
  auto* chain = ShowInPart(new VEXKy3DPolylineRep(circle, 5, 0));
  ASSERT_EQ(Line().size(), 5u);
  // Five points on a whole circle are a quarter turn apart, the last one on the first.
  EXPECT_LT(Line()[1].DistanceTo({0, 10, 0}), 0.01);

  // The points are off the plane and are brought onto it. Line drops the depth, so only x and y
  // are compared.
  const VEXMathPoint through[] = {{0, 0, 0}, {18, 0, 30}, {18, 9, -5}};
  const VEXMathAxis shifted({10, 0, 0}, VEXMathI, VEXMathJ, VEXMathK);
  // Each of the two pieces has 10 points, so the middle one comes twice, as 9 and 10. Seen from
  // the shifted axes the first piece starts at -10 and goes on by 18 / 9 = 2, to -8.
  chain->Modify(plane, through, 3, &shifted, 10);
  std::vector<VEXMathPoint> line = Line();
  ASSERT_EQ(line.size(), 20u);
  EXPECT_EQ(line[9], line[10]);
  EXPECT_LT(line[1].DistanceTo({-8, 0, 0}), 0.01);
  EXPECT_LT(line[19].DistanceTo({8, 9, 0}), 0.01);

  chain->SetTransformation(VEXMathTransformation(VEXMathVector(0, 5, 0)));
  EXPECT_EQ(Line().size(), 20u); // until the next change
  chain->Modify(plane, plane->CreateParam(0, 0), plane->CreateParam(4, 2), nullptr, 3);
  line = Line();
  ASSERT_EQ(line.size(), 3u);
  // Halfway between (0, 0) and (4, 2) is (2, 1), moved up by 5.
  EXPECT_LT(line[1].DistanceTo({2, 6, 0}), 0.01);
  // The cast picks the overload for curves.
  chain->Modify(static_cast<VEXCurve*>(nullptr), 5); // changes nothing
  EXPECT_EQ(Line().size(), 3u);
}

TEST_F(PointsAndLinesTest, AChainOverATubeGoesTheShortWayRound) {
  VEXGeoFactory factory;
  // A cubic with 10 arcs needs 13 poles. The last repeats the first, which closes the tube where v
  // is both 0 and 1.
  VEXMathGridOfPoints net(2, 13);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 13; ++j) // the last one is the first
      net(i, j) = {20 * std::sin(j % 12 * VEXPI / 6), 20 * std::cos(j % 12 * VEXPI / 6), 30. * i};
  VEXSurface* tube = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(3, 0, 10), 0, net, nullptr);
  const auto at = [tube](double v) { return tube->EvalPoint(tube->CreateParam(0.5, v)); };
  // From 0.95 to 0.1 it is 0.15 across the seam but 0.85 the other way, through the half of the
  // tube where y is negative.
  const VEXMathPoint through[] = {at(0.85), at(0.95), at(0.1), at(0.9)};
  ShowInPart(new VEXKy3DPolylineRep(tube, through, 4, nullptr, 20, 0));
  const std::vector<VEXMathPoint> line = Line();
  ASSERT_EQ(line.size(), 60u);
  for (const VEXMathPoint& point : line)
    EXPECT_GT(point.y, 0);
}

TEST_F(PointsAndLinesTest, ManyLinesAreDrawnInPartAndInTheirColours) {
  const double starts[] = {0, 0, 0, 0, 10, 0, 0, 20, 0}, ends[] = {40, 0, 0, 40, 10, 0, 40, 20, 0};
  const std::uint32_t red = 0xFF0000FF, blue = 0x0000FFFF, colours[] = {red, red, blue};
  struct Both : VEX3DRep { // the lines, then a figure of its own
    VEXKySetOf3DLinesGP* lines = nullptr;
    // The lines are held by a plain pointer, so the rep has to destroy them itself.
    ~Both() override { VEXGraphicPrimitive::Destroy(lines); }
    void DrawShading(VEXRender& render, int) override {
      const float line[] = {0, -10, 0, 9, -10, 0};
      lines->Draw(render);
      render.DrawLines(line, 2);
    }
  };
  const auto draw = [&](TypeOfDisplay type) {
    auto* rep = ShowInPart(new Both);
    rep->SetColor(240);
    rep->lines = new VEXKySetOf3DLinesGP(starts, ends, colours, 3, 0.5, type);
    const std::vector<Figure> lines = DrawnNow(VEXDrawnItem::Lines);
    const std::vector<VEXDrawnItem> items = viewer.GetDrawnItems();
    // The lines set their own colours while drawing. The figure drawn after them must have the
    // colour of the rep again.
    EXPECT_EQ(items.back().attributes.GetColor(), 240u);
    EXPECT_EQ(VEXPalette::GetColour(items.at(items.size() - 2).attributes), (VEXColour{255, 0, 0, 255}));
    const VEXEventScope scope;
    // The next call counts its own lines, so this rep must not stay in the part.
    rep->Destroy();
    return lines;
  };
  // Lines are drawn from the last to the first and up to half their length, so the one at y = 20
  // comes first and ends at 20 of 40. A chain joins these ends instead: three lines give two
  // pieces. The figure of the rep adds one to both counts.
  const std::vector<Figure> apart = draw(VEXKySeparateLines), chain = draw(VEXKyChainOfLines);
  ASSERT_EQ(apart.size(), 4u);
  ExpectNear(apart[0], {{0, 20}, {20, 20}});
  ExpectNear(apart[2], {{0, 0}, {20, 0}});
  ASSERT_EQ(chain.size(), 3u);
  ExpectNear(chain[0], {{20, 20}, {20, 10}});
}

} // namespace
