#include <gp_Ax2.hxx>

#include <algorithm>
#include <numeric>

#include "VEXBandedLeastSquares.h"
#include "VEXFillSurfaces.h"
#include "VEXKernel.h"
#include "VEXSplineCut.h"

namespace {

/// What a lid is to keep to, over the plane of the contour.
struct Sample {
  double x, y, z;
  bool isTangent = false;
  double acrossX = 0, acrossY = 0, slope = 0; // of the border in the plane, and how the lid is to rise that way
  double trust = 1;                           // in the slope
};

constexpr int degree = 5;
constexpr double steepestLean = 0.01; // of a lid against what it touches

/// A direction of a lid, on even knots.
struct LidAxis {
  struct Weights {
    int first, unused;
    std::vector<double> value, slope;
  };

  LidAxis(double from, double size, int arcs) : from(from), step(size / arcs), poles(arcs + degree), knots{degree} {
    for (int i = -degree; i <= arcs + degree; ++i) {
      knots.at.push_back(i);
      knots.times.push_back(1);
    }
  }
  Weights At(double place) const {
    VEXSplineBasis basis(knots);
    Weights weights;
    weights.value = basis.GetWeights((place - from) / step, weights.first);
    weights.slope = basis.GetWeights((place - from) / step, weights.unused, 1);
    return weights;
  }
  double GetPole(int i) const { return from + (i + (degree + 1) / 2.0 - degree) * step; }
  VEXSplineKnots GetKnots() const {
    VEXSplineKnots placed = knots;
    for (double& knot : placed.at)
      knot = from + knot * step;
    return placed;
  }

  double from, step;
  int poles;
  VEXSplineKnots knots;
};

/// How something bends along x, along both, and along y.
struct Bend {
  double xx, xy, yy;
};

/// Of the paraboloid that is nearest to the samples.
Bend FindBend(const std::vector<Sample>& samples) {
  const Sample& origin = samples.front();
  double size = 0;
  for (const Sample& sample : samples)
    size = std::max({size, std::abs(sample.x - origin.x), std::abs(sample.y - origin.y)});
  VEXBandedLeastSquares system(6, 6, 1);
  for (const Sample& sample : samples) {
    const double x = (sample.x - origin.x) / size, y = (sample.y - origin.y) / size;
    const double toX = sample.acrossX, toY = sample.acrossY;
    system.Add(0, {x * x / 2, x * y, y * y / 2, x, y, 1}, {sample.z / size});
    if (sample.isTangent)
      system.Add(0, {x * toX, x * toY + y * toX, y * toY, toX, toY, 0}, {sample.slope});
  }
  for (std::size_t i = 0; i < 3; ++i) { // heights on a circle don't tell the bend
    std::vector<double> row(6);
    row[i] = 1e-3;
    system.Add(0, row, {0});
  }
  const std::vector<double> found = system.Solve();
  return {found[0] / size, found[1] / size, found[2] / size};
}

/// Heights over a rectangle, as a spline.
class Heights {
public:
  Heights(LidAxis x, LidAxis y) : _x(std::move(x)), _y(std::move(y)) {}

  /// As even as the samples allow.
  void Fit(const std::vector<Sample>& samples) {
    std::vector<Equation> equations;
    for (const Sample& sample : samples)
      Follow(sample, equations);
    BendEvenly(FindBend(samples), equations);
    std::stable_sort(equations.begin(), equations.end(),
                     [](const Equation& a, const Equation& b) { return a.first < b.first; });
    VEXBandedLeastSquares system(CountPoles(), CountNeighbours(), 1);
    for (Equation& one : equations)
      system.Add(one.first, std::move(one.row), {one.value});
    _poles = system.Solve();
  }

  struct Deviation {
    double gap = 0, lean = 0;
  };
  Deviation GetDeviation(const std::vector<Sample>& samples) const {
    Deviation worst;
    for (const Sample& at : samples) {
      worst.gap = std::max(worst.gap, std::abs(Sum(at.x, at.y, false, false) - at.z));
      if (at.isTangent)
        worst.lean = std::max(worst.lean, std::abs(GetSlope(at) - at.slope));
    }
    return worst;
  }

  /// The parameters of the lid are the places in the plane.
  Handle(Geom_BSplineSurface) MakeSurface(const gp_Ax2& plane) const {
    TColgp_Array2OfPnt poles(1, _x.poles, 1, _y.poles);
    const gp_XYZ origin = plane.Location().XYZ(), x = plane.XDirection().XYZ(), y = plane.YDirection().XYZ(),
                 z = plane.Direction().XYZ();
    for (int i = 0; i < _x.poles; ++i)
      for (int j = 0; j < _y.poles; ++j)
        poles(i + 1, j + 1) =
            gp_Pnt(origin + _x.GetPole(i) * x + _y.GetPole(j) * y + _poles[Size(i * _y.poles + j)] * z);
    const VEXSplineKnots u = _x.GetKnots(), v = _y.GetKnots();
    const Handle(Geom_BSplineSurface) surface =
        new Geom_BSplineSurface(poles, u.GetKnots(), v.GetKnots(), u.GetTimes(), v.GetTimes(), degree, degree);
    VEXOpen(surface);
    return surface;
  }

private:
  struct Equation {
    int first;
    std::vector<double> row;
    double value;
  };
  struct Term { // control points count the product of what their rows and columns do
    const std::vector<double>&x, &y;
    double factor;
  };

  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  int CountPoles() const { return _x.poles * _y.poles; }
  int CountNeighbours() const { return degree * _y.poles + degree + 1; }

  /// Of the control points from (i, j) on.
  Equation Equate(int i, int j, std::initializer_list<Term> terms, double value) const {
    const int place = i * _y.poles + j, first = std::min(place, CountPoles() - CountNeighbours());
    std::vector<double> row(Size(CountNeighbours()));
    for (const Term& term : terms)
      for (std::size_t k = 0; k < term.x.size(); ++k)
        for (std::size_t m = 0; m < term.y.size(); ++m)
          row[Size(place - first) + k * Size(_y.poles) + m] += term.factor * term.x[k] * term.y[m];
    return {first, std::move(row), value};
  }

  void Follow(const Sample& sample, std::vector<Equation>& equations) const {
    const LidAxis::Weights x = _x.At(sample.x), y = _y.At(sample.y);
    equations.push_back(Equate(x.first, y.first, {{x.value, y.value, 1}}, sample.z));
    if (!sample.isTangent)
      return;
    const double weight = 0.2 * sample.trust * std::min(_x.step, _y.step); // or gaps would open for a slope
    equations.push_back(Equate(
        x.first, y.first,
        {{x.slope, y.value, weight * sample.acrossX / _x.step}, {x.value, y.slope, weight * sample.acrossY / _y.step}},
        weight * sample.slope));
  }

  /// As near to one bend everywhere as may be.
  void BendEvenly(const Bend& bend, std::vector<Equation>& equations) const {
    const std::vector<double> differences[] = {{1}, {-1, 1}, {1, -2, 1}};
    const double stretch = _y.step / _x.step;
    for (const auto& [a, b, share, wanted] : {std::tuple{2, 0, 1.0, bend.xx * _x.step * _x.step},
                                              {1, 1, 2.0, bend.xy * _x.step * _y.step},
                                              {0, 2, 1.0, bend.yy * _y.step * _y.step}}) {
      const double weight = 2e-4 * std::sqrt(share) * std::pow(stretch, a - 0.5); // less, and waves would cost nothing
      for (int i = 0; i + a < _x.poles; ++i)
        for (int j = 0; j + b < _y.poles; ++j)
          equations.push_back(Equate(i, j, {{differences[a], differences[b], weight}}, weight * wanted));
    }
  }

  double GetSlope(const Sample& at) const {
    return Sum(at.x, at.y, true, false) * at.acrossX / _x.step + Sum(at.x, at.y, false, true) * at.acrossY / _y.step;
  }
  double Sum(double x, double y, bool slopeX, bool slopeY) const {
    const LidAxis::Weights inX = _x.At(x), inY = _y.At(y);
    double sum = 0;
    for (int i = 0; i <= degree; ++i)
      for (int j = 0; j <= degree; ++j)
        sum += (slopeX ? inX.slope : inX.value)[Size(i)] * (slopeY ? inY.slope : inY.value)[Size(j)] *
               _poles[Size((inX.first + i) * _y.poles + inY.first + j)];
    return sum;
  }

  LidAxis _x, _y;
  std::vector<double> _poles;
};

/// The plane that the contour encloses the largest area in, with its middle.
gp_Ax2 FindPlane(const VEXFillSides& sides) {
  std::vector<gp_XYZ> points;
  for (const VEXFillSide& side : sides)
    for (int i = 0; i < 20; ++i)
      points.push_back(VEXToKernel(side.GetPoint(i / 20.0)).XYZ());
  const gp_XYZ middle = std::accumulate(points.begin(), points.end(), gp_XYZ()) / static_cast<double>(points.size());
  gp_XYZ normal;
  for (std::size_t i = 0; i < points.size(); ++i)
    normal += (points[i] - middle) ^ (points[(i + 1) % points.size()] - middle);
  const gp_XYZ along = VEXToKernel(sides[0].end).XYZ() - VEXToKernel(sides[0].start).XYZ();
  if (normal.Modulus() < 1e-12)
    throw VEXError("The contour of a filling surface encloses nothing");
  const gp_Dir up(normal);
  return (up.XYZ() ^ along).Modulus() > 1e-9 * (1 + along.Modulus()) ? gp_Ax2(middle, up, along) : gp_Ax2(middle, up);
}

VEXMathPoint ToPlane(const gp_Ax2& plane, const VEXMathPoint& point) {
  const gp_Vec from(plane.Location(), VEXToKernel(point));
  return {from * plane.XDirection(), from * plane.YDirection(), from * plane.Direction()};
}

/// Rising borders cross each other, or themselves, when they are seen from above. Next to a corner no border crosses
/// the next, though they may leave it in one direction. There are as many samples on each side.
bool IsSimple(const std::vector<Sample>& samples, std::size_t sides) {
  const std::size_t n = samples.size(), ofSide = n / sides;
  const auto areBesideCorner = [&](std::size_t i, std::size_t k) {
    const std::size_t near = ofSide / 4, one = (i + near) % n, other = (k + near) % n;
    return one / ofSide == other / ofSide && one % ofSide < 2 * near && other % ofSide < 2 * near;
  };
  // Whether p and q lie on two sides of the line through a and b: what lies on it doesn't cross it.
  const auto parts = [](const Sample& a, const Sample& b, const Sample& p, const Sample& q) {
    const double x = b.x - a.x, y = b.y - a.y;
    const auto sideOf = [&](const Sample& at) {
      const double toX = at.x - a.x, toY = at.y - a.y, area = x * toY - y * toX;
      return std::abs(area) < 1e-9 * std::hypot(x, y) * std::hypot(toX, toY) ? 0 : area;
    };
    return sideOf(p) * sideOf(q) < 0;
  };
  for (std::size_t i = 0; i < n; ++i)
    for (std::size_t k = i + 2; k < n; ++k) {
      const Sample &a = samples[i], &b = samples[i + 1], &c = samples[k], &d = samples[(k + 1) % n];
      if ((i > 0 || k + 1 < n) && !areBesideCorner(i, k) && parts(a, b, c, d) && parts(c, d, a, b))
        return false;
    }
  return true;
}

gp_XYZ InPlane(const gp_Ax2& plane, const VEXMathVector& vector) {
  const gp_Vec v = VEXToKernel(vector);
  return {v * plane.XDirection(), v * plane.YDirection(), v * plane.Direction()};
}

/// How what a side touches rises along x and y.
gp_XY RiseAt(const VEXFillSide& side, const gp_Ax2& plane, double ratio) {
  const gp_XYZ normal = InPlane(plane, side.way.Leave(ratio).normal);
  return {-normal.X() / normal.Z(), -normal.Y() / normal.Z()};
}

bool IsSteep(const VEXFillSide& side, const gp_Ax2& plane) {
  for (int i = 0; side.isTangent && i <= 20; ++i) {
    const gp_XYZ along = InPlane(plane, side.way.GetDerivative(i / 20.0));
    if (std::abs(InPlane(plane, side.way.Leave(i / 20.0).normal).Z()) < 0.2 ||
        std::hypot(along.X(), along.Y()) < 0.1 * along.Modulus())
      return true;
  }
  return false;
}

/// Borders that meet at an angle tell how the surface lies at their corner.
std::optional<VEXMathVector> FindNormal(const VEXFillSide& side, const VEXFillSide& next) {
  const VEXMathVector one = side.way.GetDerivative(1), other = next.way.GetDerivative(0), normal = one ^ other;
  if (!(normal.Norm() > 0.1 * one.Norm() * other.Norm()))
    return {};
  return normal / normal.Norm();
}

/// Whether a lid can go on from what a side touches, if it does: it neither stands upright nor turns at once, so the
/// borders at both corners have to lie in the tangent planes there.
bool CanFollow(const VEXFillSides& sides, std::size_t i, const gp_Ax2& plane) {
  const VEXFillSide &side = sides[i], &before = sides[(i + sides.size() - 1) % sides.size()],
                    &next = sides[(i + 1) % sides.size()];
  const auto agrees = [&](double ratio, const std::optional<VEXMathVector>& normal) {
    return !normal || (side.way.Leave(ratio).normal ^ *normal).Norm() <= steepestLean;
  };
  return !side.isTangent ||
         (!IsSteep(side, plane) && agrees(0, FindNormal(before, side)) && agrees(1, FindNormal(side, next)));
}

/// How many arcs of a lid a side runs through.
double CountArcs(const VEXFillSide& side, const gp_Ax2& plane, const LidAxis& x, const LidAxis& y) {
  constexpr int steps = 20;
  double arcs = 0;
  VEXMathPoint before = ToPlane(plane, side.GetPoint(0));
  for (int i = 1; i <= steps; ++i) {
    const VEXMathPoint next = ToPlane(plane, side.GetPoint(double(i) / steps));
    arcs += std::hypot((next.x - before.x) / x.step, (next.y - before.y) / y.step,
                       (next.z - before.z) / std::max(x.step, y.step));
    before = next;
  }
  return arcs;
}

/// What a slope counts: little next to a corner, where the borders tell it. A lid that had to follow both would wave.
double GetTrust(double arcsFromCorner) { return std::pow(std::min(1.0, arcsFromCorner / 3), 3); }

std::vector<Sample> TakeSamples(const VEXFillSides& sides, const gp_Ax2& plane, const LidAxis& x, const LidAxis& y) {
  std::vector<Sample> samples;
  for (std::size_t k = 0; k < sides.size(); ++k) {
    const VEXFillSide &side = sides[k], &before = sides[(k + sides.size() - 1) % sides.size()],
                      &next = sides[(k + 1) % sides.size()];
    const bool beginsAtCorner = FindNormal(before, side).has_value(), endsAtCorner = FindNormal(side, next).has_value();
    const double arcs = CountArcs(side, plane, x, y);
    const int n = std::max(8, static_cast<int>(4 * arcs));
    for (int i = 0; i < n; ++i) {
      const double ratio = (i + 0.5) / n;
      const VEXMathPoint at = ToPlane(plane, side.GetPoint(ratio));
      Sample& sample = samples.emplace_back(Sample{at.x, at.y, at.z});
      if (!side.isTangent)
        continue;
      const gp_XYZ along = InPlane(plane, side.way.GetDerivative(ratio));
      gp_XY across(-along.Y(), along.X());
      across.Normalize();
      sample.isTangent = true;
      sample.acrossX = across.X();
      sample.acrossY = across.Y();
      sample.slope = RiseAt(side, plane, ratio) * across;
      if (beginsAtCorner)
        sample.trust = GetTrust(ratio * arcs);
      if (endsAtCorner)
        sample.trust = std::min(sample.trust, GetTrust((1 - ratio) * arcs));
    }
  }
  return samples;
}

/// The way of a side in the plane.
Handle(Geom2d_BSplineCurve) Trace(const VEXFillSide& side, const gp_Ax2& plane, double tolerance) {
  const auto at = [&](double ratio) {
    const VEXMathPoint point = ToPlane(plane, side.GetPoint(ratio));
    return std::vector{point.x, point.y};
  };
  VEXFitSource source{2,
                      {},
                      [&](double ratio, int) { return at(ratio); },
                      [&](double ratio, const std::vector<double>& fitted) {
                        const std::vector<double> real = at(ratio);
                        return std::hypot(real[0] - fitted[0], real[1] - fitted[1]);
                      }};
  source.breaks = VEXSortBreaks(side.way.GetBreaks());
  return VEXMakeSpline2d(VEXFitWithin(source, VEXFitKnots(5, {{0, 3}, {1, 3}}), tolerance, 100));
}

struct Arcs {
  int x, y;
};

/// The first of these lids that will do; the last may lean away a little.
VEXLid Cover(const gp_Ax2& plane, const VEXFillSides& sides, const VEXMathPoint* through, double tolerance, bool square,
             std::initializer_list<Arcs> choice) {
  for (std::size_t i = 0; i < sides.size(); ++i)
    if (!CanFollow(sides, i, plane))
      return {};
  const LidAxis endless(0, 1e300, 1);
  std::vector<Sample> samples = TakeSamples(sides, plane, endless, endless);
  if (!IsSimple(samples, sides.size()))
    return {};
  const auto [left, right] =
      std::minmax_element(samples.begin(), samples.end(), [](const Sample& a, const Sample& b) { return a.x < b.x; });
  const auto [low, high] =
      std::minmax_element(samples.begin(), samples.end(), [](const Sample& a, const Sample& b) { return a.y < b.y; });
  double width = 1.2 * (right->x - left->x), depth = 1.2 * (high->y - low->y);
  if (square)
    width = depth = std::max(width, depth);
  const double x = (left->x + right->x - width) / 2, y = (low->y + high->y - depth) / 2;
  for (const Arcs& arcs : choice) {
    const LidAxis alongX(x, width, arcs.x), alongY(y, depth, arcs.y);
    samples = TakeSamples(sides, plane, alongX, alongY);
    if (through) {
      const VEXMathPoint at = ToPlane(plane, *through);
      samples.push_back({at.x, at.y, at.z});
    }
    Heights heights(alongX, alongY);
    heights.Fit(samples);
    const auto [gap, lean] = heights.GetDeviation(samples);
    if (!square && gap > 20 * tolerance) // too far for more arcs to help
      return {};
    if (gap > tolerance || lean > (&arcs == choice.end() - 1 ? steepestLean : 5e-4))
      continue;
    VEXLid lid{heights.MakeSurface(plane), {}};
    for (const VEXFillSide& side : sides)
      lid.sides.push_back(Trace(side, plane, tolerance / 10));
    return lid;
  }
  return {};
}

/// The plane to which what the sides touch is least steep. Along x it bends most.
std::optional<gp_Ax2> FindPlaneOfBend(const VEXFillSides& sides) {
  std::vector<gp_XYZ> normals;
  for (const VEXFillSide& side : sides)
    for (int i = 0; side.isTangent && i <= 20; ++i)
      normals.push_back(
          VEXToKernel(side.way.GetDerivative(i / 20.0) ^ side.way.Leave(i / 20.0).away).XYZ().Normalized());
  gp_XYZ up, across;
  for (const gp_XYZ& one : normals)
    for (const gp_XYZ& other : normals)
      if (const gp_XYZ apart = one - other; apart.Modulus() > across.Modulus())
        up = one + other, across = apart;
  const gp_Ax2 own = FindPlane(sides);
  if (across.Modulus() < 0.1 || std::abs(up * own.Direction().XYZ()) < 0.5) // or it would be seen edge on
    return {};
  return gp_Ax2(own.Location(), up, across);
}

} // namespace

VEXLid VEXFillOverPlane(const VEXFillSides& sides, const VEXMathPoint* through, double tolerance) {
  return Cover(FindPlane(sides), sides, through, tolerance, true, {{8, 8}, {14, 14}, {24, 24}});
}

VEXFillSides VEXMeetWhereNoLidFollows(const VEXFillSides& sides) {
  const gp_Ax2 plane = FindPlane(sides);
  VEXFillSides looser = sides;
  for (std::size_t i = 0; i < sides.size(); ++i)
    looser[i].isTangent = sides[i].isTangent && CanFollow(sides, i, plane);
  return looser;
}

VEXLid VEXFillOverBend(const VEXFillSides& sides, const VEXMathPoint* through, double tolerance) {
  const std::optional<gp_Ax2> plane = FindPlaneOfBend(sides);
  return plane ? Cover(*plane, sides, through, tolerance, false, {{100, 14}, {400, 14}}) : VEXLid();
}
