#include "VEXNetSmoothing.h"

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

double Dot(const Values& a, const Values& b) { return std::inner_product(a.begin(), a.end(), b.begin(), 0.0); }

} // namespace

void VEXSmooth(VEXNet& net, const std::vector<char>& mayMove, double factor) {
  // Conjugate gradients for the changes.
  const auto keepFixed = [&](Values values) {
    for (std::size_t i = 0; i < values.size(); ++i)
      if (!mayMove[i])
        values[i] = {};
    return values;
  };
  Values changes(net.values.size()), rest = keepFixed(GetPull(net, net.values, -factor)), direction = rest;
  double square = Dot(rest, rest);
  const double enough = 1e-22 * square;
  for (std::size_t step = 0; step < 20 * net.values.size() && square > enough; ++step) {
    Values effect = keepFixed(GetPull(net, direction, factor));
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
  for (std::size_t i = 0; i < changes.size(); ++i)
    net.values[i] = net.values[i] + changes[i];
}
