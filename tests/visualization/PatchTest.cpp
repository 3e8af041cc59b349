/*
 * These tests build rectangular patches from three points or from two points and two directions,
 * and check the grid of points, the lengths of the sides and the drawing. ExpectSpan compares the
 * four outer points of the grid, so the number of points between them does not matter. The last
 * test draws a patch and writes the line types and texts it sees as one line.
 */
#include "Looks.h"

#include "VEXDriver.h"
#include "VEXKy3DPatchRep.h"

namespace {

class PatchTest : public testing::Test {
protected:
  /// The corners and the lengths of both sides.
  static void ExpectSpan(const VEXKy3DPatchRep& patch, const std::vector<VEXMathPoint>& corners) {
    // A patch that cannot be spanned has no grid, and the assertion then leaves before the pointer
    // is used.
    const VEXMathGridOfPoints* grid = patch.GetPatchGrid();
    ASSERT_TRUE(grid);
    const int row = grid->GetNbRows() - 1, column = grid->GetNbColumns() - 1;
    // The corners go round: along the rows first, then the columns. The first length is therefore
    // from corner 0 to 1 and the second from 0 to 3.
    const VEXMathPoint found[] = {(*grid)(0, 0), (*grid)(row, 0), (*grid)(row, column), (*grid)(0, column)};
    for (std::size_t i = 0; i < 4; ++i)
      EXPECT_LT(found[i].DistanceTo(corners[i]), 1e-9) << "corner " << i;
    double first, second;
    patch.GetPatchLengths(first, second);
    EXPECT_NEAR(first, corners[0].DistanceTo(corners[1]), 1e-9);
    EXPECT_NEAR(second, corners[0].DistanceTo(corners[3]), 1e-9);
  }
  VEXDriver hand; // whose units the lengths have
  const VEXMathPoint origin, right{10, 0, 0}, top{4, 5, 0}, corner{10, 6, 0};
};

TEST_F(PatchTest, ThreePointsGiveASideAndTheDistanceFromIt) {
  // The second point gives only the direction of the side. Its length comes from the third point,
  // whose foot on it is (4, 0, 0), and the height is 5.
  ExpectSpan(VEXKy3DPatchRep(origin, right, top, 3, 2, 0, 0), {origin, {4, 0, 0}, top, {0, 5, 0}});
  // The flag mirrors the patch at the side, so the height becomes 10.
  ExpectSpan(VEXKy3DPatchRep(origin, right, top, 3, 2, 1, 0), {{0, -5, 0}, {4, -5, 0}, top, {0, 5, 0}});
  ExpectSpan(VEXKy3DPatchRep(origin, right, right, 3, 3, 0, 0), {origin, right, right, origin});
}

TEST_F(PatchTest, TwoPointsAreCornersOrTheMiddleAndACorner) {
  ExpectSpan(VEXKy3DPatchRep(origin, corner, VEXMathI, VEXMathJ, 2, 4, 0, 0), {origin, right, corner, {0, 6, 0}});
  ExpectSpan(VEXKy3DPatchRep(origin, corner, VEXMathI, VEXMathJ, 4, 2, 1, 0),
             {{-10, -6, 0}, {10, -6, 0}, corner, {-10, 6, 0}});
  // No grid comes from points on one axis, from equal points or from a single row.
  EXPECT_FALSE(VEXKy3DPatchRep(origin, right, VEXMathI, VEXMathJ, 3, 3, 0, 1).GetPatchGrid());
  EXPECT_FALSE(VEXKy3DPatchRep(origin, origin, VEXMathI, VEXMathJ, 3, 3, 0, 1).GetPatchGrid());
  EXPECT_FALSE(VEXKy3DPatchRep(origin, corner, VEXMathI, VEXMathJ, 1, 3, 0, 1).GetPatchGrid());
}

TEST_F(PatchTest, ItShowsItsOutlineItsInnerLinesAndItsLengths) {
  VEXVizViewer viewer(800, 600);
  auto* patch = new VEXKy3DPatchRep(origin, corner, VEXMathI, VEXMathJ, 4, 3, 0, 1);
  viewer.AddRep(patch);
  viewer.Draw();
  std::string seen;
  for (const VEXDrawnItem& item : viewer.GetDrawnItems()) {
    EXPECT_EQ(item.attributes.GetColor(), 240u);
    seen +=
        item.kind == VEXDrawnItem::Writing ? item.text.ConvertToChar() : std::to_string(item.attributes.GetLineType());
    seen += ' ';
  }
  // The outline has type 1. 4 by 3 points leave two inner rows and one inner column, hence three
  // lines of type 3.
  EXPECT_EQ(seen, "1 3 3 3 L1=10mm L2=6mm ");
  const VEXEventScope scope;
  patch->Destroy();
}

} // namespace
