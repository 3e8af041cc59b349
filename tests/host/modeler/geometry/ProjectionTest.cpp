/*
 * Checks projection of points and curves onto curves and surfaces, either perpendicular or along a
 * direction. Curve results are compared both ways: what is returned must lie where the modelling
 * kernel or plain vector arithmetic puts it, and what those find must be covered by a returned
 * curve. The fixture builds the shapes, projects over the full limits of both operands and turns
 * curves into points for measuring. Further tests cover bending near borders and the return of a
 * line that already lies on the surface.
 */
#include <gtest/gtest.h>

#include <GeomAPI_IntCS.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXProjection.h"

namespace {

class Projection : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  // Degree 3 with 6 and 5 arcs gives 9 by 8 control points, spanning x from 0 to 80 and y from 0
  // to 70.
  VEXNurbsSurface* Waves(double height = 6) {
    const VEXKnotVector u(3, 0, 6), v(3, 0, 5);
    VEXMathGridOfPoints grid(u.GetNumberOfVertices(), v.GetNumberOfVertices());
    for (int i = 0; i < grid.GetNbRows(); ++i)
      for (int j = 0; j < grid.GetNbColumns(); ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, height * std::sin(i * 1.1) * std::cos(j * 0.9)};
    return factory.CreateNurbsSurface(u, v, 0, grid, nullptr);
  }
  // The result is a raw pointer, so the factory has to hold the wrapper; the handle returned by
  // wrapping is a temporary.
  VEXSurface* Wrapped(const Handle(Geom_Surface) & surface) {
    return factory.Hold<VEXSurface>(VEXWrap(&factory, surface));
  }
  VEXNurbsCurve* Curve(const std::vector<VEXMathPoint>& poles, int degree = 3) {
    const int n = static_cast<int>(poles.size());
    return factory.CreateNurbsCurve({degree, 0, n - degree}, 0, {n, poles.data()}, nullptr);
  }
  // A null direction asks for perpendicular feet, any other for a projection along it. The caller
  // owns the operator.
  std::unique_ptr<VEXProjection> Project(VEXCurve* curve, VEXSurface* onto, const VEXMathDirection* along = nullptr) {
    VEXCrvLimits limits;
    VEXSurLimits whole;
    curve->GetLimits(limits);
    onto->GetLimits(whole);
    return std::unique_ptr<VEXProjection>(VEXCreateProjection(&factory, nullptr, curve, limits, onto, whole, along, 0));
  }
  static std::vector<VEXMathPoint> Samples(const VEXCurve* curve, int n = 101) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    std::vector<VEXCrvEvalResult> results(static_cast<std::size_t>(n));
    curve->Eval(limits, n, EvalPoint, results.data());
    std::vector<VEXMathPoint> points;
    for (const VEXCrvEvalResult& result : results)
      points.push_back(result.point);
    return points;
  }
  /// How far a point lies from the nearest of the projected curves.
  static double DistanceTo(const std::vector<std::vector<VEXMathPoint>>& curves, const VEXMathPoint& point) {
    double least = 1e9;
    for (const auto& curve : curves)
      for (std::size_t i = 0; i + 1 < curve.size(); ++i) {
        const VEXMathVector along = curve[i + 1] - curve[i];
        // Position of the foot on the segment, clamped to its ends. The lower bound of 1e-30 keeps
        // two equal neighbouring samples from causing a division by zero; such a segment then
        // counts as a point.
        const double at = std::clamp((point - curve[i]) * along / std::max(along.SquareNorm(), 1e-30), 0.0, 1.0);
        least = std::min(least, point.DistanceTo(curve[i] + along * at));
      }
    return least;
  }
};

gp_Pnt ToKernel(const VEXMathPoint& p) { return {p.x, p.y, p.z}; }

Handle(Geom_Surface) Endless(const Handle(Geom_Surface) & surface) { // the kernel finds nothing on a border itself
  const auto trimmed = Handle(Geom_RectangularTrimmedSurface)::DownCast(surface);
  return trimmed ? trimmed->BasisSurface() : surface;
}

} // namespace

TEST_F(Projection, PointsHaveFeetOrNone) {
  VEXMathGridOfPoints grid(2, 2);
  grid(1, 0) = {10, 0, 0}, grid(0, 1) = {0, 10, 0}, grid(1, 1) = {10, 10, 0};
  VEXSurface* square = factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  const VEXMathDirection slanting(1, 0, 1);
  // A foot outside the square means no solution, not the nearest border point. Along (1, 0, 1) the
  // projection also runs backwards: (12, 5, 3) goes back by 3 to (9, 5, 0), which is inside, while
  // (14, 5, 3) lands at x = 11, outside.
  const struct {
    VEXMathPoint point;
    const VEXMathDirection* along;
    int solutions;
    VEXMathPoint foot;
  } cases[] = {{{12, 5, 3}, nullptr, 0, {}},
               {{12, 12, 0}, nullptr, 0, {}},
               {{10.0005, 5, 0}, nullptr, 1, {10, 5, 0}}, // it touches the border
               {{4, 5, 3}, nullptr, 1, {4, 5, 0}},
               {{12, 5, 3}, &slanting, 1, {9, 5, 0}},
               {{14, 5, 3}, &slanting, 0, {}}};
  for (const auto& c : cases) {
    const std::unique_ptr<VEXProjection> made(VEXCreateProjection(&factory, nullptr, c.point, square, c.along));
    ASSERT_EQ(made->GetNumberOfSolutions(), c.solutions) << c.point.x;
    if (c.solutions == 0)
      continue;
    VEXSurParam param;
    made->GetParam(1, param);
    EXPECT_LE(square->EvalPoint(param).DistanceTo(c.foot), 1e-6);
    EXPECT_NEAR(made->GetDistance(1), c.point.DistanceTo(c.foot), 1e-6);
  }
  VEXNurbsCurve* bar = Curve({{0, 0, 0}, {10, 0, 0}}, 1);
  const std::unique_ptr<VEXProjection> onto(VEXCreateProjection(&factory, nullptr, VEXMathPoint(-3, 1, 0), bar));
  EXPECT_EQ(onto->GetNumberOfSolutions(), 0);
  EXPECT_THROW(onto->GetDistance(1), VEXError);
  // The same operator answers for the new point; 4 along a bar of length 10 is the parameter 0.4.
  onto->SetPoint(VEXMathPoint(4, 3, 0));
  ASSERT_EQ(onto->GetNumberOfSolutions(), 1);
  VEXCrvParam param;
  onto->GetParam(1, param);
  EXPECT_NEAR(param.GetParam(), 0.4, 1e-9);
  const VEXMathDirection up(0, 1, 0);
  EXPECT_EQ(std::unique_ptr<VEXProjection>(VEXCreateProjection(&factory, nullptr, VEXMathPoint(4, 3, 0), bar, &up))
                ->GetNumberOfSolutions(),
            1);
  EXPECT_EQ(std::unique_ptr<VEXProjection>(VEXCreateProjection(&factory, nullptr, VEXMathPoint(4, 3, 1), bar, &up))
                ->GetNumberOfSolutions(),
            0); // the line passes by
  VEXSurface* ball = Wrapped(new Geom_SphericalSurface(gp_Ax3(), 5));
  const std::unique_ptr<VEXProjection> through(
      VEXCreateProjection(&factory, nullptr, VEXMathPoint(1, 9, 0), ball, &up));
  EXPECT_EQ(through->GetNumberOfSolutions(), 1);
  // The line x = 1 passes through the ball of radius 5 at y = plus and minus sqrt(24). The default
  // mode reports one of the two places, mode 1 reports both.
  through->SetMode(1);
  EXPECT_EQ(through->GetNumberOfSolutions(), 2);
}

TEST_F(Projection, FeetOfCurvesAgreeWithTheKernel) {
  VEXNurbsCurve* above = Curve({{-5, 10, 12}, {20, 45, 9}, {50, 5, 14}, {60, 40, 10}, {95, 45, 12}});
  const struct {
    const char* name;
    VEXSurface* surface;
  } cases[] = {{"waves", Waves(3)},
               {"torus", Wrapped(new Geom_ToroidalSurface(gp_Ax3(gp_Pnt(45, 25, 0), gp::DZ()), 30, 8))},
               {"cylinder", Wrapped(new Geom_RectangularTrimmedSurface(
                                new Geom_CylindricalSurface(gp_Ax3(gp_Pnt(0, 25, 0), gp::DX()), 9), 0, 70, false))}};
  for (const auto& c : cases) {
    const int before = factory.GetNumberOfObjects();
    const auto made = Project(above, c.surface);
    ASSERT_GT(made->GetNumberOfSolutions(), 0) << c.name;
    std::vector<std::pair<double, double>> stretches;
    for (int i = 1; i <= made->GetNumberOfSolutions(); ++i) {
      VEXPCurve* on = made->GetCurve(i);
      VEXCrvLimits limits;
      on->GetLimits(limits);
      stretches.emplace_back(limits.GetLow().GetParam(), limits.GetHigh().GetParam());
      for (int k = 0; k <= 200; ++k) { // the parameters are those of the projected curve
        VEXCrvParam at;
        at.SetParam(k / 200.0, limits);
        const VEXMathPoint from = above->EvalPoint(above->CreateParam(at.GetParam())), foot = on->EvalPoint(at);
        // The foot has to match one of the kernel's feet, not just the nearest, because a returned
        // curve may follow another one. Trimming is taken off so that feet on the border are found
        // as well.
        const GeomAPI_ProjectPointOnSurf kernel(ToKernel(from), Endless(VEXKernelSurface(c.surface)));
        double nearest = 1e9;
        for (int n = 1; n <= kernel.NbPoints(); ++n)
          nearest = std::min(nearest, kernel.Point(n).Distance(ToKernel(foot)));
        ASSERT_LE(nearest, 2e-4) << c.name << " " << at.GetParam();
      }
      // Removing the result allows the object count after the loop to be compared with the one
      // taken before projecting.
      factory.Remove(on);
    }
    // Where the nearest point lies inside the surface, there is a curve.
    VEXSurLimits whole;
    c.surface->GetLimits(whole);
    int inside = 0;
    for (int k = 0; k <= 100; ++k) {
      const double t = k / 100.0;
      const VEXMathPoint from = above->EvalPoint(above->CreateParam(t));
      double toBorder = 1e9;
      for (int i = 0; i <= 400; ++i)
        for (const auto& [u, v] : {std::pair(0.0, i / 400.0), {1.0, i / 400.0}, {i / 400.0, 0.0}, {i / 400.0, 1.0}}) {
          VEXSurParam border;
          border.SetParam(u, v, whole);
          toBorder = std::min(toBorder, from.DistanceTo(c.surface->EvalPoint(border)));
        }
      const GeomAPI_ProjectPointOnSurf kernel(ToKernel(from), VEXKernelSurface(c.surface));
      // A point only counts when its nearest place is clearly closer than the sampled border;
      // otherwise the nearest place may be on the border itself, where no perpendicular foot is
      // promised. The later check on inside makes sure that enough points remain.
      if (kernel.NbPoints() == 0 || kernel.LowerDistance() > toBorder - 1e-3)
        continue;
      ++inside;
      EXPECT_TRUE(std::any_of(stretches.begin(), stretches.end(),
                              [t](const auto& part) { return t >= part.first - 1e-6 && t <= part.second + 1e-6; }))
          << c.name << " " << t;
    }
    EXPECT_GT(inside, 50) << c.name;
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(Projection, CurvesFallAlongADirection) {
  VEXNurbsCurve* above = Curve({{-5, 10, 30}, {20, 45, 29}, {50, 5, 34}, {60, 40, 30}, {95, 45, 32}});
  const VEXMathDirection straight(0, 0, -1), slanting(0.3, 0.1, -1);
  const struct {
    const char* name;
    VEXSurface* surface;
    const VEXMathDirection* along;
  } cases[] = {{"waves", Waves(), &straight},
               {"waves, slanting", Waves(), &slanting},
               {"plane", factory.CreatePlane(VEXMathPlane({0, 0, 3}, VEXMathDirection(0.1, 0, 1))), &slanting},
               {"ball", Wrapped(new Geom_SphericalSurface(gp_Ax3(gp_Pnt(45, 25, 0), gp::DZ()), 20)), &straight}};
  for (const auto& c : cases) {
    const auto made = Project(above, c.surface, c.along);
    ASSERT_GT(made->GetNumberOfSolutions(), 0) << c.name;
    std::vector<std::vector<VEXMathPoint>> curves;
    for (int i = 1; i <= made->GetNumberOfSolutions(); ++i)
      curves.push_back(Samples(made->GetCurve(i), 2000));
    int hits = 0;
    for (const VEXMathPoint& from : Samples(above, 60)) {
      // The kernel's line is endless both ways, so it meets the ball at the top and at the bottom,
      // and the projection must have curves for both. Each hit has to lie within 1e-3 of the
      // sampled polylines.
      GeomAPI_IntCS kernel(new Geom_Line(ToKernel(from), gp_Dir(c.along->x, c.along->y, c.along->z)),
                           VEXKernelSurface(c.surface));
      for (int n = 1; n <= kernel.NbPoints(); ++n, ++hits)
        EXPECT_LE(DistanceTo(curves, VEXFromKernel(kernel.Point(n))), 1e-3) << c.name;
    }
    EXPECT_GT(hits, 20) << c.name;
    for (const auto& curve : curves) // and nothing else is there
      for (const VEXMathPoint& point : {curve.front(), curve[700], curve.back()}) {
        double least = 1e9;
        for (const VEXMathPoint& from : Samples(above, 5001))
          least = std::min(least, ((point - from) ^ *c.along).Norm());
        EXPECT_LE(least, 0.02) << c.name;
      }
  }
}

TEST_F(Projection, CurvesDontBendSharplyWhereTheyLeaveASheet) {
  VEXMathGridOfPoints grid(5, 4);
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 4; ++j)
      grid(i, j) = {15.0 * i, 50.0 * j / 3, 0};
  VEXSurface* sheet = factory.CreateNurbsSurface({3, 0, 2}, {3, 0, 1}, 0, grid, nullptr);
  // The sheet is flat and ends at x = 60, while the curve starts at x = -5 and goes on to 130, so
  // the projection is cut at the borders.
  const auto projection = Project(Curve({{-5, 20, 20}, {20, 35, 22}, {30, 15, 20}, {130, 30, 20}}), sheet);
  ASSERT_EQ(projection->GetNumberOfSolutions(), 1);
  const VEXPCurve* curve = projection->GetCurve(1);
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  for (const double ratio : {0.0, 1e-9, 1e-6, 1e-3, 0.05, 0.95, 1 - 1e-6, 1.0}) {
    VEXCrvParam at;
    at.SetParam(ratio, limits);
    VEXCrvEvalResult there;
    curve->Eval(at, EvalUpToSecondDerivative, there);
    // Curvature of a curve at any speed: the cross product of both derivatives over the cube of
    // the first one's length. At most 0.1 means a radius of at least 10, also right beside the
    // ends, where the ratios crowd.
    EXPECT_LE((there.first ^ there.second).Norm() / std::pow(there.first.Norm(), 3), 0.1) << ratio;
  }
}

TEST_F(Projection, WhatLiesOnTheSurfaceComesBack) {
  VEXNurbsSurface* surface = Waves();
  VEXPLine* line = factory.CreatePLine(surface, {0, 0.5, 0, 0}, {0, 0.5, 0, 1}); // from border to border
  const auto made = Project(line, surface);
  ASSERT_EQ(made->GetNumberOfSolutions(), 1);
  EXPECT_LE(made->GetDistance(1), 1e-6);
  VEXSurLimits box;
  made->GetCurve(1)->GetBox(box);
  double u0, v0, u1, v1;
  box.GetExtremities(u0, v0, u1, v1);
  // In the surface's parameters the result is again the line U = 0.5. V must reach 0 and 1, so
  // nothing may be lost at the two borders.
  EXPECT_NEAR(u0, 0.5, 1e-5);
  EXPECT_NEAR(u1, 0.5, 1e-5);
  EXPECT_NEAR(v0, 0, 1e-6);
  EXPECT_NEAR(v1, 1, 1e-6);
}
