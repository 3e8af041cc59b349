#include <GeomAdaptor_Surface.hxx>

#include <array>
#include <map>

#include "VEXBandedLeastSquares.h"
#include "VEXKernelGuard.h"
#include "VEXNearestOnSurface.h"
#include "VEXPatch.h"
#include "VEXSplineApproximation.h"

namespace {

VEXMathVector FromOrigin(const VEXMathPoint& point) { return point - VEXMathPoint(); }

/// What a derivative at a border counts at a distance from there, of which it ends within the reach.
double Fade(double t, double reach) {
  const double s = t / reach;
  return reach == 1 ? t * (1 - t) * (1 - t) : s < 1 ? t * std::pow(1 - s, 3) : 0;
}

/// Where two neighbours contradict each other at a corner, the borders win, and the surface soon is tangent again: how
/// much of the contradiction is left at a part of a side from there.
double LeftOfCorner(double distance) {
  const double s = distance / 0.1;
  return s < 1 ? std::pow(1 - s * s, 3) : 0;
}

/// How much of two borders across from each other is gone on average where they run in other parameters: a polynomial,
/// as that needs no knots of its own.
class GoneOfBoth {
public:
  GoneOfBoth() = default; // as much as of their parameters
  /// Exactly: also with what the polynomial misses. Tangents wouldn't bear the corners of that.
  GoneOfBoth(const std::array<double, 101>& one, const std::array<double, 101>& other, bool isExact) {
    VEXBandedLeastSquares system(4, 4, 1);
    const auto aheadAt = [&](std::size_t i) { return (one[i] + other[i]) / 2 - double(i) / 100; };
    for (std::size_t i = 1; i < 100; ++i) {
      const double t = double(i) / 100, most = t * (1 - t);
      system.Add(0, {most, most * t, most * t * t, most * t * t * t}, {aheadAt(i)});
    }
    _terms = system.Solve();
    if (isExact)
      for (std::size_t i = 1; i < 100; ++i)
        _missed[i] = aheadAt(i) - (GetSmooth(double(i) / 100) - double(i) / 100);
  }

  double At(double t) const {
    const auto i = static_cast<std::size_t>(std::clamp(t * 100, 0.0, 99.0));
    return GetSmooth(t) + std::lerp(_missed[i], _missed[i + 1], t * 100 - double(i));
  }
  /// At an end.
  double GetSpeed(bool atHigh) const {
    return atHigh ? 1 - (_terms[0] + _terms[1] + _terms[2] + _terms[3]) : 1 + _terms[0];
  }

private:
  double GetSmooth(double t) const {
    return t + t * (1 - t) * (_terms[0] + t * (_terms[1] + t * (_terms[2] + t * _terms[3])));
  }
  std::vector<double> _terms = {0, 0, 0, 0};
  std::array<double, 101> _missed = {};
};

/// Four borders of a patch: 0 at v = 0 and 1 at v = 1, both along u; 2 at u = 0 and 3 at u = 1, both along v. The lines
/// that join opposite borders make a first surface, in which lengths count, whatever the parameters; what it lacks in
/// tangency is added next to each border.
class Patch {
public:
  Patch(const VEXPatchSide sides[4], double width)
      : _rims{Rim{sides[0], false}, {sides[2], true}, {sides[3], true}, {sides[1], false}} {
    for (const int i : {0, 1}) {
      _corners[0][i] = FromOrigin(_rims[i].GetPoint(0));
      _corners[1][i] = FromOrigin(_rims[i].GetPoint(1));
    }
    for (Rim& rim : _rims) {
      for (const int end : {0, 1})
        rim.derivatives[end] = rim.GetDerivative(end);
      rim.length = rim.GetRoughLength();
    }
    const bool isOnlyMet = std::none_of(_rims, _rims + 4, [](const Rim& rim) { return bool(rim.side.inwards); });
    for (const int pair : {0, 1})
      if (const Rim& one = _rims[2 * pair], &other = _rims[2 * pair + 1];
          !one.side.isByLength || !other.side.isByLength)
        _gone[pair] = GoneOfBoth(one.MeasureGone(), other.MeasureGone(), isOnlyMet);
    for (int i = 0; i < 4; ++i) {
      const double across = (_rims[i < 2 ? 2 : 0].length + _rims[i < 2 ? 3 : 1].length) / 2;
      _rims[i].reach = std::clamp(std::min(4 * _rims[i].length, width) / (across + 1e-300), 1e-3, 1.0);
    }
    for (int i = 0; i < 4; ++i)
      for (const int end : {0, 1})
        _rims[i].lackAtEnds[end] = Lack(i, end);
    for (int i = 0; i < 4; ++i)
      FindLackSlopes(i);
  }

  /// The least sine of the angle between neighbouring borders.
  double GetSharpest() const {
    double least = 1;
    for (const int u : {0, 1})
      for (const int v : {0, 1}) {
        const VEXMathVector &one = _rims[v].derivatives[u], &other = _rims[2 + u].derivatives[v];
        least = std::min(least, (one ^ other).Norm() / (one.Norm() * other.Norm() + 1e-300));
      }
    return least;
  }

  VEXMathPoint Get(double u, double v) const {
    const Place &bottom = At(0, u), &top = At(1, u), &left = At(2, v), &right = At(3, v);
    const double a = _gone[0].At(u), b = _gone[1].At(v);
    const VEXMathVector lines =
        bottom.point * (1 - b) + top.point * b + left.point * (1 - a) + right.point * a - GetBetweenCorners(a, b);
    const double fromU[] = {_rims[2].Fade(u), -_rims[3].Fade(1 - u)},
                 fromV[] = {_rims[0].Fade(v), -_rims[1].Fade(1 - v)};
    VEXMathVector lack = bottom.lack * fromV[0] + top.lack * fromV[1] + left.lack * fromU[0] + right.lack * fromU[1];
    for (const int i : {0, 1})
      for (const int k : {0, 1})
        lack = lack - GetTwist(i, k, i == 0 ? u : 1 - u, k == 0 ? v : 1 - v) * (i == k ? 1 : -1);
    return VEXMathPoint() + lines + lack;
  }

  /// On which knots the patch is as exact as this, along u or v: those that its borders need.
  VEXSplineKnots FindKnots(bool alongU, double tolerance) const {
    const int rims[] = {alongU ? 0 : 2, alongU ? 1 : 3};
    // A slope may be off by a little.
    const double size = std::max((_corners[1][1] - _corners[0][0]).Norm(), (_corners[0][1] - _corners[1][0]).Norm());
    tolerance = std::min(tolerance, 1e-5 * std::max(size, _rims[0].length)); // its corners may lie on each other
    const double slopes = std::min(1.0, tolerance / (1e-5 * size));
    VEXFitSource source{12, {{0, 3}, {1, 3}}, [&](double at, int) {
                          std::vector<double> values;
                          for (const int rim : rims)
                            for (const VEXMathVector& value : {At(rim, at).point, At(rim, at).lack * slopes})
                              values.insert(values.end(), {value.x, value.y, value.z});
                          return values;
                        }};
    source.distance = [eval = source.eval](double at, const std::vector<double>& fitted) {
      const std::vector<double> real = eval(at, 0);
      double most = 0;
      for (std::size_t i = 0; i < real.size(); ++i)
        most = std::max(most, std::abs(real[i] - fitted[i]));
      return most;
    };
    for (const int rim : rims)
      for (const double joint : _rims[rim].side.joints)
        source.breaks.push_back({_rims[rim].Turn(joint), 0});
    std::vector<double> ends{_rims[alongU ? 2 : 0].reach, 1 - _rims[alongU ? 3 : 1].reach};
    for (const int rim : rims)
      ends.insert(ends.end(), {_rims[rim].slopeReaches[0], 1 - _rims[rim].slopeReaches[1]});
    for (const double end : ends)
      if (end > 0 && end < 1)
        source.breaks.push_back({end, 2});
    source.breaks = VEXSortBreaks(source.breaks);
    return VEXFitWithin(source, VEXFitKnots(5, source.breaks), tolerance, 60).knots;
  }

private:
  struct Rim {
    const VEXPatchSide& side;
    bool isTurned;
    VEXMathVector derivatives[2] = {}, lackAtEnds[2] = {}, lackSlopes[2] = {};
    double length = 0;
    double slopeReaches[2] = {1, 1}; // how far along it what its ends say of the corners counts
    double reach = 1; // how much of the way across its tangents bend: a short border would lift all of it

    double Fade(double t) const { return ::Fade(t, reach); }
    double Turn(double t) const { return isTurned ? 1 - t : t; }
    VEXMathPoint GetPoint(double t) const { return side.point(Turn(t)); }
    VEXMathVector GetDerivative(double t) const {
      const VEXMathVector own = side.derivative(Turn(t));
      return isTurned ? -own : own;
    }
    std::array<double, 101> MeasureGone() const {
      return VEXMeasureGone([this](double t) { return GetPoint(t); });
    }
    double GetRoughLength() const {
      constexpr int steps = 8;
      double sum = 0;
      for (int i = 0; i < steps; ++i)
        sum += GetPoint(double(i) / steps).DistanceTo(GetPoint((i + 1.0) / steps));
      return sum;
    }
  };
  struct Place {
    VEXMathVector point, lack;
  };

  VEXMathVector GetBetweenCorners(double u, double v) const {
    return (_corners[0][0] * (1 - u) + _corners[1][0] * u) * (1 - v) +
           (_corners[0][1] * (1 - u) + _corners[1][1] * u) * v;
  }

  /// What the lines lack to leave a border in the tangent plane of its surface: they are turned about the border.
  VEXMathVector Lack(int rim, double t) const {
    const Rim& own = _rims[rim];
    if (!own.side.inwards)
      return {0, 0, 0};
    const bool alongU = rim < 2, isEnd = rim % 2;
    const Rim &from = _rims[alongU ? 0 : 2], &to = _rims[alongU ? 1 : 3], &before = _rims[alongU ? 2 : 0],
              &behind = _rims[alongU ? 3 : 1];
    const auto corner = [&](int along, int across) {
      return alongU ? _corners[along][across] : _corners[across][along];
    };
    const double gone = _gone[alongU ? 0 : 1].At(t), speed = _gone[alongU ? 1 : 0].GetSpeed(isEnd);
    const VEXMathVector across = before.derivatives[isEnd] * (1 - gone) + behind.derivatives[isEnd] * gone +
                                 (to.GetPoint(t) - from.GetPoint(t) - (corner(0, 1) - corner(0, 0)) * (1 - gone) -
                                  (corner(1, 1) - corner(1, 0)) * gone) *
                                     speed;
    const VEXMathVector inwards = isEnd ? -across : across;
    VEXMathVector along = own.GetDerivative(t);
    along.Normalize();
    const double slide = inwards * along;
    const VEXMathVector wanted = along * slide + own.side.inwards(own.Turn(t)) * (inwards - along * slide).Norm();
    return isEnd ? inwards - wanted : wanted - inwards;
  }

  const Place& At(int rim, double t) const {
    auto [place, isNew] = _known[static_cast<std::size_t>(rim)].try_emplace(t);
    if (isNew) {
      const Rim& own = _rims[rim];
      place->second.point = FromOrigin(own.GetPoint(t));
      place->second.lack = Lack(rim, t) - own.lackAtEnds[0] * LeftOfCorner(t) - own.lackAtEnds[1] * LeftOfCorner(1 - t);
    }
    return place->second;
  }

  /// At its corners. Where a border turns at once it says nothing of what is farther away.
  void FindLackSlopes(int rim) {
    Rim& own = _rims[rim];
    constexpr int places = 16;
    double most = own.length / 1000; // less is no turn
    for (int i = 1; i < places; ++i)
      most = std::max(most, At(rim, double(i) / places).lack.Norm());
    for (const int end : {0, 1}) {
      const double step = end == 0 ? 1e-4 : -1e-4;
      own.lackSlopes[end] = (At(rim, end + step).lack * 4 - At(rim, end + 2 * step).lack) / (2 * step);
      own.slopeReaches[end] = std::min(1.0, 10 * most / (own.lackSlopes[end].Norm() + 1e-300));
    }
  }

  /// What the tangents at both borders of a corner count twice there. Each border tells it for itself: next to it its
  /// own opinion counts. A border that is only met takes what the other brings.
  VEXMathVector GetTwist(int atU, int atV, double fromU, double fromV) const {
    const Rim &alongU = _rims[atV], &alongV = _rims[2 + atU];
    const double both = fromU + fromV;
    if (!alongU.side.inwards || !alongV.side.inwards || both == 0)
      return {0, 0, 0};
    const double acrossU = alongV.Fade(fromU), acrossV = alongU.Fade(fromV);
    return (alongV.lackSlopes[atV] * (fromU * acrossU * std::min(acrossV, Fade(fromV, alongV.slopeReaches[atV]))) +
            alongU.lackSlopes[atU] * (fromV * acrossV * std::min(acrossU, Fade(fromU, alongU.slopeReaches[atU])))) /
           both;
  }

  Rim _rims[4];
  GoneOfBoth _gone[2];          // along u, along v
  VEXMathVector _corners[2][2]; // u, v
  mutable std::array<std::map<double, Place>, 4> _known;
};

} // namespace

std::array<double, 101> VEXMeasureGone(const std::function<VEXMathPoint(double)>& way) {
  std::array<double, 101> gone = {};
  VEXMathPoint before = way(0);
  for (std::size_t i = 1; i <= 100; ++i) {
    const VEXMathPoint next = way(double(i) / 100);
    gone[i] = gone[i - 1] + before.DistanceTo(next);
    before = next;
  }
  for (double& length : gone)
    length /= gone.back();
  return gone;
}

Handle(Geom_BSplineSurface) VEXMakePatch(const VEXPatchSide sides[4], const VEXMathPoint* through, double tolerance,
                                         bool mayLackNormals, double width) {
  const Patch patch(sides, width);
  if (!mayLackNormals && patch.GetSharpest() < 0.2)
    return {};
  const VEXSplineKnots u = patch.FindKnots(true, tolerance / 4), v = patch.FindKnots(false, tolerance / 4);
  const auto fit = [&](const std::function<gp_Pnt(double, double)>& points) { return VEXFitSurfaceOn(points, u, v); };
  const Handle(Geom_BSplineSurface) surface =
      fit([&](double atU, double atV) { return VEXToKernel(patch.Get(atU, atV)); });
  if (!through)
    return surface;
  // A bulge that leaves the borders and their tangency alone.
  const auto foot = VEXNearestOnSurface(new GeomAdaptor_Surface(surface)).Find(*through);
  const auto bulge = [](double t) { return t * t * (1 - t) * (1 - t); };
  const double most = bulge(foot.u) * bulge(foot.v);
  if (most < 1e-6) // too near to a border
    return {};
  const VEXMathVector missing = *through - patch.Get(foot.u, foot.v);
  return fit([&](double atU, double atV) {
    return VEXToKernel(patch.Get(atU, atV) + missing * (bulge(atU) * bulge(atV) / most));
  });
}
