/*
 * Checks the pairs that record which two borders or wire ends belong together, above all the
 * merged curve that stands for the stretch two curves share. A pair needs both curves and a
 * tolerance before UpdateMergedCurve can work out that curve and its end points; a level settles
 * which part is taken if there are several. Merge wraps this for most tests and takes the curve
 * away again. The remaining tests cover equality and the signs that relate curves and surfaces to
 * the material.
 */
#include "Joint.h"
#include "VEXKyPairOfVertices.h"

namespace {

class Pairs : public Joint {
protected:
  VEXCurve* Polyline(const std::vector<VEXMathPoint>& corners) {
    const int number = static_cast<int>(corners.size());
    return factory.CreateNurbsCurve(VEXKnotVector(1, 0, number - 1), 0, {number, corners.data()}, nullptr);
  }
  // The ends stay empty if nothing was merged, so a test has to assert the answer before it
  // indexes them.
  struct Merged {
    int answer;
    std::vector<double> ends; // along y, in rising order
  };
  /// Merging leaves nothing behind.
  Merged Merge(VEXKyPairOfCurves& pair, short level) {
    const int before = factory.GetNumberOfObjects();
    Merged merged{pair.UpdateMergedCurve(level), {}};
    VEXEdgeCurve* curve = nullptr;
    VEXPointOnEdgeCurve *start = nullptr, *end = nullptr;
    pair.GetMergedCurve(curve);
    pair.GetVerticesPointsOnEdgeCurve(start, end);
    EXPECT_EQ(merged.answer, curve && start && end);
    // The positions are copied before the removal below, because the end points have to go along
    // with the curve for the object count to match.
    if (curve)
      merged.ends = {start->GetMathPoint().y, end->GetMathPoint().y};
    std::sort(merged.ends.begin(), merged.ends.end());
    pair.RemoveMergedCurve();
    pair.GetMergedCurve(curve);
    EXPECT_FALSE(curve);
    EXPECT_EQ(factory.GetNumberOfObjects(), before);
    return merged;
  }
};

} // namespace

TEST_F(Pairs, TheOrientationPointsIntoTheFace) {
  for (int turn = 0; turn < 8; ++turn)
    for (const int away : {1, -1}) {
      const Sheet sheet = Make({.turn = turn, .away = away});
      VEXKyPairOfCurves pair = Pair(sheet, sheet);
      short first = 0, second = 0, ofCurve = 0, onSurface = 0;
      pair.GetOrientationMat1(first);
      pair.GetOrientationMat2(second);
      pair.GetOrientationCrv1(ofCurve);
      pair.GetOrientationSurf1Face1(onSurface);
      VEXCrvParam at;
      pair.GetStartLimitCurve1(at);
      VEXSurParam there;
      sheet.curve->EvalParam(at, there);
      VEXMathDirection normal;
      ASSERT_TRUE(sheet.face->GetSurface()->EvalNormal(there, normal));
      // The normal is that of the surface, so a face that is the wrong side up doesn't change the
      // sign wanted here. With the normal along +z and the curve along +y the product points to
      // -x, and a sheet that lies towards greater x then needs -1.
      const VEXMathVector into = (VEXMathVector(normal) ^ sheet.curve->EvalFirstDeriv(at)) * first;
      EXPECT_GT(into.x * away, 0) << turn;
      EXPECT_EQ(first, second) << turn;
      EXPECT_EQ(first, ofCurve) << turn;
      EXPECT_EQ(onSurface, turn & 4 ? -1 : 1) << turn;

      // Without a face there is no side to tell, so the orientation falls back to 1, while the
      // edge is kept.
      pair.SetEdgeAndFace1(sheet.edge, nullptr);
      pair.GetOrientationMat1(first);
      VEXEdge* edge = nullptr;
      pair.GetEdge1(edge);
      EXPECT_EQ(first, 1);
      EXPECT_EQ(edge, sheet.edge);
    }
}

TEST_F(Pairs, OneCurveStandsForTheCommonPart) {
  const Sheet sheet = Make({.away = -1});
  for (int turn = 0; turn < 4; ++turn)
    for (short level = 0; level < 3; ++level) {
      VEXKyPairOfCurves pair = Pair(sheet, Make({.start = 4, .length = 20, .lift = 0.2, .turn = turn}));
      const Merged merged = Merge(pair, level);
      ASSERT_TRUE(merged.answer);
      EXPECT_NEAR(merged.ends[0], 4, 0.001);
      EXPECT_NEAR(merged.ends[1], 10, 0.001);
    }
  VEXKyPairOfCurves apart = Pair(sheet, Make({.lift = 0.4})), untold(sheet.curve, sheet.curve),
                    half(sheet.curve, nullptr);
  EXPECT_FALSE(Merge(apart, 2).answer);
  untold.SetMergedCurve(nullptr, 0.3); // does not count as a tolerance
  EXPECT_FALSE(Merge(untold, 2).answer);
  untold.SetNeighborsTolerance(0.3);
  EXPECT_TRUE(Merge(untold, 2).answer);
  half.SetNeighborsTolerance(0.3);
  EXPECT_FALSE(Merge(half, 2).answer);
}

TEST_F(Pairs, RoundingLosesNoPieceOfABorder) {
  const VEXMathPoint poles[] = {{0, 0, 0}, {3, 40, 0}, {0, 70, 9}, {0, 100, 0}};
  VEXNurbsCurve* curve = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, poles}, nullptr);
  // With its poles reversed the same curve runs the other way: the point at t on one lies at 1 - t
  // on the other.
  const VEXMathPoint backwards[] = {poles[3], poles[2], poles[1], poles[0]};
  VEXNurbsCurve* back = factory.CreateNurbsCurve(VEXKnotVector(3), 0, {4, backwards}, nullptr);
  VEXKyPairOfCurves pair(curve, back);
  pair.SetNeighborsTolerance(0.3);
  for (int i = 0; i < 60; ++i) {
    // Each window covers 0.11 of the range and moves on by 1/67, the last one ending near 0.99.
    // Since 1 - from is rounded, the limits of the two curves may differ in their last digits, and
    // this must not lose the common part.
    const double from = i / 67.0, to = from + 0.11;
    pair.SetStartLimitCurve1(curve->CreateParam(from));
    pair.SetEndLimitCurve1(curve->CreateParam(to));
    pair.SetStartLimitCurve2(back->CreateParam(1 - from));
    pair.SetEndLimitCurve2(back->CreateParam(1 - to));
    EXPECT_TRUE(Merge(pair, 0).answer) << i;
  }
}

/// The first curve runs longest along the straight part of the second, which has its longest way in the zigzag.
TEST_F(Pairs, PartsThatDontCoverEachOtherAreLeftToTheLevel) {
  // The peak at x = 5 leaves the tolerance and splits the common part in two. Along the straight
  // line the lower part is longer, about 10 against 9; along the zigzag the upper one is, about 13
  // against 10. Level 0 refuses to choose, level 1 goes by the second curve and level 2 by the
  // first.
  std::vector<VEXMathPoint> zigzag{{0, 0, 0}, {0, 10, 0}, {5, 11, 0}, {0, 12, 0}};
  for (int i = 0; i < 18; ++i)
    zigzag.emplace_back(i % 2 ? 0.25 : -0.25, 12.5 + 0.5 * i, 0);
  VEXKyPairOfCurves pair(Polyline({{0, 0, 0}, {0, 21, 0}}), Polyline(zigzag));
  pair.SetNeighborsTolerance(0.3);
  EXPECT_FALSE(Merge(pair, 0).answer);
  const Merged second = Merge(pair, 1), first = Merge(pair, 2);
  ASSERT_TRUE(first.answer && second.answer);
  EXPECT_NEAR(first.ends[0], 0, 0.01);
  EXPECT_NEAR(second.ends[1], 21, 0.01);
}

/// Whole circles, and an arc over the seam, with any start and sense.
TEST_F(Pairs, ASeamPartsNoCommonCurve) {
  const auto arc = [&](int from, int to) { // degrees
    std::vector<VEXMathPoint> corners;
    // The steps must land exactly on the last angle or the loop doesn't end, so the two angles
    // have to differ by a multiple of 3.
    for (int at = from; at != to; at += from < to ? 3 : -3)
      corners.emplace_back(10 * std::cos(at / VEXRadianToDegree), 10 * std::sin(at / VEXRadianToDegree), 0);
    corners.emplace_back(10 * std::cos(to / VEXRadianToDegree), 10 * std::sin(to / VEXRadianToDegree), 0);
    return Polyline(corners);
  };
  // With a radius of 10 the whole circle is 62.8 long and 90 degrees are 15.7. If the arc from -60
  // to 30 were cut at the seam, its longer piece would have only 10.5.
  const struct {
    int from, to;
    double length;
  } cases[] = {{0, 360, 62.8}, {90, 450, 62.8}, {270, -90, 62.8}, {-60, 30, 15.7}, {30, -60, 15.7}, {0, 90, 15.7}};
  for (const auto& c : cases)
    for (const bool isWholeFirst : {true, false})
      for (short level = 0; level < 3; ++level) {
        VEXCurve *whole = arc(0, 360), *part = arc(c.from, c.to);
        VEXKyPairOfCurves pair(isWholeFirst ? whole : part, isWholeFirst ? part : whole);
        pair.SetNeighborsTolerance(0.1);
        ASSERT_EQ(pair.UpdateMergedCurve(level), 1) << c.from << " " << c.to << " " << level;
        VEXEdgeCurve* common = nullptr;
        pair.GetMergedCurve(common);
        VEXCrvLimits limits;
        common->GetLimits(limits);
        double length = 0;
        for (int i = 0; i < 90; ++i) {
          VEXCrvParam here, next;
          here.SetParam(i / 90.0, limits), next.SetParam((i + 1) / 90.0, limits);
          length += common->EvalPoint(here).DistanceTo(common->EvalPoint(next));
        }
        EXPECT_NEAR(length, c.length, 0.1) << c.from << " " << c.to << " " << level;
        pair.RemoveMergedCurve();
      }
}

TEST_F(Pairs, EqualWhateverTheOrder) {
  VEXCurve *a = Polyline({{0, 0, 0}, {0, 21, 0}}), *b = Polyline({{0, 1, 0}, {0, 21, 0}});
  // The limit goes with its curve, whichever place that has in the pair. The third pair keeps its
  // full limits and so must differ from the first.
  VEXKyPairOfCurves pair(a, b), crossed(b, a), shorter(a, b);
  pair.SetEndLimitCurve1(a->CreateParam(0.5));
  crossed.SetEndLimitCurve2(a->CreateParam(0.5));
  EXPECT_TRUE(pair.IsEqualTo(&crossed) && crossed.IsEqualTo(&pair));
  EXPECT_FALSE(pair.IsEqualTo(&shorter) || pair.IsEqualTo(nullptr));

  // Two points in one place are still two points: equality goes by the object, not by the
  // position. A pair that lacks a point isn't equal even to itself.
  VEXPoint *p = factory.CreatePoint({0, 0, 0}), *q = factory.CreatePoint({0, 0, 0});
  const VEXKyPairOfVertices ends(p, q), turned(q, p), same(p, p), half(p, nullptr);
  EXPECT_TRUE(ends.IsEqualTo(&turned));
  EXPECT_FALSE(ends.IsEqualTo(&same) || half.IsEqualTo(&half) || ends.IsEqualTo(nullptr));
}

/// Two lines of one direction, each drawn either way, on edges that run either way.
TEST_F(Pairs, EndsLeadFromTheFirstLineIntoTheSecond) {
  for (int turn = 0; turn < 16; ++turn) {
    const auto draw = [&](double from, bool isBack, bool isEdgeBack) {
      const VEXMathPoint ends[] = {{from, 0, 0}, {from + 10, 0, 0}};
      const VEXBody* body = Line(ends[isBack], ends[!isBack], isEdgeBack ? -1 : 1);
      return dynamic_cast<VEXEdge*>(All(body, 1)[1]);
    };
    VEXEdge* edges[] = {draw(0, turn & 1, turn & 2), draw(10, turn & 4, turn & 8)};
    VEXVertex* vertices[2];
    VEXPoint* points[2];
    for (int i = 0; i < 2; ++i) {
      vertices[i] = edges[i]->GetStartVertex();
      if (std::abs(vertices[i]->GetMathPoint().x - 10) > 1e-9)
        vertices[i] = edges[i]->GetEndVertex();
      VEXCrvParam at;
      VEXCurve* curve = vertices[i]->GetParam(edges[i], at);
      points[i] = factory.CreatePointOnCurve(curve, at);
    }
    VEXKyPairOfVertices pair(points[0], points[1]);
    pair.SetVertexAndEdge1(vertices[0], edges[0]);
    pair.SetVertexAndEdge2(vertices[1], edges[1]);
    short onPoint[2], onEdge[2];
    pair.GetOrientationPt1(onPoint[0]), pair.GetOrientationPt2(onPoint[1]);
    pair.GetOrientationMat1(onEdge[0]), pair.GetOrientationMat2(onEdge[1]);
    for (int i = 0; i < 2; ++i) {
      const auto* point = dynamic_cast<VEXPointOnCurve*>(points[i]);
      // Each sign is applied to the derivative of the curve it refers to, and the result has to
      // lead towards +x, out of the first edge and into the second. If the first line is drawn
      // from 10 to 0 its derivative points to -x, so the sign must be negative, whichever way the
      // edge runs.
      EXPECT_GT((point->GetCurve()->EvalFirstDeriv(point->GetParam()) * onPoint[i]).x, 0) << turn;
      EXPECT_GT((edges[i]->GetCurve()->EvalFirstDeriv(point->GetParam()) * onEdge[i]).x, 0) << turn;
    }
  }
}
