/*
 * Checks the free functions that turn curves and surfaces into splines and read control points,
 * figures and curvatures from them. The fixture supplies spline surfaces with predictable poles
 * and circular arcs in space; results are compared with distances, counts and curvatures that can
 * be worked out by hand. Conversions that cannot keep what was asked must give null rather than an
 * approximation. The grids and parameter arrays that the reading functions return belong to the
 * caller, so the tests hold them in unique pointers.
 */
#include "Model.h"

#include <Geom_BezierSurface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_SurfaceOfRevolution.hxx>

#include "VEXKyTopologyServices.h"
#include "VEXMathConstant.h"
#include "VEXMathGridOfPoints.h"

namespace {

class NurbsConversion : public Model {
protected:
  // Poles stand 10 apart in x and y, and z = i % 2 + j % 3, so that a pole read back tells its own
  // indices: pole (2, 5) is (20, 50, 2). There are degree + arcs poles in each direction.
  VEXNurbsSurface* Surface(int degreeU, int arcsU, int degreeV, int arcsV, bool rational = false) {
    const VEXKnotVector u(degreeU, 0, arcsU), v(degreeV, 0, arcsV);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, i % 2 + j % 3 * 1.0};
    std::vector<double> weights(static_cast<std::size_t>(grid.GetNbRows() * grid.GetNbColumns()), 1.0);
    // One weight has to differ from the rest, since equal weights would describe a surface that is
    // not really rational.
    weights[1] = 3;
    return factory.CreateNurbsSurface(u, v, rational, grid, rational ? weights.data() : nullptr);
  }
  VEXEdge* Arc(double radius, double from, double to) {
    const gp_Circ circle(gp_Ax2(gp_Pnt(1, 2, 3), gp_Dir(0, 1, 1)), radius);
    return All<VEXEdge>(BodyOf(BRepBuilderAPI_MakeEdge(circle, from, to)))[0];
  }
};

} // namespace

TEST_F(NurbsConversion, AnArcBecomesOneSplineFromEndToEnd) {
  constexpr double radius = 20;
  VEXEdge* edge = Arc(radius, 0.5, 2.5);
  const VEXMathPoint centre(1, 2, 3);
  for (const bool oneArc : {false, true}) {
    // The fourth argument decides whether the result may leave the surface: with 1 a curve in
    // space is accepted, with 0 it has to lie on one.
    auto* curve = dynamic_cast<VEXNurbsCurve*>(ConvertCurveIntoNurbsCurve(edge, &factory, 1e-9, 1, oneArc, 20));
    ASSERT_TRUE(curve);
    if (oneArc) {
      EXPECT_EQ(curve->GetNumberOfArcs(), 1);
      EXPECT_FALSE(curve->IsRational());
      EXPECT_LE(curve->GetKnotVector()->GetDegree(), 14);
    }
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    EXPECT_LE(curve->EvalPoint(limits.GetLow()).DistanceTo(edge->GetStartVertex()->GetMathPoint()), 1e-6);
    EXPECT_LE(curve->EvalPoint(limits.GetHigh()).DistanceTo(edge->GetEndVertex()->GetMathPoint()), 1e-6);
    for (int i = 0; i <= 50; ++i) {
      VEXCrvParam at;
      at.SetParam(i / 50.0, limits);
      // Points are checked by their distance from the centre, since the spline need not run at the
      // same pace as the circle.
      EXPECT_NEAR(curve->EvalPoint(at).DistanceTo(centre), radius, factory.GetResolution());
    }
  }
  // A straight arc cannot follow it: no result instead of a bad one.
  EXPECT_FALSE(ConvertCurveIntoNurbsCurve(edge, &factory, 0.001, 1, 1, 1));
  // A curve in space does not stay on a surface.
  EXPECT_FALSE(ConvertCurveIntoNurbsCurve(edge, &factory, 0.001, 0, 0, 14));
  // A vertex is no curve, so there is nothing to convert.
  EXPECT_FALSE(ConvertCurveIntoNurbsCurve(edge->GetStartVertex(), &factory, 0.001, 1, 0, 14));
}

TEST_F(NurbsConversion, AnEdgeBeyondItsCurveIsNotReplacedByTheWholeCurve) {
  VEXEdge* edge = Arc(20, 0.5, 2.5);
  // The arc was made for 0.5 to 2.5, so the edge now asks for more than its curve was built to
  // cover.
  edge->SetRange(0.5, 3);
  EXPECT_FALSE(ConvertCurveIntoNurbsCurve(edge, &factory, 0.001, 1, 0, 14));
}

TEST_F(NurbsConversion, ABorderStaysOnItsSurfaceOnlyWhenItHasOne) {
  VEXFace* face = nullptr;
  VEXNurbsSurface* surface = Surface(3, 1, 2, 1);
  VEXBody* alone = CreateFaceFromSurface(&factory, surface, face);
  VEXEdge* border = All<VEXEdge>(alone)[0];
  const auto* on = dynamic_cast<VEXPNurbs*>(ConvertCurveIntoNurbsCurve(border, &factory, 0.001, 0, 0, 14));
  ASSERT_TRUE(on);
  // The result has to lie on the very same surface object, not on an equal copy.
  EXPECT_EQ(on->GetSurface(), surface);
  // Between two faces it merges two curves.
  VEXBody* box = BodyOf(BRepPrimAPI_MakeBox(1, 2, 3).Shape());
  EXPECT_FALSE(ConvertCurveIntoNurbsCurve(All<VEXEdge>(box)[0], &factory, 0.001, 0, 0, 14));
  EXPECT_TRUE(ConvertCurveIntoNurbsCurve(All<VEXEdge>(box)[0], &factory, 0.001, 1, 0, 14));
}

TEST_F(NurbsConversion, ASphereIsCastWithinTheTolerance) {
  VEXSurface* sphere = All<VEXFace>(BodyOf(BRepPrimAPI_MakeSphere(7).Shape()))[0]->GetSurface();
  VEXSurface* made = nullptr;
  ASSERT_EQ(CastSurfIntoNurbsSurf(*sphere, &factory, &made), 1);
  VEXSurLimits limits;
  made->GetLimits(limits);
  for (int i = 0; i <= 20; ++i)
    for (int j = 0; j <= 20; ++j) {
      VEXSurParam at;
      at.SetParam(i / 20.0, j / 20.0, limits);
      EXPECT_NEAR(made->EvalPoint(at).DistanceTo({}), 7, 0.001);
    }
  // The pointer still holds the sphere's result here, so the next check proves that a failed call
  // sets it to null.
  EXPECT_EQ(CastSurfIntoNurbsSurf(*sphere, nullptr, &made), 0);
  EXPECT_FALSE(made);
}

TEST_F(NurbsConversion, ControlPointsAndFiguresAreRead) {
  VEXNurbsSurface* surface = Surface(3, 4, 5, 1, true);
  VEXSurParam* params = nullptr;
  int nbU = 0, nbV = 0, arcsU, arcsV, orderU, orderV;
  unsigned char isSurface = 0, rational = 0;
  const std::unique_ptr<VEXMathGridOfPoints> grid(GetControlPoints(surface, params)),
      again(ReadControlPoints(surface, nbU, nbV, isSurface));
  ASSERT_TRUE(grid && again);
  EXPECT_EQ(std::pair(nbU, nbV), std::pair(7, 6));
  EXPECT_TRUE(isSurface);
  EXPECT_EQ((*grid)(2, 5), VEXMathPoint(20, 50, 2));
  EXPECT_EQ((*again)(6, 1), VEXMathPoint(60, 10, 1));
  EXPECT_EQ(GetGeomParameters(surface, 0, arcsU, arcsV, orderU, orderV, rational), 1);
  // Orders are degree + 1: degrees 3 and 5 give 4 and 6.
  EXPECT_EQ((std::array{arcsU, arcsV, orderU, orderV, int(rational)}), (std::array{4, 1, 4, 6, 1}));

  VEXPNurbs* line = CreatePNurbsCurve(&factory, surface->CreateParam(0, 0.2), surface->CreateParam(1, 0.8), surface, 3);
  const std::unique_ptr<VEXMathGridOfPoints> onSurface(GetControlPoints(line, params));
  // For a curve on a surface the parameters come back as a second array, which is released with
  // delete[].
  const std::unique_ptr<VEXSurParam[]> own(params);
  ASSERT_TRUE(onSurface && own);
  EXPECT_EQ(onSurface->GetNbRows(), 4);
  EXPECT_NEAR(own[3].GetV(), 0.8, 1e-12);
  // Row 3 is the last of the 4 poles of a degree 3 curve. Its grid entry is the surface point at
  // the parameters of that pole.
  EXPECT_LE((*onSurface)(3, 0).DistanceTo(surface->EvalPoint(own[3])), 1e-12);
  EXPECT_FALSE(ReadControlPoints(line, nbU, nbV, isSurface));

  VEXEdge* edge = nullptr;
  VEXBody* wire = CreateEdgeFromCurve(&factory, line, edge);
  int first = 0, last = 0, stranger = 0;
  GetCorrespondingControlPoint(edge->GetStartVertex(), edge, wire, 1e-6, first);
  GetCorrespondingControlPoint(edge->GetEndVertex(), edge, wire, 1e-6, last);
  GetCorrespondingControlPoint(Arc(1, 0, 1)->GetStartVertex(), edge, wire, 1e-6, stranger);
  // Poles are numbered from 1, so the ends of the curve are 1 and 4. A vertex that matches no pole
  // gives -1.
  EXPECT_EQ((std::array{first, last, stranger}), (std::array{1, 4, -1}));
}

TEST_F(NurbsConversion, CurvaturesAreThoseAlongTheEdge) {
  VEXBody* wire = BodyOf(BRepBuilderAPI_MakeEdge(gp_Circ(gp_Ax2(), 4), 0, 3));
  double minimum = 0, maximum = 0;
  EXPECT_EQ(GetCurvatures(wire, minimum, maximum), 1);
  // The curvature of a circle is 1 / radius, here 1 / 4. Its sign is left open, hence the absolute
  // values.
  EXPECT_NEAR(std::abs(minimum), 0.25, 1e-6);
  EXPECT_NEAR(std::abs(maximum), 0.25, 1e-6);
  // An ellipse reaches 1 at its tips; this part of it lies along the flat side.
  const gp_Elips ellipse(gp_Ax2(), 4, 2);
  EXPECT_EQ(GetCurvatures(BodyOf(BRepBuilderAPI_MakeEdge(ellipse, VEXPI / 2, VEXPI / 2 + 0.2)), minimum, maximum), 1);
  // With half axes 4 and 2 the flat side has curvature 2 / 4² = 0.125. At 0.2 beyond it the value
  // has grown to about 0.131, still below the 0.15 allowed.
  EXPECT_NEAR(std::min(std::abs(minimum), std::abs(maximum)), 0.125, 1e-6);
  EXPECT_LE(std::max(std::abs(minimum), std::abs(maximum)), 0.15);
  // The body of a box is not a wire and is answered with 0.
  EXPECT_EQ(GetCurvatures(BodyOf(BRepPrimAPI_MakeBox(1, 1, 1).Shape()), minimum, maximum), 0);
}

TEST_F(NurbsConversion, ANarrowBendCountsAsWell) {
  const VEXMathPoint poles[] = {{-10, 50, 0}, {0, -50, 0}, {10, 50, 0}}; // y = x² / 2
  VEXEdge* edge = nullptr;
  VEXBody* wire =
      CreateEdgeFromCurve(&factory, factory.CreateNurbsCurve(VEXKnotVector(2), 0, {3, poles}, nullptr), edge);
  double minimum = 0, maximum = 0;
  EXPECT_EQ(GetCurvatures(wire, minimum, maximum), 1);
  // The curvature is 1 / (1 + x²)^1.5: it is 1 at x = 0 but only about 0.001 at the ends, x = ±10.
  // Looking at a few points along the curve could miss the peak.
  EXPECT_NEAR(std::max(std::abs(minimum), std::abs(maximum)), 1, 1e-3);
}
