#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Gives a NURBS surface other degrees, in place. Each run starts from the surface as it was at creation.
class VEXSurDegreeModification : public VEXGeoOperator {
public:
  VEXSurDegreeModification(VEXNurbsSurface*, int degreeU, int degreeV);
  /// Derivatives that the borders keep, 0 to 2: low and high u, low and high v.
  void SetContinuities(int c1, int c2, int c3, int c4);
  int Run() override;

private:
  VEXNurbsSurface_var _surface;
  VEXKernelRef _source;
  int _degrees[2], _kept[4] = {1, 1, 1, 1};
};

VEXSurDegreeModification* CreateSurDegreeModification(VEXGeoFactory*, VEXNurbsSurface*, int degreeU, int degreeV,
                                                      VEXSkillValue);
