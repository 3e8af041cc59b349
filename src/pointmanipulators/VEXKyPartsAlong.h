#pragma once

#include <utility>

#include "VEXMathPlane.h"

/// How far a vector goes along two directions: together they lead to its foot in their plane. Parallel ones each count
/// by themselves.
inline std::pair<double, double> VEXKyGetPartsAlong(const VEXMathVector& way, const VEXMathDirection& first,
                                                    const VEXMathDirection& second) {
  if (first.IsParallel(second))
    return {way * first, way * second};
  std::pair<double, double> parts;
  VEXMathPlane(VEXMathO, first, second).GetParam(VEXMathO + way, parts.first, parts.second);
  return parts;
}
