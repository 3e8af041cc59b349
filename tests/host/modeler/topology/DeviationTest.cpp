/*
 * Measures how far one body strays from another, on shapes whose distances can mostly be worked
 * out by hand. Small helpers build the shapes, a table pairs two of them with the expected
 * distance, and a loop wraps both in a fresh factory and compares. The distance runs one way, from
 * the first body to the second, so swapping a pair can change it: filling the hole gives 6,
 * cutting it 0.05.
 */
#include <Geom_BSplineSurface.hxx>
#include <gtest/gtest.h>

#include "Bodies.h"
#include "VEXBodyDeviation.h"
#include "VEXKernelBridge.h"

namespace {

TopoDS_Shape DrilledPlate(double thickness, double hole) {
  const TopoDS_Shape plate = BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 40, 30, thickness).Shape();
  if (hole == 0)
    return plate;
  // The drill starts 1 below the plate and ends 1 above it, so its end faces do not coincide with
  // faces of the plate.
  const gp_Ax2 axis(gp_Pnt(20, 15, -1), gp::DZ());
  return BRepAlgoAPI_Cut(plate, BRepPrimAPI_MakeCylinder(axis, hole, thickness + 2).Shape()).Shape();
}
TopoDS_Shape Segment(const gp_Pnt& from, const gp_Pnt& to) { return BRepBuilderAPI_MakeEdge(from, to).Shape(); }
TopoDS_Shape Tube(double radius) { return BRepPrimAPI_MakeCylinder(radius, 30).Shape(); }
TopoDS_Shape Ball(double radius) { return BRepPrimAPI_MakeSphere(radius).Shape(); }
/// Flat, of 40 x 40 control points. One amid a border is moved.
TopoDS_Shape Sheet(const gp_Vec& move) {
  constexpr int points = 40, degree = 3, arcs = points - degree;
  TColgp_Array2OfPnt poles(1, points, 1, points);
  for (int i = 1; i <= points; ++i)
    for (int j = 1; j <= points; ++j)
      poles(i, j) = gp_Pnt(10 * i, 10 * j, 0);
  // This pole is in the last row, so the border itself moves. Its cubic weight along the border
  // peaks at 2/3, hence a lift of 9 raises the border by 6.
  poles(points, 18).Translate(move);
  TColStd_Array1OfReal knots(0, arcs);
  TColStd_Array1OfInteger times(0, arcs);
  for (int i = 0; i <= arcs; ++i) {
    knots(i) = i;
    // The end knots count fourfold: 36 + 2 * 4 = 44, which is 40 poles + degree + 1.
    times(i) = i % arcs ? 1 : degree + 1;
  }
  const Handle(Geom_BSplineSurface) sheet = new Geom_BSplineSurface(poles, knots, knots, times, times, degree, degree);
  return BRepBuilderAPI_MakeFace(sheet, 1e-7).Shape();
}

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
      {"a border that rises", Sheet({0, 0, 9}), Sheet({}), 6},
      {"a border that is drawn in", Sheet({-9, 0, 0}), Sheet({}), 5.998},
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
