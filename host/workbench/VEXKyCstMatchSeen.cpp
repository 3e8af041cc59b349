/*
 * Turns what a match follows into a list of numbers, so that two states can be compared without
 * keeping the geometry. Cells, sides and points on edges append to the same target, so two records
 * are comparable only if the same calls filled them in the same order. NURBS shapes go in as three
 * weighted sums over their knots and control points, others as a change count. Equality asks for
 * the same constraint and for numbers that nearly agree.
 */
#include "VEXKyCstMatchSeen.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <random>

namespace {

void Append(std::vector<double>& numbers, const VEXMathPoint& point) {
  numbers.insert(numbers.end(), {point.x, point.y, point.z});
}

void Append(std::vector<double>& numbers, const VEXKnotVector& knots) {
  numbers.push_back(knots.GetDegree());
  for (int i = 1; i <= knots.GetNumberOfKnots(); ++i)
    numbers.insert(numbers.end(), {knots.GetKnot(i), double(knots.GetKnotMultiplicity(i))});
}

/// In each sum every number has a factor of its own, none near 0. They follow no rule, as what people do often does.
VEXKyCstMatchSums SumUp(const std::vector<double>& numbers) {
  // Seeded alike on each call: equal numbers in equal order have to give equal sums, or nothing
  // would compare as the same.
  std::minstd_rand random;
  VEXKyCstMatchSums sums{};
  for (const double number : numbers) {
    double factor = 0.5 + static_cast<double>(random()) / std::minstd_rand::max();
    for (double& sum : sums) {
      sum += number * factor;
      // The sums take the factor, its square and its fourth power: 0.5 gives 0.5, 0.25 and 0.0625.
      factor *= factor;
    }
  }
  return sums;
}

/// Of a surface with these control points alone.
VEXKyCstMatchSums SumUp(const VEXNurbsSurface& surface, int fromU, int toU, int fromV, int toV) {
  std::vector<double> numbers;
  numbers.reserve(static_cast<std::size_t>((toU - fromU + 1) * (toV - fromV + 1) * 4));
  Append(numbers, *surface.GetKnotVectorU());
  Append(numbers, *surface.GetKnotVectorV());
  const int isRational = surface.IsRational();
  VEXMathPoint pole;
  for (int i = fromU; i <= toU; ++i)
    for (int j = fromV; j <= toV; ++j) {
      surface.GetOneControlPoint(i, j, pole);
      Append(numbers, pole);
      if (isRational)
        numbers.push_back(surface.GetOneWeight(i, j));
    }
  return SumUp(numbers);
}

// Appends nothing and returns false if the shape is null or of another kind, so that the caller
// can try the next one.
template <class Nurbs> bool AddSums(const VEXGeometry* shape, std::vector<double>& numbers) {
  const auto* nurbs = dynamic_cast<const Nurbs*>(shape);
  if (!nurbs)
    return false;
  const auto& sums = nurbs->template Derive<VEXKyCstMatchSums>(
      [nurbs] { return std::make_shared<VEXKyCstMatchSums>(VEXKySumUp(*nurbs)); });
  numbers.insert(numbers.end(), sums.begin(), sums.end());
  return true;
}

} // namespace

VEXKyCstMatchSums VEXKySumUp(const VEXNurbsSurface& surface) {
  return SumUp(surface, 1, surface.GetKnotVectorU()->GetNumberOfVertices(), 1,
               surface.GetKnotVectorV()->GetNumberOfVertices());
}

VEXKyCstMatchSums VEXKySumUp(const VEXNurbsCurve& curve) {
  std::vector<double> numbers;
  Append(numbers, *curve.GetKnotVector());
  VEXMathPoint pole;
  for (int i = 1; i <= curve.GetKnotVector()->GetNumberOfVertices(); ++i) {
    curve.GetOneControlPoint(i, pole);
    Append(numbers, pole);
    numbers.push_back(curve.GetOneWeight(i));
  }
  return SumUp(numbers);
}

// Keeps the order of the matches, so the same constraints in another order give another key.
std::vector<int> VEXKyGetNumbers(const std::vector<VEXKyCstMatchSeen>& matches) {
  std::vector<int> numbers;
  for (const VEXKyCstMatchSeen& match : matches)
    numbers.push_back(match.constraint);
  return numbers;
}

bool VEXKyCstMatchSeen::operator==(const VEXKyCstMatchSeen& other) const {
  // For each number by itself; lists of different length are never equal.
  constexpr double hair = 1e-5;
  return constraint == other.constraint &&
         std::equal(target.begin(), target.end(), other.target.begin(), other.target.end(),
                    [](double a, double b) { return std::abs(a - b) <= hair; });
}

void VEXKyCstMatchSeen::Add(const VEXCell& cell) {
  if (const auto* vertex = dynamic_cast<const VEXVertex*>(&cell); vertex)
    return Append(target, vertex->GetMathPoint());
  const auto* edge = dynamic_cast<const VEXEdge*>(&cell);
  VEXEdgeCurve* curve = edge ? edge->GetCurve() : nullptr;
  const VEXGeometry* shape = curve ? curve->GetReferenceCurve() : cell.GetGeometry();
  if (const auto* on = dynamic_cast<const VEXPCurve*>(shape); on) {
    // Counts are whole numbers, so a change by one is far beyond the tolerance of the comparison.
    target.push_back(static_cast<double>(on->VEXGeometry::GetChangeCount())); // its own
    shape = on->GetSurface();
  }
  if (!AddSums<VEXNurbsSurface>(shape, target) && !AddSums<VEXNurbsCurve>(shape, target))
    target.push_back(static_cast<double>(cell.GetChangeCount()));
  // The sums cover the whole curve, so these points are what tells when only the ends of the edge
  // have shifted.
  if (curve)
    AddPointsOn(*edge);
}

void VEXKyCstMatchSeen::AddSide(const VEXNurbsSurface& surface, const VEXSurfaceSide& side, int rows) {
  const int nu = surface.GetKnotVectorU()->GetNumberOfVertices(), nv = surface.GetKnotVectorV()->GetNumberOfVertices();
  const int across = side.isAlongU ? nv : nu, count = std::min(rows, across);
  // Ranks start at 1: of 10 rows, 3 at the high side are 8 to 10, at the low side 1 to 3.
  const int from = side.isHigh ? across - count + 1 : 1, to = from + count - 1;
  const VEXKyCstMatchSums sums = side.isAlongU ? SumUp(surface, 1, nu, from, to) : SumUp(surface, from, to, 1, nv);
  target.insert(target.end(), sums.begin(), sums.end());
}

void VEXKyCstMatchSeen::AddPointsOn(const VEXEdge& edge) {
  const VEXEdgeCurve* curve = edge.GetCurve();
  VEXCrvParam start, end;
  edge.GetParams(start, end);
  constexpr int n = 8;
  for (int i = 0; i <= n; ++i) {
    // With n = 8 this gives nine points, both ends among them.
    const double at = start.GetParam() + (end.GetParam() - start.GetParam()) * i / n;
    Append(target, curve->EvalPoint(curve->CreateParam(at)));
  }
}
