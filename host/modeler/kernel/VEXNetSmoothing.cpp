/*
 * Smooths a net by moving the values that may move, weighing the squares of their changes against
 * the squared second differences along rows and columns. VEXSmooth turns the present bending into
 * a right side and solves for the changes. A single line is solved directly by LineEquations; a
 * real net goes through conjugate gradients in SolveNet, where BlockEquations supplies a nearly
 * right solution at each step.
 */
#include "VEXNetSmoothing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <utility>

namespace {

using Vectors = std::vector<VEXMathVector>;

/// Adds, times the factor, what the squared second differences along one line pull at its values.
void AddPull(const Vectors& values, std::size_t first, std::size_t step, int number, double factor, Vectors& pull) {
  for (int i = 1; i + 1 < number; ++i) {
    const std::size_t middle = first + static_cast<std::size_t>(i) * step;
    const VEXMathVector bend = (values[middle - step] - values[middle] * 2.0 + values[middle + step]) * factor;
    pull[middle - step] = pull[middle - step] + bend;
    pull[middle] = pull[middle] - bend * 2.0;
    pull[middle + step] = pull[middle + step] + bend;
  }
}

Vectors GetPull(const VEXNet& net, const Vectors& values, double factor) {
  Vectors pull(values.size());
  const auto columns = static_cast<std::size_t>(net.columns);
  for (std::size_t i = 0; i < static_cast<std::size_t>(net.rows); ++i)
    AddPull(values, i * columns, 1, net.columns, factor, pull);
  for (std::size_t j = 0; j < columns; ++j)
    AddPull(values, j, columns, net.rows, factor, pull);
  return pull;
}

/// The equations of one line, or of equal ones side by side: five diagonals, which are solved at once.
class LineEquations {
public:
  // Two spare entries at the end let the elimination write past the last value without a test. The
  // share on the diagonal must be positive, which keeps every pivot positive and makes exchanging
  // rows unnecessary.
  LineEquations(const std::vector<char>& mayMove, double factor, double share) : _upper(mayMove.size() + 2, {share}) {
    constexpr double bend[] = {1, -2, 1};
    for (std::size_t i = 0; i + 2 < mayMove.size(); ++i)
      for (std::size_t a = 0; a < 3; ++a)
        for (std::size_t b = a; b < 3; ++b)
          if (mayMove[i + a] && mayMove[i + b])
            _upper[i + a][b - a] += factor * bend[a] * bend[b];
    for (std::size_t i = 0; i < mayMove.size(); ++i) {
      // A copy, since the entry is overwritten before its old values are used. With three free
      // values and factor and share 1, the first row 2, -2, 1 becomes 0.5, -1, 0.5, and the next
      // diagonal falls from 5 to 3.
      const auto [middle, next, last] = _upper[i];
      _upper[i] = {1 / middle, next / middle, last / middle};
      _upper[i + 1][0] -= _upper[i][1] * next;
      _upper[i + 1][1] -= _upper[i][1] * last;
      _upper[i + 2][0] -= _upper[i][2] * last;
    }
  }
  /// So many lines, from the first value on; along each of them the values are a step apart.
  void Solve(Vectors& values, std::size_t first, std::size_t step, std::size_t lines) const {
    const std::size_t n = _upper.size() - 2;
    const auto subtract = [&](std::size_t from, std::size_t to, double part) {
      const VEXMathVector* source = &values[first + from * step];
      VEXMathVector* target = &values[first + to * step];
      for (std::size_t k = 0; k < lines; ++k)
        target[k] -= source[k] * part;
    };
    for (std::size_t i = 0; i < n; ++i)
      for (std::size_t k = 1; k < 3 && i + k < n; ++k)
        subtract(i, i + k, _upper[i][k]);
    // Backwards, as each value needs the finished ones after it.
    for (std::size_t i = n; i-- > 0;) {
      for (std::size_t k = 0; k < lines; ++k)
        values[first + i * step + k] *= _upper[i][0];
      for (std::size_t k = 1; k < 3 && i + k < n; ++k)
        subtract(i + k, i, _upper[i][k]);
    }
  }

private:
  std::vector<std::array<double, 3>> _upper; // the diagonal inverted, the others divided by it
};

/// Nearly solves a net of which a whole block may move: along the rows and along the columns in turn, for changes of
/// ever other size.
class BlockEquations {
public:
  BlockEquations(const VEXNet& net, const std::vector<char>& mayMove, double factor)
      : _rows(static_cast<std::size_t>(net.rows)), _columns(static_cast<std::size_t>(net.columns)) {
    std::vector<char> rows(_rows), columns(_columns);
    for (std::size_t i = 0; i < mayMove.size(); ++i)
      if (mayMove[i])
        rows[i / _columns] = columns[i % _columns] = 1;
    // At least one value must be free here. SolveNet sees to that by returning early when the
    // right side is zero, as it is when nothing may move.
    for (std::vector<char>* lines : {&rows, &columns}) { // without gaps
      const auto first = std::find(lines->begin(), lines->end(), 1);
      std::fill(first, std::find(lines->rbegin(), lines->rend(), 1).base(), 1);
    }
    constexpr double share = 0.5, steepest = 16; // of each direction in what holds a value; of second differences
    // Each direction alone scales a change by between share and share times range. The sizes are
    // spread evenly by ratio over that span: factor 1 gives range 33 and three steps of about 0.9,
    // 2.9 and 9.2.
    const double range = 1 + steepest * factor / share;
    const int number = 1 + static_cast<int>(0.6 * std::log(4 * range));
    for (int i = 0; i < number; ++i) {
      const double size = share * std::pow(range, (i + 0.5) / number);
      // A line along a row has one value per column, so it takes the mask of the columns, and the
      // other way round.
      _steps.push_back({size, {columns, factor, share + size}, {rows, factor, share + size}});
    }
  }
  Vectors Solve(const Vectors& right) const {
    Vectors found(right.size()), pull(right.size()), way(right.size());
    for (const auto& [size, alongRows, alongColumns] : _steps) {
      for (std::size_t i = 0; i < right.size(); ++i) {
        // At the start of each step the pull is what the equations along the columns make of the
        // found values. It is carried along by the additions below and never multiplied out again.
        pull[i] -= found[i] * size;
        way[i] = right[i] - pull[i];
      }
      for (std::size_t row = 0; row < _rows; ++row)
        alongRows.Solve(way, row * _columns, 1, 1);
      for (std::size_t i = 0; i < right.size(); ++i)
        found[i] = pull[i] += way[i] * (2 * size);
      alongColumns.Solve(found, 0, _columns, _columns);
      for (std::size_t i = 0; i < right.size(); ++i)
        pull[i] -= found[i] * size;
    }
    return found;
  }

private:
  struct Step {
    double size;
    LineEquations alongRows, alongColumns;
  };
  std::size_t _rows, _columns;
  std::vector<Step> _steps;
};

double Dot(const Vectors& a, const Vectors& b) { return std::inner_product(a.begin(), a.end(), b.begin(), 0.0); }

Vectors KeepFixed(Vectors values, const std::vector<char>& mayMove) {
  for (std::size_t i = 0; i < values.size(); ++i)
    if (!mayMove[i])
      values[i] = {};
  return values;
}

/// Of any net by conjugate gradients, led by the block that holds all that may move.
Vectors SolveNet(const VEXNet& net, Vectors rest, const std::vector<char>& mayMove, double factor, double accuracy) {
  // The accuracy is relative to the first right side and squared, like the products it is compared
  // with.
  const double enough = accuracy * accuracy * Dot(rest, rest);
  if (enough == 0)
    return rest;
  const BlockEquations block(net, mayMove, factor);
  Vectors changes(rest.size()), led = KeepFixed(block.Solve(rest), mayMove), direction = led;
  double decline = Dot(rest, led);
  for (std::size_t step = 0; step < 20 * rest.size() && Dot(rest, rest) > enough; ++step) {
    // Fixed values are cleared after every product and every block solution, so the directions
    // never move them.
    Vectors effect = KeepFixed(GetPull(net, direction, factor), mayMove);
    for (std::size_t i = 0; i < effect.size(); ++i)
      effect[i] += direction[i];
    const double length = decline / Dot(direction, effect);
    for (std::size_t i = 0; i < effect.size(); ++i) {
      changes[i] += direction[i] * length;
      rest[i] -= effect[i] * length;
    }
    led = KeepFixed(block.Solve(rest), mayMove);
    // The ratio of the new decline to the old keeps the next direction independent of the earlier
    // ones.
    const double before = std::exchange(decline, Dot(rest, led));
    for (std::size_t i = 0; i < effect.size(); ++i)
      direction[i] = led[i] + direction[i] * (decline / before);
  }
  return changes;
}

} // namespace

void VEXSmooth(VEXNet& net, const std::vector<char>& mayMove, double factor, double accuracy) {
  // The negative factor makes this the pull that straightens the net as it stands, taken before
  // any value changes.
  Vectors changes = KeepFixed(GetPull(net, net.values, -factor), mayMove);
  if (net.rows == 1 || net.columns == 1)
    LineEquations(mayMove, factor, 1).Solve(changes, 0, 1, 1);
  else
    changes = SolveNet(net, changes, mayMove, factor, accuracy);
  for (std::size_t i = 0; i < changes.size(); ++i)
    net.values[i] = net.values[i] + changes[i];
}
