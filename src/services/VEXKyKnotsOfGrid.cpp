/*
 * Matches the knots and weights of a spline to a grid of control points that may be cut into
 * patches. The constructor keeps the caller's pointers when the knots fit the grid, and otherwise
 * tries knots of separate patches. If those fit, it takes the weights apart too and points to its
 * own members.
 */
#include "VEXKyKnotsOfGrid.h"

namespace {

/// Of a spline whose arcs have only their ends in common.
VEXKnotVector MakeKnotsOfPatches(const VEXKnotVector& knots) {
  const int degree = knots.GetDegree();
  // Cubic knots 0, 1, 2 get multiplicities 4, 3, 4, hence 11 - 4 = 7 control points: 3 per arc and
  // one more.
  std::vector<int> multiplicities(knots.GetKnots().size(), degree);
  multiplicities.front() = multiplicities.back() = degree + 1;
  return {degree, knots.GetKnots(), multiplicities};
}

/// The numbers at the control points of each arc when the arcs are taken apart; neighbours share one.
std::vector<double> TakeApart(const VEXKnotVector& knots, const std::vector<double>& numbers) {
  const int degree = knots.GetDegree();
  std::vector<double> flat, result{numbers.front()};
  for (int i = 1; i <= knots.GetNumberOfKnots(); ++i)
    flat.insert(flat.end(), knots.GetKnotMultiplicity(i), knots.GetKnot(i));
  for (int arc = 1, first = 0; arc <= knots.GetNumberOfArcs(); ++arc) {
    first += knots.GetKnotMultiplicity(arc) - (arc == 1 ? degree + 1 : 0); // of those that count on this arc
    for (int k = 1; k <= degree; ++k) {
      // De Boor's scheme, with the upper knot of the arc in the first k steps and the lower one
      // after. Degree 2, knots 0, 1, 2 with multiplicities 3, 1, 3 and numbers 1, 2, 4, 1 give 1,
      // 2, 3, 4, 1.
      std::vector<double> left(numbers.begin() + first, numbers.begin() + first + degree + 1);
      for (int r = 1; r <= degree; ++r)
        for (int i = degree; i >= r; --i) {
          const double low = flat[first + i], high = flat[first + i + degree + 1 - r],
                       part = (knots.GetKnot(r <= k ? arc + 1 : arc) - low) / (high - low);
          left[i] = (1 - part) * left[i - 1] + part * left[i];
        }
      result.push_back(left.back());
    }
  }
  return result;
}

} // namespace

/// Along U, then along V.
std::vector<double> VEXKyTakeApart(const double* numbers, const VEXKnotVector& u, const VEXKnotVector* v) {
  const int rows = u.GetNumberOfVertices(), columns = v ? v->GetNumberOfVertices() : 1;
  std::vector<std::vector<double>> lines;
  for (int j = 0; j < columns; ++j)
    lines.push_back(TakeApart(u, {numbers + j * rows, numbers + (j + 1) * rows}));
  const std::size_t length = lines.front().size();
  std::vector<double> result(length * static_cast<std::size_t>(v ? v->GetNumberOfArcs() * v->GetDegree() + 1 : 1));
  for (std::size_t i = 0; i < length; ++i) {
    std::vector<double> across;
    for (const std::vector<double>& line : lines)
      across.push_back(line[i]);
    if (v)
      across = TakeApart(*v, across);
    for (std::size_t j = 0; j < across.size(); ++j)
      result[j * length + i] = across[j];
  }
  return result;
}

VEXKyKnotsOfGrid::VEXKyKnotsOfGrid(const VEXMathGridOfPoints& grid, const VEXKnotVector* alongU,
                                   const VEXKnotVector* alongV, const double* itsWeights)
    : u(alongU), v(alongV), weights(itsWeights) {
  const auto fits = [&grid](const VEXKnotVector& first, const VEXKnotVector* second) {
    return first.GetNumberOfVertices() == grid.GetNbRows() &&
           (second ? second->GetNumberOfVertices() : 1) == grid.GetNbColumns();
  };
  if (!u || fits(*u, v))
    return;
  _u = MakeKnotsOfPatches(*u);
  if (v)
    _v = MakeKnotsOfPatches(*v);
  // No fit either way: the pointers stay as the caller gave them.
  if (!fits(*_u, _v ? &*_v : nullptr))
    return;
  if (weights) {
    // Done while u and v still point to the knots of the shape, which the weights belong to; the
    // patch knots replace them afterwards.
    _weights = VEXKyTakeApart(weights, *u, v);
    weights = _weights.data();
  }
  u = &*_u;
  v = _v ? &*_v : nullptr;
}
