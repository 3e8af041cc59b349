/*
 * Turns the tangent ratios and angles wanted at the two ends of the border into two linear laws,
 * and reads the present tangents, angle and ratio back. The setters store what is asked and finish
 * with PassLaws, which hands the laws to the operator if there is one. The ratio law holds
 * converted parameters, not ratios, and the angle law holds radians counted from the direction in
 * which the surface leaves the border by itself.
 */
#include "VEXKySurfaceMatchingOper.h"

#include "VEXAnalyticMatchSurface.h"
#include "VEXXHContext.h"

namespace {

constexpr double shortest = 0.125, straight = 14; // a ratio of 0 and of 1 stretch the tangents 1/8 and 8 times

// Two straight pieces meet at the ratio 0.5, where 1.75 * 0.5 + 0.125 and 14 * 0.5 - 6 both give
// 1. The sign is dropped and ratios above 1 count as 1, which gives 8.
double ConvertRatioToParam(double ratio) {
  const double x = std::min(std::abs(ratio), 1.0);
  return x <= 0.5 ? 1.75 * x + shortest : straight * x - 6;
}

// Inverse of ConvertRatioToParam, so both must change together: 1 leads back to 0.5, and 4 to 10 /
// 14, about 0.71.
double ConvertParamToRatio(double param) {
  const double y = std::abs(param);
  return y <= 1 ? (y - shortest) / 1.75 : (y + 6) / straight;
}

/// What a linear law says at either end.
struct Ends {
  explicit Ends(const VEXLaw* law, double otherwise) : start(otherwise), end(otherwise) {
    if (law)
      law->GetValues(t0, start, t1, end);
  }
  double& At(VEXKyCstLocation location) { return location == VEXKyBorderStart ? start : end; }
  void WriteInto(VEXLaw* law) const {
    if (law)
      law->SetValues(t0, start, t1, end);
  }
  // The parameters read from the law are kept beside the values, so that WriteInto puts the values
  // back at the same two parameters.
  double t0 = 0, start, t1 = 1, end;
};

} // namespace

void VEXKySurfaceMatchingOper::PassLaws() {
  if (!_operator)
    return;
  _operator->SetRatioLaw(_ratio);
  _operator->SetAngleLaw(_isFree[0], _isFree[1], _angle);
  // A neutral end has the law value 1, which is the ratio 0.5. Start 1 with end 8 gives mode 1,
  // the reverse gives 2, and two neutral ends or none give 0.
  if (auto* analytic = dynamic_cast<VEXAnalyticMatchSurface*>(_operator.get())) { // a neutral end is left gently
    const Ends ratio(_ratio, 1);
    analytic->SetRatioEndMode(ratio.start == 1 && ratio.end != 1 ? 1 : ratio.end == 1 && ratio.start != 1 ? 2 : 0);
  }
}

// Stores the wish in degrees and leaves _angle alone; TakeAngles works the law out from it.
// Releasing an end or asking for its default forgets an earlier angle.
void VEXKySurfaceMatchingOper::SetLocalTgAngle(VEXKyLocalMatchConstraint constraint, double angle,
                                               VEXKyCstLocation location) {
  if (constraint < VEXKyImposeValue || constraint > VEXKyReleaseValue)
    return;
  const int end = location == VEXKyBorderStart ? 0 : 1;
  _isFree[end] = constraint == VEXKyReleaseValue;
  _angles[end] = constraint == VEXKyImposeValue ? std::optional(angle) : std::nullopt;
  PassLaws();
}

/// The host turns the surface against the way it leaves the border by itself, which every change of the target or of an
/// option may alter.
void VEXKySurfaceMatchingOper::TakeAngles() {
  Ends law(_angle, 0);
  for (const auto location : {VEXKyBorderStart, VEXKyBorderEnd}) {
    // Using the location as index needs VEXKyBorderStart to be 0 and VEXKyBorderEnd to be 1, the
    // slots that SetLocalTgAngle fills. An asked 30 degrees against a reference of 10 puts 20
    // degrees, about 0.349, into the law.
    const std::optional<double>& asked = _angles[location];
    law.At(location) = asked ? (*asked - GetReferenceAngle(location)) * VEXDegreeToRadian : 0;
  }
  law.WriteInto(_angle);
}

/// How the surface leaves the border by itself.
double VEXKySurfaceMatchingOper::GetReferenceAngle(VEXKyCstLocation location) const {
  VEXMathVector target;
  VEXMathDirection normal, references[2];
  double angle, ratio, lengths[2];
  GetTangents(target, normal, angle, ratio, location);
  if (!_operator || !VEXXHContext::Run([&] { _operator->GetReferenceDirections(references, lengths); }))
    return 0;
  const VEXMathDirection& own = references[location == VEXKyBorderStart ? 0 : 1];
  // Turning the target to the side of the surface's own direction keeps the angle within 90
  // degrees either way; 350 then reads as -10.
  if (target * own < 0)
    target = -target;
  angle = target.AngleTo(own, normal);
  return angle >= 180 ? angle - 360 : angle;
}

void VEXKySurfaceMatchingOper::SetLocalTgRatio(VEXKyLocalMatchConstraint constraint, double ratio,
                                               VEXKyCstLocation location) {
  // Starting from the present law keeps the other end as it is. A value that is not finite changes
  // neither end.
  Ends law(_ratio, 1);
  if (constraint == VEXKyImposeValue && std::isfinite(ratio))
    law.At(location) = ConvertRatioToParam(ratio);
  else if (constraint == VEXKyImposeDefault)
    law.At(location) = 1;
  law.WriteInto(_ratio);
  PassLaws();
}

void VEXKySurfaceMatchingOper::SetGlobalTgRatio(double ratio) {
  if (_ratio && std::isfinite(ratio)) {
    const double present = _ratio->GetValue();
    // The factor leads from the present value to the wanted one: from 2 to the ratio 1, which
    // converts to 8, it is 4. A present value near 0 is replaced by 1 to avoid dividing by it.
    _ratio->Scale(ConvertRatioToParam(ratio) / (std::abs(present) < 1e-6 ? 1 : present));
  }
  PassLaws();
}

// Reading

void VEXKySurfaceMatchingOper::GetTangents(VEXMathVector& target, VEXMathDirection& normal, double& angle,
                                           double& ratio, VEXKyCstLocation location) const {
  VEXMathVector own;
  VEXXHContext::Run([&] {
    if (_border)
      GetSTBMTangents(GetBorderEnd(location), own);
    // The border start faces the low end of the target unless the two run against each other; then
    // it faces the high end.
    const bool isLow = (location == VEXKyBorderStart) != IsTargetReversed();
    GetRefTangents(isLow ? _limits.GetLow() : _limits.GetHigh(), target, normal);
  });
  if (target * own <= 0)
    target = -target;
  // Without its part along the normal, the border tangent lies in the tangent plane of the target,
  // so the angle is measured within that plane.
  angle = target.AngleTo(own - normal * (own * normal), normal);
  angle = angle >= 180 ? angle - 360 : angle;
  angle = std::abs(angle) < 0.01 ? 0 : angle;
  ratio = ConvertParamToRatio(Ends(_ratio, 1).At(location));
}

/// Of the surface to be matched: the tangent from the border inwards.
void VEXKySurfaceMatchingOper::GetSTBMTangents(const VEXCrvParam& at, VEXMathVector& across) const {
  VEXSurParam here;
  VEXSurLimits limits;
  VEXMathVector du, dv;
  double low[2], high[2];
  const VEXSurface* surface = _border->GetSurface();
  _border->EvalParam(at, here);
  surface->EvalFirstDeriv(here, du, dv);
  surface->GetLimits(limits);
  limits.GetExtremities(low[0], low[1], high[0], high[1]);
  // The tangent must point to the middle of the surface. With u from 0 to 10, a border at u = 0
  // takes du and one at u = 10 takes -du. For other iso types across stays as passed in.
  if (_border->GetIsoType() == 1)
    across = (low[0] + high[0]) / 2 > here.GetU() ? du : -du;
  else if (_border->GetIsoType() == 2)
    across = (low[1] + high[1]) / 2 > here.GetV() ? dv : -dv;
}

void VEXKySurfaceMatchingOper::GetRefTangents(const VEXCrvParam& at, VEXMathVector& across,
                                              VEXMathDirection& normal) const {
  // These stand for a target that lies on no surface.
  across = VEXMathI;
  normal = VEXMathK;
  const auto* on = dynamic_cast<const VEXPCurve*>(static_cast<VEXCurve*>(_target));
  if (!on)
    return;
  VEXSurParam here;
  on->EvalParam(at, here);
  if (!on->GetSurface()->EvalNormal(here, normal)) { // a pole, or a corner whose sides run on as one line
    VEXCrvParam beside;
    beside.SetParam(0.01, at, at == _limits.GetLow() ? _limits.GetHigh() : _limits.GetLow());
    on->EvalParam(beside, here);
    on->GetSurface()->EvalNormal(here, normal);
  }
  // Lies in the tangent plane, square to the curve. Its sign follows the direction of the curve,
  // so callers must choose the side themselves.
  across = normal ^ on->EvalFirstDeriv(at);
}
