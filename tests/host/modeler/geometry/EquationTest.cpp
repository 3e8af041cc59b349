/*
 * Asks a curve for its coordinates as functions of the parameter and checks values, derivatives
 * and lowest places against a parabola worked out by hand.
 */
#include <gtest/gtest.h>

#include "VEXEventScope.h"
#include "VEXGeoFactory.h"
#include "VEXMathFunctionX.h"

TEST(EquationTest, ACurveGivesItsCoordinatesAsFunctionsUntilItChanges) {
  const VEXEventScope act;
  VEXGeoFactory factory;
  const VEXMathPoint poles[] = {{0, 10, 0}, {5, -10, 0}, {10, 10, 0}}; // y = 10 - 40 t (1 - t)
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(2), 0, VEXMathSetOfPoints(3, poles), nullptr);
  const VEXMathFunctionX *x = nullptr, *y = nullptr, *z = nullptr;
  curve->GetEquation(x, y, z);
  EXPECT_NEAR(x->Eval(0.3), 3, 1e-9);
  // y' = -40 + 80 t is -20 at 0.25, and y'' is 80 throughout, so the interval below closes to one
  // value.
  EXPECT_NEAR(y->EvalFirstDeriv(0.25), -20, 1e-9);
  const VEXMathInterval bends = y->EvalSecondDeriv(VEXMathInterval(0.2, 0.4));
  EXPECT_NEAR(bends.GetLow(), 80, 1e-6);
  EXPECT_NEAR(bends.GetHigh(), 80, 1e-6);
  std::vector<double> lowest;
  EXPECT_EQ(y->Minimize(0, 1, nullptr, nullptr, lowest), 0);
  ASSERT_EQ(lowest.size(), 1u);
  EXPECT_NEAR(lowest[0], 0.5, 1e-6);
  // z is 0 everywhere and has no single lowest place, which is told by 2.
  EXPECT_EQ(z->Minimize(0, 1, nullptr, nullptr, lowest), 2);
  curve->SetOneControlPoint(2, {5, 10, 0});
  // The functions are fetched anew after the change; with y = 10 at the three points the curve is
  // flat.
  curve->GetEquation(x, y, z);
  EXPECT_NEAR(y->Eval(0.5), 10, 1e-9);
}
