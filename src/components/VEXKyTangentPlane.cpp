/*
 * Finds directions on surfaces and curves also where the derivatives at the place itself are
 * useless. Each search starts at the given parameter and moves away from it until a tolerance test
 * accepts the result; the tests are relative, so they don't depend on the model's size alone.
 */
#include "VEXKyTangentPlane.h"

#include <algorithm>

#include "VEXError.h"

// The cross product has the length |a| |b| sin(angle), so the second test compares the sine with
// 1e-6. Two null vectors fail the first test, as 0 > 0 is false.
bool VEXKyHavePlane(const VEXMathVector& a, const VEXMathVector& b) {
  constexpr double leastRatio = 1e-9, leastAngle = 1e-6;
  const double longer = std::max(a.Norm(), b.Norm()), shorter = std::min(a.Norm(), b.Norm());
  return shorter > leastRatio * longer && (a ^ b).Norm() > leastAngle * longer * shorter;
}

VEXKyTangentPlane::VEXKyTangentPlane(const VEXSurface& surface, const VEXSurParam& param) {
  surface.EvalFirstDeriv(param, alongU, alongV);
  // Has to be taken before the loop, which overwrites both vectors with those of a neighbouring
  // place.
  const double length = std::max(alongU.Norm(), alongV.Norm());
  VEXSurLimits limits;
  surface.GetLimits(limits);
  const VEXSurParam &low = limits.GetLow(), &high = limits.GetHigh();
  // Each try goes a ten times larger fraction of the way to the middle of the limits. With U from
  // 0 to 10 and a place at U = 0, the first try is at 0.0005.
  for (double inwards = 1e-4; !VEXKyHavePlane(alongU, alongV); inwards *= 10) {
    if (inwards > 0.1)
      throw VEXError("The surface has no tangent plane there");
    surface.EvalFirstDeriv(
        surface.CreateParam(param.GetU() + inwards * ((low.GetU() + high.GetU()) / 2 - param.GetU()),
                            param.GetV() + inwards * ((low.GetV() + high.GetV()) / 2 - param.GetV())),
        alongU, alongV);
    // Only the directions are borrowed from the neighbour; both vectors get the longer length
    // found at the place itself. If that was 0, the neighbour's lengths stay.
    if (length > 0 && VEXKyHavePlane(alongU, alongV)) {
      alongU = VEXMathDirection(alongU) * length;
      alongV = VEXMathDirection(alongV) * length;
    }
  }
  normal = alongU ^ alongV;
}

std::optional<VEXMathDirection> VEXKyGetNormal(const VEXCurve& curve, const VEXCrvParam& param) {
  constexpr int steps = 100;
  constexpr double leastBend = 1e-6; // over the whole curve
  double low, high;
  VEXCrvLimits limits;
  curve.GetLimits(limits);
  limits.GetExtremities(low, high);
  const VEXMathDirection along = VEXKyGetTangent(curve, param);
  // Looks at the place itself, then alternately after and before it in hundredths of the range, so
  // the nearest bend wins.
  for (int i = 0; i <= steps; ++i)
    for (const int side : {1, -1}) {
      const double at = param.GetParam() + side * i * (high - low) / steps;
      if (i > 0 && (at < low || at > high))
        continue;
      VEXCrvEvalResult there;
      curve.Eval(i > 0 ? curve.CreateParam(at) : param, EvalUpToSecondDerivative, there);
      // Compares the turning rate, multiplied by the whole range, with 1e-6. An arc with its angle
      // as parameter from 0 to 1 gives 1; a straight line or a null first derivative gives 0 and
      // is skipped.
      if ((there.first ^ there.second).Norm() * (high - low) <= leastBend * there.first.SquareNorm())
        continue;
      // The triple product points to the inside of the bend at the place found; removing its part
      // along the tangent makes it perpendicular to the curve at the place asked for.
      const VEXMathVector inwards = (there.first ^ there.second) ^ there.first,
                          across = inwards - along * (along * inwards);
      if (across.Norm() > leastBend * inwards.Norm())
        return VEXMathDirection(across);
    }
  return {};
}

VEXMathVector VEXKyGetTangent(const VEXCurve& curve, const VEXCrvParam& param) {
  constexpr double noWay = 1e-9; // over the whole curve
  double low, high;
  VEXCrvLimits limits;
  curve.GetLimits(limits);
  limits.GetExtremities(low, high);
  const auto isNull = [&](const VEXMathVector& v) { return v.Norm() * (high - low) <= noWay; };
  VEXMathVector along = curve.EvalFirstDeriv(param);
  if (!isNull(along))
    return along;
  // Aims at the farther end, so that each step really moves, even from the exact middle.
  const double middle = (low + high) / 2, inside = param.GetParam() < middle ? high : low;
  for (double part = 1e-4; isNull(along); part *= 10) {
    if (part > 0.1)
      throw VEXError("The curve has no tangent there");
    along = curve.EvalFirstDeriv(curve.CreateParam(param.GetParam() + part * (inside - param.GetParam())));
  }
  return VEXMathDirection(along) * std::max(along.Norm(), curve.EvalFirstDeriv(curve.CreateParam(middle)).Norm());
}
