#include "VEXSplineFit.h"

#include <PLib.hxx>
#include <math_Gauss.hxx>

#include <algorithm>
#include <numeric>
#include <optional>

#include "VEXKernelGuard.h"

std::vector<double> VEXFitParameters(const VEXSplineKnots& knots) {
  std::vector<double> at;
  const int n = knots.degree + 3;
  for (std::size_t arc = 0; arc + 1 < knots.at.size(); ++arc)
    for (int k = 0; k < n; ++k) { // denser towards the knots, where a polynomial strays most
      const double ratio = (1 - std::cos(M_PI * (k + 0.5) / n)) / 2;
      at.push_back(knots.at[arc] + ratio * (knots.at[arc + 1] - knots.at[arc]));
    }
  return at;
}

std::vector<std::vector<double>> VEXEndPoles(const VEXSplineKnots& knots, bool atEnd,
                                             const std::vector<std::vector<double>>& derivatives) {
  const int number = static_cast<int>(derivatives.size());
  if (number > std::min(knots.degree + 1, knots.CountPoles()))
    throw VEXError("More is asked of the ends of a curve than its control points can give");
  VEXSplineBasis basis(knots);
  std::vector<std::vector<double>> poles;
  for (int k = 0; k < number; ++k) { // a derivative sees one control point more than the one before
    int first;
    const std::vector<double> weights = basis.GetWeights(atEnd ? knots.at.back() : knots.at.front(), first, k);
    const auto weight = [&](int i) { return atEnd ? weights.rbegin()[i] : weights[static_cast<std::size_t>(i)]; };
    std::vector<double> pole = derivatives[static_cast<std::size_t>(k)];
    for (std::size_t d = 0; d < pole.size(); ++d) {
      for (int i = 0; i < k; ++i)
        pole[d] -= weight(i) * poles[static_cast<std::size_t>(i)][d];
      pole[d] /= weight(k);
    }
    poles.push_back(std::move(pole));
  }
  return poles;
}

void VEXTakeWeightsIn(std::vector<std::vector<double>>& derivatives, const std::vector<double>& weights) {
  for (std::size_t k = derivatives.size(); k-- > 0;) {
    std::vector<double> product(derivatives[k].size());
    for (std::size_t i = 0; i <= k; ++i)
      for (std::size_t d = 0; d < product.size(); ++d)
        product[d] += PLib::Bin(static_cast<int>(k), static_cast<int>(i)) * weights[k - i] * derivatives[i][d];
    product.push_back(weights[k]);
    derivatives[k] = product;
  }
}

namespace {

/// Equations that see `band` neighbouring unknowns each. Every one is turned into a triangle at once, which keeps the
/// precision that normal equations lose.
class BandedLeastSquares {
public:
  BandedLeastSquares(int unknowns, int band, int dimension)
      : _n(unknowns), _band(band), _dimension(dimension), _triangle(Size(_n * _band)), _right(Size(_n * _dimension)),
        _known(Size(_n)) {}

  void SetKnown(int i, const std::vector<double>& value) { _known[Size(i)] = value; }
  bool IsKnown(int i) const { return _known[Size(i)].has_value(); }

  /// Takes what is known to the right side.
  void Reduce(int first, std::vector<double>& row, std::vector<double>& value) const {
    for (int k = 0; k < _band; ++k)
      if (const auto& known = _known[Size(first + k)]; known && row[Size(k)] != 0) {
        for (int d = 0; d < _dimension; ++d)
          value[Size(d)] -= row[Size(k)] * (*known)[Size(d)];
        row[Size(k)] = 0;
      }
  }

  /// The first unknowns must not fall from one equation to the next.
  void Add(int first, std::vector<double> row, std::vector<double> value) {
    Reduce(first, row, value);
    for (int k = 0; k < _band; ++k) {
      if (row[Size(k)] == 0)
        continue;
      double* const line = &_triangle[Size((first + k) * _band)];
      const double length = std::hypot(line[0], row[Size(k)]), cosine = line[0] / length, sine = row[Size(k)] / length;
      const auto turn = [&](double& a, double& b) {
        const double was = a;
        a = cosine * was + sine * b;
        b = cosine * b - sine * was;
      };
      for (int m = 0; k + m < _band; ++m)
        turn(line[m], row[Size(k + m)]);
      for (int d = 0; d < _dimension; ++d)
        turn(_right[Size((first + k) * _dimension + d)], value[Size(d)]);
    }
  }

  std::vector<double> Solve() const { return SolveUpper(_right, _dimension, true); }

  /// How the unknowns move for one unit of force along an equation.
  std::vector<double> GetResponse(int first, const std::vector<double>& row) const {
    std::vector<double> force(Size(_n));
    std::copy(row.begin(), row.end(), force.begin() + first);
    for (int i = 0; i < _n; ++i) {
      if (IsKnown(i)) {
        force[Size(i)] = 0;
        continue;
      }
      force[Size(i)] /= At(i, i);
      for (int j = i + 1; j < std::min(_n, i + _band); ++j)
        force[Size(j)] -= At(i, j) * force[Size(i)];
    }
    return SolveUpper(force, 1, false);
  }

private:
  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  double At(int i, int j) const { return _triangle[Size(i * _band + j - i)]; }

  std::vector<double> SolveUpper(std::vector<double> x, int dimension, bool withKnown) const {
    for (int i = _n - 1; i >= 0; --i) {
      double* const value = &x[Size(i * dimension)];
      if (IsKnown(i)) {
        if (withKnown)
          std::copy_n(_known[Size(i)]->begin(), dimension, value);
        else
          std::fill_n(value, dimension, 0.0);
        continue;
      }
      for (int j = i + 1; j < std::min(_n, i + _band); ++j)
        if (const double factor = At(i, j); factor != 0 && !IsKnown(j))
          for (int d = 0; d < dimension; ++d)
            value[d] -= factor * x[Size(j * dimension + d)];
      if (std::abs(At(i, i)) < 1e-14)
        throw VEXError("There are too few points for a curve with so many control points");
      for (int d = 0; d < dimension; ++d)
        value[d] /= At(i, i);
    }
    return x;
  }

  int _n, _band, _dimension;
  std::vector<double> _triangle, _right; // of a line only what lies in the band, from the diagonal on
  std::vector<std::optional<std::vector<double>>> _known;
};

struct Equation {
  int first;
  std::vector<double> row, value;
};

/// Values at an end with all derivatives up to some order fix its control points. The others are returned.
std::vector<VEXHeldValue> FixEnds(const VEXSplineKnots& knots, std::vector<VEXHeldValue> held,
                                  BandedLeastSquares& system) {
  const int last = knots.CountPoles() - 1;
  for (const bool atEnd : {false, true}) {
    std::vector<std::vector<double>> derivatives;
    const auto next = [&](const VEXHeldValue& one) {
      return one.at == (atEnd ? knots.at.back() : knots.at.front()) &&
             one.derivative == static_cast<int>(derivatives.size());
    };
    while (std::any_of(held.begin(), held.end(), next)) {
      const auto one = std::find_if(held.begin(), held.end(), next);
      derivatives.push_back(one->value);
      held.erase(one);
    }
    int pole = atEnd ? last : 0;
    for (const std::vector<double>& value : VEXEndPoles(knots, atEnd, derivatives)) {
      if (system.IsKnown(pole))
        throw VEXError("More is asked of the ends of a curve than its control points can give");
      system.SetKnown(pole, value);
      pole += atEnd ? -1 : 1;
    }
  }
  return held;
}

/// Moves the solution as little as the equations allow until it also has the held values.
void Impose(const std::vector<Equation>& held, const BandedLeastSquares& system, int dimension,
            std::vector<double>& poles) {
  const int n = static_cast<int>(held.size());
  std::vector<std::vector<double>> responses;
  for (const Equation& one : held)
    responses.push_back(system.GetResponse(one.first, one.row));
  math_Matrix effects(1, n, 1, n);
  for (int a = 1; a <= n; ++a)
    for (int b = 1; b <= n; ++b) {
      const Equation& one = held[static_cast<std::size_t>(a - 1)];
      effects(a, b) = std::inner_product(one.row.begin(), one.row.end(),
                                         responses[static_cast<std::size_t>(b - 1)].begin() + one.first, 0.0);
    }
  const math_Gauss solver(effects);
  if (!solver.IsDone())
    throw VEXError("The values that a curve is to take contradict each other");
  for (int d = 0; d < dimension; ++d) {
    math_Vector missing(1, n), forces(1, n);
    for (int a = 1; a <= n; ++a) {
      const Equation& one = held[static_cast<std::size_t>(a - 1)];
      missing(a) = one.value[static_cast<std::size_t>(d)];
      for (std::size_t k = 0; k < one.row.size(); ++k)
        missing(a) -=
            one.row[k] * poles[(static_cast<std::size_t>(one.first) + k) * static_cast<std::size_t>(dimension) +
                               static_cast<std::size_t>(d)];
    }
    solver.Solve(missing, forces);
    for (std::size_t i = 0; i * static_cast<std::size_t>(dimension) < poles.size(); ++i)
      for (int a = 1; a <= n; ++a)
        poles[i * static_cast<std::size_t>(dimension) + static_cast<std::size_t>(d)] +=
            forces(a) * responses[static_cast<std::size_t>(a - 1)][i];
  }
}

} // namespace

std::vector<double> VEXFitPoles(const VEXSplineKnots& knots, int dimension, const std::vector<double>& at,
                                const std::vector<double>& values, const std::vector<VEXHeldValue>& held) {
  return VEXGuard([&] {
    VEXSplineBasis basis(knots);
    BandedLeastSquares system(knots.CountPoles(), knots.degree + 1, dimension);
    std::vector<Equation> imposed;
    for (const VEXHeldValue& one : FixEnds(knots, held, system)) {
      Equation equation{0, {}, one.value};
      equation.row = basis.GetWeights(one.at, equation.first, one.derivative);
      imposed.push_back(equation);
    }
    for (std::size_t i = 0; i < at.size(); ++i) {
      int first;
      std::vector<double> row = basis.GetWeights(at[i], first);
      const auto value = values.begin() + static_cast<std::ptrdiff_t>(i) * dimension;
      system.Add(first, std::move(row), {value, value + dimension});
    }
    std::vector<double> poles = system.Solve();
    if (!imposed.empty()) {
      for (Equation& equation : imposed) // forces act on what may still move
        system.Reduce(equation.first, equation.row, equation.value);
      Impose(imposed, system, dimension, poles);
    }
    std::for_each(poles.begin(), poles.end(), VEXFinite);
    return poles;
  });
}
