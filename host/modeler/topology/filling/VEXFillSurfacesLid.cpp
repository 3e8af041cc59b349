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

/// A direction of a lid, on even knots.
struct Axis {
  struct Weights {
    int first, unused;
    std::vector<double> value, slope;
  };

  Axis(double from, double size, int arcs) : from(from), step(size / arcs), poles(arcs + degree), knots{degree} {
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

/// Heights over a rectangle, as a spline.
class Heights {
public:
  Heights(Axis x, Axis y) : _x(std::move(x)), _y(std::move(y)) {}

  /// As even as the samples allow.
  void Fit(const std::vector<Sample>& samples) {
    struct Equation {
      int first;
      std::vector<double> row;
      double value;
    };
    std::vector<Equation> equations;
    const int all = _x.poles * _y.poles, band = degree * _y.poles + degree + 1;
    /// The control points from (i, j) on, by the products of what their rows and columns count.
    const auto add = [&](int i, int j, double value) {
      const int place = i * _y.poles + j;
      equations.push_back({std::min(place, all - band), std::vector<double>(Size(band)), value});
      return [&row = equations.back().row, shift = place - equations.back().first,
              this](const std::vector<double>& x, const std::vector<double>& y, double factor) {
        for (std::size_t k = 0; k < x.size(); ++k)
          for (std::size_t m = 0; m < y.size(); ++m)
            row[Size(shift) + k * Size(_y.poles) + m] += factor * x[k] * y[m];
      };
    };
    const double step = std::min(_x.step, _y.step), stretch = _y.step / _x.step;
    for (const Sample& sample : samples) {
      const Axis::Weights x = _x.At(sample.x), y = _y.At(sample.y);
      add(x.first, y.first, sample.z)(x.value, y.value, 1);
      if (!sample.isTangent)
        continue;
      const double share = 0.2; // a slope counts less than a height, or gaps would open for it
      const auto slope = add(x.first, y.first, sample.slope * step * share);
      slope(x.slope, y.value, share * sample.acrossX * step / _x.step);
      slope(x.value, y.slope, share * sample.acrossY * step / _y.step);
    }
    // The bends change as little as they may; where that leaves a choice, they are small.
    const std::vector<double> differences[] = {{1}, {-1, 1}, {1, -2, 1}, {-1, 3, -3, 1}};
    for (const auto& [a, b, share] :
         {std::tuple{3, 0, 1.0}, {2, 1, 3.0}, {1, 2, 3.0}, {0, 3, 1.0}, {2, 0, 10.0}, {1, 1, 20.0}, {0, 2, 10.0}})
      for (int i = 0; i + a < _x.poles; ++i)
        for (int j = 0; j + b < _y.poles; ++j)
          add(i, j, 0)(differences[a], differences[b], 1e-5 * std::sqrt(share) * std::pow(stretch, a - 0.5));
    std::stable_sort(equations.begin(), equations.end(),
                     [](const Equation& a, const Equation& b) { return a.first < b.first; });
    VEXBandedLeastSquares system(all, band, 1);
    for (Equation& one : equations)
      system.Add(one.first, std::move(one.row), {one.value});
    _poles = system.Solve();
  }

  double Get(double x, double y) const { return Sum(x, y, false, false); }
  double GetSlope(const Sample& at) const {
    return Sum(at.x, at.y, true, false) * at.acrossX / _x.step + Sum(at.x, at.y, false, true) * at.acrossY / _y.step;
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
  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  double Sum(double x, double y, bool slopeX, bool slopeY) const {
    const Axis::Weights inX = _x.At(x), inY = _y.At(y);
    double sum = 0;
    for (int i = 0; i <= degree; ++i)
      for (int j = 0; j <= degree; ++j)
        sum += (slopeX ? inX.slope : inX.value)[Size(i)] * (slopeY ? inY.slope : inY.value)[Size(j)] *
               _poles[Size((inX.first + i) * _y.poles + inY.first + j)];
    return sum;
  }

  Axis _x, _y;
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
  const auto left = [](const Sample& a, const Sample& b, const Sample& p) {
    return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x) > 0;
  };
  for (std::size_t i = 0; i < n; ++i)
    for (std::size_t k = i + 2; k < n; ++k) {
      const Sample &a = samples[i], &b = samples[i + 1], &c = samples[k], &d = samples[(k + 1) % n];
      if ((i > 0 || k + 1 < n) && !areBesideCorner(i, k) && left(a, b, c) != left(a, b, d) &&
          left(c, d, a) != left(c, d, b))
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

/// Where the contour crosses a sharp edge, its borders ask for a surface that stands much steeper than all beside it.
bool CrossesSharpEdge(const VEXFillSide& side, const VEXFillSide& next, const gp_Ax2& plane) {
  if (!side.isTangent || !next.isTangent)
    return false;
  const gp_XYZ normal =
      InPlane(plane, side.way.GetDerivative(1)).Normalized() ^ InPlane(plane, next.way.GetDerivative(0)).Normalized();
  const double beside = std::min(std::abs(InPlane(plane, side.way.Leave(1).normal).Z()),
                                 std::abs(InPlane(plane, next.way.Leave(0).normal).Z()));
  return normal.Modulus() > 0.1 && std::abs(normal.Z()) < 0.8 * beside * normal.Modulus();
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

/// How many arcs of a lid a side runs through.
double CountArcs(const VEXFillSide& side, const gp_Ax2& plane, const Axis& x, const Axis& y) {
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

std::vector<Sample> TakeSamples(const VEXFillSides& sides, const gp_Ax2& plane, const Axis& x, const Axis& y) {
  std::vector<Sample> samples;
  for (std::size_t k = 0; k < sides.size(); ++k) {
    const VEXFillSide& side = sides[k];
    gp_XY corners[2];
    if (side.isTangent && sides.size() > 1)
      for (const bool atEnd : {false, true})
        corners[atEnd] = CornerAgainst(side, atEnd, sides[(k + (atEnd ? 1 : sides.size() - 1)) % sides.size()], plane);
    const int n = std::max(8, static_cast<int>(4 * CountArcs(side, plane, x, y)));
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

struct Arcs {
  int x, y;
};

/// The first of these lids that will do; the last may lean away a little.
VEXLid Cover(const gp_Ax2& plane, const VEXFillSides& sides, const VEXMathPoint* through, double tolerance, bool square,
             std::initializer_list<Arcs> choice) {
  if (std::any_of(sides.begin(), sides.end(), [&](const VEXFillSide& side) { return IsSteep(side, plane); }))
    return {};
  for (std::size_t i = 0; i < sides.size(); ++i)
    if (CrossesSharpEdge(sides[i], sides[(i + 1) % sides.size()], plane))
      return {};
  const Axis endless(0, 1e300, 1);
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
    const Axis alongX(x, width, arcs.x), alongY(y, depth, arcs.y);
    samples = TakeSamples(sides, plane, alongX, alongY);
    const std::size_t onBorder = samples.size();
    if (through) {
      const VEXMathPoint at = ToPlane(plane, *through);
      samples.push_back({at.x, at.y, at.z});
    }
    Heights heights(alongX, alongY);
    heights.Fit(samples);
    double gap = 0, turn = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
      gap = std::max(gap, std::abs(heights.Get(samples[i].x, samples[i].y) - samples[i].z));
      if (i < onBorder && samples[i].isTangent)
        turn = std::max(turn, std::abs(heights.GetSlope(samples[i]) - samples[i].slope));
    }
    if (!square && gap > 20 * tolerance) // too far for more arcs to help
      return {};
    if (gap > tolerance || (turn > 1e-3 && &arcs != choice.end() - 1))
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

VEXFillSides VEXMeetSteepSides(VEXFillSides sides) {
  const gp_Ax2 plane = FindPlane(sides);
  for (VEXFillSide& side : sides)
    side.isTangent = side.isTangent && !IsSteep(side, plane);
  return sides;
}

VEXLid VEXFillOverBend(const VEXFillSides& sides, const VEXMathPoint* through, double tolerance) {
  const std::optional<gp_Ax2> plane = FindPlaneOfBend(sides);
  return plane ? Cover(*plane, sides, through, tolerance, false, {{100, 14}, {400, 14}}) : VEXLid();
}
