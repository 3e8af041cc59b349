/*
 * Checks the edits that work on a whole grid: projection, symmetry, harmonising and smoothing.
 * Each takes the engine's mesh, the chosen points and the parameters in the store, and writes to a
 * grid of the caller's. The zero moves passed to SetMove drag nothing; they name the point that an
 * edit starts from. Expected points follow from nets with a spacing of 10.
 */
#include "Nets.h"
#include "VEXDriver.h"
#include "VEXGeoFactory.h"
#include "VEXKyCPServices.h"

namespace {

VEXMathGridOfPoints Bumpy(int rows, int columns) {
  VEXMathGridOfPoints grid = Net(rows, columns);
  // Every third point of the array is raised, whatever its row, so that neighbouring rows differ.
  for (int k = 0; k < rows * columns; ++k)
    grid.GetPointArray()[k].z = k % 3 == 1 ? 6 : 0;
  return grid;
}

} // namespace

TEST(GridEditsTest, ProjectionGoesTheWayOfTheSupport) {
  const VEXMathPlane level({0, 0, 2}, VEXMathDirection(1, 0, 0), VEXMathDirection(0, 1, 0));
  VEXMathGridOfPoints grid = Net(3, 3, {}, {1, 0, 0}, {0, 1, 1}); // rises along the columns
  const struct {
    int support, id;
    VEXMathPoint expected;
  } cases[] = {{0, 16, {10, 10, 2}}, {1, 16, {10, 2, 2}}, {0, 15, {0, 0, 10}}};
  for (const auto& c : cases) {
    Engine engine;
    engine.Add(grid);
    engine.Select(1, 1, 1);
    engine.store->SetParameter(VEXKyCPSupportId, c.support);
    VEXMathGridOfPoints result;
    EXPECT_EQ(engine.oper->Project(1, c.id, level, result), S_OK);
    EXPECT_NEAR(result(1, 1).DistanceTo(c.expected), 0, 1e-9);
    EXPECT_EQ(result(0, 0), grid(0, 0));
    EXPECT_EQ(engine.Grid(1)(1, 1), grid(1, 1)); // the engine's own waits
    // A mesh line in the plane's own direction never reaches it.
    EXPECT_EQ(engine.oper->Project(2, c.id, level, result), E_FAIL);
  }
}

TEST(GridEditsTest, AlongTheSightInAPartShownTurned) {
  VEXDriver hand;
  hand.Place(VEXMathTransformation(VEXMathOIJK, VEXMathAxis({50, 0, 0}, {0, 0, 1}, {0, 1, 0}, {-1, 0, 0})));
  hand.Look({0, 0, -1}, {0, 1, 0});
  Engine engine;
  engine.Add(Net(2, 2));
  engine.Select(1, 1, 1);
  engine.store->SetParameter(VEXKyCPSupportId, 5);
  VEXMathGridOfPoints result; // the scene's Z is the part's X
  // Along the part's X, (10, 10, 0) meets the plane x + z = 0 at (0, 10, 0). Along the plane's
  // normal it would be (5, 10, -5), so the sight must have been turned into the part.
  EXPECT_EQ(engine.oper->Project(1, 16, VEXMathPlane({0, 0, 0}, VEXMathDirection(1, 0, 1)), result), S_OK);
  EXPECT_NEAR(result(1, 1).DistanceTo({0, 10, 0}), 0, 1e-6);
}

TEST(GridEditsTest, SymmetryFollowsTheSurface) {
  VEXDriver hand;
  Engine engine;
  const VEXMathGridOfPoints grid = Bumpy(3, 4);
  engine.Add(grid, true);
  engine.store->SetElement(1, hand.AddSurface(grid));
  engine.store->SetSymmetryPlane(hand.Factory()->CreatePlane(VEXMathPlane({0, 15, 0}, VEXMathDirection(0, 1, 0))));
  // The point in column 3 tells which half is kept: columns 2 and 3 are copied onto 1 and 0.
  engine.oper->SetMove(1, 0, 3, 0, {});
  VEXMathGridOfPoints result;
  EXPECT_EQ(engine.oper->ApplySymmetry(1, result), S_OK);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 4; ++j)
      EXPECT_EQ(result(i, j).z, grid(i, std::max(j, 3 - j)).z) << i << j;
}

TEST(GridEditsTest, HarmonisingFlattensOrBlends) {
  VEXMathGridOfPoints wave = Net(5, 5);
  // Row 2 is raised by 4 and column 2 by 2, so they cross at 6. The point (2, 1) is also pushed 1
  // mm out of its row.
  for (int k = 0; k < 25; ++k)
    wave(k / 5, k % 5).z = (k / 5 == 2 ? 4 : 0) + (k % 5 == 2 ? 2 : 0);
  wave(2, 1) += VEXMathVector(1, 0, 0);
  const auto harmonize = [&](int mode, int row, int column, VEXMathGridOfPoints& result) {
    // A new engine for each call, so that no mode works on the result of another.
    Engine engine;
    engine.Add(wave);
    engine.store->SetParameter(VEXKyCPHarmonizationModeId, mode);
    engine.oper->SetMove(1, row, column, 0, {});
    return engine.oper->Harmonize(1, result);
  };
  VEXMathGridOfPoints result;
  EXPECT_EQ(harmonize(VEXKyCPBlend, 0, 0, result), S_OK);
  EXPECT_NEAR(result(2, 1).DistanceTo({20, 10, 4}), 0, 1e-9);
  // The border alone leads to this height: 4 from the ends of the row plus 2 from the ends of the
  // column.
  EXPECT_NEAR(result(2, 2).DistanceTo({20, 20, 6}), 0, 1e-9);
  EXPECT_EQ(result(2, 0), wave(2, 0));

  EXPECT_EQ(harmonize(VEXKyCPThreePointPlanes, 2, 2, result), S_OK);
  EXPECT_NEAR(result(2, 1).DistanceTo({20, 10, 4}), 0, 1e-9); // into the upright plane of its row
  // The point lies neither in row 2 nor in column 2 of the named point, so it stays.
  EXPECT_EQ(result(1, 1), wave(1, 1));
  EXPECT_EQ(harmonize(VEXKyCPThreePointPlanes, 0, 2, result), E_FAIL); // the end of its column

  EXPECT_EQ(harmonize(VEXKyCPMeanPlanes, 0, 0, result), S_OK);
  // The normal comes from points 0, 1 and 2, which satisfy the check by construction. Points 3 and
  // 4 show whether the row is flat.
  const VEXMathVector normal = (result(2, 1) - result(2, 0)) ^ (result(2, 2) - result(2, 0));
  for (int j = 0; j < 5; ++j)
    EXPECT_NEAR(normal * (result(2, j) - result(2, 0)), 0, 1e-6);
  EXPECT_EQ(harmonize(VEXKyCPNoHarmonization, 0, 0, result), S_OK);
  EXPECT_EQ(result(2, 1), wave(2, 1));
}

TEST(GridEditsTest, SmoothingTakesUpTheMeshAsItStands) {
  VEXDriver hand;
  const VEXMathGridOfPoints drawn = Bumpy(6, 5);
  for (const bool isCurve : {false, true}) {
    Engine engine;
    VEXMathGridOfPoints dragged = isCurve ? Bumpy(6, 1) : drawn;
    dragged(0, 0) += VEXMathVector(0, 0, 50); // not in the feature yet
    engine.Add(dragged);
    engine.store->SetElement(1, isCurve ? hand.AddCurve({drawn.GetPointArray(), drawn.GetPointArray() + 6})
                                        : hand.AddSurface(drawn));
    for (int i = 1; i < 5; ++i)
      engine.Select(1, i, 0);
    const int before = hand.Factory()->GetNumberOfObjects();
    VEXMathGridOfPoints result;
    ASSERT_EQ(engine.oper->Smooth(1, result), S_OK);
    EXPECT_EQ(hand.Factory()->GetNumberOfObjects(), before);
    EXPECT_EQ(result(0, 0), dragged(0, 0));
    // The pull comes from the corner raised by 50, which is in the engine's mesh but not in the
    // feature. Smoothing the feature's own points would miss it.
    EXPECT_GT(result(1, 0).z, dragged(1, 0).z + 1);
    const auto bend = [](const VEXMathGridOfPoints& grid) {
      double sum = 0;
      // Adds up the second differences, which are 0 on a straight line. The surface's dragged
      // heights 50, 0, 6, 0, 0, 6 give 56 + 12 + 6 + 6 = 80.
      for (int i = 1; i < 5; ++i)
        sum += std::abs(grid(i - 1, 0).z - 2 * grid(i, 0).z + grid(i + 1, 0).z);
      return sum;
    };
    EXPECT_LT(bend(result), bend(dragged));
    EXPECT_EQ(engine.oper->Smooth(2, result), E_FAIL);
  }
}
