/*
 * Checks how the engine moves mesh points when one point or row is dragged. A test adds a net to
 * an Engine, sets laws, supports or held borders in its store, and calls Drag, which hands the
 * move to the operator and runs it. The results are read from the engine's grid or as the move of
 * a single point since the start. Features are made just where a surface, a border or a symmetry
 * plane is needed.
 */
#include "Nets.h"
#include "VEXDriver.h"
#include "VEXGeoFactory.h"
#include "VEXKyCPServices.h"

using testing::ElementsAre;

namespace {

std::vector<double> HeightsOfNet(const VEXMathGridOfPoints& grid) {
  std::vector<double> heights;
  // The array holds one row after the other: in a net of 4 by 3, entries 3 to 5 are row 1.
  for (int k = 0; k < grid.GetNbRows() * grid.GetNbColumns(); ++k)
    heights.push_back(grid.GetPointArray()[k].z);
  return heights;
}
auto Within(std::vector<double> expected) { return testing::Pointwise(testing::DoubleNear(1e-9), expected); }

// The move belongs to mesh 1. A column of -1 takes the whole row, as in the test of the engine
// alone.
void Drag(Engine& engine, int row, int column, const VEXMathVector& move) {
  EXPECT_EQ(engine.oper->SetMove(1, row, column, 0, move), S_OK);
  EXPECT_EQ(engine.oper->Run(), S_OK);
}

} // namespace

TEST(DragTest, ChosenPointsFollowByTheLaw) {
  Engine engine;
  engine.Add(Net(7, 1), true);
  engine.store->SetParameter(VEXKyCPDiffusionLawId, VEXKyCPLinearLaw);
  Drag(engine, 3, 0, {0, 0, 9});
  // The ends are three points away from the dragged one, so each step takes off a third of 9: 6,
  // 3, 0.
  EXPECT_THAT(HeightsOfNet(engine.Grid(1)), Within({0, 3, 6, 9, 6, 3, 0}));
}

TEST(DragTest, ALibraryDragsARowWithTheEngineAlone) {
  Engine engine;
  engine.Add(Net(4, 3));
  engine.Select(1, 1, -1);
  Drag(engine, 1, -1, {1, 2, 5});
  EXPECT_THAT(HeightsOfNet(engine.Grid(1)), Within({0, 0, 0, 5, 5, 5, 0, 0, 0, 0, 0, 0}));
  EXPECT_THAT(engine.Moved(1, 1, 2), Moves(VEXMathVector(1, 2, 5)));
  // SetMove takes a mesh number without checking that the mesh exists; the error comes with Run.
  EXPECT_EQ(engine.oper->SetMove(2, 0, 0, 0, {}), S_OK);
  EXPECT_EQ(engine.oper->Run(), E_FAIL); // there is no such mesh
}

TEST(DragTest, AReplayBendsTheSameMoveByAnotherLaw) {
  Engine engine;
  engine.Add(Net(5, 1), true);
  engine.store->SetParameter(VEXKyCPDiffusionLawId, VEXKyCPLinearLaw);
  Drag(engine, 2, 0, {0, 0, 2});
  engine.oper->SetTension(0.3);
  engine.oper->SetMoveVector({0, 0, 8});
  // Puts the starting net back. Otherwise the new move would come on top of the 2 mm of the first
  // drag.
  engine.oper->SetGrid(1, Net(5, 1));
  EXPECT_EQ(engine.oper->Run(), S_OK);
  // Halfway to the end the share is 0.5 to the power of 7/3, about 0.198, which makes about 1.59
  // of 8. The linear law would give 4.
  const double less = 8 * std::pow(0.5, 7 / 3.);
  EXPECT_THAT(HeightsOfNet(engine.Grid(1)), Within({0, less, 8, less, 0}));
}

TEST(DragTest, OnMeshLinesEachPointGoesAlongItsOwn) {
  VEXMathGridOfPoints fan = Net(3, 2);
  fan(2, 1) = {20, 20, 0}; // the second column turns towards its end
  // The last piece of the second column goes from (10, 10) to (20, 20). A move of 2 along it is 2
  // / sqrt(2), about 1.41, in X and in Y, so the length is kept.
  const double turned = 2 / std::sqrt(2.);
  const struct {
    short index;
    VEXMathVector direction, move, first, second; // at the end of the first and of the second column
  } cases[] = {{0, {1, 0, 0}, {2, 0, 0}, {2, 0, 0}, {turned, turned, 0}},
               {0, {1, 0, 0}, {-2, 0, 0}, {-2, 0, 0}, {-turned, -turned, 0}},
               {1, {-1, 0, 0}, {2, 0, 0}, {2, 0, 0}, {turned, turned, 0}},
               {2, {0, 1, 0}, {0, 2, 0}, {0, 2, 0}, {0, 2, 0}},
               {-1, {1, 0, 0}, {-1, 0, 1}, {-1, 0, 1}, {-1, 0, 1}}}; // freely, also against the direction
  for (const auto& c : cases) {
    Engine engine;
    engine.Add(fan, true);
    engine.store->SetParameter(VEXKyCPSupportId, 1);
    engine.store->SetManipulationDirection(&c.direction, c.index);
    Drag(engine, 2, 0, c.move);
    EXPECT_THAT(engine.Moved(1, 2, 0), Moves(c.first));
    EXPECT_THAT(engine.Moved(1, 2, 1), Moves(c.second));
  }
}

TEST(DragTest, AlongTheElementPointsTakeItsDirections) {
  Engine engine;
  engine.Add(Net(2, 2), true);
  VEXMathGridOfVectors normals(2, 2);
  // Column 0 gets the direction Z and column 1 gets Y, so the same drag must move the two columns
  // differently.
  for (int k = 0; k < 4; ++k)
    normals(k / 2, k % 2) = {0, k % 2 ? 1. : 0., k % 2 ? 0. : 1.};
  engine.store->SetDirectionGrids(1, &normals, nullptr);
  engine.store->SetParameter(VEXKyCPSupportId, 2);
  const VEXMathVector up(0, 0, 1);
  engine.store->SetManipulationDirection(&up, 0);
  // The drag is -3 along the given direction, and each point goes -3 along its own: column 0 down,
  // column 1 towards negative Y.
  Drag(engine, 0, 0, {0, 0, -3});
  EXPECT_THAT(engine.Moved(1, 1, 0), Moves(VEXMathVector(0, 0, -3)));
  EXPECT_THAT(engine.Moved(1, 1, 1), Moves(VEXMathVector(0, -3, 0)));
  engine.store->SetSnapMode(1); // a target draws all the same way
  Drag(engine, 0, 0, {0, 0, 3});
  // Moves add up: -3 in Y from the first drag, and now 3 in Z like the dragged point.
  EXPECT_THAT(engine.Moved(1, 1, 1), Moves(VEXMathVector(0, -3, 3)));
}

TEST(DragTest, PointsStayOnTheSurfaceThatTheirCurveLiesOn) {
  VEXDriver hand;
  Engine engine;
  engine.Add(Net(3, 1, {2, 5, 0}), true);
  VEXMathGridOfPoints corners = Net(2, 2);
  corners(1, 0).z = corners(1, 1).z = 10; // rises along X
  engine.store->SetGeometry(
      1, hand.Factory()->CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr));
  engine.store->SetParameter(VEXKyCPSupportId, 3);
  Drag(engine, 0, 0, {3, 0, 0});
  const VEXMathPoint moved = engine.Grid(1)(0, 0);
  // The drag leads from (2, 5, 0) to (5, 5, 0). The nearest point of the surface z = x has x = z =
  // 2.5.
  EXPECT_NEAR(moved.DistanceTo({2.5, 5, 2.5}), 0, 1e-6);
}

TEST(DragTest, HeldBordersStay) {
  VEXDriver hand;
  // The levels stand for the first row, the last row, the first column and the last column. Level
  // n holds n + 1 lines of points and -1 holds none.
  const auto drag = [](const VEXISpecObject_var& feature, const VEXMathGridOfPoints& grid, const int(&levels)[4]) {
    Engine engine;
    engine.Add(grid, true);
    engine.store->SetElement(1, feature);
    engine.store->SetContinuityLevels(1, levels[0], levels[1], levels[2], levels[3]);
    Drag(engine, 0, 0, {0, 0, 1});
    return HeightsOfNet(engine.Grid(1));
  };
  const VEXMathGridOfPoints grid = Net(5, 4);
  const VEXISpecObject_var sheet = hand.AddSurface(grid);
  const int before = hand.Factory()->GetNumberOfObjects();
  // Level 1 keeps rows 0 and 1, level 0 keeps column 0, and the other points rise by 1.
  EXPECT_THAT(drag(sheet, grid, {1, -1, 0, -1}), Within({0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 1, 0, 1, 1, 1, 0, 1, 1, 1}));
  EXPECT_THAT(drag(hand.AddCurve({{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}}), Net(4, 1), {0, 1, -1, -1}),
              Within({0, 1, 0, 0}));
  EXPECT_LE(hand.Factory()->GetNumberOfObjects(), before + 8); // the curve's own
  // What was changed between moves doesn't come back through symmetry.
  Engine engine;
  engine.Add(grid, true);
  engine.store->SetElement(1, sheet);
  engine.store->SetContinuityLevels(1, 0, -1, -1, -1);
  engine.store->SetSymmetryPlane(hand.Factory()->CreatePlane(VEXMathPlane({20, 0, 0}, VEXMathDirection(1, 0, 0))));
  engine.store->SetParameter(VEXKyCPSymmetryId, 1);
  Drag(engine, 4, 0, {0, 0, 1});
  // The plane at x = 20 mirrors row 4 onto row 0. Row 0 is held, so it must stay at 0 and not take
  // the height of its mirror image.
  EXPECT_THAT(HeightsOfNet(engine.Grid(1)), Within({0, 0, 0, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}));
}
