/*
 * Checks how VEXKyDiscretiseOper turns curves, surfaces, bodies, wires and clouds into one set of
 * points. A test builds its shape with the modelling kernel or the factory, hands it to AddElement
 * and reads the outcome through PointsOf. The set grows from one AddElement to the next, so counts
 * expected later in a test include what was added before. Many expected values follow from simple
 * shapes: squares of side 10, circles of radius 5 and short rows of points.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <gp_Circ.hxx>

#include "VEXApplicationFrame.h"
#include "VEXCloudOfPoints.h"
#include "VEXDlgNotify.h"
#include "VEXGeoFactoryProtected.h"
#include "VEXKyDiscretiseOper.h"
#include "VEXKyTopologyServices.h"
#include "VEXMsgCatalog.h"

namespace {

class Discretise : public Model {
protected:
  VEXTessSettings settings{0.1, 2, 0.4};

  // An operator that has no set returns null, which becomes an empty vector here, so callers can
  // compare sizes without a check of their own.
  static std::vector<VEXMathPoint> PointsOf(VEXKyDiscretiseOper& oper) {
    std::vector<VEXMathPoint> points;
    if (const VEXMathSetOfPointsND* set = oper.GetSetOfPoints())
      for (int i = 0; i < set->GetNumberOfPoints(); ++i)
        set->GetPoint(i, points.emplace_back());
    return points;
  }
  static double Distance(const TopoDS_Shape& shape, const VEXMathPoint& point) {
    return BRepExtrema_DistShapeShape(shape, BRepBuilderAPI_MakeVertex(ToKernel(point)).Shape()).Value();
  }
};

} // namespace

TEST_F(Discretise, CurvesAndSurfacesAreSampledEvenly) {
  VEXCurve* line = factory.CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(10, 0, 0));
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(10)));
  VEXKyDiscretiseOper oper;
  EXPECT_FALSE(oper.GetSetOfPoints());
  // The counts include the ends: 3 along v gives 0, 5 and 10, while 0 along u still gives both
  // ends. The line is sampled under the same 0 and yields just its two ends.
  oper.SetNbPointsInUandV(0, 3);
  oper.AddElement(line);
  EXPECT_EQ(PointsOf(oper), (std::vector<VEXMathPoint>{{0, 0, 0}, {10, 0, 0}}));

  VEXBody* patch = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), 0, 10, 0, 10).Face());
  VEXMathGridOfPoints grid(2, 2);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      grid(i, j) = {10.0 * i, 10.0 * j, 0};
  oper.AddElement(factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr));
  // Indices 0 and 1 belong to the line. The surface follows with u = 0 in 2 to 4 and u = 10 in 5
  // to 7, so index 3 is (0, 5, 0).
  const std::vector<VEXMathPoint> points = PointsOf(oper); // two along u, v inside
  ASSERT_EQ(points.size(), 2u + 2 * 3);
  EXPECT_EQ(points[3], VEXMathPoint(0, 5, 0));
  EXPECT_EQ(points[7], VEXMathPoint(10, 10, 0));
  oper.AddElement(patch); // no single geometry
  EXPECT_EQ(PointsOf(oper).size(), 8u);
}

TEST_F(Discretise, ABodyGivesItsFacesWithOrWithoutBorders) {
  TopExp_Explorer shell(bodies::Plate(2, 2), TopAbs_SHELL);
  VEXBody* skin = BodyOf(shell.Current());
  TopoDS_Compound edges;
  // With the edges in one compound, a single distance query tells how far a point is from the
  // nearest border.
  BRep_Builder().MakeCompound(edges);
  for (const VEXEdge* edge : All<VEXEdge>(skin))
    BRep_Builder().Add(edges, VEXShape(edge));
  // The last argument decides about borders: 1 leaves them out, 0 adds them.
  VEXKyDiscretiseOper inner, all;
  inner.AddElement(skin, &settings, 1);
  all.AddElement(skin, &settings, 0);
  const std::vector<VEXMathPoint> within = PointsOf(inner), everywhere = PointsOf(all);
  // Without this the loop below would also pass on an empty set.
  ASSERT_GT(within.size(), 100u);
  for (const VEXMathPoint& point : within)
    EXPECT_GT(Distance(edges, point), 1e-5);
  ASSERT_GT(everywhere.size(), within.size());
  // Inner points come first and in the same order in both runs, so everything from index
  // within.size() on has to lie on a border.
  EXPECT_TRUE(std::equal(within.begin(), within.end(), everywhere.begin()));
  for (std::size_t i = within.size(); i < everywhere.size(); ++i)
    EXPECT_LE(Distance(edges, everywhere[i]), 1e-4);
  // The search starts behind the inner points, so that one of them close to an edge cannot stand
  // in for a border sample that is absent.
  for (const VEXEdge* edge : All<VEXEdge>(skin)) { // closed ones too
    VEXMathPoint middle;
    edge->GetCentre(middle);
    EXPECT_TRUE(std::any_of(everywhere.begin() + static_cast<long>(within.size()), everywhere.end(),
                            [&](const VEXMathPoint& p) { return p.DistanceTo(middle) <= 1.01; }));
  }
}

TEST_F(Discretise, AFaceKeepsItsBorder) {
  VEXBody* square = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), 0, 10, 0, 10).Face());
  VEXKyDiscretiseOper oper;
  oper.AddElement(square, &settings, All<VEXFace>(square)[0]);
  const std::vector<VEXMathPoint> points = PointsOf(oper);
  // The corner belongs to the border alone, so finding it shows that this overload samples the
  // border as well as the inside.
  EXPECT_TRUE(std::count(points.begin(), points.end(), VEXMathPoint(10, 10, 0)));
}

TEST_F(Discretise, EverySheetOfABodyHasItsBorder) {
  const auto square = [&](double x) {
    return BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), x, x + 10, 0, 10).Face());
  };
  VEXBody *one = square(0), *two = square(0);
  // The second sheet covers x = 20 to 30, apart from the first at 0 to 10. Both have the same
  // size, so the count must double exactly; a border taken from one sheet only would give less.
  two->AddDomain(square(20)->GetDomain(1));
  VEXKyDiscretiseOper ofOne, ofTwo;
  ofOne.AddElement(one, &settings, 0);
  ofTwo.AddElement(two, &settings, 0);
  EXPECT_EQ(PointsOf(ofTwo).size(), 2 * PointsOf(ofOne).size());
}

TEST_F(Discretise, APartOfAWireEndsAtItsTwoPositions) {
  BRepBuilderAPI_MakeWire make;
  for (int i = 0; i < 4; ++i) // a closed square, each side 10
    make.Add(BRepBuilderAPI_MakeEdge(gp_Pnt(i == 1 || i == 2 ? 10 : 0, i >= 2 ? 10 : 0, 0),
                                     gp_Pnt(i < 2 ? 10 : 0, i == 1 || i == 2 ? 10 : 0, 0))
                 .Edge());
  VEXBody* square = BodyOf(make.Wire());
  // Positions are fractions of the perimeter of 40: 0.05 to 0.2 is 0.15 * 40 = 6. Swapped
  // positions mean the same part, not the remaining 34, and 0 to 1 is the whole square although
  // both ends coincide.
  const struct {
    double from, to, length;
  } cases[] = {{0.05, 0.2, 6}, {0.2, 0.05, 6}, {0.1, 0.9, 32}, {0, 1, 40}, {0.8, 1, 8}, {0.5, 0.5, 0}};
  for (const auto& c : cases) {
    VEXKyDiscretiseOper oper;
    oper.AddElement(square, &settings, c.from, c.to);
    const std::vector<VEXMathPoint> points = PointsOf(oper);
    double length = 0;
    // The sum of the chords equals the length of the part only if the corners in between are
    // sampled too; cutting one off would make it shorter.
    for (std::size_t i = 1; i < points.size(); ++i)
      length += points[i].DistanceTo(points[i - 1]);
    EXPECT_NEAR(length, c.length, 1e-6) << c.from << " " << c.to;
  }
}

TEST_F(Discretise, OnAClosedCurvePositionsMayLieATurnApartFromTheirEdge) {
  VEXBody* half = BodyOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 5), -M_PI / 2, M_PI / 2).Edge());
  VEXCurve* circle = GetFirstCurve(All<VEXEdge>(half)[0]);
  // The edge runs from -90 to 90 degrees, so 0.2 and 1 lie on it, but shifted by a full turn they
  // are outside its parameter range and have to be brought back.
  for (const double turn : {-VEX2PI, 0.0, VEX2PI}) {
    VEXKyDiscretiseOper oper;
    VEXCrvParam from(0.2 + turn, 0, 0), to(1 + turn, 0, 0);
    oper.AddElement(half, &settings, &from, &to, circle, circle);
    const std::vector<VEXMathPoint> points = PointsOf(oper);
    ASSERT_GE(points.size(), 2u) << turn;
    // Clamping changes only an angle outside 0.2 to 1, so the difference is the amount by which a
    // point leaves the wanted arc.
    for (const VEXMathPoint& point : points)
      EXPECT_NEAR(std::clamp(std::atan2(point.y, point.x), 0.2, 1.0), std::atan2(point.y, point.x), 1e-6) << turn;
    // The chord of an arc of 0.8 radians at radius 5 is 2 * 5 * sin(0.4).
    EXPECT_NEAR(points.front().DistanceTo(points.back()), 10 * std::sin(0.4), 1e-6) << turn;
  }
}

TEST_F(Discretise, PositionsOnTheCurvesOfAWireBoundAPartToo) {
  VEXBody* round = BodyOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 5)).Edge());
  VEXEdge* edge = All<VEXEdge>(round)[0];
  VEXCurve* circle = edge->GetCurve();
  // From 0 to a full turn both positions are the same place, yet the whole circle is expected, in
  // either order.
  const struct { double from, to; } cases[] = {{0, VEX2PI}, {VEX2PI, 0}, {1, 3}, {3, 1}};
  for (const auto& c : cases)
    for (VEXCurve* curve : {circle, GetFirstCurve(edge)}) {
      VEXKyDiscretiseOper oper;
      VEXCrvParam from = curve->CreateParam(c.from), to = curve->CreateParam(c.to);
      oper.AddElement(round, &settings, &from, &to, curve, curve);
      double turned = 0;
      const std::vector<VEXMathPoint> points = PointsOf(oper);
      // Turns a chord back into its angle, 2 * asin(chord / (2 * 5)). This holds for steps of up
      // to half a turn.
      for (std::size_t i = 1; i < points.size(); ++i)
        turned += 2 * std::asin(points[i].DistanceTo(points[i - 1]) / 10);
      EXPECT_NEAR(turned, std::abs(c.to - c.from), 1e-6);
    }
}

TEST_F(Discretise, CloudsGiveTheirPoints) {
  VEXGeoFactoryProtected* clouds = VEXGeoFactoryProtected::GetFactoryProtectedInterface(&factory);
  VEXCldBody* cloud = clouds->CreateCldBody();
  for (const float z : {0.f, 5.f}) {
    VEXCldScan* scan = clouds->CreateCldScan(cloud);
    for (int i = 0; i < 3; ++i)
      scan->AddPoint(static_cast<float>(i), 0, z);
    cloud->AddCell(scan);
  }
  VEXKyDiscretiseOper oper(cloud);
  ASSERT_EQ(PointsOf(oper).size(), 6u);
  // Scans follow each other in the order of their creation, so index 4 is the second point of the
  // second scan.
  EXPECT_EQ(PointsOf(oper)[4], VEXMathPoint(1, 0, 5));
  const VEXCloudOfPoints_var older = VEXCloudOfPoints_var::Take(new VEXCloudOfPoints(*oper.GetSetOfPoints()));
  oper.AddElement(static_cast<VEXGeometry*>(older));
  EXPECT_EQ(PointsOf(oper).size(), 12u);
}

TEST_F(Discretise, AFailureIsToldAndEmptiesTheSet) {
  VEXApplicationFrame frame(800, 600);
  VEXDlgNotify::ClearRecords();
  VEXFace* endless = nullptr;
  VEXBody* plane = CreateFaceFromSurface(&factory, factory.CreatePlane(VEXMathPlane()), endless);
  // The circle fills the set first; that it is empty later is thus the effect of the failure and
  // not its initial state.
  VEXKyDiscretiseOper oper(factory.CreateCircle(VEXMathPlane(), 5));
  EXPECT_TRUE(oper.GetSetOfPoints());
  oper.AddElement(plane, &settings, 1);
  EXPECT_FALSE(oper.GetSetOfPoints());
  ASSERT_EQ(VEXDlgNotify::GetRecords().size(), 1u);
  EXPECT_STREQ(VEXDlgNotify::GetRecords()[0].title.ConvertToChar(), "Warning");
  EXPECT_FALSE(VEXMsgCatalog::BuildMessage("VEXKyDiscretizationDialog", "VEXKyDiscretizationDialogWng").IsEmpty());
}
