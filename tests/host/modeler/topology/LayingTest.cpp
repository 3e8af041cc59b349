/*
 * Lays wires and points on faces, shells and wires and checks which parts stay, how long they are
 * and what the journal says of them. Most tests go through Lay, which turns kernel shapes into
 * bodies, runs the operator and returns the laid edges in order. The expected lengths come from
 * simple geometry, such as distances to a hole or angles on a ball. A diagnostic of 302 is
 * expected where the whole input finds a place, and 301 where some or all of it doesn't.
 */
#include "Bodies.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <ElCLib.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAPI_PointsToBSplineSurface.hxx>
#include <Geom_CylindricalSurface.hxx>

#include "VEXEventScope.h"
#include "VEXKernelBridge.h"
#include "VEXLayDownOperator.h"
#include "VEXTopCreation.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// The journal is shared by all calls of Lay within one test, so orders of earlier calls are still
// in it when a later one is looked at.
class Laying : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;
  VEXHDKJournalList journal;
  VEXTopData data{nullptr, &journal};
  // Lay passes this on to the operator, and a test may change it beforehand. Tests that create an
  // operator themselves don't pass it on.
  double tolerance = 0.001;

  /// What of a shape lies on a support, in order. Each edge has a curve there, on which the kernel agrees.
  std::vector<VEXEdge*> Lay(const TopoDS_Shape& shape, VEXBody* support, int diagnostic) {
    // The operator is gone when Lay returns, while the tests go on using the edges. They therefore
    // must not depend on the operator's life.
    const std::unique_ptr<VEXLayDownOperator> lay(
        VEXCreateTopLayDown(&factory, &data, VEXBodyOf(&factory, shape), support));
    lay->SetTolerance(tolerance);
    lay->Run();
    EXPECT_EQ(lay->GetDiagnostic(), diagnostic);
    // There is no result body when nothing could be laid. An empty list stands for that, and the
    // checks below are left out.
    const VEXBody* laid = lay->GetResult();
    if (!laid)
      return {};
    EXPECT_TRUE(BRepCheck_Analyzer(VEXShape(laid)).IsValid());
    VEXListPtrVEXCell cells;
    laid->GetAllCells(cells, 1);
    std::vector<VEXEdge*> parts;
    for (VEXCell* cell : cells) {
      parts.push_back(static_cast<VEXEdge*>(cell));
      // The curve of a laid edge must lead on to a curve on a surface. The cast gives null, and
      // the test fails, if something else comes next.
      EXPECT_TRUE(dynamic_cast<VEXPCurve*>(parts.back()->GetCurve()->GetNext()));
    }
    return parts;
  }
  std::vector<VEXEdge*> Lay(const TopoDS_Shape& shape, const TopoDS_Shape& support, int diagnostic) {
    return Lay(shape, VEXBodyOf(&factory, support), diagnostic);
  }
  static double LengthOf(const std::vector<VEXEdge*>& parts) {
    double length = 0;
    for (const VEXEdge* part : parts)
      length += part->GetLength();
    return length;
  }
};

/// A plate of 100 × 10 that swells by so much, with a round hole.
TopoDS_Face Plate(double swell, double radius) {
  // The 9 by 5 points stand 12.5 apart in x and 2.5 apart in y. The sine is 0 at x = 0 and x = 100
  // and 1 at x = 50, so the two short ends stay at z = 0 and the middle rises by the full swell.
  TColgp_Array2OfPnt points(1, 9, 1, 5);
  for (int i = 0; i <= 8; ++i)
    for (int j = 0; j <= 4; ++j)
      points(i + 1, j + 1) = gp_Pnt(12.5 * i, 2.5 * j, swell * std::sin(i * M_PI / 8));
  const Handle(Geom_Surface) surface(GeomAPI_PointsToBSplineSurface(points).Surface());
  BRepBuilderAPI_MakeFace plate(gp_Pln(), 0, 100, 0, 10);
  const gp_Circ hole(gp_Ax2(gp_Pnt(43, 5, 0), gp::DZ()), radius);
  // A flat plate takes the hole as an inner wire, reversed so that it runs against the outer one
  // and bounds a gap. A bent plate can't take this flat circle, so there the hole is cut with a
  // cylinder.
  if (swell == 0) {
    plate.Add(TopoDS::Wire(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(hole)).Wire().Reversed()));
    return plate.Face();
  }
  const TopoDS_Shape drill = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(43, 5, -50), gp::DZ()), radius, 100).Shape();
  const TopoDS_Shape drilled = BRepAlgoAPI_Cut(BRepBuilderAPI_MakeFace(surface, 1e-7).Shape(), drill).Shape();
  // The cut returns a shape that contains the face rather than the face itself, so the first face
  // is picked from it.
  return TopoDS::Face(TopExp_Explorer(drilled, TopAbs_FACE).Current());
}

} // namespace

TEST_F(Laying, EndsAtHolesHoweverNarrow) {
  tolerance = 0.05;
  for (const double radius : {2.0, 0.5, 0.2})
    for (const double height : {0.0, 0.02}) { // above the face, within the tolerance
      // The line runs from x = 10 to x = 90 through the centre of the hole at x = 43. That leaves
      // 33 and 47 less the radius: for 0.2 these are 32.8 and 46.8, with a gap of 0.4 that widely
      // spaced samples would step over.
      const auto parts =
          Lay(BRepBuilderAPI_MakeEdge(gp_Pnt(10, 5, height), gp_Pnt(90, 5, height)), Plate(0, radius), 301);
      ASSERT_EQ(parts.size(), 2u) << radius << " " << height;
      EXPECT_NEAR(parts[0]->GetLength(), 33 - radius, 1e-5);
      EXPECT_NEAR(parts[1]->GetLength(), 47 - radius, 1e-5);
    }
}

TEST_F(Laying, EndsAtHolesAndBordersOfBentFaces) {
  const double radius = 0.5;
  const TopoDS_Face plate = Plate(3, radius);
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(plate);
  double u0, u1, v0, v1;
  surface->Bounds(u0, u1, v0, v1);
  for (const double height : {0.0, 0.0007}) {
    // VIso gives a curve of its own, so moving it leaves the plate where it is. The greater height
    // of 0.0007 is still within the tolerance of 0.001.
    const Handle(Geom_Curve) line = surface->VIso((v0 + v1) / 2);
    line->Translate(gp_Vec(0, 0, height));
    const auto parts = Lay(BRepBuilderAPI_MakeEdge(line), plate, 301);
    ASSERT_EQ(parts.size(), 2u) << height;
    // The drill is upright, so the ends are known in x however the plate bends: 42.5 and 43.5 at
    // the hole, and 100 at the border. Lengths along the bent line would have to be computed
    // first.
    EXPECT_NEAR(parts[0]->GetEndVertex()->GetMathPoint().x, 43 - radius, 2e-4);
    EXPECT_NEAR(parts[1]->GetStartVertex()->GetMathPoint().x, 43 + radius, 2e-4);
    EXPECT_NEAR(parts[1]->GetEndVertex()->GetMathPoint().x, 100, 2e-4);
  }
}

TEST_F(Laying, TakesWhatRunsRightBesideABorder) {
  TColgp_Array2OfPnt points(1, 7, 1, 5);
  for (int i = 0; i <= 6; ++i)
    for (int j = 0; j <= 4; ++j)
      points(i + 1, j + 1) = gp_Pnt(5 * i, 5 * j, 3 * std::sin(i * 0.5));
  const Handle(Geom_Surface) surface(GeomAPI_PointsToBSplineSurface(points).Surface());
  double u0, u1, v0, v1;
  surface->Bounds(u0, u1, v0, v1);
  const Handle(Geom_Curve) rim = surface->VIso(v0);
  // The rim lies at y = 0 and is moved outwards by 0.00005, so no point of it is above the face.
  // It's still twenty times nearer than the tolerance, so its whole length must be laid.
  rim->Translate(gp_Vec(0, -5e-5, 0));
  const TopoDS_Edge edge = BRepBuilderAPI_MakeEdge(rim);
  EXPECT_NEAR(LengthOf(Lay(edge, BRepBuilderAPI_MakeFace(surface, 1e-7).Shape(), 302)),
              GCPnts_AbscissaPoint::Length(BRepAdaptor_Curve(edge)), 1e-3);
}

TEST_F(Laying, TakesABorderWhoseCurveInSpaceStrays) {
  TColgp_Array2OfPnt points(1, 7, 1, 5);
  for (int i = 0; i <= 6; ++i)
    for (int j = 0; j <= 4; ++j)
      points(i + 1, j + 1) = gp_Pnt(5 * i, 5 * j, 3 * std::sin(i * 0.5));
  const TopoDS_Face bent = BRepBuilderAPI_MakeFace(GeomAPI_PointsToBSplineSurface(points).Surface(), 1e-7);
  for (TopExp_Explorer side(bent, TopAbs_EDGE); side.More(); side.Next()) { // as imported bodies have them
    double low, high;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(side.Current()), low, high);
    // An edge taken from the explorer shares its geometry with the face, so this changes the
    // border of bent itself. The curve in space moves by 0.03, and the tolerance of 0.05 covers
    // that; the curve on the surface stays in place.
    BRep_Builder().UpdateEdge(TopoDS::Edge(side.Current()),
                              Handle(Geom_Curve)::DownCast(curve->Translated(gp_Vec(0, 0, 0.03))), 0.05);
  }
  VEXBody* sheet = VEXBodyOf(&factory, bent);
  VEXListPtrVEXCell faces;
  sheet->GetAllCells(faces, 2);
  for (const VEXCellIterator::Entry& border : faces[1]->GetBorders()) {
    const auto* edge = static_cast<VEXEdge*>(border.cell);
    // The wire is built from the curve on the surface alone. It runs exactly along the border,
    // while the border's own curve in space is 0.03 away; measured against that one, it would seem
    // to lie elsewhere.
    VEXCurve* on = edge->GetPCurve(static_cast<VEXFace*>(faces[1]));
    const std::unique_ptr<VEXTopWire> wire(VEXCreateTopWire(&factory, &data, 1, &on, nullptr, nullptr));
    wire->Run();
    const std::unique_ptr<VEXLayDownOperator> lay(VEXCreateTopLayDown(&factory, &data, wire->GetResult(), sheet));
    lay->Run();
    EXPECT_EQ(lay->GetDiagnostic(), 302);
  }
}

TEST_F(Laying, FollowsABallOverItsPole) {
  for (const double beside : {0.0, 1e-6, 1e-4, 0.0008, 0.003, 0.02, 0.3}) { // from the pole
    const gp_Dir across(0.3, 1, 0);
    // The plane of the circle is upright and stands off the centre by beside. With a radius of
    // √(100 - beside²) the circle lies exactly on the ball and passes the pole at about that
    // distance.
    const gp_Circ circle(gp_Ax2(gp_Pnt(beside * across.X(), beside * across.Y(), 0), across),
                         std::sqrt(100 - beside * beside));
    // The arc covers 1 + 0.7 = 1.7 radians with a radius of almost 10, which gives 17. For 0.3 the
    // radius is 9.9955 and the length 16.992, still within 0.01.
    const double pole = ElCLib::Parameter(circle, gp_Pnt(0, 0, 10));
    const auto parts =
        Lay(BRepBuilderAPI_MakeEdge(circle, pole - 1, pole + 0.7), BRepPrimAPI_MakeSphere(10).Shell(), 302);
    // Straight over the pole the longitude leaps by half a turn, so the wire may be divided there,
    // but not into more than two parts.
    EXPECT_LE(parts.size(), 2u) << beside;
    EXPECT_NEAR(LengthOf(parts), 17, 0.01) << beside;
    for (const VEXEdge* part : parts) {
      VEXCrvParam start, end, at;
      part->GetParams(start, end);
      double most = 0;
      for (int i = 0; i <= 100; ++i) {
        // Both curves are evaluated at the same parameter. So the curve on the ball must not
        // merely follow the circle but also keep pace with it, within the tolerance at 101 places.
        at.SetParam(i / 100., start, end);
        const gp_Pnt on = VEXToKernel(part->GetCurve()->GetNext()->EvalPoint(at));
        most = std::max(most, on.Distance(ElCLib::Value(at.GetParam(), circle)));
      }
      EXPECT_LT(most, tolerance) << beside;
    }
  }
}

TEST_F(Laying, GoesRoundABallOfAnySize) {
  for (const double size : {20.0, 0.2}) {
    // The tolerance grows with the ball: 0.001 for a radius of 20 and 0.00001 for 0.2. The same
    // relative accuracy is thus asked of both.
    tolerance = 5e-5 * size;
    for (const double tilt : {0.2, 0.01, 1e-3, 1e-5, 1e-6}) { // past the poles
      // The circle is as large as the ball and starts on the equator, since its first axis has no
      // z. The tilt makes it miss the poles by roughly size times tilt, about 0.00002 in the
      // narrowest case on the large ball.
      const gp_Circ circle(gp_Ax2(gp::Origin(), gp_Dir(0.3, 1, tilt), gp_Dir(1, -0.3, 0)), size);
      const auto parts = Lay(BRepBuilderAPI_MakeEdge(circle), BRepPrimAPI_MakeSphere(size).Shell(), 302);
      EXPECT_NEAR(LengthOf(parts), 2 * M_PI * size, 2 * tolerance) << size << " " << tilt;
    }
  }
}

TEST_F(Laying, GoesOnFromFaceToFace) {
  // A quarter of a tube in three faces, and an arc that begins on the first, lies a little above and ends beyond the
  // last.
  const Handle(Geom_Surface) tube = new Geom_CylindricalSurface(gp_Ax3(), 10);
  BRepBuilderAPI_Sewing sewing;
  for (int i = 0; i < 3; ++i)
    sewing.Add(BRepBuilderAPI_MakeFace(tube, i * M_PI / 6, (i + 1) * M_PI / 6, 0, 20, 1e-7));
  sewing.Perform();
  VEXBody* shell = VEXBodyOf(&factory, sewing.SewedShape());
  VEXListPtrVEXCell faces;
  shell->GetAllCells(faces, 2);
  ASSERT_EQ(faces.Size(), 3);
  const gp_Circ circle(gp_Ax2(gp_Pnt(0, 0, 7), gp::DZ()), 10.0005);
  // The arc lies 0.0005 above the tube. It starts at 0.1 and goes on to 1.8, but the tube ends at
  // π/2, about 1.571, so the rest finds no support and the diagnostic is 301.
  const auto parts = Lay(BRepBuilderAPI_MakeEdge(circle, 0.1, 1.8), shell, 301);
  ASSERT_EQ(parts.size(), 3u);
  for (std::size_t i = 0; i < 3; ++i) {
    // A sixth of π at radius 10 is 5.236. The first part lacks the 0.1 radians before the start of
    // the arc, a length of 1, and measures 4.236.
    EXPECT_NEAR(parts[i]->GetLength(), 10 * M_PI / 6 - (i == 0 ? 1 : 0), 1e-3);
    // Neighbouring parts must share the very same vertex, not just have ends at the same place.
    EXPECT_EQ(parts[i]->GetStartVertex(), i > 0 ? parts[i - 1]->GetEndVertex() : parts[0]->GetStartVertex());
    VEXListPtrVEXGeometry firsts;
    journal.FindFirsts(parts[i], firsts);
    EXPECT_TRUE(firsts.Locate(faces[static_cast<int>(i) + 1])) << i;
    EXPECT_EQ(firsts.Size(), 2); // and the arc
  }
  // Along a common border the wire lies on both faces.
  const auto along =
      Lay(BRepBuilderAPI_MakeEdge(gp_Pnt(10 * std::cos(M_PI / 6), 5, 2), gp_Pnt(10 * std::cos(M_PI / 6), 5, 9)), shell,
          302);
  // The line stands at the angle π/6, at x = 8.66 and y = 5, where the first two faces meet. It
  // must give one edge with a curve on each surface, not one edge for each face.
  ASSERT_EQ(along.size(), 1u);
  for (const int face : {1, 2})
    EXPECT_TRUE(along[0]->GetCurve()->GetCurveOn(static_cast<VEXFace*>(faces[face])->GetSurface()));
}

TEST_F(Laying, TellsWhatDoesNotLieThere) {
  const TopoDS_Face plate = Plate(0, 1);
  // This line goes through z = 0 at x = 21 and is near enough for a tiny stretch only, which must
  // not become an edge.
  EXPECT_TRUE(Lay(BRepBuilderAPI_MakeEdge(gp_Pnt(20, 5, -5), gp_Pnt(22, 5, 5)), plate, 301).empty())
      << "it only pierces the face";
  EXPECT_TRUE(Lay(BRepBuilderAPI_MakeEdge(gp_Pnt(20, 5, 0.01), gp_Pnt(30, 5, 0.01)), plate, 301).empty())
      << "it lies above";
  // Of two edges the second leads away: the journal names it.
  BRepBuilderAPI_MakeWire wire(BRepBuilderAPI_MakeEdge(gp_Pnt(5, 5, 0), gp_Pnt(20, 5, 0)),
                               BRepBuilderAPI_MakeEdge(gp_Pnt(20, 5, 0), gp_Pnt(20, 5, 9)));
  EXPECT_EQ(Lay(wire.Wire(), plate, 301).size(), 1u);
  const VEXHDKJournalItem* last = nullptr;
  // Next(order) goes on from a given order and leaves all of them in use. The deletion is looked
  // for at the very end, after the orders of the edge that was laid.
  for (VEXHDKJournal* order = journal.Next(); order; order = journal.Next(order))
    last = static_cast<VEXHDKJournalItem*>(order);
  ASSERT_TRUE(last);
  EXPECT_EQ(last->GetType(), VEXHDKJournal::Deletion);
}

TEST_F(Laying, GivesPointsAPlaceOnTheSupport) {
  VEXBody* points = factory.CreateBody();
  // The first point is 0.0005 above the plate, the second is in the middle of the hole of radius
  // 1, and the third is 0.1 too high.
  for (const VEXMathPoint& at : {VEXMathPoint(5, 5, 0.0005), VEXMathPoint(43, 5, 0), VEXMathPoint(6, 5, 0.1)})
    points->AddVertex(factory.CreatePoint(at));
  VEXLayDownOperator lay(&factory, &data, points, VEXBodyOf(&factory, Plate(0, 1)));
  lay.Run();
  EXPECT_EQ(lay.GetDiagnostic(), 301);
  VEXListPtrVEXCell laid;
  lay.GetResult()->GetAllCells(laid, 0);
  ASSERT_EQ(laid.Size(), 1); // the others lie in the hole and above
  EXPECT_TRUE(dynamic_cast<VEXPointOnSurface*>(static_cast<VEXVertex*>(laid[1])->GetPoint()));
  EXPECT_NEAR(static_cast<VEXVertex*>(laid[1])->GetMathPoint().z, 0, 1e-9);

  // The same points are now laid on a line from x = 0 to x = 9. Again one stays: the second is far
  // beyond the end and the third too high.
  VEXLayDownOperator onWire(&factory, &data, points,
                            VEXBodyOf(&factory, BRepBuilderAPI_MakeEdge(gp_Pnt(0, 5, 0), gp_Pnt(9, 5, 0)).Shape()));
  onWire.Run();
  // The list is used again without being emptied. The count of 1 holds only if GetAllCells
  // replaces what was in it.
  onWire.GetResult()->GetAllCells(laid, 0);
  ASSERT_EQ(laid.Size(), 1);
  EXPECT_TRUE(dynamic_cast<VEXPointOnCurve*>(static_cast<VEXVertex*>(laid[1])->GetPoint()));
}

TEST_F(Laying, PolesOfABorderHaveNothingToLay) {
  const TopoDS_Face ball = TopoDS::Face(TopExp_Explorer(BRepPrimAPI_MakeSphere(10).Shape(), TopAbs_FACE).Current());
  TopoDS_Edge pole;
  // A ball's border has an edge without length at each pole, marked as degenerated. Either will do
  // here, and the loop keeps the last.
  for (TopExp_Explorer edge(ball, TopAbs_EDGE); edge.More(); edge.Next())
    if (BRep_Tool::Degenerated(TopoDS::Edge(edge.Current())))
      pole = TopoDS::Edge(edge.Current());
  const TopoDS_Wire whole = TopoDS::Wire(TopExp_Explorer(ball, TopAbs_WIRE).Current());
  // The wire passes the seam twice, up and down, but it must be laid once: half a circle of radius
  // 10 is 31.416 long, not twice that. The poles add nothing and don't spoil the diagnostic.
  EXPECT_NEAR(LengthOf(Lay(whole, ball, 302)), 10 * M_PI, 1e-5); // the seam
  EXPECT_TRUE(Lay(BRepBuilderAPI_MakeWire(pole).Shape(), ball, 301).empty());
}
