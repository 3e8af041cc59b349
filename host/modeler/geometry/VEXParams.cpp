/*
 * Works out parameters between given ends and tests whether a number or a (u, v) pair lies within
 * limits. Limits keep the order they were given in, so the low end may be the greater number: the
 * tests sort the two ends first, while the ratios run from the given low end to the given high
 * one.
 */
#include "VEXParams.h"

void VEXCrvParam::SetParam(double ratio, const VEXCrvLimits& limits) {
  SetParam(ratio, limits.GetLow(), limits.GetHigh());
}

void VEXCrvParam::SetParam(double ratio, const VEXCrvParam& at0, const VEXCrvParam& at1) {
  // The ends are taken as they are, so that they compare equal.
  if (ratio == 0 || ratio == 1) {
    *this = ratio == 0 ? at0 : at1;
    return;
  }
  // From 2 to 6 a ratio of 0.25 gives 3, and 1.5 gives 8.
  _number = at0._number + ratio * (at1._number - at0._number);
  // An arc is certain only strictly between two ends on the same arc; else it is 0.
  _arc = at0._arc == at1._arc && ratio > 0 && ratio < 1 ? at0._arc : 0;
  _mark = at0._mark;
}

void VEXCrvLimits::SetExtremities(double low, double high, const VEXCrvParam& reference) {
  *this = VEXCrvLimits({low, 0, reference.GetMark()}, {high, 0, reference.GetMark()});
}

int VEXCrvLimits::IsContaining(const VEXCrvParam& param, double tolerance) const {
  const auto [low, high] = std::minmax({_low.GetParam(), _high.GetParam()});
  return _defined && param.GetParam() >= low - tolerance && param.GetParam() <= high + tolerance;
}

void VEXSurParam::SetParam(double ratioU, double ratioV, const VEXSurLimits& limits) {
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  const auto between = [](double low, double high, double ratio) {
    // At ratio 1 the high end is returned itself, since low + (high - low) may differ from it by
    // rounding.
    return ratio == 1 ? high : low + ratio * (high - low);
  };
  *this = VEXSurParam(0, between(uLow, uHigh, ratioU), 0, between(vLow, vHigh, ratioV));
}

int VEXSurLimits::IsContaining(const VEXSurParam& p, double tolerance) const {
  const auto inside = [tolerance](double t, double a, double b) {
    return t >= std::min(a, b) - tolerance && t <= std::max(a, b) + tolerance;
  };
  return _defined && inside(p.GetU(), _low.GetU(), _high.GetU()) && inside(p.GetV(), _low.GetV(), _high.GetV());
}
