/*
 * Gives searches the helpers they share: a nearest-point search for a curve or surface, the
 * piercings of a surface by a line, and limits turned into ranges. The search objects are made
 * through Derive on first need and handed out by reference, so they must not be held across a
 * change of the geometry.
 */
#pragma once

#include "VEXCurvePart.h"
#include "VEXKernel.h"
#include "VEXNearestOnSurface.h"
#include "VEXPierce.h"

// The samples for searches are kept with their curve or surface until it changes.

inline const VEXNearestOnCurve& VEXSearch(const VEXCurve* curve) {
  // The samples are taken from and kept with the reference curve, not the curve passed in. The
  // cast is needed because GetReferenceCurve is not const.
  const VEXCurve* evaluated = const_cast<VEXCurve*>(curve)->GetReferenceCurve();
  return evaluated->Derive<VEXNearestOnCurve>(
      [&] { return VEXGuard([&] { return std::make_shared<const VEXNearestOnCurve>(VEXAdaptor(evaluated)); }); });
}

inline const VEXNearestOnSurface& VEXSearch(const VEXSurface* surface) {
  return surface->Derive<VEXNearestOnSurface>(
      [&] { return VEXGuard([&] { return std::make_shared<const VEXNearestOnSurface>(VEXAdaptor(surface)); }); });
}

/// Where a line meets a surface, between two of its lengths.
inline std::vector<VEXPiercing> VEXFindPiercings(const VEXSurface* surface, const VEXMathLine& line, double low,
                                                 double high) {
  return surface->Derive<VEXPierce>([&] { return std::make_shared<const VEXPierce>(VEXKernelSurface(surface)); })
      .Find(line, low, high);
}

inline VEXNearestOnCurve::Range VEXRange(const VEXCrvLimits& limits) {
  // Limits may run backwards, but a range goes upwards: from 5 to 2 becomes 2..5.
  const auto [low, high] = std::minmax({limits.GetLow().GetParam(), limits.GetHigh().GetParam()});
  return {low, high};
}

inline VEXNearestOnSurface::Limits VEXRange(const VEXSurLimits& limits) {
  double uLow, vLow, uHigh, vHigh;
  limits.GetExtremities(uLow, vLow, uHigh, vHigh);
  // The order changes here from low and high corners to both ends of u, then both of v.
  return {std::min(uLow, uHigh), std::max(uLow, uHigh), std::min(vLow, vHigh), std::max(vLow, vHigh)};
}

inline VEXCurvePart VEXPartOf(const VEXCurve* curve, const VEXCrvLimits& limits) {
  return {VEXSearch(curve), VEXRange(limits)};
}
