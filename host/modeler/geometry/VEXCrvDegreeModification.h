#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

struct VEXSpline;

/// Gives a NURBS curve another degree, in place. Each run starts from the curve as it was at creation.
class VEXCrvDegreeModification : public VEXGeoOperator {
public:
  VEXCrvDegreeModification(VEXCurve*, int degree);
  ~VEXCrvDegreeModification() override;
  void SetContinuities(int start, int end) { _start = start, _end = end; } // derivatives that the ends keep, 0 to 2
  int Run() override;

private:
  VEXCurve_var _curve;
  std::unique_ptr<const VEXSpline> _source;
  int _degree, _start = 1, _end = 1;
};

VEXCrvDegreeModification* CreateCrvDegreeModification(VEXGeoFactory*, VEXCurve*, int degree, VEXSkillValue);
