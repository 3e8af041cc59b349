/*
 * Makes spline curves and surfaces longer at one end. A curve that ends in a circle gets a piece
 * of that circle joined on, whose length follows from the angle. Otherwise an arc is added over a
 * guessed stretch of parameters, the knot at the joint is reduced, and Approach repeats this until
 * the measured length fits. Surfaces go the second way for all their lines at once, measured on
 * the middle one, with an arc of their own kind where the border is round. Parameters on the old
 * part stay, which the measuring relies on.
 */
#include "VEXLengthExtension.h"

#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomConvert.hxx>
#include <GeomConvert_CompCurveToBSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSplineExtension.h"

namespace {

/// The knots of a spline that runs on, so that the old part has its parameters again.
TColStd_Array1OfReal Align(TColStd_Array1OfReal knots, double low, double high, bool atHigh, int oldKnots) {
  // The old knots come first when the end was added at the high side, else last. With old knots 0,
  // 0.5, 1 and new ones 0, 1, 2, 3 grown at the low side, first is 2 and the scale 0.5, which
  // gives -0.5, 0, 0.5, 1.
  const int first = atHigh ? knots.Lower() : knots.Upper() - oldKnots + 1, last = first + oldKnots - 1;
  const double from = knots(first), scale = (high - low) / (knots(last) - from);
  for (double& knot : knots)
    knot = low + (knot - from) * scale;
  // Set outright, so that rounding can't shift the old ends.
  knots(first) = low;
  knots(last) = high;
  return knots;
}

/// Asks for more or less until it comes out right, each time by what the last two attempts gave.
template <class Make, class Measure> auto Approach(double length, double tolerance, Make make, Measure measure) {
  // The first attempt before the first is imagined: asking for 0 adds 0, an error of -length. If
  // 10 is wanted and asking for 10 gives 12.5, the next to ask for is 10 - 2.5 * 10 / 12.5 = 8.
  double before = 0, errorBefore = -length, asked = length;
  auto made = make(asked);
  double error = measure(made) - length;
  for (int i = 0; i < 20 && std::abs(error) > tolerance / 10; ++i) {
    const double next = asked - error * (asked - before) / (error - errorBefore);
    before = asked;
    errorBefore = error;
    // Keeps what is asked for above 0 and stops wild leaps when the last two errors are nearly
    // equal.
    asked = std::clamp(next, asked / 4, asked * 4);
    made = make(asked);
    error = measure(made) - length;
  }
  // The loop aims at a tenth of the tolerance, but the whole of it will do. Written with a
  // negation, the test also refuses an error that is not a number.
  if (!(std::abs(error) <= tolerance))
    throw VEXError("This cannot be made longer by that length");
  return made;
}

/// Of a curve at its end.
double SpeedAt(const Handle(Geom_Curve) & curve, double end) {
  const double speed = curve->DN(end, 1).Magnitude();
  if (speed < 1e-12)
    throw VEXError("A curve without a tangent at its end cannot be made longer there");
  return speed;
}

double LengthOf(const Handle(Geom_Curve) & curve, double from, double to) {
  return GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(curve), std::min(from, to), std::max(from, to), 1e-8);
}

/// The circle that the last arc of a spline lies on, from the end of the spline; null when it has none. A short arc
/// without weights is near one by chance.
Handle(Geom_Circle) FindCircle(const Handle(Geom_BSplineCurve) & curve, bool atHigh) {
  constexpr double exact = 1e-7;
  const double end = atHigh ? curve->LastParameter() : curve->FirstParameter(),
               from = curve->Knot(atHigh ? curve->NbKnots() - 1 : 2);
  gp_Pnt point;
  gp_Vec along, bend;
  curve->D2(end, point, along, bend);
  const gp_Vec axis = along ^ bend;
  const double speed = along.Magnitude();
  // Also true when the speed is 0, so the division below has a divisor above 0.
  if (axis.Magnitude() <= 1e-9 * speed * speed)
    return nullptr; // straight
  // From the curvature: at speed 2 on a circle of radius 5 the axis has length 1.6, and 8 / 1.6 =
  // 5.
  const double radius = speed * speed * speed / axis.Magnitude();
  if (!curve->IsRational() && LengthOf(curve, from, end) < radius / 10)
    return nullptr;
  const gp_Vec inwards = (axis ^ along).Normalized() * radius;
  // The circle's own parameter is 0 at the end of the spline and rises in the direction of the
  // curve. GoOnAlong builds on both.
  const gp_Circ circle(gp_Ax2(point.Translated(inwards), axis, -inwards), radius);
  for (int i = 1; i <= 8; ++i)
    if (circle.Distance(curve->Value(end + (from - end) * i / 8)) > exact)
      return nullptr;
  return new Geom_Circle(circle);
}

/// Null when it would come round to where it began.
Handle(Geom_BSplineCurve)
    GoOnAlong(const Handle(Geom_Circle) & circle, const Handle(Geom_BSplineCurve) & curve, bool atHigh, double length) {
  const double angle = length / circle->Radius();
  if (angle >= 2 * M_PI - 1e-3)
    return nullptr;
  const Handle(Geom_TrimmedCurve) arc = new Geom_TrimmedCurve(circle, atHigh ? 0 : -angle, atHigh ? angle : 0);
  GeomConvert_CompCurveToBSplineCurve both(Handle(Geom_BSplineCurve)::DownCast(curve->Copy()));
  // The final 1 leaves at least one knot at the joint; Align counts the old knots and would
  // stretch the wrong part without it.
  if (!both.Add(GeomConvert::CurveToBSplineCurve(arc), 1e-7, atHigh, true, 1))
    return nullptr;
  return both.BSplineCurve();
}

/// Of the middle one of the circles on which the lines to a border end; 0 when not all are exactly round there.
double FindRadius(const Handle(Geom_BSplineSurface) & surface, bool alongU, bool atHigh, const double across[2]) {
  double radius = 0;
  // The middle comes last, so its radius is the one returned.
  for (const double ratio : {0.1, 0.3, 0.7, 0.9, 0.5}) {
    const double at = std::lerp(across[0], across[1], ratio);
    const auto line = Handle(Geom_BSplineCurve)::DownCast(alongU ? surface->VIso(at) : surface->UIso(at));
    const Handle(Geom_Circle) circle = line->IsRational() ? FindCircle(line, atHigh) : nullptr;
    if (circle.IsNull())
      return 0;
    radius = circle->Radius();
  }
  return radius;
}

// Not a number fails the comparison too and is refused.
void Check(double length) {
  if (!(length > 0 && std::isfinite(length)))
    throw VEXError("Something is made longer by a length above 0");
}

} // namespace

Handle(Geom_BSplineCurve)
    VEXLengthen(const Handle(Geom_BSplineCurve) & curve, bool atHigh, double length, double tolerance) {
  Check(length);
  return VEXGuard([&] {
    const double low = curve->FirstParameter(), high = curve->LastParameter(), end = atHigh ? high : low;
    // Converts lengths into parameters: at speed 3 a length of 6 takes a stretch of about 2. It
    // throws for an end without a tangent before anything is built.
    const double speed = SpeedAt(curve, end);
    if (const auto circle = FindCircle(curve, atHigh); !circle.IsNull())
      if (const auto made = GoOnAlong(circle, curve, atHigh, length); !made.IsNull()) {
        made->SetKnots(Align(made->Knots(), low, high, atHigh, curve->NbKnots()));
        return made;
      }
    const auto make = [&](double asked) {
      VEXSpline spline = VEXReadSpline(curve);
      VEXAddArc(spline, atHigh, asked / speed, spline.dimension > 3 ? 4 : 0);
      const auto made = VEXMakeSpline(spline);
      const int joint = atHigh ? made->NbKnots() - 1 : 2;
      // First tries to remove the knot altogether, which succeeds only if the curve moves by no
      // more than 1e-7. Otherwise degree - 2 of its multiplicity may stay, which still leaves two
      // continuous derivatives: 1 for a cubic, 3 for degree 5.
      if (!made->RemoveKnot(joint, 0, 1e-7))
        made->RemoveKnot(joint, made->Degree() - 2, 1e-7);
      return made;
    };
    return Approach(length, tolerance, make, [&](const Handle(Geom_BSplineCurve) & made) {
      return LengthOf(made, end, atHigh ? made->LastParameter() : made->FirstParameter());
    });
  });
}

Handle(Geom_BSplineSurface) VEXLengthen(const Handle(Geom_BSplineSurface) & surface, bool alongU, bool atHigh,
                                        double length, double tolerance) {
  Check(length);
  return VEXGuard([&] {
    double u[2], v[2];
    surface->Bounds(u[0], u[1], v[0], v[1]);
    const double *along = alongU ? u : v, *across = alongU ? v : u, end = along[atHigh];
    const double middle = (across[0] + across[1]) / 2;
    const double speed = SpeedAt(alongU ? surface->VIso(middle) : surface->UIso(middle), end);
    const int weightEvery = surface->IsURational() || surface->IsVRational() ? 4 : 0;
    const double radius = FindRadius(surface, alongU, atHigh, across);
    // A radius of 0, when FindRadius finds no circles, makes this false for any length.
    const bool isRound = length < 2 * M_PI * radius; // else it would come round to where it began
    // Long round pieces are made in halves, each of which may be halved again: at radius 5, 30
    // becomes twice 15 and then four times 7.5.
    if (isRound && length > 2 * radius) {
      const auto half = VEXLengthen(surface, alongU, atHigh, length / 2, tolerance);
      return VEXLengthen(half, alongU, atHigh, length / 2, tolerance);
    }
    const auto make = [&](double asked) {
      // All lines run on over the same stretch of parameters, so only the middle one is fitted to
      // the length; lines with another speed there grow by another amount.
      const auto made = VEXChangeLines(surface, alongU, [&](VEXSpline& lines) {
        if (isRound)
          VEXAddRoundArc(lines, atHigh, asked / speed);
        else
          VEXAddArc(lines, atHigh, asked / speed, weightEvery);
      });
      // The joint is the last knot but one, or the second at the low side, because the added arc
      // is a single span.
      const int joint = !atHigh ? 2 : (alongU ? made->NbUKnots() : made->NbVKnots()) - 1;
      const auto remove = [&](int times) {
        return alongU ? made->RemoveUKnot(joint, times, 1e-7) : made->RemoveVKnot(joint, times, 1e-7);
      };
      const int degree = alongU ? made->UDegree() : made->VDegree();
      if (isRound) // without any knot there, weights would fall below 0 beyond half a turn
        remove(degree - 1);
      else if (!remove(0))
        remove(degree - 2);
      return made;
    };
    return Approach(length, tolerance, make, [&](const Handle(Geom_BSplineSurface) & made) {
      double newU[2], newV[2];
      made->Bounds(newU[0], newU[1], newV[0], newV[1]);
      return LengthOf(alongU ? made->VIso(middle) : made->UIso(middle), end, (alongU ? newU : newV)[atHigh]);
    });
  });
}
