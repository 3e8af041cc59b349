#include "VEXSplineApproximation.h"

#include <algorithm>
#include <cmath>

#include "VEXKernelGuard.h"

namespace {

/// The breaks of anything that answers its smooth intervals.
template <class Intervals> std::vector<VEXFitBreak> BreaksOf(double low, double high, Intervals intervals) {
  std::vector<VEXFitBreak> breaks = {{low, 3}, {high, 3}};
  const double near = 1e-9 * (high - low);
  const std::pair<GeomAbs_Shape, int> smoothness[] = {
      {GeomAbs_C1, 0}, {GeomAbs_C2, 1}, {GeomAbs_C3, 2}, {GeomAbs_CN, 3}};
  for (const auto& [shape, continuity] : smoothness)
    for (const double at : intervals(shape)) {
      const auto known = [&](const VEXFitBreak& other) { return std::abs(other.at - at) <= near; };
      if (at > low && at < high && std::none_of(breaks.begin(), breaks.end(), known))
        breaks.push_back({at, continuity});
    }
  std::sort(breaks.begin(), breaks.end(), [](const VEXFitBreak& a, const VEXFitBreak& b) { return a.at < b.at; });
  return breaks;
}

template <class Curve> std::vector<VEXFitBreak> BreaksOfCurve(const Curve& curve) {
  return BreaksOf(curve.FirstParameter(), curve.LastParameter(), [&](GeomAbs_Shape shape) {
    TColStd_Array1OfReal bounds(1, curve.NbIntervals(shape) + 1);
    curve.Intervals(bounds, shape);
    return std::vector<double>(bounds.begin(), bounds.end());
  });
}

std::vector<double> ToValue(const gp_XYZ& p) { return {p.X(), p.Y(), p.Z()}; }
std::vector<double> ToValue(const gp_XY& p) { return {p.X(), p.Y()}; }

int InnerTimes(int degree, int continuity) { return std::clamp(degree - continuity, 1, degree); }

} // namespace

std::vector<VEXFitBreak> VEXSortBreaks(std::vector<VEXFitBreak> breaks) {
  std::sort(breaks.begin(), breaks.end(), [](const VEXFitBreak& a, const VEXFitBreak& b) { return a.at < b.at; });
  std::vector<VEXFitBreak> sorted;
  for (const VEXFitBreak& one : breaks)
    if (sorted.empty() || one.at - sorted.back().at > 1e-6 * (breaks.back().at - breaks.front().at))
      sorted.push_back(one);
    else
      sorted.back().continuity = std::min(sorted.back().continuity, one.continuity);
  if (sorted.size() > 1)
    sorted.back().at = breaks.back().at;
  return sorted;
}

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
            const gp_Pnt2d uv = curve->Value(at);
            return surface->Value(uv.X(), uv.Y()).Distance(surface->Value(fitted[0], fitted[1]));
          }};
}

VEXSplineKnots VEXFitKnots(int degree, const std::vector<VEXFitBreak>& breaks) {
  VEXSplineKnots knots{degree, {}, {}};
  for (const VEXFitBreak& one : breaks) {
    knots.at.push_back(one.at);
    knots.times.push_back(InnerTimes(degree, std::min(one.continuity, 2)));
  }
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
  const double worthALook = 0.9 * most;
  for (int i = 1; i < samples; ++i) {
    const auto k = static_cast<std::size_t>(i);
    if (found[k] < worthALook || found[k] < found[k - 1] || found[k] < found[k + 1])
      continue;
    double from = low + (high - low) * (i - 1) / samples, to = low + (high - low) * (i + 1) / samples;
    for (int step = 0; step < 12; ++step) {
      const double a = from + (to - from) / 3, b = to - (to - from) / 3, atA = distance(a), atB = distance(b);
      most = std::max({most, atA, atB});
      (atA < atB ? from : to) = atA < atB ? a : b;
    }
  }
  return most;
}

/// How far the fit strays within each of its arcs.
std::vector<double> MeasureArcs(const VEXFitSource& source, const VEXSplineKnots& knots,
                                const std::vector<double>& poles) {
  VEXSplineBasis basis(knots);
  const auto distance = [&](double at) { return source.distance(at, basis.Eval(poles, source.dimension, at)); };
  std::vector<double> strays;
  for (std::size_t arc = 0; arc + 1 < knots.at.size(); ++arc) {
    std::vector<double> bounds = {knots.at[arc]};
    for (const VEXFitBreak& one : source.breaks)
      if (one.at > knots.at[arc] && one.at < knots.at[arc + 1])
        bounds.push_back(one.at);
    bounds.push_back(knots.at[arc + 1]);
    // Between two breaks the error swings about once more than the degree tells.
    const int samples = bounds.size() > 2 ? 2 * (knots.degree + 2) : 5 * (knots.degree + 2);
    double most = 0;
    for (std::size_t i = 0; i + 1 < bounds.size(); ++i)
      most = std::max(most, LargestBetween(bounds[i], bounds[i + 1], samples, distance));
    strays.push_back(most);
  }
  return strays;
}

std::vector<double> FitPolesOn(const VEXFitSource& source, const VEXSplineKnots& knots, int endDerivatives) {
  const std::vector<double> at = VEXFitParameters(knots);
  std::vector<double> values;
  for (const double t : at) {
    const std::vector<double> value = source.eval(t, 0);
    values.insert(values.end(), value.begin(), value.end());
  }
  std::vector<VEXHeldValue> held;
  for (int k = 0; k <= std::min(endDerivatives, knots.CountPoles() / 2 - 1); ++k)
    for (const double end : {knots.at.front(), knots.at.back()})
      held.push_back({end, k, source.eval(end, k)});
  return VEXFitPoles(knots, source.dimension, at, values, held);
}

/// Where an arc is halved: at a corner of the source, else at the joint or the point that is nearest to its middle.
VEXFitBreak SplitOf(const VEXFitSource& source, double low, double high) {
  const double middle = (low + high) / 2, near = 1e-7 * (high - low);
  VEXFitBreak best = {middle, source.smoothness};
  bool found = false;
  for (const VEXFitBreak& one : source.breaks) {
    if (one.at <= low + near || one.at >= high - near)
      continue;
    const bool nearer = std::abs(one.at - middle) < std::abs(best.at - middle);
    if (!found || one.continuity < best.continuity || (one.continuity == best.continuity && nearer))
      best = one;
    found = true;
  }
  return best;
}

/// Halves the arcs that stray, the worst first. False when no more are allowed or can be told apart.
bool Refine(const VEXFitSource& source, const std::vector<double>& strays, double tolerance, int mostArcs,
            VEXSplineKnots& knots) {
  std::vector<std::size_t> order;
  const double shortest = 1e-6 * (knots.at.back() - knots.at.front());
  for (std::size_t arc = 0; arc < strays.size(); ++arc)
    if (strays[arc] > tolerance && knots.at[arc + 1] - knots.at[arc] > shortest)
      order.push_back(arc);
  std::sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) { return strays[a] > strays[b]; });
  const int room = std::max(0, mostArcs - knots.CountArcs());
  order.resize(std::min(order.size(), static_cast<std::size_t>(room)));
  std::sort(order.rbegin(), order.rend()); // from behind, so that the numbers stay good
  for (const std::size_t arc : order) {
    const VEXFitBreak split = SplitOf(source, knots.at[arc], knots.at[arc + 1]);
    const auto after = static_cast<std::ptrdiff_t>(arc) + 1;
    knots.at.insert(knots.at.begin() + after, split.at);
    knots.times.insert(knots.times.begin() + after,
                       InnerTimes(knots.degree, std::min(split.continuity, source.smoothness)));
  }
  return !order.empty();
}

/// What no further arc can mend.
double RoundingError(const std::vector<double>& poles) {
  const auto [least, most] = std::minmax_element(poles.begin(), poles.end());
  return 1e-12 * std::max(-*least, *most);
}

} // namespace

VEXFitted VEXFitOn(const VEXFitSource& source, const VEXSplineKnots& knots, int endDerivatives) {
  return VEXFitWithin(source, knots, 0, 0, endDerivatives);
}

VEXFitted VEXFitWithin(const VEXFitSource& source, const VEXSplineKnots& start, double tolerance, int mostArcs,
                       int endDerivatives) {
  return VEXGuard([&] {
    VEXFitted fit{{start, source.dimension, {}}, 0};
    for (;;) {
      fit.poles = FitPolesOn(source, fit.knots, endDerivatives);
      const std::vector<double> strays = MeasureArcs(source, fit.knots, fit.poles);
      fit.deviation = VEXFinite(*std::max_element(strays.begin(), strays.end()));
      if (fit.deviation <= std::max(tolerance, RoundingError(fit.poles)) ||
          !Refine(source, strays, tolerance, mostArcs, fit.knots))
        return fit;
    }
  });
}

namespace {

struct Sample {
  double at;
  std::vector<double> value; // empty: not yet known
};

/// By the cubic through the four samples around a place, as far as there is no corner.
std::vector<double> Predict(const std::vector<Sample>& samples, const std::vector<bool>& isCorner, std::size_t after,
                            double at) {
  std::size_t from = after - 1, to = after;
  for (int more = 0; more < 2; ++more) {
    if (to - from < 3 && !isCorner[from])
      --from;
    if (to - from < 3 && !isCorner[to])
      ++to;
  }
  std::vector<double> value(samples[from].value.size());
  for (std::size_t i = from; i <= to; ++i) {
    double weight = 1;
    for (std::size_t k = from; k <= to; ++k)
      if (k != i)
        weight *= (at - samples[k].at) / (samples[i].at - samples[k].at);
    for (std::size_t c = 0; c < value.size(); ++c)
      value[c] += weight * samples[i].value[c];
  }
  return value;
}

const VEXFitBreak* FindBreak(const VEXFitSource& source, double at) {
  const auto one = std::find_if(source.breaks.begin(), source.breaks.end(),
                                [at](const VEXFitBreak& other) { return other.at == at; });
  return one == source.breaks.end() ? nullptr : &*one;
}

} // namespace

VEXSpline VEXPassThrough(const VEXFitSource& source, const std::vector<double>& at, double tolerance) {
  return VEXGuard([&] {
    constexpr std::size_t most = 4000;
    const double shortest = 4e-9 * (at.back() - at.front()); // knots are told apart from 1e-9 on
    std::vector<Sample> samples, middles;
    for (const double t : at)
      samples.push_back({t, source.eval(t, 0)});
    middles.resize(samples.size() - 1);
    for (bool grows = true; grows;) {
      std::vector<bool> isCorner;
      for (const Sample& sample : samples) {
        const VEXFitBreak* one = FindBreak(source, sample.at);
        isCorner.push_back(&sample == &samples.front() || &sample == &samples.back() || (one && one->continuity < 2));
      }
      std::vector<Sample> next = {samples.front()}, between;
      grows = false;
      for (std::size_t i = 1; i < samples.size(); ++i) {
        Sample& middle = middles[i - 1];
        if (middle.value.empty()) {
          middle.at = (samples[i - 1].at + samples[i].at) / 2;
          middle.value = source.eval(middle.at, 0);
        }
        // What the spline itself will stray is a small part of this.
        const double stray = source.distance(middle.at, Predict(samples, isCorner, i, middle.at));
        if (stray > tolerance && samples[i].at - samples[i - 1].at > shortest && next.size() < most) {
          next.push_back(std::move(middle));
          between.resize(between.size() + 2);
          grows = true;
        } else {
          between.push_back(std::move(middle));
        }
        next.push_back(samples[i]);
      }
      samples = std::move(next);
      middles = std::move(between);
    }
    std::vector<VEXFitBreak> joints;
    std::vector<double> places, values;
    const auto add = [&](const Sample& sample) {
      places.push_back(sample.at);
      values.insert(values.end(), sample.value.begin(), sample.value.end());
    };
    for (std::size_t i = 0; i < samples.size(); ++i) {
      const VEXFitBreak* one = FindBreak(source, samples[i].at);
      joints.push_back({samples[i].at, one ? one->continuity : 2});
      add(samples[i]);
      if (i < middles.size())
        add(middles[i]);
    }
    const VEXSplineKnots knots = VEXFitKnots(3, joints);
    return VEXSpline{
        knots, source.dimension,
        VEXFitPoles(knots, source.dimension, places, values,
                    {{samples.front().at, 0, samples.front().value}, {samples.back().at, 0, samples.back().value}})};
  });
}

VEXFitted VEXFitOneArc(const VEXFitSource& source, double tolerance, int mostDegree) {
  VEXFitted best;
  for (int degree = 1; degree <= std::clamp(mostDegree, 1, Geom_BSplineCurve::MaxDegree()); ++degree) {
    VEXFitted fit = VEXFitOn(source, VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()}));
    if (degree == 1 || fit.deviation < best.deviation)
      best = std::move(fit);
    if (best.deviation <= tolerance)
      break;
  }
  return best;
}

namespace {
constexpr int usualDegree = 5; // of several arcs: enough for smooth joints, and not more to take in hand
} // namespace

VEXFitted VEXFitSimply(const VEXFitSource& source, double tolerance, int mostDegree, int mostArcs) {
  mostDegree = std::min(mostDegree, Geom_BSplineCurve::MaxDegree());
  VEXFitted best = VEXFitOneArc(source, tolerance, mostDegree);
  for (const int degree : {std::min(mostDegree, usualDegree), mostDegree}) {
    if (best.deviation <= tolerance || mostArcs < 2)
      break;
    VEXFitted fit =
        VEXFitWithin(source, VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()}), tolerance, mostArcs);
    if (fit.deviation < best.deviation)
      best = std::move(fit);
  }
  return best;
}

namespace {

/// The breaks of a surface in one direction.
std::vector<VEXFitBreak> BreaksAlong(const Adaptor3d_Surface& surface, bool u) {
  const double low = u ? surface.FirstUParameter() : surface.FirstVParameter();
  const double high = u ? surface.LastUParameter() : surface.LastVParameter();
  return BreaksOf(low, high, [&](GeomAbs_Shape shape) {
    TColStd_Array1OfReal bounds(1, (u ? surface.NbUIntervals(shape) : surface.NbVIntervals(shape)) + 1);
    u ? surface.UIntervals(bounds, shape) : surface.VIntervals(bounds, shape);
    return std::vector<double>(bounds.begin(), bounds.end());
  });
}

/// A surface as a function, for lines of many of its points at once.
class SurfaceValues {
public:
  using Points = std::function<gp_Pnt(double u, double v)>;
  explicit SurfaceValues(Points points, VEXSurfaceWeights weights = {})
      : _points(std::move(points)), _weights(std::move(weights)) {}

  gp_Pnt operator()(double u, double v) const { return _points(u, v); }
  bool HasWeights() const { return _weights != nullptr; }
  int CountCoordinates() const { return _weights ? 4 : 3; } // of the point times its weight, and the weight's own

  /// Along a line of constant u, or v.
  std::vector<double> GetLine(bool isOfU, double constant, const std::vector<double>& at) const {
    std::vector<double> line;
    for (const double t : at) {
      const double u = isOfU ? constant : t, v = isOfU ? t : constant, weight = _weights ? _weights(u, v) : 1;
      const gp_XYZ p = _points(u, v).XYZ() * weight;
      line.insert(line.end(), {p.X(), p.Y(), p.Z()});
      if (_weights)
        line.push_back(weight);
    }
    return line;
  }
  gp_Pnt GetPoint(const double* coordinates) const {
    const gp_Pnt p(coordinates[0], coordinates[1], coordinates[2]);
    return _weights ? gp_Pnt(p.XYZ() / coordinates[3]) : p;
  }
  /// The largest distance between points of two lines.
  double Compare(const std::vector<double>& one, const std::vector<double>& other) const {
    double most = 0;
    for (std::size_t i = 0; i < one.size(); i += static_cast<std::size_t>(CountCoordinates()))
      most = std::max(most, GetPoint(&one[i]).Distance(GetPoint(&other[i])));
    return most;
  }

private:
  Points _points;
  VEXSurfaceWeights _weights;
};

/// Lines of a surface, many enough to stand for all of its lines in that direction, as one function.
VEXFitSource LinesAlong(const Handle(Adaptor3d_Surface) & surface, const SurfaceValues& values, bool u,
                        int degreeAcross) {
  const std::vector<double> across = VEXFitParameters(VEXFitKnots(degreeAcross, BreaksAlong(*surface, !u)));
  const auto row = [=](double at) { return values.GetLine(u, at, across); };
  return {values.CountCoordinates() * static_cast<int>(across.size()), BreaksAlong(*surface, u),
          [row](double at, int) { return row(at); },
          [=](double at, const std::vector<double>& fitted) { return values.Compare(row(at), fitted); }};
}

/// Along one direction for all places across at once. Ends keep their values.
std::vector<double> FitRows(const VEXSplineKnots& knots, int dimension,
                            const std::function<std::vector<double>(double)>& row) {
  const std::vector<double> at = VEXFitParameters(knots);
  std::vector<double> values;
  for (const double t : at) {
    const std::vector<double> one = row(t);
    values.insert(values.end(), one.begin(), one.end());
  }
  return VEXFitPoles(knots, dimension, at, values,
                     {{knots.at.front(), 0, row(knots.at.front())}, {knots.at.back(), 0, row(knots.at.back())}});
}

Handle(Geom_BSplineSurface)
    FitSurfaceOn(const SurfaceValues& surface, const VEXSplineKnots& u, const VEXSplineKnots& v) {
  std::vector<double> across = VEXFitParameters(v);
  across.insert(across.begin(), v.at.front());
  across.push_back(v.at.back());
  const int coordinates = surface.CountCoordinates(), n = coordinates * static_cast<int>(across.size());
  const std::vector<double> lines = FitRows(u, n, [&](double atU) { return surface.GetLine(true, atU, across); });
  // The control points of these lines, as functions of v.
  const std::vector<double> columns = FitRows(v, coordinates * u.CountPoles(), [&](double atV) {
    const auto place = std::find(across.begin(), across.end(), atV) - across.begin();
    std::vector<double> column;
    for (auto line = lines.begin(); line != lines.end(); line += n)
      column.insert(column.end(), line + coordinates * place, line + coordinates * (place + 1));
    return column;
  });
  TColgp_Array2OfPnt poles(1, u.CountPoles(), 1, v.CountPoles());
  TColStd_Array2OfReal weights(1, u.CountPoles(), 1, v.CountPoles());
  const double* p = columns.data();
  for (int j = 1; j <= v.CountPoles(); ++j)
    for (int i = 1; i <= u.CountPoles(); ++i, p += coordinates) {
      poles(i, j) = surface.GetPoint(p);
      weights(i, j) = surface.HasWeights() ? p[3] : 1;
    }
  return new Geom_BSplineSurface(poles, weights, u.GetKnots(), v.GetKnots(), u.GetTimes(), v.GetTimes(), u.degree,
                                 v.degree);
}

double MeasureSurface(const SurfaceValues& surface, const Handle(Geom_BSplineSurface) & fit) {
  const auto distance = [&](double u, double v) { return surface(u, v).Distance(fit->Value(u, v)); };
  const auto grid = [](const TColStd_Array1OfReal& knots, int degree) {
    std::vector<double> at = {knots.First()};
    const int n = 2 * (degree + 2);
    for (int i = knots.Lower(); i < knots.Upper(); ++i)
      for (int k = 1; k <= n; ++k)
        at.push_back(knots(i) + (knots(i + 1) - knots(i)) * k / n);
    return at;
  };
  const std::vector<double> us = grid(fit->UKnots(), fit->UDegree()), vs = grid(fit->VKnots(), fit->VDegree());
  double most = 0, u = us.front(), v = vs.front();
  for (const double atU : us)
    for (const double atV : vs)
      if (const double here = distance(atU, atV); here > most)
        most = here, u = atU, v = atV;
  // From the worst sample to the top of its hill.
  double stepU = us[1] - us[0], stepV = vs[1] - vs[0];
  for (int step = 0; step < 12; ++step, stepU /= 2, stepV /= 2)
    for (const auto& [du, dv] : {std::pair{stepU, 0.0}, {-stepU, 0.0}, {0.0, stepV}, {0.0, -stepV}}) {
      const double atU = std::clamp(u + du, us.front(), us.back()), atV = std::clamp(v + dv, vs.front(), vs.back());
      if (const double here = distance(atU, atV); here > most)
        most = here, u = atU, v = atV;
    }
  return most;
}

} // namespace

namespace {

/// Each direction takes its part of the tolerance; what both together make of it is measured.
VEXFittedSurface FitBothWays(const SurfaceValues& values, double tolerance, VEXSplineKnots u, VEXSplineKnots v,
                             const std::function<void(double part, VEXSplineKnots& u, VEXSplineKnots& v)>& refine) {
  for (double part = tolerance / 2;; part /= 2) {
    const int before = u.CountPoles() + v.CountPoles();
    refine(part, u, v);
    const Handle(Geom_BSplineSurface) made = FitSurfaceOn(values, u, v);
    const double deviation = VEXFinite(MeasureSurface(values, made));
    if (deviation <= tolerance || (part < tolerance / 2 && u.CountPoles() + v.CountPoles() == before))
      return {made, deviation};
  }
}

VEXSplineKnots WholeOf(const VEXFitSource& source, int degree) {
  return VEXFitKnots(degree, {source.breaks.front(), source.breaks.back()});
}

} // namespace

VEXFittedSurface VEXFitSurface(const Handle(Adaptor3d_Surface) & surface, int degreeU, int degreeV, double tolerance,
                               int mostArcsU, int mostArcsV, const VEXSurfaceWeights& weights) {
  return VEXGuard([&] {
    const SurfaceValues values([&](double atU, double atV) { return surface->Value(atU, atV); }, weights);
    const VEXFitSource alongU = LinesAlong(surface, values, true, degreeV),
                       alongV = LinesAlong(surface, values, false, degreeU);
    return FitBothWays(values, tolerance, WholeOf(alongU, degreeU), WholeOf(alongV, degreeV),
                       [&](double part, VEXSplineKnots& u, VEXSplineKnots& v) {
                         u = VEXFitWithin(alongU, u, part, mostArcsU).knots;
                         v = VEXFitWithin(alongV, v, part, mostArcsV).knots;
                       });
  });
}

VEXFittedSurface VEXFitSurfaceSimply(const Handle(Adaptor3d_Surface) & surface, double tolerance, int mostDegreeU,
                                     int mostDegreeV, int mostArcsU, int mostArcsV) {
  return VEXGuard([&] {
    const SurfaceValues values([&](double atU, double atV) { return surface->Value(atU, atV); });
    const VEXFitSource alongU = LinesAlong(surface, values, true, std::min(mostDegreeV, usualDegree)),
                       alongV = LinesAlong(surface, values, false, std::min(mostDegreeU, usualDegree));
    return FitBothWays(values, tolerance, WholeOf(alongU, 1), WholeOf(alongV, 1),
                       [&](double part, VEXSplineKnots& u, VEXSplineKnots& v) {
                         u = VEXFitSimply(alongU, part, mostDegreeU, mostArcsU).knots;
                         v = VEXFitSimply(alongV, part, mostDegreeV, mostArcsV).knots;
                       });
  });
}

Handle(Geom_BSplineSurface) VEXFitSurfaceOn(const std::function<gp_Pnt(double u, double v)>& points,
                                            const VEXSplineKnots& u, const VEXSplineKnots& v) {
  return VEXGuard([&] { return FitSurfaceOn(SurfaceValues(points), u, v); });
}

VEXFittedSurface VEXFitPatch(const std::function<gp_Pnt(double u, double v)>& points, const double u[2],
                             const double v[2], double tolerance, int mostDegreeU, int mostDegreeV) {
  const auto oneArc = [](int degree, const double ends[2]) {
    return VEXSplineKnots{degree, {ends[0], ends[1]}, {degree + 1, degree + 1}};
  };
  return VEXGuard([&] {
    const SurfaceValues values(points);
    VEXFittedSurface best;
    for (int degree = 1; degree <= std::max(mostDegreeU, mostDegreeV); ++degree) {
      const Handle(Geom_BSplineSurface) made =
          FitSurfaceOn(values, oneArc(std::min(degree, mostDegreeU), u), oneArc(std::min(degree, mostDegreeV), v));
      const double deviation = VEXFinite(MeasureSurface(values, made));
      if (best.surface.IsNull() || deviation < best.deviation)
        best = {made, deviation};
      if (deviation <= tolerance)
        break;
    }
    return best;
  });
}
