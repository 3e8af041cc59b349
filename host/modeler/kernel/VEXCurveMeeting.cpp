#include "VEXCurveMeeting.h"

#include <algorithm>

#include "VEXCommonStretch.h"
#include "VEXKernelGuard.h"

namespace {

bool Holds(const VEXCommonStretch& stretch, const VEXCurvePiece& a, const VEXCurvePiece& b) {
  const auto [low, high] = std::minmax(stretch.from[1], stretch.to[1]);
  const double beyond = b.high - b.low;
  return a.low >= stretch.from[0] && a.high <= stretch.to[0] && b.low >= low - beyond && b.high <= high + beyond;
}

/// Whether the curves run along each other from end to end: then they meet nowhere else.
bool IsAllOf(const VEXCommonStretch& stretch, const VEXCurvePart& first, const VEXCurvePart& second) {
  const auto covers = [](double from, double to, const VEXNearestOnCurve::Range& range) {
    const double margin = 1e-9 * (range.high - range.low);
    return std::min(from, to) <= range.low + margin && std::max(from, to) >= range.high - margin;
  };
  return covers(stretch.from[0], stretch.to[0], first.range) && covers(stretch.from[1], stretch.to[1], second.range);
}

bool IsInside(const VEXCommonStretch& stretch, const VEXApproach& place) {
  const auto [low, high] = std::minmax(stretch.from[1], stretch.to[1]);
  return place.t[0] > stretch.from[0] && place.t[0] < stretch.to[0] && place.t[1] > low && place.t[1] < high;
}

/// Looks for the meetings of two pieces. Pieces that turn more than they differ in direction may meet twice: they are
/// halved, until they are as good as straight.
class Meetings {
public:
  Meetings(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance)
      : _first(first), _second(second), _tolerance(tolerance) {}

  void Search(const VEXPiecePair& pair) {
    const bool straight = std::max(pair.a.stray, pair.b.stray) <= _tolerance / 10;
    if (straight || MeetOnce(pair.a, pair.b)) {
      const VEXApproach here = VEXDescend(_first, _second, pair);
      const bool found = here.distance >= 0 && here.distance <= _tolerance;
      if (found)
        all.push_back(here);
      if (found || straight)
        return;
    }
    const bool halveFirst = pair.a.stray >= pair.b.stray;
    if (!VEXHasMiddle(halveFirst ? pair.a : pair.b))
      return;
    for (const VEXCurvePiece& half : halveFirst ? VEXHalve(_first, pair.a) : VEXHalve(_second, pair.b))
      if (const VEXPiecePair next = halveFirst ? VEXCompare(half, pair.b) : VEXCompare(pair.a, half);
          next.least <= _tolerance)
        Search(next);
  }

  std::vector<VEXApproach> all;

private:
  static bool MeetOnce(const VEXCurvePiece& a, const VEXCurvePiece& b) {
    const VEXMathVector alongA = a.end - a.start, alongB = b.end - b.start;
    return std::min(alongA.GetAngleTo(alongB), alongA.GetAngleTo(-alongB)) > a.turn + b.turn;
  }

  const VEXCurvePart &_first, &_second;
  double _tolerance;
};

/// Each place once: ends come first and stay, unless there is a nearer place beside them.
std::vector<VEXApproach> Distinct(const std::vector<VEXApproach>& all, double tolerance) {
  std::vector<VEXApproach> places;
  for (const VEXApproach& one : all) {
    const auto known = std::find_if(places.begin(), places.end(), [&](const VEXApproach& other) {
      return other.point[0].DistanceTo(one.point[0]) <= tolerance;
    });
    if (known == places.end())
      places.push_back(one);
    else if (one.distance < known->distance - 1e-3 * tolerance)
      *known = one;
  }
  std::sort(places.begin(), places.end(), [](const VEXApproach& a, const VEXApproach& b) { return a.t[0] < b.t[0]; });
  return places;
}

/// Neighbouring places between which the curves don't part are a row. Of a side in common both ends count, of a touch
/// the nearest place.
class Rows {
public:
  Rows(const VEXCurvePart& first, const VEXCurvePart& second, const std::vector<VEXCommonStretch>& stretches,
       double tolerance)
      : _first(first), _second(second), _stretches(stretches), _tolerance(tolerance) {}

  std::vector<VEXApproach> Merge(const std::vector<VEXApproach>& places) const {
    std::vector<VEXApproach> merged;
    VEXNearestOnCurve::Range reach = _first.range; // of a row: to where the curves are apart on either side
    for (auto begin = places.begin(), end = begin; begin != places.end(); begin = end, reach.low = reach.high) {
      do
        ++end;
      while (end != places.end() && RunTogether(end[-1], *end));
      reach.high = end == places.end() ? _first.range.high : (end[-1].t[0] + end->t[0]) / 2;
      const VEXApproach from = Follow(*begin, reach.low), to = Follow(end[-1], reach.high);
      if (PartBeyond(from, to, reach) && PartBeyond(to, from, reach))
        merged.insert(merged.end(), {from, to});
      else
        merged.push_back(
            *std::min_element(begin, end, [](const auto& a, const auto& b) { return a.distance < b.distance; }));
    }
    return Distinct(merged, _tolerance);
  }

private:
  bool AreNear(const VEXMathPoint& one, const VEXMathPoint& other) const {
    return one.DistanceTo(other) <= 10 * _tolerance;
  }

  /// A point of the first curve with the nearest one of the second. Mostly that lies near by, where it is found at
  /// once. Only right beside a place that is enough, unless the second curve may go on over its seam.
  VEXApproach Look(double t, const VEXApproach& from) const {
    const VEXMathPoint point = VEXPointAt(_first, t);
    const auto [low, high] = _second.range;
    auto foot = _second.search.FindFrom(point, from.t[1], &_second.range);
    const bool isAtEnd = std::min(foot.parameter - low, high - foot.parameter) <= 1e-9 * (high - low);
    if (foot.distance > _tolerance && (isAtEnd || !AreNear(point, from.point[0])))
      foot = _second.search.Find(point, &_second.range);
    return {{t, foot.parameter}, {point, foot.point}, foot.distance};
  }

  /// By more than a distance; or they run along a known stretch, whose ends are places of their own.
  bool AreApart(const VEXApproach& here, double distance) const {
    const auto holds = [&](const auto& known) { return here.t[0] > known.from[0] && here.t[0] < known.to[0]; };
    return here.distance > distance || std::any_of(_stretches.begin(), _stretches.end(), holds);
  }

  bool RunTogether(const VEXApproach& one, const VEXApproach& next) const {
    if (AreApart(Look((one.t[0] + next.t[0]) / 2, one), _tolerance))
      return false;
    if (!AreNear(one.point[0], next.point[0]))
      return true;
    const auto [low, high] = _second.range; // it may pass as a narrow strip, but not over its seam
    const bool overSeam = std::abs(one.t[1] - next.t[1]) > (high - low) / 2 &&
                          VEXPointAt(_second, low).DistanceTo(VEXPointAt(_second, high)) <= _tolerance;
    const VEXMathPoint middle = VEXPointAt(_second, (one.t[1] + next.t[1]) / 2);
    return overSeam || _first.search.Find(middle, &_first.range).distance <= _tolerance;
  }

  /// Where the curves part on the way from a place to a parameter. Near the place that is a corner: the place itself.
  VEXApproach Follow(const VEXApproach& place, double to) const {
    VEXApproach last = place;
    double step = (to - place.t[0]) / 4096, growth = 2;
    for (; last.t[0] != to && last.t[0] + step != last.t[0]; step *= growth) {
      const VEXApproach next = Look(std::abs(step) < std::abs(to - last.t[0]) ? last.t[0] + step : to, last);
      if (!AreApart(next, _tolerance))
        last = next;
      else if (AreNear(next.point[0], place.point[0]) || next.point[0].DistanceTo(last.point[0]) <= _tolerance / 10)
        break;
      else
        growth = 0.5;
    }
    return AreNear(last.point[0], place.point[0]) ? place : last;
  }

  /// Clearly, a tenth of the stretch beyond one end of it: curves that only touch are still near each other there.
  bool PartBeyond(const VEXApproach& end, const VEXApproach& other, const VEXNearestOnCurve::Range& reach) const {
    const double length = end.t[0] - other.t[0];
    const auto isAt = [&](double curveEnd) { return std::abs(end.t[0] - curveEnd) <= 1e-6 * std::abs(length); };
    return isAt(_first.range.low) || isAt(_first.range.high) ||
           AreApart(Look(std::clamp(end.t[0] + length / 10, reach.low, reach.high), end), 3 * _tolerance);
  }

  const VEXCurvePart &_first, &_second;
  const std::vector<VEXCommonStretch>& _stretches;
  const double _tolerance;
};

} // namespace

std::vector<VEXApproach> VEXFindMeetings(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance) {
  return VEXGuard([&] {
    const std::vector<VEXApproach> ends = VEXEndsOf(first, second);
    const std::vector<VEXCommonStretch> stretches = VEXStretchesOf(first, second, ends, tolerance);
    Meetings meetings(first, second, tolerance);
    for (const VEXApproach& end : ends)
      if (end.distance <= tolerance)
        meetings.all.push_back(end);
    if (std::any_of(stretches.begin(), stretches.end(), [&](const auto& one) { return IsAllOf(one, first, second); }))
      return Distinct(meetings.all, tolerance);
    for (const VEXPiecePair& pair : VEXPairsWithin(VEXPiecesOf(first), VEXPiecesOf(second), tolerance))
      if (std::none_of(stretches.begin(), stretches.end(), [&](const auto& one) { return Holds(one, pair.a, pair.b); }))
        meetings.Search(pair);
    std::erase_if(meetings.all, [&](const VEXApproach& one) { // of a stretch the ends
      return std::any_of(stretches.begin(), stretches.end(),
                         [&](const auto& stretch) { return IsInside(stretch, one); });
    });
    return Rows(first, second, stretches, tolerance).Merge(Distinct(meetings.all, tolerance));
  });
}
