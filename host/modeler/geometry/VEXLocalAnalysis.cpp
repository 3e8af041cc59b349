/*
 * Computes curvatures from first and second derivatives. Both constructors do the evaluation, so
 * the getters only combine stored numbers and Run has nothing left to do. For surfaces, Take turns
 * derivatives into the coefficients of the two fundamental forms, for a single place as well as
 * for many.
 */
#include "VEXLocalAnalysis.h"

#include <limits>

#include "VEXKernel.h"
#include "VEXSurfaceDerivatives.h"

VEXLocalAnalysis1D::VEXLocalAnalysis1D(VEXCurve* curve, const VEXCrvParam& param) {
  VEXCrvEvalResult at;
  curve->Eval(param, EvalUpToSecondDerivative, at);
  const double speed = at.first.Norm();
  _regular = speed > 1e-12;
  if (!_regular)
    return;
  // This is the part of the second derivative square to the tangent, times the squared speed, so
  // it points to the inside of the bend.
  const VEXMathVector across = (at.first ^ at.second) ^ at.first;
  // A circle of radius 2 run at speed 2 has a second derivative of length 2, which gives 4 / 8 =
  // 0.5.
  _curvature = (at.first ^ at.second).Norm() / (speed * speed * speed);
  _normal = across;
}

VEXLocalAnalysis2D::VEXLocalAnalysis2D(VEXSurface* surface, const VEXSurParam& param) {
  const double u = param.GetU(), v = param.GetV();
  if (Take(VEXEvalDerivatives(VEXKernelSurface(surface), u, v), u, v).SquareNorm() == 0)
    throw VEXError("A surface has no curvature at a singular point");
}

/// Towards a singular point the cross product of the derivatives shrinks to nothing. How far that point is, in the
/// parameters, follows from the way in which it changes.
VEXMathVector VEXLocalAnalysis2D::Take(const VEXSurfaceDerivatives& d, double u, double v) {
  const auto precision = [](double t) { return 4 * std::numeric_limits<float>::epsilon() * std::abs(t) + 1e-12; };
  // The last two are the derivatives of the cross product along u and v, by the product rule.
  const VEXMathVector across = d.u ^ d.v, alongU = (d.uu ^ d.v) + (d.u ^ d.uv), alongV = (d.uv ^ d.v) + (d.u ^ d.vv);
  const double length = across.SquareNorm(), nearU = precision(u), nearV = precision(v);
  // Written as a negation so that NaN ends here too. The coefficients then keep their former
  // values, so a caller must look at the returned normal before using them.
  if (!(length > 2 * (alongU.SquareNorm() * nearU * nearU + alongV.SquareNorm() * nearV * nearV)) ||
      !std::isfinite(length))
    return {};
  const VEXMathVector normal = across * (1 / std::sqrt(length));
  _e = d.u * d.u, _f = d.u * d.v, _g = d.v * d.v;
  _l = d.uu * normal, _m = d.uv * normal, _n = d.vv * normal;
  return normal;
}

void VEXLocalAnalysis2D::GetMinMaxCurvatures(VEXSurface* surface, int n, const float* uv, double* k1, double* k2,
                                             VEXMathVector* normals) {
  VEXLocalAnalysis2D at;
  VEXEvalDerivatives(VEXKernelSurface(surface), n, uv, [&](int i, const VEXSurfaceDerivatives& derivatives) {
    const VEXMathVector normal = at.Take(derivatives, uv[2 * i], uv[2 * i + 1]);
    k1[i] = k2[i] = 0;
    if (normal.SquareNorm() > 0)
      at.GetMinMaxCurvature(k1[i], k2[i]);
    if (normals)
      normals[i] = normal;
  });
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
  // Where the surface bends alike in all directions the difference is 0, and rounding could push
  // it below. A sphere of radius 2 has mean 0.5 or -0.5 and Gaussian 0.25, so both curvatures
  // equal the mean.
  const double half = std::sqrt(std::max(0.0, mean * mean - GetGaussianCurvature()));
  k1 = mean - half;
  k2 = mean + half;
}
