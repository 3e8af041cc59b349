#include "VEXLongestStretch.h"

#include <algorithm>

#include "VEXKernelGuard.h"

namespace {

bool MeetSmoothly(const VEXCurvePart& part) { // a closed curve without a corner at its seam
  gp_Pnt start, end;
  gp_Vec out, in;
  part.search.GetCurve().D1(part.range.low, start, out);
  part.search.GetCurve().D1(part.range.high, end, in);
  const double size = start.Distance(VEXToKernel(VEXPointAt(part, (part.range.low + part.range.high) / 2)));
  return start.Distance(end) <= std::min(1e-4, 1e-3 * size) && out.Magnitude() > 0 && in.Magnitude() > 0 &&
         out.Angle(in) < 0.1;
}

double GetTurn(const VEXCurvePart& part) { return MeetSmoothly(part) ? part.range.high - part.range.low : 0; }

/// Beyond the end of a closed curve it begins anew.
VEXMathPoint PointOn(const VEXCurvePart& part, double t) {
  return VEXPointAt(part, t > part.range.high ? t - (part.range.high - part.range.low) : t);
}

/// A place of the first curve with its foot on the second.
struct Step {
  double t = 0;
  bool near = false;
  double foot = 0; // counted on over a seam
};

/// Walks along the first curve and watches the second.
class Watch {
public:
  Watch(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance)
      : _first(first), _second(second), _tolerance(tolerance), _turn(GetTurn(second)) {}

  /// The nearest foot.
  Step Look(double t) const {
    const VEXMathPoint point = PointOn(_first, t);
    const auto foot = _second.search.Find(point, &_second.range);
    return {t, IsFoot(point, foot), foot.parameter};
  }

  /// The foot beside an earlier one, also on the other side of the seam.
  Step Follow(double t, const Step& last) const {
    const VEXMathPoint point = PointOn(_first, t);
    const double turns = _turn > 0 ? _turn * std::floor((last.foot - _second.range.low) / _turn) : 0;
    const auto here = _second.search.FindFrom(point, last.foot - turns, &_second.range);
    if (IsFoot(point, here))
      return {t, true, here.parameter + turns};
    if (_turn > 0) {
      const bool isAtEnd = here.parameter > (_second.range.low + _second.range.high) / 2;
      const auto beyond =
          _second.search.FindFrom(point, isAtEnd ? _second.range.low : _second.range.high, &_second.range);
      if (IsFoot(point, beyond))
        return {t, true, beyond.parameter + turns + (isAtEnd ? _turn : -_turn)};
    }
    return {t, false, 0};
  }

  /// The last place near the second curve on the way from one that is to one that isn't.
  Step FindEdge(Step near, double far) const {
    for (int i = 0; i < 50 && near.t != far; ++i) {
      const double middle = (near.t + far) / 2;
      if (const Step next = Follow(middle, near); next.near)
        near = next;
      else
        far = middle;
    }
    return near;
  }

private:
  /// Whether an answer is opposite the point, and not just the end that is nearest.
  bool IsFoot(const VEXMathPoint& point, const VEXNearestOnCurve::Answer& answer) const {
    if (answer.distance > _tolerance)
      return false;
    const double near = 1e-9 * (_second.range.high - _second.range.low);
    if (answer.parameter > _second.range.low + near && answer.parameter < _second.range.high - near)
      return true;
    gp_Pnt end;
    gp_Vec along;
    _second.search.GetCurve().D1(answer.parameter, end, along);
    const double beyond = std::abs(VEXFromKernel(along) * (point - answer.point));
    return beyond <= (1e-9 + 1e-3 * answer.distance) * along.Magnitude();
  }

  const VEXCurvePart &_first, &_second;
  double _tolerance, _turn;
};

/// Where to look: evenly, and opposite some places of the second curve, which may be short.
std::vector<double> PlacesOf(const VEXCurvePart& first, const VEXCurvePart& second) {
  constexpr int steps = 200, others = 4;
  std::vector<double> places;
  for (int i = 0; i <= steps; ++i)
    places.push_back(i == steps ? first.range.high
                                : first.range.low + (first.range.high - first.range.low) * i / steps);
  for (int i = 0; i <= others; ++i) {
    const double t = second.range.low + (second.range.high - second.range.low) * i / others;
    places.push_back(first.search.Find(VEXPointAt(second, t), &first.range).parameter);
  }
  std::sort(places.begin(), places.end());
  places.erase(std::unique(places.begin(), places.end()), places.end());
  return places;
}

double LengthBetween(const VEXCurvePart& part, double from, double to) {
  constexpr int steps = 32;
  double length = 0;
  VEXMathPoint before = PointOn(part, from);
  for (int i = 1; i <= steps; ++i) {
    const VEXMathPoint here = PointOn(part, from + (to - from) * i / steps);
    length += before.DistanceTo(here);
    before = here;
  }
  return length;
}

/// The common stretch from one place to another; none when it is only the width of a crossing.
VEXCommonStretch Measure(const VEXCurvePart& first, const VEXCurvePart& second, const Step& start, const Step& end,
                         double tolerance) {
  const double turn = GetTurn(second);
  VEXCommonStretch stretch{{start.t, start.foot}, {end.t, end.foot}, LengthBetween(first, start.t, end.t)};
  double low = std::min(start.foot, end.foot), high = std::max(start.foot, end.foot);
  if (turn > 0 && high - low > turn) // once round is enough
    (start.foot < end.foot ? stretch.to : stretch.from)[1] = high = low + turn;
  if (turn > 0) {
    const double turns = turn * std::floor((low - second.range.low) / turn + 1e-9);
    stretch.from[1] -= turns, stretch.to[1] -= turns;
    low -= turns, high -= turns;
  }
  const auto covers = [&](const VEXCurvePart& part, double from, double to) { // but for what no one sees
    const double left = LengthBetween(part, part.range.low, std::max(from, part.range.low)) +
                        LengthBetween(part, std::min(to, part.range.high), part.range.high);
    return left <= std::min(1e-3, 0.01 * stretch.length);
  };
  const bool isWhole = covers(first, start.t, end.t) || covers(second, low, high);
  const VEXMathPoint comesFrom = PointOn(first, start.t), goesTo = PointOn(first, end.t);
  const VEXMathVector comes = comesFrom - PointOn(second, stretch.from[1]),
                      goes = goesTo - PointOn(second, stretch.to[1]);
  const bool changesSide = comes * goes < -0.5 * tolerance * tolerance;
  if (high <= low || (stretch.length <= (changesSide ? 8 : 2) * tolerance && !isWhole))
    return {};
  if (stretch.length <= 2 * tolerance) { // a short curve may still lie across the other
    if (PointOn(second, low).DistanceTo(PointOn(second, high)) < comesFrom.DistanceTo(goesTo) / 2)
      return {};
  }
  return stretch;
}

bool AreApart(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance) {
  const auto boxOf = [](const VEXCurvePart& part) {
    std::pair<VEXMathPoint, double> ball(VEXPointAt(part, (part.range.low + part.range.high) / 2), 0);
    ball.second = LengthBetween(part, part.range.low, part.range.high);
    return ball;
  };
  const auto a = boxOf(first), b = boxOf(second); // no place is farther from the middle than the length
  return a.first.DistanceTo(b.first) > 1.1 * (a.second + b.second) + tolerance;
}

} // namespace

VEXCommonStretch VEXFindLongestStretch(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance) {
  return VEXGuard([&] {
    VEXCommonStretch longest;
    if (AreApart(first, second, tolerance))
      return longest;
    const Watch watch(first, second, tolerance);
    const std::vector<double> places = PlacesOf(first, second);
    Step start, last;
    bool isRunning = false;
    const auto end = [&](const Step& at) {
      const VEXCommonStretch stretch = Measure(first, second, start, at, tolerance);
      if (stretch.length > longest.length)
        longest = stretch;
    };
    for (const double t : places) {
      if (isRunning) {
        const Step next = watch.Follow(t, last);
        if (next.near) {
          last = next;
          continue;
        }
        end(watch.FindEdge(last, t));
      }
      const double before = last.t;
      last = watch.Look(t); // perhaps beside another place
      isRunning = last.near;
      if (isRunning)
        start = t > places.front() ? watch.FindEdge(last, before) : last;
    }
    const double turn = isRunning ? GetTurn(first) : 0;
    for (std::size_t i = 1; turn > 0 && i < places.size() && places[i] < start.t; ++i) { // on over the seam
      const Step next = watch.Follow(places[i] + turn, last);
      last = next.near ? next : watch.FindEdge(last, places[i] + turn);
      if (!next.near)
        break;
    }
    if (isRunning)
      end(last);
    return longest;
  });
}
