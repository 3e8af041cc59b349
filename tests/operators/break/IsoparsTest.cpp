/*
 * Draws the knot lines of surfaces and projects a wire onto a face, then compares the number of
 * pieces and their total length with figures worked out by hand. Both operators are constructed,
 * run and then asked for their result. Fetched bodies belong to the caller, and the number of
 * objects in the factory before and after shows whether one was left behind.
 */
#include "IsoparamShapes.h"
#include "VEXKyIsoparsOperator.h"
#include "VEXKyProjectionOper.h"
#include "VEXKyTopologyServices.h"

#include <BRepBuilderAPI_NurbsConvert.hxx>

namespace {

class Isopars : public IsoparamShapes {
protected:
  VEXTopData data;
  /// Four spans in u and two in v, 100 by 100, with a round hole in the middle, if wanted.
  VEXBody* Sheet(bool hasHole) {
    // For degree 3 a pole sits at the mean of three successive knots, for example (0 + 0 + 25) / 3
    // = 25 / 3. So x and y run evenly with u and v, and the knot lines fall at x = 0, 25, 50, 75,
    // 100 and y = 0, 50, 100.
    const double x[] = {0, 25. / 3, 25, 50, 75, 100 - 25. / 3, 100}, y[] = {0, 50. / 3, 50, 100 - 50. / 3, 100};
    VEXMathGridOfPoints grid(7, 5);
    for (int i = 0; i < 7; ++i)
      for (int j = 0; j < 5; ++j)
        grid(i, j) = {x[i], y[j], 0};
    const VEXNurbsSurface* surface =
        factory.CreateNurbsSurface(VEXKnotVector(3, 0, 4), VEXKnotVector(3, 0, 2), 0, grid, nullptr);
    const TopoDS_Shape face = BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 1e-7).Face();
    return BodyOf(hasHole ? BRepAlgoAPI_Cut(face, Column(50, 50, 20)).Shape() : face);
  }
  double LengthOf(const VEXListPtrVEXBody& wires) {
    double length = 0;
    for (const VEXBody* wire : wires)
      for (const VEXEdge* edge : All<VEXEdge>(wire))
        length += edge->GetLength();
    return length;
  }
};

} // namespace

TEST_F(Isopars, EachKnotHasItsLineAndAHoleInterruptsIt) {
  for (const bool hasHole : {false, true}) {
    VEXBody* sheet = Sheet(hasHole);
    const int before = factory.GetNumberOfObjects();
    VEXListPtrVEXBody lines;
    {
      // The copy is made before the run and still yields the lines, so both share one result; the
      // lines must then outlive the two operators.
      VEXKyIsoparsOperator first(&factory, &data, sheet, 0), second(first);
      first.Run();
      lines = second.GetResult();
    }
    // Five lines in u and three in v make 8 of length 100. The hole of radius 20 parts x = 50 and
    // y = 50, which adds two pieces and takes away 2 * 40.
    EXPECT_EQ(lines.Size(), hasHole ? 10 : 8);
    EXPECT_NEAR(LengthOf(lines), hasHole ? 720 : 800, 0.05);
    for (VEXBody* line : lines) {
      EXPECT_TRUE(line->GetContainer());
      factory.Remove(line, 1);
    }
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
    VEXKyIsoparsOperator(&factory, &data, sheet, 0).Run(); // nobody takes them
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
  VEXKyIsoparsOperator flat(&factory, &data, BodyOf(Square(0, 0)), 0); // a plane has no knots
  flat.Run();
  EXPECT_EQ(flat.GetResult().Size(), 0);
}

TEST_F(Isopars, OnASolidOnlyLinesOnTheirOwnFacesCount) {
  // The wall of the cylinder has four lines of 30 and two circles of 20 pi; the sphere has four
  // meridians of 10 pi and an equator of 20 pi.
  const struct {
    TopoDS_Shape solid;
    int count;
    double length;
  } cases[] = {{BRepPrimAPI_MakeCylinder(10, 30).Shape(), 6, 120 + 40 * VEXPI}, // those of the ends touch their discs
               {BRepPrimAPI_MakeSphere(10).Shape(), 5, 60 * VEXPI}};            // at the poles there are none
  for (const auto& c : cases) {
    VEXBody* solid = BodyOf(BRepBuilderAPI_NurbsConvert(c.solid).Shape());
    const int before = factory.GetNumberOfObjects();
    VEXKyIsoparsOperator oper(&factory, &data, solid, 0);
    oper.Run();
    const VEXListPtrVEXBody lines = oper.GetResult();
    EXPECT_EQ(lines.Size(), c.count);
    EXPECT_NEAR(LengthOf(lines), c.length, 0.01);
    for (VEXBody* line : lines)
      factory.Remove(line, 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(Isopars, AProjectionComesInPiecesAlsoFromAnotherPart) {
  VEXGeoFactory other;
  VEXBody *support = VEXBodyOf(&other, BRepAlgoAPI_Cut(Square(0, 0), Column(50, 50, 20)).Shape()), *wire = nullptr;
  VEXEdge* edge = nullptr;
  VEXMathSetOfPoints ends(2);
  ends.SetPoint(0, {10, 50, 30});
  ends.SetPoint(1, {90, 50, 30});
  wire = CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(1), 0, ends, nullptr), edge);
  const int before = factory.GetNumberOfObjects(), there = other.GetNumberOfObjects();
  VEXKyProjectionOper projection(&factory, support, wire, &data);
  EXPECT_EQ(projection.GetResult(), nullptr);
  projection.Run();
  ASSERT_EQ(projection.GetNumberOfBodies(), 2);
  VEXBody** pieces = projection.GetResult();
  // The wire runs from x = 10 to 90 and the hole from 30 to 70, which leaves two pieces of 20.
  EXPECT_NEAR(LengthOf(projection.GetResult2()), 40, 1e-3);
  for (const int i : {0, 1})
    factory.Remove(pieces[i], 1);
  std::free(pieces);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
  EXPECT_EQ(other.GetNumberOfObjects(), there);
}
