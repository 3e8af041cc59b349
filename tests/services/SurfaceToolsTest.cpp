/*
 * Tests tools that trim a line of parameter points to a face, follow edges that run on smoothly,
 * draw a patch grid by its corners and cut a part out of a surface. The fixture lays points along
 * u, runs the trimmer and turns its raw index blocks into from and to pairs for comparison. The
 * trimmer has to run before its result is read, and the reader frees what it gets. Several tests
 * also count the objects of the factory to see what a tool leaves behind.
 */
#include "Model.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>

#include "VEXKyPatchGrid.h"
#include "VEXKyPropagationOper.h"
#include "VEXKySetOfPtsRelimit.h"
#include "VEXKySurfOnSurfOper.h"
#include "VEXKyTopologyServices.h"

namespace {

class SurfaceTools : public Model {
protected:
  /// A plate from (0, 0) to (20, 10) with a round hole in its middle.
  VEXFace* PiercedPlate(double radius = 2) {
    const gp_Pln plane;
    BRepBuilderAPI_MakeFace face(plane, 0, 20, 0, 10);
    const gp_Circ hole(gp_Ax2(gp_Pnt(10, 5, 0), gp::DZ()), radius);
    // The hole's wire is reversed because an inner border must run against the outer one to leave
    // its inside out of the face.
    face.Add(TopoDS::Wire(BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(hole)).Wire().Reversed()));
    return All<VEXFace>(BodyOf(face.Face()))[0];
  }
  struct Part {
    double from, to; // in u
  };
  /// A line of points along u at some v, and the parts of it that are kept.
  std::vector<Part> Relimit(VEXFace* face, double v, double from, double to, int points, int mode,
                            bool asCurve = false) {
    VEXMathSetOfPointsND line(2);
    for (int i = 0; i < points; ++i) {
      const double at[] = {from + (to - from) * i / (points - 1), v};
      line.AddPoint(at);
    }
    const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
    VEXKySetOfPtsRelimit relimit(&factory, configuration, face, &line, nullptr, nullptr);
    VEXSurface* surface = face->GetSurface();
    if (asCurve)
      relimit.SetPCurve(factory.CreatePLine(surface, surface->CreateParam(from, v), surface->CreateParam(to, v)));
    relimit.Run(mode, surface);
    VEXSurParam* params = nullptr;
    VEXRawCollint* blocks = nullptr;
    relimit.GetResult(params, blocks);
    // GetResult hands over both allocations, so they are taken into ownership before any return
    // can lose them.
    const std::unique_ptr<VEXSurParam[]> ownParams(params);
    const std::unique_ptr<VEXRawCollint> ownBlocks(blocks);
    std::vector<Part> parts;
    if (!blocks)
      return parts;
    // The blocks count from 1: entry 1 is the number of points, including those the run has added
    // to the line, and then come pairs of first index and length. A pair of 4 and 3 stands for
    // params 4 to 6, hence the minus one.
    EXPECT_EQ((*blocks)[1], line.GetNumberOfPoints());
    for (int b = 2; b < blocks->Size(); b += 2)
      parts.push_back({params[(*blocks)[b]].GetU(), params[(*blocks)[b] + (*blocks)[b + 1] - 1].GetU()});
    return parts;
  }
  // The size check has to be fatal, or the loop could read past the end of the shorter list.
  static void Expect(const std::vector<Part>& parts, const std::vector<Part>& expected, double near) {
    ASSERT_EQ(parts.size(), expected.size());
    for (std::size_t i = 0; i < parts.size(); ++i) {
      EXPECT_NEAR(parts[i].from, expected[i].from, near) << i;
      EXPECT_NEAR(parts[i].to, expected[i].to, near) << i;
    }
  }
};

} // namespace

TEST_F(SurfaceTools, ALineEndsAtTheBordersOfTheFace) {
  VEXFace* plate = PiercedPlate();
  const int before = factory.GetNumberOfObjects();
  // The hole's centre is at v = 5, so the line passes it 1 away and meets the circle of radius 2
  // at 10 ± 1.732. Kept are 0 to 8.268 and 11.732 to 20.
  const double hole = std::sqrt(4 - 1.0); // half of it at v = 6
  const std::vector<Part> both = {{0, 10 - hole}, {10 + hole, 20}};
  for (const int points : {9, 40, 41})
    Expect(Relimit(plate, 6, -3, 24, points, 2), both, 1e-3);
  Expect(Relimit(plate, 6, 0, 20, 30, 2), both, 1e-3);
  Expect(Relimit(plate, 6, 0, 20, 5, 2), both, 1e-3); // a single point lies in the hole
  // Mode 1 is held to 0.3 only, just over the spacing of 27 / 99 = 0.273, while mode 2 has to hit
  // the border itself.
  Expect(Relimit(plate, 6, -3, 24, 100, 1), both, 0.3);
  // Mode 0 cuts nothing, so the ends outside the plate stay.
  Expect(Relimit(plate, 6, -3, 24, 9, 0), {{-3, 24}}, 1e-9);
  // The points are -100, -5 and 90, so all four ends are crossings within the one step from -5 to
  // 90.
  Expect(Relimit(plate, 6, -100, 90, 3, 2), both, 1e-3); // none of the points lies in the face
  Expect(Relimit(plate, 6, -3, -1, 9, 2), {}, 0);
  Expect(Relimit(plate, 6, -3, 24, 2, 3, true), both, 1e-3);
  EXPECT_EQ(factory.GetNumberOfObjects(), before + 1) << "the given curve alone";
}

TEST_F(SurfaceTools, ALineEndsAtAHoleBetweenItsPoints) {
  // Of 6 points the nearest to the hole are 8 and 12, so it has to be found between points.
  for (const int points : {2, 6}) // none within 0.1 of the middle
    Expect(Relimit(PiercedPlate(0.1), 5, 0, 20, points, 2), {{0, 9.9}, {10.1, 20}}, 1e-6);
}

TEST_F(SurfaceTools, ALineWithAnEquationEndsOnIt) {
  // A circle of radius 12 round the origin. Solve cuts it with the line d · x = value, which
  // passes the origin at the distance from; the two hits lie half a chord to either side. For d =
  // (0, 1) and value = 10, half is sqrt(44) = 6.633, which gives (6.633, 10) and (-6.633, 10). The
  // line must come within 12 of the origin for the root to be real.
  struct Circle : VEXMathImplicitSystem {
    int Solve(const VEXMathIntervalND&, const double* d, double value, VEXMathSetOfPointsND& solutions) override {
      const double size = std::hypot(d[0], d[1]), from = value / size, half = std::sqrt(144 - from * from);
      for (const double side : {-half, half}) {
        const double at[] = {(d[0] * from - d[1] * side) / size, (d[1] * from + d[0] * side) / size};
        solutions.AddPoint(at);
      }
      return 0;
    }
    void GetTangent(const double* x, double* t) override { t[0] = -x[1], t[1] = x[0]; }
  } circle;
  VEXMathIntervalND interval{{-20, -20}, {20, 20}};
  VEXMathSetOfPointsNDWithVectors line(2);
  for (int i = 0; i <= 5; ++i) { // a quarter of the circle, in at v = 0 and out at v = 10
    const double angle = -0.3 + 0.3 * i, at[] = {12 * std::cos(angle), 12 * std::sin(angle)}, along[] = {-at[1], at[0]};
    line.AddPoint(at, along);
  }
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXKySetOfPtsRelimit relimit(&factory, configuration, PiercedPlate(), &line, &circle, &interval);
  relimit.Run(2, nullptr);
  VEXSurParam* params = nullptr;
  VEXRawCollint* blocks = nullptr;
  relimit.GetResult(params, blocks);
  const std::unique_ptr<VEXSurParam[]> ownParams(params);
  const std::unique_ptr<VEXRawCollint> ownBlocks(blocks);
  ASSERT_TRUE(blocks && blocks->Size() >= 3);
  // The arc also crosses the hole, so there can be several blocks. The start of the first and the
  // end of the last are the ones at the outer border.
  const int first = (*blocks)[2], last = (*blocks)[blocks->Size() - 1] + (*blocks)[blocks->Size()] - 1;
  for (const auto& [i, border] : {std::pair(first, 0.0), std::pair(last, 10.0)}) {
    // A point on the chord between two neighbours can miss the circle by 0.135, so this tight
    // bound shows that the ends were solved from the equation.
    EXPECT_NEAR(std::hypot(params[i].GetU(), params[i].GetV()), 12, 1e-9);
    EXPECT_NEAR(params[i].GetV(), border, 0.2);
    double tangent[2];
    line.GetVector(i, tangent);
    EXPECT_NEAR(tangent[0] * params[i].GetU() + tangent[1] * params[i].GetV(), 0, 1e-9);
  }
}

TEST_F(SurfaceTools, TwoPointsGetTwoMoreBetween) {
  VEXMathSetOfPointsND line(2);
  for (const double u : {2.0, 6.0}) {
    const double at[] = {u, 1};
    line.AddPoint(at);
  }
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXKySetOfPtsRelimit relimit(&factory, configuration, PiercedPlate(), &line, nullptr, nullptr);
  relimit.Run(0, nullptr);
  ASSERT_EQ(line.GetNumberOfPoints(), 4);
  // Coordinates lie as u, v pairs, so indices 2 and 4 are the u of the second and third points,
  // each a quarter of the gap of 4 in from its end.
  EXPECT_EQ(line.GetCoord()[2], 3);
  EXPECT_EQ(line.GetCoord()[4], 5);
}

TEST_F(SurfaceTools, EveryPointAtABorderHasATangent) {
  VEXMathSetOfPointsNDWithVectors line(2);
  for (const double u : {0.0, 5.0, 10.0, 15.0, 20.0}) { // only the middle one lies in the hole
    const double at[] = {u, 6}, along[] = {5, 0};
    line.AddPoint(at, along);
  }
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXKySetOfPtsRelimit relimit(&factory, configuration, PiercedPlate(), &line, nullptr, nullptr);
  relimit.Run(2, nullptr);
  ASSERT_EQ(line.GetNumberOfPoints(), 8);
  for (int i = 0; i < 8; ++i) {
    double along[2];
    line.GetVector(i, along);
    EXPECT_EQ(along[0], 5) << i;
  }
}

TEST_F(SurfaceTools, ALineOnAPipeEndsAtItsHoleAndPassesTheSeam) {
  const TopoDS_Shape drill = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, 0, 10), -gp::DX()), 2, 20).Shape();
  const TopoDS_Shape pipe = BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, VEX2PI, 0, 20).Face();
  VEXFace* pierced = All<VEXFace>(BodyOf(BRepAlgoAPI_Cut(pipe, drill).Shape()))[0];
  // At v = 10 the hole reaches 2 to either side on a radius of 10, which is asin(0.2) = 0.201 in
  // u.
  const double half = std::asin(0.2);
  Expect(Relimit(pierced, 10, 1, 5, 30, 2), {{1, VEXPI - half}, {VEXPI + half, 5}}, 1e-3);
  Expect(Relimit(pierced, 10, 5, 7, 9, 2), {{5, 7}}, 1e-3);
  Expect(Relimit(pierced, 10, -1, 1, 9, 2), {{-1, 1}}, 1e-3);
  // A turn further on, the same hole is met at 3 pi. The ends stay in the line's own range and are
  // not brought back below 2 pi.
  Expect(Relimit(pierced, 10, 7, 11, 30, 2), {{7, 3 * VEXPI - half}, {3 * VEXPI + half, 11}}, 1e-3);
}

TEST_F(SurfaceTools, ALineEndsAtAHoleBehindTheSeam) {
  const gp_Dir way(std::cos(0.3), std::sin(0.3), 0);
  const TopoDS_Shape drill = BRepPrimAPI_MakeCylinder(gp_Ax2(gp_Pnt(0, 0, 10), way), 2, 20).Shape();
  const TopoDS_Shape pipe = BRepBuilderAPI_MakeFace(gp_Cylinder(gp::XOY(), 10), 0, VEX2PI, 0, 20).Face();
  VEXFace* pierced = All<VEXFace>(BodyOf(BRepAlgoAPI_Cut(pipe, drill).Shape()))[0];
  const double half = std::asin(0.2);
  // Of the 8 points, the step from -0.143 to 0.143 holds both the seam at 0 and the hole's near
  // border at 0.099, so that border has to be found across the seam.
  Expect(Relimit(pierced, 10, -1, 1, 8, 2), {{-1, 0.3 - half}, {0.3 + half, 1}}, 1e-3);
}

TEST_F(SurfaceTools, EdgesAreFollowedWhileTheyRunSmoothly) {
  // A slot: two straight sides, two half circles; and a rectangle.
  const gp_Pnt a(0, 0, 0), b(10, 0, 0), c(10, 4, 0), d(0, 4, 0);
  const gp_Ax2 right(gp_Pnt(10, 2, 0), gp::DZ()), left(gp_Pnt(0, 2, 0), gp::DZ());
  // The half circles touch the straight sides tangentially, so the walk takes in all 4 edges; the
  // rectangle's square corners stop it at the edge it began with.
  BRepBuilderAPI_MakeWire slot(BRepBuilderAPI_MakeEdge(a, b), BRepBuilderAPI_MakeEdge(gp_Circ(right, 2), b, c),
                               BRepBuilderAPI_MakeEdge(c, d), BRepBuilderAPI_MakeEdge(gp_Circ(left, 2), d, a));
  VEXKyPropagationOper propagation(&factory);
  const struct {
    TopoDS_Shape shape;
    std::size_t edges;
  } cases[] = {{BRepBuilderAPI_MakeFace(slot.Wire()).Face(), 4},
               {BRepBuilderAPI_MakeFace(gp_Pln(), 0, 3, 0, 2).Face(), 1}};
  for (const auto& c : cases) {
    VEXBody* body = BodyOf(c.shape);
    const int before = factory.GetNumberOfObjects();
    VEXEdge* edge = All<VEXEdge>(body)[0];
    VEXBody* wire = propagation.PropagateAlongEdge(body, edge, 0);
    ASSERT_TRUE(wire);
    const std::vector<VEXEdge*> found = All<VEXEdge>(wire);
    EXPECT_EQ(found.size(), c.edges);
    EXPECT_NE(std::find(found.begin(), found.end(), edge), found.end());
    factory.Remove(wire);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
    EXPECT_EQ(All<VEXEdge>(body).size(), 4u);
  }
  VEXBody* two = factory.CreateBody();
  for (const auto& c : cases)
    two->AddDomain(BodyOf(c.shape)->GetDomain(1));
  EXPECT_FALSE(propagation.PropagateAlongEdge(two, All<VEXEdge>(two)[0], 0));
}

TEST_F(SurfaceTools, TheRimOfARoundedBlockIsFollowedBetweenItsFaces) {
  const auto isUpright = [](const VEXMathPoint& p, const VEXMathPoint& q) { return std::abs(p.z - q.z) > 1; };
  const TopoDS_Shape box = BRepPrimAPI_MakeBox(10, 8, 3).Shape();
  BRepFilletAPI_MakeFillet rounded(box);
  for (VEXEdge* edge : All<VEXEdge>(BodyOf(box)))
    if (isUpright(edge->GetStartVertex()->GetMathPoint(), edge->GetEndVertex()->GetMathPoint()))
      rounded.Add(1, TopoDS::Edge(VEXShape(edge)));
  VEXBody* block = BodyOf(rounded.Shape());
  VEXKyPropagationOper propagation(&factory);
  for (VEXEdge* edge : All<VEXEdge>(block)) {
    const VEXBody* rim = propagation.PropagateAlongEdge(block, edge, 0);
    ASSERT_TRUE(rim);
    EXPECT_EQ(rim->GetNumberOfDomains(), 1);
    // The rim round the top or bottom has four straight sides and four tangent arcs. An upright
    // edge meets it at a right angle, so neither may lead into the other.
    EXPECT_EQ(All<VEXEdge>(rim).size(),
              isUpright(edge->GetStartVertex()->GetMathPoint(), edge->GetEndVertex()->GetMathPoint()) ? 1u : 8u);
  }
}

TEST_F(SurfaceTools, OneSideOfALeafEndsAtItsTips) {
  // Both sides end at (20, 0, 0), reaching it along (10, 8, -2) and (10, -8, -2). That is a
  // corner, so the walk must not go round the tip.
  VEXMathGridOfPoints leaf(3, 2);
  for (const int side : {0, 1}) {
    leaf(1, side) = {10, side ? 8.0 : -8.0, 2};
    leaf(2, side) = {20, 0, 0};
  }
  VEXFace* face = nullptr;
  VEXBody* body = CreateFaceFromSurface(
      &factory, factory.CreateNurbsSurface(VEXKnotVector(2), VEXKnotVector(1), 0, leaf, nullptr), face);
  for (VEXEdge* edge : All<VEXEdge>(body))
    EXPECT_EQ(All<VEXEdge>(VEXKyPropagationOper(&factory).PropagateAlongEdge(body, edge, 0)).size(), 1u);
}

TEST_F(SurfaceTools, APatchIsDrawnCornerByCorner) {
  VEXMathPlane plane(VEXMathPoint(1, 1, 1), VEXMathJ, VEXMathK);
  VEXMathPoint point(9, 4, 3), corners[4]; // 3 along the first direction, 2 along the second
  // The plane's origin is the middle of the patch, and the point's offsets of 3 and 2 are mirrored
  // about it: y runs from -2 to 4, z from -1 to 3. Degrees 2 and 4 give 3 by 5 grid points, with
  // (1, 2) in the centre.
  VEXKyPatchGrid centred(plane, point, 2, 4, 1);
  centred.GetCornerPoints(corners[0], corners[1], corners[2], corners[3]);
  EXPECT_EQ(corners[0], VEXMathPoint(1, -2, -1));
  EXPECT_EQ(corners[1], VEXMathPoint(1, 4, -1));
  EXPECT_EQ(corners[3], VEXMathPoint(1, 4, 3));
  EXPECT_EQ(centred.GetGrid()(1, 2), plane.GetOrigin());

  // The clicks go round the patch, to (0, 1), (1, 1) and then (1, 0), which is corners[1]. Before
  // the fourth click, that corner sits on the latest one.
  VEXKyPatchGrid drawn(1, 1);
  VEXMathPoint clicks[] = {{0, 0, 0}, {0, 5, 0}, {6, 5, 0}, {6, 0, 1}};
  for (int i = 0; i < 4; ++i) {
    drawn.ModifyGridPoint(clicks[i], i + 1, 0);
    drawn.GetCornerPoints(corners[0], corners[1], corners[2], corners[3]);
    EXPECT_EQ(corners[1], clicks[i]) << "the last corner follows";
  }
  EXPECT_EQ(drawn.GetGrid()(0, 1), clicks[1]);
  EXPECT_EQ(drawn.GetGrid()(1, 1), clicks[2]);
  drawn.ModifyGridPoint(clicks[0], 3, 1);
  drawn.SetDegrees(2, 2);
  EXPECT_EQ(drawn.GetGrid()(2, 2), clicks[0]);
  EXPECT_EQ(drawn.GetGrid()(2, 0), clicks[3]);
}

TEST_F(SurfaceTools, APartOfASurfaceIsASurface) {
  const VEXKnotVector u(3, 0, 2), v(2, 0, 3);
  VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
  for (int i = 0; i < grid.GetNbRows(); ++i)
    for (int j = 0; j < grid.GetNbColumns(); ++j)
      grid(i, j) = {10.0 * i, 10.0 * j, i * j % 3 * 1.0};
  VEXNurbsSurface* whole = factory.CreateNurbsSurface(u, v, 0, grid, nullptr);
  // The corners are given crosswise, u falling and v rising; the part still runs from (0.2, 0.1)
  // to (0.7, 0.6).
  VEXKySurfOnSurfOper cut(whole->CreateParam(0.7, 0.1), whole->CreateParam(0.2, 0.6), &factory, whole);
  EXPECT_FALSE(cut.GetSurface());
  cut.Run();
  const VEXSurface* part = cut.GetSurface();
  ASSERT_TRUE(part);
  for (int i = 0; i <= 4; ++i)
    for (int j = 0; j <= 4; ++j) {
      VEXSurLimits limits;
      part->GetLimits(limits);
      VEXSurParam at;
      at.SetParam(i / 4.0, j / 4.0, limits);
      EXPECT_LE(
          part->EvalPoint(at).DistanceTo(whole->EvalPoint(whole->CreateParam(0.2 + 0.5 * i / 4, 0.1 + 0.5 * j / 4))),
          1e-9);
    }
}
