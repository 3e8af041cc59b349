/*
 * These tests cover projections, closest edges, intersections of lines with bodies and surfaces,
 * and offsets of points. Random points and lines are answered both by the services and by the Open
 * CASCADE kernel and the distances compared; special positions are worked out by hand. The
 * services hand results back through reference arguments and in general return 0 for a result and
 * 1 for none, but OffsetPointOnBody also returns 0 when it misses and leaves the point alone.
 * Several tests therefore prefill the outputs, and some compare the number of factory objects
 * before and after to show that nothing temporary remains.
 */
#include "Model.h"

#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <IntCurvesFace_ShapeIntersector.hxx>

#include <random>

#include "VEXKyTopologyServices.h"

namespace {

class TopologyPoints : public Model {
protected:
  // The seed is fixed and each test gets a fresh fixture, so a test draws the same sequence on
  // every run, whichever tests ran before it.
  std::mt19937 random{7};
  VEXMathPoint Any(double low, double high, double lowZ, double highZ) {
    std::uniform_real_distribution<double> across(low, high), up(lowZ, highZ);
    // Braces evaluate from left to right, so the draws go to x, y and z in that order; in a call
    // with parentheses the order would be open.
    return {across(random), across(random), up(random)};
  }
};

} // namespace

TEST_F(TopologyPoints, TheNearestBorderPointAgreesWithTheKernel) {
  VEXBody* plate = BodyOf(bodies::Plate(2, 2));
  for (VEXFace* face : All<VEXFace>(plate)) {
    // The kernel measures against the border edges only. Measured against the face, a point above
    // its interior would get the shorter distance to the inside.
    TopoDS_Compound wires;
    BRep_Builder().MakeCompound(wires);
    std::vector<VEXEdge*> edges;
    for (const auto& border : face->GetBorders()) {
      edges.push_back(static_cast<VEXEdge*>(border.cell));
      BRep_Builder().Add(wires, VEXShape(border.cell));
    }
    for (int i = 0; i < 5; ++i) {
      const VEXMathPoint point = Any(-10, 50, -5, 15);
      const double distance =
          BRepExtrema_DistShapeShape(wires, BRepBuilderAPI_MakeVertex(ToKernel(point)).Shape()).Value();
      VEXEdge* edge = nullptr;
      VEXPointOnCurve* on = nullptr;
      ASSERT_EQ(CreatePointOnClosestEdge(face, point, edge, on), 0);
      EXPECT_NEAR(on->GetMathPoint().DistanceTo(point), distance, 1e-5);
      // A side other than 0 means that the edge found does bound this face.
      EXPECT_NE(edge->GetSide(face), 0);

      VEXVertex* vertex = nullptr;
      ASSERT_EQ(CreatePointOnClosestEdge(face, edges.data(), static_cast<int>(edges.size()), point, edge, vertex, on),
                0);
      // Exactly one of the two is set: a vertex when the nearest place is an end of the edge,
      // otherwise a point on the curve.
      EXPECT_NE(vertex != nullptr, on != nullptr);
      // The tolerance is wider than above because a foot very close to an end is replaced by the
      // vertex there, which may be slightly farther from the point.
      EXPECT_NEAR((vertex ? vertex->GetMathPoint() : on->GetMathPoint()).DistanceTo(point), distance, 2e-3);
    }
  }
}

TEST_F(TopologyPoints, LinesHitTheFaceNearestTheReference) {
  VEXBody* plate = BodyOf(bodies::Plate(3, 3));
  IntCurvesFace_ShapeIntersector kernel;
  kernel.Load(VEXShape(plate), 1e-7);
  const int before = factory.GetNumberOfObjects();
  int hits = 0;
  for (int i = 0; i < 40; ++i) {
    const VEXMathPoint from = Any(0, 60, 20, 30), through = Any(0, 60, 0, 5);
    const VEXMathLine line(from, VEXMathDirection(through - from));
    // The range reaches far to both sides, so the kernel treats the line as endless and also finds
    // hits behind the starting point.
    kernel.Perform(gp_Lin(ToKernel(from), gp_Dir(through.x - from.x, through.y - from.y, through.z - from.z)), -1e6,
                   1e6);
    double least = 1e9;
    // The point the line starts from is also the reference, so the hit nearest to it is the one
    // the service must choose.
    for (int k = 1; k <= kernel.NbPnt(); ++k)
      least = std::min(least, kernel.Pnt(k).Distance(ToKernel(from)));
    VEXCell* cell = nullptr;
    VEXSurParam param;
    EXPECT_EQ(CreateIntersection(plate, line, from, cell, param), kernel.NbPnt() > 0 ? 0 : 1);
    if (!cell)
      continue;
    ++hits;
    // The parameter has to belong to the surface of the returned cell; evaluated on another face
    // it would give some other point.
    EXPECT_NEAR(static_cast<VEXFace*>(cell)->GetSurface()->EvalPoint(param).DistanceTo(from), least, 1e-5);
  }
  // A miss skips the distance check, so at least 21 of the 40 lines must hit for the test to mean
  // anything.
  EXPECT_GT(hits, 20);
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(TopologyPoints, EveryBorderOfALargeFaceCounts) {
  // With 40 sides the outline has more edges than the 30 that GetFaceBoundaries returns, so a
  // search limited to that list would miss some sides.
  BRepBuilderAPI_MakePolygon outline; // 40 sides, 4 m across
  for (int i = 0; i < 40; ++i)
    outline.Add(gp_Pnt(2000 * std::cos(i * VEXPI / 20), 2000 * std::sin(i * VEXPI / 20), 0));
  outline.Close();
  VEXBody* body = BodyOf(BRepBuilderAPI_MakeFace(outline.Wire()).Face());
  VEXFace* face = All<VEXFace>(body)[0];
  for (VEXEdge* side : All<VEXEdge>(body)) {
    VEXMathPoint middle;
    side->GetCentre(middle);
    // The outline is centred on the origin, so doubling the middle of a side gives a point
    // straight outside it, with that same middle as its foot.
    const VEXMathPoint outside = VEXMathPoint() + (middle - VEXMathPoint()) * 2;
    VEXEdge* edge = nullptr;
    VEXPointOnCurve* on = nullptr;
    EXPECT_EQ(CreatePointOnClosestEdge(face, outside, edge, on), 0);
    EXPECT_EQ(edge, side);
    const VEXPointOnSurface* corner = CreatePointFromVertex(side->GetStartVertex(), face);
    ASSERT_TRUE(corner);
    EXPECT_EQ(corner->GetSurface(), face->GetSurface());
    EXPECT_LE(corner->GetMathPoint().DistanceTo(side->GetStartVertex()->GetMathPoint()), 1e-6);
  }
}

TEST_F(TopologyPoints, BeyondAnEndTheVertexIsNearest) {
  VEXBody* box = BodyOf(BRepPrimAPI_MakeBox(10, 10, 10).Shape());
  // The edges are 10 long. A place 0.0005 from an end already counts as the vertex, as do places
  // beyond the ends at -3 and 14; at 4 a point on the curve is made instead.
  const struct {
    double along; // from the start of the edge
    int end;      // 0 start, 1 end, 2 between
  } cases[] = {{-3, 0}, {0.0005, 0}, {4, 2}, {9.9995, 1}, {14, 1}};
  for (VEXEdge* edge : All<VEXEdge>(box))
    for (const auto& c : cases) {
      // Indexed by the end column of the table; the null in third place stands for no vertex.
      VEXVertex* const ends[] = {edge->GetStartVertex(), edge->GetEndVertex(), nullptr};
      const VEXMathPoint start = ends[0]->GetMathPoint();
      const VEXMathPoint point = start + (ends[1]->GetMathPoint() - start) * (c.along / 10);
      VEXEdge* found = nullptr;
      VEXVertex* vertex = nullptr;
      VEXPointOnCurve* on = nullptr;
      // No face is needed when the edges are given explicitly.
      EXPECT_EQ(CreatePointOnClosestEdge(nullptr, &edge, 1, point, found, vertex, on), 0);
      EXPECT_EQ(found, edge);
      EXPECT_EQ(vertex, ends[c.end]);
      EXPECT_EQ(on != nullptr, c.end == 2);
    }
}

TEST_F(TopologyPoints, AnEdgeThatIsGoneIsNotTheNearest) {
  VEXBody* const near = BodyOf(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 0, 0), gp_Pnt(10, 0, 0)));
  VEXBody* const far = BodyOf(BRepBuilderAPI_MakeEdge(gp_Pnt(0, 9, 0), gp_Pnt(10, 9, 0)));
  VEXEdge* edges[] = {All<VEXEdge>(near)[0], All<VEXEdge>(far)[0]};
  // The pointer in edges[0] is used again after its body is removed, so this handle has to be
  // taken before the removal.
  const VEXVar<VEXEdge> kept(edges[0]);
  factory.Remove(near);
  VEXEdge* edge = nullptr;
  VEXVertex* vertex = nullptr;
  VEXPointOnCurve* on = nullptr;
  // The removed edge would be 1 away from the point and the other one is 8 away, yet the farther
  // one must win.
  EXPECT_EQ(CreatePointOnClosestEdge(nullptr, edges, 2, {5, 1, 0}, edge, vertex, on), 0);
  EXPECT_EQ(edge, edges[1]);
  EXPECT_EQ(CreatePointOnClosestEdge(nullptr, edges, 1, {5, 1, 0}, edge, vertex, on), 1);
  // The call before left a point here, so this shows that a failed search clears the output.
  EXPECT_FALSE(on);
}

TEST_F(TopologyPoints, ALineThroughABorderHitsNoFace) {
  VEXBody* box = BodyOf(BRepPrimAPI_MakeBox(10, 10, 10).Shape());
  VEXSurParam param;
  // Starts with a cell so that the miss below has something to clear.
  VEXCell* cell = All<VEXEdge>(box)[0];
  // The line touches the box only at (5, 0, 10), on the edge between the front and the top, and
  // passes through the inside of no face.
  const VEXMathLine throughEdge({5, -5, 5}, VEXMathDirection(0, 1, 1)); // meets the edge y = 0, z = 10
  EXPECT_EQ(CreateIntersection(box, throughEdge, {5, 0, 10}, cell, param), 1);
  EXPECT_FALSE(cell);
  // The line also leaves through the bottom at z = 0, but the top at z = 10 is nearer to the
  // reference at z = 50.
  EXPECT_EQ(CreateIntersection(box, {{5, 5, 50}, VEXMathDirection(0, 0, -1)}, {5, 5, 50}, cell, param), 0);
  EXPECT_EQ(static_cast<VEXFace*>(cell)->GetSurface()->EvalPoint(param), VEXMathPoint(5, 5, 10));
}

TEST_F(TopologyPoints, ALineInAFaceLeavesTheCellAndProjects) {
  VEXBody* square = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), 0, 10, 0, 10).Face());
  const VEXMathLine inside({-5, 4, 0}, VEXMathDirection(1, 0, 0)), beside({-5, 4, 1}, VEXMathDirection(1, 0, 0));
  VEXFace* face = All<VEXFace>(square)[0];
  VEXCell* cell = face;
  VEXSurParam param;
  // A line lying in the plane has no single point of intersection. The reference (3, 4, 7) is
  // projected onto the face instead and gives (3, 4, 0), while the cell passed in stays.
  EXPECT_EQ(FindClosestIntersectionPoint(square, inside, {3, 4, 7}, cell, param), 0);
  EXPECT_EQ(cell, face);
  EXPECT_LE(face->GetSurface()->EvalPoint(param).DistanceTo({3, 4, 0}), 1e-9);
  // The parallel line one unit above the square meets nothing, so the cell is cleared.
  EXPECT_EQ(FindClosestIntersectionPoint(square, beside, {3, 4, 7}, cell, param), 1);
  EXPECT_FALSE(cell);
}

TEST_F(TopologyPoints, OfSeveralFacesTheCellHasTheParameter) {
  VEXBody* box = BodyOf(BRepPrimAPI_MakeBox(10, 10, 10).Shape());
  for (VEXFace* face : All<VEXFace>(box)) {
    VEXMathPoint middle;
    face->GetCentre(middle);
    const VEXMathVector out = middle - VEXMathPoint(5, 5, 5);
    // The vector out has one component other than zero, so moving the components round by one
    // place gives a vector at right angles to it: (5, 0, 0) becomes (0, 0, 5). The line therefore
    // lies in the face.
    const VEXMathLine inside(middle, VEXMathDirection(VEXMathVector(out.y, out.z, out.x)));
    VEXCell* cell = face;
    VEXSurParam param;
    // The reference sits 5 outside the face, straight above its middle, so its projection is the
    // middle itself.
    ASSERT_EQ(FindClosestIntersectionPoint(box, inside, middle + out, cell, param), 0);
    EXPECT_EQ(cell, face);
    EXPECT_LE(face->GetSurface()->EvalPoint(param).DistanceTo(middle), 1e-9);
  }
}

TEST_F(TopologyPoints, ASurfaceIsMetNearestTheReference) {
  VEXBody* ball = BodyOf(BRepPrimAPI_MakeSphere(5).Shape());
  VEXSurface* sphere = All<VEXFace>(ball)[0]->GetSurface();
  const VEXMathLine line({0, 0, 3}, VEXMathDirection(1, 0, 0));
  VEXSurParam param;
  for (const double side : {-9.0, 9.0}) {
    EXPECT_EQ(CreateIntersection(sphere, line, {side, 0, 3}, param), 0);
    // At height 3 a sphere of radius 5 is cut at x = 4 and x = -4, since 25 - 9 = 16. The
    // reference decides which of the two is returned; a line at height 6 passes above the sphere.
    EXPECT_LE(sphere->EvalPoint(param).DistanceTo({std::copysign(4, side), 0, 3}), 1e-6);
  }
  EXPECT_EQ(CreateIntersection(sphere, {{0, 0, 6}, VEXMathDirection(1, 0, 0)}, {}, param), 1);
}

TEST_F(TopologyPoints, ALineThatGrazesASmallFaceIsAnsweredAtOnce) {
  VEXMathGridOfPoints poles(6, 6);
  for (int i = 0; i < 6; ++i)
    for (int j = 0; j < 6; ++j)
      poles(i, j) = {1.0 * i, 1.0 * j, std::sin(0.6 * i) * std::cos(0.4 * j)};
  VEXSurface* sheet = factory.CreateNurbsSurface(VEXKnotVector(3, 0, 3), VEXKnotVector(3, 0, 3), 0, poles, nullptr);
  VEXFace* face = nullptr;
  VEXBody* body = CreateFaceFromSurface(&factory, sheet, face);
  const VEXSurParam at = sheet->CreateParam(0.2, 0.37);
  VEXMathVector u, v;
  VEXMathDirection normal;
  sheet->EvalFirstDeriv(at, u, v);
  sheet->EvalNormal(at, normal);
  const VEXMathPoint point = sheet->EvalPoint(at);
  // The first two terms lie in the tangent plane and the last lifts the line out of it by about a
  // hundredth. The line starts on the surface, so there is a hit, but it leaves so slowly that a
  // search has many near misses to sort out.
  const VEXMathVector along = VEXMathDirection(u) * 0.8 + VEXMathDirection(v) * 0.6 + VEXMathVector(normal) * 0.01;
  VEXCell* cell = nullptr;
  VEXSurParam param;
  const VEXMathLine line(point, VEXMathDirection(along));
  const std::clock_t start = std::clock();
  EXPECT_EQ(CreateIntersection(body, line, point, cell, param), 0);
  // The limit is generous for a single call; it is there to catch a search that keeps subdividing,
  // not to measure speed.
  EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 5);
  EXPECT_EQ(cell, face);
  // The evaluated point is on the surface by construction, so its distance to the line alone
  // decides whether it is a real intersection.
  EXPECT_LE(line.GetDistanceTo(sheet->EvalPoint(param)), factory.GetResolution());
}

TEST_F(TopologyPoints, APointIsOffsetAcrossABody) {
  VEXBody* square = BodyOf(BRepBuilderAPI_MakeFace(gp_Pln(gp::XOY()), 0, 10, 0, 10).Face());
  const int before = factory.GetNumberOfObjects();
  VEXMathPoint result(-1, -1, -1);
  EXPECT_EQ(OffsetPointOnBody(&factory, square, {5, 5, 0}, VEXMathDirection(1, 0, 0), result), 0);
  // The step across the body is 2 long and stays in its plane. Only the length is checked, not the
  // way it goes.
  EXPECT_NEAR(result.DistanceTo({5, 5, 0}), 2, 1e-6);
  EXPECT_NEAR(result.z, 0, 1e-6);
  result = {-1, -1, -1};
  EXPECT_EQ(OffsetPointOnBody(&factory, square, {5, 5, 9}, VEXMathDirection(1, 0, 0), result), 0); // misses
  EXPECT_EQ(result, VEXMathPoint(-1, -1, -1));
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(TopologyPoints, WhatIsNoPlaceInTheModelHasNoFoot) {
  const TopoDS_Edge ring = BRepBuilderAPI_MakeEdge(gp_Circ(gp::XOY(), 10));
  VEXCurve* circle = GetFirstCurve(All<VEXEdge>(BodyOf(ring))[0]);
  VEXBody* tube = BodyOf(BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, 3, 0, 30).Face());
  VEXSurface* round = All<VEXFace>(tube)[0]->GetSurface();
  // The last value is finite, but its square exceeds the range of a double, so distances computed
  // from it can overflow.
  for (const double no : {std::nan(""), HUGE_VAL, 1e300}) {
    const VEXMathPoint point(no, 4, 5), here(3, 4, 5);
    // Limits are tried with the NaN and the infinity only; 1e300 is a valid number there, and the
    // test of long limits uses it.
    if (!std::isfinite(no)) {
      EXPECT_FALSE(CreateProjectionOnCrv(circle, here, VEXCrvLimits({no, 0, 0}, {1, 0, 0})));
      EXPECT_FALSE(CreateProjectionOnSur(round, here, VEXSurLimits({0, no, 0, 0}, {0, 1, 0, 1})));
    }
    VEXMathPoint result = here;
    EXPECT_EQ(OffsetPointOnBody(&factory, tube, point, VEXMathK, result), 0);
    EXPECT_EQ(result, here);
  }
}

TEST_F(TopologyPoints, LimitsManyTurnsLongAreAnsweredAtOnce) {
  VEXSurface* round =
      All<VEXFace>(BodyOf(BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, 3, 0, 30).Face()))[0]->GetSurface();
  for (const double far : {1e6, 1e300}) {
    // The range of u is in radians, so 1e6 to both sides already spans about 318000 turns, and at
    // 1e300 going through them turn by turn would never end.
    const VEXSurLimits limits({0, -far, 0, 0}, {0, far, 0, 30});
    const VEXPointOnSurface* foot = CreateProjectionOnSur(round, {0, -20, 5}, limits);
    ASSERT_TRUE(foot);
    // The foot lies at an angle of -90 degrees, outside the 0 to 3 radians of the face. The limits
    // passed in count, not the borders of the face.
    EXPECT_LE(foot->GetMathPoint().DistanceTo({0, -10, 5}), 1e-3);
    // The foot may be reported on any turn, as long as its u stays inside the limits.
    EXPECT_LE(std::abs(foot->GetParam().GetU()), far);
  }
}

TEST_F(TopologyPoints, NothingComesOfNothing) {
  VEXCell* cell = nullptr;
  VEXEdge* edge = nullptr;
  VEXVertex* vertex = nullptr;
  VEXPointOnCurve* on = nullptr;
  VEXSurParam param;
  VEXMathPoint point;
  EXPECT_FALSE(CreateProjectionOnCrv(nullptr, point));
  EXPECT_FALSE(CreateProjectionOnSur(nullptr, point));
  EXPECT_EQ(CreatePointOnClosestEdge(nullptr, point, edge, on), 1);
  // The array has one entry, and that entry is null.
  EXPECT_EQ(CreatePointOnClosestEdge(nullptr, &edge, 1, point, edge, vertex, on), 1);
  EXPECT_FALSE(CreatePointFromVertex(nullptr, nullptr));
  // The cast picks the overload, since a bare nullptr would fit both the body and the surface.
  EXPECT_EQ(CreateIntersection(static_cast<VEXBody*>(nullptr), VEXMathLine(), point, cell, param), 1);
  EXPECT_EQ(CreateIntersection(static_cast<VEXSurface*>(nullptr), VEXMathLine(), point, param), 1);
  EXPECT_EQ(FindClosestIntersectionPoint(factory.CreateBody(), VEXMathLine(), point, cell, param), 1);
  EXPECT_EQ(OffsetPointOnBody(&factory, nullptr, point, VEXMathDirection(), point), 1);
  // A null factory alone is no error: with an empty body the call still returns 0, while the
  // missing body above gives 1.
  EXPECT_EQ(OffsetPointOnBody(nullptr, factory.CreateBody(), point, VEXMathDirection(), point), 0);
  EXPECT_EQ(GetInfoPositionOnSegment(nullptr, param), 0);
}
