/*
 * Tests the operator that closes a contour of edges with a surface. Pick hands it one edge at a
 * time and says whether the edge joined the contour; once IsLoopClosed answers 1, Compute builds
 * the body, which is checked by its area, by the places of its handles or by gap and angle to the
 * neighbouring faces. The operator carries the contour, the continuity codes and the central point
 * from call to call, so the order of picks matters. UpdateContour takes back the last edge, and
 * CreateClosingEdge adds missing ones.
 */
#include <TopTools_IndexedMapOfShape.hxx>

#include "VEXHybAssemble.h"
#include "VEXKernelBridge.h"
#include "VEXKyAdvFillOperator.h"
#include "VEXKyBorderOper.h"
#include "VEXKyPairOfBorders.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/Bodies.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class Fill : public TopOperators {
protected:
  // The answer concerns the edge just passed, so the two calls belong together. 1 means that it
  // was added to the contour, 0 that it was refused.
  static int Pick(VEXKyAdvFillOperator& fill, VEXBody_var body, VEXEdge_var edge, VEXMathPoint at) {
    fill.TransformToGeometry(edge, body, at);
    return fill.IsConnexeEdge();
  }
  static int Pick(VEXKyAdvFillOperator& fill, VEXBody* wire) {
    auto* edge = static_cast<VEXEdge*>(All(wire, 1)[1]);
    VEXMathPoint middle;
    edge->GetCentre(middle);
    return Pick(fill, wire, edge, middle);
  }
  static VEXEdge* EdgeAt(const VEXBody* body, const VEXMathPoint& middle) {
    for (VEXCell* edge : All(body, 1)) {
      VEXMathPoint centre;
      edge->GetCentre(centre);
      if (centre.DistanceTo(middle) < 0.1)
        return static_cast<VEXEdge*>(edge);
    }
    return nullptr;
  }
  /// How well a surface goes on from what it touches: the worst gap and angle.
  static std::pair<double, double> Measure(const VEXBody* filled, VEXBody* round) {
    std::pair<double, double> worst = {0, 0};
    for (VEXCell* cell : All(filled, 1)) {
      VEXMathPoint middle;
      cell->GetCentre(middle);
      VEXEdge* other = EdgeAt(round, middle);
      int count = 0;
      const std::unique_ptr<VEXFace*[]> faces(other ? GetFaces(other, round, count) : nullptr);
      // The other body's edge is matched by its middle alone. Without a match, or without a face
      // there, the result is 9 and 90, far over the limits of the tests, so that a missing
      // neighbour cannot pass for a good joint.
      if (count == 0)
        return {9, 90};
      const auto pair = VEXKyCreatePairOfBorders(static_cast<VEXEdge*>(cell), static_cast<VEXFace*>(All(filled, 2)[1]),
                                                 other, faces[0], 0.3);
      VEXKyBorderOper border(pair.get());
      double gap = 9, angle = 90;
      if (border.Run() == 1)
        border.GetMaxGap(gap), border.GetMaxAngle(angle);
      worst = {std::max(worst.first, gap), std::max(worst.second, angle)};
    }
    return worst;
  }
  VEXBody* Bow(const VEXMathPoint& from, const VEXMathPoint& over, const VEXMathPoint& to) {
    // The curve does not reach its middle pole but goes half as high: poles at y = 0, 20 and 0
    // bring it to y = 10.
    const VEXMathPoint poles[] = {from, over, to};
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(2), 0, {3, poles}, nullptr), edge);
  }
  /// A vaulted plate from 0 to 30 with a hole or, open at y = 30, a notch from 10 to 20.
  VEXBody* Plate(bool isNotched) {
    const auto height = [](double x, double y) { return 4 - (x - 15) * (x - 15) / 60 - (y - 15) * (y - 15) / 90; };
    VEXListPtrVEXBody tiles;
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j) {
        if (i == 1 && j == (isNotched ? 2 : 1))
          continue;
        // To follow a parabola over a width of 10, the middle pole has to lie above it by 5 * 5 /
        // 60 along x and 5 * 5 / 90 along y. At (15, 15) that makes 4 + 0.417 + 0.278 = 4.694.
        // Without this the tiles would be flatter than height says.
        VEXMathGridOfPoints poles(3, 3); // of the parabolas
        for (int a = 0; a < 3; ++a)
          for (int b = 0; b < 3; ++b) {
            const double x = 10 * i + 5 * a, y = 10 * j + 5 * b;
            poles(a, b) = {x, y, height(x, y) + (a == 1 ? 25.0 / 60 : 0) + (b == 1 ? 25.0 / 90 : 0)};
          }
        VEXFace* face = nullptr;
        tiles.Append(CreateFaceFromSurface(
            &factory, factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(2), 0, poles, nullptr), face));
      }
    return Run(VEXCreateTopAssemble(&factory, &data, tiles));
  }
};

TEST_F(Fill, AHoleIsClosedInLineWithItsNeighbours) {
  VEXBody* plate = Plate(false);
  // Taken once the plate exists and compared when the operator is gone. The test erases the
  // results itself, so that a difference can only come from objects the operator left behind.
  const int before = factory.GetNumberOfObjects();
  {
    VEXKyAdvFillOperator fill(&factory);
    EXPECT_EQ(fill.Compute(0), 0);
    const VEXMathPoint middles[] = {{15, 10, 3.99}, {20, 15, 3.86}, {15, 20, 3.99}, {10, 15, 3.86}};
    for (const VEXMathPoint& middle : middles)
      ASSERT_EQ(Pick(fill, plate, EdgeAt(plate, {middle.x, middle.y, middle.x == 15 ? 4 - 25.0 / 90 : 4 - 25.0 / 60}),
                     middle),
                1);
    ASSERT_EQ(fill.IsLoopClosed(), 1);
    ASSERT_EQ(fill.Compute(0), 1);
    int codes[4];
    fill.GetContinuity(codes, 4);
    EXPECT_EQ(std::count(codes, codes + 4, 4), 4);
    auto [gap, angle] = Measure(fill.GetResultBody(), plate);
    EXPECT_LE(gap, 0.001);
    EXPECT_LE(angle, 0.1);

    VEXMathPoint centre;
    EXPECT_EQ(fill.GetCentralPoint(centre), 0); // from now on it lies on the surface
    EXPECT_EQ(fill.GetCentralPoint(centre), 1);
    EXPECT_NEAR(centre.DistanceTo({15, 15, 4}), 0, 0.05);
    EraseBody(fill.GetResultBody());
    centre.z += 2;
    // The pulled centre has to bend the surface without opening the joints, so gap and angle keep
    // the same limits as before.
    fill.SetCentralPoint(centre);
    ASSERT_EQ(fill.Compute(1), 1); // tangent still
    EXPECT_EQ(fill.GetCentralPoint(centre), 1);
    std::tie(gap, angle) = Measure(fill.GetResultBody(), plate);
    EXPECT_LE(gap, 0.001);
    EXPECT_LE(angle, 0.1);
    EraseBody(fill.GetResultBody());
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(Fill, EdgesAreCutWhereTheyCross) {
  VEXKyAdvFillOperator fill(&factory);
  EXPECT_EQ(Pick(fill, Line({-3, 0, 0}, {23, 0, 0})), 1);
  EXPECT_EQ(Pick(fill, Line({20, -4, 0}, {20, 22, 0})), 1);
  EXPECT_EQ(Pick(fill, Line({20, 0, 0}, {40, 5, 0})), 0); // from the corner of the other two
  VEXMathPoint middle;
  EXPECT_NEAR(fill.GetGapData(middle), 4 * fill.GetTolerance(), 1e-9);
  EXPECT_EQ(fill.IsLoopClosed(), 0);
  EXPECT_EQ(Pick(fill, Line({20.5, 20.5, 0}, {-0.5, -0.5, 0})), 1);
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  // Cut at their crossings, the lines leave a triangle with the corners (0, 0), (20, 0) and (20,
  // 20), of area 20 * 20 / 2.
  EXPECT_NEAR(VEXMassProperties3D(fill.GetResultBody()).GetArea(), 200, 0.01);
  EXPECT_NEAR(fill.GetMinimumLength(), 1, 0.01);
  fill.SetContinuity(4, 0); // lines have no tangent plane
  EXPECT_EQ(fill.Compute(1), 1);
  VEXMathPoint places[3];
  // The places belong to the cut edges: the second line as a whole has its middle at y = 9, its
  // cut piece at y = 10.
  fill.GetContinuityPositions(places);
  EXPECT_NEAR(places[0].DistanceTo({10, 0, 0}) + places[1].DistanceTo({20, 10, 0}) + places[2].DistanceTo({10, 10, 0}),
              0, 1e-3);
}

TEST_F(Fill, AContourKeepsToWhatTouchesIt) {
  VEXKyAdvFillOperator fill(&factory);
  VEXMathPoint middle;
  EXPECT_EQ(Pick(fill, Bow({0, 0, 0}, {10, 20, 0}, {20, 0, 0})), 1);
  EXPECT_EQ(Pick(fill, Line({-5, 5, 0}, {25, 5, 0})), 0); // crosses it twice
  EXPECT_EQ(fill.GetSelectionValidity(), 0);
  EXPECT_EQ(Pick(fill, Line({21, 0, 0}, {30, -10, 0})), 0);
  EXPECT_EQ(fill.GetSelectionValidity(), 1);
  EXPECT_NEAR(fill.GetGapData(middle), 1, 1e-6);
  EXPECT_NEAR(middle.DistanceTo({20.5, 0, 0}), 0, 1e-6);
  EXPECT_EQ(Pick(fill, Line({20.005, 0, 0}, {20, -10, 0})), 1); // near enough
  EXPECT_EQ(Pick(fill, Line({20, -10, 0}, {0, 0, 0})), 1);
  EXPECT_EQ(fill.IsLoopClosed(), 1);
  // Takes back the edge that closed the loop. The contour is open again and cannot be filled until
  // two other edges go round by (0, -10, 0).
  fill.UpdateContour();
  EXPECT_EQ(fill.Compute(0), 0);
  EXPECT_EQ(Pick(fill, Line({20, -10, 0}, {0, -10, 0})), 1);
  EXPECT_EQ(fill.IsLoopClosed(), 0);
  EXPECT_EQ(Pick(fill, Line({0, -10, 0}, {0, 0, 0})), 1);
  EXPECT_EQ(fill.IsLoopClosed(), 1);
  EXPECT_EQ(fill.Compute(0), 1);
}

TEST_F(Fill, ACornerBetweenUnequalRoundingsIsFilled) {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(20, 30, 40).Shape();
  BRepFilletAPI_MakeFillet rounding(box);
  TopTools_IndexedMapOfShape edges;
  TopExp::MapShapes(box, TopAbs_EDGE, edges);
  for (int i = 1; i <= edges.Extent(); ++i)
    rounding.Add(1 + i % 3, TopoDS::Edge(edges(i)));
  VEXBody* body = VEXBodyOf(&factory, rounding.Shape());
  VEXFace* corner = nullptr;
  for (VEXCell* cell : All(body, 2)) {
    VEXMathPoint middle;
    cell->GetCentre(middle);
    if (middle.DistanceTo({0.91, 1.12, 0.35}) < 0.1)
      corner = static_cast<VEXFace*>(cell);
  }
  ASSERT_TRUE(corner);
  VEXKyAdvFillOperator fill(&factory);
  int left = 0;
  const std::unique_ptr<VEXEdge*[]> borders(GetFaceBoundaries(corner, left));
  // The borders need not come in the order of the contour, and an edge is refused while it touches
  // nothing picked so far. Each pass therefore tries the remaining ones until one is accepted.
  for (bool goesOn = true; goesOn && left > 0;) {
    VEXEdge** const end = borders.get() + left;
    // The predicate has an effect: a successful Pick already adds the edge. As find_if stops
    // there, at most one edge joins in a pass.
    VEXEdge** const next = std::find_if(borders.get(), end, [&](VEXEdge* edge) {
      VEXMathPoint middle;
      edge->GetCentre(middle);
      return Pick(fill, body, edge, middle) == 1;
    });
    goesOn = next != end;
    left -= goesOn;
    // The accepted edge goes behind the shortened range and is not offered twice. If none was
    // accepted, next is end and nothing moves.
    std::rotate(next, goesOn ? next + 1 : next, end);
  }
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  EXPECT_TRUE(fill.GetResultBody());
}

TEST_F(Fill, TwoBordersMayLeaveACornerInOneDirection) { // with one curvature
  const auto border = [&](double end) {
    // The first three poles do not depend on end, so both curves leave the origin with the same
    // tangent and curvature.
    const VEXMathPoint poles[] = {{0, 0, 0}, {40, 0, 0}, {80, 20, 0}, {120, end, 0}};
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr), edge);
  };
  VEXBody* const borders[] = {border(60), Line({120, 60, 0}, {120, 70, 0}), border(70)};
  for (const int first : {0, 1, 2}) {
    VEXKyAdvFillOperator fill(&factory);
    for (const int i : {0, 1, 2})
      ASSERT_EQ(Pick(fill, borders[(first + i) % 3]), 1) << first << i;
    ASSERT_EQ(fill.IsLoopClosed(), 1) << first;
    ASSERT_EQ(fill.Compute(0), 1);
    // On both curves x is 120 * t, and their y differs by 10 * t^3, so the area between them is
    // 120 * 10 / 4 = 300.
    EXPECT_NEAR(VEXMassProperties3D(fill.GetResultBody()).GetArea(), 300, 0.1) << first;
  }
}

/// Their top is missing.
TEST_F(Fill, WallsRoundABentHoleAreOnlyMet) {
  const VEXMathPoint corners[] = {{0, 0, 20},  {0, 47, 20},  {100, 47, 20}, {100, 0, 20},
                                  {90, 0, 20}, {90, 37, 20}, {10, 37, 20},  {10, 0, 20}};
  VEXKyAdvFillOperator fill(&factory);
  for (int i = 0; i < 8; ++i) {
    const VEXMathPoint &a = corners[i], &b = corners[(i + 1) % 8], middle = a + (b - a) / 2;
    VEXFace* face = nullptr;
    VEXMathGridOfPoints poles(2, 2);
    for (const int down : {0, 1})
      poles(0, down) = a - VEXMathK * (20.0 * down), poles(1, down) = b - VEXMathK * (20.0 * down);
    VEXBody* wall = CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr), face);
    ASSERT_EQ(Pick(fill, wall, EdgeAt(wall, middle), middle), 1) << i;
  }
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  // The second Compute starts from the state the first one left and has to give the same area and
  // codes.
  for (const int round : {0, 1}) {
    ASSERT_EQ(fill.Compute(0), 1);
    // The outer 100 by 47 less the recess of 80 by 37 is 4700 - 2960 = 1740.
    EXPECT_NEAR(VEXMassProperties3D(fill.GetResultBody()).GetArea(), 1740, 0.1) << round;
    int codes[8];
    fill.GetContinuity(codes, 8);
    EXPECT_EQ(std::count(codes, codes + 8, 1), 8) << round;
  }
}

TEST_F(Fill, TwoEdgesAreClosedByTheirCopies) {
  VEXKyAdvFillOperator fill(&factory);
  EXPECT_EQ(Pick(fill, Bow({0, 0, 0}, {10, 8, 0}, {20, 0, 0})), 1);
  // One edge is not enough for a copy. With two, each call adds one copy, so it takes two calls to
  // close the contour.
  EXPECT_EQ(fill.CreateClosingEdge(1, 0), 0);
  EXPECT_EQ(Pick(fill, Line({20, 0, 0}, {20, 14, 5})), 1);
  EXPECT_EQ(fill.CreateClosingEdge(1, 0), 1);
  EXPECT_EQ(fill.CreateClosingEdge(1, 1), 1);
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  VEXMathPoint places[4];
  fill.GetContinuityPositions(places);
  // The first edge is copied along the second, by (0, 14, 5), and the second back along the first,
  // by (-20, 0, 0).
  EXPECT_NEAR((places[2] - places[0] - VEXMathVector(0, 14, 5)).Norm() +
                  (places[3] - places[1] - VEXMathVector(-20, 0, 0)).Norm(),
              0, 1e-3);

  VEXKyAdvFillOperator lens(&factory); // nothing is missing
  EXPECT_EQ(Pick(lens, Bow({0, 0, 0}, {10, 8, 0}, {20, 0, 0})), 1);
  EXPECT_EQ(Pick(lens, Bow({20, 0, 0}, {10, -8, 0}, {0, 0, 0.003})), 1);
  // The bows meet at one end and come within 0.003 at the other; 2 says that the contour is
  // already closed.
  EXPECT_EQ(lens.CreateClosingEdge(1, 0), 2);
}

TEST_F(Fill, ANotchIsClosedInLineWithTheBorderBesideIt) {
  VEXBody* plate = Plate(true);
  VEXKyAdvFillOperator fill(&factory);
  EXPECT_EQ(fill.CreateClosingEdge(2, 0), 0);
  for (const VEXMathPoint& side : {VEXMathPoint(10, 25, 0), {15, 20, 0}, {20, 25, 0}}) {
    VEXEdge* edge = nullptr;
    for (VEXCell* cell : All(plate, 1)) {
      VEXMathPoint centre;
      cell->GetCentre(centre);
      if (std::hypot(centre.x - side.x, centre.y - side.y) < 0.1)
        edge = static_cast<VEXEdge*>(cell);
    }
    ASSERT_EQ(Pick(fill, plate, edge, {side.x, side.y, 3}), 1);
  }
  ASSERT_EQ(fill.CreateClosingEdge(2, 0), 1);
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  VEXMathPoint places[4];
  fill.GetContinuityPositions(places);
  // At (15, 30) the vault has the height 4 - 15 * 15 / 90 = 1.5. A straight edge between the ends
  // of the notch would pass at 4 - 25 / 60 - 2.5 = 1.08.
  EXPECT_NEAR(places[3].DistanceTo({15, 30, 1.5}), 0, 0.05); // the vault goes on
  EXPECT_EQ(fill.CreateClosingEdge(2, 0), 0);                // that edge lies on no surface
}

/// Between two spikes that stand on a floor.
TEST_F(Fill, AContourThatEndsAtTipsIsClosedFromWhatRunsOnThere) {
  VEXKyAdvFillOperator fill(&factory);
  const auto sheet = [&](const VEXMathPoint& a, const VEXMathPoint& b, const VEXMathPoint& c, const VEXMathPoint& d) {
    VEXMathGridOfPoints poles(2, 2);
    // Where c and d are the same point the sheet narrows to a tip, and one of its four sides has
    // no length.
    poles(0, 0) = a, poles(1, 0) = b, poles(0, 1) = c, poles(1, 1) = d;
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, poles, nullptr), face);
  };
  const std::pair<VEXBody*, VEXMathPoint> sides[] = {
      {sheet({-10, 0, 0}, {0, 0, 0}, {0, 20, 0}, {0, 20, 0}), {0, 10, 0}},
      {sheet({0, -10, 0}, {20, -10, 0}, {0, 0, 0}, {20, 0, 0}), {10, 0, 0}},
      {sheet({20, 0, 0}, {30, 0, 0}, {20, 20, 0}, {20, 20, 0}), {20, 10, 0}}};
  for (const auto& [body, middle] : sides)
    ASSERT_EQ(Pick(fill, body, EdgeAt(body, middle), middle), 1);
  ASSERT_EQ(fill.CreateClosingEdge(2, 0), 1);
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  VEXMathPoint places[4];
  fill.GetContinuityPositions(places);
  EXPECT_NEAR(places[3].x, 10, 0.01);
  // The tips are at y = 20. The outer sides lean inwards from (-10, 0) and (30, 0) and, continued
  // straight, would meet at (10, 40), so a closing edge that follows them arches beyond the tips.
  EXPECT_GT(places[3].y, 22); // the outer sides go on over the tips
}

TEST_F(Fill, AnEdgeThatLeadsAwayFromAClosedContourDoesNotCloseIt) {
  VEXKyAdvFillOperator fill(&factory);
  // The third line ends on the first at (10, 0, 0) and closes a triangle; the fourth starts there
  // and leads away.
  for (VEXBody* edge : {Line({0, 0, 0}, {30, 0, 0}), Line({30, 0, 0}, {30, 20, 0}), Line({30, 20, 0}, {10, 0, 0}),
                        Line({10, 0, 0}, {10, -20, 0})})
    ASSERT_EQ(Pick(fill, edge), 1);
  EXPECT_EQ(fill.IsLoopClosed(), 0); // nothing would be left of it
  fill.UpdateContour();
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  // The triangle (10, 0), (30, 0), (30, 20) has the area 20 * 20 / 2; the first 10 of the bottom
  // line are cut off.
  EXPECT_NEAR(VEXMassProperties3D(fill.GetResultBody()).GetArea(), 200, 0.01);
}

TEST_F(Fill, AnotherContourHasAnotherCentre) {
  const VEXMathPoint corners[] = {{0, 0, 0}, {30, 0, 0}, {30, 30, 0}, {0, 30, 0}};
  const auto side = [&](int i, double height) {
    const VEXMathPoint &a = corners[i], &b = corners[(i + 1) % 4];
    return Bow(a, a + (b - a) / 2 + VEXMathVector(0, 0, 2 * height), b);
  };
  VEXKyAdvFillOperator fill(&factory);
  for (int i = 0; i < 4; ++i)
    ASSERT_EQ(Pick(fill, side(i, 0)), 1);
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  ASSERT_EQ(fill.Compute(0), 1);
  VEXMathPoint centre;
  fill.GetCentralPoint(centre);
  EXPECT_NEAR(centre.z, 0, 1e-6);
  // Three edges are taken back and the first stays, to be closed anew by arched sides.
  for (int i = 0; i < 3; ++i)
    fill.UpdateContour();
  for (int i = 1; i < 4; ++i)
    ASSERT_EQ(Pick(fill, side(i, 15)), 1);
  ASSERT_EQ(fill.IsLoopClosed(), 1);
  fill.GetCentralPoint(centre); // still that of the surface on show
  // The centre read before belongs to the flat surface. Were the new fill held to it, its own
  // centre would stay near z = 0.
  ASSERT_EQ(fill.Compute(1), 1);
  fill.GetCentralPoint(centre);
  EXPECT_GT(centre.z, 5);
}

TEST_F(Fill, NoMoreThanFiftyEdges) {
  VEXKyAdvFillOperator fill(&factory);
  // 52 steps of 0.1 cover an angle of 5.2, less than the full turn of 6.28. The chain neither
  // closes nor crosses itself, so the limit alone refuses the last two edges.
  const auto corner = [](int i) { return VEXMathPoint(50 * std::cos(i * 0.1), 50 * std::sin(i * 0.1), 0); };
  for (int i = 0; i < 52; ++i)
    EXPECT_EQ(Pick(fill, Line(corner(i), corner(i + 1))), i < 50) << i;
  // A full contour takes no closing edge either.
  EXPECT_EQ(fill.CreateClosingEdge(2, 0), 0);
}

} // namespace
