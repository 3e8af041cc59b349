#pragma once

#include "VEXBody.h"
#include "VEXKyCPVisualAid.h"
#include "VEXMathGridOfPoints.h"

/// Marks the control points around which the mesh bends otherwise than its surface does, by an arrow along the normal
/// of the mesh. Where one of its lines runs straight the mesh has none.
class VEXKyCPInflexionRep : public VEXKyCPVisualAid {
public:
  HRESULT Refresh(const VEXMathGridOfPoints&, const VEXBody_var& support); // E_FAIL while it is not active
  /// Of the surface, where the control point has most weight. E_FAIL when the support has no such surface.
  HRESULT ComputeNormalAtControlPoint(const VEXBody_var& support, int row, int column, VEXMathVector& normal) const;

private:
  const double _tolerance = VEXGetDefaultTolerance().GetResolution();
};
