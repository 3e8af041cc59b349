#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// A NURBS surface in place of any other, whole or within limits: exact where there is one, else within the tolerance
/// or not at all.
class VEXSurFittingToNurbsSur : public VEXGeoOperator {
public:
  VEXSurFittingToNurbsSur(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXSurface*, const VEXSurLimits*,
                          double tolerance);
  int Run() override;       // 0 done; else there is no result
  VEXSurface* GetSurface(); // new, or null

private:
  VEXGeoFactory* _factory;
  VEXSurface_var _source, _result;
  VEXSurLimits _limits;
  double _tolerance;
  bool _ran = false;
};

VEXSurFittingToNurbsSur* CreateSurFittingToNurbsSur(VEXGeoFactory*, VEXSurface*, double tolerance, int, VEXSkillValue);
VEXSurFittingToNurbsSur* VEXCreateSurFittingToNurbsSur(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXSurface*,
                                                       const VEXSurLimits&, double tolerance, int, VEXSkillValue);
