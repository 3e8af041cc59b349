/*
 * Changes the degree of splines while their knots stay in place. Raising goes through the kernel's
 * exact algorithm; lowering samples the old spline and fits new control points, with the ends
 * held. A surface is treated as lines in one direction and then, from that result, in the other.
 * The spline passed in is overwritten only after its new control points are computed.
 */
#include "VEXSplineDegree.h"

#include <BSplCLib.hxx>

#include "VEXKernelGuard.h"
#include "VEXSplineFit.h"

namespace {

// Shifting every count by the change of degree keeps the smoothness at each knot: from degree 3 to
// 5 a simple inner knot counts three times, and degree less count stays 2.
VEXSplineKnots OfDegree(VEXSplineKnots knots, int degree) {
  for (int& times : knots.times)
    times += degree - knots.degree;
  knots.degree = degree;
  return knots;
}

void Raise(VEXSpline& spline, int degree) {
  VEXSpline raised{OfDegree(spline.knots, degree), spline.dimension, {}};
  TColStd_Array1OfReal from(1, static_cast<int>(spline.poles.size())),
      to(1, raised.knots.CountPoles() * spline.dimension);
  std::copy(spline.poles.begin(), spline.poles.end(), from.begin());
  // The kernel fills these two, but they are not read back: OfDegree has already told the knots.
  TColStd_Array1OfReal knots = raised.knots.GetKnots();
  TColStd_Array1OfInteger times = raised.knots.GetTimes();
  BSplCLib::IncreaseDegree(spline.knots.degree, degree, false, spline.dimension, from, spline.knots.GetKnots(),
                           spline.knots.GetTimes(), to, knots, times);
  raised.poles.assign(to.begin(), to.end());
  spline = std::move(raised);
}

void Lower(VEXSpline& spline, int degree, VEXKeptDerivatives kept) {
  const VEXSplineKnots knots = OfDegree(spline.knots, degree);
  // A cubic with a simple inner knot cannot become quadratic, as that knot would count zero times.
  if (degree < 1 || std::any_of(knots.times.begin(), knots.times.end(), [](int times) { return times < 1; }))
    throw VEXError("The degree cannot fall that far: a knot would vanish");
  VEXSplineBasis basis(spline.knots);
  const auto eval = [&](double at, int derivative) {
    return basis.Eval(spline.poles, spline.dimension, at, derivative);
  };
  const std::vector<double> at = VEXFitParameters(knots);
  std::vector<double> values;
  for (const double t : at) {
    const std::vector<double> value = eval(t, 0);
    values.insert(values.end(), value.begin(), value.end());
  }
  std::vector<VEXHeldValue> held;
  const int poles = knots.CountPoles(), half = poles / 2 - 1;
  const auto hold = [&](double end, int asked, int other) { // an end takes what the other one leaves
    // Value and derivatives held at both ends together never outnumber the control points. With
    // six of them, asking for 4 and 1 holds orders 0 to 3 at one end and 0 to 1 at the other;
    // asking for 5 and 5 holds three each.
    for (int k = 0; k <= std::min(asked, std::max(half, poles - 2 - other)); ++k)
      held.push_back({end, k, eval(end, k)});
  };
  hold(knots.at.front(), kept.start, kept.end);
  hold(knots.at.back(), kept.end, kept.start);
  spline.poles = VEXFitPoles(knots, spline.dimension, at, values, held);
  spline.knots = knots;
}

} // namespace

void VEXChangeDegree(VEXSpline& spline, int degree, VEXKeptDerivatives kept) {
  if (degree > BSplCLib::MaxDegree())
    throw VEXError("The degree cannot rise that far");
  // The kept derivatives matter only downwards, and an equal degree leaves the spline untouched.
  if (degree > spline.knots.degree)
    VEXGuard([&] { Raise(spline, degree); });
  else if (degree < spline.knots.degree)
    Lower(spline, degree, kept);
}

Handle(Geom_BSplineSurface) VEXChangeDegree(const Handle(Geom_BSplineSurface) & surface, int degreeU, int degreeV,
                                            VEXKeptDerivatives keptU, VEXKeptDerivatives keptV) {
  // Even with nothing to change the caller gets an object of its own.
  if (degreeU == surface->UDegree() && degreeV == surface->VDegree())
    return Handle(Geom_BSplineSurface)::DownCast(surface->Copy());
  const Handle(Geom_BSplineSurface) alongU =
      VEXChangeLines(surface, true, [&](VEXSpline& lines) { VEXChangeDegree(lines, degreeU, keptU); });
  return VEXChangeLines(alongU, false, [&](VEXSpline& lines) { VEXChangeDegree(lines, degreeV, keptV); });
}
