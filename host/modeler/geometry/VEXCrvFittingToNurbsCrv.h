#pragma once

#include "VEXCurveConversion.h"

/// A NURBS curve in place of any other: exact where there is one, else within the tolerance or not at all.
class VEXCrvFittingToNurbsCrv : public VEXCurveConversion {
public:
  VEXCrvFittingToNurbsCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, const VEXCrvLimits*, double tolerance,
                          int maxDegree);
  void Set3DMode() { _toSpace = true; } // a curve on a surface becomes one in space
  void SetOption(int) {}
  double GetCorrespondingParam(const VEXCrvParam&); // of the same point on the result

protected:
  VEXKernelRef Convert() const override;

private:
  double _tolerance;
  int _maxDegree; // 0: any
};

VEXCrvFittingToNurbsCrv* CreateCrvFittingToNurbsCrv(VEXGeoFactory*, VEXCurve*, double tolerance, int maxDegree,
                                                    VEXSkillValue);
VEXCrvFittingToNurbsCrv* VEXCreateCrvFittingToNurbsCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*,
                                                       const VEXCrvParam& from, const VEXCrvParam& to, double tolerance,
                                                       int maxDegree, VEXSkillValue);
