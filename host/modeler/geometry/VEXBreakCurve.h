#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Parts a curve, within its present limits, at a point on it: new curves of the same kind that end there. At an end of
/// the curve there is only one.
class VEXBreakCurve : public VEXGeoOperator {
public:
  VEXBreakCurve(VEXGeoFactory*, VEXCurve*, VEXPointOnCurve*);
  int Run() override;
  int GetNumberOfResults();
  VEXCurve* GetCurve(int side); // 1 low, 2 high; null when nothing lies there

private:
  VEXGeoFactory* _factory;
  VEXCurve_var _curve, _sides[2];
  double _at;
  bool _ran = false;
};

VEXBreakCurve* VEXPGMCreateBreakCurve(VEXGeoFactory*, VEXCurve*, VEXPointOnCurve*, VEXSkillValue = 0);
