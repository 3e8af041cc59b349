#include "VEXSplineExtension.h"

#include <gp_XYZ.hxx>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "VEXSplineDegree.h"

namespace {

/// The first arc at as many parameters at once as its degree, each used once: on knots of its own these values are its
/// control points.
std::vector<double> Blossom(const VEXSpline& spline, const std::vector<double>& flat, const double* arguments) {
  const int degree = spline.knots.degree, n = spline.dimension;
  std::vector<double> values(spline.poles.begin(), spline.poles.begin() + (degree + 1) * n);
  for (int r = 1; r <= degree; ++r)
    for (int j = degree; j >= r; --j) {
      const double from = flat[static_cast<std::size_t>(j)], to = flat[static_cast<std::size_t>(j + degree - r + 1)];
      const double ratio = (arguments[r - 1] - from) / (to - from);
      for (int k = 0; k < n; ++k) {
        double& value = values[static_cast<std::size_t>(j * n + k)];
        value = (1 - ratio) * values[static_cast<std::size_t>((j - 1) * n + k)] + ratio * value;
      }
    }
  return {values.end() - n, values.end()};
}

void ExtendStart(VEXSpline& spline, double low) {
  if (low >= spline.knots.at.front())
    return;
  const std::vector<double> flat = spline.knots.GetFlat();
  VEXSpline extended = spline;
  extended.knots.at.front() = low;
  const std::vector<double> newFlat = extended.knots.GetFlat();
  for (int i = 0; i < spline.knots.degree; ++i) {
    const std::vector<double> pole = Blossom(spline, flat, &newFlat[static_cast<std::size_t>(i + 1)]);
    std::copy(pole.begin(), pole.end(), extended.poles.begin() + i * spline.dimension);
  }
  spline = std::move(extended);
}

void Reverse(VEXSpline& spline) {
  std::reverse(spline.knots.at.begin(), spline.knots.at.end());
  std::reverse(spline.knots.times.begin(), spline.knots.times.end());
  for (double& knot : spline.knots.at)
    knot = -knot;
  const auto n = static_cast<std::size_t>(spline.dimension);
  for (std::size_t i = 0, j = spline.poles.size() - n; i < j; i += n, j -= n)
    std::swap_ranges(spline.poles.begin() + static_cast<std::ptrdiff_t>(i),
                     spline.poles.begin() + static_cast<std::ptrdiff_t>(i + n),
                     spline.poles.begin() + static_cast<std::ptrdiff_t>(j));
}

gp_XYZ PointAt(const std::vector<double>& values, std::size_t i) { return {values[i], values[i + 1], values[i + 2]}; }

/// How a row of control points runs into the end of its spline, without its weight.
struct RowEnd {
  gp_XYZ point, along, bend; // with the first two derivatives
  gp_XYZ aside;              // what of the second one leads across the first
  double pace = 0, turn = 0; // how much faster it gets, as a share, and how far it turns, per unit of the parameter

  RowEnd(const std::vector<double> (&end)[3], std::size_t row, bool isRational) {
    const auto weight = [&](int k) { return isRational ? end[k][row + 3] : k == 0; };
    point = PointAt(end[0], row) / weight(0);
    along = (PointAt(end[1], row) - point * weight(1)) / weight(0);
    bend = (PointAt(end[2], row) - along * (2 * weight(1)) - point * weight(2)) / weight(0);
    const double speed = along.Modulus();
    if (speed < 1e-9) // all in one point
      return;
    pace = bend * along / (speed * speed);
    aside = bend - along * pace;
    turn = aside.Modulus() / speed;
  }
};

/// Of a row's last legs between control points, as many as the degree.
double MeasureLegs(const VEXSpline& spline, std::size_t row) {
  const auto step = static_cast<std::size_t>(spline.dimension);
  double length = 0;
  std::size_t i = spline.poles.size() - step + row;
  for (int k = 0; k < spline.knots.degree; ++k, i -= step)
    length += (PointAt(spline.poles, i) - PointAt(spline.poles, i - step)).Modulus();
  return length;
}

/// All rows with their weights, and the first two derivatives.
void EvalEnd(const VEXSpline& spline, std::vector<double> (&end)[3]) {
  VEXSplineBasis basis(spline.knots);
  for (int k = 0; k < 3; ++k)
    end[k] = basis.Eval(spline.poles, spline.dimension, spline.knots.at.back(), k);
}

/// One more arc from an end that was evaluated: to a goal, or as its derivatives lead.
void Append(VEXSpline& spline, const std::vector<double> (&end)[3], double span, const std::vector<double>* goal) {
  const int n = spline.knots.degree;
  for (int k = 1; k <= n; ++k)
    for (std::size_t i = 0; i < end[0].size(); ++i) {
      const double first = end[1][i] * span, second = end[2][i] * span * span / 2,
                   rest = goal ? (*goal)[i] - end[0][i] - first - second : 0;
      spline.poles.push_back(end[0][i] +
                             k * (first + (k - 1) * (second + (k - 2) * rest / std::max(n - 2, 1)) / (n - 1)) / n);
    }
  spline.knots.times.back() = n;
  spline.knots.at.push_back(spline.knots.at.back() + span);
  spline.knots.times.push_back(n + 1);
}

} // namespace

void VEXAddArc(VEXSpline& spline, bool atHigh, double time, int weightEvery) {
  VEXChangeDegree(spline, std::max(3, spline.knots.degree));
  if (!atHigh)
    Reverse(spline);
  std::vector<double> end[3];
  EvalEnd(spline, end);

  const bool isRational = weightEvery > 0;
  const std::size_t size = isRational ? 4 : 3;
  std::vector<RowEnd> rows;
  std::vector<double> lengths; // by which the rows share what is added
  double hurry = 0, unrest = 0, speeds = 0, turns = 0, differ = 0;
  for (std::size_t i = 0; i < end[0].size(); i += size) {
    const RowEnd& row = rows.emplace_back(end, i, isRational);
    if (isRational && end[0].size() == size) { // the weight of a single curve stays
      const gp_XYZ along = row.along * end[0][3], bend = row.bend * end[0][3];
      end[1] = {along.X(), along.Y(), along.Z(), 0};
      end[2] = {bend.X(), bend.Y(), bend.Z(), 0};
    }
    lengths.push_back(isRational ? row.along.Modulus() : MeasureLegs(spline, i));
    speeds += row.along.Modulus();
    turns += row.turn;
    hurry = std::max(hurry, std::abs(row.pace));
    unrest = std::max(unrest, isRational ? std::abs(end[1][i + 3] / end[0][i + 3]) : 0);
  }
  for (std::size_t i = 2; !isRational && i < rows.size(); ++i) // exact round shapes turn unevenly by nature
    differ += std::abs(rows[i - 2].turn - 2 * rows[i - 1].turn + rows[i].turn);

  // The less evenly the rows turn, and the more their pace changes, the less they keep to their circles.
  const double part = (differ < turns ? 1 - differ / turns : 0) / (1 + std::pow(hurry * time / 2, 2));
  const double span = time / (1 + (hurry + 4 * unrest) * time / 3); // short enough that nothing turns back in it
  const double scale = time * speeds / std::accumulate(lengths.begin(), lengths.end(), 0.0);
  std::vector<double> goal;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const gp_XYZ chord = rows[i].along + rows[i].aside * (part * time / 2);
    const gp_XYZ to = rows[i].point + chord * (scale * lengths[i] / std::max(chord.Modulus(), 1e-100));
    const double weight = isRational ? end[0][i * size + 3] : 1;
    goal.insert(goal.end(), {to.X() * weight, to.Y() * weight, to.Z() * weight});
    if (isRational)
      goal.push_back(weight);
  }
  Append(spline, end, span, &goal);
  if (!atHigh)
    Reverse(spline);
}

void VEXAddRoundArc(VEXSpline& spline, bool atHigh, double time) {
  if (!atHigh)
    Reverse(spline);
  std::vector<double> end[3];
  EvalEnd(spline, end);
  const double growth = end[1][3] / end[0][3]; // of the weights
  double span = time;
  if (growth * time < 0.8)
    span = time / (1 - growth * time / 2);
  else // the same arcs at another pace, with weights that begin level
    for (std::size_t i = 0; i < end[0].size(); ++i) {
      end[2][i] += growth * (growth * end[0][i] / 2 - end[1][i]);
      end[1][i] -= growth * end[0][i];
    }
  Append(spline, end, span, nullptr);
  if (!atHigh)
    Reverse(spline);
}

void VEXExtend(VEXSpline& spline, double low, double high) {
  ExtendStart(spline, low);
  Reverse(spline);
  ExtendStart(spline, -high);
  Reverse(spline);
}

bool VEXIsSound(const VEXSpline& spline, int weightEvery) {
  for (std::size_t i = 0; i < spline.poles.size(); ++i) {
    const bool isWeight = weightEvery > 0 && (static_cast<int>(i) + 1) % weightEvery == 0;
    if (!std::isfinite(spline.poles[i]) || (isWeight && spline.poles[i] <= 0))
      return false;
  }
  return true;
}
