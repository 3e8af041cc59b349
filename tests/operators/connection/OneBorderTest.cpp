/*
 * Checks the operator that measures how two neighbouring borders fit: distance, angle, curvature
 * and share of overlap. A pair of curves with its surfaces goes in, a level picks the way of
 * measuring, and Run answers 1 or 0. Level 0 yields mean values even beyond the tolerance of the
 * pair; levels 1 and 2 yield extremes and values for each sample, and level 2 fails beyond the
 * tolerance. Getters tell about the last run only, so they have to be read before the next one.
 */
#include "Joint.h"
#include "VEXKernelBridge.h"
#include "VEXKyOneBorderOper.h"
#include "VEXKySoftwareModifications.h"
#include "host/modeler/topology/Bodies.h"

namespace {

class OneBorder : public Joint {
protected:
  // Each value starts at 9, which no test expects of a measurement, so a getter that writes
  // nothing is noticed. Index 0 holds the least and index 1 the greatest value.
  struct Extremes {
    double gap[2] = {9, 9}, angle[2] = {9, 9}, curvature[2] = {9, 9};
    explicit Extremes(const VEXKyOneBorderOper& border) {
      border.GetMinGap(gap[0]), border.GetMaxGap(gap[1]);
      border.GetMinAngle(angle[0]), border.GetMaxAngle(angle[1]);
      border.GetMinCurvature(curvature[0]), border.GetMaxCurvature(curvature[1]);
    }
  };
  /// The end of a tube of radius 10 along y, or of a part of it, that begins somewhere.
  Sheet TubeEnd(double from, double to, double seam, double at, double angle = VEX2PI) {
    const gp_Ax2 place(gp_Pnt(0, from, 0), gp::DY(), gp_Dir(std::cos(seam), 0, std::sin(seam)));
    const TopoDS_Shape tube = BRepPrimAPI_MakeCylinder(place, 10, to - from, angle).Shape();
    const VEXBody* body = VEXBodyOf(&factory, TopExp_Explorer(tube, TopAbs_FACE).Current());
    auto* face = dynamic_cast<VEXFace*>(All(body, 2)[1]);
    for (VEXCell* cell : All(body, 1)) {
      auto* edge = dynamic_cast<VEXEdge*>(cell);
      // Both ends must lie at the height asked for. This leaves out the straight sides, which have
      // only one end there, and takes a full circle, whose two ends are one vertex.
      if (std::abs(edge->GetStartVertex()->GetMathPoint().y - at) +
              std::abs(edge->GetEndVertex()->GetMathPoint().y - at) <
          1e-9)
        return {face, edge, edge->GetPCurve(face)};
    }
    throw VEXError("A tube without end");
  }
};

} // namespace

TEST_F(OneBorder, ReadsAlikeWhicheverWayItsSheetsRun) {
  const Sheet first[] = {Make({.bend = 0.1, .away = -1}), Make({.bend = 0.1, .turn = 7, .away = -1})};
  // The tilt is atan(0.1), about 5.71 degrees. The slope of 0.1 lowers the second curvature from
  // 0.3 to about 0.2956, while the first border has slope 0 and keeps 0.1. The relative difference
  // expected below is then 2 * 0.1956 / 0.3956, about 0.989.
  const double degrees = std::atan(0.1) * VEXRadianToDegree, bent = 0.3 / std::pow(1.01, 1.5);
  for (int turn = 0; turn < 8; ++turn) {
    const Shape shape{.start = 4, .length = 20, .lift = 0.2, .slope = 0.1, .bend = 0.3, .turn = turn};
    VEXKyPairOfCurves pair = Pair(first[turn % 2], Make(shape));
    VEXKyOneBorderOper border(&pair);
    const int before = factory.GetNumberOfObjects();
    for (short level = 0; level < 3; ++level) {
      border.SetLevelModifCCKOpe(level);
      ASSERT_EQ(border.Run(), 1) << turn;
      if (level == 0) {
        EXPECT_NEAR(border.GetMeanDistance(), 0.2, 1e-6) << turn;
        EXPECT_NEAR(border.GetMeanAngle(), degrees, 1e-3) << turn;
        EXPECT_NEAR(border.GetOverlappingRate(), 0.6, 1e-3) << turn;
        EXPECT_NEAR(border.GetMeanBorderDirectionDifference(), 0, 1e-3) << turn;
        continue;
      }
      const Extremes extremes(border);
      for (int i = 0; i < 2; ++i) {
        EXPECT_NEAR(extremes.gap[i], 0.2, 1e-6) << turn;
        EXPECT_NEAR(extremes.angle[i], degrees, 1e-3) << turn;
        EXPECT_NEAR(extremes.curvature[i], 2 * (bent - 0.1) / (bent + 0.1), 1e-3) << turn;
      }
      double on[3], across[3];
      border.GetGapPoint1(7, on), border.GetGapPoint2(7, across);
      EXPECT_NEAR(across[2] - on[2], 0.2, 1e-6);
      EXPECT_EQ(border.GetMeanDistance(), -1);             // of the other way
      EXPECT_NEAR(border.GetOverlappingRate(), 0.6, 1e-3); // by the samples, which remain
    }
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
  }
}

TEST_F(OneBorder, WhatComesFromRoundingIsNothing) {
  // Half a thousandth of gap and about 0.0057 degrees of tilt have to come out as exactly 0, and
  // the two points of the greatest gap have to fall together.
  VEXKyPairOfCurves pair = Pair(Make({.away = -1}), Make({.lift = 0.0005, .slope = 0.0001}));
  VEXKyOneBorderOper border(&pair);
  border.SetLevelModifCCKOpe(2);
  ASSERT_TRUE(border.Run());
  const Extremes extremes(border);
  double on[3], across[3], sample = 9;
  border.GetMaxGapPoint1(on), border.GetMaxGapPoint2(across), border.GetAngle(29, sample);
  EXPECT_EQ(extremes.gap[1], 0);
  EXPECT_EQ(extremes.angle[1], 0);
  EXPECT_EQ(sample, 0);
  EXPECT_TRUE(std::equal(on, on + 3, across));
  border.GetAngle(30, sample = 9); // no such sample
  EXPECT_EQ(sample, 9);
}

TEST_F(OneBorder, AClosedBorderIsMeasuredAllRound) {
  // The gap is 0.1, so one tolerance spans it and the other doesn't, yet the results must agree. A
  // seam of 2 radians keeps the closing points of the two circles apart.
  for (const double tolerance : {0.3, 0.05})
    for (const double seam : {0.0, 2.0}) {
      VEXKyPairOfCurves pair = Pair(TubeEnd(0, 20, 0, 20), TubeEnd(20.1, 40, seam, 20.1), tolerance);
      VEXKyOneBorderOper border(&pair);
      ASSERT_TRUE(border.Run()) << tolerance << " " << seam;
      EXPECT_NEAR(border.GetMeanDistance(), 0.1, 1e-6);
      EXPECT_NEAR(border.GetMeanAngle(), 0, 1e-3);
      EXPECT_NEAR(border.GetOverlappingRate(), 1, 0.01);
    }
}

/// A half tube that lies over the seam of a whole one, or beside it, drawn in either order.
TEST_F(OneBorder, ASeamPartsNoBorder) {
  for (const double gap : {0.1, 0.4})
    for (int seam = 0; seam < 6; ++seam)
      for (const bool isHalfFirst : {false, true}) {
        // The six starts lie 60 degrees apart: with two of them the half crosses the seam of the
        // whole tube, with two it begins or ends there, and with two it stays clear.
        const Sheet whole = TubeEnd(0, 20, 0, 20), half = TubeEnd(20 + gap, 40, seam * VEXPI / 3, 20 + gap, VEXPI);
        VEXKyPairOfCurves pair = isHalfFirst ? Pair(half, whole) : Pair(whole, half);
        VEXKyOneBorderOper border(&pair);
        ASSERT_TRUE(border.Run()) << seam << isHalfFirst;
        EXPECT_NEAR(border.GetMeanDistance(), gap, 1e-6) << seam << isHalfFirst;
        EXPECT_NEAR(border.GetOverlappingRate(), 1, 0.01) << seam << isHalfFirst;
        VEXMathPoint last;
        // Adds up the chords between the 30 samples. A jump across the tube at the seam would push
        // the sum far beyond the half circle of 31.42; without one, 29 even chords come to about
        // 31.40, within the 0.1 allowed.
        double length = 0;
        for (int i = 0; i < 30; ++i) {
          const VEXMathPoint next(border.GetSetOfPoints()->GetCoord() + 3 * i);
          length += i ? next.DistanceTo(last) : 0;
          last = next;
        }
        EXPECT_NEAR(length, 10 * VEXPI, 0.1) << seam << isHalfFirst;
      }
}

/// Neither merged curve nor tolerance decides what is sampled.
TEST_F(OneBorder, BordersThatLieApartAreSampledWhereTheyFaceEachOther) {
  // The last two values bound the stretch shared with the first border, which runs from 0 to 10.
  // Equal values mean that nothing is shared and Run has to answer 0.
  const struct {
    double start, length, from, to;
  } cases[] = {{4, 20, 4, 10}, {-5, 8, 0, 3}, {2, 5, 2, 7}, {-5, 30, 0, 10}, {12, 5, 0, 0}};
  for (const auto& c : cases)
    for (int turn = 0; turn < 4; ++turn) {
      VEXKyPairOfCurves pair = Pair(Make({.turn = turn / 2 * 2, .away = -1}),
                                    Make({.start = c.start, .length = c.length, .lift = 3, .turn = turn}));
      VEXKyOneBorderOper border(&pair);
      EXPECT_EQ(border.Run(), c.from < c.to);
      if (c.from == c.to)
        continue;
      const double* samples = border.GetSetOfPoints()->GetCoord();
      // The samples may run along y either way, so the first and the last of the 30 are put in
      // order before they are compared.
      const auto [low, high] = std::minmax(samples[1], samples[3 * 29 + 1]);
      EXPECT_NEAR(low, c.from, 1e-6);
      EXPECT_NEAR(high, c.to, 1e-6);
      EXPECT_NEAR(border.GetMeanDistance(), 3, 1e-6);
      double on[3], across[3];
      border.GetDistanceMaxLocation(on, across);
      EXPECT_NEAR(across[2] - on[2], 3, 1e-6);
    }
}

TEST_F(OneBorder, ARunThatFailsLeavesNothingOfTheOneBefore) {
  const Sheet sheet = Make({.away = -1}), near = Make({.lift = 0.2}), far = Make({.lift = 0.4});
  VEXKyPairOfCurves good = Pair(sheet, near), apart = Pair(sheet, far), bare(sheet.curve, near.curve);
  bare.SetNeighborsTolerance(0.3); // no surfaces
  VEXKyOneBorderOper border(&good);
  // One pair is 0.4 apart with a tolerance of 0.3, the other lacks its surfaces. Each follows a
  // good run, whose gap of 0.2 must give way to 0.
  for (VEXKyPairOfCurves* bad : {&apart, &bare}) {
    border.SetLevelModifCCKOpe(2);
    border.SetPairOfCurves(&good);
    EXPECT_EQ(border.Run(), 1);
    border.SetPairOfCurves(bad);
    EXPECT_EQ(border.Run(), 0);
    EXPECT_EQ(Extremes(border).gap[1], 0);
  }
  border.SetLevelModifCCKOpe(0);
  EXPECT_EQ(border.Run(), 0);
  EXPECT_EQ(border.GetMeanDistance(), -1);
  border.SetPairOfCurves(&good);
  border.SetLevelModifCCKOpe(2);
  EXPECT_EQ(border.Run(), 1);
  border.SetLevelModifCCKOpe(0);
  EXPECT_EQ(border.Run(), 1);
  double gap = 9;
  border.GetGap(0, gap);
  EXPECT_EQ(gap, 9); // samples are those of the last run
  border.SetNumberOfPoints(1);
  EXPECT_EQ(border.Run(), 0);
  EXPECT_EQ(VEXKyOneBorderOper(nullptr).Run(), 0);
}

TEST_F(OneBorder, AConfigurationTellsTheLevel) {
  VEXKyPairOfCurves pair = Pair(Make({.away = -1}), Make({.lift = 0.2}));
  const auto configuration = VEXSoftwareConfiguration_var::Take(new VEXSoftwareConfiguration);
  VEXKyOneBorderOper border(&pair);
  border.SetSoftwareConfiguration(configuration);
  EXPECT_EQ(border.Run(), 1);
  short level = 0;
  border.GetLevelModifCCKOpe(level);
  EXPECT_EQ(level, ModifOneBorder.GetCurrentLevel());
  // A greatest gap of 0.2 shows that the level taken from the configuration measures by samples.
  EXPECT_NEAR(Extremes(border).gap[1], 0.2, 1e-6);
}
