/*
 * Tests the search for the stretch where two curves run within a tolerance of each other, here
 * 0.3. The fixture builds the curves in a factory; the tests pass them with their limits to the
 * search, ask it for an edge curve with its start and end points, and walk that stretch,
 * converting parameters between the edge curve and its members. The last test skips the search and
 * fills an edge curve by hand.
 */
#include <gtest/gtest.h>

#include <GeomConvert.hxx>
#include <Geom_Circle.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXMassProperties1D.h"
#include "VEXTryConfusionCrvCrv.h"

namespace {

class CommonStretch : public testing::Test {
protected:
  // Declared before the factory, so it is constructed first and destroyed last.
  VEXEventScope act;
  VEXGeoFactory factory;

  // The degree is one less than the number of poles, over a single span, so two poles give a line
  // and three a parabola. The expected lengths rest on this.
  VEXCurve* Curve(const std::vector<VEXMathPoint>& poles) {
    const int n = static_cast<int>(poles.size());
    return factory.CreateNurbsCurve({n - 1, 0, 1}, 0, {n, poles.data()}, nullptr);
  }
  VEXCurve* Circle(double radius, const gp_Dir& seam, bool isSpline) {
    Handle(Geom_Curve) circle = new Geom_Circle(gp_Ax2(gp_Pnt(0, 0, 0), gp::DZ(), seam), radius);
    if (isSpline)
      circle = GeomConvert::CurveToBSplineCurve(circle);
    return factory.Hold<VEXCurve>(VEXWrap(&factory, circle));
  }
  static VEXCrvLimits LimitsOf(const VEXCurve* curve) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    return limits;
  }
};

} // namespace

TEST_F(CommonStretch, TheLongestIsFoundWhereverItLies) {
  VEXCurve* bar = Curve({{0, 0, 0}, {100, 0, 0}});
  const double turn = 2 * VEXPI * 20;
  // The lengths follow from where the gap reaches 0.3. Parting slowly, the height is 13.33 t² at x
  // = 100 t, which is 0.3 at t = 0.15, so 15. For the longer of two it is (1 - t)^4 (1 - 11 t) +
  // t^5, within 0.3 from about x = 6 to 14 and again from 47 to 79, so 32. A length of 0 means
  // that no edge curve may come back.
  const struct {
    const char* name;
    VEXCurve *a, *b;
    double length;
  } cases[] = {
      {"parting slowly", bar, Curve({{0, 0, 0}, {50, 0, 0}, {100, 100 * 100 * 0.3 / 225, 0}}), 15},
      {"touching in the middle", bar, Curve({{0, 20, 0}, {50, -20, 0}, {100, 20, 0}}), 2 * 50 * std::sqrt(0.3 / 20)},
      {"the longer of two", bar, Curve({{0, 1, 0}, {20, -2, 0}, {40, 0, 0}, {60, 0, 0}, {80, 0, 0}, {100, 1, 0}}), 32},
      {"a short edge", Curve({{40, 0.1, 0}, {40.1, 0.1, 0}}), bar, 0.1},
      {"on a short edge", bar, Curve({{40, 0.1, 0}, {40.1, 0.1, 0}}), 0.1},
      {"short ones that begin a hair apart", Curve({{0, 0, 0}, {0.45, 0, 0}}), Curve({{1e-5, 0, 0}, {0.45001, 0, 0}}),
       0.45},
      {"a crossing", bar, Curve({{50, -20, 0}, {50, 20, 0}}), 0},
      {"a slanting crossing", bar, Curve({{30, -10, 0}, {70, 10, 0}}), 0},
      {"a short edge across", Curve({{40, -0.05, 0}, {40, 0.05, 0}}), bar, 0},
      {"side by side", bar, Curve({{0, 0.4, 0}, {100, 0.4, 0}}), 0},
      {"one after the other", bar, Curve({{100, 0, 0}, {200, 0, 0}}), 0},
      {"circles with other seams", Circle(20, gp::DX(), false), Circle(20, gp::DY(), false), turn},
      {"closed splines with other seams", Circle(20, gp::DX(), true), Circle(20.1, gp::DY(), true), turn},
      {"a closed spline and a circle", Circle(20, -gp::DY(), true), Circle(20, gp::DX(), false), turn}};
  for (const auto& c : cases)
    for (const bool isEndFirst : {false, true}) {
      const VEXCrvLimits la = LimitsOf(c.a), lb = LimitsOf(c.b);
      const int before = factory.GetNumberOfObjects();
      const std::unique_ptr<VEXTryConfusionCrvCrv> confusion(VEXCreateTryConfusionCrvCrv(
          nullptr, nullptr, c.a, isEndFirst ? VEXCrvLimits(la.GetHigh(), la.GetLow()) : la, c.b, lb, 0.3));
      EXPECT_EQ(confusion->GetConfusion(), c.length > 0) << c.name;
      VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
      VEXEdgeCurve* common = confusion->GetEdgeCurve(start, end);
      ASSERT_EQ(common != nullptr, c.length > 0) << c.name;
      if (!common)
        continue;
      // The parameters of the start and end points are used on the first curve as they stand.
      // Swapped limits may turn the stretch around, so only the size of the length counts.
      const double length = VEXMassProperties1D(c.a, nullptr).GetLengthFromParams(start->GetParam(), end->GetParam());
      EXPECT_NEAR(std::abs(length), c.length, 0.01 * c.length) << c.name;
      for (const double ratio : {0.0, 0.1, 0.35, 0.5, 0.8, 1.0}) {
        VEXCrvParam own, on, back;
        own.SetParam(ratio, start->GetParam(), end->GetParam());
        ASSERT_EQ(common->GetParamOn(c.b, own, on), 1);
        EXPECT_LE(c.a->EvalPoint(own).DistanceTo(c.b->EvalPoint(on)), 0.301) << c.name << " " << ratio;
        // There and back again: the parameter found on the second curve must lead to nearly the
        // same point of the first.
        common->GetParamFrom(c.b, on, back);
        EXPECT_LE(c.a->EvalPoint(own).DistanceTo(c.a->EvalPoint(back)), 0.02) << c.name << " " << ratio;
      }
      factory.Remove(start);
      factory.Remove(end);
      factory.Remove(common);
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.name;
    }
}

/// Whichever of the two is closed, and also when the stretch lies over the seams of both.
TEST_F(CommonStretch, ASeamPartsNone) {
  // From -1 to 2 the arc passes angle 0, where the circles below have their seam. It lies 0.1
  // above them, which is within the tolerance.
  const auto arc = [&](double from, double to) {
    const Handle(Geom_Curve) whole = new Geom_Circle(gp_Ax2(gp_Pnt(0, 0, 0.1), gp::DZ()), 20);
    return factory.Hold<VEXCurve>(
        VEXWrap(&factory, GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(whole, from, to))));
  };
  std::vector<VEXMathPoint> egg; // leaves the circle where x is less than 0
  for (int i = 0; i <= 72; ++i) {
    // The remainder makes the last point repeat the first exactly; the sine of a full turn would
    // be off by rounding and leave the polygon open.
    const double angle = i % 72 * 5 / VEXRadianToDegree, radius = 20 + 5 * std::pow(std::max(0.0, -std::cos(angle)), 2);
    egg.emplace_back(radius * std::cos(angle), radius * std::sin(angle), 0);
  }
  VEXCurve* closed = factory.CreateNurbsCurve({1, 0, 72}, 0, {73, egg.data()}, nullptr);
  // The egg is 5 cos² away from the circle where x is negative, which reaches 0.3 where the cosine
  // is -sqrt(0.06). That adds 0.247 radians at either end of the half circle: 3.64 in all, a
  // length of about 73.
  const struct {
    VEXCurve *a, *b;
    double angle;
  } cases[] = {{Circle(20, gp::DX(), true), arc(-1, 2), 3},
               {Circle(20, gp::DX(), false), arc(-1, 2), 3},
               {arc(-1, 2), Circle(20, gp::DX(), true), 3},
               {Circle(20, gp::DX(), true), closed, VEXPI + 2 * std::asin(std::sqrt(0.3 / 5))},
               {closed, Circle(20, gp::DX(), true), VEXPI + 2 * std::asin(std::sqrt(0.3 / 5))}};
  for (const auto& c : cases) {
    const std::unique_ptr<VEXTryConfusionCrvCrv> confusion(
        VEXCreateTryConfusionCrvCrv(&factory, nullptr, c.a, LimitsOf(c.a), c.b, LimitsOf(c.b), 0.3));
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    VEXEdgeCurve* common = confusion->GetEdgeCurve(start, end);
    ASSERT_TRUE(common);
    double length = 0;
    VEXMathPoint last = start->GetMathPoint();
    // Adds up 50 chords, so a stretch that jumps or takes the other way round at a seam shows as a
    // wrong length. What chords lose against the arc is far less than the 0.5 allowed.
    for (int i = 1; i <= 50; ++i) {
      VEXCrvParam own, on;
      own.SetParam(i / 50.0, start->GetParam(), end->GetParam());
      const VEXMathPoint point = common->EvalPoint(own);
      length += point.DistanceTo(last);
      last = point;
      for (const VEXCurve* member : {c.a, c.b}) {
        ASSERT_EQ(common->GetParamOn(member, own, on), 1);
        EXPECT_LE(member->EvalPoint(on).DistanceTo(point), 0.301);
      }
    }
    EXPECT_NEAR(length, 20 * c.angle, 0.5);
    EXPECT_NEAR(last.DistanceTo(end->GetMathPoint()), 0, 1e-9);
  }
}

TEST_F(CommonStretch, AShortPartEndsWhereEachCurveEnds) {
  VEXCurve *bar = Curve({{0, 0, 0}, {100, 0, 0}}), *beside = Curve({{99.98, 0, 0}, {100, 0, 0}});
  VEXListPtrVEXCurve curves;
  curves.Append(bar);
  curves.Append(beside);
  const double nearlyOne = 1 - 5e-10; // as a search may answer; it counts as the end of the bar
  const VEXCrvLimits limits[] = {{{1 - 1e-4, 0, 0}, {nearlyOne, 0, 0}}, {{0.5, 0, 0}, {1, 0, 0}}};
  VEXRawCollint senses;
  senses.Append(1);
  senses.Append(1);
  VEXEdgeCurve* common = factory.Hold<VEXEdgeCurve>(VEXVar<VEXEdgeCurve>::Take(new VEXEdgeCurve));
  common->SetCurves(curves, limits, senses);
  VEXCrvParam on;
  ASSERT_EQ(common->GetParamOn(beside, common->CreateParam(nearlyOne), on), 1);
  // Exactly 1 is asked for. If only the limit were rounded to 1 and not the parameter, a linear
  // map would fall short by 5e-10 / 1e-4 of the half range, which is 2.5e-6.
  EXPECT_EQ(on.GetParam(), 1);
}
