/*
 * Fits splines to curves, surfaces and rows of points, and checks the results against the source
 * by dense sampling. The lower-level tests go from knots to parameters to control points; the
 * others give a source and a tolerance and let the fit choose its knots or degree. A fit reports
 * its own `deviation`, which has to keep the tolerance and must not understate what the samples
 * find. Further tests limit the degree, the arcs, the spread of control points and the number of
 * points asked for.
 */
#include <gtest/gtest.h>

#include <GeomAPI_PointsToBSplineSurface.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomConvert.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "VEXError.h"
#include "VEXPointRow.h"
#include "VEXPointSurface.h"
#include "VEXSplineApproximation.h"

namespace {

// Three continuous derivatives fewer than usual at 1, one knot of full smoothness at 2.5: 16 knots
// in all, hence 10 control points.
const VEXSplineKnots quintic{5, {0, 1, 2.5, 4}, {6, 3, 1, 6}};

// Fixed but irregular numbers, so that no symmetry hides an error and each run is the same.
std::vector<double> Poles(int number, int dimension) {
  std::vector<double> poles;
  for (int i = 0; i < number * dimension; ++i)
    poles.push_back(10 * std::sin(i * i + 1.0));
  return poles;
}

// Goes by the length of `a`, so `b` must have at least as many numbers.
double Largest(const std::vector<double>& a, const std::vector<double>& b) {
  double most = 0;
  for (std::size_t i = 0; i < a.size(); ++i)
    most = std::max(most, std::abs(a[i] - b[i]));
  return most;
}

/// The kernel's own points, one after the other: the largest distance between equal parameters.
template <class A, class B> double Apart(const A& a, const B& b, int samples = 5000) {
  double most = 0;
  for (int i = 0; i <= samples; ++i) {
    const double t = a.FirstParameter() + (a.LastParameter() - a.FirstParameter()) * i / samples;
    most = std::max(most, a.Value(t).Distance(b.Value(t)));
  }
  return most;
}

} // namespace

TEST(SplineFit, ASplineIsFoundAgainFromItsPoints) {
  for (const int degree : {1, 3, 5, 15}) {
    // The multiplicities grow with the degree; degree 15 has 16, 8, 1 and 16, which makes 25
    // control points.
    const VEXSplineKnots knots{degree, {0, 1, 2.5, 4}, {degree + 1, (degree + 1) / 2, 1, degree + 1}};
    const std::vector<double> poles = Poles(knots.CountPoles(), 4), at = VEXFitParameters(knots);
    VEXSplineBasis basis(knots);
    std::vector<double> values;
    for (const double t : at) {
      const std::vector<double> value = basis.Eval(poles, 4, t);
      values.insert(values.end(), value.begin(), value.end());
    }
    // The points come from a spline on these very knots, so the fit can meet them all, and it has
    // to return the same control points.
    EXPECT_LE(Largest(VEXFitPoles(knots, 4, at, values), poles), 1e-9) << degree;
  }
}

TEST(SplineFit, HeldValuesAreTakenExactly) {
  const std::vector<double> at = VEXFitParameters(quintic);
  std::vector<double> values;
  for (const double t : at)
    values.insert(values.end(), {t, std::sin(3 * t)});
  // Each entry is a parameter, the order of the derivative and its value, in no sorted order.
  // These 8 conditions leave 2 of the 10 control points free for the points to be fitted.
  const std::vector<VEXHeldValue> held = {{4, 0, {5, 1}}, {0, 1, {2, -1}},  {0, 0, {0.5, 0.5}}, {0, 2, {0, 3}},
                                          {4, 1, {1, 0}}, {1.7, 0, {2, 2}}, {1, 0, {1, 0}},     {2.2, 1, {1, 1}}};
  VEXSplineBasis basis(quintic);
  const std::vector<double> poles = VEXFitPoles(quintic, 2, at, values, held);
  for (const VEXHeldValue& one : held)
    EXPECT_LE(Largest(basis.Eval(poles, 2, one.at, one.derivative), one.value), 1e-10)
        << one.at << " " << one.derivative;
  // A straight line that starts at 0 with slope 1 is at 1 by the end and cannot be at 5, so these
  // held values contradict each other.
  EXPECT_THROW(VEXFitPoles({1, {0, 1}, {2, 2}}, 2, at, values, {{0, 0, {0, 0}}, {0, 1, {1, 1}}, {1, 0, {5, 5}}}),
               VEXError);
}

TEST(SplineFit, CurvesKeepTheToleranceBetweenTheSamplesToo) {
  TColgp_Array1OfPnt bends(1, 4); // with two corners
  bends(1) = gp_Pnt(0, 0, 0), bends(2) = gp_Pnt(10, 0, 0), bends(3) = gp_Pnt(10, 7, 0), bends(4) = gp_Pnt(3, 7, 5);
  const VEXSplineKnots lines{1, {0, 1, 2, 3}, {2, 1, 1, 2}};
  const struct {
    const char* name;
    Handle(Adaptor3d_Curve) curve;
  } cases[] = {{"circle", new GeomAdaptor_Curve(new Geom_Circle(gp_Ax2(), 50), 0, 5)},
               {"corners", new GeomAdaptor_Curve(new Geom_BSplineCurve(bends, lines.GetKnots(), lines.GetTimes(), 1))}};
  for (const auto& c : cases)
    for (const double tolerance : {1.0, 1e-3, 1e-6}) {
      VEXFitSource source = VEXFitSourceOf(c.curve);
      source.keepsWays = true;
      // The fit starts with knots at the two ends only and has to add what the tolerance needs,
      // also at the corners at 1 and 2.
      const VEXFitted fit =
          VEXFitWithin(source, VEXFitKnots(5, {source.breaks.front(), source.breaks.back()}), tolerance, 100);
      const Handle(Geom_BSplineCurve) spline = VEXMakeSpline(fit);
      const double apart = Apart(*c.curve, *spline);
      EXPECT_LE(fit.deviation, tolerance) << c.name;
      EXPECT_LE(apart, tolerance) << c.name;
      // The reported deviation must hold between the fit's samples too; a thousandth more is
      // allowed for.
      EXPECT_LE(apart, fit.deviation * 1.001 + 1e-12) << c.name;
      EXPECT_LE(c.curve->Value(c.curve->FirstParameter()).Distance(spline->StartPoint()), 1e-12);
      gp_Pnt p;
      gp_Vec tangent;
      spline->D1(spline->LastParameter(), p, tangent);
      // The whole vectors are compared, so the speed at the end has to match as well as the
      // direction.
      EXPECT_LE((tangent - c.curve->DN(c.curve->LastParameter(), 1)).Magnitude(), 1e-9);
    }
}

TEST(SplineFit, OneArcHasTheLeastDegree) {
  const auto quarter = [](double angle) {
    return VEXFitSourceOf(new GeomAdaptor_Curve(new Geom_Circle(gp_Ax2(), 10), 0, angle));
  };
  // Every tighter tolerance must take a higher degree than the one before. A fit that went
  // straight to a high degree would keep the tolerance but fail here.
  int before = 0;
  for (const double tolerance : {3.0, 0.1, 1e-3, 1e-6}) {
    const VEXFitted fit = VEXFitOneArc(quarter(M_PI / 2), tolerance, 14);
    EXPECT_LE(Apart(Geom_TrimmedCurve(new Geom_Circle(gp_Ax2(), 10), 0, M_PI / 2), *VEXMakeSpline(fit)), tolerance);
    EXPECT_GT(fit.knots.degree, before);
    before = fit.knots.degree;
  }
  // Nearly a full turn with degree 4 cannot come within 1e-9. The best arc is returned all the
  // same, so a caller has to look at its deviation.
  const VEXFitted best = VEXFitOneArc(quarter(6), 1e-9, 4);
  EXPECT_GT(best.deviation, 1e-3); // says so
}

TEST(SplineFit, FewControlPointsAreEnough) {
  const Handle(Geom_Surface) pipe = new Geom_CylindricalSurface(gp_Ax3(), 30);
  struct Case {
    double angle;
    int mostDegree, mostArcs, degree;
    bool isOneArc;
  };
  // A quarter turn or so fits in one arc of modest degree. Nearly a full turn takes several arcs
  // when the degree is limited, or a higher degree when only 2 arcs are allowed.
  for (const auto& [angle, mostDegree, mostArcs, degree, isOneArc] :
       {Case{1.5, 15, 50, 6, true}, Case{6.2, 8, 50, 5, false}, Case{6.2, 3, 50, 3, false},
        Case{6.2, 9, 2, 9, false}}) {
    const VEXFittedSurface fit =
        VEXFitSurfaceSimply(new GeomAdaptor_Surface(pipe, 0, angle, 0, 80), 1e-3, mostDegree, 15, mostArcs, 9);
    EXPECT_LE(fit.deviation, 1e-3);
    EXPECT_LE(fit.surface->UDegree(), degree) << angle << ' ' << mostDegree;
    EXPECT_EQ(fit.surface->NbUKnots() == 2, isOneArc);
    EXPECT_LE(fit.surface->NbUKnots() - 1, mostArcs);
    // The pipe is straight in v, so degree 1 between two knots is enough there.
    EXPECT_EQ(fit.surface->VDegree(), 1);
    EXPECT_EQ(fit.surface->NbVKnots(), 2);
  }
}

TEST(SplineFit, ACurveNearFewPointsKeepsItsTolerance) {
  for (const VEXFollowing& how :
       {VEXFollowing{.degree = 5, .mostArcs = 15, .tolerance = 0.01}, {.degree = 15, .mostArcs = 1, .tolerance = 0.01}})
    for (int k = 0; k < 40; ++k) {
      VEXPointRow row{2, {}};
      double straight = 0;
      for (int i = 0; i < 7 + k % 3; ++i) {
        row.points.insert(row.points.end(), {20.0 * i, 10 * std::sin(97 * k + i * i)});
        // The coordinates lie flat in pairs, so the last number is this point's height and the one
        // two places before it is the previous point's.
        if (i > 0)
          straight += std::hypot(20, row.points[row.points.size() - 1] - row.points[row.points.size() - 3]);
      }
      const VEXFitted fit = VEXFollowPoints(row, how);
      EXPECT_LE(fit.deviation, how.tolerance) << k;
      VEXSplineBasis basis(fit.knots);
      double length = 0;
      // The fit runs from 0 to 1. Its length against that of the straight lines between the points
      // shows wide swings which the deviation at the points would not.
      for (int i = 0; i < 500; ++i) {
        const std::vector<double> from = basis.Eval(fit.poles, 2, i / 500.0),
                                  to = basis.Eval(fit.poles, 2, (i + 1) / 500.0);
        length += std::hypot(to[0] - from[0], to[1] - from[1]);
      }
      EXPECT_LE(length, 1.8 * straight) << k; // it does not shoot off
    }
}

TEST(SplineFit, ARationalCircleGetsNoCornersWhereItsArcsMeet) {
  const Handle(Geom_Curve) round = new Geom_TrimmedCurve(new Geom_Circle(gp_Ax2(), 20), 0, 2 * M_PI);
  const Handle(Geom_BSplineCurve) ring = GeomConvert::CurveToBSplineCurve(round, Convert_QuasiAngular);
  const Handle(Geom_BSplineCurve) arcs = GeomConvert::CurveToBSplineCurve(round, Convert_TgtThetaOver2_4);
  for (const Handle(Geom_BSplineCurve) & source : {ring, arcs}) {
    VEXFitSource smooth = VEXMendBreaks(VEXFitSourceOf(new GeomAdaptor_Curve(source)));
    smooth.keepsWays = true;
    const VEXFitted fit = VEXFitSimply(smooth, 0.1, 5, 50);
    EXPECT_LE(fit.deviation, 0.1);
    const Handle(Geom_BSplineCurve) spline = VEXMakeSpline(fit);
    // Tangents are taken just before and just after each inner knot, since a single value at the
    // knot could not show a corner. The check below does the same where the circle closes.
    for (int i = 2; i < spline->NbKnots(); ++i)
      EXPECT_LE(spline->DN(spline->Knot(i) - 1e-9, 1).Angle(spline->DN(spline->Knot(i) + 1e-9, 1)), 1e-4) << i;
    EXPECT_LE(spline->DN(spline->FirstParameter(), 1).Angle(spline->DN(spline->LastParameter(), 1)), 1e-6);
  }
}

TEST(SplineFit, ControlPointsStayNearTheShape) {
  TColgp_Array1OfPnt poles(1, 24);
  TColStd_Array1OfReal weights(1, 24), knots(1, 22);
  TColStd_Array1OfInteger times(1, 22);
  for (int i = 0; i < 24; ++i) {
    // The radius goes between 42.5 and 57.5, and the first and last control points coincide. One
    // weight of 1.01 is enough to make the ring rational.
    const double a = 2 * M_PI * i / 23, r = 50 * (1 + 0.15 * std::cos(2 * a));
    poles(i + 1) = gp_Pnt(r * std::cos(a), r * std::sin(a), 0);
    weights(i + 1) = i == 7 ? 1.01 : 1;
  }
  for (int i = 1; i <= 22; ++i)
    knots(i) = i, times(i) = i == 1 || i == 22 ? 4 : 1;
  const Handle(Geom_BSplineCurve) ring = new Geom_BSplineCurve(poles, weights, knots, times, 3);
  const VEXFitted fit = VEXFitSimply(VEXFitSourceOf(new GeomAdaptor_Curve(ring)), 0.5, 15, 50);
  EXPECT_LE(fit.deviation, 0.5);
  // A curve of high degree can stay close to its source while its control points swing far out, so
  // the deviation alone would not show this.
  for (const double coordinate : fit.poles)
    EXPECT_LE(std::abs(coordinate), 150);
}

TEST(SplineFit, SurfacesKeepTheToleranceBetweenTheSamplesToo) {
  TColgp_Array2OfPnt points(1, 8, 1, 6);
  for (int i = 1; i <= 8; ++i)
    for (int j = 1; j <= 6; ++j)
      points(i, j) = gp_Pnt(10 * i, 10 * j, 3 * std::sin(i * 1.1) * std::cos(j * 0.9));
  const Handle(Geom_BSplineSurface) waves = GeomAPI_PointsToBSplineSurface(points).Surface();
  const gp_Ax3 place;
  const struct {
    const char* name;
    Handle(Geom_Surface) surface;
  } cases[] = {
      {"offset waves", new Geom_OffsetSurface(waves, 2)},
      {"ball", new Geom_RectangularTrimmedSurface(new Geom_SphericalSurface(place, 30), 0.0, 4.0, -1.0, 1.0)},
      {"cone", new Geom_RectangularTrimmedSurface(new Geom_ConicalSurface(place, 0.5, 10), 1.0, 3.0, 0.0, 40.0)}};
  for (const auto& c : cases)
    for (const double tolerance : {0.1, 1e-3}) {
      const Handle(GeomAdaptor_Surface) adaptor = new GeomAdaptor_Surface(c.surface);
      const VEXFittedSurface fit = VEXFitSurface(adaptor, 5, 5, tolerance, 60, 60);
      // The grid of 151 by 151 points is independent of the fit. It checks the tolerance and also
      // that the reported deviation is not too low by more than a twentieth.
      double u0, u1, v0, v1, most = 0;
      c.surface->Bounds(u0, u1, v0, v1);
      for (int i = 0; i <= 150; ++i)
        for (int j = 0; j <= 150; ++j) {
          const double u = u0 + (u1 - u0) * i / 150, v = v0 + (v1 - v0) * j / 150;
          most = std::max(most, c.surface->Value(u, v).Distance(fit.surface->Value(u, v)));
        }
      EXPECT_LE(most, tolerance) << c.name;
      EXPECT_LE(fit.deviation, tolerance) << c.name;
      EXPECT_LE(most, fit.deviation * 1.05 + 1e-12) << c.name;
      // The number of patches is only recorded with the test result and has no limit here.
      RecordProperty(std::string(c.name) + " patches", (fit.surface->NbUKnots() - 1) * (fit.surface->NbVKnots() - 1));
    }
}

/// All of its lines would take a hundred times as many points.
TEST(SplineFit, AFewLinesTellThatASurfaceCannotBeFitted) {
  int asked = 0;
  const auto points = [&](double u, double v) {
    ++asked;
    // At u = 0.37 the slope in u grows without bound, which no polynomial patch can follow, so
    // more knots help only slowly.
    return gp_Pnt(u, v, std::sqrt(std::abs(u - 0.37)) * (1 + v));
  };
  std::vector<VEXFitBreak> breaks;
  // The 49 breaks cut v into 50 strips, which makes sampling the whole surface costly.
  for (int i = 1; i < 50; ++i)
    breaks.push_back({i / 50.0, 1});
  EXPECT_THROW(VEXFitSurface(new VEXPointSurface(points, {0, 1}, {0, 1, breaks}), 5, 5, 1e-5, 30, 60, {}, 1e-4),
               VEXError);
  // The counter is held by reference and so also tells what was asked before the throw. Giving up
  // late would throw as well but fail here.
  EXPECT_LT(asked, 200'000);
}
