#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// Do two curves run together? The longest common stretch counts; a point is none.
class VEXTryConfusionCrvCrv : public VEXGeoOperator {
public:
  VEXTryConfusionCrvCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, const VEXCrvLimits&, VEXCurve*,
                        const VEXCrvLimits&, double tolerance);
  void SetStableRefCurve(int) {} // the first curve always stays the reference
  int Run() override;
  int GetConfusion(); // 1: they do
  /// A new edge curve of both with its ends, all three the caller's to remove; null when they don't.
  VEXEdgeCurve* GetEdgeCurve(VEXPointOnEdgeCurve*& start, VEXPointOnEdgeCurve*& end);

protected:
  VEXEdgeCurve* GetEdgeCurve(VEXCrvParam& start, VEXCrvParam& end);

  VEXGeoFactory* _factory;
  VEXCurve_var _curves[2];
  VEXCrvLimits _limits[2];
  double _tolerance;
  bool _ran = false;
  double _common[2][2] = {}; // on either curve, from and to
};

/// The edge curve of two curves, over what they have in common.
class VEXEdgeCurveComputation : public VEXTryConfusionCrvCrv {
public:
  VEXEdgeCurveComputation(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXCurve*);
  void SetLimits(const VEXCrvLimits& first, const VEXCrvLimits& second) {
    _limits[0] = first, _limits[1] = second, _ran = false;
  }
  void SetTolerance(double tolerance) { _tolerance = tolerance, _ran = false; } // the resolution unless set
  using VEXTryConfusionCrvCrv::GetEdgeCurve;                                    // with its ends; null when they part
};

VEXTryConfusionCrvCrv* VEXCreateTryConfusionCrvCrv(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*,
                                                   const VEXCrvLimits&, VEXCurve*, const VEXCrvLimits&,
                                                   double tolerance);
VEXEdgeCurveComputation* VEXCreateEdgeCurveComputation(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXCurve*, VEXCurve*);
