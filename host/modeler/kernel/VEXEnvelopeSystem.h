#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "VEXError.h"
#include "VEXNumberPair.h"

/// Symmetric, positive equations for points, of which each one sees only those from some earlier one on. They are
/// factorized once, for any number of right sides.
class VEXEnvelopeSystem {
public:
  explicit VEXEnvelopeSystem(std::vector<int> first) : _first(std::move(first)) { // that each point sees
    int length = 0;
    for (int point = 0; point < GetCount(); ++point) {
      _starts.push_back(length - 3 * _first[Size(point)]);
      length += 3 * GetWidth(point);
    }
    _values.resize(Size(length));
  }

  using Block = std::array<double, 9>; // row by row

  void Add(int point, int other, const Block& values) { // the other one is no later
    const Rows<double> rows = GetRows(_values.data(), point, other);
    for (std::size_t i = 0; i < 9; ++i)
      rows[i / 3][i % 3] += values[i];
  }

  void Factorize() {
    for (int point = 0; point < GetCount(); ++point)
      for (int other = _first[Size(point)]; other <= point; ++other) {
        const Rows<double> own = GetRows(_values.data(), point, other);
        const Rows<const double> its = GetRows<const double>(_values.data(), other, other);
        const auto products = Multiply(own, its, 3 * (other - std::max(_first[Size(point)], _first[Size(other)])));
        for (std::size_t i = 0; i < 3; ++i)
          for (std::size_t j = 0; j < 3 && (other < point || j <= i); ++j) {
            double& value = own[i][j];
            value -= products[i][j];
            for (std::size_t k = 0; k < j; ++k)
              value -= own[i][k] * its[j][k];
            value = other < point || j < i ? value * its[j][j] : GetInverseRoot(value);
          }
      }
  }

  std::vector<double> Solve(std::vector<double> x) const {
    for (int point = 0; point < GetCount(); ++point) {
      const Rows<const double> rows = GetRows(_values.data(), point, point);
      double* const own = &x[Size(3 * point)];
      const auto products = Multiply(rows, std::array<const double*, 1>{own}, 3 * (point - _first[Size(point)]));
      for (std::size_t i = 0; i < 3; ++i) {
        own[i] -= products[i][0];
        for (std::size_t k = 0; k < i; ++k)
          own[i] -= rows[i][k] * own[k];
        own[i] *= rows[i][i];
      }
    }
    for (int point = GetCount() - 1; point >= 0; --point) {
      const Rows<const double> rows = GetRows(_values.data(), point, point);
      double* const own = &x[Size(3 * point)];
      const double c = own[2] *= rows[2][2];
      const double b = own[1] = (own[1] - rows[2][1] * c) * rows[1][1];
      const double a = own[0] = (own[0] - rows[2][0] * c - rows[1][0] * b) * rows[0][0];
      for (int k = 3 * (_first[Size(point)] - point); k < 0; ++k)
        own[k] -= rows[0][k] * a + rows[1][k] * b + rows[2][k] * c;
    }
    return x;
  }

private:
  template <class Number> using Rows = std::array<Number*, 3>;

  int GetCount() const { return static_cast<int>(_first.size()); }
  int GetWidth(int point) const { return 3 * (point + 1 - _first[Size(point)]); }
  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  /// The rows of a point, from where they tell of another one.
  template <class Number> Rows<Number> GetRows(Number* values, int point, int other) const {
    Number* const start = values + _starts[Size(point)] + 3 * other;
    return {start, start + GetWidth(point), start + 2 * GetWidth(point)};
  }

  static double GetInverseRoot(double value) {
    if (!(value > 0))
      throw VEXError("The equations of a surface have no single solution");
    return 1 / std::sqrt(value);
  }

  /// The products of three rows with others, each of so many numbers before these places. Two numbers at once, and all
  /// products together, take a third of the time that they take one by one.
  template <class Number, std::size_t others>
  static std::array<std::array<double, others>, 3> Multiply(const Rows<Number>& rows,
                                                            const std::array<const double*, others>& with, int n) {
    const auto read = [](const double* from) { return VEXNumberPair{from[0], from[1]}; };
    VEXNumberPair sums[3][others] = {};
    int k = -n;
    if (n % 2 != 0) {
      for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 0; j < others; ++j)
          sums[i][j][0] = rows[i][k] * with[j][k];
      ++k;
    }
    for (; k < 0; k += 2) {
      const VEXNumberPair own[] = {read(rows[0] + k), read(rows[1] + k), read(rows[2] + k)};
      for (std::size_t j = 0; j < others; ++j) {
        const VEXNumberPair its = read(with[j] + k);
        for (std::size_t i = 0; i < 3; ++i)
          sums[i][j] += own[i] * its;
      }
    }
    std::array<std::array<double, others>, 3> products;
    for (std::size_t i = 0; i < 3; ++i)
      for (std::size_t j = 0; j < others; ++j)
        products[i][j] = sums[i][j][0] + sums[i][j][1];
    return products;
  }

  std::vector<int> _first, _starts;
  std::vector<double> _values; // row by row, each up to its diagonal, which is kept inverted once it is factorized
};
