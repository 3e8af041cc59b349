#include "VEXLocalAnalysis.h"

#include "VEXKernel.h"
#include "VEXSurfaceCurvatures.h"

VEXLocalAnalysis1D::VEXLocalAnalysis1D(VEXCurve* curve, const VEXCrvParam& param) {
  VEXCrvEvalResult at;
  curve->Eval(param, EvalUpToSecondDerivative, at);
  const double speed = at.first.Norm();
  _regular = speed > 1e-12;
  if (!_regular)
    return;
  const VEXMathVector across = (at.first ^ at.second) ^ at.first;
  _curvature = (at.first ^ at.second).Norm() / (speed * speed * speed);
  _normal = across;
}

VEXLocalAnalysis2D::VEXLocalAnalysis2D(VEXSurface* surface, const VEXSurParam& param) {
  gp_Pnt p;
  gp_Vec su, sv, suu, svv, suv;
  VEXGuard([&] { VEXKernelSurface(surface)->D2(param.GetU(), param.GetV(), p, su, sv, suu, svv, suv); });
  gp_Vec normal = su ^ sv;
  if (normal.Magnitude() <= 1e-12 * std::max(1e-6, su.Magnitude() * sv.Magnitude()))
    throw VEXError("A surface has no curvature at a singular point");
  normal.Normalize();
  _e = su * su, _f = su * sv, _g = sv * sv;
  _l = suu * normal, _m = suv * normal, _n = svv * normal;
}

double VEXLocalAnalysis2D::GetNormalCurvature(double du, double dv) const {
  const double length = _e * du * du + 2 * _f * du * dv + _g * dv * dv;
  if (!(length > 0))
    throw VEXError("A null direction has no curvature");
  return (_l * du * du + 2 * _m * du * dv + _n * dv * dv) / length;
}

double VEXLocalAnalysis2D::GetGaussianCurvature() const { return (_l * _n - _m * _m) / (_e * _g - _f * _f); }

void VEXLocalAnalysis2D::GetMinMaxCurvature(double& k1, double& k2) const {
  const double mean = (_e * _n - 2 * _f * _m + _g * _l) / (2 * (_e * _g - _f * _f));
  const double half = std::sqrt(std::max(0.0, mean * mean - GetGaussianCurvature()));
  k1 = mean - half;
  k2 = mean + half;
}

void VEXLocalAnalysis2D::GetMinMaxCurvatures(VEXSurface* surface, int number, const float* uv, double* k1, double* k2,
                                             VEXMathVector* normals) {
  VEXEvalCurvatures(VEXKernelSurface(surface), number, uv, k1, k2, normals);
}
