#include "VEXNetSmoothing.h"

#include <array>
#include <numeric>
#include <utility>

namespace {

using Values = std::vector<VEXMathVector>;

/// Adds, times the factor, what the squared second differences along one line pull at its values.
void AddPull(const Values& values, std::size_t first, std::size_t step, int number, double factor, Values& pull) {
  for (int i = 1; i + 1 < number; ++i) {
    const std::size_t middle = first + static_cast<std::size_t>(i) * step;
    const VEXMathVector bend = (values[middle - step] - values[middle] * 2.0 + values[middle + step]) * factor;
    pull[middle - step] = pull[middle - step] + bend;
    pull[middle] = pull[middle] - bend * 2.0;
    pull[middle + step] = pull[middle + step] + bend;
  }
}

Values GetPull(const VEXNet& net, const Values& values, double factor) {
  Values pull(values.size());
  const auto columns = static_cast<std::size_t>(net.columns);
  for (std::size_t i = 0; i < static_cast<std::size_t>(net.rows); ++i)
    AddPull(values, i * columns, 1, net.columns, factor, pull);
  for (std::size_t j = 0; j < columns; ++j)
    AddPull(values, j, columns, net.rows, factor, pull);
  return pull;
}

/// Along a single line the equations have five diagonals, which are solved at once.
Values SolveLine(Values right, const std::vector<char>& mayMove, double factor) {
  const std::size_t n = right.size();
  std::vector<std::array<double, 3>> upper(n + 2, {1, 0, 0});
  constexpr double bend[] = {1, -2, 1};
  for (std::size_t i = 0; i + 2 < n; ++i)
    for (std::size_t a = 0; a < 3; ++a)
      for (std::size_t b = a; b < 3; ++b)
        if (mayMove[i + a] && mayMove[i + b])
          upper[i + a][b - a] += factor * bend[a] * bend[b];
  for (std::size_t i = 0; i < n; ++i)
    for (std::size_t below = 1; below < 3 && i + below < n; ++below) {
      const double part = upper[i][below] / upper[i][0];
      right[i + below] = right[i + below] - right[i] * part;
      for (std::size_t k = below; k < 3; ++k)
        upper[i + below][k - below] -= part * upper[i][k];
    }
  for (std::size_t i = n; i-- > 0;) {
    for (std::size_t k = 1; k < 3 && i + k < n; ++k)
      right[i] = right[i] - right[i + k] * upper[i][k];
    right[i] = right[i] / upper[i][0];
  }
  return right;
}

double Dot(const Values& a, const Values& b) { return std::inner_product(a.begin(), a.end(), b.begin(), 0.0); }

Values KeepFixed(Values values, const std::vector<char>& mayMove) {
  for (std::size_t i = 0; i < values.size(); ++i)
    if (!mayMove[i])
      values[i] = {};
  return values;
}

/// Of any net by conjugate gradients.
Values SolveNet(const VEXNet& net, Values rest, const std::vector<char>& mayMove, double factor) {
  Values changes(rest.size()), direction = rest;
  double square = Dot(rest, rest);
  const double enough = 1e-22 * square;
  for (std::size_t step = 0; step < 20 * rest.size() && square > enough; ++step) {
    Values effect = KeepFixed(GetPull(net, direction, factor), mayMove);
    for (std::size_t i = 0; i < effect.size(); ++i)
      effect[i] = effect[i] + direction[i];
    const double length = square / Dot(direction, effect);
    for (std::size_t i = 0; i < effect.size(); ++i) {
      changes[i] = changes[i] + direction[i] * length;
      rest[i] = rest[i] - effect[i] * length;
    }
    const double before = std::exchange(square, Dot(rest, rest));
    for (std::size_t i = 0; i < effect.size(); ++i)
      direction[i] = rest[i] + direction[i] * (square / before);
  }
  return changes;
}

} // namespace

void VEXSmooth(VEXNet& net, const std::vector<char>& mayMove, double factor) {
  const Values pull = KeepFixed(GetPull(net, net.values, -factor), mayMove);
  const Values changes =
      net.rows == 1 || net.columns == 1 ? SolveLine(pull, mayMove, factor) : SolveNet(net, pull, mayMove, factor);
  for (std::size_t i = 0; i < changes.size(); ++i)
    net.values[i] = net.values[i] + changes[i];
}
