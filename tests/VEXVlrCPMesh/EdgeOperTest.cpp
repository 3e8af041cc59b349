/*
 * Checks the operator that gives one border edge of a face new control points and builds a new
 * body from it. The fixture makes a square face, and BodyOfEdge picks the edge to reshape. Each
 * test hands over the edge, the skin, a reference edge and the control points before Run, and then
 * measures the area of the result. Areas can be worked out by hand, because a cubic with evenly
 * spaced x bulges by the mean of its control points' offsets times its width. Runs that can't give
 * a proper face must fail.
 */
#include "Nets.h"
#include "VEXDriver.h"
#include "VEXGeoFactory.h"
#include "VEXKyCPEdgeOper.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKyTopologyServices.h"
#include "VEXTemporary.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"

namespace {

/// A square of 80 mm on a plane, bounded by four cubic curves. The first one is reshaped.
struct EdgeOperTest : testing::Test {
  /// With a hole of 20 mm, or with curves that run on beyond the corners by a part of their length.
  VEXBody* MakeSquare(bool hasHole = false, double beyond = 0) {
    VEXMathGridOfPoints corners(2, 2);
    for (int k = 0; k < 4; ++k)
      corners(k / 2, k % 2) = {100. * (k / 2), 100. * (k % 2), 0};
    VEXSurface* plane = hand.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
    // The plane is 100 mm wide, so 0.1 to 0.9 are the 80 mm from 10 to 90. The fifth value closes
    // the loop.
    const double u[] = {0.1, 0.9, 0.9, 0.1, 0.1}, v[] = {0.1, 0.1, 0.9, 0.9, 0.1};
    VEXPCurve* borders[8];
    VEXCrvLimits limits[8];
    short senses[] = {1, 1, 1, 1, 1, 1, 1, 1};
    const int sides = hasHole ? 8 : 4;
    for (int k = 0; k < sides; ++k) {
      double poles[8];
      const int side = k % 4;
      // The hole is the same loop shrunk to a quarter about the centre: 0.1 becomes 0.5 + 0.25 *
      // (0.1 - 0.5) = 0.4, so it goes from 40 to 60 mm.
      const double size = k < 4 ? 1 : 0.25;
      for (int i = 0; i < 4; ++i) {
        // Runs from -beyond to 1 + beyond. With 0.1 the four control points are at -0.1, 0.3, 0.7
        // and 1.1 of the side.
        const double way = (1 + 2 * beyond) * i / 3 - beyond;
        poles[2 * i] = 0.5 + size * (u[side] + (u[side + 1] - u[side]) * way - 0.5);
        poles[2 * i + 1] = 0.5 + size * (v[side] + (v[side + 1] - v[side]) * way - 0.5);
      }
      borders[k] = hand.Factory()->CreatePNurbs(VEXKnotVector(3), 0, poles, nullptr, plane);
      // The limits cut the curve back to the corners: with 0.1 they are 1/12 and 11/12, without
      // any excess 0 and 1.
      limits[k] = {borders[k]->CreateParam(beyond / (1 + 2 * beyond)),
                   borders[k]->CreateParam((1 + beyond) / (1 + 2 * beyond))};
    }
    const std::unique_ptr<VEXTopSkin> skin(
        VEXCreateTopSkin(hand.Factory(), &data, plane, sides, borders, limits, senses));
    skin->Run();
    return skin->GetResult();
  }
  // Picks the edge whose centre lies less than 2 mm under the given height: 11 finds the border at
  // y = 10, 41 that of the hole at y = 40. The upright sides have their centre at 50. With
  // withNext, one more edge goes into the same body.
  VEXBody* BodyOfEdge(bool withNext = false, double below = 11) {
    VEXListPtrVEXCell cells;
    square->GetAllCells(cells, 1);
    VEXBody* body = nullptr;
    for (VEXCell* cell : cells)
      if (VEXMathPoint centre; cell->GetCentre(centre), centre.y < below && centre.y > below - 2)
        CreateBodyFromCell(hand.Factory(), cell, 0, body, nullptr, nullptr);
    for (VEXCell* cell : cells)
      if (withNext && !cell->BelongsTo(body)) {
        body->GetDomain(1)->AddCell(cell);
        break;
      }
    return body;
  }
  double Area(VEXBody* body) {
    return std::unique_ptr<VEXMassProperties3D>(VEXDynCreateMassProperties3D(&data, body))->GetArea();
  }

  VEXDriver hand;
  VEXHDKJournalList journal;
  VEXTopData data{nullptr, &journal};
  // Has to stay the last member, as MakeSquare uses the factory, the data and, through it, the
  // journal.
  VEXBody* square = MakeSquare();
};

// The control points that the lower border already has: its ends and the points at a third and two
// thirds.
const VEXMathPoint straight[] = {{10, 10, 0}, {110 / 3., 10, 0}, {190 / 3., 10, 0}, {90, 10, 0}};

} // namespace

TEST_F(EdgeOperTest, TheBorderTakesItsControlPointsAndTheNextOnesFollow) {
  const struct {
    VEXMathVector moves[4];
    double area; // -1: no result
    // The first area is 80 times the mean offset (0 + 8 + 8 + 0) / 4 = 4, thus 320 more. In the
    // second the corner itself goes down by 5, the neighbour follows it, and a triangle of 80 * 5
    // / 2 = 200 is added.
    bool withNext;
  } cases[] = {{{{}, {0, -8, 0}, {0, -8, 0}, {}}, 6400 + 8 * 40, false},
               {{{0, -5, 0}, {0, -10 / 3., 0}, {0, -5 / 3., 0}, {}}, 6400 + 200, false},
               {{}, 6400, false},
               {{{}, {80, 60, 0}, {-80, 60, 0}, {}}, -1, false}, // across itself
               {{}, -1, true}};
  for (const auto& c : cases) {
    VEXMathGridOfPoints grid(4, 1);
    for (int i = 0; i < 4; ++i)
      grid(i, 0) = straight[i] + c.moves[i];
    const int before = hand.Factory()->GetNumberOfObjects();
    {
      // The operator, the edges and the result end with this block, so that the count after it
      // shows whether anything stays in the part.
      const std::unique_ptr<VEXKyCPEdgeOper> reshape(VEXCreateKyCPEdgeOper(hand.Factory(), &data));
      const VEXTemporary<VEXBody> edge(BodyOfEdge(c.withNext)), reference(BodyOfEdge());
      reshape->SetEdge(edge);
      reshape->SetSkin(square);
      reshape->SetReferenceEdge(reference);
      reshape->SetControlPoints(grid);
      ASSERT_EQ(reshape->Run(), c.area > 0);
      if (c.area > 0) {
        const VEXTemporary<VEXBody> result(reshape->GetResult(), 1);
        EXPECT_NEAR(Area(result), c.area, 0.5);
      }
    }
    EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
    EXPECT_NEAR(Area(square), 6400, 1e-3);
  }
}

TEST_F(EdgeOperTest, TheOtherBordersOfTheFaceStay) {
  square = MakeSquare(true);
  for (const double low : {10, 40}) { // the border around it, and that of the hole
    VEXMathGridOfPoints grid(4, 1);
    for (int i = 0; i < 4; ++i)
      grid(i, 0) = {low + (100 - 2 * low) * i / 3, i % 3 ? low - 4 : low, 0};
    const std::unique_ptr<VEXKyCPEdgeOper> reshape(VEXCreateKyCPEdgeOper(hand.Factory(), &data));
    reshape->SetEdge(BodyOfEdge(false, low + 1));
    reshape->SetSkin(square);
    reshape->SetReferenceEdge(BodyOfEdge());
    reshape->SetControlPoints(grid);
    ASSERT_EQ(reshape->Run(), 1);
    // The mean offset is 2, which makes 160 on the side of 80 mm and 40 on that of 20 mm.
    // Downwards the outer border enlarges the face, while the hole takes from it. Without a bulge
    // it has 6400 - 400 = 6000.
    const double bulge = 4 * (100 - 2 * low) / 2;
    EXPECT_NEAR(Area(reshape->GetResult()), low == 10 ? 6000 + bulge : 6000 - bulge, 0.5);
  }
}

TEST_F(EdgeOperTest, ABorderIsNotDrawnOverAHole) {
  square = MakeSquare(true);
  VEXMathGridOfPoints grid(4, 1);
  // The middle of the curve rises by three quarters of the height: to 47.5, inside the hole, and
  // to 62.5, above its upper border at 60.
  for (const double height : {50.0, 70.0}) { // into the hole, and past it
    for (int i = 0; i < 4; ++i)
      grid(i, 0) = straight[i] + VEXMathVector(0, i % 3 ? height : 0, 0);
    const std::unique_ptr<VEXKyCPEdgeOper> reshape(VEXCreateKyCPEdgeOper(hand.Factory(), &data));
    reshape->SetEdge(BodyOfEdge());
    reshape->SetSkin(square);
    reshape->SetReferenceEdge(BodyOfEdge());
    reshape->SetControlPoints(grid);
    EXPECT_EQ(reshape->Run(), 0) << height;
  }
}

TEST_F(EdgeOperTest, AnotherDegreeIsTakenFirst) {
  const VEXISpecObject_var quintic = hand.AddCurve({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}, {5, 0, 0}});
  const std::unique_ptr<VEXKyCPEdgeOper> reshape(VEXCreateKyCPEdgeOper(hand.Factory(), &data));
  reshape->SetEdge(BodyOfEdge());
  reshape->SetSkin(square);
  // The reference has degree 5 and the edge 3. This run gives the edge the reference's degree and
  // keeps its shape, so the area stays 6400.
  reshape->SetReferenceEdge(FindBodyInSpec(quintic));
  reshape->SetControlPoints(Net(4, 1)); // not used yet
  ASSERT_EQ(reshape->Run(), 1);
  VEXBody* result = reshape->GetResult();
  EXPECT_NEAR(Area(result), 6400, 1e-3);
  VEXListPtrVEXCell edges;
  result->GetAllCells(edges, 1);
  std::vector<int> degrees;
  for (VEXCell* edge : edges)
    degrees.push_back(static_cast<VEXEdge*>(edge)->GetCurve()->GetKnotVector()->GetDegree());
  EXPECT_THAT(degrees, testing::UnorderedElementsAre(3, 3, 3, 5));
  VEXListPtrVEXGeometry made;
  VEXListPtrVEXCell faces;
  square->GetAllCells(faces, 2);
  // The journal that was passed in with the data must lead from the old face to the one face that
  // replaces it in the result.
  journal.FindLasts(faces[1], made);
  EXPECT_TRUE(made.Size() == 1 && static_cast<VEXCell*>(made[1])->BelongsTo(result));
}

TEST_F(EdgeOperTest, ABorderThatUsesAPartOfItsCurveKeepsThatPart) {
  square = MakeSquare(false, 0.1); // its curves run on beyond the corners, by 8 mm
  ASSERT_NEAR(Area(square), 6400, 1e-3);
  const struct {
    // The curve is 96 mm long, from x = 2 to 98, but the border uses 1/12 to 11/12 of it. The
    // belly under that part measures about 415; under the whole curve it would be 96 * 4.5 = 432.
    double height, area;
  } cases[] = {{0, 6400}, {-9, 6400 + 415.0}}; // the curve's own control points, and a belly
  for (const auto& [height, area] : cases) {
    VEXMathGridOfPoints grid(4, 1);
    for (int i = 0; i < 4; ++i)
      grid(i, 0) = {2 + 32. * i, i % 3 ? 10 + height : 10, 0};
    const std::unique_ptr<VEXKyCPEdgeOper> reshape(VEXCreateKyCPEdgeOper(hand.Factory(), &data));
    reshape->SetEdge(BodyOfEdge());
    reshape->SetSkin(square);
    reshape->SetReferenceEdge(BodyOfEdge());
    reshape->SetControlPoints(grid);
    ASSERT_EQ(reshape->Run(), 1);
    EXPECT_NEAR(Area(reshape->GetResult()), area, 0.5);
  }
}
