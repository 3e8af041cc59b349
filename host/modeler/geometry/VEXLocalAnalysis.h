#pragma once

#include "VEXCurve.h"
#include "VEXGeoOperator.h"
#include "VEXSurface.h"

struct VEXSurfaceDerivatives;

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

/// How a surface bends at a parameter, signed about its normal. Singular points throw, and so does a place that is
/// nearer to one than single precision can tell.
class VEXLocalAnalysis2D : public VEXGeoOperator {
public:
  VEXLocalAnalysis2D(VEXSurface*, const VEXSurParam&);
  int Run() override { return 0; }
  void GetFirstForm(double& e, double& f, double& g) const { e = _e, f = _f, g = _g; }
  double GetNormalCurvature(double du, double dv) const;
  void GetMinMaxCurvature(double& k1, double& k2) const;
  double GetGaussianCurvature() const;

  /// The same for many places at once, given as u and v in turn. At a singular one the normal is null, and so are the
  /// curvatures. Places that follow each other on a parameter line of a spline take a small part of the time.
  static void GetMinMaxCurvatures(VEXSurface*, int n, const float* uv, double* k1, double* k2, VEXMathVector* normals);

private:
  VEXLocalAnalysis2D() = default;
  VEXMathVector Take(const VEXSurfaceDerivatives&, double u, double v); // the normal; null: a singular point

  double _e = 0, _f = 0, _g = 0, _l = 0, _m = 0, _n = 0;
};
