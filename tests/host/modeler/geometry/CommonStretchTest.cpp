#include <gtest/gtest.h>

#include <GeomConvert.hxx>
#include <Geom_Circle.hxx>

#include "VEXEventScope.h"
#include "VEXKernel.h"
#include "VEXMassProperties1D.h"
#include "VEXTryConfusionCrvCrv.h"

namespace {

class CommonStretch : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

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
      const double length = VEXMassProperties1D(c.a, nullptr).GetLengthFromParams(start->GetParam(), end->GetParam());
      EXPECT_NEAR(std::abs(length), c.length, 0.01 * c.length) << c.name;
      for (const double ratio : {0.0, 0.1, 0.35, 0.5, 0.8, 1.0}) {
        VEXCrvParam own, on, back;
        own.SetParam(ratio, start->GetParam(), end->GetParam());
        ASSERT_EQ(common->GetParamOn(c.b, own, on), 1);
        EXPECT_LE(c.a->EvalPoint(own).DistanceTo(c.b->EvalPoint(on)), 0.301) << c.name << " " << ratio;
        common->GetParamFrom(c.b, on, back);
        EXPECT_LE(c.a->EvalPoint(own).DistanceTo(c.a->EvalPoint(back)), 0.02) << c.name << " " << ratio;
      }
      factory.Remove(start);
      factory.Remove(end);
      factory.Remove(common);
      EXPECT_EQ(factory.GetNumberOfObjects(), before) << c.name;
    }
}
