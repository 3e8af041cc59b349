/*
 * Checks the searches for places where a curve meets another curve or a surface. Curves come from
 * Spline or straight from Open CASCADE and are wrapped in Curve, whose part goes into the
 * searches. The results are held against counts and places worked out by hand, against dense
 * sampling, or against Open CASCADE's own intersectors. That last comparison runs one way: what
 * the kernel finds must be found here too, but an extra result does not fail.
 */
#include <gtest/gtest.h>

#include <Adaptor3d_CurveOnSurface.hxx>
#include <Geom2dAPI_InterCurveCurve.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Line.hxx>
#include <GeomAPI.hxx>
#include <GeomAPI_PointsToBSplineSurface.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <IntCurveSurface_HInter.hxx>
#include <gp_Pln.hxx>

#include <random>

#include "VEXCommonStretch.h"
#include "VEXCurveMeeting.h"
#include "VEXSurfaceContact.h"

namespace {

// Clamped at both ends, so the curve starts at the first point and stops at the last, and its
// parameter runs from 0 to the number of arcs. Degree 1 gives a polyline with point i at parameter
// i, counted from 0. At least degree + 1 points are needed, or no arc is left.
Handle(Geom_BSplineCurve) Spline(int degree, const std::vector<gp_Pnt>& points) {
  const int n = static_cast<int>(points.size()), arcs = n - degree;
  TColgp_Array1OfPnt poles(1, n);
  for (int i = 1; i <= n; ++i)
    poles(i) = points[static_cast<std::size_t>(i - 1)];
  TColStd_Array1OfReal knots(1, arcs + 1);
  TColStd_Array1OfInteger times(1, arcs + 1);
  for (int i = 1; i <= arcs + 1; ++i)
    knots(i) = i - 1, times(i) = i == 1 || i == arcs + 1 ? degree + 1 : 1;
  return new Geom_BSplineCurve(poles, knots, times, degree);
}

/// A curve with what a search needs of it.
struct Curve {
  // Spans the whole curve, while the search and the part keep to the range from low to high.
  Handle(GeomAdaptor_Curve) adaptor;
  VEXNearestOnCurve search;
  // Built from search, so it has to stay declared after it: members are initialised in the order
  // of their declaration.
  VEXCurvePart part;

  // A line has no ends, so its huge parameter limits are cut to a million either way; a circle
  // keeps its own.
  explicit Curve(const Handle(Geom_Curve) & curve)
      : Curve(curve, std::max(curve->FirstParameter(), -1e6), std::min(curve->LastParameter(), 1e6)) {}
  Curve(const Handle(Geom_Curve) & curve, double low, double high)
      : adaptor(new GeomAdaptor_Curve(curve)),
        search(new GeomAdaptor_Curve(curve, low, high)), part{search, {low, high}} {}
  VEXMathPoint At(double t) const {
    return VEXMathPoint(adaptor->Value(t).X(), adaptor->Value(t).Y(), adaptor->Value(t).Z());
  }
};

// Circles on these axes start at (0, r, 0) instead of (r, 0, 0). The first runs the same way round
// as one on gp::XOY, the second the other way, because its normal points down.
const gp_Ax2 turned(gp_Pnt(0, 0, 0), gp::DZ(), gp::DY()), over(gp_Pnt(0, 0, 0), -gp::DZ(), gp::DY());

} // namespace

TEST(CurveMeeting, EachPlaceIsFoundOnce) {
  const Curve circle(new Geom_Circle(gp::XOY(), 5)), x(new Geom_Line(gp::OX())),
      high(new Geom_Line(gp_Pnt(0, 5, 0), gp::DX()));
  const Curve beside(new Geom_Circle(gp_Ax2(gp_Pnt(10, 0, 0), gp::DZ()), 5)), same(new Geom_Circle(turned, 5));
  const Curve ellipse(new Geom_Ellipse(gp::XOY(), 8, 3));
  const Curve wiggles(Spline(4, {{0, -3, 0}, {2, 9, 0}, {5, -12, 0}, {8, 9, 0}, {10, -3, 0}}));
  // The first and third share x from 4 to 10, which counts as two meetings, the ends of that
  // stretch. The last passes 0.01 above, ten times the tolerance.
  const Curve bar(Spline(1, {{0, 0, 0}, {10, 0, 0}})), next(Spline(1, {{10, 0, 0}, {10, 9, 0}})),
      along(Spline(1, {{4, 0, 0}, {20, 0, 0}})), passing(Spline(1, {{5, -3, 0.01}, {5, 3, 0.01}}));
  const struct {
    const char* name;
    const Curve &a, &b;
    std::size_t number;
  } cases[] = {{"ellipse", circle, ellipse, 4}, {"touching circle", circle, beside, 1},
               {"line", circle, x, 2},          {"tangent", circle, high, 1},
               {"parallel lines", x, high, 0},  {"wiggles", wiggles, x, 4},
               {"ends touch", bar, next, 1},    {"a common stretch", bar, along, 2},
               {"passing by", bar, passing, 0}, {"the same circle", circle, same, 2}}; // its seams
  for (const auto& c : cases)
    for (const bool swapped : {false, true}) {
      // The result must not depend on which curve comes first; t[0] belongs to the first one
      // given.
      const Curve &a = swapped ? c.b : c.a, &b = swapped ? c.a : c.b;
      const std::vector<VEXApproach> meetings = VEXFindMeetings(a.part, b.part, 0.001);
      EXPECT_EQ(meetings.size(), c.number) << c.name;
      for (const VEXApproach& one : meetings)
        EXPECT_LE(a.At(one.t[0]).DistanceTo(b.At(one.t[1])), 0.001) << c.name;
    }
}

// Two curves that run together meet at endless places, so the expected ones are just the ends of
// the common stretch, whatever corners, seams or short segments lie within it.
TEST(CurveMeeting, ACommonSideIsMetAtBothEndsAndATouchOnce) {
  const Handle(Geom_Curve) line = Spline(1, {{-9, 0, 0}, {99, 0, 0}});
  std::vector<gp_Pnt> corners; // of a rectangle, each rounded by 20 short segments
  for (int i = 0; i <= 84; ++i) {
    const int corner = i / 21 % 4;
    // A quarter turn in 20 steps. Corner 0 goes from (69.5, 0) to (70, 0.5) and corner 1 starts at
    // (70, 39.5), so the side at x = 70 is straight between 0.5 and 39.5.
    const double angle = (corner - 1 + i % 21 / 20.0) * std::acos(0.0);
    corners.emplace_back((corner < 2 ? 69.5 : 10.5) + 0.5 * std::cos(angle),
                         (corner % 3 == 0 ? 0.5 : 39.5) + 0.5 * std::sin(angle), 0);
  }
  // Some rows hinge on small numbers. The narrow strip is 0.0015 wide, just over the tolerance, so
  // its two sides count apart. The near copy is shifted by 0.0012 in y: on the steep flanks the
  // curves are closer than 0.001, at the flat top they are not, and still only the outer ends
  // count. The side that is a little off runs from -0.0002 to 0.0003 and crosses the line on its
  // way, which adds no meeting.
  const struct {
    const char* name;
    Handle(Geom_Curve) a, b;
    std::vector<VEXMathPoint> places;
  } cases[] = {
      {"outlines side by side",
       Spline(1, {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}, {0, 0, 0}}),
       Spline(1, {{20, 0, 0}, {10, 0, 0}, {10, 10, 0}, {20, 10, 0}, {20, 0, 0}}),
       {{10, 0, 0}, {10, 10, 0}}},
      {"round corners",
       Spline(2, {{0, 9, 0}, {0, 0, 0}, {9, 0, 0}, {9, 4, 0}, {9, 14, 0}, {9, 18, 0}, {0, 18, 0}, {0, 9, 0}}),
       Spline(2, {{30, 9, 0}, {30, 0, 0}, {9, 0, 0}, {9, 4, 0}, {9, 14, 0}, {9, 18, 0}, {30, 18, 0}, {30, 9, 0}}),
       {{9, 2, 0}, {9, 16, 0}}},
      {"two of three sides",
       line,
       Spline(1, {{0, -9, 0}, {0, 0, 0}, {50, 0, 0}, {50, 2, 0}, {52, 2, 0}, {52, 0, 0}, {90, 0, 0}, {90, -9, 0}}),
       {{0, 0, 0}, {50, 0, 0}, {52, 0, 0}, {90, 0, 0}}},
      {"a narrow strip across",
       line,
       Spline(1, {{50, -9, 0}, {50, 9, 0}, {50.0015, 9, 0}, {50.0015, -9, 0}}),
       {{50, 0, 0}, {50.0015, 0, 0}}},
      {"a touch", line, Spline(2, {{0, 10, 0}, {50, -10, 0}, {100, 10, 0}}), {{50, 0, 0}}},
      {"a near copy, which parts at the top",
       Spline(3, {{0, 0, 0}, {30, 50, 0}, {70, 50, 0}, {100, 0, 0}}),
       Spline(3, {{0, 0.0012, 0}, {30, 50.0012, 0}, {70, 50.0012, 0}, {100, 0.0012, 0}}),
       {{0, 0, 0}, {100, 0, 0}}},
      {"corners of short segments",
       Spline(1, {{70, -9, 0}, {70, 49, 0}}),
       Spline(1, corners),
       {{70, 0.5, 0}, {70, 39.5, 0}}},
      {"a side that is a little off",
       line,
       Spline(1, {{0, 30, 0}, {0, -0.0002, 0}, {50, 0.0003, 0}, {50, 30, 0}}),
       {{0, 0, 0}, {50, 0, 0}}},
      {"a seam within the side",
       line,
       Spline(1, {{5, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}, {0, 0, 0}, {5, 0, 0}}),
       {{0, 0, 0}, {10, 0, 0}}}};
  for (const auto& c : cases)
    for (const bool swapped : {false, true}) {
      const Curve a(swapped ? c.b : c.a), b(swapped ? c.a : c.b);
      const std::vector<VEXApproach> meetings = VEXFindMeetings(a.part, b.part, 0.001);
      EXPECT_EQ(meetings.size(), c.places.size()) << c.name << (swapped ? ", swapped" : "");
      for (const VEXMathPoint& place : c.places)
        EXPECT_TRUE(std::any_of(meetings.begin(), meetings.end(),
                                [&](const VEXApproach& one) { return one.point[0].DistanceTo(place) <= 0.1; }))
            << c.name << (swapped ? ", swapped: " : ": ") << place.x << " " << place.y;
    }
  std::vector<gp_Pnt> points, beside;
  // Moving the first and last pole by 9 bends only the first and last of the four arcs; in between
  // the copy stays 0.0003 away, within the tolerance.
  for (int i = 0; i < 7; ++i) {
    points.emplace_back(1000 * i, i % 2 * 20, 0);
    beside.emplace_back(1000 * i, i % 2 * 20 + (i % 6 == 0 ? -9 : 0.0003), 0); // it parts at both ends
  }
  const Curve wave(Spline(3, points)), copy(Spline(3, beside));
  EXPECT_EQ(VEXFindMeetings(wave.part, copy.part, 0.001).size(), 2u);
  EXPECT_EQ(VEXFindMeetings(copy.part, wave.part, 0.001).size(), 2u);
  // The circle touches the line at (50, 0). Its seam lies 5 * 0.0006 = 0.003 to the side but only
  // about 0.000001 above the line, so both places are near enough to meet and must still count as
  // one.
  const Handle(Geom_Curve) wheel = new Geom_Circle(gp_Ax2({50, 5, 0}, gp::DZ(), {0.0006, -1, 0}), 5);
  EXPECT_EQ(VEXFindMeetings(Curve(line).part, Curve(wheel).part, 0.001).size(), 1u); // it has its seam beside the touch
}

TEST(CurveMeeting, WildCurvesMissNothing) {
  std::mt19937 random(5);
  std::uniform_real_distribution<double> any(0, 10);
  int crossings = 0;
  for (int k = 0; k < 300; ++k) {
    const bool flat = k % 2 == 0;
    // Four to twelve poles with a degree of 1 to 3, so there are enough poles for the degree. Flat
    // pairs lie at z = 0, where the kernel can intersect them in the plane.
    const auto wild = [&] {
      std::vector<gp_Pnt> points(4 + random() % 9);
      for (gp_Pnt& point : points)
        point.SetCoord(any(random), any(random), flat ? 0 : any(random));
      return Spline(1 + static_cast<int>(random() % 3), points);
    };
    const Handle(Geom_BSplineCurve) one = wild(), other = wild();
    const Curve a(one), b(other);
    const VEXApproach closest = VEXFindClosest(a.part, b.part);
    double brute = 1e9;
    for (int i = 0; i <= 200; ++i)
      for (int j = 0; j <= 200; ++j)
        brute =
            std::min(brute, a.At(one->LastParameter() * i / 200).DistanceTo(b.At(other->LastParameter() * j / 200)));
    // No pair of samples can be nearer than the closest places, so the search may beat the grid of
    // 201 by 201 pairs but not fall behind it.
    EXPECT_LE(closest.distance, brute + 1e-9) << k;
    EXPECT_NEAR(a.At(closest.t[0]).DistanceTo(b.At(closest.t[1])), closest.distance, 1e-9);
    if (!flat)
      continue;
    const std::vector<VEXApproach> meetings = VEXFindMeetings(a.part, b.part, 0.001);
    const Geom2dAPI_InterCurveCurve kernel(GeomAPI::To2d(one, gp_Pln()), GeomAPI::To2d(other, gp_Pln()), 1e-7);
    for (int i = 1; i <= kernel.NbPoints(); ++i, ++crossings) {
      const VEXMathPoint expected(kernel.Point(i).X(), kernel.Point(i).Y(), 0);
      EXPECT_TRUE(std::any_of(meetings.begin(), meetings.end(),
                              [&](const VEXApproach& one) { return one.point[0].DistanceTo(expected) <= 0.0021; }))
          << k << ": " << expected.x << " " << expected.y;
    }
  }
  // Keeps the test from passing on nothing, should the kernel stop finding crossings.
  EXPECT_GT(crossings, 500);
}

TEST(CurveMeeting, CommonStretchesEndAtEndsAndSeams) {
  const Handle(Geom_Circle) circle = new Geom_Circle(gp::XOY(), 5), shifted = new Geom_Circle(turned, 5),
                            reversed = new Geom_Circle(over, 5);
  const double half = std::acos(-1.0);
  const struct {
    const char* name;
    Curve a, b;
    // Of the longest stretch, as ends and seams cut a common one. The full circle measures 10 pi;
    // seams a quarter turn apart leave 7.5 pi as the larger piece. The arc from 3 to 6 passes the
    // other circle's seam at 1.5 pi, about 4.71, which leaves 5 * (4.71 - 3), about 8.56.
    double length;
    bool rising;
  } cases[] = {
      {"itself", Curve(circle), Curve(circle), 10 * half, true},
      {"another seam", Curve(circle), Curve(shifted), 7.5 * half, true},
      {"running back", Curve(circle), Curve(reversed), 7.5 * half, false},
      {"an arc over the seam", Curve(circle), Curve(shifted, 3, 6), 5 * (1.5 * half - 3), true},
      {"touching", Curve(circle), Curve(new Geom_Circle(gp_Ax2(gp_Pnt(10, 0, 0), gp::DZ()), 5)), 0, true},
      {"a little", Curve(Spline(1, {{0, 0, 0}, {100, 0, 0}})), Curve(Spline(1, {{97, 0.2, 0}, {200, 0.2, 0}})), 3,
       true},
      {"crossing", Curve(Spline(1, {{0, 0, 0}, {100, 0, 0}})), Curve(Spline(1, {{50, -9, 0}, {50, 9, 0}})), 0, true}};
  for (const auto& c : cases) {
    VEXCommonStretch common; // the longest
    for (const VEXCommonStretch& one : VEXStretchesOf(c.a.part, c.b.part, VEXEndsOf(c.a.part, c.b.part), 0.3))
      if (one.length > common.length)
        common = one;
    // The tolerance is 2 percent of the length, hence nothing for a touch or a crossing: there the
    // curves are within 0.3 for a short way too, but must give no stretch.
    EXPECT_NEAR(common.length, c.length, 0.02 * c.length) << c.name;
    if (c.length == 0)
      continue;
    EXPECT_EQ(common.to[1] > common.from[1], c.rising) << c.name;
    for (const double ratio : {0.0, 0.3, 1.0}) // both parameters run evenly on these curves
      EXPECT_LE(c.a.At(common.from[0] + ratio * (common.to[0] - common.from[0]))
                    .DistanceTo(c.b.At(common.from[1] + ratio * (common.to[1] - common.from[1]))),
                0.3)
          << c.name;
  }
}

TEST(CurveMeeting, SurfacesAreTouchedAndPierced) {
  const gp_Ax3 place(gp_Pnt(0, 0, 0), gp::DZ());
  const auto circle = [](const gp_Pnt& centre, const gp_Dir& axis, double radius) {
    return Curve(new Geom_Circle(gp_Ax2(centre, axis), radius));
  };
  const Handle(Geom_Surface)
      ball = new Geom_SphericalSurface(place, 5),
      torus = new Geom_ToroidalSurface(place, 10, 3),
      tube = new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(place, 5), -9, 9, false),
      cone = new Geom_RectangularTrimmedSurface(new Geom_ConicalSurface(place, 0.5, 0), 0, 9, false);
  const struct {
    const char* name;
    Handle(Geom_Surface) surface;
    Curve curve;
    // The torus cuts the plane z = 0 in circles of radius 7 and 13; the circle about (10, 0, 0)
    // reaches from 5 to 15 from the axis and crosses both of them twice. A curve lying wholly on
    // the tube counts by its ends, or by its seam if it is closed.
    std::size_t number;
  } cases[] = {{"through the poles", ball, circle({5, 0, 0}, gp::DY(), std::sqrt(50.0)), 2},
               {"touching from outside", ball, circle({9, 0, 0}, gp::DZ(), 4), 1},
               {"passing by", ball, circle({9, 0, 0}, gp::DZ(), 3.9), 0},
               {"four times", torus, circle({10, 0, 0}, gp::DZ(), 5), 4},
               {"on the tube", tube, circle({0, 0, 2}, gp::DZ(), 5), 1}, // its seam
               {"an end on the tube", tube, Curve(Spline(1, {{9, 0, 0}, {5, 0, 0}})), 1},
               {"along the tube and away", tube, Curve(Spline(1, {{5, 0, -3}, {5, 0, 3}})), 2},
               {"through the apex", cone, circle({4, 0, 0}, gp::DY(), 4), 2}};
  for (const auto& c : cases) {
    const VEXNearestOnSurface surface(new GeomAdaptor_Surface(c.surface));
    const std::vector<VEXContact> contacts = VEXFindContacts(c.curve.part, surface, 0.001);
    EXPECT_EQ(contacts.size(), c.number) << c.name;
    for (const VEXContact& contact : contacts)
      EXPECT_LE(c.curve.At(contact.t).DistanceTo(contact.foot.point), 0.001) << c.name;
  }

  std::mt19937 random(5);
  std::uniform_real_distribution<double> any(0, 10);
  int hits = 0;
  for (int k = 0; k < 60; ++k) {
    TColgp_Array2OfPnt points(1, 8, 1, 8);
    for (int i = 1; i <= 8; ++i)
      for (int j = 1; j <= 8; ++j)
        points(i, j) = gp_Pnt(1.4 * i - 1, 1.4 * j - 1, any(random) / 3);
    std::vector<gp_Pnt> poles(4 + random() % 6);
    for (gp_Pnt& pole : poles)
      pole.SetCoord(any(random), any(random), any(random) / 3);
    const Handle(GeomAdaptor_Surface) adaptor =
        new GeomAdaptor_Surface(GeomAPI_PointsToBSplineSurface(points, 3, 3, GeomAbs_C2, 1e-3).Surface());
    const Curve curve(Spline(3, poles));
    const std::vector<VEXContact> contacts = VEXFindContacts(curve.part, VEXNearestOnSurface(adaptor), 0.001);
    IntCurveSurface_HInter kernel;
    kernel.Perform(curve.adaptor, adaptor);
    for (int i = 1; i <= kernel.NbPoints(); ++i, ++hits) {
      const gp_Pnt& hit = kernel.Point(i).Pnt();
      EXPECT_TRUE(std::any_of(contacts.begin(), contacts.end(), [&](const VEXContact& one) {
        // Looser than the search, as a curve that meets the surface at a flat angle stays within
        // 0.001 of it over a longer way.
        return one.foot.point.DistanceTo({hit.X(), hit.Y(), hit.Z()}) <= 0.01;
      })) << k;
    }
  }
  EXPECT_GT(hits, 80);
}

/// As lines on a surface with weights may do beyond its limits.
TEST(CurveMeeting, CurvesThatRunToInfinityMeetWhatLiesBefore) {
  TColgp_Array2OfPnt points(1, 3, 1, 2);
  TColStd_Array2OfReal weights(1, 3, 1, 2);
  // With weights 1, 2, 1 the denominator along u is 1 + 2 * u - 2 * u * u, which is zero at (1 +
  // sqrt(3)) / 2, about 1.366.
  for (int i = 1; i <= 3; ++i)
    for (int j = 1; j <= 2; ++j)
      points(i, j) = gp_Pnt(10 * i, 20 * j, i == 2 ? 5 : 0), weights(i, j) = i == 2 ? 2 : 1;
  const Handle(GeomAdaptor_Surface) sheet = new GeomAdaptor_Surface(new Geom_BezierSurface(points, weights));
  const Curve wall(Spline(1, {{25, 30, -20}, {25, 30, 20}}));
  const VEXNearestOnSurface upright(new GeomAdaptor_Surface(
      new Geom_RectangularTrimmedSurface(new Geom_Plane({25, 0, 0}, gp::DX()), -99.0, 99.0, -99.0, 99.0)));
  for (int i = 0; i < 40; ++i) {
    const double from = 0.3 + 0.01 * i;
    // Runs along u from a start between 0.3 and 0.69 to an end between 1.71 and 2.10, so it passes
    // the infinity at 1.366. The plane x = 25 is met before that, at u of about 0.823, and not
    // again, hence exactly one result.
    const Handle(Geom2d_Line) line = new Geom2d_Line(gp_Pnt2d(from, 0.5), gp::DX2d());
    const VEXNearestOnCurve search(new Adaptor3d_CurveOnSurface(new Geom2dAdaptor_Curve(line, 0, std::sqrt(2)), sheet));
    const VEXCurvePart part{search, {0, std::sqrt(2)}};
    EXPECT_EQ(VEXFindMeetings(part, wall.part, 0.001).size(), 1u) << from;
    EXPECT_EQ(VEXFindContacts(part, upright, 0.001).size(), 1u) << from;
  }
}
