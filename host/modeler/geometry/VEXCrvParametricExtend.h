#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

struct VEXSpline;

/// Prolongs a NURBS curve in place, at the end next to a parameter, by an amount of the parameter: its last arc runs
/// on. Each run starts from the curve as it was at creation.
class VEXCrvParametricExtend : public VEXGeoOperator {
public:
  VEXCrvParametricExtend(VEXSoftwareConfiguration*, VEXNurbsCurve*, const VEXCrvParam& end, double amount);
  ~VEXCrvParametricExtend() override;
  int Run() override; // 0 done; else the curve is as it was, since it cannot run on so far

private:
  VEXNurbsCurve_var _curve;
  std::unique_ptr<const VEXSpline> _source;
  bool _atHigh;
  double _amount;
};

VEXCrvParametricExtend* VEXPGMCreateCrvParametricExtend(VEXNurbsCurve*, const VEXCrvParam& end, double amount,
                                                        VEXSkillValue = 0);
VEXCrvParametricExtend* VEXCreateCrvParametricExtend(VEXSoftwareConfiguration*, VEXNurbsCurve*, const VEXCrvParam& end,
                                                     double amount, VEXSkillValue = 0);
