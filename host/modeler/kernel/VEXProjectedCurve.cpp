/*
 * Lays a curve onto a surface and gives the result as splines in (u, v), one for each unbroken
 * stretch. VEXProjectAcross goes to near feet, VEXProjectAlong looks in one direction; both fill a
 * Finder with functions and hand it to Follow. There the curve is cut into steps, Trace follows
 * the feet from step to step, sweeping ends are trimmed, folds are added, and MakeCurve fits what
 * is left. Folds must be known before the fit, as they change how it fills gaps. The Finder's
 * functions refer to local values, so it must not outlive the call that made it.
 */
#include "VEXProjectedCurve.h"

#include <GeomAdaptor_Surface.hxx>
#include <gp_Mat.hxx>

#include <algorithm>
#include <map>
#include <optional>

#include "VEXKernelGuard.h"
#include "VEXSplineApproximation.h"

namespace {

using Limits = VEXNearestOnSurface::Limits;

struct Foot {
  double t, u, v, distance;
};

/// Where points of a curve come to lie on a surface: anywhere, or next to a known place.
struct Finder {
  // These first three and looksAround have to be set; the others are tested before use and may
  // stay empty.
  std::function<std::vector<Foot>(double t)> find;
  std::function<std::optional<Foot>(double t, const Foot& next)> follow;
  std::function<gp_Pnt(double u, double v)> place;
  /// The fold of the surface next to a foot, where its way turns back: steps never get there.
  std::function<std::optional<Foot>(const Foot& last)> findFold;
  /// Whether to look for others at a step while these are followed.
  std::function<bool(std::size_t step, const std::vector<Foot>&)> looksAround;
  /// Where else to look for feet, apart from some steps.
  std::function<std::vector<double>(const std::vector<double>& steps)> findShort;
  /// How much faster than the curve a foot moves; where it is too fast, it jumps.
  std::function<double(const Foot& from, const Foot& to)> speed;
  double shortest = 0; // stretch of the curve that counts, in its parameters
};

/// Follows the feet of a curve, in steps so small that no jump is taken for a stretch.
class Trace {
public:
  using Run = std::vector<Foot>;
  Trace(const Finder& finder, const Limits& limits, double low, double high)
      : _finder(finder), _width(limits.uHigh - limits.uLow), _height(limits.vHigh - limits.vLow),
        _least(1e-10 * (high - low)) {}

  std::vector<Run> FindRuns(const std::vector<double>& at) const;
  /// Where a run ends at a fold, the way goes on beyond it, back along the curve.
  std::optional<Run> TurnBack(const Run&, bool atEnd, const std::vector<double>& at) const;
  bool IsOn(const Run&, const Foot&) const;

private:
  // In widths of the surface, so that u and v weigh the same whatever their units are.
  double Apart(double du, double dv) const { return std::hypot(du / _width, dv / _height); }
  bool IsStep(const Foot& from, const Foot& to) const;
  bool Reach(Run& run, double to) const; // false: the run ends before

  const Finder& _finder;
  double _width, _height, _least;
};

constexpr double fastest = 1e4;

/// Halfway the foot lies near the middle of both: closer, the shorter the step. Over a jump it lies at either side.
bool Trace::IsStep(const Foot& from, const Foot& to) const {
  const std::optional<Foot> middle = _finder.follow((from.t + to.t) / 2, from);
  if (!middle || (_finder.speed && _finder.speed(from, to) > fastest))
    return false;
  const double off = Apart(middle->u - (from.u + to.u) / 2, middle->v - (from.v + to.v) / 2);
  // A step from u = 0 to 0.1 of the width may have its middle foot from 0.03 to 0.07. Over a jump
  // from 0 to 0.5 the middle foot lies near one side, 0.25 off where 0.1 is allowed. The small
  // addend lets a foot pass that hardly moves.
  return off <= 0.2 * Apart(to.u - from.u, to.v - from.v) + 1e-9;
}

bool Trace::Reach(Run& run, double to) const {
  // Negative when a run is followed back. The whole stretch is tried first.
  double step = to - run.back().t;
  while (run.back().t != to) {
    const double left = to - run.back().t; // none is left that only rounding makes
    // Taking the end itself and not a sum lets the loop's comparison come out exactly.
    const double next = std::abs(left) <= 1.001 * std::abs(step) ? to : run.back().t + step;
    const std::optional<Foot> foot = _finder.follow(next, run.back());
    if (foot && IsStep(run.back(), *foot)) {
      run.push_back(*foot);
      step *= 2;
    } else if (std::abs(step /= 2) < _least) {
      // The feet found so far stay in the run, so it ends within about the least step of where the
      // foot was lost.
      return false;
    }
  }
  return true;
}

std::vector<Trace::Run> Trace::FindRuns(const std::vector<double>& at) const {
  std::vector<Run> runs, going;
  for (std::size_t i = 0; i < at.size(); ++i) {
    std::vector<Run> reached;
    for (Run& run : going)
      (Reach(run, at[i]) ? reached : runs).push_back(std::move(run));
    going = std::move(reached);
    std::vector<Foot> followed;
    for (const Run& run : going)
      followed.push_back(run.back());
    // With nothing left to follow the search can't be skipped; otherwise the finder decides.
    if (!going.empty() && !_finder.looksAround(i, followed))
      continue;
    for (const Foot& foot : _finder.find(at[i])) {
      // Runs begun in this same round are compared too, so a foot that is found twice starts one
      // run.
      const bool isKnown = std::any_of(going.begin(), going.end(), [&](const Run& run) {
        return Apart(run.back().u - foot.u, run.back().v - foot.v) < 1e-6;
      });
      if (isKnown)
        continue;
      Run back = {foot}; // it began before
      // Walks back over earlier steps until the foot is lost, so the run starts where it really
      // begins and not at the step that happened to find it.
      for (std::size_t k = i; k > 0 && Reach(back, at[k - 1]); --k)
        ;
      std::reverse(back.begin(), back.end());
      going.push_back(std::move(back));
    }
  }
  runs.insert(runs.end(), std::make_move_iterator(going.begin()), std::make_move_iterator(going.end()));
  // Scraps of no more than 1e-7 of the range, or of the finder's shortest stretch, are dropped.
  std::erase_if(runs, [this](const Run& run) {
    return run.back().t - run.front().t <= std::max(1e3 * _least, _finder.shortest);
  });
  return runs;
}

std::optional<Trace::Run> Trace::TurnBack(const Run& run, bool atEnd, const std::vector<double>& at) const {
  const Foot& fold = atEnd ? run.back() : run.front();
  std::optional<Foot> beyond;
  for (std::size_t i = 1; i < run.size() && !beyond; ++i) {
    const Foot& foot = atEnd ? run[run.size() - 1 - i] : run[i];
    // Near a fold the two leaves lie about mirrored, so the known foot is reflected in the fold to
    // start the search. With the fold at 0.5 and a foot at 0.4 it starts from 0.6.
    const Foot opposite{foot.t, 2 * fold.u - foot.u, 2 * fold.v - foot.v, foot.distance};
    beyond = _finder.follow(foot.t, opposite);
    // A result that is off by more than half the distance to the fold may be the known leaf again:
    // then a foot farther from the fold is tried. In the example 0.55 to 0.65 is accepted.
    if (beyond && Apart(beyond->u - opposite.u, beyond->v - opposite.v) > 0.5 * Apart(foot.u - fold.u, foot.v - fold.v))
      beyond.reset();
  }
  if (!beyond)
    return std::nullopt;
  Run back = {fold, *beyond};
  std::vector<double> left;
  // From a fold at the end the way leads towards smaller t, so the steps that are left are taken
  // in falling order and the run is turned round afterwards.
  std::copy_if(at.begin(), at.end(), std::back_inserter(left),
               [&](double t) { return atEnd ? t < beyond->t : t > beyond->t; });
  if (atEnd)
    std::reverse(left.begin(), left.end());
  for (const double t : left)
    if (!Reach(back, t))
      break;
  if (atEnd)
    std::reverse(back.begin(), back.end());
  return back;
}

bool Trace::IsOn(const Run& run, const Foot& foot) const {
  const auto next = std::lower_bound(run.begin(), run.end(), foot.t, [](const Foot& a, double t) { return a.t < t; });
  if (next == run.end() || (next == run.begin() && next->t != foot.t))
    return false;
  const Foot& before = next->t == foot.t ? *next : next[-1];
  const double part = next->t == foot.t ? 0 : (foot.t - before.t) / (next->t - before.t);
  const Foot between{foot.t, before.u + part * (next->u - before.u), before.v + part * (next->v - before.v), 0};
  // The straight line between two feet is only near the way; following from there gives the run's
  // own foot at t, so that 1e-6 can be asked for.
  const std::optional<Foot> own = _finder.follow(foot.t, between);
  return own && Apart(own->u - foot.u, own->v - foot.v) < 1e-6;
}

/// Where a run is given by its feet. Those that lie close to its ends only tell where it ends: knots as near as these
/// would let the curve bend there without any bound.
std::vector<double> PlacesAlong(const Trace::Run& run, const std::vector<VEXFitBreak>& breaks,
                                const std::vector<double>& steps) {
  const double low = run.front().t, high = run.back().t;
  // Kept off both borders so that after[-1] and *after exist even if the run starts at the first
  // or last step. This needs at least two steps.
  const auto after = std::clamp(std::upper_bound(steps.begin(), steps.end(), low), steps.begin() + 1, steps.end() - 1);
  const auto before =
      std::clamp(std::lower_bound(steps.begin(), steps.end(), high), steps.begin() + 1, steps.end() - 1);
  constexpr double part = 0.1;
  // With steps 1 apart and a run from 2.95, feet before 3.05 are left out, so the one at 3 makes
  // no knot.
  const double nearLow = low + part * (*after - after[-1]), nearHigh = high - part * (*before - before[-1]);
  std::vector<double> places = {low};
  for (const Foot& foot : run) {
    // Corners stay however close they lie: MakeCurve takes over a break only if it finds it among
    // these places.
    const bool isCorner = std::any_of(breaks.begin(), breaks.end(),
                                      [&](const VEXFitBreak& one) { return one.at == foot.t && one.continuity < 2; });
    if (foot.t > low && foot.t < high && (isCorner || (foot.t >= nearLow && foot.t <= nearHigh)))
      places.push_back(foot.t);
  }
  places.push_back(high);
  return places;
}

/// A run of feet as a curve in (u, v).
VEXProjectedCurve MakeCurve(const Trace::Run& run, const std::vector<VEXFitBreak>& breaks,
                            const std::vector<double>& steps, const Finder& finder, double tolerance,
                            const std::vector<bool>& folds) {
  // Also a store: feet worked out during the fit are added, so the same t gives the same foot and
  // later searches start from closer neighbours.
  std::map<double, Foot> feet;
  for (const Foot& foot : run)
    feet.emplace(foot.t, foot);
  const std::vector<double> at = PlacesAlong(run, breaks, steps);
  VEXFitSource source;
  source.dimension = 2;
  source.breaks = {{run.front().t, 2}};
  // Compared exactly, which works since StepsAlong puts the breaks themselves among the steps.
  for (const VEXFitBreak& one : breaks)
    if (std::binary_search(at.begin() + 1, at.end() - 1, one.at))
      source.breaks.push_back(one);
  source.breaks.push_back({run.back().t, 2});
  const auto footAt = [&](double t) { // searched from between its neighbours: near a pole the way turns fast
    const auto next = feet.lower_bound(t);
    if (next->first == t)
      return next->second;
    const Foot &after = next->second, &before = std::prev(next)->second;
    // Next to a fold at the start a quarter of the stretch in t is already half of the way: 0.25
    // becomes 0.5. At a fold at the end 0.75 becomes 0.5 in turn.
    double part = (t - before.t) / (after.t - before.t);
    for (const bool atEnd : folds) // from there the way sets out as a root, and too near lies the other leaf
      if (atEnd && after.t == run.back().t)
        part = 1 - std::sqrt(1 - part);
      else if (!atEnd && before.t == run.front().t)
        part = std::sqrt(part);
    const Foot between{t, before.u + part * (after.u - before.u), before.v + part * (after.v - before.v),
                       after.distance};
    return feet.emplace_hint(next, t, finder.follow(t, between).value_or(between))->second;
  };
  source.eval = [&](double t, int) {
    const Foot foot = footAt(t);
    return std::vector{foot.u, foot.v};
  };
  // Measured in space and not in (u, v), so the tolerance is a length however the surface
  // stretches its parameters.
  source.distance = [&](double t, const std::vector<double>& fitted) {
    const Foot foot = footAt(t);
    return finder.place(foot.u, foot.v).Distance(finder.place(fitted[0], fitted[1]));
  };
  const VEXSpline exact = VEXPassThrough(source, at, tolerance);
  // The foot halfway speaks for the whole curve; this is neither the least nor the greatest
  // distance.
  const double distance = footAt((run.front().t + run.back().t) / 2).distance;

  constexpr int few = 4; // arcs: a simple way gives a simple curve
  VEXSplineBasis basis(exact.knots);
  source.eval = [&](double t, int derivative) { return basis.Eval(exact.poles, 2, t, derivative); };
  source.distance = [&](double t, const std::vector<double>& fitted) {
    const std::vector<double> own = basis.Eval(exact.poles, 2, t);
    return finder.place(own[0], own[1]).Distance(finder.place(fitted[0], fitted[1]));
  };
  // The simple curve is measured against the exact one and not against the feet, so its deviation
  // comes on top of that one's own. If it misses the tolerance, the exact one is taken.
  const VEXFitted simple = VEXFitWithin(source, VEXFitKnots(3, source.breaks), tolerance, few);
  return {VEXMakeSpline2d(simple.deviation <= tolerance ? static_cast<const VEXSpline&>(simple) : exact), distance};
}

/// Each smooth piece of the curve in as many steps as it may turn.
std::vector<double> StepsAlong(const std::vector<VEXFitBreak>& breaks) {
  constexpr int least = 32;
  // One piece gets 32 steps, three get 11 each, ten get 4 each. The last step of a piece is the
  // break itself and not a sum, so later comparisons find it exactly.
  const int pieces = static_cast<int>(breaks.size()) - 1, parts = std::max(4, (least + pieces - 1) / pieces);
  std::vector<double> at = {breaks.front().at};
  for (std::size_t i = 0; i + 1 < breaks.size(); ++i)
    for (int k = 1; k <= parts; ++k)
      at.push_back(k == parts ? breaks[i + 1].at : breaks[i].at + (breaks[i + 1].at - breaks[i].at) * k / parts);
  return at;
}

/// At either end. Knots that lie too close there could not be told apart. Answers the ends that are folds.
std::vector<bool> ReachFolds(Trace::Run& run, const Finder& finder, double low, double high) {
  const double near = 1e-8 * (high - low), within = 10 * near;
  std::vector<bool> ends;
  for (const bool atEnd : {false, true}) {
    const Foot last = atEnd ? run.back() : run.front();
    // A run that reaches the curve's own end is simply finished; one that stops short may have met
    // a fold.
    std::optional<Foot> fold = finder.findFold && last.t != (atEnd ? high : low) ? finder.findFold(last) : std::nullopt;
    // Reach goes on until its steps are below 1e-10 of the range, so a fold more than 1e-7 away
    // isn't what ended this run.
    if (!fold || std::abs(fold->t - last.t) > within)
      continue;
    fold->t = std::clamp(fold->t, low, high);
    // Feet within 1e-8 of the range give way to the fold, which becomes the outermost foot on that
    // side; TurnBack counts on that.
    std::erase_if(run, [&](const Foot& foot) { return std::abs(foot.t - fold->t) <= near; });
    run.insert(atEnd ? run.end() : run.begin(), *fold);
    ends.push_back(atEnd);
  }
  return ends;
}

/// Next to a jump a foot sweeps aside ever faster: that is left out.
void LeaveOutSweeps(Trace::Run& run, const Finder& finder) {
  constexpr double sweeping = 1e3, steady = 20;
  // Trims the back of the run and turns it round; after two rounds the order is the old one.
  for (int end = 0; end < 2; ++end) {
    // Two bounds: an end that moves at 100 times the curve's speed is left alone, but once 1000 is
    // passed the run is cut back until its last step keeps to 20. A single foot may remain, and
    // Follow drops such a run.
    if (run.size() > 2 && finder.speed(run[run.size() - 2], run.back()) > sweeping)
      while (run.size() > 1 && finder.speed(run[run.size() - 2], run.back()) > steady)
        run.pop_back();
    std::reverse(run.begin(), run.end());
  }
}

/// The middles between the places where a curve, seen from above, crosses the sides of a surface: what it passes
/// between two of the usual steps would be missed.
std::vector<double> MiddlesBetweenSides(const std::function<gp_XY(double t)>& way, const std::vector<double>& steps,
                                        const std::function<gp_XY(double u, double v)>& surface, const Limits& limits) {
  constexpr int parts = 32, finer = 4;
  // Each side in 32 straight parts, walked round in order; the last point is the first corner
  // again, which closes the outline.
  std::vector<gp_XY> outline;
  const double width = (limits.uHigh - limits.uLow) / parts, height = (limits.vHigh - limits.vLow) / parts;
  for (int i = 0; i < parts; ++i)
    outline.push_back(surface(limits.uLow + i * width, limits.vLow));
  for (int i = 0; i < parts; ++i)
    outline.push_back(surface(limits.uHigh, limits.vLow + i * height));
  for (int i = 0; i < parts; ++i)
    outline.push_back(surface(limits.uHigh - i * width, limits.vHigh));
  for (int i = 0; i <= parts; ++i)
    outline.push_back(surface(limits.uLow, limits.vHigh - i * height));

  std::vector<double> crossings;
  double before = steps.front();
  gp_XY from = way(before);
  for (std::size_t i = 1; i < steps.size(); ++i)
    for (int k = 1; k <= finer; ++k) {
      const double next = steps[i - 1] + (steps[i] - steps[i - 1]) * k / finer;
      const gp_XY to = way(next), along = to - from;
      for (std::size_t side = 1; side < outline.size(); ++side) {
        // Solves from + ratio * along = outline[side - 1] + there * across by cross products; a
        // crossing has both factors from 0 to 1. For parallel lines the quotients are useless, and
        // the test of the area rejects them.
        const gp_XY across = outline[side] - outline[side - 1], apart = outline[side - 1] - from;
        const double area = along ^ across, ratio = (apart ^ across) / area, there = (apart ^ along) / area;
        if (area != 0 && ratio >= 0 && ratio <= 1 && there >= 0 && there <= 1)
          crossings.push_back(before + ratio * (next - before));
      }
      before = next, from = to;
    }
  std::sort(crossings.begin(), crossings.end());
  std::vector<double> middles;
  const double near = 1e-6 * (steps.back() - steps.front());
  // Crossings at 0.3 and 0.5 between the steps 0 and 1 give 0.4. If a step lies between two
  // crossings, that stretch is looked at already. Crossings closer than this bound count as one
  // place, such as a corner of the outline that two sides share.
  for (std::size_t i = 1; i < crossings.size(); ++i)
    if (crossings[i] - crossings[i - 1] > near && std::upper_bound(steps.begin(), steps.end(), crossings[i - 1]) ==
                                                      std::upper_bound(steps.begin(), steps.end(), crossings[i]))
      middles.push_back((crossings[i - 1] + crossings[i]) / 2);
  return middles;
}

std::vector<VEXProjectedCurve> Follow(const Handle(Adaptor3d_Curve) & curve, const Finder& finder, const Limits& limits,
                                      double tolerance) {
  const std::vector<VEXFitBreak> breaks = VEXFitSourceOf(curve).breaks;
  const Trace trace(finder, limits, breaks.front().at, breaks.back().at);
  std::vector<VEXProjectedCurve> curves;
  std::vector<double> steps = StepsAlong(breaks);
  if (finder.findShort) {
    const std::vector<double> others = finder.findShort(steps);
    steps.insert(steps.end(), others.begin(), others.end());
    std::sort(steps.begin(), steps.end());
  }
  std::vector<Trace::Run> runs = trace.FindRuns(steps);
  if (finder.speed)
    for (Trace::Run& run : runs)
      LeaveOutSweeps(run, finder);
  std::erase_if(runs, [](const Trace::Run& run) { return run.size() < 2; });
  // By index, since runs grows while it is walked: a part found behind a fold is appended and gets
  // its own turn, with folds of its own.
  for (std::size_t i = 0; i < runs.size(); ++i) {
    // Has to come before TurnBack, which takes the run's outermost foot for the fold.
    const std::vector<bool> folds = ReachFolds(runs[i], finder, breaks.front().at, breaks.back().at);
    // The search may have found the other leaf already. The middle foot of the new part tells
    // whether a run covers it; this also keeps a part from leading back to the run it came from
    // without end.
    for (const bool atEnd : folds)
      if (std::optional<Trace::Run> back = trace.TurnBack(runs[i], atEnd, steps);
          back && std::none_of(runs.begin(), runs.end(),
                               [&](const Trace::Run& run) { return trace.IsOn(run, (*back)[back->size() / 2]); }))
        runs.push_back(std::move(*back));
    curves.push_back(MakeCurve(runs[i], breaks, steps, finder, tolerance, folds));
  }
  return curves;
}

} // namespace

std::vector<VEXProjectedCurve> VEXProjectAcross(const Handle(Adaptor3d_Curve) & curve, const VEXNearestOnSurface& onto,
                                                const Limits& limits, double tolerance, bool wantsAll, double reach) {
  using Answer = VEXNearestOnSurface::Answer;
  const auto pointAt = [&](double t) { return VEXFromKernel(curve->Value(t)); };
  const auto toFoot = [](double t, const Answer& answer) { return Foot{t, answer.u, answer.v, answer.distance}; };
  reach = std::max(reach, tolerance);
  Finder finder;
  finder.find = [&](double t) {
    std::vector<Foot> feet;
    const VEXMathPoint point = pointAt(t);
    for (const Answer& answer : onto.FindFeet(point, reach, &limits))
      if ((wantsAll || feet.empty()) && !onto.IsFarthest(point, answer))
        feet.push_back(toFoot(t, answer));
    return feet;
  };
  finder.looksAround = [&](std::size_t step, const std::vector<Foot>& followed) {
    constexpr std::size_t often = 4; // a search costs as much as many steps
    // When one foot is enough there is no further search as long as it can be followed. Otherwise
    // each fourth step searches.
    if (!wantsAll || step % often == 0)
      return wantsAll;
    const Foot& nearest = *std::min_element(followed.begin(), followed.end(),
                                            [](const Foot& a, const Foot& b) { return a.distance < b.distance; });
    const VEXMathPoint on = VEXFromKernel(onto.GetSurface().Value(nearest.u, nearest.v));
    // At the steps between, a search is worth its cost if the nearest followed foot isn't the
    // nearest of the surface: then there is one that no run has.
    return !onto.IsNearest(pointAt(nearest.t), {nearest.u, nearest.v, on, nearest.distance});
  };
  // A place on a seam is taken on the side that the way comes from.
  const auto isClosed = [&](bool alongU) {
    const auto at = [&](bool high, double part) {
      const double u = high ? limits.uHigh : limits.uLow, v = high ? limits.vHigh : limits.vLow;
      return alongU ? onto.GetSurface().Value(u, limits.vLow + part * (limits.vHigh - limits.vLow))
                    : onto.GetSurface().Value(limits.uLow + part * (limits.uHigh - limits.uLow), v);
    };
    // Two places along the sides are compared, as a single one could meet by chance.
    return at(false, 0.3).Distance(at(true, 0.3)) < 1e-7 && at(false, 0.6).Distance(at(true, 0.6)) < 1e-7;
  };
  const bool closedU = isClosed(true), closedV = isClosed(false);
  const auto toSide = [](double& at, double from, double low, double high) {
    const double near = 1e-9 * (high - low);
    // In a range from 0 to 360, coming from 350, an answer of 0 becomes 360; else the foot would
    // seem to jump across the whole surface and IsStep would refuse it.
    if (std::abs(at - from) > (high - low) / 2 && (at <= low + near || at >= high - near))
      at = at <= low + near ? high : low;
  };
  finder.follow = [&](double t, const Foot& next) -> std::optional<Foot> {
    const VEXMathPoint point = pointAt(t);
    Answer answer = onto.FindFrom(point, next.u, next.v, &limits);
    if (closedU)
      toSide(answer.u, next.u, limits.uLow, limits.uHigh);
    if (closedV)
      toSide(answer.v, next.v, limits.vLow, limits.vHigh);
    // An answer out of reach, or one at a farthest place, counts as lost, and Reach then tries
    // shorter steps.
    return onto.IsFoot(point, answer, reach) && !onto.IsFarthest(point, answer) ? std::optional(toFoot(t, answer))
                                                                                : std::nullopt;
  };
  finder.place = [&](double u, double v) { return onto.GetSurface().Value(u, v); };
  finder.speed = [&](const Foot& from, const Foot& to) {
    constexpr double rounding = 1e-7;
    const double moved = finder.place(from.u, from.v).Distance(finder.place(to.u, to.v));
    // Distance on the surface over distance on the curve. The rounding is taken off first, so a
    // foot that stands still isn't called fast when the curve moves by next to nothing.
    return moved <= rounding ? 0 : (moved - rounding) / curve->Value(from.t).Distance(curve->Value(to.t));
  };
  return VEXGuard([&] {
    constexpr double shortest = 1e-4; // millimetres: where all is equally near, feet wander about for less
    constexpr int samples = 32;
    const double low = curve->FirstParameter(), step = (curve->LastParameter() - low) / samples;
    double length = 0;
    for (int i = 0; i < samples; ++i)
      length += curve->Value(low + i * step).Distance(curve->Value(low + (i + 1) * step));
    // Turns the length into the curve's parameters: a curve 100 long over a range of 1 gives 1e-6.
    // A curve that is no longer than the bound itself isn't held to it.
    finder.shortest = length > shortest ? shortest / length * samples * step : 0;
    return Follow(curve, finder, limits, tolerance);
  });
}

std::vector<VEXProjectedCurve> VEXProjectAlong(const Handle(Adaptor3d_Curve) & curve, const VEXMathDirection& direction,
                                               const Handle(Geom_Surface) & surface, const VEXPierce& pierce,
                                               const Limits& limits, double tolerance) {
  return VEXGuard([&] {
    // Seen along the direction a point has the coordinates x and y; points on one line of sight
    // agree in both.
    const gp_Ax2 across(gp::Origin(), VEXToKernel(direction));
    const gp_Vec x(across.XDirection()), y(across.YDirection()), along(across.Direction());
    const Handle(GeomAdaptor_Surface) onto = new GeomAdaptor_Surface(surface); // it keeps the patch that it met last
    const double roundU = surface->IsUPeriodic() ? surface->UPeriod() : 0,
                 roundV = surface->IsVPeriodic() ? surface->VPeriod() : 0;
    // Brings a periodic parameter into the period that starts at low: -1 with low 0 and period 6
    // gives 5.
    const auto turn = [](double t, double low, double period) {
      return period > 0 ? t - period * std::floor((t - low) / period) : t;
    };
    const auto isInside = [&](double u, double v) { // borders too, for a rounding error beyond them
      const double nearU = 1e-9 * (limits.uHigh - limits.uLow), nearV = 1e-9 * (limits.vHigh - limits.vLow);
      return u >= limits.uLow - nearU && u <= limits.uHigh + nearU && v >= limits.vLow - nearV &&
             v <= limits.vHigh + nearV;
    };
    Finder finder;
    finder.looksAround = [](std::size_t, const std::vector<Foot>&) { return true; };
    finder.find = [&](double t) {
      std::vector<Foot> feet;
      constexpr double far = 1e7;
      // Looks both ways along the line, so the surface may lie before or behind the curve. Hits
      // that only touch are left out, as follow has no answer where the surface is seen from its
      // side.
      for (const VEXPiercing& hit : pierce.Find({VEXFromKernel(curve->Value(t)), direction}, -far, far))
        if (const double u = turn(hit.u, limits.uLow, roundU), v = turn(hit.v, limits.vLow, roundV);
            !hit.touches && isInside(u, v))
          feet.push_back({t, u, v, std::abs(hit.t)});
      return feet;
    };
    finder.follow = [&](double t, const Foot& next) -> std::optional<Foot> {
      const gp_Pnt point = curve->Value(t);
      double u = next.u, v = next.v;
      gp_Pnt on;
      gp_Vec su, sv;
      // Newton's method in the plane of view: du and dv are to bring the surface point onto the
      // line of sight through the curve's point, whatever the distance along it.
      for (int step = 0; step < 20; ++step) {
        onto->D1(u, v, on, su, sv);
        const gp_Vec left(on, point);
        const double a = su * x, b = sv * x, c = su * y, d = sv * y, determinant = a * d - b * c;
        if (std::abs(determinant) < 1e-9 * su.Magnitude() * sv.Magnitude())
          return std::nullopt; // the surface is seen from its side
        const double du = (left * x * d - left * y * b) / determinant, dv = (left * y * a - left * x * c) / determinant;
        u += du, v += dv;
        if (std::abs(du) * su.Magnitude() + std::abs(dv) * sv.Magnitude() < 1e-9)
          return isInside(u, v) ? std::optional(Foot{t, u, v, std::abs(left * along)}) : std::nullopt;
        if (!isInside(u, v)) { // once more from the border, in case the step was too long
          // At steps 0 to 3 the place is moved back to the border; if it leaves again after that,
          // the foot counts as outside.
          if (step > 3)
            return std::nullopt;
          u = std::clamp(u, limits.uLow, limits.uHigh), v = std::clamp(v, limits.vLow, limits.vHigh);
        }
      }
      return std::nullopt;
    };
    finder.findFold = [&](const Foot& last) -> std::optional<Foot> {
      double t = last.t, u = last.u, v = last.v;
      // Three unknowns, u, v and t, meet three conditions: surface and curve agree in x and y, and
      // the normal has no part along the direction.
      for (int step = 0; step < 10; ++step) { // where the normal lies across the direction
        gp_Pnt on, point;
        gp_Vec su, sv, suu, svv, suv, way;
        onto->D2(u, v, on, su, sv, suu, svv, suv);
        curve->D1(t, point, way);
        const gp_Vec left(on, point);
        // The rows are the conditions, the columns u, v and t. The normal doesn't change with t,
        // hence the 0.
        const gp_Mat slopes(su * x, sv * x, -(way * x), su * y, sv * y, -(way * y),
                            (suu.Crossed(sv) + su.Crossed(suv)) * along, (suv.Crossed(sv) + su.Crossed(svv)) * along,
                            0);
        const double size = su.Magnitude() * sv.Magnitude(), off = su.Crossed(sv) * along;
        // On a plane the third row is zero, so no fold is found there.
        if (std::abs(slopes.Determinant()) < 1e-12 * size * size * way.Magnitude())
          return std::nullopt;
        const gp_XYZ change = slopes.Inverted() * gp_XYZ(left * x, left * y, -off);
        u += change.X(), v += change.Y(), t += change.Z();
        // The change of t isn't tested here; ReachFolds checks that the fold lies near the run's
        // end.
        if (std::abs(change.X()) * su.Magnitude() + std::abs(change.Y()) * sv.Magnitude() < 1e-9)
          return isInside(u, v) ? std::optional(Foot{t, u, v, std::abs(left * along)}) : std::nullopt;
      }
      return std::nullopt;
    };
    finder.place = [&](double u, double v) { return onto->Value(u, v); };
    finder.findShort = [&](const std::vector<double>& steps) {
      // Drops the part along the direction, so that curve and outline cross in the plane of view
      // even if they pass each other at different depths.
      const auto see = [&](const gp_Pnt& point) { return gp_XY(gp_Vec(point.XYZ()) * x, gp_Vec(point.XYZ()) * y); };
      return MiddlesBetweenSides([&](double t) { return see(curve->Value(t)); }, steps,
                                 [&](double u, double v) { return see(onto->Value(u, v)); }, limits);
    };
    return Follow(curve, finder, limits, tolerance);
  });
}
