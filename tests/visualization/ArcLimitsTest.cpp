/*
 * Checks which points are marked as the limits of the arcs of a curve or body. The tests build
 * geometry through the driver, hand it to a display, and read the points back with GetPoints or
 * count the drawn primitives. Polygons of degree 1 make the expected result easy to see, since
 * each corner is a limit between two arcs.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKy3DBodyArcLimitsRep.h"
#include "VEXKy3DWireArcLimitsRep.h"
#include "VEXKyCurveBasedServices.h"

namespace {

class ArcLimitsTest : public Looks {
protected:
  static std::vector<VEXMathPoint> PointsOf(const VEXKy3DBodyArcVisuRep& rep) {
    VEXMathSetOfPointsND set(3);
    set.AddPoint({9, 9, 9}); // is replaced
    rep.GetPoints(set);
    std::vector<VEXMathPoint> points(set.GetNumberOfPoints());
    for (int i = 0; i < set.GetNumberOfPoints(); ++i)
      set.GetPoint(i, points[i]);
    return points;
  }
  VEXBody* Polygon(const std::vector<VEXMathPoint>& poles) { // as many arcs as sides
    return FindBodyInSpec(hand.AddCurve(poles, 1));
  }

  VEXDriver hand;
};

TEST_F(ArcLimitsTest, ABodyShowsEachPlaceOnceAndNumbersItsPoints) {
  const VEXMathPoint a(0, 0, 0), b(10, 0, 0), c(10, 20, 0), d(0, 20, 0);
  // The closing corner repeats a, and the second domain starts at c again. Six ends and corners
  // thus come down to four places, in the order in which they are first met.
  VEXBody* body = Polygon({a, b, c, a});
  body->AddDomain(Polygon({c, d})->GetDomain(1));
  auto* limits = Show(new VEXKy3DBodyArcLimitsRep(*body));
  EXPECT_EQ(PointsOf(*limits), (std::vector{a, b, c, d}));
  EXPECT_EQ(Drawn(VEXDrawnItem::Markers).size(), 4u);
  EXPECT_EQ(limits->GetIndex(limits->GetChild(2)), 2);
  VEXRep* const former = limits->GetChild(0);
  auto* stranger = new VEX3DPointRep({});
  limits->AddChild(stranger);
  limits->Modify(*Polygon({a, d}));
  EXPECT_EQ(PointsOf(*limits), (std::vector{a, d}));
  // Modify exchanges the two points it made itself and leaves the foreign child in place. The
  // index counts just the display's own points, so the stranger and the former point both give -1.
  EXPECT_EQ(limits->GetNbChildren(), 3); // with the stranger
  EXPECT_EQ(limits->GetIndex(stranger), -1);
  EXPECT_EQ(limits->GetIndex(former), -1);
}

TEST_F(ArcLimitsTest, EndsWithinAnArcAreNotShown) {
  const VEXMathPoint a(0, 0, 0), b(10, 0, 0), c(20, 0, 0), d(30, 0, 0);
  VEXListPtrVEXCell edges;
  Polygon({a, b, c, d})->GetAllCells(edges, 1);
  VEXCurve* curve = static_cast<VEXEdge*>(edges[1])->GetCurve();
  // The three arcs meet at 1/3 and 2/3 of the curve. The start at 0.1 is inside the first arc and
  // gets no mark, while the end is so close to 2/3 that it counts as that knot. Two marks remain,
  // at b and c.
  const VEXCrvLimits part(curve->CreateParam(0.1), curve->CreateParam(2 / 3. + 1e-13)); // beside a knot
  auto* limits = Show(new VEXKy3DWireArcLimitsRep(nullptr, nullptr));
  EXPECT_EQ(limits->GetGPSize(), 0);
  limits->Modify(curve, nullptr);
  EXPECT_EQ(limits->GetGPSize(), 4);
  limits->SetColor(251);
  limits->Modify(curve, &part);
  ASSERT_EQ(limits->GetGPSize(), 2);
  viewer.Draw();
  EXPECT_EQ(viewer.GetDrawnItems().at(0).attributes.GetColor(), 251u); // stays
  // The first mark is b: 10 along X at four pixels a unit, from the middle at 400.
  EXPECT_NEAR(viewer.GetDrawnItems()[0].pixels.at(0).x, 440, 0.1);
  EXPECT_TRUE(viewer.Pick(440, 300).empty());
}

TEST_F(ArcLimitsTest, LinesAndCirclesAreOneArcFromEndToEnd) {
  VEXGeoFactory* part = hand.Factory();
  VEXCurve* circle = part->CreateCircle(VEXMathPlane({}, VEXMathI, VEXMathJ), 10);
  circle->SetLimits({circle->CreateParam(0), circle->CreateParam(M_PI)});
  VEXBody* body = FindBodyInSpec(hand.Add(circle));
  const std::vector<VEXMathPoint> points = PointsOf(*Show(new VEXKy3DBodyArcVisuRep(*body, VEXSymbolSquare)));
  ASSERT_EQ(points.size(), 2u);
  // The ends of a half circle are computed values, so they are compared by distance and not for
  // equality.
  EXPECT_LT(points[0].DistanceTo({10, 0, 0}), 1e-9);
  EXPECT_LT(points[1].DistanceTo({-10, 0, 0}), 1e-9);
}

} // namespace
