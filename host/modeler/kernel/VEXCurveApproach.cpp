/*
 * Finds where two curves come nearest, in two stages. Their pieces are first compared by chords,
 * with boxes to skip those too far away; each pair left carries a lower bound of its distance and
 * a starting place. From there a Newton descent on the squared distance, kept to the neighbourhood
 * of the pieces, settles on a place or gives up. The search for the closest place begins with the
 * curves' ends, and each nearer place found lowers the limit for the pairs still waiting.
 */
#include "VEXCurveApproach.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "VEXKernelGuard.h"

namespace {
double Share(double along, double square) { return square > 0 ? std::clamp(along / square, 0.0, 1.0) : 0; }
} // namespace

VEXPiecePair VEXCompare(const VEXCurvePiece& a, const VEXCurvePiece& b) {
  const VEXMathVector da = a.end - a.start, db = b.end - b.start, between = a.start - b.start;
  const double aa = da * da, ab = da * db, bb = db * db, area = aa * bb - ab * ab;
  VEXPiecePair pair{a, b, std::numeric_limits<double>::max(), 0, 0};
  const auto take = [&](double atA, double atB) {
    const double distance = (a.start + da * atA).DistanceTo(b.start + db * atB);
    if (distance < pair.least)
      pair.least = distance, pair.s = atA, pair.t = atB;
  };
  // Chords that are nearly parallel have no stable solution. For them, and when the solution lies
  // outside either chord, the minimum is at an end of one chord, which the loop below tries
  // against the other.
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
  // The curves may stray from their chords towards each other: chords 0.5 apart with strays of 0.1
  // and 0.2 leave a bound of 0.2. It can fall below zero.
  pair.least -= a.stray + b.stray;
  pair.s = a.low + (a.high - a.low) * pair.s;
  pair.t = b.low + (b.high - b.low) * pair.t;
  return pair;
}

namespace {

/// Some pieces one after the other, which lie together as a rule.
struct PieceRun {
  const VEXCurvePiece *begin, *end;
  double low[3], high[3];
};

void Widen(PieceRun& run, const VEXMathPoint& point, double by) {
  const double at[] = {point.x, point.y, point.z};
  for (int i = 0; i < 3; ++i) {
    run.low[i] = std::min(run.low[i], at[i] - by);
    run.high[i] = std::max(run.high[i], at[i] + by);
  }
}

PieceRun RunOf(const VEXCurvePiece* begin, const VEXCurvePiece* end) {
  constexpr double far = std::numeric_limits<double>::max();
  PieceRun run{begin, end, {far, far, far}, {-far, -far, -far}};
  for (const VEXCurvePiece* piece = begin; piece != end; ++piece)
    for (const VEXMathPoint& point : {piece->start, piece->end})
      Widen(run, point, piece->stray);
  return run;
}

// The runs point into the vector, which must outlive them and not grow meanwhile. 40 pieces make
// runs of 16, 16 and 8.
std::vector<PieceRun> RunsOf(const std::vector<VEXCurvePiece>& pieces) {
  constexpr std::size_t length = 16;
  std::vector<PieceRun> runs;
  for (std::size_t i = 0; i < pieces.size(); i += length)
    runs.push_back(RunOf(pieces.data() + i, pieces.data() + std::min(i + length, pieces.size())));
  return runs;
}

// A gap along one axis is enough to rule a pair out; overlapping boxes prove nothing, so the
// chords are compared after.
bool AreApart(const PieceRun& a, const PieceRun& b, double distance) {
  for (int i = 0; i < 3; ++i)
    if (a.low[i] > b.high[i] + distance || b.low[i] > a.high[i] + distance)
      return true;
  return false;
}

} // namespace

std::vector<VEXPiecePair> VEXPairsWithin(const std::vector<VEXCurvePiece>& as, const std::vector<VEXCurvePiece>& bs,
                                         double distance) {
  std::vector<VEXPiecePair> pairs;
  const std::vector<PieceRun> runs = RunsOf(bs);
  for (const VEXCurvePiece& a : as) {
    const PieceRun one = RunOf(&a, &a + 1);
    for (const PieceRun& run : runs)
      if (!AreApart(one, run, distance))
        for (const VEXCurvePiece* b = run.begin; b != run.end; ++b)
          if (!AreApart(one, RunOf(b, b + 1), distance))
            if (const VEXPiecePair pair = VEXCompare(a, *b); pair.least <= distance)
              pairs.push_back(pair);
  }
  return pairs;
}

namespace {

/// The way down to where two curves are nearest, within a stretch of each.
class Descent {
public:
  Descent(const VEXCurvePart& first, const VEXCurvePart& second, const VEXPiecePair& from)
      : _a(first.search.GetCurve()), _b(second.search.GetCurve()), _onA(first, from.a),
        _onB(second, from.b), _at{from.s, from.t, _a.Value(from.s).SquareDistance(_b.Value(from.t))} {}

  struct Place {
    double s, t, value; // the square of the distance
    int halvings = 0;
  };
  std::optional<Place> Run(); // none: it leads out of a stretch

private:
  /// The piece and as much on either side.
  struct Stretch {
    VEXNearestOnCurve::Range whole, within;
    Stretch(const VEXCurvePart& part, const VEXCurvePiece& piece) : whole(part.range) {
      const double beyond = piece.high - piece.low;
      // For a piece from 2 to 3 of a range from 0 to 10 this is 1 to 4; for one from 0 to 1 it is
      // 0 to 2.
      within = {std::max(whole.low, piece.low - beyond), std::min(whole.high, piece.high + beyond)};
    }
    // At a limit, with the value not falling inwards: the parameter has to stay.
    bool Holds(double at, double slope) const {
      return (at <= within.low && slope >= 0) || (at >= within.high && slope <= 0);
    }
    bool IsEnd(double at) const { return at == whole.low || at == whole.high; }
    bool IsStill(double from, double to) const {
      return std::abs(to - from) <= 1e-14 * (std::abs(from) + within.high - within.low);
    }
  };
  /// How the value changes about a place: its slopes, and what it is bent by.
  struct Ground {
    double gs, gt, e, g, st;
  };
  Ground Look() const;
  Place Step(const Ground&, bool heldS, bool heldT) const;
  Place Move(double ds, double dt) const;

  const Adaptor3d_Curve &_a, &_b;
  const Stretch _onA, _onB;
  Place _at;
};

std::optional<Descent::Place> Descent::Run() {
  for (int step = 0; step < 60; ++step) {
    const Ground ground = Look();
    const bool heldS = _onA.Holds(_at.s, ground.gs), heldT = _onB.Holds(_at.t, ground.gt);
    // Being held at an end of the curve's range is a valid result; being held at a limit inside
    // the range means that the way down goes on beyond it.
    if ((heldS && !_onA.IsEnd(_at.s)) || (heldT && !_onB.IsEnd(_at.t)))
      return std::nullopt;
    if (heldS && heldT)
      break;
    const Place next = Step(ground, heldS, heldT);
    if (next.value > _at.value)
      break;
    const bool still = _onA.IsStill(_at.s, next.s) && _onB.IsStill(_at.t, next.t);
    _at = next;
    if (still)
      break;
  }
  return _at;
}

Descent::Ground Descent::Look() const {
  gp_Pnt p, q;
  gp_Vec p1, p2, q1, q2;
  _a.D2(_at.s, p, p1, p2);
  _b.D2(_at.t, q, q1, q2);
  const gp_Vec apart(q, p);
  // These are half the derivatives of the squared distance; the common factor 2 cancels in the
  // step.
  const double ss = p1.SquareMagnitude(), tt = q1.SquareMagnitude(), st = -(p1 * q1);
  double e = ss + apart * p2, g = tt - apart * q2;
  // The second derivatives are dropped then. With parallel tangents st * st equals ss * tt, and
  // the factor just above 1 is what keeps the determinant positive.
  if (e <= 1e-3 * ss || g <= 1e-3 * tt || e * g - st * st <= 1e-6 * ss * tt) // not convex here: the safe step
    e = ss * (1 + 1e-9), g = tt * (1 + 1e-9);
  return {apart * p1, -(apart * q1), e, g, st};
}

Descent::Place Descent::Step(const Ground& ground, bool heldS, bool heldT) const {
  const auto [gs, gt, e, g, st] = ground;
  const double determinant = e * g - st * st;
  // With one parameter held, the other takes a Newton step of its own; with both free, the two
  // equations are solved together below. A determinant that isn't positive leaves both steps 0,
  // and Run then stops as still.
  double ds = heldT && e > 0 ? -gs / e : 0, dt = heldS && g > 0 ? -gt / g : 0;
  if (!heldS && !heldT && determinant > 0) {
    ds = (st * gt - g * gs) / determinant;
    dt = (st * gs - e * gt) / determinant;
  }
  Place next = Move(ds, dt);
  // The count includes the first try: full, half and quarter steps make 3, so this is reached when
  // even half a step led farther away.
  if (next.halvings > 2) // at a corner, whose slope holds on one side only, one waits while the other moves
    for (const Place& alone : {Move(e > 0 ? -gs / e : 0, 0), Move(0, g > 0 ? -gt / g : 0)})
      if (alone.value < next.value)
        next = alone;
  return next;
}

/// As far as it comes nearer.
Descent::Place Descent::Move(double ds, double dt) const {
  // The largest value makes the loop try at least once. After 30 vain tries the result is still
  // farther than the present place, which tells Run to stop.
  Place next{_at.s, _at.t, std::numeric_limits<double>::max()};
  for (; next.halvings < 30 && next.value > _at.value; ++next.halvings, ds /= 2, dt /= 2) {
    next.s = std::clamp(_at.s + ds, _onA.within.low, _onA.within.high);
    next.t = std::clamp(_at.t + dt, _onB.within.low, _onB.within.high);
    next.value = _a.Value(next.s).SquareDistance(_b.Value(next.t));
  }
  return next;
}

} // namespace

VEXApproach VEXDescend(const VEXCurvePart& first, const VEXCurvePart& second, const VEXPiecePair& from) {
  const auto nearest = Descent(first, second, from).Run();
  // The default distance of -1 marks the failure, so callers have to rule out a negative one
  // before they compare distances.
  if (!nearest)
    return {};
  const auto& [s, t, value, halvings] = *nearest;
  return {{s, t}, {VEXPointAt(first, s), VEXPointAt(second, t)}, std::sqrt(value)};
}

std::vector<VEXApproach> VEXEndsOf(const VEXCurvePart& first, const VEXCurvePart& second) {
  std::vector<VEXApproach> ends;
  // The parameter stored is the range's own limit, unrounded: VEXStretchesOf compares with it for
  // equality.
  for (const double s : {first.range.low, first.range.high}) {
    const VEXMathPoint end = VEXPointAt(first, s);
    const auto foot = second.search.Find(end, &second.range);
    ends.push_back({{s, foot.parameter}, {end, foot.point}, foot.distance});
  }
  for (const double t : {second.range.low, second.range.high}) {
    const VEXMathPoint end = VEXPointAt(second, t);
    const auto foot = first.search.Find(end, &first.range);
    ends.push_back({{foot.parameter, t}, {foot.point, end}, foot.distance});
  }
  return ends;
}

VEXApproach VEXFindClosest(const VEXCurvePart& first, const VEXCurvePart& second) {
  return VEXGuard([&] {
    const std::vector<VEXApproach> ends = VEXEndsOf(first, second);
    VEXApproach best = *std::min_element(
        ends.begin(), ends.end(), [](const VEXApproach& a, const VEXApproach& b) { return a.distance < b.distance; });
    const std::vector<VEXCurvePiece> as = VEXPiecesOf(first), bs = VEXPiecesOf(second);
    std::vector<VEXPiecePair> pairs = VEXPairsWithin(as, bs, best.distance);
    std::sort(pairs.begin(), pairs.end(),
              [](const VEXPiecePair& a, const VEXPiecePair& b) { return a.least < b.least; });
    // Once a bound exceeds the best distance, so do those after it. With a best of 0.3, bounds of
    // 0.1, 0.25 and 0.4 end the loop at the third, or sooner if a descent gets nearer.
    for (const VEXPiecePair& pair : pairs) {
      if (pair.least > best.distance)
        break;
      if (const VEXApproach here = VEXDescend(first, second, pair); here.distance >= 0 && here.distance < best.distance)
        best = here;
    }
    return best;
  });
}
