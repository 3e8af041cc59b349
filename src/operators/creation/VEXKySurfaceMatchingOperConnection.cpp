#include "VEXDistanceMin.h"
#include "VEXKyConnectCheckerLightOper.h"
#include "VEXKyCurveBasedServices.h"
#include "VEXKySurfaceMatchingOper.h"
#include "VEXXHContext.h"

/// The border and its target. One inside a face goes on to either side, and so away from the surface.
VEXKyPairOfCurves VEXKySurfaceMatchingOper::GetConnection() const {
  VEXPCurve* onFace = _targetFace ? _targetEdge->GetPCurve(_targetFace) : nullptr;
  auto* target = onFace ? onFace : dynamic_cast<VEXPCurve*>(static_cast<VEXCurve*>(_target));
  VEXKyPairOfCurves pair(_borderEdge->GetPCurve(_borderFace), target);
  pair.SetSurface1(_border->GetSurface());
  pair.SetEdgeAndFace1(_borderEdge, _borderFace);
  if (!target)
    return pair;
  pair.SetSurface2(target->GetSurface());
  if (onFace) {
    pair.SetEdgeAndFace2(_targetEdge, _targetFace);
    return pair;
  }
  VEXMathVector inwards, across;
  VEXMathDirection normal;
  VEXCrvParam middle;
  middle.SetParam(0.5, _limits);
  GetRefTangents(middle, across, normal);
  GetSTBMTangents(GetBorderEnd(VEXKyBorderStart), inwards);
  pair.SetOrientationMat2(across * inwards > 0 ? -1 : 1);
  return pair;
}

void VEXKySurfaceMatchingOper::MeasureConnection() const {
  const auto take = [this](VEXKyConnectCheckerLightOper&& checker) {
    checker.Run();
    if (!checker.GetExecStatus())
      return false;
    const double values[] = {checker.GetDistance(), checker.GetAngle(), checker.GetCurvature()};
    const VEXMathPoint* places[] = {checker.GetDistanceMaxLocation(), checker.GetAngleMaxLocation(),
                                    checker.GetCurvatureMaxLocation()};
    for (int i = 0; i < 3; ++i) {
      _values[i] = values[i];
      if (places[i])
        _places[i] = *places[i];
    }
    return true;
  };
  if (_border && _target && take(VEXKyConnectCheckerLightOper(GetConnection())))
    return;
  VEXBody *own = FindBodyInSpec(_borderFeature), *other = FindBodyInSpec(_targetFeature);
  if (own && other)
    take(VEXKyConnectCheckerLightOper(own, other));
}

void VEXKySurfaceMatchingOper::GetCCValues(double* values, VEXMathPoint* places, VEXMathDirection* normals) const {
  if (!values || !places || !normals)
    return;
  if (_borderEdge && _borderFeature && _target && _targetFeature)
    VEXXHContext::Run([this] { MeasureConnection(); });
  const auto* on = dynamic_cast<const VEXPCurve*>(static_cast<VEXCurve*>(_target));
  if (!on)
    _values[1] = _values[2] = 0;
  for (int i = 0; i < 3; ++i) {
    values[i] = _values[i];
    places[i] = _places[i];
    if (on)
      VEXXHContext::Run([&] {
        const std::unique_ptr<VEXDistanceMinPtCrv> nearest(VEXCreateDistanceMin(_factory, places[i], _target));
        VEXSurParam at;
        on->EvalParam(nearest->GetParam(), at);
        on->GetSurface()->EvalNormal(at, normals[i]);
      });
  }
}
