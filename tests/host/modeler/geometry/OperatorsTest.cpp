/*
 * Checks operators that take finished curves and surfaces and answer questions about them: nearest
 * distances, intersections, lengths, common stretches, curvature and surfaces of revolution. A
 * typical test draws simple shapes through the fixture's helpers, creates an operator on them, and
 * compares its answer with arithmetic or with a fine sampling of the same shapes. Operators belong
 * to the test, while the geometry they produce belongs to the factory. Some operators are reused:
 * a new point, new limits or a new tolerance is set and the result is read again.
 */
#include <GeomConvert.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <gtest/gtest.h>

#include "VEXCurveAffineSupport.h"
#include "VEXDistanceMin.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXIntersection.h"
#include "VEXKernel.h"
#include "VEXLocalAnalysis.h"
#include "VEXMassProperties1D.h"
#include "VEXSplineExtension.h"
#include "VEXSplines.h"
#include "VEXTryConfusionCrvCrv.h"

namespace {

class Operators : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  // With n control points there are n - degree arcs, so 5 points of degree 3 give 2. There must be
  // more points than the degree.
  VEXNurbsCurve* Curve(const std::vector<VEXMathPoint>& poles, int degree = 3) {
    const int n = static_cast<int>(poles.size());
    return factory.CreateNurbsCurve({degree, 0, n - degree}, 0, {n, poles.data()}, nullptr);
  }
  VEXNurbsSurface* Patch(double z = 0) {
    VEXMathGridOfPoints grid(2, 2);
    for (int i = 0; i < 2; ++i)
      for (int j = 0; j < 2; ++j)
        grid(i, j) = {10.0 * i, 10.0 * j, z};
    return factory.CreateNurbsSurface(VEXKnotVector(1), VEXKnotVector(1), 0, grid, nullptr);
  }
  // The creating functions return raw pointers; the unique_ptr deletes the operator. A temporary
  // one lives until the end of its full expression, long enough for a chained call.
  template <class T> static std::unique_ptr<T> Own(T* made) { return std::unique_ptr<T>(made); }
};

} // namespace

TEST_F(Operators, DistancesAnswerBeyondEndsAndBorders) {
  VEXLine* line = factory.CreateLine(VEXMathPoint(0, 0, 0), VEXMathPoint(10, 0, 0));
  auto toLine = Own(VEXCreateDistanceMin(&factory, VEXMathPoint(-3, 1, 0), line));
  EXPECT_NEAR(toLine->GetParam().GetParam(), -3, 1e-9);
  EXPECT_NEAR(toLine->GetDistance(), 1, 1e-9);
  // Without limits the line goes on past its two points and the foot is at -3. Limited to 0 to 10,
  // the nearest place is the start, at a distance of sqrt(3 * 3 + 1 * 1).
  toLine->SetLimits(VEXCrvLimits(line->CreateParam(0), line->CreateParam(10)));
  toLine->Run();
  EXPECT_EQ(toLine->GetParam().GetParam(), 0);
  EXPECT_NEAR(toLine->GetDistance(), std::sqrt(10.0), 1e-9);

  VEXNurbsSurface* patch = Patch();
  const int before = factory.GetNumberOfObjects();
  auto toPatch = Own(VEXCreateDistanceMin(&factory, VEXMathPoint(12, 5, 3), patch));
  EXPECT_LE(toPatch->GetMathPoint().DistanceTo({10, 5, 0}), 1e-9);
  toPatch->SetPoint(VEXMathPoint(12, 12, 0));
  EXPECT_LE(toPatch->GetMathPoint().DistanceTo({10, 10, 0}), 1e-9);
  for (int i = 0; i < 1000; ++i) { // a moving hand leaves nothing behind
    // Each pass creates a point and asks for the nearest point on the surface as an object. Both
    // are removed, so the count must end where it began.
    VEXCartesianPoint* point = factory.CreatePoint({i * 0.01, 5, 1});
    auto distance = Own(VEXCreateDistanceMin(&factory, point, patch, 1, 0));
    factory.Remove(distance->GetPointOnSurface());
    factory.Remove(point);
  }
  EXPECT_EQ(factory.GetNumberOfObjects(), before);
}

TEST_F(Operators, OnAClosedCurveASearchGoesOnOverItsStart) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane(), 10);
  const auto distance = Own(VEXCreateDistanceMin(&factory, VEXMathPoint(), circle));
  for (const double step : {0.1, -0.1}) {
    VEXCrvParam last = circle->CreateParam(3);
    // 70 steps of 0.1 make 7 radians, more than 2 pi, so the search passes the circle's start in
    // either direction. Each answer is handed on as the place to begin the next search, and the
    // distance stays 11 - 10 = 1.
    for (int i = 1; i <= 70; ++i) { // more than once round
      const double angle = 3 + i * step;
      distance->SetPoint(VEXMathPoint(11 * std::cos(angle), 11 * std::sin(angle), 0), last);
      distance->Run();
      EXPECT_NEAR(distance->GetDistance(), 1, 1e-6) << angle;
      last = distance->GetParam();
    }
  }
}

TEST_F(Operators, LengthsGoOnRoundACircle) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane(), 10);
  const VEXMassProperties1D along(circle, nullptr);
  // On a radius of 10 a length of 30 is 3 radians: 5 goes to 8, past 2 pi, and 1 goes back to -2.
  // A length of 70 exceeds the circumference of about 62.8 and is refused.
  EXPECT_NEAR(along.GetParamFromLength({5, 0, 0}, 30).GetParam(), 8, 1e-9);
  EXPECT_NEAR(along.GetParamFromLength({1, 0, 0}, -30).GetParam(), -2, 1e-9);
  EXPECT_THROW(along.GetParamFromLength({1, 0, 0}, 70), VEXError);
}

// The polyline's direction jumps at (10, 10, 0), so the shortest connection needn't be
// perpendicular to it there. A search that only looks for perpendicular feet would miss this
// place; the reference value measures from the corner alone.
TEST_F(Operators, ACornerMayBeNearest) {
  VEXNurbsCurve *corner = Curve({{0, 0, 0}, {10, 10, 0}, {20, 0, 0}}, 1),
                *bow = Curve({{1, 13, 0}, {20, 16, 0}, {4, 11, 0}}, 2);
  double least = 1e9;
  for (int i = 0; i <= 100000; ++i)
    least = std::min(least, bow->EvalPoint({i * 1e-5, 0, 0}).DistanceTo({10, 10, 0}));
  EXPECT_NEAR(Own(VEXCreateDistanceMin(&factory, nullptr, corner, bow))->GetDistance(), least, 1e-6);
}

TEST_F(Operators, CurvesMeetOnceAtEachPlace) {
  VEXNurbsCurve* arch = Curve({{0, -5, 0}, {2, 8, 0}, {8, 8, 0}, {10, -5, 0}});
  VEXNurbsCurve* bar = Curve({{0, 0, 0}, {10, 0, 0}}, 1);
  EXPECT_EQ(Own(VEXCreateIntersection(&factory, nullptr, arch, bar))->GetNumberOfPoints(), 2);
  VEXNurbsCurve* next = Curve({{10, 0, 0}, {10, 9, 0}}, 1);
  auto touch = Own(VEXCreateIntersection(&factory, nullptr, bar, next));
  ASSERT_EQ(touch->GetNumberOfPoints(), 1);
  EXPECT_LE(touch->GetMathPoint(1).DistanceTo({10, 0, 0}), 1e-6);
  VEXNurbsCurve* along = Curve({{4, 0, 0}, {20, 0, 0}}, 1);
  // The two bars share the stretch from x = 4 to x = 10. An overlap must yield two points, not a
  // crowd of them.
  EXPECT_EQ(Own(VEXCreateIntersection(&factory, nullptr, bar, along))->GetNumberOfPoints(), 2);
  VEXLine* through = factory.CreateLine({3, 4, 9}, VEXMathK);
  auto hit = Own(CreateIntersection(&factory, through, Patch()));
  ASSERT_EQ(hit->GetNumberOfPoints(), 1);
  VEXSurParam where;
  // The 2 asks for the parameter on the second operand, the patch, whose sides of 10 run from 0 to
  // 1: x = 3 and y = 4 become 0.3 and 0.4.
  hit->GetParam(1, 2, where);
  EXPECT_NEAR(where.GetU(), 0.3, 1e-9);
  EXPECT_NEAR(where.GetV(), 0.4, 1e-9);
}

TEST_F(Operators, LengthsRunBothWaysAndEnd) {
  VEXNurbsCurve* curve = Curve({{0, 0, 0}, {10, 20, 0}, {30, -20, 10}, {40, 0, 0}, {60, 5, 5}});
  const VEXMassProperties1D mass(curve, nullptr);
  const double length = mass.GetLength();
  const VEXCrvParam start = curve->CreateParam(0), end = curve->CreateParam(1),
                    third = mass.GetParamFromLength(start, length / 3);
  EXPECT_NEAR(mass.GetLengthFromParams(third, end), length * 2 / 3, 1e-5);
  EXPECT_NEAR(mass.GetLengthFromParams(end, third), -length * 2 / 3, 1e-5);
  EXPECT_NEAR(mass.GetParamFromLength(end, -length * 2 / 3).GetParam(), third.GetParam(), 1e-6);
  EXPECT_THROW(mass.GetParamFromLength(end, 5), VEXError);
  // The curve now stops at third, while end still lies outside at 1. Going further out is refused,
  // but going back by two thirds of the length must reach third. The full limits return before the
  // chords are summed.
  curve->SetLimits(VEXCrvLimits(start, third)); // from beyond an end there is only the way back
  EXPECT_THROW(mass.GetParamFromLength(end, 5), VEXError);
  EXPECT_NEAR(mass.GetParamFromLength(end, -length * 2 / 3).GetParam(), third.GetParam(), 1e-6);
  curve->SetLimits(VEXCrvLimits(start, end));
  double chords = 0;
  for (int i = 0; i < 20000; ++i)
    chords += curve->EvalPoint(curve->CreateParam(i / 20000.0))
                  .DistanceTo(curve->EvalPoint(curve->CreateParam((i + 1) / 20000.0)));
  EXPECT_NEAR(length, chords, 1e-4);
}

TEST_F(Operators, LengthsAreFoundWhereACurveRunsAtAnyPace) {
  VEXNurbsCurve* curve = Curve({{0, 0, 0}, {3, 9, 0}, {8, -4, 6}, {10, 0, 0}});
  VEXSpline drawnOn = VEXReadSpline(curve);
  VEXExtend(drawnOn, 0, 40); // far beyond its end
  VEXWriteSpline(drawnOn, curve);
  const VEXMassProperties1D mass(curve, nullptr);
  // 1.5 lies beyond the original end at 1, so that start exists only on the extended part. The
  // short and long lengths are checked by measuring back, by returning to the start and by adding
  // up 5000 chords.
  for (const double from : {0.0, 0.3, 1.0, 1.5})
    for (const double length : {0.001, 5.0, 300.0}) {
      const VEXCrvParam start = curve->CreateParam(from), there = mass.GetParamFromLength(start, length);
      EXPECT_NEAR(mass.GetLengthFromParams(start, there), length, 1e-6) << from;
      EXPECT_NEAR(mass.GetParamFromLength(there, -length).GetParam(), from, 1e-6);
      double chords = 0;
      for (int i = 0; i < 5000; ++i) {
        VEXCrvParam a, b;
        a.SetParam(i / 5000.0, start, there), b.SetParam((i + 1) / 5000.0, start, there);
        chords += curve->EvalPoint(a).DistanceTo(curve->EvalPoint(b));
      }
      EXPECT_NEAR(chords, length, 1e-3) << from;
    }
}

TEST_F(Operators, CommonStretchesAreFound) {
  VEXNurbsCurve* a = Curve({{0, 0, 0}, {100, 0, 0}}, 1);
  // The curve a covers x = 0 to 100 and the tolerance is 0.3. "short" shares x = 97 to 100, which
  // is 3 long; the turned one shares x = 20 to 60, which is 40 long, though it runs the other way.
  // The crossing meets a at one place, which doesn't count as a stretch.
  struct {
    const char* name;
    std::vector<VEXMathPoint> poles;
    double length;
  } const cases[] = {{"short", {{97, 0.2, 0}, {200, 0.2, 0}}, 3},
                     {"apart", {{50, 5, 0}, {80, 5, 0}}, 0},
                     {"a crossing", {{50, -20, 0}, {50, 20, 0}}, 0},
                     {"inside, turned", {{60, 0.05, 0}, {20, 0.1, 0}}, 40}};
  for (const auto& c : cases) {
    VEXNurbsCurve* b = Curve(c.poles, 1);
    VEXCrvLimits la, lb;
    a->GetLimits(la);
    b->GetLimits(lb);
    auto confusion = Own(VEXCreateTryConfusionCrvCrv(&factory, nullptr, a, la, b, lb, 0.3));
    EXPECT_EQ(confusion->GetConfusion(), c.length > 0) << c.name;
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    VEXEdgeCurve* common = confusion->GetEdgeCurve(start, end);
    EXPECT_EQ(common != nullptr, c.length > 0);
    if (common) {
      EXPECT_NEAR(start->GetMathPoint().DistanceTo(end->GetMathPoint()), c.length, 0.4) << c.name;
      VEXCrvParam on, back;
      common->GetParamOn(b, start->GetParam(), on);
      common->GetParamFrom(b, on, back);
      EXPECT_NEAR(back.GetParam(), start->GetParam().GetParam(), 1e-6);
      auto computation = Own(VEXCreateEdgeCurveComputation(&factory, nullptr, a, b));
      VEXCrvParam from, to;
      EXPECT_EQ(computation->GetEdgeCurve(from, to), nullptr); // not within the resolution
      computation->SetTolerance(0.3);
      EXPECT_TRUE(computation->GetEdgeCurve(from, to));
      EXPECT_EQ(from, start->GetParam());
      // Only the last tenth of b is offered now. For the short case that begins near x = 190, far
      // past the end of a, so nothing is found; for the turned case it is x = 24 to 20, still
      // beside a. Hence the condition on 30.
      computation->SetLimits(la, VEXCrvLimits(b->CreateParam(0.9), b->CreateParam(1)));
      EXPECT_EQ(computation->GetEdgeCurve(from, to) != nullptr, c.length > 30);
    }
  }
}

TEST_F(Operators, ACurveIsConfusedWithItself) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane(), 5);
  VEXCrvLimits limits;
  circle->GetLimits(limits);
  auto confusion = Own(VEXCreateTryConfusionCrvCrv(&factory, nullptr, circle, limits, circle, limits, 0.01));
  VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
  const VEXEdgeCurve* common = confusion->GetEdgeCurve(start, end);
  ASSERT_TRUE(common);
  EXPECT_EQ(common->GetNext(), circle);
  EXPECT_EQ(common->GetNext(circle), nullptr);
}

TEST_F(Operators, ShapesAreMeasuredLocally) {
  VEXCurve* circle = factory.CreateCircle(VEXMathPlane({1, 2, 3}, VEXMathDirection(1, 1, 0)), 4);
  EXPECT_NEAR(VEXLocalAnalysis1D(circle, circle->CreateParam(1)).GetCurvature(), 0.25, 1e-12);
  auto support = Own(VEXCreateCurveAffineSupport(&factory, nullptr, circle));
  EXPECT_EQ(support->GetAffineSpace(), VEXCurveAffineSupport::Plane);
  EXPECT_NEAR(std::abs(support->GetPlane().GetNormal() * VEXMathDirection(1, 1, 0)), 1, 1e-9);
  EXPECT_EQ(Own(VEXCreateCurveAffineSupport(&factory, nullptr, Curve({{0, 0, 0}, {1, 1, 1}, {2, 2, 2}}, 2)))
                ->GetAffineSpace(),
            VEXCurveAffineSupport::Line);
  VEXRevolution* cylinder =
      factory.CreateRevolution(Curve({{5, 0, 0}, {5, 0, 9}}, 1), VEXMathLine(VEXMathPoint(), VEXMathK), 6.28);
  double k1, k2;
  VEXLocalAnalysis2D(cylinder, cylinder->CreateParam(1, 0.5)).GetMinMaxCurvature(k1, k2);
  // A radius of 5 bends by 1 / 5 around the axis and by 0 along it. The sign and order depend on
  // the normal, so sizes are compared.
  EXPECT_NEAR(std::max(std::abs(k1), std::abs(k2)), 0.2, 1e-9);
  EXPECT_NEAR(std::min(std::abs(k1), std::abs(k2)), 0, 1e-9);
}

TEST_F(Operators, ASphereBendsEvenlyUpToItsPoles) {
  const Handle(Geom_Surface) ball =
      new Geom_RectangularTrimmedSurface(new Geom_SphericalSurface(gp_Ax3(), 10), 0, 2, -M_PI_2, M_PI_2);
  for (const Handle(Geom_Surface) & shape : {ball, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(ball))}) {
    const VEXSurface_var surface = VEXWrap(&factory, shape);
    double low, high, bottom, top, k1, k2;
    shape->Bounds(low, high, bottom, top);
    // At a pole the derivative along U vanishes and no normal can be formed. The last two values
    // are poles that went through single precision and miss the true ones by around 1e-7; they
    // must be refused too, while 1e-4 away the curvature is already -1 / 10 in both directions.
    for (const double pole : {top, bottom, double(std::nextafterf(float(top), 0)), double(float(bottom))})
      EXPECT_THROW(VEXLocalAnalysis2D(surface, surface->CreateParam(0.5, pole)), VEXError) << shape->DynamicType();
    VEXLocalAnalysis2D(surface, surface->CreateParam(0.5, top - 1e-4)).GetMinMaxCurvature(k1, k2);
    EXPECT_NEAR(k1, -0.1, 1e-6);
    EXPECT_NEAR(k2, -0.1, 1e-6);
  }
}

TEST_F(Operators, TheFactoryOfTheArgumentsCounts) {
  VEXNurbsCurve *bar = Curve({{0, 0, 0}, {10, 0, 0}}, 1), *across = Curve({{5, -5, 0}, {5, 5, 0}}, 1),
                *up = Curve({{5, 5, -5}, {5, 5, 5}}, 1);
  // With no factory given, the results must land in the one that holds the arguments.
  EXPECT_EQ(Own(VEXCreateIntersection(nullptr, nullptr, bar, across))->GetPoint(1)->GetContainer(), &factory);
  EXPECT_EQ(Own(CreateIntersection(nullptr, up, Patch()))->GetPoint(1)->GetContainer(), &factory);
  VEXCrvParam from, to;
  const VEXEdgeCurve* common = Own(VEXCreateEdgeCurveComputation(nullptr, nullptr, bar, bar))->GetEdgeCurve(from, to);
  ASSERT_TRUE(common);
  EXPECT_EQ(common->GetContainer(), &factory);
}

TEST_F(Operators, AProfileTurnsByItsAngle) {
  VEXNurbsCurve* profile = Curve({{5, 0, 0}, {5, 0, 9}}, 1);
  const VEXMathLine axis(VEXMathPoint(), VEXMathK);
  // A negative angle turns the profile the other way, and the upper limit still leads to the swept
  // end. The box begins at x = 5 * cos(1), about 2.7, because only one radian is swept; a full
  // turn would reach -5.
  for (const double angle : {1.0, -1.0}) {
    const VEXRevolution* part = factory.CreateRevolution(profile, axis, angle);
    VEXSurLimits limits;
    part->GetLimits(limits);
    EXPECT_LE(part->EvalPoint(limits.GetHigh()).DistanceTo({5 * std::cos(angle), 5 * std::sin(angle), 9}), 1e-9);
    VEXMathBox box;
    part->GetBoundingBox(box);
    EXPECT_NEAR(box.GetLow().x, 5 * std::cos(1.0), 1e-6);
    // Seen from x = -9, the swept end is the nearest part of the surface, at the point's own
    // height of 4.
    const auto nearest = Own(VEXCreateDistanceMin(&factory, VEXMathPoint(-9, 0, 4), const_cast<VEXRevolution*>(part)));
    EXPECT_LE(nearest->GetMathPoint().DistanceTo({5 * std::cos(angle), 5 * std::sin(angle), 4}), 1e-6);
  }
  EXPECT_THROW(factory.CreateRevolution(profile, axis, 0), VEXError);
  EXPECT_THROW(factory.CreateRevolution(profile, axis, std::nan("")), VEXError);
}

TEST_F(Operators, ControlPointsAreNumbers) {
  VEXNurbsCurve* bar = Curve({{0, 0, 0}, {10, 0, 0}}, 1);
  VEXNurbsSurface* patch = Patch();
  const VEXMathPoint wrong(std::nan(""), 0, 0), endless(0, 0, std::numeric_limits<double>::infinity());
  for (const VEXMathPoint& point : {wrong, endless}) {
    EXPECT_THROW(bar->SetOneControlPoint(1, point), VEXError);
    EXPECT_THROW(patch->SetOneControlPoint(1, 2, point), VEXError);
  }
  // The refused values mustn't have left a trace in the first control point.
  EXPECT_EQ(bar->EvalPoint(bar->CreateParam(0)), VEXMathPoint());
}

TEST_F(Operators, EndlessGeometryReachesTheSizeOfThePart) {
  factory.SetScaleFactor(100);
  VEXCrvLimits limits;
  factory.CreateLine(VEXMathPoint(), VEXMathI)->GetLimits(limits);
  EXPECT_EQ(limits.GetHigh().GetParam(), factory.GetInfinite());
  VEXMathBox box;
  VEXPlane* plane = factory.CreatePlane(VEXMathPlane());
  plane->GetBoundingBox(box);
  EXPECT_NEAR(box.GetHigh().x, 1e8, 1);
  // The point is 50 million out, yet inside the plane's reach of about 1e8, so its foot lies
  // straight below and the distance is 3.
  const auto nearest = Own(VEXCreateDistanceMin(&factory, VEXMathPoint(5e7, 0, 3), plane));
  EXPECT_NEAR(nearest->GetDistance(), 3, 1e-6);
}
