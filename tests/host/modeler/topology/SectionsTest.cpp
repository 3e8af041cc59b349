/*
 * Checks what intersections leave of solids and sheets cut by planes, lines and other sheets. A
 * shape is built with the kernel or from control points, turned into a body, cut with
 * VEXCreateTopIntersect and measured. The wanted lengths and areas mostly follow from plain
 * geometry, so a lost piece shows as a length that is too short. Where the origin of a cell
 * matters, the journal is asked for its sources. The fixture adds short ways to make planes and
 * pulled sheets to those of TopOperators, and both use the same factory, data and journal.
 */
#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRep_TEdge.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GC_MakeArcOfCircle.hxx>
#include <Geom_BezierCurve.hxx>
#include <TColgp_Array1OfPnt.hxx>

#include <filesystem>

#include "Bodies.h"
#include "TopOperators.h"
#include "VEXHDKName.h"
#include "VEXHybIntersect.h"
#include "VEXKernelBridge.h"
#include "VEXReadBodies.h"
#include "VEXTopMeasures.h"
#include "VEXTopMostContinuousGeoInWireOperator.h"
#include "VEXTopologicalOperator.h"

namespace {

class BodySections : public TopOperators {
protected:
  // A face of 2000 by 2000 about the origin of the plane. A body that reaches farther needs a
  // larger knife, or the section ends at the border of this one.
  VEXBody* Plane(const gp_Pln& plane) {
    return VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(plane, -1e3, 1e3, -1e3, 1e3));
  }
  VEXBody* Plane(double height) { return Plane(gp_Pln(gp_Pnt(0, 0, height), gp::DZ())); }
  VEXBody* Cut(const TopoDS_Shape& shape, double height) {
    return Run(VEXCreateTopIntersect(&factory, &data, Plane(height), VEXBodyOf(&factory, shape)));
  }
  // A sheet of degree 1 both ways, with the corners of the line as creases inside one face. The
  // line needs at least two points. Control point i belongs to corner i / 2 and is moved by way
  // where i is odd.
  VEXBody* Pull(const std::vector<VEXMathPoint>& line, const VEXMathVector& way) {
    const int number = static_cast<int>(line.size());
    VEXMathGridOfPoints poles(number, 2);
    for (int i = 0; i < 2 * number; ++i)
      poles(i / 2, i % 2) = line[static_cast<std::size_t>(i / 2)] + way * (i % 2);
    return Skin(factory.CreateNurbsSurface(VEXKnotVector(1, 0, number - 1), VEXKnotVector(1), 0, poles, nullptr));
  }
  VEXBody* Skin(VEXSurface* surface) {
    VEXSurLimits limits;
    surface->GetLimits(limits);
    return Run(VEXCreateTopSkin(&factory, &data, surface, limits));
  }
  VEXBody* Smooth(VEXBody* section) {
    return Run(VEXPGMCreateTopMostContinuousGeoInWireOperator(&factory, &data, section, nullptr, nullptr));
  }
};

} // namespace

TEST_F(BodySections, OfSolidsAreWiresUnlessAFaceLiesInThePlane) {
  const TopoDS_Shape step = BRepAlgoAPI_Fuse(BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 20, 10, 5).Shape(),
                                             BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 10, 10, 9).Shape())
                                .Shape();
  // At 3 the plane meets the whole outline, 2 * (20 + 10) = 60, in six edges, as the fuse leaves
  // front and back parted at x = 10. At 5 it meets the step, a face with four edges and a length
  // of 40, and the three outer sides of the tower, 30 more. The edge at x = 10 belongs to both and
  // counts once, which gives 7 edges and 70.
  const struct {
    double height;
    int faces, edges;
    double length;
  } cases[] = {{3, 0, 6, 60}, {7, 0, 4, 40}, {9, 1, 4, 40}, {5, 1, 7, 70}}; // the last meets the step and the tower
  for (const auto& wanted : cases) {
    const VEXBody* section = Cut(step, wanted.height);
    ASSERT_TRUE(section);
    EXPECT_EQ(All(section, 2).Size(), wanted.faces) << wanted.height;
    EXPECT_EQ(All(section, 1).Size(), wanted.edges) << wanted.height;
    double length = 0;
    for (const VEXCell* edge : All(section, 1))
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    EXPECT_NEAR(length, wanted.length, 1e-6) << wanted.height;
  }
}

TEST_F(BodySections, AreWholeInALargeBodyFarFromTheOrigin) {
  const char* file = "../shared/data/hammer.brep"; // shapes made by hand don't show it
  if (!std::filesystem::exists(file))
    GTEST_SKIP() << "without the body";
  VEXBody* hammer = VEXReadBodies(&factory, file).front();
  const struct {
    gp_Pln plane;
    double length;
  } cases[] = {{gp_Pln(gp_Pnt(-5171.739, 18381.889, 0), gp_Dir(0.781831482, 0.623489802, 0)), 87704.3},
               {gp_Pln(gp_Pnt(0, 19876, 0), gp_Dir(0, 1, 0)), 108152.3}};
  for (const auto& wanted : cases) {
    // The planes of the fixture end at 1000, far too small for sections about 100000 long, so the
    // knife is made here.
    VEXBody* knife = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(wanted.plane, -1e5, 1e5, -1e5, 1e5));
    const VEXBody* section = Run(VEXCreateTopIntersect(&factory, &data, knife, hammer));
    ASSERT_TRUE(section);
    EXPECT_NEAR(VEXMassProperties3D(section).GetLength(), wanted.length, 2);
    for (int i = 1; i <= section->GetNumberOfDomains(); ++i) {
      // A closed wire has no ends, and GetExtremities then gives null for the start.
      VEXVertex *start, *end;
      static_cast<const VEXWire*>(section->GetDomain(i))->GetExtremities(start, end);
      EXPECT_FALSE(start) << "it is open";
    }
    // The kernel keeps one list for an edge, with its curve in space and a curve for each surface
    // it lies on. An edge between the plane and the body therefore needs three entries.
    for (const VEXCell* edge : All(section, 1)) // on the plane and on the face that it was cut out of
      EXPECT_GE(Handle(BRep_TEdge)::DownCast(VEXShape(edge).TShape())->Curves().Extent(), 3);
  }
}

/// As planes through picked points do.
TEST_F(BodySections, AreWholeWhereThePlaneRunsThroughACorner) {
  VEXBody* ball = VEXBodyOf(&factory, BRepPrimAPI_MakeSphere(10).Face());
  const gp_Dir normal(1, 0.2, 1);
  // The plane runs through the lowest pole of the ball, where the borders of its single face come
  // together. It passes the centre at a distance of 10 * normal.Z(), about 7.0, so the circle has
  // a radius of about 7.14 and a length of about 44.9.
  const VEXBody* section = Run(VEXCreateTopIntersect(&factory, &data, Plane(gp_Pln(gp_Pnt(0, 0, -10), normal)), ball));
  ASSERT_TRUE(section);
  EXPECT_NEAR(VEXMassProperties3D(section).GetLength(), 20 * M_PI * std::sqrt(1 - normal.Z() * normal.Z()), 1e-4);
}

TEST_F(BodySections, OfATurnedBodyAreWholeAlongItsAxis) {
  TColgp_Array1OfPnt poles(1, 4);
  // The profile starts and ends on the axis, so the turned surface shrinks to a point at both
  // ends. Each plane below contains the axis and cuts out the profile twice, through both of these
  // points.
  poles(1) = gp_Pnt(0, 0, 0), poles(2) = gp_Pnt(30, 0, 0), poles(3) = gp_Pnt(30, 0, 30), poles(4) = gp_Pnt(0, 0, 30);
  const TopoDS_Edge profile = BRepBuilderAPI_MakeEdge(Handle(Geom_Curve)(new Geom_BezierCurve(poles)));
  VEXBody* vase = VEXBodyOf(&factory, BRepPrimAPI_MakeRevol(profile, gp::OZ()).Shape());
  const double length = GCPnts_AbscissaPoint::Length(BRepAdaptor_Curve(profile));
  for (const double angle : {0.0, 0.3, 0.5, 1.1, 2.0}) {
    const gp_Pln plane(gp::Origin(), gp_Dir(std::cos(angle), std::sin(angle), 0));
    const VEXBody* section = Run(VEXCreateTopIntersect(&factory, &data, Plane(plane), vase));
    ASSERT_TRUE(section) << angle;
    EXPECT_NEAR(VEXMassProperties3D(section).GetLength(), 2 * length, 1e-3) << angle;
  }
}

/// As the last one of a row of planes does, but for a rounding.
TEST_F(BodySections, AreWholeWhereThePlaneRunsThroughBothEndsOfABowedBorder) {
  // The bow is how far the border stands out in its middle, and the rounding is how far the plane
  // lies beside the two ends of that border.
  const struct {
    double size, bow, rounding;
  } cases[] = {{40, 0.0005, 1e-6}, {100, 0.001, 1e-8}, {400, 0.1, 1e-7}, {100, 3, 0}};
  for (const auto& c : cases) {
    // With i = 1 comes the middle control point of the border at x = 0. A curve of degree 2 goes
    // half the way towards it, so it is moved by twice the bow: for a bow of 3 it stands at x = -6
    // and the border reaches -3.
    VEXMathGridOfPoints poles(2, 3);
    for (int i = 0; i < 6; ++i)
      poles(i / 3, i % 3) = {i / 3 * c.size - (i == 1 ? 2 * c.bow : 0), i % 3 * c.size / 2, 0.0};
    VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(2), 0, poles, nullptr);
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXBody* sheet = Run(VEXCreateTopSkin(&factory, &data, surface, limits));
    const VEXBody* section =
        Run(VEXCreateTopIntersect(&factory, &data, Plane(gp_Pln(gp_Pnt(-c.rounding, 0, 0), gp::DX())), sheet));
    ASSERT_TRUE(section) << c.bow;
    // The section runs from near one end of the border to near the other, so it is about as long
    // as the sheet. The rounding shortens it a little, in the first case by about 0.1 percent,
    // which the margin of 1 percent allows.
    EXPECT_NEAR(VEXMassProperties3D(section).GetLength(), c.size, 0.01 * c.size) << c.bow;
  }
}

/// Within the resolution the plane lies on that face.
TEST_F(BodySections, AreTheOutlineOfAFlatFaceThatThePlaneHardlyMisses) {
  // Rounding by 6 leaves a flat top of 60 - 12 = 48 by 40 - 12 = 28 at z = 30.
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(60, 40, 30).Shape();
  BRepFilletAPI_MakeFillet rounding(box);
  for (TopExp_Explorer edge(box, TopAbs_EDGE); edge.More(); edge.Next())
    rounding.Add(6, TopoDS::Edge(edge.Current()));
  // The second body has the same form in spline surfaces, so its top can't be known as flat by the
  // type of its surface.
  for (const TopoDS_Shape& shape : {rounding.Shape(), BRepBuilderAPI_NurbsConvert(rounding.Shape()).Shape()})
    for (const double height : {29.999, 29.9991, 30.0, 30.0009}) {
      VEXBody *plane = Plane(height), *block = VEXBodyOf(&factory, shape);
      const VEXBody* section = Run(VEXCreateTopIntersect(&factory, &data, plane, block));
      ASSERT_EQ(All(section, 2).Size(), 1) << height;
      EXPECT_EQ(All(section, 1).Size(), 4) << height;
      // A true section 0.001 below the top would be wider by the root of 2 * 6 * 0.001, about
      // 0.11, on each side, since the rounding starts off so flat. An area of exactly 1344 shows
      // that the outline of the top was taken instead.
      EXPECT_NEAR(VEXMassProperties3D(section).GetArea(), 48 * 28, 1e-6) << height;
      VEXListPtrVEXGeometry sources;
      // The one face of the section must be traced both to the plane and to a face of the block.
      journal.FindFirsts(All(section, 2)[1], sources);
      EXPECT_TRUE(sources.Locate(All(plane, 2)[1])) << height;
      EXPECT_TRUE(std::ranges::any_of(All(block, 2), [&](VEXCell* face) { return sources.Locate(face); })) << height;
    }
}

TEST_F(BodySections, OfPlanesThatTouchComeFromTheBordersOfBoth) {
  // The second plane has x as its normal and y as its first direction, so the wall stands at x = 0
  // with y and z from 0 to 10. It meets the floor along y from 0 to 10, on a border of both, and
  // the common edge must be traced to these borders and not just to the faces.
  const gp_Pln planes[] = {gp_Pln(gp::XOY()), gp_Pln(gp_Ax3(gp_Pnt(), gp::DX(), gp::DY()))};
  VEXBody *floor = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(planes[0], 0, 10, 0, 10)),
          *wall = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(planes[1], 0, 10, 0, 10));
  const VEXBody* common = Run(VEXCreateTopIntersect(&factory, &data, floor, wall));
  ASSERT_EQ(All(common, 1).Size(), 1);
  VEXListPtrVEXGeometry sources;
  journal.FindFirsts(All(common, 1)[1], sources);
  for (const VEXBody* body : {floor, wall})
    EXPECT_TRUE(std::ranges::any_of(All(body, 1), [&](VEXCell* border) { return sources.Locate(border); }));
}

TEST_F(BodySections, HaveOneEdgeWhereTheyGoOnSmoothly) {
  // The outline has two straight sides of 10 and two half circles of radius 3 that bulge outwards,
  // so its length is 20 + 6 pi. It goes on smoothly at all four joints, so the section can become
  // one closed edge, which has a single vertex.
  const gp_Pnt a(0, 0, 0), b(10, 0, 0), c(10, 6, 0), d(0, 6, 0);
  BRepBuilderAPI_MakeWire outline;
  outline.Add(BRepBuilderAPI_MakeEdge(a, b));
  outline.Add(BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(b, gp_Pnt(13, 3, 0), c).Value()));
  outline.Add(BRepBuilderAPI_MakeEdge(c, d));
  outline.Add(BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(d, gp_Pnt(-3, 3, 0), a).Value()));
  const TopoDS_Shape slot = BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire()).Face(), gp_Vec(0, 0, 8));
  VEXBody* body = VEXReadBodies(&factory, bodies::File(slot).name).at(0);
  const VEXBody* whole = Smooth(Run(VEXCreateTopIntersect(&factory, &data, Plane(4), body)));
  ASSERT_EQ(All(whole, 1).Size(), 1);
  EXPECT_EQ(All(whole, 0).Size(), 1);
  EXPECT_NEAR(VEXMassProperties3D(whole).GetLength(), 20 + 6 * std::acos(-1.0), 1e-6);
  VEXBody* box = Cut(BRepPrimAPI_MakeBox(3, 4, 5).Shape(), 2);
  // At the corners of a box nothing goes on smoothly. The operator then hands back the very body
  // it was given and not a copy.
  EXPECT_EQ(Smooth(box), box);
}

TEST_F(BodySections, KeepThePartsOfALoneEdgeUntilTheyAreDestroyed) {
  VEXBody* square = Square(0);
  auto* face = static_cast<VEXFace*>(All(square, 2)[1]);
  const int before = factory.GetNumberOfObjects();
  VEXTopologicalOperator edit(&factory, &data);
  for (const bool isCut : {true, false}) {
    VEXBody* wire = isCut ? Line({-5, 5, 0}, {15, 5, 0}) : Line({2, 5, 0}, {8, 5, 0});
    const VEXEdge_var edge(static_cast<VEXEdge*>(All(wire, 1)[1]));
    // The edge leaves its wire before the wire is removed, so SplitEdge gets an edge that is in no
    // body.
    wire->GetDomain(1)->RemoveCell(edge);
    factory.Remove(wire, 1);
    VEXEdge** parts = nullptr;
    short* codes = nullptr;
    const int number = edit.SplitEdge(edge, face, parts, codes);
    // From x = -5 to 15 the line crosses the borders of the square at 0 and 10, which makes three
    // parts. From 2 to 8 it stays inside and comes back as one.
    EXPECT_EQ(number, isCut ? 3 : 1);
    for (int i = 0; i < number; ++i) {
      EXPECT_EQ(parts[i]->GetState(), 0);
      // No body holds the parts, so each must be destroyed here, and both arrays freed after that.
      // A part left over would show in the number of objects below.
      edit.DestroyEdge(parts[i]);
    }
    delete[] parts;
    delete[] codes;
    edit.RecalculateTouched(face);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
  EXPECT_EQ(VEXHDKName(face).GetText(3), "Face1");
}

/// Between its two holes it never leaves the tube by more than the resolution.
TEST_F(BodySections, ALineThatGrazesATubeMeetsItInPoints) {
  constexpr double radius = 15, slope = 0.01;
  VEXBody* tube = VEXBodyOf(&factory, BRepPrimAPI_MakeCylinder(radius, 30).Shell());
  // The line enters the tube at this point and leaves it 2 * 15 * sin(0.01), about 0.3, farther
  // on. In between it is at most 15 * (1 - cos(0.01)) = 0.00075 away from the wall. Even so the
  // two holes must stay two points, and not become an edge along the wall or a single point.
  const VEXMathPoint on(0, radius, 10);
  const VEXMathVector along(std::cos(slope), -std::sin(slope), 0);
  const VEXBody* common = Run(VEXCreateTopIntersect(&factory, &data, tube, Line(on - along * 20, on + along * 20)));
  ASSERT_TRUE(common);
  EXPECT_EQ(All(common, 1).Size(), 0);
  EXPECT_EQ(All(common, 0).Size(), 2);
}

/// The sheet itself stays as it is, and what it cuts out lies on it.
TEST_F(BodySections, ASheetCutsAsThePlaneOfItDoes) {
  const TopoDS_Shape pipe =
      BRepAlgoAPI_Fuse(BRepPrimAPI_MakeCylinder(10, 30).Shape(), BRepPrimAPI_MakeSphere(gp_Pnt(8, 3, 15), 9).Shape())
          .Shape();
  VEXMathGridOfPoints corners(2, 2);
  // The corners lie on z = 15 + 0.3 * x, from 3 at x = -40 to 27 at x = 40. That is the plane used
  // for comparison below, with the normal (-0.3, 0, 1), but given as a spline surface.
  for (int i = 0; i < 4; ++i)
    corners(i / 2, i % 2) = {i / 2 ? 40.0 : -40.0, i % 2 ? 40.0 : -40.0, i / 2 ? 27.0 : 3.0};
  VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXBody* sheet = Run(VEXCreateTopSkin(&factory, &data, surface, limits));
  // Counts the curves that the kernel keeps for the borders of the sheet. Shapes share their
  // edges, so a cut could leave further curves on those of its input, and the count would grow.
  const auto countCurves = [&] {
    int number = 0;
    for (const VEXCell* edge : All(sheet, 1))
      number += Handle(BRep_TEdge)::DownCast(VEXShape(edge).TShape())->Curves().Size();
    return number;
  };
  const int before = countCurves();
  const VEXBody* cut = Run(VEXCreateTopIntersect(&factory, &data, sheet, VEXBodyOf(&factory, pipe)));
  EXPECT_EQ(countCurves(), before);

  const gp_Pln plane(gp_Pnt(0, 0, 15), gp_Dir(-0.3, 0, 1));
  const VEXBody* wanted =
      Run(VEXCreateTopIntersect(&factory, &data, VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(plane, -60, 60, -60, 60)),
                                VEXBodyOf(&factory, pipe)));
  ASSERT_TRUE(cut && wanted);
  EXPECT_EQ(All(cut, 1).Size(), All(wanted, 1).Size());
  EXPECT_NEAR(VEXMassProperties3D(cut).GetLength(), VEXMassProperties3D(wanted).GetLength(), 1e-5);
  for (const VEXCell* cell : All(cut, 1)) {
    const TopoDS_Edge edge = TopoDS::Edge(VEXShape(cell));
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, low, high);
    // The kernel finds a stored curve by the identity of its surface. A result other than null
    // therefore shows that the edge was laid on the surface of the sheet itself and not just on a
    // plane that equals it.
    const Handle(Geom2d_Curve) on =
        BRep_Tool::CurveOnSurface(edge, VEXKernelSurface(surface), TopLoc_Location(), low, high);
    ASSERT_FALSE(on.IsNull());
    // The two curves must also run alike: at the same parameter the point on the surface and the
    // point in space fall together.
    for (const double ratio : {0.0, 0.3, 0.8, 1.0}) {
      const double t = low + ratio * (high - low);
      EXPECT_NEAR(VEXKernelSurface(surface)->Value(on->Value(t).X(), on->Value(t).Y()).Distance(curve->Value(t)), 0,
                  1e-5);
    }
  }
}

/// A polyline pulled straight is one face.
TEST_F(BodySections, AreWholeOnSheetsWithCreases) {
  // Seen from the side, one riser stands at x = 30 from height 0 to 30 and one at x = 70 from 30
  // to 40, each followed by a flat tread. A plane at a height between the treads meets one riser,
  // in a line as long as the pull, 100.
  VEXBody *stairs = Pull({{30, 0, 0}, {30, 0, 30}, {70, 0, 30}, {70, 0, 40}, {110, 0, 40}}, VEXMathVector(0, 100, 0)),
          *planes = factory.CreateBody();
  for (int i = 1; i <= 8; ++i)
    planes->AddDomain(Plane(5 * i)->GetDomain(1));
  std::map<double, double> lengths; // by height
  for (const VEXCell* edge : All(Run(VEXCreateTopIntersect(&factory, &data, planes, stairs)), 1)) {
    VEXMathPoint centre;
    edge->GetCentre(centre);
    // Pieces at the same height are added up, since a line may come in several edges. Rounding
    // makes the keys whole numbers, so the heights below find them exactly.
    lengths[std::round(centre.z)] += static_cast<const VEXEdge*>(edge)->GetLength();
  }
  for (const double height : {5, 10, 15, 20, 25, 35}) // at 30 and 40 a step lies in the plane
    EXPECT_NEAR(lengths[height], 100, 1e-6) << height;
}

TEST_F(BodySections, OfATrimmedSheetWithACreaseByAnotherAreWhole) {
  const VEXBody* roof = Pull({{0, 0, 0}, {50, 0, 30}, {100, 0, 0}}, VEXMathVector(0, 100, 0));
  VEXBody* wall = Pull({{-10, 20, -50}, {55, 90, -50}, {110, 25, -50}}, VEXMathVector(0, 0, 100));
  // The box reaches from this slanting line towards smaller x, so the part of the roof with larger
  // x remains.
  const gp_Ax2 place(gp_Pnt(80, -20, -50), gp::DZ(), gp_Dir(-1, 2, 0)); // the roof is cut from (70 0) to (20 100)
  const TopoDS_Shape trimmed =
      BRepAlgoAPI_Cut(VEXShape(roof), BRepPrimAPI_MakeBox(place, 200, 200, 100).Shape()).Shape();
  const VEXBody* section = Run(VEXCreateTopIntersect(
      &factory, &data, VEXBodyOf(&factory, TopExp_Explorer(trimmed, TopAbs_FACE).Current()), wall));
  ASSERT_TRUE(section);
  // The wall meets the slanting border, x = 70 - y / 2, at x = 35.5, turns at 55 and leaves the
  // roof at 100. For each unit of x it goes 14 / 13 along y before the turn and 13 / 11 after it,
  // while the roof rises or falls by 30 / 50 = 0.6. That makes about 31.0 + 74.7 = 105.7.
  const double before = 55 - 35.5, after = 100 - 55; // the corner of the wall, along x
  EXPECT_NEAR(VEXMassProperties3D(section).GetLength(),
              before * std::hypot(1, 14 / 13.0, 0.6) + after * std::hypot(1, 13 / 11.0, 0.6), 1e-4);
}

/// Lines and arcs drawn as one curve and pulled straight: the parameters run faster along the lines.
TEST_F(BodySections, OfAWallWithRoundCornersAreWholeAndLieInTheirPlanes) {
  const double along[] = {-48, 0, 48, 50}; // on each side
  VEXMathGridOfPoints poles(17, 2);
  std::vector<double> weights;
  // Each of the four sides has four control points, and the first one comes again to close the
  // ring, in two rows at z = -100 and 100. A side lies 50 from the middle and runs straight from
  // -48 to 48. The corner point at 50, with the root of 0.5 as its weight, makes the way to the
  // next side a quarter circle of radius 2.
  for (int k = 0; k < 34; ++k) {
    const double turn = k % 17 / 4 * VEXPI / 2, way = along[k % 17 % 4], sine = std::sin(turn), cosine = std::cos(turn);
    poles(k % 17, k / 17) = {50 * cosine - way * sine, 50 * sine + way * cosine, k < 17 ? -100.0 : 100.0};
    weights.push_back(k % 17 % 4 == 3 ? std::sqrt(0.5) : 1);
  }
  // Eight spans of degree 2, a line and an arc for each side. The number of control points is the
  // sum of the multiplicities less 3: 3 + 7 * 2 + 3 - 3 = 17.
  const VEXKnotVector around(2, {0, 1, 2, 3, 4, 5, 6, 7, 8}, {3, 2, 2, 2, 2, 2, 2, 2, 3});
  VEXBody* wall = Skin(factory.CreateNurbsSurface(around, VEXKnotVector(1), 1, poles, weights.data()));
  for (const double slope : {0.0, 0.2, 0.6, 1.0}) {
    const VEXMathVector normal(VEXMathDirection(slope, 0, 1));
    double length = 0, farthest = 0; // as seen from above, and from the plane
    VEXBody* plane = Plane(gp_Pln(gp::Origin(), gp_Dir(slope, 0, 1)));
    for (const VEXCell* cell : All(Run(VEXCreateTopIntersect(&factory, &data, plane, wall)), 1)) {
      const auto* edge = static_cast<const VEXEdge*>(cell);
      VEXCrvParam start, end, at;
      edge->GetParams(start, end);
      VEXMathPoint last = edge->GetCurve()->EvalPoint(start);
      for (int i = 1; i <= 1000; ++i) {
        at.SetParam(i / 1000.0, start, end);
        const VEXMathPoint point = edge->GetCurve()->EvalPoint(at);
        // Without z the length doesn't depend on the slope. From above each section is the outline
        // itself: four lines of 96 and four quarter circles of radius 2, so 384 + 4 pi.
        length += std::hypot(point.x - last.x, point.y - last.y);
        // The plane runs through the origin and the normal has length 1, so this product is the
        // distance from the plane.
        farthest = std::max(farthest, std::abs((point - VEXMathPoint()) * normal));
        last = point;
      }
    }
    EXPECT_NEAR(length, 384 + 4 * VEXPI, 0.01) << slope;
    EXPECT_LT(farthest, 0.001) << slope;
  }
}
