#pragma once

#include "VEXIKyDirectionOnGeom.h"

/// A curve through points, each of which may ask for a tangent and a curvature. Points count from 1.
class VEXIKy3DCurve : public VEXClass<VEXIKy3DCurve, VEXBaseUnknown> {
public:
  virtual int GetNumberOfPoints() = 0;
  virtual VEXBaseUnknown_var GetPoint(int point) = 0; // one on a curve answers VEXIKyPointOnCurve
  virtual VEXIKyDirectionOnGeom_var GetTangent(int point) = 0;
  virtual VEXIKyDirectionOnGeom_var GetCurvature(int point) = 0;
};
using VEXIKy3DCurve_var = VEXVar<VEXIKy3DCurve>;
