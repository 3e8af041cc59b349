/*
 * Drags points and lines of several linked meshes through the engine and checks which control
 * points went along and how far. A test adds its nets, has the links found, may select or set laws
 * and constraints, then drags upwards by 4. As the nets start flat, the height of a point is its
 * move. The lists of meshes along the dragged line and beyond it are checked too, since the move
 * is spread by them.
 */
#include "Nets.h"
#include "VEXDriver.h"

namespace {

const VEXMathVector up(0, 0, 4);

/// Points that moved, as "row column height"; all heights are whole.
std::string MovedOf(const Engine& engine, int mesh) {
  // Heights are in hundredths, so the full move reads 400. Points that round to 0 are left out,
  // which makes an empty text mean that nothing moved.
  std::string text;
  const VEXMathGridOfPoints grid = engine.Grid(mesh);
  for (int i = 0; i < grid.GetNbRows(); ++i)
    for (int j = 0; j < grid.GetNbColumns(); ++j)
      if (const long height = std::lround(100 * grid(i, j).z))
        text += std::to_string(i) + std::to_string(j) + ':' + std::to_string(height) + ' ';
  return text;
}

} // namespace

TEST(LinkedDragTest, ABorderLineMovesInBothMeshes) {
  // In the turned case the second net starts at (20, 20) and its columns run back, so the shared
  // border is counted in opposite directions.
  for (const bool turned : {false, true}) {
    Engine engine;
    engine.Add(Net(3, 3));
    engine.Add(turned ? Net(3, 3, {20, 20, 0}, X, -Y) : Net(3, 3, {20, 0, 0}));
    engine.FindLinks();
    engine.Select(1, 2, -1);
    engine.DragLinked(1, 2, -1, up);
    EXPECT_EQ(MovedOf(engine, 1), "20:400 21:400 22:400 ");
    EXPECT_EQ(MovedOf(engine, 2), "00:400 01:400 02:400 ");
  }
}

TEST(LinkedDragTest, ALineRunsOnThroughAllMeshesAndDiesAwayAtTheFarEnds) {
  Engine engine; // three in a row, the last one turned by a right angle
  engine.Add(Net(3, 3, {-20, 0, 0}));
  engine.Add(Net(3, 3));
  engine.Add(Net(3, 3, {20, 0, 0}, Y, X));
  engine.FindLinks();
  engine.Select(2, -1, 1);
  engine.store->SetParameter(VEXKyCPDiffusionLawId, VEXKyCPLinearLaw);
  // The reference is at x = 10, and the row of meshes reaches from -20 to 40, 30 mm either way.
  // The point at x = -10 is 20 away, keeps a third of 4 and reads 133; the joint at x = 0 reads
  // 267 in both meshes.
  engine.store->SetReferenceIndices(1, 1);
  engine.DragLinked(2, -1, 1, up);
  EXPECT_THAT(ListOf(engine.chain), testing::ElementsAre(1, 2, 3));
  EXPECT_EQ(engine.lines.Size(), 0);
  EXPECT_EQ(MovedOf(engine, 1), "11:133 21:267 ");
  EXPECT_EQ(MovedOf(engine, 2), "01:267 11:400 21:267 ");
  EXPECT_EQ(MovedOf(engine, 3), "10:267 11:133 ");
}

TEST(LinkedDragTest, ALineWithoutAReferenceStays) {
  Engine engine;
  engine.Add(Net(3, 3));
  engine.Add(Net(3, 3, {20, 0, 0}));
  engine.FindLinks();
  for (const auto& [row, column] : {std::pair(2, -1), {-1, 1}}) {
    engine.DragLinked(1, row, column, up);
    const std::string moved = MovedOf(engine, 1);
    // Neither index names a point now. The run has to fail and leave the grid as the drag before
    // made it, for a line of either direction.
    engine.store->SetReferenceIndices(INT_MIN, INT_MIN);
    EXPECT_EQ(engine.oper->Run(), E_FAIL);
    EXPECT_EQ(MovedOf(engine, 1), moved);
    engine.store->SetReferenceIndices(0, 0);
  }
}

TEST(LinkedDragTest, AJointBetweenPairsOfMeshesMovesAsOne) {
  Engine engine; // 1 3 beside each other, 2 4 on the other side of the joint at y = 20
  engine.Add(Net(3, 3));
  engine.Add(Net(3, 3, {0, 20, 0}));
  engine.Add(Net(3, 3, {20, 0, 0}));
  engine.Add(Net(3, 3, {20, 20, 0}));
  engine.FindLinks();
  engine.Select(1, -1, 2);
  engine.DragLinked(1, -1, 2, up);
  EXPECT_THAT(ListOf(engine.chain), testing::ElementsAre(1, 3));
  // This list names the meshes across the joint, place by place as the chain: 2 faces 1 and 4
  // faces 3.
  EXPECT_THAT(ListOf(engine.lines), testing::ElementsAre(2, 4));
  for (const int mesh : {1, 3})
    EXPECT_EQ(MovedOf(engine, mesh), "02:400 12:400 22:400 ");
  for (const int mesh : {2, 4})
    EXPECT_EQ(MovedOf(engine, mesh), "00:400 10:400 20:400 ");
}

TEST(LinkedDragTest, ACornerOfFourMeshesStaysTogether) {
  Engine engine;
  for (const VEXMathPoint& at : {VEXMathPoint(0, 0, 0), {0, 20, 0}, {20, 0, 0}, {20, 20, 0}})
    engine.Add(Net(3, 3, at));
  engine.FindLinks();
  engine.Select(1, 2, 2);
  engine.DragLinked(1, 2, 2, up);
  // All four indices name the one point at (20, 20).
  EXPECT_EQ(MovedOf(engine, 1), "22:400 ");
  EXPECT_EQ(MovedOf(engine, 2), "20:400 ");
  EXPECT_EQ(MovedOf(engine, 3), "02:400 ");
  EXPECT_EQ(MovedOf(engine, 4), "00:400 ");
}

TEST(LinkedDragTest, OneMeshIsMissingOnTheFarSide) {
  Engine engine;
  engine.Add(Net(3, 3));
  engine.Add(Net(3, 3, {0, 20, 0}));
  engine.Add(Net(3, 3, {20, 20, 0})); // only beside the second one
  engine.FindLinks();
  engine.Select(1, -1, 2);
  engine.DragLinked(1, -1, 2, up);
  // The -1 keeps the place of the mesh that isn't there, so that both lists stay equally long and
  // 3 still stands in the second place.
  EXPECT_THAT(ListOf(engine.chain), testing::ElementsAre(1, -1));
  EXPECT_THAT(ListOf(engine.lines), testing::ElementsAre(2, 3));
  EXPECT_EQ(MovedOf(engine, 2), "00:400 10:400 20:400 ");
  EXPECT_EQ(MovedOf(engine, 3), "00:400 10:400 20:400 ");
}

TEST(LinkedDragTest, WhatJoinsTheMeshesToOneThatStaysBehindIsHeld) {
  Engine engine; // all points are chosen and go all the way; the line runs through 1 and 2, beside 3
  for (const VEXMathPoint& at : {VEXMathPoint(0, 0, 0), {20, 0, 0}, {0, 20, 0}})
    engine.Add(Net(3, 3, at), true);
  engine.FindLinks();
  // The selection made while adding has to outlast the drag, or not all points would go.
  engine.global->SetClearOtherSelections(0);
  engine.store->SetParameter(VEXKyCPCrossDiffusionLawId, VEXKyCPConstantLaw);
  engine.DragLinked(1, -1, 1, up);
  // Column 2 is missing because it is the joint with mesh 3, which stays. Mesh 2 touches mesh 3
  // only at (20, 20), its point 02.
  EXPECT_EQ(MovedOf(engine, 1), "00:400 01:400 10:400 11:400 20:400 21:400 ");
  EXPECT_EQ(MovedOf(engine, 2), "00:400 01:400 10:400 11:400 12:400 20:400 21:400 22:400 "); // but for the corner
  EXPECT_EQ(MovedOf(engine, 3), "");
}

TEST(LinkedDragTest, WhatOneMeshHoldsIsHeldInBoth) {
  VEXDriver hand;
  Engine engine;
  engine.Add(Net(3, 3));
  engine.Add(Net(3, 3, {20, 0, 0}));
  engine.FindLinks();
  engine.store->SetElement(1, hand.AddSurface(Net(3, 3)));
  // Level 0 holds column 0 of mesh 1. Its point 20 is also point 00 of mesh 2, which has no
  // constraint of its own but must stay as well, or the joint would open.
  engine.store->SetContinuityLevels(1, -1, -1, 0, -1); // along y = 0
  engine.Select(1, 2, -1);
  engine.DragLinked(1, 2, -1, up);
  EXPECT_EQ(MovedOf(engine, 1), "21:400 22:400 ");
  EXPECT_EQ(MovedOf(engine, 2), "01:400 02:400 ");
}
