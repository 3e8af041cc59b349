#pragma once

#include "VEXCurveConversion.h"

/// One polynomial arc in place of a part of a curve: of the least degree that holds the tolerance, else the best one.
class VEXCrvFittingToNupbsArc : public VEXCurveConversion {
public:
  VEXCrvFittingToNupbsArc(VEXGeoFactory*, VEXCurve*, const VEXCrvLimits&, int mode, double tolerance, int maxDegree);
  double GetDeviation(); // from the curve, in space

protected:
  VEXKernelRef Convert() const override;

private:
  double _tolerance;
  int _maxDegree;
  mutable double _deviation = 0;
};

/// Mode 2 stays on the surface, 3 makes a curve in space.
VEXCrvFittingToNupbsArc* VEXPGMCreateCrvFittingToNupbsArc(VEXGeoFactory*, VEXCurve*, const VEXCrvLimits&, int mode,
                                                          double tolerance, int maxDegree, VEXSkillValue);
