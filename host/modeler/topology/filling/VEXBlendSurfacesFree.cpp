/*
 * Builds a blend as a family of polynomial lines that run from one border to the other, and fits
 * their control points as one spline along the borders. The points of such a line follow from
 * position, tangent and curvature at its two ends, as far as the level of each side asks for them.
 * The fitted values then serve directly as the poles of the surface, with the borders along U and
 * the lines along V. Counting arcs uses the same fit with straight lines.
 */
#include "VEXBlendSurfaces.h"
#include "VEXKernel.h"
#include "VEXSplineFit.h"

namespace {

/// The control points of a line across the blend, as one value.
std::vector<double> LineAt(const VEXBlendSide sides[2], int degree, double along) {
  const VEXMathPoint from[] = {sides[0].way.GetPoint(along), sides[1].way.GetPoint(along)};
  const double gap = from[0].DistanceTo(from[1]);
  const VEXSplineKnots knots{degree, {0, 1}, {degree + 1, degree + 1}};
  std::vector<double> line(static_cast<std::size_t>(3 * (degree + 1)));
  for (const int end : {0, 1}) {
    const VEXBlendSide& side = sides[end];
    std::vector<std::vector<double>> derivatives = {{from[end].x, from[end].y, from[end].z}};
    // A side of level n sets n + 1 poles, so both sides together fill the degree + 1 poles
    // exactly. With a gap of 6, tension 1 and degree 3, the second pole lies 6 / 3 = 2 away from
    // the border.
    if (side.level > 0) {
      const VEXDeparture leave = side.way.Leave(along);
      const double length = gap * (side.tension ? side.tension->Eval(along) : 1);
      // At the far end the line arrives at the border while away leads back from it, hence the
      // minus. The second derivative keeps its sign, as it does not depend on the direction of
      // passage.
      const VEXMathVector first = leave.away * (end == 0 ? length : -length);
      const VEXMathVector second = leave.normal * (leave.curvature * length * length) +
                                   leave.away * (gap * (side.push ? side.push->Eval(along) : 0));
      derivatives.push_back({first.x, first.y, first.z});
      if (side.level > 1)
        derivatives.push_back({second.x, second.y, second.z});
    }
    // Poles are filled in from each end towards the middle.
    int at = end == 0 ? 0 : degree;
    for (const std::vector<double>& pole : VEXEndPoles(knots, end == 1, derivatives)) {
      std::copy(pole.begin(), pole.end(), line.begin() + 3 * at);
      at += end == 0 ? 1 : -1;
    }
  }
  return line;
}

/// The lines across the blend as one spline along it.
VEXFitted FitLines(const VEXBlendSide sides[2], int degree, double tolerance) {
  const auto eval = [&](double along, int) { return LineAt(sides, degree, along); };
  // The largest shift of a control point bounds the shift of the whole line, as its points are
  // weighted means of the control points.
  const auto distance = [&](double along, const std::vector<double>& fitted) {
    const std::vector<double> line = eval(along, 0);
    double most = 0;
    for (std::size_t i = 0; i < line.size(); i += 3)
      most = std::max(most, std::hypot(line[i] - fitted[i], line[i + 1] - fitted[i + 1], line[i + 2] - fitted[i + 2]));
    return most;
  };
  std::vector<VEXFitBreak> breaks = sides[0].way.GetBreaks(), others = sides[1].way.GetBreaks();
  breaks.insert(breaks.end(), others.begin(), others.end());
  const VEXFitSource source{3 * (degree + 1), VEXSortBreaks(breaks), eval, distance};
  // The fit aims at a tenth of the tolerance, while VEXBlendFreely accepts a deviation up to the
  // full one.
  return VEXFitWithin(source, VEXFitKnots(5, {source.breaks.front(), source.breaks.back()}), tolerance / 10, 100);
}

} // namespace

int VEXCountArcsBetween(const VEXBlendSide sides[2], double tolerance) {
  VEXBlendSide met[] = {sides[0], sides[1]};
  for (VEXBlendSide& side : met)
    side.level = 0;
  return FitLines(met, 1, tolerance).knots.CountArcs();
}

Handle(Geom_BSplineSurface) VEXBlendFreely(const VEXBlendSide sides[2], double tolerance) {
  // Levels 2 and 1 give degree 4: three poles from the first side and two from the second.
  const int degree = sides[0].level + sides[1].level + 1;
  const VEXFitted fit = FitLines(sides, degree, tolerance);
  if (fit.deviation > tolerance)
    throw VEXError("The blend cannot be made exactly enough");
  const VEXSplineKnots across{degree, {0, 1}, {degree + 1, degree + 1}};
  TColgp_Array2OfPnt poles(1, fit.knots.CountPoles(), 1, degree + 1);
  // The fit stores line after line, with x, y and z of each pole together, which is the order of
  // these loops.
  const double* pole = fit.poles.data();
  for (int i = 1; i <= poles.NbRows(); ++i)
    for (int j = 1; j <= degree + 1; ++j, pole += 3)
      poles(i, j) = gp_Pnt(pole[0], pole[1], pole[2]);
  return new Geom_BSplineSurface(poles, fit.knots.GetKnots(), across.GetKnots(), fit.knots.GetTimes(),
                                 across.GetTimes(), fit.knots.degree, degree);
}
