/*
 * These tests check the yes-or-no questions of the topology services: whether curves follow
 * borders or isoparametric lines of a surface, whether cells cover their whole geometry, whether
 * bodies depend on others, and what kind a geometry is. Most of them start from a small wavy patch
 * whose parameters run from 0 to 1, with curves drawn in its parameter space and wrapped into
 * edges or faces. Some questions also report a reason through a pointer, and the tests preset that
 * value to see whether it was written. Close misses stand beside exact cases to pin down the
 * tolerances.
 */
#include "Model.h"

#include <BRepBuilderAPI_Sewing.hxx>

#include "VEXHybIntersect.h"
#include "VEXKyTopologyServices.h"

namespace {

class TopologyTests : public Model {
protected:
  // With the default two arcs there are five rows of three poles, from x to x + 40 and from 0 to
  // 20 in y. Odd rows are raised by 2 and the outer rows stay at z = 0, so patches at x = 0 and x
  // = 40 meet exactly along a border.
  VEXNurbsSurface* Patch(double x = 0, int arcs = 2) {
    const VEXKnotVector u(3, 0, arcs), v(2);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {x + 10.0 * i, 10.0 * j, 2.0 * (i % 2)};
    return factory.CreateNurbsSurface(u, v, 0, grid, nullptr);
  }
  VEXPLine* Line(VEXSurface* on, double u0, double v0, double u1, double v1) {
    // The ends are given in the parameters of the surface, u second and v fourth, so the line is
    // straight there but follows the surface in space.
    return factory.CreatePLine(on, {0, u0, 0, v0}, {0, u1, 0, v1});
  }
  VEXBody* EdgeOn(VEXCurve* curve) {
    VEXEdge* edge = nullptr;
    return CreateEdgeFromCurve(&factory, curve, edge);
  }
};

} // namespace

TEST_F(TopologyTests, OnALargePanelParametersLieFarApart) {
  VEXMathGridOfPoints corners(2, 2);
  for (int k = 0; k < 4; ++k)
    corners(k / 2, k % 2) = {2000.0 * (k / 2), 2000.0 * (k % 2), 0};
  VEXSurface* panel = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, corners, nullptr);
  // In parameters this is only 0.00095, so a tolerance that looks small in parameter space would
  // take the line for part of the border.
  const double inside = 1.9 / 2000; // 1.9 mm from the border
  VEXPLine* beside = Line(panel, inside, inside, 1 - inside, inside);
  EXPECT_EQ(IsAKindOfSurfaceBorder(beside), 0);
  EXPECT_EQ(IsACrossPCurve(Line(panel, inside, 0.5, 1 - inside, 0.5)), 0);
  EXPECT_EQ(IsAnEdgeToEdgeCurve(beside), 0);
  // One end is 1.9 mm off the level of the other, which is already too much for an isoparametric
  // line. The line on the true border that follows shows that exact cases still pass.
  EXPECT_EQ(IsAKindOfIsopar(Line(panel, 0, 0.5, 1, 0.5 + inside)), 0);
  EXPECT_EQ(IsAKindOfSurfaceBorder(Line(panel, 0, 0, 1, 0)), 1);
  VEXFace* face = nullptr;
  CreateFaceFromSurface(&factory, panel, face);
  VEXEdge *edge = static_cast<VEXEdge*>(face->GetBorders()[0].cell), *found = nullptr;
  VEXVertex* vertex = nullptr;
  VEXPointOnCurve* on = nullptr;
  const VEXMathVector along = edge->GetEndVertex()->GetMathPoint() - edge->GetStartVertex()->GetMathPoint();
  // The point is 1.9 mm from the start vertex of a side 2000 long, so it has to become a point on
  // the curve and not the vertex.
  const VEXMathPoint near = edge->GetStartVertex()->GetMathPoint() + along * inside;
  EXPECT_EQ(CreatePointOnClosestEdge(face, &edge, 1, near, found, vertex, on), 0);
  EXPECT_FALSE(vertex);
}

TEST_F(TopologyTests, CurvesOnASurfaceAreClassified) {
  VEXNurbsSurface* surface = Patch();
  // The patch has degree 3 in u and 2 in v, so the border at u = 0 runs with degree 2 and the line
  // along v = 0.5 with 3. Crossing means joining two opposite borders: the slanting line does, the
  // diagonal from corner to corner and the border itself do not. An empty reason expects the
  // preset value.
  const struct {
    const char* name;
    double u0, v0, u1, v1;
    int isopar, border, cross, edgeToEdge, degree;
    VEXKyBasicElementType reason;
  } cases[] = {{"border", 0, 0, 0, 1, 1, 1, 0, 1, 2, {}},
               {"half a border", 0, 0, 0, 0.5, 1, 1, 0, 1, 2, {}},
               {"across the middle", 0.5, 0, 0.5, 1, 1, 0, 1, 1, 2, VEXKyBorderInsideSurface},
               {"along the middle", 0, 0.5, 1, 0.5, 1, 0, 1, 1, 3, VEXKyBorderInsideSurface},
               {"diagonal", 0, 0, 1, 1, 0, 0, 0, 1, 3, VEXKyBorderNotIsoparametric},
               {"slanting across", 0.2, 0, 0.6, 1, 0, 0, 1, 1, 2, VEXKyBorderNotIsoparametric},
               {"inside", 0.2, 0.3, 0.6, 0.7, 0, 0, 0, 0, 2, VEXKyBorderNotIsoparametric}};
  for (const auto& c : cases) {
    VEXPLine* line = Line(surface, c.u0, c.v0, c.u1, c.v1);
    // Reset for each case, because a line on a border leaves the reason untouched.
    VEXKyBasicElementType reason{};
    EXPECT_EQ(IsAKindOfIsopar(line), c.isopar) << c.name;
    EXPECT_EQ(IsAKindOfSurfaceBorder(line, &reason), c.border) << c.name;
    EXPECT_EQ(reason, c.reason) << c.name;
    EXPECT_EQ(IsACrossPCurve(line), c.cross) << c.name;
    EXPECT_EQ(IsAnEdgeToEdgeCurve(line), c.edgeToEdge) << c.name;
    EXPECT_EQ(GetDegreeAlongPCurve(line), c.degree) << c.name;
    EXPECT_EQ(IsAKindOfIsopar(All<VEXEdge>(EdgeOn(line))[0]), c.isopar) << c.name;
  }
  // The right border runs from top to bottom and the left one upwards, so being opposite must not
  // depend on the direction of the curves.
  VEXPLine *left = Line(surface, 0, 0, 0, 1), *right = Line(surface, 1, 1, 1, 0), *low = Line(surface, 0, 0, 1, 0);
  EXPECT_EQ(AreOppositeCurves(left, right), 1);
  EXPECT_EQ(AreOppositeCurves(right, left), 1);
  EXPECT_EQ(AreOppositeCurves(left, left), 0);
  EXPECT_EQ(AreOppositeCurves(left, low), 0);
  EXPECT_EQ(AreOppositeCurves(low, Line(surface, 0, 1, 1, 1)), 1);
  EXPECT_EQ(IsACrossPCurve(nullptr) + IsAKindOfSurfaceBorder(nullptr) + AreOppositeCurves(nullptr, left), 0);

  // The two arcs meet at u = 0.5. In these cases a knot inside the surface counts 1 and a border
  // 2, so a place on both gives 3 and a place on neither 0.
  EXPECT_EQ(GetInfoPositionOnSegment(surface, surface->CreateParam(0.5, 0.5)), 1); // on an inner knot
  EXPECT_EQ(GetInfoPositionOnSegment(surface, surface->CreateParam(0.5, 1)), 3);
  EXPECT_EQ(GetInfoPositionOnSegment(surface, surface->CreateParam(0.3, 0)), 2);
  EXPECT_EQ(GetInfoPositionOnSegment(surface, surface->CreateParam(0.3, 0.4)), 0);
}

TEST_F(TopologyTests, BasicCellsCoverTheirGeometry) {
  VEXNurbsSurface* surface = Patch();
  VEXFace* whole = nullptr;
  VEXBody* skin = CreateFaceFromSurface(&factory, surface, whole);
  // Keeps u from 0.1 to 0.9, so two of its borders run inside the surface.
  VEXFace* trimmed =
      All<VEXFace>(BodyOf(BRepBuilderAPI_MakeFace(VEXKernelSurface(surface), 0.1, 0.9, 0, 1, 1e-7).Face()))[0];
  VEXFace* flat = All<VEXFace>(BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape()))[0];
  const auto reasonOf = [](VEXFace* face) {
    // The 99 marks a reason that nobody wrote. A basic face must leave it alone and any other must
    // replace it, so the answer has to agree with whether it is still there.
    auto reason = static_cast<VEXKyBasicElementType>(99);
    const bool basic = IsABasicFace(face, &reason);
    EXPECT_EQ(basic, reason == 99);
    return static_cast<int>(reason);
  };
  EXPECT_EQ(reasonOf(whole), 99);
  EXPECT_EQ(reasonOf(trimmed), VEXKyBorderInsideSurface);
  EXPECT_EQ(reasonOf(flat), VEXKyOnPlane);
  EXPECT_EQ(reasonOf(nullptr), VEXKyNoBasicElement);

  auto type = static_cast<VEXKyBasicElementType>(99);
  EXPECT_EQ(IsABasicBody(skin, 2, &type), 1);
  EXPECT_EQ(type, 99);
  // The body is basic as a skin but not when asked about as a body of edges.
  EXPECT_EQ(IsABasicBody(skin, 1, &type), 0);
  EXPECT_EQ(type, VEXKyNoBasicElement);
  EXPECT_EQ(IsABreakableBody(skin), 1);
  VEXBody* two = factory.CreateBody();
  VEXDomain* shell = two->CreateDomain(2);
  // This body takes over the very face of the skin, which is why the skin stops being isolated
  // until the second body is erased.
  shell->AddCell(whole);
  shell->AddCell(trimmed);
  two->AddDomain(shell);
  EXPECT_EQ(IsABasicBody(two, 2, &type), 0);
  EXPECT_EQ(type, VEXKySeveralCells);
  EXPECT_EQ(IsABreakableBody(two), 0);
  EXPECT_EQ(IsABodyIsolated(skin), 0); // it shares its face
  EraseBody(two);
  EXPECT_EQ(IsABodyIsolated(skin), 1);

  VEXCurve* line = factory.CreateLine(VEXMathPoint(), VEXMathI);
  // Even though the line has limits and its edge covers all of it, it does not count as basic,
  // unlike the arch.
  line->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(5)));
  const VEXMathPoint poles[] = {{0, 0, 0}, {5, 5, 0}, {9, 0, 0}};
  VEXNurbsCurve* arch = factory.CreateNurbsCurve(VEXKnotVector(2), 0, VEXMathSetOfPoints(3, poles), nullptr);
  EXPECT_EQ(IsABasicBody(EdgeOn(arch), 1), 1);
  EXPECT_EQ(IsABasicBody(EdgeOn(line), 1), 0);
  VEXEdge* part = All<VEXEdge>(BodyOf(BRepBuilderAPI_MakeEdge(VEXKernelCurve(arch), 0.2, 1)))[0];
  EXPECT_EQ(IsABasicEdge(part), 0);
  // The poles are evenly spaced in x, so x is 1e5 times the parameter. Starting at 0.0005 looks
  // like almost nothing, yet it cuts off 50 mm.
  const VEXMathPoint far[] = {{0, 0, 0}, {5e4, 10, 0}, {1e5, 0, 0}};
  VEXNurbsCurve* track = factory.CreateNurbsCurve(VEXKnotVector(2), 0, VEXMathSetOfPoints(3, far), nullptr);
  EXPECT_EQ(IsABasicEdge(All<VEXEdge>(BodyOf(BRepBuilderAPI_MakeEdge(VEXKernelCurve(track), 0.0005, 1)))[0]),
            0); // 50 mm less
  EXPECT_EQ(IsABasicCell(All<VEXVertex>(skin)[0]), 1);
}

TEST_F(TopologyTests, AWireBetweenTwoSheetsIsNotIsolated) {
  VEXFace *first = nullptr, *second = nullptr;
  VEXMathGridOfPoints upright(2, 2);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      upright(i, j) = {15, 30.0 * i - 5, 20.0 * j - 10};
  VEXBody *sheet = CreateFaceFromSurface(&factory, Patch(), first),
          *wall = CreateFaceFromSurface(
              &factory, factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, upright, nullptr), second);
  // Declared before the operator that gets its address, so it is destroyed after it.
  VEXTopData data;
  const std::unique_ptr<VEXHybIntersect> meeting(VEXCreateTopIntersect(&factory, &data, sheet, wall));
  meeting->Run();
  VEXBody* wire = meeting->GetResult();
  ASSERT_TRUE(wire);
  // Only the erasing of the two sheets lies between this check and the last one, so it is they
  // that keep the wire from being isolated.
  EXPECT_EQ(IsABodyIsolated(wire), 0);
  EraseBody(sheet);
  EraseBody(wall);
  EXPECT_EQ(IsABodyIsolated(wire), 1);
}

TEST_F(TopologyTests, AnEdgeBetweenWholeFacesIsRecognised) {
  // Two patches that meet along a border, and the same with a piece cut off.
  for (const bool cut : {false, true}) {
    const Handle(Geom_Surface) left = VEXKernelSurface(Patch(0)), right = VEXKernelSurface(Patch(40));
    BRepBuilderAPI_Sewing sewing(0.01);
    sewing.Add(BRepBuilderAPI_MakeFace(left, 1e-7));
    // The cut removes the end of the right patch from u = 0.8 on, away from the common border at u
    // = 0. The edge between the faces stays the same and only the face behind it is no longer
    // whole.
    sewing.Add(BRepBuilderAPI_MakeFace(right, 0, cut ? 0.8 : 1, 0, 1, 1e-7));
    sewing.Perform();
    VEXBody* body = BodyOf(sewing.SewedShape());
    int count = 0;
    const std::unique_ptr<VEXEdge*[]> internal(GetInternalEdges(body, count));
    // Sewing merges the two coincident borders into one edge; without that the body would have no
    // edge between two faces.
    ASSERT_EQ(count, 1);
    EXPECT_EQ(IsACrossFullShellEdge(body, internal[0]), !cut);
    // The outer edges have a face on one side only, so they are refused whether or not the patch
    // was cut.
    for (VEXEdge* edge : All<VEXEdge>(body))
      EXPECT_EQ(IsACrossFullShellEdge(body, edge), edge == internal[0] && !cut);
  }
}

TEST_F(TopologyTests, GeometryIsClassified) {
  VEXNurbsSurface* surface = Patch();
  VEXFace* face = nullptr;
  VEXBody* skin = CreateFaceFromSurface(&factory, surface, face);
  const VEXMathPoint poles[] = {{0, 0, 0}, {5, 5, 1}, {9, 0, 0}, {12, 3, 7}};
  const double weights[] = {1, 2, 2, 1};
  VEXNurbsCurve* bent = factory.CreateNurbsCurve(VEXKnotVector(3), 0, VEXMathSetOfPoints(4, poles), nullptr);
  VEXNurbsCurve* rational = factory.CreateNurbsCurve(VEXKnotVector(3), 1, VEXMathSetOfPoints(4, poles), weights);
  // Two points in parameter space, (0, 0.5) and (1, 0.5), make a line through the middle of the
  // patch.
  const double uv[] = {0, 0.5, 1, 0.5};
  VEXPNurbs* onSurface = factory.CreatePNurbs(VEXKnotVector(1), 0, uv, nullptr, surface);
  EXPECT_EQ(IsANupbsBody(skin, 1), 1);
  EXPECT_EQ(IsANupbsBody(EdgeOn(bent), 1), 1);
  EXPECT_EQ(IsANupbsBody(EdgeOn(rational), 0), 0);
  EXPECT_EQ(IsANupbsBody(EdgeOn(onSurface), 0), 1);
  // The same curve on a surface is accepted with 0 and refused with 1 as the second argument,
  // whereas the curve in space above passes with 1.
  EXPECT_EQ(IsANupbsBody(EdgeOn(onSurface), 1), 0);
  EXPECT_EQ(IsANupbsBody(CreateVertexFromPoint(factory.CreatePoint({})), 0), 0);

  EXPECT_EQ(IsAnExtrapolatedSurface(surface), 0);
  surface->SetExtrapolated(3, VEXSurLimits(surface->CreateParam(0, 0), surface->CreateParam(1, 0.9)));
  EXPECT_EQ(IsAnExtrapolatedSurface(surface), 1);

  EXPECT_EQ(AreConfusedSurfaces(surface, factory.CreateNurbsSurface(surface)), 1);
  // The copy has the same geometry, while a shift of 0.001 in x is already enough to make the
  // surfaces different.
  EXPECT_EQ(AreConfusedSurfaces(surface, Patch(0.001)), 0);
  EXPECT_EQ(AreConfusedSurfaces(surface, nullptr), 0);

  VEXCurveAffineSupport::AffineSpace space{};
  // Neither 0 nor 1, so a call that leaves it unset would be noticed.
  unsigned char planar = 9;
  VEXMathPlane plane;
  IsAPlaneCurve(bent, 0.001, space, planar, plane);
  EXPECT_EQ(planar, 0);
  IsAPlaneCurve(factory.CreateCircle(VEXMathPlane({0, 0, 5}, VEXMathJ), 3), 0.001, space, planar, plane);
  EXPECT_EQ(planar, 1);
  EXPECT_NEAR(std::abs(plane.GetNormal() * VEXMathJ), 1, 1e-9);
  // A straight line lies in countless planes, so the test only asks for a normal at right angles
  // to it. The second direction follows no axis, so a normal picked from the axes would fail
  // there.
  for (const VEXMathDirection& along : {VEXMathI, VEXMathDirection(1, 2, 3)}) {
    const VEXMathPoint ends[] = {{1, 1, 1}, VEXMathPoint(1, 1, 1) + along * 9};
    IsAPlaneCurve(factory.CreateNurbsCurve(VEXKnotVector(1), 0, VEXMathSetOfPoints(2, ends), nullptr), 0.001, space,
                  planar, plane);
    EXPECT_EQ(space, VEXCurveAffineSupport::Line);
    EXPECT_EQ(planar, 1);
    EXPECT_NEAR(plane.GetNormal() * along, 0, 1e-9);
  }
}
