#pragma once

#include "VEXCurve.h"
#include "VEXGeoOperator.h"
#include "VEXSurface.h"

/// How a curve bends at a parameter.
class VEXLocalAnalysis1D : public VEXGeoOperator {
public:
  VEXLocalAnalysis1D(VEXCurve*, const VEXCrvParam&);
  int Run() override { return 0; }
  double GetCurvature() const { return _curvature; }
  int IsARegularParam() const { return _regular; } // 0 where the curve stands still
  VEXMathDirection GetMainNormal() const { return _normal; }

private:
  double _curvature = 0;
  bool _regular = false;
  VEXMathDirection _normal;
};

/// How a surface bends at a parameter, signed about its normal. Singular points throw.
class VEXLocalAnalysis2D : public VEXGeoOperator {
public:
  VEXLocalAnalysis2D(VEXSurface*, const VEXSurParam&);
  int Run() override { return 0; }
  void GetFirstForm(double& e, double& f, double& g) const { e = _e, f = _f, g = _g; }
  double GetNormalCurvature(double du, double dv) const;
  void GetMinMaxCurvature(double& k1, double& k2) const;
  double GetGaussianCurvature() const;

  /// At many places, given as pairs (u, v), in a small part of the time that one by one they take. A normal that does
  /// not exist is null, and the curvatures there are 0.
  static void GetMinMaxCurvatures(VEXSurface*, int number, const float* uv, double* k1, double* k2,
                                  VEXMathVector* normals);

private:
  double _e, _f, _g, _l, _m, _n;
};
