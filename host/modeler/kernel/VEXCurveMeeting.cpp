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

/// Of neighbouring places between which the curves don't part the nearest, unless they are ends of a known stretch.
std::vector<VEXApproach> Merge(const std::vector<VEXApproach>& places, const VEXCurvePart& first,
                               const VEXCurvePart& second, const std::vector<VEXCommonStretch>& stretches,
                               double tolerance) {
  const auto runTogether = [&](const VEXApproach& one, const VEXApproach& next) {
    const double t = (one.t[0] + next.t[0]) / 2, s = (one.t[1] + next.t[1]) / 2;
    return std::none_of(stretches.begin(), stretches.end(),
                        [t](const auto& known) { return t > known.from[0] && t < known.to[0]; }) &&
           second.search.Find(VEXPointAt(first, t), &second.range).distance <= tolerance &&
           first.search.Find(VEXPointAt(second, s), &first.range).distance <= tolerance;
  };
  std::vector<VEXApproach> merged;
  for (std::size_t i = 0; i < places.size(); ++i)
    if (i == 0 || !runTogether(places[i - 1], places[i]))
      merged.push_back(places[i]);
    else if (places[i].distance < merged.back().distance)
      merged.back() = places[i];
  return merged;
}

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
    return Merge(Distinct(meetings.all, tolerance), first, second, stretches, tolerance);
  });
}
