#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// How an end of a curve meets a surface. The angle is that to the tangent plane, in radians; the curvatures are those
/// towards the surface's normal, on the way of the curve.
class VEXConnectCheckerInterfaceOfCurveSurface : public VEXGeoOperator {
public:
  VEXConnectCheckerInterfaceOfCurveSurface(VEXSoftwareConfiguration* configuration, VEXEdgeCurve* curve,
                                           const VEXCrvParam& at, VEXSurface* surface, const VEXSurLimits& limits)
      : VEXGeoOperator(configuration), _curve(curve), _at(at), _surface(surface), _limits(limits) {}
  void SetTypeOfEvaluation(int) {} // all is measured
  int Run() override;
  int IsRunOK() const { return _ran; }
  double GetDistance() const { return _distance; }
  double GetAngle() const { return _angle; }
  void GetCurvatureAndConvexity(double& deviation, unsigned char& convexity) const {
    deviation = _curvature, convexity = _convexity; // 1: both bend to the same side
  }

private:
  VEXVar<VEXEdgeCurve> _curve;
  VEXCrvParam _at;
  VEXSurface_var _surface;
  VEXSurLimits _limits;
  bool _ran = false, _convexity = false;
  double _distance = 0, _angle = 0, _curvature = 0;
};

VEXConnectCheckerInterfaceOfCurveSurface* VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration*,
                                                                  VEXEdgeCurve*, VEXPointOnEdgeCurve** ends,
                                                                  VEXPointOnEdgeCurve* at, VEXSurface*,
                                                                  const VEXSurLimits*);
