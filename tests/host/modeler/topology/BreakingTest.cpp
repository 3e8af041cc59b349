/*
 * Runs the operators that cut, trim, split, extend, project and untrim bodies, or lay strips along
 * their borders, on small shapes whose results can be worked out by hand. Helpers of the fixture
 * build sheets, paths and tubes in the shared factory, an operator is run on them, and the result
 * is judged by its cells, length, area and the kernel's own check. Many tests loop over a table of
 * named cases. Several reuse an operand after an operator has run on it, so they rely on its being
 * left as it was.
 */
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepLib.hxx>
#include <GCE2d_MakeSegment.hxx>
#include <Geom2dConvert.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS_Iterator.hxx>
#include <gp_Cone.hxx>

#include "Bodies.h"
#include "TopOperators.h"
#include "VEXHybAssemble.h"
#include "VEXHybDisconnect.h"
#include "VEXHybIntersect.h"
#include "VEXHybProject.h"
#include "VEXKernelBridge.h"
#include "VEXLayDownOperator.h"
#include "VEXMassProperties1D.h"
#include "VEXSearch.h"
#include "VEXTopBoundary.h"
#include "VEXTopExtrapolWireOpe.h"
#include "VEXTopMeasures.h"
#include "VEXTopSplitShell.h"
#include "VEXTopSplitWire.h"
#include "VEXTopTrimWire.h"
#include "VEXTopUntrimOperator.h"
#include "VEXTopologicalBlend.h"
#include "VEXTopologicalOperator.h"
#include "VEXTrimMultiShell.h"

namespace {

// The factory, the data and the journal come from the base class and are shared by all that one
// test makes.
class Breaking : public TopOperators {
protected:
  VEXBody* Assemble(const std::vector<VEXBody*>& bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return Run(VEXCreateTopAssemble(&factory, &data, list));
  }
  // Sheet i begins at x = 10 i, so neighbours touch along a whole side and the assembly joins them
  // there: two sheets have 7 edges, not 8.
  VEXBody* Row(int count) { // sheets side by side, 10 by 10 each
    std::vector<VEXBody*> sheets;
    for (int i = 0; i < count; ++i)
      sheets.push_back(Square(10 * i));
    return Assemble(sheets);
  }
  // Needs at least two corners, since n corners give n - 1 lines. A single line is returned as it
  // is, without an assembly. Repeating the first corner at the end closes the path.
  VEXBody* Path(const std::vector<VEXMathPoint>& corners) {
    std::vector<VEXBody*> lines;
    for (std::size_t i = 0; i + 1 < corners.size(); ++i)
      lines.push_back(Line(corners[i], corners[i + 1]));
    return lines.size() > 1 ? Assemble(lines) : lines[0];
  }
  // One body serves as both cutting arguments.
  VEXBody* Disconnect(VEXBody* body, VEXBody* cut) {
    return Run(VEXCreateTopDisconnect(&factory, &data, body, cut, cut));
  }
  // The first parameter is the angle and the second the height, so the skin goes from 0 to height
  // along z. It covers the full turn and therefore has a seam, at angle 0 where x = radius.
  VEXBody* Tube(double radius = 10, double height = 50) { // open at both ends
    VEXSurface* tube = factory.Hold<VEXSurface>(
        VEXWrap(&factory, Handle(Geom_Surface)(new Geom_CylindricalSurface(gp_Ax3(), radius))));
    return Run(VEXCreateTopSkin(&factory, &data, tube,
                                VEXSurLimits(tube->CreateParam(0, 0), tube->CreateParam(VEX2PI, height))));
  }
  // A body of points only has no edges and gives 0, which the projection cases count on.
  static double LengthOf(const VEXBody* wire) {
    double length = 0;
    for (const VEXCell* edge : All(wire, 1))
      length += static_cast<const VEXEdge*>(edge)->GetLength();
    return length;
  }
  static double AreaOf(const VEXGeometry* object) { return VEXMassProperties3D(object).GetArea(); }
  static bool IsSound(const VEXBody* body) { return BRepCheck_Analyzer(VEXShape(body)).IsValid(); }
  // Asks the journal what became of a cell and leaves out the cell itself and entries of another
  // dimension. A face cut in two gives 2, if both halves are new.
  int CountLasts(const VEXCell* cell) const { // others of its kind
    VEXListPtrVEXGeometry lasts;
    journal.FindLasts(cell, lasts);
    return static_cast<int>(std::count_if(lasts.begin(), lasts.end(), [cell](const VEXGeometry* last) {
      const auto* other = dynamic_cast<const VEXCell*>(last);
      return other && other != cell && other->GetDimension() == cell->GetDimension();
    }));
  }
  // Takes the middle of the limits of the surface under the first face, not of the face itself.
  // The two agree only where the face covers its surface.
  static VEXMathPoint MiddleOf(const VEXBody* face) {
    VEXSurface* surface = static_cast<VEXFace*>(All(face, 2)[1])->GetSurface();
    VEXSurLimits limits;
    surface->GetLimits(limits);
    VEXSurParam middle;
    middle.SetParam(0.5, 0.5, limits);
    return surface->EvalPoint(middle);
  }
};

/// The crest of a thread: it winds round a tube of radius 10, from one angle to the other, 3 high and 5 up each turn.
TopoDS_Shape Crest(double from, double to) {
  const Handle(Geom_CylindricalSurface) tube = new Geom_CylindricalSurface(gp_Ax3(), 10);
  // The slope is for each radian. A turn climbs 5 and the crest is 3 high, which leaves a gap of
  // 2, so the turns never overlap even when the angles span more than one.
  constexpr double slope = 5 / VEX2PI, height = 3;
  const gp_Pnt2d corners[] = {
      {from, slope * from}, {to, slope * to}, {to, slope * to + height}, {from, slope * from + height}};
  BRepBuilderAPI_MakeWire border;
  for (int i = 0; i < 4; ++i) {
    const Handle(Geom2d_TrimmedCurve) side = GCE2d_MakeSegment(corners[i], corners[(i + 1) % 4]).Value();
    border.Add(BRepBuilderAPI_MakeEdge(Geom2dConvert::CurveToBSplineCurve(side), tube).Edge());
  }
  const TopoDS_Shape face = BRepBuilderAPI_MakeFace(tube, border.Wire()).Shape();
  // The edges were made from curves in the parameters of the tube and have no curve in space until
  // this call.
  BRepLib::BuildCurves3d(face);
  return face;
}

/// Each edge lies beside its faces in a way of its own, as in most imported bodies.
TopoDS_Shape Loosened(const TopoDS_Shape& shape, double distance) {
  // The map holds an edge shared by two faces once, so it is moved once. Its indices start at 1.
  // The shape is changed in place and then returned, so callers pass one made for the purpose.
  TopTools_IndexedMapOfShape edges;
  TopExp::MapShapes(shape, TopAbs_EDGE, edges);
  BRep_Builder builder;
  for (int i = 1; i <= edges.Extent(); ++i) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges(i));
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, low, high);
    // Edges shrunk to a point, such as the tip of a cone, may have no curve in space to move.
    if (curve.IsNull())
      continue;
    // The index sets the direction, so it differs from edge to edge but is the same on each run.
    // The first two parts cannot both be zero, so there is always a length to normalize by.
    const gp_Vec away = gp_Vec(std::cos(i), std::sin(i), std::cos(3 * i)).Normalized() * distance;
    // The tolerance has to cover the shift or the edge would no longer count as lying on its
    // faces. A distance of 0.01 gives edges 0.03 and vertices 0.04, since a vertex must be at
    // least as loose as its edges. The curve is moved as a copy.
    builder.UpdateEdge(edge, Handle(Geom_Curve)::DownCast(curve->Translated(away)), 3 * distance);
    for (TopoDS_Iterator vertex(edge); vertex.More(); vertex.Next())
      builder.UpdateVertex(TopoDS::Vertex(vertex.Value()), 4 * distance);
  }
  return shape;
}

} // namespace

TEST_F(Breaking, FacesShareNothingAlongACut) {
  VEXBody *two = Row(2), *three = Row(3);
  // The counts show what is shared. Across both faces each half keeps two faces joined by one
  // edge, with 7 edges and 6 vertices, so 14 and 12 in all. In the row of three the cut ends at x
  // = 20, where the uncut third face still holds both halves: they share the vertex there, which
  // gives 13 vertices and one domain. The tube falls into three faces but two domains, since its
  // seam divides one of the halves.
  const struct {
    const char* name;
    VEXBody *body, *cut;
    int domains, faces, edges, vertices;
  } cases[] = {
      {"across both faces", two, Line({-5, 4, 0}, {25, 4, 0}), 2, 4, 14, 12},
      {"along the common border", two, Line({10, 0, 0}, {10, 10, 0}), 2, 2, 8, 8},
      {"across two faces of three", three, Line({-5, 4, 0}, {20, 4, 0}), 1, 5, 17, 13},
      {"an L", Square(0), Path({{-5, 4, 0}, {5, 4, 0}, {5, -5, 0}}), 2, 2, 10, 10},
      {"a cross", Square(0), Assemble({Line({-5, 4, 0}, {15, 4, 0}), Line({4, -5, 0}, {4, 15, 0})}), 4, 4, 16, 16},
      {"a closed cut", Square(0), Path({{2, 2, 0}, {5, 2, 0}, {5, 5, 0}, {2, 2, 0}}), 2, 2, 10, 10},
      {"stops short", Square(0), Line({-5, 4, 0}, {5, 4, 0}), 1, 1, 4, 4},
      {"reaches the border within the resolution", Square(0), Line({0.0008, 4, 0}, {10, 4, 0}), 2, 2, 8, 8},
      {"misses", Square(0), Line({-5, 4, 3}, {15, 4, 3}), 1, 1, 4, 4},
      {"a tube lengthwise", Tube(), Assemble({Line({0, 10, -5}, {0, 10, 60}), Line({0, -10, -5}, {0, -10, 60})}), 2, 3,
       11, 10}};
  for (const auto& c : cases) {
    // Measured before the cut, so that it can be compared both with the parts and with the operand
    // afterwards.
    const double area = AreaOf(c.body);
    const VEXBody* parted = Disconnect(c.body, c.cut);
    ASSERT_TRUE(parted) << c.name;
    EXPECT_EQ(parted->GetNumberOfDomains(), c.domains) << c.name;
    EXPECT_EQ(All(parted, 2).Size(), c.faces) << c.name;
    EXPECT_EQ(All(parted, 1).Size(), c.edges) << c.name;
    EXPECT_EQ(All(parted, 0).Size(), c.vertices) << c.name;
    EXPECT_NEAR(AreaOf(parted), area, 1e-4 * area) << c.name;
    EXPECT_TRUE(IsSound(parted)) << c.name;
    EXPECT_NEAR(AreaOf(c.body), area, 1e-9 * area) << c.name; // as it was
  }
}

TEST_F(Breaking, AFaceThatWindsRoundItsSurfaceIsCutOnEachTurn) {
  // 99.91 and 0.3 squared add up to 100, so both lines lie exactly on the tube of radius 10, where
  // the plane y = 0.3 cuts it too.
  const double x = std::sqrt(99.91);
  VEXBody* lines = Assemble({Line({x, 0.3, -20}, {x, 0.3, 40}), Line({-x, 0.3, -20}, {-x, 0.3, 40})});
  VEXBody* plane =
      VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(0, 0.3, 0), gp::DY()), -50, 50, -50, 50).Shape());
  // The cut meets the tube at angles near 0.03 and 3.11, and again each turn. From 0.12 to 12.4 it
  // passes 3.11, 6.31 and 9.39, three places and so four parts. From -7 there are three more, at
  // -6.25, -3.17 and 0.03, which makes seven.
  const struct {
    const char* name;
    double from, to;
    VEXBody* by;
    int parts;
  } cases[] = {{"less than a turn, by a plane", 0.5, 6, plane, 2},
               {"nearly two turns, by a plane", 0.12, 12.4, plane, 4},
               {"nearly two turns, by lines", 0.12, 12.4, lines, 4},
               {"three turns, by lines", -7, 12.4, lines, 7}};
  for (const auto& c : cases) {
    VEXBody* crest = VEXBodyOf(&factory, Crest(c.from, c.to));
    const VEXBody* parted =
        Disconnect(crest, c.by == plane ? Run(VEXCreateTopIntersect(&factory, &data, crest, plane)) : lines);
    // The border is a slanted parallelogram when the tube is unrolled, and slanting keeps the
    // area: radius 10 times the angle times the height 3.
    const double area = 30 * (c.to - c.from);
    EXPECT_EQ(parted->GetNumberOfDomains(), c.parts) << c.name;
    EXPECT_NEAR(AreaOf(parted), area, 1e-4 * area) << c.name;
    EXPECT_TRUE(IsSound(parted)) << c.name;
  }
}

TEST_F(Breaking, ACutRightBesideABorderTakesNothingAway) {
  // The strip between cut and border is at most 0.0019 wide. With an end at 0.0019 it has an area
  // of about 0.0115, far more than the 1e-5 allowed below, so a lost strip would show.
  for (const double end : {0.0004, 0.0011, 0.0015, 0.0019}) { // the first runs along the border
    const VEXBody* parted = Disconnect(Square(0), Line({0, 0.0004, 0}, {10, end, 0}));
    ASSERT_TRUE(parted);
    EXPECT_NEAR(AreaOf(parted), 100, 1e-5) << end;
    EXPECT_TRUE(IsSound(parted)) << end;
  }
}

TEST_F(Breaking, FacesWhoseCommonCornerWasDraggedAwayAndBackAreCutAsBefore) {
  VEXBody* two = Row(2);
  const VEXVar<VEXNurbsSurface> left(static_cast<VEXFace*>(All(two, 2)[1])->GetSurface()),
      right(static_cast<VEXFace*>(All(two, 2)[2])->GetSurface());
  // First away by 5, then back to 0. One surface moves before the other, so for a while the two
  // faces do not meet at their corner. Asking for the box each time makes the body take note of
  // every such state.
  for (const double height : {5.0, 0.0}) {
    VEXMathBox box;
    // Pole (2, 1) of the left sheet and pole (1, 1) of the right one are the same corner, at (10,
    // 0).
    left->SetOneControlPoint(2, 1, {10, 0, height});
    two->GetBoundingBox(box);
    right->SetOneControlPoint(1, 1, {10, 0, height});
    two->GetBoundingBox(box);
  }
  const VEXBody* parted = Disconnect(two, Line({-5, 4, 0}, {25, 4, 0}));
  ASSERT_TRUE(parted);
  EXPECT_EQ(parted->GetNumberOfDomains(), 2);
  EXPECT_EQ(All(parted, 2).Size(), 4);
  EXPECT_TRUE(IsSound(parted));
}

TEST_F(Breaking, BodiesAreCutWhoseEdgesLieBesideTheirFaces) {
  // The two cans are made separately because Loosened changes the shape it is given.
  const struct {
    const char* name;
    TopoDS_Shape shape;
    double beside;
  } cases[] = {{"box", BRepPrimAPI_MakeBox(20, 20, 20).Shell(), 0.01},
               {"can", BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(10, 10, 0), gp::DZ()), 10, 20).Shell(), 0.01},
               {"a better can", BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(10, 10, 0), gp::DZ()), 10, 20).Shell(), 0.003}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    VEXBody* body = VEXBodyOf(&factory, Loosened(c.shape, c.beside));
    VEXBody* plane = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(gp_Pnt(5, 0, 0), gp::DX()), -50, 50, -50, 50));
    // The intersection is laid down on the body first, for its edges need not lie on the faces
    // closely enough while the borders of the body are loosened.
    VEXBody* cut =
        Run(VEXCreateTopLayDown(&factory, &data, Run(new VEXHybIntersect(&factory, &data, body, plane)), body));
    const double area = AreaOf(body);
    VEXBody* wires = factory.CreateBody(); // each edge of the cut is known to lie on the body
    // Cutting has to be active while the wires are made from it, and is switched off again right
    // after.
    VEXTopCutting::ActivateCutting(cut, body);
    VEXTopologicalOperator(&factory, &data).CreateWiresFromCuttings(body, body->GetDomain(1), wires);
    VEXTopCutting::DesactivateCutting(cut);
    // An edge missing here would leave a gap in the cut, and the body would stay in one piece.
    EXPECT_EQ(All(wires, 1).Size(), All(cut, 1).Size());
    const VEXBody* parted = Disconnect(body, wires);
    ASSERT_TRUE(parted);
    EXPECT_EQ(parted->GetNumberOfDomains(), 2);
    EXPECT_TRUE(IsSound(parted));
    // The tolerance is wide because the borders themselves lie up to 0.01 beside the faces.
    EXPECT_NEAR(AreaOf(parted), area, 1e-3 * area);
  }
}

TEST_F(Breaking, TheJournalNamesEveryCell) {
  VEXBody* three = Row(3);
  const VEXBody* parted = Disconnect(three, Line({-5, 4, 0}, {20, 4, 0}));
  // The cut crosses the first face from side to side, so it lives on as two faces.
  EXPECT_EQ(CountLasts(All(three, 2)[1]), 2);
  // These are the corners of the body before the cut. One that is also in the result has to name
  // itself among its successors, or a search by way of the journal would lose it.
  const VEXListPtrVEXCell corners = All(three, 0);
  for (VEXCell* corner : corners)
    if (corner->BelongsTo(parted)) {
      VEXListPtrVEXGeometry lasts;
      journal.FindLasts(corner, lasts);
      EXPECT_TRUE(lasts.Locate(corner));
    }
  // In the other direction, each cell of the result must lead back to at least one origin, the new
  // edges and vertices along the cut included.
  for (const int dimension : {0, 1, 2})
    for (const VEXCell* cell : All(parted, dimension)) {
      VEXListPtrVEXGeometry firsts;
      journal.FindFirsts(cell, firsts);
      EXPECT_GE(firsts.Size(), 1) << dimension;
    }
}

TEST_F(Breaking, AWireStaysOneWire) {
  VEXBody* path = Path({{0, 0, 0}, {10, 0, 0}, {20, 5, 0}});
  // The point lies 0.0005 beside the path and still counts as on it. A wire gets a vertex there
  // but is not parted: two edges become three, with four vertices, in one domain.
  const VEXBody* parted = Disconnect(path, Point({4, 0.0005, 0}));
  EXPECT_EQ(parted->GetNumberOfDomains(), 1);
  EXPECT_EQ(All(parted, 1).Size(), 3);
  EXPECT_EQ(All(parted, 0).Size(), 4);
  EXPECT_NEAR(LengthOf(parted), LengthOf(path), 1e-6);
  EXPECT_EQ(CountLasts(All(path, 1)[1]), 2);
  // A corner is there already, so nothing is added.
  EXPECT_EQ(All(Disconnect(path, Point({10, 0, 0})), 1).Size(), 2);
  VEXBody* ring = Path({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 0, 0}});
  // Both lines end on the ring, at (5, 0) and (10, 4), and each end divides one of its three
  // edges.
  EXPECT_EQ(All(Disconnect(ring, Assemble({Line({5, -5, 0}, {5, 0, 0}), Line({10, 4, 0}, {15, 4, 0})})), 1).Size(), 5);
}

TEST_F(Breaking, ShellsAreTrimmedTogether) {
  VEXListPtrVEXBody shells, wires;
  for (VEXBody* shell : {Row(3), Square(100), Square(200)})
    shells.Append(shell);
  // The first wire crosses the row, the other two cross the square at 100, and none comes near the
  // square at 200. That gives 2, 3 and 1 pieces.
  for (VEXBody* wire : {Line({-5, 4, 0}, {35, 4, 0}), Line({95, 2, 0}, {115, 2, 0}), Line({95, 7, 0}, {115, 7, 0})})
    wires.Append(wire);
  const auto trim = Own(VEXPGMCreateTrimMultiShellByWires(&factory, &data, wires, shells));
  trim->Run();
  const int pieces[] = {2, 3, 1};
  for (int i = 1; i <= 3; ++i) {
    VEXListPtrVEXBody bodies;
    VEXListPtrVEXPieceToKeep places;
    trim->GetResult(i, bodies, places);
    ASSERT_EQ(bodies.Size(), pieces[i - 1]);
    double area = 0;
    for (int k = 1; k <= bodies.Size(); ++k) {
      area += AreaOf(bodies[k]);
      EXPECT_EQ(places[k]->GetShellIndex(), i);
      // The place given for a piece must lie on that very piece, since it is what a caller would
      // hand back to choose it.
      EXPECT_LE(Own(VEXCreateDistanceMinTopo(&factory, &data, Point(places[k]->GetPoint()), bodies[k]))->GetDistance(),
                1e-6);
    }
    EXPECT_NEAR(area, AreaOf(shells[i]), 1e-4);
  }
  // Without a choice all pieces are kept: 300 of the row and 100 of each square.
  EXPECT_NEAR(AreaOf(trim->GetResult()), 500, 1e-3);
  // Each choice is a shell index and a point on the piece. Below y = 4 the row has 30 by 4, and
  // between the wires the square has 10 by 5. Nothing is chosen on the third shell, so it adds
  // nothing.
  VEXPieceToKeep low(1, {25, 1, 0}), middle(2, {105, 5, 0});
  VEXListPtrVEXPieceToKeep kept;
  // The list takes the addresses of the two local objects, which therefore have to live until the
  // second run is over.
  kept.Append(&low);
  kept.Append(&middle);
  trim->SetPiecesToKeep(kept);
  trim->Run();
  EXPECT_NEAR(AreaOf(trim->GetResult()), 120 + 50, 1e-3);
}

TEST_F(Breaking, AShellIsSplitLeftAndRight) {
  // Left is seen along the wire with the normal of the shell upwards. Going towards +x it is the
  // part above y = 4, which is 10 by 6. Turning either the wire or the shell swaps the sides. The
  // last wire reaches neither end of the row and divides it only because extrapolation is switched
  // on.
  const struct {
    const char* name;
    VEXBody *shell, *wire;
    int extrapolate;
    double left, right; // areas
  } cases[] = {{"one way", Square(0), Line({-5, 4, 0}, {15, 4, 0}), 0, 60, 40},
               {"the other way", Square(0), Line({15, 4, 0}, {-5, 4, 0}), 0, 40, 60},
               {"turned over", Square(0, 0, true), Line({-5, 4, 0}, {15, 4, 0}), 0, 40, 60},
               {"over two faces", Row(2), Line({-5, 4, 0}, {25, 4, 0}), 0, 120, 80},
               {"a wire that stops short", Row(2), Line({3, 4, 0}, {15, 4, 0}), 1, 120, 80}};
  for (const auto& c : cases)
    for (const int mode : {1, 4}) {
      const VEXBody* side = Run(VEXCreateTopSplitShell(&factory, &data, c.shell, c.wire, mode, c.extrapolate));
      ASSERT_TRUE(side) << c.name;
      EXPECT_NEAR(AreaOf(side), mode == 1 ? c.left : c.right, 1e-3) << c.name;
    }
  // Gives the number of the error, or 0 when nothing is thrown, so a split that wrongly succeeds
  // fails the comparison too.
  const auto fail = [&](VEXBody* wire) {
    try {
      Run(VEXCreateTopSplitShell(&factory, &data, Square(0), wire, 1, 0));
    } catch (const VEXError& error) {
      return error.GetNumber();
    }
    return 0;
  };
  // This wire lies on the face but reaches no border, and extrapolation is off.
  EXPECT_EQ(fail(Line({2, 4, 0}, {8, 4, 0})), 6051);
  // This one passes 5 above the face and never touches it.
  EXPECT_EQ(fail(Line({-5, 4, 5}, {15, 4, 5})), 6605);
}

TEST_F(Breaking, AWireKeepsTheSideOfItsCurve) {
  // The wire is run both ways along the same curve, and the expected lengths do not change. Mode 1
  // keeps the part from x = 3 to 10 in either case, the other two the part from 0 to 3.
  for (const short orientation : {1, -1})
    for (const int mode : {1, 2, 4}) {
      const VEXBody* side =
          Run(VEXCreateTopSplitWire(&factory, &data, Line({0, 0, 0}, {10, 0, 0}, orientation), Point({3, 0, 0}), mode));
      ASSERT_TRUE(side);
      EXPECT_NEAR(LengthOf(side), mode == 1 ? 7 : 3, 1e-6);
    }
  VEXBody* path = Path({{0, 0, 0}, {10, 0, 0}, {20, 0, 1}, {30, 0, 0}});
  // The point halves the middle one of three edges, so half of it and the last edge are left.
  EXPECT_EQ(All(Run(VEXCreateTopSplitWire(&factory, &data, path, Point({15, 0, 0.5}), 1)), 1).Size(), 2);
  // Before the start of the path there is nothing to keep, which gives no body rather than an
  // error.
  EXPECT_FALSE(Run(VEXCreateTopSplitWire(&factory, &data, path, Point({0, 0, 0}), 2)));
  // A point 1 beside the path does not divide it, and this is an error.
  EXPECT_THROW(Run(VEXCreateTopSplitWire(&factory, &data, path, Point({5, 1, 0}), 1)), VEXError);
}

TEST_F(Breaking, TwoWiresBecomeOneWhereTheyCross) {
  const auto cross = [&](int mode) {
    return Run(VEXCreateTopTrimWire(&factory, &data, Line({0, 0, 0}, {10, 0, 0}), Line({3, -5, 0}, {3, 15, 0}), mode));
  };
  // The lines cross at (3, 0), which leaves 3 and 7 of the first and 5 and 15 of the second. Modes
  // 1 and 3 keep the 7, modes 1 and 2 the 15.
  const double lengths[] = {7 + 15, 3 + 15, 7 + 5, 3 + 5};
  for (int mode = 1; mode <= 4; ++mode) {
    const VEXBody* wire = cross(mode);
    EXPECT_EQ(wire->GetNumberOfDomains(), 1);
    // The two ends and the crossing, which both edges share.
    EXPECT_EQ(All(wire, 0).Size(), 3);
    EXPECT_NEAR(LengthOf(wire), lengths[mode - 1], 1e-5) << mode;
  }
  VEXBody *bar = Line({0, 0, 0}, {10, 0, 0}),
          *roof = Path({{0, -3, 0}, {5, 2, 0}, {10, -3, 0}}); // they meet at 3 and 7
  // The roof climbs as fast as it goes, so between the meeting points it has two slopes of 2 by 2,
  // each the root of 8 long. As a whole it has two of 5 by 5. The bar has 4 between these points
  // and 6 outside.
  const double between = 4, over = 2 * std::sqrt(8.0), roofWhole = 2 * std::sqrt(50.0);
  const double twice[] = {between + over, 6 + over, between + roofWhole - over, 6 + roofWhole - over};
  for (int mode = 1; mode <= 4; ++mode)
    EXPECT_NEAR(LengthOf(Run(VEXCreateTopTrimWire(&factory, &data, bar, roof, mode))), twice[mode - 1], 1e-4) << mode;
  // Parallel lines have no place where they could be joined.
  EXPECT_THROW(Run(VEXCreateTopTrimWire(&factory, &data, bar, Line({0, 5, 0}, {9, 5, 0}), 1)), VEXError);
}

TEST_F(Breaking, WiresGoOnStraight) {
  // The limit is either a length or a body to stop at, hence auto. The vertex to go on from has to
  // be one of the wire's own ends.
  const auto longer = [&](VEXBody* wire, bool atStart, VEXBody* support, auto limit) {
    const auto extend = Own(VEXCreateTopExtrapolWireOpe(&factory, &data, wire, support));
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<VEXWire*>(wire->GetDomain(1))->GetExtremities(start, end);
    extend->SetLimit(atStart ? start : end, limit);
    extend->Run();
    return extend->GetResult();
  };
  // Its two edges are 20 long together. Going on by 5 moves the start to x = -5 or the end to y =
  // 15, as each end follows its own edge.
  VEXBody* path = Path({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}});
  for (const bool atStart : {true, false}) {
    const VEXBody* wire = longer(path, atStart, nullptr, 5.0);
    EXPECT_NEAR(LengthOf(wire), 25, 1e-6);
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<VEXWire*>(wire->GetDomain(1))->GetExtremities(start, end);
    ASSERT_TRUE(start && end);
    EXPECT_LE(start->GetMathPoint().DistanceTo({atStart ? -5.0 : 0.0, 0, 0}), 1e-6);
    EXPECT_LE(end->GetMathPoint().DistanceTo({10, atStart ? 10.0 : 15.0, 0}), 1e-6);
    EXPECT_EQ(wire->GetDomain(1)->GetNumberOfCells(), 3);
    EXPECT_NE(wire->GetDomain(1)->GetCell(atStart ? 1 : 3)->BelongsTo(path), 1); // the new one stands outside
  }
  // The path ends at y = 10 and climbs, so it meets the line at 17 after 7 more.
  EXPECT_NEAR(LengthOf(longer(path, false, nullptr, Line({0, 17, 0}, {20, 17, 0}))), 27, 1e-5);
  // Here the limit lies behind the end. It cannot be reached, and there is no result.
  EXPECT_FALSE(longer(path, false, nullptr, Line({0, -17, 0}, {20, -17, 0})));

  // A helix on a tube goes on to the border, over the seam.
  VEXBody* tube = Tube();
  auto* face = static_cast<VEXFace*>(All(tube, 2)[1]);
  // One radian on radius 10 goes 10 round while the height rises by 10, which gives a constant
  // slope.
  VEXCurve* helix = factory.CreatePLine(face->GetSurface(), face->GetSurface()->CreateParam(5, 10),
                                        face->GetSurface()->CreateParam(6, 20));
  short orientation = 1;
  VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &helix, nullptr, &orientation));
  const double turn = std::hypot(10.0, 10.0); // the length for each 10 of height
  EXPECT_NEAR(LengthOf(wire), turn, 1e-6);
  VEXBody* border = Run(VEXCreateTopBoundary(&factory, &data, tube, nullptr, nullptr, 0));
  // From height 20 to the upper border at 50 there are 30 to climb, three times the first stretch.
  // The angle goes from 6 to 9 and so passes the seam.
  EXPECT_NEAR(LengthOf(longer(wire, false, tube, border)), 4 * turn, 1e-4);
  // Backwards it is only 10 down to the lower border, one more stretch.
  EXPECT_NEAR(LengthOf(longer(wire, true, tube, border)), 2 * turn, 1e-4);
  EXPECT_NEAR(LengthOf(longer(wire, false, tube, 30.0)), turn + 30, 1e-4);
  // From face to face
  VEXBody* across = longer(Line({3, 4, 0}, {5, 5, 0}), false, Row(3),
                           Run(VEXCreateTopBoundary(&factory, &data, Row(3), nullptr, nullptr, 0)));
  ASSERT_TRUE(across);
  // The line climbs 1 for each 2 it goes. From (3, 4) it reaches the upper border y = 10 at x =
  // 15, on the second face, having crossed the border between the two.
  EXPECT_NEAR(LengthOf(across), std::hypot(12.0, 6.0), 1e-4);
}

/// Also where the part of a tube begins before the start of its surface and ends behind it.
TEST_F(Breaking, WiresGoOnOverTheSeamOfATube) {
  const auto wall = [](double from, double to) {
    return BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), from, to, 0, 30).Shape();
  };
  // An end of 30 is an angle that the line never reaches, for a whole tube stops it only at the
  // upper border.
  const struct {
    const char* name;
    TopoDS_Shape tube;
    double end; // of the way round
  } cases[] = {{"whole", wall(0, VEX2PI), 30},
               {"whole, a spline", BRepBuilderAPI_NurbsConvert(wall(0, VEX2PI)).Shape(), 30},
               {"a part", wall(5, 8), 8}};
  for (const auto& c : cases) {
    VEXBody* tube = VEXBodyOf(&factory, c.tube);
    VEXSurface* surface = static_cast<VEXFace*>(All(tube, 2)[1])->GetSurface();
    constexpr double from = 5.2, to = 5.7, rise = 5; // each radian
    VEXCurve* line =
        factory.CreatePLine(surface, surface->CreateParam(from, 1), surface->CreateParam(to, 1 + rise * (to - from)));
    VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &line, nullptr, nullptr));
    VEXVertex *start = nullptr, *end = nullptr;
    static_cast<VEXWire*>(wire->GetDomain(1))->GetExtremities(start, end);
    const auto longer = Own(VEXCreateTopExtrapolWireOpe(&factory, &data, wire, tube));
    longer->SetLimit(end, Run(VEXCreateTopBoundary(&factory, &data, tube, nullptr, nullptr, 0)));
    longer->Run();
    // The line starts at height 1 and climbs 5 each radian, so the border at 30 comes after 5.8
    // radians. The part ends at angle 8, which is 2.8 after the start and comes first.
    const double angle = std::min(c.end - from, 29 / rise);
    EXPECT_NEAR(LengthOf(longer->GetResult()), angle * std::hypot(10, rise), 0.5)
        << c.name; // a spline has a pace of its own
  }
}

TEST_F(Breaking, AWireStaysOnItsFaceWhereAnotherOneIsAsNear) {
  // Two squares in exactly the same place but with surfaces of their own, so distance alone cannot
  // tell which one a wire belongs to.
  VEXBody *two = factory.CreateBody(), *upper = Square(0);
  two->AddDomain(Square(0)->GetDomain(1));
  two->AddDomain(upper->GetDomain(1));
  VEXSurface* surface = static_cast<VEXFace*>(All(upper, 2)[1])->GetSurface();
  VEXCurve* line = factory.CreatePLine(surface, surface->CreateParam(0, 0.5), surface->CreateParam(1, 0.5));
  const VEXBody* laid = Run(
      VEXCreateTopProject(&factory, &data, Run(VEXCreateTopWire(&factory, &data, 1, &line, nullptr, nullptr)), two));
  ASSERT_EQ(All(laid, 1).Size(), 1);
  // The line was made on the upper surface, and the result has to have a curve on that one, not on
  // its twin.
  EXPECT_TRUE(static_cast<VEXEdge*>(All(laid, 1)[1])->GetCurve()->GetCurveOn(surface));
}

TEST_F(Breaking, BodiesAreProjected) {
  // A sheet of 40 by 40 with a hole of radius 5 in the middle.
  VEXBody *plate = VEXBodyOf(
              &factory, BRepAlgoAPI_Cut(BRepBuilderAPI_MakeFace(gp_Pln(), 0, 40, 0, 40).Shape(),
                                        BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(20, 20, -1), gp::DZ()), 5, 9).Shape())
                            .Shape()),
          *tube = Tube();
  const VEXMathDirection down(0, 0, -1), ahead(1, 0, 0), slanting(1, 0, -1);
  // Without a direction a point goes to where it stands upright on the support, and over the hole
  // there is no such place. The wire over the hole loses the part from 15 to 25 and what sticks
  // out, which leaves twice 15. Across the tube a line from -5 to 5 hits both walls, each with an
  // arc of 2 asin(0.5) radians; one from -15 to 15 is wider than the tube and gives the whole
  // ring. A face is nothing to project, so it yields none.
  const struct {
    const char* name;
    VEXBody *what, *onto;
    const VEXMathDirection* along;
    int domains;
    double length;
  } cases[] = {{"a point over a face", Point({5, 5, 7}), plate, nullptr, 1, 0},
               {"a point over a hole", Point({20, 20, 7}), plate, nullptr, 0, 0},
               {"a point inside a tube", Point({3, 0, 20}), tube, nullptr, 1, 0},
               {"a point through a tube", Point({-30, 0, 20}), tube, &ahead, 2, 0},
               {"a point onto a wire", Point({3, 5, 0}), Line({0, 0, 0}, {10, 0, 0}), nullptr, 1, 0},
               {"a point beside a wire", Point({-3, 5, 0}), Line({0, 0, 0}, {10, 0, 0}), nullptr, 0, 0},
               {"a point at a corner", Point({13, -3, 0}), Path({{0, 0, 0}, {10, 0, 0}, {10, 10, 0}}), nullptr, 1, 0},
               {"a wire over a hole", Line({-5, 20, 9}, {50, 20, 9}), plate, nullptr, 2, 30},
               {"a wire, slanting", Line({0, 10, 9}, {10, 10, 9}), plate, &slanting, 1, 10},
               {"over two faces", Line({2, 5, 9}, {18, 5, 9}), Row(2), &down, 1, 16},
               {"onto a tube", Line({20, -5, 20}, {20, 5, 20}), tube, &ahead, 2, 4 * 10 * std::asin(0.5)},
               {"past both sides of a tube", Line({20, -15, 20}, {20, 15, 20}), tube, &ahead, 1, 20 * VEXPI}, // a ring
               {"a face", Square(0, 5), plate, nullptr, 0, 0}};
  for (const auto& c : cases) {
    const auto project = Own(VEXCreateTopProject(&factory, &data, c.what, c.onto, c.along));
    project->Run();
    const VEXBody* result = project->GetResult();
    // No result and a result without domains count the same here.
    ASSERT_EQ(result ? result->GetNumberOfDomains() : 0, c.domains) << c.name;
    if (!result)
      continue;
    EXPECT_NEAR(LengthOf(result), c.length, 0.001) << c.name;
    EXPECT_GE(project->GetDistance(result->GetDomain(1)), 0) << c.name;
  }
  VEXMathSetOfPoints corners(9); // as many that one point tells each side
  // Each of the eight pieces goes 10 on and 10 to the side, so the projection is 8 times 10 times
  // the root of 2.
  for (int i = 0; i < 9; ++i)
    corners.SetPoint(i, {10.0 * i, i % 2 ? 55.0 : 45.0, 30});
  VEXCurve* bent = factory.CreateNurbsCurve(VEXKnotVector(1, 0, 8), 0, corners, nullptr);
  VEXMathGridOfPoints flat(2, 2);
  for (int k = 0; k < 4; ++k)
    flat(k / 2, k % 2) = {100.0 * (k / 2), 100.0 * (k % 2), 0};
  VEXSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, flat, nullptr);
  VEXSurLimits all;
  sheet->GetLimits(all);
  short along = 1;
  EXPECT_NEAR(LengthOf(Run(VEXCreateTopProject(&factory, &data,
                                               Run(VEXCreateTopWire(&factory, &data, 1, &bent, nullptr, &along)),
                                               Run(VEXCreateTopSkin(&factory, &data, sheet, all))))),
              80 * std::sqrt(2), 0.001);
  // Round the rounded edges of a plate, which are short beside the line
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(200, 100, 50).Shape();
  BRepFilletAPI_MakeFillet round(box);
  for (TopExp_Explorer edge(box, TopAbs_EDGE); edge.More(); edge.Next())
    round.Add(5, TopoDS::Edge(edge.Current()));
  // The line hits top and bottom alike. On each there are 190 of flat face and two quarter circles
  // of radius 5, together 5 pi.
  EXPECT_NEAR(LengthOf(Run(VEXCreateTopProject(&factory, &data, Line({-50, 50, 90}, {250, 50, 90}),
                                               VEXBodyOf(&factory, round.Shape()), &down))),
              2 * (190 + 5 * VEXPI), 0.01);
  // Aslant also past the folds, which lie right beside the upright faces
  const VEXMathDirection steep(0.1, 0, -1);
  // Leaning a little, the direction meets the upright sides too, each 40 high between its
  // roundings, so the result is the whole outline of the section.
  EXPECT_NEAR(LengthOf(Run(VEXCreateTopProject(&factory, &data, Line({-50, 50, 90}, {250, 50, 90}),
                                               VEXBodyOf(&factory, round.Shape()), &steep))),
              2 * (190 + 40 + 5 * VEXPI), 0.01);
  // Of a long line only a little lies over a narrow tube, which has no sides where it ends for the eye
  VEXBody* narrow = VEXBodyOf(
      &factory, BRepBuilderAPI_MakeFace(gp_Cylinder(gp_Ax3(gp_Pnt(0, 0, 0), gp::DY()), 5), 0, VEX2PI, -50, 50).Shape());
  // The line is 1000 long and only 10 of it lie over the tube. Upper and lower half together make
  // the full circle of radius 5.
  EXPECT_NEAR(LengthOf(Run(VEXCreateTopProject(&factory, &data, Line({-370, 3, 40}, {630, 3, 40}), narrow, &down))),
              10 * VEXPI, 0.001);
  // Through the axis, where the nearest place jumps to the other side
  EXPECT_NEAR(
      LengthOf(Run(VEXCreateTopProject(&factory, &data, Line({-28, -8.4, -0.6}, {29, 8.7, 10.8}), Tube(10, 30)))), 10.8,
      0.001);
  VEXBody* ball = VEXBodyOf(&factory, BRepPrimAPI_MakeSphere(10).Shape());
  // The line goes through the centre, so each half of it has one single nearest point on the ball.
  // Two points make no wire.
  EXPECT_FALSE(Run(VEXCreateTopProject(&factory, &data, Line({-21, -6, 3}, {21, 6, -3}), ball)));
  VEXBody* spline = VEXBodyOf(&factory, BRepBuilderAPI_NurbsConvert(BRepPrimAPI_MakeSphere(10).Shell()).Shape());
  // Seen from the centre, the ends of the line stand atan(2) away from the pole, so the arc is 10
  // times twice that angle.
  EXPECT_NEAR(LengthOf(Run(VEXCreateTopProject(&factory, &data, Line({-20, 0, 10}, {20, 0, 10}), spline))),
              20 * std::atan(2), 0.001); // over the pole, then along the seam
  // It climbs 5 over a way of 10 and is 1 above the plate after 2, which is where the greatest
  // distance cuts it off.
  const auto near = Own(VEXCreateTopProject(&factory, &data, Line({2, 5, 0}, {2, 15, 5}), plate)); // rises from it
  near->SetMaxDistanceValue(1);
  near->Run();
  EXPECT_NEAR(LengthOf(near->GetResult()), 2, 0.01);
  // On a part of a tube that goes on over the seam
  const gp_Ax3 axis(gp::Origin(), gp::DY());
  // The gutter covers the angles 3 to 9 and the arc 4 to 8, so both pass a full turn. The arc is 4
  // radians of radius 10, hence 40, and must not be cut at the seam.
  VEXBody *gutter = VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Cylinder(axis, 10), 3, 9, -20, 20).Shape()),
          *arc = VEXBodyOf(&factory, BRepBuilderAPI_MakeEdge(gp_Circ(axis.Ax2(), 10), 4, 8).Shape());
  const auto over = Own(VEXCreateTopProject(&factory, &data, arc, gutter));
  over->SetMaxDistanceValue(0.01);
  over->Run();
  EXPECT_NEAR(LengthOf(over->GetResult()), 40, 0.001);
  // The point stands 3 off the axis, so the walls are 7 ahead and 13 behind. The order of the
  // domains is checked with the distances: the nearer one comes first.
  const auto nearest = Own(VEXCreateTopProject(&factory, &data, Point({3, 0, 20}), tube, &ahead));
  nearest->SetContext(2);
  nearest->Run();
  EXPECT_NEAR(nearest->GetDistance(nearest->GetResult()->GetDomain(1)), 7, 1e-6);
  EXPECT_NEAR(nearest->GetDistance(nearest->GetResult()->GetDomain(2)), 13, 1e-6);
}

TEST_F(Breaking, WithoutDirectionTheNearestPlaceOfTheWholeSupportCounts) {
  // The step is a floor with its top at 0 and a wall up to 31, whose face stands at x = 9.
  VEXBody *box = VEXBodyOf(&factory, BRepPrimAPI_MakeBox(gp_Pnt(0, 0, 0), 40, 40, 10).Shape()),
          *step = VEXBodyOf(&factory, BRepAlgoAPI_Fuse(BRepPrimAPI_MakeBox(gp_Pnt(0, 0, -9), 40, 40, 9).Shape(),
                                                       BRepPrimAPI_MakeBox(gp_Pnt(0, 0, -9), 9, 40, 40).Shape())
                                          .Shape());
  // In the last case the line starts 1 from the wall and 11 above the floor. The wall is nearer up
  // to x = 20, but the line runs straight away from it and leaves only a point there. The floor
  // takes over from 20 to 30, which gives a length of 10 at a distance of 11.
  const struct {
    const char* name;
    VEXBody *what, *onto;
    double length, distance;
  } cases[] = {{"a point over a box", Point({20, 20, 12}), box, 0, 2},
               {"a wire over a box", Line({5, 20, 13}, {35, 20, 13}), box, 30, 3},
               {"a wire over a step, the floor first", Line({19, 5, 3}, {19, 35, 3}), step, 30, 3},
               {"a wire that the wall is nearer to at first", Line({10, 20, 11}, {30, 20, 11}), step, 10, 11}};
  for (const auto& c : cases) {
    const auto project = Own(VEXCreateTopProject(&factory, &data, c.what, c.onto));
    project->Run();
    const VEXBody* result = project->GetResult();
    ASSERT_TRUE(result) << c.name;
    EXPECT_NEAR(LengthOf(result), c.length, 0.001) << c.name;
    double farthest = 0;
    for (int i = 1; i <= result->GetNumberOfDomains(); ++i)
      farthest = std::max(farthest, project->GetDistance(result->GetDomain(i)));
    EXPECT_NEAR(farthest, c.distance, 1e-3) << c.name;
  }
  // On one surface too: over a valley the way changes from one slope to the other.
  VEXMathGridOfPoints grid(9, 2);
  // The poles rise on both sides of the fifth row, so the valley is lowest at x = 40 and the same
  // on either side.
  for (int i = 0; i < 9; ++i)
    for (int j = 0; j < 2; ++j)
      grid(i, j) = {10.0 * i, 40.0 * j, 2.5 * (i - 4) * (i - 4)};
  VEXSurface* valley = factory.CreateNurbsSurface({3, 0, 6}, VEXKnotVector(1), 0, grid, nullptr);
  VEXSurLimits limits;
  valley->GetLimits(limits);
  VEXBody* skin = Run(VEXCreateTopSkin(&factory, &data, valley, limits));
  // It runs from 7 before the lowest place to 9 behind it, so the nearer slope changes on the way.
  const VEXMathPoint from(33, 20, 30), to(49, 20, 30);
  const auto project = Own(VEXCreateTopProject(&factory, &data, Line(from, to), skin));
  project->Run();
  int inside = 0;
  for (VEXCell* cell : All(project->GetResult(), 1)) {
    const VEXCurve* on = static_cast<VEXEdge*>(cell)->GetCurve();
    VEXCrvParam start, end;
    static_cast<VEXEdge*>(cell)->GetParams(start, end);
    for (int k = 1; k < 20; ++k, ++inside) {
      // The result keeps the parameter of the line, which is its length from the start. The point
      // at t therefore belongs to the place t along the line and can be held against an
      // independent search for the nearest one.
      const double t = start.GetParam() + (end.GetParam() - start.GetParam()) * k / 20;
      const VEXMathPoint source = from + VEXMathVector(1, 0, 0) * t;
      EXPECT_NEAR(on->EvalPoint({t, 0, 0}).DistanceTo(source), VEXSearch(valley).Find(source).distance, 1e-3) << t;
    }
  }
  // Each edge gives 19 places, so 38 need at least two edges. With one alone, a whole slope would
  // have gone unchecked.
  EXPECT_GE(inside, 38); // a wire on each slope
}

TEST_F(Breaking, TrimsAreTakenBack) {
  VEXMathGridOfPoints grid(2, 2);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      grid(i, j) = {40.0 * i, 40.0 * j, 0};
  VEXNurbsSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  std::vector<VEXPCurve*> lines;
  // The first loop is the outline, from 0.1 to 0.9 of the sheet or 32 by 32, and the other two are
  // holes of 4 by 4. Their order makes them domains 1, 2 and 3 of the face.
  for (const double low : {0.1, 0.4, 0.6}) {
    const double size = low == 0.1 ? 0.8 : 0.1;
    const VEXMathPoint2D corners[] = {
        {low, low}, {low + size, low}, {low + size, low + size}, {low, low + size}, {low, low}};
    for (int i = 0; i < 4; ++i)
      lines.push_back(factory.CreatePLine(surface, surface->CreateParam(corners[i].x, corners[i].y),
                                          surface->CreateParam(corners[i + 1].x, corners[i + 1].y)));
  }
  VEXBody* trimmed = Run(VEXCreateTopSkin(&factory, &data, surface, 12, lines.data(), nullptr, nullptr));
  auto* face = static_cast<VEXFace*>(All(trimmed, 2)[1]);
  ASSERT_EQ(face->GetNumberOfDomains(), 3);
  // The numbers name the loops to take back, and an empty list takes back all. The full sheet has
  // 1600, the outline holds 1024 and each hole takes 16. Without its outline the face grows to the
  // whole sheet but keeps both holes, 1600 - 32.
  const struct {
    const char* name;
    std::vector<int> loops;
    double area;
  } cases[] = {
      {"all", {}, 1600}, {"a hole", {2}, 1024 - 16}, {"both holes", {2, 3}, 1024}, {"the outline", {1}, 1600 - 32}};
  for (const auto& c : cases) {
    // One edge is enough to name the loop it belongs to.
    VEXListPtrVEXCell cells;
    for (const int loop : c.loops)
      cells.Append(face->GetDomain(loop)->GetCell(1));
    const auto untrim = Own(VEXPGMCreateTopUntrimOperator(&factory, nullptr, trimmed, cells, &journal));
    untrim->Run();
    EXPECT_EQ(untrim->GetErrorCode(), 0);
    EXPECT_FALSE(untrim->IsIncomplete());
    ASSERT_TRUE(untrim->GetResult()) << c.name;
    EXPECT_NEAR(AreaOf(untrim->GetResult()), c.area, 1e-3) << c.name;
    EXPECT_TRUE(IsSound(untrim->GetResult())) << c.name;
    EXPECT_EQ(static_cast<VEXFace*>(All(untrim->GetResult(), 2)[1])->GetSurface(), surface);
  }
  // The operand still has its outline and both holes after all the runs.
  EXPECT_NEAR(AreaOf(trimmed), 1024 - 32, 1e-3);
  VEXListPtrVEXCell none;
  // Two faces at once are refused with an error code and no result, not with an exception.
  const auto several = Own(VEXPGMCreateTopUntrimOperator(&factory, nullptr, Row(2), none, nullptr));
  several->Run();
  EXPECT_EQ(several->GetErrorCode(), 1);
  EXPECT_FALSE(several->GetResult());
  // A plane has no border of its own to go back to. The operator says that it is incomplete and
  // leaves the area as it was.
  const auto endless = Own(VEXPGMCreateTopUntrimOperator(
      &factory, nullptr, VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Pln(), 0, 40, 0, 40).Shape()), none, nullptr));
  endless->Run();
  EXPECT_TRUE(endless->IsIncomplete());
  EXPECT_NEAR(AreaOf(endless->GetResult()), 1600, 1e-3);

  const VEXMathPoint poles[] = {{0, 0, 0}, {10, 20, 0}, {30, 0, 0}};
  VEXCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(2), 0, {3, poles}, nullptr);
  VEXCrvLimits part(curve->CreateParam(0.2), curve->CreateParam(0.6));
  // The wire takes a part of the curve and runs against it, so the whole has to start at the last
  // pole and not at the first.
  short orientation = -1;
  VEXBody* wire = Run(VEXCreateTopWire(&factory, &data, 1, &curve, &part, &orientation));
  const auto whole = Own(VEXPGMCreateTopUntrimOperator(&factory, nullptr, wire, none, nullptr));
  whole->Run();
  EXPECT_NEAR(LengthOf(whole->GetResult()), VEXMassProperties1D(curve, nullptr).GetLength(), 1e-6);
  VEXVertex *start = nullptr, *end = nullptr;
  static_cast<VEXWire*>(whole->GetResult()->GetDomain(1))->GetExtremities(start, end);
  EXPECT_LE(start->GetMathPoint().DistanceTo(poles[2]), 1e-6); // it runs as the wire did
}

TEST_F(Breaking, StripsLeaveABorder) {
  // The face covers one radian of the tube, so its borders are two straight edges of 50 and two
  // arcs of 10.
  VEXBody* tube = VEXBodyOf(
      &factory, BRepBuilderAPI_MakeFace(new Geom_CylindricalSurface(gp_Ax3(), 10), 0, 1, 0, 50, 1e-7).Shape());
  VEXLaw* width = factory.CreateLaw(0, 6, 1);
  for (VEXCell* cell : All(tube, 1))
    for (const int continuity : {1, 2}) {
      const auto* edge = static_cast<VEXEdge*>(cell);
      // The border to start from is a body of its own that holds one edge of the tube.
      VEXBody* border = factory.CreateBody();
      VEXDomain* alone = border->CreateDomain(1);
      alone->AddCell(cell);
      border->AddDomain(alone);
      const auto blend = Own(VEXCreateTopologicalBlend(&factory, &data, border, tube));
      blend->SetContinuity(1, continuity);
      blend->SetWidthLaw(width);
      blend->Run();
      const VEXBody* strip = blend->GetResult();
      ASSERT_TRUE(strip);
      const bool isStraight = edge->GetLength() > 20; // along the tube: the strip goes round it or leaves on a tangent
      EXPECT_NEAR(AreaOf(strip), 6 * edge->GetLength(), 0.01);
      const VEXMathPoint middle = MiddleOf(strip);
      const double radius = std::hypot(middle.x, middle.y);
      // Across a straight edge a strip of width 6 with continuity 2 follows the bend of the tube
      // and stays at radius 10. With continuity 1 it is flat, and its middle lies 3 out on the
      // tangent, at about 10.44. From an arc it goes on along the axis and keeps the radius either
      // way.
      EXPECT_NEAR(radius, !isStraight || continuity == 2 ? 10 : std::hypot(10.0, 3.0), 0.01);
      EXPECT_GT(Own(VEXCreateDistanceMinTopo(&factory, &data, tube, Point(middle)))->GetDistance(),
                2.5); // not over the face
      // On the other side the strip lies over the face itself. The flat one lifts off by about
      // 0.44 at its middle, hence the bound of 0.5.
      blend->SetSide(1, -1);
      blend->Run();
      EXPECT_LT(
          Own(VEXCreateDistanceMinTopo(&factory, &data, tube, Point(MiddleOf(blend->GetResult()))))->GetDistance(),
          0.5);
    }
}

/// There the support bends endlessly.
TEST_F(Breaking, AStripLeavesASideThatRunsIntoATip) {
  VEXLaw* width = factory.CreateLaw(0, 3, 1);
  // The cone has radius 0 at parameter 0, so a range that starts at 0 has the tip at its beginning
  // and one from -40 has it at its end.
  for (const double from : {0.0, -40.0}) { // the tip at either end of the side
    VEXBody* cone =
        VEXBodyOf(&factory, BRepBuilderAPI_MakeFace(gp_Cone(gp::XOY(), 0.5, 0), 0, 1.5, from, from + 40).Shape());
    const VEXListPtrVEXCell edges = All(cone, 1);
    // Only the straight sides are 40 long, the arc at the wide end being about 29. Either side
    // will do, so the first one found is taken.
    VEXCell* side = *std::find_if(edges.begin(), edges.end(), [](const VEXCell* edge) {
      return std::abs(static_cast<const VEXEdge*>(edge)->GetLength() - 40) < 1e-6;
    });
    VEXBody* border = factory.CreateBody();
    VEXDomain* alone = border->CreateDomain(1);
    alone->AddCell(side);
    border->AddDomain(alone);
    const auto blend = Own(VEXCreateTopologicalBlend(&factory, &data, border, cone));
    blend->SetContinuity(1, 2);
    blend->SetWidthLaw(width);
    ASSERT_NO_THROW(blend->Run()) << from;
    // Width 3 times length 40. The slack of 2 allows for what happens next to the tip.
    EXPECT_NEAR(AreaOf(blend->GetResult()), 120, 2) << from;
  }
}

/// Its bend passes zero close to one end of the border, which is no tip.
TEST_F(Breaking, AStripBendsAsASheetThatTurnsOverNearItsCorner) {
  VEXMathGridOfPoints net(3, 2); // 50 (1 - x)² (y - 0.01), 100 by 100
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 2; ++j)
      net(i, j) = {50.0 * i, 100.0 * j, i > 0 ? 0 : 50 * (j - 0.01)};
  VEXSurface* surface = factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 0, net, nullptr);
  VEXSurLimits limits;
  surface->GetLimits(limits);
  VEXBody *sheet = Run(VEXCreateTopSkin(&factory, &data, surface, limits)), *border = factory.CreateBody();
  VEXDomain* alone = border->CreateDomain(1);
  // Picks the edge at x = 100 by its middle, where the sheet is level and only its bend is left to
  // go on with.
  for (VEXCell* edge : All(sheet, 1))
    if (VEXMathPoint middle; edge->GetCentre(middle), middle.DistanceTo({100, 50, 0}) < 1)
      alone->AddCell(edge);
  border->AddDomain(alone);
  const auto blend = Own(VEXCreateTopologicalBlend(&factory, &data, border, sheet));
  blend->SetContinuity(1, 2);
  blend->SetWidthLaw(factory.CreateLaw(0, 40, 1));
  blend->Run();
  const VEXSurface* strip = static_cast<VEXFace*>(All(blend->GetResult(), 2)[1])->GetSurface();
  for (const double y : {5, 10, 15}) {
    // The second derivative of the height across the border, with x counted in hundreds, hence the
    // 1e4. It is zero at y = 1 and grows from there; at y = 5 it is 0.0004, a radius of 2500.
    const double bend = 2 * 50 * (y / 100 - 0.01) / 1e4;
    // The far side of the strip, reached by an arc of length 40 with this bend that leaves the
    // border level.
    const VEXMathPoint wanted(100 + std::sin(bend * 40) / bend, y, (1 - std::cos(bend * 40)) / bend);
    EXPECT_LE(VEXSearch(strip).Find(wanted).distance, 0.05) << y;
  }
}

TEST_F(Breaking, CutsAreExamined) {
  VEXTopologicalOperator edits(&factory, &data);
  VEXBody* row = Row(2);
  // The flags tell whether each end of the cut reaches the outer border of the row, which goes
  // from x = 0 to 20. Going beyond it counts as well. The border between the two faces at x = 10
  // does not, as the last case shows.
  const struct {
    VEXBody* cut;
    int start, end;
  } cases[] = {{Line({-5, 4, 0}, {25, 4, 0}), 1, 1},
               {Line({0, 4, 0}, {15, 4, 0}), 1, 0},
               {Line({3, 4, 0}, {20, 4, 0}), 0, 1},
               {Line({3, 4, 0}, {10, 4, 0}), 0, 0}};
  for (const auto& c : cases) {
    // Neither value is a possible answer, so a flag that is not set will show.
    int start = -1, end = -1;
    EXPECT_EQ(edits.ShellDisconnectable(static_cast<VEXShell*>(row->GetDomain(1)),
                                        static_cast<VEXWire*>(c.cut->GetDomain(1)), start, end),
              c.start && c.end);
    EXPECT_EQ(start, c.start);
    EXPECT_EQ(end, c.end);
    EXPECT_EQ(edits.BodyDisconnectable(row, c.cut), c.start && c.end);
  }
  VEXBody *cut = Path({{2, 4, 0}, {8, 4, 0}, {8, 4, 9}}),
          *into = factory.CreateBody(); // the second edge leaves the faces
  VEXTopCutting::ActivateCutting(cut, row);
  edits.CreateWiresFromCuttings(row, row->GetDomain(1), into);
  ASSERT_EQ(into->GetNumberOfDomains(), 1);
  EXPECT_EQ(All(into, 1).Size(), 1);
  // The wire is made of the edge of the cut itself, not of a copy.
  EXPECT_EQ(All(into, 1)[1], All(cut, 1)[1]);
  VEXTopCutting::DesactivateCutting(cut);
}

TEST_F(Breaking, EdgesAreDuplicatedAndSplit) {
  VEXTopologicalOperator edits(&factory, &data);
  // The curve goes from x = 0 to 9 and the edge runs against it, so the edge starts at 9.
  VEXBody* line = Line({0, 0, 0}, {9, 0, 0}, -1);
  auto* edge = static_cast<VEXEdge*>(All(line, 1)[1]);
  VEXEdge* copy = edits.FullDuplicateCell(edge);
  EXPECT_NE(copy->GetStartVertex(), edge->GetStartVertex());
  VEXListPtrVEXEdge parts;
  // The parameter is counted along the curve. The place at 6 is 3 away from the start of the edge
  // at 9, so the first part is 3 long.
  edits.SplitEdge(copy, copy->GetCurve()->CreateParam(6), parts);
  ASSERT_EQ(parts.Size(), 2);
  EXPECT_NEAR(parts[1]->GetLength(), 3, 1e-9); // from its start on
  EXPECT_EQ(parts[1]->GetEndVertex(), parts[2]->GetStartVertex());
  // The parts take the place of the copy, which leaves the factory. The line it was copied from
  // still has its one edge.
  EXPECT_FALSE(copy->GetContainer());
  EXPECT_EQ(All(line, 1).Size(), 1);
  // This edge belongs to a body, and there the parts have to replace it.
  edits.SplitEdge(edge, edge->GetCurve()->CreateParam(3), parts);
  EXPECT_EQ(All(line, 1).Size(), 2);
  // The limit is a length: no part made here is longer than 6, so 7 calls it degenerate, while
  // 0.001 does not.
  EXPECT_TRUE(IsEdgeDegenerate(nullptr, parts[1], 7));
  EXPECT_FALSE(IsEdgeDegenerate(nullptr, parts[1], 0.001));
  // The way from 2 to 7 goes against the line, which runs from 9 to 0, and so the length is
  // negative.
  EXPECT_NEAR(
      Own(VEXCreateLengthFromBodyOnWire(&factory, &data, Point({2, 0, 0}), Point({7, 0, 0}), line))->GetDistance(), -5,
      1e-6);
}
