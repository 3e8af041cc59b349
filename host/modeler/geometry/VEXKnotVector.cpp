/*
 * Keeps clamped knot vectors: distinct rising knots with a multiplicity each, where both ends
 * carry degree + 1. The first two constructors throw when these rules fail, and the scaling one
 * keeps them by refusing a factor that is not above 0. The queries rely on this, as they count
 * control points and look up arcs without checking the arrays again.
 */
#include "VEXKnotVector.h"

#include <algorithm>
#include <numeric>

#include "VEXError.h"

VEXKnotVector::VEXKnotVector(int degree, int periodic, int arcs, double first, double last, int) : _degree(degree) {
  if (degree < 1 || arcs < 1 || periodic || !(first < last))
    throw VEXError("These are no knots: a degree and an arc at least, from a low to a high end, not periodic");
  for (int i = 0; i <= arcs; ++i) {
    // The last knot is set to the given end itself, so that rounding cannot leave it a little
    // short.
    _knots.push_back(i == arcs ? last : first + (last - first) * i / arcs);
    _multiplicities.push_back(i == 0 || i == arcs ? degree + 1 : 1);
  }
}

VEXKnotVector::VEXKnotVector(int degree, std::vector<double> knots, std::vector<int> multiplicities)
    : _degree(degree), _knots(std::move(knots)), _multiplicities(std::move(multiplicities)) {
  const bool rises = std::adjacent_find(_knots.begin(), _knots.end(), std::greater_equal<>()) == _knots.end();
  const auto fits = [degree](int m) { return m >= 1 && m <= degree + 1; };
  if (degree < 1 || _knots.size() < 2 || _knots.size() != _multiplicities.size() || !rises ||
      !std::all_of(_multiplicities.begin(), _multiplicities.end(), fits) || _multiplicities.front() != degree + 1 ||
      _multiplicities.back() != degree + 1)
    throw VEXError("These knots and multiplicities make no curve");
}

VEXKnotVector::VEXKnotVector(const VEXKnotVector& other, double scale, double offset, const VEXTolerance&)
    : VEXKnotVector(other) {
  if (!(scale > 0))
    throw VEXError("Knots can only be scaled by a number above 0");
  for (double& knot : _knots)
    knot = knot * scale + offset;
}

int VEXKnotVector::GetNumberOfVertices() const {
  // For degree 3 and two arcs the multiplicities 4, 1, 4 add up to 9, which leaves 9 - 3 - 1 = 5
  // control points.
  return std::accumulate(_multiplicities.begin(), _multiplicities.end(), 0) - _degree - 1;
}

void VEXKnotVector::Check(int i) const {
  if (i < 1 || i > GetNumberOfKnots())
    throw VEXError("There is no such knot");
}

double VEXKnotVector::GetKnot(int i) const {
  Check(i);
  return _knots[static_cast<std::size_t>(i - 1)];
}

int VEXKnotVector::GetKnotMultiplicity(int i) const {
  Check(i);
  return _multiplicities[static_cast<std::size_t>(i - 1)];
}

double VEXKnotVector::ParameterAssociatedToVertexRank(int rank) const {
  if (rank < 1 || rank > GetNumberOfVertices())
    throw VEXError("There is no such control point");
  std::vector<double> flat;
  for (std::size_t i = 0; i < _knots.size(); ++i)
    flat.insert(flat.end(), static_cast<std::size_t>(_multiplicities[i]), _knots[i]);
  // With degree 2 on one arc the flat knots are 0 0 0 1 1 1. Rank 2 takes those at 2 and 3, which
  // gives (0 + 1) / 2 = 0.5.
  return std::accumulate(flat.begin() + rank, flat.begin() + rank + _degree, 0.0) / _degree;
}

void VEXKnotVector::Split(double global, int& arc, double& local) const {
  const auto next = std::upper_bound(_knots.begin(), _knots.end(), global);
  // An inner knot belongs to the arc that it starts: of the knots 0, 0.5, 1 the value 0.5 gives
  // arc 2. The clamp puts the last knot, and what lies outside, into the nearest arc.
  arc = std::clamp(static_cast<int>(next - _knots.begin()), 1, GetNumberOfArcs());
  local = global;
}
