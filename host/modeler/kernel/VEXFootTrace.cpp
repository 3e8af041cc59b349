/*
 * Traces how the feet of a curve's points move over a surface and cuts them into runs without
 * jumps. FindRuns goes through the given parameters, which must rise, stretches its runs with
 * Reach and starts others from feet that the finder reports; Reach accepts only what IsStep lets
 * pass. TurnBack carries a run on across a fold, while IsOn and FindBetween ask for feet between
 * the stored ones. Distances in u and v count as parts of the surface's limits. The finder is held
 * by reference and must outlive the trace.
 */
#include "VEXFootTrace.h"

#include <algorithm>
#include <limits>

namespace {

/// No step is shorter: on a short piece of a long curve a parameter would stay what it is.
double LeastStep(double low, double high) {
  // From 1e6 to 1e6 + 0.001 the share of the length is 1e-13, less than neighbouring numbers
  // differ there; four roundings, about 9e-10, win.
  const double rounding = std::numeric_limits<double>::epsilon() * std::max(std::abs(low), std::abs(high));
  return std::max(1e-10 * (high - low), 4 * rounding);
}

} // namespace

VEXFootTrace::VEXFootTrace(const VEXFootFinder& finder, const VEXNearestOnSurface::Limits& limits, double low,
                           double high, double shortest)
    : _finder(finder), _width(limits.uHigh - limits.uLow), _height(limits.vHigh - limits.vLow),
      _least(LeastStep(low, high)), _shortest(std::max(1e3 * _least, shortest)) {}

bool VEXFootTrace::IsOne(const VEXFoot& a, const VEXFoot& b) const {
  return Apart(a.u - b.u, a.v - b.v) < 1e-6 || _finder.place(a.u, a.v).Distance(_finder.place(b.u, b.v)) < 1e-5;
}

// The foot found is kept only while it strays from the straight way by no more than the two feet
// lie apart. Otherwise the place on the straight way serves, with the distance of the later foot.
VEXFoot VEXFootTrace::FindBetween(const VEXFoot& before, const VEXFoot& after, double t, double part) const {
  const double du = after.u - before.u, dv = after.v - before.v;
  const VEXFoot between{t, before.u + part * du, before.v + part * dv, after.distance};
  const std::optional<VEXFoot> own = _finder.follow(t, between);
  return own && Apart(own->u - between.u, own->v - between.v) <= Apart(du, dv) + 1e-6 ? *own : between;
}

/// Halfway the foot lies near the middle of both: closer, the shorter the step. Over a jump it lies at either side.
bool VEXFootTrace::IsStep(const VEXFoot& from, const VEXFoot& to) const {
  constexpr double fastest = 1e4;
  const std::optional<VEXFoot> middle = _finder.follow((from.t + to.t) / 2, from);
  if (!middle || (_finder.speed && _finder.speed(from, to) > fastest))
    return false;
  // Over a jump from 0 to 1 the middle foot is 0.5 off, more than the 0.2 allowed. The tiny addend
  // lets a foot pass that stands still.
  const double off = Apart(middle->u - (from.u + to.u) / 2, middle->v - (from.v + to.v) / 2);
  return off <= 0.2 * Apart(to.u - from.u, to.v - from.v) + 1e-9;
}

// Works in both directions, as the step takes its sign from the way to go. It doubles after a foot
// that passes and halves after one that fails: from 0 to 8, when 8 is refused, 4 is tried and then
// 8 again. On failure the run keeps the feet it got.
bool VEXFootTrace::Reach(Run& run, double to) const {
  double step = to - run.back().t;
  while (run.back().t != to) {
    const double left = to - run.back().t; // none is left that only rounding makes
    // Lands on the target itself, since the loop ends only when both numbers are equal.
    const double next = std::abs(left) <= 1.001 * std::abs(step) ? to : run.back().t + step;
    const std::optional<VEXFoot> foot = _finder.follow(next, run.back());
    if (foot && IsStep(run.back(), *foot)) {
      run.push_back(*foot);
      step *= 2;
    } else if (std::abs(step /= 2) < _least) {
      return false;
    }
  }
  return true;
}

std::vector<VEXFootTrace::Run> VEXFootTrace::FindRuns(const std::vector<double>& at) const {
  std::vector<Run> runs, going;
  for (std::size_t i = 0; i < at.size(); ++i) {
    std::vector<Run> reached;
    for (Run& run : going)
      (Reach(run, at[i]) ? reached : runs).push_back(std::move(run));
    going = std::move(reached);
    std::vector<VEXFoot> followed;
    for (const Run& run : going)
      followed.push_back(run.back());
    if (!going.empty() && !_finder.looksAround(i, followed))
      continue;
    for (const VEXFoot& foot : _finder.find(at[i])) {
      // New runs are in this list too, so a foot reported twice starts only one.
      if (std::any_of(going.begin(), going.end(), [&](const Run& run) { return IsOne(run.back(), foot); }))
        continue;
      Run back = {foot}; // it began before
      for (std::size_t k = i; k > 0 && Reach(back, at[k - 1]); --k)
        ;
      // Followed back, the parameters fall; IsShort and IsOn count on rising ones.
      std::reverse(back.begin(), back.end());
      going.push_back(std::move(back));
    }
  }
  runs.insert(runs.end(), std::make_move_iterator(going.begin()), std::make_move_iterator(going.end()));
  std::erase_if(runs, [this](const Run& run) { return IsShort(run); });
  return runs;
}

std::optional<VEXFootTrace::Run> VEXFootTrace::TurnBack(const Run& run, bool atEnd,
                                                        const std::vector<double>& at) const {
  const VEXFoot& fold = atEnd ? run.back() : run.front();
  std::optional<VEXFoot> beyond;
  for (std::size_t i = 1; i < run.size() && !beyond; ++i) {
    const VEXFoot& foot = atEnd ? run[run.size() - 1 - i] : run[i];
    const VEXFoot opposite{foot.t, 2 * fold.u - foot.u, 2 * fold.v - foot.v, foot.distance};
    beyond = _finder.follow(foot.t, opposite);
    // With the fold at u = 5 and a foot at 4.8, the mirrored place is 5.2. An answer from 5.1 to
    // 5.3 is taken for the other side; 4.8 itself is 0.4 off and refused, and a foot farther from
    // the fold is tried next.
    if (beyond && Apart(beyond->u - opposite.u, beyond->v - opposite.v) > 0.5 * Apart(foot.u - fold.u, foot.v - fold.v))
      beyond.reset();
  }
  if (!beyond)
    return std::nullopt;
  Run back = {fold, *beyond};
  std::vector<double> left;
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

bool VEXFootTrace::IsOn(const Run& run, const VEXFoot& foot) const {
  const auto next =
      std::lower_bound(run.begin(), run.end(), foot.t, [](const VEXFoot& a, double t) { return a.t < t; });
  // Past this check next[-1] exists whenever it is read.
  if (next == run.end() || (next == run.begin() && next->t != foot.t))
    return false;
  const VEXFoot& before = next->t == foot.t ? *next : next[-1];
  const double part = next->t == foot.t ? 0 : (foot.t - before.t) / (next->t - before.t);
  const VEXFoot between{foot.t, before.u + part * (next->u - before.u), before.v + part * (next->v - before.v), 0};
  const std::optional<VEXFoot> own = _finder.follow(foot.t, between);
  return own && Apart(own->u - foot.u, own->v - foot.v) < 1e-6;
}
