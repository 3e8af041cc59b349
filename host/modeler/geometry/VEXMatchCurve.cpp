/*
 * Moves an end of a spline so that it takes position, tangent and curvature from a target, and
 * spreads the movement over the other control points. The constructors keep a copy of the spline
 * and note which end is meant. Run asks GetWanted for the derivatives that the end should have,
 * raises the degree until there are enough control points, computes the new end poles and smooths
 * the moves in between. The result goes into the caller's curve, while the copy stays as it was
 * for the next run.
 */
#include "VEXMatchCurve.h"

#include "VEXNetSmoothing.h"
#include "VEXPartTolerance.h"
#include "VEXSplineDegree.h"
#include "VEXSplineFit.h"
#include "VEXSplines.h"

namespace {

using Vectors = std::vector<VEXMathVector>;

VEXMathVector ToPoint(const double* pole, int dimension) {
  // Poles of four numbers are stored multiplied by their weight: (2, 4, 6, 2) is the point (1, 2,
  // 3).
  return VEXMathVector(pole[0], pole[1], pole[2]) / (dimension > 3 ? pole[3] : 1);
}

double GetSize(const VEXSpline& curve) { // its control polygon
  const auto step = static_cast<std::size_t>(curve.dimension);
  double size = 0;
  for (std::size_t i = step; i < curve.poles.size(); i += step)
    size += (ToPoint(&curve.poles[i], curve.dimension) - ToPoint(&curve.poles[i - step], curve.dimension)).Norm();
  return size;
}

/// The end that a point on the curve, or on an edge curve with it, stands for.
bool IsHighEnd(const VEXPointOnCurve& end, const VEXNurbsCurve& curve) {
  VEXCrvParam param = end.GetParam();
  if (const auto* edge = dynamic_cast<const VEXEdgeCurve*>(end.GetCurve()))
    edge->GetParamOn(&curve, end.GetParam(), param);
  VEXCrvLimits limits;
  curve.GetMaxLimits(limits);
  // The nearer end by parameter: on 0 to 10 the value 7 gives 14 > 10, the high end. The exact
  // middle counts as low.
  return 2 * param.GetParam() > limits.GetLow().GetParam() + limits.GetHigh().GetParam();
}

/// Whether nothing of the curve lies beyond the end: else that part would reach the target.
bool IsEndOfCurve(const VEXPointOnCurve& end, const VEXNurbsCurve& curve, bool isHigh) {
  VEXCrvLimits limits;
  curve.GetMaxLimits(limits);
  return curve.EvalPoint(isHigh ? limits.GetHigh() : limits.GetLow()).DistanceTo(end.GetMathPoint()) <=
         VEXToleranceOf(&curve).GetResolution();
}

} // namespace

// The header declares _atEnd before _isWhole, and members are initialized in that order. Keep it,
// since the check for a whole curve reads _atEnd.
VEXMatchCurve::VEXMatchCurve(VEXPointOnCurve* end, VEXNurbsCurve* curve)
    : _curve(curve), _source(std::make_unique<VEXSpline>(VEXReadSpline(curve))), _atEnd(IsHighEnd(*end, *curve)),
      _isWhole(IsEndOfCurve(*end, *curve, _atEnd)) {}

VEXMatchCurve::VEXMatchCurve(VEXPointOnCurve* end, VEXNurbsCurve* curve, VEXPoint* target) : VEXMatchCurve(end, curve) {
  _point = target;
}

VEXMatchCurve::VEXMatchCurve(VEXPointOnCurve* end, VEXNurbsCurve* curve, VEXCurve* target, const VEXCrvParam& anchor)
    : VEXMatchCurve(end, curve) {
  _target = target;
  _anchor = anchor;
  // As the curve runs now, so that it need not turn back.
  _direction = GetOwn()[1] * target->EvalFirstDeriv(anchor) < 0 ? -1 : 1;
}

// It stands here because the header only announces VEXSpline, and deleting the copy needs the full
// type.
VEXMatchCurve::~VEXMatchCurve() = default;

/// The matched end as it was: the point and two derivatives.
Vectors VEXMatchCurve::GetOwn() const {
  // Built from the kept copy and not from _curve, which an earlier run may already have moved.
  const VEXNurbsCurve_var curve =
      VEXNurbsCurve_var::Take(new VEXNurbsCurve(VEXKernelRef(VEXMakeSpline(*_source).get())));
  VEXCrvLimits limits;
  curve->GetLimits(limits);
  VEXCrvEvalResult end;
  curve->Eval(_atEnd ? limits.GetHigh() : limits.GetLow(), EvalUpToSecondDerivative, end);
  return {end.point - VEXMathO, end.first, end.second};
}

/// As it is to be.
Vectors VEXMatchCurve::GetWanted() const {
  if (_point) {
    // Checked at the run and not in the setter, so the level can be set in any order with the
    // rest.
    if (_matched > 1)
      throw VEXError("A point gives a curve neither tangent nor curvature");
    return {_point->GetMathPoint() - VEXMathO};
  }
  VEXCrvEvalResult target;
  _target->Eval(_anchor, EvalUpToSecondDerivative, target);
  Vectors wanted = {target.point - VEXMathO};
  if (_matched == 1)
    return wanted;
  const double pace = target.first.Norm();
  // The pace is a divisor below, so a target that stands still has to stop here.
  if (pace < VEXToleranceOf(_target).GetSmallLength())
    throw VEXError("The target curve has no tangent there");
  const Vectors own = GetOwn();
  const VEXMathVector direction = target.first * (_direction / pace);
  // The curvature vector, free of the target's parameter: what runs along the tangent is taken out
  // and the rest divided by the squared pace. First derivative (2, 0, 0) and second (3, 4, 0) give
  // (0, 4, 0) / 4 = (0, 1, 0).
  const VEXMathVector curvature = (target.second - direction * (target.second * direction)) / (pace * pace);
  double length = own[1].Norm();
  if (_matched > 2) { // the bend grows with the square of that: from a small arc it would lead far away
    const double most = 20 * (GetSize(*_source) + (wanted[0] - own[0]).Norm());
    // With a curvature of 10 and a limit of 40, a length of 5 would give 250, so it is cut to
    // sqrt(40 / 10) = 2.
    if (curvature.Norm() * length * length > most)
      length = std::sqrt(most / curvature.Norm());
  }
  // The tension comes after the cut, so it still has its effect: 2 doubles the tangent and makes
  // the bend term four times as large.
  length *= _tension;
  wanted.push_back(direction * length);
  if (_matched == 2)
    return wanted;
  // The curve's own speeding up along its tangent is kept. It does not alter the curvature, but
  // dropping it would shift the third control point for no need. The second power fits a second
  // derivative.
  const double ownPace = own[1].Norm(), change = ownPace > 0 ? own[2] * own[1] / ownPace * _tension * _tension : 0;
  wanted.push_back(curvature * (length * length) + direction * change);
  return wanted;
}

int VEXMatchCurve::Run() {
  if (!_isWhole)
    throw VEXError("Only an end of a whole curve can be matched, not one that was cut back");
  const Vectors wanted = GetWanted();
  VEXSpline spline = *_source;
  // Even at level 0 the last control point of the other end stays where it is.
  const int matched = static_cast<int>(wanted.size()), fixed = std::max(1, _fixed);
  // The poles set at one end must not overlap those kept at the other, and a k-th derivative needs
  // degree k. A straight line of 2 poles that is to match curvature and keep 1 pole needs 4, so it
  // becomes a cubic.
  while (spline.knots.CountPoles() < matched + fixed || spline.knots.degree < matched - 1)
    VEXChangeDegree(spline, spline.knots.degree + 1);

  std::vector<std::vector<double>> derivatives;
  for (const VEXMathVector& value : wanted)
    derivatives.push_back({value.x, value.y, value.z});
  if (spline.dimension > 3) {
    VEXSplineBasis basis(spline.knots);
    std::vector<double> weights;
    // The fourth component of the k-th derivative is that of the weight function. Taking it into
    // the wanted derivatives lets the curve keep its own weights.
    for (int k = 0; k < matched; ++k)
      weights.push_back(basis.Eval(spline.poles, 4, _atEnd ? spline.knots.at.back() : spline.knots.at.front(), k)[3]);
    VEXTakeWeightsIn(derivatives, weights);
  }

  // The control points between give way, less and less towards the other end.
  const int n = spline.knots.CountPoles();
  VEXNet moves{n, 1, Vectors(static_cast<std::size_t>(n))};
  std::vector<char> mayMove(static_cast<std::size_t>(n), true);
  // Counts control points from the matched end: with n = 6 and the high end matched, 0 is pole 5.
  const auto fromMatched = [&](int i) { return static_cast<std::size_t>(_atEnd ? n - 1 - i : i); };
  const auto poleAt = [&](std::size_t i) { return &spline.poles[i * static_cast<std::size_t>(spline.dimension)]; };
  int i = 0;
  for (const std::vector<double>& pole : VEXEndPoles(spline.knots, _atEnd, derivatives)) {
    const std::size_t at = fromMatched(i++);
    // Moves are measured between true points, with the weights divided out.
    moves.values[at] = ToPoint(pole.data(), spline.dimension) - ToPoint(poleAt(at), spline.dimension);
    mayMove[at] = false;
  }
  // These keep a move of null, so the smoothing fades out to nothing at the far end.
  for (int k = 0; k < fixed; ++k)
    mayMove[fromMatched(n - 1 - k)] = false;
  VEXSmooth(moves, mayMove, std::pow(n, 4));
  for (std::size_t at = 0; at < moves.values.size(); ++at) {
    const VEXMathVector& move = moves.values[at];
    // Stored poles carry their weight, so the move is multiplied by it too. The weight itself is
    // not touched.
    const double components[] = {move.x, move.y, move.z}, weight = spline.dimension > 3 ? poleAt(at)[3] : 1;
    for (int k = 0; k < 3; ++k)
      poleAt(at)[k] += weight * components[k];
  }
  VEXWriteSpline(spline, _curve);
  return 0;
}

VEXMatchCurve* VEXPGMCreateMatchCurve(VEXGeoFactory*, VEXPointOnCurve* end, VEXNurbsCurve* curve, VEXPoint* target,
                                      VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXMatchCurve>(end, curve, target), skill);
}

VEXMatchCurve* VEXPGMCreateMatchCurve(VEXGeoFactory*, VEXPointOnCurve* end, VEXNurbsCurve* curve, VEXCurve* target,
                                      const VEXCrvParam& anchor, VEXSkillValue skill) {
  return VEXReady(std::make_unique<VEXMatchCurve>(end, curve, target, anchor), skill);
}
