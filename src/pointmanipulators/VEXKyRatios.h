#pragma once

#include "VEXMathPoint.h"
#include "VEXParams.h"

// Where parameters lie between their limits: 0 at the low one, 1 at the high one. 0 where there is nothing between
// them.

inline double VEXKyGetRatio(double value, double low, double high) {
  return high != low ? (value - low) / (high - low) : 0;
}
inline double VEXKyGetRatio(const VEXCrvParam& param, const VEXCrvLimits& limits) {
  return VEXKyGetRatio(param.GetParam(), limits.GetLow().GetParam(), limits.GetHigh().GetParam());
}
inline VEXMathPoint2D VEXKyGetRatios(const VEXSurParam& param, const VEXSurLimits& limits) {
  const VEXSurParam &low = limits.GetLow(), &high = limits.GetHigh();
  return {VEXKyGetRatio(param.GetU(), low.GetU(), high.GetU()), VEXKyGetRatio(param.GetV(), low.GetV(), high.GetV())};
}
