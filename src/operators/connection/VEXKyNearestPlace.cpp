/*
 * Prepares a search for the nearest place on part of a curve, sorting both ends first because the
 * limits take the lower one first.
 */
#include "VEXKyNearestPlace.h"

#include <algorithm>

std::unique_ptr<VEXDistanceMinPtCrv> VEXKyFindNearest(const VEXMathPoint& point, VEXCurve* curve,
                                                      const VEXCrvParam& start, const VEXCrvParam& end) {
  std::unique_ptr<VEXDistanceMinPtCrv> nearest(VEXCreateDistanceMin(nullptr, nullptr, point, curve, 1));
  const auto [low, high] = std::minmax(start, end);
  nearest->SetLimits(VEXCrvLimits(low, high));
  return nearest;
}
