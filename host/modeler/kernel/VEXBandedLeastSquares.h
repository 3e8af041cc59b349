#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "VEXError.h"

/// Equations that see `band` neighbouring unknowns each. Every one is turned into a triangle at once, which keeps the
/// precision that normal equations lose.
class VEXBandedLeastSquares {
public:
  VEXBandedLeastSquares(int unknowns, int band, int dimension)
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
        throw VEXError("There are too few points for so many control points");
      for (int d = 0; d < dimension; ++d)
        value[d] /= At(i, i);
    }
    return x;
  }

  int _n, _band, _dimension;
  std::vector<double> _triangle, _right; // of a line only what lies in the band, from the diagonal on
  std::vector<std::optional<std::vector<double>>> _known;
};
