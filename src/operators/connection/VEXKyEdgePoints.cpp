/*
 * Samples an edge at 65 points and covers it with 64 balls, so that two edges can be compared by
 * distances alone. The constructor does all the evaluation; IsAlike then compares the points, and
 * GetMostBeside the balls.
 */
#include "VEXKyEdgePoints.h"

#include <algorithm>

const VEXKyEdgePoints& VEXKyEdgePoints::Of(const VEXEdge* edge) {
  return edge->Derive<VEXKyEdgePoints>([edge] { return std::make_shared<const VEXKyEdgePoints>(edge); });
}

VEXKyEdgePoints::VEXKyEdgePoints(const VEXEdge* edge) {
  constexpr std::size_t number = 65;
  VEXCrvParam start, end;
  edge->GetParams(start, end);
  std::vector<VEXCrvEvalResult> results(number);
  edge->GetCurve()->Eval(VEXCrvLimits(start, end), number, EvalPoint, results.data());
  for (const VEXCrvEvalResult& result : results)
    _points.push_back(result.GetPoint());
  // The zero at either end lets the first and last piece look at both neighbours like the rest.
  std::vector<double> chords(number + 1); // with none before the first and after the last
  for (std::size_t i = 1; i < number; ++i)
    _length += chords[i] = _points[i].DistanceTo(_points[i - 1]);
  for (std::size_t i = 1; i < number; ++i) {
    // Half a chord would just reach both points. With a chord of 10 and neighbours of 12 and 9,
    // the radius is 7.2 instead of 5.
    const double radius = 0.6 * std::max({chords[i - 1], chords[i], chords[i + 1]}); // also where the edge bends
    _pieces.push_back({_points[i - 1] + (_points[i] - _points[i - 1]) / 2, radius, 1.1 * chords[i]});
    const VEXMathVector reach(radius, radius, radius);
    _box.Add(VEXMathBox(_pieces.back().centre - reach, _pieces.back().centre + reach));
  }
}

bool VEXKyEdgePoints::IsAlike(const VEXKyEdgePoints& other, double tolerance) const {
  const auto isNear = [tolerance](const VEXMathPoint& a, const VEXMathPoint& b) { return a.DistanceTo(b) <= tolerance; };
  // Each object holds 65 points, so the other list cannot run out; the second comparison serves
  // edges that run in opposite directions.
  return std::equal(_points.begin(), _points.end(), other._points.begin(), isNear) ||
         std::equal(_points.begin(), _points.end(), other._points.rbegin(), isNear);
}

double VEXKyEdgePoints::GetMostBeside(const VEXKyEdgePoints& other, double tolerance) const {
  double length = 0;
  for (const Piece& piece : _pieces) {
    const auto isBeside = [&](const Piece& there) {
      const double reach = piece.radius + there.radius + tolerance;
      return (piece.centre - there.centre).SquareNorm() <= reach * reach;
    };
    // The box spares most distant pieces the loop over all balls. A piece counts once, however
    // many balls it reaches.
    if (VEXMathBox(piece.centre, piece.centre).IsIntersecting(other._box, piece.radius + tolerance) &&
        std::any_of(other._pieces.begin(), other._pieces.end(), isBeside))
      length += piece.length;
  }
  return length;
}
