/*
 * Lays two sheets side by side, with a gap, slope or bend known by construction, and checks what
 * is measured along their common border. A pair of curves goes straight to VEXKyBorderOper, and in
 * some tests also through a connect checker to VEXKySurfCCKOper, so that both answers can be held
 * against each other. The border operator works on a pointer to its pair, so the pair has to
 * outlive it, and a change made to the pair shows in the next run. Other tests measure an edge
 * that ends above a face, and corners where one side shrinks almost to a point.
 */
#include "Joint.h"
#include "VEXKyBorderOper.h"
#include "VEXKyBorderVertexOper.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKySurfCCKOper.h"
#include "VEXKyTopologyServices.h"

namespace {

class Border : public Joint {
protected:
  /// Has any operator run.
  struct Check : VEXKySurfCCKOper {
    using VEXKySurfCCKOper::RunOperator;
    using VEXKySurfCCKOper::VEXKySurfCCKOper;
  };
  // The merged curve has to be built first, as the checker is made from it and its two end points.
  // It is removed only after the operator has answered, so the same pair can be measured again.
  // The first check is an EXPECT because gtest's ASSERT can't stand in a function that returns a
  // value.
  HRESULT RunAlong(VEXKyPairOfCurves& pair, Check& check) {
    EXPECT_TRUE(pair.UpdateMergedCurve(2));
    VEXEdgeCurve* merged = nullptr;
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    pair.GetMergedCurve(merged);
    pair.GetVerticesPointsOnEdgeCurve(start, end);
    short into1 = 1, into2 = 1;
    pair.GetOrientationMat1(into1), pair.GetOrientationMat2(into2);
    const auto checker =
        Own(VEXCreateConnectChecker(&factory, nullptr, merged, pair.GetSurface1(), pair.GetSurface2(), nullptr, nullptr,
                                    nullptr, nullptr, start, end, dynamic_cast<VEXPCurve*>(pair.GetCurve1()),
                                    dynamic_cast<VEXPCurve*>(pair.GetCurve2()), into1, into2, 1, 1));
    const HRESULT answer = check.RunOperator(checker.get());
    pair.RemoveMergedCurve();
    return answer;
  }
};

} // namespace

TEST_F(Border, TheWorstPlaceIsFoundBetweenManySamplesOnly) {
  // The gap is widest where the bulge adds to the lift: 0.1 + 0.15 = 0.25, at y = 2.
  VEXKyPairOfCurves pair = Pair(Make({.away = -1}), Make({.start = -3, .lift = 0.1, .bulge = 0.15}));
  Check check(&factory, &data);
  // Only 45 samples give a maximum above the largest sample; with the other numbers it equals a
  // sample exactly. 7 leaves just 5 samples. It comes last, so the reused check also has to go
  // back from 45 to fewer.
  for (const int number : {5, 15, 30, 45, 7}) {
    VEXKyBorderOper border(&pair);
    border.SetNumberOfPoints(number), check.SetNumberOfPoints(number);
    const int before = factory.GetNumberOfObjects();
    ASSERT_EQ(border.Run(), 1) << number;
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
    ASSERT_EQ(RunAlong(pair, check), S_OK);
    double gap = 0, same = 0, best = 0, at[3], across[3];
    border.GetMaxGap(gap), check.GetMaxGap(same);
    border.GetMaxGapPoint1(at), border.GetMaxGapPoint2(across);
    for (int i = 0; i < 45; ++i) {
      // Starts at 0 in each round, so an index past the last sample passes only if nothing
      // positive is written for it.
      double sample = 0;
      border.GetGap(i, sample);
      EXPECT_EQ(sample > 0, i < (number == 7 ? 5 : number));
      best = std::max(best, sample);
    }
    EXPECT_NEAR(gap, same, 1e-9);
    EXPECT_NEAR(VEXMathPoint(at).DistanceTo(VEXMathPoint(across)), gap, 1e-9);
    if (number == 45) {
      EXPECT_NEAR(gap, 0.25, 1e-9);
      EXPECT_NEAR(at[1], 2, 1e-3);
      EXPECT_LT(best, gap);
    } else {
      EXPECT_EQ(gap, best);
    }
  }
}

TEST_F(Border, AnglesAreFoldedOnRequest) {
  const Sheet first = Make({.bend = 0.1, .away = -1});
  // A slope of √3 leans the sheet by atan(√3) = 60°. Laid to the same side as the first sheet it
  // makes 180 - 60 = 120°, which folds to 60°. Opposite bends leave the sheets smooth, but turn
  // the curvature combs against each other: 180°, folded 0°.
  const struct {
    Shape second;
    double angle, folded, comb, foldedComb;
    int convexity;
  } cases[] = {{{.bend = 0.1}, 0, 0, 0, 0, 1},
               {{.bend = -0.1}, 0, 0, 180, 0, 0},
               {{.slope = std::sqrt(3.0), .bend = 0.1, .away = -1}, 120, 60, 60, 60, 0},
               {{.slope = std::sqrt(3.0), .bend = 0.1}, 60, 60, 60, 60, 1}};
  for (const auto& c : cases) {
    VEXKyPairOfCurves pair = Pair(first, Make(c.second));
    VEXKyBorderOper border(&pair);
    Check check(&factory, &data);
    ASSERT_EQ(border.Run(), 1);
    ASSERT_EQ(RunAlong(pair, check), S_OK);
    double angle[4] = {}, comb[4] = {};
    // 9 is neither of the expected values, so a convexity that isn't written fails.
    unsigned char convexity = 9;
    border.GetMaxAngle(angle[0], 0), border.GetMinAngle(angle[1], 1);
    check.GetAngle(2, angle[2], 0), check.GetAngle(2, angle[3], 1);
    border.GetMaxCurvatureCombAngle(comb[0], 0), border.GetCurvatureCombAngle(2, comb[1], 1); // never folded
    check.GetMaxCurvatureCombAngle(comb[2], 0), check.GetCurvatureCombAngle(2, comb[3], 1);
    border.GetConvexity(2, convexity);
    // The odd entries were asked for with folding. Among the combs only entry 3 comes out folded,
    // since entry 1 is from the border operator.
    for (int i = 0; i < 4; ++i) {
      EXPECT_NEAR(angle[i], i % 2 ? c.folded : c.angle, 1e-3) << c.angle;
      EXPECT_NEAR(comb[i], i == 3 ? c.foldedComb : c.comb, 1e-3) << c.angle;
    }
    EXPECT_EQ(convexity, c.convexity) << c.angle;
    double at[3], tip[3];
    // The second point stands off the first by the angle in degrees taken as a length, so 120°
    // folded gives a distance of 60.
    border.GetAnglePoint1(2, at), border.GetAnglePoint2(2, tip, 1);
    EXPECT_NEAR(VEXMathPoint(at).DistanceTo(VEXMathPoint(tip)), c.folded, 1e-3);
  }
}

/// Each pair runs together until its gap reaches the tolerance, which is no gap above it.
TEST_F(Border, WhereBordersPartTheyHaveNoGapAboveTheTolerance) {
  for (int i = 0; i < 20; ++i) {
    // The bulges grow from 0.5 to 0.5 + 0.037 * 19 = 1.203, yet each pair has to report the same
    // 0.3.
    VEXKyPairOfCurves pair = Pair(Make({.away = -1}), Make({.bulge = 0.5 + 0.037 * i}));
    VEXKyBorderOper border(&pair);
    EXPECT_EQ(border.Run(), 1) << i;
    double gap = 0;
    border.GetMaxGap(gap);
    EXPECT_NEAR(gap, 0.3, 1e-6) << i;
  }
}

TEST_F(Border, ATubeGoesOnSmoothlyAcrossItsSeam) {
  VEXLine* line = factory.CreateLine(VEXMathPoint(10, 0, 0), VEXMathPoint(10, 0, 20));
  line->SetLimits({line->CreateParam(0), line->CreateParam(20)});
  VEXSurface* tube = factory.CreateRevolution(line, {VEXMathPoint(0, 0, 0), VEXMathDirection(0, 0, 1)}, VEX2PI);
  VEXSurLimits limits;
  tube->GetLimits(limits);
  const VEXBody* body = Run(VEXCreateTopSkin(&factory, &data, tube, limits));
  auto* face = dynamic_cast<VEXFace*>(All(body, 2)[1]);
  int seams = 0;
  for (VEXCell* cell : All(body, 1)) {
    auto* edge = dynamic_cast<VEXEdge*>(cell);
    // Asks for the edge's curve on the face in both directions. Only along the seam does the face
    // lie on both sides, which gives two different curves; an edge that borders it once is
    // skipped.
    const Sheet sides[] = {{face, edge, edge->GetPCurve(face, 1)}, {face, edge, edge->GetPCurve(face, -1)}};
    if (sides[0].curve == sides[1].curve)
      continue;
    ++seams;
    VEXKyPairOfCurves pair = Pair(sides[0], sides[1]);
    VEXKyBorderOper border(&pair);
    ASSERT_EQ(border.Run(), 1);
    double angle = -1;
    border.GetMaxAngle(angle);
    EXPECT_EQ(angle, 0);
  }
  // Without this count the test would also pass if no seam were found and nothing measured.
  EXPECT_EQ(seams, 1);
}

TEST_F(Border, WithoutBothFacesNothingIsMeasured) {
  const Sheet first = Make({.away = -1}), second = Make({.lift = 0.2});
  VEXKyPairOfCurves pair = Pair(first, second);
  pair.SetEdgeAndFace2(second.edge, nullptr);
  VEXKyBorderOper border(&pair);
  EXPECT_EQ(border.Run(), 0);
  // The same operator has to succeed once the face is back, so the failed run must not stick.
  pair.SetEdgeAndFace2(second.edge, second.face);
  EXPECT_EQ(border.Run(), 1);
  EXPECT_EQ(VEXKyBorderOper(nullptr).Run(), 0);
}

TEST_F(Border, ACheckRunsNoOtherOperatorAndForgetsWhatItHad) {
  VEXKyPairOfCurves pair = Pair(Make({.away = -1}), Make({.lift = 0.2}));
  Check check(&factory, &data), other(&factory, &data);
  // Neither null nor an operator of another kind may run. Each round first gets a good result, so
  // that there is something to forget.
  for (VEXHDKOperator* wrong : {static_cast<VEXHDKOperator*>(nullptr), static_cast<VEXHDKOperator*>(&other)}) {
    ASSERT_EQ(RunAlong(pair, check), S_OK);
    double gap = 9;
    check.GetGap(0, gap);
    EXPECT_NEAR(gap, 0.2, 1e-6);
    EXPECT_EQ(check.RunOperator(wrong), E_FAIL);
    // The assignment yields gap itself, so it is reset and passed in one go. The call succeeds,
    // yet the 9 stays, as no sample is left.
    EXPECT_EQ(check.GetGap(0, gap = 9), S_OK);
    EXPECT_EQ(gap, 9);
  }
  EXPECT_EQ(check.SetNeighborsTolerance(1), E_NOTIMPL);
  EXPECT_STREQ(check.GetClassNameW(), "VEXKySurfCCKOper");
}

TEST_F(Border, AnEdgeIsMeasuredAtTheEndNearerToTheFace) {
  const Sheet sheet = Make({.turn = 4});
  // From near to far it goes 10√3 across and 10 up, which is atan(1/√3) = 30° to the sheet.
  const VEXMathPoint near(15, 5, 0.2), far(15 + 10 * std::sqrt(3.0), 5, 10.2);
  for (const bool isBack : {false, true}) {
    const VEXBody* line = isBack ? Line(far, near) : Line(near, far);
    VEXKyBorderVertexOper meeting(sheet.face, dynamic_cast<VEXEdge*>(All(line, 1)[1]));
    const int before = factory.GetNumberOfObjects();
    ASSERT_EQ(meeting.Run(), 1);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
    EXPECT_NEAR(meeting.GetDistance(), 0.2, 1e-9);
    EXPECT_NEAR(meeting.GetAngle(), 30, 1e-6);
    EXPECT_EQ(meeting.GetCurvature(), 0);
    EXPECT_NEAR(meeting.GetPoint().DistanceTo(near), 0, 1e-9);
    VEXMathVector tangent;
    meeting.GetTangentVector(tangent);
    // The tangent follows the edge's own direction, not the way from the face, so it points down
    // when the line is drawn from far to near.
    EXPECT_EQ(tangent.z > 0, !isBack);
  }
  VEXKyBorderVertexOper half(sheet.face, nullptr);
  VEXFace* face = sheet.face;
  VEXEdge* edge = sheet.edge;
  // Both start out set, so this shows that a pair without an edge hands back neither, not even the
  // face it was given.
  half.GetPairOfSurfaceCrv(face, edge);
  EXPECT_FALSE(face || edge || half.Run());
  EXPECT_EQ(half.SetTypeOfEvaluation(4), S_OK);
  EXPECT_EQ(half.SetTypeOfEvaluation(5), E_FAIL);
}

TEST_F(Border, TheCurvesOfEdgesServeAsWellAsThoseOnSurfaces) {
  for (int turn = 0; turn < 8; ++turn) {
    // The turns add up to 7, so the two sheets never have the same one.
    const Sheet first = Make({.turn = 7 - turn, .away = -1}), second = Make({.lift = 0.1, .slope = 0.1, .turn = turn});
    VEXKyPairOfCurves pair = Pair(first, second);
    pair.SetCurve1(first.edge->GetCurve()), pair.SetCurve2(second.edge->GetCurve());
    pair.SetEdgeAndFace1(first.edge, first.face), pair.SetEdgeAndFace2(second.edge, second.face);
    VEXKyBorderOper border(&pair);
    ASSERT_EQ(border.Run(), 1);
    double angle = 0;
    border.GetMaxAngle(angle);
    EXPECT_NEAR(angle, std::atan(0.1) * VEXRadianToDegree, 1e-3) << turn;
  }
}

/// A side that was drawn together is seldom exactly a point.
TEST_F(Border, ACornerThatIsNearlyAPointHasTheNormalBesideIt) {
  // The short side bows upwards, with its control points at heights 0, 8/9, 8/9 and 0 times the
  // width. Its tangent at the corner is (0, 1, 8/3) times the width, so the normal there leans by
  // atan(8/3), about 69°, however small the width is. At 0 there is no normal at all. Everywhere
  // else both sheets are flat, so the angle should stay near 0.
  for (const double width : {0.0, 1e-7, 1e-6, 1e-5, 1e-4}) {
    const auto sheet = [&](int way) {
      VEXMathGridOfPoints poles(4, 4);
      for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j) {
          const double u = i / 3.0, v = j / 3.0;
          poles(i, j) = {30 * v, way * 20 * u * (way < 0 ? 1 : v), 0};
          if (j == 0 && way > 0)
            poles(i, j) = {0, width * u, 4 * width * u * (1 - u)};
        }
      VEXFace* face = nullptr;
      CreateFaceFromSurface(&factory, factory.CreateNurbsSurface(VEXKnotVector(3), VEXKnotVector(3), 0, poles, nullptr),
                            face);
      Sheet made{face, nullptr, nullptr};
      // The common border runs from (0, 0, 0) to (30, 0, 0) and is known by its middle, whatever
      // the order of the borders.
      for (const VEXCellIterator::Entry& border : face->GetBorders()) {
        VEXMathPoint middle;
        border.cell->GetCentre(middle);
        if (middle.DistanceTo({15, 0, 0}) < 1e-3)
          made.edge = static_cast<VEXEdge*>(border.cell);
      }
      made.curve = made.edge->GetPCurve(face);
      return made;
    };
    VEXKyPairOfCurves pair = Pair(sheet(1), sheet(-1));
    VEXKyBorderOper border(&pair);
    border.SetNumberOfPoints(15);
    ASSERT_EQ(border.Run(), 1) << width;
    double angle = 90;
    border.GetMaxAngle(angle, 1);
    EXPECT_LE(angle, width > 1e-5 ? 0.2 : 0.1) << width;
    VEXKyConnectCheckerLightOper quick(pair);
    quick.Run();
    EXPECT_LE(quick.GetAngle(), 0.2) << width;
  }
}
