/*
 * Works out the affine space of a curve when it is first asked for and keeps it. The getters go
 * through Need, which calls Run unless a result for the present tolerance is there.
 */
#pragma once

#include "VEXCurve.h"
#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// The smallest space that holds a curve.
class VEXCurveAffineSupport : public VEXGeoOperator {
public:
  // Each value is the dimension of the space, so kinds can be compared by size.
  enum AffineSpace { Point = 0, Line = 1, Plane = 2, Space = 3 };
  VEXCurveAffineSupport(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*);
  // Drops the result, so that the next getter judges the curve anew.
  void SetTolerance(double tolerance) { _tolerance = tolerance, _ran = false; }
  int Run() override;
  AffineSpace GetAffineSpace() { return Need(), _space; }
  VEXMathLine GetLine() { return Need(), _line; }
  VEXMathPlane GetPlane() { return Need(), _plane; }

private:
  void Need() {
    if (!_ran)
      Run();
  }
  VEXCurve_var _curve;
  double _tolerance;
  bool _ran = false;
  AffineSpace _space = Space;
  VEXMathLine _line;
  VEXMathPlane _plane;
};

VEXCurveAffineSupport* VEXCreateCurveAffineSupport(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*,
                                                   VEXSkillValue = 0);
