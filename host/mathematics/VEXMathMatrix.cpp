/*
 * Finds eigenvectors of a symmetric matrix by Jacobi's method. EigenVectors repeats turns in the
 * three coordinate planes until what stands off the diagonal is negligible; the diagonal then
 * holds the values, and the columns of the collected turns hold the vectors. These leave sorted by
 * value and with a settled sign.
 */
#include "VEXMathMatrix.h"

#include <numeric>
#include <utility>

namespace {

using Square = std::array<std::array<double, 3>, 3>;

/// One Jacobi turn: makes a[p][q] zero and turns the collected vectors along.
void TurnAway(Square& a, Square& vectors, int p, int q) {
  if (a[p][q] == 0)
    return;
  const double theta = (a[q][q] - a[p][p]) / (2 * a[p][q]);
  // Tangent of the smaller of two possible angles; equal diagonal entries give theta 0, t 1 and a
  // turn of 45 degrees.
  const double t = (theta >= 0 ? 1 : -1) / (std::abs(theta) + std::sqrt(theta * theta + 1));
  const double c = 1 / std::sqrt(t * t + 1), s = t * c;
  // The exchange stores the new second entry and hands back the old one, so both are made from old
  // values.
  for (int k = 0; k < 3; ++k)
    a[k][p] = c * a[k][p] - s * std::exchange(a[k][q], s * a[k][p] + c * a[k][q]);
  for (int k = 0; k < 3; ++k) {
    a[p][k] = c * a[p][k] - s * std::exchange(a[q][k], s * a[p][k] + c * a[q][k]);
    vectors[k][p] = c * vectors[k][p] - s * std::exchange(vectors[k][q], s * vectors[k][p] + c * vectors[k][q]);
  }
}

/// Of components that are equal but for rounding the first one counts, or a slanted plane would flip after all.
VEXMathVector LargestPositive(const VEXMathVector& v) {
  const double parts[3] = {v.x, v.y, v.z};
  const double largest = std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)});
  // (-0.7071067, 0.7071068, 0) is turned round because of its first component.
  const double* first = std::find_if(parts, parts + 3, [&](double part) { return std::abs(part) >= largest - 1e-6; });
  return first != parts + 3 && *first < 0 ? -v : v;
}

} // namespace

double VEXMath3x3Matrix::InfiniteNorm() const {
  double norm = 0;
  for (const VEXMathVector& row : _rows)
    norm = std::max(norm, std::abs(row.x) + std::abs(row.y) + std::abs(row.z));
  return norm;
}

void VEXMath3x3Matrix::EigenVectors(VEXMathVector out[3], double* values) const {
  Square a, vectors = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
  for (int i = 0; i < 3; ++i)
    _rows[i].GetCoord(a[i].data());
  // Squared like the sum in off; a zero matrix passes at once and answers the axes.
  const double negligible = 1e-30 * InfiniteNorm() * InfiniteNorm();
  const auto off = [&a] { return a[0][1] * a[0][1] + a[0][2] * a[0][2] + a[1][2] * a[1][2]; };
  for (int sweep = 0; sweep < 30 && off() > negligible; ++sweep) {
    TurnAway(a, vectors, 0, 1);
    TurnAway(a, vectors, 0, 2);
    TurnAway(a, vectors, 1, 2);
  }
  std::array<int, 3> order = {0, 1, 2};
  // Stable, so equal values keep their order.
  std::stable_sort(order.begin(), order.end(), [&a](int i, int j) { return a[i][i] < a[j][j]; });
  for (int i = 0; i < 3; ++i) {
    const int k = order[i];
    out[i] = LargestPositive(VEXMathVector(vectors[0][k], vectors[1][k], vectors[2][k]).Normalize());
    if (values)
      values[i] = a[k][k];
  }
}
