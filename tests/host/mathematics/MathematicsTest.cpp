/*
 * Checks the geometry and numeric classes with small cases whose results can be worked out by
 * hand. Many sit on an edge: zero vectors, parallel directions, singular matrices, ties,
 * coinciding eigenvalues and points that nearly coincide. Failing calls are also checked for
 * leaving their output as it was, which is why several outputs start with marks such as 7. The
 * later tests cover point sets, grids, modification levels and a minimizer that can use bounds on
 * intervals.
 */
#include <gtest/gtest.h>

#include "VEX4x4Matrix.h"
#include "VEXError.h"
#include "VEXMathFunctionX.h"
#include "VEXMathGridOfPoints.h"
#include "VEXMathMatrix.h"
#include "VEXMathSetOfPoints.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXSoftwareConfiguration.h"
#include "VEXTolerance.h"

// The value has to survive a trip through float unchanged, or comparisons with it would fail
// there.
static_assert(static_cast<float>(VEXMathInfinite) == VEXMathInfinite);
// No padding and no hidden pointer, so an array of points has the layout of an array of doubles.
static_assert(sizeof(VEXMathPoint) == 3 * sizeof(double));

namespace {
void ExpectNear(const VEXMathPoint& p, const VEXMathPoint& q, double tolerance = 1e-12) {
  EXPECT_LE(p.DistanceTo(q), tolerance) << p.x << " " << p.y << " " << p.z;
}
} // namespace

// A zero vector becomes the first axis. For 1e-200 the square underflows to zero, so the plain
// formula for the length would take it for a zero vector.
TEST(Vectors, BecomeUnitVectorsWithoutEverRaising) {
  struct {
    VEXMathVector from, to;
  } const cases[] = {
      {{0, 0, 0}, {1, 0, 0}}, {{0, 3, 0}, {0, 1, 0}}, {{0.6, 0.8, 0}, {0.6, 0.8, 0}}, {{1e-200, 0, 0}, {1, 0, 0}}};
  for (const auto& c : cases)
    EXPECT_EQ(static_cast<const VEXMathVector&>(VEXMathDirection(c.from)), c.to);
}

TEST(Vectors, KnowTheirAngles) {
  EXPECT_NEAR(VEXMathI.GetAngleTo(-VEXMathJ, VEXMathK), 3 * VEXPIBY2, 1e-12);
  EXPECT_NEAR(VEXMathI.AngleTo(-VEXMathJ, VEXMathK), 270, 1e-9);
  EXPECT_NEAR(VEXMathI.GetAngleTo(-VEXMathJ), VEXPIBY2, 1e-12);
  EXPECT_NEAR(VEXMathVector2D(1, 0).GetAngleTo({0, -1}), -VEXPIBY2, 1e-12);
  // The negative zero would make atan2 answer -pi; the result has to be +pi.
  EXPECT_NEAR(VEXMathVector2D(1, 0).GetAngleTo({-1, -0.0}), VEXPI, 1e-12);
  EXPECT_TRUE(VEXMathVector(1, 0, 0).IsParallel({-2, 0, 0}));
  // A zero vector has no direction, so it is neither parallel nor orthogonal to anything.
  EXPECT_FALSE(VEXMathVector(1, 0, 0).IsParallel({0, 0, 0}));
  EXPECT_FALSE(VEXMathVector(1, 0, 0).IsOrthogonal({0, 0, 0}));
  // An angle a hair below zero, moved up by a full turn, would round to the full turn itself; the
  // result must stay below it.
  EXPECT_LT(VEXMathI.GetAngleTo({1, -1e-17, 0}, VEXMathK), VEX2PI);
}

TEST(Vectors, KnowTheNearestOfManyPoints) {
  const VEXMathPoint points[] = {{5, 0, 0}, {0, 2, 0}, {0, 0, 2}};
  int nearest = 7;
  // Two points are at distance 2, and the first of them wins. With no points the answer is -1.
  EXPECT_EQ(VEXMathO.DistanceTo(points, 3, nearest), 2);
  EXPECT_EQ(nearest, 1);
  EXPECT_EQ(VEXMathO.DistanceTo(nullptr, 0, nearest), -1);
}

TEST(Vectors, AreCrossedUnlessParallel) {
  VEXMathVector out(7, 7, 7);
  // A sine of about 3e-10 counts as parallel, and out keeps its sevens.
  EXPECT_EQ(Binormal({2, 0, 0}, {-3, 1e-9, 0}, out), E_FAIL);
  EXPECT_EQ(out, VEXMathVector(7, 7, 7));
  EXPECT_EQ(Binormal({2, 0, 0}, {5, 4, 0}, out), S_OK);
  EXPECT_EQ(out, VEXMathVector(0, 0, 1));
}

TEST(Transformation, LeadsFromOneAxisToAnotherAndBack) {
  const VEXMathAxis axis({10, 0, 0}, VEXMathJ, -VEXMathI, VEXMathK);
  // The axis stands at x = 10 with J as its first direction, so the point 5 along J from there has
  // the coordinates (5, 0, 0).
  ExpectNear(VEXMathTransformation(axis, VEXMathOIJK) * VEXMathPoint(10, 5, 0), {5, 0, 0});
  ExpectNear(VEXMathTransformation(VEXMathOIJK, axis) * VEXMathPoint(5, 0, 0), {10, 5, 0});
  const VEXMathTransformation turn(VEXMathLine(VEXMathPoint(1, 0, 0), VEXMathK), 90);
  ExpectNear(turn * VEXMathPoint(2, 0, 0), {1, 1, 0});
  ExpectNear(turn.GetInverse() * (turn * VEXMathPoint(3, 4, 5)), {3, 4, 5});
  // A plane alone gives the reflection in it: z = 3 lies 2 above the plane z = 1 and lands on -1.
  ExpectNear(VEXMathTransformation(VEXMathPlane(VEXMathPoint(0, 0, 1), VEXMathK)) * VEXMathPoint(1, 2, 3), {1, 2, -1});
  // The second column is twice the first, so there is no inverse.
  EXPECT_THROW(VEXMathTransformation({1, 0, 0}, {2, 0, 0}, {0, 0, 1}, {}).GetInverse(), VEXError);
  // The wider tolerance allows for the float coordinates of VEXMathPointf.
  ExpectNear(VEX4x4Matrix(turn).multiply(VEXMathPointf(2, 0, 0)), {1, 1, 0}, 1e-6);
}

TEST(Plane, TurnsSmoothlyWithItsNormalAndMeasuresAlongItsDirections) {
  const VEXMathPlane flat(VEXMathO, VEXMathK);
  EXPECT_EQ(flat.GetFirstDirection(), VEXMathI);
  EXPECT_EQ(flat.GetSecondDirection(), VEXMathJ);
  EXPECT_EQ(VEXMathPlane(VEXMathO, -VEXMathK).GetSecondDirection(), -VEXMathJ);
  // Tilting the normal by 1e-6 may turn the directions by no more than twice that, so they must
  // not be picked by a rule that jumps between axes.
  for (const VEXMathVector& normal :
       {VEXMathVector(1, 2, 0.01), VEXMathVector(-1, 0.3, 2), VEXMathVector(0.2, -4, 1)}) {
    const VEXMathPlane a(VEXMathO, VEXMathDirection(normal)),
        b(VEXMathO, VEXMathDirection(normal + VEXMathVector(1e-6, 0, 0)));
    EXPECT_NEAR(a.GetNormal() * VEXMathDirection(normal), 1, 1e-12);
    EXPECT_LE((a.GetFirstDirection() - b.GetFirstDirection()).Norm(), 2e-6);
    EXPECT_LE((a.GetSecondDirection() - b.GetSecondDirection()).Norm(), 2e-6);
  }
  double u = 0, v = 0;
  Projection({2, 1, 0}, VEXMathPlane(VEXMathO, VEXMathI, VEXMathDirection(1, 1, 0)), u, v);
  EXPECT_NEAR(u, 1, 1e-12);
  EXPECT_NEAR(v, std::sqrt(2.0), 1e-12);
  EXPECT_THROW(VEXMathPlane(VEXMathO, VEXMathI, -VEXMathI), VEXError);
  EXPECT_THROW(VEXMathPlane(VEXMathO, VEXMathO, VEXMathPoint(0, 1, 0)), VEXError);
}

// Close to -K, z rounds towards -1: for 1e-12 the squares of the small parts vanish beside 1. A
// formula that relies on 1 + z alone would lose the directions there.
TEST(Plane, KeepsItsDirectionsPerpendicularWhereTheNormalPointsDown) {
  for (const double aside : {1e-3, 1e-6, 1e-8, 1e-12}) {
    const VEXMathPlane plane(VEXMathO, VEXMathDirection(aside, 2 * aside, -1));
    EXPECT_NEAR(plane.GetFirstDirection() * plane.GetSecondDirection(), 0, 1e-12) << aside;
    // The vector is not normalized; for 1e-3 its length is about 1.0000025, hence the looser
    // tolerance.
    EXPECT_NEAR(plane.GetNormal() * VEXMathVector(aside, 2 * aside, -1), 1, 1e-5) << aside;
  }
}

TEST(Plane, MeetsLinesAndPlanes) {
  double t = 0;
  EXPECT_EQ(Intersect(VEXMathLine(VEXMathPoint(1, 2, 3), VEXMathK), VEXMathPlane(), 1e-6, t), 1);
  EXPECT_NEAR(t, -3, 1e-12);
  EXPECT_EQ(Intersect(VEXMathLine(VEXMathPoint(1, 2, 3), VEXMathI), VEXMathPlane(), 1e-6, t), 0);
  // Both points are the same, so the line has no direction and no crossing, although its origin
  // lies in the plane.
  EXPECT_EQ(Intersect(VEXMathLine(VEXMathO, VEXMathO), VEXMathPlane(VEXMathO, VEXMathI), 1e-6, t), 0);
  VEXMathLine line;
  const VEXMathPlane slanted(VEXMathPoint(5, 0, 0), VEXMathDirection(1, 1, 1));
  ASSERT_EQ(Intersect(VEXMathPlane(), slanted, line), 1);
  // Two different points of the line on both planes prove that the whole line is.
  for (const double s : {0.0, 7.0}) {
    EXPECT_NEAR(line.EvalPoint(s).z, 0, 1e-12);
    EXPECT_NEAR((line.EvalPoint(s) - slanted.GetOrigin()) * slanted.GetNormal(), 0, 1e-12);
  }
}

TEST(Line, KnowsWhatLiesOnAPartOfIt) {
  const VEXMathLine line(VEXMathPoint(0, 0, 0), VEXMathPoint(4, 0, 0));
  // The parameter counts in lengths of the segment: x = 2 is 0.5 and lies within 0 to 1, while x =
  // 5 is 1.25 and does not.
  EXPECT_EQ(line.GetParam({2, 0.0005, 0}, 0.001, 0, 1), 1);
  EXPECT_EQ(line.GetParam({5, 0, 0}, 0.001, 0, 1), 0);
  EXPECT_THROW(VEXMathLine(VEXMathO, VEXMathO).GetParam(VEXMathO, 0.001, 0, 1), VEXError);
  const VEXMathBox box({1, -1, -1}, {2, 1, 1});
  EXPECT_EQ(line.Cross(box), 1);
  EXPECT_EQ(VEXMathLine(VEXMathPoint(0, 2, 0), VEXMathI).Cross(box), 0);
}

TEST(Matrix, EigenVectorsOfAFlatSetPointAway) {
  VEXMathVector vectors[3];
  double values[3];
  // The values come in rising order, so the single 0 is first, with the normal of the flat set as
  // its vector.
  VEXMath3x3Matrix(2, 0, 0, 0, 2, 0, 0, 0, 0).EigenVectors(vectors, values);
  EXPECT_EQ(vectors[0], VEXMathVector(0, 0, 1));
  const VEXMath3x3Matrix m(4, 1, 2, 1, 3, 0, 2, 0, 5);
  m.EigenVectors(vectors, values);
  for (int i = 0; i < 3; ++i)
    EXPECT_LE((m * vectors[i] - vectors[i] * values[i]).Norm(), 1e-12);
  EXPECT_LE(values[0], values[1]);
  const VEXMathPoint square[4] = {{0, 0, 5}, {2, 0, 5}, {2, 2, 5}, {0, 2, 5}};
  VEXMathPoint origin;
  int kind = -1;
  VEXMathSetOfPoints(4, square).GetAffineSpace(origin, vectors, kind);
  EXPECT_EQ(kind, 2);
  // Here the normal comes last, after the two directions that span the plane, unlike in
  // EigenVectors above.
  EXPECT_EQ(vectors[2], VEXMathVector(0, 0, 1));
}

TEST(Matrix, EigenVectorsDoNotFlipWhenPointsMoveALittle) {
  // The smallest value belongs to (1, -1, 0), and the other two nearly coincide at 2. The noise
  // must change neither the order nor the sign of that first vector.
  for (const double noise : {-1e-9, 0.0, 1e-9}) { // the scatter of points in the plane x = y
    VEXMathVector vectors[3];
    VEXMath3x3Matrix(1 + noise, 1, 0, 1, 1 - noise, 0, 0, 0, 2).EigenVectors(vectors);
    EXPECT_NEAR(vectors[0].x, VEXINVSQRT2, 1e-6);
    EXPECT_NEAR(vectors[0].y, -VEXINVSQRT2, 1e-6);
  }
}

TEST(Sets, DropDoublesAndKeepOrder) {
  VEXMathSetOfPointsND set(3, 4);
  for (const VEXMathPoint& p : {VEXMathPoint(0, 0, 0), {1, 0, 0}, {0.0005, 0, 0}, {2, 0, 0}})
    set.AddPoint(p);
  // The third point is 0.0005 from the first, not from its neighbour, so the whole set has to be
  // compared. 0, 1 and 2 remain.
  set.RemoveMultiplePoints(0.001);
  ASSERT_EQ(set.GetNumberOfPoints(), 3);
  set.AutoInvert();
  EXPECT_EQ(set.GetCoord()[0], 2);
  int index = -1;
  const double near[3] = {1.0001, 0, 0};
  EXPECT_EQ(set.IsIncludedIn(near, 0.001, index, VEXGetDefaultTolerance()), 1);
  EXPECT_EQ(index, 1);
  // Both indices refer to the set as it is before the call; after removing point 0 there would be
  // no point 2 left.
  const int first[] = {0, 2};
  set.RemovePoints(VEXMathSetOfLongs(2, first));
  EXPECT_EQ(set.GetNumberOfPoints(), 1);
}

TEST(Sets, CarryTheVectorsOfTheirPointsAlong) {
  const double points[4][2] = {{0, 0}, {1, 0}, {1.0005, 0}, {2, 0}}, vectors[4][2] = {{0, 5}, {1, 5}, {2, 5}, {3, 5}};
  VEXMathSetOfPointsNDWithVectors set(2, 4);
  for (int i = 0; i < 4; ++i)
    set.AddPoint(points[i], vectors[i]);
  // Changes made through the base class have to move the vectors as well.
  VEXMathSetOfPointsND& plain = set;
  const auto expectVectors = [&](std::vector<double> firsts) {
    ASSERT_EQ(set.GetNumberOfPoints(), firsts.size());
    double vector[2];
    for (int i = 0; i < set.GetNumberOfPoints(); ++i) {
      set.GetVector(i, vector);
      EXPECT_EQ(vector[0], firsts[i]) << i;
    }
  };
  // The argument points at (2, 0) inside the set's own storage, which moves as the set grows and
  // shifts. The new point gets a zero vector.
  plain.InsertPoint(1, set.GetCoord() + 6); // a point of its own
  EXPECT_EQ(set.GetCoord()[2], 2);
  expectVectors({0, 0, 1, 2, 3});
  // Of each group of doubles the first stays: the inserted 2 with its zero vector outlives the
  // original one, and 1.0005 goes in favour of 1.
  plain.RemoveMultiplePoints(0.001);
  expectVectors({0, 0, 1});
  plain.AutoInvert();
  expectVectors({1, 0, 0});
  // Adds the set to itself, so the count to copy has to be fixed before it grows.
  plain.AddSet(set);
  expectVectors({1, 0, 0, 1, 0, 0});
  plain = VEXMathSetOfPointsND(2);
  set.AddPoint(points[1], vectors[1]);
  expectVectors({1});
}

TEST(Grid, KeepsItsPointsWhenResized) {
  VEXMathGridOfPoints grid(2, 2);
  for (int i = 0; i < 2; ++i)
    for (int j = 0; j < 2; ++j)
      grid(i, j) = {double(i), double(j), 1};
  // Points keep their row and column, not just their place in memory, and the new row is filled
  // with the origin.
  grid.Resize(3, 2);
  VEXMathPoint p;
  EXPECT_EQ(grid.GetPoint(1, 1, p), 1);
  EXPECT_EQ(p, VEXMathPoint(1, 1, 1));
  EXPECT_EQ(grid(2, 0), VEXMathO);
  EXPECT_EQ(grid.GetPoint(3, 0, p), 0);
  EXPECT_EQ(p, VEXMathPoint(1, 1, 1));
}

TEST(Levels, AreTakenOnceAndPresetForReplays) {
  VEXSoftwareModification modification(VEXGuid("{5E66205B-BA8A-4BDE-9138-C4690F5344F8}"), 21);
  VEXSoftwareConfiguration now, replayed;
  EXPECT_EQ(now.GetModificationLevel(modification), 0);
  now.AddModification(modification);
  // The level of 21 was taken by the first call, and adding the modification again does not update
  // it. In the same way the preset 6 stays when the modification is added afterwards.
  modification.SetCurrentLevel(22);
  now.AddModification(modification);
  EXPECT_EQ(now.GetModificationLevel(modification), 21);
  replayed.SetModificationLevel(modification, 6);
  replayed.AddModification(modification);
  EXPECT_EQ(replayed.GetModificationLevel(modification), 6);
}

TEST(Functions, FindTheirLeastValue) {
  struct Distance : VEXMathFunctionX { // squared, to a wave with two near approaches
    VEXMathPoint2D from;
    double radius = 0;
    using VEXMathFunctionX::Eval;
    double Eval(double t) const override {
      return radius > 0 ? (from - VEXMathPoint2D(radius * std::cos(t), radius * std::sin(t))).SquareNorm()
                        : (from - VEXMathPoint2D(t, std::cos(2 * t))).SquareNorm();
    }
  };
  std::vector<double> solutions;
  Distance toCircle;
  toCircle.radius = 10;
  // From the centre of a circle of radius 10 each t gives 100, so there is no single least place:
  // the answer is 2 and the list stays empty.
  EXPECT_EQ(toCircle.Minimize(0, 1, nullptr, nullptr, solutions), 2);
  EXPECT_TRUE(solutions.empty());
  Distance toWave;
  toWave.from = {1.6, 2};
  for (const bool backwards : {false, true}) {
    // The ends may come in either order and must lead to the same least value.
    EXPECT_EQ(toWave.Minimize(backwards ? 4 : -1, backwards ? -1 : 4, nullptr, nullptr, solutions), 0);
    ASSERT_FALSE(solutions.empty());
    double best = 1e9;
    // A plain scan finds the deeper of the two approaches. Values are compared and not places, as
    // the scan meets the minimum only to within its step.
    for (double t = -1; t <= 4; t += 1e-4)
      best = std::min(best, toWave.Eval(t));
    EXPECT_NEAR(toWave.Eval(solutions[0]), best, 1e-6);
  }
}

TEST(Functions, AnswerTheirLeastValueFromBoundsOnIntervals) {
  struct Wells : VEXMathFunctionX { // (t^2 - 1)^2 + t / 10, deeper on the left
    // Counts evaluations at single points; the interval versions are left out.
    mutable int asked = 0;
    using VEXMathFunctionX::Eval;
    using VEXMathFunctionX::EvalFirstDeriv;
    double Eval(double t) const override { return ++asked, (t * t - 1) * (t * t - 1) + t / 10; }
    double EvalFirstDeriv(double t) const override { return 4 * t * (t * t - 1) + 0.1; }
    // Square() gives tighter bounds than t * t, which treats its factors as independent: for [-1,
    // 2] it yields [0, 4] instead of [-2, 4].
    VEXMathInterval Eval(const VEXMathInterval& t) const override { return (t.Square() - 1).Square() + t * 0.1; }
    VEXMathInterval EvalFirstDeriv(const VEXMathInterval& t) const override { return 4 * (t * (t.Square() - 1)) + 0.1; }
  } wells;
  std::vector<double> solutions;
  ASSERT_EQ(wells.Minimize(-2, 3, nullptr, nullptr, solutions), 0);
  ASSERT_EQ(solutions.size(), 1);
  EXPECT_NEAR(wells.EvalFirstDeriv(solutions[0]), 0, 1e-9);
  // At -1 the slope is still 0.1, so the minimum lies a little further left.
  EXPECT_LT(solutions[0], -1);
  EXPECT_LT(wells.asked, 100); // most of the range is dropped unseen

  VEXMathInterval value(7, 7), first(7, 7), second(7, 7);
  wells.Eval(VEXMathInterval(-1, 2), VEXMathFunctionX::Values, value, first, second);
  // The square of [-1, 2] is [0, 4], less 1 is [-1, 3], squared again [0, 9]; adding up to 0.2
  // gives 9.2. Only values were asked for, so first keeps its 7.
  EXPECT_EQ(value.GetHigh(), 9.2);
  EXPECT_EQ(first.GetLow(), 7);
}
