#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "VEXError.h"

/// Symmetric, positive equations for points, of which each one sees only those from some earlier one on. They are
/// factorized once, for any number of right sides.
class VEXEnvelopeSystem {
public:
  explicit VEXEnvelopeSystem(const std::vector<int>& first) { // that each point sees
    int length = 0;
    for (int i = 0; i < 3 * static_cast<int>(first.size()); ++i) {
      _first.push_back(3 * first[Size(i / 3)]);
      _rows.push_back(length - _first.back());
      length += i + 1 - _first.back();
    }
    _values.resize(Size(length));
  }

  using Block = std::array<double, 9>; // row by row

  void Add(int point, int other, const Block& values) { // the other one is no later
    for (int i = 0; i < 3; ++i) {
      double* const row = Row(3 * point + i) + 3 * other;
      for (int j = 0; j < (point == other ? i + 1 : 3); ++j)
        row[j] += values[Size(3 * i + j)];
    }
  }

  void Factorize() {
    for (int i = 0; i < GetCount(); ++i) {
      double* const row = Row(i);
      const int first = _first[Size(i)];
      for (int j = first; j <= i; ++j) {
        const int from = std::max(first, _first[Size(j)]);
        row[j] -= Product(row + from, Row(j) + from, j - from);
        row[j] = j < i ? row[j] / Row(j)[j] : std::sqrt(row[j]);
      }
      if (!(row[i] > 0))
        throw VEXError("The equations of a surface have no single solution");
    }
  }

  std::vector<double> Solve(std::vector<double> x) const {
    for (int i = 0; i < GetCount(); ++i) {
      const int from = _first[Size(i)];
      x[Size(i)] = (x[Size(i)] - Product(Row(i) + from, x.data() + from, i - from)) / Row(i)[i];
    }
    for (int i = GetCount() - 1; i >= 0; --i) {
      x[Size(i)] /= Row(i)[i];
      for (int j = _first[Size(i)]; j < i; ++j)
        x[Size(j)] -= Row(i)[j] * x[Size(i)];
    }
    return x;
  }

private:
  int GetCount() const { return static_cast<int>(_first.size()); }
  static std::size_t Size(int i) { return static_cast<std::size_t>(i); }
  double* Row(int i) { return _values.data() + _rows[Size(i)]; } // of which only a part is there
  const double* Row(int i) const { return _values.data() + _rows[Size(i)]; }
  static double Product(const double* a, const double* b, int n) {
    double sums[4] = {};
    int i = 0;
    for (; i + 4 <= n; i += 4)
      for (int k = 0; k < 4; ++k)
        sums[k] += a[i + k] * b[i + k];
    for (; i < n; ++i)
      sums[0] += a[i] * b[i];
    return sums[0] + sums[1] + (sums[2] + sums[3]);
  }

  std::vector<int> _first, _rows;
  std::vector<double> _values; // row by row, each up to its diagonal
};
