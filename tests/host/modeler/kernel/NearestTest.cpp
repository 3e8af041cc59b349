/*
 * Checks the searches for the nearest place on surfaces and curves, and for the places where lines
 * pierce surfaces. Reference values come from a brute-force descent or dense sampling, which
 * cannot get nearer than the true minimum, so those comparisons are one-sided; from points taken
 * on the shape itself, which must give a distance of zero; or from a formula. Followers are fed
 * points along a path and compared with a full search at each one. Parts are passed as limits, and
 * an answer has to stay within them.
 */
#include <gtest/gtest.h>

#include <GeomAPI_Interpolate.hxx>
#include <GeomAPI_PointsToBSplineSurface.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <IntCurveSurface_HInter.hxx>
#include <TColgp_Array2OfPnt.hxx>
#include <TColgp_HArray1OfPnt.hxx>

#include <random>

#include "VEXKernelGuard.h"
#include "VEXNearestFollower.h"
#include "VEXNearestOnCurve.h"
#include "VEXNearestOnSurface.h"
#include "VEXPierce.h"

namespace {

/// From the nearest of many samples downhill, as long as any step leads nearer.
double BruteForce(const Adaptor3d_Surface& s, const gp_Pnt& p, const VEXNearestOnSurface::Limits& l) {
  struct Place {
    double distance, u, v;
  };
  constexpr int n = 100;
  const double width = l.uHigh - l.uLow, height = l.vHigh - l.vLow;
  std::vector<Place> places;
  for (int i = 0; i <= n; ++i)
    for (int j = 0; j <= n; ++j) {
      const double u = l.uLow + width * i / n, v = l.vLow + height * j / n;
      places.push_back({s.Value(u, v).Distance(p), u, v});
    }
  // Descends from eight samples, not one, because the nearest sample may lie in a hollow whose
  // bottom is not the lowest.
  std::partial_sort(places.begin(), places.begin() + 8, places.end(),
                    [](const Place& a, const Place& b) { return a.distance < b.distance; });
  double best = 1e300;
  for (int k = 0; k < 8; ++k) {
    Place at = places[static_cast<std::size_t>(k)];
    // Steps are fractions of the width and height. They begin at one grid cell, 0.01, and halve
    // when no neighbour is nearer; after 24 halvings they fall below 1e-9 and the descent ends.
    for (double step = 1.0 / n; step > 1e-9;) {
      const Place before = at;
      for (const auto& [du, dv] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, -1}, {1, -1}, {-1, 1}}) {
        const double u = std::clamp(before.u + du * step * width, l.uLow, l.uHigh);
        const double v = std::clamp(before.v + dv * step * height, l.vLow, l.vHigh);
        // A gain has to exceed 1e-13, or rounding could keep the descent moving without end.
        if (const double distance = s.Value(u, v).Distance(p); distance < at.distance - 1e-13)
          at = {distance, u, v};
      }
      if (at.distance == before.distance)
        step /= 2;
    }
    best = std::min(best, at.distance);
  }
  return best;
}

// A sheet of hills and hollows up to about 8 high, approximated from points 10 apart, with many
// places where a downhill search could get stuck.
Handle(Geom_Surface) Waves() {
  TColgp_Array2OfPnt points(1, 12, 1, 10);
  for (int i = 1; i <= 12; ++i)
    for (int j = 1; j <= 10; ++j)
      points(i, j) = gp_Pnt(10 * i, 10 * j, 8 * std::sin(i * 1.1) * std::cos(j * 0.9));
  return Handle(Geom_Surface)(GeomAPI_PointsToBSplineSurface(points).Surface());
}

/// A surface whose parameters run slowly over most of it.
Handle(Geom_Surface) Stretched() {
  TColgp_Array2OfPnt points(1, 14, 1, 12);
  for (int i = 1; i <= 14; ++i)
    for (int j = 1; j <= 12; ++j)
      points(i, j) = gp_Pnt(7 * i, 8 * j, 9 * std::sin(i * 1.3) * std::cos(j * 1.1));
  const Handle(Geom_BSplineSurface) surface = GeomAPI_PointsToBSplineSurface(points).Surface();
  TColStd_Array1OfReal knots = surface->UKnots();
  // The knots keep their order but crowd towards the end: one at a tenth of the range goes to
  // 0.1^0.2, about 0.63, so that first tenth now takes up 63 percent of the parameters.
  for (double& knot : knots)
    knot = std::pow((knot - knots.First()) / (surface->UKnots().Last() - surface->UKnots().First()), 0.2);
  surface->SetUKnots(knots);
  return Handle(Geom_Surface)(surface);
}

/// A vase, closed at both ends.
Handle(Geom_Surface) Vase() {
  // The first and last pole lie on the axis of revolution, so there a whole circle of parameters
  // falls on one point.
  TColgp_Array1OfPnt poles(1, 5);
  poles(1) = gp_Pnt(0, 0, -20), poles(2) = gp_Pnt(25, 0, -15), poles(3) = gp_Pnt(5, 0, 0), poles(4) = gp_Pnt(30, 0, 10);
  poles(5) = gp_Pnt(0, 0, 22);
  TColStd_Array1OfReal knots(1, 3);
  TColStd_Array1OfInteger times(1, 3);
  knots(1) = 0, knots(2) = 1, knots(3) = 2, times(1) = 4, times(2) = 1, times(3) = 4;
  return new Geom_SurfaceOfRevolution(new Geom_BSplineCurve(poles, knots, times, 3), gp::OZ());
}

/// A roof: not smooth along u = 1.
Handle(Geom_Surface) Roof() {
  // Of degree 1 both ways, the roof consists of two planes that meet in a ridge at x = 100, z =
  // 40.
  TColgp_Array2OfPnt poles(1, 3, 1, 2);
  for (int i = 1; i <= 3; ++i)
    for (int j = 1; j <= 2; ++j)
      poles(i, j) = gp_Pnt(50 * i, 100 * j, i == 2 ? 40 : 0);
  TColStd_Array1OfReal ku(1, 3), kv(1, 2);
  TColStd_Array1OfInteger mu(1, 3), mv(1, 2);
  ku(1) = 0, ku(2) = 1, ku(3) = 2, kv(1) = 0, kv(2) = 1;
  mu(1) = 2, mu(2) = 1, mu(3) = 2, mv(1) = 2, mv(2) = 2;
  return new Geom_BSplineSurface(poles, ku, kv, mu, mv, 1, 1);
}

} // namespace

TEST(Nearest, SurfacesOfEveryKindAgreeWithBruteForce) {
  const gp_Ax3 place(gp_Pnt(50, 50, 0), gp::DZ());
  // The cone has radius 0 at v = 0, so its apex lies there: one of the cuts below starts at the
  // apex, the other runs through it from -20 to 40.
  const Handle(Geom_Surface) torus = new Geom_ToroidalSurface(place, 40, 10),
                             cone = new Geom_ConicalSurface(place, 0.5, 0);
  const struct {
    const char* name;
    Handle(Geom_Surface) surface;
  } cases[] = {{"waves", Waves()},
               {"stretched", Stretched()},
               {"roof", Roof()},
               {"vase", Vase()},
               {"sphere", new Geom_SphericalSurface(place, 30)},
               {"spline sphere", GeomConvert::SurfaceToBSplineSurface(new Geom_SphericalSurface(place, 30))},
               {"torus", torus},
               {"spline torus", GeomConvert::SurfaceToBSplineSurface(torus)},
               {"cone from its apex", new Geom_RectangularTrimmedSurface(cone, 0, 40, false)},
               {"cone beyond its apex", new Geom_RectangularTrimmedSurface(cone, -20, 40, false)}};
  std::mt19937 random(7);
  std::uniform_real_distribution<double> any(-60, 160), ratio(0, 0.7);
  for (const auto& c : cases) {
    const Handle(GeomAdaptor_Surface) adaptor = new GeomAdaptor_Surface(c.surface);
    const VEXNearestOnSurface search(adaptor);
    const VEXNearestOnSurface::Limits whole = search.GetLimits();
    for (int k = 0; k < 40; ++k) {
      VEXMathPoint p(any(random), any(random), any(random) / 3);
      // There whole circles of the sphere, torus and cones may be equally near, and no direction
      // around leads downhill.
      if (k % 10 == 0) // on the axis
        p.x = p.y = 50;
      const VEXNearestOnSurface::Answer answer = search.Find(p);
      EXPECT_LE(answer.distance, BruteForce(*adaptor, gp_Pnt(p.x, p.y, p.z), whole) + 1e-6) << c.name << " " << k;
      EXPECT_NEAR(answer.point.DistanceTo(p), answer.distance, 1e-9);
      EXPECT_NEAR(search.FindFrom(p, answer.u, answer.v).distance, answer.distance, 1e-9) << c.name << " " << k;
      VEXNearestOnSurface::Limits part = whole;
      // The part starts at most 0.7 into the range and is 0.3 or 0.2 of it wide, so it never
      // leaves the whole.
      part.uLow += ratio(random) * (whole.uHigh - whole.uLow);
      part.vLow += ratio(random) * (whole.vHigh - whole.vLow);
      part.uHigh = part.uLow + 0.3 * (whole.uHigh - whole.uLow);
      part.vHigh = part.vLow + 0.2 * (whole.vHigh - whole.vLow);
      EXPECT_LE(search.Find(p, &part).distance, BruteForce(*adaptor, gp_Pnt(p.x, p.y, p.z), part) + 1e-6)
          << "part of " << c.name << " " << k;
    }
  }
}

TEST(Nearest, WhoFollowsPointsMissesNoNearerPlace) {
  const auto sheet = [](double length, double fold) { // which lies over itself where the fold is deep
    TColgp_Array2OfPnt points(1, 25, 1, 9);
    // Along x the sheet advances by length / 24 per sample, and the fold can take back up to 0.8 *
    // fold. For 300 and 8 that is 12.5 against 6.4, so the sheet keeps going forward; for 300 and
    // 30 it is 12.5 against 24, and it doubles back.
    for (int i = 1; i <= 25; ++i)
      for (int j = 1; j <= 9; ++j)
        points(i, j) = gp_Pnt(length * (i - 1) / 24 + fold * std::sin(0.8 * i), 12.0 * j,
                              fold * std::cos(0.8 * i) + 6 * std::sin(0.7 * j));
    return GeomAPI_PointsToBSplineSurface(points).Surface();
  };
  for (const auto& [length, fold] : {std::pair(100.0, 0.0), {300.0, 0.0}, {300.0, 8.0}, {300.0, 30.0}, {100.0, 25.0}}) {
    const VEXNearestOnSurface search(new GeomAdaptor_Surface(sheet(length, fold)));
    // Kept for the whole path, since it is the step from one point to the next that is tested; a
    // new one per point would test only its first search.
    VEXNearestFollower follower(search);
    for (int i = 0; i < 3000; ++i) {
      const double t = i / 3000.0;
      const VEXMathPoint point(length * (0.5 + 0.55 * std::sin(37 * t)), 60 + 60 * std::cos(23 * t),
                               40 * std::sin(51 * t));
      ASSERT_NEAR(follower.Find(point).distance, search.Find(point).distance, 1e-6)
          << length << " " << fold << " " << i;
    }
  }
}

/// The samples beside a point of this sheet lie farther off than those on the next wave.
TEST(Nearest, WavesWhoseLinesRunSlantwiseAreNotTakenForEachOther) {
  // Shifted by 3000 in x over 100 in y, the crests run almost along x, so waves about 79 apart in
  // x lie only about 79 / 30 = 2.6 apart across.
  TColgp_Array2OfPnt poles(1, 13, 1, 2);
  for (int i = 0; i < 13; ++i)
    for (int j = 0; j < 2; ++j)
      poles(i + 1, j + 1) = gp_Pnt(20 * i + 3000 * j, 100 * j, 10 * std::sin(1.6 * i));
  TColStd_Array1OfReal ku(1, 12), kv(1, 2);
  TColStd_Array1OfInteger mu(1, 12), mv(1, 2);
  for (int i = 1; i <= 12; ++i)
    ku(i) = i, mu(i) = i % 11 == 1 ? 3 : 1;
  kv(1) = 0, kv(2) = 1, mv(1) = mv(2) = 2;
  const Handle(Geom_Surface) surface = new Geom_BSplineSurface(poles, ku, kv, mu, mv, 2, 1);
  const VEXNearestOnSurface search(new GeomAdaptor_Surface(surface));
  std::mt19937 random(3);
  std::uniform_real_distribution<double> any(0, 1);
  for (int k = 0; k < 500; ++k) {
    // A point on the surface itself, so a distance clearly above zero means that another wave was
    // taken.
    const VEXMathPoint on = VEXFromKernel(surface->Value(1 + 11 * any(random), any(random)));
    ASSERT_LE(search.Find(on).distance, 1e-6) << k;
    ASSERT_LE(search.FindFeet(on, 1e-3).front().distance, 1e-6) << k;
  }
}

TEST(Nearest, PartsOfAClosedSurfaceMayRunOverItsSeams) {
  const Handle(GeomAdaptor_Surface) torus = new GeomAdaptor_Surface(new Geom_ToroidalSurface(gp_Ax3(), 20, 6));
  const VEXNearestOnSurface search(torus);
  std::mt19937 random(2);
  std::uniform_real_distribution<double> any(-30, 30);
  // A period is about 6.28, so the part from 5 to 8 passes a seam, the one from -1 to 1 starts
  // before zero, and 13 to 14 lies wholly two turns on, where 13 stands for 13 - 4 pi, about 0.43.
  for (const VEXNearestOnSurface::Limits& part : {VEXNearestOnSurface::Limits{0, VEX2PI, 5, 8},
                                                  {5, 8, 0, VEX2PI},
                                                  {-1, 1, 5, 8},
                                                  {1, 1 + VEX2PI, -7, -7 + VEX2PI},
                                                  {13, 14, 1, 2}})
    for (int k = 0; k < 30; ++k) {
      const VEXMathPoint p(any(random), any(random), any(random) / 3);
      const VEXNearestOnSurface::Answer answer = search.Find(p, &part);
      EXPECT_LE(answer.distance, BruteForce(*torus, gp_Pnt(p.x, p.y, p.z), part) + 1e-6) << part.uLow << " " << k;
      EXPECT_NEAR(VEXFromKernel(torus->Value(answer.u, answer.v)).DistanceTo(p), answer.distance, 1e-9);
      // The parameters must come back in the turn the part was given in, not reduced to the first
      // period.
      EXPECT_TRUE(answer.u >= part.uLow && answer.u <= part.uHigh && answer.v >= part.vLow && answer.v <= part.vHigh);
      EXPECT_NEAR(search.FindFrom(p, answer.u, answer.v, &part).distance, answer.distance, 1e-9);
    }
}

TEST(Nearest, NothingIsMissedNearTheTipOfACone) {
  const Handle(Geom_Surface) cone = new Geom_ConicalSurface(gp_Ax3(), 0.5, 10);
  // The radius is 10 + v * sin(0.5), which is zero at v of about -20.9.
  const double tip = -10 / std::sin(0.5);
  const gp_Pnt at = cone->Value(0, tip);
  const Handle(Geom_Surface) cut = new Geom_RectangularTrimmedSurface(cone, tip, 0, false);
  std::mt19937 random(4);
  std::uniform_real_distribution<double> any(-1, 1);
  for (const Handle(Geom_Surface) & surface :
       {cone, cut, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(cut))}) {
    const VEXNearestOnSurface search(new GeomAdaptor_Surface(surface));
    // The whole cone goes on beyond its tip as a mirror image, so a point below the tip is judged
    // like one above; the cut cone has only the tip to offer there.
    const bool isWhole = surface == cone;
    // Within reach 5 a point lies at most 8.7 from the tip, well short of the 20.9 to the end of
    // the cut cone, so only the line and the tip matter.
    for (const double reach : {0.01, 1.0, 5.0})
      for (int k = 0; k < 200; ++k) {
        const gp_Vec away(reach * any(random), reach * any(random), reach * any(random));
        // In the half plane through the axis: the distance to its line, or to the tip behind it.
        const double aside = std::hypot(away.X(), away.Y()), up = isWhole ? std::abs(away.Z()) : away.Z();
        // Projects the offset on a line of the cone, which runs along (sin 0.5, cos 0.5). An
        // offset 3 aside and 4 up gives 4.95, so the foot lies on the line, at a distance of 3 *
        // cos 0.5 - 4 * sin 0.5, about 0.72; a negative value puts the foot at the tip.
        const double along = aside * std::sin(0.5) + up * std::cos(0.5);
        const double expected = along > 0 ? std::abs(aside * std::cos(0.5) - up * std::sin(0.5)) : away.Magnitude();
        EXPECT_NEAR(search.Find(VEXFromKernel(at.Translated(away))).distance, expected, 1e-7)
            << surface->DynamicType()->Name() << " " << reach << " " << k;
      }
  }
}

TEST(Nearest, ASurfaceThatIsDrawnTogetherToAPointIsFoundThere) {
  TColgp_Array2OfPnt poles(1, 2, 1, 2);
  // With all poles in one place the derivatives vanish everywhere, so no step can be computed from
  // them, and any parameters are a right answer.
  poles.Init(gp_Pnt(0.1, 0.2, 0.3));
  TColStd_Array1OfReal knots(1, 2);
  knots(1) = 0, knots(2) = 1;
  TColStd_Array1OfInteger multiplicities(1, 2);
  multiplicities.Init(2);
  const Handle(Geom_BSplineSurface) surface =
      new Geom_BSplineSurface(poles, knots, knots, multiplicities, multiplicities, 1, 1);
  const VEXNearestOnSurface nearest(new GeomAdaptor_Surface(surface));
  for (int i = 1; i <= 50; ++i) {
    const VEXMathPoint from(0.7 * i, 0.3 * i, 5);
    EXPECT_NEAR(nearest.Find(from).distance, from.DistanceTo({0.1, 0.2, 0.3}), 1e-9);
  }
}

TEST(Nearest, AroundAPoleTheWayLeadsOverTheSeam) {
  // Along v the rings of poles start and end with radius 0, so u makes no difference at either
  // end.
  constexpr double radius[] = {0, 10, 14, 10, 0}, height[] = {0, 0, 10, 20, 20};
  TColgp_Array2OfPnt poles(1, 9, 1, 5); // a balloon, closed along u
  for (int i = 0; i < 9; ++i)
    for (int j = 0; j < 5; ++j)
      poles(i + 1, j + 1) =
          gp_Pnt(radius[j] * std::cos(i % 8 * VEXPI / 4), radius[j] * std::sin(i % 8 * VEXPI / 4), height[j]);
  TColStd_Array1OfReal ku(1, 8), kv(1, 2);
  TColStd_Array1OfInteger mu(1, 8), mv(1, 2);
  for (int i = 1; i <= 8; ++i)
    ku(i) = i - 1, mu(i) = i == 1 || i == 8 ? 3 : 1;
  kv(1) = 0, kv(2) = 1, mv(1) = mv(2) = 5;
  const Handle(GeomAdaptor_Surface) balloon =
      new GeomAdaptor_Surface(new Geom_BSplineSurface(poles, ku, kv, mu, mv, 2, 4));
  const VEXNearestOnSurface search(balloon);
  // Close to the ends the rings are tiny, with a radius of about 0.16 at v = 0.004, so the nearest
  // sample may well lie on the other side of the seam from the point.
  for (int i = 0; i < 50; ++i)
    for (const double v : {0.004, 0.99, 0.995})
      EXPECT_LE(search.Find(VEXFromKernel(balloon->Value(0.07 + 0.14 * i, v))).distance, 1e-6) << i << " " << v;
}

/// Where one sample lies on either side of the bend.
TEST(Nearest, FollowersCrossAVerySharpBend) {
  for (const double open : {0.1, 0.02}) {
    // The middle poles cross over, so at the top the sheet runs in x at only 75 * open per unit of
    // parameter; at open = 0 it would have a cusp. The top lies at z = 75, and the points wander
    // just below it, from 74.6 to 75, between both sides.
    const double xs[] = {0, 100 - 50 * open, 50 * open, 100}, zs[] = {0, 100, 100, 0};
    TColgp_Array2OfPnt poles(1, 4, 1, 2);
    for (int i = 0; i < 4; ++i)
      for (int j = 0; j < 2; ++j)
        poles(i + 1, j + 1) = gp_Pnt(xs[i], 100 * j, zs[i]);
    const VEXNearestOnSurface search(new GeomAdaptor_Surface(new Geom_BezierSurface(poles)));
    VEXNearestFollower follower(search);
    for (int i = 0; i < 3000; ++i) {
      const VEXMathPoint point(50 + 0.15 * std::sin(0.7 * i), 50 + 40 * std::sin(0.001 * i),
                               74.8 + 0.2 * std::cos(0.31 * i));
      ASSERT_LE(follower.Find(point).distance, search.Find(point).distance + 1e-6) << open << ' ' << i;
    }
  }
}

/// Wherever the way of the points leads, also over a fold.
TEST(Nearest, FollowersAgreeWithTheFullSearch) {
  // At length 1 the sheet advances by 5 in x per sample, while the wave takes back up to 9 * 0.7 =
  // 6.3, so it folds over; at 3 and 9 it does not.
  for (const double length : {1.0, 3.0, 9.0}) {
    TColgp_Array2OfPnt points(1, 20, 1, 10);
    for (int i = 0; i < 20; ++i)
      for (int j = 0; j < 10; ++j)
        points(i + 1, j + 1) = gp_Pnt(5 * length * i + 9 * std::sin(i * 0.7), 10 * j, 12 * std::cos(i * 0.7));
    const VEXNearestOnSurface search(
        new GeomAdaptor_Surface(GeomAPI_PointsToBSplineSurface(points, 3, 3, GeomAbs_C2, 1e-3).Surface()));
    VEXNearestFollower follower(search);
    for (int i = 0; i < 3000; ++i) {
      const double t = i / 3000.0;
      const VEXMathPoint point(95 * length * t, 45 + 44 * std::sin(40 * t), 8 * std::sin(11 * t));
      ASSERT_LE(follower.Find(point).distance, search.Find(point).distance + 1e-6) << length << ' ' << i;
    }
  }
}

TEST(Nearest, CurvesOfEveryKindAgreeWithBruteForce) {
  Handle(TColgp_HArray1OfPnt) points = new TColgp_HArray1OfPnt(1, 15);
  for (int i = 1; i <= 15; ++i)
    points->SetValue(i, gp_Pnt(10 * std::cos(i * 1.3), 10 * std::sin(i * 0.9), i));
  GeomAPI_Interpolate wild(points, false, 1e-9);
  wild.Perform();
  TColgp_Array1OfPnt corners(1, 4);
  corners(1) = gp_Pnt(0, 0, 0), corners(2) = gp_Pnt(10, 0, 0), corners(3) = gp_Pnt(10, 10, 0),
  corners(4) = gp_Pnt(0, 10, 5);
  TColStd_Array1OfReal knots(1, 4);
  TColStd_Array1OfInteger multiplicities(1, 4);
  for (int i = 1; i <= 4; ++i)
    knots(i) = i, multiplicities(i) = i == 1 || i == 4 ? 2 : 1;
  struct Case {
    std::string name;
    Handle(Geom_Curve) curve;
  };
  std::vector<Case> cases = {{"wild", Handle(Geom_Curve)(wild.Curve())},
                             {"polyline", new Geom_BSplineCurve(corners, knots, multiplicities, 1)},
                             {"circle", new Geom_Circle(gp::XOY(), 7)},
                             {"line", new Geom_TrimmedCurve(new Geom_Line(gp::OX()), -5, 9)}};
  std::mt19937 random(3);
  std::uniform_real_distribution<double> any(-20, 20), ratio(0, 0.7);
  for (int k = 0; k < 40; ++k) { // some arcs a hundred times as long as others, by their parameters
    const int degree = 2 + k % 5, arcs = 1 + k % 7;
    TColgp_Array1OfPnt poles(1, arcs + degree);
    for (gp_Pnt& pole : poles)
      pole.SetCoord(any(random), any(random), any(random));
    TColStd_Array1OfReal uneven(1, arcs + 1);
    TColStd_Array1OfInteger times(1, arcs + 1);
    for (int i = 1; i <= arcs + 1; ++i) {
      // A step between knots lies between 0.01^0.7, about 0.04, and 1.
      uneven(i) = i == 1 ? 0 : uneven(i - 1) + std::pow(0.01, ratio(random));
      times(i) = i == 1 || i == arcs + 1 ? degree + 1 : 1;
    }
    cases.push_back({"spline " + std::to_string(k), new Geom_BSplineCurve(poles, uneven, times, degree)});
  }
  for (const Case& c : cases) {
    const Handle(GeomAdaptor_Curve) adaptor = new GeomAdaptor_Curve(c.curve);
    const VEXNearestOnCurve search(adaptor);
    const double low = adaptor->FirstParameter(), range = adaptor->LastParameter() - low;
    std::vector<gp_Pnt> samples;
    for (int i = 0; i <= 5000; ++i)
      samples.push_back(adaptor->Value(low + range * i / 5000));
    for (int k = 0; k < 20; ++k) {
      const VEXMathPoint p(any(random), any(random), any(random));
      // The draw stays below 3500, so the last sample of the part is at most 4999. The ends of the
      // part fall on samples, so those from first to last all belong to it.
      const int first = static_cast<int>(5000 * ratio(random)), last = first + 1500;
      const VEXNearestOnCurve::Range part = {low + range * first / 5000, low + range * last / 5000};
      double brute = 1e300, brutePart = 1e300;
      for (int i = 0; i <= 5000; ++i) {
        const double distance = samples[static_cast<std::size_t>(i)].Distance(gp_Pnt(p.x, p.y, p.z));
        brute = std::min(brute, distance);
        if (i >= first && i <= last)
          brutePart = std::min(brutePart, distance);
      }
      EXPECT_LE(search.Find(p).distance, brute + 1e-9) << c.name << " " << k;
      EXPECT_LE(search.Find(p, &part).distance, brutePart + 1e-9) << "part of " << c.name << " " << k;
    }
  }
}

/// Where a curve on a surface crosses two knots at once, rounding may leave a sliver between them.
TEST(Nearest, NoSliverOfACurveStopsTheWay) {
  // The second and third pole coincide, so the arc between the two middle knots has no length as
  // well as almost no parameter range.
  const double places[] = {0, 0.5 - 1.2e-13, 0.5, 1};
  const gp_Pnt start(17969.75, 19264.23, 24052.51), knee(19264.23, 19264.23, 24052.51), end(20558.7, 19264.2, 24052.49);
  TColgp_Array1OfPnt poles(1, 4);
  TColStd_Array1OfReal knots(1, 4);
  TColStd_Array1OfInteger times(1, 4);
  for (int i = 1; i <= 4; ++i) {
    knots(i) = places[i - 1];
    times(i) = i % 3 == 1 ? 2 : 1;
    poles(i) = i == 1 ? start : i == 4 ? end : knee;
  }
  const Handle(Geom_Curve) curve = new Geom_BSplineCurve(poles, knots, times, 1);
  const VEXNearestOnCurve nearest(new GeomAdaptor_Curve(curve));
  // Starts lie on both sides of the sliver and at its very ends, targets on either side of it. A
  // target lies on the curve, so the way is complete only at distance zero.
  for (const double from : {0.2, 0.49, places[1], 0.5, 0.8})
    for (const double to : {0.1, 0.505, 0.9})
      EXPECT_LT(nearest.FindFrom(VEXFromKernel(curve->Value(to)), from).distance, 1e-6) << from << " " << to;
}

TEST(Nearest, PartsOfACircleMayRunOverItsEnd) {
  const VEXNearestOnCurve search(new GeomAdaptor_Curve(new Geom_Circle(gp::XOY(), 5)));
  for (const double low : {-7.0, -1.0, 0.0, 3.0, 6.0, 20.0})
    for (const double length : {1.0, 4.0, VEX2PI})
      for (int i = 0; i <= 20; ++i) {
        const double at = low + length * i / 20;
        const VEXNearestOnCurve::Range part = {low, low + length};
        const VEXNearestOnCurve::Answer answer = search.Find({7 * std::cos(at), 7 * std::sin(at), 0}, &part);
        EXPECT_NEAR(answer.distance, 2, 1e-9);
        // Compared by cosine because angles a whole turn apart are the same place, as at both ends
        // of a part of full length.
        EXPECT_NEAR(std::cos(answer.parameter - at), 1, 1e-9);
        EXPECT_TRUE(answer.parameter >= part.low && answer.parameter <= part.high);
      }
}

TEST(Nearest, FeetLeaveOutWhatLiesBeyondTheEnds) {
  const Handle(GeomAdaptor_Curve) part = new GeomAdaptor_Curve(new Geom_Line(gp::OX()), 0, 10);
  EXPECT_EQ(VEXNearestOnCurve(part).FindFeet({-3, 1, 0}, 0.001).size(), 0u);
  // Beyond the end too, but by less than the tolerance.
  EXPECT_EQ(VEXNearestOnCurve(part).FindFeet({-0.0005, 0, 0}, 0.001).size(), 1u);
  EXPECT_EQ(VEXNearestOnCurve(part).FindFeet({3, 1, 0}, 0.001).size(), 1u);
  EXPECT_NEAR(VEXNearestOnCurve(part).Find({-3, 1, 0}).distance, std::sqrt(10.0), 1e-12);
  const Handle(GeomAdaptor_Surface) circleSides = new GeomAdaptor_Surface(new Geom_SphericalSurface(gp_Ax3(), 5));
  // Every u gives the same point at the pole, and it must count once.
  EXPECT_EQ(VEXNearestOnSurface(circleSides).FindFeet({0, 0, 9}, 0.001).size(), 1u); // the pole
}

TEST(Nearest, LinesPierceSplinesWhereTheKernelSaysSo) {
  const gp_Ax3 place(gp_Pnt(50, 50, 0), gp::DZ());
  std::mt19937 random(11);
  std::uniform_real_distribution<double> any(0, 1);
  for (const Handle(Geom_Surface) & surface :
       {Waves(), Roof(),
        Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(new Geom_ToroidalSurface(place, 40, 10)))}) {
    auto spline = Handle(Geom_BSplineSurface)::DownCast(surface->Copy());
    spline->SetUNotPeriodic();
    spline->SetVNotPeriodic();
    double u0, u1, v0, v1;
    spline->Bounds(u0, u1, v0, v1);
    for (int k = 0; k < 100; ++k) {
      // Aims the line at a point of the surface, so at least one piercing must exist; it starts at
      // most 70 away, well within the 500 searched either way.
      const VEXMathPoint on = VEXFromKernel(spline->Value(u0 + any(random) * (u1 - u0), v0 + any(random) * (v1 - v0)));
      const VEXMathPoint from = on + VEXMathVector(any(random) - 0.5, any(random) - 0.5, 0.2 + any(random)) * 50;
      const VEXMathLine line(from, VEXMathDirection(on - from));
      IntCurveSurface_HInter kernel;
      kernel.Perform(
          new GeomAdaptor_Curve(new Geom_Line(VEXToKernel(from), VEXToKernel(line.GetDirection())), -500, 500),
          new GeomAdaptor_Surface(spline));
      const std::vector<VEXPiercing> found = VEXPierce(spline).Find(line, -500, 500);
      EXPECT_FALSE(found.empty());
      for (const VEXPiercing& hit : found) {
        EXPECT_LE(line.EvalPoint(hit.t).DistanceTo(hit.point), 1e-6);
        EXPECT_LE(VEXFromKernel(spline->Value(hit.u, hit.v)).DistanceTo(hit.point), 1e-9);
        EXPECT_FALSE(hit.touches);
      }
      for (int i = 1; i <= kernel.NbPoints(); ++i)
        EXPECT_TRUE(std::any_of(found.begin(), found.end(), [&](const VEXPiercing& hit) {
          return hit.point.DistanceTo(VEXFromKernel(kernel.Point(i).Pnt())) <= 1e-4;
        })) << k;
    }
  }
  // The line at x = 75, z = 20 lies in the slope of the roof, halfway between z = 0 at x = 50 and
  // z = 40 at x = 100, and it lies in the plane as well; such a line is reported as touching.
  for (const Handle(Geom_Surface) & along :
       {Roof(), Handle(Geom_Surface)(new Geom_Plane(gp_Ax3(gp_Pnt(0, 0, 20), gp::DZ())))})
    EXPECT_TRUE(VEXPierce(along).Find({{75, 0, 20}, VEXMathDirection(0, 1, 0)}, 0, 300).front().touches);
  EXPECT_TRUE(VEXPierce(new Geom_Plane(gp::XOY())).Find({{75, 0, 20}, VEXMathDirection(0, 1, 0)}, 0, 300).empty());
}
