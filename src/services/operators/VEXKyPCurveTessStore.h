#pragma once

#include "VEXPCurve.h"
#include "VEXTessStore.h"

/// Receives a curve on a surface, dissolved into points, as parameters of the surface. A set with vectors gets the
/// tangents too.
class VEXKyPCurveTessStore : public VEXTessStore {
public:
  VEXKyPCurveTessStore(VEXMathSetOfPointsND* points, const VEXPCurve* curve) : _points(points), _curve(curve) {
    SetCurvesAsPoints(1);
  }
  void AddPoints(int n, const double* xyz, const double* params) override;

private:
  VEXMathSetOfPointsND* _points;
  const VEXPCurve* _curve;
};
