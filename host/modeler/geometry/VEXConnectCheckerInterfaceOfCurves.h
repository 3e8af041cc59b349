#pragma once

#include "VEXGeoFactory.h"
#include "VEXGeoOperator.h"

/// How two curves meet at a point of each. A sense says whether the curve's tangent counts as it is or turned round.
/// Angles are in radians, a curvature deviation goes from 0 to 2.
class VEXConnectCheckerInterfaceOfCurves : public VEXGeoOperator {
public:
  struct Side {
    VEXVar<VEXEdgeCurve> curve;
    double ends[2]; // of its edge
    short sense;
    double at;
  };
  VEXConnectCheckerInterfaceOfCurves(VEXSoftwareConfiguration* configuration, const Side& first, const Side& second)
      : VEXGeoOperator(configuration), _sides{first, second} {}

  void SetTypeOfEvaluation(int) {} // all is measured
  void SetNewSpecs(int) {}
  int Run() override;
  int IsRunOK() const { return _ran; }

  int IsSingular(int curve) const { return _singular[curve == 1]; } // 0 or 1: it stands still there
  double GetDistance() const { return _distance; }
  double GetAngle() const { return _angle; }
  double GetCurvature() const { return _curvature; }
  void GetCurvatureAndAngle(double& deviation, double& angle) const { deviation = _curvature, angle = _rectifying; }
  double GetCurvatureCombAngle() const { return _combAngle; }
  int GetOverlap() const { return _overlap; }                       // 1: both curves leave to the same side
  void GetNormal(VEXMathVector& normal) const { normal = _normal; } // the main one of the first that bends

private:
  Side _sides[2];
  bool _ran = false, _overlap = false, _singular[2] = {};
  double _distance = 0, _angle = 0, _curvature = 0, _rectifying = 0, _combAngle = 0; // of the rectifying planes
  VEXMathVector _normal;
};

VEXConnectCheckerInterfaceOfCurves* VEXCreateConnectChecker(VEXGeoFactory*, VEXSoftwareConfiguration*, VEXEdgeCurve*,
                                                            VEXPointOnEdgeCurve** ends, short sense, VEXEdgeCurve*,
                                                            VEXPointOnEdgeCurve** endsOfSecond, short senseOfSecond,
                                                            VEXPointOnEdgeCurve* at1, VEXPointOnEdgeCurve* at2);

/// Whether a curve stands still at a parameter.
class VEXConnectCheckerCrvUtilities : public VEXGeoOperator {
public:
  VEXConnectCheckerCrvUtilities(VEXGeoFactory*, VEXSoftwareConfiguration* configuration, VEXEdgeCurve* curve,
                                const VEXCrvLimits&, const VEXCrvParam& at)
      : VEXGeoOperator(configuration), _curve(curve), _at(at) {}
  void SetComputationOption(int) {}
  int Run() override; // 1 done
  int IsSingular() const { return _singular; }

private:
  VEXVar<VEXEdgeCurve> _curve;
  VEXCrvParam _at;
  bool _singular = false;
};
