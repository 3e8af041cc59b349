/*
 * Runs the border checker on two flat faces, one with a plain border and one whose border crosses
 * itself, and compares its verdicts.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <gp_Pln.hxx>

#include "VEXFaceBoundaryIntersectionChecker.h"
#include "VEXKernelBridge.h"

TEST(CrossedBordersTest, AreFound) {
  VEXGeoFactory factory;
  const struct {
    double x[4];
    int crosses;
  } cases[] = {{{0, 9, 9, 0}, 0}, {{0, 9, 0, 8}, 1}}; // a square, and one turned over like an hourglass
  for (const auto& c : cases) {
    // In the second case the side from (9, 0) to (0, 9) cuts the closing side from (8, 9) to (0,
    // 0).
    BRepBuilderAPI_MakePolygon border(gp_Pnt(c.x[0], 0, 0), gp_Pnt(c.x[1], 0, 0), gp_Pnt(c.x[2], 9, 0),
                                      gp_Pnt(c.x[3], 9, 0), true);
    const std::unique_ptr<VEXFaceBoundaryIntersectionChecker> checker(VEXCreateFaceBoundaryIntersectionChecker(
        VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(), border.Wire()))));
    checker->Run();
    EXPECT_EQ(checker->GetLogicalResult(), c.crosses);
  }
}
