#include <gtest/gtest.h>

#include "VEXDocument.h"
#include "VEXFrmEditor.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySoftwareModifications.h"
#include "VEXMathSetOfPointsND.h"

namespace {

class EndVectors : public testing::Test {
protected:
  VEXVar<VEXDocument> document = VEXVar<VEXDocument>::Take(VEXDocument::CreatePart("Part"));
  VEXFrmEditor editor{document, document->GetPart()};
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData data{configuration};
  const VEXMathVector t0{4, 9, 1}, c0{-3, 20, 8}, t1{7, -5, 2}, c1{10, 6, -30};

  static VEXMathSetOfPointsND Row(int number) {
    VEXMathSetOfPointsND row(3);
    for (int i = 0; i < number; ++i)
      row.AddPoint(VEXMathPoint(10.0 * i, 7 * std::sin(1.3 * i), 3 * std::cos(0.8 * i)));
    return row;
  }
  static VEXMathPoint At(const VEXMathSetOfPointsND& row, int i) {
    VEXMathPoint point;
    row.GetPoint(i, point);
    return point;
  }
  VEXCrvEvalResult Evaluate(const VEXMathSetOfPointsND& row, const VEXKnotVector& knots, double at) {
    std::vector<VEXMathPoint> points;
    for (int i = 0; i < row.GetNumberOfPoints(); ++i)
      points.push_back(At(row, i));
    VEXNurbsCurve* curve = factory->CreateNurbsCurve(knots, 0, {row.GetNumberOfPoints(), points.data()}, nullptr);
    VEXCrvEvalResult result;
    curve->Eval(curve->CreateParam(at), EvalUpToSecondDerivative, result);
    factory->Remove(curve);
    return result;
  }
};

} // namespace

TEST_F(EndVectors, TheCurveHasThemAtItsEnds) {
  const struct {
    int points, level, order;
    VEXKnotVector knots;
  } cases[] = {{6, 1, 0, VEXKnotVector(5)},   {7, 0, 0, VEXKnotVector(6)},       {8, 0, 0, VEXKnotVector(5, 0, 3)},
               {8, 1, 0, VEXKnotVector(7)},   {8, 1, 6, VEXKnotVector(5, 0, 3)}, {17, 1, 16, VEXKnotVector(5, 0, 12)},
               {16, 1, 99, VEXKnotVector(15)}};
  const int before = factory->GetNumberOfObjects();
  for (const auto& [number, level, order, knots] : cases) {
    const VEXMathSetOfPointsND row = Row(number);
    VEXMathSetOfPointsND result(3);
    ASSERT_EQ(GetControlPointsFromVectors(level ? &data : nullptr, row, &t0, &c0, &t1, &c1, result, order), S_OK);
    const VEXCrvEvalResult start = Evaluate(result, knots, 0), end = Evaluate(result, knots, 1);
    EXPECT_LE((start.first - t0).Norm() + (end.first - t1).Norm(), 1e-8) << number << order;
    EXPECT_LE((start.second - c0).Norm() + (end.second - c1).Norm(), 1e-7) << number << order;
    EXPECT_EQ(start.point, At(row, 0));
    EXPECT_EQ(At(result, number - 1), At(row, number - 1));
    for (int i = 3; i < number - 3; ++i)
      EXPECT_LE(At(result, i).DistanceTo(At(row, i)), 1e-12) << i;
  }
  EXPECT_EQ(factory->GetNumberOfObjects(), before);
}

TEST_F(EndVectors, ShortRowsKeepTheirEnds) {
  for (int number = 2; number <= 5; ++number)
    for (const int order : {0, 1, 2, 3}) {
      const VEXMathSetOfPointsND row = Row(number);
      VEXMathSetOfPointsND result(3);
      ASSERT_EQ(GetControlPointsFromVectors(&data, row, &t0, &c0, nullptr, &c1, result, order), S_OK);
      EXPECT_EQ(At(result, 0), At(row, 0));
      EXPECT_EQ(At(result, number - 1), At(row, number - 1));
      if (number < 3)
        continue;
      const int most = order == 0 ? 15 : std::max(order - 1, 1), degree = std::min(number - 1, most);
      const VEXCrvEvalResult start = Evaluate(result, VEXKnotVector(degree, 0, number - degree), 0);
      EXPECT_LE((start.first - t0).Norm(), 1e-8) << number << order;
      if (number > 3 && degree > 1) {
        EXPECT_LE((start.second - c0).Norm(), 1e-7) << number << order;
      }
    }
}

TEST_F(EndVectors, OnlyUsableVectorsCount) {
  const VEXMathSetOfPointsND row = Row(7);
  const VEXMathVector null, tiny(0, 1e-6, 0), endless(VEXMathInfinite, 0, 0);
  VEXMathSetOfPointsND result(3);
  const auto moved = [&](const VEXMathVector* a, const VEXMathVector* b, const VEXMathVector* c,
                         const VEXMathVector* d) {
    EXPECT_EQ(GetControlPointsFromVectors(&data, row, a, b, c, d, result, 0), S_OK);
    std::vector<int> indices;
    for (int i = 0; i < 7; ++i)
      if (At(result, i).DistanceTo(At(row, i)) > 1e-9)
        indices.push_back(i);
    return indices;
  };
  EXPECT_EQ(moved(nullptr, &c0, nullptr, &c1), std::vector<int>());
  EXPECT_EQ(moved(&null, &c0, &t1, nullptr), std::vector{5});
  EXPECT_EQ(moved(&t0, &null, nullptr, &c1), std::vector{1});
  EXPECT_EQ(moved(&t0, &endless, nullptr, nullptr), (std::vector{1, 2})); // straight on
  EXPECT_LE(At(result, 2).DistanceTo(At(row, 0) + t0 / 3), 1e-9);
  moved(&tiny, nullptr, &tiny, nullptr);
  EXPECT_NEAR(At(result, 1).y - At(row, 0).y, 0.002, 1e-6);
  EXPECT_NEAR(At(row, 6).y - At(result, 5).y, 0.002, 1e-6);
  EXPECT_EQ(GetControlPointsFromVectors(&data, Row(1), &t0, nullptr, nullptr, nullptr, result, 0), E_FAIL);
  EXPECT_EQ(result.GetNumberOfPoints(), 1);
}
