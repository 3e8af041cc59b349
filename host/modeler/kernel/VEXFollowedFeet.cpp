#include "VEXFollowedFeet.h"

#include <algorithm>
#include <map>

#include "VEXSplineApproximation.h"

namespace {

/// Where a run is given by its feet. Those that lie close to its ends only tell where it ends: knots as near as these
/// would let the curve bend there without any bound.
std::vector<double> PlacesAlong(const VEXFootTrace::Run& run, const std::vector<VEXFitBreak>& breaks,
                                const std::vector<double>& steps) {
  const double low = run.front().t, high = run.back().t;
  const auto after = std::clamp(std::upper_bound(steps.begin(), steps.end(), low), steps.begin() + 1, steps.end() - 1);
  const auto before =
      std::clamp(std::lower_bound(steps.begin(), steps.end(), high), steps.begin() + 1, steps.end() - 1);
  constexpr double part = 0.1;
  const double nearLow = low + part * (*after - after[-1]), nearHigh = high - part * (*before - before[-1]);
  const auto isCorner = [&breaks](double t) {
    return std::any_of(breaks.begin(), breaks.end(),
                       [t](const VEXFitBreak& one) { return one.at == t && one.continuity < 2; });
  };
  const double least = 1e-6 * (high - low); // knots that are nearer to each other can't be told apart
  std::vector<double> places = {low};
  for (const VEXFoot& foot : run) {
    if (foot.t <= low + least || foot.t >= high - least)
      continue;
    if (isCorner(foot.t) && foot.t - places.back() <= least)
      places.back() = foot.t;
    else if (foot.t - places.back() > least && (isCorner(foot.t) || (foot.t >= nearLow && foot.t <= nearHigh)))
      places.push_back(foot.t);
  }
  places.push_back(high);
  return places;
}

/// The feet of a run, and others between them as they are asked for.
class FeetBetween {
public:
  FeetBetween(const VEXFootTrace& trace, const VEXFootTrace::Run& run, const std::vector<bool>& folds)
      : _trace(trace), _low(run.front().t), _high(run.back().t),
        _foldsLow(std::find(folds.begin(), folds.end(), false) != folds.end()),
        _foldsHigh(std::find(folds.begin(), folds.end(), true) != folds.end()) {
    for (const VEXFoot& foot : run)
      _feet.emplace(foot.t, foot);
  }

  const VEXFoot& At(double t) { // searched from between its neighbours: near a pole the way turns fast
    const auto next = _feet.lower_bound(t);
    if (next->first == t)
      return next->second;
    const VEXFoot &after = next->second, &before = std::prev(next)->second;
    double part = (t - before.t) / (after.t - before.t);
    if (_foldsHigh && after.t == _high) // from there the way sets out as a root, and too near lies the other leaf
      part = 1 - std::sqrt(1 - part);
    else if (_foldsLow && before.t == _low)
      part = std::sqrt(part);
    return _feet.emplace_hint(next, t, _trace.FindBetween(before, after, t, part))->second;
  }

private:
  const VEXFootTrace& _trace;
  const double _low, _high;
  const bool _foldsLow, _foldsHigh;
  std::map<double, VEXFoot> _feet;
};

/// A run of feet as a curve in (u, v).
VEXProjectedCurve MakeCurve(FeetBetween feet, const std::vector<double>& at, const std::vector<VEXFitBreak>& breaks,
                            const VEXFootFinder& finder, double tolerance) {
  VEXFitSource source;
  source.dimension = 2;
  source.breaks = {{at.front(), 2}};
  for (const VEXFitBreak& one : breaks)
    if (std::binary_search(at.begin() + 1, at.end() - 1, one.at))
      source.breaks.push_back(one);
  source.breaks.push_back({at.back(), 2});
  source.eval = [&](double t, int) { return std::vector{feet.At(t).u, feet.At(t).v}; };
  source.distance = [&](double t, const std::vector<double>& fitted) {
    return finder.stray(feet.At(t), fitted[0], fitted[1]);
  };
  const VEXSpline exact = VEXPassThrough(source, at, tolerance);

  constexpr int few = 4; // arcs: a simple way gives a simple curve
  VEXSplineBasis basis(exact.knots);
  source.eval = [&](double t, int derivative) { return basis.Eval(exact.poles, 2, t, derivative); };
  source.distance = [&](double t, const std::vector<double>& fitted) {
    const std::vector<double> own = basis.Eval(exact.poles, 2, t);
    return finder.stray({t, own[0], own[1], 0}, fitted[0], fitted[1]);
  };
  const VEXFitted simple = VEXFitWithin(source, VEXFitKnots(3, source.breaks), tolerance, few);
  VEXSpline lightest = simple.deviation <= tolerance ? static_cast<const VEXSpline&>(simple) : exact;
  constexpr int light = 20; // control points
  if (lightest.knots.CountPoles() > light) {
    const VEXFitted higher = VEXFitWithin(source, VEXFitKnots(5, source.breaks), tolerance, few);
    if (higher.deviation <= tolerance && higher.knots.CountPoles() < lightest.knots.CountPoles())
      lightest = higher;
  }
  return {VEXMakeSpline2d(lightest), feet.At((at.front() + at.back()) / 2).distance};
}

/// Each smooth piece of the curve in as many steps as it may turn.
std::vector<double> StepsAlong(const std::vector<VEXFitBreak>& breaks) {
  constexpr int least = 32;
  const int pieces = static_cast<int>(breaks.size()) - 1, parts = std::max(4, (least + pieces - 1) / pieces);
  std::vector<double> at = {breaks.front().at};
  for (std::size_t i = 0; i + 1 < breaks.size(); ++i)
    for (int k = 1; k <= parts; ++k)
      at.push_back(k == parts ? breaks[i + 1].at : breaks[i].at + (breaks[i + 1].at - breaks[i].at) * k / parts);
  return at;
}

/// At either end. Knots that lie too close there could not be told apart. Answers the ends that are folds.
std::vector<bool> ReachFolds(VEXFootTrace::Run& run, const VEXFootFinder& finder, double low, double high) {
  const double near = 1e-8 * (high - low), within = 10 * near;
  std::vector<bool> ends;
  for (const bool atEnd : {false, true}) {
    const VEXFoot last = atEnd ? run.back() : run.front();
    std::optional<VEXFoot> fold =
        finder.findFold && last.t != (atEnd ? high : low) ? finder.findFold(last) : std::nullopt;
    if (!fold || std::abs(fold->t - last.t) > within)
      continue;
    fold->t = std::clamp(fold->t, low, high);
    std::erase_if(run, [&](const VEXFoot& foot) { return std::abs(foot.t - fold->t) <= near; });
    run.insert(atEnd ? run.end() : run.begin(), *fold);
    ends.push_back(atEnd);
  }
  return ends;
}

/// Next to a jump a foot sweeps aside ever faster: that is left out.
void LeaveOutSweeps(VEXFootTrace::Run& run, const VEXFootFinder& finder) {
  constexpr double sweeping = 1e3, steady = 20;
  for (int end = 0; end < 2; ++end) {
    if (run.size() > 2 && finder.speed(run[run.size() - 2], run.back()) > sweeping)
      while (run.size() > 1 && finder.speed(run[run.size() - 2], run.back()) > steady)
        run.pop_back();
    std::reverse(run.begin(), run.end());
  }
}

/// What counts of a curve, in its parameters: where all is equally near, feet wander about for less, and no edge could
/// stand on it.
double ShortestStretch(const Adaptor3d_Curve& curve) {
  constexpr double shortest = 1e-4; // millimetres
  constexpr int samples = 32;
  const double low = curve.FirstParameter(), step = (curve.LastParameter() - low) / samples;
  double length = 0;
  for (int i = 0; i < samples; ++i)
    length += curve.Value(low + i * step).Distance(curve.Value(low + (i + 1) * step));
  return length > shortest ? shortest / length * samples * step : 0;
}

} // namespace

std::vector<VEXProjectedCurve> VEXFollowFeet(const Handle(Adaptor3d_Curve) & curve, const VEXFootFinder& finder,
                                             const VEXNearestOnSurface::Limits& limits, double tolerance) {
  const std::vector<VEXFitBreak> breaks = VEXFitSourceOf(curve).breaks;
  const double low = breaks.front().at, high = breaks.back().at;
  const VEXFootTrace trace(finder, limits, low, high, ShortestStretch(*curve));
  std::vector<double> steps = StepsAlong(breaks);
  if (finder.findShort) {
    const std::vector<double> others = finder.findShort(steps);
    steps.insert(steps.end(), others.begin(), others.end());
    std::sort(steps.begin(), steps.end());
  }
  std::vector<VEXFootTrace::Run> runs = trace.FindRuns(steps);
  if (finder.speed)
    for (VEXFootTrace::Run& run : runs)
      LeaveOutSweeps(run, finder);
  std::vector<VEXProjectedCurve> curves;
  for (std::size_t i = 0; i < runs.size(); ++i) {
    if (trace.IsShort(runs[i]))
      continue;
    const std::vector<bool> folds = ReachFolds(runs[i], finder, low, high);
    for (const bool atEnd : folds)
      if (std::optional<VEXFootTrace::Run> back = trace.TurnBack(runs[i], atEnd, steps);
          back && std::none_of(runs.begin(), runs.end(), [&](const VEXFootTrace::Run& run) {
            return trace.IsOn(run, (*back)[back->size() / 2]);
          }))
        runs.push_back(std::move(*back));
    if (!trace.IsShort(runs[i]))
      curves.push_back(MakeCurve(FeetBetween(trace, runs[i], folds), PlacesAlong(runs[i], breaks, steps), breaks,
                                 finder, tolerance));
  }
  return curves;
}
