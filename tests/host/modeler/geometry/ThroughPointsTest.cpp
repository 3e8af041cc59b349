/*
 * Builds curves through or near given points and checks them by searching the distance from each
 * point to the finished curve and by comparing directions and curvatures at chosen parameters. It
 * covers blends between two curves, cubic and quintic interpolation in space or on a surface,
 * smoothing within a deviation, and the fitting of a single arc. The tests share a fixture that
 * turns points into sets and evaluates a curve independently of how fast its parameter runs.
 * Blending, smoothing and fitting take their settings first and are then started with Run, whereas
 * the interpolations are asked for their curve straight after creation.
 */
#include <gtest/gtest.h>

#include <Geom_SphericalSurface.hxx>

#include <array>
#include <ctime>

#include "VEXBlendCurve.h"
#include "VEXCrvQuinticInterpolation.h"
#include "VEXEventScope.h"
#include "VEXFitting.h"
#include "VEXInterpolPtToPNurbs.h"
#include "VEXKernel.h"
#include "VEXLiss.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXSearch.h"

namespace {

class ThroughPoints : public testing::Test {
protected:
  VEXEventScope act;
  VEXGeoFactory factory;

  static VEXMathSetOfPointsND SetOf(const std::vector<VEXMathPoint>& points) {
    VEXMathSetOfPointsND set(3);
    for (const VEXMathPoint& point : points)
      set.AddPoint(point);
    return set;
  }
  struct Bend {
    VEXMathPoint point;
    VEXMathVector along, bend; // by length
  };
  // Takes from the second derivative the part along the curve and divides the rest by the squared
  // speed, which gives the curvature vector whatever the parametrization. With a first derivative
  // of (2, 0, 0) and a second of (3, 4, 0), along is (1, 0, 0) and bend is (0, 4, 0) / 4 = (0, 1,
  // 0). The first derivative must not vanish, as it is divided by.
  static Bend At(const VEXCurve* curve, double t) {
    VEXCrvEvalResult here;
    curve->Eval({t, 0, 0}, EvalUpToSecondDerivative, here);
    const VEXMathVector along = here.first / here.first.Norm();
    return {here.point, along, (here.second - along * (here.second * along)) / (here.first * here.first)};
  }
  const std::vector<VEXMathPoint> wavy = {{0, 0, 0}, {10, 8, 0}, {25, 3, 4}, {30, -6, 4}, {42, 0, 0}, {60, 5, -3}};
};

} // namespace

TEST_F(ThroughPoints, ABlendGoesOnAsItsCurvesDo) {
  VEXCurve *line = factory.CreateLine(VEXMathPoint(), VEXMathPoint(10, 0, 0)),
           *circle = factory.CreateCircle(VEXMathPlane(VEXMathPoint(30, 10, 5), VEXMathI, VEXMathK), 8);
  line->SetLimits({line->CreateParam(0), line->CreateParam(10)});
  circle->SetLimits({circle->CreateParam(0.5), circle->CreateParam(3)});
  const std::unique_ptr<VEXBlendCurve> blend(
      VEXPGMCreateBlendCurve(&factory, line, line->CreateParam(9), circle, circle->CreateParam(1), 1));
  const Bend from = At(line, 9), to = At(circle, 1);
  const VEXCurve* first = nullptr;
  // Each pair holds the continuity at the start and at the end: 0 asks for the point only, 1 adds
  // the direction and 2 the curvature. Unequal pairs show that one end does not impose its level
  // on the other.
  for (const std::array levels : {std::array{0, 0}, {1, 1}, {2, 2}, {2, 0}, {1, 2}})
    for (const int sense : {1, -1}) {
      blend->SetContinuity(1, levels[0]);
      blend->SetContinuity(2, levels[1]);
      blend->SetOrientations(1, sense, 1);
      blend->Run();
      const VEXCurve* made = blend->GetNextResult();
      // The first round stores the pointer, and each later one must get the same object back, so
      // Run changes the curve in place.
      EXPECT_EQ(made, first ? first : (first = made)); // an edge may stand on it
      const Bend start = At(made, 0), end = At(made, 1);
      EXPECT_LE(start.point.DistanceTo(from.point), 1e-9);
      EXPECT_LE(end.point.DistanceTo(to.point), 1e-9);
      if (levels[0] > 0) { // towards the near end of the line
        EXPECT_LE((start.along - from.along).Norm(), 1e-9);
      }
      if (levels[1] > 0) { // the circle is left backwards, so its own way is taken
        EXPECT_LE((end.along - to.along * sense).Norm(), 1e-9);
      }
      if (levels[0] > 1) {
        EXPECT_LE((start.bend - from.bend).Norm(), 1e-9);
      }
      if (levels[1] > 1) {
        // No sense is needed here, unlike for the direction: a curvature vector stays the same
        // when a curve is run through backwards.
        EXPECT_LE((end.bend - to.bend).Norm(), 1e-9);
      }
    }
  // The speed at the start is the tension times the straight distance between the two ends, so a
  // tension of 2 doubles it. The last round of the loop left level 1 at this end.
  blend->SetTension(1, 2);
  blend->Run();
  EXPECT_NEAR(first->EvalFirstDeriv({0, 0, 0}).Norm(), 2 * from.point.DistanceTo(to.point), 1e-9);
  // Turns the start round: its direction is now opposite to that of the line, so their sum
  // vanishes.
  blend->Invert(1);
  blend->Run();
  EXPECT_LE((At(first, 0).along + from.along).Norm(), 1e-9);
}

TEST_F(ThroughPoints, CubicsBendWithoutAJump) {
  for (const std::size_t n : {2, 3, 4, 6}) {
    VEXMathSetOfPointsND set = SetOf({wavy.begin(), wavy.begin() + static_cast<std::ptrdiff_t>(n)});
    // A point repeated right after itself must neither stop the interpolation nor spoil its
    // continuity.
    set.AddPoint(wavy[n - 1]); // twice
    const std::unique_ptr<VEXInterpolPtToNurbsCrv> made(VEXPGMCreateInterpolPtToNurbsCrv(&factory, &set, 0, 1, 2));
    const VEXNurbsCurve* curve = made->GetCurve();
    ASSERT_TRUE(curve);
    EXPECT_EQ(curve->GetKnotVector()->GetDegree(), 3);
    EXPECT_GE(VEXKernelCurve(curve)->Continuity(), GeomAbs_C2);
    for (std::size_t i = 0; i < n; ++i)
      EXPECT_LE(VEXSearch(curve).Find(wavy[i]).distance, 1e-7);
  }
  VEXPlane* plane = factory.CreatePlane(VEXMathPlane());
  const VEXMathSetOfPointsND set = SetOf(wavy);
  const std::unique_ptr<VEXInterpolPtToPNurbs> made(VEXPGMCreateInterpolPtToPNurbs(&factory, &set, 0, 1, 2, plane));
  EXPECT_EQ(made->GetCurve()->GetSurface(), plane);
  // On the plane only x and y of a point count, as its parameters; the z of 4 or -3 that some
  // points have is dropped.
  for (const VEXMathPoint& point : wavy)
    EXPECT_LE(VEXSearch(made->GetCurve()).Find(plane->EvalPoint({0, point.x, 0, point.y})).distance, 1e-7);
  // Two equal points leave no way to go, and the answer is a null curve, not an exception.
  const VEXMathSetOfPointsND nowhere = SetOf({wavy[0], wavy[0]});
  EXPECT_FALSE(std::unique_ptr<VEXInterpolPtToNurbsCrv>(VEXPGMCreateInterpolPtToNurbsCrv(&factory, &nowhere, 0, 1, 2))
                   ->GetCurve());
}

TEST_F(ThroughPoints, CubicsStayBesideShortAndLongWays) {
  // The gaps between the points are 100, 1, about 1.4 and 99. A cubic that gave each of them the
  // same share of the parameter could swing far out beside the short ones; here y may leave the
  // range of the points, 0 to 2, by a few units only.
  const VEXMathSetOfPointsND set = SetOf({{0, 0, 0}, {100, 0, 0}, {100, 1, 0}, {99, 2, 0}, {0, 2, 0}});
  const std::unique_ptr<VEXInterpolPtToNurbsCrv> made(VEXPGMCreateInterpolPtToNurbsCrv(&factory, &set, 0, 1, 2));
  double highest = 0, lowest = 0;
  for (int i = 0; i <= 1000; ++i) {
    const VEXMathPoint here = At(made->GetCurve(), i / 1000.0).point;
    highest = std::max(highest, here.y);
    lowest = std::min(lowest, here.y);
  }
  EXPECT_LE(highest, 6);
  EXPECT_GE(lowest, -6);
}

TEST_F(ThroughPoints, ClosedCubicsHaveNoCornerWhereTheyStart) {
  std::vector<VEXMathPoint> ring;
  for (const double angle : {0.0, 0.2, 1.1, 1.9, 2.0, 3.1, 4.4, 4.9, 6.0})
    ring.push_back({30 * std::cos(angle), 20 * std::sin(angle), 0});
  // The copy of the first point closes the ring, and the directions at both ends must then agree.
  ring.push_back(ring[0]);
  const VEXMathSetOfPointsND set = SetOf(ring);
  const std::unique_ptr<VEXInterpolPtToNurbsCrv> made(VEXPGMCreateInterpolPtToNurbsCrv(&factory, &set, 0, 1, 2));
  EXPECT_LE((At(made->GetCurve(), 0).along - At(made->GetCurve(), 1).along).Norm(), 1e-9);
  // The points lie on an ellipse, whose direction at angle 0 is that of y. The allowance is wide
  // because they are few and unevenly spaced.
  EXPECT_LE((At(made->GetCurve(), 0).along - VEXMathVector(VEXMathJ)).Norm(), 0.05);
}

TEST_F(ThroughPoints, ACurveOverTheTopOfABallDoesNotWindRoundIt) {
  VEXSurface* ball =
      factory.Hold<VEXSurface>(VEXWrap(&factory, Handle(Geom_Surface)(new Geom_SphericalSurface(gp_Ax3(), 50))));
  for (const double beside : {0.1, 1.0}) {
    // The two middle points are 0.1 or 1 from the pole but 2.6 radians apart in u, so a small step
    // on the ball is a large one in the parameters.
    const double top = VEXPIBY2 - beside / 50, uv[] = {0, 0.8, 0.3, top, 2.9, top, VEXPI, 0.8};
    VEXMathSetOfPointsND set(2);
    for (int i = 0; i < 4; ++i)
      set.AddPoint(uv + 2 * i);
    const std::unique_ptr<VEXInterpolPtToPNurbs> made(VEXPGMCreateInterpolPtToPNurbs(&factory, &set, 0, 1, 2, ball));
    double length = 0;
    for (int i = 0; i < 1000; ++i)
      length += At(made->GetCurve(), i / 1000.0).point.DistanceTo(At(made->GetCurve(), (i + 1) / 1000.0).point);
    // Straight over the top, from latitude 0.8 up and down again, the way is 2 * 50 * (pi / 2 -
    // 0.8), about 77. The curve may be at most 1.7 times as long.
    EXPECT_LE(length, 1.7 * 77) << beside;
  }
}

TEST_F(ThroughPoints, QuinticsTakeTangentsAndCurvatures) {
  const VEXMathSetOfPointsND set = SetOf(wavy);
  // Both are offsets written as points, since SetOf takes points. A centre is given relative to
  // its point, so its distance is the radius: (0, 0, -7) asks for a curvature of 1 / 7.
  const std::vector<VEXMathPoint> tangents = {{0, 3, 0}, {1, 0, 0}, {1, 1, 0}, {1, 0, 0}, {1, 0, 0}, {0, 0, 2}},
                                  centres = {{1, 0, 0}, {0, 0, -7}, {-5, 5, 0}, {1, 0, 0}, {1, 0, 0}, {4, 0, 0}};
  const VEXMathSetOfPointsND ways = SetOf(tangents), bends = SetOf(centres);
  // Bit 1 imposes the direction and bit 2 the curvature, so 3 imposes both and 0 leaves the point
  // free. Entries that are not imposed still need a place in the sets, to keep the indices
  // aligned.
  const int constraints[] = {1, 2, 3, 0, 0, 3};
  for (const bool isFree : {true, false}) {
    const std::unique_ptr<VEXCrvQuinticInterpolation> made(
        isFree ? VEXCreateCrvQuinticInterpolation(static_cast<VEXSoftwareConfiguration*>(nullptr), &set, nullptr,
                                                  nullptr, nullptr, nullptr)
               : VEXCreateCrvQuinticInterpolation(&set, nullptr, &ways, &bends, constraints));
    const VEXNurbsCurve* curve = made->GetCurve(&factory);
    ASSERT_TRUE(curve);
    EXPECT_EQ(curve->GetKnotVector()->GetDegree(), 5);
    EXPECT_GE(VEXKernelCurve(curve)->Continuity(), GeomAbs_C2);
    for (std::size_t i = 0; i < wavy.size(); ++i) {
      const Bend here = At(curve, VEXSearch(curve).Find(wavy[i]).parameter);
      EXPECT_LE(here.point.DistanceTo(wavy[i]), 1e-7);
      const VEXMathVector way = tangents[i] - VEXMathPoint(), centre = centres[i] - VEXMathPoint();
      // Only the direction counts: the lengths of the given tangents, such as 3 at the first
      // point, are divided out.
      if (!isFree && (constraints[i] & 1)) {
        EXPECT_LE((here.along - way / way.Norm()).Norm(), 1e-5) << i;
      }
      if (!isFree && (constraints[i] & 2)) {
        EXPECT_NEAR(here.bend.Norm(), 1 / centre.Norm(), 1e-4) << i;
      }
    }
  }
}

TEST_F(ThroughPoints, ALongScanTakesNoTime) {
  VEXMathSetOfPointsND scan(3);
  for (int i = 0; i < 5000; ++i) {
    const double t = i / 4999.0;
    scan.AddPoint(VEXMathPoint(100 * t, 10 * std::sin(12 * t), 5 * std::cos(5 * t)));
  }
  // The clock counts processor time, not time spent waiting, and is read again before the curve is
  // fetched, so the half second covers the creation alone.
  const std::clock_t start = std::clock();
  const std::unique_ptr<VEXCrvQuinticInterpolation> made(
      VEXCreateCrvQuinticInterpolation(&scan, nullptr, nullptr, nullptr, nullptr));
  EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 0.5);
  VEXMathPoint middle;
  // Read back from the set, so the check holds whichever number the set gives its first point.
  scan.GetPoint(2500, middle);
  EXPECT_LE(VEXSearch(made->GetCurve(&factory)).Find(middle).distance, 1e-7);
}

TEST_F(ThroughPoints, SmoothCurvesStayNearPoints) {
  std::vector<VEXMathPoint> noisy; // round a quarter of a circle
  for (int i = 0; i <= 40; ++i) {
    // The radius strays by at most 0.02, well within the deviation of 0.05 asked for below.
    const double angle = i * VEXPIBY2 / 40, radius = 50 + 0.02 * std::sin(i * 37.0);
    noisy.push_back({radius * std::cos(angle), radius * std::sin(angle), 0});
  }
  // The quarter circle leaves (50, 0) along y and reaches (0, 50) against x, which are the two
  // tangents given here.
  VEXMathSetOfPointsNDTwoTangents set(3, 0, VEXMathJ, -VEXMathI);
  for (const VEXMathPoint& point : noisy)
    set.AddPoint(point);
  double deviation = 0.05;
  const std::unique_ptr<VEXLiss> smooth(CreateLiss(&factory, &set, deviation, 1));
  smooth->SetDegree(5);
  smooth->SetMaxArcs(6);
  // Imposed points are counted from 1, so 17 is noisy[16], which the curve must meet to 1e-7 and
  // not just within the deviation.
  const int held = 17, code = 2;
  smooth->SetImposedPoints(1, &held, &code);
  smooth->SetEndTangents(1);
  smooth->Run();
  const VEXNurbsCurve* curve = smooth->GetCurve();
  EXPECT_EQ(curve->GetNumberOfArcs(), 1); // it holds the deviation already
  for (const VEXMathPoint& point : noisy)
    EXPECT_LE(VEXSearch(curve).Find(point).distance, 0.05);
  EXPECT_LE(VEXSearch(curve).Find(noisy[16]).distance, 1e-7);
  EXPECT_LE((At(curve, 0).along - VEXMathVector(0, 1, 0)).Norm(), 1e-7);
  EXPECT_LE((At(curve, 1).along - VEXMathVector(-1, 0, 0)).Norm(), 1e-7);
}

TEST_F(ThroughPoints, OneArcIsFittedOnASurface) {
  VEXPlane* plane = factory.CreatePlane(VEXMathPlane());
  const double uv[] = {0, 0, 10, 5, 20, 0, 30, -5, 40, 0};
  for (const int n : {2, 3, 5}) {
    VEXMathSetOfPointsND set(2);
    for (int i = 0; i < n; ++i)
      set.AddPoint(uv + 2 * i);
    const std::unique_ptr<VEXFitting> fitting(CreateFitting(set, 0.01, 1));
    // One arc has one control point more than its degree, so degree n - 1 gives just enough to
    // meet n points. Two points get degree 2 and thus one control point to spare.
    fitting->SetDegree(n == 2 ? 2 : n - 1);
    fitting->Run();
    const std::unique_ptr<VEXFrFNurbsMultiForm> form(fitting->GetNurbs());
    const VEXPNurbs* curve = factory.CreatePNurbs(form.get(), plane);
    EXPECT_EQ(curve->GetNumberOfArcs(), 1);
    EXPECT_EQ(curve->GetKnotVector()->GetDegree(), n == 2 ? 2 : n - 1);
    for (int i = 0; i < n; ++i) // as many control points as points
      EXPECT_LE(VEXSearch(curve).Find(plane->EvalPoint({0, uv[2 * i], 0, uv[2 * i + 1]})).distance, 1e-6);
  }
  // An empty set gives a null pointer.
  EXPECT_FALSE(CreateFitting(VEXMathSetOfPointsND(2), 0.01, 1));
}
