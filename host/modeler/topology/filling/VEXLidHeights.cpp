/*
 * Fits a lid as heights over a plane, a spline of degree 5 both ways whose control heights solve
 * one least-squares system. The constructor has LidEquations add a row for the height of each
 * sample, another for its slope where it is tangent, and weak rows that draw the bends towards
 * those of a Trend, a low polynomial fitted to the same samples. The solution becomes _poles,
 * which Sum evaluates for GetDeviation and IsBowl and which MakeSurface lifts into space. Weights
 * from an axis count in knot steps, so slopes have to be divided by the step.
 */
#include "VEXLidHeights.h"

#include <algorithm>
#include <numeric>

#include "VEXBandedLeastSquares.h"
#include "VEXKernel.h"
#include "VEXSplineCut.h"

namespace {

constexpr int lidDegree = 5;
std::size_t SizeOf(int i) { return static_cast<std::size_t>(i); }

} // namespace

VEXLidAxis::VEXLidAxis(double from, double size, int arcs)
    : from(from), step(size / arcs), poles(arcs + lidDegree), knots{lidDegree} {
  // With 4 arcs the knots run from -5 to 9, 15 in all, for 9 poles of degree 5. None is repeated
  // at the ends, so the outermost poles lie outside the rectangle.
  for (int i = -lidDegree; i <= arcs + lidDegree; ++i) {
    knots.at.push_back(i);
    knots.times.push_back(1);
  }
}

VEXLidAxis::Weights VEXLidAxis::At(double place) const {
  VEXSplineBasis basis(knots);
  Weights weights;
  weights.value = basis.GetWeights((place - from) / step, weights.first);
  weights.slope = basis.GetWeights((place - from) / step, weights.unused, 1);
  return weights;
}

// The mean of the five inner knots of a pole's span. With control points at these places a spline
// reproduces the place itself. Pole 0 lies at from - 2 * step, pole 2 at from.
double VEXLidAxis::GetPole(int i) const { return from + (i + (lidDegree + 1) / 2.0 - lidDegree) * step; }

VEXSplineKnots VEXLidAxis::GetKnots() const {
  VEXSplineKnots placed = knots;
  for (double& knot : placed.at)
    knot = from + knot * step;
  return placed;
}

namespace {

/// The polynomial that is nearest to the samples.
class Trend {
public:
  Trend(const VEXLidSamples& samples, int order, bool followsBends) : _order(order) {
    for (const VEXLidSample& sample : samples) {
      _x += sample.x / static_cast<double>(samples.size());
      _y += sample.y / static_cast<double>(samples.size());
    }
    // Places are scaled to between -1 and 1 about their mean, so that powers up to the fourth stay
    // comparable. Heights are divided by the same size, which leaves slopes as they are and
    // multiplies second derivatives by it.
    for (const VEXLidSample& sample : samples)
      _size = std::max({_size, std::abs(sample.x - _x), std::abs(sample.y - _y)});
    const int terms = (order + 1) * (order + 2) / 2;
    VEXBandedLeastSquares system(terms, terms, 1);
    for (const VEXLidSample& at : samples) {
      system.Add(0, GetRow(at.x, at.y, {{0, 0, 1}}), {at.z / _size});
      if (at.isTangent)
        system.Add(0, GetRow(at.x, at.y, {{1, 0, at.acrossX}, {0, 1, at.acrossY}}), {at.slope});
      if (at.isTangent && followsBends)
        system.Add(0, GetRow(at.x, at.y, GetWayAway(at)), {at.bend * _size});
    }
    for (std::size_t i = 0; i < SizeOf(terms); ++i) { // heights on a circle don't tell all
      std::vector<double> row(SizeOf(terms));
      // On a circle about the mean, x * x + y * y can't be told from a constant. These faint rows
      // settle such factors near zero and hardly move those that the samples fix.
      row[i] = 1e-3;
      system.Add(0, row, {0});
    }
    _factors = system.Solve();
  }

  /// A second derivative.
  double GetBend(double x, double y, int alongX, int alongY) const { return Sum(x, y, {{alongX, alongY, 1}}); }
  /// Whether all that is touched bends about as this does.
  bool IsFollowed(const VEXLidSamples& samples) const {
    // One sample that isn't tangent is enough to refuse, and so is a flat trend: most is 0 then,
    // and no difference is less than that.
    return std::all_of(samples.begin(), samples.end(), [&](const VEXLidSample& at) {
      const double most = std::abs(GetBend(at.x, at.y, 2, 0)) + std::abs(GetBend(at.x, at.y, 0, 2));
      return at.isTangent && std::abs(Sum(at.x, at.y, GetWayAway(at)) - at.bend) < 0.2 * most;
    });
  }

private:
  struct Derivative {
    int alongX, alongY;
    double share;
  };
  using Derivatives = std::vector<Derivative>;

  // The second derivative along the way that leads away. For (0.6, 0.8) the shares are 0.36, 0.96
  // and 0.64.
  static Derivatives GetWayAway(const VEXLidSample& at) {
    return {{2, 0, at.awayX * at.awayX}, {1, 1, 2 * at.awayX * at.awayY}, {0, 2, at.awayY * at.awayY}};
  }
  /// What the factors count in a sum of derivatives.
  std::vector<double> GetRow(double x, double y, const Derivatives& derivatives) const {
    const auto derive = [](double place, int power, int times) {
      double factor = 1;
      for (; times > 0; --times)
        factor *= power--;
      // Deriving a linear term twice leaves the factor 0 and the power -1; at place 0 that would
      // multiply zero by infinity.
      return factor == 0 ? 0 : factor * std::pow(place, power);
    };
    std::vector<double> row;
    for (int i = 0; i <= _order; ++i)
      for (int j = 0; i + j <= _order; ++j) {
        row.push_back(0);
        for (const auto& [alongX, alongY, share] : derivatives)
          row.back() += share * derive((x - _x) / _size, i, alongX) * derive((y - _y) / _size, j, alongY);
      }
    return row;
  }
  // Holds for second derivatives only, as one division by the size is what undoes the scaling for
  // these.
  double Sum(double x, double y, const Derivatives& seconds) const {
    const std::vector<double> row = GetRow(x, y, seconds);
    return std::inner_product(row.begin(), row.end(), _factors.begin(), 0.0) / _size;
  }

  int _order;
  double _x = 0, _y = 0, _size = 0;
  std::vector<double> _factors;
};

/// A paraboloid. Where all round the contour bends like that, its own bends tell more: else, as between roundings, they
/// say nothing of the lid.
Trend FindTrend(const VEXLidSamples& samples) {
  const Trend paraboloid(samples, 2, false);
  return paraboloid.IsFollowed(samples) ? Trend(samples, 4, true) : paraboloid;
}

/// What a lid's control points are to fulfil.
class LidEquations {
public:
  LidEquations(const VEXLidAxis& x, const VEXLidAxis& y) : _x(x), _y(y) {}

  void Follow(const VEXLidSample& sample) {
    const VEXLidAxis::Weights x = _x.At(sample.x), y = _y.At(sample.y);
    Add(x.first, y.first, {{x.value, y.value, 1}}, sample.z);
    if (!sample.isTangent)
      return;
    // Times a step, an error in slope counts like one in height: with full trust and steps of 2
    // the weight is 0.4, so a slope off by 0.1 costs as much as a gap of 0.04.
    const double weight = 0.2 * sample.trust * std::min(_x.step, _y.step); // or gaps would open for a slope
    Add(x.first, y.first,
        {{x.slope, y.value, weight * sample.acrossX / _x.step}, {x.value, y.slope, weight * sample.acrossY / _y.step}},
        weight * sample.slope);
  }

  void BendLike(const Trend& trend) {
    // On even knots, differences of control points are derivatives times the step, once for each
    // order.
    const std::vector<double> differences[] = {{1}, {-1, 1}, {1, -2, 1}};
    const double stretch = _y.step / _x.step;
    for (const auto& [a, b, share] : {std::tuple{2, 0, 1.0}, {1, 1, 2.0}, {0, 2, 1.0}}) {
      // The system squares its rows, hence the roots. The three weights keep the proportions of
      // the squared bends integrated over the plane, the mixed one counted twice. If a step in y
      // is four times one in x, the powers of stretch are 8, 2 and 0.5.
      const double weight = 2e-4 * std::sqrt(share) * std::pow(stretch, a - 0.5); // less, and waves would cost nothing
      for (int i = 0; i + a < _x.poles; ++i)
        for (int j = 0; j + b < _y.poles; ++j) {
          // The trend is read at the middle of the control points that a difference spans, so row
          // and value speak of the same place.
          const double bend = trend.GetBend(_x.GetPole(i) + a * _x.step / 2, _y.GetPole(j) + b * _y.step / 2, a, b);
          Add(i, j, {{differences[a], differences[b], weight}},
              weight * bend * std::pow(_x.step, a) * std::pow(_y.step, b));
        }
    }
  }

  /// As well as they all can be.
  std::vector<double> Solve() {
    // The system gets its rows by rising first control point. They are moved out of the list
    // below, so this can run just once.
    std::stable_sort(_equations.begin(), _equations.end(),
                     [](const Equation& a, const Equation& b) { return a.first < b.first; });
    VEXBandedLeastSquares system(_all, _band, 1);
    for (Equation& one : _equations)
      system.Add(one.first, std::move(one.row), {one.value});
    return system.Solve();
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

  /// For the control points from (i, j) on.
  void Add(int i, int j, std::initializer_list<Term> terms, double value) {
    // A row covers a band of consecutive control points, y running fastest, and near the end it
    // starts earlier to stay inside. With 8 by 8 points the band is 46 and no row starts after 18:
    // a difference along y from (7, 5) has place 61 and fills entries 43 to 45.
    const int place = i * _y.poles + j, first = std::min(place, _all - _band);
    std::vector<double> row(SizeOf(_band));
    for (const Term& term : terms)
      for (std::size_t k = 0; k < term.x.size(); ++k)
        for (std::size_t m = 0; m < term.y.size(); ++m)
          row[SizeOf(place - first) + k * SizeOf(_y.poles) + m] += term.factor * term.x[k] * term.y[m];
    _equations.push_back({first, std::move(row), value});
  }

  const VEXLidAxis &_x, &_y;
  const int _all = _x.poles * _y.poles, _band = lidDegree * _y.poles + lidDegree + 1;
  std::vector<Equation> _equations;
};

} // namespace

VEXLidHeights::VEXLidHeights(VEXLidAxis x, VEXLidAxis y, const VEXLidSamples& samples)
    : _x(std::move(x)), _y(std::move(y)) {
  // Built on the members, as the parameters have been moved from; the equations keep references to
  // them.
  LidEquations equations(_x, _y);
  for (const VEXLidSample& sample : samples)
    equations.Follow(sample);
  equations.BendLike(FindTrend(samples));
  _poles = equations.Solve();
}

VEXLidHeights::Deviation VEXLidHeights::GetDeviation(const VEXLidSamples& samples) const {
  Deviation worst;
  for (const VEXLidSample& at : samples) {
    worst.gap = std::max(worst.gap, std::abs(Sum(at.x, at.y, false, false) - at.z));
    if (at.isTangent)
      worst.lean = std::max(worst.lean, std::abs(GetSlope(at) - at.slope) * at.turn);
  }
  return worst;
}

bool VEXLidHeights::IsBowl(const VEXLidSamples& samples, double tolerance) const {
  // There must be at least one sample, since the first one starts the range.
  double x = 0, y = 0, low = samples[0].z, high = low;
  for (const VEXLidSample& at : samples) {
    x += at.x / static_cast<double>(samples.size());
    y += at.y / static_cast<double>(samples.size());
    low = std::min(low, at.z), high = std::max(high, at.z);
  }
  // Samples between 0 and 10 with a tolerance of 0.1 allow 5.1 more, so the lid may reach from
  // -5.1 to 15.1.
  const double allowed = (high - low) / 2 + tolerance;
  return std::any_of(samples.begin(), samples.end(), [&](const VEXLidSample& at) {
    for (const double share : {0.3, 0.6, 0.9}) { // of the way to the middle
      const double z = Sum(at.x + (x - at.x) * share, at.y + (y - at.y) * share, false, false);
      if (z < low - allowed || z > high + allowed)
        return true;
    }
    return false;
  });
}

Handle(Geom_BSplineSurface) VEXLidHeights::MakeSurface(const gp_Ax2& plane) const {
  TColgp_Array2OfPnt poles(1, _x.poles, 1, _y.poles);
  const gp_XYZ origin = plane.Location().XYZ(), x = plane.XDirection().XYZ(), y = plane.YDirection().XYZ(),
               z = plane.Direction().XYZ();
  // Each control point stands over its own place from GetPole; this is what makes the parameters
  // equal to the coordinates in the plane. The array of the kernel counts from 1.
  for (int i = 0; i < _x.poles; ++i)
    for (int j = 0; j < _y.poles; ++j)
      poles(i + 1, j + 1) =
          gp_Pnt(origin + _x.GetPole(i) * x + _y.GetPole(j) * y + _poles[SizeOf(i * _y.poles + j)] * z);
  const VEXSplineKnots u = _x.GetKnots(), v = _y.GetKnots();
  const Handle(Geom_BSplineSurface) surface =
      new Geom_BSplineSurface(poles, u.GetKnots(), v.GetKnots(), u.GetTimes(), v.GetTimes(), lidDegree, lidDegree);
  VEXOpen(surface);
  return surface;
}

double VEXLidHeights::GetSlope(const VEXLidSample& at) const {
  return Sum(at.x, at.y, true, false) * at.acrossX / _x.step + Sum(at.x, at.y, false, true) * at.acrossY / _y.step;
}

double VEXLidHeights::Sum(double x, double y, bool slopeX, bool slopeY) const {
  const VEXLidAxis::Weights inX = _x.At(x), inY = _y.At(y);
  double sum = 0;
  // Six by six control points bear on a place, in the same layout as in LidEquations::Add.
  for (int i = 0; i <= lidDegree; ++i)
    for (int j = 0; j <= lidDegree; ++j)
      sum += (slopeX ? inX.slope : inX.value)[SizeOf(i)] * (slopeY ? inY.slope : inY.value)[SizeOf(j)] *
             _poles[SizeOf((inX.first + i) * _y.poles + inY.first + j)];
  return sum;
}
