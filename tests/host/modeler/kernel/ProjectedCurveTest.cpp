/*
 * Projects lines and splines onto surfaces, either to the nearest point or along a fixed
 * direction, and checks the laid curves by their length, their number of control points and their
 * distance from the source. A projection may come back as several parts, so lengths and counts are
 * summed over them before they are compared. The surfaces are chosen for places where the nearest
 * point or the pierced point is not unique or nearly so: the axis of a ball or tube, and the fold
 * where a direction only grazes a tube.
 */
#include <gtest/gtest.h>

#include <Adaptor3d_CurveOnSurface.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <GeomAPI_Interpolate.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <TColgp_Array2OfPnt.hxx>
#include <TColgp_HArray1OfPnt.hxx>

#include <optional>

#include "VEXProjectedCurve.h"

/// Where all round is as near, feet only wander.
TEST(ProjectedCurve, NothingLeadsRoundTheAxis) {
  // The `false` trims the tube in v, its height, to 0 to 30 and leaves the full turn in u, so the
  // seam at u = 0 stays in play.
  const Handle(Geom_Surface)
      ball = new Geom_SphericalSurface(gp_Ax3(), 10),
      tube = new Geom_RectangularTrimmedSurface(new Geom_CylindricalSurface(gp_Ax3(), 10), 0, 30, false);
  // Lengthwise only the climb in z counts: 28 - 3 = 25. Going from x = 0.01 to -0.01 may lose a
  // fifth of that, the stretch with x within 0.002 of the axis, which leaves 20. Across the tube
  // the line comes into its height at z = 0 and ends at 10.8. The half turn from one side to the
  // other, about 31.4, must not be part of any length.
  const struct {
    const char* name;
    Handle(Geom_Surface) surface;
    gp_Pnt from, to;
    double length, slack;
  } cases[] = {{"along the axis of a ball", ball, {0, 0, -5}, {0, 0, 35}, 0, 0.001},
               {"along the axis of a tube", tube, {0.001, 0, 3}, {0.001, 0, 28}, 0, 0},
               {"beside that, before the seam", tube, {0.01, 0, 3}, {0.01, 0, 28}, 25, 0.01},
               {"past the axis, before the seam", tube, {0.01, 0, 3}, {-0.01, 0, 28}, 20, 0.01},
               {"across a tube", tube, {-28, -8.4, -0.6}, {29, 8.7, 10.8}, 10.8, 0.01},
               {"across, beside the axis", tube, {-28, -8.399, -0.6}, {29, 8.701, 10.8}, 10.8, 0.01},
               {"level, beside the axis", tube, {-28, 0.001, 3}, {29, 0.001, 3}, 0, 0.01}};
  // Each surface is tried as it is and as a B-spline, which must give the same length within the
  // same slack.
  for (const auto& c : cases)
    for (const Handle(Geom_Surface) & surface :
         {c.surface, Handle(Geom_Surface)(GeomConvert::SurfaceToBSplineSurface(c.surface))}) {
      const VEXNearestOnSurface search(new GeomAdaptor_Surface(surface));
      // The direction has unit length, so the line's parameter is a distance and the range from 0
      // to the distance of the two points ends at `to`.
      const Handle(Geom_Line) line = new Geom_Line(c.from, gp_Dir(gp_Vec(c.from, c.to)));
      double length = 0;
      for (const VEXProjectedCurve& part : VEXProjectAcross(new GeomAdaptor_Curve(line, 0, c.from.Distance(c.to)),
                                                            search, search.GetLimits(), 1e-4, true)) {
        const Geom2dAdaptor_Curve on(part.curve);
        const auto at = [&](int i) {
          const double t = on.FirstParameter() + (on.LastParameter() - on.FirstParameter()) * i / 1000;
          return surface->Value(on.Value(t).X(), on.Value(t).Y());
        };
        // Chords are summed within one part only, so a jump of the foot between two parts adds
        // nothing.
        for (int i = 0; i < 1000; ++i)
          length += at(i).Distance(at(i + 1));
      }
      EXPECT_NEAR(length, c.length, c.slack) << c.name << ", " << surface->DynamicType()->Name();
    }
}

/// Of a large body far from the origin, where numbers are coarse.
TEST(ProjectedCurve, ControlPointsFollowTheShapeNotTheRounding) {
  const gp_Pnt far(-7000, 20000, 24000);
  const Handle(Geom_Surface) tube = GeomConvert::SurfaceToBSplineSurface(new Geom_RectangularTrimmedSurface(
      new Geom_CylindricalSurface(gp_Ax3(far, gp::DZ()), 800), 0.0, VEXPI, 0.0, 2000.0));
  TColgp_Array2OfPnt poles(1, 4, 1, 2);
  for (int i = 1; i <= 4; ++i) {
    poles(i, 1) = far.Translated({500.0 * i, 100.0 * i * (5 - i), 30.0 * i});
    poles(i, 2) = far.Translated({400.0 * i + 300, 80.0 * i * (5 - i) + 700, 10.0 * i + 2000});
  }
  const Handle(Geom_Surface) ruled = new Geom_BezierSurface(poles);
  // The point stands off the surface along its normal by 0.005 to 0.025, so the foot is known: it
  // is the point at the parameters given to D1. The wavering height must not show in the laid
  // curve.
  const auto above = [&ruled](double ratio) {
    gp_Pnt on;
    gp_Vec su, sv;
    ruled->D1(0.1 + 0.8 * ratio, 0.2 + 0.6 * ratio * ratio, on, su, sv);
    return on.Translated(su.Crossed(sv).Normalized() * (0.015 + 0.01 * std::sin(57 * ratio)));
  };
  // Where `along` is empty, the curve goes to the nearest points; otherwise it is projected in
  // that direction. `poles` is the most control points that all parts together may have.
  const struct {
    const char* name;
    Handle(Geom_Surface) surface;
    std::optional<VEXMathDirection> along;
    std::function<gp_Pnt(double ratio)> at;
    double length;
    int poles;
  } cases[] = {{"right above", ruled, std::nullopt, above, 1767.4, 100},
               {"round a fold", tube, VEXMathDirection(1, 0, 0),
                [&far](double r) {
                  // The tube's radius is 800, so the curve meets it only until y = 800, at r =
                  // 0.75. Up to there both the near and the far wall are hit. Each wall gets an
                  // arc of 800 * (pi/2 - asin(500/800)), about 716.6 round the tube, which with
                  // the climb of 75 makes about 721.6, and twice that is 1443.2.
                  return far.Translated({-3000, 500 + 400 * r, 300 + 100 * r});
                },
                1443.2, 400},
               {"along the fold", tube, VEXMathDirection(1, 0, 0), // a hair before it, so on both sides
                [&far](double r) {
                  // At 1e-5 inside the radius the two walls are only about 0.13 to either side of
                  // the fold, as sqrt(2 * 800 * 1e-5) is 0.126. Each must still get its own line
                  // of length 1000.
                  return far.Translated({-3000, 799.99999 + 1e-5 * std::sin(60 * r), 100 + 1000 * r});
                },
                2000, 100}};
  for (const auto& c : cases) {
    constexpr int n = 20;
    const Handle(TColgp_HArray1OfPnt) points = new TColgp_HArray1OfPnt(1, n);
    for (int i = 0; i < n; ++i)
      points->SetValue(i + 1, c.at(i / (n - 1.0)));
    GeomAPI_Interpolate interpolate(points, false, 1e-9);
    interpolate.Perform();
    const Handle(GeomAdaptor_Curve) curve = new GeomAdaptor_Curve(interpolate.Curve());
    const Handle(GeomAdaptor_Surface) surface = new GeomAdaptor_Surface(c.surface);
    const VEXNearestOnSurface search(surface);
    double length = 0;
    int count = 0;
    // Both calls take the same limits and tolerance, and either may return more than one part.
    for (const VEXProjectedCurve& part :
         c.along ? VEXProjectAlong(curve, *c.along, c.surface, VEXPierce(c.surface), search.GetLimits(), 1e-4)
                 : VEXProjectAcross(curve, search, search.GetLimits(), 1e-4, true)) {
      length +=
          GCPnts_AbscissaPoint::Length(Adaptor3d_CurveOnSurface(new Geom2dAdaptor_Curve(part.curve), surface), 1e-6);
      count += Handle(Geom2d_BSplineCurve)::DownCast(part.curve)->NbPoles();
    }
    EXPECT_NEAR(length, c.length, 0.1) << c.name;
    EXPECT_LE(count, c.poles) << c.name;
  }
}

// The oval is closed and lies within the dome's outline, so it must come down as one piece,
// without needless control points.
TEST(ProjectedCurve, APlainOvalStaysPlainOnADome) {
  TColgp_Array2OfPnt net(1, 5, 1, 5);
  for (int i = 1; i <= 5; ++i)
    for (int j = 1; j <= 5; ++j) {
      const double a = 0.4 * (i - 3), b = 0.4 * (j - 3);
      net(i, j) = {100 * std::sin(a), 100 * std::sin(b), 100 * std::cos(a) * std::cos(b)};
    }
  const Handle(Geom_Surface) dome = new Geom_BezierSurface(net);
  // First and last point are the same, and their neighbours lie straight above and below them in
  // y, so the oval closes without a corner.
  const double sides[][2] = {{1, 0},         {1, 0.26},  {0.78, 0.78},  {0, 1.11},  {-0.78, 0.78}, {-1.11, 0},
                             {-0.78, -0.78}, {0, -1.11}, {0.78, -0.78}, {1, -0.26}, {1, 0}};
  TColgp_Array1OfPnt poles(1, 11);
  for (int i = 1; i <= 11; ++i)
    poles(i) = {18 * sides[i - 1][0], 22 * sides[i - 1][1], 140};
  TColStd_Array1OfReal knots(1, 9);
  TColStd_Array1OfInteger times(1, 9);
  // Fourfold end knots and seven single ones make 15, which is 11 control points plus degree 3
  // plus 1, as a cubic needs.
  for (int i = 1; i <= 9; ++i)
    knots(i) = i, times(i) = i == 1 || i == 9 ? 4 : 1;
  const Handle(Geom_Curve) oval = new Geom_BSplineCurve(poles, knots, times, 3);
  const VEXNearestOnSurface search(new GeomAdaptor_Surface(dome));
  const auto parts = VEXProjectAlong(new GeomAdaptor_Curve(oval), VEXMathDirection(0, 0, -1), dome, VEXPierce(dome),
                                     search.GetLimits(), 1e-4);
  ASSERT_EQ(parts.size(), 1);
  const auto laid = Handle(Geom2d_BSplineCurve)::DownCast(parts[0].curve);
  EXPECT_LE(laid->NbPoles(), 30);
  for (int i = 0; i <= 500; ++i) {
    // The laid curve is read at the oval's own parameters, 1 to 9. A projection along z keeps x
    // and y, so the sideways distance at equal parameters is the whole error.
    const gp_Pnt2d at = laid->Value(1 + 8 * i / 500.0);
    const gp_Pnt above = oval->Value(1 + 8 * i / 500.0), on = dome->Value(at.X(), at.Y());
    EXPECT_LE(std::hypot(above.X() - on.X(), above.Y() - on.Y()), 2e-4) << i;
  }
}
