#pragma once

#include <Geom2d_Hyperbola.hxx>
#include <Geom2d_Parabola.hxx>
#include <Geom_Hyperbola.hxx>
#include <Geom_Parabola.hxx>
#include <Precision.hxx>

#include <algorithm>
#include <cmath>
#include <utility>

/// The parameter at which a curve without end has left a model of this size.
template <class Curve> double VEXEndOfEndless(const Curve& curve, double modelSize) {
  const double far = 4 * modelSize; // from its own centre
  const auto ofHyperbola = [far](const auto& hyperbola) { return std::asinh(far / hyperbola.MajorRadius()); };
  const auto ofParabola = [far](const auto& parabola) { return std::min(far, std::sqrt(4 * parabola.Focal() * far)); };
  if (const auto* inSpace = dynamic_cast<const Geom_Hyperbola*>(&curve))
    return ofHyperbola(*inSpace);
  if (const auto* inPlane = dynamic_cast<const Geom2d_Hyperbola*>(&curve))
    return ofHyperbola(*inPlane);
  if (const auto* inSpace = dynamic_cast<const Geom_Parabola*>(&curve))
    return ofParabola(*inSpace);
  if (const auto* inPlane = dynamic_cast<const Geom2d_Parabola*>(&curve))
    return ofParabola(*inPlane);
  return modelSize;
}

/// The range of a curve, which ends there on each side where it has no end of its own.
template <class Curve> std::pair<double, double> VEXRangeWithin(const Curve& curve, double modelSize) {
  const double low = curve.FirstParameter(), high = curve.LastParameter();
  return {Precision::IsNegativeInfinite(low) ? -VEXEndOfEndless(curve, modelSize) : low,
          Precision::IsPositiveInfinite(high) ? VEXEndOfEndless(curve, modelSize) : high};
}
