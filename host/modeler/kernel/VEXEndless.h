#pragma once

#include <Geom2d_Hyperbola.hxx>
#include <Geom2d_Parabola.hxx>
#include <Geom_Hyperbola.hxx>
#include <Geom_Parabola.hxx>

#include <algorithm>
#include <cmath>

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
