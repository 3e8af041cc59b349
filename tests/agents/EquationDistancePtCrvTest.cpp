/*
 * Checks the squared distance from a fixed point to a curve as a function of the curve's
 * parameter. The curve is (t, t^2, t^3), put together from three Power functions whose derivatives
 * are known exactly, so values and derivatives can be worked out by hand. Power also records the
 * options it is asked for, which shows what the equation requires of its coordinates.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "VEXKyEquationDistancePtCrv.h"

namespace {

struct Power : VEXMathFunctionX { // t^n
  explicit Power(int n) : n(n) {}
  using VEXMathFunctionX::Eval, VEXMathFunctionX::EvalFirstDeriv, VEXMathFunctionX::EvalSecondDeriv;
  double Eval(double t) const override { return std::pow(t, n); }
  double EvalFirstDeriv(double t) const override { return n * std::pow(t, n - 1); }
  double EvalSecondDeriv(double t) const override { return n * (n - 1) * std::pow(t, n - 2); }
  double EvalThirdDeriv(double t) const override { return n * (n - 1) * (n - 2) * std::pow(t, n - 3); }
  // The comma stores the request before answering yes; asked is mutable because the method is
  // const.
  int IsOption(unsigned options) const override { return asked = options, 1; }
  int n;
  mutable unsigned asked = 0;
};

} // namespace

TEST(EquationDistancePtCrvTest, AllDerivativesAreExactAndStretchesHoldThem) {
  const Power x(1), y(2), z(3);
  // The differences at t = 2 are 1, 2 and 5. For each coordinate with difference d the derivatives
  // are 2dx', 2(dx'' + x'x') and 2(dx''' + 3x'x''), which gives 138, 450 and 972 in all.
  const VEXKyEquationDistancePtCrv distance({1, 2, 3}, &x, &y, &z); // at 2 from (2, 4, 8)
  EXPECT_DOUBLE_EQ(distance.Eval(2.0), 1 + 4 + 25);
  EXPECT_DOUBLE_EQ(distance.EvalFirstDeriv(2.0), 2 * (1 + 2 * 4 + 5 * 12));
  EXPECT_DOUBLE_EQ(distance.EvalSecondDeriv(2.0), 2 * (1 + 2 * 2 + 16 + 5 * 12 + 144));
  EXPECT_DOUBLE_EQ(distance.EvalThirdDeriv(2.0), 2 * (3 * 4 * 2 + 5 * 6 + 3 * 12 * 12));
  const VEXMathInterval part(1.9, 2.1), values = distance.Eval(part), slopes = distance.EvalFirstDeriv(part);
  for (const double t : {1.9, 2.0, 2.1}) {
    EXPECT_TRUE(values.GetLow() <= distance.Eval(t) && distance.Eval(t) <= values.GetHigh());
    EXPECT_TRUE(slopes.GetLow() <= distance.EvalFirstDeriv(t) && distance.EvalFirstDeriv(t) <= slopes.GetHigh());
  }
}

TEST(EquationDistancePtCrvTest, CoordinatesAreAskedForWhatTheAnswerNeeds) {
  const Power x(1), y(2), z(3);
  const VEXKyEquationDistancePtCrv distance({1, 2, 3}, &x, &y, &z), flat({1, 2, 3}, &x, &y, nullptr);
  // Each option also asks the coordinates for lower ones: 4 becomes 4 | 2, 64 becomes 64 | 32 |
  // 16, and 32 | 4 becomes 32 | 16 | 4 | 2, which is 54.
  const struct { unsigned options, asked; } cases[] = {{4, 6}, {64, 112}, {32 | 4, 54}};
  for (const auto& row : cases) {
    EXPECT_TRUE(distance.IsOption(row.options));
    EXPECT_EQ(z.asked, row.asked);
  }
  EXPECT_FALSE(distance.IsOption(128));
  EXPECT_FALSE(flat.IsOption(1));
  // A missing coordinate adds nothing to the value at a number, hence 5 without z, while over an
  // interval the upper bound is 0.
  EXPECT_DOUBLE_EQ(flat.Eval(2.0), 1 + 4);
  EXPECT_EQ(flat.Eval(VEXMathInterval(0, 2)).GetHigh(), 0);
}
