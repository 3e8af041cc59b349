#include "VEXLengthExtension.h"

#include <BSplCLib.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomConvert.hxx>
#include <GeomConvert_CompCurveToBSplineCurve.hxx>
#include <GeomLib.hxx>
#include <Geom_Circle.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TColStd_Array1OfReal.hxx>
#include <math_Matrix.hxx>

#include <algorithm>

#include "VEXKernelGuard.h"
#include "VEXSplineCut.h"

namespace {

/// The knots of a spline that runs on, so that the old part has its parameters again.
TColStd_Array1OfReal Align(TColStd_Array1OfReal knots, double low, double high, bool atHigh, int oldKnots) {
  const int first = atHigh ? knots.Lower() : knots.Upper() - oldKnots + 1, last = first + oldKnots - 1;
  const double from = knots(first), scale = (high - low) / (knots(last) - from);
  for (double& knot : knots)
    knot = low + (knot - from) * scale;
  knots(first) = low;
  knots(last) = high;
  return knots;
}

/// The kernel leads what it adds to its target by a cubic term, which bends it back. Takes that out of the added arc,
/// by half of the way at most: of a curve, or of each row of control points. What leads ahead stays, else an arc that
/// begins slowly curls up.
template <class Get, class Set>
void TakeOutCubic(int degree, const TColStd_Array1OfReal& knots, double from, double to, double way, int rows, Get get,
                  Set set) {
  math_Matrix basis(1, 4, 1, degree + 1);
  int first = 0;
  if (std::count(knots.begin(), knots.end(), from) < degree - 2 || // it runs on without a knot
      BSplCLib::EvalBsplineBasis(3, degree + 1, knots, (from + to) / 2, first, basis) != 0)
    return;
  const double range = to - from, cube = std::pow(range, 3) / 6;
  for (int row = 1; row <= rows; ++row) {
    gp_XYZ cubic(0, 0, 0), ahead(0, 0, 0); // the tangent at its start, from the derivatives in its middle
    for (int k = 0; k <= degree; ++k) {
      const gp_XYZ pole = get(row, first + k).XYZ();
      cubic += pole * (basis(4, k + 1) * cube);
      ahead += pole * (range * (basis(2, k + 1) - range / 2 * (basis(3, k + 1) - range / 4 * basis(4, k + 1))));
    }
    cubic *= std::min(1.0, way / 2 / std::max(cubic.Modulus(), 1e-100));
    cubic -= ahead * (std::max(0.0, cubic * ahead) / std::max(ahead.SquareModulus(), 1e-100));
    for (int k = 3; k <= degree; ++k) {
      const int i = first + (to > from ? k : degree - k);
      const double part = double(k * (k - 1) * (k - 2)) / (degree * (degree - 1) * (degree - 2));
      set(row, i, get(row, i).XYZ() - cubic * part);
    }
  }
}

/// Asks for more or less until it comes out right.
template <class Make, class Measure> auto Approach(double length, double tolerance, Make make, Measure measure) {
  double asked = length;
  auto best = make(asked);
  double error = measure(best) - length;
  for (int i = 0; i < 20 && std::abs(error) > tolerance / 10; ++i) {
    asked = std::clamp(asked * length / std::max(length + error, 0.1 * length), asked / 4, asked * 4);
    const auto next = make(asked);
    const double nextError = measure(next) - length;
    if (std::abs(nextError) >= std::abs(error))
      break;
    best = next;
    error = nextError;
  }
  if (!(std::abs(error) <= tolerance))
    throw VEXError("This cannot be made longer by that length");
  return best;
}

double LengthOf(const Handle(Geom_Curve) & curve, double from, double to) {
  return GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(curve), std::min(from, to), std::max(from, to), 1e-8);
}

/// The circle that the last arc of a spline lies on, from the end of the spline; null when it has none.
Handle(Geom_Circle) FindCircle(const Handle(Geom_BSplineCurve) & curve, bool atHigh) {
  constexpr double exact = 1e-7;
  const double end = atHigh ? curve->LastParameter() : curve->FirstParameter(),
               from = curve->Knot(atHigh ? curve->NbKnots() - 1 : 2);
  gp_Pnt point;
  gp_Vec along, bend;
  curve->D2(end, point, along, bend);
  const gp_Vec axis = along ^ bend;
  const double speed = along.Magnitude();
  if (axis.Magnitude() <= 1e-9 * speed * speed)
    return nullptr; // straight
  const double radius = speed * speed * speed / axis.Magnitude();
  const gp_Vec inwards = (axis ^ along).Normalized() * radius;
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
  if (!both.Add(GeomConvert::CurveToBSplineCurve(arc), 1e-7, atHigh, true, 1))
    return nullptr;
  return both.BSplineCurve();
}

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
    gp_Pnt point;
    gp_Vec along;
    curve->D1(end, point, along);
    if (along.Magnitude() < 1e-12)
      throw VEXError("A curve without a tangent at its end cannot be made longer there");
    along.Normalize();
    if (const auto circle = FindCircle(curve, atHigh); !circle.IsNull())
      if (const auto made = GoOnAlong(circle, curve, atHigh, length); !made.IsNull()) {
        made->SetKnots(Align(made->Knots(), low, high, atHigh, curve->NbKnots()));
        return made;
      }
    const auto make = [&](double asked) {
      Handle(Geom_BoundedCurve) longer = Handle(Geom_BoundedCurve)::DownCast(curve->Copy());
      GeomLib::ExtendCurveToPoint(longer, point.Translated(along * (atHigh ? asked : -asked)), 2, atHigh);
      const auto made = Handle(Geom_BSplineCurve)::DownCast(longer);
      if (made->NbKnots() > curve->NbKnots()) // a straight end goes on without a knot, and with its parameters
        made->SetKnots(Align(made->Knots(), low, high, atHigh, made->NbKnots() - 1));
      TakeOutCubic(
          made->Degree(), made->KnotSequence(), end, atHigh ? made->LastParameter() : made->FirstParameter(), asked, 1,
          [&](int, int i) { return made->Pole(i); }, [&](int, int i, const gp_Pnt& pole) { made->SetPole(i, pole); });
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
    const auto make = [&](double asked) {
      Handle(Geom_BoundedSurface) longer = Handle(Geom_BoundedSurface)::DownCast(surface->Copy());
      GeomLib::ExtendSurfByLength(longer, asked, 2, alongU, atHigh);
      const auto made = Handle(Geom_BSplineSurface)::DownCast(longer);
      if (alongU)
        made->SetUKnots(Align(made->UKnots(), u[0], u[1], atHigh, made->NbUKnots() - 1));
      else
        made->SetVKnots(Align(made->VKnots(), v[0], v[1], atHigh, made->NbVKnots() - 1));
      if (made->IsURational() || made->IsVRational())
        return made;
      double newU[2], newV[2];
      made->Bounds(newU[0], newU[1], newV[0], newV[1]);
      TakeOutCubic(
          alongU ? made->UDegree() : made->VDegree(), alongU ? made->UKnotSequence() : made->VKnotSequence(), end,
          (alongU ? newU : newV)[atHigh], asked, alongU ? made->NbVPoles() : made->NbUPoles(),
          [&](int row, int i) { return alongU ? made->Pole(i, row) : made->Pole(row, i); },
          [&](int row, int i, const gp_Pnt& pole) {
            alongU ? made->SetPole(i, row, pole) : made->SetPole(row, i, pole);
          });
      return made;
    };
    return Approach(length, tolerance, make, [&](const Handle(Geom_BSplineSurface) & made) {
      const double middle = (across[0] + across[1]) / 2;
      double newU[2], newV[2];
      made->Bounds(newU[0], newU[1], newV[0], newV[1]);
      return LengthOf(alongU ? made->VIso(middle) : made->UIso(middle), end, (alongU ? newU : newV)[atHigh]);
    });
  });
}
