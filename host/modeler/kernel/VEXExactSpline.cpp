/*
 * Writes curves and surfaces as splines of the same shape, or answers null where none can be had.
 * Splines that are not periodic are merely cut; other shapes are first searched for offsets
 * beneath their trims and sweeps, then trimmed, converted by the kernel and opened. A curve given
 * in the parameters of a surface first becomes a spline in the plane, which is then carried into
 * space. The result may run at another pace than its source, which can be tested for surfaces by
 * comparing points.
 */
#include "VEXExactSpline.h"

#include <Geom2dConvert.hxx>
#include <Geom2d_OffsetCurve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomConvert.hxx>
#include <Geom_OffsetCurve.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SweptSurface.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "VEXKernelGuard.h"
#include "VEXSplineCut.h"

namespace {

// Null if the object is of another kind, so the result serves as the test too.
template <class Kind, class Object> opencascade::handle<Kind> As(const opencascade::handle<Object>& object) {
  return opencascade::handle<Kind>::DownCast(object);
}

/// Offsets have no exact spline, nor has what is built on them.
template <class Trimmed, class Offset, class Curve> bool IsExact(opencascade::handle<Curve> curve) {
  // Trims can hide an offset, so they are taken off before the question is asked.
  while (const auto trimmed = As<Trimmed>(curve))
    curve = trimmed->BasisCurve();
  return As<Offset>(curve).IsNull();
}

bool IsExact(const Handle(Geom_Curve) & curve) { return IsExact<Geom_TrimmedCurve, Geom_OffsetCurve>(curve); }
bool IsExact(const Handle(Geom2d_Curve) & curve) { return IsExact<Geom2d_TrimmedCurve, Geom2d_OffsetCurve>(curve); }

bool IsExact(Handle(Geom_Surface) surface) {
  while (const auto trimmed = As<Geom_RectangularTrimmedSurface>(surface))
    surface = trimmed->BasisSurface();
  // An extruded or revolved surface is only as exact as the curve it sweeps.
  const auto swept = As<Geom_SweptSurface>(surface);
  return As<Geom_OffsetSurface>(surface).IsNull() && (swept.IsNull() || IsExact(swept->BasisCurve()));
}

/// On the bound that it passes by a rounding error, as numbers read from a file do.
double PutInside(double at, double first, double last) {
  // From 0 to 10 the margin is 1e-8: 10.000000001 becomes 10, but 10.1 stays as it is and is left
  // to the kernel.
  const double near = 1e-9 * (last - first);
  return at < first && at > first - near ? first : at > last && at < last + near ? last : at;
}

/// Onto other ends, the other way round if they fall.
template <class Spline>
void Stretch(const opencascade::handle<Spline>& spline, double low, double high, bool reversed = false) {
  if (reversed)
    spline->Reverse();
  // Changes the spline in place, at an even scale: knots 0, 1, 4 put onto 10 to 18 become 10, 12,
  // 18. The last one is then set outright, as the product may miss it by rounding.
  TColStd_Array1OfReal knots = spline->Knots();
  const double first = knots.First(), scale = (high - low) / (knots.Last() - first);
  for (double& knot : knots)
    knot = low + (knot - first) * scale;
  knots.ChangeLast() = high;
  spline->SetKnots(knots);
}

} // namespace

Handle(Geom_BSplineCurve) VEXExactSpline(const Handle(Geom_Curve) & curve, double low, double high) {
  return VEXGuard([&]() -> Handle(Geom_BSplineCurve) {
    // Periodic splines go the long way below, as they have to be opened.
    if (const auto spline = As<Geom_BSplineCurve>(curve); spline && !spline->IsPeriodic())
      return VEXCut(spline, low, high);
    if (!IsExact(curve))
      return {};
    const Handle(Geom_BSplineCurve) made = GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(curve, low, high));
    VEXOpen(made);
    Stretch(made, low, high); // periodic curves are cut one turn away
    return made;
  });
}

Handle(Geom2d_BSplineCurve) VEXExactSpline(const Handle(Geom2d_Curve) & curve, double low, double high) {
  return VEXGuard([&]() -> Handle(Geom2d_BSplineCurve) {
    if (const auto spline = As<Geom2d_BSplineCurve>(curve); spline && !spline->IsPeriodic())
      return VEXCut(spline, low, high);
    if (!IsExact(curve))
      return {};
    const Handle(Geom2d_BSplineCurve) made =
        Geom2dConvert::CurveToBSplineCurve(new Geom2d_TrimmedCurve(curve, low, high));
    VEXOpen(made);
    // A circle asked for from 7 to 8 is cut from about 0.717 to 1.717, one turn lower; this brings
    // the knots back to 7 and 8.
    Stretch(made, low, high);
    return made;
  });
}

Handle(Geom_BSplineSurface) VEXExactSpline(const Handle(Geom_Surface) & surface, const double u[2], const double v[2]) {
  return VEXGuard([&]() -> Handle(Geom_BSplineSurface) {
    if (const auto spline = As<Geom_BSplineSurface>(surface);
        spline && !spline->IsUPeriodic() && !spline->IsVPeriodic())
      return VEXCut(spline, u, v);
    if (!IsExact(surface))
      return {};
    double u0, u1, v0, v1;
    surface->Bounds(u0, u1, v0, v1);
    // The kernel refuses to trim beyond the bounds of a direction that is not periodic. In a
    // periodic one, parameters outside are valid and must not be moved.
    const auto inU = [&](double at) { return surface->IsUPeriodic() ? at : PutInside(at, u0, u1); };
    const auto inV = [&](double at) { return surface->IsVPeriodic() ? at : PutInside(at, v0, v1); };
    const Handle(Geom_BSplineSurface) made = GeomConvert::SurfaceToBSplineSurface(
        new Geom_RectangularTrimmedSurface(surface, inU(u[0]), inU(u[1]), inV(v[0]), inV(v[1])));
    VEXOpen(made);
    return made;
  });
}

Handle(Geom_BSplineCurve)
    VEXExactSpline(const Handle(Geom2d_Curve) & curve, double low, double high, const Handle(Geom_Surface) & surface) {
  return VEXGuard([&]() -> Handle(Geom_BSplineCurve) {
    const Handle(Geom2d_BSplineCurve) on = VEXExactSpline(curve, low, high);
    if (on.IsNull())
      return {};
    // A plane maps its parameters to space linearly, so it is enough to move the poles: (2, 3)
    // goes to the origin plus 2 and 3 times the axes. Weights and knots stay as they are.
    if (As<Geom_Plane>(surface)) {
      TColgp_Array1OfPnt poles(1, on->NbPoles());
      TColStd_Array1OfReal weights(1, on->NbPoles());
      on->Weights(weights);
      for (int i = 1; i <= on->NbPoles(); ++i)
        poles(i) = surface->Value(on->Pole(i).X(), on->Pole(i).Y());
      return new Geom_BSplineCurve(poles, weights, on->Knots(), on->Multiplicities(), on->Degree());
    }
    // A straight line at an even pace, with u or v constant.
    if (on->Degree() != 1 || on->NbPoles() != 2)
      return {};
    const gp_Pnt2d from = on->Pole(1), to = on->Pole(2);
    // Compared exactly: a line that is only nearly of constant u or v gets no spline.
    const bool constantU = from.X() == to.X();
    if (!constantU && from.Y() != to.Y())
      return {};
    const Handle(Geom_Curve) line = constantU ? surface->UIso(from.X()) : surface->VIso(from.Y());
    // The ends along the line, in the other parameter. If v falls from 5 to 2, the line is cut
    // from 2 to 5 and then reversed, so that low still lies at v = 5.
    const double a = constantU ? from.Y() : from.X(), b = constantU ? to.Y() : to.X();
    const Handle(Geom_BSplineCurve) made = VEXExactSpline(line, std::min(a, b), std::max(a, b));
    if (made)
      Stretch(made, low, high, a > b);
    return made;
  });
}

bool VEXKeepsParameters(const Handle(Geom_Surface) & from, const Handle(Geom_Surface) & to, const double u[2],
                        const double v[2], double tolerance) {
  // Eleven steps each way, both ends included, give 144 places to compare; the first one too far
  // off settles it.
  constexpr int n = 11;
  for (int i = 0; i <= n; ++i)
    for (int j = 0; j <= n; ++j) {
      const double atU = u[0] + (u[1] - u[0]) * i / n, atV = v[0] + (v[1] - v[0]) * j / n;
      if (from->Value(atU, atV).Distance(to->Value(atU, atV)) > tolerance)
        return false;
    }
  return true;
}
