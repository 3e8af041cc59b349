#include "VEXCurveMeeting.h"

#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <array>
#include <limits>

#include "VEXKernelGuard.h"

namespace {

/// A short piece of a curve: a chord, and how far the curve may stray from it and turn.
struct Piece {
  double low, high;
  VEXMathPoint start, end;
  double stray, turn;
};

VEXMathPoint PointAt(const VEXCurvePart& part, double t) { return VEXFromKernel(part.search.GetCurve().Value(t)); }

double Share(double along, double square) { return square > 0 ? std::clamp(along / square, 0.0, 1.0) : 0; }

double DistanceToChord(const VEXMathPoint& p, const VEXMathPoint& start, const VEXMathPoint& end) {
  const VEXMathVector along = end - start;
  return p.DistanceTo(start + along * Share((p - start) * along, along * along));
}

Piece PieceBetween(const VEXCurvePart& part, double low, double high, const VEXMathPoint& start,
                   const VEXMathPoint& end) {
  double most = 0, turn = 0;
  gp_Vec before;
  for (const double ratio : {0.0, 0.25, 0.5, 0.75, 1.0}) {
    gp_Pnt point;
    gp_Vec along;
    part.search.GetCurve().D1(low + (high - low) * ratio, point, along);
    most = std::max(most, DistanceToChord(VEXFromKernel(point), start, end));
    if (ratio > 0)
      turn += VEXFromKernel(before).GetAngleTo(VEXFromKernel(along));
    before = along;
  }
  return {low, high, start, end, 2 * most, turn};
}

std::array<Piece, 2> Halve(const VEXCurvePart& part, const Piece& piece) {
  const double middle = (piece.low + piece.high) / 2;
  const VEXMathPoint between = PointAt(part, middle);
  return {PieceBetween(part, piece.low, middle, piece.start, between),
          PieceBetween(part, middle, piece.high, between, piece.end)};
}

/// Halves a piece until it is nearly straight.
void Dissolve(const VEXCurvePart& part, const Piece& piece, int depth, std::vector<Piece>& pieces) {
  if (depth > 0 && piece.stray > 0.1 * piece.start.DistanceTo(piece.end))
    for (const Piece& half : Halve(part, piece))
      Dissolve(part, half, depth - 1, pieces);
  else
    pieces.push_back(piece);
}

std::vector<Piece> PiecesOf(const VEXCurvePart& part) {
  const Adaptor3d_Curve& curve = part.search.GetCurve();
  const auto [first, last] = part.range;
  if (curve.GetType() == GeomAbs_Line)
    return {{first, last, PointAt(part, first), PointAt(part, last), 0, 0}};
  TColStd_Array1OfReal smooth(1, curve.NbIntervals(GeomAbs_CN) + 1);
  curve.Intervals(smooth, GeomAbs_CN);
  std::vector<double> bounds = {first};
  for (const double t : smooth)
    if (t > first && t < last)
      bounds.push_back(t);
  bounds.push_back(last);
  const bool isSpline = curve.GetType() == GeomAbs_BSplineCurve || curve.GetType() == GeomAbs_BezierCurve;
  const int steps = isSpline ? curve.Degree() : 8; // no piece turns back
  std::vector<Piece> pieces;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    const double step = (bounds[i + 1] - bounds[i]) / steps;
    for (int k = 0; k < steps; ++k) {
      const double low = bounds[i] + step * k, high = k + 1 == steps ? bounds[i + 1] : low + step;
      Dissolve(part, PieceBetween(part, low, high, PointAt(part, low), PointAt(part, high)), 12, pieces);
    }
  }
  return pieces;
}

/// Two pieces that may come near each other, and where their chords are nearest.
struct Pair {
  Piece a, b;
  double least; // they are no nearer than this
  double s, t;
};

Pair Compare(const Piece& a, const Piece& b) {
  const VEXMathVector da = a.end - a.start, db = b.end - b.start, between = a.start - b.start;
  const double aa = da * da, ab = da * db, bb = db * db, area = aa * bb - ab * ab;
  Pair pair{a, b, std::numeric_limits<double>::max(), 0, 0};
  const auto take = [&](double atA, double atB) {
    const double distance = (a.start + da * atA).DistanceTo(b.start + db * atB);
    if (distance < pair.least)
      pair.least = distance, pair.s = atA, pair.t = atB;
  };
  if (area > 1e-12 * aa * bb) {
    const double atA = (ab * (db * between) - bb * (da * between)) / area;
    const double atB = (aa * (db * between) - ab * (da * between)) / area;
    if (atA >= 0 && atA <= 1 && atB >= 0 && atB <= 1)
      take(atA, atB);
  }
  for (const double end : {0.0, 1.0}) {
    take(end, Share(db * (between + da * end), bb));
    take(Share(da * (db * end - between), aa), end);
  }
  pair.least -= a.stray + b.stray;
  pair.s = a.low + (a.high - a.low) * pair.s;
  pair.t = b.low + (b.high - b.low) * pair.t;
  return pair;
}

/// The pairs of pieces that may come within a distance.
std::vector<Pair> PairsWithin(const std::vector<Piece>& as, const std::vector<Piece>& bs, double distance) {
  const auto areApart = [](double a0, double a1, double b0, double b1, double by) {
    return std::min(a0, a1) > std::max(b0, b1) + by || std::min(b0, b1) > std::max(a0, a1) + by;
  };
  std::vector<Pair> pairs;
  for (const Piece& a : as)
    for (const Piece& b : bs) {
      const double by = distance + a.stray + b.stray;
      if (areApart(a.start.x, a.end.x, b.start.x, b.end.x, by) ||
          areApart(a.start.y, a.end.y, b.start.y, b.end.y, by) || areApart(a.start.z, a.end.z, b.start.z, b.end.z, by))
        continue;
      if (const Pair pair = Compare(a, b); pair.least <= distance)
        pairs.push_back(pair);
    }
  return pairs;
}

/// Newton's way from a pair to the place near it where the curves are nearest. Without distance when the way leads
/// farther than to the pieces beside them.
VEXApproach Descend(const VEXCurvePart& first, const VEXCurvePart& second, const Pair& from) {
  const auto around = [](const VEXCurvePart& part, const Piece& piece) { // the piece and as much on either side
    const double beyond = piece.high - piece.low;
    return VEXNearestOnCurve::Range{std::max(part.range.low, piece.low - beyond),
                                    std::min(part.range.high, piece.high + beyond)};
  };
  const VEXNearestOnCurve::Range within[] = {around(first, from.a), around(second, from.b)};
  const Adaptor3d_Curve &a = first.search.GetCurve(), &b = second.search.GetCurve();
  double s = from.s, t = from.t, value = a.Value(s).SquareDistance(b.Value(t));
  for (int step = 0; step < 60; ++step) {
    gp_Pnt p, q;
    gp_Vec p1, p2, q1, q2;
    a.D2(s, p, p1, p2);
    b.D2(t, q, q1, q2);
    const gp_Vec apart(q, p);
    const double gs = apart * p1, gt = -(apart * q1);
    const bool heldS = (s <= within[0].low && gs >= 0) || (s >= within[0].high && gs <= 0);
    const bool heldT = (t <= within[1].low && gt >= 0) || (t >= within[1].high && gt <= 0);
    if ((heldS && s != first.range.low && s != first.range.high) ||
        (heldT && t != second.range.low && t != second.range.high))
      return {};
    if (heldS && heldT)
      break;
    const double ss = p1.SquareMagnitude(), tt = q1.SquareMagnitude(), st = -(p1 * q1);
    double e = ss + apart * p2, g = tt - apart * q2;
    if (e <= 1e-3 * ss || g <= 1e-3 * tt || e * g - st * st <= 1e-6 * ss * tt) // not convex here: the safe step
      e = ss * (1 + 1e-9), g = tt * (1 + 1e-9);
    const double determinant = e * g - st * st;
    double ds = heldT && e > 0 ? -gs / e : 0, dt = heldS && g > 0 ? -gt / g : 0;
    if (!heldS && !heldT && determinant > 0) {
      ds = (st * gt - g * gs) / determinant;
      dt = (st * gs - e * gt) / determinant;
    }
    double nextS = s, nextT = t, reached = value;
    for (int half = 0; half < 30; ++half, ds /= 2, dt /= 2) {
      nextS = std::clamp(s + ds, within[0].low, within[0].high);
      nextT = std::clamp(t + dt, within[1].low, within[1].high);
      reached = a.Value(nextS).SquareDistance(b.Value(nextT));
      if (reached <= value)
        break;
    }
    if (reached > value)
      break;
    const bool still = std::abs(nextS - s) <= 1e-14 * (std::abs(s) + within[0].high - within[0].low) &&
                       std::abs(nextT - t) <= 1e-14 * (std::abs(t) + within[1].high - within[1].low);
    s = nextS, t = nextT, value = reached;
    if (still)
      break;
  }
  return {{s, t}, {PointAt(first, s), PointAt(second, t)}, std::sqrt(value)};
}

/// The four ends with the nearest points of the other curve.
std::vector<VEXApproach> EndsOf(const VEXCurvePart& first, const VEXCurvePart& second) {
  std::vector<VEXApproach> ends;
  for (const double s : {first.range.low, first.range.high}) {
    const VEXMathPoint end = PointAt(first, s);
    const auto foot = second.search.Find(end, &second.range);
    ends.push_back({{s, foot.parameter}, {end, foot.point}, foot.distance});
  }
  for (const double t : {second.range.low, second.range.high}) {
    const VEXMathPoint end = PointAt(second, t);
    const auto foot = first.search.Find(end, &first.range);
    ends.push_back({{foot.parameter, t}, {foot.point, end}, foot.distance});
  }
  return ends;
}

} // namespace

VEXApproach VEXFindClosest(const VEXCurvePart& first, const VEXCurvePart& second) {
  return VEXGuard([&] {
    const std::vector<VEXApproach> ends = EndsOf(first, second);
    VEXApproach best = *std::min_element(
        ends.begin(), ends.end(), [](const VEXApproach& a, const VEXApproach& b) { return a.distance < b.distance; });
    const std::vector<Piece> as = PiecesOf(first), bs = PiecesOf(second);
    std::vector<Pair> pairs = PairsWithin(as, bs, best.distance);
    std::sort(pairs.begin(), pairs.end(), [](const Pair& a, const Pair& b) { return a.least < b.least; });
    for (const Pair& pair : pairs) {
      if (pair.least > best.distance)
        break;
      if (const VEXApproach here = Descend(first, second, pair); here.distance >= 0 && here.distance < best.distance)
        best = here;
    }
    return best;
  });
}

namespace {

/// A stretch of the first curve, followed on the second.
class Companion {
public:
  Companion(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance)
      : _first(first), _second(second), _tolerance(tolerance) {}

  /// No length when the curves part between these parameters.
  VEXCommonStretch Follow(double from, double to) const {
    const double middle = (from + to) / 2;
    const auto start = _second.search.Find(PointAt(_first, middle), &_second.range);
    if (start.distance > _tolerance)
      return {};
    const int half = std::max(5, 2 * static_cast<int>(PiecesOf({_first.search, {from, to}}).size()));
    VEXCommonStretch stretch{{from, start.parameter}, {to, start.parameter}, 0};
    const bool together = Walk(middle, from, half, stretch.from[1], stretch.length) &&
                          Walk(middle, to, half, stretch.to[1], stretch.length);
    return together ? stretch : VEXCommonStretch();
  }

private:
  bool Walk(double from, double to, int steps, double& on, double& length) const {
    VEXMathPoint before = PointAt(_first, from);
    for (int i = 1; i <= steps; ++i) {
      const VEXMathPoint here = PointAt(_first, i == steps ? to : from + (to - from) * i / steps);
      const auto foot = _second.search.FindFrom(here, on, &_second.range); // it stays on its side of a seam
      if (foot.distance > _tolerance)
        return false;
      on = foot.parameter;
      length += before.DistanceTo(here);
      before = here;
    }
    return true;
  }

  const VEXCurvePart &_first, &_second;
  double _tolerance;
};

/// The stretches over which both run together. Each begins and ends where one of the curves does; a closed one ends at
/// its seam.
std::vector<VEXCommonStretch> StretchesOf(const VEXCurvePart& first, const VEXCurvePart& second,
                                          const std::vector<VEXApproach>& ends, double tolerance) {
  std::vector<double> bounds;
  for (const VEXApproach& end : ends)
    if (end.distance <= tolerance || end.t[0] == first.range.low || end.t[0] == first.range.high)
      bounds.push_back(end.t[0]);
  std::sort(bounds.begin(), bounds.end());
  const double near = 1e-9 * (first.range.high - first.range.low), range = second.range.high - second.range.low;
  const auto isRising = [](const VEXCommonStretch& stretch) { return stretch.to[1] > stretch.from[1]; };
  const Companion companion(first, second, tolerance);
  std::vector<VEXCommonStretch> stretches;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    if (bounds[i + 1] - bounds[i] <= near)
      continue;
    const VEXCommonStretch next = companion.Follow(bounds[i], bounds[i + 1]);
    if (next.length == 0 || next.from[1] == next.to[1])
      continue;
    VEXCommonStretch* last = stretches.empty() ? nullptr : &stretches.back();
    if (last && std::abs(next.from[0] - last->to[0]) <= near && isRising(next) == isRising(*last) &&
        std::abs(next.from[1] - last->to[1]) <= 1e-6 * range) { // it goes on
      last->to[0] = next.to[0];
      last->to[1] = next.to[1];
      last->length += next.length;
    } else {
      stretches.push_back(next);
    }
  }
  std::erase_if(stretches, [tolerance](const VEXCommonStretch& stretch) { return stretch.length <= tolerance; });
  return stretches;
}

bool Holds(const VEXCommonStretch& stretch, const Piece& a, const Piece& b) {
  const auto [low, high] = std::minmax(stretch.from[1], stretch.to[1]);
  const double beyond = b.high - b.low;
  return a.low >= stretch.from[0] && a.high <= stretch.to[0] && b.low >= low - beyond && b.high <= high + beyond;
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

  void Search(const Pair& pair) {
    const bool straight = std::max(pair.a.stray, pair.b.stray) <= _tolerance / 10;
    if (straight || MeetOnce(pair.a, pair.b)) {
      const VEXApproach here = Descend(_first, _second, pair);
      const bool found = here.distance >= 0 && here.distance <= _tolerance;
      if (found)
        all.push_back(here);
      if (found || straight)
        return;
    }
    const bool halveFirst = pair.a.stray >= pair.b.stray;
    for (const Piece& half : halveFirst ? Halve(_first, pair.a) : Halve(_second, pair.b))
      if (const Pair next = halveFirst ? Compare(half, pair.b) : Compare(pair.a, half); next.least <= _tolerance)
        Search(next);
  }

  std::vector<VEXApproach> all;

private:
  static bool MeetOnce(const Piece& a, const Piece& b) {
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

} // namespace

std::vector<VEXApproach> VEXFindMeetings(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance) {
  return VEXGuard([&] {
    const std::vector<VEXApproach> ends = EndsOf(first, second);
    const std::vector<VEXCommonStretch> stretches = StretchesOf(first, second, ends, tolerance);
    Meetings meetings(first, second, tolerance);
    for (const VEXApproach& end : ends)
      if (end.distance <= tolerance)
        meetings.all.push_back(end);
    for (const Pair& pair : PairsWithin(PiecesOf(first), PiecesOf(second), tolerance))
      if (std::none_of(stretches.begin(), stretches.end(), [&](const auto& one) { return Holds(one, pair.a, pair.b); }))
        meetings.Search(pair);
    std::erase_if(meetings.all, [&](const VEXApproach& one) { // of a stretch the ends
      return std::any_of(stretches.begin(), stretches.end(),
                         [&](const auto& stretch) { return IsInside(stretch, one); });
    });
    return Distinct(meetings.all, tolerance);
  });
}

VEXCommonStretch VEXFindCommonStretch(const VEXCurvePart& first, const VEXCurvePart& second, double tolerance) {
  return VEXGuard([&] {
    const auto stretches = StretchesOf(first, second, EndsOf(first, second), tolerance);
    const auto longest = std::max_element(stretches.begin(), stretches.end(),
                                          [](const auto& a, const auto& b) { return a.length < b.length; });
    return longest == stretches.end() ? VEXCommonStretch() : *longest;
  });
}

namespace {

/// Looks for contacts. A piece that is shorter than its distance from the surface has none.
class Contacts {
public:
  Contacts(const VEXCurvePart& part, const VEXNearestOnSurface& surface, double tolerance)
      : _part(part), _surface(surface), _tolerance(tolerance) {}

  void Search(const Piece& piece) {
    const double middle = (piece.low + piece.high) / 2;
    const VEXMathPoint point = PointAt(_part, middle);
    const VEXNearestOnSurface::Answer foot = _surface.Find(point);
    const double reach = std::max(point.DistanceTo(piece.start), point.DistanceTo(piece.end)) + piece.stray;
    if (foot.distance > reach + _tolerance)
      return;
    if (reach > _tolerance && !LiesOnSurface(piece, foot)) {
      for (const Piece& half : Halve(_part, piece))
        Search(half);
    } else if (!_runs.empty() && _runs.back().high == piece.low) {
      _runs.back().high = piece.high;
    } else {
      _runs.push_back({piece.low, piece.high, foot});
    }
  }

  std::vector<VEXContact> Get() const {
    std::vector<VEXContact> contacts;
    const auto add = [&](const VEXContact& contact) {
      if (contact.foot.distance <= _tolerance)
        contacts.push_back(contact);
    };
    for (const Run& run : _runs) {
      const VEXContact start = At(run.low, run.foot), end = At(run.high, run.foot);
      const bool leaves = std::max(start.foot.distance, end.foot.distance) > _tolerance / 2;
      const bool isStretch = !leaves && start.foot.point.DistanceTo(end.foot.point) > 4 * _tolerance;
      if (isStretch)
        add(start), add(end);
      else
        for (const Run& one : SplitAtSides(run))
          add(Nearest(one));
    }
    return contacts;
  }

private:
  struct Run { // near the surface all the way
    double low, high;
    VEXNearestOnSurface::Answer foot; // somewhere on it
  };

  VEXContact At(double t, const VEXNearestOnSurface::Answer& next) const {
    return {t, _surface.FindFrom(PointAt(_part, t), next.u, next.v)};
  }

  /// The parts in which the curve changes the side, for it may pierce the surface and come back; else the whole.
  std::vector<Run> SplitAtSides(const Run& run) const {
    constexpr int steps = 16;
    std::vector<Run> parts;
    VEXContact before = At(run.low, run.foot);
    for (int i = 1; i <= steps; ++i) {
      const VEXContact next = At(run.low + (run.high - run.low) * i / steps, before.foot);
      if (HeightAt(before) * HeightAt(next) < 0)
        parts.push_back({before.t, next.t, next.foot});
      before = next;
    }
    return parts.empty() ? std::vector<Run>{run} : parts;
  }

  double HeightAt(const VEXContact& contact) const {
    gp_Pnt point;
    gp_Vec su, sv;
    _surface.GetSurface().D1(contact.foot.u, contact.foot.v, point, su, sv);
    return gp_Vec(point, _part.search.GetCurve().Value(contact.t)) * (su ^ sv);
  }

  bool LiesOnSurface(const Piece& piece, const VEXNearestOnSurface::Answer& foot) const {
    for (const double ratio : {0.5, 0.0, 1.0, 0.25, 0.75})
      if (At(piece.low + ratio * (piece.high - piece.low), foot).foot.distance > _tolerance)
        return false;
    return true;
  }

  /// The place where the curve pierces the surface; where it only touches, the nearest.
  VEXContact Nearest(const Run& run) const {
    VEXContact best = At((run.low + run.high) / 2, run.foot);
    for (int step = 0; step < 20; ++step) {
      gp_Pnt p, q;
      gp_Vec along, su, sv;
      _part.search.GetCurve().D1(best.t, p, along);
      _surface.GetSurface().D1(best.foot.u, best.foot.v, q, su, sv);
      const gp_Vec normal = su ^ sv;
      const double slope = along * normal;
      if (std::abs(slope) <= 1e-6 * along.Magnitude() * normal.Magnitude())
        break;
      const double t = std::clamp(best.t - gp_Vec(q, p) * normal / slope, run.low, run.high);
      const VEXContact next = At(t, best.foot);
      if (next.foot.distance >= best.foot.distance)
        break;
      best = next;
    }
    double low = run.low, high = run.high;
    for (int step = 0; step < 40 && best.foot.distance > 1e-9; ++step) {
      const VEXContact a = At(low + (high - low) / 3, best.foot), b = At(high - (high - low) / 3, best.foot);
      (a.foot.distance < b.foot.distance ? high : low) = a.foot.distance < b.foot.distance ? b.t : a.t;
      for (const VEXContact& one : {a, b})
        if (one.foot.distance < best.foot.distance)
          best = one;
    }
    return best;
  }

  const VEXCurvePart& _part;
  const VEXNearestOnSurface& _surface;
  double _tolerance;
  std::vector<Run> _runs;
};

} // namespace

std::vector<VEXContact> VEXFindContacts(const VEXCurvePart& part, const VEXNearestOnSurface& surface,
                                        double tolerance) {
  return VEXGuard([&] {
    Contacts contacts(part, surface, tolerance);
    for (const Piece& piece : PiecesOf(part))
      contacts.Search(piece);
    return contacts.Get();
  });
}
