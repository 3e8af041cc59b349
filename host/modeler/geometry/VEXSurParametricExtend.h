#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Prolongs a NURBS surface in place, at the border on which a parameter lies, by an amount of the parameter that
/// crosses it. At corners the low u border counts first, then high u, low v, high v. Each run starts from the surface
/// as it was at creation.
class VEXSurParametricExtend : public VEXGeoOperator {
public:
  VEXSurParametricExtend(VEXNurbsSurface*, const VEXSurParam& border, double amount);
  int Run() override; // 0 done; else the surface is as it was

private:
  VEXNurbsSurface_var _surface;
  VEXKernelRef _source;
  int _side = -1; // 0 to 3; -1: the parameter lies on no border
  double _amount;
};

VEXSurParametricExtend* VEXPGMCreateSurParametricExtend(VEXNurbsSurface*, const VEXSurParam& border, double amount,
                                                        VEXSkillValue = 0);
