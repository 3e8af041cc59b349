/*
 * Fits one spline over the parameters 0 to 1 to a row of points of any dimension. VEXFollowPoints
 * counts what the row demands, as this sets the least number of control points, and lets a
 * Follower try growing numbers of arcs. A Follower fits in rounds: parameters move to the feet of
 * the points, and speeds come from the fit before. If the tolerance still isn't met, ComeNearer
 * goes on with more arcs and weaker pulls; last comes the change to the degree asked for.
 */
#include "VEXPointRow.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "VEXKernelGuard.h"
#include "VEXSplineApproximation.h"
#include "VEXSplineDegree.h"

namespace {

using Numbers = std::vector<double>;

double Dot(const Numbers& a, const Numbers& b) { return std::inner_product(a.begin(), a.end(), b.begin(), 0.0); }
double Norm(const Numbers& a) { return std::sqrt(Dot(a, a)); }
Numbers Sum(Numbers a, const Numbers& b, double factor) { // a + factor * b
  for (std::size_t i = 0; i < a.size(); ++i)
    a[i] += factor * b[i];
  return a;
}

/// Knots that have as many parameters between them everywhere.
VEXSplineKnots SpreadKnots(const Numbers& at, int degree, int arcs) {
  // Knot i falls at i * size / arcs, counted in parameters. With 10 parameters and 4 arcs the step
  // is 2.5: the first knot lies halfway between at[1] and at[2], the second on at[4].
  VEXSplineKnots knots{degree, {at.front()}, {degree + 1}};
  const double step = static_cast<double>(at.size()) / arcs;
  for (int i = 1; i < arcs; ++i) {
    const auto below = std::clamp<std::size_t>(static_cast<std::size_t>(i * step), 1, at.size() - 1);
    const double ratio = std::clamp(i * step - static_cast<double>(below), 0.0, 1.0);
    const double knot = (1 - ratio) * at[below - 1] + ratio * at[below];
    // Equal parameters could put two knots in one place, so such a knot is dropped. There may then
    // be fewer arcs than asked for, which is why Fit counts the control points from the knots.
    if (knot > knots.at.back() + 1e-9 && knot < at.back() - 1e-9) {
      knots.at.push_back(knot);
      knots.times.push_back(1);
    }
  }
  knots.at.push_back(at.back());
  knots.times.push_back(degree + 1);
  return knots;
}

/// One fit after the other, each with what the one before tells of speeds and feet.
class Follower {
public:
  static constexpr double usualPull = 0.03; // of the straight ways between the points; these have 1
  // With 8 control points the ways count for up to 31 points; from 32 on the points are enough.
  static bool MindsWays(int points, int poles) { return poles > 6 && points < 4 * poles; }

  Follower(const VEXPointRow& row, const VEXFollowing& how, int degree, double pull = usualPull)
      : _row(row), _degree(degree), _corrections(how.corrections), _pull(pull),
        _at(VEXSpreadParameters(row, how.spread)) {
    // Parameters run from 0 to 1, so this is also the mean speed along the points, from which
    // GetDemands starts.
    for (int i = 1; i < row.CountPoints(); ++i)
      _length += Norm(Sum(row.GetPoint(i), row.GetPoint(i - 1), -1));
    for (const VEXPassing& passing : row.passings) {
      // The first round guesses speeds, and a bend without a tangent waits for a fit to take its
      // direction from: that needs further rounds.
      if (passing.tangent || passing.bend)
        _corrections = std::max(_corrections, 3);
      _tangents += passing.tangent ? 1 : 0;
    }
  }

  VEXFitted Fit(int arcs) {
    std::optional<VEXFitted> fit;
    for (int i = 0; i <= _corrections; ++i) {
      if (fit)
        MoveToFeet(*fit);
      // Degree 5 with 1 arc has 6 control points, but two points with a tangent each give only 4
      // demands: then bends count from the first round on. Otherwise they wait until a speed is
      // known.
      const bool needsBends = _degree + arcs > _row.CountPoints() + _tangents; // there are no other demands to fit by
      const std::vector<VEXHeldValue> held = GetDemands(fit, needsBends);
      VEXFitted next{{SpreadKnots(_at, _degree, arcs), _row.dimension, {}}, 0};
      const Aims aims = GetAims(next.knots.CountPoles());
      next.poles = VEXFitPoles(next.knots, _row.dimension, aims.at, aims.values, held, aims.weights);
      VEXSplineBasis basis(next.knots);
      // Measured at each point's parameter and not at its foot, so the true distance may be
      // smaller but not larger.
      for (int k = 0; k < _row.CountPoints(); ++k)
        next.deviation =
            std::max(next.deviation, Norm(Sum(_row.GetPoint(k), basis.Eval(next.poles, _row.dimension, At(k)), -1)));
      fit = std::move(next);
    }
    return *fit;
  }

private:
  double At(int i) const { return _at[static_cast<std::size_t>(i)]; }

  /// What the curve comes near to: the points, and where these are too few for its control points, a little also the
  /// straight ways between them. Else it could do there what it likes.
  struct Aims {
    Numbers at, values, weights;
  };
  Aims GetAims(int poles) const {
    const int n = _row.CountPoints(), places = MindsWays(n, poles) ? 15 : 0;
    Aims aims;
    for (int i = 0; i < n; ++i)
      for (int k = 0; k <= (i + 1 < n ? places : 0); ++k) {
        const double ratio = k / (places + 1.0);
        const Numbers from = _row.GetPoint(i), to = _row.GetPoint(k > 0 ? i + 1 : i);
        const Numbers place = Sum(from, Sum(to, from, -1), ratio);
        aims.at.push_back(k > 0 ? At(i) + ratio * (At(i + 1) - At(i)) : At(i));
        aims.values.insert(aims.values.end(), place.begin(), place.end());
        aims.weights.push_back(k > 0 ? _pull : 1);
      }
    return aims;
  }

  // One Newton step for each inner point, towards where the way to it stands square on the curve.
  // The first and the last keep 0 and 1.
  void MoveToFeet(const VEXFitted& fit) {
    VEXSplineBasis basis(fit.knots);
    const Numbers before = _at;
    for (std::size_t i = 1; i + 1 < _at.size(); ++i) {
      const Numbers way = Sum(_row.GetPoint(static_cast<int>(i)), basis.Eval(fit.poles, fit.dimension, _at[i]), -1),
                    first = basis.Eval(fit.poles, fit.dimension, _at[i], 1),
                    second = _degree > 1 ? basis.Eval(fit.poles, fit.dimension, _at[i], 2) : Numbers(first.size());
      // Near the centre of curvature or beyond it the slope shrinks or turns negative, and the
      // step would lead far off or to a farthest place: then the parameter stays. The limits come
      // from the old neighbours: with 0.2, 0.4 and 0.5 the middle one stays between 0.3 and 0.45.
      if (const double slope = Dot(first, first) - Dot(way, second); slope > 0.1 * Dot(first, first))
        _at[i] = std::clamp(_at[i] + Dot(way, first) / slope, (before[i - 1] + before[i]) / 2,
                            (before[i] + before[i + 1]) / 2); // they keep their order
    }
  }

  std::vector<VEXHeldValue> GetDemands(const std::optional<VEXFitted>& last, bool needsBends) const {
    static const VEXPassing nothing;
    std::vector<VEXHeldValue> held;
    const int n = _row.CountPoints();
    std::optional<VEXSplineBasis> basis;
    if (last)
      basis.emplace(last->knots);
    for (int i = 0; i < n; ++i) {
      const VEXPassing& passing = _row.passings.empty() ? nothing : _row.passings[static_cast<std::size_t>(i)];
      if (passing.isHeld || i == 0 || i == n - 1)
        held.push_back({At(i), 0, _row.GetPoint(i)});
      if (!passing.tangent && !(passing.bend && last))
        continue;
      const Numbers now = last ? basis->Eval(last->poles, last->dimension, At(i), 1) : Numbers();
      // Bounded, so that a fit that nearly stops or races at a point doesn't hand that on to the
      // next round.
      const double speed = last ? std::clamp(Norm(now), 0.2 * _length, 5 * _length) : _length;
      const Numbers along = passing.tangent ? *passing.tangent : Sum(Numbers(now.size()), now, 1 / Norm(now));
      held.push_back({At(i), 1, Sum(Numbers(along.size()), along, speed)});
      if (!passing.bend || (!last && !needsBends))
        continue;
      // The part square to the tangent is stretched back to the full length of the bend, times the
      // speed squared. A radius of 50 at speed 100 gives 0.02 * 10000 = 200.
      Numbers bend = Sum(*passing.bend, along, -Dot(*passing.bend, along));
      if (const double size = Norm(bend); size > 0)
        bend = Sum(Numbers(bend.size()), bend, speed * speed * Norm(*passing.bend) / size);
      // How the curve speeds up along the tangent doesn't change its bend: that part is taken over
      // from the last fit, and is zero in the first round.
      const Numbers second = last ? basis->Eval(last->poles, last->dimension, At(i), 2) : Numbers(along.size());
      held.push_back({At(i), 2, Sum(bend, along, Dot(second, along))});
    }
    return held;
  }

  const VEXPointRow& _row;
  int _degree, _corrections, _tangents = 0;
  double _pull;
  Numbers _at;
  double _length = 0;
};

double FindLength(const VEXFitted& fit) {
  constexpr int chords = 100;
  VEXSplineBasis basis(fit.knots);
  double length = 0;
  Numbers last = basis.Eval(fit.poles, fit.dimension, 0);
  for (int i = 1; i <= chords; ++i) {
    const Numbers next = basis.Eval(fit.poles, fit.dimension, static_cast<double>(i) / chords);
    length += Norm(Sum(next, last, -1));
    last = next;
  }
  return length;
}

// Grows by half, at least by one: 1, 2, 3, 4, 6, 9, 13. At the most it stands still, so a caller
// has to stop there itself.
int MoreArcs(int arcs, int most) { return std::min(most, arcs + std::max(1, arcs / 2)); }

/// With more control points than the points can tell: the ways between them tell the rest, and pull ever less. The
/// curve makes no detours for that.
void ComeNearer(VEXFitted& fit, const VEXPointRow& row, const VEXFollowing& how, int degree, int leastArcs) {
  // Taken once from the curve that comes in, so that repeated gains can't add up to a detour.
  const double longest = 1.05 * FindLength(fit);
  for (int arcs = leastArcs; fit.deviation > how.tolerance; arcs = MoreArcs(arcs, how.mostArcs)) {
    const bool areWaysMinded = Follower::MindsWays(row.CountPoints(), degree + arcs);
    // Three pulls are tried: 0.03, 0.003 and 0.0003. Where the ways don't count there is no fit
    // for this number of arcs.
    for (double pull = Follower::usualPull; areWaysMinded && fit.deviation > how.tolerance && pull > 1e-4; pull /= 10)
      try {
        if (VEXFitted next = Follower(row, how, degree, pull).Fit(arcs);
            next.deviation < fit.deviation && FindLength(next) <= longest)
          fit = std::move(next);
      } catch (const VEXError&) { // what is demanded leaves no such curve
      }
    if (arcs >= how.mostArcs)
      return;
  }
}

struct Demands {
  int held = 2, derivatives = 0; // both ends are held
  int within = 0;                // derivatives that aren't at the ends
};
Demands CountDemands(const VEXPointRow& row) {
  Demands count;
  for (std::size_t i = 0; i < row.passings.size(); ++i) {
    const VEXPassing& passing = row.passings[i];
    const bool isWithin = i > 0 && i + 1 < row.passings.size();
    // A bend counts for two even without a tangent, as GetDemands then holds the first derivative
    // as well.
    const int derivatives = passing.bend ? 2 : passing.tangent ? 1 : 0;
    count.held += passing.isHeld && isWithin ? 1 : 0;
    count.derivatives += derivatives;
    count.within += isWithin ? derivatives : 0;
  }
  return count;
}

} // namespace

std::vector<double> VEXPointRow::GetPoint(int i) const {
  const auto from = points.begin() + static_cast<std::ptrdiff_t>(i) * dimension;
  return {from, from + dimension};
}

bool VEXPointRow::HasLength() const {
  for (int i = 1; i < CountPoints(); ++i)
    if (Norm(Sum(GetPoint(i), GetPoint(0), -1)) > 1e-12)
      return true;
  return false;
}

std::vector<double> VEXSpreadParameters(const VEXPointRow& row, double spread) {
  if (!row.HasLength())
    throw VEXError("A curve needs points in different places");
  Numbers at = {0};
  for (int i = 1; i < row.CountPoints(); ++i) {
    const double way = row.ways.empty() ? Norm(Sum(row.GetPoint(i), row.GetPoint(i - 1), -1))
                                        : row.ways[static_cast<std::size_t>(i - 1)];
    // A way of 0 adds nothing, even for spread 0, where its power would be 1: points in one place
    // share a parameter. Ways of 1 and 9 with spread 0.5 give 1 and 3, thus the parameters 0, 0.25
    // and 1.
    at.push_back(at.back() + (way > 0 ? std::pow(way, spread) : 0));
  }
  for (double& t : at)
    t /= at.back();
  return at;
}

VEXFitted VEXFollowPoints(const VEXPointRow& row, const VEXFollowing& how) {
  return VEXGuard([&] {
    const Demands demands = CountDemands(row);
    // A curve has degree + arcs control points: at least as many as are needed, and here at most
    // as many as are known. Ten points with free passings, degree 5 and mostArcs 8 give 1 to 5
    // arcs.
    const int known = row.CountPoints() + demands.derivatives, needed = demands.held + demands.derivatives;
    const int degree = std::clamp(how.degree, 1, Geom_BSplineCurve::MaxDegree());
    std::optional<VEXFitted> best;
    std::optional<VEXError> failure;
    // Points that lie in one place tell less than they seem to: then a lower degree must do.
    for (int used = std::min(degree, known - 1); !best && used > 0; --used) {
      const int least = std::max(1, needed - used);
      // Tangents within the row may take nearly all control points: then there are more arcs than allowed, for the
      // points.
      const bool leavesEnough = how.mostArcs >= needed + demands.within / 2 - used;
      const int allowed = leavesEnough ? how.mostArcs : 2 * needed;
      const int most = std::max(least, std::min(allowed, known - used));
      for (int arcs = least; arcs > 0; arcs = arcs == most ? 0 : MoreArcs(arcs, most)) {
        try {
          // A further arc may make it worse, so the nearest curve is kept and not the last.
          if (VEXFitted fit = Follower(row, how, used).Fit(arcs); !best || fit.deviation < best->deviation)
            best = std::move(fit);
        } catch (const VEXError& error) {
          failure = error;
        }
        if (best && best->deviation <= how.tolerance)
          break;
      }
    }
    if (!best)
      throw VEXError(*failure);
    ComeNearer(*best, row, how, degree, std::max(1, needed - degree));
    if (best->knots.degree < degree)
      VEXChangeDegree(*best, degree);
    return *best;
  });
}
