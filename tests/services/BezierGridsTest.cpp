/*
 * Checks how surfaces and curves are turned into grids of Bezier points, how such grids are moved
 * and joined, and how they are written back and dumped. Decoding gives each arc its own points and
 * lets neighbours share the one on the joint, so n arcs of degree d take n * d + 1 points. The
 * tests on moves rely on that layout to find the joints, and those on writing back compare points
 * of the shape before and after. Waves supplies the input, and the dumps need an environment
 * variable that is set during static initialisation.
 */
#include "Model.h"

#include <cstdlib>
#include <random>

#include "VEXKyCPServices.h"
#include "VEXKyDumpMathGridOfPoints.h"
#include "VEXQMSDumpControlPoints.h"
#include "VEXSurfacicDumpController.h"

namespace {

using Grid = VEXMathGridOfPoints;

/// The dumps are asked for before anybody can ask whether they are.
const int requested = setenv("VEXDumps", "VEXKyDumpMathGridOfPoints,VEXQMSDumpControlPoints", 1);

// Points 10 apart in both directions, with a height that follows a sine. For instance point (1, 0)
// is (10, 0, 2.52). As no two points coincide, a swapped or turned grid can't pass for the right
// one.
Grid Waves(int rows, int columns) {
  Grid grid(rows, columns);
  for (int i = 0; i < rows; ++i)
    for (int j = 0; j < columns; ++j)
      grid(i, j) = {10.0 * i, 10.0 * j, 3 * std::sin(i + 2.0 * j)};
  return grid;
}

class BezierGrids : public Model {
protected:
  struct Decoded {
    HRESULT result;
    Grid grid;
    // Starts at -1, a degree that no case expects. The failing cases expect 0, so decoding has to
    // write the degrees even when it fails.
    int u = -1, v = -1;
  };
  // Returns the grid along with the result code, so that callers can check what a failure leaves
  // behind.
  static Decoded Decode(VEXGeometry* geometry) {
    Decoded decoded;
    decoded.result = VEXKyCPServices::DecodeBezierGeometryGrid(geometry, decoded.grid, decoded.u, decoded.v);
    return decoded;
  }
};

} // namespace

// With degree 3 and 3 arcs along the rows, degree 2 and 3 arcs along the columns, 6 by 5 poles
// become 3 * 3 + 1 = 10 rows and 3 * 2 + 1 = 7 columns. A curve is a grid of one column with
// degree 0 across. The curve on a surface differs: it gives 6 rows, as many as it has poles, and
// no degrees.
TEST_F(BezierGrids, HaveTheShapeOfTheirPatches) {
  const Grid waves = Waves(6, 5);
  std::vector<double> weights(30, 1), uv;
  // One weight that differs from the rest makes the surface truly rational; with equal weights it
  // would have the shape of the plain one.
  weights[7] = 3;
  for (int i = 0; i < 6; ++i)
    uv.insert(uv.end(), {0.1 * i, 0.05 * i * i});
  VEXNurbsSurface* surface =
      factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(2, 0, 3), 0, waves, nullptr);
  const VEXMathSetOfPoints row(6, waves.GetPointArray());
  const struct {
    const char* name;
    VEXGeometry* geometry;
    HRESULT result;
    int rows, columns, u, v;
  } cases[] = {
      {"surface", surface, S_OK, 10, 7, 3, 2},
      {"one patch", factory.CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(4), 0, waves, nullptr), S_OK, 6, 5, 5,
       4},
      {"one row of patches", factory.CreateNurbsSurface(VEXKnotVector(5), VEXKnotVector(3, 0, 2), 0, waves, nullptr),
       S_OK, 6, 7, 5, 3},
      {"rational", factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(4), 1, waves, weights.data()), S_OK,
       10, 5, 3, 4},
      {"curve", factory.CreateNurbsCurve(VEXKnotVector(3, 0, 3), 0, row, nullptr), S_OK, 10, 1, 3, 0},
      {"arc", factory.CreateNurbsCurve(VEXKnotVector(5), 0, row, nullptr), S_OK, 6, 1, 5, 0},
      {"curve on a surface", factory.CreatePNurbs(VEXKnotVector(3, 0, 3), 0, uv.data(), nullptr, surface), S_OK, 6, 1,
       0, 0},
      {"plane", factory.CreatePlane(VEXMathPlane()), E_FAIL, 0, 0, 0, 0},
      {"nothing", nullptr, E_FAIL, 0, 0, 0, 0}};
  // Counted after the table has created its geometry. Decoding may work with objects of its own
  // but has to leave the factory with as many as before.
  const int before = factory.GetNumberOfObjects();
  for (const auto& [name, geometry, result, rows, columns, u, v] : cases) {
    const Decoded decoded = Decode(geometry);
    EXPECT_EQ(decoded.result, result) << name;
    EXPECT_EQ(decoded.grid.GetNbRows(), rows) << name;
    EXPECT_EQ(decoded.grid.GetNbColumns(), columns) << name;
    EXPECT_EQ(decoded.u, u) << name;
    EXPECT_EQ(decoded.v, v) << name;
    EXPECT_EQ(factory.GetNumberOfObjects(), before) << name;
  }
}

TEST(TensorMoves, FollowTheFirstMoveOfAGroup) {
  for (const unsigned char withMoved : {0, 1}) {
    // With degree 3, seven points make two patches per direction that meet at index 3. Points 2 to
    // 4 around that joint belong together and have to move as one.
    Grid points(7, 7), tensor(7, 7);
    VEXKyCPServices::CreateTensorMatrix(points, 3, 3, tensor);
    VEXListValVEXMathVector moves;
    VEXRawCollint rows, columns;
    // The first element names the type for the whole list. Moves (2, 2) and (4, 4) fall in the
    // same group, so 5 wins over the later 9; (0, 0) stands alone; row 99 is outside the grid and
    // has to be passed over.
    for (const auto [row, column, z] : {std::array{2, 2, 5}, {4, 4, 9}, {0, 0, 3}, {99, 0, 1}}) {
      moves.Append(VEXMathVector(0, 0, z));
      rows.Append(row);
      columns.Append(column);
    }
    // With withMoved at 0 the points named by the moves stay where they are and just their
    // followers change: (3, 3) rises by 5 while (2, 2) and (0, 0) keep 0.
    VEXKyCPServices::ModifyCPBezierWithTensor(moves, rows, columns, tensor, points, withMoved);
    EXPECT_EQ(points(3, 3).z, 5);
    EXPECT_EQ(points(2, 2).z, withMoved ? 5 : 0);
    EXPECT_EQ(points(4, 4).z, withMoved ? 5 : 0);
    EXPECT_EQ(points(0, 0).z, withMoved ? 3 : 0);
    EXPECT_EQ(points(1, 1).z, 0);
  }
}

TEST(TensorMoves, KeepJointsSmooth) {
  // A fixed seed, so a failure comes back with the same moves on the next run.
  std::mt19937 random(7);
  for (const auto [degreeU, degreeV, nu, nv] :
       {std::array{3, 3, 2, 2}, {3, 3, 4, 3}, {4, 5, 3, 3}, {5, 5, 3, 2}, {6, 3, 1, 4}, {3, 0, 4, 1}}) {
    // The last case, degree 0 with one patch across, gives a single column, which is the grid of a
    // curve.
    const int rows = nu * degreeU + 1, columns = nv * degreeV + 1;
    for (int turn = 0; turn < 30; ++turn) {
      Grid moved(rows, columns), tensor(rows, columns);
      VEXKyCPServices::CreateTensorMatrix(moved, degreeU, degreeV, tensor);
      VEXListValVEXMathVector moves;
      VEXRawCollint r, c;
      for (int k = 0; k < 3; ++k) {
        moves.Append({1.0 + k, 0, 7});
        // The remainder is taken unsigned, which keeps the index between 0 and rows - 1.
        r.Append(static_cast<int>(random() % static_cast<unsigned>(rows)));
        c.Append(static_cast<int>(random() % static_cast<unsigned>(columns)));
      }
      VEXKyCPServices::ModifyCPBezierWithTensor(moves, r, c, tensor, moved, 1);
      // The difference between the steps after and before a point, which is zero when the point is
      // the middle of its neighbours. If just the joint moved by (1, 0, 7), the steps would be
      // opposite and the result 14.14; if all three move alike it is 0.
      const auto kink = [&](int i, int j, int di, int dj) {
        return ((moved(i + di, j + dj) - moved(i, j)) - (moved(i, j) - moved(i - di, j - dj))).Norm();
      };
      for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j) {
          const bool isJointU = i % degreeU == 0 && i > 0 && i < rows - 1;
          // Testing degreeV first avoids a remainder by zero for the curve. Border rows and
          // columns are no joints, which also keeps the neighbours that kink reads inside the
          // grid.
          const bool isJointV = degreeV && j % degreeV == 0 && j > 0 && j < columns - 1;
          EXPECT_EQ(isJointU ? kink(i, j, 1, 0) : 0, 0) << degreeU << nu << " at " << i << " " << j;
          EXPECT_EQ(isJointV ? kink(i, j, 0, 1) : 0, 0) << degreeV << nv << " at " << i << " " << j;
        }
    }
  }
}

// Grids beside each other

TEST(JoinedGrids, AreTurnedBesideTheirNeighbour) {
  // Both halves hold row 3 of the whole, so 4 + 4 rows join to 7. That common line is what the
  // joining has to find.
  const Grid whole = Waves(7, 4);
  Grid upper(4, 4), lower(4, 4);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j)
      upper(i, j) = whole(i, j), lower(i, j) = whole(3 + i, j);
  // Gives the upper half with rows and columns swapped, with the rows in reverse, both or neither.
  // With transpose and reverse, upper(0, j) lands at grid(j, 3).
  const auto turned = [&](bool transpose, bool reverse) {
    Grid grid(4, 4);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 4; ++j)
        (transpose ? grid(j, reverse ? 3 - i : i) : grid(reverse ? 3 - i : i, j)) = upper(i, j);
    return grid;
  };
  for (const bool transpose : {false, true})
    for (const bool reverse : {false, true}) {
      // The lower half comes first in the list, and the result still has to read like the whole:
      // both the turn of the second grid and the order have to be worked out.
      Grid first = lower, second = turned(transpose, reverse), joined;
      VEXListPtrVEXMathGridOfPoints grids;
      grids.Append(&first);
      grids.Append(&second);
      ASSERT_EQ(VEXKyCPServices::ConcatenGridsPoints(grids, joined), S_OK);
      // Checks both sizes at once, 7 rows and 4 columns as 74, before the loop reads the points.
      ASSERT_EQ(joined.GetNbRows() * 10 + joined.GetNbColumns(), 74);
      for (int i = 0; i < 7; ++i)
        for (int j = 0; j < 4; ++j)
          EXPECT_EQ(joined(i, j), whole(i, j)) << i << j << transpose << reverse;
    }
  // All its points are zero, so it has no line in common with the upper half. The empty list is
  // tried before it.
  Grid narrow(4, 3), joined;
  VEXListPtrVEXMathGridOfPoints grids;
  EXPECT_EQ(VEXKyCPServices::ConcatenGridsPoints(grids, joined), E_FAIL);
  grids.Append(&upper);
  grids.Append(&narrow);
  EXPECT_EQ(VEXKyCPServices::ConcatenGridsPoints(grids, joined), E_FAIL);
}

TEST(JoinedGrids, LinesAreEqualInEitherOrder) {
  const Grid grid = Waves(4, 3);
  Grid reversed(3, 4); // its rows are the columns, from the end
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 3; ++j)
      reversed(j, 3 - i) = grid(i, j);
  int orientation = 0;
  // The index given as -1 is the one that runs. Here column 1 of the grid, 4 points, meets row 1
  // of the other, which holds the same points from the end: equal, with orientation -1.
  EXPECT_EQ(VEXKyCPServices::IsLineEqual(grid, -1, 1, reversed, 1, -1, orientation), 1);
  EXPECT_EQ(orientation, -1);
  EXPECT_EQ(VEXKyCPServices::IsLineEqual(grid, -1, 1, grid, -1, 1, orientation), 1);
  EXPECT_EQ(orientation, 1);
  EXPECT_EQ(VEXKyCPServices::IsLineEqual(grid, 1, -1, reversed, 1, -1, orientation), 0); // 3 against 4
  // With -1 for both indices no line is chosen, and the answer is 0 even for a grid against
  // itself.
  EXPECT_EQ(VEXKyCPServices::IsLineEqual(grid, -1, -1, grid, -1, -1, orientation), 0);
}

// Dumps

TEST(GridDumps, WriteWhatIsAskedFor) {
  // setenv gives 0 on success; without the variable the comparisons below would mean nothing.
  ASSERT_EQ(requested, 0);
  Grid grid(2, 2);
  grid(0, 1) = {1, 2.5, -3};
  const auto last = [] { return std::string(VEXSurfacicDumpController::GetLast().ConvertToChar()); };
  const auto point = [](const std::string& indent, const char* node, const char* x, const char* y, const char* z) {
    return indent + node + "\n" + indent + "  X = " + x + "\n" + indent + "  Y = " + y + "\n" + indent + "  Z = " + z +
           "\n";
  };
  VEXQMSDumpControlPoints dump;
  // Dumped before any grid is set, it still writes a header, with an empty name and -1 as the
  // number.
  dump.Dump();
  EXPECT_EQ(last(), "ControlPointGrid_\n  DumperName = VEXQMSDumpControlPoints\n  NumGrid = -1\n");
  dump.SetControlPoints(4, grid, "EndManip");
  dump.Dump();
  // The points follow row by row, so the one set at (0, 1) is the second of four.
  EXPECT_EQ(last(), "ControlPointGrid_EndManip\n  DumperName = VEXQMSDumpControlPoints\n  NumGrid = 4\n" +
                        point("  ", "Point", "0", "0", "0") + point("  ", "Point", "1", "2.5", "-3") +
                        point("  ", "Point", "0", "0", "0") + point("  ", "Point", "0", "0", "0"));
  Grid one(1, 1);
  VEXKyDumpMathGridOfPoints list;
  // A null grid keeps its place in the list and is written as a Grid_ node without points.
  list.Add(nullptr);
  list.Add(&one);
  list.Dump();
  EXPECT_EQ(last(), "___MathGridOfPoints___\n  MathGridOfPoints_Param_Dumper = VEXSDumpMathGridOfPoints\n  Grid_\n"
                    "  Grid_\n" +
                        point("    ", "Point_", "0", "0", "0"));
}

TEST_F(BezierGrids, WrittenBackTheyLeaveTheShapeAsItIs) {
  std::vector<double> weights;
  for (int k = 0; k < 30; ++k)
    weights.push_back(1 + k % 7 * 0.3);
  // Multiplicities 4, 2 and 4 with degree 3 leave 10 - 4 = 6 poles, the rows of Waves(6, 5). The
  // inner knot is double, so writing back has to respect multiplicities as well as knots.
  const VEXKnotVector u(3, {0, 0.3, 1}, {4, 2, 4}), v(2, 0, 3);
  for (const bool isRational : {false, true}) {
    const double* own = isRational ? weights.data() : nullptr;
    VEXNurbsSurface* surface = factory.CreateNurbsSurface(u, v, isRational, Waves(6, 5), own);
    const auto evaluate = [&] {
      std::vector<VEXMathPoint> points;
      // The parameter 0.3 lies on the double knot, where two arcs meet, and the others lie inside
      // the arcs.
      for (const double at : {0.1, 0.3, 0.6, 0.9})
        for (const double across : {0.2, 0.5, 0.8})
          points.push_back(surface->EvalPoint(surface->CreateParam(at, across)));
      return points;
    };
    const std::vector<VEXMathPoint> before = evaluate();
    const Grid patches = Decode(surface).grid;
    // Two arcs of degree 3 and three of degree 2 both give 7 points.
    ASSERT_EQ(patches.GetNbRows() * patches.GetNbColumns(), 7 * 7);
    // The knots and weights of the surface go along with the patches, since the poles have to be
    // found again for exactly these.
    EXPECT_EQ(VEXKyCPServices::ModifyGeometry(surface, patches, &u, &v, isRational, own, 1, 1), S_OK);
    const std::vector<VEXMathPoint> after = evaluate();
    for (std::size_t i = 0; i < before.size(); ++i)
      EXPECT_NEAR(before[i].DistanceTo(after[i]), 0, 1e-9) << isRational << ' ' << i;
  }
}

TEST_F(BezierGrids, HoldAllArcsOfACurveOfWhichAPartIsInUse) {
  const VEXKnotVector knots(3, 0, 4);
  const Grid waves = Waves(7, 1);
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(knots, 0, {7, waves.GetPointArray()}, nullptr);
  // Limits the curve to a part that cuts through its arcs. Decoding must still give all four arcs,
  // 4 * 3 + 1 = 13 points, or the poles beyond the limits couldn't be written back.
  curve->SetLimits({curve->CreateParam(0.1), curve->CreateParam(0.6)});
  // Taken at 0.4, inside the limits, so the same point can be compared after writing.
  const VEXMathPoint before = curve->EvalPoint(curve->CreateParam(0.4));
  const Grid arcs = Decode(curve).grid;
  EXPECT_EQ(arcs.GetNbRows(), 13);
  EXPECT_EQ(VEXKyCPServices::ModifyGeometry(curve, arcs, &knots, nullptr, 0, nullptr, 1, 1), S_OK);
  EXPECT_NEAR(curve->EvalPoint(curve->CreateParam(0.4)).DistanceTo(before), 0, 1e-9);
}
