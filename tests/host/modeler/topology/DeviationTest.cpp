#include <gtest/gtest.h>

#include "Bodies.h"
#include "VEXBodyDeviation.h"
#include "VEXKernelBridge.h"

namespace {

TopoDS_Shape DrilledPlate(double thickness, double hole) {
  const TopoDS_Shape plate = BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 40, 30, thickness).Shape();
  if (hole == 0)
    return plate;
  const gp_Ax2 axis(gp_Pnt(20, 15, -1), gp::DZ());
  return BRepAlgoAPI_Cut(plate, BRepPrimAPI_MakeCylinder(axis, hole, thickness + 2).Shape()).Shape();
}
TopoDS_Shape Segment(const gp_Pnt& from, const gp_Pnt& to) { return BRepBuilderAPI_MakeEdge(from, to).Shape(); }
TopoDS_Shape Tube(double radius) { return BRepPrimAPI_MakeCylinder(radius, 30).Shape(); }
TopoDS_Shape Ball(double radius) { return BRepPrimAPI_MakeSphere(radius).Shape(); }

} // namespace

TEST(BodyDeviation, OfBodiesOfEveryKind) {
  const struct {
    const char* name;
    TopoDS_Shape body, from;
    double expected;
  } cases[] = {
      {"the same", DrilledPlate(5, 6), DrilledPlate(5, 6), 0},
      {"a hole that is filled", DrilledPlate(0.1, 0), DrilledPlate(0.1, 6), 6},
      {"a hole that is cut", DrilledPlate(0.1, 6), DrilledPlate(0.1, 0), 0.05}, // its wall
      {"thicker", DrilledPlate(7, 0), DrilledPlate(5, 0), 2},
      {"round the seam", Tube(11), Tube(10), 1},
      {"closed at its poles", Ball(12), Ball(10), 2},
      {"a curve", Segment({0, 0, 0}, {10, 0, 0}), Segment({0, 3, 0}, {10, 0, 0}), 10 * 3 / std::sqrt(109)},
      {"a curve over a shell", Segment({5, 5, 9}, {5, 25, 9}), DrilledPlate(5, 0), 4},
      {"a point", BRepBuilderAPI_MakeVertex({20, 15, 0}).Shape(), DrilledPlate(0.1, 6), 6},
  };
  for (const auto& [name, body, from, expected] : cases) {
    VEXGeoFactory factory;
    const auto deviation = VEXFindDeviation(VEXBodyOf(&factory, body), VEXBodyOf(&factory, from), 10);
    ASSERT_TRUE(deviation) << name;
    EXPECT_NEAR(deviation->distance, expected, 1e-3) << name;
    EXPECT_NEAR(deviation->point.DistanceTo(deviation->foot), deviation->distance, 1e-9) << name;
  }
}
