/*
 * Checks the making of one curve from a row of points, which serve as its poles, lie on it, or lie
 * near it within a deviation. Row supplies a slightly noisy bow, Run returns the curve of the
 * single resulting edge, and Evaluate, Miss and ExpectBend measure it. Points are set before the
 * tangents, curvatures and deviations, because SetPoints clears what was known at the old ones.
 * The modification level in the shared configuration selects between behaviours, so several tests
 * go through more than one level.
 */
#include <gtest/gtest.h>

#include "VEXDocument.h"
#include "VEXError.h"
#include "VEXEventScope.h"
#include "VEXFrmEditor.h"
#include "VEXKyCrvCreationOper.h"
#include "VEXKySoftwareModifications.h"
#include "VEXKyTopologyServices.h"

namespace {

class CurveCreation : public testing::Test {
protected:
  // The members below are initialised in this order and build on one another: the editor and
  // factory need the document, data needs the configuration, and op needs both factory and data.
  VEXVar<VEXDocument> document = VEXVar<VEXDocument>::Take(VEXDocument::CreatePart("Part"));
  VEXFrmEditor editor{document, document->GetPart()};
  VEXGeoFactory* factory = document->GetGeoFactory();
  VEXSoftwareConfiguration_var configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXTopData data{configuration};
  VEXKyCrvCreationOper op{factory, &data};

  /// A bow, the points up to 0.3 off it.
  static VEXMathPoint At(int i) {
    return {5.0 * i, 40 * std::sin(i / 40.0 * VEXPI) + 0.3 * std::sin(97 * i), 0.3 * std::cos(53 * i)};
  }
  static VEXMathSetOfPointsND Row(int number) {
    VEXMathSetOfPointsND row(3);
    for (int i = 0; i < number; ++i)
      row.AddPoint(At(i));
    return row;
  }
  VEXNurbsCurve* Run() {
    op.Run();
    VEXListPtrVEXCell edges;
    if (op.GetResult())
      op.GetResult()->GetAllCells(edges, 1);
    // Gives null unless there is exactly one edge on a spline, so a missing, split or otherwise
    // shaped result fails the callers' assertion.
    return edges.Size() == 1 ? dynamic_cast<VEXNurbsCurve*>(GetFirstCurve(static_cast<VEXEdge*>(edges[1]))) : nullptr;
  }
  static VEXCrvEvalResult Evaluate(VEXCurve* curve, double ratio) {
    VEXCrvLimits limits;
    curve->GetLimits(limits);
    VEXCrvParam at;
    at.SetParam(ratio, limits);
    VEXCrvEvalResult result;
    curve->Eval(at, EvalUpToSecondDerivative, result);
    return result;
  }
  double Miss(VEXCurve* curve, int i) {
    const VEXPointOnCurve* foot = CreateProjectionOnCrv(curve, At(i));
    return foot->GetMathPoint().DistanceTo(At(i));
  }
  /// Where the curve passes the point: the way it goes and the way to the centre of its bend.
  static void ExpectBend(const VEXCrvEvalResult& at, const VEXMathVector& tangent, const VEXMathVector& toCentre) {
    EXPECT_LT(at.first.GetAngleTo(tangent), 1e-3);
    const VEXMathDirection along(at.first);
    const VEXMathVector bend = at.second - along * (at.second * along);
    // Squared speed over the part of the second derivative across the tangent is the radius of the
    // bend, which must equal the length of toCentre. The product below only checks that the curve
    // bends to that side.
    EXPECT_NEAR(at.first.SquareNorm() / bend.Norm(), toCentre.Norm(), 1e-2);
    EXPECT_GT(bend * toCentre, 0);
  }
};

} // namespace

TEST_F(CurveCreation, ControlPointsGiveTheDegreeThatTheirOrderAllows) {
  const struct {
    int points, level, maxOrder, degree, arcs;
  } cases[] = {{4, 5, 16, 3, 1}, {9, 0, 16, 5, 4},  {9, 5, 16, 8, 1}, {9, 5, 4, 3, 6},
               {9, 5, 1, 1, 8},  {17, 5, 0, 5, 12}, {2, 0, 0, 1, 1}};
  const VEXMathVector along(30, 60, 0), second(0, -90, 20);
  for (const auto& [points, level, maxOrder, degree, arcs] : cases) {
    configuration->SetModificationLevel(ModifCrvCreation, level);
    op.SetPoints(Row(points));
    op.SetMaxOrder(maxOrder);
    if (points > 5)
      op.SetTangentVector(points, along), op.SetCurvatureVector(points, second);
    VEXNurbsCurve* curve = Run();
    ASSERT_NE(curve, nullptr) << points << level;
    EXPECT_EQ(curve->GetKnotVector()->GetDegree(), degree);
    EXPECT_EQ(curve->GetNumberOfArcs(), arcs);
    const VEXCrvEvalResult end = Evaluate(curve, 1);
    EXPECT_LT(end.point.DistanceTo(At(points - 1)), 1e-9);
    if (points > 5) {
      // The derivative must agree in length as well as direction, unlike the other creation types,
      // where only the angle is compared.
      EXPECT_LT((end.first - along).Norm(), 1e-6) << degree;
    }
    // A curve of degree 1 has no second derivative that could be met.
    if (points > 5 && degree > 1) {
      EXPECT_LT((end.second - second).Norm(), 1e-6) << degree;
    }
  }
}

TEST_F(CurveCreation, ACurveThroughPointsBendsAsItIsTold) {
  // The two vectors are at right angles, as 1 * 40 - 2 * 20 = 0. The length of toCentre, about
  // 44.7, is the radius asked for.
  const VEXMathVector tangent(1, -2, 0), toCentre(40, 20, 0);
  op.SetCreationType(VEXKyThroughPoints);
  op.SetPoints(Row(7));
  op.SetTangentVector(1, tangent);
  op.SetCurvatureVector(1, toCentre);
  VEXNurbsCurve* curve = Run();
  ASSERT_NE(curve, nullptr);
  for (int i = 0; i < 7; ++i)
    EXPECT_LT(Miss(curve, i), 1e-6) << i;
  ExpectBend(Evaluate(curve, 0), tangent, toCentre);
}

TEST_F(CurveCreation, ACurveNearPointsKeepsToItsDeviationAndDemands) {
  const VEXMathVector tangent(1, 0.7, 0), toCentre(70, -100, 0);
  for (const int level : {0, 3, 4, 5}) {
    configuration->SetModificationLevel(ModifCrvCreation, level);
    op.SetCreationType(VEXKyNearPoints);
    op.SetPoints(Row(41));
    op.SetMaxDeviation(0.8);
    op.SetOrder(6);
    op.SetTangentVector(1, tangent);
    // Curvature is asked for only above level 0. That level comes first in the list, so no earlier
    // pass has set one.
    if (level > 0)
      op.SetCurvatureVector(1, toCentre);
    std::vector<double> deviations(41, 0.5);
    for (const bool imposed : {false, true}) {
      // A deviation of 0 imposes the point, so the curve must pass through the 14th and 31st; with
      // 0.1 they may be missed.
      deviations[13] = deviations[30] = imposed ? 0 : 0.1;
      op.SetDeviations(deviations.data());
      // Repeated in each pass, because imposed points can change the number of arcs that is kept.
      op.SetMaxNumberOfArcs(8);
      VEXNurbsCurve* curve = Run();
      ASSERT_NE(curve, nullptr) << level;
      EXPECT_EQ(curve->GetKnotVector()->GetDegree(), 5);
      double most = 0;
      for (int i = 0; i < 41; ++i)
        most = std::max(most, Miss(curve, i));
      EXPECT_LT(most, 0.8) << level << imposed;
      // Compared with the flag, so the check works both ways: without the zeros the curve must not
      // happen to hit both points.
      EXPECT_EQ(Miss(curve, 13) < 1e-6 && Miss(curve, 30) < 1e-6, imposed) << level;
      const VEXCrvEvalResult start = Evaluate(curve, 0);
      if (level > 0)
        ExpectBend(start, tangent, toCentre);
      else
        EXPECT_LT(start.first.GetAngleTo(tangent), 1e-6);
    }
  }
}

TEST_F(CurveCreation, ACurveNearPointsGoesStraightFromOneToTheNext) {
  struct Case {
    int points;
    VEXMathPoint (*at)(int i);
    bool isFree; // nothing else is set
    int arcs;
    bool hasTangents; // at every fifth point
    double length;
  };
  const Case cases[] = {
      {16, [](int i) { return VEXMathPoint(5 * i, 15 * std::sin(0.5 * i), 0); }, true, 0, false, 109},
      {21, [](int i) { return VEXMathPoint(std::min(5 * i, 50), 5 * std::max(0, i - 10), 0); }, false, 15, false, 100},
      {101, [](int i) { return VEXMathPoint(i, 15 * std::sin(0.07 * i), 0); }, false, 10, true, 125}};
  configuration->SetModificationLevel(ModifCrvCreation, 5);
  for (const Case& one : cases) {
    // A new operator for each row, so that order, deviation and tangents of one do not reach the
    // free case or the others.
    VEXKyCrvCreationOper curves(factory, &data);
    VEXMathSetOfPointsND row(3);
    for (int i = 0; i < one.points; ++i)
      row.AddPoint(one.at(i));
    curves.SetCreationType(VEXKyNearPoints);
    curves.SetPoints(row);
    if (!one.isFree)
      curves.SetOrder(6), curves.SetMaxDeviation(0.1), curves.SetMaxNumberOfArcs(one.arcs);
    // The slope is the derivative of the third row's height: 15 * 0.07 = 1.05 times the cosine.
    for (int i = 0; one.hasTangents && i < one.points; i += 5)
      curves.SetTangentVector(i + 1, {1, 1.05 * std::cos(0.07 * i), 0});
    curves.Run();
    ASSERT_NE(curves.GetResult(), nullptr) << one.points;
    VEXListPtrVEXCell edges;
    curves.GetResult()->GetAllCells(edges, 1);
    EXPECT_NEAR(static_cast<VEXEdge*>(edges[1])->GetLength(), one.length, 0.02 * one.length) << one.points;
  }
}

TEST_F(CurveCreation, TwoPointsAreEnoughForABend) {
  const VEXMathVector tangent(1, 2, 0), toCentre(40, -20, 0);
  for (const auto type : {VEXKyThroughPoints, VEXKyNearPoints}) {
    op.SetCreationType(type);
    op.SetPoints(Row(2));
    op.SetTangentVector(1, tangent);
    op.SetCurvatureVector(1, toCentre);
    VEXNurbsCurve* curve = Run();
    ASSERT_NE(curve, nullptr) << type;
    ExpectBend(Evaluate(curve, 0), tangent, toCentre);
    EXPECT_LT(Evaluate(curve, 1).point.DistanceTo(At(1)), 1e-6);
  }
}

TEST_F(CurveCreation, PointsDecideWhatIsKnownAtThem) {
  int arcs = 0;
  double deviation = 0;
  // The zeros are at the second and the last point. Only the former lies between the ends, which
  // fits the 2 arcs read below in place of the 5 asked for.
  const double deviations[] = {0.2, 0, 0.5, 0};
  op.SetPoints(Row(4));
  op.SetDeviations(deviations);
  op.SetMaxNumberOfArcs(5); // the imposed point decides
  op.GetMaxNumberOfArcs(arcs);
  op.GetMaxDeviation(deviation);
  EXPECT_EQ(arcs, 2);
  EXPECT_EQ(deviation, 0.5);

  const VEXMathVector known(1, 2, 3);
  VEXMathVector read;
  op.SetCurvatureVector(4, known);
  op.GetCurvatureVector(4, read);
  EXPECT_EQ(read, VEXMathVector()) << "only beside a tangent";
  op.SetTangentVector(4, known);
  for (const int outside : {0, 5, -1})
    op.SetTangentVector(outside, known), op.GetTangentVector(outside, read);
  EXPECT_EQ(read, VEXMathVector());
  // The curvature given before the tangent was kept and shows once a tangent is there, so the
  // order of the two setters does not matter.
  op.GetCurvatureVector(4, read);
  EXPECT_EQ(read, known);

  op.SetPoints(Row(3)); // what was known of the other points is gone
  op.SetMaxNumberOfArcs(5);
  op.GetMaxNumberOfArcs(arcs);
  EXPECT_EQ(arcs, 5);
  op.SetPoints(Row(4));
  // Emptied first, since it still holds the vector read above and the getter may leave it
  // untouched.
  read = {};
  op.GetTangentVector(4, read);
  EXPECT_EQ(read, VEXMathVector());
}

TEST_F(CurveCreation, NothingStaysOfWhatFails) {
  const VEXEventScope act;
  const int before = factory->GetNumberOfObjects();
  VEXMathSetOfPointsND dots(3);
  for (int i = 0; i < 5; ++i)
    dots.AddPoint(VEXMathPoint(1, 2, 3));
  for (const int level : {0, 5})
    for (const auto type : {VEXKyControlPoints, VEXKyThroughPoints, VEXKyNearPoints}) {
      configuration->SetModificationLevel(ModifCrvCreation, level);
      op.SetCreationType(type);
      op.SetPoints(Row(6));
      VEXNurbsCurve* curve = Run();
      ASSERT_NE(curve, nullptr);
      EraseBody(op.GetResult());
      // Erasing the body must bring the count back, so no auxiliary geometry may be left behind by
      // any creation type.
      EXPECT_EQ(factory->GetNumberOfObjects(), before) << type;
      for (const VEXMathSetOfPointsND& wrong : {Row(1), dots}) {
        op.SetPoints(wrong);
        try {
          op.Run();
        } catch (const VEXError&) {
          // An exception is accepted at level 0 only; at level 5 the same input must fail quietly.
          // Either way there is no result, not even the one from the run before.
          EXPECT_EQ(level, 0);
        }
        EXPECT_EQ(op.GetResult(), nullptr) << type << level;
        EXPECT_EQ(factory->GetNumberOfObjects(), before) << type;
      }
    }
  VEXKyCrvCreationOper nowhere(nullptr, nullptr);
  nowhere.SetPoints(Row(6));
  nowhere.Run();
  EXPECT_EQ(nowhere.GetResult(), nullptr);
}
