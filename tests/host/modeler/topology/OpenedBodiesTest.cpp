/*
 * Checks bodies read by VEXReadBodies against the modelling kernel's own results. Helpers build
 * shapes with seams, poles, splines and rounds; the fixture writes a shape to a file, opens it
 * through its factory and hands the first body to the test. That body is either turned back into a
 * kernel shape by VEXShape, to compare area, length and validity, or given to operators for
 * distance, section, position, boxes and splines, whose answers are held against the kernel or a
 * computed value. Other tests spoil the file or its tolerances and expect a VEXError or a body
 * that still cuts properly.
 */
#include <gtest/gtest.h>

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepGProp.hxx>
#include <BRepLib.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>
#include <BRep_TEdge.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GProp_GProps.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <IntCurvesFace_ShapeIntersector.hxx>
#include <ShapeFix_ShapeTolerance.hxx>
#include <gp_Lin.hxx>

#include <csignal>
#include <fstream>
#include <random>
#include <regex>
#include <unistd.h>

#include "Bodies.h"
#include "VEXEventScope.h"
#include "VEXHybIntersect.h"
#include "VEXKernelBridge.h"
#include "VEXReadBodies.h"
#include "VEXTopCreation.h"
#include "VEXTopMeasures.h"
#include "VEXTopSurToNurbsSurOperator.h"
#include "VEXTopologicalOperator.h"

namespace {

/// Hexagonal, its corners cut by a cone: the edges between are hyperbolas.
TopoDS_Shape Nut() {
  BRepBuilderAPI_MakePolygon hexagon;
  for (int i = 0; i < 6; ++i)
    hexagon.Add(gp_Pnt(10 * std::cos(i * M_PI / 3), 10 * std::sin(i * M_PI / 3), 0));
  hexagon.Close();
  const TopoDS_Shape prism = BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(hexagon.Wire()), gp_Vec(0, 0, 8));
  // The cone's radius is 25 - 2z, so it meets the corners, at radius 10, from z = 7.5 upwards. The
  // middles of the flats are only 10 * cos(30°) = 8.66 from the axis, inside the cone's top radius
  // of 9, so they keep their full height.
  const TopoDS_Shape chamfered = BRepAlgoAPI_Common(prism, BRepPrimAPI_MakeCone(gp::XOY(), 25, 9, 8).Shape());
  return BRepAlgoAPI_Cut(chamfered, BRepPrimAPI_MakeCylinder(5, 20).Shape());
}

// An explorer meets an edge once for each face that uses it, so the 12 edges reach Add 24 times.
// The radius of 3 stays below half the shortest side, 5, which leaves a flat part on every side of
// the box.
TopoDS_Shape RoundedBox() {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(20, 30, 10).Shape();
  BRepFilletAPI_MakeFillet round(box);
  for (TopExp_Explorer edge(box, TopAbs_EDGE); edge.More(); edge.Next())
    round.Add(3, TopoDS::Edge(edge.Current()));
  return round.Shape();
}

/// Between bounds, which may lie anywhere on a closed surface.
TopoDS_Shape Piece(const Handle(Geom_Surface) & surface, double u0, double u1, double v0, double v1) {
  TopoDS_Shape face = BRepBuilderAPI_MakeFace(surface, u0, u1, v0, v1, 1e-6).Shape();
  // Makes the 3D curve of each edge and its curve on the surface agree at equal parameters,
  // raising the edge's tolerance where they can't agree to 1e-6. The checker rejects edges whose
  // two curves drift apart.
  BRepLib::SameParameter(face, 1e-6);
  return face;
}

Handle(Geom_Surface) Torus() { return new Geom_ToroidalSurface(gp_Ax3(), 20, 6); }
Handle(Geom_Surface) SplineTorus() { return Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(Torus())); }

/// Over the start of its closed spline surface, with an own part of the turn on either side.
TopoDS_Shape SplineTorusPiece(double from, double to) {
  const Handle(Geom_Surface) torus = SplineTorus();
  double u0, u1, v0, v1;
  torus->Bounds(u0, u1, v0, v1);
  // From 0.7 to 1.3 means from 70 % of one turn to 30 % of the next, so the face crosses the start
  // of the surface at 1.0 in both directions. The fractions are scaled by Bounds because a
  // spline's parameters need not be angles.
  return Piece(torus, u0 + from * (u1 - u0), u0 + to * (u1 - u0), v0 + from * (v1 - v0), v0 + to * (v1 - v0));
}

struct Made {
  const char* name;
  TopoDS_Shape shape;
};

// The shapes that most comparisons loop over, each a different trouble for a reader. 2 * pi is
// about 6.28, so the ranges 5 to 8 and 4 to 9 cross a seam; the cones and the ball have edges
// without length at tip or poles; the converted ones repeat simple forms as splines.
std::vector<Made> MadeShapes() {
  const Handle(Geom_Surface) cone = new Geom_ConicalSurface(gp_Ax3(), 0.5, 0);
  return {{"nut", Nut()},
          {"rounded box", RoundedBox()},
          {"plate", bodies::Plate(2, 2)},
          {"pointed cone", BRepPrimAPI_MakeCone(10, 0, 20).Shape()},
          {"quarter of a cone", BRepPrimAPI_MakeCone(10, 0, 20, M_PI / 2).Shape()},
          {"torus", BRepPrimAPI_MakeTorus(20, 6).Shape()},
          {"piece of a torus over both seams", Piece(Torus(), 5, 8, 4, 9)},
          {"strip round a torus over its other seam", Piece(Torus(), 0, 2 * M_PI, 5, 8)},
          {"ball", BRepPrimAPI_MakeSphere(9).Shape()},
          {"spline torus", BRepBuilderAPI_NurbsConvert(BRepPrimAPI_MakeTorus(20, 6).Shape()).Shape()},
          {"piece of a spline torus over both seams", SplineTorusPiece(0.7, 1.3)},
          {"spline cylinder", BRepBuilderAPI_NurbsConvert(BRepPrimAPI_MakeCylinder(5, 20).Shape()).Shape()}};
}

// Gives every test its own factory and its own random sequence. Bodies are made through the
// factory, so inputs and results of one test live in the same place.
class OpenedBodies : public testing::Test {
protected:
  // Declared before the factory, so it is constructed first and destroyed last.
  VEXEventScope act;
  VEXGeoFactory factory;
  // The fixed seed gives the same points on each run, so a failure can be repeated from the index
  // k in its message.
  std::mt19937 random{5};

  // The file is a temporary that lasts until the end of the statement, long enough to be read.
  // Only the first body is returned, so shapes that open as several need VEXReadBodies itself.
  VEXBody* Open(const TopoDS_Shape& shape) { return VEXReadBodies(&factory, bodies::File(shape).name).front(); }

  // Sections the body with a square face reaching 50 to each side of the plane's origin. What lies
  // further away is not cut, so callers put the origin near the place they want.
  VEXBody* Cut(VEXBody* body, const gp_Pln& plane) { // null: there is nothing
    VEXBody* knife = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(plane, -50, 50, -50, 50));
    const std::unique_ptr<VEXHybIntersect> section(VEXCreateTopIntersect(&factory, nullptr, knife, body));
    section->Run();
    return section->GetResult();
  }

  VEXMathPoint Beside(const TopoDS_Shape& shape) { // within twice its box
    Bnd_Box box;
    BRepBndLib::Add(shape, box);
    const gp_XYZ low = box.CornerMin().XYZ(), size = box.CornerMax().XYZ() - low;
    // A factor of -0.5 lies half a box before the low corner and 1.5 half a box past the high one,
    // so points fall both inside and outside the shape. The braces in the return fix the order in
    // which x, y and z are drawn.
    std::uniform_real_distribution<double> any(-0.5, 1.5);
    return {low.X() + any(random) * size.X(), low.Y() + any(random) * size.Y(), low.Z() + any(random) * size.Z()};
  }
};

double AreaOf(const TopoDS_Shape& shape) {
  GProp_GProps faces;
  // 1e-6 is the relative error allowed to the integration, well below the 1e-4 with which the
  // tests compare areas.
  BRepGProp::SurfaceProperties(shape, faces, 1e-6);
  return faces.Mass();
}

// The map holds an edge once however many faces share it, so a box counts 12 edges and not 24, and
// a seam counts once. Degenerated edges have no 3D curve to measure and are left out.
double LengthOfEdges(const TopoDS_Shape& shape) {
  double sum = 0;
  TopTools_IndexedMapOfShape edges;
  TopExp::MapShapes(shape, TopAbs_EDGE, edges);
  for (int i = 1; i <= edges.Extent(); ++i)
    if (const TopoDS_Edge& edge = TopoDS::Edge(edges(i)); !BRep_Tool::Degenerated(edge))
      sum += GCPnts_AbscissaPoint::Length(BRepAdaptor_Curve(edge), 1e-7);
  return sum;
}

} // namespace

// Area and edge length are compared separately: a face with a wrong border shows in the first, a
// doubled or lost edge in the second. The tolerances are relative, as the shapes differ in size.
TEST_F(OpenedBodies, HaveTheShapeOfTheirFile) {
  for (const auto& [name, shape] : MadeShapes()) {
    SCOPED_TRACE(name);
    const VEXBody* body = Open(shape);
    const TopoDS_Shape opened = VEXShape(body);
    EXPECT_TRUE(BRepCheck_Analyzer(opened).IsValid());
    EXPECT_NEAR(AreaOf(opened), AreaOf(shape), 1e-4 * AreaOf(shape));
    double length = 0;
    VEXListPtrVEXCell edges;
    // The second argument is the dimension of the wanted cells: 1 for edges, 2 for faces.
    body->GetAllCells(edges, 1);
    for (const VEXCell* edge : edges)
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    EXPECT_NEAR(length, LengthOfEdges(shape), 1e-5 * length);
  }
}

// Opens a body, drops the shapes noted on its cells and has VEXShape build the whole again.
// Besides area and validity, each edge must keep its type of curve, so a circle may not come back
// as a spline, and its tolerance may grow by a tenth at most.
TEST_F(OpenedBodies, HaveTheirShapeAgainWhenItIsWrittenFromTheirCells) {
  for (const auto& [name, shape] : MadeShapes()) {
    SCOPED_TRACE(name);
    const VEXBody* body = Open(shape);
    VEXListPtrVEXCell cells, edges;
    body->GetAllCells(cells);
    body->GetAllCells(edges, 1);
    const auto describe = [](const VEXCell* cell) {
      const TopoDS_Edge edge = TopoDS::Edge(VEXShape(cell));
      return std::pair(BRepAdaptor_Curve(edge).GetType(), BRep_Tool::Tolerance(edge));
    };
    // Has to be filled before ShapeSeen() is cleared below, since describe asks VEXShape for the
    // edge as it was opened.
    std::vector<std::pair<GeomAbs_CurveType, double>> before;
    for (const VEXCell* edge : edges)
      before.push_back(describe(edge));
    for (const VEXCell* cell : cells)
      cell->ShapeSeen() = 0;
    const TopoDS_Shape written = VEXShape(body);
    EXPECT_TRUE(BRepCheck_Analyzer(written).IsValid());
    EXPECT_NEAR(AreaOf(written), AreaOf(shape), 1e-4 * AreaOf(shape));
    for (std::size_t i = 0; i < before.size(); ++i) {
      // The cell list counts from 1 and the vector from 0, hence the shift by one.
      const auto [kind, tolerance] = describe(edges[static_cast<int>(i) + 1]);
      EXPECT_EQ(kind, before[i].first) << i;
      EXPECT_LE(tolerance, 1.1 * before[i].second) << i;
    }
  }
}

// Adding an edge to a wire in a second body must leave its curve alone. Handles compare by
// identity, so an equal copy would fail too, and holding the old handle keeps its address from
// being used again for a new curve.
TEST_F(OpenedBodies, KeepTheCurvesOfEdgesThatAlsoStandInAWire) {
  VEXListPtrVEXCell edges;
  Open(RoundedBox())->GetAllCells(edges, 1);
  const auto curveOf = [](const VEXCell* edge) {
    double low, high;
    return BRep_Tool::Curve(TopoDS::Edge(VEXShape(edge)), low, high);
  };
  // The rounded box has 6 flats with 4 straight edges each and 8 corner patches with 3 arcs each,
  // 24 + 24 = 48. The cylindrical rounds between them add none of their own.
  ASSERT_GE(edges.Size(), 48);
  for (VEXCell* edge : edges) {
    const Handle(Geom_Curve) before = curveOf(edge);
    VEXBody* body = factory.CreateBody();
    VEXDomain* wire = body->CreateDomain(1);
    wire->AddCell(edge);
    body->AddDomain(wire);
    EXPECT_EQ(curveOf(edge), before);
  }
}

// The distance may be smaller than the kernel's but not larger. Two more checks keep it from being
// too small: the point found on the body must be that far from the start, and must itself lie on
// the shape.
TEST_F(OpenedBodies, AreAsFarFromAPointAsTheKernelSays) {
  for (const auto& [name, shape] : MadeShapes()) {
    SCOPED_TRACE(name);
    const VEXBody_var body(Open(shape));
    for (int k = 0; k < 40; ++k) {
      const VEXMathPoint from = Beside(shape);
      const VEXBody_var point(factory.CreateBody());
      point->AddVertex(factory.CreatePoint(from));
      VEXDistanceMinBodyBody distance(&factory, nullptr, point, body);
      // The kernel reports 0 for a point inside a solid, while the distance wanted here is the one
      // to the surface. Shapes that are a single face have no shell and are used as they are.
      TopExp_Explorer shell(shape, TopAbs_SHELL); // not the inside of a solid
      const BRepExtrema_DistShapeShape kernel(BRepBuilderAPI_MakeVertex(VEXToKernel(from)).Vertex(),
                                              shell.More() ? shell.Current() : shape);
      EXPECT_LE(distance.GetDistance(), kernel.Value() + 1e-6) << k;
      VEXPoint *a = nullptr, *b = nullptr;
      distance.GetPoints(a, b);
      EXPECT_NEAR(b->GetMathPoint().DistanceTo(from), distance.GetDistance(), 1e-6) << k;
      const BRepExtrema_DistShapeShape there(BRepBuilderAPI_MakeVertex(VEXToKernel(b->GetMathPoint())).Vertex(),
                                             shell.More() ? shell.Current() : shape);
      EXPECT_LE(there.Value(), 1e-5) << k;
    }
  }
}

// Counts the meetings of random lines with the body. The section gives one domain for each point
// and null for none, which is compared with the number of points the kernel finds.
TEST_F(OpenedBodies, AreHitByALineWhereTheKernelSaysSo) {
  for (const auto& [name, shape] : MadeShapes()) {
    SCOPED_TRACE(name);
    VEXBody* body = Open(shape);
    IntCurvesFace_ShapeIntersector kernel;
    kernel.Load(shape, 1e-7);
    for (int k = 0; k < 10; ++k) {
      const VEXMathPoint from = Beside(shape), to = Beside(shape);
      const VEXMathLine line(from, VEXMathDirection(to - from));
      // Both sides use the same line with the same limits of -500 and 500; a shorter range on one
      // side would lose hits and make the counts differ.
      kernel.Perform(gp_Lin(VEXToKernel(from), VEXToKernel(line.GetDirection())), -500, 500);
      VEXCurve* sight = factory.CreateLine(from, line.GetDirection());
      sight->SetLimits(VEXCrvLimits({-500, 0, 0}, {500, 0, 0}));
      VEXEdgeOperator edge(&factory, nullptr, sight);
      edge.Run();
      VEXHybIntersect meeting(&factory, nullptr, edge.GetResult(), body);
      meeting.Run();
      const VEXBody* hits = meeting.GetResult();
      EXPECT_EQ(hits ? hits->GetNumberOfDomains() : 0, kernel.NbPnt()) << k;
    }
  }
}

// Takes each edge as a wire of its own and goes from ratio to point and back, then checks the
// length along the wire up to that point.
TEST_F(OpenedBodies, HavePlacesAlongTheirEdges) {
  for (const auto& [name, shape] : MadeShapes()) {
    SCOPED_TRACE(name);
    VEXListPtrVEXCell edges;
    Open(shape)->GetAllCells(edges, 1);
    for (VEXCell* edge : edges) {
      VEXBody* body = factory.CreateBody();
      VEXDomain* wire = body->CreateDomain(1);
      wire->AddCell(edge);
      body->AddDomain(wire);
      const double length = static_cast<VEXEdge*>(edge)->GetLength();
      if (length < 1e-6) // the tip of a cone
        continue;
      for (const double ratio : {0.0, 0.25, 0.5, 0.9, 1.0}) {
        VEXMathPoint point;
        VEXPGMStaticGlobalRatio::VEXMathPointFromGR(body, nullptr, ratio, point);
        double found = 0, local = 0;
        VEXPGMStaticGlobalRatio::VEXGRFromMathPoint(body, nullptr, point, found);
        const bool closes =
            static_cast<VEXEdge*>(edge)->GetStartVertex() == static_cast<VEXEdge*>(edge)->GetEndVertex();
        // On a closed edge the ratios 0 and 1 give the same point, so the way back can only name
        // one of them, and 0 is expected. The length below is computed from this found value for
        // the same reason.
        EXPECT_NEAR(found, closes && ratio == 1 ? 0 : ratio, 1e-6);
        VEXEdge* there = nullptr;
        // The ratio is nudged up by the smallest step a double allows, so 1.0 becomes slightly
        // more than 1 and must still be found on the edge. For 0 the target is 0 too, and the
        // value stays.
        EXPECT_EQ(VEXPGMStaticGlobalRatio::VEXLocaleFromGR(body, std::nextafter(ratio, 2 * ratio), there, local), 1);
        const VEXVertex_var from(static_cast<VEXWire*>(wire)->GetVertex(1));
        VEXBody* to = factory.CreateBody();
        const VEXVertex_var at(to->AddVertex(factory.CreatePoint(point)));
        const VEXLengthFromBodyOnWire along(&factory, nullptr, from, at, static_cast<VEXWire*>(wire), 0);
        EXPECT_NEAR(along.GetDistance(), found * length, 1e-5);
      }
    }
  }
}

// Walks the borders of each face and asks for the position of points on their parameter curves.
// The answer must be 0, on the border, and must name a cell there.
TEST_F(OpenedBodies, TellTheBorderOfAFaceThatAPointLiesOn) {
  for (const auto& [name, shape] : MadeShapes()) {
    SCOPED_TRACE(name);
    VEXListPtrVEXCell faces;
    Open(shape)->GetAllCells(faces, 2);
    for (VEXCell* cell : faces) {
      auto* face = static_cast<VEXFace*>(cell);
      for (const auto& entry : face->GetBorders())
        for (const double ratio : {0.003, 0.4, 0.997}) { // near the corners too
          auto* edge = static_cast<VEXEdge*>(entry.cell);
          VEXCrvParam start, end, at;
          const VEXPCurve* on = edge->GetPCurve(face, 0, &start, &end);
          at.SetParam(ratio, start, end);
          VEXSurParam param;
          on->EvalParam(at, param);
          VEXCell* border = nullptr;
          EXPECT_EQ(VEXTopologicalOperator::CalculatePosition(param, face, &border), 0);
          ASSERT_TRUE(border);
          // The cell found is judged by its distance from the point, not by being the same edge:
          // close to a corner, at 0.003 or 0.997, another cell that meets there may be named as
          // well.
          const BRepExtrema_DistShapeShape kernel(BRepBuilderAPI_MakeVertex(VEXToKernel(on->EvalPoint(at))).Vertex(),
                                                  VEXShape(border));
          EXPECT_LE(kernel.Value(), 1e-6) << ratio;
        }
    }
  }
}

TEST_F(OpenedBodies, EndTheirLinesWhereEachEdgeEnds) { // also of edges that were split from one
  // The stud takes x from 40 to 60 out of the upper front edge, which leaves two edges, 0 to 40
  // and 60 to 100, on what was one line.
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(100, 10, 10).Shape();
  const TopoDS_Shape stud = BRepPrimAPI_MakeBox(gp_Pnt(40, -5, 5), 20, 10, 10).Shape();
  VEXListPtrVEXCell edges;
  Open(BRepAlgoAPI_Cut(box, stud).Shape())->GetAllCells(edges, 1);
  int checked = 0;
  for (VEXCell* cell : edges)
    for (VEXCell* user : cell->GetUserCells()) {
      auto* edge = static_cast<VEXEdge*>(cell);
      VEXCrvParam start, end;
      const VEXPCurve* on = edge->GetPCurve(static_cast<VEXFace*>(user), 0, &start, &end);
      VEXCrvLimits limits;
      on->GetLimits(limits);
      // An edge may run against its curve, so start can be the larger parameter; the limits are
      // ordered. They are compared exactly, as they should be the edge's own ends and not those of
      // the line before the split.
      EXPECT_EQ(limits.GetLow(), std::min(start, end, std::less<>()));
      EXPECT_EQ(limits.GetHigh(), std::max(start, end, std::less<>()));
      ++checked;
    }
  // The notched box has 24 edges with two faces each, so 48 uses are expected. The count keeps the
  // test from passing because the loops found nothing.
  EXPECT_GT(checked, 40);
}

// The face covers the half turn from 270 to 450 degrees, the side with x >= 0, and passes the
// cylinder's start at 360.
TEST_F(OpenedBodies, HaveArcsThatRunOverTheStartOfTheirCylinder) {
  const Handle(Geom_Surface) tube = new Geom_CylindricalSurface(gp_Ax3(), 10);
  VEXListPtrVEXCell edges;
  Open(Piece(tube, 1.5 * M_PI, 2.5 * M_PI, 0, 20))->GetAllCells(edges, 1);
  for (VEXCell* cell : edges) {
    auto* edge = static_cast<VEXEdge*>(cell);
    VEXCrvParam ends[2], on[2];
    edge->GetParams(ends[0], ends[1]);
    const VEXEdgeCurve* curve = edge->GetCurve();
    VEXCurve* member = curve->GetNext();
    for (const int i : {0, 1})
      EXPECT_EQ(curve->GetParamOn(member, ends[i], on[i]), 1);
    VEXMathPoint centre;
    edge->GetCentre(centre);
    // The mean of the end parameters must give the middle of the edge. For an arc from 1.5 pi to
    // 2.5 pi that is 2 pi, at x = 10; had the second end been folded back to 0.5 pi, the mean
    // would be pi, at x = -10 on the far side.
    const double middle = (on[0].GetParam() + on[1].GetParam()) / 2;
    EXPECT_LE(member->EvalPoint(member->CreateParam(middle)).DistanceTo(centre), 1e-6);
    EXPECT_GE(centre.x, -1e-6);
  }
}

// The corner box has a side in the plane y = 0, where each of these solids has its seam at x > 0,
// so the part that remains has a border along the seam. For the torus the bottom of the box also
// follows the other seam, on the outer equator.
TEST_F(OpenedBodies, BecomeSplinesWhereTheyWereCutAtASeam) {
  const TopoDS_Shape corner = BRepPrimAPI_MakeBox(15, 15, 30).Shape();
  for (const TopoDS_Shape& whole : {BRepPrimAPI_MakeCylinder(10, 20).Shape(), BRepPrimAPI_MakeCone(10, 5, 20).Shape(),
                                    BRepPrimAPI_MakeSphere(10).Shape(), BRepPrimAPI_MakeTorus(10, 3).Shape()}) {
    const TopoDS_Shape part = BRepAlgoAPI_Common(whole, corner).Shape();
    VEXBody* body = Open(part);
    VEXListPtrVEXCell faces;
    body->GetAllCells(faces, 2);
    const std::unique_ptr<VEXTopSurToNurbsSurOperator> splines(
        VEXCreateTopSurToNurbsSurOperator(&factory, nullptr, body, faces));
    ASSERT_EQ(splines->Run(), 0);
    const TopoDS_Shape converted = VEXShape(splines->GetResult());
    EXPECT_TRUE(BRepCheck_Analyzer(converted).IsValid());
    // The result is written and opened once more before its area is taken, so the splines have to
    // survive a file as well.
    EXPECT_NEAR(AreaOf(VEXShape(Open(converted))), AreaOf(part), 1e-4 * AreaOf(part));
  }
}

// The box touches the can only along the line x = 0, y = 10, from z = 0 to z = 10. The can is 20
// high, so that edge stops halfway up, in the middle of the round face.
TEST_F(OpenedBodies, BecomeSplinesWhereAnEdgeEndsInsideAFace) {
  const TopoDS_Shape can = BRepPrimAPI_MakeCylinder(10, 20).Shape(),
                     beside = BRepPrimAPI_MakeBox(gp_Pnt(-10, 10, 0), gp_Pnt(10, 20, 10)).Shape();
  VEXBody* body = Open(BRepAlgoAPI_Fuse(can, beside).Shape());
  VEXListPtrVEXCell faces;
  body->GetAllCells(faces, 2);
  const std::unique_ptr<VEXTopSurToNurbsSurOperator> splines(
      VEXCreateTopSurToNurbsSurOperator(&factory, nullptr, body, faces));
  ASSERT_EQ(splines->Run(), 0);
  EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(splines->GetResult())).IsValid());
}

TEST_F(OpenedBodies, LieInTheirBoxes) {
  const Handle(Geom_Surface) raised = new Geom_OffsetSurface(SplineTorus(), 5);
  double u0, u1, v0, v1;
  raised->Bounds(u0, u1, v0, v1);
  const TopoDS_Shape piece = Piece(raised, u0 + 0.1, u0 + 0.4 * (u1 - u0), v0 + 0.1, v0 + 0.4 * (v1 - v0));
  // The same raised surface, this time wrapped in a trimmed one, so the box has to be found
  // through two layers over the spline.
  const Handle(Geom_Surface) part = new Geom_RectangularTrimmedSurface(raised, u0, (u0 + u1) / 2, v0, (v0 + v1) / 2);
  const TopoDS_Shape pieceOfPart = BRepBuilderAPI_MakeFace(part, 1e-6).Shape();
  for (const TopoDS_Shape& shape : {piece, pieceOfPart, Nut(), SplineTorusPiece(0.7, 1.3)}) {
    VEXListPtrVEXCell faces;
    Open(shape)->GetAllCells(faces, 2);
    for (VEXCell* cell : faces) {
      auto* face = static_cast<VEXFace*>(cell);
      VEXMathBox box;
      face->GetBoundingBox(box);
      VEXSurLimits limits;
      face->GetLimits(limits);
      // Samples 11 by 11 points over the parameter limits of the face. Limits are only a
      // rectangle, so points with a position above 0, outside the border, are skipped; the others
      // must lie in the box.
      for (int i = 0; i <= 10; ++i)
        for (int j = 0; j <= 10; ++j) {
          VEXSurParam at;
          at.SetParam(i / 10.0, j / 10.0, limits);
          if (VEXTopologicalOperator::CalculatePosition(at, face) > 0)
            continue;
          const VEXMathPoint p = face->GetSurface()->EvalPoint(at);
          EXPECT_TRUE(box.IsIntersecting(VEXMathBox(p, p), 1e-6));
        }
    }
  }
}

TEST_F(OpenedBodies, FillTheirBoxesAlsoWhenTheyAreTurned) {
  const gp_Dir axis(1, 2, 3);
  VEXListPtrVEXCell faces;
  Open(BRepPrimAPI_MakeTorus(gp_Ax2(gp_Pnt(70, 0, 0), axis), 10, 3).Shape())->GetAllCells(faces, 2);
  // Along a coordinate axis a tilted ring reaches R * sqrt(1 - a * a) + r, with a the axis'
  // component there. For x, a * a is 1/14, so it reaches 10 * sqrt(13/14) + 3, about 12.64.
  const auto half = [&](int i) { return 10 * std::sqrt(1 - axis.Coord(i) * axis.Coord(i)) + 3; };
  const VEXMathVector reach(half(1), half(2), half(3));
  // Asks the face and then the geometry below it. Both corners are compared with the exact ones,
  // so a box that is merely large enough fails.
  for (VEXGeometry* ring : std::initializer_list<VEXGeometry*>{faces[1], faces[1]->GetGeometry()}) {
    VEXMathBox box;
    ring->GetBoundingBox(box);
    EXPECT_LT(box.GetLow().DistanceTo(VEXMathPoint(70, 0, 0) - reach), 1e-6);
    EXPECT_LT(box.GetHigh().DistanceTo(VEXMathPoint(70, 0, 0) + reach), 1e-6);
  }
}

TEST_F(OpenedBodies, MayHaveHundredsOfHolesThatOneToolMade) {
  const TopoDS_Shape tool = BRepPrimAPI_MakeCylinder(2, 10).Shape();
  TopTools_ListOfShape plate, holes;
  plate.Append(BRepPrimAPI_MakeBox(150, 150, 5).Shape());
  gp_Trsf move;
  for (int i = 0; i < 225; ++i) {
    // Lays out 15 rows of 15, 10 apart: i = 16 gives x = 15, y = 15. Starting at z = -2, the tool
    // of height 10 ends at 8 and passes right through the plate. Moved shares the tool's geometry
    // and changes only the placement.
    move.SetTranslation(gp_Vec(5 + 10 * (i % 15), 5 + 10 * (i / 15), -2));
    holes.Append(tool.Moved(move));
  }
  BRepAlgoAPI_Cut cut;
  cut.SetArguments(plate);
  cut.SetTools(holes);
  cut.Build();
  VEXListPtrVEXCell faces;
  Open(cut.Shape())->GetAllCells(faces, 2);
  // 6 sides of the plate and one wall for each of the 225 holes.
  EXPECT_EQ(faces.Size(), 231);
}

// Replaces one number of the file at a time with something that is not finite or far too large.
// Each variant must be refused and must leave no object in the factory.
TEST_F(OpenedBodies, AreRefusedWhenTheyHoldWhatIsNoNumberOrTooLarge) {
  const bodies::File file(BRepPrimAPI_MakeCylinder(5, 20).Shape());
  std::stringstream whole;
  whole << std::ifstream(file.name).rdbuf();
  const std::string text = whole.str();
  std::vector<std::pair<std::size_t, std::size_t>> numbers;
  // Collects position and length of the words with a decimal point from the heading "Curve2ds" to
  // the end of the text. Whole numbers, such as counts and flags, are passed over. A missing
  // heading gives an empty list, which the assertion after the loop reports.
  for (std::size_t at = text.find("Curve2ds"); at < text.size();) {
    const std::size_t end = std::min(text.find_first_of(" \n", at), text.size());
    if (text.substr(at, end - at).find('.') != std::string::npos)
      numbers.emplace_back(at, end - at);
    at = end + 1;
  }
  ASSERT_GE(numbers.size(), 10u);
  const auto isRefused = [&](const std::string& changed) {
    // The stream is a temporary, so the file is flushed and closed before it is read on the next
    // lines.
    std::ofstream(file.name) << changed;
    try {
      VEXReadBodies(&factory, file.name);
      return false;
    } catch (const VEXError&) {
      return factory.GetNumberOfObjects() == 0;
    }
  };
  for (const char* broken : {"nan", "-inf", "1e300", "-1.#IND"})
    for (std::size_t k = 0; k < numbers.size(); ++k)
      EXPECT_TRUE(isRefused(std::string(text).replace(numbers[k].first, numbers[k].second, broken)))
          << broken << " " << k;
  BRepTools::Write(BRepPrimAPI_MakeBox(gp_Pnt(2e6, 0, 0), 5, 5, 5).Shape(), file.name.c_str());
  EXPECT_THROW(VEXReadBodies(&factory, file.name), VEXError);
  // The same file, refused a moment ago for lying at 2e6, opens under this scale factor, so the
  // limit on size must follow the factory's scale.
  factory.SetScaleFactor(10);
  EXPECT_EQ(VEXReadBodies(&factory, file.name).size(), 1u);
}

TEST_F(OpenedBodies, OnlyRegularFilesAreOpenedAndOnlyOnce) {
  for (const char* name : {"/tmp", "/dev/null", "/nowhere"})
    EXPECT_THROW(VEXReadBodies(&factory, name), VEXError) << name;
  // Static, so that the lambda can use it without a capture; only a lambda without captures
  // converts to the function pointer that signal takes.
  static const bodies::File file(BRepPrimAPI_MakeBox(20, 30, 10).Shape());
  const auto spoil = [](int) { std::filesystem::resize_file(file.name, 300); };
  const auto before = std::signal(SIGCHLD, spoil); // as soon as it has been judged
  // The handler cuts the file to 300 bytes when a child process ends, during this call. The
  // opening must still succeed, so it can't go back to the file after that moment.
  EXPECT_EQ(VEXReadBodies(&factory, file.name).size(), 1u);
  std::signal(SIGCHLD, before);
  // Fails to open because the file is now cut short, which also proves that the handler ran.
  EXPECT_THROW(VEXReadBodies(&factory, file.name), VEXError);
}

TEST_F(OpenedBodies, AnInvalidFaceIsNamedAlsoWhereNobodyWaitsForProcesses) {
  // The corners are joined in an order that makes two sides cross at (105, 5), so the face is
  // invalid. It lies well away from the box, whose x ends at 20, so a position in the message can
  // be told apart.
  BRepBuilderAPI_MakePolygon bow;
  for (const gp_Pnt& corner : {gp_Pnt(100, 0, 0), gp_Pnt(110, 10, 0), gp_Pnt(110, 0, 0), gp_Pnt(100, 10, 0)})
    bow.Add(corner);
  bow.Close();
  BRep_Builder builder;
  TopoDS_Compound both;
  builder.MakeCompound(both);
  builder.Add(both, BRepPrimAPI_MakeBox(20, 30, 10).Shape());
  builder.Add(both, BRepBuilderAPI_MakeFace(gp_Pln(), bow.Wire()));
  const bodies::File file(both);
  // With SIGCHLD ignored the system discards the exit status of children, and waiting for one ends
  // in an error. The verdict on the shape has to arrive all the same.
  const auto before = std::signal(SIGCHLD, SIG_IGN);
  try {
    VEXReadBodies(&factory, file.name);
    ADD_FAILURE() << "opened";
  } catch (const VEXError& error) {
    std::smatch found;
    const std::string text = error.what();
    // The 7 faces are 6 of the box and the bow. The three numbers in brackets are a position,
    // which may be anywhere on the bow: x and y within 5 of its middle, z at 0.
    ASSERT_TRUE(std::regex_search(text, found, std::regex("1 of 7 faces.*\\((.+), (.+), (.+)\\)"))) << text;
    EXPECT_NEAR(std::stod(found[1]), 105, 5.1);
    EXPECT_NEAR(std::stod(found[2]), 5, 5.1);
    EXPECT_NEAR(std::stod(found[3]), 0, 0.1);
  }
  std::signal(SIGCHLD, before);
}

TEST_F(OpenedBodies, ASplineThatClaimsMoreThanItsFileHoldsIsRefused) {
  const bodies::File file(BRepBuilderAPI_NurbsConvert(BRepPrimAPI_MakeCylinder(5, 20).Shape()).Shape());
  std::stringstream text;
  text << std::ifstream(file.name).rdbuf();
  int spoiled = 0;
  // The first pattern finds spline curves, the second spline surfaces, each up to the count behind
  // flags and degrees. "$01" puts that beginning back and 1000000000 replaces the count; the
  // two-digit form is needed because a digit follows the group number.
  for (const char* pattern : {"(\n7 +[01] +[01] +\\d+ +)\\d+", "(\n9 +[01] +[01] +[01] +[01] +\\d+ +\\d+ +)\\d+"}) {
    const std::string claims = std::regex_replace(text.str(), std::regex(pattern), "$011000000000");
    spoiled += claims != text.str();
    std::ofstream(file.name) << claims;
    EXPECT_THROW(VEXReadBodies(&factory, file.name), VEXError);
  }
  // Each pattern must have changed something, so that neither refusal comes from a file left as it
  // was.
  EXPECT_EQ(spoiled, 2);
}

// All 25 holes come from one tool whose edges are shared between its places. An edge of the opened
// body should carry curves for its own place only, not for the other 24.
TEST_F(OpenedBodies, HaveNoCurvesForOtherPlacesOfTheToolThatPiercedThem) {
  const TopoDS_Shape tool = BRepPrimAPI_MakeCylinder(2, 5).Shape(); // as long as the plate is thick: its edges stay
  TopTools_ListOfShape plate, holes;
  plate.Append(BRepPrimAPI_MakeBox(50, 50, 5).Shape());
  for (int i = 0; i < 25; ++i) {
    gp_Trsf move;
    move.SetTranslation(gp_Vec(5 + 10 * (i % 5), 5 + 10 * (i / 5), 0));
    holes.Append(tool.Moved(move));
  }
  BRepAlgoAPI_Cut cut;
  cut.SetArguments(plate);
  cut.SetTools(holes);
  cut.Build();
  VEXListPtrVEXCell edges;
  Open(cut.Shape())->GetAllCells(edges, 1);
  // 12 edges of the plate, and for each hole two circles and the seam.
  ASSERT_EQ(edges.Size(), 12 + 3 * 25);
  // A circle needs its 3D curve and one curve on each of its two faces. The bound of 5 leaves some
  // room, but curves gathered from many places would exceed it.
  for (const VEXCell* edge : edges)
    EXPECT_LE(Handle(BRep_TEdge)::DownCast(VEXShape(edge).TShape())->Curves().Size(), 5);
}

// The moved wires share their edges with the face and differ only in placement, so both must be
// kept as separate edges. On the sphere of radius 10 the border measures 10 + 2 * 15.71 = 41.42,
// and twice that is expected over all bodies. The edge at the pole has no length.
TEST_F(OpenedBodies, MayHoldTheBorderOfAFaceMovedAsideFromIt) {
  const TopoDS_Shape face = Piece(new Geom_SphericalSurface(gp_Ax3(), 10), 0, 1, 0, M_PI / 2); // up to the pole
  gp_Trsf aside;
  aside.SetTranslation(gp_Vec(50, 0, 0));
  TopoDS_Compound both;
  BRep_Builder builder;
  builder.MakeCompound(both);
  builder.Add(both, face);
  for (TopExp_Explorer wire(face, TopAbs_WIRE); wire.More(); wire.Next())
    builder.Add(both, wire.Current().Moved(aside));
  double length = 0;
  for (const VEXBody* body : VEXReadBodies(&factory, bodies::File(both).name)) {
    VEXListPtrVEXCell edges;
    body->GetAllCells(edges, 1);
    for (const VEXCell* edge : edges)
      length += static_cast<const VEXEdge*>(edge)->GetLength();
  }
  EXPECT_NEAR(length, 2 * LengthOfEdges(face), 1e-3);
}

TEST_F(OpenedBodies, HangTogetherWhereTheirFileUnderstatesATolerance) {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), gp_Pnt(100, 10, 10)).Shape();
  constexpr int poles = 221, bump = 115; // so short that the kernel's check steps over it
  const double at = (bump - 1) / double(poles - 1);
  for (TopExp_Explorer it(box, TopAbs_EDGE); it.More(); it.Next()) {
    const TopoDS_Edge& edge = TopoDS::Edge(it.Current());
    double low, high;
    const Handle(Geom_Curve) line = BRep_Tool::Curve(edge, low, high);
    // A line's parameter is its length here, so this passes over the sides of 10 and leaves the
    // four edges along x.
    if (high - low < 50)
      continue;
    TColgp_Array1OfPnt points(1, poles);
    for (int i = 1; i <= poles; ++i)
      points(i) = line->Value(low + (high - low) * (i - 1) / (poles - 1)).Translated(gp_Vec(0, 0, i == bump ? 0.3 : 0));
    TColStd_Array1OfReal knots(1, poles);
    TColStd_Array1OfInteger multiplicities(1, poles);
    // A spline of degree 1 needs as many knots as poles, with the end knots doubled: 219 + 2 * 2 =
    // 223 = 221 + 1 + 1.
    for (int i = 1; i <= poles; ++i)
      knots(i) = low + (high - low) * (i - 1) / (poles - 1), multiplicities(i) = i == 1 || i == poles ? 2 : 1;
    BRep_Builder().UpdateEdge(edge, new Geom_BSplineCurve(points, knots, multiplicities, 1), 1e-7);
  }
  // The shape must pass the kernel's check in spite of the spike, or opening would be refused and
  // the section never reached.
  ASSERT_TRUE(BRepCheck_Analyzer(box).IsValid());
  // Cuts at the spike, 114/220 of the way or x = 51.8, where the edges stand off from their faces
  // by far more than their stated 1e-7. The section must still close into one domain.
  const VEXBody* section = Cut(Open(box), gp_Pln(gp_Pnt(100 * at, 0, 0), gp::DX()));
  ASSERT_TRUE(section);
  EXPECT_EQ(section->GetNumberOfDomains(), 1);
}

TEST_F(OpenedBodies, AreCutWholeWhereTheirFileOverstatesTolerances) {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(20, 10, 5).Shape();
  BRepFilletAPI_MakeChamfer chamfer(box);
  TopTools_IndexedMapOfShape edges;
  TopExp::MapShapes(box, TopAbs_EDGE, edges);
  // Picks the four upright edges; IsParallel accepts either direction.
  for (int i = 1; i <= edges.Extent(); ++i)
    if (BRepAdaptor_Curve(TopoDS::Edge(edges(i))).Line().Direction().IsParallel(gp::DZ(), 1e-6))
      chamfer.Add(0.5, TopoDS::Edge(edges(i)));
  const TopoDS_Shape shape = chamfer.Shape();
  ShapeFix_ShapeTolerance().SetTolerance(shape, 1); // more than the small faces are wide
  const TopoDS_Vertex corner = TopoDS::Vertex(TopExp_Explorer(shape, TopAbs_VERTEX).Current());
  BRep_Builder().UpdateVertex(corner, BRep_Tool::Pnt(corner).Translated(gp_Vec(0, 0, 0.01)), 1); // it needs some of it
  VEXBody* body = Open(shape);
  for (const double height : {0.5, 2.5, 4.5}) { // also near corners
    const VEXBody* section = Cut(body, gp_Pln(gp_Pnt(0, 0, height), gp::DZ()));
    ASSERT_TRUE(section);
    // The outline of 20 by 10 measures 60. The chamfers take 0.5 from both ends of each side, 4 in
    // all, and add four slants of sqrt(0.5). With tolerances of 1 taken literally, those slants of
    // 0.71 would vanish.
    EXPECT_NEAR(VEXMassProperties3D(section).GetLength(), 56 + 4 * std::sqrt(0.5), 1e-6) << height;
  }
}

TEST_F(OpenedBodies, AreCutWholeAlsoWhereOneCornerNeedsAllOfItsTolerance) {
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(100, 100, 100).Shape();
  for (TopExp_Explorer it(box, TopAbs_VERTEX); it.More(); it.Next()) {
    const TopoDS_Vertex& corner = TopoDS::Vertex(it.Current());
    const gp_Pnt at = BRep_Tool::Pnt(corner);
    // Vertices are met several times. The narrow 1e-6 below matters for that: once moved by 0.02,
    // the far corner no longer matches and is not moved again.
    if (at.IsEqual(gp::Origin(), 1))
      BRep_Builder().UpdateVertex(corner, 2);
    else if (at.IsEqual(gp_Pnt(100, 100, 100), 1e-6))
      BRep_Builder().UpdateVertex(corner, at.Translated(gp_Vec(0, 0, 0.02)), 0.020002);
  }
  // The plane x + y + z = 1 cuts a triangle with sides of sqrt(2) around the origin. Its corners
  // lie 1 from a vertex whose tolerance is 2, so they only stay apart if that tolerance is
  // reduced, even though the far corner can't spare any of its own.
  const VEXBody* section = Cut(Open(box), gp_Pln(gp_Pnt(1, 0, 0), gp_Dir(1, 1, 1)));
  ASSERT_TRUE(section);
  EXPECT_NEAR(VEXMassProperties3D(section).GetLength(), 3 * std::sqrt(2), 1e-6);
}

TEST_F(OpenedBodies, KeepTheTolerancesWithoutWhichTheyAreInvalid) {
  TColgp_Array1OfPnt points(1, 4);
  points(1) = gp_Pnt(10, 0, 0), points(2) = gp_Pnt(9.95, -0.01, 0); // it crosses the first edge beside their corner
  // From (9.95, -0.01) to (9.9, 0.02) the edge crosses y = 0 at x = 9.933, about 0.067 from the
  // corner at (10, 0).
  points(3) = gp_Pnt(9.9, 0.02, 0), points(4) = gp_Pnt(10, 10, 0);
  TColStd_Array1OfReal knots(1, 4);
  TColStd_Array1OfInteger multiplicities(1, 4);
  for (int i = 1; i <= 4; ++i)
    knots(i) = i, multiplicities(i) = i == 1 || i == 4 ? 2 : 1;
  BRepBuilderAPI_MakeWire border;
  // The edges are added in the order they join, as each must meet the wire built so far.
  border.Add(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(10, 0, 0)));
  border.Add(BRepBuilderAPI_MakeEdge(Handle(Geom_Curve)(new Geom_BSplineCurve(points, knots, multiplicities, 1))));
  border.Add(BRepBuilderAPI_MakeEdge(gp_Pnt(10, 10, 0), gp_Pnt(0, 0, 0)));
  const TopoDS_Shape face = BRepBuilderAPI_MakeFace(gp_Pln(), border.Wire());
  EXPECT_THROW(Open(face), VEXError);
  // A vertex tolerance of 0.1 covers the crossing at 0.067, which turns the refused face into a
  // valid one. Opening must not tighten it, or the shape written back would be invalid again.
  ShapeFix_ShapeTolerance().SetTolerance(face, 0.1, TopAbs_VERTEX);
  EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(Open(face))).IsValid());
}
