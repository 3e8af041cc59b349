/*
 * Replaces curves, or other functions of one parameter, by polynomial splines of a wanted
 * closeness. A VEXFitSource brings the function, its breaks and its own measure of distance.
 * VEXFitKnots turns breaks into knots, and VEXFitWithin then goes round: it solves for the control
 * points, measures the arcs and halves those that stray. VEXFitOneArc and VEXFitSimply stand above
 * that and choose the degree and the number of arcs. Knots, control points and deviation travel
 * together in a VEXFitted, and the deviation holds only for the knots it was measured on.
 */
#include "VEXSplineApproximation.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

#include "VEXKernelGuard.h"

std::vector<VEXFitBreak> VEXFitBreaksOf(double low, double high,
                                        const std::function<std::vector<double>(GeomAbs_Shape)>& intervals) {
  std::vector<VEXFitBreak> breaks = {{low, 3}, {high, 3}};
  const double near = 1e-9 * (high - low);
  // The weakest smoothness has to come first. A corner bounds the intervals of C1 and again those
  // of C2, C3 and CN; as it is known by then, it keeps the 0 it got first. In the opposite order
  // it would be recorded as 3.
  const std::pair<GeomAbs_Shape, int> smoothness[] = {
      {GeomAbs_C1, 0}, {GeomAbs_C2, 1}, {GeomAbs_C3, 2}, {GeomAbs_CN, 3}};
  for (const auto& [shape, continuity] : smoothness)
    for (const double at : intervals(shape)) {
      // Bounds from different requests may differ by rounding, so within a billionth of the range
      // they are one place.
      const auto known = [&](const VEXFitBreak& other) { return std::abs(other.at - at) <= near; };
      if (at > low && at < high && std::none_of(breaks.begin(), breaks.end(), known))
        breaks.push_back({at, continuity});
    }
  std::sort(breaks.begin(), breaks.end(), [](const VEXFitBreak& a, const VEXFitBreak& b) { return a.at < b.at; });
  return breaks;
}

namespace {

template <class Curve> std::vector<VEXFitBreak> BreaksOfCurve(const Curve& curve) {
  return VEXFitBreaksOf(curve.FirstParameter(), curve.LastParameter(), [&](GeomAbs_Shape shape) {
    // n intervals have n + 1 bounds, both ends among them.
    TColStd_Array1OfReal bounds(1, curve.NbIntervals(shape) + 1);
    curve.Intervals(bounds, shape);
    return std::vector<double>(bounds.begin(), bounds.end());
  });
}

std::vector<double> ToValue(const gp_XYZ& p) { return {p.X(), p.Y(), p.Z()}; }
std::vector<double> ToValue(const gp_XY& p) { return {p.X(), p.Y()}; }

// A knot that counts m times lets degree - m derivatives through. Degree 5 with continuity 2 gives
// 3, degree 3 at a corner gives 3. Degree 1 with continuity 2 would give -1 and is raised to 1,
// since a knot has to count at least once.
int InnerTimes(int degree, int continuity) { return std::clamp(degree - continuity, 1, degree); }

} // namespace

std::vector<VEXFitBreak> VEXSortBreaks(std::vector<VEXFitBreak> breaks) {
  std::sort(breaks.begin(), breaks.end(), [](const VEXFitBreak& a, const VEXFitBreak& b) { return a.at < b.at; });
  std::vector<VEXFitBreak> sorted;
  // The place of a group is that of its first member, and later members only lower its continuity.
  // Over a range of 0 to 1, breaks at 0.5 (2) and 0.5000001 (0) become one at 0.5 with continuity
  // 0.
  for (const VEXFitBreak& one : breaks)
    if (sorted.empty() || one.at - sorted.back().at > 1e-6 * (breaks.back().at - breaks.front().at))
      sorted.push_back(one);
    else
      sorted.back().continuity = std::min(sorted.back().continuity, one.continuity);
  // The upper end may have been merged into a break just below it. The range must still end
  // exactly where it did.
  if (sorted.size() > 1)
    sorted.back().at = breaks.back().at;
  return sorted;
}

// The functions hold the handle, so the curve lives as long as the source does. The value is asked
// for apart, because DN answers derivatives from the first on only.
VEXFitSource VEXFitSourceOf(const Handle(Adaptor3d_Curve) & curve) {
  return {3, BreaksOfCurve(*curve),
          [curve](double at, int derivative) {
            return ToValue(derivative == 0 ? curve->Value(at).XYZ() : curve->DN(at, derivative).XYZ());
          },
          [curve](double at, const std::vector<double>& fitted) {
            return curve->Value(at).Distance(gp_Pnt(fitted[0], fitted[1], fitted[2]));
          }};
}

VEXFitSource VEXFitSourceOf(const Handle(Adaptor2d_Curve2d) & curve, const Handle(Adaptor3d_Surface) & surface) {
  return {2, BreaksOfCurve(*curve),
          [curve](double at, int derivative) {
            return ToValue(derivative == 0 ? curve->Value(at).XY() : curve->DN(at, derivative).XY());
          },
          [curve, surface](double at, const std::vector<double>& fitted) {
            // The fit lives in (u, v), but both points are taken to the surface before they are
            // compared. So the tolerance is a length in space, however the surface is
            // parametrized.
            const gp_Pnt2d uv = curve->Value(at);
            return surface->Value(uv.X(), uv.Y()).Distance(surface->Value(fitted[0], fitted[1]));
          }};
}

// Needs at least one break. Degree 3 with breaks 0 (3), 0.5 (0) and 1 (3) gives the times 4, 3, 4
// and thus 7 control points. Continuity is capped at 2, so a quintic has inner knots that count at
// least 3 times.
VEXSplineKnots VEXFitKnots(int degree, const std::vector<VEXFitBreak>& breaks) {
  VEXSplineKnots knots{degree, {}, {}};
  for (const VEXFitBreak& one : breaks) {
    knots.at.push_back(one.at);
    knots.times.push_back(InnerTimes(degree, std::min(one.continuity, 2)));
  }
  // The ends count degree + 1 times, whatever their breaks said: so the spline begins and ends in
  // its first and last control point.
  knots.times.front() = knots.times.back() = degree + 1;
  return knots;
}

namespace {

/// The largest distance between two parameters: the best samples, and the hills around them.
double LargestBetween(double low, double high, int samples, const std::function<double(double)>& distance) {
  std::vector<double> found;
  for (int i = 0; i <= samples; ++i)
    found.push_back(distance(low + (high - low) * i / samples));
  double most = *std::max_element(found.begin(), found.end());
  // Lower hills are passed over, as a search costs 24 more distances. A hill between two samples
  // can hide at most behind its neighbours, so the search runs from the sample before to the one
  // after.
  const double worthALook = 0.9 * most;
  for (int i = 1; i < samples; ++i) {
    const auto k = static_cast<std::size_t>(i);
    if (found[k] < worthALook || found[k] < found[k - 1] || found[k] < found[k + 1])
      continue;
    double from = low + (high - low) * (i - 1) / samples, to = low + (high - low) * (i + 1) / samples;
    for (int step = 0; step < 12; ++step) {
      // The third beside the lower of the two points is dropped. Twelve steps leave (2/3)^12 of
      // the stretch, less than a hundredth. The largest value seen is kept, even if the stretch
      // has more than one top.
      const double a = from + (to - from) / 3, b = to - (to - from) / 3, atA = distance(a), atB = distance(b);
      most = std::max({most, atA, atB});
      (atA < atB ? from : to) = atA < atB ? a : b;
    }
  }
  return most;
}

/// How far the fit strays within each of its arcs. One that is found to stray more than `enough` is left at that.
std::vector<double> MeasureArcs(const VEXFitSource& source, const VEXSplineKnots& knots,
                                const std::vector<double>& poles, double enough) {
  VEXSplineBasis basis(knots);
  const auto distance = [&](double at) { return source.distance(at, basis.Eval(poles, source.dimension, at)); };
  std::vector<double> strays;
  for (std::size_t arc = 0; arc + 1 < knots.at.size(); ++arc) {
    // The arc is cut at the breaks of the source within it, because the error may have a kink
    // there that would mislead a search for smooth hills.
    std::vector<double> bounds = {knots.at[arc]};
    for (const VEXFitBreak& one : source.breaks)
      if (one.at > knots.at[arc] && one.at < knots.at[arc + 1])
        bounds.push_back(one.at);
    bounds.push_back(knots.at[arc + 1]);
    // Between two breaks the error swings about once more than the degree tells.
    const int samples = bounds.size() > 2 ? 2 * (knots.degree + 2) : 5 * (knots.degree + 2);
    double most = 0;
    // The early stop comes between pieces, so the value of an arc that was left is a lower bound,
    // but already above `enough`.
    for (std::size_t i = 0; i + 1 < bounds.size() && most <= enough; ++i)
      most = std::max(most, LargestBetween(bounds[i], bounds[i + 1], samples, distance));
    strays.push_back(most);
  }
  return strays;
}

std::vector<double> FitPolesOn(const VEXFitSource& source, const VEXSplineKnots& knots) {
  const std::vector<double> at = VEXFitParameters(knots);
  std::vector<double> values;
  for (const double t : at) {
    const std::vector<double> value = source.eval(t, 0);
    values.insert(values.end(), value.begin(), value.end());
  }
  // Holding 0 derivatives keeps the end points, holding 1 keeps the first derivatives there as
  // well.
  return VEXFitPoles(knots, source.dimension, at, values, VEXHoldEnds(knots, source.keepsWays ? 1 : 0, source.eval));
}

/// Where an arc is halved: at a corner of the source, else at the joint or the point that is nearest to its middle.
VEXFitBreak SplitOf(const VEXFitSource& source, double low, double high) {
  const double middle = (low + high) / 2, near = 1e-7 * (high - low);
  VEXFitBreak best = {middle, source.smoothness};
  bool found = false;
  for (const VEXFitBreak& one : source.breaks) {
    // A break at the very end of the arc would split off an arc of almost no length.
    if (one.at <= low + near || one.at >= high - near)
      continue;
    const bool nearer = std::abs(one.at - middle) < std::abs(best.at - middle);
    // The first break found replaces the middle even if it lies far from it. After that the lower
    // continuity wins, and nearness decides between equals: of 0.2 (1) and 0.6 (2) in an arc from
    // 0 to 1, 0.2 is taken.
    if (!found || one.continuity < best.continuity || (one.continuity == best.continuity && nearer))
      best = one;
    found = true;
  }
  return best;
}

void Halve(const VEXFitSource& source, std::size_t arc, VEXSplineKnots& knots) {
  const VEXFitBreak split = SplitOf(source, knots.at[arc], knots.at[arc + 1]);
  const auto after = static_cast<std::ptrdiff_t>(arc) + 1;
  knots.at.insert(knots.at.begin() + after, split.at);
  // Both lists get their entry at the same index, or times would belong to other knots. Arcs
  // behind this one move up by one number.
  knots.times.insert(knots.times.begin() + after,
                     InnerTimes(knots.degree, std::min(split.continuity, source.smoothness)));
}

bool IsLongEnoughToHalve(const VEXSplineKnots& knots, std::size_t arc) {
  return knots.at[arc + 1] - knots.at[arc] > 1e-6 * (knots.at.back() - knots.at.front());
}

// When every arc could be halved, it doesn't matter which is worst, so measuring may stop early.
// Otherwise Refine has to choose and needs full values.
bool MayHalveAll(const VEXSplineKnots& knots, int mostArcs) {
  for (std::size_t arc = 0; arc + 1 < knots.at.size(); ++arc)
    if (!IsLongEnoughToHalve(knots, arc))
      return false;
  return 2 * knots.CountArcs() <= mostArcs;
}

/// Halves the arcs that stray, the worst first. False when no more are allowed or can be told apart.
bool Refine(const VEXFitSource& source, const std::vector<double>& strays, double tolerance, int mostArcs,
            VEXSplineKnots& knots) {
  std::vector<std::size_t> order;
  for (std::size_t arc = 0; arc < strays.size(); ++arc)
    if (strays[arc] > tolerance && IsLongEnoughToHalve(knots, arc))
      order.push_back(arc);
  std::sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) { return strays[a] > strays[b]; });
  // The start may already have more arcs than allowed; then there is no room, rather than a
  // negative one. With 7 arcs of 8 allowed, only the worst is halved.
  const int room = std::max(0, mostArcs - knots.CountArcs());
  order.resize(std::min(order.size(), static_cast<std::size_t>(room)));
  std::sort(order.rbegin(), order.rend()); // from behind, so that the numbers stay good
  for (const std::size_t arc : order)
    Halve(source, arc, knots);
  return !order.empty();
}

/// What no further arc can mend.
double RoundingError(const std::vector<double>& poles) {
  const auto [least, most] = std::minmax_element(poles.begin(), poles.end());
  // The larger of the two is the greatest absolute value: control points up to 1000 give 1e-9.
  // Below that, more arcs would only chase rounding.
  return 1e-12 * std::max(-*least, *most);
}

} // namespace

VEXFitted VEXFitOn(const VEXFitSource& source, const VEXSplineKnots& knots) {
  // With no arcs allowed Refine finds no room, so there is exactly one round, and its arcs are
  // measured in full.
  return VEXFitWithin(source, knots, 0, 0);
}

VEXFitted VEXFitWithin(const VEXFitSource& source, const VEXSplineKnots& start, double tolerance, int mostArcs) {
  return VEXGuard([&] {
    VEXFitted fit{{start, source.dimension, {}}, 0};
    for (;;) {
      fit.poles = FitPolesOn(source, fit.knots);
      const double allowed = std::max(tolerance, RoundingError(fit.poles));
      const std::vector<double> strays =
          MeasureArcs(source, fit.knots, fit.poles,
                      MayHalveAll(fit.knots, mostArcs) ? allowed : std::numeric_limits<double>::infinity());
      fit.deviation = VEXFinite(*std::max_element(strays.begin(), strays.end()));
      // A returned deviation is a full one. If measuring was cut short, some arc strays and
      // MayHalveAll has already found that it can be halved, so another round follows.
      if (fit.deviation <= allowed || !Refine(source, strays, tolerance, mostArcs, fit.knots))
        return fit;
    }
  });
}

VEXFitSource VEXMendBreaks(VEXFitSource source) {
  const double low = source.breaks.front().at, high = source.breaks.back().at, near = 1e-7 * (high - low);
  for (VEXFitBreak& one : source.breaks)
    if (one.continuity == 0 && one.at > low && one.at < high) {
      // The derivative is taken a little to either side, as at the break itself it could speak for
      // one side only. Just the first derivative is compared, hence the new continuity is 1 and no
      // more.
      const std::vector<double> before = source.eval(one.at - near, 1), behind = source.eval(one.at + near, 1);
      double jump = 0, speed = 0;
      for (std::size_t i = 0; i < before.size(); ++i)
        jump = std::max(jump, std::abs(behind[i] - before[i])), speed = std::max(speed, std::abs(before[i]));
      if (jump <= 1e-5 * speed)
        one.continuity = 1;
    }
  return source;
}

namespace {

/// Whether a fit that doesn't hold them has them all the same, as a straight line does.
bool HasWaysOf(const VEXFitSource& source, const VEXFitted& fit) {
  VEXSplineBasis basis(fit.knots);
  const auto scale = [](std::vector<double> way) {
    const double length = std::sqrt(std::inner_product(way.begin(), way.end(), way.begin(), 0.0));
    for (double& part : way)
      part /= length > 0 ? length : 1;
    return way;
  };
  for (const double end : {fit.knots.at.front(), fit.knots.at.back()}) {
    const std::vector<double> own = scale(basis.Eval(fit.poles, fit.dimension, end, 1)),
                              wanted = scale(source.eval(end, 1));
    for (std::size_t i = 0; i < own.size(); ++i)
      if (std::abs(own[i] - wanted[i]) > 1e-5)
        return false;
  }
  return true;
}

} // namespace

VEXFitted VEXFitOneArc(const VEXFitSource& source, double tolerance, int mostDegree) {
  VEXFitted best;
  for (int degree = 1; degree <= std::clamp(mostDegree, 1, Geom_BSplineCurve::MaxDegree()); ++degree) {
    VEXFitted fit = VEXFitOn(source, VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()}));
    // A degree below 3 is passed over unless its ends happen to run the right way. The last
    // allowed degree is taken in any case, so that there is always a result: with at most 2,
    // degree 1 may be skipped but not 2.
    if (source.keepsWays && degree < std::min(VEXLeastDegreeForWays, mostDegree) && !HasWaysOf(source, fit))
      continue;
    // Until a fit has been taken, `best` has no deviation to compare with, so its control points
    // are asked first.
    if (best.poles.empty() || fit.deviation < best.deviation)
      best = std::move(fit);
    if (best.deviation <= tolerance)
      break;
  }
  return best;
}

namespace {

/// Whether the control points can be taken in hand: none lies farther from the middle than twice the size of the shape.
bool StaysNear(const VEXFitted& fit, double tolerance) {
  VEXSplineBasis basis(fit.knots);
  const auto dimension = static_cast<std::size_t>(fit.dimension);
  std::vector<double> low(dimension, std::numeric_limits<double>::infinity()), high(dimension, -low[0]);
  for (const double at : VEXFitParameters(fit.knots)) {
    const std::vector<double> value = basis.Eval(fit.poles, fit.dimension, at);
    for (std::size_t i = 0; i < dimension; ++i)
      low[i] = std::min(low[i], value[i]), high[i] = std::max(high[i], value[i]);
  }
  double size = 0;
  for (std::size_t i = 0; i < dimension; ++i)
    size = std::max(size, high[i] - low[i]);
  // Control points lie interleaved, so i % dimension is the coordinate. A shape of size 10 lets
  // them go 20 from its middle. The tolerance is added for shapes that shrink to a point.
  for (std::size_t i = 0; i < fit.poles.size(); ++i)
    if (std::abs(fit.poles[i] - (low[i % dimension] + high[i % dimension]) / 2) > 2 * size + tolerance)
      return false;
  return true;
}

} // namespace

VEXFitted VEXFitSimply(const VEXFitSource& source, double tolerance, int mostDegree, int mostArcs) {
  mostDegree = std::min(mostDegree, Geom_BSplineCurve::MaxDegree());
  VEXFitted best = VEXFitOneArc(source, tolerance, mostDegree);
  const bool reachesFar = !StaysNear(best, tolerance);
  bool isGood = best.deviation <= tolerance && !reachesFar;
  for (const int degree : {std::min(mostDegree, VEXUsualFitDegree), mostDegree}) {
    if (isGood || mostArcs < 2)
      break;
    VEXSplineKnots start = VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()});
    // The single arc may well hold the tolerance and would then come back with the same far
    // control points. Starting from two arcs prevents that.
    if (reachesFar)
      Halve(source, 0, start);
    VEXFitted fit = VEXFitWithin(source, start, tolerance, mostArcs);
    isGood = fit.deviation <= tolerance;
    // A good fit replaces the single arc even if that one deviated less, since it may have been
    // turned down for its far control points.
    if (isGood || fit.deviation < best.deviation)
      best = std::move(fit);
  }
  return best;
}
