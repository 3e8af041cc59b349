#include "VEXCurveApproach.h"

#include <algorithm>
#include <limits>
#include <span>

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

namespace {

/// Around pieces that follow one another, and what they stray from their chords.
struct PieceBox {
  VEXMathPoint low, high;

  explicit PieceBox(std::span<const VEXCurvePiece> pieces) : low(pieces[0].start), high(low) {
    for (const VEXCurvePiece& piece : pieces)
      for (const VEXMathPoint& end : {piece.start, piece.end}) {
        low = {std::min(low.x, end.x - piece.stray), std::min(low.y, end.y - piece.stray),
               std::min(low.z, end.z - piece.stray)};
        high = {std::max(high.x, end.x + piece.stray), std::max(high.y, end.y + piece.stray),
                std::max(high.z, end.z + piece.stray)};
      }
  }
  bool IsApart(const PieceBox& other, double distance) const {
    return low.x > other.high.x + distance || other.low.x > high.x + distance || low.y > other.high.y + distance ||
           other.low.y > high.y + distance || low.z > other.high.z + distance || other.low.z > high.z + distance;
  }
};

} // namespace

std::vector<VEXPiecePair> VEXPairsWithin(const std::vector<VEXCurvePiece>& as, const std::vector<VEXCurvePiece>& bs,
                                         double distance) {
  constexpr std::size_t together = 16; // most pieces are passed over with their neighbours
  std::vector<PieceBox> groups, boxes;
  for (std::size_t i = 0; i < bs.size(); ++i) {
    boxes.emplace_back(std::span(&bs[i], 1));
    if (i % together == 0)
      groups.emplace_back(std::span(&bs[i], std::min(together, bs.size() - i)));
  }
  std::vector<VEXPiecePair> pairs;
  for (const VEXCurvePiece& a : as) {
    const PieceBox box(std::span(&a, 1));
    for (std::size_t i = 0; i < bs.size(); ++i) {
      if (i % together == 0 && box.IsApart(groups[i / together], distance))
        i += together - 1;
      else if (!box.IsApart(boxes[i], distance))
        if (const VEXPiecePair pair = VEXCompare(a, bs[i]); pair.least <= distance)
          pairs.push_back(pair);
    }
  }
  return pairs;
}

VEXApproach VEXDescend(const VEXCurvePart& first, const VEXCurvePart& second, const VEXPiecePair& from) {
  const auto around = [](const VEXCurvePart& part, const VEXCurvePiece& piece) { // the piece and as much on either side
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
  return {{s, t}, {VEXPointAt(first, s), VEXPointAt(second, t)}, std::sqrt(value)};
}

std::vector<VEXApproach> VEXEndsOf(const VEXCurvePart& first, const VEXCurvePart& second) {
  std::vector<VEXApproach> ends;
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
    for (const VEXPiecePair& pair : pairs) {
      if (pair.least > best.distance)
        break;
      if (const VEXApproach here = VEXDescend(first, second, pair); here.distance >= 0 && here.distance < best.distance)
        best = here;
    }
    return best;
  });
}
