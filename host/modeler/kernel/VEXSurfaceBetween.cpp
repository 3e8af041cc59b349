/*
 * Makes a surface of its own from the part of a B-spline surface that four curves in (u, v)
 * enclose. The curves are measured by length and put in order around the part; a blend of them
 * then maps a rectangle of parameters onto it. If the part is itself a rectangle, it is cut out of
 * the surface; otherwise the map is checked for folds and handed to VEXReparametrized with the
 * places where the borders turn. Patch tells its sides by their index, so the borders must have
 * gone through GoAround first.
 */
#include "VEXSurfaceBetween.h"

#include <Geom2dAdaptor_Curve.hxx>
#include <TColStd_Array1OfReal.hxx>

#include <algorithm>
#include <array>
#include <unordered_map>

#include "VEXKernelGuard.h"
#include "VEXReparametrized.h"
#include "VEXSplineCut.h"

namespace {

/// A curve in (u, v) by ratios of its length. Its own parameters may run slower and slower towards an end, as those of
/// a curve do that was projected where the surface turns away: no fit follows them.
class Border {
public:
  explicit Border(const Handle(Geom2d_Curve) & curve) : _curve(curve) {
    const Geom2dAdaptor_Curve adaptor(curve);
    TColStd_Array1OfReal knots(1, adaptor.NbIntervals(GeomAbs_C3) + 1);
    adaptor.Intervals(knots, GeomAbs_C3);
    // AddNodes goes on from the last node, so the first must stand before the loop and the knots
    // must follow in rising order.
    _nodes = {{knots.First(), 0, GetSpeed(knots.First())}};
    for (int i = 2; i <= knots.Upper(); ++i)
      AddNodes(knots(i), 0);
  }

  /// Whoever looks at a grid of points comes by the same places again and again.
  gp_XY At(double ratio) const {
    // Places are kept by the ratio on the curve's own way, not by the one asked for. What is known
    // thus stays valid after Reverse.
    const double at = _isReversed ? 1 - ratio : ratio;
    const auto [known, isNew] = _known.try_emplace(at);
    if (isNew)
      known->second = _curve->Value(GetParam(at)).XY();
    return known->second;
  }
  void Reverse() { _isReversed = !_isReversed; }
  /// Corners and sudden turns, as ratios.
  std::vector<VEXFitBreak> GetBreaks() const {
    std::vector<VEXFitBreak> breaks;
    const Geom2dAdaptor_Curve adaptor(_curve);
    // Bounds of C1 intervals are corners and get 0, those of C2 intervals get 1. A corner breaks
    // C2 as well and so comes up in both rounds. The ends of the curve are left out by the limits
    // of the inner loop.
    for (const auto& [shape, continuity] : {std::pair(GeomAbs_C1, 0), {GeomAbs_C2, 1}}) {
      TColStd_Array1OfReal bounds(1, adaptor.NbIntervals(shape) + 1);
      adaptor.Intervals(bounds, shape);
      for (int i = 2; i < bounds.Upper(); ++i) {
        // The nodes were set at the C3 intervals, whose bounds take in those of C1 and C2, so the
        // first node not before the bound gives its length. If rounding lets none match, the last
        // node stands in.
        const auto node =
            std::find_if(_nodes.begin(), _nodes.end() - 1, [&](const Node& one) { return one.param >= bounds(i); });
        const double ratio = node->length / _nodes.back().length;
        breaks.push_back({_isReversed ? 1 - ratio : ratio, continuity});
      }
    }
    return breaks;
  }

private:
  struct Node {
    double param, length, speed;
  };

  double GetSpeed(double param) const {
    gp_Pnt2d p;
    gp_Vec2d way;
    _curve->D1(param, p, way);
    return way.Magnitude();
  }
  /// Up to a parameter, so densely that the speed changes little in between.
  void AddNodes(double to, int depth) {
    const Node from = _nodes.back();
    const double middle = (from.param + to) / 2, speed = GetSpeed(to), step = to - from.param;
    // Halves the step while the speeds at its ends differ by over 5% of the greater: 1 and 0.9 do,
    // 1 and 0.96 do not. Where the speed falls to 0 this ratio may never settle, hence the limit
    // of 20 halvings. The first half must be done before the second, which starts from the node it
    // leaves behind.
    if (depth < 20 && std::abs(speed - from.speed) > 0.05 * std::max(speed, from.speed)) {
      AddNodes(middle, depth + 1);
      return AddNodes(to, depth + 1);
    }
    double length = 0; // by Gauss
    // Three places with weights that add up to 2, scaled by half the step. A constant speed of 3
    // over a step of 0.5 gives 2 * 0.25 * 3 = 1.5.
    for (const auto& [place, weight] : {std::pair(0.0, 8.0 / 9), {-std::sqrt(0.6), 5.0 / 9}, {std::sqrt(0.6), 5.0 / 9}})
      length += weight * step / 2 * GetSpeed(middle + place * step / 2);
    _nodes.push_back({to, from.length + length, speed});
  }
  double GetParam(double ratio) const {
    const double length = ratio * _nodes.back().length;
    // The search leaves out the first and the last node. So the result has a node before it, and a
    // length past all others still ends in the last step.
    const auto next = std::lower_bound(_nodes.begin() + 1, _nodes.end() - 1, length,
                                       [](const Node& node, double at) { return node.length < at; });
    const Node &a = *(next - 1), &b = *next;
    const double step = b.length - a.length, t = step > 0 ? std::clamp((length - a.length) / step, 0.0, 1.0) : 0;
    // The cubic below needs the slope of the parameter over the length, which is 1 / speed.
    // Without speed at an end there is none, and a straight line has to do.
    if (a.speed <= 0 || b.speed <= 0)
      return a.param + t * (b.param - a.param);
    const double s = 1 - t; // a cubic with the slopes of both ends
    return a.param * s * s * (1 + 2 * t) + b.param * t * t * (1 + 2 * s) + step * s * t * (s / a.speed - t / b.speed);
  }

  Handle(Geom2d_Curve) _curve;
  std::vector<Node> _nodes;
  bool _isReversed = false;
  mutable std::unordered_map<double, gp_XY> _known; // places, by ratio
};
using Borders = std::vector<Border>;

/// Around the part against the clock, from the one that runs most along u.
Borders GoAround(Borders left, const gp_XY& size) {
  // Relative to the ranges of the surface, so that neither coordinate drowns the other. Where u
  // spans 100 and v spans 1, a gap of 1 in u counts 0.01, but one of 1 in v counts 1.
  const auto distance = [&size](const gp_XY& a, const gp_XY& b) {
    return std::hypot((a.X() - b.X()) / size.X(), (a.Y() - b.Y()) / size.Y());
  };
  Borders around = {left.back()};
  left.pop_back();
  while (!left.empty()) {
    // The ends need not meet exactly: the border with the nearest end comes next, turned round if
    // that is its far end.
    const gp_XY end = around.back().At(1);
    const auto toNearerEnd = [&](const Border& one) {
      return std::min(distance(one.At(0), end), distance(one.At(1), end));
    };
    const auto next = std::min_element(
        left.begin(), left.end(), [&](const Border& a, const Border& b) { return toNearerEnd(a) < toNearerEnd(b); });
    if (distance(next->At(1), end) < distance(next->At(0), end))
      next->Reverse();
    around.push_back(*next);
    left.erase(next);
  }
  // Twice the area within the chords, 20 to a border, of which just the sign matters: positive is
  // against the clock. To turn the way round, both the list and each border must be reversed, else
  // the end of one would no longer meet the start of the next.
  double area = 0;
  for (const Border& border : around)
    for (int i = 0; i < 20; ++i)
      area += border.At(i / 20.0).Crossed(border.At((i + 1) / 20.0));
  if (area < 0) {
    std::reverse(around.begin(), around.end());
    for (Border& border : around)
      border.Reverse();
  }
  const auto alongU = [](const Border& border) { return border.At(1).X() - border.At(0).X(); };
  // Rotating keeps the cycle. Around an upright rectangle the gains in u are its width, 0, minus
  // its width and 0, so the lower side comes first and becomes the bottom of the patch.
  std::rotate(around.begin(),
              std::max_element(around.begin(), around.end(),
                               [&](const Border& a, const Border& b) { return alongU(a) < alongU(b); }),
              around.end());
  return around;
}

/// The plane part between four borders, blended from them.
class Patch {
public:
  explicit Patch(const Borders& around)
      : _bottom(around[0]), _right(around[1]), _top(around[2]),
        _left(around[3]), _corners{_bottom.At(0), _bottom.At(1), _top.At(1), _top.At(0)} {}

  /// The corners lie about here in parameters of the whole; where they lie on one line, the borders do.
  std::array<double, 2> GetRange(int coordinate) const { // 1 u, 2 v
    const auto middle = [&](int a, int b) {
      return (_corners[std::size_t(a)].Coord(coordinate) + _corners[std::size_t(b)].Coord(coordinate)) / 2;
    };
    // For u the middles of the left and of the right corners, for v those of the lower and of the
    // upper ones.
    const std::array range =
        coordinate == 1 ? std::array{middle(0, 2), middle(1, 3)} : std::array{middle(0, 1), middle(2, 3)};
    double low = range[0], high = range[0];
    for (const Border* border : {&_bottom, &_right, &_top, &_left})
      for (int i = 0; i <= 20; ++i) {
        const double at = border->At(i / 20.0).Coord(coordinate);
        low = std::min(low, at), high = std::max(high, at);
      }
    // Corners that span no more than 1% of what the borders reach, or that run backwards, give no
    // usable scale. If they span 0.05 while the borders go from -5 to 5, the range is -5 to 5, as
    // 0.05 is below 0.1.
    return range[1] - range[0] > 0.01 * (high - low) ? range : std::array{low, high};
  }
  // A Coons patch: the blend between bottom and top plus the one between left and right. Each of
  // them already contains the corners, so their bilinear blend is taken off once. Top and left run
  // back, hence 1 - s and 1 - t.
  gp_XY At(double s, double t) const {
    return _bottom.At(s) * (1 - t) + _top.At(1 - s) * t + _left.At(1 - t) * (1 - s) + _right.At(t) * s -
           (_corners[0] * ((1 - s) * (1 - t)) + _corners[1] * (s * (1 - t)) + _corners[2] * ((1 - s) * t) +
            _corners[3] * (s * t));
  }
  /// Whether it covers no place twice.
  bool IsFlat() const {
    constexpr int n = 20;
    for (int i = 0; i < n; ++i)
      for (int j = 0; j < n; ++j) {
        // The cross product of a cell's diagonals is twice its signed area. As the borders go
        // against the clock, it must be positive; 0 or less means that the cell is folded or has
        // collapsed.
        const gp_XY from = At(double(i) / n, double(j) / n), to = At((i + 1.0) / n, (j + 1.0) / n);
        if ((to - from).Crossed(At(double(i) / n, (j + 1.0) / n) - At((i + 1.0) / n, double(j) / n)) <= 0)
          return false;
      }
    return true;
  }
  /// Whether it is the rectangle of its own ranges.
  bool IsRectangle(const gp_XY& size) const {
    const auto u = GetRange(1), v = GetRange(2);
    const auto isNear = [&](const gp_XY& at, double atU, double atV) {
      return std::abs(at.X() - atU) <= 1e-9 * size.X() && std::abs(at.Y() - atV) <= 1e-9 * size.Y();
    };
    for (int i = 0; i <= 20; ++i) {
      const gp_XY bottom = _bottom.At(i / 20.0), right = _right.At(i / 20.0), top = _top.At(i / 20.0),
                  left = _left.At(i / 20.0);
      // Each border is tested in the one coordinate that it should keep constant. The other is
      // compared with itself, for how a border runs along its line does not matter.
      if (!isNear(bottom, bottom.X(), v[0]) || !isNear(top, top.X(), v[1]) || !isNear(left, u[0], left.Y()) ||
          !isNear(right, u[1], right.Y()))
        return false;
    }
    return true;
  }
  std::vector<VEXFitBreak> GetBreaks(bool alongU) const {
    std::vector<VEXFitBreak> breaks = (alongU ? _bottom : _right).GetBreaks();
    // The top and the left are measured from their own start, which lies at the far end of this
    // direction: a break at 0.3 of the top is at 0.7 along u.
    for (const VEXFitBreak& one : (alongU ? _top : _left).GetBreaks())
      breaks.push_back({1 - one.at, one.continuity});
    return breaks;
  }

private:
  Border _bottom, _right, _top, _left; // one after the other, so that the latter two run back
  // Stays behind the borders, because the constructor fills it from them and members are set in
  // the order of their declaration.
  std::array<gp_XY, 4> _corners;       // at (0, 0), (1, 0), (0, 1), (1, 1)
};

} // namespace

VEXFittedSurface VEXSurfaceBetween(const Handle(Geom_BSplineSurface) & surface,
                                   const std::vector<Handle(Geom2d_Curve)>& borders, double tolerance, double useless,
                                   int extraDegree) {
  if (borders.size() != 4)
    throw VEXError("A part of a surface lies between four curves");
  return VEXGuard([&] {
    double uLow, uHigh, vLow, vHigh;
    surface->Bounds(uLow, uHigh, vLow, vHigh);
    const gp_XY size(uHigh - uLow, vHigh - vLow);
    Borders all;
    for (const Handle(Geom2d_Curve) & curve : borders)
      all.emplace_back(curve);
    const Patch patch(GoAround(all, size));
    const std::array<double, 2> u = patch.GetRange(1), v = patch.GetRange(2);
    // Comes before the test for folds, as a cut needs neither the blend nor a fit.
    if (patch.IsRectangle(size))
      return VEXFittedSurface{VEXCut(surface, u.data(), v.data()), 0};
    if (!patch.IsFlat())
      throw VEXError("The part between these curves would be folded");
    const auto place = [&](double atU, double atV) {
      // Parameters of the new surface go back to ratios for the blend. The blend may end up
      // slightly outside the old surface, where it must not be asked, so the place is brought back
      // into its bounds.
      const gp_XY at = patch.At((atU - u[0]) / (u[1] - u[0]), (atV - v[0]) / (v[1] - v[0]));
      return gp_Pnt2d(std::clamp(at.X(), uLow, uHigh), std::clamp(at.Y(), vLow, vHigh));
    };
    const auto range = [&](const std::array<double, 2>& bounds, bool alongU) {
      VEXPointSurface::Range made{bounds[0], bounds[1], patch.GetBreaks(alongU)};
      // Breaks come as ratios and are wanted as parameters: 0.25 in a range from 2 to 6 becomes 3.
      for (VEXFitBreak& one : made.breaks)
        one.at = bounds[0] + one.at * (bounds[1] - bounds[0]);
      return made;
    };
    return VEXReparametrized(surface, place, range(u, true), range(v, false), tolerance, useless, extraDegree);
  });
}
