#pragma once

#include <optional>

#include "VEXGeoFactory.h"

/// One side of a joint between surfaces, along an edge curve.
class VEXConnectSide {
public:
  /// The sense says on which side of its curve the surface lies; 0: away from the bound that the curve runs along.
  VEXConnectSide(const VEXEdgeCurve*, VEXSurface*, VEXPCurve* border, short sense);

  struct Place {
    VEXMathPoint point;
    VEXMathVector into, normal, along; // unit vectors: into the surface, its normal, along the edge curve
    double curvature = 0;              // across the border, about the normal
  };
  /// At a parameter of the edge curve. Another way along may be given: at its corners a border has two of its own.
  Place At(double ownParameter, const VEXMathVector* along = nullptr) const;

private:
  VEXSurParam FindPlace(double ownParameter, std::optional<VEXMathVector2D>& step) const;
  double Measure(double ownParameter, const VEXMathVector* along, Place&) const;

  const VEXEdgeCurve* _edge;
  VEXSurface_var _surface;
  VEXPCurve_var _border; // null: the edge curve has none on this surface
  double _sense;
};
