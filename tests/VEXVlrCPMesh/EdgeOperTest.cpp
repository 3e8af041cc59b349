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
  VEXBody* MakeSquare() {
    VEXMathGridOfPoints corners(2, 2);
    for (int k = 0; k < 4; ++k)
      corners(k / 2, k % 2) = {100. * (k / 2), 100. * (k % 2), 0};
    VEXSurface* plane = hand.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
    const double u[] = {0.1, 0.9, 0.9, 0.1, 0.1}, v[] = {0.1, 0.1, 0.9, 0.9, 0.1};
    VEXPCurve* borders[4];
    VEXCrvLimits limits[4];
    short senses[] = {1, 1, 1, 1};
    for (int k = 0; k < 4; ++k) {
      double poles[8];
      for (int i = 0; i < 4; ++i) {
        poles[2 * i] = u[k] + (u[k + 1] - u[k]) * i / 3;
        poles[2 * i + 1] = v[k] + (v[k + 1] - v[k]) * i / 3;
      }
      borders[k] = hand.Factory()->CreatePNurbs(VEXKnotVector(3), 0, poles, nullptr, plane);
      borders[k]->GetLimits(limits[k]);
    }
    const std::unique_ptr<VEXTopSkin> skin(VEXCreateTopSkin(hand.Factory(), &data, plane, 4, borders, limits, senses));
    skin->Run();
    return skin->GetResult();
  }
  VEXBody* BodyOfEdge(bool withNext = false) {
    VEXListPtrVEXCell cells;
    square->GetAllCells(cells, 1);
    VEXBody* body = nullptr;
    for (VEXCell* cell : cells)
      if (VEXMathPoint centre; cell->GetCentre(centre), centre.y < 11)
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
  VEXBody* square = MakeSquare();
};

const VEXMathPoint straight[] = {{10, 10, 0}, {110 / 3., 10, 0}, {190 / 3., 10, 0}, {90, 10, 0}};

} // namespace

TEST_F(EdgeOperTest, TheBorderTakesItsControlPointsAndTheNextOnesFollow) {
  const struct {
    VEXMathVector moves[4];
    double area; // -1: no result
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

TEST_F(EdgeOperTest, AnotherDegreeIsTakenFirst) {
  const VEXISpecObject_var quintic = hand.AddCurve({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}, {5, 0, 0}});
  const std::unique_ptr<VEXKyCPEdgeOper> reshape(VEXCreateKyCPEdgeOper(hand.Factory(), &data));
  reshape->SetEdge(BodyOfEdge());
  reshape->SetSkin(square);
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
  journal.FindLasts(faces[1], made);
  EXPECT_TRUE(made.Size() == 1 && static_cast<VEXCell*>(made[1])->BelongsTo(result));
}
