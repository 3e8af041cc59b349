#include "VEXCurveMeeting.h"

#include <algorithm>

#include "VEXCommonStretch.h"
#include "VEXCurveMesh.h"
#include "VEXKernelGuard.h"
#include "VEXSmoothBounds.h"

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

using Pieces = std::vector<VEXCurvePiece>;

/// The nearest point of a curve within a distance; without a distance of its own when there is none. Only pieces that
/// may be as near are searched.
VEXNearestOnCurve::Answer FindWithin(double distance, const VEXMathPoint& to, const VEXCurvePart& part,
                                     const Pieces& pieces) {
  VEXNearestOnCurve::Answer nearest;
  for (const VEXCurvePiece& piece : pieces)
    if (VEXDistanceToChord(to, piece.start, piece.end) <= distance + piece.stray) {
      const VEXNearestOnCurve::Range within{piece.low, piece.high};
      const auto foot = part.search.Find(to, &within);
      if (foot.distance <= distance && (nearest.distance < 0 || foot.distance < nearest.distance))
        nearest = foot;
    }
  return nearest;
}

/// Looks for the meetings of two pieces. Pieces that turn more than they differ in direction may meet twice: they are
/// halved, until they are as good as straight.
class Meetings {
public:
  Meetings(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance)
      : _first(first), _second(second), _tolerance(tolerance) {}

  /// Corners that lie on the other curve: sides that run along each other may be nearest elsewhere.
  void AddCorners(const Pieces& ofFirst, const Pieces& ofSecond) {
    for (const double s : CornersOf(_first)) {
      const VEXMathPoint corner = VEXPointAt(_first, s);
      if (const auto foot = FindWithin(_tolerance, corner, _second, ofSecond); foot.distance >= 0)
        all.push_back({{s, foot.parameter}, {corner, foot.point}, foot.distance});
    }
    for (const double t : CornersOf(_second)) {
      const VEXMathPoint corner = VEXPointAt(_second, t);
      if (const auto foot = FindWithin(_tolerance, corner, _first, ofFirst); foot.distance >= 0)
        all.push_back({{foot.parameter, t}, {foot.point, corner}, foot.distance});
    }
  }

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
  static std::vector<double> CornersOf(const VEXCurvePart& part) {
    return VEXSmoothBounds(part.search.GetCurve(), part.range.low, part.range.high, GeomAbs_C1);
  }

  static bool MeetOnce(const VEXCurvePiece& a, const VEXCurvePiece& b) {
    const VEXMathVector alongA = a.end - a.start, alongB = b.end - b.start;
    return std::min(alongA.GetAngleTo(alongB), alongA.GetAngleTo(-alongB)) > a.turn + b.turn;
  }

  const VEXCurvePart &_first, &_second;
  double _tolerance;
};

bool IsBefore(const VEXApproach& a, const VEXApproach& b) {
  return std::pair(a.t[0], a.t[1]) < std::pair(b.t[0], b.t[1]);
}

/// Each place once: ends come first and stay, unless there is a nearer place beside them.
std::vector<VEXApproach> Distinct(const std::vector<VEXApproach>& all, double tolerance) {
  std::vector<VEXApproach> places;
  for (const VEXApproach& one : all) {
    const auto known = std::find_if(places.begin(), places.end(), [&](const VEXApproach& other) {
      return other.point[0].SquareDistanceTo(one.point[0]) <= tolerance * tolerance;
    });
    if (known == places.end())
      places.push_back(one);
    else if (one.distance < known->distance - 1e-3 * tolerance)
      *known = one;
  }
  std::sort(places.begin(), places.end(), IsBefore);
  return places;
}

/// Neighbouring places between which the curves don't part are a row. Of a side in common both ends count, of a touch
/// the nearest place. On a closed first curve parameters go on over the seam, and rows with them.
class Rows {
public:
  Rows(const VEXCurvePart& first, const VEXCurvePart& second, const Pieces& ofSecond,
       const std::vector<VEXCommonStretch>& stretches, double tolerance)
      : _first(first), _second(second), _ofSecond(ofSecond), _stretches(stretches), _tolerance(tolerance),
        _turn(IsClosed(first) ? first.range.high - first.range.low : 0) {}

  /// Of places in the order of the first curve.
  std::vector<VEXApproach> Merge(std::vector<VEXApproach> places) const {
    if (places.empty())
      return places;
    VEXNearestOnCurve::Range whole = _first.range;
    if (_turn > 0) {
      PutTogetherOverSeam(places);
      whole.low = (places.back().t[0] - _turn + places.front().t[0]) / 2;
      whole.high = whole.low + _turn;
    }
    std::vector<VEXApproach> merged;
    VEXNearestOnCurve::Range reach = whole; // of a row: half-way to those beside it
    for (auto begin = places.begin(), end = begin; begin != places.end(); begin = end, reach.low = reach.high) {
      double length = 0;
      while (++end != places.end() && RunTogether(end[-1], *end))
        length += end[-1].point[0].DistanceTo(end->point[0]);
      reach.high = end == places.end() ? whole.high : (end[-1].t[0] + end->t[0]) / 2;
      if (PartBeyond(*begin, reach.low, length) && PartBeyond(end[-1], reach.high, length))
        merged.insert(merged.end(), {*begin, end[-1]});
      else
        merged.push_back(
            *std::min_element(begin, end, [](const auto& a, const auto& b) { return a.distance < b.distance; }));
    }
    for (VEXApproach& one : merged)
      one.t[0] = InRange(one.t[0]);
    return Distinct(merged, _tolerance);
  }

private:
  bool IsClosed(const VEXCurvePart& part) const {
    return VEXPointAt(part, part.range.low).DistanceTo(VEXPointAt(part, part.range.high)) <= _tolerance;
  }

  double InRange(double t) const { return t < _first.range.low ? t + _turn : t > _first.range.high ? t - _turn : t; }

  /// Places at the start that belong to the last row come a turn later.
  void PutTogetherOverSeam(std::vector<VEXApproach>& places) const {
    VEXApproach last = places.back();
    auto next = places.begin();
    for (; next + 1 != places.end(); last = *next++) {
      VEXApproach later = *next;
      later.t[0] += _turn;
      if (!RunTogether(last, later))
        break;
      *next = later;
    }
    std::rotate(places.begin(), next, places.end());
  }

  /// By more than a distance; or they run along a known stretch, whose ends are places of their own.
  bool AreApart(double t, double distance) const {
    const auto holds = [at = InRange(t)](const auto& known) { return at > known.from[0] && at < known.to[0]; };
    return std::any_of(_stretches.begin(), _stretches.end(), holds) ||
           FindWithin(distance, VEXPointAt(_first, InRange(t)), _second, _ofSecond).distance < 0;
  }

  /// Half-way between them the curves are near each other, on a closed second one either way round. Otherwise a narrow
  /// strip may lie between them.
  bool RunTogether(const VEXApproach& one, const VEXApproach& next) const {
    if (AreApart((one.t[0] + next.t[0]) / 2, _tolerance))
      return false;
    const auto [low, high] = _second.range;
    const double middle = (one.t[1] + next.t[1]) / 2, half = (high - low) / 2;
    return LiesBetween(one, next, middle) ||
           (IsClosed(_second) && LiesBetween(one, next, middle < low + half ? middle + half : middle - half));
  }

  /// Whether the first curve passes a place of the second one on the way from one place to the next.
  bool LiesBetween(const VEXApproach& one, const VEXApproach& next, double t) const {
    const auto passes = [&, point = VEXPointAt(_second, t)](const VEXNearestOnCurve::Range& way) {
      return _first.search.Find(point, &way).distance <= _tolerance;
    };
    const double from = InRange(one.t[0]), to = InRange(next.t[0]);
    return from <= to ? passes({from, to}) : passes({from, _first.range.high}) || passes({_first.range.low, to});
  }

  /// Clearly, half the row's length beyond one end of it: curves that only touch are still near each other there. That
  /// is measured in space, as short arcs may follow long ones. Beyond its own ends the first curve is apart from all.
  bool PartBeyond(const VEXApproach& end, double reach, double length) const {
    const auto isAt = [&](double t) { return VEXPointAt(_first, t).DistanceTo(end.point[0]) <= _tolerance; };
    if (_turn == 0 && (isAt(_first.range.low) || isAt(_first.range.high)))
      return true;
    double near = end.t[0], far = reach;
    for (int i = 0; i < 50; ++i) {
      const double middle = (near + far) / 2;
      const double way = VEXPointAt(_first, InRange(middle)).DistanceTo(end.point[0]);
      (way > std::max(length, _tolerance) / 2 ? far : near) = middle;
    }
    return AreApart(far, 3 * _tolerance);
  }

  const VEXCurvePart &_first, &_second;
  const Pieces& _ofSecond;
  const std::vector<VEXCommonStretch>& _stretches;
  const double _tolerance, _turn; // no turn: the first curve is open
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
    const Pieces ofFirst = VEXPiecesOf(first), ofSecond = VEXPiecesOf(second);
    meetings.AddCorners(ofFirst, ofSecond);
    for (const VEXPiecePair& pair : VEXPairsWithin(ofFirst, ofSecond, tolerance))
      if (std::none_of(stretches.begin(), stretches.end(), [&](const auto& one) { return Holds(one, pair.a, pair.b); }))
        meetings.Search(pair);
    std::erase_if(meetings.all, [&](const VEXApproach& one) { // of a stretch the ends
      return std::any_of(stretches.begin(), stretches.end(),
                         [&](const auto& stretch) { return IsInside(stretch, one); });
    });
    return Rows(first, second, ofSecond, stretches, tolerance).Merge(Distinct(meetings.all, tolerance));
  });
}
