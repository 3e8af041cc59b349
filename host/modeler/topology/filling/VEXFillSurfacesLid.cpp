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
};

constexpr int degree = 5;

/// Heights over a square, as a spline on even knots.
class Heights {
public:
  Heights(double x, double y, double size, int arcs) : _x(x), _y(y), _step(size / arcs), _n(arcs + degree) {
    _knots.degree = degree;
    for (int i = -degree; i <= arcs + degree; ++i) {
      _knots.at.push_back(i);
      _knots.times.push_back(1);
    }
  }

  /// As even as the samples allow.
  void Fit(const std::vector<Sample>& samples) {
    struct Equation {
      int first;
      std::vector<double> row;
      double value;
    };
    std::vector<Equation> equations;
    const int band = degree * _n + degree + 1;
    /// The control points from (i, j) on, by the products of what their rows and columns count.
    const auto add = [&](int i, int j, double value) {
      equations.push_back({std::min(i * _n + j, _n * _n - band), std::vector<double>(Size(band)), value});
      return [&row = equations.back().row, shift = i * _n + j - equations.back().first,
              this](const std::vector<double>& x, const std::vector<double>& y, double factor) {
        for (std::size_t k = 0; k < x.size(); ++k)
          for (std::size_t m = 0; m < y.size(); ++m)
            row[Size(shift) + k * Size(_n) + m] += factor * x[k] * y[m];
      };
    };
    for (const Sample& sample : samples) {
      const Weights x = At(sample.x - _x), y = At(sample.y - _y);
      add(x.first, y.first, sample.z)(x.value, y.value, 1);
      if (!sample.isTangent)
        continue;
      const double share = 0.2; // a slope counts less than a height, or gaps would open for it
      const auto slope = add(x.first, y.first, sample.slope * _step * share);
      slope(x.slope, y.value, share * sample.acrossX);
      slope(x.value, y.slope, share * sample.acrossY);
    }
    // The bends change as little as they may; where that leaves a choice, they are small.
    const std::vector<double> differences[] = {{1}, {-1, 1}, {1, -2, 1}, {-1, 3, -3, 1}};
    for (const auto& [a, b, share] :
         {std::tuple{3, 0, 1.0}, {2, 1, 3.0}, {1, 2, 3.0}, {0, 3, 1.0}, {2, 0, 1e-4}, {1, 1, 2e-4}, {0, 2, 1e-4}})
      for (int i = 0; i + a < _n; ++i)
        for (int j = 0; j + b < _n; ++j)
          add(i, j, 0)(differences[a], differences[b], 1e-5 * std::sqrt(share));
    std::stable_sort(equations.begin(), equations.end(),
                     [](const Equation& a, const Equation& b) { return a.first < b.first; });
    VEXBandedLeastSquares system(_n * _n, band, 1);
    for (Equation& one : equations)
      system.Add(one.first, std::move(one.row), {one.value});
    _poles = system.Solve();
  }

  double Get(double x, double y) const { return Sum(x, y, false, false); }
  double GetSlope(const Sample& at) const {
    return (Sum(at.x, at.y, true, false) * at.acrossX + Sum(at.x, at.y, false, true) * at.acrossY) / _step;
  }

  /// The parameters of the lid are the places in the plane.
  Handle(Geom_BSplineSurface) MakeSurface(const gp_Ax2& plane) const {
    TColgp_Array2OfPnt poles(1, _n, 1, _n);
    const double middle = (degree + 1) / 2.0 - degree; // of the knots that the first control point sees
    const gp_XYZ origin = plane.Location().XYZ(), x = plane.XDirection().XYZ(), y = plane.YDirection().XYZ(),
                 z = plane.Direction().XYZ();
    for (int i = 0; i < _n; ++i)
      for (int j = 0; j < _n; ++j)
        poles(i + 1, j + 1) = gp_Pnt(origin + (_x + (i + middle) * _step) * x + (_y + (j + middle) * _step) * y +
                                     _poles[Size(i * _n + j)] * z);
    VEXSplineKnots u = _knots, v = _knots;
    for (double& knot : u.at)
      knot = _x + knot * _step;
    for (double& knot : v.at)
      knot = _y + knot * _step;
    const Handle(Geom_BSplineSurface) surface =
        new Geom_BSplineSurface(poles, u.GetKnots(), v.GetKnots(), u.GetTimes(), v.GetTimes(), degree, degree);
    VEXOpen(surface);
    return surface;
  }

private:
  struct Weights {
    int first, unused;
    std::vector<double> value, slope;
  };
  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  Weights At(double distance) const {
    VEXSplineBasis basis(_knots);
    Weights weights;
    weights.value = basis.GetWeights(distance / _step, weights.first);
    weights.slope = basis.GetWeights(distance / _step, weights.unused, 1);
    return weights;
  }
  double Sum(double x, double y, bool slopeX, bool slopeY) const {
    const Weights inX = At(x - _x), inY = At(y - _y);
    double sum = 0;
    for (int i = 0; i <= degree; ++i)
      for (int j = 0; j <= degree; ++j)
        sum += (slopeX ? inX.slope : inX.value)[Size(i)] * (slopeY ? inY.slope : inY.value)[Size(j)] *
               _poles[Size((inX.first + i) * _n + inY.first + j)];
    return sum;
  }

  double _x, _y, _step;
  int _n;
  VEXSplineKnots _knots;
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

/// Rising borders cross each other, or themselves, when they are seen from above.
bool IsSimple(const std::vector<Sample>& samples) {
  const std::size_t n = samples.size();
  const auto left = [](const Sample& a, const Sample& b, const Sample& p) {
    return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x) > 0;
  };
  for (std::size_t i = 0; i < n; ++i)
    for (std::size_t k = i + 2; k < n; ++k) {
      const Sample &a = samples[i], &b = samples[i + 1], &c = samples[k], &d = samples[(k + 1) % n];
      if ((i > 0 || k + 1 < n) && left(a, b, c) != left(a, b, d) && left(c, d, a) != left(c, d, b))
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

/// What a corner asks for beyond what its side does: the borders that meet there tell how the surface rises.
gp_XY CornerAgainst(const VEXFillSide& side, bool atEnd, const VEXFillSide& next, const gp_Ax2& plane) {
  const gp_XYZ one = InPlane(plane, side.way.GetDerivative(atEnd)),
               other = InPlane(plane, next.way.GetDerivative(!atEnd));
  const double area = one.X() * other.Y() - one.Y() * other.X();
  if (std::abs(area) < 0.1 * one.Modulus() * other.Modulus())
    return {};
  const gp_XY rise((one.Z() * other.Y() - other.Z() * one.Y()) / area,
                   (one.X() * other.Z() - other.X() * one.Z()) / area);
  return rise - RiseAt(side, plane, atEnd);
}

std::vector<Sample> TakeSamples(const VEXFillSides& sides, const gp_Ax2& plane, double size, int arcs) {
  std::vector<Sample> samples;
  for (std::size_t k = 0; k < sides.size(); ++k) {
    const VEXFillSide& side = sides[k];
    gp_XY corners[2];
    if (side.isTangent && sides.size() > 1)
      for (const bool atEnd : {false, true})
        corners[atEnd] = CornerAgainst(side, atEnd, sides[(k + (atEnd ? 1 : sides.size() - 1)) % sides.size()], plane);
    const int n = std::max(8, static_cast<int>(4 * arcs * side.way.GetLength() / size));
    for (int i = 0; i < n; ++i) {
      const double ratio = (i + 0.5) / n;
      const VEXMathPoint at = ToPlane(plane, side.GetPoint(ratio));
      Sample& sample = samples.emplace_back(Sample{at.x, at.y, at.z});
      if (!side.isTangent)
        continue;
      const gp_XYZ along = InPlane(plane, side.way.GetDerivative(ratio));
      gp_XY across(-along.Y(), along.X());
      across.Normalize();
      const gp_XY rise =
          RiseAt(side, plane, ratio) + corners[0] * VEXLeftOfCorner(ratio) + corners[1] * VEXLeftOfCorner(1 - ratio);
      sample.isTangent = true;
      sample.acrossX = across.X();
      sample.acrossY = across.Y();
      sample.slope = rise * across;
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

} // namespace

VEXLid VEXFillOverPlane(const VEXFillSides& sides, const VEXMathPoint* through, double tolerance) {
  const gp_Ax2 plane = FindPlane(sides);
  if (std::any_of(sides.begin(), sides.end(), [&](const VEXFillSide& side) { return IsSteep(side, plane); }))
    return {};
  std::vector<Sample> samples = TakeSamples(sides, plane, 1, 0);
  if (!IsSimple(samples))
    return {};
  const auto [left, right] =
      std::minmax_element(samples.begin(), samples.end(), [](const Sample& a, const Sample& b) { return a.x < b.x; });
  const auto [low, high] =
      std::minmax_element(samples.begin(), samples.end(), [](const Sample& a, const Sample& b) { return a.y < b.y; });
  const double size = 1.2 * std::max(right->x - left->x, high->y - low->y), x = (left->x + right->x - size) / 2,
               y = (low->y + high->y - size) / 2;
  for (const int arcs : {8, 14, 24}) {
    samples = TakeSamples(sides, plane, size, arcs);
    const std::size_t onBorder = samples.size();
    if (through) {
      const VEXMathPoint at = ToPlane(plane, *through);
      samples.push_back({at.x, at.y, at.z});
    }
    Heights heights(x, y, size, arcs);
    heights.Fit(samples);
    double gap = 0, turn = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
      gap = std::max(gap, std::abs(heights.Get(samples[i].x, samples[i].y) - samples[i].z));
      if (i < onBorder && samples[i].isTangent)
        turn = std::max(turn, std::abs(heights.GetSlope(samples[i]) - samples[i].slope));
    }
    if (gap > tolerance || (turn > 1e-3 && arcs < 24))
      continue;
    VEXLid lid{heights.MakeSurface(plane), {}};
    for (const VEXFillSide& side : sides)
      lid.sides.push_back(Trace(side, plane, tolerance / 10));
    return lid;
  }
  return {};
}
