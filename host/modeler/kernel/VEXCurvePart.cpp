/*
 * Divides a part of a curve into nearly straight pieces, each with its end points and a measure of
 * how far it strays and turns. Smooth spans are first cut into even steps, then halved while they
 * stray too much for their length. Callers can go on halving a piece by the same measure.
 */
#include "VEXCurvePart.h"

#include <algorithm>

#include "VEXCurveMesh.h"
#include "VEXKernelGuard.h"
#include "VEXSmoothBounds.h"

VEXMathPoint VEXPointAt(const VEXCurvePart& part, double t) { return VEXFromKernel(part.search.GetCurve().Value(t)); }

namespace {

VEXCurvePiece PieceBetween(const VEXCurvePart& part, double low, double high, const VEXMathPoint& start,
                           const VEXMathPoint& end) {
  double most = 0, turn = 0;
  gp_Vec before;
  for (const double ratio : {0.0, 0.25, 0.5, 0.75, 1.0}) {
    gp_Pnt point;
    gp_Vec along;
    part.search.GetCurve().D1(low + (high - low) * ratio, point, along);
    most = std::max(most, VEXDistanceToChord(VEXFromKernel(point), start, end));
    // Summed from sample to sample, so that bends to and fro don't cancel: 0.3 one way and 0.3
    // back count as 0.6.
    if (ratio > 0)
      turn += VEXFromKernel(before).GetAngleTo(VEXFromKernel(along));
    before = along;
  }
  // Doubled, as five samples can miss the widest place.
  return {low, high, start, end, 2 * most, turn};
}

} // namespace

// False as well once the ends are neighbouring numbers and their middle rounds onto one of them:
// halving would then give the same piece again.
bool VEXHasMiddle(const VEXCurvePiece& piece) {
  const double middle = (piece.low + piece.high) / 2;
  return middle > piece.low && middle < piece.high;
}

// The middle is evaluated once, so both halves meet in the very same point.
std::array<VEXCurvePiece, 2> VEXHalve(const VEXCurvePart& part, const VEXCurvePiece& piece) {
  const double middle = (piece.low + piece.high) / 2;
  const VEXMathPoint between = VEXPointAt(part, middle);
  return {PieceBetween(part, piece.low, middle, piece.start, between),
          PieceBetween(part, middle, piece.high, between, piece.end)};
}

namespace {

/// Halves a piece until it is nearly straight. The side of a surface that shrinks to a point is a piece of rounding
/// errors.
void Dissolve(const VEXCurvePart& part, const VEXCurvePiece& piece, int depth, std::vector<VEXCurvePiece>& pieces) {
  constexpr double noise = 1e-9;
  // With a chord of 10, a stray of 1.2 is halved and one of 0.9 is kept. The depth bounds this to
  // 4096 pieces for each first step.
  if (depth > 0 && piece.stray > std::max(noise, 0.1 * piece.start.DistanceTo(piece.end)))
    for (const VEXCurvePiece& half : VEXHalve(part, piece))
      Dissolve(part, half, depth - 1, pieces);
  else
    pieces.push_back(piece);
}

std::vector<VEXCurvePiece> Divide(const VEXCurvePart& part) {
  const Adaptor3d_Curve& curve = part.search.GetCurve();
  const auto [first, last] = part.range;
  if (curve.GetType() == GeomAbs_Line)
    return {{first, last, VEXPointAt(part, first), VEXPointAt(part, last), 0, 0}};
  const std::vector<double> bounds = VEXSmoothBounds(curve, first, last);
  const bool isSpline = curve.GetType() == GeomAbs_BSplineCurve || curve.GetType() == GeomAbs_BezierCurve;
  const int steps = isSpline ? curve.Degree() : 8; // no piece turns back
  std::vector<VEXCurvePiece> pieces;
  for (std::size_t i = 0; i + 1 < bounds.size(); ++i) {
    const double step = (bounds[i + 1] - bounds[i]) / steps;
    for (int k = 0; k < steps; ++k) {
      // The last step takes the bound itself, so rounding leaves no gap before the next span.
      const double low = bounds[i] + step * k, high = k + 1 == steps ? bounds[i + 1] : low + step;
      Dissolve(part, PieceBetween(part, low, high, VEXPointAt(part, low), VEXPointAt(part, high)), 12, pieces);
    }
  }
  return pieces;
}

} // namespace

std::vector<VEXCurvePiece> VEXPiecesOf(const VEXCurvePart& part) {
  return part.search.GetPieces(part.range, [&] { return Divide(part); });
}
